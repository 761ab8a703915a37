namespace VelkGame;

/// <param name="isOK">Whether the login was successful.</param>
/// <param name="needUpdate">Whether game data must be downloaded before the game loads.</param>
/// <param name="updateNotice">What to tell the player about the update.</param>
/// <param name="updateSize">Size of the download in bytes.</param>
public delegate void WebLoginHandler(bool isOK, bool needUpdate, string? updateNotice, int updateSize);

/// <summary>Handles events from the platform and the login site.</summary>
public sealed partial class KernelEvent : BehaviourSingleton<KernelEvent>
{
    private const double WelcomeDelay = 2, MinCollectionInterval = 10;

    private readonly Scope _session = new();
    private double lastGcTime = double.NegativeInfinity;

    public KernelEvent()
    {
        AppHost host = App.Current.Host;
        host.FocusChanged += OnFocusChanged;
        _session.OnEnd(() => host.FocusChanged -= OnFocusChanged);
        App.Current.After(WelcomeDelay, () => TrackUtil.LogPixel(ComDef.Pixel_Welcome), _session);
    }

    public event WebLoginHandler? onWebLogin;

    public override int priority => 10;

    public void notifyRestartGame(string reason)
    {
        Debug.Log("Ordered to restart: " + reason);
        GameUtil.RestartGame(needKillApp: true, "ServerKillGame");
    }

    public void ReceiveMemoryWarning()
    {
        double now = App.Current.Clock.UnscaledTime;
        if (now - lastGcTime <= MinCollectionInterval) return;

        lastGcTime = now;
        GCMemoryInfo memory = GC.GetGCMemoryInfo();
        Debug.LogError($"Memory[Heap:{Megabytes(memory.HeapSizeBytes)},Used:{Megabytes(GC.GetTotalMemory(false))}," +
            $"TotalAlloc:{Megabytes(GC.GetTotalAllocatedBytes())},TotalReserve:{Megabytes(memory.TotalCommittedBytes)}]");
        GameUtil.GCCollect();

        static string Megabytes(long bytes) => $"{bytes / 1024.0 / 1024.0:f2}M";
    }

    public override void Destroy()
    {
        _session.Dispose();
        base.Destroy();
    }

    private static void OnFocusChanged(bool gained)
    {
        float now = (float)App.Current.Clock.UnscaledTime;
        string change = gained ? "1" : FormattableString.Invariant($"0_{now}");
        TrackUtil.LogPixel($"{ComDef.Pixel_onWindowFocusChanged}_{change}");
    }
}
