using CardTips;
using Common;

namespace PlayerInfo;

public partial class UI_PlayerInfo : IClosablePanel
{
    private Action _close = () => { };

    private static PlayerContext Viewer => PlayerContext.Instance;
    private static AllianceModuleData Alliance => Viewer.AllianceModuleData;
    private static PlayrInfoData model => Viewer.PlayerInfo;

    public void Init(Action close)
    {
        _close = close;
        m_Board.m_Btn_Close.Clicked.Set(close);
        UI_PlayerAlliance alliance = m_Board.m_AlliancePlayer;
        StaticUtil.AddButtonClick(alliance.m_Flagpic, OnClickAllianceBtn);
        alliance.m_Btn_DownPosition.Clicked.Set(() => ConfirmAction(Texts.DemoteMember, Texts.AskDemote,
            id => Alliance.SetAlliancePower(id, ALLIANCE_SET_POWER.POWER_DOWN)));
        alliance.m_Btn_Leave.Clicked.Set(() => ConfirmAction(Texts.RemoveMember, Texts.AskRemoveMember, Alliance.SetAllianceKickout));
        alliance.m_Btn_UpPosition.Clicked.Set(() => ConfirmAction(Texts.PromoteMember, Texts.AskPromote,
            id => Alliance.SetAlliancePower(id, ALLIANCE_SET_POWER.POWER_UP)));
        alliance.m_Btn_ChangeAdmin.Clicked.Set(() => ConfirmAction(Texts.HandOverLeadership, Texts.AskHandOver, Alliance.SetAllianceAdmin));
        EventManager.AddListener(EventNameConstant.EventClosePlayerInfoInfo, _ => close(), Scope);
    }

    /// <summary>Shows the profile as soon as it has arrived.</summary>
    public void Refresh()
    {
        bool arrives = !Visible && model.IsFound;
        Visible = model.IsFound;
        if (!Visible) return;
        m_Board.m_Player.Refresh(model);
        m_Board.m_DfendNumber.Text = $"{m_Board.m_DefendFormation.Refresh(model)}";
        m_Board.m_AlliancePlayer.Visible = model.allianceId != 0;
        m_Board.m_Tip.Visible = model.allianceId == 0;
        m_Board.m_AlliancePlayer.Refresh(model, Viewer.AllianceModuleData);
        if (arrives) m_t0.Play();
    }

    private static void ConfirmAction(string title, string question, Action<int> action)
    {
        (int id, string name) = (model.userId, model.nickname);
        string text = Localize(question, Markup.Escape(name));
        PopUpUtil.Confirm(text, () => action(id), title);
    }

    private void OnClickAllianceBtn()
    {
        int alliance = model.allianceId;
        _close();
        Viewer.AllianceModuleData.GetAllianceInfo(false, alliance);
        UIManager.Instance.Open(ComDef.AllianceInfoUI, push: false);
    }
}

public partial class UI_Player
{
    public void Refresh(PlayrInfoData player)
    {
        m_Head.Show(player.avatar, player.avatarFrame, player.level);
        m_Name.PlainText = player.nickname;
        m_Vip.m_Vip_2.Text = $"{player.vipLevel}";
        m_Rank.Visible = m_RankNumber.Visible = player.rank > 0 && ArenaRanks.HasRank(player.cup);
        m_RankNumber.Text = $"{player.rank}";
        m_CupBg.Visible = m_Cup.Visible = m_Cupber.Visible = player.cup >= 0;
        m_Cupber.Text = $"{player.cup}";
        LocalizationManager texts = LocalizationManager.Instance;
        m_Time.Text = player.isOnline == 1 ? Texts.Online
            : texts.GetString(Texts.LastSeen)
                + (player.offline == 0 ? texts.GetString(Texts.SomeTimeAgo) : VelkUtil.GetTimeStringNormal(player.offline));
    }
}

public partial class UI_FormationListItem
{
    /// <summary>Shows the player's defense team and returns its power.</summary>
    public long Refresh(PlayrInfoData player)
    {
        UI_FormationCardItem[] cardList = [m_HeroItem1, m_HeroItem2, m_HeroItem3, m_HeroItem4, m_HeroItem5];
        long power = 0;
        for (int slot = 0; slot < cardList.Length; slot++)
        {
            UI_FormationCardItem card = cardList[slot];
            HeroDevelopData? hero = player.heroList.Find(other => other.order == slot) is { } sent
                ? new(sent, player.userId == PlayerContext.UserBase.UserID ? HeroOwner.Player : HeroOwner.WithoutBonuses) : null;
            SoldierDevelopData? soldier = player.warriorList.Find(other => other.order == slot) is { } bound
                ? new(bound, ConfigDataMgr.Instance) : null;
            card.Refresh(hero, soldier);
            power += hero?.m_Power ?? 0;
        }
        return power;
    }
}

public partial class UI_FormationCardItem
{
    public void Refresh(HeroDevelopData? hero, SoldierDevelopData? soldier)
    {
        m_Btn_Hero.Visible = hero != null;
        m_Btn_Soldier.Visible = hero != null || soldier != null;
        m_Bg.Visible = m_icon.Visible = hero == null;
        m_Btn_Hero.Clicked.Clear();
        m_Btn_Soldier.Clicked.Clear();
        if (hero != null)
        {
            m_Btn_Hero.Refresh(hero);
            m_Btn_Hero.Clicked.Set(() => UI_CardTipsPanel.Open(hero, "", null));
        }
        if (soldier == null) m_Btn_Soldier.EmptyUI();
        else
        {
            m_Btn_Soldier.Refresh(soldier);
            m_Btn_Soldier.Clicked.Set(() => UI_CardTipsPanel.Open(soldier));
        }
    }
}

public partial class UI_PlayerAlliance
{
    private const int Leader = 1, Officer = 2, LowestRank = 4;

    public void Refresh(PlayrInfoData player, AllianceModuleData ownAlliance)
    {
        m_Flag.Url = player.flagBG == 0 ? "" : PathUtil.GetAllianceFlagBg(player.flagBG);
        m_Flagpic.Url = player.flagDP == 0 ? "" : PathUtil.GetAllianceFlagIcon(player.flagDP);
        m_Native.Url = player.allianceflag == 0 ? "" : PathUtil.GetLanguageIconById(player.allianceflag);
        m_Name.PlainText = player.allianceName;
        int theirs = player.alliancePowerLevel;
        m_Post.Visible = m_Manager.Visible = theirs <= Officer;
        m_Teamer.Visible = !m_Post.Visible;
        m_Manager.Text = m_Teamer.Text = AllianceModuleData.getPositionByPowerLevel(theirs);
        if (m_Post.Visible) m_Post.Url = PathUtil.GetPowerLevelIcon(theirs);

        bool isAlly = ownAlliance.MyAllianceInfoData.alliance is { } alliance && alliance.allianceId == player.allianceId;
        int mine = isAlly ? ownAlliance.MyMemberdata?.powerLevel ?? 0 : 0;
        m_Btn_DownPosition.Visible = m_Btn_ChangeAdmin.Visible = mine == Leader && theirs == Officer;
        m_Btn_UpPosition.Visible = mine == Leader && theirs is > Officer and <= LowestRank;
        m_Btn_Leave.Visible = m_Btn_UpPosition.Visible || (mine == Officer && theirs > Officer);
    }
}
