using Chat;
using Common;

namespace VelkGame
{
    [Screen(ComDef.ChatUI, ResourceBar = ResourceLabShowType.Hide)]
    public sealed class ChatUITask(string name) : PanelTask<UI_ChatPanel>(name)
    {
        protected override void StartUpdateView() => panel.Open();

        public override void Refresh() => panel.Refresh();
    }
}

namespace Chat
{
    /// <summary>The tabs for chat rooms and alliance chat, with a shared input field.</summary>
    public partial class UI_ChatPanel : IClosablePanel
    {
        private UI_ShieldPanel? shieldPanel;
        private UI_ReportPanel? reportPanel;
        private ChatItemData? data;
        private string _lastSentMessage = "";

        private static ChatModel Model => PlayerContext.Instance.chatModel;

        private bool IsAllianceSelected => m_c1_btn.SelectedPage == "alliance";
        private UI_ChatBox ChatBox => IsAllianceSelected ? m_AllianceChat : m_WordChat;
        private List MessageList => ChatBox.m_ChatBox;
        private int Room => IsAllianceSelected ? ChatModel.AllianceRoom : Model.NowChannelId;

        public void Init(Action close)
        {
            m_Back.Clicked.Set(() =>
            {
                Model.CloseUpdateChatMessage();
                close();
            });

            // Reporting and blocking players
            m_Btn_Shield.Clicked.Set(OpenShieldUI);
            m_Operating.m_Report.Clicked.Set(OpenReportUI);
            m_Operating.m_Shield.Clicked.Set(OnClickShield);

            SetUpTabs();
            SetUpMessageList(m_WordChat.m_ChatBox, getRoom: () => Model.NowChannelId);
            SetUpMessageList(m_AllianceChat.m_ChatBox, getRoom: () => ChatModel.AllianceRoom);
            m_Btn_Bottom.Clicked.Set(() => MessageList.ScrollToBottom());

            m_input.Changed.Set(InputChat);
            m_input.Submitted.Set(OnClickSened);
            m_Btn_Send.Clicked.Set(OnClickSened);
            // Both events mean that the server has rejected a message.
            EventManager.AddListener(EventNameConstant.EventOnChatSendSoon, _ => RestoreMessage(), Scope);
            EventManager.AddListener(EventNameConstant.EventOnChatAmountTop, _ => RestoreMessage(), Scope);
        }

        /// <summary>Opens the tab that was selected last.</summary>
        public void Open()
        {
            ShowRooms();
            LeaveChatOfFormerAlliance();

            int tab = (int)Model.ChatTab;
            bool isSelected = m_c1_btn.SelectedIndex == tab;
            if (isSelected)
                ChooseChat();
            else
                m_c1_btn.SelectedIndex = tab; // Changing the tab calls ChooseChat.
        }

        private void SetUpTabs()
        {
            m_c1_btn.Changed.Add(ChooseChat);
            // A click only selects the alliance tab if the player has an alliance.
            m_Btn_alliance.TogglesOnClick = false;
            m_Btn_alliance.Clicked.Set(SelectAllianceTab);
            m_Dropdown_Chat.ItemSelected.Set(SelectRoom);

            void SelectAllianceTab()
            {
                if (PlayerContext.Instance.AllianceModuleData.haveAlliance)
                    m_c1_btn.SelectedPage = "alliance";
                else
                    TipsUtil.OpenTips(Texts.JoinAnAllianceFirst);
            }

            void SelectRoom()
            {
                Model.NowChannelId = int.Parse(m_Dropdown_Chat.Value);
                ChooseChat();
            }
        }

        /// <summary>Shows the selected tab's messages and requests new ones.</summary>
        private void ChooseChat()
        {
            CloseOperation();
            m_Dropdown_Chat.Visible = !IsAllianceSelected;
            // Save the tab first, because the current room depends on it.
            Model.ChatTab = (ChatModel.ChatChannel)m_c1_btn.SelectedIndex;
            m_Dropdown_Chat.Value = $"{Model.NowChannelId}";
            ShowMessages();
            MessageList.ScrollToBottom();
            Model.StartUpdateChatMessage();
        }

        private void ShowRooms()
        {
            ChatroomListConfig[] rooms = [.. ChatModel.GetRoomsForLevel(PlayerContext.UserBase.Level)];
            m_Dropdown_Chat.Items = [.. rooms.Select(room => Localize(room.Name))];
            m_Dropdown_Chat.Values = [.. rooms.Select(room => $"{room.RoomID}")];
            m_Dropdown_Chat.Value = $"{Model.NowChannelId}";
        }

