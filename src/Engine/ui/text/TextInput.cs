/*
 * Connects a text editing model to the drawing and input of a text element. Key presses and
 * touches go through ApplyEdit, which changes the model, discards the laid-out block if the text
 * changed, restarts the caret's blinking and scrolls to the caret. Drawing and hit testing read
 * the laid-out block, whose character indices have to match those of the model. Text still being
 * composed is kept apart from the model and only merged in for display, at the caret. Losing focus
 * drops it and scrolls back to the start.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A text box.</summary>
public class TextInput : Text
{
    private const float Margin = 16;

    private static readonly SKPaint SelectionPaint = new() { Color = new SKColor(0x41, 0x90, 0xFF, 140) };
    private static readonly SKPaint CaretPaint = new() { Color = new SKColor(0xF8, 0xD0, 0x6B) };

    private readonly TextEdit _edit = new();
    /// <summary>
    /// How far the text is shifted left and up. Origin subtracts it, and ScrollToCaret keeps it
    /// from becoming negative.
    /// </summary>
    private SKPoint _scroll;
    private double _blinkStart;
    /// <summary>
    /// Set when a touch begins and kept for its moves, so a drag that couldn't be claimed doesn't
    /// change the selection.
    /// </summary>
    private bool _isSelecting;
    private string _composition = "";

    public TextInput()
    {
        Style = Theme.Get("text-input");
        Fit = TextFit.Wrap;
    }

    /// <summary>Text that is shown while the text box is empty.</summary>
    public string Placeholder { get; set { field = value; ResetBlock(); } } = "";
    public int MaxLength { get => _edit.MaxLength; set => _edit.MaxLength = value; }
    public bool MultiLine
    {
        get;
        set
        {
            field = value;
            AlignY = value ? 0 : 0.5f;
            ResetBlock();
        }
    }
    public bool Password { get; set { field = value; ResetBlock(); } }
    public bool Editable { get; set; } = true;
    public bool Focused => Root?.Focus == this;

    /// <summary>Raised when the player changes the text.</summary>
    public Listeners<TextInput> Changed { get; } = new("A Changed handler");

    /// <summary>Raised when the player presses Enter in a text box with one line.</summary>
    public Listeners<TextInput> Submitted { get; } = new("A Submitted handler");
    public Listeners<TextInput> FocusGained { get; } = new("A FocusGained handler");
    public Listeners<TextInput> FocusLost { get; } = new("A FocusLost handler");

    public void Focus()
    {
        if (Root is { } root && Editable) root.Focus = this;
    }

    public void Unfocus()
    {
        if (Focused) Root!.Focus = null;
    }

    protected override (string Text, bool Plain) DisplayedText
    {
        // With "ab", the caret at 1 and the composition "x", this shows "axb" while GetText still
        // returns "ab". A password gets one dot per char, not per visible letter, so an index in
        // the dots is also valid in the real text.
        get
        {
            string text = _edit.Text.Insert(_edit.Caret, _composition);
            if (text == "" && !Focused) text = Placeholder;
            else if (Password) text = new string('•', text.Length);
            return (text, true);
        }
    }

    protected override string GetText() => _edit.Text;

    /// <summary>
    /// Text set from code doesn't raise Changed here; HandleKeys does that for typed changes.
    /// </summary>
    protected override void SetText(string text, bool plain)
    {
        _edit.SetText(text);
        ResetBlock();
    }

    protected override BoxState BoxState => Focused ? BoxState.Selected : base.BoxState;

    private protected override SKColor TextColor => _edit.Text == "" && !Focused ? Color.WithAlpha(140) : Color;

    /// <summary>
    /// An infinite width keeps a single line from wrapping. TextBlock then aligns within the text's
    /// own width, so the line starts at 0 and horizontal scrolling can count from there.
    /// </summary>
    private protected override float WrapWidth => MultiLine ? Width - 2 * Margin : float.PositiveInfinity;

    private protected override SKPoint Origin =>
        new(Margin - _scroll.X, MultiLine ? Margin - _scroll.Y : (Height - TextHeight) / 2);

    protected override bool AcceptsTouch(float x, float y) => true;

    protected override void OnDraw(SKCanvas canvas)
    {
        var box = new SKRect(0, 0, Width, Height);
        DrawStyle(canvas);
        canvas.Save();
        // Cut off long text shortly before the edges of the box.
        canvas.ClipRect(SKRect.Inflate(box, -Margin / 2, -4));
        // The selection is drawn first, so that it lies behind the glyphs.
        if (Focused) DrawSelectionAndCaret(canvas);
        DrawText(canvas);
        canvas.Restore();
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        if (!Editable || kind is not (TouchKind.Began or TouchKind.Moved)) return;
        if (kind == TouchKind.Began)
        {
            Focus();
            // Claim the drag, so that it selects text instead of scrolling a list.
            _isSelecting = Root?.ClaimDrag(e.Finger, this) == true;
        }
        if (!_isSelecting) return;

        // Subtracting Origin turns a point in the box into one in the block, including the scroll
        // offset. The first touch sets both ends of the selection, and later moves shift only the
        // caret.
        var (x, y) = GlobalToLocal(e.X, e.Y);
        int index = Block.IndexAt(x - Origin.X, y - Origin.Y, _edit.Text.Length);
        ApplyEdit(() => _edit.MoveCaret(index, select: kind == TouchKind.Moved));
    }

    internal void OnFocusChanged(bool focused)
    {
        // Both copies are cleared together, or else HandleKeys would see a difference and bring
        // the old composition back.
        App.Current.Input.Composition = "";
        _composition = "";
        // When the player stops typing, show the beginning of the text again.
        if (!focused) _scroll = default;
        ResetBlock();
        _blinkStart = App.Current.Clock.UnscaledTime;
        App.Current.Host.TextInputArea = focused ? GlobalRect : null;

        if (focused) FocusGained.Raise(this);
        else FocusLost.Raise(this);
    }

    internal void HandleKeys(Input input)
    {
        if (input.Composition != _composition)
        {
            _composition = input.Composition;
            ResetBlock();
        }
        // Comparing with the text before all keystrokes raises Changed at most once per call, and
        // not at all if only the caret moved.
        string before = _edit.Text;
        foreach (Keystroke stroke in input.Keystrokes) ApplyEdit(() => HandleKeystroke(stroke));
        if (_edit.Text == before) return;

        ResetBlock();
        Changed.Raise(this);
    }

    private void HandleKeystroke(Keystroke stroke)
    {
        if (stroke.Key is { } key) HandleKey(key, stroke.Control, stroke.Shift);
        else Insert(stroke.Text);
    }

    private void HandleKey(Key key, bool control, bool shift)
    {
        switch (key)
        {
            case Key.Left: _edit.StepCaret(direction: -1, word: control, select: shift); break;
            case Key.Right: _edit.StepCaret(direction: 1, word: control, select: shift); break;
            case Key.Home: _edit.MoveCaret(0, select: shift); break;
            case Key.End: _edit.MoveCaret(_edit.Text.Length, select: shift); break;
            case Key.Backspace: _edit.Delete(direction: -1, word: control); break;
            case Key.Delete: _edit.Delete(direction: 1, word: control); break;
            case Key.Enter when MultiLine: Insert("\n"); break;
            case Key.Enter: Submitted.Raise(this); break;
            case Key.Escape: Unfocus(); break;
            case Key.A when control: _edit.SelectAll(); break;
            // A password can't be copied or cut, because that would put the hidden text on the
            // clipboard.
            case Key.C or Key.X when control && !Password && _edit.Selected != "":
                App.Current.Host.Clipboard = _edit.Selected;
                if (key == Key.X) _edit.DeleteSelection();
                break;
            case Key.V when control: Insert(App.Current.Host.Clipboard); break;
        }
    }

    /// <summary>
    /// "a\r\nb" becomes "a\nb" with several lines, as line ends are recognized by '\n' alone, and
    /// "a b" with one line.
    /// </summary>
    private void Insert(string text) => _edit.Insert(MultiLine ? text.Replace("\r", "") : text.ReplaceLineEndings(" "));

    /// <summary>Changes the text or the caret, and scrolls until the caret is visible.</summary>
    private void ApplyEdit(Action edit)
    {
        string before = _edit.Text;
        edit();
        // This must come before ScrollToCaret, which measures the caret in the block.
        if (_edit.Text != before) ResetBlock();
        _blinkStart = App.Current.Clock.UnscaledTime;
        ScrollToCaret();
    }

    /// <summary>Scrolls the text just far enough to show the caret.</summary>
    private void ScrollToCaret()
    {
        SKRect caret = Block.GetCaretArea(_edit.Caret, _edit.Text, FontSize * LineHeight);
        float visibleWidth = Width - 2 * Margin;
        // The range holds each offset at which the caret is visible, and clamping picks the
        // nearest. With a visible width of 268 and the caret at 400, it's 132 to 400: an offset of
        // 0 becomes 132, 200 stays, and 500 becomes 400.
        float minX = Math.Max(caret.Left - visibleWidth, 0);
        float maxX = Math.Max(caret.Left, 0);
        _scroll.X = Math.Clamp(_scroll.X, minX, maxX);
        if (!MultiLine) return;

        float visibleHeight = Height - 2 * Margin;
        float minY = Math.Max(caret.Bottom - visibleHeight, 0);
        float maxY = Math.Max(caret.Top, 0);
        _scroll.Y = Math.Clamp(_scroll.Y, minY, maxY);
    }

    private void DrawSelectionAndCaret(SKCanvas canvas)
    {
        canvas.Save();
        canvas.Translate(Origin);
        DrawSelection(canvas);
        UnderlineComposition(canvas);
        // The caret blinks once per second.
        bool isCaretVisible = (App.Current.Clock.UnscaledTime - _blinkStart) % 1 < 0.6;
        if (isCaretVisible) DrawCaret(canvas);
        canvas.Restore();
    }

    private void DrawSelection(SKCanvas canvas)
    {
        (int start, int end) = _edit.Selection;
        foreach ((Cluster cluster, SKRect area) in Block.ClusterAreas)
            if (cluster.Start >= start && cluster.Start < end) canvas.DrawRect(area, SelectionPaint);
    }

    private void UnderlineComposition(SKCanvas canvas)
    {
        // DisplayedText inserts the composition at the caret, so its clusters start there.
        int start = _edit.Caret;
        int end = start + _composition.Length;
        foreach ((Cluster cluster, SKRect area) in Block.ClusterAreas)
            if (cluster.Start >= start && cluster.Start < end)
                canvas.DrawRect(new SKRect(area.Left, area.Bottom - 3, area.Right, area.Bottom), CaretPaint);
    }

    private void DrawCaret(SKCanvas canvas)
    {
        // The caret belongs behind the composition, so its index only fits the merged text. With
        // "ab", the caret at 2 and "xy" being composed, index 4 equals the merged length, and
        // GetCaretArea places it after the last cluster.
        string text = _edit.Text.Insert(_edit.Caret, _composition);
        int index = _edit.Caret + _composition.Length;
        canvas.DrawRect(Block.GetCaretArea(index, text, FontSize * LineHeight), CaretPaint);
    }
}
