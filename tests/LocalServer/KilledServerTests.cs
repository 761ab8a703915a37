using System.Diagnostics;
using System.Globalization;
using System.Net.Sockets;
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Kills the server's process again and again while the player sells books. Run <c>DEATHS=100 ./test --filter
/// KilledServerTests</c> to repeat it more often.
/// </summary>
[Trait("Category", "Slow")]
public sealed class KilledServerTests : IDisposable
{
    private const int Book = 1102, Longest = 400;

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
    public void Confirmed_sales_survive_a_crash_of_the_server()
    {
        int deaths = int.TryParse(Environment.GetEnvironmentVariable("DEATHS"), CultureInfo.InvariantCulture, out int many) ? many : 8;
        Item books = Books(game => game.GiveItem(Book, 1_000_000));
        int sold = 0;
        for (int death = 0; death < deaths; death++)
        {
            using Process server = Process.Start(new ProcessStartInfo(
                "dotnet", [typeof(KilledServerTests).Assembly.Location, SavePath])
            {
                RedirectStandardInput = true, RedirectStandardOutput = true,
            })!;
            string[] told = server.StandardOutput.ReadLine()!.Split(' ');
            using var end = new System.Threading.Timer(_ => server.Kill());
            int confirmed = Sell(books.instanceId, int.Parse(told[0], CultureInfo.InvariantCulture), told[1],
                begun: () => end.Change(Random.Shared.Next(Longest), Timeout.Infinite));
            server.Kill();
            server.WaitForExit();
            sold += confirmed;

            int left = Books(_ => { }).count;
            // The server may have saved the last sale without being able to confirm it.
            Assert.InRange(books.count - left, confirmed, confirmed + 1);
            books.count = left;
        }
        Assert.True(sold >= deaths, $"Only {sold} books were sold");
    }

    /// <summary>Sells books one by one until the connection breaks, and returns the number of confirmed sales.</summary>
    private static int Sell(int books, int port, string key, Action begun)
    {
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { ReceiveTimeout = 60_000 };
        var received = new ReceiveBuffer();
        int confirmed = 0;
        try
        {
            socket.Connect("127.0.0.1", port);
            socket.Send(PackageLogin.EncodePackage("1", "1", key, ""));
            while (true)
            {
                var request = new ClientMessage { sellItem = new() { itemId = books, itemNum = 1 } };
                socket.Send(PackageProtobuf.EncodePackage(ProtocolSerializer.Write(request), "", 0, key));
                Frame frame;
                while (!received.TryReadFrame(out frame))
                {
                    if (socket.Receive(received.GetMemory().Span) is not (> 0 and var count)) return confirmed;
                    received.Advance(count);
                }
                byte[] answer = frame.Command == PackageProtobuf.ReplyCmd
                    ? PackageProtobuf.DecodePackage(frame, key, out _)! : PackageProtobuf.DecodeZipPackage(frame, key)!;
                Assert.Equal(RESULT.RESULT_SUCCESS, ProtocolSerializer.Read<ServerMessage>(answer).sellItemReply?.result);
                if (++confirmed == 1) begun();
            }
        }
        catch (SocketException)
        {
            return confirmed;
        }
    }

    /// <summary>Starts another server with the same saved game, and returns the player's books.</summary>
    private Item Books(Action<GameSession> change)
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
