using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Packs small sprites into a few large textures on the graphics card. Drawing many pictures from the same texture is four times
/// as fast as using a texture for each.
/// </summary>
internal sealed class Atlas(GRRecordingContext context, float scale) : IDisposable
{
    private const int Side = 1024, Gap = 1, MostPages = 10;

    // Pictures have more pixels in larger windows.
    private readonly int _mostPages = (int)(MostPages * Math.Max(scale * scale, 1));
    private readonly List<Page> _pages = [];

    public GRRecordingContext Context => context;

    /// <summary>
    /// Whether the atlas is so full that it's better to replace it with a new one, which only contains what's still in use.
    /// </summary>
    public bool Full => _pages.Count > _mostPages;

    public static bool Takes(SKImage image) => image.Width <= Side / 2 && image.Height <= Side / 2;

    public void Add(IEnumerable<Sprite> sprites)
    {
        // Adding tall sprites first wastes less space in the rows.
        foreach (Sprite sprite in sprites.OrderByDescending(s => s.Image!.Height))
        {
            if (_pages.Exists(page => page.TryTake(sprite))) continue;
            // If there's no memory for another page, the remaining sprites keep their own images.
            if (SKSurface.Create(context, true, new SKImageInfo(Side, Side, SKColorType.Rgba8888)) is not { } surface) break;
            surface.Canvas.Clear(SKColors.Transparent);
            var added = new Page(surface);
            _pages.Add(added);
            added.TryTake(sprite);
        }
        foreach (Page page in _pages) page.Refresh();
    }

    public void Dispose()
    {
        foreach (Page page in _pages) page.Dispose();
        _pages.Clear();
        // Otherwise, Skia keeps the memory for new textures of the same size.
        (context as GRContext)?.PurgeUnusedResources(0);
    }

    private sealed class Page(SKSurface surface) : IDisposable
    {
        private readonly List<Sprite> _sprites = [];
        private SKImage? _image;
        private int _x, _y, _rowHeight;

        public bool TryTake(Sprite sprite)
        {
            SKImage image = sprite.Image!;
            int x = _x, y = _y, row = _rowHeight;
            if (x + image.Width > Side) (x, y, row) = (0, y + row, 0);
            if (y + image.Height > Side) return false;

            // Dispose the snapshot before changing the surface. Otherwise, Skia copies the whole page.
            _image?.Dispose();
            _image = null;
            surface.Canvas.DrawImage(image, x, y, SKSamplingOptions.Default);
            sprite.At = new SKPointI(x, y);
            sprite.InAtlas = true;
            _sprites.Add(sprite);
            (_x, _y, _rowHeight) = (x + image.Width + Gap, y, Math.Max(row, image.Height + Gap));
            image.Dispose();
            return true;
        }

        public void Refresh()
        {
            if (_image != null) return;
            _image = surface.Snapshot();
            foreach (Sprite sprite in _sprites) sprite.Image = _image;
        }

        public void Dispose()
        {
            foreach (Sprite sprite in _sprites) sprite.Image = null;
            _image?.Dispose();
            surface.Dispose();
        }
    }
}
