using Common;
using static VelkGame.GuideStepEndProcess;

namespace VelkGame;

// What lessons do to the game around the player. Their tables hold orders, separated by "|": a number and its values, separated by ";".
public sealed partial class GuideManager
{
    /// <summary>An order: how many values it must have, which of them names a screen, and what it does.</summary>
    private sealed record Order(int Needs, Action<string[]> Run, int Screen = -1);

    private static readonly Dictionary<GuideStepEndProcess, Order> Orders = new()
    {
        [ForceCloseUI] = new(1, cells => Screens.CloseUI(cells[0], bIncludePauseStack: true), Screen: 0),
        [OpenUI] = new(1, cells => Screens.Open(cells[0], push: cells.ElementAtOrDefault(2) != "0"), Screen: 0),
        [GotoFight] = new(2, GoToFight),
        [GotoMain] = new(0, _ => GoToMain()),
        [CityCameraMoveTo] = new(1, cells => LookAt(cells[0], (camera, plot) => camera.MoveTo(plot))),
        [CityCameraLook] = new(1, cells => LookAt(cells[0], (camera, plot) => camera.LookAt(plot.Ground))),
        [CityItemPauseBuildTime] = new(1, cells => PauseWork(cells[0])),
        [SaveGuideKeyPoint] = new(2, cells => Instance.SaveKeyPoint(CellText.Int(cells[0]), CellText.Int(cells[1]))),
        [CityItemShowCollect] = new(1, cells => City.m_CityView?.ShowCollectBtnByAddress(CellText.Int(cells[0]))),
        [FormationAddHero] = new(2, cells => Lend(CellText.Int(cells[0]), CellText.Int(cells[1]))),
        [FormationAddSoldier] = new(2, cells => LendSoldier(CellText.Int(cells[0]), CellText.Int(cells[1]))),
        [HeroAddEquipment] = new(2, cells => Player.developModel.HeroAddEquipment(CellText.Int(cells[0]), CellText.Int(cells[1]))),
        [NodeListPanelScrollList] = new(1, cells => Shown<NodeListPanelUITask>(ComDef.NodeListPanel)?.ScrollToViewByIndex(CellText.Int(cells[0]))),
        [CityItemPauseGradeTime] = new(1, cells => Later(100, () => PauseWork(cells[0]))),
        [TellLuck] = new(1, cells => Player.luckyModel.isGuide = cells[0] == "1"),
        [ResetBeginFormation] = new(0, _ => TeamOfAll()),
        [CloseUI] = new(1, cells => Screens.CloseUI(cells[0]), Screen: 0),
        [FightLimit] = new(1, LimitFight),
        [LuckyUIScroll] = new(1, cells => Shown<LuckyUITask>(ComDef.LuckyUITask)?.EnableViewScroll(cells[0] == "1")),
        [ShowGuideTopTip] = new(1, cells => Later(CellText.Int(cells.ElementAtOrDefault(1) ?? ""), () => ShowTip(CellText.Int(cells[0])))),
        [TrainUIScroll] = new(1, cells => Shown<TrainingUITask>(ComDef.TrainingUITask)?.EnableViewScroll(cells[0] == "1")),
        [PackageScrollControll] = new(3, cells => Screens.GetTaskBaseByName(cells[0])?.ListScrollControl(cells[1], cells[2] == "1"), Screen: 0),
        [UIMainSwitchBottom] = new(1, cells => Screens.MainUITask?.SwitchButtomMenu(cells[0] == "0")),
        [MainCityFix] = new(0, _ => ConstructionController.Instance?.ShowOrHideCity(true)),
        [FightPauseComb] = new(2, cells => Later(CellText.Int(cells[0]), () => PauseCombo(cells[1] == "1"))),
        [SwitchFightMode] = new(1, cells => PlayerContext.UserBase.fightOperation = cells[0] == "0" ? EmOperation.Click : EmOperation.Slide),
        [UISwitchFightMode] = new(2, cells => Screens.Open(
            ComDef.GuideFightModeSelect, push: true, ("param0", cells[0].Replace('=', ';')), ("param1", cells[1].Replace('=', ';')))),
        [FightHint] = new(0, cells => Fight?.SetHintOperatin(cells)),
        [PlayBgSound] = new(1, cells =>
        {
            SoundManager.Instance.StopCityBgSound();
            SoundManager.Instance.PlayFightBgSound(cells[0]);
        }),
    };

    /// <summary>The team that the tutorial has put together. The player's own teams stay as they are.</summary>
    private FormationData? _team;

    private static PlayerContext Player => PlayerContext.Instance;
    private static CityModel City => Player.cityModel;
    private static UIManager Screens => UIManager.Instance;
    private static FightControllerBase? Fight => FightUtil.Session.isInFight ? FightUtil.FightContr : null;
    private static FormationData Team => Instance._team ??= FormationData.Create(Player.formationModel.GetDefaultFormationData().Team);

