using System.Net;

namespace VelkGame;

/// <summary>An attempt to connect to a server in the background. It fails after ten seconds.</summary>
internal sealed class ConnectAttempt : IDisposable
{
    private readonly CancellationTokenSource _limit = new(TimeSpan.FromSeconds(10));
    private readonly Task<Connection> _dialling;
    private bool _taken;

    public ConnectAttempt(IPEndPoint server) => _dialling = Connection.Dial(server, _limit.Token);

    public bool Ended => _dialling.IsCompleted;

    /// <summary>Returns the connection if the attempt was successful, or else null.</summary>
    public Connection? Take()
    {
        _taken = true;
        if (_dialling.IsCompletedSuccessfully) return _dialling.Result;
        Debug.LogWarning("DoConnect exception:" + _dialling.Exception?.InnerException?.Message);
        return null;
    }

    public void Dispose()
    {
        _limit.Cancel();
        // The connection may have been established at the last moment.
        if (!_taken) _dialling.ContinueWith(done => done.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }
}
