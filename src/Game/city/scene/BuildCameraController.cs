using System.Numerics;

namespace VelkGame;

/// <summary>
/// The camera over the city; what it sees hangs below it. A drag moves the ground with the finger and lets it glide on, two
/// fingers or the wheel change the height. It also flies to buildings and plots by itself.
/// </summary>
public sealed class BuildCameraController : Node
{
    private const float MinDistance = 180, MaxDistance = 450, DefaultDistance = 280;

    /// <summary>Below this height the buildings show their levels.</summary>
    private const float ShowInfoDistance = 270;

    private const float SwipeFactor = 6, PinchSpeed = 20;
    private const float FlightSeconds = 0.5f;

    /// <summary>How far ahead the middle of the view lies, in heights.</summary>
    private const float Ahead = 0.4663f;

    // Where the camera may stand at its lowest and at its highest; the edges of the view are the same.
    private static readonly Vector2 NearX = new(-440, 490), NearZ = new(-676, 284), FarX = new(-307, 357), FarZ = new(-653, -102);

    private readonly SceneCamera _camera;
    private Scope? _gestures;
    private Tween? _flight, _climb;
    private float _height = DefaultDistance;
    private Vector2 _pinched, _last, _now;
    private NewTouchStatus _touch;

    public BuildCameraController(SceneCamera camera)
    {
        Name = "MainCamera";
        _camera = camera;
        Instance = this;
        Scope.OnEnd(() => Instance = null);
        Stand(new Vector2(-86, -45));
        InitGestures();
        Scope.OnEnd(RemoveGestures);
    }

    /// <summary>The city's camera; null while there is no city.</summary>
    public static BuildCameraController? Instance { get; private set; }

    /// <summary>The screens on top take the touches; the city has them only under the main screen.</summary>
    public static bool IsCityOnTop =>
        UIManager.Instance.GetTaskBaseByName(ComDef.MainUI) == null || UIManager.Instance.IsShowMainUIInCity(true);

    /// <summary>Tells where things of the city lie on the canvas.</summary>
    public SceneCamera WorldCamera => _camera;

    public EMCityCameraState m_CameraState { get; private set; }

    /// <summary>The camera has moved in on a building or plot; taps only close the ring then.</summary>
    public bool m_IsInEnlarge { get; private set; }

    /// <summary>It flies by itself.</summary>
    public bool m_IsCameraMoving => _flight is { Running: true } || _climb is { Running: true };

    /// <summary>Raised when the buildings come near enough to read, or too far.</summary>
    public event Action<EMCityCameraState>? StateChanged;

    /// <summary>Raised at each tap with what was hit; null is the ground.</summary>
    public event Action<Node?>? Tapped;

    /// <summary>The height that it is at or on its way to.</summary>
    public float Distance
    {
        get;
        private set
        {
            field = Math.Clamp(value, MinDistance, MaxDistance);
            EMCityCameraState state = field < ShowInfoDistance ? EMCityCameraState.Near : EMCityCameraState.Farthest;
            if (state == m_CameraState) return;
            m_CameraState = state;
            StateChanged?.Invoke(state);
        }
    } = DefaultDistance;

    private Vector2 Place => new(_camera.Position.X, _camera.Position.Z);

    public void InitGestures()
    {
        if (_gestures != null) return;
        _gestures = new Scope();
        Gestures gestures = App.Current.Gestures;
        Listen(gestures.TouchStarted, OnTouchStart);
        Listen(gestures.TouchHeld, OnTouchDown);
        Listen(gestures.TouchEnded, OnTouchUp);
        Listen(gestures.Pinched, OnPinch);
        Listen(gestures.Tapped, OnTap);
        // A finger on a building's label moves the city like one on the ground.
        Listen(gestures.OverUI, touch =>
        {
            if (!IsCityItemUI(touch.Picked)) return;
            if (_touch == NewTouchStatus.None) OnTouchStart(touch);
            else OnTouchDown(touch);
        });
        Listen(gestures.OverUIEnded, OnTouchUp);

        void Listen(Listeners<Gesture> to, Action<Gesture> handler)
        {
            to.Add(handler);
            _gestures.OnEnd(() => to.Remove(handler));
        }
    }

