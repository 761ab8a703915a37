namespace VelkGame.UI;

/// <summary>
/// Opens, closes and arranges all screens. A screen that's pushed covers the one below it. All others open as pop-ups in front of
/// the current screen. Closed screens are paused, so that they can be reused.
/// </summary>
public sealed partial class UIManager
{
    public const double UITaskPauseTimeOut = 120.0;

    private const double CleanupInterval = 5.0;

    private static UIManager? m_instance;

    private readonly Dictionary<string, UITaskBase> m_uiTaskDict = [];

    // Open screens by type, each from back to front.
    private readonly List<UITaskBase> m_LowUITasks = []; // maps below the main screen
    private readonly List<UITaskBase> m_RunUITasks = []; // the stack of screens that were pushed
    private readonly List<UITaskBase> m_UpRunUITasks = []; // the resource bar
    private readonly List<UITaskBase> m_TopUITasks = []; // pop-ups
    private readonly List<UITaskBase> m_TipUITasks = []; // short messages

    private readonly List<UITaskBase> m_uiPauseOnStart = []; // screens that close as soon as they have started
    private readonly UITaskGroups _groups = new();
    private DateTime m_lastTickPauseTimeOutTime;

    public UIManager() =>
        Popups = new MainPopupQueue(() => IsShowMainUIInCity(bCheckTop: false) && !IsUIShow(ComDef.SwitchCloudUITask));

    public static UIManager Instance => m_instance ?? CreteUIMgr();

    /// <summary>Pop-ups that wait until the main screen is visible.</summary>
    public MainPopupQueue Popups { get; }

    /// <summary>The animation of the main menu. No screen opens while it's running.</summary>
    public MenuSlide MenuSlide { get; } = new();

    public bool IsMainUITop { get; private set; } = true;

    public static UIManager CreteUIMgr() => m_instance ??= new UIManager();

    public bool Initlize()
    {
        Debug.Log("UIManager.Initlize start");
        _groups.RegisterAll();
        App.Current.Root.BackPressed.Add(HandleBackKey);
        return true;
    }

    /// <summary>Registers a screen that has no <see cref="ScreenAttribute"/>.</summary>
    public void RegisterUITaskWithGroup(string name, int group) => _groups.RegisterUITaskWithGroup(name, group);

    /// <summary>Opens a screen. If it's already open, it gets the new parameters.</summary>
    /// <param name="pushIntentToStack">Whether the new screen covers the one below. Otherwise, it opens as a pop-up.</param>
    public UITaskBase? StartUITask(UIIntent intent, bool pushIntentToStack = false, bool clearIntentStack = false)
    {
        string name = intent.TargetTaskName;
        Debug.Log($"-- UIManager StartUITask task={name} pushToStack={pushIntentToStack}");
        if (!_groups.Contains(name))
        {
            Debug.LogError("StartUITask fail for Unregisted TargetTaskName=" + name);
            return null;
        }

        var before = new MainScreenState(this);
        UITaskBase? task = GetOrCreateUITask(intent);
        if (task == null)
        {
            Debug.LogError("StartUITask fail for GetOrCreateUITask null TargetTaskName=" + name);
            return null;
        }

        if (clearIntentStack) m_RunUITasks.Clear();
        bool isStarted = StartUITaskInternal(task, intent, pushIntentToStack);
        if (!isStarted)
        {
            Debug.LogError("StartUITask fail for StartUITaskInternal fail TargetTaskName=" + name);
            return null;
        }

        if (name != ComDef.ResourceLab)
        {
            // Ignore a screen that closed itself while it was opening, or that's about to close.
            bool staysOpen = IsInAnyList(task) && !m_uiPauseOnStart.Contains(task);
            if (staysOpen) UpdateResourceBar(task);
            NotifyMainScreenChanges(before);
        }
        ClosePendingScreens();
        return task.HasFailed ? null : task;
    }

    /// <summary>
    /// Closes a screen and returns to the one below. If the screen is still being resumed, it closes as soon as that's finished.
    /// </summary>
    /// <param name="bIncludePauseStack">Not used.</param>
    public void CloseUI(string targetTaskName, bool bIncludePauseStack = false)
    {
        if (GetTaskBaseByName(targetTaskName) is { } task) CloseUI(task, bIncludePauseStack);
    }

