using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A drawing of the art files, in its own tones or in others.</summary>
internal sealed class SymbolPicture(ArtLibrary.Entry drawing, string? colours) : DrawnPicture
{
    private readonly Lazy<SKRect> _frame = new(() => drawing.Frame.IsEmpty ? Ink(drawing) : drawing.Frame);

    public override string Key => colours == null ? drawing.Id : $"{drawing.Id} {colours}";
    public override SKRect Frame => _frame.Value;

    // Things stand on the ground at 0 0; buildings have a frame around them that leaves room below.
    public override SKPoint Foot => drawing.Frame.IsEmpty ? new SKPoint(-Frame.Left, -Frame.Top) : new SKPoint(Width / 2, Height * .74f);

    public override void Paint(SKCanvas canvas)
    {
        if (!drawing.ReachesOver) canvas.ClipRect(Frame);
        drawing.File.Value.Draw(canvas, drawing.Id, colours);
    }

    private static SKRect Ink(ArtLibrary.Entry drawing)
    {
        using var recorder = new SKPictureRecorder();
        drawing.File.Value.Draw(recorder.BeginRecording(new SKRect(-2048, -2048, 2048, 2048), useRTree: true), drawing.Id, null);
        using SKPicture shapes = recorder.EndRecording();
        return shapes.CullRect;
    }
}
