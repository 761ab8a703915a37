using System.Numerics;

namespace VelkGame.Engine;

/// <summary>Tracks a finger or the mouse, and sends touch events to the nodes below it.</summary>
internal sealed class Touch(Root root, int finger)
{
    /// <summary>Maximum distance that a finger may move during a click.</summary>
    public const float MaxClickMovement = 20;

    private const double LongPressSeconds = 0.3, HeldDelay = 1.1, HeldInterval = 0.1;

    private readonly List<Node> _pressed = [], _hovered = [];
    private readonly PointerEvent _event = new();
    private readonly LastTap _lastTap = new(root);
    private Vector2 _pressPosition, _position;
    private double _pressSeconds, _nextHeldSeconds;
    private bool _mayClick, _longPressed;
    private Node? _dragOwner;

    public int Finger => finger;
    public bool Down { get; private set; }

    /// <summary>The node that was pressed; null if there was none.</summary>
    public Node? Target { get; private set; }

    /// <summary>
    /// Whether to ignore the press, because the player was probably aiming at something that has just disappeared.
    /// </summary>
    public bool IsStrayTap { get; private set; }

    /// <summary>Whether holding the node has already had an effect, so that releasing it isn't a click.</summary>
    private bool WasHeld => _nextHeldSeconds > HeldDelay && _pressed.Exists(node => node.HasListeners(TouchKind.Held));

    public void Press(float x, float y)
    {
        _pressPosition = new Vector2(x, y);
        _position = _pressPosition;
        _pressSeconds = 0;
        _nextHeldSeconds = HeldDelay;
        _longPressed = false;
        _dragOwner = null;
        Down = true;

        Target = root.GetTouchedNode(x, y);
        IsStrayTap = _lastTap.RegisterPress(Target, _position);
        _mayClick = !IsStrayTap;

        // Pressing anything else closes pop-ups and ends typing.
        root.ClosePopups(Target);
        bool isFocusPressed = root.Focus != null && Target != null && Target.IsInside(root.Focus);
        if (!isFocusPressed) root.Focus = null;

        _pressed.Clear();
        for (Node? node = Target; node != null; node = node.Parent) _pressed.Add(node);
        RaiseOnNodes(_pressed, TouchKind.Began);
    }

    public void Move(float x, float y)
    {
        if (_position == new Vector2(x, y)) return;
        _position = new Vector2(x, y);
        UpdateHovered(root.GetTouchedNode(x, y));
        if (!Down) return;
        if (Vector2.Distance(_position, _pressPosition) > MaxClickMovement) CancelClick();
        RaiseOnNodes(_pressed, TouchKind.Moved);
    }

    public void Release(float x, float y)
    {
        if (!Down) return;
        _position = new Vector2(x, y);
        Down = false;
        RaiseOnNodes(_pressed, TouchKind.Ended);

        bool isNear = Vector2.Distance(_position, _pressPosition) <= MaxClickMovement;
        if (_mayClick && isNear && !WasHeld) RaiseClick();

        _pressed.Clear();
        Target = null;

        // After the release, the mouse is still over the node, but a lifted finger isn't.
        bool isMouse = finger == 0;
        if (!isMouse) UpdateHovered(target: null);
    }

    private void RaiseClick()
    {
        Node? released = root.GetTouchedNode(_position.X, _position.Y);
        // If the finger hasn't moved, the pressed node was in this place, even if it has disappeared since then.
        Node? pressed = _position == _pressPosition ? Target : released;
        _lastTap.RegisterTap(_position, released, pressed);
        if (FindClickedNode(released) is not { } clicked) return;

        var e = new PointerEvent { Target = clicked, X = _position.X, Y = _position.Y, Finger = finger };
        Node.Bubble(e, TouchKind.Clicked);
        if (!e.Stopped) root.NodeClicked.Raise(clicked);
    }

    /// <summary>Cancels the click and the long press, such as when the player starts to drag.</summary>
    public void CancelClick()
    {
        _mayClick = false;
        ForgetTap();
    }

    /// <summary>Forgets the last tap, because the player has seen what's there now.</summary>
    public void ForgetTap() => _lastTap.ForgetTap();

    /// <summary>Assigns the drag to a node. Returns false if another node has already claimed it.</summary>
    public bool ClaimDrag(Node node)
    {
        if (_dragOwner != null && _dragOwner != node) return false;
        _dragOwner = node;
        CancelClick();
        return true;
    }

    public void Update(double seconds)
    {
        _lastTap.Update(seconds);
        if (!Down || !_mayClick) return;

        _pressSeconds += seconds;
        if (!_longPressed && _pressSeconds >= LongPressSeconds)
        {
            _longPressed = true;
            RaiseOnNodes(_pressed, TouchKind.LongPressed);
        }

        // A long frame can contain several intervals.
        while (Down && _mayClick && _pressSeconds >= _nextHeldSeconds)
        {
            _nextHeldSeconds += HeldInterval;
            // Skip nodes that have disappeared or been covered since they were pressed.
            Node? touched = root.GetTouchedNode(_position.X, _position.Y);
            List<Node> heldNodes = _pressed.FindAll(node => touched?.IsInside(node) == true);
            RaiseOnNodes(heldNodes, TouchKind.Held);
        }
    }

    /// <summary>Returns the innermost node that was both pressed and released.</summary>
    private Node? FindClickedNode(Node? released)
    {
        if (released == null) return null;
        foreach (Node node in _pressed)
            if (released.IsInside(node)) return node;
        return null;
    }

    /// <summary>Raises the events for nodes that the pointer has left or entered.</summary>
    /// <param name="target">The topmost node below the pointer; null for none.</param>
    private void UpdateHovered(Node? target)
    {
        for (int i = _hovered.Count - 1; i >= 0; i--)
        {
            Node node = _hovered[i];
            if (target != null && target.IsInside(node)) continue;
            _hovered.RemoveAt(i);
            node.Raise(TouchKind.Left, UpdateEvent(node));
        }

        for (Node? node = target; node != null && !_hovered.Contains(node); node = node.Parent)
        {
            _hovered.Add(node);
            node.Raise(TouchKind.Entered, UpdateEvent(node));
        }
    }

    private void RaiseOnNodes(List<Node> nodes, TouchKind kind)
    {
        // Handlers may change the tree, but the event still goes to all nodes that were pressed.
        for (int i = 0; i < nodes.Count; i++)
            if (!nodes[i].Disposed) nodes[i].Raise(kind, UpdateEvent(Target!));
    }

    /// <summary>Updates the event that all nodes share, and returns it.</summary>
    private PointerEvent UpdateEvent(Node target)
    {
        _event.Target = target;
        _event.X = _position.X;
        _event.Y = _position.Y;
        _event.Finger = finger;
        _event.MayClick = _mayClick;
        return _event;
    }
}
