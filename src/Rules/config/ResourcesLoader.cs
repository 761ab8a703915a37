using System.Text;

namespace VelkGame;

/// <summary>Reads data files by resource name, such as "ConfigData/ItemListConfig". Can be called from any thread.</summary>
public static class ResourcesLoader
{
    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Returns the content of a file, or null if it doesn't exist.</summary>
    public static byte[]? ReadBytes(string resource)
    {
        string path = Path.Combine(Folder, resource.ToLowerInvariant() + ".assets");
        return File.Exists(path) ? File.ReadAllBytes(path) : null;
    }

    public static string? ReadText(string resource) => ReadBytes(resource) is { } bytes ? Encoding.UTF8.GetString(bytes) : null;
}
