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

    /// <summary>Returns whether the queue has to wait, for example during a tutorial.</summary>
    public Func<bool> IsPaused { get; set; } = () => false;

    /// <summary>Adds a pop-up. If the same one is already waiting or open, there won't be a second one.</summary>
    public void Add(ActionShowUI action, int priority)
    {
        if (_mainPopupQueue.Exists(other => other.Call == action)) return;
        if (m_CurPopUI != null && _current == action)
        {
            Guard.Call(() => action(), "main pop-up");
            return;
        }
        int index = _mainPopupQueue.FindIndex(other => other.Priority < priority);
        _mainPopupQueue.Insert(index < 0 ? _mainPopupQueue.Count : index, (action, priority));
        TryShow();
    }

    public void TryShow()
    {
        while (!_opening && m_CurPopUI == null && _mainPopupQueue.Count > 0 && mainScreenIsFree() && !IsPaused())
        {
            ActionShowUI next = _mainPopupQueue[0].Call;
            _mainPopupQueue.RemoveAt(0);
            _opening = true;
            UITaskBase? shown = null;
            Guard.Call(() => shown = next(), "main pop-up");
            _opening = false;
            // A pop-up that had nothing to show, or closed itself immediately, doesn't hold up the next one.
            if (shown is { State: TaskBase.TaskState.Running }) (m_CurPopUI, _current) = (shown, next);
        }
    }

    /// <summary>
    /// Called when the current pop-up closes. The next one waits for a frame, because this one may have opened another screen.
    /// </summary>
    public void CloseMainPopup()
    {
        m_CurPopUI = null;
        App.Current.Post(TryShow);
    }

    internal void OnScreenClosed(UITaskBase task)
    {
        if (task == m_CurPopUI) CloseMainPopup();
        else if (task.Name is ComDef.GuideUI or ComDef.SwitchCloudUITask) TryShow();
    }
}
