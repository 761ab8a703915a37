namespace VelkGame.UI;

/// <summary>
/// A screen. Each time it's started, resumed or opened again, it creates its view if necessary and calls
/// <see cref="StartUpdateView"/>. After that, <see cref="Refresh"/> keeps it up to date.
/// </summary>
public partial class UITaskBase(string name) : TaskBase(name)
{
    /// <summary>Mode in which a screen only creates its view, without showing it.</summary>
    internal const string PrepareMode = "Hide";

    private bool _isOpen;
    private bool _isCreating;
    private bool _hasCalledOnOpened;
    private UIIntent? _lastIntent;

    /// <summary>The request that last opened this screen; null after the player has returned to it.</summary>
    protected UIIntent? m_intent;

    protected Component? mainFPanel;

    /// <summary>Whether the player is returning to this screen, instead of opening it with new parameters.</summary>
    protected bool IsReturning { get; private set; }

    public UIIntent? Intent => m_intent;

    public UIWindow? mWindow { get; protected set; }

    /// <summary>The owner of the screen's timers and subscriptions. It ends when the screen is closed or covered.</summary>
    public Scope Scope { get; private set; } = new();

    /// <summary>Whether the screen below keeps running when this one is pushed on top.</summary>
    public bool IsTransparent { get; set; }

    /// <summary>Whether the screen was opened from the main screen.</summary>
    public bool Is4Main { get; private set; }

    public ResourceLabShowType m_ResourceShow { get; set; }

    /// <summary>Whether the screen is destroyed after being closed for a while.</summary>
    public bool IsNeedPauseTimeOut { get; set; }

    public bool IsShow => m_GOCreated && State is TaskState.Running or TaskState.Init;

    protected bool m_GOCreated { get; private set; }

    /// <summary>Whether the screen is being resumed. Until that's finished, it can't be closed.</summary>
    internal bool IsResuming { get; private set; }

    /// <summary>The screen that this pop-up belongs to.</summary>
    internal UITaskBase? ParentScreen { get; set; }

    /// <summary>
    /// Whether an error occurred while the screen was opening. Such a screen is destroyed when it closes, and created again the
    /// next time it's opened.
    /// </summary>
    internal bool HasFailed { get; private set; }

    /// <summary>Whether to animate the window the next time it's shown or hidden.</summary>
    internal bool IsAnimated { private get; set; }

    public int GetSortingOrder() => mWindow?.SortingOrder ?? 0;

    /// <summary>
    /// Returns a parameter that the screen was opened with, or null if there's no parameter with this name and type.
    /// </summary>
    protected T? GetClassParam<T>(string key) where T : class => (m_intent as UIIntentCustom)?.GetClassParam<T>(key);

    protected T GetStructParam<T>(string key, T fallback = default) where T : struct =>
        (m_intent as UIIntentCustom)?.GetStructParam(key, fallback) ?? fallback;

    protected sealed override bool OnStart(object? param) => OnStart(param as UIIntent);

    protected sealed override bool OnResume(object? param)
    {
        IsResuming = true;
        try
        {
            return OnResume(param as UIIntent);
        }
        finally
        {
            IsResuming = false;
        }
    }

    protected virtual bool OnStart(UIIntent? intent)
    {
        MarkAsOpen(intent);
        return StartUpdatePipeLine(intent);
    }

    protected virtual bool OnResume(UIIntent? intent)
    {
        Debug.Log($"-- ui UITask {Name} OnResume param {intent}");
        MarkAsOpen(intent);
        if (m_GOCreated && mWindow != null)
        {
            mWindow.IsAnimated = IsAnimated;
            mWindow.Show();
        }
        return StartUpdatePipeLine(intent);
    }

    public virtual bool OnNewIntent(UIIntent? intent)
    {
        m_intent = intent;
        mWindow?.Show();
        return StartUpdatePipeLine(intent);
    }

    protected override void OnPause()
    {
        Debug.Log($"-- ui UITask {Name} OnPause");
        _isOpen = false;
        Scope.Dispose();
        if (mWindow == null) return;
        mWindow.IsAnimated = IsAnimated;
        mWindow.Hide();
    }

    protected override void OnStop()
    {
        _isOpen = false;
        Scope.Dispose();
        ClearAllContextAndRes();
    }

    /// <summary>Creates the panel from a layout. Returns null if the screen uses a template instead.</summary>
    protected virtual Component? PackageCreatePanel() => null;

    /// <summary>Called once, after the view has been created. Screens show their window here.</summary>
    protected virtual void OnGameObjectCreate()
    {
    }

    /// <summary>
    /// Called each time the screen appears, before its view is updated. Subscribe to events and start timers here, with
    /// <see cref="Scope"/> as the owner.
    /// </summary>
    protected virtual void OnOpened()
    {
    }

