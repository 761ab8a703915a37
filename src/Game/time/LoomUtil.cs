namespace VelkGame;

/// <summary>
/// Runs actions on the main thread, in the next frame or after a delay in game time. Can be called from any thread. Actions that
/// are still queued when the game restarts are dropped.
/// </summary>
public sealed class LoomUtil : Singleton<LoomUtil>
{
    private readonly Scope _session = new();

    public static void QueueOnMainThread(float time, Action action) => QueueOnMainThread(action, time);

    public static void QueueOnMainThread(Action action, float time = 0)
    {
        Scope session = Instance._session;
        Clock clock = App.Current.Clock;
        // The delay begins now, and not when the main thread gets to the action.
        double due = clock.FrameTime + time;
        App.Current.Post(() =>
        {
            if (session.Ended) return;

            if (time == 0)
                action();
            else
                App.Current.After(due - clock.FrameTime, action, session);
        });
    }

    public override void Destroy()
    {
        _session.Dispose();
        base.Destroy();
    }
}
