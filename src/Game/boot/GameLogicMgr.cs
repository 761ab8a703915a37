using System.Diagnostics;

namespace VelkGame;

/// <summary>
/// One run of the game, from the loading screen to the next restart. It starts the client step by step and then updates the
/// screens.
/// </summary>
public sealed partial class GameLogicMgr
{
    private static App? _app;

    private readonly Scope _session = new();
    private readonly TaskManager m_taskManager = TaskManager.CreateTaskManager();
    private readonly UIManager m_uiManager = UIManager.CreteUIMgr();
    private readonly LoadingUICtrl _loading;
    private readonly DateTime _startTime;

    /// <param name="startTime">When the player started the game.</param>
    private GameLogicMgr(DateTime startTime)
    {
        Instance = this;
        _startTime = startTime;
        PlayerContext.BeginSession();
        Logger.Init(
        [
            new LogConfig { Name = "Console", Type = "Console", LogFilter = BaseLogger.AllTypes },
            new LogConfig { Name = "NormalLogger", Type = "File", LogFilter = BaseLogger.AllTypes, LogFile = "NormalLog.txt" },
            new LogConfig
            {
                Name = "BattleLogger",
                Type = "File",
                LogFilter = FileLogger.BufferedBit,
                LogFile = "BattleLog.txt",
                Enable = false,
            },
        ]);

        Button.DefaultSound = "ui_ok";
        // Accessing the instance creates it, which starts to load the layouts.
        _ = ProLoadPrefabMgr.Instance;
        GateKeeper.ReadAppParam(PlatformTools.NqGetAppParam());
        LocalizationManager.Instance.Init();
        Debug.Log(DeviceInfo.GetDeviceInfo());
        Debug.Log($"Free storage: {PlatformTools.NqGetSystemFreeSpace()} MB");

        m_taskManager.Initlize();
        m_uiManager.Initlize();
        _loading = _session.Own(new LoadingUICtrl());
        PreLoadingAni.Show();

        SubscribeToApp(App.Current);
        Debug.Log($"Creation: {(DateTime.Now - startTime).TotalMilliseconds:0} ms");
    }

    /// <summary>The current run of the game, or null between two runs.</summary>
    public static GameLogicMgr? Instance { get; private set; }

    /// <summary>Starts a run of the game. The previous run must have ended.</summary>
    public static void StartGame()
    {
        DateTime startTime = DateTime.Now;
        bool isFirstRun = _app != App.Current;
        if (isFirstRun)
        {
            // The first run began when the program was started.
            startTime = Process.GetCurrentProcess().StartTime;
            _app = App.Current;
            _app.Host.Quitting += () => Instance?.End();
        }

        var game = new GameLogicMgr(startTime);
        App.Current.Routines.Start(game.RunMainLogic(), game._session);
    }

    /// <summary>Restarts the game as soon as the callbacks of the current frame have finished.</summary>
    public static void ResetGame()
    {
        GameLogicMgr? endingRun = Instance;
        App.Current.Post(() =>
        {
            // The game may have been restarted twice in the same frame.
            if (endingRun == null || endingRun != Instance) return;

            endingRun.End();
            TrackUtil.LogPixelAndRestartGame();
        });
    }

    /// <summary>Subscribes to the app's events until this run of the game ends.</summary>
    private void SubscribeToApp(App app)
    {
        app.Updating += Tick;
        app.FixedUpdating += PollUpdate;
        app.Host.FocusChanged += OnFocusChanged;
        AppDomain.CurrentDomain.UnhandledException += OnUnhandledException;

        _session.OnEnd(() =>
        {
            app.Updating -= Tick;
            app.FixedUpdating -= PollUpdate;
            app.Host.FocusChanged -= OnFocusChanged;
            AppDomain.CurrentDomain.UnhandledException -= OnUnhandledException;
        });
    }

    private void End()
    {
        // End the screens first, because they still use the managers while they're closing.
        m_uiManager.Uninitlize();
        m_taskManager.Uninitlize();
        _session.Dispose();
        Singleton.Destroy(delay: false);
        Logger.Close();
        Instance = null;
    }

    private void Tick()
    {
        m_taskManager.Tick();
        m_uiManager.Tick();
        ReopenSessionEndMessage();
    }

    private static void OnFocusChanged(bool gained)
    {
        if (gained) Debug.Log("The game has the focus again");
    }

    /// <summary>Saves an exception that ends the program, so that the next run can report it.</summary>
    private static void OnUnhandledException(object? sender, UnhandledExceptionEventArgs e)
    {
        Debug.LogError(
            $"UnhandledException Sender: {sender ?? "null, > "}{e.ExceptionObject}; IsTerminating = {e.IsTerminating}");
        Report.SaveCrash(e.ExceptionObject);
        Logger.Close();
    }
}