    /// <inheritdoc cref="CloseUI(string, bool)"/>
    public void CloseUI(UITaskBase nowUITask, bool bIncludePauseStack = false)
    {
        if (nowUITask.IsResuming)
        {
            // Close the screen as soon as it has been resumed.
            AddStartPauseUI(nowUITask);
            return;
        }

        var before = new MainScreenState(this);
        UITaskBase? oldTop = TopScreen;
        bool wasOnStack = m_RunUITasks.RemoveAll(task => task == nowUITask) > 0;
        RemoveFromLists(nowUITask);

        nowUITask.IsAnimated = wasOnStack && nowUITask.Name != ComDef.MainUI;
        nowUITask.Pause();
        nowUITask.OnCloseUI();
        // Destroy a screen that couldn't open, so that it's created again next time.
        if (nowUITask.HasFailed) nowUITask.Stop();
        if (wasOnStack) ClosePopupsOf(nowUITask);

        if (TopScreen is { } newTop)
            ReturnTo(newTop, wasCovered: wasOnStack && newTop != oldTop);
        else if (wasOnStack)
            // No screen is left that could show resources.
            RefreshResourceLabShow(ResourceLabShowType.Hide);

        NotifyMainScreenChanges(before);
        Popups.OnScreenClosed(nowUITask);
        ClosePendingScreens();
    }

    private void ReturnTo(UITaskBase screen, bool wasCovered)
    {
        if (wasCovered) ResumeWithPopups(screen, screen.Intent);
        RestoreResourceBar();
    }

    /// <summary>Closes all screens above the main screen.</summary>
    public void CloseAllAboveMainScreen()
    {
        UITaskBase[] above = [.. m_RunUITasks.SkipWhile(task => task.Name != ComDef.MainUI).Skip(1)];
        // Close the lowest screen first, so that covered screens aren't resumed in between.
        foreach (UITaskBase task in above) CloseUI(task);
    }

    /// <summary>Closes the top screen, unless it's the only one. Returns the screen that's on top afterwards.</summary>
    public UITaskBase? Back()
    {
        UITaskBase? closing = TopScreen;
        if (closing == null)
        {
            Debug.LogError("UIManager UITask Stack is Null");
            return null;
        }
        if (m_RunUITasks.Count == 1) return closing;

        var before = new MainScreenState(this);
        m_RunUITasks.RemoveAt(m_RunUITasks.Count - 1);
        RemoveFromLists(closing);
        closing.IsAnimated = true;
        closing.Pause();
        ClosePopupsOf(closing);

        UITaskBase newTop = m_RunUITasks[^1];
        ResumeWithPopups(newTop, intent: null);
        RestoreResourceBar();
        NotifyMainScreenChanges(before);
        Popups.OnScreenClosed(closing);
        ClosePendingScreens();
        return newTop;
    }

    /// <summary>Closes a screen as soon as it has finished starting.</summary>
    public void AddStartPauseUI(UITaskBase task) => m_uiPauseOnStart.Add(task);

    public UITaskBase? GetTaskBaseByName(string name) => m_uiTaskDict.GetValueOrDefault(name);

    public bool IsUIShow(string name) => GetTaskBaseByName(name) is { IsShow: true };

    /// <summary>
    /// Whether the main screen is the top screen. With <paramref name="bCheckTop"/>, there mustn't be any open pop-ups, either.
    /// </summary>
    public bool IsShowMainUI(bool bCheckTop) => (!bCheckTop || m_TopUITasks.Count == 0) && TopScreen?.Name == ComDef.MainUI;

    public bool IsShowMainUIInCity(bool bCheckTop) => m_LowUITasks.Count == 0 && IsShowMainUI(bCheckTop);

    /// <summary>
    /// The screen or map that the player is looking at; null while clouds cover it. Compare the values before and after a
    /// request, so that a late reply doesn't open a screen after the player has moved on.
    /// </summary>
    public UITaskBase? CurrentScreen
    {
        get
        {
            if (GameSceneMgr.AreCloudsClosed) return null;

            // Transparent screens, such as the one for reconnecting, don't count.
            UITaskBase? screen = m_RunUITasks.FindLast(task => !task.IsTransparent);
            if (screen?.Name != ComDef.MainUI) return screen;

            // A map may be open below the main screen.
            return m_LowUITasks.LastOrDefault(screen);
        }
    }

