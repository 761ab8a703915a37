using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Remembers where a finger last tapped and what was there. The next tap in the same place may still be meant for that, even if
/// something else has appeared there.
/// </summary>
internal sealed class LastTap(Root root)
{
    // A second tap within this time, in seconds, may be part of a double click.
    private const double DoubleClickWithin = 0.35;

    // Time that players need to notice a change, in seconds. Until then, a tap must not buy anything.
    private const double LooksWithin = 0.6;

    private static readonly Vector2 Nowhere = new(float.MinValue);

    private Vector2 _at = Nowhere;
    private Node? _hit;
    private Button? _there;
    private double _sinceTap = double.MaxValue, _sinceBlind = double.MaxValue, _sinceNews = double.MaxValue;

    /// <summary>
    /// Returns whether a press was probably not meant for its target. The last tap may have opened or closed a window, hidden its
    /// own target, or made a different button appear. Buttons that ignore hasty clicks must also have been visible long enough
    /// for the player to notice them.
    /// </summary>
    public bool Explains(Node? target, Vector2 at)
    {
        if (Vector2.Distance(at, _at) > Touch.ClickReach)
        {
            _sinceBlind = double.MaxValue;
            return false;
        }
        // Check the position of the last tap. If that one just missed a button, the player may tap again right away.
        Button? come = Around<Button>(root.Touched(_at.X, _at.Y));
        bool isOther = Around<Window>(target) != Around<Window>(_hit) || _hit is { VisibleInTree: false }
            || (come != null && _hit != null && !_hit.IsInside(come));
        // A player who taps rapidly doesn't look, whatever the taps hit. A short pause is enough to look.
        bool isBlind = _sinceBlind < DoubleClickWithin || _sinceNews < LooksWithin || (isOther && _sinceTap < LooksWithin);
        _sinceBlind = isBlind ? 0 : double.MaxValue;
        return Around<Button>(target) is { IgnoresHastyClicks: true } ? isBlind : isOther && _sinceTap < DoubleClickWithin;
    }

    /// <param name="pressed">The node that was pressed. It may be gone when the finger is released.</param>
    public void Remember(Vector2 at, Node? hit, Node? pressed)
    {
        (_at, _hit, _sinceTap) = (at, hit, 0);
        _there = Around<Button>(pressed) ?? _there;
    }

    /// <summary>
    /// Forgets the last tap, because the player has dragged, scrolled or gone back since then and has seen the result.
    /// </summary>
    public void Forget() => _at = Nowhere;

    public void Update(double seconds)
    {
        _sinceTap += seconds;
        _sinceBlind += seconds;
        _sinceNews += seconds;
        // A different button may also appear later, after a reply or an animation.
        if (Around<Button>(root.Touched(_at.X, _at.Y)) is { } there && there != _there) (_there, _sinceNews) = (there, 0);
    }

    private static T? Around<T>(Node? node) where T : Node
    {
        while (node is not (null or T)) node = node.Parent;
        return (T?)node;
    }
}
