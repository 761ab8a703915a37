namespace VelkGame;

// Notifies subscribers if a reply is late.
public sealed partial class NetworkManager
{
    private const double LateReplyDelay = 3, VeryLateReplyDelay = 10;

    private double _lastResponseTime, _lastLateEventTime;
    private bool _isReplyLate;

    /// <summary>Raised every three seconds while a reply is late.</summary>
    public event Action? OnExpectPackageTimeout;

    /// <summary>
    /// Raised instead of <see cref="OnExpectPackageTimeout"/> once the player has been waiting for more than ten seconds.
    /// </summary>
    public event Action? OnWaitConnectTimeOut;

    /// <summary>Raised when replies arrive again after a delay.</summary>
    public event Action? OnExpectPackageResume;

    /// <summary>Whether the client is connecting or waiting for a reply, and nothing has arrived that it could process.</summary>
    public bool MustWaitForServer
    {
        get
        {
            if (_currentAttempt is { IsFinished: false }) return true;
            if (_connection is not { IsIdle: true }) return false;

            return _connection.WaitingSince != null || _pending.All.Any(request => request.SentOn == _connection);
        }
    }

    private void CheckForLateReplies()
    {
        bool isPlayerWaiting = firstConnect || _pending.IsPlayerWaiting;
        // Only count the time while the player is waiting.
        if (!isPlayerWaiting) _lastResponseTime = Now;

        double waitTime = Now - _lastResponseTime;
        if (waitTime > LateReplyDelay)
            RaiseLateReplyEvent(waitTime);
        else
            RaiseResumeEvent();
    }

    private void RaiseResumeEvent()
    {
        if (!_isReplyLate) return;

        _isReplyLate = false;
        OnExpectPackageResume?.Invoke();
    }

    private void RaiseLateReplyEvent(double waitTime)
    {
        // While the player is waiting, raise the event at regular intervals instead of in every frame.
        if (Now - _lastLateEventTime <= LateReplyDelay) return;

        _lastLateEventTime = Now;
        _isReplyLate = true;
        if (waitTime > VeryLateReplyDelay)
            OnWaitConnectTimeOut?.Invoke();
        else
            OnExpectPackageTimeout?.Invoke();
    }
}
