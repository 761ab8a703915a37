using System.Numerics;
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class WindowCanvasTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Canvas_is_centered_in_windows_of_any_shape()
    {
        _app.App.Root.Add(new Graph
        {
            Shape = Shape.Rectangle, Color = SKColors.Red, Width = App.CanvasWidth, Height = App.CanvasHeight,
        });
        _app.Step();
        using var surface = new Paper();
        using var canvas = new WindowCanvas(surface);
        foreach ((int width, int height, int left, int top) in ((int, int, int, int)[])
            [(750, 1334, 0, 0), (1150, 1334, 200, 0), (375, 1067, 0, 200)])
        {
            canvas.Draw(_app.App, (width, height));
            Assert.Equal(new Vector2(left, top), canvas.FromCanvas(0, 0));
            Assert.Equal(new Vector2(width - left, height - top), canvas.FromCanvas(App.CanvasWidth, App.CanvasHeight));
            Assert.Equal(new Vector2(App.CanvasWidth, App.CanvasHeight) / 2, canvas.ToCanvas(new Vector2(width, height) / 2));
            Assert.Equal((SKColors.Red, SKColors.Red), (At(left + 1, top + 1), At(width - left - 2, height - top - 2)));
            if (left + top > 0) Assert.NotEqual(SKColors.Red, At(Math.Max(left - 2, 0), Math.Max(top - 2, 0)));
        }

        SKColor At(int x, int y) => surface.Pixels.GetPixel(x, y);
    }

    private sealed class Paper : WindowSurface
    {
        private SKCanvas? _canvas;

        public SKBitmap Pixels { get; private set; } = new();

        public override string Name => "paper";

        public override SKCanvas BeginFrame(int width, int height)
        {
            Dispose();
            return _canvas = new SKCanvas(Pixels = new SKBitmap(width, height));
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
