using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The text on a progress bar.</summary>
public enum BarTitle { None, Percent, ValueAndMax, Value }

public class ProgressBar : Label
{
    private double _value;
    private Tween? _tween;

    public ProgressBar() => Style = Theme.Get("bar");

    public double Min { get; set => SetAndRefresh(ref field, value); }
    public double Max { get; set => SetAndRefresh(ref field, value); } = 100;

    /// <summary>
    /// The current value, which may be outside <see cref="Min"/> and <see cref="Max"/>. Setting it stops the animation.
    /// </summary>
    public double Value
    {
        get => _value;
        set
        {
            _tween?.Dispose();
            SetAndRefresh(ref _value, value);
        }
    }

    public BarTitle TitleKind { get; set => SetAndRefresh(ref field, value); }

    /// <summary>Style of the filled part of the bar.</summary>
    public Style FillStyle { get; set; } = Theme.Get("bar-gold");

    /// <summary>The filled fraction of the bar, from 0 to 1.</summary>
    public float FilledPart => Max <= Min ? 0 : (float)Math.Clamp((Value - Min) / (Max - Min), 0, 1);

    /// <summary>Moves the bar gradually to a new value.</summary>
    public void TweenValue(double value, double seconds, Action? onComplete = null)
    {
        _tween?.Dispose();
        double from = Value;
        _tween = Tween.Run(seconds, part => SetAndRefresh(ref _value, from + (value - from) * part)).OwnedBy(Scope);
        if (onComplete != null) _tween.OnComplete(onComplete);
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        float filledPart = FilledPart;
        if (filledPart <= 0) return;

        SKRect padding = Style?.Padding ?? default;
        float maxWidth = Width - padding.Left - padding.Right;
        float height = Height - padding.Top - padding.Bottom;
        // The rounded ends need some width even at one percent.
        float minWidth = Math.Min(height, maxWidth);
        float width = Math.Max(maxWidth * filledPart, minWidth);
        FillStyle.Draw(canvas, SKRect.Create(padding.Left, padding.Top, width, height), BoxState, DrawnLook);
    }

    private void SetAndRefresh<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (TitleKind != BarTitle.None) PlainText = FormatTitle();
    }

    private string FormatTitle() => TitleKind switch
    {
        BarTitle.Percent => $"{Math.Round(FilledPart * 100)}%",
        BarTitle.ValueAndMax => $"{Math.Round(Value)}/{Math.Round(Max)}",
        _ => $"{Math.Round(Value)}"
    };
}
