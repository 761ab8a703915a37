using System.Globalization;
using System.Net;
using System.Net.Sockets;

namespace VelkGame;

/// <summary>Hears of a connection: 0 when it is up, else the code with which it ended.</summary>
public delegate void ConnectEventHandler(int result, string reason);

// How the manager reaches the server and keeps reaching it.
public sealed partial class NetworkManager
{
    // Codes of a closed connection. Others come from the server.
    public const int NET_ERROR_SEND_EXCEPTION = 1000;
    public const int NET_ERROR_ILLEGAL_PACKAGE = 1001;
    public const int NET_ERROR_ZERO_BYTE = 1002;
    public const int NET_ERROR_PACKAGE_TIMEOUT = 1003;
    public const int NET_ERROR_PROXY_TIMEOUT = 1004;
    public const int NET_ERROR_FAIL_TO_CONNECT = 1005;
    public const int NET_ERROR_PROXY_ERROR = 1006;
    public const int NET_ERROR_ON_DESTROY = 1007;
    public const int NET_ERROR_ON_KICKOUT = 25;

    /// <summary>Reported like the end of a connection, which stays: the server wants a newer application or newer data.</summary>
    public const int NEWER_APP_VERSION = 3, NEWER_RESOURCE_VERSION = 4;

    private const int AttemptsPerRound = 9, MostRefusals = 2;
    private const double LongestPause = 5, PingInterval = 30;

    // The slowest line that can be dialed at all takes ten seconds there and back.
    private const double LongestSilence = 25;

    /// <summary>What a proxy sends when it can't reach the server behind it.</summary>
    private const int ProxyError = 1;

    // A server that never stops sending must not stop the frame.
    private const int MaxReadsPerFrame = 64;

    private IPEndPoint? _server;
    private ConnectAttempt? _attempt;
    private Connection? _connection;
    private bool _wanted, _sessionEnded;
    private int _attempts, _proxyIndex = 1;
    private double _nextAttempt, _lastPing;

    /// <summary>How often in a row the server took the login and then broke off without another answer.</summary>
    private int _refusals;

    public event ConnectEventHandler? OnConnect;
    public event ConnectEventHandler? OnDisconnect;

    /// <summary>Names the usage pixel that tells of a failed attempt.</summary>
    public event Action<string>? OnConnectFailed;

    public override int priority => 10;

    public bool Connected => _connection != null;

    /// <summary>The server has ended the session: it isn't dialed again, and the way on is a new start.</summary>
    public bool SessionEnded => _sessionEnded;

    private static ServerSettingComponent Setting => PlayerContext.ServerSetting;

    private static double Now => App.Current.Clock.UnscaledTime;

    /// <summary>Sets the server's numeric address.</summary>
    public void Init(string serverIP, int port) => _server = new IPEndPoint(IPAddress.Parse(serverIP), port);

    /// <summary>Connects, and from then on again whenever the connection is lost.</summary>
    public void Connect()
    {
        if (_server == null) throw new InvalidOperationException("Please Init first.");
        _lastSign = Now;
        if (_attempt != null || _sessionEnded) return;
        Drop();
        _wanted = true;
        Dial();
    }

    /// <summary>The player chose to try again.</summary>
    public void ReTryConnect4User() => Connect();

    /// <summary>
    /// Ends the connection and tells why, but for the codes after which it comes back by itself. A server that refuses the login
    /// or signs the player out has ended the session; one that had answered until then may only have lost this connection, unless it
    /// breaks off again and again.
    /// </summary>
    public void CloseConnection(int errCode)
    {
        string line = "CloseConnection(), errorCode: " + errCode;
        if (errCode == NET_ERROR_ON_DESTROY) Debug.Log(line);
        else Debug.LogWarning(line);
        Drop();
        if (errCode is NET_ERROR_PROXY_TIMEOUT or NET_ERROR_FAIL_TO_CONNECT or NET_ERROR_PROXY_ERROR) return;
        _sessionEnded |= errCode is 100 or NET_ERROR_ON_KICKOUT
            || (errCode is 1 or 2 or 99 or 101 && (_attempts > 0 || ++_refusals > MostRefusals));
        RaiseDisonnected(errCode, "");
        if (_sessionEnded) _pending.Lose();
    }

