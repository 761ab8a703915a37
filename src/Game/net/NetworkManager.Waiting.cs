namespace VelkGame;

// Notifies subscribers if a reply is late.
public sealed partial class NetworkManager
{
    private const double OverdueAfter = 3, WaitTimeOut = 10;

    private double _lastSign, _lastCheck;
    private bool _overdue;

    /// <summary>Raised every three seconds while a reply is late.</summary>
    public event Action? OnExpectPackageTimeout;

    /// <summary>Raised instead of <see cref="OnExpectPackageTimeout"/> if the reply is more than ten seconds late.</summary>
    public event Action? OnWaitConnectTimeOut;

    /// <summary>Raised when replies arrive again.</summary>
    public event Action? OnExpectPackageResume;

    /// <summary>Whether the client is connecting or waiting for a reply, and nothing has arrived that it could process.</summary>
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
