using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Recognizes gestures on scenes, for cameras and game boards. A touch that began on the UI above the scene only raises
/// <see cref="UITouchHeld"/> and <see cref="UITouchEnded"/>.
/// </summary>
public sealed class Gestures
{
    // Maximum movement of a tap.
    private const float MaxTapMovement = 20;
    // The mouse wheel spreads two simulated fingers over several frames, so that zooming looks smooth.
    private const float WheelSpread = 1000, WheelStep = 200, WheelShareByFrame = 0.2f;

    private sealed class Press(int finger, Node? picked, Vector2 start)
    {
        public readonly int Finger = finger;
        public readonly Node? Target = picked;
        public readonly bool OnUI = Scene.IsUI(picked);
        public readonly Vector2 StartPosition = start;
        public Vector2 LastPosition = start, Position = start;
        public bool HasMoved;
        public SwipeDirection Direction;
    }

    private readonly List<Press> _presses = [];
    private float _spread, _pendingWheel;
    private bool _isPinching;
    private Node? _pinchTarget;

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
            if (pointer.Phase == PointerPhase.Began) BeginPress(pointer, root);
            if (FindPress(pointer.Id) is not { } press) continue;
            press.LastPosition = press.Position;
            press.Position = pointer.Position;
            press.HasMoved |= Vector2.Distance(press.StartPosition, press.Position) > MaxTapMovement;
            if (pointer.Phase == PointerPhase.Ended) EndPress(press);
            else ContinuePress(press);
        }
        UpdatePinch(input, root);
    }

    private Press? FindPress(int finger)
    {
        foreach (Press press in _presses)
            if (press.Finger == finger) return press;
        return null;
    }

    private void BeginPress(Pointer pointer, Root root)
    {
        Vector2 at = pointer.Position;
        if (!root.AllowsTouch(at.X, at.Y) || root.IsStrayTap(pointer.Id)) return;
        Node? picked = root.NodeAt(at.X, at.Y);
        var press = new Press(pointer.Id, picked, at);
        _presses.Add(press);
        if (!press.OnUI) TouchStarted.Raise(CreateGesture(press));
    }

    private void ContinuePress(Press press)
    {
        Gesture now = CreateGesture(press);
        if (press.OnUI)
        {
            UITouchHeld.Raise(now);
            return;
        }
        TouchHeld.Raise(now);
        // If there are two fingers, releasing one of them isn't a tap.
        press.HasMoved |= now.Fingers > 1;
        if (now.Fingers > 1) return;
        if (now.Delta != default) Dragged.Raise(now);
        if (press.Direction != SwipeDirection.None || !press.HasMoved) return;
        press.Direction = GetDirection(press.Position - press.StartPosition);
        Swiped.Raise(CreateGesture(press));
    }

    private void EndPress(Press press)
    {
        Gesture last = CreateGesture(press);
        _presses.Remove(press);
        if (press.OnUI)
        {
            UITouchEnded.Raise(last);
            return;
        }
        TouchEnded.Raise(last);
        if (press.Direction != SwipeDirection.None) SwipeEnded.Raise(last);
        if (press.HasMoved) DragEnded.Raise(last);
        else Tapped.Raise(last);
    }

    private void UpdatePinch(Input input, Root root)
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
            _pinchTarget = root.NodeAt(mouse.X, mouse.Y);
            _pendingWheel += input.Wheel * WheelStep;
        }

        if (first != null && second != null)
        {
            _pinchTarget = first.Target;
            Vector2 middle = (first.Position + second.Position) / 2;
            RaisePinch(middle, middle - (first.LastPosition + second.LastPosition) / 2, Vector2.Distance(first.Position, second.Position));
        }
        else if (_pendingWheel != 0)
        {
            float part = MathF.Abs(_pendingWheel) < 1 ? _pendingWheel : _pendingWheel * WheelShareByFrame;
            _pendingWheel -= part;
            if (!_isPinching) RaisePinch(mouse, default, WheelSpread);
            RaisePinch(mouse, default, _spread * MathF.Exp(part / WheelSpread));
        }
        else if (_isPinching)
        {
            _isPinching = false;
            PinchEnded.Raise(new Gesture(2, mouse, default, _pinchTarget) { Spread = _spread });
        }
    }

    private void RaisePinch(Vector2 middle, Vector2 delta, float spread)
    {
        float grown = _isPinching ? spread - _spread : 0;
        _isPinching = true;
        _spread = spread;
        var pinch = new Gesture(2, middle, delta, _pinchTarget) { Spread = spread, SpreadDelta = grown };
        Pinched.Raise(pinch);
        if (grown < 0) PinchedIn.Raise(pinch);
        if (grown > 0) PinchedOut.Raise(pinch);
    }

    private Gesture CreateGesture(Press press)
    {
        int fingers = 0;
        foreach (Press other in _presses)
            if (!other.OnUI || press.OnUI) fingers++;
        return new Gesture(fingers, press.Position, press.Position - press.LastPosition, press.Target) { Direction = press.Direction };
    }

    private static SwipeDirection GetDirection(Vector2 movement) =>
        MathF.Abs(movement.Y) >= MathF.Abs(movement.X) ? movement.Y < 0 ? SwipeDirection.Up : SwipeDirection.Down
        : movement.X < 0 ? SwipeDirection.Left : SwipeDirection.Right;
}
