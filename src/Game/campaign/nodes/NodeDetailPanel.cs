using Common;
using SkiaSharp;

namespace PVE;

/// <summary>The details of a fight before it starts: the enemies, the possible loot and the player's team.</summary>
public partial class UI_NodeDetailPanel
{
    private const float EnterButtonCooldown = 5;
    private const string AvailableColor = "#8FE36B", UsedUpColor = "#FF8A7A";

    private FightSetup _fight = new(EMFightSource.WorldMap);

    /// <summary>The campaign node; null in a daily trial.</summary>
    private WorldMap.Node? _node;

    private List<SceneDungeonMonsterConfig> _monsters = [];
    private List<Item> _drops = [];
    private Item? _featuredDrop;

    public Action OnLeave { get; set; } = () => { };

    private static PlayerContext Player => PlayerContext.Instance;
    private static FormationModel Teams => Player.formationModel;

    private FormationData Team => Teams.GetFormationData(m_TeamList.Page + 1);

    protected override void OnBuilt()
    {
        m_Back.Clicked.Set(() => OnLeave());
        m_TeamEditor.Clicked.Set(() => FormationController.Open(Team.teamId));
        m_Clean.Clicked.Set(OpenSweepOffer);
        m_Reset.Clicked.Set(() => NodeDetails.ConfirmReset(_node!));
        SetUpEnterButton(m_Enter);
        SetUpEnterButton(m_SingleEnter);

        m_TeamList.PageTurned.Add(UpdateSelectedTeam);
        m_TeamList.SetRowRenderer<UI_HeroList>((index, cell) => cell.Refresh(index, Teams.GetFormationData(index + 1)));
        m_MonsterList.m_MonsterList.SetRowRenderer<UI_MonsterCell>((index, cell) => cell.Refresh(index, _monsters));
        m_ItemList.SetRowRenderer<UI_ItemCell>((index, cell) =>
        {
            Item drop = _drops[index];
            bool isFeatured = drop.configId == _featuredDrop?.configId;
            cell.Refresh(index, drop, showCount: false, showName: true);
            // Names are wider than their cells, so the edge of the list would cut off the first one.
            cell.m_ItemName.SetPosition(0, cell.m_ItemName.Y);
            cell.m_ItemName.SetSize(cell.Width, cell.m_ItemName.Height);
            cell.HideShowSwapEffect(isFeatured);
        });
    }

    /// <summary>Shows a fight and the default team.</summary>
    public void Open(FightSetup fight)
    {
        _fight = fight;
        bool isCampaign = fight.Source == EMFightSource.WorldMap;
        _node = isCampaign ? WorldMap.Instance.GetNodeById(fight.DungeonId, fight.NodeId) : null;

        NewSceneNodeListConfig row = fight.Node;
        m_Name.Text = fight.Title;
        m_BackGround.m_Distant.Icon = row.SceneDistantView;
        m_BackGround.m_Close.Icon = row.SceneCloseShot;

        ShowMonsterList(row);
        ShowDrops(row);
        ShowEnemies();
        Refresh();
        SelectDefaultTeam();
    }

    private void ShowMonsterList(NewSceneNodeListConfig row)
    {
        _monsters = WorldMap.GetNodeyMonsterConfigsByConfig(row);
        m_MonsterList.m_MonsterList.ItemCount = _monsters.Count;
        m_MonsterList.m_MonsterList.ScrollToTop();
    }

    private void ShowDrops(NewSceneNodeListConfig row)
    {
        _drops = WorldMap.GetNodeyOutputByConfig(row);
        _featuredDrop = WorldMap.GetNodeyHightOutputByConfig(row);
        m_ItemList.ItemCount = _drops.Count;
        m_ItemList.ScrollToTop();
    }

    /// <summary>Selects the default team.</summary>
    public void SelectDefaultTeam()
    {
        m_TeamList.Page = Teams.GetDefaultFormationData().teamId - 1;
        UpdateSelectedTeam();
    }

    /// <summary>Updates everything that fights, sweeps and team changes affect.</summary>
    public void Refresh()
    {
        m_TeamList.ItemCount = FormationData.TeamCount;
        ShowVigorCost(m_Enter);
        ShowVigorCost(m_SingleEnter);
        ShowPower();
        ShowStars();
        ShowTickets(Player.SweepCardDays());

        // If the node can be swept, there are two buttons: one for fighting and one for sweeping. Otherwise, there's only one for
        // fighting.
        bool canSweep = _node is { IsPassed: true };
        m_Double.Visible = canSweep;
        m_SingleEnter.Visible = !canSweep;
        ShowAttempts();
    }

    private void SetUpEnterButton(UI_Enter button)
    {
        button.ClickInterval = EnterButtonCooldown;
        button.Clicked.Set(() =>
        {
            bool isStarted = EnterCallback();
            // Allow another tap right away if the fight didn't start.
            if (!isStarted) button.AcceptClicks();
        });
    }

