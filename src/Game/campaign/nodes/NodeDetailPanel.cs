using Common;
using SkiaSharp;

namespace PVE;

/// <summary>A fight's details before it starts: the enemies, the possible loot and the player's team.</summary>
public partial class UI_NodeDetailPanel
{
    private const float EnterButtonCooldown = 5;
    private const string AvailableColor = "#8FE36B", UsedUpColor = "#FF8A7A";

    private FightSetup _fight = new(EMFightSource.WorldMap);

    /// <summary>The campaign node; null in a daily trial.</summary>
    private WorldMap.Node? _node;

    private List<SceneDungeonMonsterConfig> _monsters = [];
    private List<Item> _drops = [];
    private Item? _featured;

    public Action OnLeave { get; set; } = () => { };

    private static PlayerContext Player => PlayerContext.Instance;
    private static FormationModel Teams => Player.formationModel;

    private FormationData Team => Teams.GetFormationData(m_TeamList.Page + 1);

    protected override void OnBuilt()
    {
        m_Back.Clicked.Set(() => OnLeave());
        m_TeamEditor.Clicked.Set(() => FormationController.Open(Team.teamId));
        m_Clean.Clicked.Set(OpenSweepOffer);
        foreach (UI_Enter enter in (UI_Enter[])[m_Enter, m_SingleEnter])
        {
            enter.ClickInterval = EnterButtonCooldown;
            enter.Clicked.Set(() =>
            {
                // Allow another tap right away if the fight didn't start.
                if (!EnterCallback()) enter.AcceptClicks();
            });
        }
        m_Reset.Clicked.Set(() => NodeDetails.ConfirmReset(_node!));
        m_TeamList.PageTurned.Add(ShowTeam);
        m_TeamList.SetRowRenderer<UI_HeroList>((index, cell) => cell.Refresh(index, Teams.GetFormationData(index + 1)));
        m_ItemList.SetRowRenderer<UI_ItemCell>((index, item) =>
        {
            item.Refresh(index, _drops[index], showCount: false, showName: true);
            item.HideShowSwapEffect(_drops[index].configId == _featured?.configId);
        });
        m_MonsterList.m_MonsterList.SetRowRenderer<UI_MonsterCell>((index, cell) => cell.Refresh(index, _monsters));
    }

    /// <summary>Shows a fight and the default team.</summary>
    public void Open(FightSetup fight)
    {
        _fight = fight;
        NewSceneNodeListConfig row = fight.Node;
        _node = fight.Source == EMFightSource.WorldMap ? WorldMap.Instance.GetNodeById(fight.DungeonId, fight.NodeId) : null;
        _monsters = WorldMap.GetNodeyMonsterConfigsByConfig(row);
        _drops = WorldMap.GetNodeyOutputByConfig(row);
        _featured = WorldMap.GetNodeyHightOutputByConfig(row);
        m_Name.Text = fight.Title;
        m_BackGround.m_Distant.Icon = row.SceneDistantView;
        m_BackGround.m_Close.Icon = row.SceneCloseShot;
        m_MonsterList.m_MonsterList.ItemCount = _monsters.Count;
        m_MonsterList.m_MonsterList.ScrollToTop();
        m_ItemList.ItemCount = _drops.Count;
        m_ItemList.ScrollToTop();
        ShowEnemies();
        Refresh();
        SelectDefaultTeam();
    }

    /// <summary>Selects the default team.</summary>
    public void SelectDefaultTeam()
    {
        m_TeamList.Page = Teams.GetDefaultFormationData().teamId - 1;
        ShowTeam();
    }

    /// <summary>Updates everything that fights, sweeps and team changes affect.</summary>
    public void Refresh()
    {
        m_TeamList.ItemCount = FormationData.TeamCount;
        int vigor = CampaignRules.GetVigorCost(_fight.Node);
        bool canPay = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) >= vigor;
        foreach (UI_Enter enter in (UI_Enter[])[m_Enter, m_SingleEnter])
        {
            enter.m_HealthNumber.Text = $"{vigor}";
            enter.m_HealthNumber.Color = canPay ? SKColors.White : Theme.Color("bad");
        }
        ShowPower();
        Component[] stars = [m_Star1, m_Star2, m_Star3];
        m_StarsBg.Visible = _node != null;
        for (int i = 0; i < stars.Length; i++)
        {
            stars[i].Visible = _node != null;
            stars[i].Child("Star")!.Visible = i < _node?.star;
        }
        m_Double.Visible = _node is { IsPassed: true };
        m_SingleEnter.Visible = !m_Double.Visible;
        ShowTickets(Player.SweepCardDays());

