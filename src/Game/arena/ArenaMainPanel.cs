using Common;

namespace PVP;

/// <summary>
/// The arena's panel. The main view shows the grades and the player's defense team; the opponent view shows the opponent and the
/// player's attack teams. A gate closes briefly before a new opponent is shown.
/// </summary>
public partial class UI_ArenaMainPanel
{
    /// <summary>Time between the end of a season and its final results, in seconds.</summary>
    private const int SettlementDuration = 3600;

    /// <summary>
    /// Additional seconds to wait before requesting the next season, in case the server's clock is slightly behind.
    /// </summary>
    private const int SettlementMargin = 2;

    private readonly ThrottledRequest _nextSeason = new(LoadNextSeason);
    private bool _isInMain = true;

    private static PlayerContext Player => PlayerContext.Instance;
    private static PlayerContext.ArenaData Arena => Player.arenaData;

    /// <summary>False between seasons, while the results are being settled.</summary>
    private static bool IsSeasonRunning => Arena.seasoning;

    private static ArenaDanGradingConfig GradeConfig
    {
        get
        {
            List<ArenaDanGradingConfig> grades = ConfigDataMgr.Instance.GetArenaLevelConfigList();
            return grades[Math.Clamp(Arena.Grade, 1, grades.Count) - 1];
        }
    }

    protected override void OnBuilt()
    {
        m_Find.ClickInterval = 0.5f;
        m_Find.Clicked.Set(() => Player.GetPvpTarget(PlayerContext.FindOpponent));
        m_Change.IgnoresHastyClicks = true;
        m_Change.Clicked.Set(OnChangeTargetBtnClick);
        m_Attack.IgnoresHastyClicks = true;
        m_Attack.ClickInterval = 2;
        m_Attack.Clicked.Set(OnBeginFightBtnClick);
        m_Use.Clicked.Set(() => FormationController.Open(_team, forDefense: _isInMain));

        SetUpGrades();
        SetUpButtons();
        SetUpTeams();
        SetFightEnabled(false);
        SetUpGate();
        EnableFightWhileCovered();
    }

    /// <summary>Subscribes to the arena's events until the screen is closed or covered.</summary>
    public void SubscribeToEvents(Scope scope, Action close)
    {
        m_Back.Clicked.Set(GoBack);
        On(ComDef.EMArenaEventType.OpenMain, OpenMain);
        On(ComDef.EMArenaEventType.OpenFightBattle, OpenFightBattle);
        On(ComDef.EMArenaEventType.PopQueue, PopQueue);
        On(ComDef.EMArenaEventType.ChangeTargetRevenge, Change);
        On(ComDef.EMArenaEventType.ChangeBtnAlpha, ShowFightButtons);
        // The team screen raises this event when it closes. The player may have chosen a new default team there.
        EventManager.AddListener(CommonDefine.EventCommonJump, _ => SelectDefaultTeam(), scope);

        // The gate reveals each new opponent. For the first one, the player's team is animated, too.
        Transition gateAnimation = m_t1;
        Transition teamAnimation = m_t2;
        On(ComDef.EMArenaEventType.ChangeTarget, () => gateAnimation.Play());
        On(ComDef.EMArenaEventType.GetMatchTargetOver, () =>
        {
            gateAnimation.Play();
            teamAnimation.Play();
        });

        App.Current.Every(1, RefreshTime, scope);
        // Leaving the arena cancels a pending switch to a new opponent.
        scope.OnEnd(() => Player.needChangeTarget = false);

        void On(ComDef.EMArenaEventType type, Action action) => EventManager.AddListenerT(type, action, scope);

        void GoBack()
        {
            if (_isInMain)
                close();
            else
                OpenMain();
        }
    }

    /// <summary>Shows the opponent right away if the arena opens after a defeat or to take revenge.</summary>
    public void ShowPendingOpponent()
    {
        if (!Player.needChangeTarget) return;

        Change();
        ShowFightButtons();
    }

