using System.Numerics;
using SDL;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws an app into the window: its canvas as large as fits, in the middle of a quiet backdrop.</summary>
internal sealed class WindowCanvas : IDisposable
{
    private const uint Rgba8 = 0x8058;
    private static readonly SKColor BackdropTop = new(0x1A, 0x24, 0x45), BackdropBottom = new(0x0D, 0x11, 0x26);

    private readonly GRContext _context;
    private readonly SKPaint _backdrop = new();
    private GRBackendRenderTarget? _target;
    private SKSurface? _surface;
    private (int Width, int Height) _size;
    private Vector2 _corner;

    // Skia finds the functions of classic X11 contexts itself; those of EGL, as on Wayland, it must be told.
    public WindowCanvas() => _context =
        GRContext.CreateGl(GRGlInterface.Create() ?? GRGlInterface.Create(name => SDL3.SDL_GL_GetProcAddress(name)))
        ?? throw new InvalidOperationException("The window's graphics can't be used for drawing");

    public float PixelsPerUnit { get; private set; } = 1;

    public Vector2 ToCanvas(Vector2 pixels) => (pixels - _corner) / PixelsPerUnit;
    public Vector2 FromCanvas(float x, float y) => new Vector2(x, y) * PixelsPerUnit + _corner;

    public void Draw(App app, (int Width, int Height) size)
    {
        if (size != _size) Resize(size);
        _context.ResetContext();
        SKCanvas canvas = _surface!.Canvas;
        canvas.DrawRect(0, 0, size.Width, size.Height, _backdrop);
        canvas.Save();
        canvas.Translate(_corner.X, _corner.Y);
        canvas.Scale(PixelsPerUnit);
        canvas.ClipRect(new SKRect(0, 0, App.CanvasWidth, App.CanvasHeight));
        app.Draw(canvas);
        canvas.Restore();
        _context.Flush();
    }

    public void Dispose()
    {
        _surface?.Dispose();
        _target?.Dispose();
        _backdrop.Dispose();
        _context.Dispose();
    }

    private void Resize((int Width, int Height) size)
    {
        _size = size;
        PixelsPerUnit = Math.Min((float)size.Width / App.CanvasWidth, (float)size.Height / App.CanvasHeight);
        _corner = new Vector2(MathF.Round((size.Width - App.CanvasWidth * PixelsPerUnit) / 2),
            MathF.Round((size.Height - App.CanvasHeight * PixelsPerUnit) / 2));

        _surface?.Dispose();
        _target?.Dispose();
        _target = new GRBackendRenderTarget(size.Width, size.Height, 0, 8, new GRGlFramebufferInfo(0, Rgba8));
        _surface = SKSurface.Create(_context, _target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException("The window gave no surface to draw on");
        _backdrop.Shader?.Dispose();
        _backdrop.Shader = SKShader.CreateLinearGradient(
            SKPoint.Empty, new SKPoint(0, size.Height), [BackdropTop, BackdropBottom], SKShaderTileMode.Clamp);
    }
}
