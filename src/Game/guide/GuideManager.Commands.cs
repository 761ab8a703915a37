using Common;
using static VelkGame.GuideStepEndProcess;

namespace VelkGame;

// Commands with which tutorials control the game. The tables contain them as text, separated by "|". Each consists of its number
// and its arguments, separated by ";".
public sealed partial class GuideManager
{
    /// <summary>A command that tutorials can use.</summary>
    /// <param name="RequiredArguments">Number of required arguments.</param>
    /// <param name="ScreenIndex">Index of the argument that names a screen; -1 if there's none.</param>
    private sealed record Command(int RequiredArguments, Action<Arguments> Run, int ScreenIndex = -1);

    /// <summary>The arguments of a command. Missing ones are empty.</summary>
    private readonly record struct Arguments(string[] All)
    {
        public string this[int index] => All.ElementAtOrDefault(index) ?? "";

        public int Int(int index) => CellParser.ParseInt(this[index]);

        public bool IsOn(int index) => this[index] == "1";
    }

    private static readonly Dictionary<GuideStepEndProcess, Command> Commands = new()
    {
        [ForceCloseUI] = new(1, cells => Screens.CloseUI(cells[0], bIncludePauseStack: true), ScreenIndex: 0),
        [OpenUI] = new(1, cells => Screens.Open(cells[0], push: cells[2] != "0"), ScreenIndex: 0),
        [GotoFight] = new(2, GoToFight),
        [GotoMain] = new(0, _ => GoToMain()),
        [CityCameraMoveTo] = new(1, cells => LookAtPlot(cells.Int(0), (camera, plot) => camera.MoveTo(plot))),
        [CityCameraLook] = new(1, cells => LookAtPlot(cells.Int(0), (camera, plot) => camera.LookAt(plot.Ground))),
        [CityItemPauseBuildTime] = new(1, cells => PauseJob(cells.Int(0))),
        [SaveGuideKeyPoint] = new(0, cells => Instance.SaveKeyPoint(cells.Int(0), cells.Int(1))),
        [CityItemShowCollect] = new(1, cells => City.m_CityView?.ShowCollectBtnByAddress(cells.Int(0))),
        [FormationAddHero] = new(2, cells => PlaceHero(cells.Int(0), cells.Int(1))),
        [FormationAddSoldier] = new(2, cells => PlaceSoldier(cells.Int(0), cells.Int(1))),
        [HeroAddEquipment] = new(2, cells => Player.developModel.HeroAddEquipment(cells.Int(0), cells.Int(1))),
        [NodeListPanelScrollList] = new(
            1, cells => FindVisibleScreen<NodeListPanelUITask>(ComDef.NodeListPanel)?.ScrollToViewByIndex(cells.Int(0))),
        [CityItemPauseGradeTime] = new(1, cells => RunAfter(100, () => PauseJob(cells.Int(0)))),
        [TellLuck] = new(1, cells => Player.luckyModel.isGuide = cells.IsOn(0)),
        [ResetBeginFormation] = new(0, _ => FillTeam()),
        [CloseUI] = new(1, cells => Screens.CloseUI(cells[0]), ScreenIndex: 0),
        [FightLimit] = new(1, LimitFight),
        [LuckyUIScroll] = new(1, cells => FindVisibleScreen<LuckyUITask>(ComDef.LuckyUITask)?.EnableViewScroll(cells.IsOn(0))),
        [ShowGuideTopTip] = new(1, cells => RunAfter(cells.Int(1), () => ShowTip(cells.Int(0)))),
        [TrainUIScroll] = new(1, cells => FindVisibleScreen<TrainingUITask>(ComDef.TrainingUITask)?.EnableViewScroll(cells.IsOn(0))),
        [PackageScrollControll] = new(
            3, cells => Screens.GetTaskBaseByName(cells[0])?.ListScrollControl(cells[1], cells.IsOn(2)), ScreenIndex: 0),
        [UIMainSwitchBottom] = new(1, cells => Screens.MainUITask?.SwitchButtomMenu(cells[0] == "0")),
        [MainCityFix] = new(0, _ => ConstructionController.Instance?.ShowOrHideCity(true)),
        [FightPauseComb] = new(2, cells => RunAfter(cells.Int(0), () => PauseCombo(cells.IsOn(1)))),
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
    private Scope CurrentScope => m_RunSegments.Values.FirstOrDefault(segment => segment.IsWorking)?.RunScope ?? _scope;

    private static PlayerContext Player => PlayerContext.Instance;
    private static CityModel City => Player.cityModel;
    private static UIManager Screens => UIManager.Instance;
    private static FightControllerBase? Fight => FightUtil.Session.isInFight ? FightUtil.FightContr : null;

    private static FormationData Team => Player.formationModel.GetDefaultFormationData();

    /// <summary>Runs the commands in a text, one after another. Invalid ones are logged and skipped.</summary>
    public static void ProcessEndType(string strEndType)
    {
        if (strEndType is "" or "0") return;
        Debug.Log("-- guide 结束时操作 " + strEndType);
        foreach (string order in strEndType.Split('|'))
        {
            if (FindError(order) is { } fault) Debug.LogError($"-- guide {order}: {fault}");
            else if (FindCommand(order) is { } known) Guard.Call(() => known.Run(new Arguments(order.Split(';')[1..])), order);
        }
    }

    /// <summary>Returns what's wrong with a command, or null if it's valid.</summary>
    public static string? FindError(string command)
    {
        string[] cells = command.Split(';');
        if (cells[0] == "0") return null;
        if (FindCommand(command) is not { } known) return "there is no such order";
        if (cells.Length - 1 < known.RequiredArguments) return $"it needs {known.RequiredArguments} values";
        return known.ScreenIndex >= 0 && ScreenAttribute.Find(cells[1 + known.ScreenIndex]) == null ? "there is no such screen" : null;
    }

    private static Command? FindCommand(string command) =>
        Commands.GetValueOrDefault((GuideStepEndProcess)CellParser.ParseInt(command.Split(';')[0]));

    private static T? FindVisibleScreen<T>(string screen) where T : UITaskBase =>
        Screens.GetTaskBaseByName(screen) is T { IsShow: true } task ? task : null;

    private static void RunAfter(int milliseconds, Action action)
    {
        if (milliseconds < 1) action();
        else App.Current.After(milliseconds / 1000.0, action, Instance.CurrentScope);
    }

    private static void GoToFight(Arguments arguments)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (config.NewSceneNodeListConfigs.Value?[arguments.Int(0)]?.GetValueOrDefault(arguments.Int(1)) is not { } node)
        {
            Debug.LogError("-- guide Guide GotoFight error ");
            return;
        }
        if (Fight is { } running) running.ExitFight(true);
        bool isOwnTeam = arguments.Int(2) != 0;
        PveFights.Enter(PveFights.ForTutorial(node, isOwnTeam ? null : CreateLentHeroes(node)) with { Buttons = arguments.Int(3) });
    }

