using System.Collections;
using System.Diagnostics;

namespace VelkGame;

// The steps from nothing to the main screen.
public sealed partial class GameLogicMgr
{
    private const string City = "Build";
    private const int LeastMemory = 512, LeastStorage = 10;
    private const int AboveClouds = 3;
    private const double UntilCloudsAreDrawn = 0.25;

    private static string Words(string key) => LocalizationManager.Instance.GetString(key);

    private IEnumerator RunMainLogic()
    {
        var steps = new RoutineSequence("Main Logic Sequence");
        steps.AddRoutine(new RoutineItem("Init Core", InitCore()));
        steps.AddRoutine(new RoutineItem("StorageCheck", CheckStorage()));
        steps.AddRoutine(new RoutineItem("LoadLoadingTips", LoadLoadingTips()));
        steps.AddRoutine(new RoutineItem("WebLogin", WebLogin()));
        steps.AddRoutine(new RoutineItem("Loading", Load()));
        steps.AddRoutine(new RoutineItem("Enter Gam", EnterGame()));
        return steps.Run();
    }

    private IEnumerator InitCore()
    {
        yield return null;
        AssetBundleManager bundles = AssetBundleManager.Instance;
        yield return bundles.LoadManifest();
        bundles.SetCurrentLanguage(LocalizationManager.Instance.CurrentLanguage, LocalizationManager.DEFAULT_LANGUAGE);
        KrDataCenter.Instance.InitNewCountry();
        GateKeeper.MoveTo(KrDataCenter.Instance.GetLoginURL());
        TrackUtil.LogPixel("LoginStart");
        KernelEvent.Instance.onWebLogin += OnWebLogin;
        _loading.SetProgressValue(1, Words("PrefabText276") + "...");
        _loading.SetEngineVersion(string.Format(Words("PrefabText277"), GateKeeper.AppVersion));
        _loading.SetResVersion(string.Format(Words("PrefabText278"), GateKeeper.ObbVersion));
        yield return Patience.Until(() => App.Current.Host.MemoryMegabytes >= LeastMemory, () => "StartLowMemory");
    }

    private static IEnumerator CheckStorage() =>
        Patience.Until(() => PlatformTools.NqGetSystemFreeSpace() > LeastStorage, () => "StartLowStorage");

    private IEnumerator LoadLoadingTips()
    {
        _loading.ShowTips();
        yield return null;
    }

    private IEnumerator Load()
    {
        _loading.SetProgressValue(5, Words("KEY.34203"));
        var data = new RoutineSequence("Loading Data Sequence");
        data.AddRoutine(new RoutineItem("Updating", Update()));
        data.AddRoutine(new RoutineItem("LoadData", ConfigDataMgr.Instance.PreloadGameData(_loading.SetProgressValue)));
        data.AddRoutine(new RoutineItem("PreloadResources", PreloadResources()));
        yield return data.Run();
        ConnectToServer();
        LevelLoader.Instance.onLevelLoaded += OnLevelLoadFinish;
        LevelLoader.Instance.LoadLevel(City, autoActive: false);
        KernelEvent.Instance.onWebLogin -= OnWebLogin;
    }

    private IEnumerator PreloadResources()
    {
        PlayerContext.Instance.InfoSettingData.ApplySound();
        GameSceneMgr.CloudPrePare();
        yield break;
    }

    private IEnumerator EnterGame()
    {
        _loading.SetProgressValue(100, Words("KEY.34203"));
        LevelLoader loader = LevelLoader.Instance;
        yield return Patience.Until(
            () => loader.isDone, () => loader.Failed ? "StartLevelMissing" : null, () => loader.LoadLevel(City, autoActive: false));
    }

    private void OnLevelLoadFinish(string level)
    {
        LevelLoader.Instance.onLevelLoaded -= OnLevelLoadFinish;
        // The main screen opens the clouds when the city is drawn. Until they are drawn themselves the loading screen lies over all.
        GameSceneMgr.CloudHold();
        _loading.SortingOrder = AboveClouds;
        App.Current.After(UntilCloudsAreDrawn, _loading.Dispose);
        m_uiManager.Open(ComDef.ResourceLab, push: false);
        m_uiManager.Open(ComDef.MainUI, push: true);
        double seconds = (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;
        Debug.Log($"VelkGame is usable after {seconds:0.0} s");
        MainScreenReady?.Invoke();
    }
}
