namespace VelkGame;

/// <summary>
/// Runs actions on the game's thread: in the next frame, or when some game time has passed. Any thread may queue. What is still
/// queued at a restart is dropped.
/// </summary>
public sealed class LoomUtil : Singleton<LoomUtil>
{
    private readonly Scope _session = new();

    public static void QueueOnMainThread(float time, Action action) => QueueOnMainThread(action, time);

    public static void QueueOnMainThread(Action action, float time = 0)
    {
        Scope session = Instance._session;
        Clock clock = App.Current.Clock;
        double due = clock.FrameTime + time;
        App.Current.Post(() =>
        {
            if (session.Ended) return;
            if (time == 0) action();
            else App.Current.After(due - clock.FrameTime, action, session);
        });
    }

    public override void Destroy()
    {
        _session.Dispose();
        base.Destroy();
    }
}
