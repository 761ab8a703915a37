using SkiaSharp;

namespace VelkGame;

/// <summary>The picture of a building in the city, with animated flags, torches and smoke.</summary>
public sealed class BuildingSprite(float x, float z, float scale) : CityObject("plot", x, z, scale)
{
    private const int PuffCount = 4;

    private static readonly Picture Puff = Pictures.Get("smoke-puff");

    private IReadOnlyList<DetachedPart> _parts = [];
    private Picture? _picture;

    /// <summary>Changes the picture. Its animated parts are drawn separately.</summary>
    public void Show(Picture picture)
    {
        if (picture == _picture) return;
        _picture = picture;
        (Picture, _parts) = picture.DetachParts("flag", "flag-red", "torch", "smoke");
    }

    protected override void Draw(SKCanvas canvas, double time)
    {
        base.Draw(canvas, time);
        if (_parts.Count == 0) return;

        canvas.Save();
        canvas.Translate(-Picture.GroundPoint.X, -Picture.GroundPoint.Y);
        for (int i = 0; i < _parts.Count; i++)
        {
            // Vary the timing, so that neighboring buildings don't move in sync.
            double partTime = time + Position.X * 0.1 + i * 0.7;
            DrawPart(canvas, _parts[i], partTime);
        }
        canvas.Restore();
    }

    private void DrawPart(SKCanvas canvas, DetachedPart part, double time)
    {
        canvas.Save();
        canvas.Concat(part.Matrix);
        if (part.Name == "smoke")
            DrawSmoke(canvas, time);
        else if (part.Name == "torch")
            DrawTorch(canvas, part.Name, time);
        else
            DrawFlag(canvas, part.Name, time);
        canvas.Restore();
    }

    /// <summary>Draws a waving flag. The pole, at x = 0, doesn't move.</summary>
    private void DrawFlag(SKCanvas canvas, string name, double time)
    {
        float width = 0.94f + 0.06f * (float)Math.Cos(time * 5);
        float slant = 0.14f * (float)Math.Sin(time * 5) + 0.06f * (float)Math.Sin(time * 8.3);
        canvas.Concat(new SKMatrix { ScaleX = width, SkewY = slant, ScaleY = 1, Persp2 = 1 });
        DrawStanding(canvas, Pictures.Get(name), Look);
    }

    private void DrawTorch(SKCanvas canvas, string name, double time)
    {
        DrawStanding(canvas, Pictures.Get(name), Look);
        CityLife.DrawGlow(canvas, x: 0, y: -22, radius: 18, time);
    }

    private static void DrawSmoke(SKCanvas canvas, double time)
    {
        for (int i = 0; i < PuffCount; i++)
        {
            // 0 when the puff leaves the chimney, 1 when it's gone.
            float age = (float)((time / 4 + (double)i / PuffCount) % 1);
            float x = 14 * age * age + 2 * MathF.Sin(age * 9 + i);
            float y = -46 * age;
            float radius = 4 + 9 * age;
            float alpha = 0.65f * (1 - age) * Math.Min(1, age * 6);
            CityLife.DrawRound(canvas, Puff, x, y, radius, alpha);
        }
    }
}
