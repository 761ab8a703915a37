namespace VelkGame.UI;

/// <summary>
/// Base class for a screen that stays hidden until the reply with its data has arrived. If the player has gone somewhere else by
/// then, it doesn't open at all.
/// </summary>
public abstract class DeferredPanelTask<TPanel>(string name) : PanelTask<TPanel>(name) where TPanel : Component, ILayout<TPanel>
{
    private UITaskBase? _requestedFrom;

    protected override void OnOpened() => panel.Visible = false;

    protected override void StartUpdateView()
    {
        _requestedFrom = UIManager.Instance.CurrentScreen;
        base.StartUpdateView();
    }

    public sealed override void Refresh()
    {
        if (!panel.Visible && UIManager.Instance.CurrentScreen != _requestedFrom)
        {
            Close();
            return;
        }

        ShowReply();
        mWindow!.Modal = panel.Visible;
    }

    /// <summary>Fills the panel and makes it visible as soon as there's data.</summary>
    protected abstract void ShowReply();
}
