namespace VelkGame.UI;

/// <summary>
/// A panel that shows when the answer for which it was opened has come, and only where the player has asked for it: on a slow line it
/// would fall into a fight. Until then it is unseen and locks nothing.
/// </summary>
public abstract class DeferredPanelTask<TPanel>(string name) : PanelTask<TPanel>(name) where TPanel : Component, ILayout<TPanel>
{
    private UITaskBase? _asked;

    protected override void OnOpened() => panel.Visible = false;

    protected override void StartUpdateView()
    {
        _asked = UIManager.Instance.CurrentScreen;
        base.StartUpdateView();
    }

    public sealed override void Refresh()
    {
        if (!panel.Visible && UIManager.Instance.CurrentScreen != _asked)
        {
            Close();
            return;
        }
        ShowReply();
        mWindow!.Modal = panel.Visible;
    }

    /// <summary>Fills the panel and makes it visible, once there is something to show.</summary>
    protected abstract void ShowReply();
}
