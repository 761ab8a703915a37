using System.Collections;

namespace VelkGame;

// The steps that start the game, up to the main screen.
public sealed partial class GameLogicMgr
{
    private const string CityLevel = "Build";
    private const string CrashLogUrl = "http://crashlog.velkgame.example/index.php?r=CrashLog/";
    private const double CityTimeout = 10;
    private const int MinMemoryMegabytes = 512, MinStorageMegabytes = 10;

    private bool _isCityLoaded;

    private IEnumerator RunMainLogic()
    {
        var steps = new RoutineSequence("Main Logic Sequence");
        steps.AddRoutine(new RoutineItem("Init Core", InitCore()));
        steps.AddRoutine(new RoutineItem("StorageCheck", CheckStorage()));
        steps.AddRoutine(new RoutineItem("LoadLoadingTips", LoadLoadingTips()));
        steps.AddRoutine(new RoutineItem("WebLogin", WebLogin()));
        steps.AddRoutine(new RoutineItem("Loading", LoadGame()));
        steps.AddRoutine(new RoutineItem("Enter Gam", EnterGame()));
        steps.AddRoutine(new RoutineItem("City", OpenCity()));
        return steps.Run();
    }

    private IEnumerator InitCore()
    {
        // Let the loading screen appear first.
        yield return null;
        AssetBundleManager bundles = AssetBundleManager.Instance;
        yield return bundles.LoadManifest();
        bundles.SetCurrentLanguage(LocalizationManager.Instance.CurrentLanguage, LocalizationManager.DEFAULT_LANGUAGE);

        KrDataCenter.Instance.InitNewCountry();
        GateKeeper.SwitchLoginSite(KrDataCenter.Instance.GetLoginURL());
        TrackUtil.LogPixel(ComDef.Pixel_LoginStart);
        KernelEvent.Instance.onWebLogin += OnWebLogin;

        _loading.SetProgressValue(1, Localize(Texts.Loading) + "...");
        _loading.SetEngineVersion(Localize(Texts.Version, GateKeeper.AppVersion));
        _loading.SetResVersion(Localize(Texts.Resources, GateKeeper.ObbVersion));

        // If the computer has too little memory, the player sees a message, and the game doesn't continue.
        yield return Retry.Until(() => App.Current.Host.MemoryMegabytes >= MinMemoryMegabytes, () => Texts.StartLowMemory);
    }

    private static IEnumerator CheckStorage() =>
        Retry.Until(() => PlatformTools.NqGetSystemFreeSpace() > MinStorageMegabytes, () => Texts.StartLowStorage);

    private IEnumerator LoadLoadingTips()
    {
        _loading.ShowTips();
        yield return null;
    }

    private IEnumerator LoadGame()
    {
        _loading.SetProgressValue(5, Texts.LoadingGame);
        var data = new RoutineSequence("Loading Data Sequence");
        data.AddRoutine(new RoutineItem("Updating", UpdateGameData()));
        data.AddRoutine(new RoutineItem("LoadData", ConfigDataMgr.Instance.PreloadGameData(_loading.SetProgressValue)));
        data.AddRoutine(new RoutineItem("PreloadResources", PreloadResources()));
        yield return data.Run();

        ConnectToServer();
        LevelLoader.Instance.onLevelLoaded += OnLevelLoadFinish;
        LevelLoader.Instance.OnProgress += progress => _loading.SetProgressValue((int)progress, Texts.LoadingGame);
        // The city only appears when the player's data has arrived.
        LevelLoader.Instance.LoadLevel(CityLevel, autoActive: false);

        KernelEvent.Instance.onWebLogin -= OnWebLogin;
        Report.Init(CrashLogUrl, GateKeeper.GAME_VERSION);
    }

    private IEnumerator PreloadResources()
    {
        PlayerContext.Instance.InfoSettingData.ApplySound();
        QualityUtil.ApplySavedQuality();
        yield return ProLoadPrefabMgr.Instance.ProLoadBasePrefabRes(_loading.SetProgressValue);
        GameSceneMgr.CloudPrePare();
        GameGlobal.Instance.StartBgDownload();
    }

    private IEnumerator EnterGame()
    {
        _loading.SetProgressValue(100, Texts.LoadingGame);
        // Close the clouds behind the loading screen now, so that they already cover the city when the loading screen disappears.
        GameSceneMgr.CloudHold();
        _loading.BringToFront();

        LevelLoader loader = LevelLoader.Instance;
        yield return Retry.Until(
            () => loader.isDone,
            getProblem: () => loader.Failed ? Texts.StartLevelMissing : null,
            retry: () => loader.LoadLevel(CityLevel, autoActive: false));
    }

    /// <summary>Waits until the player's city has been loaded and the clouds in front of it have opened.</summary>
    private IEnumerator OpenCity()
    {
        double deadline = App.Current.Clock.UnscaledTime + CityTimeout;
        yield return Retry.Until(() => _isCityLoaded, GetProblem, RetryLoading);

        // Keep the loading screen until the clouds open, because they wait for the city's pictures.
        while (GameSceneMgr.AreCloudsClosed) yield return null;
        _loading.FadeOut();
        while (m_uiManager.IsUIShow(ComDef.SwitchCloudUITask)) yield return null;

        App.Current.Sound.PrepareSounds();
        Debug.Log($"VelkGame is usable after {(DateTime.Now - _startTime).TotalSeconds:0.0} s");

        string? GetProblem()
        {
            // The player already sees a message about the late reply or the ended session.
            if (_isReplyLate || _sessionEndMessage != null) return null;

            return App.Current.Clock.UnscaledTime > deadline ? Texts.StartNoCity : null;
        }

        void RetryLoading()
        {
            deadline = App.Current.Clock.UnscaledTime + CityTimeout;
            ReloadCity();
        }
    }

    private void OnLevelLoadFinish(string level)
    {
        LevelLoader.Instance.onLevelLoaded -= OnLevelLoadFinish;
        _isCityLoaded = true;

        m_uiManager.Open(ComDef.ResourceLab, push: false);
        m_uiManager.Open(ComDef.MainUI, push: true);
        m_uiManager.PrepareScreen(ComDef.GuideUI);
        // If the player hasn't finished the tutorial, it can start or continue now.
        GuideManager.Instance.EnterEventPoint(GuideTriggerType.FirstGame, mapId: 0, wave: 0);
    }
}