        bool isCounted = _node is { unlocked: true, config.Time: > 0 }, isUsedUp = isCounted && _node!.IsUsedUp;
        m_Enter.Visible = !isUsedUp;
        m_Reset.Visible = isUsedUp;
        m_Times.Visible = isCounted;
        m_Times.Text = Localize(Texts.AttemptsLeft)
            + $"[color={(isUsedUp ? UsedUpColor : AvailableColor)}]{_node?.time}[/color]/{_fight.Node.Time}";
    }

    private void ShowTickets(int cardDays)
    {
        m_SwapTimes.Text = cardDays > 0
            ? Texts.FreeSweeps
            : $"<img src='ticket-sweep' width='40' height='40'/> x{Player.SweepTickets}";
        m_Condition.Text = cardDays > 0 ? Localize(Texts.CardDaysLeft, cardDays) : Texts.SweepTickets;
    }

    /// <summary>Compares the power of the selected team with the recommended power.</summary>
    private void ShowPower()
    {
        int wanted = _fight.Node.SuggestFighting, power = Team.power;
        m_PowerNumber.Text = $"{wanted}";
        m_PowerNumber2.Text = $"{power}";
        m_PowerNumber2.Color = power == wanted ? SKColors.White : Theme.Color(power > wanted ? "good" : "bad");
    }

    private void ShowTeam()
    {
        ShowPower();
        Teams.currPageIndex = Team.teamId;
        m_TeamAttack2.Text = Localize(Texts.Team) + Team.teamId;
        List dots = m_TabList.m_LabList;
        for (int i = 0; i < dots.ChildCount; i++) ((UI_TeamDot)dots.ChildAt(i)).m_HighLight.Visible = i == m_TeamList.Page;
    }

    /// <summary>Shows the strongest enemies in front of the background.</summary>
    private void ShowEnemies()
    {
        UI_EnemyStage stage = m_BackGround.m_Stage;
        Graph[] places = [stage.m_Place1, stage.m_Place2, stage.m_Place3, stage.m_Place4, stage.m_Place5];
        for (int i = 0; i < places.Length; i++)
        {
            places[i].Content?.Dispose();
            places[i].SetContent(i < _monsters.Count && GetFigureName(_monsters[i]) is { } name ? new Figure(name) : null);
        }
    }

    private static string? GetFigureName(SceneDungeonMonsterConfig monster)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        return config.GetRoleListConfig4ID(monster.MonsterID) is { } role
            ? config.GetModelListConfig4ID(role.ModelID)?.Resource
            : null;
    }

    private void OpenSweepOffer()
    {
        if (_node is { IsPassed: true, star: > 2 }) UIManager.Instance.Open(ComDef.SweepTip, push: false, ("node", _node));
        else TipsUtil.OpenTips(_node is { unlocked: true } ? Texts.SweepNeedsStars : Texts.NodeLocked, true);
    }

    /// <summary>Starts the fight, or tells the player why it can't start. Returns whether it was started.</summary>
    private bool EnterCallback()
    {
        if (_node is { unlocked: false })
        {
            TipsUtil.OpenTips(Texts.NodeLocked, true);
            return false;
        }
        if (_node != null && !NodeDetails.CheckFight(_node)) return false;
        if (_node == null && Player.curDailyCopyData?.GetLockReason(_fight.DungeonId, _fight.NodeId) is { } obstacle)
        {
            TipsUtil.OpenTips(obstacle, true);
            return false;
        }
        if (Team.HeroIsNull)
        {
            PopUpUtil.OpenPopUp(false, "", Texts.TeamNeedsHero, MessageBoxStyleType.OK, Texts.Ok);
            return false;
        }
        FightSetup target = _fight with { Team = Team };
        if (_node == null) PveFights.Enter(target);
        else GuideManager.Instance.EnterEventPoint(
            GuideTriggerType.BeforeEnterPve, 0, 0, () => PVEMessage.Instance.SendGetBattleSeed(target));
        return true;
    }
}
