namespace VelkGame.Engine;

/// <summary>
/// The movement of a scrolled content along one axis: follows the finger, runs on after a flick, springs back at the ends and
/// comes to rest on pages.
/// </summary>
internal sealed class Scroller
{
    private const float Friction = 4, Flick = 250, Resistance = 0.4f, LongestSeconds = 0.1f;
    private const double GlideSeconds = 0.3;

    private float _velocity, _from, _to;
    private double _glide = GlideSeconds;
    private bool _moving;

    /// <summary>How far the content is scrolled.</summary>
    public float Position { get; private set; }

    /// <summary>The last place; the first is 0.</summary>
    public float End { get; set; }

    /// <summary>Neither end exists: the content comes round again.</summary>
    public bool Endless { get; set; }

    /// <summary>Length of a page, 0 without pages.</summary>
    public float Page { get; set; }
    public bool Dragging { get; private set; }

    /// <summary>It moves by itself or by the finger.</summary>
    public bool Moving => _moving || Dragging;

    /// <summary>Where it glides to, or where it is.</summary>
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

    /// <summary>Goes on; false when it has come to rest.</summary>
    public bool Step(float seconds)
    {
        if (Dragging)
        {
            // A finger that rests before it lets go doesn't flick.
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

    /// <summary>The page at a place between pages; in the middle the one before.</summary>
    public static float Nearest(float page) => MathF.Ceiling(page - 0.5f);

    private float Inside(float position) => Endless ? position : Math.Clamp(position, 0, Math.Max(End, 0));
}
