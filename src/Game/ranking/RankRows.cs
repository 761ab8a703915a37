using Common;

namespace Rank;

public partial class UI_RankPersonItem
{
    private int _userId;

    protected override void OnBuilt() => Clicked.Set(() =>
    {
        App.Current.Sound.Play("ui_ok");
        if (_userId > 0)
            PlayerInfoUITask.Open(_userId);
    });

    public void Show(RankList player)
    {
        _userId = player.userId;
        // A negative number of cups marks a placeholder, which has a rank but no player yet.
        bool isPlaceholder = player.cupPoint < 0;
        Group playerDetails = m_Group1;
        Group placeholder = m_Group2;
        playerDetails.Visible = !isPlaceholder;
        placeholder.Visible = isPlaceholder;
        m_Bg.Visible = true;

        bool isRanked = player.rank != 0 && ArenaRanks.HasEnoughCups(player.cupPoint);
        ShowRank(player.rank, isPlaceholder || isRanked);
        if (!isPlaceholder)
            ShowPlayer(player);
    }

    private void ShowPlayer(RankList player)
    {
        string alliance = player.allianceName == ""
            ? Localize(Texts.NoAlliance)
            : $"{Localize(Texts.Alliance)}: {player.allianceName}";
        m_NameText.PlainText = player.playerName;
        m_AllianceText.PlainText = alliance;
        m_CupPointText.Text = $"{player.cupPoint}";
        m_LevelText.Text = $"{player.playerLevel}";
        RankChange.Show(player.rankChange, m_Up, m_Down, m_UpOrDwonText);

        m_FlagIcon.Url = player.flagId > 0 ? PathUtil.GetNationaliteyIconById(player.flagId) : "";
        m_Headbg.Url = player.playerAvatarFrame > 0 ? PathUtil.GetHeadIconById(player.playerAvatarFrame) : "";
        m_HeadIcon.Url = player.playerAvatar > 0 ? PathUtil.GetHeadIconById(player.playerAvatar) : "";
    }

    private void ShowRank(int rank, bool isRanked)
    {
        string? medal = isRanked ? PathUtil.GetMedal(rank) : null;
        m_Bg2.Visible = isRanked;
        m_RankIcon.Visible = medal != null;
        m_RankIcon.Url = medal ?? "";
        m_RankText.Text = medal == null ? $"{rank}" : "";
    }
}

public partial class UI_RankAllianceItem
{
    /// <summary>Whether an alliance has enough cups for a rank.</summary>
    internal static bool IsRanked(AllianceRankList alliance) =>
        alliance.rank != 0 && alliance.cupPoint >= ArenaRanks.MinAllianceCups;

    public void Show(AllianceRankList alliance)
    {
        m_Bg.Visible = true;
        ShowRank(alliance);
        RankChange.Show(alliance.rankChange, m_Up, m_Down, m_UpOrDwonText);

        string memberCount = UIPrefab.MemberControls.FormatMemberCount(alliance.alliancePeople);
        m_NameText.PlainText = alliance.allianceName;
        m_AllianceManageText.PlainText = $"{Localize(Texts.Leader)}: {alliance.playerName}";
        m_AlliancePeopleText.Text = $"{Localize(Texts.RankMembers)}: {memberCount}";
        m_CupPointText.Text = $"{alliance.cupPoint}";

        m_FlagIcon.Url = alliance.flagId > 0 ? PathUtil.GetNationaliteyIconById(alliance.flagId) : "";

        // The alliance's own flag has a background and, optionally, a symbol.
        bool hasSymbol = alliance.flagDP > 0;
        m_Headbg.Url = PathUtil.GetAllianceFlagBg(alliance.flagBG);
        m_Icon.Visible = hasSymbol;
        if (hasSymbol)
            m_Icon.Url = PathUtil.GetAllianceFlagIcon(alliance.flagDP);
    }

    /// <summary>Shows a medal for the first ranks, and a number for the others.</summary>
    private void ShowRank(AllianceRankList alliance)
    {
        bool isRanked = IsRanked(alliance);
        string? medal = isRanked ? PathUtil.GetMedal(alliance.rank) : null;
        bool showNumber = medal == null && alliance.rank > 0;
        m_Bg2.Visible = isRanked;
        m_RankIcon.Visible = medal != null;
        m_RankIcon.Url = medal ?? "";
        m_RankText.Text = showNumber ? $"{alliance.rank}" : "";
    }
}

