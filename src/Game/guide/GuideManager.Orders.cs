/*
 * Interprets the command texts of tutorials. ProcessEndType splits a text, has FindError check
 * each command just before its turn, then finds its entry in Orders through Known and runs it
 * under Guard.Call. The entries act on the game through the shortcut properties and helpers below,
 * many of which quietly do nothing if their target is absent. Delays and paused jobs are tied to
 * the scope in Present, so they depend on which tutorial is running when the command executes.
 */
using Common;
using static VelkGame.GuideStepEndProcess;

namespace VelkGame;

// Commands with which tutorials control the game. The tables contain them as text, separated by "|". Each consists of its number
// and its arguments, separated by ";".
public sealed partial class GuideManager
{
    /// <summary>A command that tutorials can use.</summary>
    /// <param name="Needs">Number of required arguments.</param>
    /// <param name="Screen">Index of the argument that names a screen; -1 if there's none.</param>
    private sealed record Order(int Needs, Action<Values> Run, int Screen = -1);

    /// <summary>The arguments of a command. Missing ones are empty.</summary>
    private readonly record struct Values(string[] All)
    {
        /// <summary>
        /// Optional arguments can be read without a length check. OpenUI, for example, pushes the
        /// screen if its third argument is missing, because "" differs from "0".
        /// </summary>
        public string this[int index] => All.ElementAtOrDefault(index) ?? "";

        public int Int(int index) => CellParser.ParseInt(this[index]);

        /// <summary>
        /// Only the exact text "1" counts as on; a missing argument is off.
        /// </summary>
        public bool IsOn(int index) => this[index] == "1";
    }

    /// <summary>
    /// Needs counts just the arguments that a command can't do without, so an entry may read higher
    /// indexes. UISwitchFightMode carries further commands as arguments. They are written with "="
    /// in place of ";", since the outer command would otherwise be cut apart at their separators,
    /// and are converted back before the screen gets them. The screen later passes the chosen one
    /// to ProcessEndType.
    /// </summary>
    private static readonly Dictionary<GuideStepEndProcess, Order> Orders = new()
    {
        [ForceCloseUI] = new(1, cells => Screens.CloseUI(cells[0], bIncludePauseStack: true), Screen: 0),
        [OpenUI] = new(1, cells => Screens.Open(cells[0], push: cells[2] != "0"), Screen: 0),
        [GotoFight] = new(2, GoToFight),
        [GotoMain] = new(0, _ => GoToMain()),
        [CityCameraMoveTo] = new(1, cells => LookAt(cells.Int(0), (camera, plot) => camera.MoveTo(plot))),
        [CityCameraLook] = new(1, cells => LookAt(cells.Int(0), (camera, plot) => camera.LookAt(plot.Ground))),
        [CityItemPauseBuildTime] = new(1, cells => PauseWork(cells.Int(0))),
        [SaveGuideKeyPoint] = new(0, cells => Instance.SaveKeyPoint(cells.Int(0), cells.Int(1))),
        [CityItemShowCollect] = new(1, cells => City.m_CityView?.ShowCollectBtnByAddress(cells.Int(0))),
        [FormationAddHero] = new(2, cells => PlaceHero(cells.Int(0), cells.Int(1))),
        [FormationAddSoldier] = new(2, cells => PlaceSoldier(cells.Int(0), cells.Int(1))),
        [HeroAddEquipment] = new(2, cells => Player.developModel.HeroAddEquipment(cells.Int(0), cells.Int(1))),
        [NodeListPanelScrollList] = new(
            1, cells => Shown<NodeListPanelUITask>(ComDef.NodeListPanel)?.ScrollToViewByIndex(cells.Int(0))),
        [CityItemPauseGradeTime] = new(1, cells => Later(100, () => PauseWork(cells.Int(0)))),
        [TellLuck] = new(1, cells => Player.luckyModel.isGuide = cells.IsOn(0)),
        [ResetBeginFormation] = new(0, _ => TeamOfAll()),
        [CloseUI] = new(1, cells => Screens.CloseUI(cells[0]), Screen: 0),
        [FightLimit] = new(1, LimitFight),
        [LuckyUIScroll] = new(1, cells => Shown<LuckyUITask>(ComDef.LuckyUITask)?.EnableViewScroll(cells.IsOn(0))),
        [ShowGuideTopTip] = new(1, cells => Later(cells.Int(1), () => ShowTip(cells.Int(0)))),
        [TrainUIScroll] = new(1, cells => Shown<TrainingUITask>(ComDef.TrainingUITask)?.EnableViewScroll(cells.IsOn(0))),
        [PackageScrollControll] = new(
            3, cells => Screens.GetTaskBaseByName(cells[0])?.ListScrollControl(cells[1], cells.IsOn(2)), Screen: 0),
        [UIMainSwitchBottom] = new(1, cells => Screens.MainUITask?.SwitchButtomMenu(cells[0] == "0")),
        [MainCityFix] = new(0, _ => ConstructionController.Instance?.ShowOrHideCity(true)),
        [FightPauseComb] = new(2, cells => Later(cells.Int(0), () => PauseCombo(cells.IsOn(1)))),
        [SwitchFightMode] = new(
            1, cells => PlayerContext.UserBase.fightOperation = cells[0] == "0" ? EmOperation.Click : EmOperation.Slide),
        [UISwitchFightMode] = new(2, cells => Screens.Open(
            ComDef.GuideFightModeSelect, push: true,
            ("param0", cells[0].Replace('=', ';')), ("param1", cells[1].Replace('=', ';')))),
        [FightHint] = new(0, cells => Fight?.SetHintOperatin(cells.All)),
        [PlayBgSound] = new(1, cells =>
        {
            SoundManager.Instance.StopCityBgSound();
            SoundManager.Instance.PlayFightBgSound(cells[0]);
        }),
    };

