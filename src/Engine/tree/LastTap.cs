using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Detects taps that hit something by accident. If a tap makes something new appear in the same place, the next tap was probably
/// still meant for what was there before.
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
    /// Returns whether a press was probably meant for something other than its target. The last tap may have opened or closed a
    /// window, hidden its own target, or made a different button appear. Buttons that ignore hasty clicks must also have been
    /// visible long enough for the player to notice them.
    /// </summary>
    public bool RegisterPress(Node? target, Vector2 position)
    {
        if (Vector2.Distance(position, _position) > Touch.MaxClickMovement)
        {
            // The press is in a different place, so it's intentional.
            _sinceHastyTap = double.MaxValue;
            return false;
        }

        bool hasChanged = HasChangedSinceTap(target);
        // Players who tap rapidly don't look at what they hit. After a short pause, they have had time to look.
        bool isTappingRapidly = _sinceHastyTap < DoubleClickSeconds;
        bool isButtonNew = _sinceNewButton < ReactionSeconds;
        bool isChangeNew = hasChanged && _sinceTap < ReactionSeconds;
        bool isHasty = isTappingRapidly || isButtonNew || isChangeNew;
        _sinceHastyTap = isHasty ? 0 : double.MaxValue;

        bool ignoresHastyClicks = FindEnclosing<Button>(target) is { IgnoresHastyClicks: true };
        if (ignoresHastyClicks) return isHasty;

        // All other nodes only ignore the second half of a double click.
        return hasChanged && _sinceTap < DoubleClickSeconds;
    }

    /// <param name="pressed">The node that was pressed. It may be gone when the finger is released.</param>
    public void RegisterTap(Vector2 position, Node? target, Node? pressed)
    {
        _position = position;
        _target = target;
        _button = FindEnclosing<Button>(pressed) ?? _button;
        _sinceTap = 0;
    }

    /// <summary>
    /// Forgets the last tap, because the player has dragged, scrolled or gone back since then and has seen the result.
    /// </summary>
    public void ForgetTap() => _position = Nowhere;

    public void Update(double seconds)
    {
        _sinceTap += seconds;
        _sinceHastyTap += seconds;
        _sinceNewButton += seconds;
        // A different button can appear in the same place some time after the tap, such as when a reply arrives.
        Button? button = FindButtonAtTap();
        if (button != null && button != _button)
        {
            _button = button;
            _sinceNewButton = 0;
        }
    }

    /// <summary>
    /// Returns whether anything has changed since the last tap: a window has opened or closed, the tapped node has disappeared,
    /// or a button has appeared in its place.
    /// </summary>
    private bool HasChangedSinceTap(Node? newTarget)
    {
        if (FindEnclosing<Window>(newTarget) != FindEnclosing<Window>(_target)) return true;
        if (_target is { VisibleInTree: false }) return true;

        // Check the position of the last tap, not of the new one. If the last tap just missed a button, the player may click that
        // button right away.
        Button? button = FindButtonAtTap();
        return button != null && _target != null && !_target.IsInside(button);
    }

    /// <summary>Returns the button that's currently at the position of the last tap.</summary>
    private Button? FindButtonAtTap() => FindEnclosing<Button>(root.GetTouchedNode(_position.X, _position.Y));

    /// <summary>Returns the closest node of the given type: the node itself or one of its parents.</summary>
    private static T? FindEnclosing<T>(Node? node) where T : Node
    {
        while (node is not (null or T)) node = node.Parent;
        return (T?)node;
    }
}
