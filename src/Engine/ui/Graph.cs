using SkiaSharp;

namespace VelkGame.Engine;

public enum Shape { None, Rectangle, Ellipse }

/// <summary>A shape, or a placeholder for an effect or a character.</summary>
public class Graph : Node
{
    private const float MaxSmoothSize = 20;

    /// <summary>
    /// Keeps the edges of rectangles away from the exact centers of pixels, where two adjacent rectangles could leave a gap.
    /// </summary>
    private const float EdgeOffset = 0.0005f;

    private static readonly SKPaint Paint = new();

    public Shape Shape { get; set; }
    public SKColor Color { get; set; } = SKColors.White;
    public float CornerRadius { get; set; }

    /// <summary>The effect or character that's shown in the placeholder; null if it's empty.</summary>
    public Node? Content { get; private set; }

    /// <summary>Replaces the content of the placeholder. Null leaves it empty.</summary>
    public void SetContent(Node? content)
    {
        Content?.RemoveFromParent();
        Content = content;
        if (content != null) Add(content);
    }

    protected override bool AcceptsTouch(float x, float y) => Shape != Shape.None || base.AcceptsTouch(x, y);

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        if (Shape == Shape.None) return;

        // Don't smooth the edges of large rectangles, because that would leave a visible seam between adjacent ones.
        bool isSmall = Math.Min(Width, Height) < MaxSmoothSize;
        Paint.IsAntialias = Shape == Shape.Ellipse || CornerRadius > 0 || isSmall;
        Paint.Color = DrawnLook.ApplyTo(Color);

        if (Shape == Shape.Ellipse) canvas.DrawOval(Width / 2, Height / 2, Width / 2, Height / 2, Paint);
        else if (CornerRadius > 0) canvas.DrawRoundRect(0, 0, Width, Height, CornerRadius, CornerRadius, Paint);
        else canvas.DrawRect(EdgeOffset, EdgeOffset, Width, Height, Paint);
    }
}
