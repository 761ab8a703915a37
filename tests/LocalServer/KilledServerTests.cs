using System.Diagnostics;
using System.Globalization;
using System.Net.Sockets;
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Kills the server's process again and again while the player sells books. Run
/// <c>DEATHS=100 ./test --filter KilledServerTests</c> to repeat it more often.
/// </summary>
[Trait("Category", "Slow")]
public sealed class KilledServerTests : IDisposable
{
    private const int Book = 1102;
    private const int MaxMillisecondsToLive = 400;

    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;

    private string SavePath => Path.Combine(_folder, "player.json");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>
    /// Starts a server for a saved game and prints its port and a session key. This runs when the test library is started as a
    /// program.
    /// </summary>
    private static void Main(string[] arguments)
    {
        var server = new GameServer(arguments[0]);
        Console.WriteLine($"{server.Port} {server.LogIn()}");
        Console.In.ReadToEnd();
        GC.KeepAlive(server);
    }

    [Fact]
    public void Confirmed_sales_survive_a_server_crash()
    {
        bool isCountSet = int.TryParse(
            Environment.GetEnvironmentVariable("DEATHS"), CultureInfo.InvariantCulture, out int deaths);
        if (!isCountSet) deaths = 8;

        Item books = GetBooks(game => game.GiveItem(Book, 1_000_000));
        int totalConfirmed = 0;
        for (int death = 0; death < deaths; death++)
        {
            int confirmed = SellBooksUntilKilled(books.instanceId);
            totalConfirmed += confirmed;

            int booksLeft = GetBooks(_ => { }).count;
            // The server may have saved the last sale without being able to confirm it.
            Assert.InRange(books.count - booksLeft, confirmed, confirmed + 1);
            books.count = booksLeft;
        }
        Assert.True(totalConfirmed >= deaths, $"Only {totalConfirmed} books were sold");
    }

    /// <summary>
    /// Starts a server in a process of its own and kills it while the player sells books. Returns the number of confirmed sales.
    /// </summary>
    private int SellBooksUntilKilled(int booksId)
    {
        string[] arguments = [typeof(KilledServerTests).Assembly.Location, SavePath];
        var startInfo = new ProcessStartInfo("dotnet", arguments) { RedirectStandardInput = true, RedirectStandardOutput = true };
        using Process server = Process.Start(startInfo)!;
        string[] output = server.StandardOutput.ReadLine()!.Split(' ');
        int port = int.Parse(output[0], CultureInfo.InvariantCulture);
        string sessionKey = output[1];

        using var killTimer = new System.Threading.Timer(_ => server.Kill());
        int confirmed = SellBooks(
            booksId, port, sessionKey,
            onFirstSale: () => killTimer.Change(Random.Shared.Next(MaxMillisecondsToLive), Timeout.Infinite));
        server.Kill();
        server.WaitForExit();
        return confirmed;
    }

    /// <summary>Sells books one by one until the connection breaks, and returns the number of confirmed sales.</summary>
    private static int SellBooks(int booksId, int port, string sessionKey, Action onFirstSale)
    {
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        socket.ReceiveTimeout = 60_000;
        var received = new ReceiveBuffer();
        int confirmed = 0;
        try
        {
            socket.Connect("127.0.0.1", port);
            socket.Send(PackageLogin.EncodePackage("1", "1", sessionKey, ""));
            while (true)
            {
                var request = new ClientMessage { sellItem = new() { itemId = booksId, itemNum = 1 } };
                socket.Send(PackageProtobuf.EncodePackage(ProtocolSerializer.Write(request), "", 0, sessionKey));
                if (!TryReceive(socket, received, out Frame frame)) return confirmed;

                byte[] reply = frame.Command == PackageProtobuf.ReplyCmd
                    ? PackageProtobuf.DecodePackage(frame, sessionKey, out _)!
                    : PackageProtobuf.DecodeZipPackage(frame, sessionKey)!;
                Assert.Equal(RESULT.RESULT_SUCCESS, ProtocolSerializer.Read<ServerMessage>(reply).sellItemReply?.result);
                confirmed++;
                if (confirmed == 1) onFirstSale();
            }
        }
        catch (SocketException)
        {
            return confirmed;
        }
    }

    /// <summary>Waits for a whole frame. Returns false if the connection was closed.</summary>
    private static bool TryReceive(Socket socket, ReceiveBuffer received, out Frame frame)
    {
        while (!received.TryReadFrame(out frame))
        {
            int count = socket.Receive(received.GetMemory().Span);
            if (count <= 0) return false;

            received.Advance(count);
        }
        return true;
    }

    /// <summary>Starts another server with the same saved game, changes the player, and returns the player's books.</summary>
    private Item GetBooks(Action<GameSession> change)
    {
        using var server = new GameServer(SavePath);
        Item? books = null;
        server.Edit(game =>
        {
            change(game);
            books = game.Save.Items.Find(item => item.configId == Book);
        });
        return new Item { instanceId = books!.instanceId, count = books.count };
    }
}
