namespace VelkGame.Engine;

/// <summary>
/// Controls scrolling along one axis. It follows the finger, continues after a flick, bounces back at the ends and stops at whole
/// pages.
/// </summary>
internal sealed class Scroller
{
    private const float Friction = 4, FlickSpeed = 250, MinSpeed = 10, OutsideResistance = 0.4f, SmoothingSeconds = 0.025f;
    private const double GlideSeconds = 0.3;

    private float _velocity, _glideStart, _glideEnd;
    private double _glideTime = GlideSeconds;
    private bool _isAnimating;

    /// <summary>Current scroll position.</summary>
    public float Position { get; private set; }

    /// <summary>Maximum scroll position.</summary>
    public float End { get; set; }

    /// <summary>Whether the content repeats endlessly.</summary>
    public bool Endless { get; set; }

    /// <summary>Length of a page; 0 if the content isn't divided into pages.</summary>
    public float Page { get; set; }
    public bool Dragging { get; private set; }

    /// <summary>Whether the content is moving by itself or being dragged.</summary>
    public bool Moving => _isAnimating || Dragging;

    /// <summary>The position where the current animation ends, or the current position if there's no animation.</summary>
    public float Target => _isAnimating && IsGliding ? _glideEnd : Position;

    /// <summary>Whether the content is gliding to a fixed position. If false, it moves at the speed of a flick.</summary>
    private bool IsGliding => _glideTime < GlideSeconds;

    public void JumpTo(float position)
    {
        Position = Clamp(position);
        _isAnimating = false;
        _velocity = 0;
    }

    public void Stop() => JumpTo(Position);

    /// <summary>Starts an animation to a position, or to the nearest end if the position is outside the content.</summary>
    public void GlideTo(float position)
    {
        _glideStart = Position;
        _glideEnd = Clamp(position);
        _glideTime = 0;
        _velocity = 0;
        _isAnimating = true;
    }

    public void BeginDrag()
    {
        Dragging = true;
        _isAnimating = false;
        _velocity = 0;
    }

    /// <summary>Moves the content with the finger, but more slowly once it's beyond its end.</summary>
    public void DragBy(float distance, float seconds)
    {
        bool isOutside = !Endless && (Position < 0 || Position > End);
        Position += isOutside ? distance * OutsideResistance : distance;
        if (seconds <= 0) return;

        // Smooth the velocity, because fingers don't move evenly.
        float weight = Math.Min(seconds / SmoothingSeconds, 1);
        _velocity += (distance / seconds - _velocity) * weight;
    }

    public void EndDrag()
    {
        Dragging = false;
        // Continue at the speed of the finger, unless the content has to stop at a page or return to an end.
        _isAnimating = true;
        _glideTime = GlideSeconds;
        if (Page > 0) GlideTo(Page * GetPageAfterDrag());
        else if (Position != Clamp(Position)) GlideTo(Position);
    }

    /// <summary>Advances the movement. Returns false when it has stopped.</summary>
    public bool Step(float seconds)
    {
        if (Dragging)
        {
            // Reduce the velocity while the finger rests. If it's lifted after a pause, that isn't a flick.
            _velocity *= MathF.Exp(-Friction * 3 * seconds);
            return true;
        }
        if (!_isAnimating) return false;

        if (IsGliding) ContinueGlide(seconds);
        else ContinueFlick(seconds);
        return _isAnimating;
    }

    private void ContinueGlide(float seconds)
    {
        _glideTime += seconds;
        float progress = Ease.OutCubic.GetProgress((float)(_glideTime / GlideSeconds));
        Position = _glideStart + (_glideEnd - _glideStart) * progress;
        _isAnimating = IsGliding;
    }

    private void ContinueFlick(float seconds)
    {
        Position += _velocity * seconds;
        _velocity *= MathF.Exp(-Friction * seconds);

        bool isOutside = Position != Clamp(Position);
        if (isOutside) GlideTo(Position);
        else if (Math.Abs(_velocity) < MinSpeed) _isAnimating = false;
    }

    /// <summary>Rounds to the nearest page, or down if the position is exactly between two pages.</summary>
    public static float RoundPage(float page) => MathF.Ceiling(page - 0.5f);

    /// <summary>Returns the page at which the list stops after a drag.</summary>
    private float GetPageAfterDrag()
    {
        float page = Position / Page;
        if (_velocity > FlickSpeed) return MathF.Ceiling(page);
        if (_velocity < -FlickSpeed) return MathF.Floor(page);
        return RoundPage(page);
    }

    private float Clamp(float position) => Endless ? position : Math.Clamp(position, 0, Math.Max(End, 0));
}
