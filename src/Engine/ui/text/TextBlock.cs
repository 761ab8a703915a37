using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Text that has been broken into lines and can be drawn.</summary>
internal sealed class TextBlock : IDisposable
{
    // One for each color. Null is the text's own color.
    private readonly List<(SKColor? Color, SKTextBlob Blob)> _blobs = [];
    private readonly List<(InlinePicture Picture, SKRect Place)> _pictures = [];

    public TextBlock(ShapedText text, float width, TextAlign align, float lineHeight)
    {
        List<Line> lines = text.Break(width);
        foreach (Line line in lines) Width = Math.Max(Width, line.Width);
        var builders = new List<(SKColor? Color, SKTextBlobBuilder Builder)>();
        float room = float.IsInfinity(width) ? Width : width;
        foreach (Line line in lines)
        {
            TextAlign side = align == TextAlign.Left && line.RightToLeft ? TextAlign.Right : align;
            float x = side switch { TextAlign.Right => room - line.Width, TextAlign.Center => (room - line.Width) / 2, _ => 0 };
            float height = line.Height * lineHeight;
            AddLine(text, line, x, Height, height, builders);
            Height += height;
        }
        foreach ((SKColor? color, SKTextBlobBuilder builder) in builders)
        {
            if (builder.Build() is { } blob) _blobs.Add((color, blob));
            builder.Dispose();
        }
    }

    public float Width { get; private set; }
    public float Height { get; private set; }

    /// <summary>The area of each cluster, line by line from left to right.</summary>
    public List<(Cluster Cluster, SKRect Place)> ClusterAreas { get; } = [];

    public string? LinkAt(float x, float y)
    {
        foreach ((Cluster cluster, SKRect place) in ClusterAreas)
            if (cluster.Style.Link != null && place.Contains(x, y)) return cluster.Style.Link;
        return null;
    }

    /// <summary>Returns the index in the text that's closest to a point.</summary>
    public int IndexAt(float x, float y, int length)
    {
        (Cluster Cluster, SKRect Place)? nearest = null;
        float least = float.MaxValue;
        foreach ((Cluster cluster, SKRect place) in ClusterAreas)
        {
            float away = Math.Abs(place.MidX - x) + (y < place.Top || y >= place.Bottom ? 10000 + Math.Abs(place.MidY - y) : 0);
            if (away >= least) continue;
            (nearest, least) = ((cluster, place), away);
        }
        if (nearest is not { } found) return 0;
        bool behind = (x > found.Place.MidX) != (found.Cluster.Level % 2 == 1);
        return behind && found.Place.Width > 0 ? GetNextIndex(found.Cluster.Start, length) : found.Cluster.Start;
    }

    /// <summary>Returns the area of the caret at an index.</summary>
    public SKRect CaretAt(int index, string text, float lineHeight)
    {
        if (index == text.Length && (text == "" || text[^1] == '\n'))
            return new SKRect(0, Height - lineHeight, 3, Height);
        bool atEnd = index == text.Length;
        int start = index;
        if (atEnd)
        {
            start = 0;
            foreach ((Cluster cluster, _) in ClusterAreas) start = Math.Max(start, cluster.Start);
        }
        foreach ((Cluster cluster, SKRect place) in ClusterAreas)
        {
            if (cluster.Start != start) continue;
            float x = atEnd != (cluster.Level % 2 == 1) ? place.Right : place.Left;
            return new SKRect(x - 1, place.Top, x + 2, place.Bottom);
        }
        return default;
    }

    public void Draw(SKCanvas canvas, SKPaint paint, SKColor defaultColor, PictureLook look)
    {
        foreach ((SKColor? color, SKTextBlob blob) in _blobs)
        {
            paint.Color = look.Apply(color ?? defaultColor);
            canvas.DrawText(blob, 0, 0, paint);
        }
        foreach ((InlinePicture picture, SKRect place) in _pictures) picture.Picture.Draw(canvas, place, look);
    }

    /// <summary>Draws the whole text in a single color, for outlines and shadows.</summary>
    public void DrawInOneColor(SKCanvas canvas, SKPaint paint, float x, float y)
    {
        foreach ((_, SKTextBlob blob) in _blobs) canvas.DrawText(blob, x, y, paint);
    }

    public void Dispose()
    {
        foreach ((_, SKTextBlob blob) in _blobs) blob.Dispose();
    }

    private int GetNextIndex(int start, int length)
    {
        int next = length;
        foreach ((Cluster cluster, _) in ClusterAreas)
            if (cluster.Start > start && cluster.Start < next) next = cluster.Start;
        return next;
    }

    private void AddLine(ShapedText text, Line line, float x, float y, float height, List<(SKColor?, SKTextBlobBuilder)> builders)
    {
        var ids = new List<ushort>();
        var points = new List<SKPoint>();
        Cluster last = default;
        foreach (Cluster cluster in line.Clusters)
        {
            ClusterAreas.Add((cluster, new SKRect(x, y, x + cluster.Advance, y + height)));
            if (cluster.Style.Picture is { } picture)
            {
                float top = y + (height - picture.Height) / 2;
                _pictures.Add((picture, new SKRect(x, top, x + picture.Width, top + picture.Height)));
            }
            else
            {
                if (ids.Count > 0 && !cluster.HasSameLook(last)) Flush();
                last = cluster;
                // Capital letters are vertically centered in the line.
                float pen = x, baseline = y + height / 2 + cluster.Size * 0.355f;
                for (int i = cluster.FirstGlyph; i < cluster.EndGlyph; i++)
                {
                    Glyph glyph = text.Glyphs[i];
                    ids.Add(glyph.Id);
                    points.Add(new SKPoint(pen + glyph.X, baseline + glyph.Y));
                    pen += glyph.Advance;
                }
            }
            x += cluster.Advance;
        }
        Flush();

        void Flush()
        {
            if (ids.Count == 0) return;
            SKTextBlobBuilder? builder = null;
            foreach ((SKColor? color, SKTextBlobBuilder known) in builders)
                if (color == last.Style.Color) builder = known;
            if (builder == null) builders.Add((last.Style.Color, builder = new SKTextBlobBuilder()));
            builder.AddPositionedRun(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(ids), last.Face.GetFont(last.Size),
                System.Runtime.InteropServices.CollectionsMarshal.AsSpan(points));
            ids.Clear();
            points.Clear();
        }
    }
}
