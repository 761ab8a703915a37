/*
 * Passes hand-made server messages to MessagePublisher and records which handlers run. The
 * constructor sets the client's versions and subscribes a recorder per message type, so that
 * _events shows the order of processing as well as any disconnection code.
 */
using Server;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class MessagePublisherTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _events = [];

    public MessagePublisherTests()
    {
        GateKeeper.AppVersion = "1.2.3";
        GateKeeper.GameVersion = "5.0.0";
        NetworkManager.Instance.OnDisconnect += (code, _) => _events.Add($"code {code}");
        RecordMessages<ErrorInfo>();
        RecordMessages<UpdateItemReply>();
        // This handler is registered ahead of the recorder for the same type, whose event shows
        // that a failure doesn't stop the others.
        MessagePublisher.Instance.Subscribe<LoginReply>(_ => throw new InvalidOperationException("a handler's fault"));
        RecordMessages<LoginReply>();
        RecordMessages<GetDailyDungeonReply>();
        RecordMessages<GetPushGiftReplay>();
    }

    public void Dispose()
    {
        Singleton.Destroy(false);
        // The versions are static and would otherwise affect later tests.
        GateKeeper.AppVersion = GateKeeper.GameVersion = "";
        _app.Dispose();
    }

    [Fact]
    public void Messages_are_processed_in_a_fixed_order_even_if_a_handler_fails()
    {
        // The fields are deliberately set in a different order from the one expected below.
        MessagePublisher.Instance.Distribute(new ServerMessage
        {
            getDailyDungeonReply = new(),
            getPushGiftReplay = new(),
            loginReply = new(),
            updateItemReply = new(),
            errorInfo = new(),
            serverTime = 1_000_000,
            serverTimeZone = "east",
        });
        Assert.Equal(["ErrorInfo", "UpdateItemReply", "LoginReply", "GetPushGiftReplay", "GetDailyDungeonReply"], _events);
        Assert.InRange(EngineUtil.GetServerTime(), 1_000_000, 1_000_010);
    }

    /// <summary>
    /// The client has versions 1.2.3 and 5.0.0. A newer program version gives code 3, even if the
    /// data is newer too, and newer data alone gives code 4. Older or malformed versions, or a
    /// needForceUpdate of 2, let the message through.
    /// </summary>
    [Theory]
    [InlineData(1, "1.3.0", "6.0.0", "code 3")]
    [InlineData(1, "1.2.3", "5.0.1", "code 4")]
    [InlineData(1, "0.9.9", "4.9.9", "LoginReply")]
    [InlineData(1, "2.0", "", "LoginReply")]
    [InlineData(1, "2.x.0", "5.0.0", "LoginReply")]
    [InlineData(2, "9.0.0", "9.0.0", "LoginReply")]
    public void Messages_are_ignored_if_the_server_requires_a_newer_client(
        int needForceUpdate, string version, string dataVersion, string expectedEvent)
    {
        MessagePublisher.Instance.Distribute(new ServerMessage
        {
            needForceUpdate = needForceUpdate,
            version = version,
            resVer = dataVersion,
            loginReply = new(),
        });
        Assert.Equal([expectedEvent], _events);
    }

    private void RecordMessages<T>() where T : Record => MessagePublisher.Instance.Subscribe<T>(_ => _events.Add(typeof(T).Name));
}
