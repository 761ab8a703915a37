using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Parts of a figure that move together, combined in one picture. All these pictures have the same frame.</summary>
internal sealed class FigurePart(string colors, string[] parts, float widthScale = 1, bool mirrored = false) : DrawnPicture
{
    public const int FrameWidth = 240, FrameHeight = 280;

    public override string CacheKey => $"{colors} {string.Join(' ', parts)} {widthScale} {mirrored}";
    public override SKRect Frame => new(0, 0, FrameWidth, FrameHeight);

    public bool IsEmpty => parts.Length == 0;

    public override void Paint(SKCanvas canvas)
    {
        canvas.Save();
        // Stretch or mirror the parts around the middle of the frame.
        float scaleX = mirrored ? -widthScale : widthScale;
        canvas.Scale(scaleX, 1, FrameWidth / 2, 0);
        foreach (string part in parts)
        {
            ArtLibrary.Drawing? drawing = Pictures.Library.FindDrawing("part-" + part);
            if (drawing == null) EngineLog.Warn($"Figures have no part \"{part}\"");
            else drawing.File.Value.Draw(canvas, drawing.Id, colors);
        }
        canvas.Restore();
    }
}