    /// <summary>Updates the panel and queues pop-ups for a new grade or gift.</summary>
    public void Refresh()
    {
        m_Title.Text = _isInMain ? Texts.ArenaTitle : Texts.Opponent;
        m_Grade.Visible = _isInMain;
        m_Ready.Visible = !_isInMain;
        m_Attack.m_Count.Text = $"x{GradeConfig.ChallengeConsume}";
        m_Change.m_Count.Text = $"x{GradeConfig.RefreshConsume}";

        ShowPlayer();
        ShowTeam();
        ShowGrades();
        ShowLogBadge();
        RefreshTime();
        // If an animated gate is about to reveal a new opponent, keep showing the previous one until then.
        if (!_isInMain && !Player.needChangeTarget)
            m_Ready.Refresh();
        QueuePopUps();
    }

    /// <summary>Sets up the animated gate that closes and opens again to reveal a new opponent.</summary>
    private void SetUpGate()
    {
        // The animation reaches these points in this order.
        Transition gateAnimation = m_t1;
        gateAnimation.SetHook("StartGrade", () => m_Find.Alpha = 0);
        gateAnimation.SetHook("DoGrade", OnGateClosed);
        gateAnimation.SetHook("EndGrade", () => m_FindAlpha.Play());
        gateAnimation.SetHook("EndReady", OnGateOpened);
    }

    /// <summary>
    /// Enables the buttons for changing and attacking the opponent while another screen covers the arena. Normally, they're
    /// enabled once the gate has opened, but the gate isn't animated while the arena is covered.
    /// </summary>
    private void EnableFightWhileCovered()
    {
        EventManager.AddListenerT(ComDef.EMArenaEventType.ChangeTarget, UpdateFightButtons, Scope);
        EventManager.AddListenerT(ComDef.EMArenaEventType.OpenMain, UpdateFightButtons, Scope);

        void UpdateFightButtons()
        {
            bool isCovered = !UIManager.Instance.IsUIShow(ComDef.ArenaUI);
            SetFightEnabled(isCovered && !_isInMain);
        }
    }

    private void OnGateClosed()
    {
        if (Player.needChangeTarget)
            Change();
        FXManager.ShowEffectAtPackage("fx_UI_battle_ready", m_FxSpark);
    }

    private void OnGateOpened()
    {
        Player.needChangeTarget = false;
        if (!_isInMain)
            m_RerollAlpha.Play(() => SetFightEnabled(true));
    }

    private void OpenMain()
    {
        Player.needChangeTarget = false;
        _isInMain = true;
        // Show the button for finding an opponent instead of those for changing and attacking one.
        m_Find.Alpha = 1;
        HideFightButtons();
        Open();
    }

    /// <summary>Shows the new opponent. If there was one before, the selected attack team stays the same.</summary>
    private void Change()
    {
        if (_isInMain)
            SelectDefaultTeam();
        _isInMain = false;

        // The buttons for changing and attacking the opponent appear later, when the gate has opened.
        HideFightButtons();

        Refresh();
        // Refresh doesn't update the opponent's details while needChangeTarget is set, so update them here.
        m_Ready.Refresh();
    }

    private void ShowFightButtons()
    {
        Player.needChangeTarget = false;
        m_Btn.Alpha = 1;
        SetFightEnabled(true);
    }

    private void HideFightButtons()
    {
        // Otherwise, buttons that are still fading in would appear anyway.
        m_RerollAlpha.Stop();
        m_Btn.Alpha = 0;
        SetFightEnabled(false);
    }

    private void SetFightEnabled(bool enabled)
    {
        m_Change.Touchable = enabled;
        m_Attack.Touchable = enabled;
    }

    private void ShowPlayer()
    {
        UserBase user = PlayerContext.UserBase;
        m_SimpleHead.Show(user.Avatar, user.AvatarFrame, user.Level);
        StaticUtil.AddButtonClick(m_SimpleHead, () => PlayerInfoUITask.Open(user.UserID), showClickEffect: false);
        m_UserName.PlainText = user.Nickname ?? "";
        m_Score.Text = $"{Arena.Score}";

        // Between seasons, a note replaces the player's rank.
        Text worldRankLabel = m_nquanqiu;
        worldRankLabel.Visible = Arena.IsRanked && IsSeasonRunning;
        m_GlobalRank.Visible = Arena.IsRanked;
        m_GlobalRank.Text = IsSeasonRunning ? $"{Arena.GlobalRank}" : Texts.Settling;
        ShowAlliance(Player.AllianceModuleData.MyAllianceInfoData.alliance);
    }

