using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>A new player on the server, without a client or a connection. For tests of request handlers.</summary>
internal sealed class ServerGame : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private Dispatcher _server;

    public ServerGame() => _server = StartServer();

    public ServerClock Clock { get; } = new(new Clock(HeadlessApp.Noon));

    /// <summary>Starts the server again with the saved game.</summary>
    public void Restart() => _server = StartServer();

    /// <summary>Sends a message and returns the reply.</summary>
    public ServerMessage Send(ClientMessage message) => _server.HandleMessage(message);

    public void Edit(Action<GameSession> change) => _server.Edit(change);

    /// <summary>Returns something from the game session.</summary>
    public T Get<T>(Func<GameSession, T> getValue)
    {
        T value = default!;
        Edit(game => value = getValue(game));
        return value;
    }

    /// <summary>
    /// Sends a request and returns what the player has spent and received, in the format of the tables: "1;-50|1301;2".
    /// </summary>
    public string SendAndGetChanges(ClientMessage request, out ServerMessage reply)
    {
        IntInt[] before = GetPossessions();
        reply = Send(request);
        IntInt[] after = GetPossessions();
        return FormatItems([.. after, .. before.Select(owned => new IntInt(owned.m_Key, -owned.m_Value))]);
    }

    public string SendAndGetChanges(ClientMessage request) => SendAndGetChanges(request, out _);

    /// <summary>Combines items of the same kind and formats them like the cells of the tables.</summary>
    public static string FormatItems(IEnumerable<IntInt> items) => string.Join('|',
        from item in items
        group item.m_Value by item.m_Key into kind
        where kind.Sum() != 0
        orderby kind.Key
        select $"{kind.Key};{kind.Sum()}");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>Returns all currencies, items, heroes and soldiers.</summary>
    private IntInt[] GetPossessions() => Get<IntInt[]>(game =>
    [
        .. Enum.GetValues<CURRENCY_TYPE>().Select(currency => new IntInt((int)currency, game.Amount(currency))),
        .. game.Save.Items.Select(item => new IntInt(item.configId, item.count)),
        .. game.Save.Heroes.Select(hero => new IntInt(hero.mHeroId, 1)),
        .. game.Save.Soldiers.Select(soldier => new IntInt(soldier.mWarriorId, 1)),
    ]);

    private Dispatcher StartServer()
    {
        var session = new GameSession(new ConfigDataMgr(), Clock, new Random(1));
        return new Dispatcher(RuleBook.CreateWithAllDomains(), session, new SaveFile(Path.Combine(_folder, "player.json")));
    }
}
