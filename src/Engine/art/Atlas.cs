using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Packs small sprites into a few large textures on the graphics card. Drawing many pictures from the same texture is four times
/// as fast as using a texture for each.
/// </summary>
internal sealed class Atlas(GRRecordingContext context, float scale) : IDisposable
{
    private const int PageSize = 1024, Gap = 1, BasePages = 10;

    // Pictures have more pixels in a larger window, so allow more pages.
    private readonly int _maxPages = (int)(BasePages * Math.Max(scale * scale, 1));
    private readonly List<Page> _pages = [];

    public GRRecordingContext Context => context;

    /// <summary>Whether the atlas should be replaced with a new one that only contains the sprites still in use.</summary>
    public bool IsFull => _pages.Count > _maxPages;

    public static bool IsSmallEnough(SKImage image) => image.Width <= PageSize / 2 && image.Height <= PageSize / 2;

    public void Add(IEnumerable<Sprite> sprites)
    {
        // Adding tall sprites first wastes less space in the rows.
        foreach (Sprite sprite in sprites.OrderByDescending(s => s.Image!.Height))
        {
            bool isAdded = _pages.Exists(page => page.TryAdd(sprite));
            if (isAdded) continue;

            var size = new SKImageInfo(PageSize, PageSize, SKColorType.Rgba8888);
            // If there's no memory for another page, the remaining sprites keep their own images.
            if (SKSurface.Create(context, budgeted: true, size) is not { } surface) break;

            surface.Canvas.Clear(SKColors.Transparent);
            var newPage = new Page(surface);
            newPage.TryAdd(sprite);
            _pages.Add(newPage);
        }
        foreach (Page page in _pages) page.UpdateImage();
    }

    public void Dispose()
    {
        foreach (Page page in _pages) page.Dispose();
        _pages.Clear();
        // Free the memory now. Otherwise, Skia would keep it for new textures of the same size.
        (context as GRContext)?.PurgeUnusedResources(milliseconds: 0);
    }

    private sealed class Page(SKSurface surface) : IDisposable
    {
        private readonly List<Sprite> _sprites = [];
        private SKImage? _image;
        private int _x, _y, _rowHeight;

        /// <summary>Copies a sprite to the page. Returns false if there isn't enough space.</summary>
        public bool TryAdd(Sprite sprite)
        {
            SKImage image = sprite.Image!;
            bool startsRow = _x + image.Width > PageSize;
            int x = startsRow ? 0 : _x;
            int y = startsRow ? _y + _rowHeight : _y;
            int rowHeight = startsRow ? 0 : _rowHeight;
            if (y + image.Height > PageSize) return false;

            // Dispose the snapshot before changing the surface. Otherwise, Skia copies the whole page.
            _image?.Dispose();
            _image = null;
            surface.Canvas.DrawImage(image, x, y, SKSamplingOptions.Default);

            sprite.ImagePosition = new SKPointI(x, y);
            sprite.IsInAtlas = true;
            _sprites.Add(sprite);

            _x = x + image.Width + Gap;
            _y = y;
            _rowHeight = Math.Max(rowHeight, image.Height + Gap);

            // The sprite now uses the page's image, so its own is no longer needed.
            image.Dispose();
            return true;
        }

        public void UpdateImage()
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
