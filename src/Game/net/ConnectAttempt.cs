using System.Net;

namespace VelkGame;

/// <summary>One try to reach a server, which runs beside the frames and gives up after ten seconds.</summary>
internal sealed class ConnectAttempt : IDisposable
{
    private readonly CancellationTokenSource _limit = new(TimeSpan.FromSeconds(10));
    private readonly Task<Connection> _dialling;
    private bool _taken;

    public ConnectAttempt(IPEndPoint server) => _dialling = Connection.Dial(server, _limit.Token);

    public bool Ended => _dialling.IsCompleted;

    /// <summary>The connection after the end; null if there is none.</summary>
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
        // It may have come through at the last moment.
        if (!_taken) _dialling.ContinueWith(done => done.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }
}
