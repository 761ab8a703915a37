using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Where a finger tapped last, and what lay there. Who taps on at one place may still mean that, though something else has come there
/// by now.
/// </summary>
internal sealed class LastTap(Root root)
{
    // Who taps on without looking leaves less between two taps.
    private const double DoubleClickWithin = 0.35;

    // So long nobody has seen what lies there now, and would pay for it blindly.
    private const double LooksWithin = 0.6;

    private static readonly Vector2 Nowhere = new(float.MinValue);

    private Vector2 _at = Nowhere;
    private Node? _hit;
    private Button? _there;
    private double _sinceTap = double.MaxValue, _sinceBlind = double.MaxValue, _sinceNews = double.MaxValue;

    /// <summary>
    /// Whether a press means nothing where it lands: because the last tap has opened or closed a window, put away what it hit, or
    /// brought another button to its place. A button that costs something counts only when the player can have seen it there.
    /// </summary>
    public bool Explains(Node? target, Vector2 at)
    {
        if (Vector2.Distance(at, _at) > Touch.ClickReach)
        {
            _sinceBlind = double.MaxValue;
            return false;
        }
        // Who only missed a button taps again at once.
        Button? come = Around<Button>(root.Touched(_at.X, _at.Y));
        bool isOther = Around<Window>(target) != Around<Window>(_hit) || _hit is { VisibleInTree: false }
            || (come != null && _hit != null && !_hit.IsInside(come));
        // Who taps on and on doesn't look, whatever he hits in between. Who waits a little between his taps does.
        bool isBlind = _sinceBlind < DoubleClickWithin || _sinceNews < LooksWithin || (isOther && _sinceTap < LooksWithin);
        _sinceBlind = isBlind ? 0 : double.MaxValue;
        return Around<Button>(target) is { IgnoresHastyClicks: true } ? isBlind : isOther && _sinceTap < DoubleClickWithin;
    }

    /// <param name="pressed">What the finger went down on; it may have gone before the release.</param>
    public void Remember(Vector2 at, Node? hit, Node? pressed)
    {
        (_at, _hit, _sinceTap) = (at, hit, 0);
        _there = Around<Button>(pressed) ?? _there;
    }

    /// <summary>Who drags, turns the wheel or steps back sees what he brings to that place.</summary>
    public void Forget() => _at = Nowhere;

    public void Update(double seconds)
    {
        _sinceTap += seconds;
        _sinceBlind += seconds;
        _sinceNews += seconds;
        // Another button may come late, with an answer or at the end of a movement.
        if (Around<Button>(root.Touched(_at.X, _at.Y)) is { } there && there != _there) (_there, _sinceNews) = (there, 0);
    }

    private static T? Around<T>(Node? node) where T : Node
    {
        while (node is not (null or T)) node = node.Parent;
        return (T?)node;
    }
}
