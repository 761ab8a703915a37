using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Saves sprites on disk, so that the game doesn't have to render them again in the next run. Each version of the art and the
/// code uses a folder of its own. The folders of other versions are deleted.
/// </summary>
internal sealed class SpriteCache
{
    private const int MaxFiles = 8000, MaxSideLength = 8192;

    // The folder's name depends on the content of all art files. Reading them takes longer than opening a window, so do it in the
    // background.
    private readonly Task<string> _folder;
    private volatile bool _hasFailed;

    public SpriteCache(string folder)
    {
        _folder = Task.Run(() => Path.Combine(folder, GetCodeAndArtHash()));
        _folder.ContinueWith(
            task => Guard.Call(() => DeleteOldFiles(folder, task.Result), "Deleting old pictures from the cache"));
    }

    /// <summary>Loads the pixels of a sprite. Returns false if they haven't been saved or are damaged.</summary>
    public bool TryLoadSprite(DrawnPicture picture, Sprite sprite)
    {
        if (picture.CacheKey == null) return false;
        string file = "";
        try
        {
            file = GetPath(picture, sprite);
            if (!File.Exists(file)) return false;
            ReadFile(file, sprite);
            return true;
        }
        catch (Exception e)
        {
            // Whatever the reason is, the picture can be rendered again.
            EngineLog.Warn($"{file} can't be read: {e.Message}");
            return false;
        }
    }

    public void SaveSprite(DrawnPicture picture, Sprite sprite, ReadOnlySpan<byte> pixels)
    {
        if (_hasFailed || picture.CacheKey == null) return;

        string file = GetPath(picture, sprite);
        SKRectI area = sprite.Area;
        // Don't copy to an array, because the garbage collector keeps large arrays in memory for a long time.
        SKData copy = SKData.CreateCopy(pixels);
        Task.Run(() =>
        {
            using (copy) TryWriteFile(file, area, copy.Span);
        });
    }

    private static void ReadFile(string file, Sprite sprite)
    {
        // The zlib format has a checksum at the end, so damaged files are detected.
        using var stream = new ZLibStream(File.OpenRead(file), CompressionMode.Decompress);
        // The file contains the area that the sprite covers, followed by its pixels.
        var area = new SKRectI[1];
        stream.ReadExactly(MemoryMarshal.AsBytes(area.AsSpan()));
        var size = new SKImageInfo(area[0].Width, area[0].Height);
        if (size.Width is < 1 or > MaxSideLength || size.Height is < 1 or > MaxSideLength)
            throw new InvalidDataException($"a picture can't have {size.Width} x {size.Height} pixels");

        using SKData pixels = SKData.Create(size.BytesSize);
        stream.ReadExactly(pixels.Span);
        bool isAtEnd = stream.ReadByte() < 0;
        if (!isAtEnd) throw new InvalidDataException("the file is too long");

        sprite.Area = area[0];
        sprite.Image = SKImage.FromPixels(size, pixels);
    }

    private void TryWriteFile(string file, SKRectI area, ReadOnlySpan<byte> pixels)
    {
        try
        {
            WriteFile(file, area, pixels);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Log this only once, because all other files would fail for the same reason.
            if (!_hasFailed) EngineLog.Warn($"Rendered pictures can't be saved: {e.Message}");
            _hasFailed = true;
        }
    }

    private static void WriteFile(string file, SKRectI area, ReadOnlySpan<byte> pixels)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        // Write to a temporary file first, so that the cache never contains an incomplete one.
        string tempFile = $"{file}.{Environment.CurrentManagedThreadId}";
        using (var stream = new ZLibStream(File.Create(tempFile), CompressionLevel.Fastest))
        {
            stream.Write(MemoryMarshal.AsBytes([area]));
            stream.Write(pixels);
        }
        SafeFile.Replace(tempFile, file);
    }

    private string GetPath(DrawnPicture picture, Sprite sprite)
    {
        float widthInPixels = picture.Width * sprite.Scale;
        string key = $"{picture.CacheKey} {widthInPixels:f0}";
        byte[] hash = SHA256.HashData(Encoding.UTF8.GetBytes(key));
        return Path.Combine(_folder.Result, Convert.ToHexString(hash, 0, 10));
    }

    private static void DeleteOldFiles(string cacheFolder, string currentFolder)
    {
        if (!Directory.Exists(cacheFolder)) return;
        foreach (string folder in Directory.EnumerateDirectories(cacheFolder))
            if (folder != currentFolder || HasTooManyFiles(folder)) Directory.Delete(folder, recursive: true);
    }

    private static bool HasTooManyFiles(string folder) => Directory.EnumerateFiles(folder).Skip(MaxFiles).Any();

    private static string GetCodeAndArtHash()
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(SpriteCache).Module.ModuleVersionId.ToByteArray());
        foreach (string file in Directory.EnumerateFiles(ArtLibrary.Folder).Order(StringComparer.Ordinal))
            hash.AppendData(File.ReadAllBytes(file));
        return Convert.ToHexString(hash.GetHashAndReset(), 0, 8);
    }
}
