using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Horizontal alignment. For scripts that are written from right to left, left and right are swapped.</summary>
public enum TextAlign { Left, Center, Right }

/// <summary>How a text and its node adapt to each other's size.</summary>
public enum TextFit
{
    /// <summary>The node adapts to the text. Lines only break where the text contains a line break.</summary>
    Grow,
    /// <summary>Lines break at the node's width, and its height adapts to the text.</summary>
    GrowDown,
    /// <summary>Lines break at the node's width, and the font size is reduced until everything fits.</summary>
    Shrink,
    /// <summary>Lines break at the node's width. If there are too many, they extend below the node.</summary>
    Wrap
}

/// <summary>Text with markup for colors, sizes, pictures and links.</summary>
public class Text : Node
{
    private const float MinScale = 0.5f;

    private static readonly SKPaint FillPaint = new() { IsAntialias = true };
    private static readonly SKPaint StrokePaint = new()
    {
        IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeJoin = SKStrokeJoin.Round
    };

    private string _text = "";
    private bool _isPlain;
    private TextBlock? _block;
    private float _scale = 1, _blockWidth, _blockHeight;

    public Text() => LookName = "text";

    /// <summary>Function that returns the translation for a text key. Other texts are returned unchanged.</summary>
    public static Func<string, string> Translate { get; set; } = text => text;

    /// <summary>Name of a text style, such as "title", "label gold" or "small outlined".</summary>
    public string LookName
    {
        get;
        set
        {
            field = value;
            Look = Theme.Text(value);
        }
    }

    /// <summary>Sets the size, weight, color and outline.</summary>
    public TextLook Look
    {
        set
        {
            FontSize = value.Size;
            Weight = value.Weight;
            Color = value.Color;
            Stroke = value.Outline;
            StrokeColor = value.OutlineColor;
        }
    }

    public float FontSize { get; set => SetAndReset(ref field, value); }
    public int Weight { get; set => SetAndReset(ref field, value); }
    public SKColor Color { get; set; }

    /// <summary>Width of the outline, half of which is outside the letters; 0 for none.</summary>
    public float Stroke { get; set; }
    public SKColor StrokeColor { get; set; }

    /// <summary>Distance of the shadow below the letters; 0 for none. The shadow has the color of the outline.</summary>
    public float Shadow { get; set; }
    public TextAlign Align { get; set => SetAndReset(ref field, value); }

    /// <summary>Vertical alignment: 0 for the top, 0.5 for the center, 1 for the bottom.</summary>
    public float AlignY { get; set; } = 0.5f;

    /// <summary>Height of a line, relative to the font size.</summary>
    public float LineHeight { get; set => SetAndReset(ref field, value); } = 1.4f;
    public TextFit Fit { get; set => SetAndReset(ref field, value); }

    /// <summary>Size of the text itself, which may be smaller than the node.</summary>
    public float TextWidth => Block.Width * _scale;
    public float TextHeight => Block.Height * _scale;

    /// <summary>The text that's drawn. In a text box, it can differ from the actual text, such as for a password.</summary>
    protected virtual (string Text, bool Plain) DisplayedText => (_text, _isPlain);

    private protected virtual SKColor TextColor => Color;

    private protected TextBlock Block
    {
        get
        {
            bool isOutdated = _block == null
                || _blockWidth != WrapWidth
                || (Fit == TextFit.Shrink && _blockHeight != Height);
            if (isOutdated) CreateBlock();
            return _block!;
        }
    }

    /// <summary>Maximum length of a line.</summary>
    private protected virtual float WrapWidth => Fit == TextFit.Grow ? float.PositiveInfinity : Width;

    /// <summary>Position of the first line in the node.</summary>
    private protected virtual SKPoint Origin => new(0, (Height - Block.Height * _scale) * AlignY);

    protected override string GetText() => _text;

    protected override void SetText(string text, bool plain)
    {
        if (text == _text && plain == _isPlain) return;
        _text = text;
        _isPlain = plain;
        ResetBlock();
    }

