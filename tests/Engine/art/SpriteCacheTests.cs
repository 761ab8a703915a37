/*
 * Checks that a sprite saved to disk comes back with the same area and pixels, and that a
 * different scale or a damaged or shortened file never yields wrong ones. The constructor saves
 * one sprite and waits until it can be read, so the tests start from one complete file. xUnit
 * creates a new instance for each test, so each has its own folder, which Dispose deletes.
 */
using SkiaSharp;

namespace VelkGame.Tests;

public sealed class SpriteCacheTests : IDisposable
{
    private const float Scale = .5f;

    /// <summary>
    /// The corners are left, top, right and bottom, so the area is 4 wide and 6 high, which takes
    /// 96 bytes of pixels.
    /// </summary>
    private static readonly SKRectI Area = new(-1, -2, 3, 4);

    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly DrawnPicture _picture = (DrawnPicture)Pictures.Get("icon-sword");
    /// <summary>
    /// The bytes count from 0 to 95 without repeating, so a shifted or swapped byte can't go
    /// unnoticed.
    /// </summary>
    private readonly byte[] _pixels = [.. Enumerable.Range(0, Area.Width * Area.Height * 4).Select(i => (byte)i)];
    private readonly SpriteCache _cache;

    public SpriteCacheTests()
    {
        _cache = new SpriteCache(_folder);
        _cache.SaveSprite(_picture, new Sprite(Scale) { Area = Area }, _pixels);
        // The file may not be readable as soon as SaveSprite returns, so loading is retried for up
        // to 20 seconds.
        bool isSaved = SpinWait.SpinUntil(() => TryRead() != null, TimeSpan.FromSeconds(20));
        Assert.True(isSaved, "The sprite wasn't saved");
    }

    /// <summary>
    /// Single throws unless the folder holds exactly one file.
    /// </summary>
    private string SavedFile => Directory.GetFiles(_folder, "*", SearchOption.AllDirectories).Single();

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Saved_sprite_can_be_loaded()
    {
        Sprite sprite = TryRead()!;
        Assert.Equal(Area, sprite.Area);
        Assert.Equal(_pixels, GetPixels(sprite));
    }

    [Fact]
    public void Sprite_saved_at_a_different_scale_is_not_loaded() =>
        Assert.False(_cache.TryLoadSprite(_picture, new Sprite(.75f)));

    [Fact]
    public void Damaged_sprite_file_never_results_in_wrong_pixels()
    {
        string file = SavedFile;
        byte[] content = File.ReadAllBytes(file);
        for (int i = 0; i < content.Length; i++)
        {
            byte[] damaged = [.. content];
            damaged[i] ^= 0x10;
            File.WriteAllBytes(file, damaged);
            // Damaged files aren't loaded, unless the changed bit has no effect. In that case, the pixels must be right.
            if (TryRead() is not { } sprite) continue;
            Assert.True(_pixels.SequenceEqual(GetPixels(sprite)), $"Damage in byte {i} isn't noticed");
        }
    }

    [Fact]
    public void Incomplete_sprite_file_is_not_loaded()
    {
        string file = SavedFile;
        File.WriteAllBytes(file, File.ReadAllBytes(file)[..20]);
        Assert.Null(TryRead());
    }

    private Sprite? TryRead()
    {
        var sprite = new Sprite(Scale);
        return _cache.TryLoadSprite(_picture, sprite) ? sprite : null;
    }

    private static byte[] GetPixels(Sprite sprite)
    {
        using SKPixmap pixels = sprite.Image!.PeekPixels();
        return pixels.GetPixelSpan().ToArray();
    }
}
