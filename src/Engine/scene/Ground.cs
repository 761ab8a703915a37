using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture that lies flat on the ground of a scene. It is turned into pixels once, on another thread.</summary>
public sealed class Ground : Node
{
    private const float StripHeight = 3;
    private const int Bands = 8, TilePixels = 512;

    private static readonly SKPaint Plain = new();
    private static readonly SKSamplingOptions Sampling = new(SKFilterMode.Linear);
    private static (Picture Picture, SKRect Place, float PixelsPerUnit, Task<Pixels> Pixels)? _prepared;

    private readonly SceneCamera _camera;
    private readonly Task<Pixels> _pixels;
    private readonly float _pixelsPerUnit;

    /// <param name="place">The ground that the picture covers: x from left to right, z as top (far) and bottom (near).</param>
    public Ground(Picture picture, SKRect place, SceneCamera camera, float pixelsPerUnit = 3)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Place = place;
        _camera = camera;
        _pixelsPerUnit = pixelsPerUnit;
        if (_prepared is { } ready && (ready.Picture, ready.Place, ready.PixelsPerUnit) == (picture, place, pixelsPerUnit))
        {
            _pixels = ready.Pixels;
            _prepared = null;
        }
        else _pixels = Begin(picture, place, pixelsPerUnit);
        Scope.OnEnd(() => _pixels.ContinueWith(task => task.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion));
    }

    /// <summary>Begins to draw the pixels of a ground that is made soon.</summary>
    public static void Prepare(Picture picture, SKRect place, float pixelsPerUnit = 3)
    {
        if (_prepared is not { } ready || (ready.Picture, ready.Place, ready.PixelsPerUnit) != (picture, place, pixelsPerUnit))
            _prepared = (picture, place, pixelsPerUnit, Begin(picture, place, pixelsPerUnit));
    }

    public SKRect Place { get; }
    public bool Ready => _pixels.IsCompletedSuccessfully;

    protected override void OnDraw(SKCanvas canvas)
    {
        if (!Ready) return;
        if (canvas.Context != null)
        {
            canvas.Save();
            canvas.Concat(_camera.GroundMatrix(new(Place.Left, 0, Place.Top), _pixelsPerUnit));
            foreach ((SKImage tile, int x, int y) in _pixels.Result.Tiles) canvas.DrawImage(tile, x, y, Sampling, Plain);
            canvas.Restore();
        }
        else
        {
            DrawStrips(canvas, _pixels.Result.Whole);
        }
    }

    /// <summary>
    /// The camera never turns, so a low strip of the canvas shows the ground at one scale. Without a graphics card that is six
    /// times as fast as perspective.
    /// </summary>
    private void DrawStrips(SKCanvas canvas, SKImage image)
    {
        float top = Math.Max(0, Edge(Place.Top)), end = Math.Min(Height, Edge(Place.Bottom));
        float from = Row(top);
        for (; top < end; top += StripHeight)
        {
            float bottom = Math.Min(top + StripHeight, end), to = Row(bottom);
            float z = Place.Top - (from + to) / 2 / _pixelsPerUnit;
            float left = _camera.ToCanvas(new Vector3(Place.Left, 0, z)).X;
            float right = _camera.ToCanvas(new Vector3(Place.Right, 0, z)).X;
            canvas.DrawImage(image, new SKRect(0, from, image.Width, to), new SKRect(left, top, right, bottom), Sampling, Plain);
            from = to;
        }
    }

    /// <summary>The height of the canvas at which an edge lies; one behind the camera lies below everything.</summary>
    private float Edge(float z)
    {
        var edge = new Vector3(0, 0, z);
        return _camera.Depth(edge) > 0 ? _camera.ToCanvas(edge).Y : float.MaxValue;
    }

    /// <summary>The row of pixels that lies under a height of the canvas.</summary>
    private float Row(float y) => (Place.Top - _camera.ToGround(new Vector2(0, y)).Z) * _pixelsPerUnit;

    private static Task<Pixels> Begin(Picture picture, SKRect place, float pixelsPerUnit) =>
        Sprites.Watch(Task.Run(() => Paint(picture, place, pixelsPerUnit)));

    private static Pixels Paint(Picture picture, SKRect place, float pixelsPerUnit)
    {
        int width = (int)Math.Abs(place.Width * pixelsPerUnit), height = (int)Math.Abs(place.Height * pixelsPerUnit);
        using SKPicture shapes = Record(picture);
        using var pixels = new SKBitmap(new SKImageInfo(width, height));
        // A whole land takes long: every thread draws a band of it.
        Parallel.For(0, Bands, band =>
        {
            int top = height * band / Bands, bottom = height * (band + 1) / Bands;
            using SKSurface surface = SKSurface.Create(
                pixels.Info.WithSize(width, bottom - top), pixels.GetPixels() + top * pixels.RowBytes, pixels.RowBytes);
            surface.Canvas.Translate(0, -top);
            surface.Canvas.Scale(width / picture.Width, height / picture.Height);
            surface.Canvas.DrawPicture(shapes);
        });
        pixels.SetImmutable();
        return new Pixels(pixels);
    }

    private static SKPicture Record(Picture picture)
    {
        using var recorder = new SKPictureRecorder();
        var whole = new SKRect(0, 0, picture.Width, picture.Height);
        SKCanvas canvas = recorder.BeginRecording(whole);
        if (picture is DrawnPicture drawing)
        {
            // Not by way of the pixels that all frames share: the window may drop those meanwhile.
            canvas.Translate(-drawing.Frame.Left, -drawing.Frame.Top);
            drawing.Paint(canvas);
        }
        else picture.Draw(canvas, whole);
        return recorder.EndRecording();
    }

    /// <summary>The drawn ground. A graphics card gets it in tiles, so that it holds only those that are seen.</summary>
    private sealed class Pixels : IDisposable
    {
        public Pixels(SKBitmap whole)
        {
            Whole = SKImage.FromBitmap(whole);
            for (int y = 0; y < whole.Height; y += TilePixels)
            {
                for (int x = 0; x < whole.Width; x += TilePixels)
                {
                    // It shares the pixels of the whole.
                    using var part = new SKBitmap();
                    int right = Math.Min(x + TilePixels, whole.Width), bottom = Math.Min(y + TilePixels, whole.Height);
                    whole.ExtractSubset(part, new SKRectI(x, y, right, bottom));
                    Tiles.Add((SKImage.FromBitmap(part), x, y));
                }
            }
        }

        public SKImage Whole { get; }
        public List<(SKImage Image, int X, int Y)> Tiles { get; } = [];

        public void Dispose()
        {
            Whole.Dispose();
            foreach ((SKImage tile, _, _) in Tiles) tile.Dispose();
        }
    }
}
