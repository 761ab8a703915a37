/*
 * Checks the chat end to end: a test drives the client's chat model or its panels, the simulated
 * server answers, and assertions read the model, the visible rows or the server's save. The
 * client's state sits in singletons such as PlayerContext.Instance, so each test starts a
 * MainScreenGame and disposes of it afterwards. Nothing arrives by itself: steps and waits on
 * _game move time forward, and a test has to wait for a reply before it reads the result. Tests of
 * pure formatting skip the panels and build a ChatItemData straight from a ChatMessageInfo.
 * Helpers near the end open the chat, send text and open the menu of a message.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Chat;
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the chat with the simulated players of the local server.</summary>
[Collection("Game")]
public sealed class ChatTests : IDisposable
{
    /// <summary>
    /// Room IDs, used for the client's lists as well as for requests to the server. A newly opened
    /// chat sends to Hall, which is why OwnMessages looks only there.
    /// </summary>
    private const int Hall = 1, Stove = 2;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no messages, blocked
    /// players or cooldowns carry over from one test to the next.
    /// </summary>
    private readonly MainScreenGame _game = new();

    /// <summary>
    /// Looked up again on each use instead of being stored, so it follows whatever
    /// PlayerContext.Instance currently is.
    /// </summary>
    private static ChatModel Model => PlayerContext.Instance.chatModel;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Chat_shows_each_message_only_once_and_the_date_after_a_long_pause()
    {
        // Polling has to stop first, or messages from the server could mix with the handmade ones
        // and change the exact list expected below.
        Model.CloseUpdateChatMessage();
        // The list is fetched once and checked after both calls of Receive, so the test also
        // relies on the model updating this same list in place.
        List<ChatItemData> lines = Model.GetChatListByChannelId(Stove);
        lines.Clear();
        Receive((7, 700), (5, 100));
        // The messages with IDs 100 and 0 are new, even though a date separator has the time 100 and the ID 0.
        Receive((7, 700), (100, 1301), (0, 1302));
        (EMChatLine, int)[] expected =
        [
            (EMChatLine.Date, 0), (EMChatLine.Date, 0), (EMChatLine.Other, 5), (EMChatLine.Other, 7),
            (EMChatLine.Date, 0), (EMChatLine.Other, 0), (EMChatLine.Other, 100),
        ];
        // Within a batch the lines are ordered by ID, not by time: ID 0 (time 1302) comes before
        // ID 100 (time 1301). The repeated message 7 adds no second line, and the pause after time
        // 700 adds one more date.
        Assert.Equal(expected, lines.Select(line => (line.type, line.messageId)));
        // The expected value is the highest ID received, although message 0 has the later time.
        Assert.Equal(100, Model.GetMessageIdByChannelId(Stove));

        // Feeds a handmade reply into the model as if the server had sent it, without any network
        // traffic or waiting.
        static void Receive(params (int Id, int Time)[] messages)
        {
            var reply = new GetChatChannelLogsReply { channelId = Stove };
            reply.messageList.AddRange(
                messages.Select(message => new ChatMessageInfo { messageId = message.Id, messageTime = message.Time }));
            Model.UpdateChatList(reply);
        }
    }

    [Fact]
    public void Markup_and_text_keys_typed_by_players_are_shown_as_plain_text()
    {
        // Each sample would change if it were interpreted: the first could be looked up as a text
        // key, and the others would lose their tags. Comparing rendered widths reveals this
        // without depending on how the text is escaped.
        foreach (string typed in (string[])["PrefabText3", "[b]bold[/b]", "<img src=x/>"])
        {
            var message = new ChatMessageInfo { messageText = typed, sender = new() { id = 5, name = typed } };
            ChatItemData line = ChatItemData.CreateChatItemData(message, Hall);
            var text = new Text { Text = line.titleStr };
            Assert.Equal(WidthOf(typed), text.TextWidth);
            text.Text = line.FormatForPreview(showRank: false);
            // The preview joins name and message, so both have to be escaped. The tolerance of 1
            // allows for small differences in width between the formatted and the plain version.
            Assert.Equal(WidthOf($"{typed}: {typed}"), text.TextWidth, 1.0);
        }

        // PlainText shows the words literally, whereas Text interprets markup, so this gives the
        // width that the player's exact characters should have.
        static float WidthOf(string words) => new Text { PlainText = words }.TextWidth;
    }

    [Fact]
    public void New_messages_arrive_after_the_player_has_visited_the_alliance_from_the_shop()
    {
        // The client only learns about the new alliance from the server's reply, so the test waits
        // for haveAlliance before it opens the alliance screen.
        AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
        alliance.SetAllianceCreate(new() { allianceName = "Nightwatch" });
        _game.Online.WaitUntil(() => alliance.haveAlliance);

        // When the shop opens, the menus of the main screen stay where they are.
        UIManager.Instance.Open(ComDef.ShopUI, push: true);
        UIManager.Instance.Open(ComDef.AllianceUI, push: true);
        _game.App.Step(1);
        // The panels close in the reverse order of opening, with a step before and after, so that
        // the main screen goes through being covered and uncovered again.
        UIManager.Instance.CloseUI(ComDef.AllianceUI);
        UIManager.Instance.CloseUI(ComDef.ShopUI);
        _game.App.Step(1);

        List<ChatItemData> lines = Model.GetChatListByChannelId(Model.NowChannelId);
        // The count has to be saved as a number, because lines is the live list that grows when
        // messages arrive.
        int oldCount = lines.Count;
        _game.Online.AdvanceTime(TimeSpan.FromHours(6));
        // One second more than the polling interval makes at least one poll due. The six hours
        // before it give the simulated players time to write something.
        _game.App.Step(Model.circleTime + 1);
        _game.Online.WaitForReplies();
        Assert.True(lines.Count > oldCount);
    }

    [Fact]
    public void Players_cannot_fake_system_messages_with_line_breaks()
    {
        var message = new ChatMessageInfo
        {
            messageText = "hello\r\nSystem: You have won!\u2028Me too",
            sender = new() { id = 5 },
        };
        // The pair \r\n turns into a single space, not two, and the Unicode line separator U+2028
        // is replaced as well. Handling only \n would still let a message start a new line.
        Assert.Equal("hello System: You have won! Me too", ChatItemData.CreateChatItemData(message, Hall).chatMessage);
    }

    /// <summary>
    /// The same message is formatted for two rooms, so the only thing that can change the prefix is
    /// the room. The officer's rank appears as "Deputy" in the alliance room, and the alliance name
    /// appears in the Hall.
    /// </summary>
    [Fact]
    public void Alliance_chat_shows_the_senders_rank_and_other_rooms_show_the_senders_alliance()
    {
        var message = new ChatMessageInfo
        {
            messageText = "Hello",
            sender = new() { name = "Freya", allianceName = "Ravens", alliancePower = AllianceModuleData.Officer },
        };
        AssertSender("[Deputy] Freya", ChatModel.AllianceRoom);
        AssertSender("[Ravens] Freya", Hall);

        // Checks the title and the one-line preview together, because both have to show the same
        // prefix. The caller of FormatForPreview decides about the rank, so the flag has to match
        // the room.
        void AssertSender(string expected, int room)
        {
            ChatItemData line = ChatItemData.CreateChatItemData(message, room);
            string preview = line.FormatForPreview(showRank: room == ChatModel.AllianceRoom);
            Assert.Equal(expected, StripMarkup(line.titleStr));
            Assert.Equal($"{expected}: Hello", StripMarkup(preview));
        }
    }

    /// <summary>
    /// The cases fit a budget of 140 in which "a" and "é" cost 1, "ж" costs 2 and "→" costs 3. That
    /// leaves 140 / 2 = 70 Cyrillic letters and 140 / 3 = 46 arrows, rounded down. The limit
    /// therefore isn't simply a number of characters.
    /// </summary>
    [Theory]
    [InlineData('a', 140, 140)]
    [InlineData('a', 141, 140)]
    [InlineData('é', 140, 140)]
    [InlineData('→', 50, 46)]
    [InlineData('ж', 70, 70)]
    [InlineData('ж', 71, 70)]
    public void Chat_messages_are_truncated_to_the_maximum_length(char letter, int length, int expected) =>
        Assert.Equal(expected, ChatModel.Truncate(new string(letter, length)).Length);

    /// <summary>
    /// Text with spaces is cut after a whole word, and the space before the ellipsis is dropped.
    /// Chinese text has no spaces, so it may be cut between any two characters, even inside the
    /// repeated pair.
    /// </summary>
    [Theory]
    [InlineData("goats ", " goats…")]
    [InlineData("羊羊", "羊…")]
    public void Alliance_chat_preview_shortens_long_messages(string word, string end)
    {
        var row = UIPrefab.UI_AllianceChatText.CreateInstance();
        Bubble.ShowTrimmed(row.m_Line, "[color=#FFFFFF]Jarl: [/color]" + string.Concat(Enumerable.Repeat(word, 40)), row.Width);
        Assert.EndsWith(end, row.m_Line.Text);
        // The lower bound catches trimming that removes far more than necessary, and the upper
        // bound catches text that sticks out of the row.
        Assert.InRange(row.m_Line.Width, row.Width * 0.8f, row.Width);
    }

    [Fact]
    public void Polling_for_messages_does_not_close_the_report_menu_or_scroll_the_chat()
    {
        // The Hall is filled by polling, so without this wait the list could still be empty and
        // there would be no row to tap.
        _game.Online.WaitUntil(() => Model.GetChatListByChannelId(Hall).Count > 0);
        UI_ChatPanel chat = OpenChat();
        List list = chat.m_WordChat.m_ChatBox;
        // Scroll through the messages first, because the height of rows is only estimated until they're shown.
        for (int i = 0; i < 20; i++)
            list.ScrollPosition -= 150;
        // The middle of the list is chosen so that a jump in either direction would be noticed.
        list.ScrollPosition = list.ScrollEnd / 2;
        // Takes the first row whose top edge is inside the list, because a row cut off at the top
        // might not receive the tap.
        UI_ChatLeft row = list.Children.OfType<UI_ChatLeft>().First(row => row.GlobalRect.Top > list.GlobalRect.Top);
        string text = row.m_msg_l.Text;
        float top = row.GlobalRect.Top;

        _game.Tap(row.m_Btn_ChatLeft);
        // Wait until new messages have been requested several times.
        _game.App.Step(12);
        Assert.True(chat.m_Operating.VisibleInTree);
        // Escape has to close only the innermost layer: the menu disappears, but the chat behind
        // it stays open.
        _game.App.Press(Key.Escape).Step();
        Assert.False(chat.m_Operating.VisibleInTree);
        Assert.True(chat.VisibleInTree);

        int lineCount = list.ItemCount;
        _game.Online.Server.Clock.Advance(TimeSpan.FromMinutes(30));
        _game.Online.WaitUntil(() => list.ItemCount > lineCount);
        // The row is found again by its text, so the check doesn't depend on the list keeping the
        // same row object when items are added.
        UI_ChatLeft sameRow = list.Children.OfType<UI_ChatLeft>().First(row => row.m_msg_l.Text == text);
        Assert.Equal(top, sameRow.GlobalRect.Top, tolerance: 1f);
    }

    [Fact]
    public void New_messages_do_not_close_the_report_menu()
    {
        _game.Online.WaitUntil(() => Model.GetChatListByChannelId(Hall).Count > 0);
        UI_ChatPanel chat = OpenChat();
        List list = chat.m_WordChat.m_ChatBox;
        // This covers a list at its end, while the previous test covers one scrolled to the
        // middle. Without this check the test could silently turn into a copy of the other case.
        Assert.True(list.IsAtBottom);
        _game.Tap(list.Children.OfType<UI_ChatLeft>().Last().m_Btn_ChatLeft);

        int lineCount = list.ItemCount;
        _game.Online.Server.Clock.Advance(TimeSpan.FromMinutes(30));
        _game.Online.WaitUntil(() => list.ItemCount > lineCount);
        // The extra second gives the panel time to react to the new lines before the menu is
        // checked.
        _game.App.Step(1);
        Assert.True(chat.m_Operating.VisibleInTree);
    }

    [Fact]
    public void Alliance_chat_is_only_available_in_an_alliance()
    {
        UI_ChatPanel chat = OpenChat();
        _game.Tap(chat.m_Btn_alliance);
        // The tap is answered with a tip only, and the world chat has to stay visible instead of
        // giving way to an empty alliance room.
        Assert.Equal(Localize(Texts.JoinAnAllianceFirst), MainScreenGame.Tip);
        Assert.True(chat.m_WordChat.VisibleInTree);
    }

    [Fact]
    public void Chat_does_not_allow_empty_or_very_long_messages()
    {
        UI_ChatPanel chat = OpenChat();
        SendMessage(chat, "  ");
        // A message that is sent leaves the input field, so the unchanged spaces show that nothing
        // was sent.
        Assert.Equal("  ", chat.m_input.Text);

        chat.m_input.PlainText = "";
        chat.m_input.Focus();
        // The text is typed as keyboard input, which needs the focus set above, so that the field
        // itself has to enforce the limit: 140 of the 150 letters remain.
        _game.App.Type(new string('a', 150)).Step();
        Assert.Equal(140, chat.m_input.Text.Length);
    }

    [Fact]
    public void Tapping_the_send_button_twice_sends_a_chat_message_only_once()
    {
        UI_ChatPanel chat = OpenChat();
        SendMessage(chat, "Hello!");
        // The second tap follows without waiting for a reply, while the first message may still be
        // on its way.
        _game.Tap(chat.m_Btn_Send);
        _game.Online.WaitUntil(() => OwnMessages.Any());
        Assert.Equal("Hello!", Assert.Single(OwnMessages).chatMessage);
    }

    [Fact]
    public void Chat_message_returns_to_the_input_field_if_the_server_refuses_it()
    {
        UI_ChatPanel chat = OpenChat();
        SendMessage(chat, "Hello!");
        _game.Online.WaitUntil(() => OwnMessages.Any());

        // The next message is refused, because there's a cooldown between messages.
        SendMessage(chat, "Hello?");
        _game.Online.WaitUntil(() => MainScreenGame.Tip?.Contains("write again") == true);
        // The refused message must not remain in the list as if it had been sent.
        Assert.Single(OwnMessages);
        Assert.Equal("Hello?", chat.m_input.Text);

        // Lets the cooldown pass, because the server has to accept the third message for the count
        // to reach 2 at the end.
        _game.App.Step(3);
        SendMessage(chat, "Hello!!");
        // This refusal is raised only inside the client, and the server knows nothing about it.
        // The text has to be back as soon as RaiseEvent returns, while the real message still goes
        // through.
        MessagePublisher.Instance.RaiseEvent(new SendChatMessageReply { result = RESULT.CHAT_FAIL_AMOUNT_TOP });
        Assert.Equal("Hello!!", chat.m_input.Text);
        _game.Online.WaitUntil(() => OwnMessages.Count() == 2);
    }

    [Fact]
    public void Report_about_a_chat_message_contains_the_message_and_the_selected_reason()
    {
        UI_ChatPanel chat = OpenChat();
        ChatItemData message = OpenMenuForOtherPlayer(chat);
        _game.Tap(chat.m_Operating.m_Report);
        UI_ReportPanel report = chat.Children.OfType<UI_ReportPanel>().Single();
        Assert.Contains(message.palyerName, report.m_ReportingPlayers.Text);

        _game.Tap(report.m_Btn_Report);
        // The first tap comes before a reason is chosen and must only show the tip. If it had left
        // a report waiting, Single() below would find two and throw.
        Assert.Equal("Choose a reason first.", MainScreenGame.Tip);

        _game.Tap(report.m_Btn_Harassment);
        _game.Tap(report.m_Btn_Report);
        // Reads the request from the private queue of the network manager. This has to happen
        // before the server replies, because answered requests are no longer pending.
        ReportChatMessage request = GetPendingRequests(NetworkManager.Instance).All
            .Select(pending => pending.Message.reportChatMessage).OfType<ReportChatMessage>().Single();
        Assert.Equal(message.userId, request.reportUserId);
        Assert.Equal(message.messageId, request.reportMessageId);
        // In the protocol, 3 stands for harassment.
        Assert.Equal(3, request.reportOption);
        _game.Online.WaitUntil(() => MainScreenGame.Tip == "Report sent. Thank you.");
    }

    [Fact]
    public void Chat_hides_the_messages_of_blocked_players_until_they_are_unblocked()
    {
        UI_ChatPanel chat = OpenChat();
        ChatItemData message = OpenMenuForOtherPlayer(chat);
        _game.Tap(chat.m_Operating.m_Shield);
        _game.App.Step(0.5);
        _game.Tap(BootedGame.MessageBox.m_Btn_okm);
        _game.Online.WaitUntil(() => MainScreenGame.Tip == "Player blocked.");
        // Asks the server directly, so the result shows that it filters the messages itself, not
        // just that the client hides them.
        int[] senders = LoadSenders();
        // An empty reply would make the next check pass without proving anything.
        Assert.NotEmpty(senders);
        Assert.DoesNotContain(message.userId, senders);

        _game.Tap(chat.m_Btn_Shield);
        _game.Online.WaitUntil(() => Model.blackList.Count == 1);
        Assert.Equal(message.userId, Model.blackList[0].id);
        // Reloading the list of blocked players doesn't add the same player twice.
        Model.GetChatBlacklist();
        _game.Online.WaitForReplies();
        Assert.Single(Model.blackList);

        _game.App.Step(0.5);
        var row = (UI_ShieldItem)chat.Children.OfType<UI_ShieldPanel>().Single().m_List_Shield.Item(0)!;
        Assert.Equal(message.palyerName, row.m_Text_PlayerName.Text);
        _game.Tap(row.m_Btn_Relieve);
        _game.Online.WaitUntil(() => Model.blackList.Count == 0);
        Assert.Contains(message.userId, LoadSenders());
    }

    [Fact]
    public void Chat_messages_only_appear_in_the_room_they_were_sent_to()
    {
        JoinAlliance();
        UI_ChatPanel chat = OpenChat();
        // The High Table unlocks at level 15.
        Assert.Equal(2, chat.m_Dropdown_Chat.Items.Count);
        // Queried separately with level 15, since the player in this test hasn't reached it and
        // sees only two rooms in the dropdown.
        Assert.Equal(3, ChatModel.GetRoomsForLevel(level: 15).Count());

        _game.Tap(chat.m_Dropdown_Chat);
        // The choices are numbered from zero, so "choice1" is the second entry, which is the
        // Stove.
        _game.Tap(App.Current.Root.FindDeep("choice1")!);
        AssertSendsTo(Stove, "It is warm here");

        _game.Tap(chat.m_Btn_alliance);
        AssertSendsTo(ChatModel.AllianceRoom, "Hello, friends");
        _game.App.Step(1);
        Assert.Equal(Model.GetMessageIdByChannelId(ChatModel.AllianceRoom), Model.lastMessageId);

        // The button leads back to the room last picked in the dropdown, so the Stove is expected
        // here and not the Hall.
        _game.Tap(chat.m_Btn_world);
        AssertSendsTo(Stove, "Still warm");

        void AssertSendsTo(int room, string text)
        {
            // Waits out the cooldown between messages, or the server would refuse every message
            // after the first. Each call also needs a different text, because FindRoomOnServer
            // allows only one match.
            _game.App.Step(5);
            SendMessage(chat, text);
            _game.Online.WaitUntil(() => Model.GetChatListByChannelId(room).Exists(line => line.chatMessage == text));
            Assert.Contains(Model.GetLoopChatList(), line => line.EndsWith(text));
            Assert.Equal(room, FindRoomOnServer(text));
        }
    }

    private void JoinAlliance()
    {
        // The change is made directly on the server, so the client has to request its alliance
        // afterwards to find out about it.
        _game.Online.Server.Edit(game => AllianceRules.JoinAlliance(game, game.World.Alliances.First()));
        PlayerContext.Instance.AllianceModuleData.GetAllianceInfo(isMy: true, 0);
        _game.Online.WaitUntil(() => PlayerContext.Instance.AllianceModuleData.haveAlliance);
    }

    /// <summary>Returns the ID of the only room that contains a message.</summary>
    private int FindRoomOnServer(string text)
    {
        // The initial value only satisfies the compiler. Single() throws if no room or more than
        // one contains the text, and Edit has to run the lambda before it returns.
        int roomId = -1;
        _game.Online.Server.Edit(game =>
            roomId = game.Save.Chat.Lines.Single(room => room.Value.Exists(line => line.messageText == text)).Key);
        return roomId;
    }

    [Fact]
    public void Tapping_an_avatar_in_the_chat_opens_the_profile_of_the_sender()
    {
        _game.Online.WaitUntil(() => Model.GetChatListByChannelId(Hall).Count > 0);
        List list = OpenChat().m_WordChat.m_ChatBox;
        // Names of players with an alliance start with the colored name of the alliance.
        UI_ChatLeft row = list.Children.OfType<UI_ChatLeft>().Last(row =>
            row.GlobalRect.Bottom < list.GlobalRect.Bottom && row.m_name.Text.StartsWith("[color"));
        // Finds the model's line through the visible text, since the row itself doesn't give the
        // sender's ID here.
        ChatItemData line = Model.GetChatListByChannelId(Hall).First(line => line.chatMessage == row.m_msg_l.Text);
        Assert.Contains(line.allianceName, row.m_name.Text);

        _game.Tap(row.m_Btn_head_l);
        _game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.IsFound);
        _game.App.Step(1);
        PlayerInfo.UI_Board profile = Panel<PlayerInfo.UI_PlayerInfo>(ComDef.PlayerInfoUI).m_Board;
        Assert.Equal(line.palyerName, profile.m_Player.m_Name.Text);
        Assert.Equal(line.allianceName, profile.m_AlliancePlayer.m_Name.Text);
        // The profile is compared with the server's own record of the player, read through Edit,
        // and not with the data that the chat line carries.
        _game.Online.Server.Edit(game =>
        {
            SimulatedPlayer player = game.World.Find(line.userId)!;
            Assert.Equal($"{player.Level}", profile.m_Player.m_Head.m_HeroLevel.Text);
            Assert.Equal($"{player.VipLevel}", profile.m_Player.m_Vip.m_Vip_2.Text);
            Assert.Equal($"{player.Cups}", profile.m_Player.m_Cupber.Text);
        });

        _game.Tap(profile.m_AlliancePlayer.m_Flagpic);
        // Until the reply arrives, alliance may be null. The comparison is then false, and the
        // wait goes on.
        _game.Online.WaitUntil(() =>
            PlayerContext.Instance.AllianceModuleData.CheckAllianceInfoData.alliance?.allianceName == line.allianceName);
    }

    /// <summary>
    /// Sender and target are both filled in for each case, so mixing them up would show in the
    /// text: the final blow names the target with an alliance, the other two name the sender. In
    /// "Horn|2;500" the gift's name comes before the bar and the amount after the semicolon.
    /// </summary>
    [Theory]
    [InlineData(AllianceMessage.Joined, "", "Freya joined the alliance.")]
    [InlineData(AllianceMessage.FinalBlow, "", "Hakon of Ravens struck the final blow.")]
    [InlineData(AllianceMessage.Gift, "Horn|2;500", "Freya shared gift Horn: +500 for everyone.")]
    public void Alliance_events_in_the_chat_mention_the_player_involved(AllianceMessage news, string data, string expected)
    {
        var message = new ChatMessageInfo
        {
            messageType = MESSAGE_TYPE.MSG_ALLIANCE,
            messageText = $"AllianceMessage_{(int)news}",
            messageData = data,
            sender = new() { name = "Freya" },
            toUser = new() { name = "Hakon", allianceName = "Ravens" },
        };
        ChatItemData line = ChatItemData.CreateChatItemData(message, ChatModel.AllianceRoom);
        Assert.Equal(expected, StripMarkup(line.chatMessage));
    }

    /// <summary>
    /// Removes opening and closing color tags and invisible characters, but keeps other brackets:
    /// "[color=#FFFFFF][Ravens][/color] Freya" becomes "[Ravens] Freya". The lazy .*? stops at the
    /// first closing bracket, so the name after the tag survives.
    /// </summary>
    private static string StripMarkup(string text) => Regex.Replace(text, @"\[/?color.*?\]|\p{C}", "");

    /// <summary>The client's requests that the server hasn't replied to yet.</summary>
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_pending")]
    private static extern ref readonly PendingRequests GetPendingRequests(NetworkManager network);

    private UI_ChatPanel OpenChat()
    {
        UIManager.Instance.Open(ComDef.ChatUI, push: true);
        _game.App.Step(1);
        return Panel<UI_ChatPanel>(ComDef.ChatUI);
    }

    /// <summary>
    /// The query runs again on each use, so a wait that calls it repeatedly sees new lines. It
    /// covers only the Hall, not messages sent to other rooms.
    /// </summary>
    private static IEnumerable<ChatItemData> OwnMessages =>
        Model.GetChatListByChannelId(Hall).Where(line => line.type == EMChatLine.Own);

    /// <summary>
    /// Sets the text directly instead of typing it, and returns without waiting for the server.
    /// Callers have to wait for the outcome themselves.
    /// </summary>
    private void SendMessage(UI_ChatPanel chat, string text)
    {
        chat.m_input.PlainText = text;
        _game.Tap(chat.m_Btn_Send);
    }

    /// <summary>Opens the menu for reporting a message or blocking its sender, and returns the message.</summary>
    private ChatItemData OpenMenuForOtherPlayer(UI_ChatPanel chat)
    {
        _game.Online.WaitUntil(() => Model.GetChatListByChannelId(Hall).Count > 0);
        _game.App.Step(1);
        List list = chat.m_WordChat.m_ChatBox;
        // Rows cut off at the top edge are left out, so that the buttons tapped below are within
        // reach.
        UI_ChatLeft[] rows = [.. list.Children.OfType<UI_ChatLeft>().Where(row => row.GlobalRect.Top > list.GlobalRect.Top)];
        // Open the menu for a different player first, and cancel it.
        _game.Tap(rows[^1].m_Btn_ChatLeft);
        // Cancelling the first menu checks that the second one doesn't keep the player selected
        // before.
        _game.App.Step(0.5).Press(Key.Escape).Step();
        _game.Tap(rows[0].m_Btn_ChatLeft);
        _game.App.Step(0.5);
        return Model.GetChatListByChannelId(Hall).First(line => line.chatMessage == rows[0].m_msg_l.Text);
    }

    /// <summary>Loads the messages in the Great Hall again, and returns the IDs of their senders.</summary>
    private int[] LoadSenders()
    {
        // Stop polling, which would only return new messages.
        Model.CloseUpdateChatMessage();
        // Lets polls that are already on their way finish, so that they don't overlap with the
        // request below.
        _game.Online.WaitForReplies();
        var request = new ClientMessage { getChatChannelLogs = new() { channelId = Hall } };
        return [.. _game.Online.Send<GetChatChannelLogsReply>(request).messageList.Select(message => message.sender!.id)];
    }
}