    public void RaiseDisonnected(int result, string reason) => OnDisconnect?.Invoke(result, reason);

    public override void Destroy()
    {
        CloseConnection(NET_ERROR_ON_DESTROY);
        base.Destroy();
    }

    protected override void Update()
    {
        if (!_wanted || _sessionEnded) return;
        WatchReplies();
        if (!Connected) KeepConnecting();
        try
        {
            Receive();
            Ping();
            if (_connection?.Flush() == false) CloseConnection(NET_ERROR_ZERO_BYTE);
        }
        catch (InvalidDataException e)
        {
            Debug.LogError("ProcessReceive exception:" + e.Message);
            EndByAnswer(NET_ERROR_ILLEGAL_PACKAGE);
        }
        catch (SocketException e)
        {
            Debug.LogError("ProcessSend exception:" + e.Message);
            CloseConnection(NET_ERROR_SEND_EXCEPTION);
        }
    }

    private void KeepConnecting()
    {
        if (_attempt == null)
        {
            if (Now < _nextAttempt) return;
            UseNextProxy();
            Dial();
        }
        if (!_attempt!.Ended) return;
        _connection = _attempt.Take();
        _attempt = null;
        if (_connection != null)
        {
            _lastPing = double.MinValue;
            OnConnect?.Invoke(0, "");
            return;
        }
        (string pixel, int number) = firstConnect
            ? ("ProxyConnectFirst", _attempts)
            : ("ProxyConnect", (_attempts - 1) % AttemptsPerRound + 1);
        OnConnectFailed?.Invoke($"{pixel}_{Setting.Address}_{Setting.Port}_{number}");
        if (_attempts % AttemptsPerRound == 0) CloseConnection(NET_ERROR_FAIL_TO_CONNECT);
    }

    private void Dial()
    {
        // The pause runs from attempt to attempt and grows when all proxies were tried, so a server that refuses at once isn't
        // asked without end.
        _nextAttempt = Now + Math.Clamp(++_attempts / Math.Max(Setting.ProxyList?.Count ?? 0, 1), 1, LongestPause);
        Debug.Log("DoConnect");
        _attempt = new ConnectAttempt(_server!);
    }

    private void Drop()
    {
        _attempt?.Dispose();
        _attempt = null;
        _connection?.Dispose();
        _connection = null;
        _pending.Disconnect();
    }

    private void UseNextProxy()
    {
        if (Setting.ProxyList is not { Count: > 0 } proxies) return;
        _proxyIndex = (_proxyIndex + 1) % proxies.Count;
        ProxyData proxy = proxies[_proxyIndex];
        if (!IPAddress.TryParse(proxy.Ip, out _) || !ushort.TryParse(proxy.Port, CultureInfo.InvariantCulture, out ushort port))
        {
            Debug.LogError($"Proxy {proxy.Ip}:{proxy.Port} is no address");
            return;
        }
        Setting.Address = proxy.Ip;
        Setting.Port = port;
        Init(proxy.Ip, port);
    }

    /// <summary>
    /// Asks for a sign of life from time to time, and when an answer is late. A connection on which nothing at all comes back has
    /// died without a word, as when the computer changes networks.
    /// </summary>
    private void Ping()
    {
        if (_connection == null) return;
        double? asked = _connection.AskedAt;
        if (Now - asked > LongestSilence) CloseConnection(NET_ERROR_PROXY_TIMEOUT);
        else if (Now - _lastPing >= PingInterval || (Now - asked > OverdueAfter && _lastPing < asked))
        {
            _lastPing = Now;
            _connection.Send(PackagePing.EncodePackage(EngineUtil.GetSystemTime() + "000"));
        }
    }
}
