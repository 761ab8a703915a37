using SkiaSharp;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>1,200 small pictures that keep moving.</summary>
internal sealed class Crowd : Node
{
    public const int Count = 1200, Side = 48;

    public Crowd()
    {
        string[] names = [.. Names];
        for (int i = 0; i < Count; i++)
            Add(new Image { Picture = Pictures.Get(names[i % names.Length]), Width = Side, Height = Side });
    }

    public static IEnumerable<string> Names => Pictures.Names.Where(name => name.StartsWith("icon-")).Take(100);

    public static (float X, float Y) PlaceOf(int i)
    {
        float time = (float)App.Current.Clock.FrameTime;
        return (i % 30 * 24 + 20 * MathF.Sin(time * 2 + i), i / 30 * 32);
    }

    protected override void OnUpdate(float seconds)
    {
        for (int i = 0; i < Count; i++)
        {
            (float x, float y) = PlaceOf(i);
            Children[i].SetPosition(x, y);
        }
    }
}

/// <summary>
/// The same pictures, drawn with a single call to the graphics library. On a graphics card, nothing is faster than this.
/// </summary>
internal sealed class BareCrowd : Node
{
    private const int Columns = 10;

    private readonly SKImage _sheet;
    private readonly SKRect[] _parts = new SKRect[Crowd.Count];
    private readonly SKRotationScaleMatrix[] _places = new SKRotationScaleMatrix[Crowd.Count];
    private readonly SKPaint _paint = new();

    public BareCrowd()
    {
        string[] names = [.. Crowd.Names];
        using SKSurface surface = SKSurface.Create(new SKImageInfo(Columns * Crowd.Side, Columns * Crowd.Side));
        for (int i = 0; i < names.Length; i++) Pictures.Get(names[i]).Draw(surface.Canvas, PartOf(i));
        _sheet = surface.Snapshot();
        for (int i = 0; i < Crowd.Count; i++) _parts[i] = PartOf(i % names.Length);
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        for (int i = 0; i < Crowd.Count; i++)
        {
            (float x, float y) = Crowd.PlaceOf(i);
            _places[i] = new SKRotationScaleMatrix(1, 0, x, y);
        }
        canvas.DrawAtlas(_sheet, _parts, _places, SKSamplingOptions.Default, _paint);
    }

    protected override void OnDispose()
    {
        _sheet.Dispose();
        _paint.Dispose();
    }

    private static SKRect PartOf(int i) =>
        SKRect.Create(i % Columns * Crowd.Side, i / Columns * Crowd.Side, Crowd.Side, Crowd.Side);
}
