namespace VelkGame.UI;

/// <summary>
/// A screen. Every start, resume and new intent runs one pipeline: it makes the view the first time
/// and then calls <see cref="StartUpdateView"/>. From then on <see cref="Refresh"/> keeps the screen true.
/// </summary>
public partial class UITaskBase(string name) : TaskBase(name)
{
    /// <summary>The mode of an intent that makes the view and shows nothing.</summary>
    internal const string OnlyPrepared = "Hide";

    private bool _open;
    private bool _creating;
    private bool _told;
    private UIIntent? _visited;

    /// <summary>The intent of the last start, resume or new intent; null after a step back.</summary>
    protected UIIntent? m_intent;

    protected Component? mainFPanel;

    /// <summary>The player returns to what he was told or has chosen here before; nobody has sent him anew.</summary>
    protected bool IsReturning { get; private set; }

    public UIIntent? Intent => m_intent;

    public UIWindow? mWindow { get; protected set; }

    /// <summary>Ends when the screen is closed or covered.</summary>
    public Scope Scope { get; private set; } = new();

    /// <summary>The screen below stays alive when this one is pushed over it.</summary>
    public bool IsTransparent { get; set; }

    /// <summary>Opened from the main screen.</summary>
    public bool Is4Main { get; private set; }

    public ResourceLabShowType m_ResourceShow { get; set; }

    /// <summary>The task may be stopped after a long pause.</summary>
    public bool IsNeedPauseTimeOut { get; set; }

    public bool IsShow => m_GOCreated && State is TaskState.Running or TaskState.Init;

    protected bool m_GOCreated { get; private set; }

    /// <summary>The screen comes back, but only runs after its hooks: until then it can't be paused again.</summary>
    internal bool IsResuming { get; private set; }

    /// <summary>The screen that was on top of the run stack when this one was opened over it without being pushed.</summary>
    internal UITaskBase? Page { get; set; }

    /// <summary>It couldn't open: it goes for good, and is built anew the next time.</summary>
    internal bool HasFailed { get; private set; }

    /// <summary>The next coming or going is one that the player sees: not the screen that was below another one.</summary>
    internal bool IsAnimated { private get; set; }

    public int GetSortingOrder() => mWindow?.SortingOrder ?? 0;

    /// <summary>A parameter of the present intent; null if it has none of that name and type.</summary>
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
        Open(intent);
        return StartUpdatePipeLine(intent);
    }

    protected virtual bool OnResume(UIIntent? intent)
    {
        Debug.Log($"-- ui UITask {Name} OnResume param {intent}");
        Open(intent);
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
        _open = false;
        Scope.Dispose();
        if (mWindow == null) return;
        mWindow.IsAnimated = IsAnimated;
        mWindow.Hide();
    }

    protected override void OnStop()
    {
        _open = false;
        Scope.Dispose();
        ClearAllContextAndRes();
    }

    /// <summary>Makes the screen's panel from its UI package; null when the view is a template.</summary>
    protected virtual Component? PackageCreatePanel() => null;

    /// <summary>Runs once, when the view has been made. Screens show their window here.</summary>
    protected virtual void OnGameObjectCreate()
    {
    }

    /// <summary>
    /// Runs each time the screen comes, before its view is updated. What it subscribes to and starts here belongs to
    /// <see cref="Scope"/>, and ends when the screen goes.
    /// </summary>
    protected virtual void OnOpened()
    {
    }

    /// <summary>Begins a visit: runs once for every start, resume and new intent.</summary>
    protected virtual void StartUpdateView() => Refresh();

    protected virtual void ClearAllContextAndRes()
    {
        mWindow?.Dispose();
        mWindow = null;
        mainFPanel = null;
        m_GOCreated = false;
    }

    /// <summary>
    /// Shows the models as they are now. It runs after each frame in which a reply or a countdown has changed the player's state:
    /// so it asks nobody, keeps what the player has chosen, and begins no animation that runs already.
    /// </summary>
    public virtual void Refresh()
    {
    }

    /// <summary>Leaves the screen as the player does: what follows then belongs here.</summary>
    protected virtual void Close() => UIManager.Instance.CloseUI(this);

    public virtual void OnCloseUI()
    {
    }

    /// <summary>Answers the tutorial's other ways to name a control.</summary>
    protected virtual Node? GetUIByFuncEx(string funcStrEx, string paramStr) => null;

    /// <summary>The control that the tutorial points at.</summary>
    public Node? GetUIByFunc(string funcStr, string paramStr) =>
        funcStr == "ByName" ? mainFPanel?.FindDeep(paramStr) : GetUIByFuncEx(funcStr, paramStr);

    public virtual void ListScrollControl(string sName, bool bCanScroll)
    {
        if (mainFPanel?.FindDeep(sName) is List list) list.TouchScrolls = bCanScroll;
        else Debug.LogError($"-- guide ui {Name} ListScrollControl not found {sName}");
    }

    protected bool StartUpdatePipeLine(UIIntent? intent)
    {
        if (m_GOCreated) OrLeave(UpdateView);
        else if (!_creating)
        {
            _creating = true;
            UIManager.Instance.MenuSlide.RunWhenDone(() => OrLeave(CreateView));
        }
        return true;
    }

    /// <summary>Half a screen may have no way back, so one that can't open leaves. Only the main one has nothing below it.</summary>
    private void OrLeave(Action step)
    {
        try { step(); }
        catch (Exception e) when (Name != ComDef.MainUI)
        {
            EngineLog.Error($"{Name} can't open", e);
            HasFailed = true;
            // Whoever opens it may still be hiding what lies below.
            App.Current.Post(Close);
            if (Name != ComDef.TipsPanel) ServerMessages.ShowError(Common.RESULT.RESULT_FAIL);
        }
    }

    private void Open(UIIntent? intent)
    {
        m_intent = intent;
        if (intent?.TargetMode == "Main") Is4Main = true;
        _open = true;
        _told = false;
        if (Scope.Ended) Scope = new Scope();
    }

    private void UpdateView()
    {
        if (m_intent?.TargetMode == OnlyPrepared)
        {
            UIManager.Instance.CloseUI(this);
            return;
        }
        IsReturning = m_intent == null || m_intent == _visited;
        _visited = m_intent ?? _visited;
        if (!_told)
        {
            if (!IsReturning) BeginAtTop(mainFPanel!);
            OnOpened();
        }
        _told = true;
        StartUpdateView();
    }

    /// <summary>A visit begins at the top of all lists. Those with pages are turned by their screen.</summary>
    private static void BeginAtTop(Node node)
    {
        if (node is List { Paged: false, ScrollPosition: not 0 } list) list.ScrollToTop();
        foreach (Node child in node.Children) BeginAtTop(child);
    }

    private void CreateView()
    {
        _creating = false;
        // Closed while the menu was sliding: the next resume makes the view.
        if (!_open) return;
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
