using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>How things come and go, the same way everywhere.</summary>
public static class Motion
{
    private const double OpenSeconds = 0.18;

    /// <summary>Lets a node grow into view.</summary>
    public static void ZoomIn(Node node) =>
        Tween.Run(OpenSeconds, part =>
        {
            node.DrawnAlpha = Math.Min(part, 1);
            node.DrawnScale = 0.9f + 0.1f * part;
        }).Ease(Ease.OutBack).OwnedBy(node.Scope);

    /// <summary>Leaves a picture of a node that is about to go, and lets it fade.</summary>
    public static void FadeOut(Node node)
    {
        if (Leave(node) is not { } ghost) return;
        Tween.Run(0.12, part =>
        {
            ghost.DrawnAlpha = 1 - part;
            ghost.DrawnScale = 1 - 0.05f * part;
        }).OnComplete(ghost.Dispose).OwnedBy(ghost.Scope);
    }

    /// <summary>
    /// Leaves a picture of a node that goes because another one opens over it: what lies below both isn't seen between.
    /// </summary>
    public static void KeepSnapshot(Node node)
    {
        if (Leave(node) is { } ghost) Tween.Wait(OpenSeconds).OnComplete(ghost.Dispose).OwnedBy(ghost.Scope);
    }

    private static Ghost? Leave(Node node)
    {
        if (node.Root == null || node.Parent is not { } parent) return null;
        var ghost = new Ghost(node) { SortingOrder = node.SortingOrder, Touchable = false };
        parent.AddAt(ghost, parent.IndexOf(node));
        return ghost;
    }

    private sealed class Ghost : Node
    {
        private readonly SKPicture _picture;
        // As in the window: pictures have their pixels for this scale.
        private readonly float _scale = Sprites.WindowScale;

        public Ghost(Node node)
        {
            SetSize(node.Width, node.Height);
            SetPosition(node.X, node.Y);
            using var recorder = new SKPictureRecorder();
            SKCanvas canvas = recorder.BeginRecording(new SKRect(0, 0, Width * _scale, Height * _scale));
            canvas.Scale(_scale);
            node.DrawAtOrigin(canvas);
            _picture = recorder.EndRecording();
        }

        protected override void OnDraw(SKCanvas canvas) =>
            canvas.DrawPicture(_picture, SKMatrix.CreateScale(1 / _scale, 1 / _scale));

        protected override void OnDispose() => _picture.Dispose();
    }
}
