/*
 * Fits the app's fixed-size canvas into a window of any shape. Draw updates the scale and corner
 * when the window's size changes, then paints between the surface's BeginFrame and EndFrame.
 * ToCanvas and FromCanvas share that scale and corner, so until the first Draw they return points
 * unchanged.
 */
using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws an app into the window. The canvas is as large as possible and centered on a dark backdrop.</summary>
internal sealed class WindowCanvas(WindowSurface surface) : IDisposable
{
    private static readonly SKColor BackdropTop = new(0x1A, 0x24, 0x45), BackdropBottom = new(0x0D, 0x11, 0x26);

    private readonly SKPaint _backdrop = new();
    private (int Width, int Height) _size;
    private Vector2 _corner;

    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>
    /// Takes pixels, not SDL's window coordinates. Points left of or above the canvas become
    /// negative.
    /// </summary>
    public Vector2 ToCanvas(Vector2 pixels) => (pixels - _corner) / PixelsPerUnit;
    public Vector2 FromCanvas(float x, float y) => new Vector2(x, y) * PixelsPerUnit + _corner;

    public void Draw(App app, (int Width, int Height) size)
    {
        if (size.Width <= 0 || size.Height <= 0) return;
        if (size != _size) Resize(size);
        // Without a canvas, the frame is skipped, and EndFrame isn't called either.
        if (surface.BeginFrame(size.Width, size.Height) is not { } canvas) return;

        canvas.Clear(BackdropBottom);
        // A zero corner means that the canvas leaves no visible border to paint.
        if (_corner != Vector2.Zero) canvas.DrawRect(0, 0, size.Width, size.Height, _backdrop);

        canvas.Save();
        canvas.Translate(_corner.X, _corner.Y);
        canvas.Scale(PixelsPerUnit);
        canvas.ClipRect(new SKRect(0, 0, App.CanvasWidth, App.CanvasHeight));
        app.Draw(canvas);
        canvas.Restore();

        surface.EndFrame();
    }

    public void Dispose() => _backdrop.Dispose();

    private void Resize((int Width, int Height) size)
    {
        _size = size;
        // Make the canvas as large as possible, and center it in the window.
        PixelsPerUnit = Math.Min((float)size.Width / App.CanvasWidth, (float)size.Height / App.CanvasHeight);
        // Whole pixels keep the canvas's edges sharp: 101 spare pixels give 50, not 50.5.
        float left = MathF.Round((size.Width - App.CanvasWidth * PixelsPerUnit) / 2);
        float top = MathF.Round((size.Height - App.CanvasHeight * PixelsPerUnit) / 2);
        _corner = new Vector2(left, top);

        // The gradient spans the window's height, so each new size needs another shader.
        _backdrop.Shader?.Dispose();
        _backdrop.Shader = SKShader.CreateLinearGradient(
            SKPoint.Empty, new SKPoint(0, size.Height), [BackdropTop, BackdropBottom], SKShaderTileMode.Clamp);
    }
}
