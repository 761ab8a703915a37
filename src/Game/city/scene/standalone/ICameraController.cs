using System.Numerics;

namespace VelkGame;

/// <summary>
/// Moves a camera that looks straight at a flat map. A drag moves the map and lets it glide on, and a pinch zooms around the
/// point between the fingers. Beyond the inner depth limits, the camera springs back.
/// </summary>
public class ICameraController(CameraTouchInfo touchInfo, SceneCamera camera)
{
    private const float Epsilon = 0.001f, MaxSameDirectionAngle = 45;

    private Vector2 _velocity, _lastPos, _curPos;
    private Vector3 _originCameraPos, _originPos;
    private float _deltaTime, _originDistance;
    private int _curIdleCount;
    private bool _isEnableCameraMove = true;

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
        _lastPos = _curPos = touch.Position;
        _deltaTime = _curIdleCount = 0;
    }

    public void onTouchDown(Gesture touch)
    {
        if (!_isEnableCameraMove || TouchState is not (NewTouchStatus.Tag or NewTouchStatus.Moving)) return;
        if (touch.Fingers != 1)
        {
            TouchState = NewTouchStatus.None;
            return;
        }

        bool isStillTap =
            TouchState == NewTouchStatus.Tag && Vector2.Distance(touch.Position, _lastPos) < touchInfo.tapThreshold;
        if (isStillTap) return;

        TouchState = NewTouchStatus.Moving;
        if (touch.Position == _curPos)
        {
            _curIdleCount++;
            if (_curIdleCount <= touchInfo.maxIdleCount) return;
            _lastPos = _curPos;
        }
        else
        {
            Vector3 movement = ToWorld(_curPos) - ToWorld(touch.Position);
            camera.Position = validCameraPos(camera.Position + movement with { Z = 0 });
            _lastPos = _curPos;
            _curPos = touch.Position;
        }
        _deltaTime = FrameTime;
        _curIdleCount = 0;
    }

    public void onTouchUp(Gesture touch)
    {
        if (TouchState == NewTouchStatus.Pinching)
        {
            TouchState = NewTouchStatus.Anim;
        }
        else if (TouchState is NewTouchStatus.Tag or NewTouchStatus.Moving && touch.Fingers != 1)
        {
            TouchState = NewTouchStatus.None;
        }
        else if (TouchState == NewTouchStatus.Tag)
        {
            TouchState = NewTouchStatus.Anim;
            onClick?.Invoke(touch);
        }
        else if (TouchState == NewTouchStatus.Moving && _isEnableCameraMove)
        {
            IncludeLastMovement(touch.Position);
            StartGlide();
            TouchState = NewTouchStatus.Anim;
        }
    }

    public void Pinch(Gesture pinch)
    {
        if (!_isEnableCameraMove || pinch.Fingers != 2) return;
        if (TouchState != NewTouchStatus.Pinching)
        {
            TouchState = NewTouchStatus.Pinching;
            _velocity = default;
            _originDistance = pinch.Spread;
            _originCameraPos = camera.Position;
            _originPos = ToWorld(pinch.Position);
            return;
        }

        Vector3 fromPinch = _originCameraPos - _originPos;
        float requestedDepth = fromPinch.Z * _originDistance / pinch.Spread;
        float depth = Math.Clamp(requestedDepth, touchInfo.cameraZ_Area[0], touchInfo.cameraZ_Area[^1]);
        camera.Position = validCameraPos(_originPos + fromPinch * (depth / fromPinch.Z));
    }

    /// <summary>Updates gliding and springing back. Call it once per frame.</summary>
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

        float innerDepth = Math.Clamp(position.Z, touchInfo.cameraZ_Area[1], touchInfo.cameraZ_Area[^2]);
        float excess = (position.Z - innerDepth) * touchInfo.zFriction;
        if (MathF.Abs(excess) < Epsilon)
            excess = 0;
        camera.Position = validCameraPos(position with { Z = innerDepth + excess });

        if (!isGliding && excess == 0)
            TouchState = NewTouchStatus.None;
    }

    public void moveTo(Vector3 position, Action? callback = null)
    {
        TouchState = NewTouchStatus.None;
        camera.Position = validCameraPos(position);
        callback?.Invoke();
    }

    public void enableTouchMove(bool enable)
    {
        _isEnableCameraMove = enable;
        if (!enable && TouchState != NewTouchStatus.None)
            TouchState = NewTouchStatus.Anim;
    }

    /// <summary>Returns the point of the map that's shown at a point of the canvas.</summary>
    protected Vector3 ToWorld(Vector2 canvasPoint) => camera.ToWorldAtDepth(canvasPoint, -camera.Position.Z);

    /// <summary>
    /// Includes the last movement in the speed of the glide. If it's short and in the same direction, it's added to the step
    /// before. Otherwise, it replaces that step.
    /// </summary>
    private void IncludeLastMovement(Vector2 release)
    {
        Vector2 movement = release - _curPos;
        if (movement.Length() < touchInfo.tapThreshold) return;

        Vector2 step = _curPos - _lastPos;
        bool isShort = movement.Length() < 0.5f * step.Length();
        if (isShort && GetAngle(movement, step) < MaxSameDirectionAngle)
        {
            _deltaTime += FrameTime;
        }
        else
        {
            _lastPos = _curPos;
            _deltaTime = FrameTime;
        }
        _curPos = release;
    }

    /// <summary>Returns the angle between two vectors, in degrees.</summary>
    private static float GetAngle(Vector2 a, Vector2 b)
    {
        float cosine = Vector2.Dot(a, b) / (a.Length() * b.Length());
        return MathF.Acos(Math.Clamp(cosine, -1, 1)) * 180 / MathF.PI;
    }

    /// <summary>Sets the speed of the glide to that of the last step.</summary>
    private void StartGlide()
    {
        Vector3 step = ToWorld(_lastPos) - ToWorld(_curPos);
        _velocity = _deltaTime > 0 ? new Vector2(step.X, step.Y) / _deltaTime : default;
        float speed = _velocity.Length();
        if (speed > touchInfo.maxSpeed)
            _velocity *= touchInfo.maxSpeed / speed;
    }
}
