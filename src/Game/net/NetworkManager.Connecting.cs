using System.Globalization;
using System.Net;
using System.Net.Sockets;

namespace VelkGame;

/// <summary>
/// Called when a connection has been established or has ended. The result is 0 for a new connection, or else the reason for its
/// end.
/// </summary>
public delegate void ConnectEventHandler(int result, string reason);

// Connects to the server, and reconnects whenever the connection is lost.
public sealed partial class NetworkManager
{
    // Reasons for the end of a connection. The server can send others.
    public const int NET_ERROR_SEND_EXCEPTION = 1000;
    public const int NET_ERROR_ILLEGAL_PACKAGE = 1001;
    public const int NET_ERROR_ZERO_BYTE = 1002;
    public const int NET_ERROR_PACKAGE_TIMEOUT = 1003;
    public const int NET_ERROR_PROXY_TIMEOUT = 1004;
    public const int NET_ERROR_FAIL_TO_CONNECT = 1005;
    public const int NET_ERROR_PROXY_ERROR = 1006;
    public const int NET_ERROR_ON_DESTROY = 1007;
    public const int NET_ERROR_ON_KICKOUT = 25;

    /// <summary>
    /// The server requires a newer application or newer data. Subscribers are notified as if the connection had ended, but it
    /// stays open.
    /// </summary>
    public const int NEWER_APP_VERSION = 3, NEWER_RESOURCE_VERSION = 4;

    private const int AttemptsPerRound = 9, MaxLoginRefusals = 2;
    private const double MaxSecondsBetweenAttempts = 5, PingInterval = 30;

    // After this many seconds without data from the server, the connection counts as lost. Even on the slowest connection that
    // can be established, a round trip takes only ten seconds.
    private const double MaxSilence = 25;

    /// <summary>The command that a proxy sends if it can't reach the server behind it.</summary>
    private const int ProxyErrorCommand = 1;

    // Without a limit, a server that never stops sending would freeze the game.
    private const int MaxReadsPerFrame = 64;

    private IPEndPoint? _server;
    private ConnectAttempt? _currentAttempt;
    private Connection? _connection;
    private bool _shouldBeConnected, _sessionEnded;
    private int _attemptsWithoutReply, _proxyIndex = 1;
    private double _nextAttemptTime, _lastPingTime;

    /// <summary>Consecutive times the server accepted the login and then dropped the connection.</summary>
    private int _loginRefusals;

    public event ConnectEventHandler? OnConnect;
    public event ConnectEventHandler? OnDisconnect;

    /// <summary>Raised when an attempt to connect has failed, with the name of a tracking pixel.</summary>
    public event Action<string>? OnConnectFailed;

    public override int priority => 10;

    public bool Connected => _connection != null;

    /// <summary>
    /// Whether the server has ended the session. If so, the client doesn't reconnect, and the game has to be restarted.
    /// </summary>
    public bool SessionEnded => _sessionEnded;

    private static ServerSettingComponent Setting => PlayerContext.ServerSetting;

    private static double Now => App.Current.Clock.UnscaledTime;

    /// <summary>Sets the IP address and port of the server.</summary>
    public void Init(string serverIP, int port) => _server = new IPEndPoint(IPAddress.Parse(serverIP), port);

    /// <summary>Connects to the server, and reconnects whenever the connection is lost.</summary>
    public void Connect()
    {
        if (_server == null) throw new InvalidOperationException("Please Init first.");
        // The player starts to wait for a reply now.
        _lastResponseTime = Now;
        if (_currentAttempt != null || _sessionEnded) return;

        // If there's still a connection, replace it.
        Disconnect();
        _shouldBeConnected = true;
        StartAttempt();
    }

    /// <summary>Connects again at the player's request.</summary>
    public void ReTryConnect4User() => Connect();

    /// <summary>
    /// Closes the connection. Subscribers are notified, unless the client only has to reconnect after this error. If the server
    /// has signed the player out or refused the login, this can also end the session.
    /// </summary>
    public void CloseConnection(int errCode)
    {
        string line = "CloseConnection(), errorCode: " + errCode;
        if (errCode == NET_ERROR_ON_DESTROY)
            Debug.Log(line);
        else
            Debug.LogWarning(line);

        Disconnect();
        // After these errors, the client only has to reconnect, so subscribers aren't notified.
        if (errCode is NET_ERROR_PROXY_TIMEOUT or NET_ERROR_FAIL_TO_CONNECT or NET_ERROR_PROXY_ERROR) return;

        // The codes without a name come from the server.
        bool isSignedOut = errCode is 100 or NET_ERROR_ON_KICKOUT;
        bool isLoginRefused = errCode is 1 or 2 or 99 or 101;
        if (isSignedOut)
            _sessionEnded = true;
        else if (isLoginRefused)
            HandleLoginRefusal();
        RaiseDisonnected(errCode, "");
        if (_sessionEnded) _pending.CancelAll();
    }

    public void RaiseDisonnected(int result, string reason) => OnDisconnect?.Invoke(result, reason);

    public override void Destroy()
    {
        CloseConnection(NET_ERROR_ON_DESTROY);
        base.Destroy();
    }

