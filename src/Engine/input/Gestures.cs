using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Recognizes gestures on scenes, for cameras and game boards. A touch that began on the UI above the scene only raises
/// <see cref="UITouchHeld"/> and <see cref="UITouchEnded"/>.
/// </summary>
public sealed class Gestures
{
    // Maximum movement of a tap.
    private const float TapReach = 20;
    // The mouse wheel spreads two simulated fingers over several frames, so that zooming looks smooth.
    private const float WheelFingers = 1000, WheelStep = 200, WheelShare = 0.2f;

    private sealed class Press(int finger, Node? picked, Vector2 start)
    {
        public readonly int Finger = finger;
        public readonly Node? Picked = picked;
        public readonly bool OnUI = Scene.IsUI(picked);
        public readonly Vector2 Start = start;
        public Vector2 Last = start, Now = start;
        public bool Moved;
        public SwipeDirection Direction;
    }

    private readonly List<Press> _presses = [];
    private float _spread, _wheelLeft;
    private bool _pinching;
    private Node? _pinched;

    public Listeners<Gesture> TouchStarted { get; } = new("The start of a touch");

    /// <summary>Raised in every frame while a finger is down.</summary>
    public Listeners<Gesture> TouchHeld { get; } = new("A touch");

    /// <summary>Raised before <see cref="Tapped"/>.</summary>
    public Listeners<Gesture> TouchEnded { get; } = new("The end of a touch");

    /// <summary>Raised when a finger is released without having moved, unless there was a second one.</summary>
    public Listeners<Gesture> Tapped { get; } = new("A tap");

    /// <summary>Raised in every frame in which a single finger moves.</summary>
    public Listeners<Gesture> Dragged { get; } = new("A drag");
    public Listeners<Gesture> DragEnded { get; } = new("The end of a drag");

    /// <summary>Raised once per touch, as soon as the finger has moved far enough to have a direction.</summary>
    public Listeners<Gesture> Swiped { get; } = new("A swipe");
    public Listeners<Gesture> SwipeEnded { get; } = new("The end of a swipe");

    public Listeners<Gesture> Pinched { get; } = new("A pinch");
    /// <summary>Raised when the fingers move closer together.</summary>
    public Listeners<Gesture> PinchedIn { get; } = new("A pinch");
    public Listeners<Gesture> PinchedOut { get; } = new("A pinch");
    public Listeners<Gesture> PinchEnded { get; } = new("The end of a pinch");

    /// <summary>Raised in every frame while a finger is down, if its touch began on the UI.</summary>
    public Listeners<Gesture> UITouchHeld { get; } = new("A touch on the interface");
    public Listeners<Gesture> UITouchEnded { get; } = new("The end of a touch on the interface");

    internal void Update(Input input, Root root)
    {
        for (int i = 0; i < input.Pointers.Count; i++)
        {
            Pointer pointer = input.Pointers[i];
            if (pointer.Phase == PointerPhase.Began) Begin(pointer, root);
            if (PressOf(pointer.Id) is not { } press) continue;
            press.Last = press.Now;
            press.Now = pointer.Position;
            press.Moved |= Vector2.Distance(press.Start, press.Now) > TapReach;
            if (pointer.Phase == PointerPhase.Ended) End(press);
            else Hold(press);
        }
        Pinch(input, root);
    }

    private Press? PressOf(int finger)
    {
        foreach (Press press in _presses)
            if (press.Finger == finger) return press;
        return null;
    }

    private void Begin(Pointer pointer, Root root)
    {
        Vector2 at = pointer.Position;
        if (!root.AllowsTouch(at.X, at.Y) || root.IsStrayTap(pointer.Id)) return;
        Node? picked = root.NodeAt(at.X, at.Y);
        var press = new Press(pointer.Id, picked, at);
        _presses.Add(press);
        if (!press.OnUI) TouchStarted.Raise(Tell(press));
    }

    private void Hold(Press press)
    {
        Gesture now = Tell(press);
        if (press.OnUI)
        {
            UITouchHeld.Raise(now);
            return;
        }
        TouchHeld.Raise(now);
        // If there are two fingers, releasing one of them isn't a tap.
        press.Moved |= now.Fingers > 1;
        if (now.Fingers > 1) return;
        if (now.Delta != default) Dragged.Raise(now);
        if (press.Direction != SwipeDirection.None || !press.Moved) return;
        press.Direction = DirectionOf(press.Now - press.Start);
        Swiped.Raise(Tell(press));
    }

    private void End(Press press)
    {
        Gesture last = Tell(press);
        _presses.Remove(press);
        if (press.OnUI)
        {
            UITouchEnded.Raise(last);
            return;
        }
        TouchEnded.Raise(last);
        if (press.Direction != SwipeDirection.None) SwipeEnded.Raise(last);
        if (press.Moved) DragEnded.Raise(last);
        else Tapped.Raise(last);
    }

    private void Pinch(Input input, Root root)
    {
        Press? first = null, second = null;
        foreach (Press press in _presses)
        {
            if (press.OnUI) continue;
            if (first == null) first = press;
            else second ??= press;
        }
        Vector2 mouse = input.Pointers.Count > 0 ? input.Pointers[0].Position : default;
        if (input.Wheel != 0 && root.AllowsTouch(mouse.X, mouse.Y) && !Scene.IsUI(root.NodeAt(mouse.X, mouse.Y)))
        {
            _pinched = root.NodeAt(mouse.X, mouse.Y);
            _wheelLeft += input.Wheel * WheelStep;
        }

        if (first != null && second != null)
        {
            _pinched = first.Picked;
            Vector2 middle = (first.Now + second.Now) / 2;
            Spread(middle, middle - (first.Last + second.Last) / 2, Vector2.Distance(first.Now, second.Now));
        }
        else if (_wheelLeft != 0)
        {
            float part = MathF.Abs(_wheelLeft) < 1 ? _wheelLeft : _wheelLeft * WheelShare;
            _wheelLeft -= part;
            if (!_pinching) Spread(mouse, default, WheelFingers);
            Spread(mouse, default, _spread * MathF.Exp(part / WheelFingers));
        }
        else if (_pinching)
        {
            _pinching = false;
            PinchEnded.Raise(new Gesture(2, mouse, default, _pinched) { Spread = _spread });
        }
    }

    private void Spread(Vector2 middle, Vector2 delta, float spread)
    {
        float grown = _pinching ? spread - _spread : 0;
        _pinching = true;
        _spread = spread;
        var pinch = new Gesture(2, middle, delta, _pinched) { Spread = spread, SpreadDelta = grown };
        Pinched.Raise(pinch);
        if (grown < 0) PinchedIn.Raise(pinch);
        if (grown > 0) PinchedOut.Raise(pinch);
    }

    private Gesture Tell(Press press)
    {
        int fingers = 0;
        foreach (Press other in _presses)
            if (!other.OnUI || press.OnUI) fingers++;
        return new Gesture(fingers, press.Now, press.Now - press.Last, press.Picked) { Direction = press.Direction };
    }

    private static SwipeDirection DirectionOf(Vector2 way) =>
        MathF.Abs(way.Y) >= MathF.Abs(way.X) ? way.Y < 0 ? SwipeDirection.Up : SwipeDirection.Down
        : way.X < 0 ? SwipeDirection.Left : SwipeDirection.Right;
}