    public void AddMainPopupAction(ActionShowUI action, int priority = 0) => Popups.Add(action, priority);

    public void TryShowPopup() => Popups.TryShow();

    /// <summary>Destroys screens that have been closed for a long time, except for those that have to be kept.</summary>
    public void Tick()
    {
        DateTime now = TaskManager.Now;
        if ((now - m_lastTickPauseTimeOutTime).TotalSeconds < CleanupInterval) return;

        m_lastTickPauseTimeOutTime = now;
        StopExpiredScreens(now);
    }

    public void Uninitlize()
    {
        Debug.Log("UIManager.Uninitlize");
        foreach (UITaskBase task in m_uiTaskDict.Values.ToArray()) Guard.Call(task.Pause, task.Name);
        App.Current.Root.BackPressed.Remove(HandleBackKey);
        m_instance = null;
    }

    private void StopExpiredScreens(DateTime now)
    {
        UITaskBase[] expired = [.. m_uiTaskDict.Values.Where(task => IsExpired(task, now))];
        foreach (UITaskBase task in expired) task.Stop();
    }

    private bool IsExpired(UITaskBase task, DateTime now)
    {
        if (!task.IsNeedPauseTimeOut || task.State != TaskBase.TaskState.Paused || m_RunUITasks.Contains(task)) return false;

        return (now - task.PauseStartTime).TotalSeconds >= UITaskPauseTimeOut;
    }

    private void ClosePendingScreens()
    {
        while (m_uiPauseOnStart.Find(task => !task.IsResuming) is { } closing)
        {
            m_uiPauseOnStart.RemoveAll(task => task == closing);
            CloseUI(closing);
        }
    }

    private UITaskBase? TopScreen => m_RunUITasks.Count > 0 ? m_RunUITasks[^1] : null;

    private UITaskBase? GetOrCreateUITask(UIIntent intent)
    {
        if (m_uiTaskDict.TryGetValue(intent.TargetTaskName, out UITaskBase? existing)) return existing;

        var task = Activator.CreateInstance(intent.TaskType, intent.TargetTaskName) as UITaskBase;
        if (task != null) m_uiTaskDict[intent.TargetTaskName] = task;
        return task;
    }

    private bool StartUITaskInternal(UITaskBase task, UIIntent intent, bool push)
    {
        CloseAllConflictUITask(task.Name);
        AddToStack(task, push);
        task.IsAnimated = push && task.Name != ComDef.MainUI;
        bool isStarted = StartOrResume(task, intent);
        if (!isStarted) Debug.LogError("StartUITask fail task=" + task.Name);
        return isStarted;
    }

    private bool StartOrResume(UITaskBase task, UIIntent intent)
    {
        switch (task.State)
        {
            case TaskBase.TaskState.Init:
                task.EventOnStop += OnUITaskStop;
                return task.Start(intent);
            case TaskBase.TaskState.Running:
                return task.OnNewIntent(intent);
            case TaskBase.TaskState.Paused:
                return task.Resume(intent);
            default:
                Debug.LogError("StartOrResumeTask fail in TaskState.Stopped task=" + task.Name);
                return false;
        }
    }

    private void AddToStack(UITaskBase task, bool push)
    {
        // A pop-up doesn't belong to a transparent screen, such as the one that's shown while a reply is late.
        task.ParentScreen = push ? null : m_RunUITasks.FindLast(screen => !screen.IsTransparent);
        // Maps, short messages and the resource bar are always behind or in front of the others, so they have their own lists.
        List<UITaskBase>? specialList = task.Name switch
        {
            ComDef.PVEUITask or ComDef.DailyCopyUITask => m_LowUITasks,
            ComDef.TipsPanel => m_TipUITasks,
            ComDef.ResourceLab => m_UpRunUITasks,
            _ => null,
        };

        if (specialList != null)
        {
            if (!specialList.Contains(task)) specialList.Add(task);
        }
        else if (push)
        {
            PushOnTop(task);
        }
        else
        {
            // A pop-up that's already open moves to the front.
            m_TopUITasks.Remove(task);
            m_TopUITasks.Add(task);
        }
    }

