using System.Globalization;

namespace VelkGame.Engine;

/// <summary>Writes files so that a crash leaves either the old or the new content.</summary>
public static class SafeFile
{
    /// <summary>Suffix of a file while it's being written.</summary>
    public const string TempSuffix = ".new";

    private const int MaxTries = 20, MillisecondsBetweenTries = 50;

    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        string folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        Directory.CreateDirectory(folder);
        // Write to a temporary file first, so that a crash or power failure can't damage the existing one.
        string tempPath = path + TempSuffix;
        using (var stream = new FileStream(tempPath, FileMode.Create, FileAccess.Write))
        {
            stream.Write(content);
            stream.Flush(flushToDisk: true);
        }
        Replace(tempPath, path);
    }

    /// <summary>Reads a file. Retries for a moment if another program has locked it.</summary>
    public static byte[] Read(string path)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                // If another program has the file open, Windows only lets us read it if we let that program keep changing it.
                using var stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
                byte[] content = new byte[stream.Length];
                stream.ReadExactly(content);
                return content;
            }
            catch (IOException) when (tries < MaxTries)
            {
                Thread.Sleep(MillisecondsBetweenTries);
            }
        }
    }

    /// <summary>Renames a damaged file, so that it isn't overwritten.</summary>
    public static void KeepDamagedFile(string path)
    {
        string date = DateTime.Now.ToString("yyyy-MM-dd-HHmmss-fffffff", CultureInfo.InvariantCulture);
        File.Move(path, $"{path}.damaged-{date}");
    }

    /// <summary>Replaces a file. Retries for a moment on Windows if another program has opened it.</summary>
    public static void Replace(string from, string to)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                File.Move(from, to, overwrite: true);
                return;
            }
            catch (Exception e) when (tries < MaxTries && IsInUse(e))
            {
                Thread.Sleep(MillisecondsBetweenTries);
            }
        }
    }

    /// <summary>Returns whether an exception can mean that another program has opened the file.</summary>
    private static bool IsInUse(Exception e) =>
        OperatingSystem.IsWindows() && e is (IOException or UnauthorizedAccessException) and not FileNotFoundException;
}
