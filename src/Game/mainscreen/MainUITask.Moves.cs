using static VelkGame.GameSceneState;

namespace VelkGame;

/// <summary>
/// A map that the player can travel to from the city. The screen requests the map's data when it opens. Once the map can be shown
/// or has failed to load, the screen calls <see cref="MainUITask.OnPveShow"/> or <see cref="MainUITask.OnDailyCopyShow"/>.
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
    /// <param name="TravelState">State of the game on the way there.</param>
    /// <param name="ArrivedState">State of the game on the map.</param>
    /// <param name="HasOverview">Whether the map has an overview from which chapters open.</param>
    internal sealed record Destination(
        string Screen, GameSceneState TravelState, GameSceneState ArrivedState, Func<bool> TryDepart, Action OnArrived,
        bool HasOverview)
    {
        public Type? Task { get; init; } = ScreenAttribute.FindClass(Screen);

        /// <summary>Returns whether the map's data has arrived from the server.</summary>
        public required Func<bool> IsLoaded { get; init; }

        /// <summary>Creates the request for the map's data.</summary>
        public required Func<Client.ClientMessage> CreateRequest { get; init; }
    }

    internal static readonly Destination Campaign = new(
        ComDef.PVEUITask, GoPve, AtPve, GameSceneMgr.BeginGoPve, GameSceneMgr.OnAtPve, HasOverview: true)
    {
        IsLoaded = () => WorldMap.Instance.IsReady,
        CreateRequest = () => new() { getPveLastLog = new() },
    };

    internal static readonly Destination Trials = new(
        ComDef.DailyCopyUITask, GoDailyCopy, AtDailyCopy, GameSceneMgr.BeginGoDailyCopy, GameSceneMgr.OnAtDailyCopy,
        HasOverview: false)
    {
        IsLoaded = () => Player.DailyCopyMgr.HasInited,
        CreateRequest = () => new() { getDailyDungeon = new() },
    };

    /// <summary>The map that the player is traveling to; null once the clouds have closed.</summary>
    private Destination? _pendingDestination;

    /// <summary>Shows the new map once the clouds have closed; null while the map is still loading.</summary>
    private Action? _pendingShow;

    /// <summary>Runs after the return to the city.</summary>
    private Action? _onReturned;

    /// <summary>Whether the player is in the city, and not on a map or on the way there.</summary>
    public bool isInCity { get; private set; } = true;

    /// <summary>The map that the player is on; null in the city.</summary>
    public IMapScreen? Map => OpenMaps.OfType<IMapScreen>().FirstOrDefault();

    private static IEnumerable<UITaskBase> OpenMaps
    {
        get
        {
            foreach (Destination map in new[] { Campaign, Trials })
            {
                UITaskBase? screen = UIManager.Instance.GetTaskBaseByName(map.Screen);
                if (screen is { State: TaskBase.TaskState.Running }) yield return screen;
            }
        }
    }

    public void EventOnPveBtnClick() => GoTo(Campaign);

    public void EventOnDailyCopy() => GoTo(Trials);

    /// <summary>Opens a dungeon on the campaign map. If an ID is negative, the map selects the chapter or dungeon.</summary>
    public void GoToMap(int chapterId, int dungeonId) => GoTo(Campaign, ("chapterId", chapterId), ("dungeonId", dungeonId));

    /// <param name="onArrived">Runs after the arrival.</param>
    public void GoToCity(Action? onArrived = null)
    {
        _onReturned = onArrived;
        EventOnCityBtnClick();
    }

    public void EventOnCityBtnClick()
    {
        if (!GameSceneMgr.BeginGoMain()) return;

        _pendingDestination = null;
        _pendingShow = null;
        Map?.Leave();
        GameSceneMgr.CloudIn(ShowCityBehindClouds);
    }

    /// <summary>Goes back one step: from a chapter to the whole map, or from there to the city.</summary>
    public void LeaveMap()
    {
        if (Map is { ShowsOverview: false })
            EventOnPveMap();
        else if (Map != null)
            GoToCity();
    }

    /// <summary>Shows the campaign map as soon as the clouds have closed.</summary>
    public void OnPveShow(Action realCall) => ShowMap(Campaign, realCall);

    /// <summary>Shows the Daily Trials map as soon as the clouds have closed.</summary>
    public void OnDailyCopyShow(Action realCall) => ShowMap(Trials, realCall);

    /// <summary>Travels to a map. If the player is already there, only closes the screens that cover the map.</summary>
    /// <param name="parameters">What the map should show, such as a chapter.</param>
    /// <returns>Whether the player is on the way or already there.</returns>
    internal bool GoTo(Destination destination, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        if (!CheckAvailability(destination)) return false;

        bool isThere = GameSceneMgr.CurState == destination.ArrivedState;
        if (!isThere && !destination.TryDepart()) return false;

        UIManager.Instance.CloseAllAboveMainScreen();
        // Show the buttons for going back again, because the screens that have just been closed may have hidden them.
        bool isInChapter = isThere && Map is { ShowsOverview: false };
        panel.ShowHideCityBtn(bShow: true, bossbtn: isInChapter);
        if (!isThere) Depart(destination);

        // If the map's screen is already open, it only gets the new parameters.
        UIIntentCustom intent = new UIIntentCustom(destination.Screen, destination.Task!).SetParams(parameters);
        bool hasOpened = UIManager.Instance.StartUITask(intent, pushIntentToStack: true) != null;
        // If the map's screen can't be opened, return to the city.
        if (!hasOpened) EventOnCityBtnClick();
        return hasOpened;
    }

    /// <summary>Whether the player can travel to a map. If not, a message says why.</summary>
    private static bool CheckAvailability(Destination destination)
    {
        if (destination.Task == null)
        {
            TipsUtil.OpenNotAvailable();
            return false;
        }

        if (!destination.IsLoaded())
        {
            // Request the data, so that the map is available when the player tries again.
            NetworkManager.Instance.SendProtobufMessage(destination.CreateRequest());
            TipsUtil.OpenTips(Texts.MapNotReady);
            return false;
        }

        return true;
    }

    /// <summary>Leaves the city or the current map, and closes the clouds.</summary>
    private void Depart(Destination destination)
    {
        Map?.Leave();
        _pendingDestination = destination;
        // Forget what was planned for the previous trip.
        _pendingShow = null;
        _onReturned = null;
        isInCity = false;
        Player.cityModel.ClearSelection();
        BuildCameraController.Instance?.RemoveGestures();
        GameSceneMgr.CloudIn(() => OnCloudsClosed(destination));
    }

    /// <summary>Switches the main screen to the map's layout while the clouds hide it.</summary>
    private void OnCloudsClosed(Destination destination)
    {
        // The player may have turned back in the meantime.
        if (_pendingDestination != destination) return;

        _pendingDestination = null;
        UITaskBase[] otherMaps = [.. OpenMaps.Where(map => map.Name != destination.Screen)];
        foreach (UITaskBase map in otherMaps) UIManager.Instance.CloseUI(map);
        ShowMapLayout(destination);

        // If the map is still loading, it appears later.
        if (_pendingShow != null) ShowMap(destination, _pendingShow);
    }

    private void ShowMapLayout(Destination destination)
    {
        // Maps have no side menu, and the bottom menu is only hidden inside a chapter.
        bool isInChapter = destination.HasOverview && Map is { ShowsOverview: false };
        m_IsSideOut = true;
        m_IsBottomOut = false;
        m_IsBottomHide = isInChapter;
        panel.ShowUIAtMap(showBoard: !isInChapter, destination.HasOverview);

        SoundManager.Instance.PlayCityBgSound();
        ConstructionController.Instance?.m_CameraCtrl.SetCamera(isShow: false);
    }

    /// <summary>
    /// Shows a map that has finished loading, and opens the clouds. If the clouds are still closing, waits until they're closed.
    /// </summary>
    private void ShowMap(Destination destination, Action show)
    {
        // The player may have left again while the map was loading.
        bool isExpected = GameSceneMgr.CurState == destination.TravelState || GameSceneMgr.CurState == destination.ArrivedState;
        if (!isExpected) return;

        bool areCloudsClosing = _pendingDestination != null;
        if (areCloudsClosing)
        {
            _pendingShow = show;
            return;
        }

        _pendingShow = null;
        show();
        GameSceneMgr.CloudOut(destination.OnArrived);
    }

    /// <summary>Switches from a map to the city while the clouds are closed, and then opens them.</summary>
    private void ShowCityBehindClouds()
    {
        // The player may have left for a map in the meantime.
        if (GameSceneMgr.CurState != GoMain) return;

        ConstructionController.Instance?.m_CameraCtrl.SetCamera(isShow: true);
        // In the city, the side menu and the bottom menu are visible.
        m_IsSideOut = false;
        m_IsBottomOut = false;
        m_IsBottomHide = false;
        panel.ShowUIAtMain();
        SoundManager.Instance.PlayCityBgSound();
        EventManager.Brocast(EventNameConstant.EventOnRefreshSetting);
        isInCity = true;
        foreach (UITaskBase map in OpenMaps.ToArray()) UIManager.Instance.CloseUI(map);
        GameSceneMgr.CloudOut(OnReturned);
    }

    /// <summary>Called when the clouds over the city have opened.</summary>
    private void OnReturned()
    {
        GameSceneMgr.OnAtMain();
        UIManager.Instance.TryShowPopup();
        EventManager.Brocast(EventNameConstant.EventOnReshowMainUI);
        BuildCameraController.Instance?.InitGestures();

        Action? next = _onReturned;
        _onReturned = null;
        next?.Invoke();
    }

    private void EventOnPveMap()
    {
        Map?.ShowOverview();
        ShowHideBottomExceptCity(Map?.ShowsOverview ?? true);
    }

    private void EventOnBoss()
    {
        if (Map is { ShowsOverview: false }) EventOnPveMap();
        OpenScreen(ComDef.AllianceUI, slidesMenus: false, mode: "AllianceBoss");
    }

    /// <summary>Opens the clouds over the city for the first time, as soon as the city is ready.</summary>
    private static void OpenClouds()
    {
        if (ConstructionController.Instance is { Ready: false } city)
        {
            App.Current.After(CloudCheckInterval, OpenClouds, city.Scope);
            return;
        }

        // Leave the clouds closed if the player is already on the way to a map.
        if (GameSceneMgr.CurState == AtMain)
            GameSceneMgr.CloudOut(OnCityShown);
        else
            OnCityShown();
    }

    /// <summary>Prepares the slowest screens after the player has seen the city for the first time.</summary>
    private static void OnCityShown()
    {
        Debug.Log("-- ui 第一次 白雾散开");
        UIManager.Instance.PrepareScreen(ComDef.FormationUITask);
        UIManager.Instance.PrepareScreen(ComDef.FightUITask);
        EventManager.Brocast(EventNameConstant.EventOnMainUICloudOut);
    }
}