    /// <summary>Ends with the current tutorial. If none is running, it ends with the game session.</summary>
    private Scope Present => m_RunSegments.Values.FirstOrDefault(segment => segment.IsWorking)?.Work ?? _scope;

    private static PlayerContext Player => PlayerContext.Instance;
    private static CityModel City => Player.cityModel;
    private static UIManager Screens => UIManager.Instance;
    /// <summary>
    /// Null outside a fight, so commands that use it with "?." then have no effect.
    /// </summary>
    private static FightControllerBase? Fight => FightUtil.Session.isInFight ? FightUtil.FightContr : null;

    private static FormationData Team => Player.formationModel.GetDefaultFormationData();

    /// <summary>Runs the commands in a text, one after another. Invalid ones are logged and skipped.</summary>
    public static void ProcessEndType(string strEndType)
    {
        if (strEndType is "" or "0") return;
        Debug.Log("-- guide 结束时操作 " + strEndType);
        foreach (string order in strEndType.Split('|'))
        {
            // Known is asked again because FindError also accepts "0", which needs no entry. For
            // "7;3;1", the lookup uses 7 and Run receives "3" and "1".
            if (FindError(order) is { } fault) Debug.LogError($"-- guide {order}: {fault}");
            else if (Known(order) is { } known) Guard.Call(() => known.Run(new Values(order.Split(';')[1..])), order);
        }
    }

    /// <summary>Returns what's wrong with a command, or null if it's valid.</summary>
    public static string? FindError(string order)
    {
        // The first cell is the command's number, so "7;3;1" has three cells but two values.
        string[] cells = order.Split(';');
        if (cells[0] == "0") return null;
        if (Known(order) is not { } known) return "there is no such order";
        if (cells.Length - 1 < known.Needs) return $"it needs {known.Needs} values";
        // The offset of 1 skips the command's number. The index is in range because entries that
        // name a screen require at least that argument, and the count was checked before.
        return known.Screen >= 0 && ScreenAttribute.Find(cells[1 + known.Screen]) == null ? "there is no such screen" : null;
    }

    /// <summary>
    /// A number without an entry gives null instead of an exception.
    /// </summary>
    private static Order? Known(string order) =>
        Orders.GetValueOrDefault((GuideStepEndProcess)CellParser.ParseInt(order.Split(';')[0]));

    /// <summary>
    /// Gives null unless the task found under this name is a T and currently shown, so callers can
    /// skip hidden screens with "?.".
    /// </summary>
    private static T? Shown<T>(string screen) where T : UITaskBase =>
        Screens.GetTaskBaseByName(screen) is T { IsShow: true } task ? task : null;

    private static void Later(int milliseconds, Action action)
    {
        // Zero and negative delays run the action at once, within the same call. Otherwise, 100
        // becomes 0.1 seconds, and the scope is the one that's current now, not when the time is
        // up.
        if (milliseconds < 1) action();
        else App.Current.After(milliseconds / 1000.0, action, Instance.Present);
    }

