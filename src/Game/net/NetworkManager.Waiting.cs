namespace VelkGame;

// Tells when the player waits too long for the server.
public sealed partial class NetworkManager
{
    private const double OverdueAfter = 3, WaitTimeOut = 10;

    private double _lastSign, _lastCheck;
    private bool _overdue;

    /// <summary>The server is late; raised every three seconds.</summary>
    public event Action? OnExpectPackageTimeout;

    /// <summary>The server is later than ten seconds; raised in place of <see cref="OnExpectPackageTimeout"/>.</summary>
    public event Action? OnWaitConnectTimeOut;

    /// <summary>The server answers again.</summary>
    public event Action? OnExpectPackageResume;

    /// <summary>Whether only the server can go on: it is being dialled, or owes an answer and hasn't sent anything.</summary>
    public bool MustWaitForServer => _attempt is { Ended: false }
        || (_connection is { IsQuiet: true } connection
            && (connection.AskedAt != null || _pending.All.Any(request => request.SentOn == connection)));

    private void WatchReplies()
    {
        if (!firstConnect && !_pending.PlayerWaits) _lastSign = Now;
        double waited = Now - _lastSign;
        if (waited <= OverdueAfter)
        {
            if (!_overdue) return;
            _overdue = false;
            OnExpectPackageResume?.Invoke();
            return;
        }
        if (Now - _lastCheck <= OverdueAfter) return;
        _lastCheck = Now;
        _overdue = true;
        if (waited > WaitTimeOut) OnWaitConnectTimeOut?.Invoke();
        else OnExpectPackageTimeout?.Invoke();
    }
}
