using System.Numerics;

namespace VelkGame;

/// <summary>The camera of the city. It can zoom in on buildings and plots.</summary>
public sealed class BuildCameraController : MapCamera
{
    private const float DefaultDistance = 280, ButtonSpace = 16;

    /// <summary>Camera height below which buildings show their levels.</summary>
    private const float ShowInfoDistance = 270;

    private static readonly MapLimits Limits = new(
        MinHeight: 180, MaxHeight: 450,
        LowX: new(-440, 490), LowZ: new(-676, 284),
        HighX: new(-307, 357), HighZ: new(-653, -102));

    public BuildCameraController(SceneCamera camera) : base(camera, Limits, DefaultDistance)
    {
        Name = "MainCamera";
        Instance = this;
        Scope.OnEnd(() => Instance = null);
        MoveTo(new Vector2(-86, -45));
        InitGestures();
    }

    /// <summary>The current city's camera, or null if there's no city.</summary>
    public static BuildCameraController? Instance { get; private set; }

    /// <summary>Whether the city can be dragged and zoomed, because nothing covers it except the main screen.</summary>
    public static bool IsCityOnTop =>
        UIManager.Instance.GetTaskBaseByName(ComDef.MainUI) == null || UIManager.Instance.IsShowMainUIInCity(bCheckTop: true);

    public EMCityCameraState m_CameraState { get; private set; }

    /// <summary>
    /// Whether the camera has zoomed in on a building or plot. Until it zooms out, taps only close the ring of buttons.
    /// </summary>
    public bool m_IsInEnlarge { get; private set; }

    /// <summary>
    /// Raised when the camera gets close enough to the city to show the buildings' levels, or moves too far away for that.
    /// </summary>
    public event Action<EMCityCameraState>? StateChanged;

    /// <summary>Raised for each tap, with the node that was hit, or null for the ground.</summary>
    public event Action<Node?>? Tapped;

    protected override bool IsOnTop => IsCityOnTop;

    protected override bool AcceptsTaps =>
        UIManager.Instance.GetTaskBaseByName(ComDef.MainUI) == null || UIManager.Instance.IsShowMainUIInCity(bCheckTop: false);

    protected override bool CanZoom => !m_IsInEnlarge;

    /// <summary>Shows or hides the city. A hidden city ignores taps.</summary>
    public void SetCamera(bool isShow)
    {
        Debug.Log("Set build camera : " + isShow);
        Visible = isShow;
    }

    /// <summary>
    /// Zooms in on a building. The building appears above the center of the screen, to leave room for a panel below.
    /// </summary>
    public void MoveIn(BuildingItem building) =>
        ZoomInOn(building.GroundCenter, building.m_ObserveHeight, distance: 40, callback: null);

    /// <summary>Zooms in on a plot.</summary>
    /// <param name="distance">How far above the center of the screen the plot appears, in world units.</param>
    public void MoveInArea(AreaItem plot, float distance, Action? callback = null) =>
        ZoomInOn(plot.GroundCenter, plot.m_ObserveHeight, distance, callback);

    /// <summary>Moves the camera back to its default height.</summary>
    public void MoveOut()
    {
        m_IsInEnlarge = false;
        AnimateHeight(DefaultDistance);
    }

    /// <summary>
    /// Moves to a building. The camera leaves room below the building, so that the buttons around it don't overlap those of the
    /// main screen.
    /// </summary>
    public void MoveTo(BuildingItem building) =>
        FlyTo(GetCameraPosition(building.GroundCenter) - new Vector2(0, ButtonSpace), Ease.OutCubic, callback: null);

    public void MoveTo(AreaItem plot, Action? callback = null) => MoveTo(plot.GroundCenter, callback);

    /// <summary>Moves until a point on the ground is in the center of the screen.</summary>
    public void MoveTo(Vector3 point, Action? callback = null) => FlyTo(GetCameraPosition(point), Ease.OutCubic, callback);

    protected override void OnTap(Gesture tap) => Tapped?.Invoke(m_IsInEnlarge ? null : tap.Target);

    protected override void OnDistanceChanged()
    {
        EMCityCameraState state = Distance < ShowInfoDistance ? EMCityCameraState.Near : EMCityCameraState.Farthest;
        if (state == m_CameraState) return;

        m_CameraState = state;
        StateChanged?.Invoke(state);
    }

    protected override bool IsLabel(Node? node)
    {
        while (node != null)
        {
            if (node is BuildingDetailItem) return true;
            node = node.Parent;
        }
        return false;
    }

    private void ZoomInOn(Vector3 point, float height, float distance, Action? callback)
    {
        // Change the height first. This may refresh the buildings' titles, which still need the old value of m_IsInEnlarge.
        AnimateHeight(height);
        m_IsInEnlarge = true;
        FlyTo(GetCameraPosition(point) - new Vector2(0, distance), Ease.OutCubic, callback);
    }
}
