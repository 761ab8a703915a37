/*
 * Follows an ordinary member through the alliance's features: helping others, the gift, the shop,
 * missions and chat, and then checks that removal takes them away. The constructor joins a public
 * alliance, so tests start as a member without special rights. Actions go through the screens
 * where possible, and results are read both from Model and from the displayed text. Where
 * something should happen by itself, such as new requests or members, the test changes the server
 * or its clock and waits without asking for a reload.
 */
using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests what ordinary members of an alliance see and can do, and what happens when they're removed.</summary>
[Collection("Game")]
public sealed class MembershipTests : AllianceScreens
{
    /// <summary>
    /// The base class's constructor runs before this, so the game is ready by the time the player
    /// joins.
    /// </summary>
    public MembershipTests() => JoinPublicAlliance();

    [Fact]
    public void Helping_an_alliance_member_earns_coins_and_removes_their_request()
    {
        UI_Canvas_AllianceHelp screen = OpenHelpScreen();
        int requestCount = screen.m_ListScro.ItemCount;
        int coins = PlayerContext.UserBase.AllianceCoin;
        // The second request is used instead of the first, so that a screen which simply dropped
        // the top row would be noticed.
        var request = (UI_AllianceHelpItem)screen.m_ListScro.Item(1)!;
        string memberName = request.m_MemberNameText.Text;
        Game.Tap(request.m_HelpBtn);
        Game.Online.WaitUntil(() => Model.DailyRewardCount > 0);
        Assert.StartsWith(Localize(Texts.HelpReward), MainScreenGame.Tip);

        Game.App.Step(1);
        Assert.Equal(requestCount - 1, screen.m_ListScro.ItemCount);
        // Members are compared by name, because a row object could show a different request after
        // the list has changed.
        Assert.DoesNotContain(
            memberName, screen.m_ListScro.Children.Cast<UI_AllianceHelpItem>().Select(row => row.m_MemberNameText.Text));
        // One help earns 30 coins, and the same 30 count towards the daily limit of 200.
        Assert.Equal(coins + 30, PlayerContext.UserBase.AllianceCoin);
        Assert.Equal("30/200", screen.m_AllianceCurrency.Text);
    }

    [Fact]
    public void All_alliance_members_can_be_helped_with_a_single_tap()
    {
        UI_Canvas_AllianceHelp screen = OpenHelpScreen();
        int requestCount = screen.m_ListScro.ItemCount;
        int coins = PlayerContext.UserBase.AllianceCoin;
        Game.Tap(screen.m_HelpAllBtn);
        Game.Online.WaitUntil(() => screen.m_Tips.Visible);
        // Three requests earn 90 coins, while seven would come to 210 and be cut to the limit of
        // 200.
        Assert.Equal(coins + Math.Min(30 * requestCount, 200), PlayerContext.UserBase.AllianceCoin);
        Assert.False(Model.CheckAllianceHelpRedPoint);

        // A few hours later, members request help again.
        Game.Online.Server.Clock.Advance(TimeSpan.FromHours(5));
        Game.Online.WaitUntil(() => Model.CheckAllianceHelpRedPoint);
    }

    [Fact]
    public void Players_receive_the_items_displayed_in_the_alliance_gift()
    {
        int[] itemIds = [.. ConfigDataMgr.Instance.ItemListConfigs.Value!.Keys.Order()];
        // The counts are taken before the gift is opened, so the difference afterwards is what the
        // player received.
        Dictionary<int, int> oldCounts = itemIds.ToDictionary(id => id, CountItems);
        // The gift appears when the player returns to the alliance screen.
        Screens.CloseUI(ComDef.AllianceUI);
        Game.Online.WaitUntil(() => Model.HasGift);
        Screens.Open(ComDef.AllianceUI, push: true);
        PVP.UI_RankRewardTip gift = WaitForGift();

        // Neither query runs until Assert.Equal reads it, so the items are counted after the gift
        // has been handed out. The ids are already sorted, and sorting the displayed pairs puts
        // both sequences in the same order.
        IEnumerable<(int Id, int Count)> shown = gift.m_Middle.m_rewardList.Children.Cast<Common.UI_ItemCell>()
            .Select(cell => (cell._configId, int.Parse(cell.m_Count.Text)));
        IEnumerable<(int Id, int Count)> received = itemIds
            .Select(id => (Id: id, Count: CountItems(id) - oldCounts[id]))
            .Where(item => item.Count != 0);
        Assert.Equal(shown.Order(), received);
        Assert.False(Model.HasGift);

        static int CountItems(int id) => PlayerContext.Instance.cityData.GetItemCurrCount(id);
    }

    [Fact]
    public void Buttons_on_the_alliance_screen_open_the_alliance_shop_and_missions()
    {
        Game.Tap(Hall.m_AllianceShopBtn);
        Game.App.Step(1);
        Assert.True(Panel<Shop.UI_ShopPanel>(ComDef.ShopUI).m_AllianceBtn.Selected);

        Screens.CloseUI(ComDef.ShopUI);
        // A gift can appear on returning to the alliance screen, so it's closed before the next
        // button is tapped.
        CloseGift();
        Game.Tap(Hall.m_AllianceMissionBtn);
        Game.App.Step(1);
        var missions = Panel<MissionsUI.UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        Assert.True(missions.VisibleInTree);
        Assert.Equal("alliance", missions.m_Task_btn.SelectedPage);
    }

