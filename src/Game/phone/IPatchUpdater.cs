namespace VelkGame;

/// <summary>
/// Downloads new game data. <see cref="Code"/> is below 3 while it's preparing, 3 during the download until
/// <see cref="IsDownloadFinished"/>, 4 if there's nothing to update, and above 4 after an error.
/// </summary>
public interface IPatchUpdater
{
    int Code { get; }

    /// <summary>What it is doing, for the player.</summary>
    string Description { get; }

    /// <summary>0 to 1.</summary>
    float Progress { get; }

    /// <summary>Whether the download has finished.</summary>
    bool IsDownloadFinished { get; }

    /// <summary>The program itself must be replaced.</summary>
    bool BinaryUpdated { get; }

    bool HasMissingFiles { get; }

    /// <summary>What the last update really fetched. More than 0 asks for a restart.</summary>
    int ActualBytesDownloaded { get; }

    /// <summary>Version of the game data on this device.</summary>
    string ClientVersion { get; }

    void Create(string checkVersionUrl, string urlParam);

    /// <param name="withOptionalFiles">Fetches the files too that the game can do without.</param>
    void StartUpdate(string userId, bool withOptionalFiles);

    /// <summary>Fetches the optional files while the game goes on.</summary>
    void StartPartialDownload(string checkVersionUrl, string urlParam, string userId);

    /// <summary>Ends the download in the background and puts what it fetched in place.</summary>
    void ApplyPartialDownload();

    /// <summary>Forgets what it knows of the installed files, so that the next start checks them again.</summary>
    void DeleteJsonFile(int kind);
}

/// <summary>The game data of a desktop program come with it, so there is never anything to update.</summary>
public sealed class NothingToUpdate : IPatchUpdater
{
    public int Code => 4;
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
