using System.Numerics;

namespace VelkGame;

/// <summary>
/// Limits of a map camera's position at its minimum and maximum height. The limits for heights in between are interpolated.
/// </summary>
public sealed record MapLimits(float MinHeight, float MaxHeight, Vector2 LowX, Vector2 LowZ, Vector2 HighX, Vector2 HighZ)
{
    public Vector3 Clamp(Vector2 position, float height)
    {
        float fraction = (height - MinHeight) / (MaxHeight - MinHeight);
        Vector2 rangeX = Vector2.Lerp(LowX, HighX, fraction);
        Vector2 rangeZ = Vector2.Lerp(LowZ, HighZ, fraction);
        float x = Math.Clamp(position.X, min: rangeX.X, max: rangeX.Y);
        float z = Math.Clamp(position.Y, min: rangeZ.X, max: rangeZ.Y);
        return new Vector3(x, height, z);
    }
}

/// <summary>
/// The camera of a map. The map's layers are its child nodes. Dragging moves the map, which glides on when the finger is lifted.
/// Two fingers or the mouse wheel change the camera's height. The camera can also fly to a position automatically.
/// </summary>
public abstract class MapCamera : Node
{
    private const float GlideFactor = 6, ZoomSpeed = 20;

    /// <summary>How far a finger has to move before a touch counts as a drag, in canvas units.</summary>
    private const float MinDragDistance = 1;

    /// <summary>Horizontal distance from the camera to the center of its view, divided by the camera's height.</summary>
    internal const float CenterDistance = 0.4663f;

    private readonly MapLimits _limits;
    private Scope? _gestures;
    private Tween? _flight, _zoom;
    private float _currentHeight;
    private Vector2 _pinchCenter, _previousTouch, _currentTouch;
    private NewTouchStatus _touchState;
    private bool _hasArrivalAction;

    protected MapCamera(SceneCamera camera, MapLimits limits, float height)
    {
        WorldCamera = camera;
        _limits = limits;
        _currentHeight = Distance = height;
        Scope.OnEnd(RemoveGestures);
    }

    /// <summary>Converts between positions on the canvas and in the world.</summary>
    public SceneCamera WorldCamera { get; }

    /// <summary>Whether the camera is flying or zooming automatically.</summary>
    public bool m_IsCameraMoving => _flight is { Running: true } || _zoom is { Running: true };

    /// <summary>Whether an action is waiting for the camera to arrive. The player can't interrupt such a flight.</summary>
    public bool IsFlightAwaited => _hasArrivalAction && _flight is { Running: true };

    /// <summary>The camera's current height, or the height to which it's moving.</summary>
    public float Distance
    {
        get;
        private set
        {
            field = Math.Clamp(value, _limits.MinHeight, _limits.MaxHeight);
            OnDistanceChanged();
        }
    }

    protected Vector2 GroundPosition => new(WorldCamera.Position.X, WorldCamera.Position.Z);

    /// <summary>Whether the map can be dragged and zoomed, because no screen covers it.</summary>
    protected abstract bool IsOnTop { get; }

    /// <summary>Whether the map can be tapped. Some screens let taps through to it.</summary>
    protected virtual bool AcceptsTaps => IsOnTop;

    /// <summary>Duration of a flight, in seconds.</summary>
    protected virtual float FlightSeconds => 0.5f;

    public void InitGestures()
    {
        if (_gestures != null) return;

        _gestures = new Scope();
        Gestures gestures = App.Current.Gestures;
        Listen(gestures.TouchStarted, StartDrag);
        Listen(gestures.TouchHeld, ContinueDrag);
        Listen(gestures.TouchEnded, EndDrag);
        Listen(gestures.Pinched, OnPinch);
        Listen(gestures.Tapped, tap =>
        {
            if (AcceptsTaps) OnTap(tap);
        });
        Listen(gestures.UITouchHeld, DragLabel);
        Listen(gestures.UITouchEnded, EndDrag);

        void Listen(Listeners<Gesture> gesture, Action<Gesture> handler)
        {
            gesture.Add(handler);
            _gestures.OnEnd(() => gesture.Remove(handler));
        }
    }

    public void RemoveGestures()
    {
        _gestures?.Dispose();
        _gestures = null;
        _touchState = NewTouchStatus.None;
    }

    public void LookAt(Vector3 point)
    {
        _flight?.Dispose();
        MoveTo(GetCameraPosition(point));
    }

    protected virtual void OnTap(Gesture tap)
    {
    }

    protected virtual void OnDistanceChanged()
    {
    }

    /// <summary>Whether the player can change the height.</summary>
    protected virtual bool CanZoom => true;

    /// <summary>Returns whether a control is a label on the map. Dragging a label moves the map.</summary>
    protected virtual bool IsLabel(Node? picked) => false;

