using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The top of the tree: takes the pointer and the keys, steps the nodes and draws them.</summary>
public sealed class Root : Node
{
    private readonly List<Touch> _touches = [];
    private readonly List<Transition> _transitions = [];

    public Root()
    {
        Name = "Root";
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Visible = true;
    }

    /// <summary>Raised after every click of the player, with the node that was clicked.</summary>
    public Listeners<Node> NodeClicked { get; } = new("A click's notice");

    /// <summary>While set, only touches inside this place of the canvas get through.</summary>
    public Func<SKRect>? TouchOnlyIn { get; set; }

    /// <summary>The node on which this finger's press began; null for the scene behind the screens or without a press.</summary>
    public Node? PressedNode(int finger) => Finger(finger).Target;

    /// <summary>Keeps the fingers that are down from clicking: their press has become a drag.</summary>
    public void CancelClicks()
    {
        foreach (Touch touch in _touches) touch.CancelClick();
    }

    /// <summary>Sends touches, keys and typed text to the nodes.</summary>
    internal void TakeInput(Input input)
    {
        foreach (Pointer pointer in input.Pointers)
        {
            Touch touch = Finger(pointer.Id);
            touch.Move(pointer.Position.X, pointer.Position.Y);
            if (pointer.Phase == PointerPhase.Began) touch.Press(pointer.Position.X, pointer.Position.Y);
            if (pointer.Phase == PointerPhase.Ended) touch.Release(pointer.Position.X, pointer.Position.Y);
        }
    }

    internal void Step(float seconds)
    {
        foreach (Touch touch in _touches) touch.Update(seconds);
        for (int i = 0; i < _transitions.Count; i++)
            if (!_transitions[i].Step(seconds)) _transitions.RemoveAt(i--);
        Update(seconds);
    }

    /// <summary>Draws in canvas units; the canvas brings the scale and place of the window.</summary>
    public void Draw(SKCanvas canvas)
    {
        Sprites.BeginFrame(canvas);
        SKMatrix window = canvas.TotalMatrix;
        var toCanvas = new Matrix3x2(window.ScaleX, window.SkewY, window.SkewX, window.ScaleY, window.TransX, window.TransY);
        canvas.Save();
        Draw(canvas, toCanvas, PictureLook.Plain, Around(new SKRect(0, 0, Width, Height), toCanvas));
        canvas.Restore();
    }

    internal void Run(Transition transition)
    {
        if (!_transitions.Contains(transition)) _transitions.Add(transition);
    }

    /// <summary>Whether a touch at this point of the canvas gets through.</summary>
    internal bool Lets(float x, float y) => TouchOnlyIn == null || TouchOnlyIn().Contains(x, y);

    internal Node? Touched(float x, float y) => Lets(x, y) ? NodeAt(x, y) : null;

    protected override bool TakesTouch(float x, float y) => false;

    private Touch Finger(int finger)
    {
        foreach (Touch touch in _touches)
            if (touch.Finger == finger) return touch;
        var added = new Touch(this, finger);
        _touches.Add(added);
        return added;
    }
}