    private void ShowVigorCost(UI_Enter button)
    {
        int price = CampaignRules.GetVigorCost(_fight.Node);
        bool canPay = Player.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) >= price;
        button.m_HealthNumber.Text = $"{price}";
        button.m_HealthNumber.Color = canPay ? SKColors.White : Theme.Color("bad");
    }

    private void ShowStars()
    {
        Component[] stars = [m_Star1, m_Star2, m_Star3];
        bool isCampaign = _node != null;
        int earnedStars = _node?.star ?? 0;
        m_StarsBg.Visible = isCampaign;
        for (int i = 0; i < stars.Length; i++)
        {
            stars[i].Visible = isCampaign;
            stars[i].Child("Star")!.Visible = i < earnedStars;
        }
    }

    private void ShowAttempts()
    {
        bool isUsedUp = _node is { unlocked: true, IsUsedUp: true };
        m_Enter.Visible = !isUsedUp;
        m_Reset.Visible = isUsedUp;

        int? attemptsLeft = _node?.time;
        int attemptsPerDay = _fight.Node.Time;
        string color = isUsedUp ? UsedUpColor : AvailableColor;
        m_Times.Visible = _node is { unlocked: true, config.Time: > 0 };
        m_Times.Text = $"{Localize(Texts.AttemptsLeft)}[color={color}]{attemptsLeft}[/color]/{attemptsPerDay}";
    }

    private void ShowTickets(int cardDays)
    {
        if (cardDays > 0)
        {
            m_SwapTimes.Text = Texts.FreeSweeps;
            m_Condition.Text = Localize(Texts.CardDaysLeft, cardDays);
        }
        else
        {
            m_SwapTimes.Text = $"<img src='ticket-sweep' width='40' height='40'/> x{Player.SweepTickets}";
            m_Condition.Text = Texts.SweepTickets;
        }
    }

    /// <summary>Compares the power of the selected team with the recommended power.</summary>
    private void ShowPower()
    {
        int recommendedPower = _fight.Node.SuggestFighting;
        int power = Team.power;
        m_PowerNumber.Text = $"{recommendedPower}";
        m_PowerNumber2.Text = $"{power}";
        if (power == recommendedPower)
            m_PowerNumber2.Color = SKColors.White;
        else
            m_PowerNumber2.Color = Theme.Color(power > recommendedPower ? "good" : "bad");
    }

    /// <summary>Selects the team on the current page of the team list, and shows its power and number.</summary>
    private void UpdateSelectedTeam()
    {
        int teamNumber = Team.teamId;
        ShowPower();
        Teams.currPageIndex = teamNumber;
        m_TeamAttack2.Text = Localize(Texts.Team) + teamNumber;
        HighlightPageDot(m_TeamList.Page);
    }

    /// <summary>Highlights one of the dots below the team list, which stand for its pages.</summary>
    private void HighlightPageDot(int page)
    {
        List dots = m_TabList.m_LabList;
        for (int i = 0; i < dots.ChildCount; i++)
        {
            var dot = (UI_TeamDot)dots.ChildAt(i);
            dot.m_HighLight.Visible = i == page;
        }
    }

    /// <summary>Shows the strongest enemies in front of the background.</summary>
    private void ShowEnemies()
    {
        UI_EnemyStage stage = m_BackGround.m_Stage;
        Graph[] slots = [stage.m_Place1, stage.m_Place2, stage.m_Place3, stage.m_Place4, stage.m_Place5];
        for (int i = 0; i < slots.Length; i++)
        {
            SceneDungeonMonsterConfig? monster = _monsters.ElementAtOrDefault(i);
            string? figureName = monster == null ? null : GetFigureName(monster);
            slots[i].Content?.Dispose();
            slots[i].SetContent(figureName == null ? null : new Figure(figureName));
        }
    }

    private static string? GetFigureName(SceneDungeonMonsterConfig monster)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        RoleListConfig? role = config.GetRoleListConfig4ID(monster.MonsterID);
        return role == null ? null : config.GetModelListConfig4ID(role.ModelID)?.Resource;
    }

    private void OpenSweepOffer()
    {
        if (_node is { IsPassed: true, star: >= CampaignRules.StarsPerNode })
            UIManager.Instance.Open(ComDef.SweepTip, push: false, ("node", _node));
        else if (_node is { unlocked: true })
            TipsUtil.OpenTips(Texts.SweepNeedsStars);
        else
            TipsUtil.OpenTips(Texts.NodeLocked);
    }

    /// <summary>Starts the fight, or tells the player why it can't start. Returns whether it was started.</summary>
    private bool EnterCallback()
    {
        bool canFight = CheckNodeAccess() && CheckTeam();
        if (!canFight) return false;

        FightSetup fight = _fight with { Team = Team };
        bool isTrial = _node == null;
        if (isTrial)
        {
            PveFights.Enter(fight);
        }
        else
        {
            // If there's a tutorial for this moment, show it before asking the server to start the fight.
            GuideManager.Instance.EnterEventPoint(GuideTriggerType.BeforeEnterPve, mapId: 0, wave: 0, next: RequestFight);
        }
        return true;

        void RequestFight() => PVEMessage.Instance.SendGetBattleSeed(fight);
    }

    /// <summary>Returns whether the player can fight at this node now. If not, tells the player why.</summary>
    private bool CheckNodeAccess()
    {
        if (_node is { unlocked: true }) return NodeDetails.CheckFight(_node);

        bool isTrial = _node == null;
        string? lockReason = isTrial
            ? Player.curDailyCopyData?.GetLockReason(_fight.DungeonId, _fight.NodeId)
            : Texts.NodeLocked;
        if (lockReason == null) return true;

        TipsUtil.OpenTips(lockReason);
        return false;
    }

    private bool CheckTeam()
    {
        if (!Team.HeroIsNull) return true;

        PopUpUtil.OpenPopUp(fromPackage: false, title: "", Texts.TeamNeedsHero, MessageBoxStyleType.OK, Texts.Ok);
        return false;
    }
}
