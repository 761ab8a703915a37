/*
 * Checks how the client assigns replies to requests when a `ReplyingServer` answers late, out of
 * order or not at all. A test sets `_getReplies`, sends requests with helpers such as `Sell` and
 * `Buy`, and compares `_events` or `_requests` with what it expects. Client and server share the
 * test's thread: `_app` runs a frame, then `RunServer` lets the server answer, so time only passes
 * in `WaitUntil` and `_app.Step`. The constructor logs in before a test starts and keeps the login
 * out of `_requests`.
 */
using Client;
using Common;
using Server;

namespace VelkGame.Tests;

/// <summary>Replies that are late, missing or in a different order, and requests that the server refuses.</summary>
[Collection("Game")]
public sealed class ReplyOrderTests : IDisposable
{
    private const string Key = "0123456789abcdef";

    private readonly HeadlessApp _app = new();
    private readonly ReplyingServer _server;

    /// <summary>What the client has reported, either to the sender of a request or to the player.</summary>
    private readonly List<string> _events = [];

    /// <summary>The requests that the server has received, except for logins.</summary>
    private readonly List<string> _requests = [];

    /// <summary>
    /// An empty array means that the server ignores the request, and null in the array is an error
    /// that ends the connection. The field is read anew for each message, so tests can replace it
    /// after the constructor has run.
    /// </summary>
    private Func<ClientMessage, ServerMessage?[]> _getReplies = _ => [];
    private int _chatReplies;

    public ReplyOrderTests()
    {
        _server = new ReplyingServer(message =>
        {
            if (message.login != null) return [new() { loginReply = new() }];

            // Recorded before `_getReplies` runs, so a count of `_requests` in there includes the
            // current request. `Single` throws if a message holds no request or several.
            _requests.Add(Envelopes.GetRequests(message).Single().Name);
            return _getReplies(message);
        });
        _app.Stepped += RunServer;

        Net.CryptKey = Key;
        Net.OnConnect += (_, _) =>
        {
            Net.SendLoginMessage("1", "1", Key, "");
            Net.SendProtobufMessage(new ClientMessage { login = new(), deviceInfo = new() }, mode: 1);
            Net.resendCurMessage();
        };
        Net.OnExpectPackageTimeout += () => _events.Add("late");
        Net.OnWaitConnectTimeOut += () => _events.Add("too late");
        Net.Init("127.0.0.1", _server.Port);

        // The subscriptions come before `Connect`, so that the login reply can't be missed.
        bool isLoggedIn = false;
        MessagePublisher.Instance.Subscribe<LoginReply>(_ => isLoggedIn = true);
        MessagePublisher.Instance.Subscribe<GetChatChannelLogsReply>(_ => _chatReplies++);
        Net.Connect();
        WaitUntil(() => isLoggedIn);
    }

    private static NetworkManager Net => NetworkManager.Instance;

    /// <summary>
    /// These properties build a new message on each access, so a test can modify one without
    /// affecting the others.
    /// </summary>
    private static ServerMessage Sold => new() { sellItemReply = new() { result = RESULT.RESULT_SUCCESS } };
    private static ServerMessage Bought => new() { buyItemReply = new() { result = RESULT.RESULT_SUCCESS } };
    private static ServerMessage NoChatMessages => new() { getChatChannelLogsReply = new() };

    public void Dispose()
    {
        Singleton.Destroy(false);
        _server.Dispose();
        _app.Dispose();
    }

    [Fact]
    public void Replies_are_matched_to_their_requests_in_any_order()
    {
        // The sale stays unanswered until the purchase arrives, whose own reply comes first.
        // Events follow the order of the replies, not of the requests.
        _getReplies = message => message.buyItem != null ? [Bought, Sold] : [];
        Sell();
        Buy();
        WaitUntil(() => _events.Count == 2);
        Assert.Equal(["bought", "sold"], _events);
    }

