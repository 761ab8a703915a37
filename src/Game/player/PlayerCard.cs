/*
 * Shows a player's profile: head, rank and cups, the defense team with its power, and the alliance
 * with buttons for managing the member. Init wires the buttons; Refresh then reads
 * PlayerContext.PlayerInfo and hands it to the child views. The panel stays hidden until that
 * profile is found. Member actions go through ConfirmOnClick to the alliance model, and
 * ShowButtons decides from the ranks of viewer and member which of them are offered.
 */
using CardTips;
using Common;

namespace PlayerInfo;

public partial class UI_PlayerInfo : IClosablePanel
{
    private Action _close = () => { };

    private static PlayerContext Viewer => PlayerContext.Instance;
    private static AllianceModuleData Alliance => Viewer.AllianceModuleData;
    /// <summary>
    /// Looked up on every access, because PlayerContext replaces the whole object when a reply
    /// arrives and when the profile is cleared. A stored reference would go stale.
    /// </summary>
    private static PlayrInfoData Profile => Viewer.PlayerInfo;

    public void Init(Action close)
    {
        _close = close;
        m_Board.m_Btn_Close.Clicked.Set(close);
        // PlayerContext raises this event when the profile request fails, so the panel closes
        // instead of staying open but hidden.
        EventManager.AddListener(EventNameConstant.EventClosePlayerInfoInfo, _ => close(), Scope);

        UI_PlayerAlliance alliance = m_Board.m_AlliancePlayer;
        StaticUtil.AddButtonClick(alliance.m_Flagpic, OnClickAllianceBtn);
        ConfirmOnClick(alliance.m_Btn_Leave, Texts.RemoveMember, Texts.AskRemoveMember, Alliance.SetAllianceKickout);
        ConfirmOnClick(alliance.m_Btn_ChangeAdmin, Texts.HandOverLeadership, Texts.AskHandOver, Alliance.SetAllianceAdmin);
        ConfirmOnClick(
            alliance.m_Btn_UpPosition, Texts.PromoteMember, Texts.AskPromote,
            id => Alliance.SetAlliancePower(id, ALLIANCE_SET_POWER.POWER_UP));
        ConfirmOnClick(
            alliance.m_Btn_DownPosition, Texts.DemoteMember, Texts.AskDemote,
            id => Alliance.SetAlliancePower(id, ALLIANCE_SET_POWER.POWER_DOWN));
    }

    /// <summary>Shows the player's profile as soon as the server has sent it.</summary>
    public void Refresh()
    {
        // Must be read before the next line overwrites Visible. It's true only on the change from
        // hidden to shown, so later refreshes don't replay the m_t0 transition.
        bool hasJustArrived = !Visible && Profile.IsFound;
        Visible = Profile.IsFound;
        if (!Visible) return;

        long defensePower = m_Board.m_DefendFormation.Refresh(Profile);
        m_Board.m_DfendNumber.Text = $"{defensePower}";
        m_Board.m_Player.Refresh(Profile);
        m_Board.m_AlliancePlayer.Visible = Profile.allianceId != 0;
        m_Board.m_AlliancePlayer.Refresh(Profile, Alliance);
        m_Board.m_Tip.Visible = Profile.allianceId == 0;
        if (hasJustArrived) m_t0.Play();
    }

    /// <summary>Makes a button ask for confirmation before an action that affects the member whose profile is open.</summary>
    /// <param name="action">Called with the member's ID after the confirmation.</param>
    private static void ConfirmOnClick(Button button, string title, string question, Action<int> action)
    {
        button.Clicked.Set(() =>
        {
            // Read at the click and kept for the confirmation, so the action affects the member
            // named in the question even if Profile has been replaced or cleared by then.
            int id = Profile.userId;
            // Escaping keeps markup characters in a nickname from being interpreted as formatting.
            string text = Localize(question, Markup.Escape(Profile.nickname));
            PopUpUtil.Confirm(text, () => action(id), title);
        });
    }

    private void OnClickAllianceBtn()
    {
        // Closing the screen clears the profile, so read the ID first.
        int alliance = Profile.allianceId;
        _close();
        Alliance.GetAllianceInfo(isMy: false, alliance);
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

        // A positive rank isn't enough: a ranked player with too few cups gets neither the rank
        // picture nor the number.
        bool hasRank = player.rank > 0 && ArenaRanks.HasEnoughCups(player.cup);
        m_Rank.Visible = hasRank;
        m_RankNumber.Visible = hasRank;
        m_RankNumber.Text = $"{player.rank}";

        // A negative count means unknown and hides the cup display; 0 is a real count and is
        // shown.
        bool areCupsKnown = player.cup >= 0;
        m_CupBg.Visible = areCupsKnown;
        m_Cup.Visible = areCupsKnown;
        m_Cupber.Visible = areCupsKnown;
        m_Cupber.Text = $"{player.cup}";

        m_Time.Text = player.isOnline == 1 ? Texts.Online : DescribeLastSeen(player.offline);
    }

    /// <summary>
    /// A time of 0 gives a vague "some time ago" text instead of a formatted duration.
    /// </summary>
    private static string DescribeLastSeen(int time)
    {
        LocalizationManager texts = LocalizationManager.Instance;
        string ago = time == 0 ? texts.GetString(Texts.SomeTimeAgo) : VelkUtil.GetTimeStringNormal(time);
        return texts.GetString(Texts.LastSeen) + ago;
    }
}

