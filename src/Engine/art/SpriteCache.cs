using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Saves sprites on disk, so that the game doesn't have to render them again in the next run. Each version of the art and the
/// code uses a folder of its own, and those of other versions are deleted.
/// </summary>
internal sealed class SpriteCache
{
    private const int MaxFiles = 8000, MaxSideLength = 8192;

    // Reading all art takes longer than opening a window, so do it in the background.
    private readonly Task<string> _folder;
    private volatile bool _hasFailed;

    public SpriteCache(string folder)
    {
        _folder = Task.Run(() => Path.Combine(folder, GetVersion()));
        _folder.ContinueWith(own => Guard.Call(() => DeleteOldFiles(folder, own.Result), "Tidying the drawn pictures"));
    }

    /// <summary>Loads the pixels of a sprite. Returns false if they haven't been saved or are damaged.</summary>
    public bool TryRead(DrawnPicture picture, Sprite sprite)
    {
        if (picture.CacheKey == null) return false;
        string file = "";
        try
        {
            file = GetPath(picture, sprite);
            if (!File.Exists(file)) return false;
            // The zlib format has a checksum at the end, so damaged files are detected.
            using var stream = new ZLibStream(File.OpenRead(file), CompressionMode.Decompress);
            var place = new SKRectI[1];
            stream.ReadExactly(MemoryMarshal.AsBytes(place.AsSpan()));
            var info = new SKImageInfo(place[0].Width, place[0].Height);
            if (info.Width is < 1 or > MaxSideLength || info.Height is < 1 or > MaxSideLength)
                throw new InvalidDataException($"no picture is {info.Width} by {info.Height} pixels large");
            using SKData pixels = SKData.Create(info.BytesSize);
            stream.ReadExactly(pixels.Span);
            if (stream.ReadByte() >= 0) throw new InvalidDataException("it is too long");
            sprite.Area = place[0];
            sprite.Image = SKImage.FromPixels(info, pixels);
            return true;
        }
        catch (Exception e)
        {
            // Whatever the reason is, the picture can be rendered again.
            EngineLog.Warn($"{file} can't be read: {e.Message}");
            return false;
        }
    }

    public void Write(DrawnPicture picture, Sprite sprite, ReadOnlySpan<byte> pixels)
    {
        if (_hasFailed || picture.CacheKey == null) return;
        string file = GetPath(picture, sprite);
        SKRectI place = sprite.Area;
        // Don't copy to an array, because the garbage collector keeps large arrays in memory for a long time.
        SKData copy = SKData.CreateCopy(pixels);
        Task.Run(() =>
        {
            using SKData content = copy;
            try { Save(file, place, content.Span); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Log this only once, because all other files would fail for the same reason.
                if (!_hasFailed) EngineLog.Warn($"Drawn pictures can't be kept: {e.Message}");
                _hasFailed = true;
            }
        });
    }

    private static void Save(string file, SKRectI place, ReadOnlySpan<byte> pixels)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        string draft = $"{file}.{Environment.CurrentManagedThreadId}";
        using (var stream = new ZLibStream(File.Create(draft), CompressionLevel.Fastest))
        {
            stream.Write(MemoryMarshal.AsBytes([place]));
            stream.Write(pixels);
        }
        File.Move(draft, file, overwrite: true);
    }

    private string GetPath(DrawnPicture picture, Sprite sprite)
    {
        byte[] hash = SHA256.HashData(Encoding.UTF8.GetBytes($"{picture.CacheKey} {picture.Width * sprite.Scale:f0}"));
        return Path.Combine(_folder.Result, Convert.ToHexString(hash, 0, 10));
    }

    private static void DeleteOldFiles(string folder, string own)
    {
        if (!Directory.Exists(folder)) return;
        foreach (string other in Directory.EnumerateDirectories(folder))
            if (other != own || Directory.EnumerateFiles(other).Skip(MaxFiles).Any()) Directory.Delete(other, recursive: true);
    }

    private static string GetVersion()
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(SpriteCache).Module.ModuleVersionId.ToByteArray());
        foreach (string file in Directory.EnumerateFiles(ArtLibrary.Folder).Order(StringComparer.Ordinal))
            hash.AppendData(File.ReadAllBytes(file));
        return Convert.ToHexString(hash.GetHashAndReset(), 0, 8);
    }
}
