using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Stands in for a picture that nobody has drawn yet: a tile whose colour and sign come from the name.</summary>
internal sealed class TilePicture(string name) : DrawnPicture
{
    public override string Key => "tile " + name;
    public override SKRect Frame => new(0, 0, 96, 96);

    public override void Paint(SKCanvas canvas)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColor.FromHsl(ArtNames.Hash(name) % 360, 50, 45) };
        canvas.DrawRoundRect(new SKRect(4, 4, 92, 92), 14, 14, paint);
    }
}
