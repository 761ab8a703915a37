using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>One layer of a style: a rounded box, a picture or a row of pictures, with what lies in it.</summary>
internal sealed class ThemeLayer
{
    /// <summary>Distances from the edges of the box around it; null leaves that edge free.</summary>
    public float? Left, Top, Right, Bottom;

    public float? Width, Height;

    /// <summary>In place of a height: how much it takes of the height around it.</summary>
    public float? HeightShare;

    /// <summary>From the upper left, clockwise.</summary>
    public float[] Corners = [0, 0, 0, 0];

    public ThemePaint? Fill, Line;
    public float LineWidth;
    public string? Picture;
    public bool Mirrored, Clip;
    public int Count = 1;
    public float Step;

    /// <summary>The states in which it is there; null is all of them.</summary>
    public BoxState[]? When;
    public ThemeLayer[] Inside = [];

    /// <summary>How much of the box's left and right end it needs unstretched.</summary>
    public float End
    {
        get
        {
            float width = Width ?? Math.Max(Math.Max(Corners[0], Corners[1]), Math.Max(Corners[2], Corners[3])) + LineWidth;
            float inset = Math.Max(Left ?? 0, Right ?? 0);
            return inset + Math.Max(width, Inside.Length == 0 ? 0 : Inside.Max(layer => layer.End));
        }
    }

    public void Paint(SKCanvas canvas, SKRect around, BoxState state)
    {
        if (When != null && !When.Contains(state)) return;
        SKRect box = Place(around);
        if (box.Width <= 0 || box.Height <= 0) return;
        if (Picture != null)
        {
            PaintPictures(canvas, box);
            return;
        }
        using var outline = new SKRoundRect();
        outline.SetRectRadii(box, [.. Corners.Select(corner => new SKPoint(corner, corner))]);
        using var paint = new SKPaint { IsAntialias = true };
        if (Fill != null)
        {
            Fill.Set(paint, box);
            canvas.DrawRoundRect(outline, paint);
        }
        if (Line != null)
        {
            paint.Shader = null;
            Line.Set(paint, box);
            paint.IsStroke = true;
            paint.StrokeWidth = LineWidth;
            canvas.DrawRoundRect(outline, paint);
        }
        if (Inside.Length == 0) return;
        if (Clip)
        {
            canvas.Save();
            canvas.ClipRect(box);
        }
        foreach (ThemeLayer layer in Inside) layer.Paint(canvas, box, state);
        if (Clip) canvas.Restore();
    }

    private void PaintPictures(SKCanvas canvas, SKRect box)
    {
        if (Pictures.Get(Picture) is not DrawnPicture picture) return;
        float first = -Step * (Count - 1) / 2;
        for (int i = 0; i < Count; i++)
        {
            canvas.Save();
            canvas.Translate(box.Left + first + i * Step, box.Top);
            if (Mirrored) canvas.Scale(-1, 1, box.Width / 2, 0);
            canvas.Scale(box.Width / picture.Width, box.Height / picture.Height);
            canvas.Translate(-picture.Frame.Left, -picture.Frame.Top);
            picture.Paint(canvas);
            canvas.Restore();
        }
    }

    private SKRect Place(SKRect around)
    {
        (float left, float right) = Span(around.Left, around.Right, Left, Right, Width);
        (float top, float bottom) = Span(around.Top, around.Bottom, Top, Bottom, HeightShare * around.Height ?? Height);
        return new SKRect(left, top, right, bottom);
    }

    // With a size it hangs at the edge that is given, or else in the middle.
    private static (float, float) Span(float from, float to, float? start, float? end, float? length)
    {
        if (length is not { } size) return (from + (start ?? 0), to - (end ?? 0));
        if (start is { } s) return (from + s, from + s + size);
        if (end is { } e) return (to - e - size, to - e);
        return ((from + to - size) / 2, (from + to + size) / 2);
    }
}
