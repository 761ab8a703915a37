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
        if (TouchState == NewTouchStatus.Tag && Vector2.Distance(touch.Position, _lastPos) < touchInfo.tapThreshold) return;
        TouchState = NewTouchStatus.Moving;
        if (touch.Position == _curPos)
        {
            if (_curIdleCount++ < touchInfo.maxIdleCount) return;
            _lastPos = _curPos;
        }
        else
        {
            Vector3 way = ToWorld(_curPos) - ToWorld(touch.Position);
            camera.Position = validCameraPos(camera.Position + way with { Z = 0 });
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
            Vector3 way = ToWorld(_lastPos) - ToWorld(_curPos);
            _velocity = _deltaTime > 0 ? new Vector2(way.X, way.Y) / _deltaTime : default;
            if (_velocity.Length() > touchInfo.maxSpeed) _velocity *= touchInfo.maxSpeed / _velocity.Length();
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
        Vector3 away = _originCameraPos - _originPos;
        float depth = Math.Clamp(away.Z * _originDistance / pinch.Spread, touchInfo.cameraZ_Area[0], touchInfo.cameraZ_Area[^1]);
        camera.Position = validCameraPos(_originPos + away * (depth / away.Z));
    }

    /// <summary>Updates gliding and springing back. Call it once per frame.</summary>
    public void Update()
    {
        if (TouchState != NewTouchStatus.Anim) return;
        Vector3 position = camera.Position;
        Vector2 step = _velocity * FrameTime;
        bool moves = step.Length() >= Epsilon;
        if (moves)
        {
            position += new Vector3(step, 0);
            _velocity *= Math.Max(0, 1 - touchInfo.speedFriction * FrameTime);
        }
        else
        {
            _velocity = default;
        }
        float inner = Math.Clamp(position.Z, touchInfo.cameraZ_Area[1], touchInfo.cameraZ_Area[^2]);
        float beyond = (position.Z - inner) * touchInfo.zFriction;
        if (MathF.Abs(beyond) < Epsilon) beyond = 0;
        camera.Position = validCameraPos(position with { Z = inner + beyond });
        if (!moves && beyond == 0) TouchState = NewTouchStatus.None;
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
        if (!enable && TouchState != NewTouchStatus.None) TouchState = NewTouchStatus.Anim;
    }

    /// <summary>Returns the point of the map that's shown at a point of the canvas.</summary>
    protected Vector3 ToWorld(Vector2 canvasPoint) => camera.ToWorldAtDepth(canvasPoint, -camera.Position.Z);

    /// <summary>
    /// Includes the last movement in the speed of the glide. If it's short and in the same direction, it's added to the step
    /// before. Otherwise, it replaces that step.
    /// </summary>
    private void IncludeLastMovement(Vector2 release)
    {
        Vector2 last = release - _curPos, step = _curPos - _lastPos;
        if (last.Length() < touchInfo.tapThreshold) return;
        float angle = MathF.Acos(Math.Clamp(Vector2.Dot(last, step) / (last.Length() * step.Length()), -1, 1)) * 180 / MathF.PI;
        if (last.Length() < 0.5f * step.Length() && angle < MaxSameDirectionAngle)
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
}
