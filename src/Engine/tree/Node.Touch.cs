using System.Numerics;

namespace VelkGame.Engine;

public partial class Node
{
    private Listeners<PointerEvent>?[]? _touchListeners;
    private Listeners<Node>? _appeared;

    /// <summary>Whether this node and its children can be touched.</summary>
    public bool Touchable { get; set; } = true;

    /// <summary>Whether the node reacts to touches. If not, it's grayed out.</summary>
    public bool Enabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            OnEnabledChanged();
        }
    } = true;

    /// <summary>Raised when this node or one below it is pressed and released without dragging.</summary>
    public Listeners<PointerEvent> Clicked => GetListeners(TouchKind.Clicked);
    public Listeners<PointerEvent> TouchBegan => GetListeners(TouchKind.Began);

    /// <summary>Raised on the node where the touch began, wherever the finger is now.</summary>
    public Listeners<PointerEvent> TouchMoved => GetListeners(TouchKind.Moved);
    public Listeners<PointerEvent> TouchEnded => GetListeners(TouchKind.Ended);
    public Listeners<PointerEvent> PointerLeft => GetListeners(TouchKind.Left);

    /// <summary>Raised once after the node has been pressed for 0.3 seconds.</summary>
    public Listeners<PointerEvent> LongPressed => GetListeners(TouchKind.LongPressed);

    /// <summary>
    /// Raised every 0.1 seconds after the node has been pressed for a second. Once this has happened, releasing the node isn't a
    /// click.
    /// </summary>
    public Listeners<PointerEvent> Held => GetListeners(TouchKind.Held);

    /// <summary>Raised when the node becomes visible.</summary>
    public Listeners<Node> Appeared => _appeared ??= new("An Appeared handler");

    /// <summary>Calls the click handlers, as if the player had clicked the node.</summary>
    public virtual void Click()
    {
        var (x, y) = LocalToGlobal(Width / 2, Height / 2);
        Bubble(new PointerEvent { Target = this, X = x, Y = y }, TouchKind.Clicked);
    }

    /// <summary>Returns the topmost touchable node at a point in this node's coordinates.</summary>
    public Node? NodeAt(float x, float y) => FindNodeAt(new Vector2(x, y));

    /// <summary>Returns whether the node itself reacts to a touch at this point.</summary>
    protected virtual bool AcceptsTouch(float x, float y) =>
        HasListeners(TouchKind.Clicked) || HasListeners(TouchKind.Began)
        || HasListeners(TouchKind.LongPressed) || HasListeners(TouchKind.Held);

    internal bool HasListeners(TouchKind kind) => _touchListeners?[(int)kind]?.Count > 0;

    /// <summary>How far outside its bounds the node still accepts touches.</summary>
    private protected virtual float TouchMargin => 0;

    /// <summary>
    /// Scale of the node while it's pressed. The node still accepts touches in the area that it normally covers.
    /// </summary>
    private protected virtual float PressScale => 1;

    /// <summary>Handles a touch before the listeners are called.</summary>
    private protected virtual void OnTouch(TouchKind kind, PointerEvent e)
    {
    }

    /// <summary>Whether the node is locked, and tapping it tells the player why.</summary>
    private protected virtual bool HasLockReason => false;

    private protected virtual void OnEnabledChanged()
    {
    }

    /// <summary>Handles the mouse wheel. Returns false to leave it to the parent.</summary>
    internal virtual bool HandleWheel(float steps) => false;

    internal void Raise(TouchKind kind, PointerEvent e)
    {
        e.Sender = this;
        try { OnTouch(kind, e); }
        catch (Exception exception) { EngineLog.Error($"{this} failed", exception); }

        bool isClickStopped = kind == TouchKind.Clicked && e.Stopped;
        if (HasLockReason || isClickStopped) return;

        // Lists temporarily replace the sender with the clicked item, so set it again for each node.
        e.Sender = this;
        _touchListeners?[(int)kind]?.Raise(e);
    }

    internal static void Bubble(PointerEvent e, TouchKind kind)
    {
        Node? node = e.Target;
        while (node != null && !e.Stopped)
        {
            // The handlers may remove the node from its parent.
            Node? parent = node.Parent;
            node.Raise(kind, e);
            node = parent;
        }
    }

    private Listeners<PointerEvent> GetListeners(TouchKind kind)
    {
        _touchListeners ??= new Listeners<PointerEvent>?[Enum.GetValues<TouchKind>().Length];
        return _touchListeners[(int)kind] ??= new Listeners<PointerEvent>("A touch handler");
    }

    private bool CanBeTouched => IsSelfVisible && Touchable && Alpha > 0 && (Enabled || HasLockReason);

    private Node? FindNodeAt(Vector2 point)
    {
        bool isInside = Contains(point, margin: 0);
        if (Clip && !isInside) return null;

        for (int i = _children.Count - 1; i >= 0; i--)
        {
            Node child = _children[i];
            if (child.CanBeTouched && FindInChild(child, point) is { } found) return found;
        }

        // Some nodes, such as sliders, also accept touches slightly outside their bounds.
        if (!isInside && !Contains(point, TouchMargin)) return null;
        return AcceptsTouch(point.X, point.Y) ? this : null;
    }

    private Node? FindInChild(Node child, Vector2 point)
    {
        if (!Matrix3x2.Invert(child.ToParentMatrix, out Matrix3x2 inverse)) return null;

        // A pressed node is drawn smaller, but still accepts touches in the area that it normally covers.
        var pivot = new Vector2(child.PivotX * child.Width, child.PivotY * child.Height);
        Vector2 fromPivot = Vector2.Transform(point - ContentOffset, inverse) - pivot;
        return child.FindNodeAt(pivot + fromPivot * child.PressScale);
    }

    private bool Contains(Vector2 point, float margin) =>
        point.X >= -margin && point.Y >= -margin && point.X < Width + margin && point.Y < Height + margin;
}

internal enum TouchKind { Clicked, Began, Moved, Ended, Entered, Left, LongPressed, Held }
