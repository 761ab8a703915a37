using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A progress bar with a grip that the player can drag.</summary>
public class Slider : ProgressBar
{
    private const float GripSize = 50;

    private static readonly Style Grip = Theme.Get("knob");

    private bool _isHeld;

    /// <summary>Whether only whole numbers can be selected.</summary>
    public bool WholeNumbers { get; set; }

    /// <summary>Raised when the player moves the grip, but not when code sets the value.</summary>
    public Listeners<Slider> Changed { get; } = new("A Changed handler");
    public Listeners<Slider> GripReleased { get; } = new("A GripReleased handler");

    protected override void OnDrawAbove(SKCanvas canvas)
    {
        base.OnDrawAbove(canvas);
        float x = Width * FilledPart - GripSize / 2;
        float y = Height / 2 - GripSize / 2;
        BoxState state = _isHeld ? BoxState.Pressed : BoxState;
        Grip.Draw(canvas, SKRect.Create(x, y, GripSize, GripSize), state, DrawnLook);
    }

    // Accept touches next to the bar, because the grip is larger than the bar and fingers aren't precise.
    private protected override float TouchMargin => Math.Max((GripSize - Height) / 2, 0);

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        if (kind == TouchKind.Began) _isHeld = Root?.ClaimDrag(e.Finger, this) == true;
        if (!_isHeld) return;

        if (kind is TouchKind.Began or TouchKind.Moved) MoveGrip(GlobalToLocal(e.X, e.Y).X);
        if (kind == TouchKind.Ended)
        {
            _isHeld = false;
            GripReleased.Raise(this);
        }
    }

    private void MoveGrip(float x)
    {
        double value = Min + (Max - Min) * Math.Clamp(x / Math.Max(Width, 1), 0, 1);
        if (WholeNumbers) value = Math.Round(value);
        if (value == Value) return;
        Value = value;
        Changed.Raise(this);
    }
}
