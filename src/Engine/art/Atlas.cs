using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Keeps small sprites together in a few large textures of the graphics card: drawing many pictures from one texture is four
/// times as fast as from one for each.
/// </summary>
internal sealed class Atlas(GRRecordingContext context, float scale) : IDisposable
{
    private const int Side = 1024, Gap = 1, MostPages = 10;

    // Larger windows have larger pictures.
    private readonly int _mostPages = (int)(MostPages * Math.Max(scale * scale, 1));
    private readonly List<Page> _pages = [];

    public GRRecordingContext Context => context;

    /// <summary>So full that it is better to begin anew with what is still drawn.</summary>
    public bool Full => _pages.Count > _mostPages;

    public static bool Takes(SKImage image) => image.Width <= Side / 2 && image.Height <= Side / 2;

    public void Add(IEnumerable<Sprite> sprites)
    {
        // Tall ones first: rows waste less that way.
        foreach (Sprite sprite in sprites.OrderByDescending(s => s.Image!.Height))
        {
            if (_pages.Exists(page => page.TryTake(sprite))) continue;
            // Without memory for another page the rest is drawn from where it is.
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
        // Otherwise Skia keeps their memory for others of the same size.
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

            // The snapshot must be gone before the surface changes, or Skia copies the whole page.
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