    [Fact]
    public void Alliance_chat_shows_events_and_messages()
    {
        Chat.UI_ChatPanel chat = OpenChat();
        Assert.Contains($"{PlayerContext.UserBase.Nickname} joined the alliance.", chat.m_AllianceChat.VisibleText());

        Game.Tap(chat.m_input);
        Game.App.Type("Hello, friends!");
        Game.Tap(chat.m_Btn_Send);
        ChatModel model = PlayerContext.Instance.chatModel;
        Game.Online.WaitUntil(() => model.GetLoopChatList2().Exists(message => message.Contains("Hello, friends!")));
        Game.App.Step(1);

        Game.Tap(chat.m_Btn_world);
        Game.App.Step(1);
        Assert.Equal("Great Hall", chat.m_Dropdown_Chat.Text);

        // The alliance screen has a preview of the chat.
        Game.Tap(chat.m_Back);
        Game.App.Step(1);
        Assert.Contains("Hello, friends!", Hall.m_AllianceChatUI.VisibleText());
        // The player has just seen the messages in the chat itself, so the preview mustn't
        // announce them as new.
        Assert.False(Hall.m_AllianceChatUI.m_UnreadMessage.Visible);
    }

    [Fact]
    public void Old_alliance_news_does_not_count_as_unread_again()
    {
        ChatModel model = PlayerContext.Instance.chatModel;
        // Waits for the first messages, so that they're cleared here and don't arrive later to
        // distort the count.
        Game.Online.WaitUntil(() => model.GetLoopChatList2().Count > 0);
        model.ClearChatListById(ChatModel.AllianceRoom);
        // After a restart, the server sends old news, but not the chat message that the player read last.
        model.lastMessageId = 50;
        var log = new Server.GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = ChatModel.AllianceRoom };
        foreach (int id in (int[])[10, 20, 30, 40, 60, 70, 80, 90, 100])
            log.messageList.Add(new() { messageId = id, messageType = MESSAGE_TYPE.MSG_ALLIANCE, messageText = "AllianceMessage_12" });
        // Raises the reply as an event of its own, without a request to the server.
        MessagePublisher.Instance.RaiseEvent(log);
        Game.App.Step(1);
        // The preview already shows three of the five new messages.
        Assert.Equal("2", Hall.m_AllianceChatUI.m_UnreadMessageCount.Text);
    }

    [Fact]
    public void Ordinary_members_cannot_open_the_alliance_settings()
    {
        UI_Canvas_AllianceSetting settings = OpenSettings();
        // The settings open on the page of other alliances. Pressing the other button must show
        // the tip and leave that page in place.
        settings.m_BtnSetting.Press();
        Assert.Equal(Localize(Texts.NoPermission), MainScreenGame.Tip);
        Assert.True(settings.m_OtherAlliance.VisibleInTree);
    }

    [Fact]
    public void New_members_appear_in_the_alliance_right_away()
    {
        int newMemberId = 0;
        Game.Online.Server.Edit(server =>
        {
            // The new member is picked from players without an alliance, inside the edit, where
            // the server's world is accessible.
            newMemberId = server.World.Players.First(player => player.Alliance == null).Id;
            AllianceSimulation.AddAllianceMember(server, newMemberId);
        });
        Game.Online.WaitUntil(() => Members.Exists(member => member.userId == newMemberId));
    }

    [Fact]
    public void Players_removed_from_an_alliance_lose_access_to_its_features()
    {
        // Missions and help requests must exist before the removal. Otherwise the checks for their
        // absence would prove nothing.
        Game.Online.WaitUntil(() => PlayerContext.Instance.MissionsModelData.AllianceMissionsList.Count > 0);
        Game.Online.WaitUntil(() => Model.CheckAllianceHelpRedPoint);

        RemovePlayer();
        Assert.False(Screens.IsUIShow(ComDef.AllianceUI));
        Assert.Null(PlayerContext.Instance.cityModel.RequestHelp);
        Assert.False(Model.CheckAllianceHelpRedPoint);
        Assert.False(Model.HasGift);
        Assert.Empty(PlayerContext.Instance.chatModel.GetLoopChatList2());
        Assert.Empty(PlayerContext.Instance.MissionsModelData.AllianceMissionsList);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Unsent_alliance_message_is_deleted_when_the_player_is_removed_from_the_alliance(bool closesChat)
    {
        // The text must vanish in both cases: while the chat stays open during the removal, and
        // when it was closed before and is reopened afterwards.
        Chat.UI_ChatPanel chat = OpenChat();
        Game.Tap(chat.m_input);
        Game.App.Type("Between us");
        // Confirms that the text was typed on the alliance page, since the test is about losing
        // that page together with its text.
        Assert.Equal("alliance", chat.m_c1_btn.SelectedPage);
        Assert.Equal("Between us", chat.m_input.Text);

        if (closesChat)
            Game.Tap(chat.m_Back);
        Game.App.Step(1);
        RemovePlayer();
        if (closesChat)
            Screens.Open(ComDef.ChatUI, push: true);
        Game.App.Step();
        Assert.Equal("rooms", chat.m_c1_btn.SelectedPage);
        Assert.Equal("", chat.m_input.Text);
    }

    /// <summary>
    /// Waits for more than two requests, so callers can rely on a second row. The extra frame lets
    /// the red dot appear before it's checked.
    /// </summary>
    private UI_Canvas_AllianceHelp OpenHelpScreen()
    {
        Game.Online.WaitUntil(() => Model.AllianceHelps.Count > 2);
        Game.App.Step();
        Assert.True(Hall.m_HelpRedPoint.Visible);
        Game.Tap(Hall.m_AllianceHelpBtn);
        Game.App.Step(1);
        return Panel<UI_Canvas_AllianceHelp>(ComDef.AllianceHelpUI);
    }

    private Chat.UI_ChatPanel OpenChat()
    {
        Game.Tap(Hall.m_AllianceChatUI.m_ChatBtn);
        Game.App.Step(1);
        return Panel<Chat.UI_ChatPanel>(ComDef.ChatUI);
    }
}
