using System.Numerics;

namespace VelkGame.Engine;

/// <summary>
/// Recognizes gestures on scenes, for cameras and game boards. A touch that began on the UI above the scene only raises
/// <see cref="UITouchHeld"/> and <see cref="UITouchEnded"/>.
/// </summary>
public sealed class Gestures
{
    // Maximum distance that a finger may move during a tap.
    private const float MaxTapMovement = 20;
    // The mouse wheel moves two simulated fingers apart or together, over several frames so that zooming looks smooth.
    private const float WheelSpread = 1000, WheelStep = 200, WheelShareByFrame = 0.2f;

    private sealed class Press(int finger, Node? target, Vector2 start)
    {
        public readonly int Finger = finger;
        public readonly Node? Target = target;
        public readonly bool OnUI = Scene.IsUI(target);
        public readonly Vector2 StartPosition = start;
        public Vector2 LastPosition = start, Position = start;
        public bool HasMoved;
        public SwipeDirection Direction;
    }

    private readonly List<Press> _presses = [];
    private float _spread, _pendingWheel;
    private bool _isPinching;
    private Node? _pinchTarget;

    public Listeners<Gesture> TouchStarted { get; } = new("A TouchStarted handler");

    /// <summary>Raised every frame while a finger is down.</summary>
    public Listeners<Gesture> TouchHeld { get; } = new("A TouchHeld handler");

    /// <summary>Raised when a finger is released, before <see cref="Tapped"/>.</summary>
    public Listeners<Gesture> TouchEnded { get; } = new("A TouchEnded handler");

    /// <summary>Raised when a finger is released without having moved, unless a second finger was down.</summary>
    public Listeners<Gesture> Tapped { get; } = new("A Tapped handler");

    /// <summary>Raised every frame while a single finger is moving.</summary>
    public Listeners<Gesture> Dragged { get; } = new("A Dragged handler");
    public Listeners<Gesture> DragEnded { get; } = new("A DragEnded handler");

    /// <summary>Raised once per touch, as soon as the finger has moved far enough to have a direction.</summary>
    public Listeners<Gesture> Swiped { get; } = new("A Swiped handler");
    public Listeners<Gesture> SwipeEnded { get; } = new("A SwipeEnded handler");

    public Listeners<Gesture> Pinched { get; } = new("A Pinched handler");
    /// <summary>Raised when two fingers move closer together.</summary>
    public Listeners<Gesture> PinchedIn { get; } = new("A PinchedIn handler");
    public Listeners<Gesture> PinchedOut { get; } = new("A PinchedOut handler");
    public Listeners<Gesture> PinchEnded { get; } = new("A PinchEnded handler");

    /// <summary>Raised every frame while a finger is down, if its touch began on the UI.</summary>
    public Listeners<Gesture> UITouchHeld { get; } = new("A UITouchHeld handler");
    public Listeners<Gesture> UITouchEnded { get; } = new("A UITouchEnded handler");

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
        Vector2 position = pointer.Position;
        if (!root.IsOnCanvas(position.X, position.Y) || root.IsStrayTap(pointer.Id)) return;