    protected override void Measure()
    {
        if (Fit == TextFit.Grow) SetSize(MathF.Ceiling(Block.Width), MathF.Ceiling(Block.Height));
        else if (Fit == TextFit.GrowDown) Height = MathF.Ceiling(Block.Height);
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        DrawText(canvas);
    }

    private protected void DrawText(SKCanvas canvas)
    {
        TextBlock block = Block;
        canvas.Save();
        canvas.Translate(Origin);
        if (_scale != 1) canvas.Scale(_scale);

        PictureLook look = DrawnLook;
        StrokePaint.Color = StrokeColor.WithAlpha((byte)(StrokeColor.Alpha * look.Alpha));
        // A width of 0 would draw lines that are one pixel wide.
        StrokePaint.StrokeWidth = Math.Max(Stroke, 0.01f);
        if (Shadow > 0) block.DrawInOneColor(canvas, StrokePaint, x: 0, y: Shadow);
        if (Stroke > 0) block.DrawInOneColor(canvas, StrokePaint, x: 0, y: 0);
        block.Draw(canvas, FillPaint, TextColor, look);
        canvas.Restore();
    }

    protected override void OnDispose() => _block?.Dispose();

    /// <summary>Discards the text's line breaks and glyphs. They're created again when they're needed.</summary>
    protected void ResetBlock()
    {
        _block?.Dispose();
        _block = null;
        if (Fit is TextFit.Grow or TextFit.GrowDown) InvalidateSize();
    }

    private void SetAndReset<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        ResetBlock();
    }

    /// <summary>
    /// Breaks the text into lines and prepares it for drawing. The result is kept until the text or the node's size changes.
    /// </summary>
    private void CreateBlock()
    {
        _block?.Dispose();
        (string text, bool plain) = DisplayedText;
        var shaped = new ShapedText(Markup.Parse(text, plain), FontSize, Weight);
        // Remember the size, because the text must be broken into lines again when it changes.
        _blockWidth = WrapWidth;
        if (Fit == TextFit.Shrink) _blockHeight = Height;
        _scale = Fit == TextFit.Shrink ? FindFittingScale(shaped) : 1;
        _block = new TextBlock(shaped, _blockWidth / _scale, Align, LineHeight);
    }

    /// <summary>Returns the largest scale at which the text fits into the node.</summary>
    private float FindFittingScale(ShapedText shaped)
    {
        if (Fits(shaped, scale: 1, canSplitWords: false)) return 1;

        // Only split words if the text doesn't fit otherwise, even at the smallest size.
        bool canSplitWords = !Fits(shaped, MinScale, canSplitWords: false);
        if (canSplitWords && Fits(shaped, scale: 1, canSplitWords)) return 1;

        // Search for the largest scale that fits. Five steps are precise enough.
        float fitting = MinScale, tooLarge = 1;
        for (int i = 0; i < 5; i++)
        {
            float middle = (fitting + tooLarge) / 2;
            if (Fits(shaped, middle, canSplitWords)) fitting = middle;
            else tooLarge = middle;
        }
        return fitting;
    }

    /// <summary>Returns whether the text fits into the node when it's scaled by a factor.</summary>
    private bool Fits(ShapedText shaped, float scale, bool canSplitWords)
    {
        float width = 0, height = 0;
        foreach (Line line in shaped.BreakLines(_blockWidth / scale))
        {
            if (line.SplitsWord && !canSplitWords) return false;
            width = Math.Max(width, line.Width);
            height += line.Height * LineHeight;
        }
        // The empty space above the first line and below the last one may be outside the node.
        height -= FontSize * (LineHeight - 1);

        const float tolerance = 0.5f;
        bool fitsWidth = width * scale <= _blockWidth + tolerance;
        bool fitsHeight = height * scale <= _blockHeight + tolerance;
        return fitsWidth && fitsHeight;
    }
}