/// <summary>The player's own entry, shown below the ranking.</summary>
public partial class UI_MyPersonItem
{
    public void Show(RankList me, bool isHistory)
    {
        Visible = true;
        // The server sends a negative rank if the player isn't in the ranking.
        bool hasEntry = me.rank >= 0;
        bool isSettling = !isHistory && PlayerContext.Instance.rankModel.IsSettling;
        bool isRankKnown = hasEntry && !isSettling;
        Text heading = m_Textn2;
        heading.Visible = isRankKnown;
        m_RankItem.Visible = isRankKnown;

        Text explanation = m_JiesuanText;
        explanation.Visible = !isRankKnown;
        if (isRankKnown)
        {
            ShowRank(me);
        }
        else
        {
            m_NoRank.Visible = false;
            explanation.Text = hasEntry ? Texts.Settling : Texts.NotRanked;
        }
    }

    /// <summary>Shows the player's rank, or how many cups are required for one.</summary>
    private void ShowRank(RankList me)
    {
        bool isRanked = me.rank != 0 && ArenaRanks.HasEnoughCups(me.cupPoint);
        m_NoRank.Visible = !isRanked;
        m_NoRankText.Text = $"{ArenaRanks.MinPlayerCups}+";
        m_Notext.Text = Texts.ToEnterTheRanking;

        // The entry is on a gold background, which replaces the normal background of a row.
        m_RankItem.Show(me);
        m_RankItem.m_Bg.Visible = false;
        if (!isRanked)
        {
            // Hide the rank from the server, because it doesn't count without enough cups.
            m_RankItem.m_RankText.Text = "";
            RankChange.Show(change: 0, m_RankItem.m_Up, m_RankItem.m_Down, m_RankItem.m_UpOrDwonText);
        }
    }
}

/// <summary>Shows the player's alliance below the ranking, or invites players without an alliance to join one.</summary>
public partial class UI_MyAllianceItem
{
    protected override void OnBuilt()
    {
        m_AddText.Text = Texts.NotInAlliance;
        m_AddText1.Text = $"<a href='join'>{Localize(Texts.JoinOneNow)}</a>";
        m_AddText1.LinkClicked.Set(() => UIManager.Instance.Open(ComDef.AllianceUI, push: true));
    }

    /// <param name="own">The alliance's entry; null if the player has no alliance.</param>
    public void Show(AllianceRankList? own)
    {
        Visible = true;
        int requiredLevel = ConfigDataMgr.Instance.GetBuildingUnlockLevelByID((int)EMBuildingType.AllianceHall);
        int castleLevel = PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 0;
        bool isHallUnlocked = castleLevel >= requiredLevel;
        m_AddText2.Visible = !isHallUnlocked;
        m_AddText2.Text = Localize(Texts.HallOpensAtCastleLevel, requiredLevel);

        bool isInvited = isHallUnlocked && own == null;
        m_AddText.Visible = isInvited;
        m_AddText1.Visible = isInvited;

        ShowEntry(isHallUnlocked ? own : null);
    }

    /// <summary>Shows the alliance's entry, or hides the controls for it if there's none.</summary>
    private void ShowEntry(AllianceRankList? own)
    {
        m_MyRankText.Visible = own != null;
        m_RankItem.Visible = own != null;

        // Tell unranked alliances how many cups they need.
        bool isUnranked = own != null && !UI_RankAllianceItem.IsRanked(own);
        m_NoRank.Visible = isUnranked;
        m_NoRankText.Text = $"{ArenaRanks.MinAllianceCups}+";
        m_Notext.Text = Texts.ToEnterTheRanking;
        if (own == null) return;

        // The entry is on a gold background, which replaces the normal background of a row.
        m_RankItem.Show(own);
        m_RankItem.m_Bg.Visible = false;
    }
}

/// <summary>Header with the time left in the season, the player's rewards and the player's best results.</summary>
public partial class UI_AwardPanel
{
    private static RankModel Model => PlayerContext.Instance.rankModel;

