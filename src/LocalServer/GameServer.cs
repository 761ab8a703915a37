using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace VelkGame.LocalServer;

/// <summary>
/// The game server for one player. It uses the real protocol, but only accepts connections from the same computer. It keeps
/// running when the client restarts.
/// </summary>
public sealed class GameServer : IDisposable
{
    private static readonly TimeSpan SaveRetryInterval = TimeSpan.FromSeconds(2);

    private readonly GameSession _game;
    private readonly SaveFile _file;
    private readonly Dispatcher _dispatcher;
    private readonly Socket _listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    private readonly CancellationTokenSource _shutdown = new();
    private readonly Lock _lock = new();
    private readonly IDisposable _saveLock;
    private readonly ITimer _saveRetryTimer;
    private readonly List<string> _pendingNotices = [];
    private Action<string>? _showNotice;
    private string? _sessionKey;
    private ClientLink? _player;

    /// <summary>The latest updates, as long as they may not have reached the client, and the connection they were sent on.</summary>
    private (ClientLink Link, Server.ServerMessage Updates)? _unconfirmedUpdates;

    /// <summary>Starts the server. Throws an <see cref="IOException"/> if another program is using the same saved game.</summary>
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

    /// <summary>Starts a session and returns its key. Earlier keys become invalid.</summary>
    /// <param name="language">The player's language.</param>
    public string LogIn(string? language = null)
    {
        lock (_lock)
        {
            _game.Language = language ?? _game.Language;
            _dispatcher.ClearReplyCache();
            _unconfirmedUpdates = null;
            return _sessionKey = RandomNumberGenerator.GetHexString(32, lowercase: true);
        }
    }

    /// <summary>
    /// Changes the player's data without a request from the client, for tests and developers. The client only sees the change in
    /// later replies.
    /// </summary>
    public void Edit(Action<GameSession> change)
    {
        lock (_lock) _dispatcher.Edit(change);
    }

    /// <summary>
    /// Shows the player a message about the saved game. If nobody has subscribed to these messages yet, it's shown later.
    /// </summary>
    /// <param name="textKey">Key of the text.</param>
    public void NotifyPlayer(string textKey)
    {
        lock (_lock)
        {
            if (_showNotice == null) _pendingNotices.Add(textKey);
            else _showNotice(textKey);
        }
    }

    /// <summary>Subscribes to messages for the player. Messages that are already waiting are delivered at once.</summary>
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
        if (_shutdown.IsCancellationRequested) return;
        _shutdown.Cancel();
        _listener.Dispose();
        _saveRetryTimer.Dispose();
        // If a request is being processed, wait until it's finished and the player has been saved.
        lock (_lock) _player = null;
        RetrySave();
        _saveLock.Dispose();
    }

    /// <summary>Replaces the player's connection. Returns false if the session key is wrong.</summary>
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

    /// <summary>
    /// Processes a message from the client. If the client has opened a newer connection, the message is ignored, because the
    /// client repeats it on the new connection.
    /// </summary>
    internal Server.ServerMessage HandleMessage(ClientLink link, Client.ClientMessage message)
    {
        lock (_lock)
        {
            if (link != _player) throw new OperationCanceledException();
            Server.ServerMessage reply = _dispatcher.HandleMessage(message);
            // Tests can change replies.
            if (Faults.EditReply is not { } editReply) return reply;

            // The reply contains objects from the saved game, so edit a copy.
            reply = ProtocolSerializer.Clone(reply);
            editReply(reply);
            return reply;
        }
    }

    /// <summary>
    /// Returns the changes that the passing of time has caused since the last message, or null if there are none.
    /// </summary>
    internal Server.ServerMessage? GetUpdates(ClientLink link)
    {
        lock (_lock)
        {
            if (link != _player) return null;

            Server.ServerMessage? updates = _dispatcher.GetUpdates();
            if (updates != null) _unconfirmedUpdates = (link, updates);
            return updates;
        }
    }

    /// <summary>
    /// Returns updates that were lost with the previous connection, or null if there are none. Call this for each message from
    /// the client: if it's from the same connection as the updates, they count as received.
    /// </summary>
    internal Server.ServerMessage? TakeLostUpdates(ClientLink link)
    {
        lock (_lock)
        {
            if (link != _player || _unconfirmedUpdates is not { } latest) return null;

            _unconfirmedUpdates = null;
            return latest.Link == link ? null : latest.Updates;
        }
    }

    private void RetrySave()
    {
        lock (_lock) _file.RetryWrite();
    }

    private async Task AcceptConnections()
    {
        while (!_shutdown.IsCancellationRequested)
        {
            try
            {
                Socket socket = await _listener.AcceptAsync(_shutdown.Token);
                _ = new ClientLink(this, socket).Run(_shutdown.Token);
            }
            catch (Exception e) when (e is SocketException or OperationCanceledException or ObjectDisposedException)
            {
                // The client may have disconnected before it was accepted.
                if (!_shutdown.IsCancellationRequested)
                    Debug.LogWarning($"The local server couldn't accept a connection: {e.Message}");
                // Pause, so that repeated failures don't cause a high processor load.
                await Task.Delay(50);
            }
        }
    }
}
