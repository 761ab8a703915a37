using System.IO.Compression;
using System.Text;

namespace VelkGame;

/// <summary>A zip file or folder with assets. Its file "dependencies" lists the bundles that it needs, one per line.</summary>
public sealed class AssetBundle(string path) : IDisposable
{
    private readonly ZipArchive? _zip = Directory.Exists(path) ? null : ZipFile.OpenRead(path);

    public IEnumerable<string> Dependencies => Encoding.UTF8.GetString(Load("dependencies") ?? [])
        .Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    /// <summary>
    /// Returns the content of a file, or null if it doesn't exist. The name has no extension, and its case doesn't matter.
    /// </summary>
    public byte[]? Load(string name)
    {
        if (_zip == null)
        {
            string? file = Directory.EnumerateFiles(path).FirstOrDefault(HasName);
            return file == null ? null : File.ReadAllBytes(file);
        }

        ZipArchiveEntry? entry = _zip.Entries.FirstOrDefault(file => HasName(file.FullName));
        if (entry == null) return null;

        using Stream stream = entry.Open();
        using var content = new MemoryStream();
        stream.CopyTo(content);
        return content.ToArray();

        bool HasName(string file) => Path.GetFileNameWithoutExtension(file).Equals(name, StringComparison.OrdinalIgnoreCase);
    }

    public void Dispose() => _zip?.Dispose();
}

/// <summary>
/// An open asset bundle that's shared by its users. Each of them has to call <see cref="Unload"/> when they no longer need it.
/// </summary>
public sealed class AssetBundleInfo(string name, AssetBundle bundle)
{
    public string name { get; } = name;
    public AssetBundle assetBundle { get; } = bundle;
    public int refCount { get; internal set; }

    /// <summary>Seconds left before an unused bundle is closed.</summary>
    internal double LifeTime { get; set; }

    /// <summary>The bundles that this one needs and keeps open.</summary>
    internal List<AssetBundleInfo> Dependencies { get; } = [];

    /// <param name="delay">Whether to keep the bundle open for a few seconds, in case it's needed again.</param>
    public void Unload(bool delay) => AssetBundleManager.Instance.Release(this, delay);
}