public partial class UI_FormationListItem
{
    /// <summary>Shows the player's defense team and returns its power.</summary>
    public long Refresh(PlayrInfoData player)
    {
        // The index in this array is the slot number that heroes and soldiers carry in their order
        // field: m_HeroItem1 shows order 0 and m_HeroItem5 order 4. If two heroes share an order,
        // the first in the list wins.
        UI_FormationCardItem[] cards = [m_HeroItem1, m_HeroItem2, m_HeroItem3, m_HeroItem4, m_HeroItem5];
        bool isOwnTeam = player.userId == PlayerContext.UserBase.UserID;
        HeroOwner owner = isOwnTeam ? HeroOwner.Player : HeroOwner.WithoutBonuses;

        long power = 0;
        for (int slot = 0; slot < cards.Length; slot++)
        {
            Hero? hero = player.heroList.Find(other => other.order == slot);
            HeroDevelopData? heroData = hero == null ? null : new(hero, owner);

            Warrior? soldier = player.warriorList.Find(other => other.order == slot);
            SoldierDevelopData? soldierData = soldier == null ? null : new(soldier, ConfigDataMgr.Instance);

            cards[slot].Refresh(heroData, soldierData);
            // An empty slot adds 0, and soldiers don't count. Two heroes with powers 1200 and 900
            // and three empty slots give 2100.
            power += heroData?.m_Power ?? 0;
        }
        return power;
    }
}

public partial class UI_FormationCardItem
{
    /// <summary>
    /// Fills one slot of the team. Without a hero, the background and placeholder icon take the
    /// place of the hero button; a soldier can still be shown alone.
    /// </summary>
    public void Refresh(HeroDevelopData? hero, SoldierDevelopData? soldier)
    {
        m_Bg.Visible = m_icon.Visible = hero == null;
        m_Btn_Hero.Visible = hero != null;
        // Cells are refreshed repeatedly, so the old handler has to go first. Otherwise a slot
        // that has become empty would keep the tips of its previous hero.
        m_Btn_Hero.Clicked.Clear();
        if (hero != null)
        {
            m_Btn_Hero.Refresh(hero);
            m_Btn_Hero.Clicked.Set(() => UI_CardTipsPanel.Open(hero, ad: "", callBack: null));
        }

        // Next to a hero without a soldier, there's an empty cell.
        m_Btn_Soldier.Visible = hero != null || soldier != null;
        m_Btn_Soldier.Clicked.Clear();
        if (soldier != null)
        {
            m_Btn_Soldier.Refresh(soldier);
            m_Btn_Soldier.Clicked.Set(() => UI_CardTipsPanel.Open(soldier));
        }
        else
        {
            m_Btn_Soldier.EmptyUI();
        }
    }
}

public partial class UI_PlayerAlliance
{
    /// <summary>
    /// A smaller number is a higher rank. Ranks 3 and 4 are ordinary members, and 0 stands for no
    /// rank in the member's alliance.
    /// </summary>
    private const int Leader = 1, Officer = 2, LowestRank = 4;

    public void Refresh(PlayrInfoData player, AllianceModuleData ownAlliance)
    {
        m_Flag.Url = player.flagBG == 0 ? "" : PathUtil.GetAllianceFlagBg(player.flagBG);
        m_Flagpic.Url = player.flagDP == 0 ? "" : PathUtil.GetAllianceFlagIcon(player.flagDP);
        m_Native.Url = player.allianceflag == 0 ? "" : PathUtil.GetLanguageIconById(player.allianceflag);
        m_Name.PlainText = player.allianceName;
        ShowRank(player.alliancePowerLevel);

        // If the viewer has no alliance, the left side is null, which doesn't equal any ID, not
        // even 0. The viewer's rank then counts as 0 and all four buttons are hidden.
        bool isSameAlliance = ownAlliance.MyAllianceInfoData.alliance?.allianceId == player.allianceId;
        int ownRank = ownAlliance.MyMemberdata?.powerLevel ?? 0;
        ShowButtons(isSameAlliance ? ownRank : 0, player.alliancePowerLevel);
    }

    private void ShowRank(int rank)
    {
        string rankName = AllianceModuleData.getPositionByPowerLevel(rank);
        // High ranks have an icon with the name next to it. Other ranks only have a name.
        bool hasIcon = rank <= Officer;
        m_Post.Visible = hasIcon;
        m_Manager.Visible = hasIcon;
        m_Teamer.Visible = !hasIcon;
        m_Manager.Text = rankName;
        m_Teamer.Text = rankName;
        if (hasIcon) m_Post.Url = PathUtil.GetPowerLevelIcon(rank);
    }

    /// <summary>Shows the buttons for everything that the player is allowed to do with a member.</summary>
    /// <param name="ownRank">The player's own rank in the alliance; 0 if the member belongs to a different alliance.</param>
    private void ShowButtons(int ownRank, int memberRank)
    {
        // A leader who views rank 3 can promote or remove; with rank 2, demote or hand over
        // leadership, so an officer must be demoted before being removed. An officer can only
        // remove ranks below 2 in standing, such as 3.
        bool isLeader = ownRank == Leader;
        bool canPromote = isLeader && memberRank is > Officer and <= LowestRank;
        bool canDemote = isLeader && memberRank == Officer;
        bool canRemoveAsOfficer = ownRank == Officer && memberRank > Officer;

        m_Btn_UpPosition.Visible = canPromote;
        m_Btn_DownPosition.Visible = canDemote;
        // Only an officer can become the new leader, and only officers can be demoted, so these two buttons appear together.
        m_Btn_ChangeAdmin.Visible = canDemote;
        // For a leader, the members who can be promoted are the same ones who can be removed, so
        // canPromote covers both.
        m_Btn_Leave.Visible = canPromote || canRemoveAsOfficer;
    }
}
