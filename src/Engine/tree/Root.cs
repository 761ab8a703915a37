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
    public Listeners<Node> NodeClicked { get; } = new("A NodeClicked handler");

    /// <summary>Raised when the player presses Escape, unless a text box or a pop-up has handled it.</summary>
    public Listeners<Root> BackPressed { get; } = new("A BackPressed handler");

    /// <summary>The text box that the player is typing in.</summary>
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

    /// <summary>Cancels the clicks of all fingers that are down, such as when the player starts to drag.</summary>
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
            Touch touch = GetOrAddTouch(pointer.Id);
            Vector2 position = pointer.Position;
            touch.Move(position.X, position.Y);
            if (pointer.Phase == PointerPhase.Began) touch.Press(position.X, position.Y);
            if (pointer.Phase == PointerPhase.Ended) touch.Release(position.X, position.Y);
        }

        if (Focus is { VisibleInTree: false }) Focus = null;
        if (Focus != null) Focus.HandleKeys(input);
        else if (input.WasPressed(Key.Escape)) GoBack();

        if (input.Wheel != 0 && input.Pointers.Count > 0) SendWheel(input);
    }

    internal void Step(float seconds)
    {
        for (int i = 0; i < _touches.Count; i++) _touches[i].Update(seconds);

        int index = 0;
        while (index < _transitions.Count)
        {
            bool isPlaying = _transitions[index].Step(seconds);
            if (isPlaying) index++;
            else _transitions.RemoveAt(index);
        }

        Update(seconds);
    }

    /// <summary>Assigns a finger's drag to a node. Returns false if another node has already claimed it.</summary>
    public bool ClaimDrag(int finger, Node node) => GetOrAddTouch(finger).ClaimDrag(node);

    /// <summary>Draws the tree in canvas units. The canvas's matrix contains the scale and position in the window.</summary>
    public void Draw(SKCanvas canvas)
    {
        Sprites.BeginFrame(canvas);
        Matrix3x2 toCanvas = FromSkia(canvas.TotalMatrix);
        SKRect canvasArea = GetBounds(new SKRect(0, 0, Width, Height), toCanvas);

        // Skip everything that's hidden behind an opaque screen, such as the city. While pictures are still loading, the screen
        // may have gaps, so draw everything.
        int first = Pictures.IsDrawing ? 0 : FindCoveringChild(canvasArea, toCanvas);

        canvas.Save();
        for (int i = first; i < ChildCount; i++) Children[i].Draw(canvas, toCanvas, PictureLook.Plain, canvasArea);
        canvas.Restore();
    }

    /// <summary>Returns the index of the topmost child that covers the whole canvas, or 0 if there's none.</summary>
    private int FindCoveringChild(in SKRect canvasArea, in Matrix3x2 toCanvas)
    {
        int index = Math.Max(ChildCount - 1, 0);
        while (index > 0 && !Children[index].CoversArea(canvasArea, toCanvas)) index--;
        return index;
    }

    internal void RunTransition(Transition transition)
    {
        if (!_transitions.Contains(transition)) _transitions.Add(transition);
    }

    /// <summary>Returns whether a point is on the canvas. Touches elsewhere are ignored.</summary>
    internal bool IsOnCanvas(float x, float y) => new SKRect(0, 0, Width, Height).Contains(x, y);

    /// <summary>
    /// Returns whether a finger's press probably belongs to an earlier tap, such as the second half of a double click.
    /// </summary>
    internal bool IsStrayTap(int finger) => GetOrAddTouch(finger).IsStrayTap;

    internal Node? GetTouchedNode(float x, float y) => IsOnCanvas(x, y) ? NodeAt(x, y) : null;

    /// <summary>Shows a node below its owner, or above if there's no room, until the player taps somewhere else.</summary>
    public void ShowPopup(Node popup, Node owner)
    {
        // The owner may still be shrunk because it's pressed. Use its normal size.
        float scale = owner.DrawnScale;
        owner.DrawnScale = 1;
        SKRect area = owner.GlobalRect;
        owner.DrawnScale = scale;

        bool fitsBelow = area.Bottom + popup.Height <= Height;
        bool fitsAbove = area.Top >= popup.Height;
        float top = fitsBelow || !fitsAbove ? area.Bottom : area.Top - popup.Height;
        float left = Math.Clamp(area.Left, 0, Math.Max(Width - popup.Width, 0));
        popup.SortingOrder = int.MaxValue;
        popup.MoveTo(left, top);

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
        {
            (Node popup, Node owner) = _popups[i];
            bool wasPressed = pressed != null && (pressed.IsInside(popup) || pressed.IsInside(owner));
            if (!wasPressed) HidePopup(popup);
        }
    }

    protected override bool AcceptsTouch(float x, float y) => false;

    private void GoBack()
    {
        ForgetTaps();
        if (_popups.Count > 0) HidePopup(_popups[^1].Popup);
        else BackPressed.Raise(this);
    }

    private void SendWheel(Input input)
    {
        Vector2 position = input.Pointers[0].Position;
        for (Node? node = GetTouchedNode(position.X, position.Y); node != null; node = node.Parent)
        {
            bool isHandled = node.HandleWheel(input.Wheel);
            if (!isHandled) continue;

            // The node has handled the mouse wheel, so the scene must not zoom as well.
            input.Wheel = 0;
            ForgetTaps();
            return;
        }
    }

    private void ForgetTaps()
    {
        foreach (Touch touch in _touches) touch.ForgetTap();
    }

    private Touch GetOrAddTouch(int finger)
    {
        foreach (Touch touch in _touches)
            if (touch.Finger == finger) return touch;
        var added = new Touch(this, finger);
        _touches.Add(added);
        return added;
    }
}