        /// <summary>Switches from the alliance chat to the public rooms if the player is no longer in an alliance.</summary>
        private void LeaveChatOfFormerAlliance()
        {
            bool hasLeftAlliance = IsAllianceSelected && !PlayerContext.Instance.AllianceModuleData.haveAlliance;
            if (!hasLeftAlliance) return;

            // Don't let a message that was meant for the alliance end up in a public room.
            m_input.PlainText = "";
            m_c1_btn.SelectedPage = "rooms";
        }

        /// <summary>Adds new messages, and scrolls down to them if the list was already at the bottom.</summary>
        public void Refresh()
        {
            ShowRooms();
            LeaveChatOfFormerAlliance();
            shieldPanel?.Refresh();

            // The panel is refreshed after each poll, even if there are no new messages.
            if (MessageList.ItemCount == Model.GetChatListByChannelId(Room).Count) return;

            // Scrolling would close the menu for reporting a message, just when the player wants to tap it.
            bool mustScroll = MessageList.IsAtBottom && !m_Operating.VisibleInTree;
            ShowMessages();
            if (mustScroll)
                MessageList.ScrollToBottom();
            ChangeBtnBottom();
        }

        private void ShowMessages()
        {
            MessageList.ItemCount = Model.GetChatListByChannelId(Room).Count;
            ChatBox.m_Quiet.Visible = MessageList.ItemCount == 0;
            // Messages in the alliance chat no longer count as unread once they've been displayed.
            if (IsAllianceSelected)
                Model.lastMessageId = Model.GetMessageIdByChannelId(ChatModel.AllianceRoom);
        }

        private void ChangeBtnBottom() => m_Btn_Bottom.Visible = !MessageList.IsAtBottom;

        /// <param name="getRoom">Returns the ID of the room that the list shows.</param>
        private void SetUpMessageList(List list, Func<int> getRoom)
        {
            list.Virtual = true;
            list.ItemProvider = index => GetRowLayout(GetLine(index).type);
            list.ItemRenderer = (index, row) => ShowLine(row, GetLine(index));
            list.Scrolled.Add(() =>
            {
                CloseOperation();
                ChangeBtnBottom();
            });

            ChatItemData GetLine(int index) => Model.GetChatListByChannelId(getRoom())[index];
        }

        private static string GetRowLayout(EMChatLine type) => type switch
        {
            EMChatLine.Own => UI_ChatRight.URL,
            EMChatLine.Date => UI_ChatTime.URL,
            EMChatLine.News => UI_SystemInfo.URL,
            EMChatLine.Ranking => UI_RankInfo.URL,
            _ => UI_ChatLeft.URL,
        };

        private void ShowLine(Node row, ChatItemData line)
        {
            if (row is UI_ChatLeft message)
                message.Update(line, onTap: OperationCallBack);
            else
                ((IChatLine)row).Update(line);
        }

        /// <summary>Opens the menu for reporting a message or blocking its sender.</summary>
        /// <param name="speech">The node that holds the sender's name and text. The menu opens next to it.</param>
        private void OperationCallBack(Node speech, ChatItemData line)
        {
            data = line;
            m_Operating.Visible = true;
            Root?.ShowPopup(m_Operating, speech);
        }

        private void CloseOperation() => Root?.HidePopup(m_Operating);

        private void OnClickShield()
        {
            CloseOperation();
            ChatItemData line = data!;
            PopUpUtil.OpenPopUp(
                fromPackage: false, Texts.Notice, Localize(Texts.AskBlockPlayer, Markup.Escape(line.palyerName)),
                MessageBoxStyleType.OK, Texts.Block, () => Model.SetChatBlacklist(line.userId));
        }

        private void OpenReportUI()
        {
            CloseOperation();
            if (reportPanel == null)
            {
                reportPanel = UI_ReportPanel.CreateInstance();
                Add(reportPanel);
            }
            reportPanel.Open(data!);
        }

        private void OpenShieldUI()
        {
            Model.GetChatBlacklist();
            if (shieldPanel == null)
            {
                shieldPanel = UI_ShieldPanel.CreateInstance();
                Add(shieldPanel);
            }
            shieldPanel.Visible = true;
            shieldPanel.Refresh();
        }

        private void InputChat()
        {
            string allowedText = ConfigDataMgr.Instance.ReplaceDirtyWords(ChatModel.Truncate(m_input.Text));
            if (allowedText != m_input.Text)
                m_input.PlainText = allowedText;
        }

        private void OnClickSened()
        {
            if (string.IsNullOrWhiteSpace(m_input.Text))
            {
                App.Current.Root.Focus = m_input;
                return;
            }

            _lastSentMessage = m_input.Text;
            Model.SendChatMessage(Room, _lastSentMessage);
            m_input.PlainText = "";
        }

        /// <summary>Puts a rejected message back into the input field, unless the player is already typing a new one.</summary>
        private void RestoreMessage()
        {
            if (m_input.Text == "")
                m_input.PlainText = _lastSentMessage;
        }
    }
}
