namespace VelkGame;

/// <summary>Downloads new game data.</summary>
public interface IPatchUpdater
{
    // Values of the Code property. All values from FirstError upward are errors.
    const int Checked = 2;
    const int Downloading = 3;
    const int NothingToDo = 4;
    const int FirstError = 5;

    /// <summary>
    /// The current step or an error. It's still <see cref="Downloading"/> when <see cref="IsDownloadFinished"/> is true.
    /// </summary>
    int Code { get; }

    /// <summary>What the updater is doing, as text for the player.</summary>
    string Description { get; }

    /// <summary>Progress of the download, from 0 to 1.</summary>
    float Progress { get; }

    /// <summary>Whether the download has finished.</summary>
    bool IsDownloadFinished { get; }

    /// <summary>Whether the application itself has to be updated.</summary>
    bool BinaryUpdated { get; }

    bool HasMissingFiles { get; }

    /// <summary>Number of bytes that the last update downloaded. If there were any, the game has to restart.</summary>
    int ActualBytesDownloaded { get; }

    /// <summary>Version of the game data on this device.</summary>
    string ClientVersion { get; }

    void Create(string checkVersionUrl, string urlParam);

    /// <param name="withOptionalFiles">Whether to download the optional files, too.</param>
    void StartUpdate(string userId, bool withOptionalFiles);

    /// <summary>Downloads the optional files in the background.</summary>
    void StartPartialDownload(string checkVersionUrl, string urlParam, string userId);

    /// <summary>Ends the background download and installs the downloaded files.</summary>
    void ApplyPartialDownload();

    /// <summary>Deletes the list of installed files, so that the next start checks them again.</summary>
    void DeleteJsonFile(int kind);
}

/// <summary>
/// The updater of the desktop version. It never has anything to do, because the game is delivered with all its data.
/// </summary>
public sealed class NothingToUpdate : IPatchUpdater
{
    public int Code => IPatchUpdater.NothingToDo;
    public string Description => "";
    public float Progress => 1;
    public bool IsDownloadFinished => true;
    public bool BinaryUpdated => false;
    public bool HasMissingFiles => false;
    public int ActualBytesDownloaded => 0;
    public string ClientVersion => PlatformTools.Version;

    public void Create(string checkVersionUrl, string urlParam)
    {
    }

    public void StartUpdate(string userId, bool withOptionalFiles)
    {
    }

    public void StartPartialDownload(string checkVersionUrl, string urlParam, string userId)
    {
    }

    public void ApplyPartialDownload()
    {
    }

    public void DeleteJsonFile(int kind)
    {
    }
}
