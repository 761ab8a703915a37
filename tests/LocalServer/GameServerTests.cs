/*
 * Runs a real GameServer against a save file in a temporary folder and talks to it over TCP on the
 * loopback address. xUnit creates a new instance of the class for each test case, so tests share
 * neither server, port nor folder. The constructor logs in twice, which leaves one replaced key
 * and one valid key. Most tests join raw packages into one byte sequence and pass it to
 * SendAndReceive, which opens its own connection; the others work on the save file and its lock.
 */
using System.Net.Sockets;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class GameServerTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly GameServer _server;
    private readonly string _oldKey, _key;

    public GameServerTests()
    {
        _server = new GameServer(SavePath);
        // The order matters: the second login replaces the first key, so only the later one is
        // accepted.
        _oldKey = _server.LogIn();
        _key = _server.LogIn();
    }

    private static byte[] Ping => PackagePing.EncodePackage("1000");
    private static byte[] PingReply => PackagePing.WriteReply();

    private string SavePath => Path.Combine(_folder, "player.json");

    /// <summary>The file that is written during a save. A folder with this name makes saving fail.</summary>
    private string TempPath => SavePath + ".new";

    public void Dispose()
    {
        // The server has to stop first, because until then it keeps the saved game locked and can
        // still write to the folder.
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Only_the_latest_session_key_is_accepted()
    {
        // An accepted connection stays open, so the expected length is what ends the reading here.
        Assert.Equal(PingReply, SendAndReceive([.. CreateLogin(_key), .. Ping], PingReply.Length));

        byte[] refusal = PackageProtobuf.WriteError(101);
        // No length is given, so this also checks that the server closes the connection after the
        // refusal.
        foreach (string wrongKey in (string[])[_oldKey, "", new string('0', 32)])
            Assert.Equal(refusal, SendAndReceive(CreateLogin(wrongKey)));
    }

    [Fact]
    public void Connection_is_closed_if_it_does_not_begin_with_a_login()
    {
        Assert.Empty(SendAndReceive(Ping));
        Assert.Empty(SendAndReceive("GET / HTTP/1.1\r\n\r\n"u8));
    }

    [Fact]
    public void Connection_is_closed_after_an_invalid_request()
    {
        // A lone 0xFF is an unfinished protobuf varint, so the body can't be parsed. The login
        // before it is valid and gets no reply of its own, hence the empty result.
        byte[] invalidRequest = PackageProtobuf.EncodePackage([0xFF], "", 0, _key);
        Assert.Empty(SendAndReceive([.. CreateLogin(_key), .. invalidRequest]));
    }

    [Fact]
    public void New_login_closes_the_previous_connection()
    {
        using Socket firstConnection = Connect();
        firstConnection.Send([.. CreateLogin(_key), .. Ping]);
        // Waiting for the reply ensures that the first connection is logged in before the second
        // one starts.
        Assert.Equal(PingReply.Length, firstConnection.Receive(new byte[100]));

        SendAndReceive([.. CreateLogin(_key), .. Ping], PingReply.Length);
        // This overload returns 0 for socket errors too, so a reset counts as closed. A timeout
        // would also give 0 and is ruled out by the next assertion.
        Assert.Equal(0, firstConnection.Receive(new byte[100], SocketFlags.None, out SocketError error));
        Assert.NotEqual(SocketError.TimedOut, error);
    }

    [Fact]
    public void Saved_game_can_only_be_used_by_one_server_at_a_time()
    {
        Assert.Throws<IOException>(() => new GameServer(SavePath));
        // Dispose runs again after the test, so a second call must be harmless.
        _server.Dispose();
        new GameServer(SavePath).Dispose();
    }

    [Fact]
    public void Server_that_fails_to_start_unlocks_the_saved_game()
    {
        string file = Path.Combine(_folder, "other.json");
        File.WriteAllText(file, """{ "Version": 1000 }""");
        Assert.Throws<InvalidDataException>(() => new GameServer(file));

        // If the failed constructor had kept its lock, the next server on this path would throw an
        // IOException.
        File.Delete(file);
        new GameServer(file).Dispose();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Failed_save_is_retried_after_a_while_or_when_the_server_stops(bool stopServer)
    {
        Directory.CreateDirectory(TempPath);
        _server.Edit(game => game.Save.User.nickname = "Astrid");
        var notices = new List<string>();
        // The list is checked right after subscribing, so a notice that is already pending must
        // reach the new handler during this call.
        _server.SubscribeToNotices(notices.Add);
        Assert.Equal(["SaveBlocked"], notices);

        Directory.Delete(TempPath);
        // Without the stop, only the server's own retry can create the file within the 30 seconds
        // below.
        if (stopServer) _server.Dispose();
        Assert.True(
            SpinWait.SpinUntil(() => File.Exists(SavePath), TimeSpan.FromSeconds(30)), "The player wasn't saved in time");
        Assert.Contains("Astrid", File.ReadAllText(SavePath));
    }

    private static byte[] CreateLogin(string sessionKey) => PackageLogin.EncodePackage("1", "1", sessionKey, "");

    /// <summary>
    /// Sends bytes and returns the reply. Stops at the expected length, or when the server closes the connection.
    /// </summary>
    private byte[] SendAndReceive(ReadOnlySpan<byte> bytes, int expectedLength = int.MaxValue)
    {
        using Socket socket = Connect();
        socket.Send(bytes);
        var received = new List<byte>();
        var buffer = new byte[1000];
        // TCP may split a reply over several reads. The last read can also bring more than
        // expected, and the surplus is kept so that comparisons fail.
        while (received.Count < expectedLength)
        {
            int count = socket.Receive(buffer);
            if (count == 0) break;

            received.AddRange(buffer[..count]);
        }
        return [.. received];
    }

    private Socket Connect()
    {
        // The timeout makes a silent server fail the test instead of blocking it forever.
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { ReceiveTimeout = 60_000 };
        socket.Connect("127.0.0.1", _server.Port);
        return socket;
    }
}
