/*
 * Builds the ripples for open water and streams, and draws waterfalls. Each motion is computed
 * from the time passed in, not accumulated per frame, so skipped frames don't disturb it. Ripples
 * change only their position and transparency, whereas a waterfall paints moving lines and circles
 * over its own picture.
 */
using SkiaSharp;

namespace VelkGame;

/// <summary>The city's animated water.</summary>
public static class CityWater
{
    private const float WaveSpacing = 36;

    public static IEnumerable<CityObject> CreateWaves(CityPlan plan)
    {
        foreach (float[] wave in plan.Waves)
            yield return new Wave(x: wave[0], z: wave[1]);

        foreach (float[][] points in plan.Streams)
        {
            var path = new GroundPath(points);
            // Rounds down, so a stream shorter than the spacing gets no waves. A length of 100
            // gives 2 waves, which start at 0 and 0.5 of the path, 50 units apart.
            int count = (int)(path.Length / WaveSpacing);
            for (int i = 0; i < count; i++)
                yield return new RiverWave(path, start: (float)i / count);
        }
    }

    /// <summary>A small wave that appears and disappears.</summary>
    private sealed class Wave(float x, float z) : CityObject("ripple", x, z, 1)
    {
        private const double Seconds = 5;

        /// <summary>
        /// The phase depends on the position, so that waves in different places don't pulse
        /// together. It mustn't be negative, because % would then return a negative age.
        /// </summary>
        private readonly float _centerX = x, _phase = MathF.Abs(x * 0.37f + z * 0.11f);

        protected override void Animate(double time)
        {
            // 0 when the wave appears, 1 when it's gone.
            float age = (float)((time / Seconds + _phase) % 1);
            Position = Position with { X = _centerX + 7 * (age - 0.5f) };
            // Transparency is 0 at both ends of the cycle, which hides the jump back from 3.5
            // units right of the center to 3.5 units left.
            Look = Look with { Alpha = 0.5f * MathF.Sin(age * MathF.PI) };
        }
    }

    /// <summary>A small wave that flows down a river.</summary>
    private sealed class RiverWave(GroundPath path, float start) : CityObject("ripple", 0, 0, 0.7f)
    {
        private const double UnitsPerSecond = 16;

        protected override void Animate(double time)
        {
            // Dividing by the length gives the same speed on every stream: 160 units take 10
            // seconds.
            float progress = (float)((time * UnitsPerSecond / path.Length + start) % 1);
            Position = path.GetPoint(progress * path.Length);
            // Fade in at the start of the river, and out at its end.
            Look = Look with { Alpha = Math.Min(0.9f, 8 * Math.Min(progress, 1 - progress)) };
        }
    }

    /// <summary>A waterfall with running water and foam.</summary>
    public sealed class Waterfall(CityPlan.Prop prop) : CityObject(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        /// <summary>
        /// A drop's upper end wraps after 104 - 22 = 82 units, so its lower end never passes the
        /// bottom.
        /// </summary>
        private const float Top = -104, Bottom = 0, DropLength = 22;

        private readonly SKPaint _water = new()
        {
            Color = new SKColor(0xEA, 0xF8, 0xFF, 0xB0), StrokeWidth = 3.5f, StrokeCap = SKStrokeCap.Round, IsAntialias = true,
        };

        protected override void Draw(SKCanvas canvas, double time)
        {
            base.Draw(canvas, time);
            DrawRunningWater(canvas, time);
            DrawFoam(canvas, time);
        }

        private void DrawRunningWater(SKCanvas canvas, double time)
        {
            const int dropCount = 7;
            for (int i = 0; i < dropCount; i++)
            {
                // Vary the start, so that the drops don't fall side by side.
                double distance = time * 90 + i * 47;
                float x = -30 + 10 * i;
                float y = Top + (float)(distance % (Bottom - Top - DropLength));
                canvas.DrawLine(x, y, x, y + DropLength, _water);
            }
        }

        private void DrawFoam(SKCanvas canvas, double time)
        {
            const int bubbleCount = 6;
            for (int i = 0; i < bubbleCount; i++)
            {
                float x = -38 + 15 * i;
                float height = 5 * (float)Math.Abs(Math.Sin(time * 3 + i * 1.9));
                canvas.DrawCircle(x, 4 - height, radius: 7, _water);
            }
        }
    }
}
