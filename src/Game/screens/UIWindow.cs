namespace VelkGame.UI;

/// <summary>The window that a screen's panel lies in.</summary>
public class UIWindow : Window
{
    public UIWindow(Component panel)
    {
        Name = panel.Name;
        Content = panel;
    }

    /// <summary>Told true when the window appears and false when it goes.</summary>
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