    /// <summary>Called each time the screen is started, resumed or opened again.</summary>
    protected virtual void StartUpdateView() => Refresh();

    protected virtual void ClearAllContextAndRes()
    {
        mWindow?.Dispose();
        mWindow = null;
        mainFPanel = null;
        m_GOCreated = false;
    }

    /// <summary>
    /// Shows the current state of the models. Called after each frame in which a reply, an event or a countdown has changed
    /// something. Don't send requests or restart animations here, and keep what the player has selected.
    /// </summary>
    public virtual void Refresh()
    {
    }

    /// <summary>Closes the screen when the player leaves it. Override this method if anything else has to happen then.</summary>
    protected virtual void Close() => UIManager.Instance.CloseUI(this);

    public virtual void OnCloseUI()
    {
    }

    /// <summary>Finds a control that the tutorial identifies by something other than its name.</summary>
    protected virtual Node? GetUIByFuncEx(string funcStrEx, string paramStr) => null;

    /// <summary>Returns the control that the tutorial points at.</summary>
    public Node? GetUIByFunc(string funcStr, string paramStr) =>
        funcStr == "ByName" ? mainFPanel?.FindDeep(paramStr) : GetUIByFuncEx(funcStr, paramStr);

    public virtual void ListScrollControl(string sName, bool bCanScroll)
    {
        if (mainFPanel?.FindDeep(sName) is List list)
            list.TouchScrolls = bCanScroll;
        else
            Debug.LogError($"-- guide ui {Name} ListScrollControl not found {sName}");
    }

    /// <summary>Updates the screen's view. If there's none yet, creates it first.</summary>
    /// <param name="intent">Not used.</param>
    /// <returns>Always true.</returns>
    protected bool StartUpdatePipeLine(UIIntent? intent)
    {
        if (m_GOCreated)
        {
            RunOrClose(UpdateView);
        }
        else if (!_isCreating)
        {
            _isCreating = true;
            // Creating a view takes time and would interrupt the main menu's animation, so wait until the animation is over.
            UIManager.Instance.MenuSlide.RunWhenDone(() => RunOrClose(CreateView));
        }
        return true;
    }

    /// <summary>
    /// Runs one of the steps that open the screen. If the step fails, closes the screen, because a half-finished screen may have
    /// no close button. The main screen stays open, because there's nothing below it.
    /// </summary>
    private void RunOrClose(Action step)
    {
        try { step(); }
        catch (Exception e) when (Name != ComDef.MainUI)
        {
            EngineLog.Error($"{Name} can't open", e);
            HasFailed = true;
            // Close the screen later, because the caller may still be hiding the one below.
            App.Current.Post(Close);
            if (Name != ComDef.TipsPanel) ServerMessages.ShowError(Common.RESULT.RESULT_FAIL);
        }
    }

    private void MarkAsOpen(UIIntent? intent)
    {
        m_intent = intent;
        if (intent?.TargetMode == "Main") Is4Main = true;
        _isOpen = true;
        _hasCalledOnOpened = false;
        if (Scope.Ended) Scope = new Scope();
    }

    private void UpdateView()
    {
        if (m_intent?.TargetMode == PrepareMode)
        {
            // The screen was only opened to create its view ahead of time.
            UIManager.Instance.CloseUI(this);
            return;
        }

        // When a covered screen is resumed, it gets no request or the one that it already had.
        IsReturning = m_intent == null || m_intent == _lastIntent;
        _lastIntent = m_intent ?? _lastIntent;
        if (!_hasCalledOnOpened)
        {
            if (!IsReturning) ScrollListsToTop(mainFPanel!);
            OnOpened();
            _hasCalledOnOpened = true;
        }
        StartUpdateView();
    }

    /// <summary>Scrolls all lists to the top, except for paged ones, which are controlled by their screens.</summary>
    private static void ScrollListsToTop(Node node)
    {
        if (node is List { Paged: false, ScrollPosition: not 0 } list) list.ScrollToTop();
        foreach (Node child in node.Children) ScrollListsToTop(child);
    }

    private void CreateView()
    {
        _isCreating = false;
        // If the screen has been closed during the menu's animation, don't create its view until it's opened again.
        if (!_isOpen) return;

        // Screens without a packaged panel have a template.
        mainFPanel ??= PackageCreatePanel();
        IsPackageUI = mainFPanel != null;
        mainFPanel ??= CreateTemplate();
        if (mainFPanel == null) return;

        mWindow = new UIWindow(mainFPanel) { IsAnimated = IsAnimated };
        OnGameObjectCreate();
        m_GOCreated = true;
        UpdateView();
        LoadParts();
    }
}
