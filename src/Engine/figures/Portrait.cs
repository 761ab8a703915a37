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

/// <summary>A picture of a figure that doesn't move.</summary>
internal sealed class Portrait(string name, PortraitKind kind) : DrawnPicture
{
    private const float Size = 96;

    public override string CacheKey => $"{kind} {Wardrobe.GetOutfit(name).Words}";
    public override SKRect Frame =>
        kind == PortraitKind.Whole ? new(0, 0, FigurePart.FrameWidth, FigurePart.FrameHeight) : new(0, 0, Size, Size);
    public override SKPoint GroundPoint => kind == PortraitKind.Whole ? new(120, 264) : base.GroundPoint;

    public override void Paint(SKCanvas canvas)
    {
        Outfit outfit = Wardrobe.GetOutfit(name);
        FigureParts parts = outfit.Parts;
        if (kind == PortraitKind.Whole)
        {
            FigureParts.Shadow.Paint(canvas);
            parts.Paint(canvas);
            return;
        }
        using SKPath frame = CreateOutline();
        using var paint = new SKPaint { IsAntialias = true };
        if (kind != PortraitKind.Bust) PaintBackground(canvas, frame, outfit.Element, paint);

        canvas.Save();
        canvas.ClipPath(frame, SKClipOperation.Intersect, true);
        float scale = kind == PortraitKind.Medal ? .62f : .7f;
        canvas.Translate(Size / 2, kind == PortraitKind.Bust ? Size * .49f : Size * .53f);
        canvas.Scale(scale);
        canvas.Translate(-120, -106);
        // Leave out the weapon. Only its tip would be visible next to the face.
        parts.Paint(canvas, armed: false);
        canvas.Restore();

        if (kind == PortraitKind.Medal) Theme.Get("medal-ring").Paint(canvas, Frame, BoxState.Normal);
    }

    private static void PaintBackground(SKCanvas canvas, SKPath frame, string element, SKPaint paint)
    {
        paint.Color = Theme.Color("ground-" + element);
        canvas.DrawPath(frame, paint);
        using SKShader light = SKShader.CreateRadialGradient(new SKPoint(Size * .35f, Size * .2f), Size * .9f,
            [new SKColor(0xFF, 0xE9, 0xB0, 0xB0), new SKColor(0xFF, 0xE9, 0xB0, 0)], [0, .6f], SKShaderTileMode.Clamp);
        paint.Color = SKColors.Black;
        paint.Shader = light;
        canvas.DrawPath(frame, paint);
    }

    private SKPath CreateOutline()
    {
        using var outline = new SKPathBuilder();
        if (kind == PortraitKind.Card) outline.AddRoundRect(Frame, 8, 8, SKPathDirection.Clockwise);
        else if (kind == PortraitKind.Medal) outline.AddCircle(Size / 2, Size / 2, Size / 2 - 5, SKPathDirection.Clockwise);
        else
        {
            // Horns and helmets can extend beyond the frame at the top.
            outline.MoveTo(-12, -24);
            outline.LineTo(Size + 12, -24);
            outline.LineTo(Size + 12, Size / 2);
            outline.LineTo(Size, Size / 2);
            outline.ArcTo(new SKRect(0, 0, Size, Size), 0, 180, false);
            outline.LineTo(-12, Size / 2);
            outline.Close();
        }
        return outline.Detach();
    }
}