    private void PushOnTop(UITaskBase task)
    {
        if (TopScreen == task) return;

        if (!task.IsTransparent) PauseTopScreen();
        // The same screen may already be open further down. Close the pop-ups that it had there.
        ClosePopupsOf(task);
        m_RunUITasks.Add(task);
    }

    /// <summary>Pauses the top screen and its pop-ups. The main screen is never paused.</summary>
    private void PauseTopScreen()
    {
        UITaskBase? screen = TopScreen;
        if (screen == null || screen.Name == ComDef.MainUI) return;

        // Keep showing a snapshot of this screen until the next one is visible. Otherwise, the player would briefly see what's
        // behind them.
        if (screen.mWindow != null) Motion.KeepSnapshot(screen.mWindow);
        screen.IsAnimated = false;
        screen.Pause();
        foreach (UITaskBase popup in GetPopupsOf(screen))
        {
            if (popup.mWindow!.IsShowing) popup.Pause();
        }
    }

    private void ResumeWithPopups(UITaskBase screen, UIIntent? intent)
    {
        screen.IsAnimated = false;
        screen.Resume(intent);
        foreach (UITaskBase popup in GetPopupsOf(screen)) popup.Resume(popup.Intent);
    }

    /// <summary>Returns the pop-ups that belong to a screen. They are hidden and shown together with it.</summary>
    private UITaskBase[] GetPopupsOf(UITaskBase screen)
    {
        if (screen.Name == ComDef.MainUI) return [];

        return [.. m_TopUITasks.Where(task => task.ParentScreen == screen && task.mWindow is { SortingOrder: 0 })];
    }

    private void ClosePopupsOf(UITaskBase screen)
    {
        foreach (UITaskBase popup in GetPopupsOf(screen)) CloseUI(popup);
    }

    private void CloseAllConflictUITask(string name)
    {
        UITaskBase[] conflicting = [.. m_uiTaskDict.Values.Where(task => _groups.HasConflict(name, task.Name))];
        foreach (UITaskBase task in conflicting) task.Stop();
    }

    private void OnUITaskStop(TaskBase task)
    {
        Debug.Log("UIManager::OnUITaskStop " + task.Name);
        m_uiTaskDict.Remove(task.Name);
        m_RunUITasks.RemoveAll(other => other == task);
        RemoveFromLists((UITaskBase)task);
    }

    private bool IsInAnyList(UITaskBase task) =>
        m_RunUITasks.Contains(task) || m_TopUITasks.Contains(task) || m_LowUITasks.Contains(task) || m_TipUITasks.Contains(task);

    private void RemoveFromLists(UITaskBase task)
    {
        m_LowUITasks.Remove(task);
        m_UpRunUITasks.Remove(task);
        m_TopUITasks.Remove(task);
        m_TipUITasks.Remove(task);
    }

    /// <summary>
    /// Raises events if the player has returned to the main screen, and once no pop-ups cover it anymore.
    /// </summary>
    /// <param name="before">State of the main screen before a screen was opened or closed.</param>
    private void NotifyMainScreenChanges(MainScreenState before)
    {
        IsMainUITop = IsShowMainUI(bCheckTop: true);
        bool isTopScreenAgain = !before.IsTopScreen && IsShowMainUI(bCheckTop: false);
        if (isTopScreenAgain)
        {
            // This event slides the menus in again.
            EventManager.Brocast(EventNameConstant.EventOnMainFunctionAni);
            Popups.TryShow();
        }

        // Check this last, because a pop-up may have opened just now.
        bool isUncoveredAgain = !before.IsUncovered && IsShowMainUI(bCheckTop: true);
        if (isUncoveredAgain) EventManager.Brocast(EventNameConstant.EventMainOnTop);
    }

    private readonly struct MainScreenState(UIManager manager)
    {
        public readonly bool IsTopScreen = manager.IsShowMainUI(bCheckTop: false);
        public readonly bool IsUncovered = manager.IsShowMainUI(bCheckTop: true);
    }
}
