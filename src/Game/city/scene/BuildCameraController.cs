using System.Numerics;

namespace VelkGame;

/// <summary>The camera over the city. It also flies to buildings and plots, and tells when the buildings can be read.</summary>
public sealed class BuildCameraController : MapCamera
{
    private const float DefaultDistance = 280, RoomForButtons = 16;

    /// <summary>Below this height the buildings show their levels.</summary>
    private const float ShowInfoDistance = 270;

    private static readonly MapLimits Limits = new(
        Lowest: 180, Highest: 450, LowX: new(-440, 490), LowZ: new(-676, 284), HighX: new(-307, 357), HighZ: new(-653, -102));

    public BuildCameraController(SceneCamera camera) : base(camera, Limits, DefaultDistance)
    {
        Name = "MainCamera";
        Instance = this;
        Scope.OnEnd(() => Instance = null);
        MoveTo(new Vector2(-86, -45));
        InitGestures();
    }

    /// <summary>The city's camera; null while there is no city.</summary>
    public static BuildCameraController? Instance { get; private set; }

    /// <summary>The screens on top take the touches; the city has them only under the main screen.</summary>
    public static bool IsCityOnTop =>
        UIManager.Instance.GetTaskBaseByName(ComDef.MainUI) == null || UIManager.Instance.IsShowMainUIInCity(true);

    public EMCityCameraState m_CameraState { get; private set; }

    /// <summary>The camera has moved in on a building or plot; taps only close the ring then.</summary>
    public bool m_IsInEnlarge { get; private set; }

    /// <summary>Raised when the buildings come near enough to read, or too far.</summary>
    public event Action<EMCityCameraState>? StateChanged;

    /// <summary>Raised at each tap with what was hit; null is the ground.</summary>
    public event Action<Node?>? Tapped;

    protected override bool IsOnTop => IsCityOnTop;

    protected override bool TakesTaps =>
        UIManager.Instance.GetTaskBaseByName(ComDef.MainUI) == null || UIManager.Instance.IsShowMainUIInCity(false);

    protected override bool CanZoom => !m_IsInEnlarge;

    /// <summary>Turns the camera on or off; off, the city is neither drawn nor touched.</summary>
    public void SetCamera(bool isShow)
    {
        Debug.Log("Set build camera : " + isShow);
        Visible = isShow;
    }

    /// <summary>Moves in on a building, which then stands above the middle so that a screen has room below it.</summary>
    public void MoveIn(BuildingItem building) => MoveInOn(building.Ground, building.m_ObserveHeight, 40, null);

    /// <summary>Moves in on a plot.</summary>
    /// <param name="distance">How far it stands above the middle.</param>
    public void MoveInArea(AreaItem area, float distance, Action? callback = null) =>
        MoveInOn(area.Ground, area.m_ObserveHeight, distance, callback);

    /// <summary>Goes back up to where the city is looked at.</summary>
    public void MoveOut()
    {
        m_IsInEnlarge = false;
        AnimateHeight(DefaultDistance);
    }

    /// <summary>Flies to a building, below which its buttons keep clear of the main screen's.</summary>
    public void MoveTo(BuildingItem building) =>
        FlyTo(GetPositionFacing(building.Ground) - new Vector2(0, RoomForButtons), Ease.OutCubic, null);

    public void MoveTo(AreaItem area, Action? callback = null) => MoveTo(area.Ground, callback);

    /// <summary>Flies until a point of the ground is in the middle.</summary>
    public void MoveTo(Vector3 point, Action? callback = null) => FlyTo(GetPositionFacing(point), Ease.OutCubic, callback);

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
        for (; node != null; node = node.Parent)
            if (node is BuildingDetailItem) return true;
        return false;
    }

    private void MoveInOn(Vector3 point, float height, float above, Action? callback)
    {
        // The labels follow the new state before the focus hides them.
        AnimateHeight(height);
        m_IsInEnlarge = true;
        FlyTo(GetPositionFacing(point) - new Vector2(0, above), Ease.OutCubic, callback);
    }
}
