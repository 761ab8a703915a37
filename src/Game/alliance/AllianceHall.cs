using Client;
using Common;

namespace UIPrefab;

/// <summary>
/// Overview of the player's alliance: the flag, the leader, and the notice, which leaders and officers can edit.
/// </summary>
public partial class UI_UIControllerAllianceBaseInfoUI
{
    private const int MaxNoticeLength = 120;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    protected override void OnBuilt()
    {
        m_EditBtn.Clicked.Set(() =>
        {
            SetEditing(true);
            m_AllianceNotice.Focus();
        });
        m_AllianceNotice.Changed.Add(_ => LimitNotice());
        m_AllianceNotice.FocusLost.Add(_ => SaveNotice());
        SetEditing(false);
    }

    /// <summary>Refreshes the overview, but keeps the notice if it's being edited.</summary>
    public void Refresh()
    {
        if (Model.MyAllianceInfoData.alliance is not { } alliance) return;
        alliance.ShowFlag(m_FlagBg, m_FlagIcon, m_NativeIcon);
        m_AllianceName.PlainText = alliance.allianceName;
        m_LeaderName.PlainText = alliance.adminName;
        m_MemberNum.Text = MemberControls.FormatMemberCount(alliance.alliancePeople);
        m_CupNum.Text = $"{alliance.allianceCup}";
        m_EditBtn.Visible = Model.CanManage;
        m_ApplyJoinToBtn.Visible = m_ApplyJoinNum.Visible = Model.CanManage && Model.ApplyJoinMembers.Count > 0;
        m_ApplyJoinCount.Text = $"{Model.ApplyJoinMembers.Count}";
        if (!m_AllianceNotice.Focused) m_AllianceNotice.PlainText = alliance.allianceNotice;
    }

    private void SetEditing(bool isEditing)
    {
        m_AllianceNotice.Editable = m_AllianceNotice.Touchable = m_AllianceNoticeWordNumber.Visible = isEditing;
        if (isEditing) LimitNotice();
    }

    private void LimitNotice() => InputLimits.LimitLength(m_AllianceNotice, MaxNoticeLength, m_AllianceNoticeWordNumber);

    /// <summary>Saves the notice if it has changed. An empty notice is discarded, and Escape cancels editing.</summary>
    private void SaveNotice()
    {
        SetEditing(false);
        string typed = m_AllianceNotice.Text, old = Model.MyAllianceInfoData.alliance?.allianceNotice ?? "";
        if (typed == old) return;
        if (typed.Trim() == "" || App.Current.Input.WasPressed(Key.Escape))
        {
            m_AllianceNotice.PlainText = old;
            return;
        }
        SetAllianceSetup form = Model.GetSettings();
        // There's no room for additional line breaks.
        form.allianceNotice = typed.ReplaceLineEndings(" ");
        Model.SetAllianceSetup(form);
    }
}

public partial class UI_UIControllerAllianceMemberUI
{
    private int _allianceId;

    private static AllianceInfoData OwnAlliance => PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData;

    protected override void OnBuilt() =>
        m_ListScro.SetRowRenderer<UI_AllianceMemberItem>((index, row) => row.Show(OwnAlliance.allianceMembers[index]));

    public void Refresh()
    {
        m_ListScro.ItemCount = OwnAlliance.allianceMembers.Count;
        if (OwnAlliance.alliance is not { } alliance || alliance.allianceId == _allianceId) return;
        _allianceId = alliance.allianceId;
        m_ListScro.ScrollToTop();
    }
}

/// <summary>A row that shows a member of an alliance. Tapping it opens the member's profile.</summary>
internal interface IMemberRow : IMemberAvatar, IVipDigits
{
    Button m_MemberBtn { get; }
    Button m_MyMemberBtn { get; }
    Text m_MemberLevelText { get; }
    Image m_MemberPositionIcon { get; }
    Text m_MemberNameText { get; }
    Text m_MemberCupNum { get; }
}

public partial class UI_AllianceMemberItem : IMemberRow
{
    public void Show(AllianceMember member) => MemberRow.Show(this, member);
}

public partial class UI_AllianceMemberItem2 : IMemberRow
{
    public void Show(AllianceMember member) => MemberRow.Show(this, member);
}

internal static class MemberRow
{
    public static void Show(IMemberRow row, AllianceMember member)
    {
        bool isPlayer = member.userId == PlayerContext.UserBase.UserID;
        row.m_MyMemberBtn.Visible = isPlayer;
        row.m_MemberBtn.Visible = !isPlayer;
        foreach (Button button in new[] { row.m_MyMemberBtn, row.m_MemberBtn })
            button.Clicked.Set(() =>
            {
                EventManager.Brocast(EventNameConstant.EventCloseAllianceInfo);
                PlayerInfoUITask.Open(member.userId);
            });
        row.ShowAvatar(member.avatar, member.avatarFrame);
        row.ShowVip(member.vipLevel);
        row.m_MemberLevelText.Text = $"{member.userLevel}";
        row.m_MemberPositionIcon.Visible = member.powerLevel is > 0 and <= AllianceModuleData.Officer;
        if (row.m_MemberPositionIcon.Visible) row.m_MemberPositionIcon.Icon = PathUtil.GetPowerLevelIcon(member.powerLevel);
        row.m_MemberNameText.PlainText = member.userName;
        row.m_MemberCupNum.Text = $"{member.userCup}";
    }
}

/// <summary>Preview of the alliance chat, with the number of unread messages that don't fit.</summary>
public partial class UI_UIControllerAllianceChatUI
{
    private const int VisibleMessages = 3;

    private static ChatModel Model => PlayerContext.Instance.chatModel;

    protected override void OnBuilt()
    {
        m_ChatBtn.Clicked.Set(() =>
        {
            Model.ChatTab = ChatModel.ChatChannel.Alliance;
            UIManager.Instance.Open(ComDef.ChatUI, push: true);
        });
    }

    public void Refresh()
    {
        List<ChatItemData> said = Model.GetChatListByChannelId(ChatModel.AllianceRoom);
        int read = said.FindIndex(line => line.messageId == Model.lastMessageId);
        int unread = said.Skip(read + 1).Count(line => line.type != EMChatLine.Date) - VisibleMessages;
        m_UnreadMessage.Visible = unread > 0;
        m_UnreadMessageCount.Text = $"{unread}";
        List<string> lines = Model.GetLoopChatList2();
        bool follows = m_scroView.IsAtBottom;
        m_scroView.SetRowRenderer<UI_AllianceChatText>(
            (index, row) => Chat.Bubble.ShowTrimmed(row.m_Line, lines[index], row.Width));
        m_scroView.ItemCount = lines.Count;
        if (follows) m_scroView.ScrollToBottom();
    }
}
