using System.Numerics;
using System.Text.Json;
using SkiaSharp;

namespace VelkGame;

/// <summary>A land to travel, in units of the world: x to the right, z away from the viewer.</summary>
/// <param name="Chapters">The regions of the campaign's land.</param>
/// <param name="Places">The places of the daily trials, as x and z.</param>
public sealed record MapPlan(
    MapPlan.Ground[] Grounds, MapPlan.View Eye, MapPlan.Region[] Chapters, float[][] Places, CityPlan.Prop[] Props)
{
    public static MapPlan Load(string name)
    {
        string file = App.Current.Assets.Find($"art/{name}.json")!;
        return JsonSerializer.Deserialize<MapPlan>(File.ReadAllText(file), JsonSerializerOptions.Web)!;
    }

    /// <summary>A picture and the ground that it covers.</summary>
    public sealed record Ground(string Picture, float Left, float Right, float Far, float Near)
    {
        public SKRect Land => new(Left, Far, Right, Near);
    }

    /// <summary>How high the eye may be, and what may lie in the middle of its view while it is farthest.</summary>
    public sealed record View(float Far, float Near, float Left, float Right, float Bottom, float Top, float Seconds)
    {
        // What the eye sees of the ground at the height 1: how far to each side at the far edge, and how far ahead.
        private const float Aside = 0.49f, AheadMost = 1.428f, AheadLeast = -0.0875f;

        /// <summary>From nearer the eye may wander as far as leaves the same land in view.</summary>
        public MapLimits Limits
        {
            get
            {
                float lower = Far - Near;
                var (x, z) = (new Vector2(Left, Right), new Vector2(Bottom, Top) - new Vector2(MapCamera.Ahead * Far));
                return new MapLimits(
                    Near, Far, x + new Vector2(-Aside, Aside) * lower, z + new Vector2(AheadLeast, AheadMost) * lower, x, z);
            }
        }
    }

    /// <param name="Name">For whoever reads the plan.</param>
    /// <param name="Center">Where the eye flies to.</param>
    /// <param name="Places">Those of its dungeons, as x and z.</param>
    /// <param name="Polygon">Its corners.</param>
    /// <param name="Mist">The clouds over it while it is locked, as x, z and scale.</param>
    public sealed record Region(string Name, float[] Center, float[][] Places, float[][] Polygon, float[][] Mist)
    {
        public Vector3 Middle => new(Center[0], 0, Center[1]);

        /// <summary>Whether a point of the ground lies in it.</summary>
        public bool Contains(Vector3 point)
        {
            bool inside = false;
            for (int i = 0, last = Polygon.Length - 1; i < Polygon.Length; last = i++)
            {
                (float x, float z, float lastX, float lastZ) = (Polygon[i][0], Polygon[i][1], Polygon[last][0], Polygon[last][1]);
                if (z > point.Z != lastZ > point.Z && point.X < (lastX - x) * (point.Z - z) / (lastZ - z) + x) inside = !inside;
            }
            return inside;
        }
    }
}