    /// <summary>
    /// The server sends messages from other chat rooms at any time, so they don't mean that it has skipped a request.
    /// </summary>
    [Theory]
    [InlineData(3, false, "sold 2")]
    [InlineData(3, true, "refused 2")]
    [InlineData(0, false, "sold 1")]
    public void Reply_belongs_to_the_newer_request_if_the_server_has_skipped_the_older_one(
        int room, bool isRefused, string expectedEvent)
    {
        // Sale 1 gets no reply. Messages from room 3, which the client has asked for, show that
        // the server has moved past it, so the next result belongs to sale 2. Messages from room 0
        // show nothing, and the result goes to the oldest open request, sale 1.
        ServerMessage chatMessages = new() { getChatChannelLogsReply = new() { channelId = room, messageList = { new() } } };
        ServerMessage result = isRefused ? new() { errorInfo = new() } : Sold;
        _getReplies = message => message switch
        {
            { getChatChannelLogs: not null } => [chatMessages],
            { sellItem.itemId: 2 } => [result],
            _ => [],
        };

        Sell(1);
        RequestChat(room: 3);
        WaitUntil(() => _chatReplies == 1);
        Sell(2);
        WaitUntil(() => _events.Count == 1);
        Assert.Equal([expectedEvent], _events);
    }

    [Fact]
    public void Request_does_not_count_as_skipped_if_a_reply_contains_additional_messages()
    {
        // Because this message also carries a sale's reply, its chat part is no sign of a skipped
        // request. It settles sale 1 and leaves sale 2 open, so the two replies to sale 3 settle 2
        // and 3. If sale 2 counted as skipped, the first of them would go to sale 3.
        ServerMessage soldWithChat = Sold;
        soldWithChat.getChatChannelLogsReply = new();
        _getReplies = message => message switch
        {
            { getChatChannelLogs: not null } => [soldWithChat],
            { sellItem.itemId: 3 } => [Sold, Sold],
            _ => [],
        };

        Sell(1);
        Sell(2);
        RequestChat();
        WaitUntil(() => _events.Count == 1);
        Sell(3);
        WaitUntil(() => _events.Count == 3);
        Assert.Equal(["sold 1", "sold 2", "sold 3"], _events);
    }

    [Fact]
    public void Skipped_request_is_sent_again_and_canceled_if_the_server_skips_it_twice()
    {
        _getReplies = message => message.buyItem != null ? [Bought] : [];
        Sell();
        Buy();
        WaitUntil(() => _events.Count == 1);
        // The answered purchase has marked the older sale as skipped. The client no longer waits
        // for it, so even this long step adds no "late".
        _app.Step(20);
        Assert.Equal(["bought"], _events);

        // After reconnecting, the sale arrives again as the third request. The next purchase marks
        // it as skipped a second time, so the second lost connection cancels it with RESULT_NONE.
        _server.Disconnect();
        WaitUntil(() => _requests.Count == 3);
        Buy();
        WaitUntil(() => _events.Count == 2);
        _server.Disconnect();
        WaitUntil(() => _events.Count == 3);
        _app.Step(1);
        Assert.Equal(["bought", "bought", "RESULT_NONE"], _events);
        Assert.Equal(2, _requests.Count("sellItem".Equals));
    }

    /// <summary>
    /// After reconnecting, a request only counts as skipped again once the server has answered a newer one. Until then, the
    /// client keeps sending the request instead of canceling it.
    /// </summary>
    [Fact]
    public void Skipped_request_is_sent_again_after_each_lost_connection_until_it_is_answered()
    {
        _getReplies = message =>
        {
            if (message.buyItem != null) return [Bought];
            return _requests.Count("sellItem".Equals) == 3 ? [Sold] : [];
        };
        Sell();
        Buy();
        WaitUntil(() => _events.Count == 1);

        // No newer request is answered between the two lost connections, so the sale has only been
        // skipped once and is sent a third time.
        _server.Disconnect();
        WaitUntil(() => _requests.Count == 3);
        _server.Disconnect();
        WaitUntil(() => _events.Count == 2);
        _app.Step(1);
        Assert.Equal(["bought", "sold"], _events);
        Assert.Equal(3, _requests.Count("sellItem".Equals));
    }

