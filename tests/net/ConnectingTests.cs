/*
 * Runs the client against a scripted server that sends fixed bytes and may close the connection,
 * and checks how the client reports errors, reconnects and switches proxies. The constructor turns
 * network events into strings in _events, which the tests compare or count. A test starts its
 * server first, because that also makes every frame wait for the server, then connects and steps
 * the game. Time is counted in game seconds, so a minute of retries doesn't need a real minute.
 */
using System.Net;
using System.Net.Sockets;

namespace VelkGame.Tests;

/// <summary>Servers that end the connection, send invalid data or don't exist.</summary>
[Collection("Game")]
public sealed class ConnectingTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _events = [];

    public ConnectingTests()
    {
        _app.Step(20);
        Net.CryptKey = "0123456789abcdefXYZ";
        // Timeouts are recorded too, so one that occurs unexpectedly makes the comparison of
        // events fail.
        Net.OnExpectPackageTimeout += () => _events.Add("late");
        Net.OnWaitConnectTimeOut += () => _events.Add("too late");
        Net.OnConnect += (_, _) => _events.Add("connected");
        Net.OnDisconnect += (code, _) => _events.Add($"{code}");
        MessagePublisher.Instance.Subscribe<Server.Notification>(push => _events.Add($"push {push.dailyTask}"));
    }

    private static NetworkManager Net => NetworkManager.Instance;

    public void Dispose()
    {
        // The singletons, including the NetworkManager with its handlers and retry state, are
        // discarded so that the next test starts with new ones.
        Singleton.Destroy(false);
        _app.Dispose();
    }

    /// <summary>
    /// Each row has the bytes that the server sends and the events expected after the first
    /// "connected". Events are separated by a comma and a space.
    /// </summary>
    public static TheoryData<string, string> ServerData => new()
    {
        { "07000000 2f000000", "1001" },
        { "01000001 2f000000", "1001" },
        { "0c000000 2f000000 65000000", "101" },
        { "10000000 2f000000 00000000 ffffffff", "1001" },
        { "10000000 2f000000 00000000 00000080", "1001" },
        { "20000000 2f000000 00000000 10000000 00000000000000000000000000000000", "1001" },
        { "10000000 02000000 ffffff7f 00000000", "1001" },
        { "0c000000 19000000 05000000", "25" },
        { "08000000 01000000", "connected" },
        { "08000000 2e000000 08000000 63000000 0c000000 2f000000 07000000", "7" },
        // A complete message is processed even if it's followed by an error.
        { NotificationFrame + "0c000000 2f000000 07000000", "push 7, 7" },
    };

    /// <summary>
    /// The key consists of the first 16 characters of the CryptKey set in the constructor. The
    /// client can still read the frame because AES ignores the rest of a longer key.
    /// </summary>
    private static string NotificationFrame =>
        Convert.ToHexString(PackageProtobuf.WriteReply([0xA2, 0x06, 2, 8, 14], "0123456789abcdef"));

    [Theory]
    [MemberData(nameof(ServerData))]
    public void Disconnection_is_reported_with_the_code_of_its_cause(string hex, string expectedEvents)
    {
        using ScriptedServer server = StartServer(Convert.FromHexString(hex.Replace(" ", "")));
        Connect(server.Port);
        // The row "push 7, 7" becomes three events: "connected", "push 7" and "7". The row
        // "connected" expects a second connection without any reported disconnection in between.
        string[] events = ["connected", .. expectedEvents.Split(", ")];
        _app.StepUntil(() => _events.Count >= events.Length);
        Assert.Equal(events, _events);
    }

    [Fact]
    public void Server_that_closes_every_connection_is_contacted_less_and_less_often()
    {
        using ScriptedServer server = StartServer([], closes: true);
        Connect(server.Port);
        _app.Step(60);
        // At most 18 connections in 60 seconds means that the client waits more than 3 seconds
        // between attempts on average. The lower limit proves that it connected at all.
        Assert.InRange(server.Connections, 1, 18);
    }

    /// <summary>
    /// These codes end the session for good, unlike code 7 in the next test. Neither waiting, nor
    /// sending a request, nor a retry started by the player may open a second connection.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(99)]
    [InlineData(100)]
    [InlineData(101)]
    public void Client_does_not_reconnect_if_the_server_has_ended_the_session(int code)
    {
        using ScriptedServer server = StartServer(PackageProtobuf.WriteError(code));
        Connect(server.Port);
        _app.StepUntil(() => server.Connections == 1);
        _app.Step(60);
        Net.SendProtobufMessage(new Client.ClientMessage { getItemList = new() });
        Net.ReTryConnect4User();
        _app.Step(1);
        Assert.Equal(1, server.Connections);
    }

    [Fact]
    public void Client_reconnects_after_errors_that_do_not_end_the_session()
    {
        using ScriptedServer server = StartServer(PackageProtobuf.WriteError(7));
        Connect(server.Port);
        _app.Step(60);
        // The range corresponds to one attempt every 3 to 12 seconds on average, so the client
        // neither gives up nor floods the server.
        Assert.InRange(server.Connections, 5, 20);
    }

    [Fact]
    public void Proxies_that_cannot_be_reached_are_skipped()
    {
        using ScriptedServer server = StartServer([]);
        var failedAttempts = new List<string>();
        Net.OnConnectFailed += failedAttempts.Add;

        // This port is in use, but doesn't accept connections.
        using var closedSocket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        // Port 0 lets the system choose a free port. It stays reserved while the socket is bound,
        // so no other program can start listening there during the test.
        closedSocket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        int closedPort = ((IPEndPoint)closedSocket.LocalEndPoint!).Port;

        var closedProxy = new ProxyData { Ip = "127.0.0.1", Port = $"{closedPort}" };
        var invalidProxy = new ProxyData { Ip = "nonsense", Port = "1" };
        var workingProxy = new ProxyData { Ip = "127.0.0.1", Port = $"{server.Port}" };
        PlayerContext.ServerSetting.Address = "127.0.0.1";
        PlayerContext.ServerSetting.Port = closedPort;
        // The working proxy comes last, so the client has to get past repeated failures and an
        // address that can't be parsed before it succeeds.
        PlayerContext.ServerSetting.ProxyList =
            [closedProxy, closedProxy, closedProxy, closedProxy, invalidProxy, workingProxy];
        Connect(closedPort);
        _app.StepUntil(() => Net.Connected, timeout: 6);
        // The settings are static. The list is reset before the assertions so that a failing one
        // doesn't leave it behind for other tests.
        PlayerContext.ServerSetting.ProxyList = null;

        // The client stores the proxy that worked in the settings, replacing the closed port set
        // above.
        Assert.Equal(server.Port, PlayerContext.ServerSetting.Port);
        Assert.Equal($"ProxyConnectFirst_127.0.0.1_{closedPort}_1", failedAttempts[0]);
    }

    /// <summary>
    /// Starts a server. Each frame of the game waits until the server has served all clients that have connected.
    /// </summary>
    private ScriptedServer StartServer(byte[] data, bool closes = false)
    {
        var server = new ScriptedServer(data, closes);
        _app.Stepped += () => Assert.True(SpinWait.SpinUntil(IsServerReady, TimeSpan.FromSeconds(30)));
        return server;

        bool IsServerReady()
        {
            // A client that has given up or hasn't been started isn't waiting for anything, so the
            // frame may continue although there is no connection.
            bool isConnecting = !Net.Connected && Net.MustWaitForServer;
            // The client can notice a connection before the server has counted it. After two
            // "connected" events, the frame waits until the server has counted at least two.
            return !isConnecting && server.Connections >= _events.Count("connected".Equals);
        }
    }

    private static void Connect(int port)
    {
        Net.Init("127.0.0.1", port);
        Net.Connect();
    }
}
