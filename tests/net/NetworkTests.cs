using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>The client's connection to the local server, with and without problems.</summary>
[Collection("Game")]
public sealed class NetworkTests : IDisposable
{
    private const int Book = 1102;

    private readonly OnlineGame _game = new();
    private readonly List<string> _events = [];

    public NetworkTests()
    {
        Net.OnDisconnect += (code, _) => _events.Add($"disconnected {code}");
        Net.OnExpectPackageTimeout += () => _events.Add("late");
        Net.OnWaitConnectTimeOut += () => _events.Add("too late");
        Net.OnExpectPackageResume += () => _events.Add("resumed");
    }

    private static NetworkManager Net => NetworkManager.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Subscribers_are_notified_before_the_sender_gets_the_reply()
    {
        int drink = GetStackId(1121), book = GetStackId(Book);
        MessagePublisher.Instance.Subscribe<UpdateCurrencyReply>(_ => _events.Add("money"));
        Net.Send<SellItemReply>(CreateSale(book, 2), _ => _events.Add("sold"));
        Net.Send<SellItemReply>(CreateSale(drink, 1), _ => _events.Add("sold"), result => _events.Add($"{result}"));
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold more"));
        _game.WaitUntil(() => _events.Count == 5);
        Assert.Equal(["money", "sold", "FAIL_ITEM_EMPTY", "money", "sold more"], _events);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(13)]
    public void Replies_can_arrive_in_pieces(int bytesAtOnce)
    {
        _game.Server.Faults.MaxBytesPerSend = bytesAtOnce;
        Assert.NotEmpty(_game.Send<GetItemListReply>(new ClientMessage { getItemList = new() }).item!.item);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    [InlineData(60)]
    public void Requests_are_sent_again_after_a_lost_connection_but_only_processed_once(int bytesBeforeTheLoss)
    {
        int book = GetStackId(Book), held = GetCount(Book);
        _game.Server.Faults.DisconnectAfterBytes = bytesBeforeTheLoss;
        for (int i = 1; i <= 2; i++) Net.Send<SellItemReply>(CreateSale(book, i), _ => _events.Add("sold"));
        _game.WaitUntil(() => _events.Count == 3);
        // The code is 1002 if the server has closed the connection, or 1000 if it did so before reading everything.
        Assert.StartsWith("disconnected 100", _events[0]);
        Assert.Equal(["sold", "sold"], _events[1..]);
        Assert.Equal(held - 3, GetCount(Book));
    }

    [Fact]
    public void No_request_is_processed_twice_if_its_reply_is_lost()
    {
        _game.Server.Edit(game => game.SimulateProgress(30));
        int changes = 0;
        string before = State(), then = "";
        Net.OnDisconnect += (_, _) => then = State();
        foreach (IRecordField kind in Envelopes.Requests.Where(kind => kind.Type != typeof(Login)))
        {
            var message = new ClientMessage();
            kind.Set(message, Ones(kind.Type));
            _game.Server.Faults.DisconnectAfterBytes = 0;
            Net.SendProtobufMessage(message);
            _game.WaitUntil(() => _events.Count > 0);
            _game.Send<GetItemListReply>(new ClientMessage { getItemList = new() });
            Assert.True(then == State(), $"{kind.Name} was done twice");
            if (then != before) changes++;
            before = then;
            _events.Clear();
        }
        Assert.InRange(changes, 20, int.MaxValue);

        // Everything that the server saves, except for values that change by themselves.
        string State()
        {
            JsonNode state = null!;
            _game.Server.Edit(game => state = JsonSerializer.SerializeToNode(game.Save)!);
            foreach (string clock in (string[])["LastRegrowth", "SecondsPlayed", "LastSeen"]) state.AsObject().Remove(clock);
            return state.ToString();
        }

        static Record Ones(Type type)
        {
            var record = (Record)Activator.CreateInstance(type)!;
            foreach (PropertyInfo part in type.GetProperties())
                if (part.PropertyType == typeof(int)) part.SetValue(record, 1);
            return record;
        }
    }

    [Fact]
    public void Double_tap_sends_only_one_request()
    {
        int book = GetStackId(Book), held = GetCount(Book);
        for (int taps = 0; taps < 2; taps++) Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold"));
        Net.Send<SellItemReply>(CreateSale(book, 2), _ => _events.Add("sold two"));
        _game.WaitUntil(() => _events.Contains("sold two"));
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold again"));
        _game.WaitUntil(() => _events.Contains("sold again"));
        Assert.Equal(["sold", "sold two", "sold again"], _events);
        Assert.Equal(held - 4, GetCount(Book));
    }

    [Fact]
    public void Request_without_a_connection_is_sent_after_reconnecting()
    {
        Net.CloseConnection(NetworkManager.NET_ERROR_PROXY_ERROR);
        Assert.NotNull(_game.Send<GetItemListReply>(new ClientMessage { getItemList = new() }));
        Assert.Empty(_events);
    }

    [Fact]
    public void Client_reconnects_after_being_kicked_out()
    {
        _game.Server.Faults.KickOutReason = 2;
        Assert.NotNull(_game.Send<GetItemListReply>(new ClientMessage { getItemList = new() }));
        Assert.Empty(_events);
    }

    [Fact]
    public void Client_does_not_reconnect_after_the_final_kick_out_and_cancels_its_requests()
    {
        _game.Server.Faults.KickOutReason = 5;
        Net.Send<GetItemListReply>(new ClientMessage { getItemList = new() }, _ => { }, result => _events.Add($"{result}"));
        _game.WaitUntil(() => _events.Count == 2);
        _game.App.Step(20);
        Assert.Equal(["disconnected 25", "RESULT_NONE"], _events);
        Assert.False(Net.Connected);
    }

    [Fact]
    public void Player_is_notified_if_a_reply_is_late()
    {
        var answers = new TaskCompletionSource();
        _game.Server.Faults.BeforeSending = () => answers.Task;
        Net.SendProtobufMessage(new ClientMessage { getVigorPoint = new() });
        _game.App.Step(14);
        Assert.Empty(_events);

        Net.SendProtobufMessage(new ClientMessage { getItemList = new() });
        _game.App.Step(14);
        Assert.Equal(["late", "late", "late", "too late"], _events);

        _game.Server.Faults.BeforeSending = null;
        answers.SetResult();
        _game.WaitUntil(() => _events.Count == 5);
        Assert.Equal("resumed", _events[^1]);
    }

    [Fact]
    public void Dead_connection_is_replaced_but_a_slow_one_is_kept()
    {
        int connections = 0, answers = 0;
        Net.OnConnect += (_, _) => connections++;
        TaskCompletionSource slow = Silence();
        _game.App.Step(20);
        _game.Server.Faults.BeforeSending = null;
        slow.SetResult();
        _game.WaitUntil(() => answers == 1);
        Assert.Equal(0, connections);

        TaskCompletionSource dead = Silence();
        _game.WaitUntil(() => !Net.Connected);
        _game.Server.Faults.BeforeSending = null;
        _game.WaitUntil(() => answers == 2);
        Assert.Equal(1, connections);
        dead.SetResult();

        TaskCompletionSource Silence()
        {
            var silence = new TaskCompletionSource();
            _game.Server.Faults.BeforeSending = () => silence.Task;
            Net.Send<GetItemListReply>(new ClientMessage { getItemList = new() }, _ => answers++);
            return silence;
        }
    }

    [Fact]
    public void Server_keeps_its_state_when_the_client_restarts()
    {
        int held = GetCount(Book);
        _game.Send<SellItemReply>(CreateSale(GetStackId(Book), 1));
        Singleton.Destroy(false);
        _game.LogIn();
        Assert.Equal(held - 1, GetCount(Book));
    }

    private static ClientMessage CreateSale(int stack, int count) => new() { sellItem = new() { itemId = stack, itemNum = count } };

    private List<Item> GetItems() => _game.Send<GetItemListReply>(new ClientMessage { getItemList = new() }).item!.item;
    private int GetStackId(int item) => GetItems().Single(stack => stack.configId == item).instanceId;
    private int GetCount(int item) => GetItems().Single(stack => stack.configId == item).count;
}
