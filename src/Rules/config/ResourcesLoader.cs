using System.Text;

namespace VelkGame;

/// <summary>Reads the game's data files by resource name, such as "ConfigData/ItemListConfig". Any thread may read.</summary>
public static class ResourcesLoader
{
    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>The content of the file; null if there is none.</summary>
    public static byte[]? ReadBytes(string resource)
    {
        string path = Path.Combine(Folder, resource.ToLowerInvariant() + ".assets");
        return File.Exists(path) ? File.ReadAllBytes(path) : null;
    }

    public static string? ReadText(string resource) => ReadBytes(resource) is { } bytes ? Encoding.UTF8.GetString(bytes) : null;
}
