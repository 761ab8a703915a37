using System.Numerics;
using SkiaSharp;

namespace VelkGame;

/// <summary>
/// A building plot in the city scene. Its building, the building's title and the ring of buttons are child nodes.
/// </summary>
public sealed class AreaItem : Node
{
    /// <summary>
    /// Factors by which depths and heights appear shortened on the canvas, because the camera looks down at an angle of 65°.
    /// </summary>
    internal const float DepthRatio = 0.9063f, HeightRatio = 0.4226f;

    private static readonly SKColor FreeColor = new(0x8F, 0xE3, 0x6B), OwnColor = new(0xF8, 0xD0, 0x6B);

    private readonly SceneCamera _camera;
    private readonly CityObjectLayer _groundLayer, _objectLayer;
    private readonly CityPlan.Plot _plan;
    private readonly CityObject _ground;
    private BuildingSprite? _preview;
    private CityObject? _outline;

    public AreaItem(
        AreaData area, CityPlan.Plot plan, SceneCamera camera, CityObjectLayer groundLayer, CityObjectLayer objectLayer)
    {
        Name = area.m_Node;
        m_Area = area;
        _plan = plan;
        _camera = camera;
        _groundLayer = groundLayer;
        _objectLayer = objectLayer;

        _ground = new CityObject("plot", plan.X, plan.Z, plan.Scale);
        groundLayer.Add(_ground);
        Scope.OnEnd(() => groundLayer.Remove(_ground));
        Scope.OnEnd(ClearPreviewBuilding);

        Add(new TapArea(this) { Name = "Base" });
        Refresh();
        UpdatePosition();
    }

    public AreaData m_Area { get; }
    public int m_Address => m_Area.m_AddressNumber;

    /// <summary>Height of the camera after it has zoomed in on the plot.</summary>
    public float m_ObserveHeight => CityUtilClient.ObserveHeight;

    /// <summary>Position of the plot's center in the world.</summary>
    public Vector3 GroundCenter => _ground.Position;

    /// <summary>Canvas units per world unit at the plot.</summary>
    public float CanvasScale => _camera.ScaleAt(GroundCenter);

    /// <summary>Distance on the canvas from the plot's center down to its front corner.</summary>
    public float FrontEdge => _plan.Footprint[1] / 2 * DepthRatio * CanvasScale;

    /// <summary>Adds the picture of a building to the plot. It's drawn together with the other objects of the city.</summary>
    public BuildingSprite AddBuilding(string picture)
    {
        var building = new BuildingSprite(_plan.X, _plan.Z, _plan.Scale);
        building.Show(Pictures.Get(picture));
        _objectLayer.Add(building);
        return building;
    }

    public void RemoveObject(CityObject item) => _objectLayer.Remove(item);

    /// <summary>Returns the bounds of an object's picture, relative to the center of the plot.</summary>
    public SKRect GetBounds(CityObject item)
    {
        SKRect bounds = item.GetBounds(_camera);
        bounds.Offset(-X, -Y);
        return bounds;
    }

    public void Refresh()
    {
        string picture = m_Area.m_AreaState switch
        {
            EMAreaState.Locked => "plot-locked",
            EMAreaState.Empty => "plot-empty",
            _ => "plot",
        };
        _ground.Picture = Pictures.Get(picture);
    }

    /// <summary>Shows a translucent preview of a building on the plot.</summary>
    public void PreViewBuilding(EMBuildingType type)
    {
        ClearPreviewBuilding();
        if (ConfigDataMgr.Instance.GetBuildingPrefabNameByID((int)type) is not { } picture) return;

        _preview = AddBuilding(picture);
        _preview.Look = PictureLook.Plain with { Alpha = 0.8f, Glow = 0.15f };
    }

    public void ClearPreviewBuilding()
    {
        if (_preview != null)
            RemoveObject(_preview);
        _preview = null;
    }

    /// <summary>Highlights the plot as a possible destination for the building that's being moved.</summary>
    public void ShowOutline() => ShowOutline(FreeColor);

    /// <summary>Highlights the plot of the building that's being moved.</summary>
    public void ShowSelfOutline() => ShowOutline(OwnColor);

    public void HideOutline()
    {
        if (_outline != null)
            _groundLayer.Remove(_outline);
        _outline = null;
    }

    protected override void OnUpdate(float seconds)
    {
        UpdatePosition();
        if (_outline == null) return;

        float pulse = (float)Math.Sin(App.Current.Clock.FrameTime * 5);
        _outline.Look = _outline.Look with { Alpha = 0.7f + 0.3f * pulse };
    }

    /// <summary>Shows a colored highlight under the plot.</summary>
    private void ShowOutline(SKColor color)
    {
        HideOutline();
        // Objects that are farther away are drawn first, so the highlight has to be slightly farther away than the plot.
        _outline = new CityObject("plot-mark", _plan.X, _plan.Z + 0.1f, _plan.Scale)
        {
            Look = PictureLook.Plain with { Tint = color },
        };
        _groundLayer.Add(_outline);
    }

    private void UpdatePosition()
    {
        Vector2 position = _camera.ToCanvas(GroundCenter);
        SetPosition(position.X, position.Y);
    }

    /// <summary>
    /// Handles taps on the plot. Only the ground accepts taps, because the upper part of the plot's picture is empty.
    /// </summary>
    private sealed class TapArea(AreaItem plot) : Node
    {
        protected override void OnUpdate(float seconds)
        {
            SKRect picture = plot.GetBounds(plot._ground);
            float centerY = picture.Top + 0.74f * picture.Height;
            // The ground is a rhombus that's 10 units wide for every 6 units of height.
            float height = 0.6f * picture.Width;
            SetPosition(picture.Left, centerY - height / 2);
            SetSize(picture.Width, height);
        }

        protected override bool AcceptsTouch(float x, float y) =>
            MathF.Abs(x / Width - 0.5f) + MathF.Abs(y / Height - 0.5f) < 0.5f;
    }
}
