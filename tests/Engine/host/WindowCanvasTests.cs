/*
 * Checks how WindowCanvas fits the game's canvas into windows with other proportions. The test
 * fills the canvas with red, draws it on a BitmapSurface and compares the converted coordinates
 * and the pixels near the corners. BitmapSurface stands in for a real window and keeps the last
 * frame readable.
 */
using System.Numerics;
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class WindowCanvasTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    /// <summary>
    /// The canvas keeps its proportions and the remaining space is split evenly. A window 1150 wide
    /// leaves (1150 - 750) / 2 = 200 on the left. At 375 by 1067, the scale is .5 and the canvas
    /// 667 high, which leaves (1067 - 667) / 2 = 200 at the top.
    /// </summary>
    [Theory]
    [InlineData(750, 1334, 0, 0)]
    [InlineData(1150, 1334, 200, 0)]
    [InlineData(375, 1067, 0, 200)]
    public void Canvas_is_centered_in_windows_of_any_shape(int width, int height, int left, int top)
    {
        _app.App.Root.Add(new Graph
        {
            Shape = Shape.Rectangle, Color = SKColors.Red, Width = App.CanvasWidth, Height = App.CanvasHeight,
        });
        _app.Step();
        using var surface = new BitmapSurface();
        using var canvas = new WindowCanvas(surface);
        // The window is resized after the first frame.
        canvas.Draw(_app.App, (500, 500));
        canvas.Draw(_app.App, (width, height));

        Assert.Equal(new Vector2(left, top), canvas.FromCanvas(0, 0));
        Assert.Equal(new Vector2(width - left, height - top), canvas.FromCanvas(App.CanvasWidth, App.CanvasHeight));
        Assert.Equal(new Vector2(App.CanvasWidth, App.CanvasHeight) / 2, canvas.ToCanvas(new Vector2(width, height) / 2));

        // These points are one pixel inside the corners, so blending at the edge doesn't matter.
        Assert.Equal(SKColors.Red, surface.Pixels.GetPixel(left + 1, top + 1));
        Assert.Equal(SKColors.Red, surface.Pixels.GetPixel(width - left - 2, height - top - 2));
        bool hasBackdrop = left + top > 0;
        // Max keeps the point in the bitmap on the axis without a margin.
        if (hasBackdrop) Assert.NotEqual(SKColors.Red, surface.Pixels.GetPixel(Math.Max(left - 2, 0), Math.Max(top - 2, 0)));
    }

    private sealed class BitmapSurface : WindowSurface
    {
        private SKCanvas? _canvas;

        public SKBitmap Pixels { get; private set; } = new();

        public override string Name => "bitmap";

        public override SKCanvas BeginFrame(int width, int height)
        {
            // Each frame replaces the bitmap, so Pixels is valid until the next BeginFrame.
            Dispose();
            Pixels = new SKBitmap(width, height);
            _canvas = new SKCanvas(Pixels);
            return _canvas;
        }

        public override void EndFrame() => _canvas!.Flush();

        public override void ShowFrame()
        {
        }

        public override void Dispose()
        {
            _canvas?.Dispose();
            Pixels.Dispose();
        }
    }
}
