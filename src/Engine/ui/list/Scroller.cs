namespace VelkGame.Engine;

/// <summary>
/// Controls scrolling along one axis. It follows the finger, continues after a flick, bounces back at the ends and stops at whole
/// pages.
/// </summary>
internal sealed class Scroller
{
    private const float Friction = 4, Flick = 250, Resistance = 0.4f, LongestSeconds = 0.1f;
    private const double GlideSeconds = 0.3;

    private float _velocity, _from, _to;
    private double _glide = GlideSeconds;
    private bool _moving;

    /// <summary>Current scroll position.</summary>
    public float Position { get; private set; }

    /// <summary>Maximum scroll position.</summary>
    public float End { get; set; }

    /// <summary>Whether the content repeats endlessly.</summary>
    public bool Endless { get; set; }

    /// <summary>Length of a page; 0 if there are none.</summary>
    public float Page { get; set; }
    public bool Dragging { get; private set; }

    /// <summary>Whether it's moving by itself or being dragged.</summary>
    public bool Moving => _moving || Dragging;

    /// <summary>The position that it's gliding to, or else the current one.</summary>
    public float Target => _moving && _glide < GlideSeconds ? _to : Position;

    public void Jump(float position)
    {
        Position = Inside(position);
        _moving = false;
        _velocity = 0;
    }

    public void Glide(float position)
    {
        _from = Position;
        _to = Inside(position);
        _glide = 0;
        _velocity = 0;
        _moving = true;
    }

    public void BeginDrag()
    {
        Dragging = true;
        _moving = false;
        _velocity = 0;
    }

    public void Drag(float distance, float seconds)
    {
        bool outside = !Endless && (Position < 0 || Position > End);
        Position += outside ? distance * Resistance : distance;
        if (seconds <= 0) return;
        float part = Math.Min(seconds / LongestSeconds * 4, 1);
        _velocity += (distance / seconds - _velocity) * part;
    }

    public void EndDrag()
    {
        Dragging = false;
        _moving = true;
        _glide = GlideSeconds;
        if (Page > 0)
        {
            float page = Position / Page;
            Glide(Page * (_velocity > Flick ? MathF.Ceiling(page) : _velocity < -Flick ? MathF.Floor(page) : Nearest(page)));
        }
        else if (Position != Inside(Position)) Glide(Position);
    }

    /// <summary>Advances the movement. Returns false when it has stopped.</summary>
    public bool Step(float seconds)
    {
        if (Dragging)
        {
            // If the finger stops before it's lifted, it isn't a flick.
            _velocity *= MathF.Exp(-Friction * 3 * seconds);
            return true;
        }
        if (!_moving) return false;
        if (_glide < GlideSeconds)
        {
            _glide += seconds;
            Position = _from + (_to - _from) * Ease.OutCubic.At((float)(_glide / GlideSeconds));
            return _moving = _glide < GlideSeconds;
        }
        Position += _velocity * seconds;
        _velocity *= MathF.Exp(-Friction * seconds);
        if (Position != Inside(Position)) Glide(Position);
        else if (Math.Abs(_velocity) < 10) _moving = false;
        return _moving;
    }

    /// <summary>Rounds to the nearest page. Halfway between two pages, that's the first one.</summary>
    public static float Nearest(float page) => MathF.Ceiling(page - 0.5f);

    private float Inside(float position) => Endless ? position : Math.Clamp(position, 0, Math.Max(End, 0));
}
