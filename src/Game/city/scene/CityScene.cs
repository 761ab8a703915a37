using SkiaSharp;

namespace VelkGame;

/// <summary>
/// The scene of the player's city. It consists of the ground, the objects on it, the shadows over locked land, and the plots with
/// everything that the player can tap.
/// </summary>
public sealed class CityScene : Scene
{
    /// <summary>
    /// The area that the picture of the ground covers, in world units. Left and right are x; top (far) and bottom (near) are z.
    /// </summary>
    private static readonly SKRect GroundArea = new(-540, 550, 590, -700);

    private readonly Ground _ground;

    public CityScene()
    {
        Name = "Build";
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Clip = true;
        PlayerContext.Instance.cityModel.StartCityModule();

        var worldCamera = new SceneCamera(pitch: 65, fieldOfView: 60);
        CityPlan plan = CityPlan.Load();
        var groundLayer = new CityObjectLayer(worldCamera, CityWater.CreateWaves(plan));
        IEnumerable<CityObject> objects = [.. plan.Props.Select(CityLife.CreateObject), .. CityLife.CreateVillagers(plan)];
        var objectLayer = new CityObjectLayer(worldCamera, objects);
        var shadows = new Node { Name = "ShadowGroup" };
        var view = new CityView(plan, worldCamera, groundLayer, objectLayer, shadows);

        var camera = new BuildCameraController(worldCamera);
        _ground = new Ground(Pictures.Get("city-ground"), GroundArea, worldCamera);
        Add(camera);
        foreach (Node layer in (Node[])[_ground, groundLayer, objectLayer, shadows, view])
            camera.Add(layer);
        Add(new ConstructionController(this, view, camera));
    }

    /// <summary>
    /// Whether the visible part of the city has been loaded and can be drawn. Wait for this before showing the city.
    /// </summary>
    public bool Ready => _ground.Ready;
}
