namespace VelkGame.Engine;

/// <summary>Finds content files by their path, with or without extension. Upper and lower case don't matter.</summary>
public sealed class Assets(string folder)
{
    private readonly Lazy<Dictionary<string, string>> _files = new(() => IndexFiles(folder));

    /// <summary>Returns the full path of a file, or null if it doesn't exist.</summary>
    public string? FindFile(string path) => _files.Value.GetValueOrDefault(NormalizePath(path));

    private static Dictionary<string, string> IndexFiles(string folder)
    {
        var files = new Dictionary<string, string>();
        if (!Directory.Exists(folder)) return files;
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            string path = NormalizePath(Path.GetRelativePath(folder, file));
            // Callers can leave out the extension, so add the path without it as well.
            files[path] = file;
            files.TryAdd(Path.ChangeExtension(path, null), file);
        }
        return files;
    }

    private static string NormalizePath(string path) => path.Replace('\\', '/').Trim('/').ToLowerInvariant();
}
