using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>Creates the objects in the city and on the maps. Many of them move, such as flags, boats and flames.</summary>
public static class CityLife
{
    private static readonly Picture Glow = Pictures.Get("flame-glow");

    public static CityObject CreateObject(CityPlan.Prop prop) => prop.Kind switch
    {
        "banner" or "banner-red" => new SwayingProp(prop, amplitude: 0.05f, speed: 1.7f),
        "birch" or "tree" or "reeds" => new SwayingProp(prop, amplitude: 0.02f, speed: 1.1f),
        "rowboat" or "longship" or "serpent" or "lilies" => new FloatingProp(prop),
        "road-torch" => new BurningProp(prop, flameY: -44, glowRadius: 30),
        "beacon" => new BurningProp(prop, flameY: -112, glowRadius: 80),
        "waterfall" => new CityWater.Waterfall(prop),
        _ => new CityObject(prop.Kind, prop.X, prop.Z, prop.Scale),
    };

    public static IEnumerable<CityObject> CreateVillagers(CityPlan plan)
    {
        const int portraitCount = 8;
        int villagerCount = 0;
        foreach (CityPlan.WalkingPath walk in plan.Walks)
        {
            var path = new GroundPath(walk.Way);
            for (int i = 0; i < walk.Walkers; i++)
            {
                string figure = $"portrait-{villagerCount % portraitCount + 1}";
                villagerCount++;
                // Spread the villagers evenly over the round trip.
                yield return new Villager(figure, path, start: (i + 0.4f) / walk.Walkers);
            }
        }
    }

    /// <summary>Draws the flickering light around a flame.</summary>
    public static void DrawGlow(SKCanvas canvas, float x, float y, float radius, double time)
    {
        float flicker = (float)(Math.Sin(time * 9 + x) + Math.Sin(time * 13.7 + 2 * x));
        float alpha = 0.5f + 0.12f * flicker;
        DrawRound(canvas, Glow, x, y, radius * (1 + 0.05f * flicker), alpha);
    }

    /// <summary>
    /// Draws a round picture centered on a point. This is faster than drawing a circle, which would interrupt a batch of
    /// pictures.
    /// </summary>
    public static void DrawRound(SKCanvas canvas, Picture picture, float x, float y, float radius, float alpha)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(2 * radius / picture.Width);
        SKRect centered = SKRect.Create(-picture.Width / 2, -picture.Height / 2, picture.Width, picture.Height);
        picture.Draw(canvas, centered, PictureLook.Plain with { Alpha = alpha });
        canvas.Restore();
    }

    private static float GetAnimationPhase(CityPlan.Prop prop) => prop.X * 0.13f + prop.Z * 0.07f;

    private sealed class SwayingProp(CityPlan.Prop prop, float amplitude, float speed)
        : CityObject(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private readonly float _phase = GetAnimationPhase(prop);

        protected override void Animate(double time) =>
            Lean = amplitude * (float)(Math.Sin(time * speed + _phase) + 0.4 * Math.Sin(time * speed * 2.7));
    }

    private sealed class FloatingProp(CityPlan.Prop prop) : CityObject(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private readonly Vector3 _center = new(prop.X, 0, prop.Z);
        private readonly float _phase = GetAnimationPhase(prop);

        protected override void Animate(double time)
        {
            float drift = 3 * (float)Math.Sin(time * 0.3 + _phase);
            float bob = 0.6f * (float)Math.Sin(time * 1.1 + _phase);
            Position = _center + new Vector3(drift, bob, 0);
            Lean = 0.03f * (float)Math.Sin(time * 0.8 + _phase);
        }
    }

    /// <param name="flameY">Vertical position of the flame, in units of the picture.</param>
    /// <param name="glowRadius">Radius of the flame's glow, in units of the picture.</param>
    private sealed class BurningProp(CityPlan.Prop prop, float flameY, float glowRadius)
        : CityObject(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private readonly float _phase = GetAnimationPhase(prop);

        protected override void Draw(SKCanvas canvas, double time)
        {
            base.Draw(canvas, time);
            DrawGlow(canvas, 0, flameY, glowRadius, time + _phase);
        }
    }
}
