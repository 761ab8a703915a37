using SkiaSharp;

namespace VelkGame;

/// <summary>A land to travel: its ground, the places on it, and all that stands there.</summary>
public abstract class MapScene : Scene
{
    private const float PixelsPerUnit = 2.5f;

    private static readonly SKColor Sea = new(0x16, 0x1F, 0x42);

    private readonly List<Ground> _grounds;

    protected MapScene(MapPlan plan)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Clip = true;
        Plan = plan;
        var eye = new SceneCamera(65, 60);
        Camera = new PVECamera(eye, plan.Eye);
        _grounds = [.. plan.Grounds.Select(ground => new Ground(Pictures.Get(ground.Picture), ground.Land, eye, PixelsPerUnit))];
        Places = new CityObjectLayer(eye, []);
        Add(new Graph { Shape = Shape.Rectangle, Color = Sea, Touchable = false }).SetSize(Width, Height);
        Add(Camera);
        _grounds.ForEach(ground => Camera.Add(ground));
        Camera.Add(Places);
        Camera.Add(new CityObjectLayer(eye, plan.Props.Select(CityLife.CreateObject)));
        App.Current.Updating += MakeRoom;
        Scope.OnEnd(() => App.Current.Updating -= MakeRoom);
    }

    /// <summary>All of it can be drawn.</summary>
    public bool Ready => _grounds.TrueForAll(ground => ground.Ready);

    public PVECamera Camera { get; }

    protected MapPlan Plan { get; }

    /// <summary>What lies flat on the ground, below all that stands there.</summary>
    protected CityObjectLayer Places { get; }

    /// <summary>Under a fight nothing of the land can be seen.</summary>
    private void MakeRoom() => Visible = !FightUtil.Session.isInFight;
}
