namespace VelkGame;

// Notifies subscribers if a reply is late.
public sealed partial class NetworkManager
{
    private const double LateReplyDelay = 3, VeryLateReplyDelay = 10;

    private double _lastResponseTime, _lastLateEventTime;
    private bool _isReplyLate;

    /// <summary>Raised every three seconds while a reply is late.</summary>
    public event Action? OnExpectPackageTimeout;

    /// <summary>Raised instead of <see cref="OnExpectPackageTimeout"/> if the reply is more than ten seconds late.</summary>
    public event Action? OnWaitConnectTimeOut;

    /// <summary>Raised when replies arrive again.</summary>
    public event Action? OnExpectPackageResume;

    /// <summary>Whether the client is connecting or waiting for a reply, and nothing has arrived that it could process.</summary>
    public bool MustWaitForServer => _attempt is { IsFinished: false }
        || (_connection is { IsIdle: true } connection
            && (connection.WaitingSince != null || _pending.All.Any(request => request.SentOn == connection)));

    private void CheckForLateReplies()
    {
        if (!firstConnect && !_pending.IsPlayerWaiting) _lastResponseTime = Now;
        double waited = Now - _lastResponseTime;
        if (waited <= LateReplyDelay)
        {
            if (!_isReplyLate) return;
            _isReplyLate = false;
            OnExpectPackageResume?.Invoke();
            return;
        }
        if (Now - _lastLateEventTime <= LateReplyDelay) return;
        _lastLateEventTime = Now;
        _isReplyLate = true;
        if (waited > VeryLateReplyDelay) OnWaitConnectTimeOut?.Invoke();
        else OnExpectPackageTimeout?.Invoke();
    }
}
