using SkiaSharp;

namespace VelkGame.Engine;

public enum TextAlign { Left, Centre, Right }

/// <summary>What a text does when its words don't fit its box.</summary>
public enum TextFit
{
    /// <summary>Breaks lines at the box's width and may run out at the bottom.</summary>
    Wrap,
    /// <summary>Grows to the size of its words, on one line unless they bring their own breaks.</summary>
    Grow,
    /// <summary>Breaks lines at the width and grows in height.</summary>
    GrowDown,
    /// <summary>Makes the letters smaller until all fit.</summary>
    Shrink
}

/// <summary>Words on the screen, with markup for colours, sizes, pictures and links.</summary>
public class Text : Node
{
    private string _text = "";

    /// <summary>Turns a key of the texts into words; other texts come back as they are.</summary>
    public static Func<string, string> Translate { get; set; } = text => text;

    /// <summary>The theme's name for how it looks: "title", "heading", "label", "text", "number", "small" or "smallest".</summary>
    public string LookName { get; set; } = "text";
    public float FontSize { get; set; } = 24;
    public SKColor Color { get; set; } = Theme.Text("text").Colour;

    /// <summary>The line around the letters, half of it outside; 0 is none.</summary>
    public float Stroke { get; set; }
    public SKColor StrokeColor { get; set; }
    public TextAlign Align { get; set; }

    /// <summary>0 puts the lines at the top of the box, 0.5 into the middle, 1 at the bottom.</summary>
    public float AlignY { get; set; }
    public TextFit Fit { get; set; }

    /// <summary>The width that the words take.</summary>
    public float TextWidth => _text.Length * FontSize / 2;
    public float TextHeight => FontSize * 1.4f;

    protected override string GetText() => _text;

    protected override void SetText(string text, bool plain) => _text = text;

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        using var font = new SKFont(SKTypeface.Default, FontSize);
        using var paint = new SKPaint { IsAntialias = true, Color = Color.WithAlpha((byte)(Color.Alpha * DrawnLook.Alpha)) };
        canvas.DrawText(_text, 0, FontSize, SKTextAlign.Left, font, paint);
    }
}

/// <summary>A text whose links can be clicked.</summary>
public class RichText : Text
{
    /// <summary>Raised with the link's address in <see cref="PointerEvent.Link"/>.</summary>
    public Listeners<PointerEvent> LinkClicked { get; } = new("A link's click");
}
