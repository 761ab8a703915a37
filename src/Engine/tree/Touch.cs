using System.Numerics;

namespace VelkGame.Engine;

/// <summary>One finger (or the mouse) from its press to its release: tells the nodes below it what happens.</summary>
internal sealed class Touch(Root root, int finger)
{
    // A finger may tremble this far and still mean a click.
    private const float ClickReach = 20;
    private const double LongPressAfter = 0.3, HeldAfter = 1.1, HeldEvery = 0.1, DoubleClickWithin = 0.35;

    // So long nobody has seen what lies there now, and would pay for it blindly.
    private const double LooksWithin = 0.8;

    private readonly List<Node> _pressed = [], _hovered = [];
    private readonly PointerEvent _event = new();
    private Vector2 _pressedAt, _at, _tappedAt;
    private double _seconds, _nextHeld, _sinceTap = double.MaxValue;
    private bool _mayClick, _longPressed;
    private Node? _dragger, _tapped;

    public int Finger => finger;
    public bool Down { get; private set; }

    /// <summary>The node that the press hit; null when it went through to the scene.</summary>
    public Node? Target { get; private set; }

    /// <summary>
    /// The press is the second half of a double click whose first half opened or closed a window, or put away what it hit, or
    /// brought another button to its place: it means nothing where it lands.
    /// </summary>
    public bool Strays { get; private set; }

    /// <summary>A held button has already done its work again and again; letting it go does nothing more.</summary>
    private bool Repeated => _nextHeld > HeldAfter && _pressed.Exists(node => node.Listens(TouchKind.Held));

    public void Press(float x, float y)
    {
        _at = _pressedAt = new Vector2(x, y);
        _seconds = 0;
        _nextHeld = HeldAfter;
        _longPressed = false;
        _dragger = null;
        Down = true;
        Target = root.Touched(x, y);
        // Who only missed a button taps again at once.
        Button? button = Around<Button>(Target), come = Around<Button>(root.Touched(_tappedAt.X, _tappedAt.Y));
        bool isOther = Around<Window>(Target) != Around<Window>(_tapped) || _tapped is { Shown: false }
            || (come != null && _tapped != null && !_tapped.IsInside(come));
        Strays = isOther && Vector2.Distance(_at, _tappedAt) <= ClickReach
            && _sinceTap < (button is { Costs: true } ? LooksWithin : DoubleClickWithin);
        // Who taps on and on doesn't look.
        if (Strays && button is { Costs: true }) _sinceTap = 0;
        _mayClick = !Strays;
        root.ClosePopups(Target);
        if (root.Focus is { } focus && Target?.IsInside(focus) != true) root.Focus = null;
        _pressed.Clear();
        for (Node? node = Target; node != null; node = node.Parent) _pressed.Add(node);
        Tell(_pressed, TouchKind.Began);
    }

    public void Move(float x, float y)
    {
        if (_at == new Vector2(x, y)) return;
        _at = new Vector2(x, y);
        Hover(root.Touched(x, y));
        if (!Down) return;
        if (Vector2.Distance(_at, _pressedAt) > ClickReach) CancelClick();
        Tell(_pressed, TouchKind.Moved);
    }

    public void Release(float x, float y)
    {
        if (!Down) return;
        _at = new Vector2(x, y);
        Down = false;
        Tell(_pressed, TouchKind.Ended);
        if (_mayClick && !Repeated && Vector2.Distance(_at, _pressedAt) <= ClickReach) Tap();
        _pressed.Clear();
        Target = null;
        if (finger != 0) Hover(null);
    }

    private void Tap()
    {
        (_sinceTap, _tappedAt, _tapped) = (0, _at, root.Touched(_at.X, _at.Y));
        if (Clicked(_tapped) is not { } clicked) return;
        var e = new PointerEvent { Target = clicked, X = _at.X, Y = _at.Y, Finger = finger };
        Node.Bubble(e, TouchKind.Clicked);
        if (!e.Stopped) root.NodeClicked.Raise(clicked);
    }

    /// <summary>The press has become a drag: no click, no long press any more.</summary>
    public void CancelClick() => _mayClick = false;

    /// <summary>Makes the press a drag of one node; false when another one has it.</summary>
    public bool Claim(Node node)
    {
        if (_dragger != null && _dragger != node) return false;
        _dragger = node;
        CancelClick();
        return true;
    }

    public void Update(double seconds)
    {
        _sinceTap += seconds;
        if (!Down || !_mayClick) return;
        _seconds += seconds;
        if (!_longPressed && _seconds >= LongPressAfter)
        {
            _longPressed = true;
            Tell(_pressed, TouchKind.LongPressed);
        }
        while (Down && _mayClick && _seconds >= _nextHeld)
        {
            _nextHeld += HeldEvery;
            // What has gone, or lies under another window by now, is held no longer.
            Node? touched = root.Touched(_at.X, _at.Y);
            Tell(_pressed.FindAll(node => touched?.IsInside(node) == true), TouchKind.Held);
        }
    }

    /// <summary>The part of the pressed branch that the release hit too.</summary>
    private Node? Clicked(Node? released)
    {
        if (released == null) return null;
        foreach (Node node in _pressed)
            if (released.IsInside(node)) return node;
        return null;
    }

    // Only the mouse stays over a node when it lets go.
    private void Hover(Node? node)
    {
        for (int i = _hovered.Count - 1; i >= 0; i--)
        {
            Node left = _hovered[i];
            if (node != null && node.IsInside(left)) continue;
            _hovered.RemoveAt(i);
            left.Raise(TouchKind.Left, Fill(left));
        }
        for (; node != null; node = node.Parent)
        {
            if (_hovered.Contains(node)) break;
            _hovered.Add(node);
            node.Raise(TouchKind.Entered, Fill(node));
        }
    }

    private static T? Around<T>(Node? node) where T : Node
    {
        while (node is not (null or T)) node = node.Parent;
        return (T?)node;
    }

    private void Tell(List<Node> nodes, TouchKind kind)
    {
        // Handlers may press, release or change the tree; the branch that was pressed stays the one that is told.
        for (int i = 0; i < nodes.Count; i++)
            if (!nodes[i].Disposed) nodes[i].Raise(kind, Fill(Target!));
    }

    private PointerEvent Fill(Node target)
    {
        _event.Target = target;
        _event.X = _at.X;
        _event.Y = _at.Y;
        _event.Finger = finger;
        _event.MayClick = _mayClick;
        return _event;
    }
}
