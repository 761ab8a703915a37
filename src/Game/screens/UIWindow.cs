namespace VelkGame.UI;

/// <summary>The window that contains a screen's panel.</summary>
public class UIWindow : Window
{
    public UIWindow(Component panel)
    {
        Name = panel.Name;
        Content = panel;
    }

    /// <summary>Called with true when the window appears, and with false when it disappears.</summary>
    public Action<bool>? onWindowShowHide { get; set; }

    protected override void OnShown()
    {
        onWindowShowHide?.Invoke(true);
        base.OnShown();
    }

    protected override void OnHidden()
    {
        onWindowShowHide?.Invoke(false);
        base.OnHidden();
    }
}
