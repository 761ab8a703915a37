using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A short text as a picture, either on a box of the theme or as large, slanted letters, which appear during fights.
/// </summary>
internal sealed class LabelPicture(string look, string text) : DrawnPicture
{
    private const float LargeSize = 72, Slant = -.18f;

    private static readonly Lazy<SKTypeface> LazyTypeface = new(() =>
        SKTypeface.FromStream(typeof(LabelPicture).Assembly.GetManifestResourceStream("Roboto-Black.ttf"))!);

    private readonly Style? _box = Theme.Has(look) ? Theme.Get(look) : null;
    private readonly float _width = Measure(text, Theme.Has(look) ? Theme.Get(look).Text().Size : LargeSize);

    public override string CacheKey => $"label {look} {text}";

    public override SKRect Frame => _box == null
        ? new SKRect(0, 0, _width + 24, LargeSize * 1.15f)
        : new SKRect(0, 0, Math.Max(_width + _box.Padding.Left + _box.Padding.Right, _box.Height), _box.Height);

    public override void Paint(SKCanvas canvas)
    {
        TextLook letter = _box?.Text() ?? Theme.Text("title") with { Size = LargeSize, Outline = 14 };
        using var font = new SKFont(LazyTypeface.Value, letter.Size) { SkewX = _box == null ? Slant : 0 };
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeWidth = letter.Outline };
        float x = Frame.MidX - _width / 2 + (_box == null ? 4 : 0), y = Frame.MidY + letter.Size * .355f;
        _box?.Paint(canvas, Frame, BoxState.Normal);
        if (letter.Outline > 0)
        {
            paint.IsStroke = true;
            paint.Color = letter.OutlineColor;
            canvas.DrawText(text, x, y, SKTextAlign.Left, font, paint);
            paint.IsStroke = false;
        }
        if (_box != null) paint.Color = letter.Color;
        else Theme.SetPaint(paint, look, new SKRect(0, y - letter.Size * .72f, Frame.Right, y));
        canvas.DrawText(text, x, y, SKTextAlign.Left, font, paint);
    }

    private static float Measure(string text, float size)
    {
        using var font = new SKFont(LazyTypeface.Value, size);
        return font.MeasureText(text);
    }
}
