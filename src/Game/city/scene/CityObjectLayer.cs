using SkiaSharp;

namespace VelkGame;

/// <summary>Draws objects from far to near.</summary>
public sealed class CityObjectLayer : Node
{
    public static readonly SKRect Seen = new(0, 0, App.CanvasWidth, App.CanvasHeight);

    private readonly SceneCamera _camera;
    private readonly List<CityObject> _things;

    public CityObjectLayer(SceneCamera camera, IEnumerable<CityObject> things)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Touchable = false;
        _camera = camera;
        _things = [.. things.OrderByDescending(thing => thing.Place.Z)];
    }

    public void Add(CityObject thing) => _things.Add(thing);

    public void Take(CityObject thing) => _things.Remove(thing);

    protected override void OnDraw(SKCanvas canvas)
    {
        SortFromFar();
        double time = App.Current.Clock.FrameTime;
        foreach (CityObject thing in _things) thing.Draw(canvas, _camera, Seen, time);
    }

    /// <summary>
    /// Sorts the objects from far to near. Insertion sort is fast here, because few objects move between frames, and only by a
    /// little.
    /// </summary>
    private void SortFromFar()
    {
        for (int i = 1; i < _things.Count; i++)
        {
            CityObject thing = _things[i];
            int place = i;
            for (; place > 0 && _things[place - 1].Place.Z < thing.Place.Z; place--) _things[place] = _things[place - 1];
            _things[place] = thing;
        }
    }
}
