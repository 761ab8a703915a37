/*
 * Runs a dispatcher against a saved game in a temporary folder, which Dispose deletes. A restart
 * creates a new session but keeps the folder and the clock, so only the saved file carries the
 * player over.
 */
using Client;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>A new player under the rules of the local server, without a connection.</summary>
internal sealed class ServedPlayer : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private Dispatcher _server;

    public ServedPlayer() => _server = Start();

    public ServerClock Clock { get; } = new(new Clock(HeadlessApp.Noon));

    public void Restart() => _server = Start();

    public ServerMessage Answer(ClientMessage message) => _server.Answer(message);

    public void Edit(Action<GameSession> change) => _server.Edit(change);

    /// <summary>
    /// Edit returns nothing, so the lambda hands the result out through a captured variable.
    /// </summary>
    public int Ask(Func<GameSession, int> question)
    {
        int answer = 0;
        Edit(game => answer = question(game));
        return answer;
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private Dispatcher Start() => new(
        RuleBook.OfAllDomains(), new GameSession(new ConfigDataMgr(), Clock, new Random(1)), new SaveFile(Path.Combine(_folder, "player.json")));
}