    public void RemoveGestures()
    {
        _gestures?.Dispose();
        _gestures = null;
        _touch = NewTouchStatus.None;
    }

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
        Climb(DefaultDistance);
    }

    public void MoveTo(BuildingItem building) => MoveTo(building.Ground);

    public void MoveTo(AreaItem area, Action? callback = null) => MoveTo(area.Ground, callback);

    /// <summary>Flies until a point of the ground is in the middle.</summary>
    public void MoveTo(Vector3 point, Action? callback = null) => Fly(Facing(point), Ease.OutCubic, callback);

    public void LookAt(Vector3 point)
    {
        _flight?.Dispose();
        Stand(Facing(point));
    }

    /// <summary>Follows the fingers up or down; the ground between them stays where it is.</summary>
    protected override void OnUpdate(float seconds)
    {
        if (_climb is { Running: true } || MathF.Abs(_height - Distance) < 0.1f) return;
        Vector3 before = _camera.ToGround(_pinched);
        _height += (Distance - _height) * Math.Min(1, seconds * PinchSpeed);
        Stand(Place);
        Vector3 way = before - _camera.ToGround(_pinched);
        Stand(Place + new Vector2(way.X, way.Z));
    }

    private void OnTouchStart(Gesture touch)
    {
        if (touch.Fingers > 1 || !IsCityOnTop) return;
        _flight?.Dispose();
        _touch = NewTouchStatus.Tag;
        _last = _now = touch.Position;
    }

    private void OnTouchDown(Gesture touch)
    {
        if (touch.Fingers > 1) _touch = NewTouchStatus.None;
        if (_touch == NewTouchStatus.None) return;
        // A finger that rests before it leaves lets nothing glide.
        _last = _now;
        if (touch.Position == _now) return;
        _touch = NewTouchStatus.Moving;
        Stand(Place + GroundWay(_now, touch.Position));
        _now = touch.Position;
    }

    /// <summary>Lets the city glide on as fast as it moved last.</summary>
    private void OnTouchUp(Gesture touch)
    {
        Vector2 way = GroundWay(_last, touch.Position);
        if (_touch == NewTouchStatus.Moving && touch.Fingers == 1 && way != default)
            Fly(Place + way * SwipeFactor, Ease.OutQuad, null);
        _touch = NewTouchStatus.None;
    }

    private void OnPinch(Gesture pinch)
    {
        if (m_IsInEnlarge || !IsCityOnTop || pinch.SpreadDelta == 0) return;
        _touch = NewTouchStatus.None;
        _climb?.Dispose();
        _pinched = pinch.Position;
        Distance *= (pinch.Spread - pinch.SpreadDelta) / pinch.Spread;
    }

    private void OnTap(Gesture tap)
    {
        if (IsCityOnTop) Tapped?.Invoke(m_IsInEnlarge ? null : tap.Picked);
    }

    private void MoveInOn(Vector3 point, float height, float above, Action? callback)
    {
        // The labels follow the new state before the focus hides them.
        Climb(height);
        m_IsInEnlarge = true;
        Fly(Facing(point) - new Vector2(0, above), Ease.OutCubic, callback);
    }

    private void Climb(float height)
    {
        Distance = height;
        _climb?.Dispose();
        _climb = Tween.To(_height, height, FlightSeconds, value =>
        {
            _height = value;
            Stand(Place);
        }).Ease(Ease.OutCubic).OwnedBy(Scope);
    }

    private void Fly(Vector2 to, Ease ease, Action? callback)
    {
        _flight?.Dispose();
        _flight = Tween.To(Place, to, FlightSeconds, Stand).Ease(ease).OnComplete(() => callback?.Invoke()).OwnedBy(Scope);
    }

    private Vector2 Facing(Vector3 point) => new(point.X, point.Z - Ahead * Distance);

    private Vector2 GroundWay(Vector2 from, Vector2 to)
    {
        Vector3 way = _camera.ToGround(from) - _camera.ToGround(to);
        return new Vector2(way.X, way.Z);
    }

    private void Stand(Vector2 place)
    {
        float rate = (_height - MinDistance) / (MaxDistance - MinDistance);
        Vector2 x = Vector2.Lerp(NearX, FarX, rate), z = Vector2.Lerp(NearZ, FarZ, rate);
        _camera.Position = new Vector3(Math.Clamp(place.X, x.X, x.Y), _height, Math.Clamp(place.Y, z.X, z.Y));
    }

    private static bool IsCityItemUI(Node? node)
    {
        for (; node != null; node = node.Parent)
            if (node is BuildingDetailItem) return true;
        return false;
    }
}
