using SkiaSharp;

namespace VelkGame;

/// <summary>
/// The city as the player sees it all day: ground, all that stands on it, the dusk over locked land, and on top the plots with
/// what can be touched.
/// </summary>
public sealed class CityScene : Scene
{
    /// <summary>The ground that the picture covers: x from left to right, z as top (far) and bottom (near).</summary>
    private static readonly SKRect Land = new(-540, 550, 590, -700);

    private readonly Ground _ground;

    public CityScene()
    {
        Name = "Build";
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Clip = true;
        PlayerContext.Instance.cityModel.StartCityModule();

        var eye = new SceneCamera(65, 60);
        CityPlan plan = CityPlan.Load();
        var plots = new CityObjectLayer(eye, CityWater.Make(plan));
        var land = new CityObjectLayer(eye, [.. plan.Props.Select(CityLife.CreateObject), .. CityLife.CreateVillagers(plan)]);
        var shadows = new Node { Name = "ShadowGroup" };
        var view = new CityView(plan, eye, plots, land, shadows);

        var camera = new BuildCameraController(eye);
        _ground = new Ground(Pictures.Get("city-ground"), Land, eye);
        Add(camera);
        foreach (Node layer in (Node[])[_ground, plots, land, shadows, view]) camera.Add(layer);
        Add(new ConstructionController(this, view, camera));
    }

    /// <summary>All of it can be drawn. The ground takes a moment, so whoever shows the city had better wait for this.</summary>
    public bool Ready => _ground.Ready;
}
