using System.Globalization;

namespace VelkGame.Engine;

/// <summary>Writes files so that a crash leaves the old or the new content, never half of it.</summary>
public static class SafeFile
{
    /// <summary>What the name of a file ends with while it is being written.</summary>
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

    /// <summary>Reads a file, which another program may hold for a moment.</summary>
    public static byte[] Read(string path)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                // Windows refuses who doesn't allow the others what they do with the file already.
                using var stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
                byte[] content = new byte[stream.Length];
                stream.ReadExactly(content);
                return content;
            }
            catch (IOException) when (tries < 20) { Thread.Sleep(50); }
        }
    }

    /// <summary>Keeps a damaged file under a name that no later one takes.</summary>
    public static void KeepDamagedFile(string path)
    {
        string date = DateTime.Now.ToString("yyyy-MM-dd-HHmmss-fffffff", CultureInfo.InvariantCulture);
        File.Move(path, $"{path}.damaged-{date}");
    }

    /// <summary>
    /// Moves a file over another. Windows refuses that while a program looks into one of them, which soon ends.
    /// </summary>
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
