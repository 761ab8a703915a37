using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using Microsoft.Win32;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// The computer that the game runs on: its folders, hardware, clipboard and so on. The subclass <see cref="WindowHost"/> adds a
/// window.
/// </summary>
public class AppHost(string dataFolder, string contentFolder)
{
    private const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    private readonly Lazy<string> _deviceId = new(() => LoadOrCreateDeviceId(Path.Combine(dataFolder, "device-id")));
    private readonly ListenerList<Action<bool>> _focusChanged = new();
    private readonly ListenerList<Action> _quitting = new();
    private bool _focused = true;

    /// <summary>Folder for saved games, settings and logs.</summary>
    public string DataFolder => dataFolder;
    public string ContentFolder => contentFolder;

    /// <summary>An ID that's always the same on this device.</summary>
    public string DeviceId => _deviceId.Value;
    public string DeviceName => Environment.MachineName;
    public string SystemName => RuntimeInformation.OSDescription;
    public string ProcessorName => $"{RuntimeInformation.OSArchitecture} ({Environment.ProcessorCount})";
    /// <summary>Clock speed of the processor; 0 if unknown.</summary>
    public int ProcessorMegahertz => ReadProcessorSpeed();
    public int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);
    /// <summary>A language tag such as "de-DE".</summary>
    public virtual string SystemLanguage => "en-US";

    public virtual string GraphicsName => "none";
    public virtual string GraphicsInterface => "none";
    public virtual int MaxTextureSize => 0;
    public virtual int GraphicsMegabytes => 0;
    /// <summary>Size of the window in pixels.</summary>
    public virtual (int Width, int Height) WindowPixels => (750, 1334);

    /// <summary>Free space on the drive with the data folder; the maximum value if it's unknown.</summary>
    public long FreeDiskBytes
    {
        get
        {
            try { return new DriveInfo(Path.GetFullPath(dataFolder)).AvailableFreeSpace; }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
            {
                return long.MaxValue;
            }
        }
    }

    /// <summary>Frees unused memory. This can take as long as several frames, so call it when nothing is moving.</summary>
    public virtual void FreeMemory() { }

    /// <summary>Frames per second while the window has the focus; unlimited if 0 or less.</summary>
    public int TargetFrameRate { get; set; } = 60;

    public virtual string Clipboard { get; set; } = "";

    /// <summary>Position of the text box that the player is typing in; null if there's none.</summary>
    public virtual SKRect? TextInputArea { get; set; }

    public bool Focused
    {
        get => _focused;
        set
        {
            if (_focused == value) return;
            _focused = value;
            Guard.CallAll(_focusChanged, value, "A FocusChanged handler");
        }
    }

    public event Action<bool> FocusChanged { add => _focusChanged.Add(value); remove => _focusChanged.Remove(value); }

    /// <summary>Raised before the program ends.</summary>
    public event Action Quitting { add => _quitting.Add(value); remove => _quitting.Remove(value); }

    /// <summary>Whether the game has to end after this frame.</summary>
    public bool IsQuitRequested { get; private set; }

    /// <summary>Whether to start the program again after it has ended.</summary>
    public bool IsRestartRequested { get; private set; }

    public void Quit() => IsQuitRequested = true;

    public void Restart() => IsRestartRequested = IsQuitRequested = true;

    internal void RaiseQuitting() => Guard.CallAll(_quitting, "A Quitting handler");

    /// <summary>Opens a website or a new email. Returns false if that's not possible.</summary>
    public virtual bool OpenUrl(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) || uri.Scheme is not ("http" or "https" or "mailto"))
        {
            EngineLog.Warn($"Can't open {address}: only websites and e-mail addresses are supported");
            return false;
        }

        try
        {
            Process.Start(new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Warn($"Can't open {address}: {e.Message}");
            return false;
        }
    }

    /// <summary>
    /// Returns the data folder. If it isn't writable, its files are copied to a temporary folder, which is returned instead.
    /// </summary>
    /// <param name="isPersistent">
    /// Whether this is the real data folder. If false, the data may be lost when the computer restarts.
    /// </param>
    public static string FindDataFolder(string program, out bool isPersistent)
    {
        const Environment.SpecialFolder localData = Environment.SpecialFolder.LocalApplicationData;
        string parent = Environment.GetFolderPath(localData, Environment.SpecialFolderOption.DoNotVerify);
        string folder = Path.Combine(parent, program);
        try
        {
            CreatePrivateFolder(folder);
            // Make sure that files can be written.
            File.Create(Path.Combine(folder, "trial"), bufferSize: 1, FileOptions.DeleteOnClose).Dispose();
            RestrictAccess(folder);
            isPersistent = true;
            return folder;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            string copy = CreateTemporaryFolder(Path.Combine(Path.GetTempPath(), program));
            EngineLog.Warn($"Can't write to {folder}, so the data is only saved temporarily in {copy}: {e.Message}");
            CopyNewerFiles(folder, copy);
            isPersistent = false;
            return copy;
        }
    }

    /// <summary>Creates a folder that only this user can access.</summary>
    private static void CreatePrivateFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, OwnerOnly);
    }

    /// <summary>
    /// Restricts a folder to this user, because older versions left it open to everyone. Some drives don't support permissions.
    /// </summary>
    private static void RestrictAccess(string folder)
    {
        if (OperatingSystem.IsWindows()) return;
        try { File.SetUnixFileMode(folder, OwnerOnly); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    /// <summary>
    /// Creates a private folder inside one that all users share, such as /tmp. If another user has already created a folder with
    /// this name, returns a folder with a random name, because that user could change the files.
    /// </summary>
    private static string CreateTemporaryFolder(string folder)
    {
        try
        {
            CreatePrivateFolder(folder);
            if (new DirectoryInfo(folder).LinkTarget != null) throw new IOException("The folder is a link");
            // This fails if the folder belongs to another user.
            if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(folder, OwnerOnly);
            return folder;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return Directory.CreateTempSubdirectory("velkgame-").FullName;
        }
    }

    /// <summary>Copies all files that are missing or older in the target folder.</summary>
    private static void CopyNewerFiles(string from, string to)
    {
        try
        {
            Directory.CreateDirectory(to);
            if (!Directory.Exists(from)) return;

            foreach (string file in Directory.EnumerateFiles(from))
            {
                string copy = Path.Combine(to, Path.GetFileName(file));
                // If there's no copy yet, its date is reported as the year 1601, so the file counts as newer.
                bool isNewer = File.GetLastWriteTimeUtc(file) > File.GetLastWriteTimeUtc(copy);
                if (isNewer) File.Copy(file, copy, overwrite: true);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"Not all files in {from} could be copied", e);
        }
    }

    private static int ReadProcessorSpeed()
    {
        const string registryKey = @"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\CentralProcessor\0";
        const string linuxFile = "/proc/cpuinfo";
        try
        {
            if (OperatingSystem.IsWindows()) return Registry.GetValue(registryKey, "~MHz", 0) as int? ?? 0;
            if (!File.Exists(linuxFile)) return 0;

            // The line looks like "cpu MHz : 3400.000".
            string? speedLine = File.ReadLines(linuxFile).FirstOrDefault(line => line.StartsWith("cpu MHz"));
            return speedLine == null ? 0 : (int)double.Parse(speedLine.Split(':')[1], CultureInfo.InvariantCulture);
        }
        catch (Exception e)
        {
            EngineLog.Warn($"The processor's speed is unknown: {e.Message}");
            return 0;
        }
    }

    private static string LoadOrCreateDeviceId(string file)
    {
        try
        {
            if (File.Exists(file))
            {
                string storedId = File.ReadAllText(file).Trim();
                if (storedId != "") return storedId;
            }

            string id = Guid.NewGuid().ToString("N");
            SafeFile.Write(file, Encoding.UTF8.GetBytes(id));
            return id;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"Can't read or save the device's ID in {file}", e);
            return Guid.NewGuid().ToString("N");
        }
    }
}
