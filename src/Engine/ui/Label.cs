using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A component with a title and an icon. If the layout doesn't contain them, they're created when they're needed.
/// </summary>
public class Label : Component
{
    private const float Gap = 8, IconRatio = 0.62f;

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
            ArrangeContent();
        }
    }

    protected override string GetText() => Child("title")?.Text ?? "";

    protected override void SetText(string text, bool plain)
    {
        Node? title = Child("title");
        if (title == null)
        {
            if (text == "") return;
            Add(title = _ownTitle = new Text { Name = "title", Align = TextAlign.Center, Fit = TextFit.Shrink });
            UpdateTextLook(BoxState);
        }
        title.SetTranslatedText(text, plain);
        ArrangeContent();
    }

    protected override void OnResized()
    {
        base.OnResized();
        ArrangeContent();
    }

    /// <summary>Updates the title's text style for a state, unless the title belongs to the layout.</summary>
    private protected void UpdateTextLook(BoxState state)
    {
        if (_ownTitle != null && Style != null) _ownTitle.Look = Style.Text(state);
    }

    // Centers the icon and the title side by side within the style's padding.
    private void ArrangeContent()
    {
        SKRect edges = Style?.Padding ?? default;
        float left = edges.Left, top = edges.Top, width = Width - left - edges.Right, height = Height - top - edges.Bottom;
        float icon = _ownIcon == null ? 0 : MathF.Round(height * IconRatio);
        if (_ownTitle != null)
        {
            float before = _ownIcon == null ? 0 : icon + Gap;
            _ownTitle.SetSize(width - before, height);
            _ownTitle.Align = _ownIcon == null ? TextAlign.Center : TextAlign.Left;
            if (_ownIcon != null) left += Math.Max((width - before - _ownTitle.TextWidth) / 2, 0);
            _ownTitle.SetPosition(left + before, top);
        }
        else left += (width - icon) / 2;
        _ownIcon?.SetSize(icon, icon);
        _ownIcon?.SetPosition(left, top + (height - icon) / 2);
    }
}
