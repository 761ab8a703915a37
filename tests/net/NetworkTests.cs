/*
 * Logs a client in to a local server and checks that requests get exactly one effect and one reply
 * despite split data, lost connections, kick-outs and delays. The tests set a fault on the server,
 * send requests and run frames until the expected entries are in _events. GetItems and the helpers
 * based on it send requests of their own, so it matters whether they are called before or after a
 * fault is set. The tests detect repeated processing by comparing item counts or the server's
 * whole save.
 */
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
    /// <summary>
    /// This is a configuration ID, which is the same for all items of a kind. Sales need the
    /// instance ID of the player's stack, which GetStackId looks up.
    /// </summary>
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
        int drink = GetStackId(1121);
        int book = GetStackId(Book);
        MessagePublisher.Instance.Subscribe<UpdateCurrencyReply>(_ => _events.Add("money"));
        Net.Send<SellItemReply>(CreateSale(book, 2), _ => _events.Add("sold"));
        // The player can't sell this item, so only the failure callback runs: there is neither
        // "money" nor "sold". The three sales therefore cause 2 + 1 + 2 = 5 events.
        Net.Send<SellItemReply>(CreateSale(drink, 1), _ => _events.Add("sold"), result => _events.Add($"{result}"));
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold more"));
        _game.WaitUntil(() => _events.Count == 5);
        Assert.Equal(["money", "sold", "FAIL_ITEM_EMPTY", "money", "sold more"], _events);
    }

    /// <summary>
    /// With single bytes, even the header of a message arrives in several parts.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(13)]
    public void Replies_can_arrive_in_pieces(int bytesAtOnce)
    {
        _game.Server.Faults.MaxBytesPerSend = bytesAtOnce;
        Assert.NotEmpty(GetItems());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    [InlineData(60)]
    public void Requests_are_sent_again_after_a_lost_connection_but_only_processed_once(int bytesBeforeDisconnect)
    {
        // Both lookups need a working connection, so they come before the fault.
        int book = GetStackId(Book);
        int count = GetCount(Book);
        _game.Server.Faults.DisconnectAfterBytes = bytesBeforeDisconnect;
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold"));
        // The amount differs from the first sale because an identical request would be dropped
        // while the first is pending.
        Net.Send<SellItemReply>(CreateSale(book, 2), _ => _events.Add("sold"));
        _game.WaitUntil(() => _events.Count == 3);

        // The code is 1002 if the server has closed the connection, or 1000 if that happened before it had read everything.
        Assert.StartsWith("disconnected 100", _events[0]);
        Assert.Equal(["sold", "sold"], _events[1..]);
        // 1 + 2 books are sold. If the server processed a repeated request again, more would be
        // missing.
        Assert.Equal(count - 3, GetCount(Book));
    }

    [Fact]
    public void No_request_is_processed_twice_if_its_reply_is_lost()
    {
        // Progress gives the requests something to act on, so that more of them change the save.
        _game.Server.Edit(game => game.SimulateProgress(30));
        int effectiveRequests = 0;
        string previousSave = GetSave();
        string saveAfterRequest = "";
        // At this moment the server has processed the request once, and the client hasn't sent it
        // again yet. This save is the reference for the comparison below.
        Net.OnDisconnect += (_, _) => saveAfterRequest = GetSave();
        foreach (IRecordField request in Envelopes.Requests.Where(request => request.Type != typeof(Login)))
        {
            var message = new ClientMessage();
            request.Set(message, CreateRequest(request.Type));
            // The limit is set for every request because it only ends one connection. The reply is
            // lost before its first byte.
            _game.Server.Faults.DisconnectAfterBytes = 0;
            Net.SendProtobufMessage(message);
            _game.WaitUntil(() => _events.Count > 0);

            // GetItems sends another request. When it returns, the first request has been sent again, too.
            GetItems();
            Assert.True(GetSave() == saveAfterRequest, $"{request.Name} was processed twice");

            // A request that changes nothing would pass even if it were processed twice, so only
            // those with an effect are counted.
            if (saveAfterRequest != previousSave) effectiveRequests++;
            previousSave = saveAfterRequest;
            _events.Clear();
        }
        // If fewer than 20 requests had an effect, the comparisons would prove too little.
        Assert.InRange(effectiveRequests, 20, int.MaxValue);
    }

    [Fact]
    public void Double_tap_sends_only_one_request()
    {
        int book = GetStackId(Book);
        int count = GetCount(Book);
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold"));
        // This sale equals the pending one above, so it is dropped and its callback never runs.
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold"));
        Net.Send<SellItemReply>(CreateSale(book, 2), _ => _events.Add("sold two"));
        _game.WaitUntil(() => _events.Contains("sold two"));

        // Once the reply has arrived, the same request can be sent again.
        Net.Send<SellItemReply>(CreateSale(book, 1), _ => _events.Add("sold again"));
        _game.WaitUntil(() => _events.Contains("sold again"));
        Assert.Equal(["sold", "sold two", "sold again"], _events);
        // The sales that count are 1 + 2 + 1 = 4. The dropped one would have made it 5.
        Assert.Equal(count - 4, GetCount(Book));
    }

    [Fact]
    public void Request_without_a_connection_is_sent_after_reconnecting()
    {
        Net.CloseConnection(NetworkManager.NET_ERROR_PROXY_ERROR);
        Assert.NotEmpty(GetItems());
        // Closing the connection on the client's side isn't reported as a disconnection.
        Assert.Empty(_events);
    }

    [Fact]
    public void Client_reconnects_after_being_kicked_out()
    {
        // With this reason, the client reconnects without telling the player. Reason 5, used
        // further below, is permanent.
        _game.Server.Faults.KickOutReason = 2;
        Assert.NotEmpty(GetItems());
        Assert.Empty(_events);
    }

    [Fact]
    public void New_mail_arrives_even_if_the_connection_ends_when_the_server_sends_it()
    {
        // The list is fetched before subscribing, so that its reply isn't counted as new mail.
        _game.Send<GetMailListReply>(new ClientMessage { getMailList = new() });
        MessagePublisher.Instance.Subscribe<GetMailListReply>(_ => _events.Add("mail"));
        _game.Server.Edit(game => game.SendMail("welcome", [], "Eydis"));
        // The next ping gets a kick-out instead of the new mail, and the client reconnects.
        _game.Server.Faults.KickOutReason = 2;
        _game.App.Step(35);
        // The server clears the reason when it uses it, so null proves that the kick-out has
        // happened.
        Assert.Null(_game.Server.Faults.KickOutReason);

        _game.App.Step(65);
        Assert.Equal(["mail"], _events);
    }

    [Fact]
    public void Client_does_not_reconnect_after_being_kicked_out_permanently()
    {
        _game.Server.Faults.KickOutReason = 5;
        Net.Send<GetItemListReply>(new ClientMessage { getItemList = new() }, _ => { }, result => _events.Add($"{result}"));
        _game.WaitUntil(() => _events.Count == 2);
        _game.App.Step(20);
        // A permanent kick-out is reported, and the pending request ends with RESULT_NONE instead
        // of being left without an answer.
        Assert.Equal(["disconnected 25", "RESULT_NONE"], _events);
        Assert.False(Net.Connected);
    }

    [Fact]
    public void Player_is_notified_if_a_reply_is_late()
    {
        using (new ServerSilence(_game.Server))
        {
            // Vigor is updated in the background, so players aren't notified if this reply is late.
            Net.SendProtobufMessage(new ClientMessage { getVigorPoint = new() });
            _game.App.Step(14);
            Assert.Empty(_events);

            Net.SendProtobufMessage(new ClientMessage { getItemList = new() });
            _game.App.Step(14);
            // Within 14 seconds the client gives three warnings and then reports that the wait has
            // been too long. The earlier vigor request adds nothing.
            Assert.Equal(["late", "late", "late", "too late"], _events);
        }
        _game.WaitUntil(() => _events.Count == 5);
        Assert.Equal("resumed", _events[^1]);
    }

    [Fact]
    public void Client_does_not_reconnect_if_a_reply_takes_20_seconds()
    {
        bool hasReconnected = false, hasReply = false;
        // The game is already logged in, so any connection reported from here on is a new one.
        Net.OnConnect += (_, _) => hasReconnected = true;
        using (new ServerSilence(_game.Server))
        {
            Net.Send<GetItemListReply>(new ClientMessage { getItemList = new() }, _ => hasReply = true);
            _game.App.Step(20);
        }
        _game.WaitUntil(() => hasReply);
        Assert.False(hasReconnected);
    }

    [Fact]
    public void Dead_connection_is_replaced_and_the_request_is_sent_again()
    {
        int connections = 0;
        bool hasReply = false;
        Net.OnConnect += (_, _) => connections++;
        using (new ServerSilence(_game.Server))
        {
            Net.Send<GetItemListReply>(new ClientMessage { getItemList = new() }, _ => hasReply = true);
            // The client has to give up the connection by itself. This takes more than the 20
            // seconds that the previous test allows.
            _game.WaitUntil(() => !Net.Connected);
        }
        _game.WaitUntil(() => hasReply);
        Assert.Equal(1, connections);
    }

    [Fact]
    public void Server_keeps_its_state_when_the_client_restarts()
    {
        int count = GetCount(Book);
        _game.Send<SellItemReply>(CreateSale(GetStackId(Book), 1));
        // This discards the client's state, while the server belongs to _game and keeps running.
        Singleton.Destroy(false);
        _game.LogIn();
        Assert.Equal(count - 1, GetCount(Book));
    }

    private static ClientMessage CreateSale(int stackId, int count) =>
        new() { sellItem = new() { itemId = stackId, itemNum = count } };

    /// <summary>Creates a request in which all numbers are 1.</summary>
    private static Record CreateRequest(Type type)
    {
        var request = (Record)Activator.CreateInstance(type)!;
        // Properties of other types, such as text or nested records, keep their default values.
        foreach (PropertyInfo number in type.GetProperties().Where(property => property.PropertyType == typeof(int)))
            number.SetValue(request, 1);
        return request;
    }

    /// <summary>Returns everything that the server saves, except for values that change over time.</summary>
    private string GetSave()
    {
        JsonObject save = [];
        _game.Server.Edit(game => save = JsonSerializer.SerializeToNode(game.Save)!.AsObject());
        // Otherwise two saves would differ merely because time has passed between them.
        foreach (string time in (string[])["LastRegrowth", "SecondsPlayed", "LastSeen"]) save.Remove(time);
        return save.ToString();
    }

    /// <summary>
    /// The call runs the game until the reply has arrived, so it also serves to wait for requests
    /// that were sent earlier.
    /// </summary>
    private List<Item> GetItems() => _game.Send<GetItemListReply>(new ClientMessage { getItemList = new() }).item!.item;
    /// <summary>
    /// Single throws if the player has no stack of the item or more than one, so tests must not
    /// sell all of it.
    /// </summary>
    private int GetStackId(int item) => GetItems().Single(stack => stack.configId == item).instanceId;
    private int GetCount(int item) => GetItems().Single(stack => stack.configId == item).count;
}
