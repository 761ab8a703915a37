using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A layer of a style: either a rounded box, which can contain other layers, or a picture, which can be repeated in a row.
/// </summary>
internal sealed class ThemeLayer
{
    /// <summary>
    /// Distances from the edges of the surrounding box. A layer with a width only needs a distance from the left or right edge.
    /// Without either, it's centered. The same applies to the height.
    /// </summary>
    public float? Left, Top, Right, Bottom;

    public float? Width, Height;

    /// <summary>Height relative to that of the surrounding box. It replaces <see cref="Height"/>.</summary>
    public float? RelativeHeight;

    /// <summary>Radii of the corners, clockwise from the upper left.</summary>
    public float[] Corners = [0, 0, 0, 0];

    public ThemePaint? Fill, Line;
    public float LineWidth;
    public string? Picture;
    public bool Mirrored, Clip;
    public int PictureCount = 1;
    public float PictureSpacing;

    /// <summary>States in which the layer is visible; null for all.</summary>
    public BoxState[]? States;
    public ThemeLayer[] Children = [];

    /// <summary>Width that this layer needs at the left and right ends of the box, which aren't stretched.</summary>
    public float EndWidth
    {
        get
        {
            float ownWidth = Width ?? Corners.Max() + LineWidth;
            float childWidth = Children.Length == 0 ? 0 : Children.Max(layer => layer.EndWidth);
            float inset = Math.Max(Left ?? 0, Right ?? 0);
            return inset + Math.Max(ownWidth, childWidth);
        }
    }

    public void Paint(SKCanvas canvas, SKRect surroundingBox, BoxState state)
    {
        if (States != null && !States.Contains(state)) return;
        SKRect box = GetBox(surroundingBox);
        if (box.Width <= 0 || box.Height <= 0) return;

        if (Picture != null)
        {
            PaintPictures(canvas, box);
            return;
        }
        PaintBox(canvas, box);
        if (Children.Length > 0) PaintChildren(canvas, box, state);
    }

    private void PaintBox(SKCanvas canvas, SKRect box)
    {
        using var outline = new SKRoundRect();
        outline.SetRectRadii(box, [.. Corners.Select(corner => new SKPoint(corner, corner))]);
        using var paint = new SKPaint { IsAntialias = true };
        if (Fill != null)
        {
            Fill.ApplyTo(paint, box);
            canvas.DrawRoundRect(outline, paint);
        }
        if (Line != null)
        {
            // Remove the gradient of the fill, because the line may have a plain color.
            paint.Shader = null;
            Line.ApplyTo(paint, box);
            paint.IsStroke = true;
            paint.StrokeWidth = LineWidth;
            canvas.DrawRoundRect(outline, paint);
        }
    }

    private void PaintChildren(SKCanvas canvas, SKRect box, BoxState state)
    {
        if (Clip)
        {
            canvas.Save();
            canvas.ClipRect(box);
        }
        foreach (ThemeLayer layer in Children) layer.Paint(canvas, box, state);
        if (Clip) canvas.Restore();
    }

    /// <summary>Draws the layer's picture, or several copies side by side.</summary>
    private void PaintPictures(SKCanvas canvas, SKRect box)
    {
        if (Pictures.Get(Picture) is not DrawnPicture picture) return;
        float firstOffset = -PictureSpacing * (PictureCount - 1) / 2;
        for (int i = 0; i < PictureCount; i++)
        {
            canvas.Save();
            canvas.Translate(box.Left + firstOffset + i * PictureSpacing, box.Top);
            if (Mirrored) canvas.Scale(-1, 1, box.Width / 2, 0);
            canvas.Scale(box.Width / picture.Width, box.Height / picture.Height);
            canvas.Translate(-picture.Frame.Left, -picture.Frame.Top);
            picture.Paint(canvas);
            canvas.Restore();
        }
    }

    private SKRect GetBox(SKRect surroundingBox)
    {
        float? height = (RelativeHeight * surroundingBox.Height) ?? Height;
        (float left, float right) = GetSpan(surroundingBox.Left, surroundingBox.Right, Left, Right, Width);
        (float top, float bottom) = GetSpan(surroundingBox.Top, surroundingBox.Bottom, Top, Bottom, height);
        return new SKRect(left, top, right, bottom);
    }

    /// <summary>
    /// Returns the start and end of a layer along one axis. A layer with a length is aligned to the edge whose distance is given,
    /// or centered if neither distance is given.
    /// </summary>
    private static (float Start, float End) GetSpan(
        float outerStart, float outerEnd, float? startDistance, float? endDistance, float? length)
    {
        float start = outerStart + (startDistance ?? 0);
        float end = outerEnd - (endDistance ?? 0);
        if (length == null) return (start, end);
        if (startDistance != null) return (start, start + length.Value);
        if (endDistance != null) return (end - length.Value, end);
        return ((outerStart + outerEnd - length.Value) / 2, (outerStart + outerEnd + length.Value) / 2);
    }
}