    [Fact]
    public void Two_identical_victories_are_both_reported()
    {
        // Neither request is answered. If the client took the second for a repetition of the
        // first, only one would arrive.
        for (int fights = 0; fights < 2; fights++)
            Net.Send<GetPveBattleRewardReply>(new ClientMessage { getPveBattleReward = new() { star = 3 } }, _ => { });
        WaitUntil(() => _requests.Count == 2);
    }

    [Fact]
    public void Player_can_repeat_a_request_that_the_server_has_skipped()
    {
        List<ProtoHead> sales = [];
        _getReplies = message =>
        {
            if (message.buyItem != null) return [Bought];

            sales.Add(message.protoHead!);
            return sales.Count == 1 ? [] : [Sold];
        };
        Sell();
        Buy();
        WaitUntil(() => _events.Count == 1);
        _app.Step(5);
        Sell();
        WaitUntil(() => _events.Count == 2);
        Assert.Equal(["bought", "sold"], _events);
        // The repetition keeps the time of the first sale and raises `resend` from 0 to 1, instead
        // of going out as a new sale.
        Assert.Equal([0, 1], sales.Select(sale => sale.resend));
        Assert.Equal(sales[0].time, sales[1].time);
    }

    [Fact]
    public void Repeated_request_is_answered_after_older_ones()
    {
        // Has no successful result, so the client runs the failure callback, which adds "not
        // used".
        ServerMessage notUsed = new() { useItemReply = new() };
        _getReplies = message => message switch
        {
            { buyItem: not null } => [Bought],
            { sellItem.itemId: 1 } when _requests.Count > 3 => [notUsed],
            { sellItem.itemId: 2 } => [Sold, Sold],
            _ => [],
        };

        Sell(1);
        Buy();
        WaitUntil(() => _events.Count == 1);
        Net.Send<UseItemReply>(new ClientMessage { useItem = new() }, _ => { }, _ => _events.Add("not used"));
        // Sale 1 was skipped because of the purchase. Repeated as the fourth request, it now ranks
        // behind the use of the item. With its old rank, the item's reply would mark it as skipped
        // again, and the first `Sold` would go to sale 2.
        Sell(1);
        WaitUntil(() => _events.Count == 2);
        Sell(2);
        WaitUntil(() => _events.Count == 4);
        Assert.Equal(["bought", "not used", "sold 1", "sold 2"], _events);
    }

    [Theory]
    [InlineData(7)]
    [InlineData(101)]
    public void Request_that_ends_every_connection_is_canceled(int errorCode)
    {
        _server.ErrorCode = errorCode;
        // The sale ends the connection, is sent once more after reconnecting and ends that
        // connection too. It's then canceled, so that the purchase gets its turn.
        _getReplies = message => [message.sellItem != null ? null : Bought];
        Sell();
        Buy();
        WaitUntil(() => _events.Count == 2);
        Assert.Equal(["RESULT_NONE", "bought"], _events);
        Assert.Equal(2, _requests.Count("sellItem".Equals));
    }

    [Fact]
    public void Session_ends_if_the_server_refuses_every_request()
    {
        _server.ErrorCode = 101;
        _getReplies = _ => [null];
        Sell();
        Buy();
        WaitUntil(() => Net.SessionEnded);
        Assert.Equal(["RESULT_NONE", "RESULT_NONE"], _events);
    }

    [Fact]
    public void Repeating_a_request_that_ended_the_connection_does_not_send_it_twice()
    {
        // Request 1 ends the connection, and request 2 is the client's own repetition, which stays
        // open. The player's second `Sell` has to join it. A duplicate would take the purchase's
        // place as the third request.
        _getReplies = _ => _requests.Count switch
        {
            1 => [null],
            2 => [],
            _ => [Sold],
        };
        Sell();
        WaitUntil(() => _requests.Count == 2);
        Sell();
        Buy();
        WaitUntil(() => _requests.Count == 3);
        Assert.Equal(["sellItem", "sellItem", "buyItem"], _requests);
    }

