using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A picture that lies flat on the ground of a scene. It's split into tiles, which are only rendered when they come into view.
/// </summary>
public sealed class Ground : Node
{
    private const float StripHeight = 3, CoarseScale = 1 / 8f;
    private const int TilePixels = 512;

    /// <summary>Margin around the view, in pixels, in which tiles are rendered ahead of time.</summary>
    private const int RenderMargin = 128;

    private static readonly SKPaint PlainPaint = new();
    private static readonly SKSamplingOptions Sampling = new(SKFilterMode.Linear);

    private readonly SceneCamera _camera;
    private readonly float _pixelsPerUnit;
    private readonly Tile _whole;
    private readonly List<Tile> _tiles = [];

    /// <param name="area">The area that the picture covers: x from left to right, z from top (far) to bottom (near).</param>
    public Ground(Picture picture, SKRect area, SceneCamera camera, float pixelsPerUnit = 3)
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Area = area;
        _camera = camera;
        _pixelsPerUnit = pixelsPerUnit;

        int width = (int)Math.Abs(area.Width * pixelsPerUnit);
        int height = (int)Math.Abs(area.Height * pixelsPerUnit);
        var wholeArea = new SKRectI(0, 0, width, height);
        var shapes = new Lazy<SKPicture>(() => RecordPicture(picture, wholeArea));
        string? key = (picture as DrawnPicture)?.CacheKey;
        _whole = new Tile(shapes, wholeArea, key);
        for (int y = 0; y < height; y += TilePixels)
        {
            for (int x = 0; x < width; x += TilePixels)
            {
                SKRectI tileArea = SKRectI.Intersect(wholeArea, SKRectI.Create(x, y, TilePixels, TilePixels));
                _tiles.Add(new Tile(shapes, tileArea, key));
            }
        }
        Scope.OnEnd(() => _tiles.ForEach(tile => tile.DropSprites()));
    }

    public SKRect Area { get; }

    /// <summary>Whether all tiles in view have been rendered. If not, this also requests the missing ones.</summary>
    public bool Ready => RequestTiles(GetVisibleArea());

    protected override void OnDraw(SKCanvas canvas)
    {
        SKRect visibleArea = GetVisibleArea();
        bool isReady = RequestTiles(visibleArea);
        // Show a low-resolution version until all tiles are ready.
        if (!isReady) DrawTile(canvas, _whole, CoarseScale);
        foreach (Tile tile in _tiles)
            if (visibleArea.IntersectsWith(tile.Frame)) DrawTile(canvas, tile, scale: 1);
    }

    /// <summary>Requests the tiles in an area. Returns whether all of them have been rendered.</summary>
    private bool RequestTiles(SKRect area)
    {
        bool areAllReady = true;
        foreach (Tile tile in _tiles)
        {
            if (!area.IntersectsWith(tile.Frame)) continue;
            // If the tile hasn't been rendered yet, this also requests it.
            bool isReady = tile.GetSpriteAtScale(1) != null;
            areAllReady &= isReady;
        }
        return areAllReady;
    }

    private void DrawTile(SKCanvas canvas, Tile tile, float scale)
    {
        if (tile.GetSpriteAtScale(scale) is not { } sprite) return;
        bool hasGraphicsCard = canvas.Context != null;
        if (!hasGraphicsCard)
        {
            DrawStrips(canvas, tile.Frame, sprite);
            return;
        }

        var farLeftCorner = new Vector3(Area.Left, 0, Area.Top);
        canvas.Save();
        canvas.Concat(_camera.GetGroundMatrix(farLeftCorner, _pixelsPerUnit));
        var pixels = new SKRect(0, 0, tile.Width * sprite.Scale, tile.Height * sprite.Scale);
        canvas.DrawImage(sprite.Image, sprite.GetImageArea(pixels), tile.Frame, Sampling, PlainPaint);
        canvas.Restore();
    }

    /// <summary>
    /// Draws a tile as thin horizontal strips, each at a constant scale. This works because the camera never turns, and without a
    /// GPU it's six times as fast as a perspective transform.
    /// </summary>
    private void DrawStrips(SKCanvas canvas, SKRect frame, Sprite sprite)
    {
        float width = frame.Width * sprite.Scale;
        float top = Math.Max(0, RowToCanvas(frame.Top));
        float tileBottom = Math.Min(Height, RowToCanvas(frame.Bottom));
        // The first and last row are pixel rows of the picture, while top and bottom are positions on the canvas.
        float firstRow = CanvasToRow(top);
        while (top < tileBottom)
        {
            float bottom = Math.Min(top + StripHeight, tileBottom);
            float lastRow = CanvasToRow(bottom);
            var source = new SKRect(0, (firstRow - frame.Top) * sprite.Scale, width, (lastRow - frame.Top) * sprite.Scale);

            // Use the scale in the middle of the strip for the whole strip.
            float middleRow = (firstRow + lastRow) / 2;
            float z = Area.Top - middleRow / _pixelsPerUnit;
            var target = new SKRect(ColumnToCanvas(frame.Left, z), top, ColumnToCanvas(frame.Right, z), bottom);
            canvas.DrawImage(sprite.Image, sprite.GetImageArea(source), target, Sampling, PlainPaint);

            top += StripHeight;
            firstRow = lastRow;
        }
    }

    /// <summary>Returns the part of the picture that's in view, plus a margin, in pixels.</summary>
    private SKRect GetVisibleArea()
    {
        // The camera looks down, so the view is widest at the top of the canvas.
        Vector3 left = _camera.ToGround(Vector2.Zero), right = _camera.ToGround(new Vector2(Width, 0));
        var seen = new SKRect(
            (left.X - Area.Left) * _pixelsPerUnit, CanvasToRow(0), (right.X - Area.Left) * _pixelsPerUnit, CanvasToRow(Height));
        seen.Inflate(RenderMargin, RenderMargin);
        return seen;
    }

    /// <summary>Returns a pixel row's y position on the canvas; float.MaxValue if it's behind the camera.</summary>
    private float RowToCanvas(float row)
    {
        var edge = new Vector3(0, 0, Area.Top - row / _pixelsPerUnit);
        return _camera.GetDepth(edge) > 0 ? _camera.ToCanvas(edge).Y : float.MaxValue;
    }

    /// <summary>Returns the pixel row at a y position on the canvas.</summary>
    private float CanvasToRow(float y) => (Area.Top - _camera.ToGround(new Vector2(0, y)).Z) * _pixelsPerUnit;

    /// <summary>Returns a pixel column's x position on the canvas, which also depends on its z position in the world.</summary>
    private float ColumnToCanvas(float x, float z) => _camera.ToCanvas(new Vector3(Area.Left + x / _pixelsPerUnit, 0, z)).X;

    /// <summary>Records the shapes of a picture, scaled to fill an area.</summary>
    private static SKPicture RecordPicture(Picture picture, SKRectI area)
    {
        using var recorder = new SKPictureRecorder();
        SKCanvas canvas = recorder.BeginRecording(area, useRTree: true);
        canvas.Scale(area.Width / picture.Width, area.Height / picture.Height);
        if (picture is DrawnPicture drawing)
        {
            // Paint the shapes directly, because the window may drop the picture's cached pixels at any time.
            canvas.Translate(-drawing.Frame.Left, -drawing.Frame.Top);
            drawing.Paint(canvas);
        }
        else picture.Draw(canvas, new SKRect(0, 0, picture.Width, picture.Height));
        return recorder.EndRecording();
    }

    private sealed class Tile(Lazy<SKPicture> ground, SKRectI area, string? key) : DrawnPicture
    {
        public override string? CacheKey { get; } = key == null ? null : $"{key} {area}";
        public override SKRect Frame => area;

        // Overlap neighboring tiles by a pixel to hide the seams.
        public override SKRect PaintArea => SKRect.Inflate(area, 1, 1);

        public override void Paint(SKCanvas canvas) => canvas.DrawPicture(ground.Value);
    }
}
