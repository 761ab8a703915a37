using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The root of the node tree. It processes the input, and updates and draws all nodes.</summary>
public sealed class Root : Node
{
    private readonly List<Touch> _touches = [];
    private readonly List<Transition> _transitions = [];
    private readonly List<(Node Popup, Node Owner)> _popups = [];

    public Root()
    {
        Name = "Root";
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Visible = true; // This also updates VisibleInTree.
    }

    /// <summary>Raised after each click by the player, unless a handler has stopped it.</summary>
    public Listeners<Node> NodeClicked { get; } = new("A click's notice");

    /// <summary>Returns the only area that accepts touches. If null, touches are allowed everywhere.</summary>
    public Func<SKRect>? AllowedTouchArea { get; set; }

    /// <summary>Raised when the player presses Escape, unless a text box or a popup has handled it.</summary>
    public Listeners<Root> BackPressed { get; } = new("A step back");

    /// <summary>The text box that receives keys.</summary>
    public TextInput? Focus
    {
        get;
        set
        {
            if (field == value) return;
            TextInput? previous = field;
            field = value;
            previous?.OnFocusChanged(false);
            value?.OnFocusChanged(true);
        }
    }

    /// <summary>Cancels the clicks of all fingers that are down, because they have become a drag.</summary>
    public void CancelClicks()
    {
        foreach (Touch touch in _touches) touch.CancelClick();
    }

    /// <summary>Sends touches, keys and typed text to the nodes.</summary>
    internal void HandleInput(Input input)
    {
        for (int i = 0; i < input.Pointers.Count; i++)
        {
            Pointer pointer = input.Pointers[i];
            Touch touch = GetTouch(pointer.Id);
            touch.Move(pointer.Position.X, pointer.Position.Y);
            if (pointer.Phase == PointerPhase.Began) touch.Press(pointer.Position.X, pointer.Position.Y);
            if (pointer.Phase == PointerPhase.Ended) touch.Release(pointer.Position.X, pointer.Position.Y);
        }
        if (Focus is { VisibleInTree: false }) Focus = null;
        if (Focus != null) Focus.HandleKeys(input);
        else if (input.WasPressed(Key.Escape))
        {
            ForgetTaps();
            if (_popups.Count > 0) HidePopup(_popups[^1].Popup);
            else BackPressed.Raise(this);
        }
        if (input.Wheel != 0 && input.Pointers.Count > 0) SendWheel(input);
    }

    internal void Step(float seconds)
    {
        for (int i = 0; i < _touches.Count; i++) _touches[i].Update(seconds);
        for (int i = 0; i < _transitions.Count; i++)
            if (!_transitions[i].Step(seconds)) _transitions.RemoveAt(i--);
        Update(seconds);
    }

    /// <summary>Assigns a finger's drag to a node. Returns false if another node has already claimed it.</summary>
    public bool ClaimDrag(int finger, Node node) => GetTouch(finger).ClaimDrag(node);

    /// <summary>Draws the tree in canvas units. The canvas's matrix contains the scale and position in the window.</summary>
    public void Draw(SKCanvas canvas)
    {
        Sprites.BeginFrame(canvas);
        Matrix3x2 toCanvas = FromSkia(canvas.TotalMatrix);
        SKRect all = GetBounds(new SKRect(0, 0, Width, Height), toCanvas);
        // An opaque screen hides everything behind it, such as the city. While pictures are still loading, it may have gaps.
        int lowest = Pictures.IsDrawing ? 0 : Math.Max(ChildCount - 1, 0);
        while (lowest > 0 && !Children[lowest].Covers(all, toCanvas)) lowest--;
        canvas.Save();
        for (int i = lowest; i < ChildCount; i++) Children[i].Draw(canvas, toCanvas, PictureLook.Plain, all);
        canvas.Restore();
    }

    internal void Run(Transition transition)
    {
        if (!_transitions.Contains(transition)) _transitions.Add(transition);
    }

    /// <summary>Whether a touch at this point is allowed. Points outside the canvas aren't.</summary>
    internal bool AllowsTouch(float x, float y) =>
        new SKRect(0, 0, Width, Height).Contains(x, y) && AllowedTouchArea?.Invoke().Contains(x, y) != false;

    /// <summary>Whether a finger's press probably belongs to an earlier tap, such as the second half of a double click.</summary>
    internal bool IsStrayTap(int finger) => GetTouch(finger).IsStrayTap;

    internal Node? GetTouchedNode(float x, float y) => AllowsTouch(x, y) ? NodeAt(x, y) : null;

    /// <summary>Shows a node below its owner, or above if there's no room, until the player taps somewhere else.</summary>
    public void ShowPopup(Node popup, Node owner)
    {
        // The owner may still be shrunk because it's pressed. Use its normal size.
        float pressed = owner.DrawnScale;
        owner.DrawnScale = 1;
        SKRect place = owner.GlobalRect;
        owner.DrawnScale = pressed;
        bool below = place.Bottom + popup.Height <= Height || place.Top < popup.Height;
        popup.SortingOrder = int.MaxValue;
        float left = Math.Clamp(place.Left, 0, Math.Max(Width - popup.Width, 0));
        popup.MoveTo(left, below ? place.Bottom : place.Top - popup.Height);
        Add(popup);
        if (!_popups.Contains((popup, owner))) _popups.Add((popup, owner));
    }

    public void HidePopup(Node popup)
    {
        if (_popups.RemoveAll(open => open.Popup == popup) > 0) Remove(popup);
    }

    /// <summary>Closes all pop-ups unless they or their owners were pressed.</summary>
    internal void ClosePopups(Node? pressed)
    {
        for (int i = _popups.Count - 1; i >= 0; i--)
            if (pressed?.IsInside(_popups[i].Popup) != true && pressed?.IsInside(_popups[i].Owner) != true)
                HidePopup(_popups[i].Popup);
    }

    protected override bool AcceptsTouch(float x, float y) => false;

    // The first node that handles the wheel consumes it, so that the scene doesn't zoom as well.
    private void SendWheel(Input input)
    {
        Vector2 at = input.Pointers[0].Position;
        for (Node? node = GetTouchedNode(at.X, at.Y); node != null; node = node.Parent)
        {
            if (!node.HandleWheel(input.Wheel)) continue;
            input.Wheel = 0;
            ForgetTaps();
            return;
        }
    }

    private void ForgetTaps()
    {
        foreach (Touch touch in _touches) touch.ForgetTap();
    }

    private Touch GetTouch(int finger)
    {
        foreach (Touch touch in _touches)
            if (touch.Finger == finger) return touch;
        var added = new Touch(this, finger);
        _touches.Add(added);
        return added;
    }
}
