/*
 * Stands in for the real updater so that a test decides what the game sees. The game reads the
 * settable properties as the state of the update, and its calls are recorded in the counters and
 * flags, which the test checks afterward.
 */
namespace VelkGame.Tests;

/// <summary>
/// An updater that's controlled by a test and counts its calls. It replaces the game's updater until it's disposed.
/// </summary>
internal sealed class ScriptedUpdater : IPatchUpdater, IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so this still reads the updater that
    /// was installed before this one. Dispose depends on that order.
    /// </summary>
    private readonly IPatchUpdater _previous = PlatformTools.Updater;

    public ScriptedUpdater() => PlatformTools.Updater = this;

    public int Code { get; set; }
    public string Description { get; set; } = "";
    public float Progress { get; set; }
    public bool IsDownloadFinished { get; set; }
    public bool BinaryUpdated { get; set; }
    public bool HasMissingFiles { get; set; }
    public int ActualBytesDownloaded { get; set; }
    public string ClientVersion => "1.0.0";

    /// <summary>Called when an update starts.</summary>
    public Action OnStarted { get; set; } = () => { };
    public int StartCount { get; private set; }
    public int PartialDownloadCount { get; private set; }
    public bool IsPartialDownloadInstalled { get; private set; }
    public int DeletedFileKind { get; private set; }

    public void Create(string checkVersionUrl, string urlParam)
    {
    }

    public void StartUpdate(string userId, bool withOptionalFiles)
    {
        // Counted before the callback runs, so OnStarted can tell from StartCount which start it
        // is handling, with 1 for the first.
        StartCount++;
        OnStarted();
    }

    public void StartPartialDownload(string checkVersionUrl, string urlParam, string userId) => PartialDownloadCount++;

    public void ApplyPartialDownload() => IsPartialDownloadInstalled = true;

    public void DeleteJsonFile(int kind) => DeletedFileKind = kind;

    public void Dispose() => PlatformTools.Updater = _previous;
}
