using SkiaSharp;

namespace VelkGame.Engine;

public enum Shape { None, Rectangle, Ellipse }

/// <summary>A plain shape, or the holder of an effect or a figure.</summary>
public class Graph : Node
{
    public Shape Shape { get; set; }
    public SKColor Color { get; set; } = SKColors.White;
    public float Corner { get; set; }

    /// <summary>Puts a node into the holder in place of the one that was there.</summary>
    public void Hold(Node? content)
    {
        RemoveAll();
        if (content != null) Add(content);
    }

    protected override bool TakesTouch(float x, float y) => Shape != Shape.None || base.TakesTouch(x, y);
}
