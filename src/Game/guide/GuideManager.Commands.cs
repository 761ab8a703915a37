using Common;
using static VelkGame.GuideStepEndProcess;

namespace VelkGame;

// The commands that tutorials use to control the game. In the tables, each command is written as its number and its arguments,
// separated by ";". Several commands are separated by "|".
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

        public int GetNumber(int index) => CellParser.ParseInt(this[index]);

        public bool GetFlag(int index) => this[index] == "1";
    }

    private static readonly Dictionary<GuideStepEndProcess, Command> Commands = new()
    {
        [ForceCloseUI] = new(1, args => Screens.CloseUI(args[0], bIncludePauseStack: true), ScreenIndex: 0),
        [OpenUI] = new(1, args => Screens.Open(args[0], push: args[2] != "0"), ScreenIndex: 0),
        [GotoFight] = new(2, GoToFight),
        [GotoMain] = new(0, _ => GoToMain()),
        [CityCameraMoveTo] = new(1, args => MoveCameraToPlot(args.GetNumber(0), (camera, plot) => camera.MoveTo(plot))),
        [CityCameraLook] = new(
            1, args => MoveCameraToPlot(args.GetNumber(0), (camera, plot) => camera.LookAt(plot.GroundCenter))),
        [CityItemPauseBuildTime] = new(1, args => PauseJob(args.GetNumber(0))),
        [SaveGuideKeyPoint] = new(0, args => Instance.SaveKeyPoint(args.GetNumber(0), args.GetNumber(1))),
        [CityItemShowCollect] = new(1, args => City.m_CityView?.ShowCollectBtnByAddress(args.GetNumber(0))),
        [FormationAddHero] = new(2, args => PlaceHero(args.GetNumber(0), args.GetNumber(1))),
        [FormationAddSoldier] = new(2, args => PlaceSoldier(args.GetNumber(0), args.GetNumber(1))),
        [HeroAddEquipment] = new(2, args => Player.developModel.HeroAddEquipment(args.GetNumber(0), args.GetNumber(1))),
        [NodeListPanelScrollList] = new(
            1, args => FindVisibleScreen<NodeListPanelUITask>(ComDef.NodeListPanel)?.ScrollToViewByIndex(args.GetNumber(0))),
        [CityItemPauseGradeTime] = new(1, args => RunAfter(100, () => PauseJob(args.GetNumber(0)))),
        [TellLuck] = new(1, args => Player.luckyModel.isGuide = args.GetFlag(0)),
        [ResetBeginFormation] = new(0, _ => FillTeamWithFirstHeroes()),
        [CloseUI] = new(1, args => Screens.CloseUI(args[0]), ScreenIndex: 0),
        [FightLimit] = new(1, LimitFight),
        [LuckyUIScroll] = new(1, args => FindVisibleScreen<LuckyUITask>(ComDef.LuckyUITask)?.EnableViewScroll(args.GetFlag(0))),
        [ShowGuideTopTip] = new(1, args => RunAfter(args.GetNumber(1), () => ShowTip(args.GetNumber(0)))),
        [TrainUIScroll] = new(
            1, args => FindVisibleScreen<TrainingUITask>(ComDef.TrainingUITask)?.EnableViewScroll(args.GetFlag(0))),
        [PackageScrollControll] = new(
            3, args => Screens.GetTaskBaseByName(args[0])?.ListScrollControl(args[1], args.GetFlag(2)), ScreenIndex: 0),
        [UIMainSwitchBottom] = new(1, args => Screens.MainUITask?.SwitchButtomMenu(args[0] == "0")),
        [MainCityFix] = new(0, _ => ConstructionController.Instance?.ShowOrHideCity(true)),
        [FightPauseComb] = new(2, args => RunAfter(args.GetNumber(0), () => PauseCombo(args.GetFlag(1)))),
        [SwitchFightMode] = new(
            1, args => PlayerContext.UserBase.fightOperation = args[0] == "0" ? EmOperation.Click : EmOperation.Slide),
        [UISwitchFightMode] = new(2, args => Screens.Open(
            ComDef.GuideFightModeSelect, push: true,
            ("param0", args[0].Replace('=', ';')), ("param1", args[1].Replace('=', ';')))),
        [FightHint] = new(0, args => Fight?.SetHintOperatin(args.All)),
        [PlayBgSound] = new(1, args =>
        {
            SoundManager.Instance.StopCityBgSound();
            SoundManager.Instance.PlayFightBgSound(args[0]);
        }),
    };

    /// <summary>The scope that ends with the current tutorial or, if none is running, with the game session.</summary>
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
        foreach (string command in strEndType.Split('|'))
        {
            string? error = FindError(command);
            if (error == null)
                RunCommand(command);
            else
                Debug.LogError($"-- guide {command}: {error}");
        }
    }

    /// <summary>Returns what's wrong with a command, or null if it's valid.</summary>
    public static string? FindError(string command)
    {
        string[] cells = command.Split(';');
        // A 0 means that there's nothing to do.
        if (cells[0] == "0") return null;
        if (FindCommand(command) is not { } found) return "there is no such command";

        string[] arguments = cells[1..];
        if (arguments.Length < found.RequiredArguments) return $"it needs {found.RequiredArguments} arguments";

        // The screen is always one of the required arguments, so it can't be missing here.
        bool namesScreen = found.ScreenIndex >= 0;
        if (namesScreen && ScreenAttribute.FindClass(arguments[found.ScreenIndex]) == null) return "there is no such screen";
        return null;
    }

    private static void RunCommand(string command)
    {
        if (FindCommand(command) is not { } found) return;

        string[] arguments = command.Split(';')[1..];
        Guard.Call(() => found.Run(new Arguments(arguments)), command);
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

    /// <summary>Starts a fight on the campaign map, with the player's own team or with heroes that the player borrows.</summary>
    private static void GoToFight(Arguments arguments)
    {
        int dungeonId = arguments.GetNumber(0);
        int nodeId = arguments.GetNumber(1);
        bool hasOwnTeam = arguments.GetNumber(2) != 0;
        int visibleButtons = arguments.GetNumber(3);

        NewSceneNodeListConfig? node =
            ConfigDataMgr.Instance.NewSceneNodeListConfigs.Value?[dungeonId]?.GetValueOrDefault(nodeId);
        if (node == null)
        {
            Debug.LogError("-- guide Guide GotoFight error ");
            return;
        }

        // The tutorial may lead from one fight directly to the next.
        Fight?.ExitFight(bStayFight: true);
        FighterData[]? lentHeroes = hasOwnTeam ? null : CreateLentHeroes(node);
        PveFights.Enter(PveFights.ForTutorial(node, lentHeroes) with { Buttons = visibleButtons });
    }

    /// <summary>Returns the heroes that the player borrows for a fight.</summary>
    private static FighterData[] CreateLentHeroes(NewSceneNodeListConfig node)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        List<FighterData> fighters = [];
        foreach (string id in CellParser.SplitCell(node.MyTroops, ';'))
        {
            SceneDungeonMonsterConfig? row = config.SceneDungeonMonsterConfigs.Value?[CellParser.ParseInt(id)];
            if (row == null) continue;

            var hero = new HeroDevelopData(row, HeroOwner.Player, isLentHero: true);
            int slot = fighters.Count;
            fighters.Add(config.Fighters.CreateFromHero(hero, slot));
        }
        return [.. fighters];
    }

    private static void GoToMain()
    {
        Fight?.ExitFight(bStayFight: false);
        Screens.Open(ComDef.MainUI, push: true);
        UIManager.ShowResourceLab(true);
        Screens.MainUITask?.GoToCity();
    }

    /// <summary>Moves the camera to a plot, unless the plot is locked.</summary>
    private static void MoveCameraToPlot(int address, Action<BuildCameraController, AreaItem> move)
    {
        BuildCameraController? camera = City.m_CameraCtrl;
        AreaItem? plot = City.m_CityView?.GetAreaItemByAddress(address);
        if (camera == null || plot == null) return;

        bool isLocked = plot.m_Area.m_AreaState == EMAreaState.Locked;
        if (!isLocked) move(camera, plot);
    }

    /// <summary>
    /// Pauses the countdown of a building's job until the tutorial ends, and lets the player finish the job for free until then.
    /// </summary>
    private static void PauseJob(int address)
    {
        BuildingData? building = City.m_CityView?.GetBuildingItemByAddress(address)?.m_Data;
        // The tutorial lets the player finish the paused job for free, so don't pause jobs that cost diamonds.
        if (building is not { IsFreeToFinish: true }) return;

        TimeEvent countdown = building.Job!.Countdown;
        countdown.SetPauseState(true);
        Instance.CurrentScope.OnEnd(() => countdown.SetPauseState(false));
        City.ForceBuildSpeedUp(building.m_InstanceID, Instance.CurrentScope);
    }

    /// <summary>Puts one of the player's heroes into a slot of the team.</summary>
    private static void PlaceHero(int slot, int roleId)
    {
        if (!Player.m_DevelopData.GetHero4RoleId(roleId, out HeroDevelopData? hero)) return;

        // A hero can't be in the team twice, so move the hero if they're already in it.
        int oldSlot = Team.GetIndexByHeroId(hero.m_Uid);
        if (oldSlot >= 0)
            Team.ChangeHeroIndex(oldSlot, slot);
        else
            Team.UpdateHeroByIndex(slot, hero.m_Uid);
        Player.SaveAllTeam();
    }

    private static void PlaceSoldier(int slot, int soldierId)
    {
        List<SoldierDevelopData> soldiers = Player.m_DevelopData.GetSameSoldierList(-1, soldierId);
        SoldierDevelopData? unused = soldiers.Find(soldier => !Team.soldierIsToTeam(soldier.m_Uid));
        if (unused == null) return;

        Team.UpdateSoldierByIndex(slot, unused.m_Uid);
        Player.SaveAllTeam();
    }

    /// <summary>
    /// Fills the team with the player's first heroes. If there are two, they get the middle slots. Otherwise, the first hero gets
    /// the first slot.
    /// </summary>
    private static void FillTeamWithFirstHeroes()
    {
        int[] heroes = [.. Player.m_DevelopData.GetHeroData().Keys.Order().Take(FormationData.SlotCount)];
        int firstSlot = heroes.Length == 2 ? 1 : 0;

        for (int slot = 0; slot < FormationData.SlotCount; slot++) Team.UpdateHeroByIndex(slot, 0);
        for (int i = 0; i < heroes.Length; i++) Team.UpdateHeroByIndex(firstSlot + i, heroes[i]);
    }

    private static void LimitFight(Arguments arguments)
    {
        const int withList = 3;
        int type = arguments.GetNumber(0);
        if (type == withList)
            Fight?.SetFightLimit(type, list: arguments.All);
        else
            Fight?.SetFightLimit(type, skey0: arguments[1], skey1: arguments[2]);
    }

    private static void PauseCombo(bool isPaused)
    {
        if (Fight?.Model is FightModel model) model.SetComboPaused(isPaused);
    }

    private static void ShowTip(int id)
    {
        if (ConfigDataMgr.Instance.GuideForcedClickConfigs.Value?[id] is { } row)
            Screens.Open(ComDef.GuidePopTip, push: false, ("param", new GuideUIParam(row, null)));
    }
}
