using System.IO.Compression;
using System.Text;

namespace VelkGame;

/// <summary>
/// Files that belong together, in a zip file or a plain folder. Its file "dependencies" names, a line each, the bundles that
/// must be open with it.
/// </summary>
public sealed class AssetBundle(string path) : IDisposable
{
    private readonly ZipArchive? _zip = Directory.Exists(path) ? null : ZipFile.OpenRead(path);

    public IEnumerable<string> Dependencies => Encoding.UTF8.GetString(Load("dependencies") ?? [])
        .Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    /// <summary>The content of a file, found by its name without extension and case; null if there is none.</summary>
    public byte[]? Load(string name)
    {
        if (_zip == null) return Directory.EnumerateFiles(path).FirstOrDefault(IsIt) is { } file ? File.ReadAllBytes(file) : null;
        if (_zip.Entries.FirstOrDefault(entry => IsIt(entry.FullName)) is not { } packed) return null;
        using Stream stream = packed.Open();
        using var content = new MemoryStream();
        stream.CopyTo(content);
        return content.ToArray();

        bool IsIt(string file) => Path.GetFileNameWithoutExtension(file).Equals(name, StringComparison.OrdinalIgnoreCase);
    }

    public void Dispose() => _zip?.Dispose();
}

/// <summary>
/// An open bundle that several users share. Whoever loads it owns one reference and gives it back with <see cref="Unload"/>.
/// </summary>
public sealed class AssetBundleInfo(string name, AssetBundle bundle)
{
    public string name { get; } = name;
    public AssetBundle assetBundle { get; } = bundle;
    public int refCount { get; internal set; }

    /// <summary>Seconds left before an unused bundle is closed.</summary>
    internal double LifeTime { get; set; }

    /// <summary>The bundles that this one keeps open.</summary>
    internal List<AssetBundleInfo> Dependencies { get; } = [];

    /// <param name="delay">Keeps the bundle open for some seconds, in case it is wanted again.</param>
    public void Unload(bool delay) => AssetBundleManager.Instance.Release(this, delay);
}
