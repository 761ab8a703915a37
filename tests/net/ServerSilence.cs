/*
 * Gives the server an unfinished task to wait for before it sends a reply.
 */
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Holds back the server's replies until it's disposed.</summary>
internal sealed class ServerSilence : IDisposable
{
    private readonly NetworkFaults _faults;
    private readonly TaskCompletionSource _end = new();

    public ServerSilence(GameServer server)
    {
        _faults = server.Faults;
        _faults.BeforeSending = () => _end.Task;
    }

    public void Dispose()
    {
        // Removed before the task completes, so that new replies aren't held back.
        _faults.BeforeSending = null;
        _end.TrySetResult();
    }
}
