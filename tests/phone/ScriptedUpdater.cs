namespace VelkGame.Tests;

/// <summary>
/// An updater that's controlled by a test and counts its calls. It replaces the game's updater until it's disposed.
/// </summary>
internal sealed class ScriptedUpdater : IPatchUpdater, IDisposable
{
    private readonly IPatchUpdater _before = PlatformTools.Updater;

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
    public Action Started { get; set; } = () => { };
    public int Starts { get; private set; }
    public int PartialStarts { get; private set; }
    public bool Applied { get; private set; }
    public int DeletedJson { get; private set; }

    public void Create(string checkVersionUrl, string urlParam)
    {
    }

    public void StartUpdate(string userId, bool withOptionalFiles)
    {
        Starts++;
        Started();
    }

    public void StartPartialDownload(string checkVersionUrl, string urlParam, string userId) => PartialStarts++;

    public void ApplyPartialDownload() => Applied = true;

    public void DeleteJsonFile(int kind) => DeletedJson = kind;

    public void Dispose() => PlatformTools.Updater = _before;
}
