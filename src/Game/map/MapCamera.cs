using System.Numerics;

namespace VelkGame;

/// <summary>How far a map's camera may go at its lowest and at its highest; in between the limits lie in between.</summary>
public sealed record MapLimits(float Lowest, float Highest, Vector2 LowX, Vector2 LowZ, Vector2 HighX, Vector2 HighZ)
{
    public Vector3 Clamp(Vector2 place, float height)
    {
        float rate = (height - Lowest) / (Highest - Lowest);
        Vector2 x = Vector2.Lerp(LowX, HighX, rate), z = Vector2.Lerp(LowZ, HighZ, rate);
        return new Vector3(Math.Clamp(place.X, x.X, x.Y), height, Math.Clamp(place.Y, z.X, z.Y));
    }
}

/// <summary>
/// The camera over a land; what it sees hangs below it. A drag moves the ground with the finger and lets it glide on, two
/// fingers or the wheel change the height. It also flies by itself.
/// </summary>
public abstract class MapCamera : Node
{
    private const float SwipeFactor = 6, PinchSpeed = 20;

    /// <summary>By less than that a finger only trembles.</summary>
    private const float TrembleUnits = 1;

    /// <summary>How far ahead the middle of the view lies, in heights.</summary>
    internal const float Ahead = 0.4663f;

    private readonly MapLimits _limits;
    private Scope? _gestures;
    private Tween? _flight, _climb;
    private float _height;
    private Vector2 _pinched, _last, _now;
    private NewTouchStatus _touch;
    private bool _isAwaited;

    protected MapCamera(SceneCamera camera, MapLimits limits, float height)
    {
        WorldCamera = camera;
        _limits = limits;
        _height = Distance = height;
        Scope.OnEnd(RemoveGestures);
    }

    /// <summary>Tells where things of the land lie on the canvas.</summary>
    public SceneCamera WorldCamera { get; }

    /// <summary>It flies by itself.</summary>
    public bool m_IsCameraMoving => _flight is { Running: true } || _climb is { Running: true };

    /// <summary>Whether something happens when the camera arrives, so that its flight can't be interrupted.</summary>
    public bool IsFlightAwaited => _isAwaited && _flight is { Running: true };

    /// <summary>The height that it is at or on its way to.</summary>
    public float Distance
    {
        get;
        private set
        {
            field = Math.Clamp(value, _limits.Lowest, _limits.Highest);
            OnDistanceChanged();
        }
    }

    protected Vector2 Place => new(WorldCamera.Position.X, WorldCamera.Position.Z);

    /// <summary>The land takes touches; screens on top of it have them alone.</summary>
    protected abstract bool IsOnTop { get; }

    /// <summary>A screen that lets a tap through may leave it to the land.</summary>
    protected virtual bool TakesTaps => IsOnTop;

    /// <summary>How long its flights take.</summary>
    protected virtual float FlightSeconds => 0.5f;

    public void InitGestures()
    {
        if (_gestures != null) return;
        _gestures = new Scope();
        Gestures gestures = App.Current.Gestures;
        Listen(gestures.TouchStarted, OnTouchStart);
        Listen(gestures.TouchHeld, OnTouchDown);
        Listen(gestures.TouchEnded, OnTouchUp);
        Listen(gestures.Pinched, OnPinch);
        Listen(gestures.Tapped, tap =>
        {
            if (TakesTaps) OnTap(tap);
        });
        // A finger on a label moves the land like one on the ground.
        Listen(gestures.UITouchHeld, touch =>
        {
            if (!IsLabel(touch.Target)) return;
            if (_touch == NewTouchStatus.None) OnTouchStart(touch);
            else OnTouchDown(touch);
        });
        Listen(gestures.UITouchEnded, OnTouchUp);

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

    public void LookAt(Vector3 point)
    {
        _flight?.Dispose();
        MoveTo(GetPositionFacing(point));
    }

    protected virtual void OnTap(Gesture tap)
    {
    }

    protected virtual void OnDistanceChanged()
    {
    }

    /// <summary>Whether the fingers may change the height.</summary>
    protected virtual bool CanZoom => true;

    /// <summary>Whether a control belongs to the land, which then moves under a finger on it.</summary>
    protected virtual bool IsLabel(Node? picked) => false;

    /// <summary>Follows the fingers up or down; the ground between them stays where it is.</summary>
    protected override void OnUpdate(float seconds)
    {
        if (_climb is { Running: true } || MathF.Abs(_height - Distance) < 0.1f) return;
        Vector3 before = WorldCamera.ToGround(_pinched);
        _height += (Distance - _height) * Math.Min(1, seconds * PinchSpeed);
        MoveTo(Place);
        Vector3 way = before - WorldCamera.ToGround(_pinched);
        MoveTo(Place + new Vector2(way.X, way.Z));
    }

    /// <summary>Returns the camera position that centers a point on the ground.</summary>
    protected Vector2 GetPositionFacing(Vector3 point) => new(point.X, point.Z - Ahead * Distance);

    protected void MoveTo(Vector2 place) => WorldCamera.Position = _limits.Clamp(place, _height);

    /// <summary>Changes the camera's height without an animation.</summary>
    protected void SetHeight(float height)
    {
        _climb?.Dispose();
        _height = Distance = height;
    }

    protected void AnimateHeight(float height)
    {
        Distance = height;
        _climb?.Dispose();
        _climb = Tween.To(_height, height, FlightSeconds, value =>
        {
            _height = value;
            MoveTo(Place);
        }).Ease(Ease.OutCubic).OwnedBy(Scope);
    }

    protected void FlyTo(Vector2 to, Ease ease, Action? callback)
    {
        _flight?.Dispose();
        _isAwaited = callback != null;
        _flight = Tween.To(Place, to, FlightSeconds, MoveTo).Ease(ease).OnComplete(() => callback?.Invoke()).OwnedBy(Scope);
    }

    private void OnTouchStart(Gesture touch)
    {
        if (touch.Fingers > 1 || !IsOnTop || IsFlightAwaited) return;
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
        bool rests = _touch == NewTouchStatus.Tag
            ? Vector2.Distance(touch.Position, _now) < TrembleUnits : touch.Position == _now;
        if (rests) return;
        _touch = NewTouchStatus.Moving;
        MoveTo(Place + GroundWay(_now, touch.Position));
        _now = touch.Position;
    }

    /// <summary>Lets the land glide on as fast as it moved last.</summary>
    private void OnTouchUp(Gesture touch)
    {
        Vector2 way = GroundWay(_last, touch.Position);
        if (_touch == NewTouchStatus.Moving && touch.Fingers == 1 && way != default)
            FlyTo(Place + way * SwipeFactor, Ease.OutQuad, null);
        _touch = NewTouchStatus.None;
    }

    private void OnPinch(Gesture pinch)
    {
        if (!CanZoom || !IsOnTop || pinch.SpreadDelta == 0) return;
        _climb?.Dispose();
        _pinched = pinch.Position;
        Distance *= (pinch.Spread - pinch.SpreadDelta) / pinch.Spread;
    }

    private Vector2 GroundWay(Vector2 from, Vector2 to)
    {
        Vector3 way = WorldCamera.ToGround(from) - WorldCamera.ToGround(to);
        return new Vector2(way.X, way.Z);
    }
}
