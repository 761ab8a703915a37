namespace VelkGame.Engine;

/// <summary>A component with a title and an icon: its children of these names, or ones that it makes itself.</summary>
public class Label : Component
{
    private const float Margin = 12, Gap = 8, IconPart = 0.6f;

    private Text? _ownTitle;
    private Image? _ownIcon;

    public string Title
    {
        get => Text;
        set => Text = value;
    }

    public override string Icon
    {
        get => Child("icon")?.Icon ?? "";
        set
        {
            Node? icon = Child("icon");
            if (icon == null)
            {
                if (string.IsNullOrEmpty(value)) return;
                Add(icon = _ownIcon = new Loader { Name = "icon" });
            }
            icon.Icon = value;
            ArrangeOwn();
        }
    }

    protected override string GetText() => Child("title")?.Text ?? "";

    protected override void SetText(string text, bool plain)
    {
        Node? title = Child("title");
        if (title == null)
        {
            if (text == "") return;
            Add(title = _ownTitle = new Text { Name = "title", Align = TextAlign.Centre, Fit = TextFit.Shrink });
            ShowTextLook(BoxState);
        }
        title.SetWords(text, plain);
        ArrangeOwn();
    }

    protected override void OnResized()
    {
        base.OnResized();
        ArrangeOwn();
    }

    /// <summary>Gives the title that it made itself the look that its style has for a state.</summary>
    private protected void ShowTextLook(BoxState state)
    {
        if (_ownTitle != null && Style != null) _ownTitle.Look = Style.Text(state);
    }

    // Icon and title stand side by side in the middle.
    private void ArrangeOwn()
    {
        float size = _ownIcon == null ? 0 : MathF.Round(Height * IconPart);
        float before = _ownIcon == null ? 0 : size + Gap;
        float left = Margin;
        if (_ownTitle != null)
        {
            float room = Width - 2 * Margin - before;
            _ownTitle.SetSize(room, Height);
            _ownTitle.Align = _ownIcon == null ? TextAlign.Centre : TextAlign.Left;
            left += Math.Max(0, _ownIcon == null ? 0 : (room - _ownTitle.TextWidth) / 2);
            _ownTitle.SetPosition(left + before, 0);
        }
        else left = (Width - size) / 2;
        if (_ownIcon == null) return;
        _ownIcon.SetSize(size, size);
        _ownIcon.SetPosition(left, (Height - size) / 2);
    }
}
