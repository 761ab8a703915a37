using static VelkGame.GameSceneState;

namespace VelkGame;

/// <summary>
/// A map that the player can travel to from the city. The screen requests its data when it opens, and calls <see
/// cref="MainUITask.OnPveShow"/> or <see cref="MainUITask.OnDailyCopyShow"/> when it's ready to be shown or has failed to load.
/// </summary>
public interface IMapScreen
{
    /// <summary>Whether the whole map is visible, and not just a chapter.</summary>
    bool ShowsOverview { get; }

    /// <summary>Returns from a chapter to the whole map.</summary>
    void ShowOverview();

    /// <summary>Called when the player leaves for the city or a different map.</summary>
    void Leave();
}

// Travel between the city, the campaign map and the Daily Trials: clouds close, the screens change behind them, and the clouds
// open.
public sealed partial class MainUITask
{
    /// <summary>A map that the player can travel to.</summary>
    /// <param name="Going">State of the game on the way there.</param>
    /// <param name="There">State of the game on the map.</param>
    /// <param name="HasOverview">Whether the map has an overview from which chapters open.</param>
    internal sealed record Place(
        string Screen, GameSceneState Going, GameSceneState There, Func<bool> Begin, Action Arrive, bool HasOverview)
    {
        public Type? Task { get; init; } = ScreenAttribute.Find(Screen);

        /// <summary>Returns whether the map's data has arrived from the server.</summary>
        public required Func<bool> IsLoaded { get; init; }

        /// <summary>Creates the request for the map's data.</summary>
        public required Func<Client.ClientMessage> Request { get; init; }
    }

    internal static readonly Place Campaign = new(
        ComDef.PVEUITask, GoPve, AtPve, GameSceneMgr.BeginGoPve, GameSceneMgr.OnAtPve, HasOverview: true)
    {
        IsLoaded = () => WorldMap.Instance.IsReady, Request = () => new() { getPveLastLog = new() },
    };
    internal static readonly Place Trials = new(
        ComDef.DailyCopyUITask, GoDailyCopy, AtDailyCopy, GameSceneMgr.BeginGoDailyCopy, GameSceneMgr.OnAtDailyCopy,
        HasOverview: false)
    {
        IsLoaded = () => Player.DailyCopyMgr.HasInited, Request = () => new() { getDailyDungeon = new() },
    };

    /// <summary>The map that the player is traveling to; null once the clouds have closed.</summary>
    private Place? _closing;

    /// <summary>Shows the new map. Set if the map is ready before the clouds have closed.</summary>
    private Action? _show;

    /// <summary>Runs after the return to the city.</summary>
    private Action? _atHome;

    /// <summary>Whether the player is in the city, and not on a map or on the way there.</summary>
    public bool isInCity { get; private set; } = true;

    /// <summary>The map that the player is on; null in the city.</summary>
    public IMapScreen? Map => OpenMaps.OfType<IMapScreen>().FirstOrDefault();

    private static IEnumerable<UITaskBase> OpenMaps =>
        new[] { Campaign, Trials }.Select(place => UIManager.Instance.GetTaskBaseByName(place.Screen)).OfType<UITaskBase>()
            .Where(task => task.State == TaskBase.TaskState.Running);

    public void EventOnPveBtnClick() => GoTo(Campaign);

    public void EventOnDailyCopy() => GoTo(Trials);

    /// <summary>Opens a place on the campaign map. If an ID is negative, the map selects the place.</summary>
    public void GoToMap(int chapterId, int dungeonId) => GoTo(Campaign, ("chapterId", chapterId), ("dungeonId", dungeonId));

    /// <param name="arrived">Runs after the arrival.</param>
    public void GoToCity(Action? arrived = null)
    {
        _atHome = arrived;
        EventOnCityBtnClick();
    }

    public void EventOnCityBtnClick()
    {
        if (!GameSceneMgr.BeginGoMain()) return;
        _closing = null;
        _show = null;
        Map?.Leave();
        GameSceneMgr.CloudIn(ComeHome);
    }

    /// <summary>Goes back one step: from a chapter to the whole map, or from there to the city.</summary>
    public void LeaveMap()
    {
        if (Map is { ShowsOverview: false }) EventOnPveMap();
        else if (Map != null) GoToCity();
    }

    /// <summary>Shows the campaign map as soon as the clouds have closed.</summary>
    public void OnPveShow(Action realCall) => Show(Campaign, realCall);

    /// <summary>Shows the map of the Daily Trials as soon as the clouds have closed.</summary>
    public void OnDailyCopyShow(Action realCall) => Show(Trials, realCall);

