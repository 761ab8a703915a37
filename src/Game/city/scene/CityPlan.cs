using System.Text.Json;

namespace VelkGame;

/// <summary>
/// Where things stand in the city, in units of the world: x to the right, z away from the viewer. Kinds are names of pictures.
/// </summary>
/// <param name="Waves">Where open water glitters, as x and z.</param>
/// <param name="Streams">Ways on which water flows.</param>
public sealed record CityPlan(
    CityPlan.Plot[] Plots, CityPlan.Group[] Groups, CityPlan.Prop[] Props,
    float[][] Waves, float[][][] Streams, CityPlan.Walk[] Walks)
{
    /// <summary>A picture at scale 1 is made for so many units of the canvas to a unit of the world.</summary>
    public const float PictureUnits = 4.35f;

    public static CityPlan Load()
    {
        string file = App.Current.Assets.Find("art/city-plan.json")!;
        return JsonSerializer.Deserialize<CityPlan>(File.ReadAllText(file), JsonSerializerOptions.Web)!;
    }

    /// <param name="Footprint">Width and depth.</param>
    public sealed record Plot(string Name, float X, float Z, float Scale, float[] Footprint);

    /// <summary>Land that lies in the shadow until the castle is high enough.</summary>
    /// <param name="Polygon">Its corners, as x and z.</param>
    /// <param name="Mist">Its clouds, as x, z and scale.</param>
    public sealed record Group(string Name, float[][] Polygon, float[][] Mist);

    public sealed record Prop(string Kind, float X, float Z, float Scale);

    /// <summary>A way on which people walk to and fro.</summary>
    public sealed record Walk(int Walkers, float[][] Way);
}
