using SkiaSharp;

namespace VelkGame;

/// <summary>Base class for the campaign map and the map of the Daily Trials.</summary>
public abstract class MapScene : Scene
{
    private const float PixelsPerUnit = 2.5f;

    private static readonly SKColor SeaColor = new(0x16, 0x1F, 0x42);

    private readonly List<Ground> _grounds;

    protected MapScene(MapPlan plan)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Clip = true;
        Plan = plan;

        var worldCamera = new SceneCamera(pitch: 65, fieldOfView: 60);
        Camera = new PVECamera(worldCamera, plan.Eye);
        _grounds = [.. plan.Grounds.Select(ground =>
            new Ground(Pictures.Get(ground.Picture), ground.Land, worldCamera, PixelsPerUnit))];
        FlatObjects = new CityObjectLayer(worldCamera, []);

        Add(new Graph { Shape = Shape.Rectangle, Color = SeaColor, Touchable = false }).SetSize(Width, Height);
        Add(Camera);
        foreach (Ground ground in _grounds)
            Camera.Add(ground);
        Camera.Add(FlatObjects);
        Camera.Add(new CityObjectLayer(worldCamera, plan.Props.Select(CityLife.CreateObject)));

        App.Current.Updating += HideDuringFights;
        Scope.OnEnd(() => App.Current.Updating -= HideDuringFights);
    }

    /// <summary>Whether the visible part of the map has been loaded and can be drawn.</summary>
    public bool Ready => _grounds.TrueForAll(ground => ground.Ready);

    public PVECamera Camera { get; }

    protected MapPlan Plan { get; }

    /// <summary>Objects that lie flat on the ground, below all others.</summary>
    protected CityObjectLayer FlatObjects { get; }

    /// <summary>Hides the map during fights, which cover it completely.</summary>
    private void HideDuringFights() => Visible = !FightUtil.Session.isInFight;
}
