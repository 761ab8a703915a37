using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture of a style's box, in a certain state and size.</summary>
internal sealed class BoxPicture(Style style, BoxState state, float width, float height) : DrawnPicture
{
    public override string CacheKey => $"{style.Name} {state} {width} {height}";
    public override SKRect Frame { get; } = new(0, 0, width, height);
    public override void Paint(SKCanvas canvas) => style.Paint(canvas, Frame, state);
}
