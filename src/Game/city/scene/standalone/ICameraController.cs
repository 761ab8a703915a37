using System.Numerics;

namespace VelkGame;

/// <summary>
/// Moves a camera that looks straight at a flat map. A drag moves the map and lets it glide on, and a pinch zooms around the
/// point between the fingers. If the camera is beyond the inner depth limits, it springs back.
/// </summary>
public class ICameraController(CameraTouchInfo touchInfo, SceneCamera camera)
{
    private const float Epsilon = 0.001f, MaxSameDirectionAngle = 45;

    private Vector2 _velocity, _stepStart, _stepEnd;
    private Vector3 _pinchStartCamera, _pinchCenter;
    private float _stepSeconds, _pinchStartSpread;
    private int _idleFrames;
    private bool _isTouchEnabled = true;

    /// <summary>Raised when the map is tapped.</summary>
    public event Action<Gesture>? onClick;

    public NewTouchStatus TouchState { get; private set; } = NewTouchStatus.Anim;

    protected CameraTouchInfo TouchInfo => touchInfo;
    protected SceneCamera Camera => camera;

    private static float FrameTime => (float)App.Current.Clock.Delta;

    /// <summary>Clamps a position to the allowed area.</summary>
    public virtual Vector3 validCameraPos(Vector3 position) =>
        position with { Z = Math.Clamp(position.Z, touchInfo.cameraZ_Area[0], touchInfo.cameraZ_Area[^1]) };

    public void onTouchStart(Gesture touch)
    {
        if (touch.Fingers != 1 || TouchState is NewTouchStatus.Tag or NewTouchStatus.Moving) return;

        TouchState = NewTouchStatus.Tag;
        _velocity = default;
        _stepStart = _stepEnd = touch.Position;
        _stepSeconds = _idleFrames = 0;
    }

    /// <summary>
    /// Moves the map with the finger. A touch counts as a tap until the finger has moved far enough. Call this method once per
    /// frame during a touch.
    /// </summary>
    public void onTouchDown(Gesture touch)
    {
        bool isTapOrDrag = TouchState is NewTouchStatus.Tag or NewTouchStatus.Moving;
        if (!_isTouchEnabled || !isTapOrDrag) return;

        // Another finger ends the tap or drag.
        if (touch.Fingers != 1)
        {
            TouchState = NewTouchStatus.None;
            return;
        }

        if (TouchState == NewTouchStatus.Tag)
        {
            bool isStillTap = Vector2.Distance(touch.Position, _stepStart) < touchInfo.tapThreshold;
            if (isStillTap) return;
            TouchState = NewTouchStatus.Moving;
        }

        if (touch.Position == _stepEnd)
            CountIdleFrame();
        else
            DragTo(touch.Position);
    }

    /// <summary>
    /// Counts a frame in which the finger hasn't moved. After too many such frames, the map won't glide on when the finger is
    /// lifted.
    /// </summary>
    private void CountIdleFrame()
    {
        _idleFrames++;
        // The map glides on at the speed of the last step, so end with a step that doesn't move.
        if (_idleFrames > touchInfo.maxIdleCount)
            StartStep(end: _stepEnd);
    }

    /// <summary>Moves the map with the finger.</summary>
    private void DragTo(Vector2 position)
    {
        Vector3 movement = ToWorld(_stepEnd) - ToWorld(position);
        camera.Position = validCameraPos(camera.Position + movement with { Z = 0 });
        StartStep(position);
    }

    /// <summary>Starts a new step of the drag. The last step determines how fast the map glides on.</summary>
    private void StartStep(Vector2 end)
    {
        _stepStart = _stepEnd;
        _stepEnd = end;
        _stepSeconds = FrameTime;
        _idleFrames = 0;
    }

    /// <summary>
    /// Ends a pinch, tap or drag. Afterward, <see cref="Update"/> lets the map glide on and the camera spring back.
    /// </summary>
    public void onTouchUp(Gesture touch)
    {
        bool isTapOrDrag = TouchState is NewTouchStatus.Tag or NewTouchStatus.Moving;
        if (TouchState == NewTouchStatus.Pinching)
        {
            TouchState = NewTouchStatus.Anim;
        }
        else if (isTapOrDrag && touch.Fingers != 1)
        {
            // Another finger has interrupted the tap or drag.
            TouchState = NewTouchStatus.None;
        }
        else if (TouchState == NewTouchStatus.Tag)
        {
            TouchState = NewTouchStatus.Anim;
            onClick?.Invoke(touch);
        }
        else if (TouchState == NewTouchStatus.Moving && _isTouchEnabled)
        {
            IncludeLastMovement(touch.Position);
            StartGlide();
            TouchState = NewTouchStatus.Anim;
        }
    }

