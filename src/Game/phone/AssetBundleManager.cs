using System.Collections;

namespace VelkGame;

/// <summary>
/// Opens asset bundles, along with the bundles that they depend on, and closes them when they're no longer used. A bundle can
/// have variants for the player's language or for low quality.
/// </summary>
public sealed class AssetBundleManager : BehaviourSingleton<AssetBundleManager>
{
    private const string Extension = ".assets";
    private const double CacheTime = 5;

    private readonly Dictionary<string, AssetBundleInfo?> _bundles = [];
    private readonly HashSet<string> _retainedNames = [];
    private readonly List<AssetBundleInfo> _unused = [];
    private string[] _languages = [];

    public override int priority => 10;

    /// <summary>The folder with the bundles, whose file names are in lowercase.</summary>
    public string Folder { get; set; } = Path.Combine(App.Current.Host.ContentFolder, "bundles");

    /// <summary>Whether the names of all bundles are known.</summary>
    public bool isReady { get; private set; }

    /// <summary>Finds all bundles. No bundle can be loaded before this has been called.</summary>
    public IEnumerator LoadManifest()
    {
        if (Directory.Exists(Folder))
        {
            foreach (string path in Directory.EnumerateFileSystemEntries(Folder, "*" + Extension, SearchOption.AllDirectories))
            {
                string name = Path.GetRelativePath(Folder, path).Replace('\\', '/').ToLowerInvariant();
                // The bundle itself is only opened when it's needed.
                _bundles.TryAdd(name, null);
            }
        }
        isReady = true;
        yield break;
    }

    public void SetCurrentLanguage(string current, string fallback) =>
        _languages = [current.ToLowerInvariant(), fallback.ToLowerInvariant()];

    public bool Existed(string resource) => _bundles.ContainsKey(GetFileName(resource));

    /// <summary>Keeps a bundle open after it has been loaded.</summary>
    public void AddRetainBundleName(string resource) => _retainedNames.Add(GetFileName(resource));

    /// <summary>Returns a bundle, or null if it doesn't exist. The caller has to unload it when it's no longer needed.</summary>
    public AssetBundleInfo? LoadBundle(string name, bool localized = false)
    {
        string file = GetBundleFilename(name, localized);
        if (!_bundles.TryGetValue(file, out AssetBundleInfo? info)) return null;

        // The entries of closed bundles are null.
        info ??= OpenBundle(file);
        info.refCount++;
        return info;
    }

    /// <summary>
    /// Returns the file name of a bundle. If there's a variant for the player's language or for low quality, returns that one.
    /// </summary>
    public string GetBundleFilename(string resource, bool localized)
    {
        string file = GetFileName(resource);
        IEnumerable<string> variants = [];
        if (localized)
        {
            int nameStart = file.LastIndexOf('/') + 1;
            variants = _languages.Select(language => file.Insert(nameStart, language + "/"));
        }
        if (QualityUtil.QualityLevel == QualityLevel.Low) variants = variants.Append(file.Replace("_lod1", "_lod2"));

        return variants.FirstOrDefault(_bundles.ContainsKey) ?? file;
    }

    public override void Destroy()
    {
        foreach (AssetBundleInfo? info in _bundles.Values) info?.assetBundle.Dispose();
        base.Destroy();
    }

    internal void Release(AssetBundleInfo info, bool delay)
    {
        if (info.refCount == 0) return;

        bool isLastUser = info.refCount == 1;
        // Don't subtract the last user of a retained bundle, so that it stays open.
        if (isLastUser && _retainedNames.Contains(info.name)) return;

        info.refCount--;
        if (!isLastUser) return;

        if (delay)
        {
            info.LifeTime = CacheTime;
            if (!_unused.Contains(info)) _unused.Add(info);
        }
        else
        {
            Close(info);
        }
    }

    /// <summary>Closes bundles that haven't been used for a while.</summary>
    protected override void FixedUpdate()
    {
        foreach (AssetBundleInfo info in _unused.ToArray())
        {
            if (info.refCount > 0)
            {
                _unused.Remove(info);
                continue;
            }

            info.LifeTime -= Clock.FixedStep;
            if (info.LifeTime <= 0) Close(info);
        }
    }

    private AssetBundleInfo OpenBundle(string file)
    {
        var info = new AssetBundleInfo(file, new AssetBundle(Path.Combine(Folder, file)));
        _bundles[file] = info;
        foreach (string name in info.assetBundle.Dependencies)
        {
            AssetBundleInfo? dependency = LoadBundle(name);
            if (dependency != null) info.Dependencies.Add(dependency);
        }
        return info;
    }

    private void Close(AssetBundleInfo info)
    {
        _unused.Remove(info);
        _bundles[info.name] = null;
        info.assetBundle.Dispose();
        foreach (AssetBundleInfo dependency in info.Dependencies) Release(dependency, delay: true);
    }

    private static string GetFileName(string resource) =>
        (Path.HasExtension(resource) ? resource : resource + Extension).ToLowerInvariant();
}