    /// <summary>
    /// Moves the camera toward the height that the player has set. The point on the ground between the fingers stays in place.
    /// </summary>
    protected override void OnUpdate(float seconds)
    {
        bool isAnimated = _zoom is { Running: true };
        bool hasReachedHeight = MathF.Abs(_currentHeight - Distance) < 0.1f;
        if (isAnimated || hasReachedHeight) return;

        Vector3 pinchedPoint = WorldCamera.ToGround(_pinchCenter);
        _currentHeight += (Distance - _currentHeight) * Math.Min(1, seconds * ZoomSpeed);
        // Keep the position for now, and only apply the new height.
        MoveTo(GroundPosition);

        // The new height has shifted the view, so move the pinched point back between the fingers.
        Vector3 shift = pinchedPoint - WorldCamera.ToGround(_pinchCenter);
        MoveTo(GroundPosition + new Vector2(shift.X, shift.Z));
    }

    /// <summary>Returns the camera position that centers a point on the ground.</summary>
    protected Vector2 GetCameraPosition(Vector3 point) => new(point.X, point.Z - CenterDistance * Distance);

    /// <summary>Moves the camera to a position at its current height, within the limits of the map.</summary>
    protected void MoveTo(Vector2 position) => WorldCamera.Position = _limits.Clamp(position, _currentHeight);

    /// <summary>Changes the camera's height without an animation.</summary>
    protected void SetHeight(float height)
    {
        _zoom?.Dispose();
        _currentHeight = Distance = height;
    }

    /// <summary>Smoothly raises or lowers the camera to the given height.</summary>
    protected void AnimateHeight(float height)
    {
        Distance = height;
        _zoom?.Dispose();
        _zoom = Tween.To(_currentHeight, height, FlightSeconds, value =>
        {
            _currentHeight = value;
            // Keep the position, and only apply the new height.
            MoveTo(GroundPosition);
        }).Ease(Ease.OutCubic).OwnedBy(Scope);
    }

    protected void FlyTo(Vector2 target, Ease ease, Action? callback)
    {
        _flight?.Dispose();
        _hasArrivalAction = callback != null;
        _flight = Tween.To(GroundPosition, target, FlightSeconds, MoveTo)
            .Ease(ease).OnComplete(() => callback?.Invoke()).OwnedBy(Scope);
    }

    private void StartDrag(Gesture touch)
    {
        if (touch.Fingers > 1 || !IsOnTop || IsFlightAwaited) return;

        _flight?.Dispose();
        _touchState = NewTouchStatus.Tag;
        _previousTouch = _currentTouch = touch.Position;
    }

    /// <summary>Moves the map when the player drags a label, as if the finger were on the ground.</summary>
    private void DragLabel(Gesture touch)
    {
        if (!IsLabel(touch.Target)) return;

        // Touches on the UI don't raise TouchStarted, so start the drag here.
        if (_touchState == NewTouchStatus.None)
            StartDrag(touch);
        else
            ContinueDrag(touch);
    }

    private void ContinueDrag(Gesture touch)
    {
        if (touch.Fingers > 1)
            _touchState = NewTouchStatus.None;
        if (_touchState == NewTouchStatus.None) return;

        // If the finger rests before it's lifted, the previous and the current position are the same, so the map doesn't glide
        // on.
        _previousTouch = _currentTouch;
        if (IsFingerResting(touch.Position)) return;

        _touchState = NewTouchStatus.Moving;
        MoveTo(GroundPosition + GetGroundOffset(_currentTouch, touch.Position));
        _currentTouch = touch.Position;
    }

    /// <summary>
    /// Returns whether the finger hasn't moved since the last frame, or hasn't moved far enough to start a drag.
    /// </summary>
    private bool IsFingerResting(Vector2 finger)
    {
        bool isDragging = _touchState == NewTouchStatus.Moving;
        return isDragging ? finger == _currentTouch : Vector2.Distance(finger, _currentTouch) < MinDragDistance;
    }

    /// <summary>Ends a drag, and lets the map glide on at its last speed.</summary>
    private void EndDrag(Gesture touch)
    {
        Vector2 lastStep = GetGroundOffset(_previousTouch, touch.Position);
        bool isGliding = _touchState == NewTouchStatus.Moving && touch.Fingers == 1 && lastStep != default;
        if (isGliding)
            FlyTo(GroundPosition + lastStep * GlideFactor, Ease.OutQuad, callback: null);
        _touchState = NewTouchStatus.None;
    }

    private void OnPinch(Gesture pinch)
    {
        if (!CanZoom || !IsOnTop || pinch.SpreadDelta == 0) return;

        _zoom?.Dispose();
        _pinchCenter = pinch.Position;
        // When the fingers move apart, the camera comes closer to the ground.
        float previousSpread = pinch.Spread - pinch.SpreadDelta;
        Distance *= previousSpread / pinch.Spread;
    }

    private Vector2 GetGroundOffset(Vector2 from, Vector2 to)
    {
        Vector3 distance = WorldCamera.ToGround(from) - WorldCamera.ToGround(to);
        return new Vector2(distance.X, distance.Z);
    }
}
