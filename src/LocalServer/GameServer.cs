using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace VelkGame.LocalServer;

/// <summary>
/// The game server for one player. It speaks the real protocol, on the loopback address only, and lives beside the game: a client
/// that restarts finds it as it was.
/// </summary>
public sealed class GameServer : IDisposable
{
    private static readonly TimeSpan SaveRetryInterval = TimeSpan.FromSeconds(2);

    private readonly GameSession _game;
    private readonly SaveFile _file;
    private readonly Dispatcher _dispatcher;
    private readonly Socket _listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    private readonly CancellationTokenSource _end = new();
    private readonly Lock _lock = new();
    private readonly IDisposable _saveLock;
    private readonly ITimer _saveRetryTimer;
    private readonly List<string> _pendingNotices = [];
    private Action<string>? _showNotice;
    private string? _sessionKey;
    private ClientLink? _player;

    /// <summary>Throws an <see cref="IOException"/> if another program plays the same player.</summary>
    public GameServer(string saveFile, ConfigDataMgr? config = null, TimeProvider? time = null, Random? random = null)
    {
        Clock = new ServerClock(time ?? TimeProvider.System);
        _game = new GameSession(config ?? new ConfigDataMgr(), Clock, random);
        _file = new SaveFile(saveFile, NotifyPlayer);
        _saveLock = _file.LockFile();
        try
        {
            _dispatcher = new Dispatcher(RuleBook.CreateWithAllDomains(), _game, _file);
            _listener.Bind(new IPEndPoint(IPAddress.Loopback, 0));
            _listener.Listen();
        }
        catch
        {
            _saveLock.Dispose();
            throw;
        }
        _saveRetryTimer = TimeProvider.System.CreateTimer(_ => RetrySave(), null, SaveRetryInterval, SaveRetryInterval);
        _ = Task.Run(AcceptConnections);
    }

    public int Port => ((IPEndPoint)_listener.LocalEndPoint!).Port;
    public int PlayerId => _game.Save.User.userId;
    public ServerClock Clock { get; }
    public NetworkFaults Faults { get; } = new();

    /// <summary>Opens a session and gives its key, the only one that is accepted from now on.</summary>
    /// <param name="language">The language that the player reads.</param>
    public string LogIn(string? language = null)
    {
        lock (_lock)
        {
            _game.Language = language ?? _game.Language;
            _dispatcher.ClearReplyCache();
            return _sessionKey = RandomNumberGenerator.GetHexString(32, lowercase: true);
        }
    }

    /// <summary>Changes the player from outside, for tests and developers. The client hears of it when it asks.</summary>
    public void Edit(Action<GameSession> change)
    {
        lock (_lock) _dispatcher.Edit(change);
    }

    /// <summary>Tells the player something about the saved game, as a key of the texts; later, if nobody listens yet.</summary>
    public void NotifyPlayer(string textKey)
    {
        lock (_lock)
        {
            if (_showNotice == null) _pendingNotices.Add(textKey);
            else _showNotice(textKey);
        }
    }

    /// <summary>From now on this passes on what the player must know.</summary>
    public void SubscribeToNotices(Action<string> showNotice)
    {
        lock (_lock)
        {
            _showNotice = showNotice;
            _pendingNotices.ForEach(showNotice);
            _pendingNotices.Clear();
        }
    }

    public void Dispose()
    {
        if (_end.IsCancellationRequested) return;
        _end.Cancel();
        _listener.Dispose();
        _saveRetryTimer.Dispose();
        // A rule that still runs ends first, with the player saved.
        lock (_lock) _player = null;
        RetrySave();
        _saveLock.Dispose();
    }

    /// <summary>Makes a connection the player's, in place of an earlier one. False if it doesn't know the session key.</summary>
    internal bool TryConnect(ClientLink link, string sessionKey)
    {
        lock (_lock)
        {
            if (sessionKey != _sessionKey) return false;
            _player?.Close();
            _player = link;
            return true;
        }
    }

    /// <summary>Answers the player. What an earlier connection still holds isn't done: it comes again on the new one.</summary>
    internal Server.ServerMessage Handle(ClientLink link, Client.ClientMessage message)
    {
        lock (_lock)
        {
            if (link != _player) throw new OperationCanceledException();
            Server.ServerMessage answer = _dispatcher.Handle(message);
            if (Faults.EditReply is not { } omit) return answer;
            // The answer holds records of the saved game.
            answer = ProtocolSerializer.Clone(answer);
            omit(answer);
            return answer;
        }
    }

    /// <summary>What the player should know though he hasn't asked; null for nothing.</summary>
    internal Server.ServerMessage? GetUpdates(ClientLink link)
    {
        lock (_lock) return link == _player ? _dispatcher.GetUpdates() : null;
    }

    private void RetrySave()
    {
        lock (_lock) _file.RetryWrite();
    }

    private async Task AcceptConnections()
    {
        while (!_end.IsCancellationRequested)
        {
            try
            {
                _ = new ClientLink(this, await _listener.AcceptAsync(_end.Token)).Run(_end.Token);
            }
            catch (Exception e) when (e is SocketException or OperationCanceledException or ObjectDisposedException)
            {
                // A client may have gone before it was let in.
                if (!_end.IsCancellationRequested) Debug.LogWarning($"The local server missed a connection: {e.Message}");
                await Task.Delay(50);
            }
        }
    }
}
