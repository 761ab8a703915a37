namespace VelkGame.UI;

/// <summary>
/// Base class of screens that stay hidden until the server has sent their data. If the player has moved on to a different screen
/// by then, this one closes without ever having been visible.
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

    /// <summary>
    /// Shows the server's reply if it has arrived, unless the player has opened a different screen in the meantime.
    /// </summary>
    public sealed override void Refresh()
    {
        bool hasPlayerMovedOn = UIManager.Instance.CurrentScreen != _requestedFrom;
        // The panel is hidden until the reply has arrived.
        if (!panel.Visible && hasPlayerMovedOn)
        {
            Close();
            return;
        }

        ShowReply();
        // Don't dim the windows below while the panel is still hidden.
        mWindow!.Modal = panel.Visible;
    }

    /// <summary>Fills the panel from the server's reply and makes it visible. Leaves it hidden if there's no reply yet.</summary>
    protected abstract void ShowReply();
}
