using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>
/// A building plot in the city scene. Its building, the building's title and the ring of buttons are child nodes.
/// </summary>
public sealed class AreaItem : Node
{
    private static readonly SKColor Free = new(0x8F, 0xE3, 0x6B), Own = new(0xF8, 0xD0, 0x6B);

    private readonly SceneCamera _camera;
    private readonly CityObjectLayer _groundLayer, _land;
    private readonly CityPlan.Plot _place;
    private readonly CityObject _ground;
    private BuildingThing? _preview;
    private CityObject? _outline;

    public AreaItem(AreaData area, CityPlan.Plot place, SceneCamera camera, CityObjectLayer ground, CityObjectLayer land)
    {
        Name = area.m_Node;
        m_Area = area;
        _place = place;
        _camera = camera;
        _groundLayer = ground;
        _land = land;
        _ground = new CityObject("plot", place.X, place.Z, place.Scale);
        ground.Add(_ground);
        Scope.OnEnd(() => ground.Take(_ground));
        Scope.OnEnd(ClearPreviewBuilding);
        Add(new Base(this) { Name = "Base" });
        Refresh();
        Follow();
    }

    public AreaData m_Area { get; }
    public int m_Address => m_Area.m_AddressNumber;

    /// <summary>Height from which the camera looks at the plot.</summary>
    public float m_ObserveHeight => CityUtilClient.ObserveHeight;

    /// <summary>Center of the plot in the world.</summary>
    public Vector3 Ground => _ground.Place;

    /// <summary>Canvas units per world unit at the plot.</summary>
    public float Units => _camera.ScaleAt(Ground);

    /// <summary>Distance on the canvas from the plot's center down to its front corner.</summary>
    public float FrontEdge => _place.Footprint[1] / 2 * 0.9063f * Units;

    /// <summary>Adds the picture of a building to the plot. It's drawn together with the other objects of the city.</summary>
    public BuildingThing Stand(string picture)
    {
        var thing = new BuildingThing(_place.X, _place.Z, _place.Scale);
        thing.Show(Pictures.Get(picture));
        _land.Add(thing);
        return thing;
    }

    public void TakeAway(CityObject thing) => _land.Take(thing);

    public SKRect BoxOf(CityObject thing)
    {
        SKRect box = thing.Box(_camera);
        box.Offset(-X, -Y);
        return box;
    }

    public void Refresh() => _ground.Picture = Pictures.Get(m_Area.m_AreaState switch
    {
        EMAreaState.Locked => "plot-locked",
        EMAreaState.Empty => "plot-empty",
        _ => "plot",
    });

    /// <summary>Shows a translucent preview of a building on the plot.</summary>
    public void PreViewBuilding(EMBuildingType type)
    {
        ClearPreviewBuilding();
        if (ConfigDataMgr.Instance.GetBuildingPrefabNameByID((int)type) is not { } picture) return;
        _preview = Stand(picture);
        _preview.Look = PictureLook.Plain with { Alpha = 0.8f, Glow = 0.15f };
    }

    public void ClearPreviewBuilding()
    {
        if (_preview != null) TakeAway(_preview);
        _preview = null;
    }

    /// <summary>Highlights the plot as a free place for the building that's being moved.</summary>
    public void ShowOutline() => ShowOutline(Free);

    /// <summary>Highlights the plot of the building that's being moved.</summary>
    public void ShowSelfOutline() => ShowOutline(Own);

    public void HideOutline()
    {
        if (_outline != null) _groundLayer.Take(_outline);
        _outline = null;
    }

    protected override void OnUpdate(float seconds)
    {
        Follow();
        if (_outline == null) return;
        _outline.Look = _outline.Look with { Alpha = 0.7f + 0.3f * (float)Math.Sin(App.Current.Clock.FrameTime * 5) };
    }

    /// <summary>Shows a colored highlight under the plot.</summary>
    private void ShowOutline(SKColor color)
    {
        HideOutline();
        _outline = new CityObject("plot-mark", _place.X, _place.Z + 0.1f, _place.Scale)
        {
            Look = PictureLook.Plain with { Tint = color },
        };
        _groundLayer.Add(_outline);
    }

    private void Follow()
    {
        Vector2 place = _camera.ToCanvas(Ground);
        SetPosition(place.X, place.Y);
    }

    /// <summary>The ground of the plot, which handles taps. The plot's picture also has empty space above the ground.</summary>
    private sealed class Base(AreaItem area) : Node
    {
        protected override void OnUpdate(float seconds)
        {
            SKRect box = area.BoxOf(area._ground);
            // The ground is a rhombus that's 10 units wide for every 6 units of height.
            float depth = 0.6f * box.Width;
            SetPosition(box.Left, box.Top + 0.74f * box.Height - depth / 2);
            SetSize(box.Width, depth);
        }

        protected override bool AcceptsTouch(float x, float y) =>
            MathF.Abs(x / Width - 0.5f) + MathF.Abs(y / Height - 0.5f) < 0.5f;
    }
}
