using Common;

namespace Rank;

public partial class UI_RankPersonItem
{
    protected override void OnBuilt() => Clicked.Set(() =>
    {
        App.Current.Sound.Play("ui_ok");
        if (_userId > 0) PlayerInfoUITask.Open(_userId);
    });

    private int _userId;

    public void Show(RankList player)
    {
        _userId = player.userId;
        bool isAwaited = player.cupPoint < 0, isRanked = player.rank != 0 && ArenaRanks.HasRank(player.cupPoint);
        string? medal = isAwaited || isRanked ? PathUtil.GetMedal(player.rank) : null;
        m_Bg.Visible = true;
        m_Bg2.Visible = isAwaited || isRanked;
        m_Group1.Visible = !isAwaited;
        m_Group2.Visible = isAwaited;
        m_RankIcon.Visible = medal != null;
        m_RankIcon.Url = medal ?? "";
        m_RankText.Text = medal == null ? $"{player.rank}" : "";
        if (isAwaited) return;
        m_NameText.PlainText = player.playerName;
        RankChange.Show(player.rankChange, m_Up, m_Down, m_UpOrDwonText);
        m_AllianceText.PlainText = player.allianceName == ""
            ? Localize(Texts.NoAlliance) : $"{Localize(Texts.Alliance)}: {player.allianceName}";
        m_CupPointText.Text = $"{player.cupPoint}";
        m_LevelText.Text = $"{player.playerLevel}";
        m_FlagIcon.Url = player.flagId > 0 ? PathUtil.GetNationaliteyIconById(player.flagId) : "";
        m_Headbg.Url = player.playerAvatarFrame > 0 ? PathUtil.GetHeadIconById(player.playerAvatarFrame) : "";
        m_HeadIcon.Url = player.playerAvatar > 0 ? PathUtil.GetHeadIconById(player.playerAvatar) : "";
    }
}

public partial class UI_RankAllianceItem
{
    public void Show(AllianceRankList alliance)
    {
        LocalizationManager texts = LocalizationManager.Instance;
        bool isRanked = alliance.rank != 0 && alliance.cupPoint >= ArenaRanks.MinAllianceCups;
        string? medal = isRanked ? PathUtil.GetMedal(alliance.rank) : null;
        m_Bg.Visible = true;
        m_Bg2.Visible = isRanked;
        m_RankIcon.Visible = medal != null;
        m_RankIcon.Url = medal ?? "";
        m_RankText.Text = medal != null || alliance.rank < 1 ? "" : $"{alliance.rank}";
        RankChange.Show(alliance.rankChange, m_Up, m_Down, m_UpOrDwonText);
        m_NameText.PlainText = alliance.allianceName;
        m_AllianceManageText.PlainText = $"{texts.GetString(Texts.Leader)}: {alliance.playerName}";
        int most = ConfigDataMgr.Instance.AllianceMemberTop;
        m_AlliancePeopleText.Text = $"{texts.GetString(Texts.RankMembers)}: {alliance.alliancePeople}/{most}";
        m_CupPointText.Text = $"{alliance.cupPoint}";
        m_FlagIcon.Url = alliance.flagId > 0 ? PathUtil.GetNationaliteyIconById(alliance.flagId) : "";
        m_Headbg.Url = PathUtil.GetAllianceFlagBg(alliance.flagBG);
        m_Icon.Visible = alliance.flagDP > 0;
        if (m_Icon.Visible) m_Icon.Url = PathUtil.GetAllianceFlagIcon(alliance.flagDP);
    }
}

/// <summary>The player's own entry, shown below the ranking.</summary>
public partial class UI_MyPersonItem
{
    public void Show(RankList me, bool isHistory)
    {
        Visible = true;
        bool isSettling = !isHistory && PlayerContext.Instance.rankModel.IsSettling, isKnown = me.rank >= 0 && !isSettling;
        m_Textn2.Visible = m_RankItem.Visible = isKnown;
        m_JiesuanText.Visible = !isKnown;
        m_JiesuanText.Text = me.rank < 0 ? Texts.NotRanked : Texts.Settling;
        bool isRanked = me.rank != 0 && ArenaRanks.HasRank(me.cupPoint);
        m_NoRank.Visible = isKnown && !isRanked;
        m_NoRankText.Text = $"{ArenaRanks.MinPlayerCups}+";
        m_Notext.Text = Texts.ToEnterTheRanking;
        if (!isKnown) return;
        m_RankItem.Show(me);
        m_RankItem.m_Bg.Visible = false;
        if (isRanked) return;
        m_RankItem.m_RankText.Text = "";
        RankChange.Show(0, m_RankItem.m_Up, m_RankItem.m_Down, m_RankItem.m_UpOrDwonText);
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
        int opens = ConfigDataMgr.Instance.GetBuildingUnlockLevelByID((int)EMBuildingType.AllianceHall);
        bool isOpen = (PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 0) >= opens;
        Visible = true;
        m_AddText2.Visible = !isOpen;
        m_AddText2.Text = Localize(Texts.HallOpensAtCastleLevel, opens);
        m_AddText.Visible = m_AddText1.Visible = isOpen && own == null;
        m_MyRankText.Visible = m_RankItem.Visible = isOpen && own != null;
        m_NoRank.Visible = isOpen && own != null && (own.rank == 0 || own.cupPoint < ArenaRanks.MinAllianceCups);
        m_NoRankText.Text = $"{ArenaRanks.MinAllianceCups}+";
        m_Notext.Text = Texts.ToEnterTheRanking;
        if (!isOpen || own == null) return;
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
        bool isKnown = me.rank >= 0, isSettling = isKnown && !isHistory && Model.IsSettling, isSeason = isKnown && !isSettling;
        m_BastCupText.Text = isKnown ? $"{me.BastCupPoint}" : "--";
        m_BastRankText.Text = isKnown && me.BastRank > 0 ? $"{me.BastRank}" : "--";
        m_PreAwardBtn.Visible = isKnown && !isHistory;
        m_UpBtn.Visible = m_PreAwardBtn.Visible && Model.seasonId > 1;
        m_AwardText2.Visible = isSeason;
        m_Bg2Grop.Visible = m_TimeText.Visible = isSeason && !isHistory;
        m_AwardText3.Visible = isSettling;

        bool isRanked = isSeason && me.rank != 0 && ArenaRanks.HasRank(me.cupPoint);
        m_AwardList.Visible = isRanked;
        if (isRanked && ConfigDataMgr.Instance.GetArenaRankingBand(me.rank) is { } band)
            m_AwardList.ShowReward(band.Award, band.IsHint, showName: false);
        m_AwardText.Visible = !isRanked;
        m_AwardText.Text = !isKnown ? Texts.YouHaveNoRankYet
            : isSettling ? Texts.SeasonBeingSettled
            : Localize(Texts.CupsForSeasonRewards, ArenaRanks.MinPlayerCups);
        ShowTime();
    }

    public void ShowTime()
    {
        if (_isHistory) return;
        long now = EngineUtil.GetServerTime();
        m_TimeText.Text = Duration.Full(Math.Max(Model.SeasonEnd - now, 0));
        m_AwardText3.Text = Localize(Texts.SettlementEndsIn, Duration.Full(Math.Max(Model.seasonSettlementEndtime - now, 0)));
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
