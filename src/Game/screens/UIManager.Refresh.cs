namespace VelkGame.UI;

// Whatever is open follows the player's state by itself.
public sealed partial class UIManager
{
    private readonly ListenerList<Action> _followers = new();
    private bool _stateChanged;

    /// <summary>
    /// Something of the player's state has changed: all open screens show it, once, when the updates of the frame are through.
    /// What a countdown changes late in a frame shows in the next.
    /// </summary>
    internal static void ScheduleRefresh()
    {
        if (m_instance is not { _stateChanged: false } manager) return;
        manager._stateChanged = true;
        App.Current.Post(manager.RefreshAll);
    }

    /// <summary>Refreshes what is no screen of its own, too: a scene, or a panel that somebody lays over his screen.</summary>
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