    [Fact]
    public void Error_without_a_reply_refuses_the_oldest_request()
    {
        ServerMessage errorWithNews = new() { errorInfo = new(), notification = new() };
        ServerMessage error = new() { errorInfo = new() };
        // Two errors arrive for one sale, but only one may refuse a request. If both did, the
        // second would hit the purchase, and the events would be RESULT_FAIL twice.
        _getReplies = message => message.sellItem != null ? [errorWithNews, error] : [Bought];
        Sell();
        Buy();
        WaitUntil(() => _events.Count == 2);
        Assert.Equal(["RESULT_FAIL", "bought"], _events);
    }

    [Fact]
    public void National_flag_is_sent_again_if_the_player_has_selected_a_different_one_in_between()
    {
        // A flag is only dropped if it equals the one requested just before: 3, 5 and 3 are sent,
        // the last 3 isn't.
        foreach (int flag in (int[])[3, 5, 3, 3])
            Net.Send<SetNationalFlagReply>(new ClientMessage { setNationalFlag = new() { flagId = flag } }, _ => { });
        WaitUntil(() => _requests.Count == 3);
        _app.Step(1);
        Assert.Equal(3, _requests.Count);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 3)]
    public void Periodic_requests_do_not_pile_up_if_the_server_does_not_answer(bool isConnected, int vigorRequests)
    {
        if (!isConnected) Net.CloseConnection(NetworkManager.NET_ERROR_PROXY_ERROR);
        for (int i = 0; i < 3; i++)
        {
            RequestChat(room: 1, lastMessage: i);
            RequestChat(room: 2, lastMessage: i);
            Net.SendProtobufMessage(new ClientMessage { sendChatMessage = new() { message = "Hello" } });
            Net.SendProtobufMessage(new ClientMessage { getVigorPoint = new() });
        }
        // The five are three chat messages, none of which may be lost, and one poll for each of
        // the two rooms, even though `lastMessage` differs between rounds. Polls for vigor are
        // merged into one without a connection, but not with one.
        WaitUntil(() => _requests.Count == 5 + vigorRequests);
        _app.Step(1);
        Assert.Equal(
            ["getChatChannelLogs 2", $"getVigorPoint {vigorRequests}", "sendChatMessage 3"],
            _requests.CountBy(name => name).Select(name => $"{name.Key} {name.Value}").Order());
    }

    /// <summary>If there are no new messages, the server's reply may not contain the chat room's number.</summary>
    [Fact]
    public void Chat_room_can_be_polled_again_after_a_reply_without_messages()
    {
        _getReplies = _ => [NoChatMessages];
        for (int requests = 1; requests <= 2; requests++)
        {
            // The reply names no room, yet has to end the wait for room 3. Otherwise, the second
            // poll would be held back as a duplicate.
            RequestChat(room: 3);
            WaitUntil(() => _chatReplies == requests);
        }
    }

    [Fact]
    public void Refused_requests_can_still_update_currencies()
    {
        PlayerContext.Instance.RegisterServerMessage();
        // Reports a failure but also carries a balance of 7, which must be applied whatever the
        // result is.
        var refusal = new CancelBuildingUpdateReply { result = RESULT.RESULT_FAIL, currencyManager = new() };
        refusal.currencyManager.currency.Add(new() { type = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, num = 7 });
        _getReplies = _ => [new() { cancelBuildingUpdateReply = refusal }];
        Net.SendProtobufMessage(new ClientMessage { cancelBuildingUpdate = new() });
        WaitUntil(() => PlayerContext.UserBase.Diamond == 7);
    }

    [Fact]
    public void Team_that_the_server_has_refused_is_not_sent_again()
    {
        PlayerContext.Instance.RegisterServerMessage();
        var teams = new GetTeamListReply { result = RESULT.RESULT_SUCCESS };
        teams.teamList.Add(new() { orderId = 1, isFightTeam = Team.IS_FIGHT_TEAM.FIGHT_TEAM_NONE });
        _getReplies = message => message switch
        {
            { getTeamList: not null } => [new() { getTeamListReply = teams }],
            { setTeam: not null } => [new() { setTeamReply = new() { result = RESULT.RESULT_FAIL } }],
            _ => [],
        };
        PlayerContext.Instance.GetTeamList();
        // The test never sends a team itself. The client does so after receiving the list, and the
        // refusal must not make it try again during the step below.
        WaitUntil(() => _requests.Contains("setTeam"));
        _app.Step(5);
        Assert.Equal(["getTeamList", "setTeam"], _requests);
    }

    [Fact]
    public void Reply_to_an_older_change_does_not_overwrite_a_newer_team()
    {
        ServerMessage saved = new() { setTeamReply = new() { result = RESULT.RESULT_SUCCESS } };
        // The only reply arrives once both changes have been sent. Applying the older change at
        // that point would set the formation back from 5 to 3.
        _getReplies = _ => _requests.Count == 2 ? [saved] : [];
        int replies = 0;
        MessagePublisher.Instance.Subscribe<SetTeamReply>(_ => replies++);

        FormationModel teams = PlayerContext.Instance.formationModel;
        foreach (int stance in (int[])[3, 5])
        {
            teams.UpdateFormationNum(stance);
            // Despite its name, this sends the current team to the server.
            PlayerContext.Instance.SetTeamReply();
        }
        WaitUntil(() => replies == 1);
        Assert.Equal(5, teams.GetCurrFormationData().EmbattleID);
    }

    public static TheoryData<string, ServerMessage> AnyMessages => new()
    {
        { "news", new() { notification = new() } },
        { "a forced update", new() { needForceUpdate = 1, version = "9.0.0", buyItemReply = new() } },
    };

    [Theory]
    [MemberData(nameof(AnyMessages))]
    public void Any_message_from_the_server_ends_the_wait_for_a_reply(string description, ServerMessage message)
    {
        GateKeeper.AppVersion = "1.0.0";
        _getReplies = _ => [message];
        Buy();
        _app.Step(30);
        // Reset before the assertion, because a failure throws and would leave the static value to
        // later tests.
        GateKeeper.AppVersion = "";
        Assert.True(_events.Count == 0, $"{description}: {string.Join(", ", _events)}");
    }

    [Fact]
    public void Repeating_a_request_starts_the_wait_for_its_reply_again()
    {
        _getReplies = message => message.getChatChannelLogs != null ? [NoChatMessages] : [];
        RequestChat();
        Buy();
        _app.Step(30);
        // The chat reply has ended the wait, so 30 seconds pass without "late". Repeating the
        // purchase starts the wait again, and the warning follows within 4 seconds.
        Assert.Equal((2, 0), (_requests.Count, _events.Count));

        Buy();
        _app.Step(4);
        Assert.Equal(["late"], _events);
    }

    [Fact]
    public void Request_that_blocks_the_player_waits_for_its_own_reply()
    {
        _getReplies = message => message.getChatChannelLogs != null ? [NoChatMessages] : [];
        Net.Send<GetBattleSeedReply>(
            new ClientMessage { getBattleSeed = new() }, _ => _events.Add("fight"), result => _events.Add($"{result}"));

        // A chat reply arrives every second, but unlike with a purchase, it doesn't end this wait.
        // By the end, the client has given three warnings and the final timeout.
        for (int seconds = 0; seconds < 14; seconds++) ChatForASecond();
        Assert.Equal(["late", "late", "late", "too late"], _events);

        for (int i = 0; i < 2; i++)
        {
            Net.ReTryConnect4User();
            ChatForASecond();
        }
        Assert.Equal("RESULT_NONE", _events[^1]);

        void ChatForASecond()
        {
            int previousCount = _chatReplies;
            RequestChat(lastMessage: previousCount);
            WaitUntil(() => _chatReplies > previousCount);
            _app.Step(0.9);
        }
    }

    [Fact]
    public void Losing_the_connection_starts_the_wait_for_a_reply_again()
    {
        _getReplies = message => message.getChatChannelLogs != null ? [NoChatMessages] : [];
        Buy();
        RequestChat();
        _app.Step(5);
        Assert.Equal((2, 0), (_requests.Count, _events.Count));

        // The chat reply had ended the wait for the purchase. Without a connection it starts over,
        // so "late" appears once during the next step.
        _server.Dispose();
        _app.Step(5);
        Assert.Equal(["late"], _events);
    }

    [Fact]
    public void Reconnecting_ends_the_wait_for_a_request_that_the_server_never_answers()
    {
        Sell();
        _app.Step(14);
        Assert.Equal("too late", _events[^1]);

        // Removes the reports of the first wait. The sale is sent again after reconnecting, but
        // the client doesn't start a second wait for it.
        _events.Clear();
        Net.ReTryConnect4User();
        WaitUntil(() => _requests.Count == 2);
        _app.Step(30);
        Assert.Empty(_events);
    }

    /// <summary>
    /// If a request is sent again, the server only recognizes it if no other request has arrived since. A chat request after a
    /// purchase would therefore cause the server to process the purchase twice.
    /// </summary>
    [Fact]
    public void Chat_is_not_requested_after_a_purchase_on_a_dead_connection()
    {
        _getReplies = message => message.getChatChannelLogs != null ? [NoChatMessages] : [];
        PlayerContext.UserBase.UpdateUserData(new User { chatRefreshTime = 5 });
        PlayerContext.Instance.chatModel.StartUpdateChatMessage(isAlliance: false);
        WaitUntil(() => _chatReplies == 2);

        // The server still reads requests but ignores pings. The step of 9 exceeds the refresh
        // time of 5, yet the expected list has no chat request between the two copies of the
        // purchase. Polling resumes only after the purchase has been repeated.
        _server.AnswersPings = false;
        Buy();
        _app.Step(9);
        Net.ReTryConnect4User();
        WaitUntil(() => _chatReplies == 3);
        Assert.Equal(["getChatChannelLogs", "getChatChannelLogs", "buyItem", "buyItem", "getChatChannelLogs"], _requests);
    }

    private static void RequestChat(int room = 0, int lastMessage = 0) =>
        Net.SendProtobufMessage(new ClientMessage { getChatChannelLogs = new() { channelId = room, messageId = lastMessage } });

    /// <summary>
    /// On failure, the event is the name of the result, such as RESULT_NONE for a canceled request
    /// or RESULT_FAIL for a refused one.
    /// </summary>
    private void Sell() => Net.Send<SellItemReply>(
        new ClientMessage { sellItem = new() }, _ => _events.Add("sold"), result => _events.Add($"{result}"));

    /// <summary>
    /// Names the item in the event, which shows to which of several sales a reply was assigned.
    /// </summary>
    private void Sell(int item) => Net.Send<SellItemReply>(
        new ClientMessage { sellItem = new() { itemId = item } },
        _ => _events.Add($"sold {item}"),
        _ => _events.Add($"refused {item}"));

    private void Buy() => Net.Send<BuyItemReply>(
        new ClientMessage { buyItem = new() }, _ => _events.Add("bought"), result => _events.Add($"{result}"));

    private void WaitUntil(Func<bool> condition) => _app.WaitUntil(condition);

    /// <summary>Lets the server answer after each frame, so that the speed of the computer doesn't matter.</summary>
    private void RunServer()
    {
        bool isConnecting = !Net.Connected && Net.MustWaitForServer;
        // Blocks between two frames until the connection attempt is over, so the number of frames
        // doesn't depend on how long it takes.
        if (isConnecting) Assert.True(SpinWait.SpinUntil(() => !Net.MustWaitForServer, TimeSpan.FromSeconds(30)));

        // Data may take a moment to arrive, even on the same computer.
        SpinWait.SpinUntil(() => _server.Process() || !Net.IsAwaitingReply, millisecondsTimeout: 2);
    }
}
