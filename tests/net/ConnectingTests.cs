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
        Net.OnExpectPackageTimeout += () => _events.Add("late");
        Net.OnWaitConnectTimeOut += () => _events.Add("too late");
        Net.OnConnect += (_, _) => _events.Add("connected");
        Net.OnDisconnect += (code, _) => _events.Add($"{code}");
        MessagePublisher.Instance.Subscribe<Server.Notification>(push => _events.Add($"push {push.dailyTask}"));
    }

    private static NetworkManager Net => NetworkManager.Instance;

    public void Dispose()
    {
        Singleton.Destroy(false);
        _app.Dispose();
    }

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

    private static string NotificationFrame => Convert.ToHexString(PackageProtobuf.WriteReply([0xA2, 0x06, 2, 8, 14], "0123456789abcdef"));

    [Theory]
    [MemberData(nameof(ServerData))]
    public void Connection_ends_with_the_right_code(string hex, string end)
    {
        using ScriptedServer server = StartServer(Convert.FromHexString(hex.Replace(" ", "")));
        Connect(server.Port);
        _app.StepUntil(() => _events.Count > end.Count(c => c == ',') + 1);
        Assert.Equal("connected, " + end, string.Join(", ", _events));
    }

    [Fact]
    public void Server_that_closes_every_connection_is_contacted_less_and_less_often()
    {
        using ScriptedServer server = StartServer([], closes: true);
        Connect(server.Port);
        _app.Step(60);
        Assert.InRange(server.Connections, 1, 18);
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1)]
    [InlineData(99, 1)]
    [InlineData(100, 1)]
    [InlineData(101, 1)]
    [InlineData(7, 5)]
    public void Client_only_reconnects_if_the_server_has_not_ended_the_session(int code, int leastConnections)
    {
        using ScriptedServer server = StartServer(PackageProtobuf.WriteError(code));
        Connect(server.Port);
        _app.StepUntil(() => server.Connections >= leastConnections);
        _app.Step(60);
        Net.SendProtobufMessage(new Client.ClientMessage { getItemList = new() });
        Net.ReTryConnect4User();
        _app.Step(1);
        Assert.InRange(server.Connections, leastConnections, leastConnections == 1 ? 1 : 20);
    }

    [Fact]
    public void Proxies_that_do_not_work_are_skipped()
    {
        using ScriptedServer server = StartServer([]);
        var failed = new List<string>();
        Net.OnConnectFailed += failed.Add;
        // This port is in use, but doesn't accept connections.
        using var closed = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        closed.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        int dead = ((IPEndPoint)closed.LocalEndPoint!).Port;
        PlayerContext.ServerSetting.Address = "127.0.0.1";
        PlayerContext.ServerSetting.Port = dead;
        PlayerContext.ServerSetting.ProxyList =
        [
            .. Enumerable.Repeat(new ProxyData { Ip = "127.0.0.1", Port = $"{dead}" }, 4),
            new() { Ip = "nonsense", Port = "1" }, new() { Ip = "127.0.0.1", Port = $"{server.Port}" },
        ];
        Connect(dead);
        _app.StepUntil(() => Net.Connected, timeout: 6);
        PlayerContext.ServerSetting.ProxyList = null;

        Assert.Equal(server.Port, PlayerContext.ServerSetting.Port);
        Assert.Equal($"ProxyConnectFirst_127.0.0.1_{dead}_1", failed[0]);
    }

    /// <summary>Starts a server. Each frame waits until it has served all clients that have connected.</summary>
    private ScriptedServer StartServer(byte[] sends, bool closes = false)
    {
        var server = new ScriptedServer(sends, closes);
        _app.Stepped += () => Assert.True(SpinWait.SpinUntil(
            () => (Net.Connected || !Net.MustWaitForServer) && server.Connections >= _events.Count("connected".Equals),
            TimeSpan.FromSeconds(30)));
        return server;
    }

    private static void Connect(int port)
    {
        Net.Init("127.0.0.1", port);
        Net.Connect();
    }
}