    /// <summary>Returns the heroes that the player borrows for a fight.</summary>
    private static FighterData[] CreateLentHeroes(NewSceneNodeListConfig node)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        IEnumerable<SceneDungeonMonsterConfig?> rows =
            CellParser.Split(node.MyTroops, ';').Select(id => config.SceneDungeonMonsterConfigs.Value?[CellParser.ParseInt(id)]);
        return
        [
            .. rows.OfType<SceneDungeonMonsterConfig>()
                .Select((row, place) => config.Fighters.FromHero(
                    new HeroDevelopData(row, HeroOwner.Player, isLentHero: true), place)),
        ];
    }

    private static void GoToMain()
    {
        Fight?.ExitFight(false);
        Screens.Open(ComDef.MainUI, push: true);
        UIManager.ShowResourceLab(true);
        Screens.MainUITask?.GoToCity();
    }

    private static void LookAtPlot(int address, Action<BuildCameraController, AreaItem> look)
    {
        if (City is { m_CityView: { } view, m_CameraCtrl: { } camera } && view.GetAreaItemByAddress(address) is { } plot
            && plot.m_Area.m_AreaState != EMAreaState.Locked) look(camera, plot);
    }

    private static void PauseJob(int address)
    {
        // Don't pause jobs that cost diamonds, because the tutorial lets the player finish the paused job for free.
        if (City.m_CityView?.GetBuildingItemByAddress(address)?.m_Data is not { IsFreeToFinish: true } building) return;
        TimeEvent countdown = building.Job!.Countdown;
        countdown.SetPauseState(true);
        Instance.CurrentScope.OnEnd(() => countdown.SetPauseState(false));
        City.ForceBuildSpeedUp(building.m_InstanceID, Instance.CurrentScope);
    }

    private static void PlaceHero(int slot, int roleId)
    {
        if (!Player.m_DevelopData.GetHero4RoleId(roleId, out HeroDevelopData? hero)) return;
        // A hero can't be in the team twice, so move those who are already in it.
        if (Team.GetIndexByHeroId(hero.m_Uid) is >= 0 and var old) Team.ChangeHeroIndex(old, slot);
        else Team.UpdateHeroByIndex(slot, hero.m_Uid);
        Player.SaveAllTeam();
    }

    private static void PlaceSoldier(int slot, int soldierId)
    {
        SoldierDevelopData? free =
            Player.m_DevelopData.GetSameSoldierList(-1, soldierId).Find(soldier => !Team.soldierIsToTeam(soldier.m_Uid));
        if (free == null) return;
        Team.UpdateSoldierByIndex(slot, free.m_Uid);
        Player.SaveAllTeam();
    }

    /// <summary>
    /// Fills the team with the player's first heroes. Two heroes go into the middle, any other number starts at the first slot.
    /// </summary>
    private static void FillTeam()
    {
        int[] heroes = [.. Player.m_DevelopData.GetHeroData().Keys.Order().Take(FormationData.Positions)];
        int first = heroes.Length == 2 ? 1 : 0;
        for (int place = 0; place < FormationData.Positions; place++) Team.UpdateHeroByIndex(place, 0);
        for (int i = 0; i < heroes.Length; i++) Team.UpdateHeroByIndex(first + i, heroes[i]);
    }

    private static void LimitFight(Arguments arguments)
    {
        int type = arguments.Int(0);
        if (type == 3) Fight?.SetFightLimit(type, list: arguments.All);
        else Fight?.SetFightLimit(type, arguments[1], arguments[2]);
    }

    private static void PauseCombo(bool isPaused)
    {
        if (Fight?.Model is FightModel model) model.SetPauseCombo(isPaused);
    }

    private static void ShowTip(int id)
    {
        if (ConfigDataMgr.Instance.GuideForcedClickConfigs.Value?[id] is { } row)
            Screens.Open(ComDef.GuidePopTip, push: false, ("param", new GuideUIParam(row, null)));
    }
}
