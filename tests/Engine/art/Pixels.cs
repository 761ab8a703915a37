using SkiaSharp;

namespace VelkGame.Tests;

/// <summary>Draws on small transparent bitmaps and compares their pixels.</summary>
static class Pixels
{
    public static SKBitmap Draw(int width, int height, Action<SKCanvas> draw)
    {
        var bitmap = new SKBitmap(new SKImageInfo(width, height));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        // Another test may have used a different scale on this thread.
        Sprites.BeginFrame(canvas);
        draw(canvas);
        return bitmap;
    }

    public static SKBitmap Of(Picture picture, int size, PictureLook? look = null)
    {
        float scale = size / Math.Max(picture.Width, picture.Height);
        return Draw(size, size, canvas =>
            picture.Draw(canvas, new SKRect(0, 0, picture.Width * scale, picture.Height * scale), look ?? PictureLook.Plain));
    }

    public static bool IsEmpty(SKBitmap bitmap) => bitmap.Pixels.All(pixel => pixel.Alpha == 0);

    /// <summary>Returns whether two bitmaps are equal, except for rounding errors.</summary>
    public static bool Same(SKBitmap a, SKBitmap b) => a.Pixels.Zip(b.Pixels).All(pair =>
        Math.Abs(pair.First.Alpha - pair.Second.Alpha) < 8 && Math.Abs(pair.First.Red - pair.Second.Red) < 8
        && Math.Abs(pair.First.Green - pair.Second.Green) < 8 && Math.Abs(pair.First.Blue - pair.Second.Blue) < 8);
}
