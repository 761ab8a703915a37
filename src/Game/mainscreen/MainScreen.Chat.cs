namespace MainUI;

// The latest chat messages, which scroll by one at a time while the side menu is visible.
public partial class UI_MainUI
{
    private const double m_ChatRepeatTime = 2.5;

    private readonly string[] m_LastChats = ["", ""];
    private int m_LastChatIdx = 2;
    private IReadOnlyList<string> m_LastChatsData = [];
    private Scope? _lastChatTimer;

    private List ChatList => m_Talk.m_TalkEnter.m_Chatlist;

    private void SetUpChat()
    {
        ChatList.Virtual = true;
        ChatList.Loop = true;
        ChatList.SetRowRenderer<UI_ChatItem>(RenderLine);
        ChatList.ItemCount = m_LastChats.Length;

        // Look for new messages whenever the player returns to the main screen.
        EventManager.AddListener(
            EventNameConstant.EventOnReshowMainUI, _ => Player.chatModel.StartUpdateChatMessage(), Scope);
    }

    /// <summary>Shows the latest chat messages, one at a time.</summary>
    private void UpdateNowChat()
    {
        // The messages belong to the side menu, so don't update them while it's hidden.
        if (!isShow) return;

        IReadOnlyList<string> lines = Player.MainScreenContent.ChatLines();
        // Chat is polled. Keep cycling through the current messages if there are no new ones.
        bool areAlreadyShown = _lastChatTimer != null && lines.SequenceEqual(m_LastChatsData);
        if (areAlreadyShown) return;

        if (lines.Count > 0) m_LastChatsData = lines;
        bool isEmpty = m_LastChatsData.Count == 0;
        m_Talk.m_TalkEnter.m_ChatItem.Visible = isEmpty;
        if (!isEmpty) UpdateChatShow(index: m_LastChatsData.Count - 1);
    }

    private void StopChat()
    {
        _lastChatTimer?.Dispose();
        _lastChatTimer = null;
    }

    /// <summary>
    /// Shows a chat message and schedules the next older one. After the oldest message, the newest one is shown again.
    /// </summary>
    private void UpdateChatShow(int index)
    {
        StopChat();
        ShowLine(m_LastChatsData[index]);

        _lastChatTimer = new Scope();
        Scope.Own(_lastChatTimer);
        int next = index > 0 ? index - 1 : m_LastChatsData.Count - 1;
        App.Current.After(m_ChatRepeatTime, () => UpdateChatShow(next), _lastChatTimer);
    }

    private void ShowLine(string text)
    {
        // The list has two rows. The new message goes into the hidden one, and then the list scrolls to it.
        m_LastChatIdx = m_LastChatIdx == 1 ? 0 : 1;
        m_LastChats[m_LastChatIdx] = text;
        if (ChatList.Item(m_LastChatIdx) is UI_ChatItem item) RenderLine(m_LastChatIdx, item);
        ChatList.TurnPage(1);
    }

    private void RenderLine(int index, UI_ChatItem item) =>
        Chat.Bubble.ShowTrimmed(item.m_Text, m_LastChats[index], item.Width, m_Talk.m_TalkEnter.m_TextTail.Text);
}
