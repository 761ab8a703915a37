using System.Text.Json;

namespace VelkGame;

/// <summary>
/// The layout of the city, loaded from a file. Positions are in world units: x increases to the right, and z with the distance
/// from the viewer.
/// </summary>
/// <param name="Waves">Positions of small waves on open water, as x and z.</param>
/// <param name="Streams">Paths along which water flows.</param>
public sealed record CityPlan(
    CityPlan.Plot[] Plots, CityPlan.LockedLand[] Groups, CityPlan.Prop[] Props,
    float[][] Waves, float[][][] Streams, CityPlan.WalkingPath[] Walks)
{
    /// <summary>Pictures with a scale of 1 have their original size when a world unit is this many canvas units long.</summary>
    public const float PictureScale = 4.35f;

    public static CityPlan Load()
    {
        string file = App.Current.Assets.FindFile("art/city-plan.json")!;
        return JsonSerializer.Deserialize<CityPlan>(File.ReadAllText(file), JsonSerializerOptions.Web)!;
    }

    /// <param name="Footprint">Width and depth of the plot, in world units.</param>
    public sealed record Plot(string Name, float X, float Z, float Scale, float[] Footprint);

    /// <summary>Land that's covered by a shadow until the castle reaches a certain level.</summary>
    /// <param name="Polygon">Corners of the land, as x and z.</param>
    /// <param name="Mist">Clouds above the land, as x, z and scale.</param>
    public sealed record LockedLand(string Name, float[][] Polygon, float[][] Mist);

    /// <summary>An object without a function, such as a tree or a boat.</summary>
    /// <param name="Kind">Name of the object's picture.</param>
    public sealed record Prop(string Kind, float X, float Z, float Scale);

    /// <summary>A path on which villagers walk back and forth.</summary>
    public sealed record WalkingPath(int Walkers, float[][] Way);
}
