using System.Net.Sockets;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class GameServerTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly GameServer _server;
    private readonly string _key;

    public GameServerTests()
    {
        _server = new GameServer(Path.Combine(_folder, "player.json"));
        _server.LogIn();
        _key = _server.LogIn();
    }

    private byte[] GoodLogin => PackageLogin.EncodePackage("1", "1", _key, "");

    public void Dispose()
    {
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Only_the_latest_session_key_is_accepted()
    {
        byte[] refusal = PackageProtobuf.WriteError(101);
        Assert.Equal(refusal, Talk(PackageLogin.EncodePackage("1", "1", "", "")));
        Assert.Equal(refusal, Talk(PackageLogin.EncodePackage("1", "1", new string('0', 32), "")));
        Assert.Empty(Talk(PackagePing.EncodePackage("1000")));
        Assert.Empty(Talk("GET / HTTP/1.1\r\n\r\n"u8));
        Assert.Empty(Talk([.. GoodLogin, .. PackageProtobuf.EncodePackage([0xFF], "", 0, _key)]));
        Assert.Equal(PackagePing.WriteReply(), Talk([.. GoodLogin, .. PackagePing.EncodePackage("1000")], answer: 8));
    }

    [Fact]
    public void Saved_game_can_only_be_used_by_one_server_at_a_time()
    {
        string file = Path.Combine(_folder, "player.json");
        Assert.Throws<IOException>(() => new GameServer(file));
        _server.Dispose();
        new GameServer(file).Dispose();
    }

    /// <summary>A folder with the name of the temporary file makes saving fail.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Failed_save_is_repeated_later_or_when_the_server_stops(bool atTheEnd)
    {
        string file = Path.Combine(_folder, "player.json");
        Directory.CreateDirectory(file + ".new");
        var told = new List<string>();
        _server.Edit(game => game.Save.User.nickname = "Astrid");
        _server.SubscribeToNotices(told.Add);
        Assert.Equal(["SaveBlocked"], told);

        Directory.Delete(file + ".new");
        if (atTheEnd) _server.Dispose();
        Assert.True(SpinWait.SpinUntil(() => File.Exists(file), TimeSpan.FromSeconds(30)));
        Assert.Contains("Astrid", File.ReadAllText(file));
    }

    [Fact]
    public void Server_that_fails_to_start_unlocks_the_saved_game()
    {
        string file = Path.Combine(_folder, "other.json");
        File.WriteAllText(file, """{ "Version": 1000 }""");
        Assert.Throws<InvalidDataException>(() => new GameServer(file));
        File.Delete(file);
        new GameServer(file).Dispose();
    }

    [Fact]
    public void New_login_closes_the_previous_connection()
    {
        using Socket first = Connect();
        first.Send([.. GoodLogin, .. PackagePing.EncodePackage("1000")]);
        Assert.Equal(8, first.Receive(new byte[100]));
        Talk([.. GoodLogin, .. PackagePing.EncodePackage("1000")], answer: 8);
        Assert.Equal(0, first.Receive(new byte[100], SocketFlags.None, out SocketError end));
        Assert.NotEqual(SocketError.TimedOut, end);
    }

    /// <summary>
    /// Sends bytes and returns the reply. Stops at the expected length, or when the server closes the connection.
    /// </summary>
    private byte[] Talk(ReadOnlySpan<byte> bytes, int answer = int.MaxValue)
    {
        using Socket socket = Connect();
        socket.Send(bytes);
        var received = new List<byte>();
        var buffer = new byte[1000];
        while (received.Count < answer && socket.Receive(buffer) is var count and > 0) received.AddRange(buffer[..count]);
        return [.. received];
    }

    private Socket Connect()
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { ReceiveTimeout = 60_000 };
        socket.Connect("127.0.0.1", _server.Port);
        return socket;
    }
}