    private bool _isHistory;

    protected override void OnBuilt()
    {
        m_UpBtn.Clicked.Set(() => EventManager.BrocastT(EMRankEvent.ShowHistoryView));
        m_UpBtn.TouchBegan.Add(() =>
        {
            if (Model.upMyPersonData == null) Model.GetWorldRank(Model.seasonId - 1);
        });
        m_PreAwardBtn.Clicked.Set(() =>
            UIManager.Instance.Open(ComDef.RankRewardUITask, push: false, ("type", PVP.UI_RankReward.RankPage)));
    }

    public void Show(RankList me, bool isHistory)
    {
        _isHistory = isHistory;
        // The server sends a negative rank if the player isn't in the ranking.
        bool hasEntry = me.rank >= 0;
        m_BastCupText.Text = hasEntry ? $"{me.BastCupPoint}" : "--";
        m_BastRankText.Text = hasEntry && me.BastRank > 0 ? $"{me.BastRank}" : "--";

        // Last season's ranking has no buttons and no countdown.
        bool isCurrent = hasEntry && !isHistory;
        bool hasPreviousSeason = Model.seasonId > 1;
        m_PreAwardBtn.Visible = isCurrent;
        m_UpBtn.Visible = isCurrent && hasPreviousSeason;

        // Between seasons, a countdown to the final results replaces the heading and the season's countdown.
        bool isSettling = isCurrent && Model.IsSettling;
        Text heading = m_AwardText2;
        Text settlementCountdown = m_AwardText3;
        heading.Visible = hasEntry && !isSettling;
        settlementCountdown.Visible = isSettling;
        bool showSeasonCountdown = isCurrent && !isSettling;
        m_TimeText.Visible = showSeasonCountdown;
        m_Bg2Grop.Visible = showSeasonCountdown;

        ShowRewardOrReason(me, isSettling);
        ShowTimeLeft();
    }

    /// <summary>Shows the player's season reward, or the reason why there is none.</summary>
    private void ShowRewardOrReason(RankList me, bool isSettling)
    {
        string? reason = ExplainMissingReward(me, isSettling);
        m_AwardList.Visible = reason == null;
        m_AwardText.Visible = reason != null;
        if (reason == null)
            ShowReward(me.rank);
        else
            m_AwardText.Text = reason;
    }

    /// <summary>Returns the reason why the player gets no season reward, or null if there is a reward.</summary>
    private static string? ExplainMissingReward(RankList me, bool isSettling)
    {
        if (me.rank < 0) return Texts.YouHaveNoRankYet;
        if (isSettling) return Texts.SeasonBeingSettled;

        bool isRanked = me.rank != 0 && ArenaRanks.HasEnoughCups(me.cupPoint);
        return isRanked ? null : Localize(Texts.CupsForRankRewards, ArenaRanks.MinPlayerCups);
    }

    private void ShowReward(int rank)
    {
        ArenaRankingConfig? band = ConfigDataMgr.Instance.GetArenaRankingBand(rank);
        if (band != null)
            m_AwardList.ShowReward(band.Award, band.IsHint, showName: false);
    }

    public void ShowTimeLeft()
    {
        if (_isHistory) return;

        long now = EngineUtil.GetServerTime();
        long seasonSeconds = Math.Max(Model.SeasonEnd - now, 0);
        long settlementSeconds = Math.Max(Model.seasonSettlementEndtime - now, 0);
        Text settlementCountdown = m_AwardText3;
        m_TimeText.Text = Duration.Full(seasonSeconds);
        settlementCountdown.Text = Localize(Texts.SettlementEndsIn, Duration.Full(settlementSeconds));
    }
}

internal static class RankChange
{
    /// <summary>Shows how many ranks a player or an alliance has gained or lost.</summary>
    public static void Show(int change, Node up, Node down, Text text)
    {
        up.Visible = change > 0;
        down.Visible = change < 0;
        text.Text = change switch { > 0 => $"+{change}", < 0 => $"{change}", _ => "" };
        text.Color = Theme.Color(change > 0 ? "good" : "bad");
    }
}
