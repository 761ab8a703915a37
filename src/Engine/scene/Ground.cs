using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture that lies flat on the ground of a scene. It is turned into pixels once, on another thread.</summary>
public sealed class Ground : Node
{
    private static readonly SKPaint Plain = new();

    private readonly SceneCamera _camera;
    private readonly Task<SKImage> _pixels;
    private readonly float _pixelsPerUnit;

    /// <param name="place">The ground that the picture covers: x from left to right, z as top (far) and bottom (near).</param>
    public Ground(Picture picture, SKRect place, SceneCamera camera, float pixelsPerUnit = 3)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Place = place;
        _camera = camera;
        _pixelsPerUnit = pixelsPerUnit;
        _pixels = Task.Run(() => Paint(picture, place, pixelsPerUnit));
        Scope.OnEnd(() => _pixels.ContinueWith(task => task.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion));
    }

    public SKRect Place { get; }
    public bool Ready => _pixels.IsCompletedSuccessfully;

    protected override void OnDraw(SKCanvas canvas)
    {
        if (!Ready) return;
        canvas.Save();
        canvas.Concat(_camera.GroundMatrix(new(Place.Left, 0, Place.Top), _pixelsPerUnit));
        canvas.DrawImage(_pixels.Result, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), Plain);
        canvas.Restore();
    }

    private static SKImage Paint(Picture picture, SKRect place, float pixelsPerUnit)
    {
        float width = Math.Abs(place.Width) * pixelsPerUnit, height = Math.Abs(place.Height) * pixelsPerUnit;
        using SKSurface surface = SKSurface.Create(new SKImageInfo((int)width, (int)height));
        picture.Draw(surface.Canvas, new SKRect(0, 0, width, height));
        return surface.Snapshot();
    }
}
