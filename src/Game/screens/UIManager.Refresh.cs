namespace VelkGame.UI;

// Keeps all open screens up to date.
public sealed partial class UIManager
{
    private readonly ListenerList<Action> _refreshCallbacks = new();
    private bool _isRefreshScheduled;

    /// <summary>
    /// Refreshes all open screens at the end of this frame's updates. Call it whenever the player's data has changed.
    /// </summary>
    internal static void ScheduleRefresh()
    {
        UIManager? manager = m_instance;
        if (manager == null || manager._isRefreshScheduled) return;

        manager._isRefreshScheduled = true;
        App.Current.Post(manager.RefreshAll);
    }

    /// <summary>
    /// Registers a callback that refreshes something other than a screen, such as a scene. It's removed when
    /// <paramref name="owner"/> ends.
    /// </summary>
    public void SubscribeToRefresh(Action refresh, Scope owner)
    {
        _refreshCallbacks.Add(refresh);
        owner.OnEnd(() => _refreshCallbacks.Remove(refresh));
    }

    private void RefreshAll()
    {
        _isRefreshScheduled = false;
        // The session may have ended since the refresh was scheduled.
        if (m_instance != this) return;

        foreach (UITaskBase screen in m_uiTaskDict.Values.ToArray())
        {
            if (screen.IsShow) Guard.Call(screen.Refresh, screen.Name);
        }
        Guard.CallAll(_refreshCallbacks, "A refresh");
    }
}
