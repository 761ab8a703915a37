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
        m_AllianceNotice.Changed.Add(_ => LimitNoticeLength());
        m_AllianceNotice.FocusLost.Add(_ => SaveNotice());
        SetEditing(false);
    }

    /// <summary>Refreshes the overview, but keeps the notice if it's being edited.</summary>
    public void Refresh()
    {
        Alliance? alliance = Model.MyAllianceInfoData.alliance;
        if (alliance == null) return;

        alliance.ShowFlag(m_FlagBg, m_FlagIcon, m_NativeIcon);
        m_AllianceName.PlainText = alliance.allianceName;
        m_LeaderName.PlainText = alliance.adminName;
        m_MemberNum.Text = MemberControls.FormatMemberCount(alliance.alliancePeople);
        m_CupNum.Text = $"{alliance.allianceCup}";

        int applicantCount = Model.ApplyJoinMembers.Count;
        bool hasApplications = Model.CanManage && applicantCount > 0;
        m_ApplyJoinToBtn.Visible = hasApplications;
        m_ApplyJoinNum.Visible = hasApplications;
        m_ApplyJoinCount.Text = $"{applicantCount}";

        m_EditBtn.Visible = Model.CanManage;
        if (!m_AllianceNotice.Focused)
            m_AllianceNotice.PlainText = alliance.allianceNotice;
    }

    private void SetEditing(bool isEditing)
    {
        m_AllianceNotice.Editable = isEditing;
        m_AllianceNotice.Touchable = isEditing;
        m_AllianceNoticeWordNumber.Visible = isEditing;
        if (isEditing)
            LimitNoticeLength();
    }

    private void LimitNoticeLength() => InputLimits.LimitLength(m_AllianceNotice, MaxNoticeLength, m_AllianceNoticeWordNumber);

    /// <summary>
    /// Saves the notice if it has changed. If the new notice is empty or the player has pressed Escape, restores the old one.
    /// </summary>
    private void SaveNotice()
    {
        SetEditing(false);
        string newNotice = m_AllianceNotice.Text;
        string oldNotice = Model.MyAllianceInfoData.alliance?.allianceNotice ?? "";
        if (newNotice == oldNotice) return;

        bool isCanceled = App.Current.Input.WasPressed(Key.Escape);
        if (isCanceled || newNotice.Trim() == "")
        {
            m_AllianceNotice.PlainText = oldNotice;
            return;
        }

        SetAllianceSetup request = Model.CreateSettingsRequest();
        // Replace line breaks with spaces, because there's no room for more lines.
        request.allianceNotice = newNotice.ReplaceLineEndings(" ");
        Model.SetAllianceSetup(request);
    }
}

public partial class UI_UIControllerAllianceMemberUI
{
    private int _allianceId;

    private static AllianceInfoData OwnAlliance => PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData;

    protected override void OnBuilt() =>
        m_ListScro.SetRowRenderer<UI_AllianceMemberItem>((index, row) => row.Show(OwnAlliance.allianceMembers[index]));

    /// <summary>Refreshes the list of members, and scrolls to the top if the player has joined a different alliance.</summary>
    public void Refresh()
    {
        m_ListScro.ItemCount = OwnAlliance.allianceMembers.Count;
        Alliance? alliance = OwnAlliance.alliance;
        if (alliance == null || alliance.allianceId == _allianceId) return;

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
        row.m_MyMemberBtn.Clicked.Set(OpenProfile);
        row.m_MemberBtn.Clicked.Set(OpenProfile);

        row.ShowAvatar(member.avatar, member.avatarFrame);
        row.ShowVip(member.vipLevel);
        row.m_MemberLevelText.Text = $"{member.userLevel}";
        row.m_MemberNameText.PlainText = member.userName;
        row.m_MemberCupNum.Text = $"{member.userCup}";

        bool hasPositionIcon = member.powerLevel is AllianceModuleData.Leader or AllianceModuleData.Officer;
        row.m_MemberPositionIcon.Visible = hasPositionIcon;
        if (hasPositionIcon)
            row.m_MemberPositionIcon.Icon = PathUtil.GetPowerLevelIcon(member.powerLevel);

        void OpenProfile()
        {
            // The row may be part of an alliance's details, which have to be closed first.
            EventManager.Brocast(EventNameConstant.EventCloseAllianceInfo);
            PlayerInfoUITask.Open(member.userId);
        }
    }
}

/// <summary>Preview of the alliance chat, with a counter for the unread messages that don't fit.</summary>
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
        int hiddenUnreadCount = CountUnreadMessages() - VisibleMessages;
        m_UnreadMessage.Visible = hiddenUnreadCount > 0;
        m_UnreadMessageCount.Text = $"{hiddenUnreadCount}";

        List<string> messages = Model.GetLoopChatList2();
        // Don't scroll to new messages while the player is reading older ones.
        bool wasAtBottom = m_scroView.IsAtBottom;
        m_scroView.SetRowRenderer<UI_AllianceChatText>(
            (index, row) => Chat.Bubble.ShowTrimmed(row.m_Line, messages[index], row.Width));
        m_scroView.ItemCount = messages.Count;
        if (wasAtBottom)
            m_scroView.ScrollToBottom();
    }

    private static int CountUnreadMessages()
    {
        // Compare IDs instead of looking for the last read message, because the server may not have sent it again since the game
        // started. Later messages have higher IDs.
        int lastReadId = Model.lastMessageId;
        List<ChatItemData> messages = Model.GetChatListByChannelId(ChatModel.AllianceRoom);
        return messages.Count(message => message.type != EMChatLine.Date && message.messageId > lastReadId);
    }
}
