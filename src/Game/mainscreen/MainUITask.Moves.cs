using static VelkGame.GameSceneState;

namespace VelkGame;

/// <summary>
/// A map that the player moves to from the city. Its screen implements this, asks for what it needs when it starts, and calls
/// <see cref="MainUITask.OnPveShow"/> or <see cref="MainUITask.OnDailyCopyShow"/> when it can show, or knows that it can't.
/// </summary>
public interface IMapScreen
{
    /// <summary>The map shows all of itself, not the inside of a chapter.</summary>
    bool ShowsOverview { get; }

    /// <summary>Leads from inside a chapter back to the whole map.</summary>
    void ShowOverview();

    /// <summary>The player leaves for the city, or for another map.</summary>
    void Leave();
}

// The ways between the city, the campaign map and the daily trials: clouds close, the place changes under them, clouds open.
public sealed partial class MainUITask
{
    /// <param name="HasOverview">The map leads into chapters and back.</param>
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

    /// <summary>The way that the clouds haven't covered yet; null between the ways.</summary>
    private Place? _closing;

    /// <summary>What shows the map; it waits for the clouds.</summary>
    private Action? _show;

    /// <summary>What the player goes home for.</summary>
    private Action? _atHome;

    /// <summary>The main screen stands over the city, not over a map.</summary>
    public bool isInCity { get; private set; } = true;

    /// <summary>The map that the player is on; null in the city.</summary>
    public IMapScreen? Map => OpenMaps.OfType<IMapScreen>().FirstOrDefault();

    private static IEnumerable<UITaskBase> OpenMaps =>
        new[] { Campaign, Trials }.Select(place => UIManager.Instance.GetTaskBaseByName(place.Screen)).OfType<UITaskBase>()
            .Where(task => task.State == TaskBase.TaskState.Running);

    public void EventOnPveBtnClick() => GoTo(Campaign);

    public void EventOnDailyCopy() => GoTo(Trials);

    /// <summary>Goes to a place of the campaign; a negative number leaves the choice to the map.</summary>
    public void GoToMap(int chapterId, int dungeonId) => GoTo(Campaign, ("chapterId", chapterId), ("dungeonId", dungeonId));

    /// <param name="arrived">What follows when he is there.</param>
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

    /// <summary>One step back on a map: from a chapter to the whole land, and from there to the city.</summary>
    public void LeaveMap()
    {
        if (Map is { ShowsOverview: false }) EventOnPveMap();
        else if (Map != null) GoToCity();
    }

    /// <summary>The campaign map can show.</summary>
    public void OnPveShow(Action realCall) => Show(Campaign, realCall);

    /// <summary>The map of the daily trials can show.</summary>
    public void OnDailyCopyShow(Action realCall) => Show(Trials, realCall);

    /// <returns>Whether the player is on the way, or there.</returns>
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
        // Whoever is there already only leaves the screens that lie over the map.
        bool isThere = GameSceneMgr.CurState == place.There;
        if (!isThere && !place.Begin()) return false;
        UIManager.Instance.CloseAllAboveMainScreen();
        // Some of them had hidden the ways back.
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

    /// <summary>The clouds hide everything: the main screen takes the look of the map.</summary>
    private void Covered(Place place)
    {
        // The player has turned back meanwhile.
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
        // The player has turned to a map meanwhile.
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

    /// <summary>Lets the player see the city for the first time.</summary>
    private static void OpenClouds()
    {
        if (ConstructionController.Instance is { Ready: false } city)
        {
            App.Current.After(CloudsOpenAfter, OpenClouds, city.Scope);
            return;
        }
        // Whoever is on the way to a map already needs them closed.
        if (GameSceneMgr.CurState == AtMain) GameSceneMgr.CloudOut(OnFirstSight);
        else OnFirstSight();
    }

    /// <summary>Prepares the screens that take longest.</summary>
    private static void OnFirstSight()
    {
        Debug.Log("-- ui 第一次 白雾散开");
        UIManager.Instance.Prepare(ComDef.FormationUITask);
        UIManager.Instance.Prepare(ComDef.FightUITask);
        EventManager.Brocast(EventNameConstant.EventOnMainUICloudOut);
    }
}