    /// <returns>Whether the player is on the way or already there.</returns>
    internal bool GoTo(Place place, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        if (place.Task == null)
        {
            TipsUtil.OpenNotAvailable();
            return false;
        }
        if (!place.IsLoaded())
        {
            NetworkManager.Instance.SendProtobufMessage(place.Request());
            TipsUtil.OpenTips(Texts.MapNotReady);
            return false;
        }
        // If the player is already there, only close the screens that cover the map.
        bool isThere = GameSceneMgr.CurState == place.There;
        if (!isThere && !place.Begin()) return false;
        UIManager.Instance.CloseAllAboveMainScreen();
        // Some of those screens hide the buttons for going back.
        panel.ShowHideCityBtn(true, isThere && Map is { ShowsOverview: false });
        if (!isThere)
        {
            Map?.Leave();
            _closing = place;
            _show = _atHome = null;
            isInCity = false;
            Player.cityModel.ClearSelection();
            BuildCameraController.Instance?.RemoveGestures();
            GameSceneMgr.CloudIn(() => Covered(place));
        }
        UIIntentCustom intent = new UIIntentCustom(place.Screen, place.Task).SetParams(parameters);
        if (UIManager.Instance.StartUITask(intent, pushIntentToStack: true) != null) return true;
        EventOnCityBtnClick();
        return false;
    }

    /// <summary>Switches the main screen to the map's layout while the clouds hide it.</summary>
    private void Covered(Place place)
    {
        // The player may have turned back in the meantime.
        if (_closing != place) return;
        _closing = null;
        foreach (UITaskBase other in OpenMaps.Where(map => map.Name != place.Screen).ToArray()) UIManager.Instance.CloseUI(other);
        bool board = !place.HasOverview || Map is not { ShowsOverview: false };
        m_IsSideOut = true;
        m_IsBottomOut = false;
        m_IsBottomHide = !board;
        panel.ShowUIAtMap(board, place.HasOverview);
        SoundManager.Instance.PlayCityBgSound();
        ConstructionController.Instance?.m_CameraCtrl.SetCamera(false);
        if (_show is { } show) Show(place, show);
    }

    private void Show(Place place, Action show)
    {
        if (GameSceneMgr.CurState != place.Going && GameSceneMgr.CurState != place.There) return;
        if (_closing != null)
        {
            _show = show;
            return;
        }
        _show = null;
        show();
        GameSceneMgr.CloudOut(place.Arrive);
    }

    private void ComeHome()
    {
        // The player may have left for a map in the meantime.
        if (GameSceneMgr.CurState != GoMain) return;
        ConstructionController.Instance?.m_CameraCtrl.SetCamera(true);
        m_IsSideOut = m_IsBottomHide = m_IsBottomOut = false;
        panel.ShowUIAtMain();
        SoundManager.Instance.PlayCityBgSound();
        EventManager.Brocast(EventNameConstant.EventOnRefreshSetting);
        isInCity = true;
        foreach (UITaskBase map in OpenMaps.ToArray()) UIManager.Instance.CloseUI(map);
        GameSceneMgr.CloudOut(() =>
        {
            GameSceneMgr.OnAtMain();
            UIManager.Instance.TryShowPopup();
            EventManager.Brocast(EventNameConstant.EventOnReshowMainUI);
            BuildCameraController.Instance?.InitGestures();
            Action? next = _atHome;
            _atHome = null;
            next?.Invoke();
        });
    }

    private void EventOnPveMap()
    {
        Map?.ShowOverview();
        ShowHideBottomExceptCity(Map?.ShowsOverview ?? true);
    }

    private void EventOnBoss()
    {
        if (Map is { ShowsOverview: false }) EventOnPveMap();
        OpenScreen(ComDef.AllianceUI, slides: false, mode: "AllianceBoss");
    }

    /// <summary>Opens the clouds over the city for the first time, as soon as the city is ready.</summary>
    private static void OpenClouds()
    {
        if (ConstructionController.Instance is { Ready: false } city)
        {
            App.Current.After(CloudsOpenAfter, OpenClouds, city.Scope);
            return;
        }
        // Leave the clouds closed if the player is already on the way to a map.
        if (GameSceneMgr.CurState == AtMain) GameSceneMgr.CloudOut(OnFirstSight);
        else OnFirstSight();
    }

    /// <summary>Prepares the slowest screens after the player has seen the city for the first time.</summary>
    private static void OnFirstSight()
    {
        Debug.Log("-- ui 第一次 白雾散开");
        UIManager.Instance.Prepare(ComDef.FormationUITask);
        UIManager.Instance.Prepare(ComDef.FightUITask);
        EventManager.Brocast(EventNameConstant.EventOnMainUICloudOut);
    }
}