    /// <summary>
    /// Ends the session because the server has refused the login. If the server has replied before, the problem may only concern
    /// this connection, so the client reconnects a few times before it gives up.
    /// </summary>
    private void HandleLoginRefusal()
    {
        bool hasServerReplied = _attemptsWithoutReply == 0;
        if (hasServerReplied) _loginRefusals++;

        bool canReconnect = hasServerReplied && _loginRefusals <= MaxLoginRefusals;
        if (!canReconnect) _sessionEnded = true;
    }

    protected override void Update()
    {
        if (!_shouldBeConnected || _sessionEnded) return;

        CheckForLateReplies();
        if (!Connected) KeepConnecting();
        try
        {
            Receive();
            MonitorConnection();
            bool hasFailed = _connection?.Flush() == false;
            if (hasFailed) CloseConnection(NET_ERROR_ZERO_BYTE);
        }
        catch (InvalidDataException e)
        {
            Debug.LogError("ProcessReceive exception:" + e.Message);
            CloseAfterError(NET_ERROR_ILLEGAL_PACKAGE);
        }
        catch (SocketException e)
        {
            Debug.LogError("ProcessSend exception:" + e.Message);
            CloseConnection(NET_ERROR_SEND_EXCEPTION);
        }
    }

    /// <summary>Makes one attempt after another until there's a connection.</summary>
    private void KeepConnecting()
    {
        if (_currentAttempt == null)
        {
            if (Now < _nextAttemptTime) return;

            UseNextProxy();
            StartAttempt();
        }
        if (_currentAttempt!.IsFinished) FinishAttempt(_currentAttempt);
    }

    private void FinishAttempt(ConnectAttempt attempt)
    {
        _currentAttempt = null;
        _connection = attempt.TakeConnection();
        if (_connection == null)
        {
            ReportFailedAttempt();
            return;
        }

        // Send the first ping right away.
        _lastPingTime = double.MinValue;
        OnConnect?.Invoke(0, "");
    }

    private void ReportFailedAttempt()
    {
        string pixel = firstConnect ? "ProxyConnectFirst" : "ProxyConnect";
        // When reconnecting, the numbers start at 1 again in each round of attempts.
        int number = firstConnect ? _attemptsWithoutReply : (_attemptsWithoutReply - 1) % AttemptsPerRound + 1;
        OnConnectFailed?.Invoke($"{pixel}_{Setting.Address}_{Setting.Port}_{number}");

        // There's no connection to close, but this also logs the error.
        bool isRoundOver = _attemptsWithoutReply % AttemptsPerRound == 0;
        if (isRoundOver) CloseConnection(NET_ERROR_FAIL_TO_CONNECT);
    }

    private void StartAttempt()
    {
        _attemptsWithoutReply++;
        // Leave some time between the starts of two attempts, because a server may refuse them immediately. The pause gets longer
        // when all proxies have been tried repeatedly.
        int proxies = Math.Max(Setting.ProxyList?.Count ?? 0, 1);
        _nextAttemptTime = Now + Math.Clamp(_attemptsWithoutReply / proxies, 1, MaxSecondsBetweenAttempts);

        Debug.Log("DoConnect");
        _currentAttempt = new ConnectAttempt(_server!);
    }

    private void Disconnect()
    {
        _currentAttempt?.Dispose();
        _currentAttempt = null;
        _connection?.Dispose();
        _connection = null;
        _pending.OnDisconnected();
    }

    private void UseNextProxy()
    {
        if (Setting.ProxyList is not { Count: > 0 } proxies) return;

        _proxyIndex = (_proxyIndex + 1) % proxies.Count;
        ProxyData proxy = proxies[_proxyIndex];
        if (!IPAddress.TryParse(proxy.Ip, out _) || !ushort.TryParse(proxy.Port, CultureInfo.InvariantCulture, out ushort port))
        {
            Debug.LogError($"The address of proxy {proxy.Ip}:{proxy.Port} is invalid");
            return;
        }

        Setting.Address = proxy.Ip;
        Setting.Port = port;
        Init(proxy.Ip, port);
    }

    /// <summary>
    /// Closes the connection if the server doesn't answer anymore. The connection may have been lost without notice, for example
    /// because the computer is now in a different network.
    /// </summary>
    private void MonitorConnection()
    {
        if (_connection == null) return;

        double silence = Now - (_connection.WaitingSince ?? Now);
        if (silence > MaxSilence)
            CloseConnection(NET_ERROR_PROXY_TIMEOUT);
        else if (IsPingDue(_connection))
            SendPing(_connection);
    }

    /// <summary>Whether to send a ping. They're sent at a regular interval, and once when a reply is late.</summary>
    private bool IsPingDue(Connection connection)
    {
        if (Now - _lastPingTime >= PingInterval) return true;
        if (connection.WaitingSince is not { } waitingSince) return false;

        bool isReplyLate = Now - waitingSince > LateReplyDelay;
        bool hasSentPing = _lastPingTime >= waitingSince;
        return isReplyLate && !hasSentPing;
    }

    private void SendPing(Connection connection)
    {
        _lastPingTime = Now;
        string milliseconds = EngineUtil.GetSystemTime() + "000";
        connection.Send(PackagePing.EncodePackage(milliseconds));
    }
}
