using SkiaSharp;

namespace VelkGame;

/// <summary>Draws objects from far to near.</summary>
public sealed class CityObjectLayer : Node
{
    public static readonly SKRect CanvasArea = new(0, 0, App.CanvasWidth, App.CanvasHeight);

    private readonly SceneCamera _camera;
    private readonly List<CityObject> _objects;

    public CityObjectLayer(SceneCamera camera, IEnumerable<CityObject> objects)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Touchable = false;
        _camera = camera;
        _objects = [.. objects.OrderByDescending(item => item.Position.Z)];
    }

    public void Add(CityObject item) => _objects.Add(item);

    public void Remove(CityObject item) => _objects.Remove(item);

    protected override void OnDraw(SKCanvas canvas)
    {
        SortByDistance();
        double time = App.Current.Clock.FrameTime;
        foreach (CityObject item in _objects)
            item.Draw(canvas, _camera, CanvasArea, time);
    }

    /// <summary>
    /// Sorts the objects from far to near. Insertion sort is fast here, because few objects move between frames, and only by a
    /// little.
    /// </summary>
    private void SortByDistance()
    {
        for (int i = 1; i < _objects.Count; i++)
        {
            CityObject moved = _objects[i];
            int index = i;
            while (index > 0 && _objects[index - 1].Position.Z < moved.Position.Z)
            {
                _objects[index] = _objects[index - 1];
                index--;
            }
            _objects[index] = moved;
        }
    }
}
