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
        bool isPlaceholder = player.cupPoint < 0;
        m_Bg.Visible = true;
        m_Group1.Visible = !isPlaceholder;
        m_Group2.Visible = isPlaceholder;
        bool isRanked = player.rank != 0 && ArenaRanks.HasRank(player.cupPoint);
        ShowRank(player.rank, isPlaceholder || isRanked);
        if (isPlaceholder) return;

        m_NameText.PlainText = player.playerName;
        m_AllianceText.PlainText = player.allianceName == ""
            ? Localize(Texts.NoAlliance)
            : $"{Localize(Texts.Alliance)}: {player.allianceName}";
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
    public void Show(AllianceRankList alliance)
    {
        bool isRanked = alliance.rank != 0 && alliance.cupPoint >= ArenaRanks.MinAllianceCups;
        string? medal = isRanked ? PathUtil.GetMedal(alliance.rank) : null;
        bool showNumber = medal == null && alliance.rank > 0;
        m_Bg.Visible = true;
        m_Bg2.Visible = isRanked;
        m_RankIcon.Visible = medal != null;
        m_RankIcon.Url = medal ?? "";
        m_RankText.Text = showNumber ? $"{alliance.rank}" : "";
        RankChange.Show(alliance.rankChange, m_Up, m_Down, m_UpOrDwonText);

        string memberCount = UIPrefab.MemberControls.FormatMemberCount(alliance.alliancePeople);
        m_NameText.PlainText = alliance.allianceName;
        m_AllianceManageText.PlainText = $"{Localize(Texts.Leader)}: {alliance.playerName}";
        m_AlliancePeopleText.Text = $"{Localize(Texts.RankMembers)}: {memberCount}";
        m_CupPointText.Text = $"{alliance.cupPoint}";

        bool hasSymbol = alliance.flagDP > 0;
        m_FlagIcon.Url = alliance.flagId > 0 ? PathUtil.GetNationaliteyIconById(alliance.flagId) : "";
        m_Headbg.Url = PathUtil.GetAllianceFlagBg(alliance.flagBG);
        m_Icon.Visible = hasSymbol;
        if (hasSymbol)
            m_Icon.Url = PathUtil.GetAllianceFlagIcon(alliance.flagDP);
    }
}

/// <summary>The player's own entry, shown below the ranking.</summary>
public partial class UI_MyPersonItem
{
    public void Show(RankList me, bool isHistory)
    {
        Visible = true;
        bool isSettling = !isHistory && PlayerContext.Instance.rankModel.IsSettling;
        bool isRankKnown = me.rank >= 0 && !isSettling;
        bool isRanked = me.rank != 0 && ArenaRanks.HasRank(me.cupPoint);
        m_Textn2.Visible = isRankKnown;
        m_RankItem.Visible = isRankKnown;
        m_JiesuanText.Visible = !isRankKnown;
        m_JiesuanText.Text = me.rank < 0 ? Texts.NotRanked : Texts.Settling;

        m_NoRank.Visible = isRankKnown && !isRanked;
        m_NoRankText.Text = $"{ArenaRanks.MinPlayerCups}+";
        m_Notext.Text = Texts.ToEnterTheRanking;
        if (!isRankKnown) return;

        m_RankItem.Show(me);
        m_RankItem.m_Bg.Visible = false;
        if (!isRanked)
        {
            m_RankItem.m_RankText.Text = "";
            RankChange.Show(0, m_RankItem.m_Up, m_RankItem.m_Down, m_RankItem.m_UpOrDwonText);
        }
    }
}

/// <summary>The entry of the player's alliance, or an invitation to join one.</summary>
public partial class UI_MyAllianceItem
{
    protected override void OnBuilt()
    {
        m_AddText.Text = Texts.NotInAlliance;
        m_AddText1.Text = $"<a href='join'>{Localize(Texts.JoinOneNow)}</a>";
        m_AddText1.LinkClicked.Set(() => UIManager.Instance.Open(ComDef.AllianceUI, push: true));
    }

