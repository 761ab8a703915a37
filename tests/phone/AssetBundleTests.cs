/*
 * Checks how AssetBundleManager opens, shares and closes bundles, using real files in a temporary
 * folder. The constructor writes two zip bundles and one bundle that is a plain folder, points the
 * manager at them and starts loading the manifest. The tests then load bundles by name and read
 * their entries through GetText.
 */
using System.IO.Compression;
using System.Text;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class AssetBundleTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;

    public AssetBundleTests()
    {
        CreateZip("town.assets", ("dependencies", "shared"), ("map", "a town"));
        CreateZip("de-de/town.assets", ("map", "eine Stadt"));
        Directory.CreateDirectory(Path.Combine(_folder, "shared.assets"));
        File.WriteAllText(Path.Combine(_folder, "shared.assets/Stones.txt"), "stones");
        // The folder has to be set before LoadManifest starts, and the bundles have to exist by
        // then.
        AssetBundleManager.Instance.Folder = _folder;
        _app.App.Routines.Start(AssetBundleManager.Instance.LoadManifest());
    }

    public void Dispose()
    {
        _app.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Bundle_stays_open_while_it_is_used_and_for_a_few_seconds_afterward()
    {
        AssetBundleManager bundles = AssetBundleManager.Instance;
        AssetBundleInfo town = bundles.LoadBundle("Town")!;
        // Names ignore case, so this is a second use of the same bundle and needs an Unload of its
        // own.
        Assert.Same(town, bundles.LoadBundle("town"));
        Assert.Equal("a town", GetText(town, "Map"));

        // The town's bundle depends on this one.
        AssetBundleInfo shared = bundles.LoadBundle("shared")!;
        Assert.Equal("stones", GetText(shared, "stones"));
        // This gives up the test's own use at once, but the town still holds the bundle.
        shared.Unload(delay: false);

        // The town's bundle is still open after four seconds, and closes after five.
        town.Unload(delay: true);
        town.Unload(delay: true);
        _app.Step(4);
        // Loading again within the delay cancels the pending close, so the next Unload starts a
        // new wait of five seconds.
        Assert.Same(town, bundles.LoadBundle("town"));
        town.Unload(delay: true);
        _app.Step(5.1);
        Assert.NotSame(town, bundles.LoadBundle("town"));
        Assert.Same(shared, bundles.LoadBundle("shared"));
    }

    [Fact]
    public void Localized_bundle_is_loaded_if_requested()
    {
        AssetBundleManager.Instance.SetCurrentLanguage("de-DE", "en-US");
        Assert.Equal("eine Stadt", GetText(AssetBundleManager.Instance.LoadBundle("Town", localized: true)!, "map"));
        Assert.Equal("a town", GetText(AssetBundleManager.Instance.LoadBundle("Town")!, "map"));
    }

    private static string GetText(AssetBundleInfo info, string name) => Encoding.UTF8.GetString(info.assetBundle.Load(name)!);

    private void CreateZip(string name, params (string Name, string Text)[] files)
    {
        string path = Path.Combine(_folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using ZipArchive zip = ZipFile.Open(path, ZipArchiveMode.Create);
        foreach ((string file, string text) in files)
        {
            // A zip in Create mode can have one open entry at a time, so each writer is closed
            // before the next entry is created.
            using var writer = new StreamWriter(zip.CreateEntry(file).Open());
            writer.Write(text);
        }
    }
}
