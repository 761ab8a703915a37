namespace VelkGame.UI;

// Keeps all open screens up to date.
public sealed partial class UIManager
{
    private readonly ListenerList<Action> _followers = new();
    private bool _stateChanged;

    /// <summary>
    /// Refreshes all open screens at the end of this frame's updates. Call it whenever the player's data has changed.
    /// </summary>
    internal static void ScheduleRefresh()
    {
        if (m_instance is not { _stateChanged: false } manager) return;
        manager._stateChanged = true;
        App.Current.Post(manager.RefreshAll);
    }

    /// <summary>
    /// Registers a callback that refreshes something other than a screen, such as a scene, until its owner ends.
    /// </summary>
    public void SubscribeToRefresh(Action refresh, Scope owner)
    {
        _followers.Add(refresh);
        owner.OnEnd(() => _followers.Remove(refresh));
    }

    private void RefreshAll()
    {
        _stateChanged = false;
        if (m_instance != this) return;
        foreach (UITaskBase screen in m_uiTaskDict.Values.ToArray())
            if (screen.IsShow) Guard.Call(screen.Refresh, screen.Name);
        Guard.CallAll(_followers, "A refresh");
    }
}
