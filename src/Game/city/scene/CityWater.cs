using SkiaSharp;

namespace VelkGame;

/// <summary>Creates the animated water of the city.</summary>
public static class CityWater
{
    private const float WaveSpacing = 36;

    public static IEnumerable<CityObject> CreateWaves(CityPlan plan)
    {
        foreach (float[] wave in plan.Waves) yield return new Wave(wave[0], wave[1]);
        foreach (float[][] points in plan.Streams)
        {
            var way = new GroundPath(points);
            int count = (int)(way.Length / WaveSpacing);
            for (int i = 0; i < count; i++) yield return new RiverWave(way, (float)i / count);
        }
    }

    /// <summary>A small wave that appears and disappears.</summary>
    private sealed class Wave(float x, float z) : CityObject("ripple", x, z, 1)
    {
        private const double Seconds = 5;

        private readonly float _centerX = x, _phase = MathF.Abs(x * 0.37f + z * 0.11f);

        protected override void Animate(double time)
        {
            float part = (float)((time / Seconds + _phase) % 1);
            Position = Position with { X = _centerX + 7 * (part - 0.5f) };
            Look = Look with { Alpha = 0.5f * MathF.Sin(part * MathF.PI) };
        }
    }

    /// <summary>A small wave that flows down a river.</summary>
    private sealed class RiverWave(GroundPath path, float start) : CityObject("ripple", 0, 0, 0.7f)
    {
        private const double UnitsPerSecond = 16;

        protected override void Animate(double time)
        {
            float part = (float)((time * UnitsPerSecond / path.Length + start) % 1);
            Position = path.GetPoint(part * path.Length);
            Look = Look with { Alpha = Math.Min(0.9f, 8 * Math.Min(part, 1 - part)) };
        }
    }

    /// <summary>A waterfall with running water and foam.</summary>
    public sealed class Waterfall(CityPlan.Prop prop) : CityObject(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private const float Top = -104, Bottom = 0, DropLength = 22;

        private readonly SKPaint _water = new()
        {
            Color = new SKColor(0xEA, 0xF8, 0xFF, 0xB0), StrokeWidth = 3.5f, StrokeCap = SKStrokeCap.Round, IsAntialias = true,
        };

        protected override void Draw(SKCanvas canvas, double time)
        {
            base.Draw(canvas, time);
            for (int i = 0; i < 7; i++)
            {
                float x = -30 + 10 * i, y = Top + (float)((time * 90 + i * 47) % (Bottom - Top - DropLength));
                canvas.DrawLine(x, y, x, y + DropLength, _water);
            }
            for (int i = 0; i < 6; i++)
                canvas.DrawCircle(-38 + 15 * i, 4 - 5 * MathF.Abs(MathF.Sin((float)time * 3 + i * 1.9f)), 7, _water);
        }
    }
}
