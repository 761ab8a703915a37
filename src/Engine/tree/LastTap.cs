using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Remembers where a finger last tapped and what was there. The next tap in the same place may still be meant for that, even if
/// something else has appeared there.
/// </summary>
internal sealed class LastTap(Root root)
{
    // A second tap within this time, in seconds, may be part of a double click.
    private const double DoubleClickSeconds = 0.35;

    // Time that players need to notice a change, in seconds. Until then, a tap must not buy anything.
    private const double ReactionSeconds = 0.6;

    private static readonly Vector2 Nowhere = new(float.MinValue);

    private Vector2 _position = Nowhere;
    private Node? _target;
    private Button? _button;
    private double _sinceTap = double.MaxValue, _sinceHastyTap = double.MaxValue, _sinceNewButton = double.MaxValue;

    /// <summary>
    /// Returns whether a press was probably not meant for its target. The last tap may have opened or closed a window, hidden its
    /// own target, or made a different button appear. Buttons that ignore hasty clicks must also have been visible long enough
    /// for the player to notice them.
    /// </summary>
    public bool IsStrayTap(Node? target, Vector2 position)
    {
        if (Vector2.Distance(position, _position) > Touch.MaxClickMovement)
        {
            _sinceHastyTap = double.MaxValue;
            return false;
        }
        // Check the position of the last tap. If that one just missed a button, the player may tap again right away.
        Button? come = FindEnclosing<Button>(root.GetTouchedNode(_position.X, _position.Y));
        bool isOther = FindEnclosing<Window>(target) != FindEnclosing<Window>(_target) || _target is { VisibleInTree: false }
            || (come != null && _target != null && !_target.IsInside(come));
        // A player who taps rapidly doesn't look, whatever the taps hit. A short pause is enough to look.
        bool isBlind = _sinceHastyTap < DoubleClickSeconds || _sinceNewButton < ReactionSeconds || (isOther && _sinceTap < ReactionSeconds);
        _sinceHastyTap = isBlind ? 0 : double.MaxValue;
        return FindEnclosing<Button>(target) is { IgnoresHastyClicks: true } ? isBlind : isOther && _sinceTap < DoubleClickSeconds;
    }

    /// <param name="pressed">The node that was pressed. It may be gone when the finger is released.</param>
    public void Remember(Vector2 position, Node? target, Node? pressed)
    {
        (_position, _target, _sinceTap) = (position, target, 0);
        _button = FindEnclosing<Button>(pressed) ?? _button;
    }

    /// <summary>
    /// Forgets the last tap, because the player has dragged, scrolled or gone back since then and has seen the result.
    /// </summary>
    public void Forget() => _position = Nowhere;

    public void Update(double seconds)
    {
        _sinceTap += seconds;
        _sinceHastyTap += seconds;
        _sinceNewButton += seconds;
        // A different button may also appear later, after a reply or an animation.
        if (FindEnclosing<Button>(root.GetTouchedNode(_position.X, _position.Y)) is { } there && there != _button) (_button, _sinceNewButton) = (there, 0);
    }

    private static T? FindEnclosing<T>(Node? node) where T : Node
    {
        while (node is not (null or T)) node = node.Parent;
        return (T?)node;
    }
}
