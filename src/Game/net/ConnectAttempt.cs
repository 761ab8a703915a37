using System.Net;

namespace VelkGame;

/// <summary>An attempt to connect to a server in the background. It fails after ten seconds.</summary>
internal sealed class ConnectAttempt : IDisposable
{
    private readonly CancellationTokenSource _timeout = new(TimeSpan.FromSeconds(10));
    private readonly Task<Connection> _connecting;
    private bool _isConnectionTaken;

    public ConnectAttempt(IPEndPoint server) => _connecting = Connection.Open(server, _timeout.Token);

    public bool IsFinished => _connecting.IsCompleted;

    /// <summary>Returns the connection if the attempt was successful, or else null.</summary>
    public Connection? TakeConnection()
    {
        _isConnectionTaken = true;
        if (_connecting.IsCompletedSuccessfully) return _connecting.Result;

        Debug.LogWarning("DoConnect exception:" + _connecting.Exception?.InnerException?.Message);
        return null;
    }

    public void Dispose()
    {
        _timeout.Cancel();
        if (_isConnectionTaken) return;

        // Close the connection in case it's established at the last moment.
        _connecting.ContinueWith(
            completed => completed.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }
}
