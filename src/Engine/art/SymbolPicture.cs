using System.Collections.Concurrent;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A drawing from the art files, in its original colors or in different ones.</summary>
internal sealed class SymbolPicture(ArtLibrary.Drawing drawing, string? colors, string[]? omittedIds = null) : DrawnPicture
{
    private readonly Lazy<SKRect> _frame = new(() => drawing.Frame.IsEmpty ? MeasureShapes(drawing) : drawing.Frame);
    private readonly ConcurrentDictionary<string, (Picture, IReadOnlyList<DetachedPart>)> _detached = new();

    public override string CacheKey => $"{drawing.Id} {colors} {string.Join(' ', omittedIds ?? [])}".TrimEnd();
    public override SKRect Frame => _frame.Value;
    public override SKRect PaintArea => drawing.HasOverflow ? Unlimited : Frame;

    // Drawings without a frame touch the ground at 0, 0. Buildings have a frame that leaves some space below the ground.
    public override SKPoint GroundPoint =>
        drawing.Frame.IsEmpty ? new SKPoint(-Frame.Left, -Frame.Top) : new SKPoint(Width / 2, Height * .74f);

    public override void Paint(SKCanvas canvas)
    {
        canvas.ClipRect(PaintArea);
        drawing.File.Value.Draw(canvas, drawing.Id, colors, omittedIds);
    }

    public override (Picture Body, IReadOnlyList<DetachedPart> Parts) DetachParts(params string[] names) =>
        _detached.GetOrAdd(string.Join(' ', names), _ => SeparateParts(names));

    /// <summary>Separates parts from the rest of the drawing, the body, so that they can be moved independently.</summary>
    private (Picture Body, IReadOnlyList<DetachedPart> Parts) SeparateParts(string[] names)
    {
        // Draw only to find out where the parts are. The recording itself isn't used.
        using var recorder = new SKPictureRecorder();
        SKCanvas canvas = recorder.BeginRecording(Frame);
        canvas.Translate(-Frame.Left, -Frame.Top);
        var parts = new List<DetachedPart>();
        drawing.File.Value.Draw(canvas, drawing.Id, colors, omittedIds: names, onOmitted: AddPart);

        Picture body = parts.Count == 0 ? this : new SymbolPicture(drawing, colors, omittedIds: names);
        return (body, parts);

        void AddPart(string name, SKMatrix matrix) => parts.Add(new DetachedPart(name, matrix));
    }

    private static SKRect MeasureShapes(ArtLibrary.Drawing drawing)
    {
        using var recorder = new SKPictureRecorder();
        SKCanvas canvas = recorder.BeginRecording(new SKRect(-2048, -2048, 2048, 2048), useRTree: true);
        drawing.File.Value.Draw(canvas, drawing.Id, classes: null);
        using SKPicture shapes = recorder.EndRecording();
        return shapes.CullRect;
    }
}
