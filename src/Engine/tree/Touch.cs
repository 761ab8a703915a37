using System.Numerics;

namespace VelkGame.Engine;

/// <summary>Tracks a finger or the mouse, and sends touch events to the nodes below it.</summary>
internal sealed class Touch(Root root, int finger)
{
    /// <summary>Maximum movement of a click.</summary>
    public const float ClickReach = 20;

    private const double LongPressAfter = 0.3, HeldAfter = 1.1, HeldEvery = 0.1;

    private readonly List<Node> _pressed = [], _hovered = [];
    private readonly PointerEvent _event = new();
    private readonly LastTap _lastTap = new(root);
    private Vector2 _pressedAt, _at;
    private double _seconds, _nextHeld;
    private bool _mayClick, _longPressed;
    private Node? _dragger;

    public int Finger => finger;
    public bool Down { get; private set; }

    /// <summary>The node that was pressed; null if there was none.</summary>
    public Node? Target { get; private set; }

    /// <summary>Whether to ignore the press, because it was probably meant for something that was there before.</summary>
    public bool IsStrayTap { get; private set; }

    /// <summary>Whether holding the node has already had an effect, so that releasing it isn't a click.</summary>
    private bool Repeated => _nextHeld > HeldAfter && _pressed.Exists(node => node.HasListeners(TouchKind.Held));

    public void Press(float x, float y)
    {
        _at = _pressedAt = new Vector2(x, y);
        _seconds = 0;
        _nextHeld = HeldAfter;
        _longPressed = false;
        _dragger = null;
        Down = true;
        Target = root.Touched(x, y);
        IsStrayTap = _lastTap.Explains(Target, _at);
        _mayClick = !IsStrayTap;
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
        Node? released = root.Touched(_at.X, _at.Y);
        _lastTap.Remember(_at, released, _at == _pressedAt ? Target : released);
        if (Clicked(released) is not { } clicked) return;
        var e = new PointerEvent { Target = clicked, X = _at.X, Y = _at.Y, Finger = finger };
        Node.Bubble(e, TouchKind.Clicked);
        if (!e.Stopped) root.NodeClicked.Raise(clicked);
    }

    /// <summary>Cancels the click and the long press, because the press has become a drag.</summary>
    public void CancelClick()
    {
        _mayClick = false;
        ForgetTap();
    }

    /// <summary>Forgets the last tap, because the player has seen what's there now.</summary>
    public void ForgetTap() => _lastTap.Forget();

    /// <summary>Assigns the drag to a node. Returns false if another node has already claimed it.</summary>
    public bool Claim(Node node)
    {
        if (_dragger != null && _dragger != node) return false;
        _dragger = node;
        CancelClick();
        return true;
    }

    public void Update(double seconds)
    {
        _lastTap.Update(seconds);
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
            // Skip nodes that are gone or covered by now.
            Node? touched = root.Touched(_at.X, _at.Y);
            Tell(_pressed.FindAll(node => touched?.IsInside(node) == true), TouchKind.Held);
        }
    }

    /// <summary>Returns the innermost node that was both pressed and released.</summary>
    private Node? Clicked(Node? released)
    {
        if (released == null) return null;
        foreach (Node node in _pressed)
            if (released.IsInside(node)) return node;
        return null;
    }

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

    private void Tell(List<Node> nodes, TouchKind kind)
    {
        // Handlers may change the tree, but the event still goes to all nodes that were pressed.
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
