using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The part of a figure that a picture shows.</summary>
internal enum PortraitKind
{
    /// <summary>Head and shoulders without a background, rounded at the bottom.</summary>
    Bust,

    /// <summary>Head and shoulders on a square in the element's color.</summary>
    Card,

    /// <summary>Head and shoulders on a disc with a golden ring.</summary>
    Medal,

    /// <summary>The whole figure.</summary>
    Whole
}

/// <summary>A still picture of a figure.</summary>
internal sealed class Portrait(string name, PortraitKind kind) : DrawnPicture
{
    private const float Size = 96;

    private static readonly SKPoint HeadCenter = new(120, 106);

    public override string CacheKey => $"{kind} {Wardrobe.GetOutfit(name).Words}";
    public override SKRect Frame =>
        kind == PortraitKind.Whole ? new(0, 0, FigurePart.FrameWidth, FigurePart.FrameHeight) : new(0, 0, Size, Size);
    public override SKPoint GroundPoint => kind == PortraitKind.Whole ? new(120, 264) : base.GroundPoint;

    public override void Paint(SKCanvas canvas)
    {
        Outfit outfit = Wardrobe.GetOutfit(name);
        if (kind == PortraitKind.Whole)
        {
            FigureParts.Shadow.Paint(canvas);
            outfit.Parts.Paint(canvas);
            return;
        }

        using SKPath outline = CreateOutline();
        if (kind != PortraitKind.Bust) PaintBackground(canvas, outline, outfit.Element);

        float headY = kind == PortraitKind.Bust ? Size * .49f : Size * .53f;
        float scale = kind == PortraitKind.Medal ? .62f : .7f;
        canvas.Save();
        canvas.ClipPath(outline, SKClipOperation.Intersect, antialias: true);
        canvas.Translate(Size / 2, headY);
        canvas.Scale(scale);
        canvas.Translate(-HeadCenter.X, -HeadCenter.Y);
        // Leave out the weapon. Only its tip would be visible next to the face.
        outfit.Parts.Paint(canvas, armed: false);
        canvas.Restore();

        if (kind == PortraitKind.Medal) Theme.Get("medal-ring").Paint(canvas, Frame, BoxState.Normal);
    }

    private static void PaintBackground(SKCanvas canvas, SKPath outline, string element)
    {
        using var paint = new SKPaint { IsAntialias = true };
        paint.Color = Theme.Color("ground-" + element);
        canvas.DrawPath(outline, paint);

        // Add a warm light from the upper left.
        var lightColor = new SKColor(0xFF, 0xE9, 0xB0, 0xB0);
        using SKShader light = SKShader.CreateRadialGradient(
            new SKPoint(Size * .35f, Size * .2f), radius: Size * .9f,
            [lightColor, lightColor.WithAlpha(0)], [0, .6f], SKShaderTileMode.Clamp);
        // With a gradient, only the opacity of the paint's color matters.
        paint.Color = SKColors.Black;
        paint.Shader = light;
        canvas.DrawPath(outline, paint);
    }

    private SKPath CreateOutline()
    {
        using var outline = new SKPathBuilder();
        switch (kind)
        {
            case PortraitKind.Card:
                outline.AddRoundRect(Frame, 8, 8, SKPathDirection.Clockwise);
                break;
            case PortraitKind.Medal:
                outline.AddCircle(Size / 2, Size / 2, Size / 2 - 5, SKPathDirection.Clockwise);
                break;
            default:
                // The lower half is a semicircle. At the top, horns and helmets can extend beyond the frame.
                outline.MoveTo(-12, -24);
                outline.LineTo(Size + 12, -24);
                outline.LineTo(Size + 12, Size / 2);
                outline.LineTo(Size, Size / 2);
                outline.ArcTo(new SKRect(0, 0, Size, Size), startAngle: 0, sweepAngle: 180, forceMoveTo: false);
                outline.LineTo(-12, Size / 2);
                outline.Close();
                break;
        }
        return outline.Detach();
    }
}