    public void Show(AllianceRankList? own)
    {
        int requiredLevel = ConfigDataMgr.Instance.GetBuildingUnlockLevelByID((int)EMBuildingType.AllianceHall);
        int castleLevel = PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 0;
        bool isUnlocked = castleLevel >= requiredLevel;
        Visible = true;
        m_AddText2.Visible = !isUnlocked;
        m_AddText2.Text = Localize(Texts.HallOpensAtCastleLevel, requiredLevel);
        m_AddText.Visible = m_AddText1.Visible = isUnlocked && own == null;

        bool hasEntry = isUnlocked && own != null;
        bool isRanked = own != null && own.rank != 0 && own.cupPoint >= ArenaRanks.MinAllianceCups;
        m_MyRankText.Visible = m_RankItem.Visible = hasEntry;
        m_NoRank.Visible = hasEntry && !isRanked;
        m_NoRankText.Text = $"{ArenaRanks.MinAllianceCups}+";
        m_Notext.Text = Texts.ToEnterTheRanking;
        if (!isUnlocked || own == null) return;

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
        m_PreAwardBtn.Clicked.Set(() =>
            UIManager.Instance.Open(ComDef.RankRewardUITask, push: false, ("type", PVP.UI_RankReward.RankPage)));
    }

    public void Show(RankList me, bool isHistory)
    {
        _isHistory = isHistory;
        bool hasEntry = me.rank >= 0;
        m_BastCupText.Text = hasEntry ? $"{me.BastCupPoint}" : "--";
        m_BastRankText.Text = hasEntry && me.BastRank > 0 ? $"{me.BastRank}" : "--";
        m_PreAwardBtn.Visible = hasEntry && !isHistory;
        m_UpBtn.Visible = hasEntry && !isHistory && Model.seasonId > 1;

        bool isSettling = hasEntry && !isHistory && Model.IsSettling;
        bool showSeason = hasEntry && !isSettling;
        m_AwardText2.Visible = showSeason;
        m_AwardText3.Visible = isSettling;
        m_Bg2Grop.Visible = m_TimeText.Visible = showSeason && !isHistory;

        bool hasReward = showSeason && me.rank != 0 && ArenaRanks.HasRank(me.cupPoint);
        m_AwardList.Visible = hasReward;
        m_AwardText.Visible = !hasReward;
        if (hasReward)
            ShowReward(me.rank);
        else if (!hasEntry)
            m_AwardText.Text = Texts.YouHaveNoRankYet;
        else if (isSettling)
            m_AwardText.Text = Texts.SeasonBeingSettled;
        else
            m_AwardText.Text = Localize(Texts.CupsForSeasonRewards, ArenaRanks.MinPlayerCups);
        ShowTime();
    }

    private void ShowReward(int rank)
    {
        ArenaRankingConfig? band = ConfigDataMgr.Instance.GetArenaRankingBand(rank);
        if (band != null)
            m_AwardList.ShowReward(band.Award, band.IsHint, showName: false);
    }

    public void ShowTime()
    {
        if (_isHistory) return;

        long now = EngineUtil.GetServerTime();
        long seasonSeconds = Math.Max(Model.SeasonEnd - now, 0);
        long settlementSeconds = Math.Max(Model.seasonSettlementEndtime - now, 0);
        m_TimeText.Text = Duration.Full(seasonSeconds);
        m_AwardText3.Text = Localize(Texts.SettlementEndsIn, Duration.Full(settlementSeconds));
    }
}

internal static class RankChange
{
    /// <summary>Shows how many ranks somebody has gained or lost.</summary>
    public static void Show(int change, Node up, Node down, Text text)
    {
        up.Visible = change > 0;
        down.Visible = change < 0;
        text.Text = change switch { > 0 => $"+{change}", < 0 => $"{change}", _ => "" };
        text.Color = Theme.Color(change > 0 ? "good" : "bad");
    }
}
