using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A component with a title and an icon. If the layout doesn't contain them, they're created when they're first set.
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
                _ownIcon = new Loader { Name = "icon" };
                icon = Add(_ownIcon);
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
            _ownTitle = new Text { Name = "title", Align = TextAlign.Center, Fit = TextFit.Shrink };
            title = Add(_ownTitle);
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

    /// <summary>
    /// Shows the title in the text style for a state, such as pressed. A title that's defined in the layout keeps its own style.
    /// </summary>
    private protected void UpdateTextLook(BoxState state)
    {
        if (_ownTitle != null && Style != null) _ownTitle.Look = Style.GetTextLook(state);
    }

    // Centers the icon and the title side by side within the style's padding.
    private void ArrangeContent()
    {
        SKRect padding = Style?.Padding ?? default;
        float width = Width - padding.Left - padding.Right;
        float height = Height - padding.Top - padding.Bottom;
        if (_ownIcon == null)
        {
            if (_ownTitle == null) return;
            _ownTitle.SetSize(width, height);
            _ownTitle.Align = TextAlign.Center;
            _ownTitle.SetPosition(padding.Left, padding.Top);
            return;
        }

        // Center the icon and the title together, or only the icon if there's no title.
        float iconSize = MathF.Round(height * IconRatio);
        float iconLeft = padding.Left;
        if (_ownTitle == null)
        {
            iconLeft += (width - iconSize) / 2;
        }
        else
        {
            float titleOffset = iconSize + Gap;
            // The text shrinks to fit the title's size, so set the size before reading the text's width.
            _ownTitle.SetSize(width - titleOffset, height);
            _ownTitle.Align = TextAlign.Left;
            iconLeft += Math.Max((width - titleOffset - _ownTitle.TextWidth) / 2, 0);
            _ownTitle.SetPosition(iconLeft + titleOffset, padding.Top);
        }
        _ownIcon.SetSize(iconSize, iconSize);
        _ownIcon.SetPosition(iconLeft, padding.Top + (height - iconSize) / 2);
    }
}