    /// <summary>Carries out orders, one after another. One that isn't written well is left out.</summary>
    public static void ProcessEndType(string strEndType)
    {
        if (strEndType is "" or "0") return;
        Debug.Log("-- guide 结束时操作 " + strEndType);
        foreach (string order in strEndType.Split('|'))
        {
            if (Fault(order) is { } fault) Debug.LogError($"-- guide {order}: {fault}");
            else if (order.Split(';') is [var code, .. var cells] && Orders.TryGetValue((GuideStepEndProcess)CellText.Int(code), out Order? known))
                Guard.Call(() => known.Run(cells), order);
        }
    }

    /// <summary>What is wrong with an order; null if it can be carried out.</summary>
    public static string? Fault(string order)
    {
        string[] cells = order.Split(';');
        if (!int.TryParse(cells[0], out int code) || code != 0 && !Orders.ContainsKey((GuideStepEndProcess)code)) return "there is no such order";
        if (code == 0) return null;
        Order known = Orders[(GuideStepEndProcess)code];
        if (cells.Length - 1 < known.Needs) return $"it needs {known.Needs} values";
        return known.Screen >= 0 && ScreenAttribute.Find(cells[1 + known.Screen]) == null ? "there is no such screen" : null;
    }

    private static T? Shown<T>(string screen) where T : UITaskBase => Screens.GetTaskBaseByName(screen) is T { IsShow: true } task ? task : null;

    private static void Later(int milliseconds, Action action)
    {
        if (milliseconds < 1) action();
        else App.Current.After(milliseconds / 1000.0, action, Instance._scope);
    }

    private static void GoToFight(string[] cells)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (config.NewSceneNodeListConfigs.Value?[CellText.Int(cells[0])]?.GetValueOrDefault(CellText.Int(cells[1])) is not { } node)
        {
            Debug.LogError("-- guide Guide GotoFight error ");
            return;
        }
        if (Fight is { } running) running.ExitFight(true);
        bool isOwnTeam = CellText.Int(cells.ElementAtOrDefault(2) ?? "") != 0;
        FightTarget fight = PveFights.AtLesson(node, isOwnTeam ? null : Guests(node)) with
        {
            Buttons = CellText.Int(cells.ElementAtOrDefault(3) ?? ""),
        };
        PveFights.Enter(isOwnTeam ? fight with { Team = Instance._team } : fight);
    }

    /// <summary>The heroes who are lent at a node.</summary>
    private static FighterData[] Guests(NewSceneNodeListConfig node)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        return
        [
            .. CellText.Parts(node.MyTroops, ';').Select(id => config.SceneDungeonMonsterConfigs.Value?[CellText.Int(id)]).OfType<SceneDungeonMonsterConfig>()
                .Select((row, place) => config.Fighters.FromHero(new HeroDevelopData(row, isLentHero: true), place)),
        ];
    }

    private static void GoToMain()
    {
        Fight?.ExitFight(false);
        Screens.Open(ComDef.MainUI, push: true);
        UIManager.ShowResourceLab(true);
        Screens.MainUITask?.GoToCity();
    }

    private static void LookAt(string address, Action<BuildCameraController, AreaItem> look)
    {
        if (City is { m_CityView: { } view, m_CameraCtrl: { } camera } && view.GetAreaItemByAddress(CellText.Int(address)) is { } plot
            && plot.m_Area.m_AreaState != EMAreaState.Locked) look(camera, plot);
    }

    private static void PauseWork(string address)
    {
        if (City.m_CityView?.GetBuildingItemByAddress(CellText.Int(address))?.m_Data is not { Job: { } job } building) return;
        job.Countdown.SetPauseState(true);
        City.ForceBuildSpeedUp(building.m_InstanceID);
    }

    private static void Lend(int place, int roleId)
    {
        if (Player.m_DevelopData.GetHero4RoleId(roleId, out HeroDevelopData? hero)) Team.UpdateHeroByIndex(place, hero.m_Uid);
    }

    private static void LendSoldier(int place, int soldierId)
    {
        SoldierDevelopData? free = Player.m_DevelopData.GetSameSoldierList(soldierId, -1).Find(soldier => !Team.soldierIsToTeam(soldier.m_Uid));
        if (free != null) Team.UpdateSoldierByIndex(place, free.m_Uid);
    }

    /// <summary>Two heroes stand in the middle; more fill the places from the first on.</summary>
    private static void TeamOfAll()
    {
        int[] heroes = [.. Player.m_DevelopData.GetHeroData().Keys.Order().Take(FormationData.Positions)];
        int first = heroes.Length == 2 ? 1 : 0;
        for (int place = 0; place < FormationData.Positions; place++)
            Team.UpdateHeroByIndex(place, heroes.ElementAtOrDefault(place - first));
    }

    private static void LimitFight(string[] cells)
    {
        int type = CellText.Int(cells[0]);
        if (type == 3) Fight?.SetFightLimit(type, list: cells);
        else Fight?.SetFightLimit(type, cells.ElementAtOrDefault(1) ?? "", cells.ElementAtOrDefault(2) ?? "");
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
