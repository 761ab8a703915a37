using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A short text as a picture, either on one of the theme's boxes or in the large, slanted letters that appear during fights.
/// </summary>
internal sealed class LabelPicture(string look, string text) : DrawnPicture
{
    private const float LargeSize = 72, LargeOutline = 14, Slant = -.18f;

    /// <summary>Height of capital letters relative to the text size.</summary>
    private const float CapHeight = .72f;

    private static readonly Lazy<SKTypeface> LazyTypeface = new(() =>
        SKTypeface.FromStream(typeof(LabelPicture).Assembly.GetManifestResourceStream("Roboto-Black.ttf"))!);

    private readonly Style? _box = Theme.HasStyle(look) ? Theme.Get(look) : null;
    private readonly float _width = MeasureText(text, Theme.HasStyle(look) ? Theme.Get(look).GetTextLook().Size : LargeSize);

    public override string CacheKey => $"label {look} {text}";

    public override SKRect Frame => _box == null
        ? new SKRect(0, 0, _width + 24, LargeSize * 1.15f)
        : new SKRect(0, 0, Math.Max(_width + _box.Padding.Left + _box.Padding.Right, _box.Height), _box.Height);

    public override void Paint(SKCanvas canvas)
    {
        if (_box != null)
        {
            _box.Paint(canvas, Frame, BoxState.Normal);
            PaintText(canvas, _box.GetTextLook(), slant: 0, left: Frame.MidX - _width / 2);
        }
        else
        {
            TextLook largeText = Theme.Text("title") with { Size = LargeSize, Outline = LargeOutline };
            // Slanted letters need some more space on the left.
            PaintText(canvas, largeText, Slant, left: Frame.MidX - _width / 2 + 4);
        }
    }

    private void PaintText(SKCanvas canvas, TextLook textLook, float slant, float left)
    {
        // Center the capital letters vertically.
        const float halfCapitalHeight = .355f;
        float baseline = Frame.MidY + textLook.Size * halfCapitalHeight;
        using var font = new SKFont(LazyTypeface.Value, textLook.Size) { SkewX = slant };
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeWidth = textLook.Outline };
        if (textLook.Outline > 0)
        {
            paint.IsStroke = true;
            paint.Color = textLook.OutlineColor;
            canvas.DrawText(text, left, baseline, SKTextAlign.Left, font, paint);
            paint.IsStroke = false;
        }

        if (_box != null)
        {
            paint.Color = textLook.Color;
        }
        else
        {
            // If there's no box with this name, the look is the color or gradient of the letters.
            var letterArea = new SKRect(0, baseline - textLook.Size * CapHeight, Frame.Right, baseline);
            Theme.SetPaint(paint, look, letterArea);
        }
        canvas.DrawText(text, left, baseline, SKTextAlign.Left, font, paint);
    }

    private static float MeasureText(string text, float size)
    {
        using var font = new SKFont(LazyTypeface.Value, size);
        return font.MeasureText(text);
    }
}
