using Common;

namespace UIPrefab;

/// <summary>The list of players who have applied to join the player's alliance.</summary>
public partial class UI_Panel_AllianceApplyToJoin
{
    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    protected override void OnBuilt()
    {
        m_BackBtn.Clicked.Set(() => Visible = false);
        // This button only closes the list. The applications aren't deleted.
        m_IgnoreAllBtn.Clicked.Set(() => Visible = false);
        m_AllagreeBtn.Clicked.Set(AcceptAll);
        m_ListScro.SetRowRenderer<UI_AllianceApplyToJoinItem>((index, row) => row.Show(Model.ApplyJoinMembers[index]));
    }

    public void Refresh()
    {
        m_MaxMemberCountText.Text = MemberControls.FormatMemberCount(Model.MyAllianceInfoData.allianceMembers.Count);
        m_ListScro.ItemCount = Model.ApplyJoinMembers.Count;
        m_Tips.Visible = m_ListScro.ItemCount == 0;
    }

    private void AcceptAll()
    {
        int memberCount = Model.MyAllianceInfoData.allianceMembers.Count;
        int applicantCount = Model.ApplyJoinMembers.Count;
        if (memberCount + applicantCount > ConfigDataMgr.Instance.AllianceMemberTop)
        {
            TipsUtil.OpenTips(Texts.NoRoomForApplicants);
            return;
        }

        if (applicantCount > 0)
            Model.SetAllianceJoinAdmin(userId: 0, ALLIANCE_JOIN_STATE.SET_AGREE);
        Visible = false;
    }
}

public partial class UI_AllianceApplyToJoinItem : IMemberAvatar, IVipDigits
{
    private const float MinTapInterval = 0.3f;

    protected override void OnBuilt()
    {
        // After a decision, the next applicant moves up. Ignore the second tap of a double tap, so that it doesn't decide on
        // the next applicant, too.
        m_AgreeBtn.ClickInterval = MinTapInterval;
        m_IgnoreBtn.ClickInterval = MinTapInterval;
    }

    public void Show(AllianceMember member)
    {
        this.ShowAvatar(member.avatar, member.avatarFrame);
        this.ShowVip(member.vipLevel);
        m_MemberLevelText.Text = $"{member.userLevel}";
        m_MemberNameText.PlainText = member.userName;
        m_MemberCupNum.Text = $"{member.userCup}";
        m_MemberBtn.Clicked.Set(() => PlayerInfoUITask.Open(member.userId));
        m_AgreeBtn.Clicked.Set(() => Decide(ALLIANCE_JOIN_STATE.SET_AGREE));
        m_IgnoreBtn.Clicked.Set(() => Decide(ALLIANCE_JOIN_STATE.SET_REFUSE));

        void Decide(ALLIANCE_JOIN_STATE decision) =>
            PlayerContext.Instance.AllianceModuleData.SetAllianceJoinAdmin(member.userId, decision);
    }
}