    private void ShowAlliance(Alliance? alliance)
    {
        m_LianMengName.Visible = alliance != null;
        m_Flag.Visible = alliance != null;
        if (alliance == null) return;

        m_LianMengName.PlainText = alliance.allianceName;
        m_Flag.Show(alliance.flagBG, alliance.flagDP);
    }

    private void ShowLogBadge() => m_Grade.m_JiaoZhan.m_RedPoint.Visible = Arena.hasNewLog;

    /// <summary>Updates the countdown. When it has run out, ends the season or loads the next one.</summary>
    private void RefreshTime()
    {
        long now = EngineUtil.GetServerTime();
        bool hasSeasonEnded = IsSeasonRunning && Arena.Endtime > 0 && Arena.Endtime <= now;
        if (hasSeasonEnded)
        {
            StartSettlement();
            return;
        }

        ShowCountdown(now);

        // If the server needs more time, ask again later.
        bool hasSettlementEnded = !IsSeasonRunning && now >= Arena.resultEndtime + SettlementMargin;
        _nextSeason.SendIf(hasSettlementEnded);
    }

    private void StartSettlement()
    {
        Arena.seasoning = false;
        Arena.resultEndtime = Arena.Endtime + SettlementDuration;
        // Refreshing the panel also updates the countdown.
        Refresh();
    }

    private static void LoadNextSeason()
    {
        DeleteAnnouncedGrade();
        Player.ReloadPvpInfo();
    }

    /// <summary>Shows the time left until the season ends or, between seasons, until the next one starts.</summary>
    private void ShowCountdown(long now)
    {
        bool isLoaded = Arena.Endtime > 0;
        int end = IsSeasonRunning ? Arena.Endtime : Arena.resultEndtime;
        string timeLeft = Duration.Full((int)Math.Max(end - now, 0));
        m_Grade.m_time.Text = IsSeasonRunning
            ? Localize(Texts.SeasonEndsIn) + timeLeft
            : Localize(Texts.SettlementEndsIn, timeLeft);
        m_Grade.m_time.Visible = isLoaded;
        m_Grade.m_Resulting.Visible = _isInMain && !IsSeasonRunning;
        m_Find.Visible = _isInMain && IsSeasonRunning;
    }

    private void OnChangeTargetBtnClick()
    {
        if (!IsSeasonRunning)
        {
            ShowSettlementMessage();
        }
        else if (!HasTickets(GradeConfig.RefreshConsume))
        {
            OfferTickets();
        }
        else
        {
            // Prevent attacking the new opponent before they're shown.
            SetFightEnabled(false);
            Player.GetPvpTarget(PlayerContext.ChangeOpponent);
        }
    }

    private void OnBeginFightBtnClick()
    {
        if (!IsSeasonRunning)
            ShowSettlementMessage();
        else if (Player.formationModel.GetCurrFormationData().HeroIsNull)
            ShowMessage(Texts.TeamNeedsHero);
        else if (!HasTickets(GradeConfig.ChallengeConsume))
            OfferTickets();
        else
            Player.StartPvp();
    }

    private static bool HasTickets(int price) => PlayerContext.UserBase.PVPStrength >= price;

    private static void OfferTickets() =>
        PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, fromPackage: true);

    /// <summary>Tells the player that the season is over. Confirming returns to the main view.</summary>
    private static void ShowSettlementMessage() =>
        ShowMessage(Texts.SeasonBeingSettled, () => EventManager.BrocastT(ComDef.EMArenaEventType.OpenMain));

    private static void ShowMessage(string text, Action? onConfirm = null) =>
        PopUpUtil.OpenPopUp(fromPackage: true, title: "", text, MessageBoxStyleType.OK, Texts.Ok, onConfirm);

    private static void OpenFightBattle()
    {
        ArenaOpponent? opponent = Player.curTargetArenaData;
        if (opponent != null)
            PveFights.Enter(ArenaFights.CreateFight(opponent));
    }
}
