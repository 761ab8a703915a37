using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture that can be drawn at any size.</summary>
public abstract class Picture
{
    /// <summary>Original width, in canvas units.</summary>
    public abstract float Width { get; }
    public abstract float Height { get; }

    /// <summary>The point that touches the ground in a scene, in picture units.</summary>
    public virtual SKPoint GroundPoint => new(Width / 2, Height);

    /// <summary>
    /// Separates the drawings with these names, such as flags and smoke, from the rest of the picture, so that they can move.
    /// </summary>
    public virtual (Picture Body, IReadOnlyList<DetachedPart> Parts) DetachParts(params string[] names) => (this, []);

    public void Draw(SKCanvas canvas, SKRect target) => Draw(canvas, target, PictureLook.Plain);

    public void Draw(SKCanvas canvas, SKRect target, PictureLook look) =>
        DrawPart(canvas, new SKRect(0, 0, Width, Height), target, look);

    /// <summary>Draws a section of the picture, such as a tile or a part of a nine-slice.</summary>
    /// <param name="section">The section, in picture units.</param>
    /// <param name="target">The area of the canvas to fill.</param>
    public abstract void DrawPart(SKCanvas canvas, SKRect section, SKRect target, PictureLook look);
}

/// <summary>A part that was separated from a picture.</summary>
/// <param name="Matrix">Converts the part's units to those of the picture.</param>
public readonly record struct DetachedPart(string Name, SKMatrix Matrix);
