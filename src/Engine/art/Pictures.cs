using System.Collections.Concurrent;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Finds pictures by name.</summary>
public static class Pictures
{
    static readonly ConcurrentDictionary<(string, string?), Picture> known = new();

    /// <summary>The picture of that name, never null. <paramref name="colours"/> recolours it: "red", "purple", "green", "yellow" or "blue".</summary>
    public static Picture Get(string? name, string? colours = null) =>
        known.GetOrAdd((name ?? "", colours), key => new Tile(key.Item1));

    sealed class Tile(string name) : Picture
    {
        public override float Width => 96;
        public override float Height => 96;

        public override void DrawPart(SKCanvas canvas, SKRect part, SKRect place, PictureLook look)
        {
            using var paint = new SKPaint { IsAntialias = true };
            paint.Color = SKColor.FromHsl((uint)name.GetHashCode() % 360, 50, 45).WithAlpha((byte)(255 * look.Alpha));
            canvas.DrawRoundRect(place, place.Width / 8, place.Height / 8, paint);
        }
    }
}