    private static void GoToFight(Values cells)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        // The node is looked up before the running fight is left, so wrong ids don't throw the
        // player out of it.
        if (config.NewSceneNodeListConfigs.Value?[cells.Int(0)]?.GetValueOrDefault(cells.Int(1)) is not { } node)
        {
            Debug.LogError("-- guide Guide GotoFight error ");
            return;
        }
        // A tutorial can lead from one fight straight into another. The argument says that the
        // player stays in fights, whereas GoToMain passes false.
        if (Fight is { } running) running.ExitFight(true);
        // With any number but 0, no guests are created and ForTutorial gets null in their place.
        bool isOwnTeam = cells.Int(2) != 0;
        PveFights.Enter(PveFights.ForTutorial(node, isOwnTeam ? null : Guests(node)) with { Buttons = cells.Int(3) });
    }

    /// <summary>Returns the heroes that the player borrows for a fight.</summary>
    private static FighterData[] Guests(NewSceneNodeListConfig node)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        IEnumerable<SceneDungeonMonsterConfig?> rows =
            CellParser.Split(node.MyTroops, ';').Select(id => config.SceneDungeonMonsterConfigs.Value?[CellParser.ParseInt(id)]);
        // Unknown ids are dropped before places are numbered, so there are no gaps: if the second
        // of three ids has no row, the others get places 0 and 1.
        return
        [
            .. rows.OfType<SceneDungeonMonsterConfig>()
                .Select((row, place) => config.Fighters.FromHero(
                    new HeroDevelopData(row, HeroOwner.Player, isLentHero: true), place)),
        ];
    }

    private static void GoToMain()
    {
        // Skipped outside a fight. The main screen is opened before GoToCity because that call
        // goes through its task.
        Fight?.ExitFight(false);
        Screens.Open(ComDef.MainUI, push: true);
        UIManager.ShowResourceLab(true);
        Screens.MainUITask?.GoToCity();
    }

    /// <summary>
    /// Does nothing if the city view or camera is missing, the address has no plot or the plot is
    /// locked. The caller's action decides how the camera moves.
    /// </summary>
    private static void LookAt(int address, Action<BuildCameraController, AreaItem> look)
    {
        if (City is { m_CityView: { } view, m_CameraCtrl: { } camera } && view.GetAreaItemByAddress(address) is { } plot
            && plot.m_Area.m_AreaState != EMAreaState.Locked) look(camera, plot);
    }

    private static void PauseWork(int address)
    {
        // Don't pause jobs that cost diamonds, because the tutorial lets the player finish the paused job for free.
        if (City.m_CityView?.GetBuildingItemByAddress(address)?.m_Data is not { IsFreeToFinish: true } building) return;
        TimeEvent countdown = building.Job!.Countdown;
        countdown.SetPauseState(true);
        // Without this, the countdown would stay paused after the tutorial. The action keeps this
        // very countdown, so it doesn't depend on finding the building again.
        Instance.Present.OnEnd(() => countdown.SetPauseState(false));
        City.ForceBuildSpeedUp(building.m_InstanceID, Instance.Present);
    }

    private static void PlaceHero(int place, int roleId)
    {
        // Tutorials name a hero by role, but the team stores the hero's own id. If the player
        // lacks the hero, the team stays as it is.
        if (!Player.m_DevelopData.GetHero4RoleId(roleId, out HeroDevelopData? hero)) return;
        // A hero can't be in the team twice, so move those who are already in it.
        if (Team.GetIndexByHeroId(hero.m_Uid) is >= 0 and var old) Team.ChangeHeroIndex(old, place);
        else Team.UpdateHeroByIndex(place, hero.m_Uid);
        Player.SaveAllTeam();
    }

    private static void PlaceSoldier(int place, int soldierId)
    {
        // The player can own several soldiers of the same kind, so take the first that isn't in
        // the team yet. If there is none, nothing is changed or saved.
        SoldierDevelopData? free =
            Player.m_DevelopData.GetSameSoldierList(-1, soldierId).Find(soldier => !Team.soldierIsToTeam(soldier.m_Uid));
        if (free == null) return;
        Team.UpdateSoldierByIndex(place, free.m_Uid);
        Player.SaveAllTeam();
    }

    /// <summary>
    /// Fills the team with the player's first heroes. Two heroes go into the middle, any other number starts at the first slot.
    /// </summary>
    private static void TeamOfAll()
    {
        // Sorting makes the choice repeatable: the heroes with the lowest keys are taken, at most
        // one for each position.
        int[] heroes = [.. Player.m_DevelopData.GetHeroData().Keys.Order().Take(FormationData.Positions)];
        // Two heroes get places 1 and 2, while three get 0, 1 and 2.
        int first = heroes.Length == 2 ? 1 : 0;
        // Empty all places first. Otherwise, earlier heroes could remain in places that aren't
        // refilled, or be in the team twice.
        for (int place = 0; place < FormationData.Positions; place++) Team.UpdateHeroByIndex(place, 0);
        for (int i = 0; i < heroes.Length; i++) Team.UpdateHeroByIndex(first + i, heroes[i]);
    }

    private static void LimitFight(Values cells)
    {
        int type = cells.Int(0);
        // Type 3 takes the whole argument list, including the type itself at index 0. Other types
        // take two keys, which are empty if missing.
        if (type == 3) Fight?.SetFightLimit(type, list: cells.All);
        else Fight?.SetFightLimit(type, cells[1], cells[2]);
    }

    private static void PauseCombo(bool isPaused)
    {
        // Fights with another kind of model ignore the command.
        if (Fight?.Model is FightModel model) model.SetPauseCombo(isPaused);
    }

    private static void ShowTip(int id)
    {
        // An id without a row opens nothing.
        if (ConfigDataMgr.Instance.GuideForcedClickConfigs.Value?[id] is { } row)
            Screens.Open(ComDef.GuidePopTip, push: false, ("param", new GuideUIParam(row, null)));
    }
}
