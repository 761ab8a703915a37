namespace VelkGame.Engine;

/// <summary>What a bar writes on itself.</summary>
public enum BarTitle { None, Percent, ValueAndMax, Value }

/// <summary>A bar that shows how far something has come.</summary>
public class ProgressBar : Component
{
    public double Min { get; set; }
    public double Max { get; set; } = 100;
    public double Value { get; set; }
    public BarTitle TitleKind { get; set; }

    /// <summary>Runs the bar to a value.</summary>
    public void TweenValue(double value, double seconds, Action? onComplete = null)
    {
        Value = value;
        onComplete?.Invoke();
    }
}

/// <summary>A bar with a grip that the player drags.</summary>
public class Slider : ProgressBar
{
    /// <summary>Steps to whole numbers.</summary>
    public bool WholeNumbers { get; set; }

    /// <summary>Raised when the player moves the grip, not when code sets the value.</summary>
    public Listeners<Slider> Changed { get; } = new("A slider's change");
    public Listeners<Slider> GripReleased { get; } = new("A slider's release");
}