    public void Pinch(Gesture pinch)
    {
        if (!_isTouchEnabled || pinch.Fingers != 2) return;

        if (TouchState == NewTouchStatus.Pinching)
            ZoomToSpread(pinch.Spread);
        else
            StartPinch(pinch);
    }

    private void StartPinch(Gesture pinch)
    {
        TouchState = NewTouchStatus.Pinching;
        _velocity = default;
        _pinchStartSpread = pinch.Spread;
        _pinchStartCamera = camera.Position;
        _pinchCenter = ToWorld(pinch.Position);
    }

    /// <summary>
    /// Moves the camera toward the center of the pinch when the fingers spread, and away from the center when they close.
    /// </summary>
    private void ZoomToSpread(float spread)
    {
        Vector3 fromCenter = _pinchStartCamera - _pinchCenter;
        float requestedDepth = fromCenter.Z * _pinchStartSpread / spread;
        float farthest = touchInfo.cameraZ_Area[0], nearest = touchInfo.cameraZ_Area[^1];
        float depth = Math.Clamp(requestedDepth, farthest, nearest);
        // Move along the line from the center to the camera, so that the center stays between the fingers.
        camera.Position = validCameraPos(_pinchCenter + fromCenter * (depth / fromCenter.Z));
    }

    /// <summary>Lets the camera glide on or spring back. Call this method once per frame.</summary>
    public void Update()
    {
        if (TouchState != NewTouchStatus.Anim) return;

        Vector3 position = camera.Position;
        Vector2 step = _velocity * FrameTime;
        bool isGliding = step.Length() >= Epsilon;
        if (isGliding)
        {
            position += new Vector3(step, 0);
            _velocity *= Math.Max(0, 1 - touchInfo.speedFriction * FrameTime);
        }
        else
        {
            _velocity = default;
        }

        float depth = SpringBack(position.Z, out bool isWithinInnerLimits);
        camera.Position = validCameraPos(position with { Z = depth });
        if (!isGliding && isWithinInnerLimits)
            TouchState = NewTouchStatus.None;
    }

    /// <summary>Returns the next depth on the way back to the inner limits.</summary>
    private float SpringBack(float depth, out bool isWithinInnerLimits)
    {
        float innerDepth = Math.Clamp(depth, touchInfo.cameraZ_Area[1], touchInfo.cameraZ_Area[^2]);
        float distance = (depth - innerDepth) * touchInfo.zFriction;
        isWithinInnerLimits = MathF.Abs(distance) < Epsilon;
        return isWithinInnerLimits ? innerDepth : innerDepth + distance;
    }

    public void moveTo(Vector3 position, Action? callback = null)
    {
        TouchState = NewTouchStatus.None;
        camera.Position = validCameraPos(position);
        callback?.Invoke();
    }

    public void enableTouchMove(bool enable)
    {
        _isTouchEnabled = enable;
        if (!enable && TouchState != NewTouchStatus.None)
            TouchState = NewTouchStatus.Anim;
    }

    /// <summary>Returns the point of the map that's shown at a point of the canvas.</summary>
    protected Vector3 ToWorld(Vector2 canvasPoint) => camera.ToWorldAtDepth(canvasPoint, -camera.Position.Z);

    /// <summary>Extends the drag's last step to a new end point.</summary>
    private void ExtendStep(Vector2 end)
    {
        _stepEnd = end;
        _stepSeconds += FrameTime;
    }

    /// <summary>
    /// Adds the finger's last movement to the drag, because it affects how fast the map glides on after the finger has been
    /// lifted.
    /// </summary>
    /// <param name="release">Where the finger was lifted.</param>
    private void IncludeLastMovement(Vector2 release)
    {
        Vector2 movement = release - _stepEnd;
        if (movement.Length() < touchInfo.tapThreshold) return;

        Vector2 step = _stepEnd - _stepStart;
        bool isShort = movement.Length() < 0.5f * step.Length();
        bool hasSameDirection = GetAngle(movement, step) < MaxSameDirectionAngle;
        if (isShort && hasSameDirection)
            ExtendStep(release);
        else
            StartStep(release);
    }

    /// <summary>Returns the angle between two vectors, in degrees.</summary>
    private static float GetAngle(Vector2 a, Vector2 b)
    {
        float cosine = Vector2.Dot(a, b) / (a.Length() * b.Length());
        return MathF.Acos(Math.Clamp(cosine, -1, 1)) * 180 / MathF.PI;
    }

    /// <summary>Lets the map glide on at the speed of the drag's last step.</summary>
    private void StartGlide()
    {
        Vector3 step = ToWorld(_stepStart) - ToWorld(_stepEnd);
        _velocity = _stepSeconds > 0 ? new Vector2(step.X, step.Y) / _stepSeconds : default;
        float speed = _velocity.Length();
        if (speed > touchInfo.maxSpeed)
            _velocity *= touchInfo.maxSpeed / speed;
    }
}
