using System.Globalization;

namespace VelkGame.Engine;

/// <summary>Writes files so that a crash leaves either the old or the new content.</summary>
public static class SafeFile
{
    /// <summary>Suffix of a file while it's being written.</summary>
    public const string TempSuffix = ".new";

    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        string folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        Directory.CreateDirectory(folder);
        string draft = path + TempSuffix;
        using (var stream = new FileStream(draft, FileMode.Create, FileAccess.Write))
        {
            stream.Write(content);
            stream.Flush(flushToDisk: true);
        }
        Move(draft, path);
    }

    /// <summary>Reads a file. Retries for a moment if another program has locked it.</summary>
    public static byte[] Read(string path)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                // If another program has opened the file, Windows only lets us read it if we allow what that program is doing.
                using var stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
                byte[] content = new byte[stream.Length];
                stream.ReadExactly(content);
                return content;
            }
            catch (IOException) when (tries < 20) { Thread.Sleep(50); }
        }
    }

    /// <summary>Renames a damaged file, so that it isn't overwritten.</summary>
    public static void KeepDamagedFile(string path)
    {
        string date = DateTime.Now.ToString("yyyy-MM-dd-HHmmss-fffffff", CultureInfo.InvariantCulture);
        File.Move(path, $"{path}.damaged-{date}");
    }

    /// <summary>Replaces a file. Retries for a moment on Windows if another program has opened it.</summary>
    public static void Move(string from, string to)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                File.Move(from, to, overwrite: true);
                return;
            }
            catch (Exception e) when (OperatingSystem.IsWindows() && tries < 20
                && e is (IOException or UnauthorizedAccessException) and not FileNotFoundException)
            {
                Thread.Sleep(50);
            }
        }
    }
}