        Node? target = root.NodeAt(position.X, position.Y);
        var press = new Press(pointer.Id, target, position);
        _presses.Add(press);
        if (!press.OnUI) TouchStarted.Raise(CreateGesture(press));
    }

    private void ContinuePress(Press press)
    {
        Gesture gesture = CreateGesture(press);
        if (press.OnUI)
        {
            UITouchHeld.Raise(gesture);
            return;
        }

        TouchHeld.Raise(gesture);
        if (gesture.Fingers > 1)
        {
            // Releasing one of several fingers isn't a tap.
            press.HasMoved = true;
            return;
        }

        if (gesture.Delta != default) Dragged.Raise(gesture);
        if (press.HasMoved && press.Direction == SwipeDirection.None)
        {
            press.Direction = GetDirection(press.Position - press.StartPosition);
            // Create the gesture again, because now it has a direction.
            Swiped.Raise(CreateGesture(press));
        }
    }

    private void EndPress(Press press)
    {
        Gesture gesture = CreateGesture(press);
        _presses.Remove(press);
        if (press.OnUI)
        {
            UITouchEnded.Raise(gesture);
            return;
        }

        TouchEnded.Raise(gesture);
        if (press.Direction != SwipeDirection.None) SwipeEnded.Raise(gesture);
        if (press.HasMoved) DragEnded.Raise(gesture);
        else Tapped.Raise(gesture);
    }

    /// <summary>Detects pinches, either with two fingers or with the mouse wheel.</summary>
    private void UpdatePinch(Input input, Root root)
    {
        Vector2 mouse = input.Pointers.Count > 0 ? input.Pointers[0].Position : default;
        if (input.Wheel != 0) AddWheelSteps(input.Wheel, mouse, root);

        // Find the first two fingers that touch the scene.
        Press? first = null, second = null;
        foreach (Press press in _presses)
        {
            if (press.OnUI) continue;
            if (first == null) first = press;
            else second ??= press;
        }

        if (first != null && second != null)
        {
            PinchWithFingers(first, second);
        }
        else if (_pendingWheel != 0)
        {
            PinchWithWheel(mouse);
        }
        else if (_isPinching)
        {
            _isPinching = false;
            PinchEnded.Raise(new Gesture(Fingers: 2, mouse, Delta: default, _pinchTarget) { Spread = _spread });
        }
    }

    private void AddWheelSteps(float steps, Vector2 mouse, Root root)
    {
        if (!root.IsOnCanvas(mouse.X, mouse.Y)) return;
        Node? target = root.NodeAt(mouse.X, mouse.Y);
        bool isOnScene = target == null || Scene.Contains(target);
        if (!isOnScene) return;

        _pinchTarget = target;
        _pendingWheel += steps * WheelStep;
    }

    private void PinchWithFingers(Press first, Press second)
    {
        _pinchTarget = first.Target;
        Vector2 center = (first.Position + second.Position) / 2;
        Vector2 lastCenter = (first.LastPosition + second.LastPosition) / 2;
        RaisePinch(center, center - lastCenter, Vector2.Distance(first.Position, second.Position));
    }

    /// <summary>
    /// Turns the mouse wheel into a pinch gesture. It's spread over several frames, so that the scene zooms smoothly.
    /// </summary>
    private void PinchWithWheel(Vector2 mouse)
    {
        bool isLastFrame = MathF.Abs(_pendingWheel) < 1;
        float change = isLastFrame ? _pendingWheel : _pendingWheel * WheelShareByFrame;
        _pendingWheel -= change;

        // A pinch begins with a fixed distance between the simulated fingers.
        if (!_isPinching) RaisePinch(mouse, delta: default, WheelSpread);
        // Change the distance exponentially, so that turning the wheel back by the same amount restores it.
        float spread = _spread * MathF.Exp(change / WheelSpread);
        RaisePinch(mouse, delta: default, spread);
    }

    private void RaisePinch(Vector2 center, Vector2 delta, float spread)
    {
        float change = _isPinching ? spread - _spread : 0;
        _isPinching = true;
        _spread = spread;

        var pinch = new Gesture(Fingers: 2, center, delta, _pinchTarget) { Spread = spread, SpreadDelta = change };
        Pinched.Raise(pinch);
        if (change < 0) PinchedIn.Raise(pinch);
        if (change > 0) PinchedOut.Raise(pinch);
    }

    private Gesture CreateGesture(Press press)
    {
        // Gestures on the scene don't count fingers that touch the UI.
        int fingers = 0;
        foreach (Press other in _presses)
            if (!other.OnUI || press.OnUI) fingers++;

        Vector2 delta = press.Position - press.LastPosition;
        return new Gesture(fingers, press.Position, delta, press.Target) { Direction = press.Direction };
    }

    private static SwipeDirection GetDirection(Vector2 movement)
    {
        bool isVertical = MathF.Abs(movement.Y) >= MathF.Abs(movement.X);
        if (isVertical) return movement.Y < 0 ? SwipeDirection.Up : SwipeDirection.Down;
        return movement.X < 0 ? SwipeDirection.Left : SwipeDirection.Right;
    }
}
