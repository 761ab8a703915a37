namespace VelkGame.UI;

/// <summary>Opens a screen. Returns null if there's nothing to show.</summary>
public delegate UITaskBase? ActionShowUI();

/// <summary>
/// Pop-ups that wait until the player sees the main screen in the city. They open one at a time, those with the highest priority
/// first.
/// </summary>
public sealed class MainPopupQueue(Func<bool> mainScreenIsFree)
{
    private readonly List<(ActionShowUI Call, int Priority)> _mainPopupQueue = [];
    private bool _opening;
    private UITaskBase? m_CurPopUI;
    private ActionShowUI? _current;

    /// <summary>Returns whether the pop-ups have to wait, for example during a tutorial.</summary>
    public Func<bool> IsPaused { get; set; } = () => false;

    /// <summary>Adds a pop-up. If the same one is already waiting or open, there won't be a second one.</summary>
    public void Add(ActionShowUI action, int priority)
    {
        if (_mainPopupQueue.Exists(other => other.Call == action)) return;

        bool isOpen = m_CurPopUI != null && _current == action;
        if (isOpen)
        {
            // Opening the pop-up again updates what it shows.
            Guard.Call(() => action(), "main pop-up");
            return;
        }

        int index = _mainPopupQueue.FindIndex(other => other.Priority < priority);
        if (index < 0) index = _mainPopupQueue.Count;
        _mainPopupQueue.Insert(index, (action, priority));
        TryShow();
    }

    /// <summary>Opens the next pop-up if the player sees the main screen in the city and no other pop-up is open.</summary>
    public void TryShow()
    {
        while (CanShowNext())
        {
            ActionShowUI next = _mainPopupQueue[0].Call;
            _mainPopupQueue.RemoveAt(0);

            UITaskBase? screen = null;
            _opening = true;
            Guard.Call(() => screen = next(), "main pop-up");
            _opening = false;

            // A pop-up that had nothing to show, or closed itself immediately, doesn't hold up the next one.
            if (screen is { State: TaskBase.TaskState.Running })
            {
                m_CurPopUI = screen;
                _current = next;
            }
        }
    }

    /// <summary>
    /// Called when the current pop-up closes. The next pop-up waits for a frame, because the closed one may have opened another
    /// screen.
    /// </summary>
    public void CloseMainPopup()
    {
        m_CurPopUI = null;
        App.Current.Post(TryShow);
    }

    internal void OnScreenClosed(UITaskBase task)
    {
        if (task == m_CurPopUI)
            CloseMainPopup();
        else if (task.Name is ComDef.GuideUI or ComDef.SwitchCloudUITask)
            TryShow();
    }

    private bool CanShowNext()
    {
        bool isAnotherOpen = _opening || m_CurPopUI != null;
        if (isAnotherOpen || _mainPopupQueue.Count == 0) return false;

        return mainScreenIsFree() && !IsPaused();
    }
}
