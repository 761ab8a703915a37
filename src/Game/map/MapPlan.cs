using System.Numerics;
using System.Text.Json;
using SkiaSharp;

namespace VelkGame;

/// <summary>
/// The layout of a map, loaded from a file. Positions are in world units: x increases to the right, and z with the distance from
/// the viewer.
/// </summary>
/// <param name="Chapters">Regions of the campaign map.</param>
/// <param name="Places">Positions of the Daily Trials, as x and z.</param>
public sealed record MapPlan(
    MapPlan.Ground[] Grounds, MapPlan.View Eye, MapPlan.Region[] Chapters, float[][] Places, CityPlan.Prop[] Props)
{
    public static MapPlan Load(string name)
    {
        string file = App.Current.Assets.FindFile($"art/{name}.json")!;
        return JsonSerializer.Deserialize<MapPlan>(File.ReadAllText(file), JsonSerializerOptions.Web)!;
    }

    /// <summary>A picture of the ground, and the area that it covers.</summary>
    public sealed record Ground(string Picture, float Left, float Right, float Far, float Near)
    {
        public SKRect Land => new(Left, Far, Right, Near);
    }

    /// <summary>
    /// The camera's minimum and maximum height, and the part of the ground that the camera can center at its maximum height.
    /// </summary>
    public sealed record View(float Far, float Near, float Left, float Right, float Bottom, float Top, float Seconds)
    {
        // Horizontal distances from the camera to the edges of its view, divided by the camera's height. The distance to each
        // side is measured at the far edge.
        private const float SideDistance = 0.49f, FarDistance = 1.428f, NearDistance = -0.0875f;

        /// <summary>
        /// Limits of the camera's position. The lower the camera is, the farther it may move, because it sees less of the ground.
        /// </summary>
        public MapLimits Limits
        {
            get
            {
                // The plan limits the center of the view, but the camera itself is nearer to the viewer.
                var highX = new Vector2(Left, Right);
                Vector2 highZ = new Vector2(Bottom, Top) - new Vector2(MapCamera.CenterDistance * Far);

                float descent = Far - Near;
                Vector2 lowX = highX + new Vector2(-SideDistance, SideDistance) * descent;
                Vector2 lowZ = highZ + new Vector2(NearDistance, FarDistance) * descent;
                return new MapLimits(MinHeight: Near, MaxHeight: Far, lowX, lowZ, highX, highZ);
            }
        }
    }

    /// <param name="Name">The region's name, only for people who read the file.</param>
    /// <param name="Center">Point that the camera flies to.</param>
    /// <param name="Places">Positions of the region's dungeons, as x and z.</param>
    /// <param name="Polygon">Corners of the region, as x and z.</param>
    /// <param name="Mist">Clouds over the region while it's locked, as x, z and scale.</param>
    public sealed record Region(string Name, float[] Center, float[][] Places, float[][] Polygon, float[][] Mist)
    {
        public Vector3 CenterPoint => new(Center[0], 0, Center[1]);

        /// <summary>Returns whether a point on the ground is in the region.</summary>
        public bool Contains(Vector3 point)
        {
            // A line from the point to the right crosses the border an odd number of times if the point is inside.
            bool isInside = false;
            for (int i = 0; i < Polygon.Length; i++)
            {
                float[] previous = i == 0 ? Polygon[^1] : Polygon[i - 1];
                if (IsLeftOfEdge(point, Polygon[i], previous))
                    isInside = !isInside;
            }
            return isInside;
        }

        /// <summary>Returns whether a horizontal line from the point to the right crosses an edge of the region.</summary>
        private static bool IsLeftOfEdge(Vector3 point, float[] start, float[] end)
        {
            (float startX, float startZ) = (start[0], start[1]);
            (float endX, float endZ) = (end[0], end[1]);
            // If both ends are on the same side of the line, the edge doesn't cross it.
            bool isStartFarther = startZ > point.Z, isEndFarther = endZ > point.Z;
            if (isStartFarther == isEndFarther) return false;

            float crossingX = (endX - startX) * (point.Z - startZ) / (endZ - startZ) + startX;
            return point.X < crossingX;
        }
    }
}
