using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Animations for nodes that appear or disappear.</summary>
public static class Motion
{
    /// <summary>Duration of <see cref="ZoomIn"/>.</summary>
    public const double OpenSeconds = 0.18;

    /// <summary>Makes a node fade in and grow to its normal size.</summary>
    public static void ZoomIn(Node node) =>
        Tween.Run(OpenSeconds, progress =>
        {
            // The progress briefly exceeds 1, so that the node grows beyond its normal size and shrinks back.
            node.DrawnAlpha = Math.Min(progress, 1);
            node.DrawnScale = 0.9f + 0.1f * progress;
        }).Ease(Ease.OutBack).OwnedBy(node.Scope);

    /// <summary>Replaces a node that's about to be removed with a snapshot, and fades the snapshot out.</summary>
    public static void FadeOut(Node node)
    {
        Snapshot? snapshot = AddSnapshot(node);
        if (snapshot == null) return;

        Tween.Run(0.12, progress =>
        {
            snapshot.DrawnAlpha = 1 - progress;
            snapshot.DrawnScale = 1 - 0.05f * progress;
        }).OnComplete(snapshot.Dispose).OwnedBy(snapshot.Scope);
    }

    /// <summary>
    /// Keeps a snapshot of a screen that's being hidden until the next screen has opened on top of it. Otherwise, whatever is
    /// behind both screens would be visible for a moment.
    /// </summary>
    public static void KeepSnapshot(Node node)
    {
        Snapshot? snapshot = AddSnapshot(node);
        if (snapshot != null) Tween.Wait(OpenSeconds).OnComplete(snapshot.Dispose).OwnedBy(snapshot.Scope);
    }

    private static Snapshot? AddSnapshot(Node node)
    {
        if (node.Root == null || node.Parent is not { } parent) return null;
        var snapshot = new Snapshot(node) { SortingOrder = node.SortingOrder, Touchable = false };
        parent.AddAt(snapshot, parent.IndexOf(node));
        return snapshot;
    }

    private sealed class Snapshot : Node
    {
        private readonly SKPicture _picture;
        // Record the node at the window's scale, so that the pictures in it are rendered at the right resolution.
        private readonly float _scale = Sprites.WindowScale;

        public Snapshot(Node node)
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
