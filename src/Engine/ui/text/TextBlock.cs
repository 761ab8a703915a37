using System.Runtime.InteropServices;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Text that has been broken into lines and can be drawn.</summary>
internal sealed class TextBlock : IDisposable
{
    // There's one blob of glyphs for each color. Null is the text's own color.
    private readonly List<(SKColor? Color, SKTextBlob Blob)> _blobs = [];
    private readonly List<(InlinePicture Picture, SKRect Area)> _pictures = [];

    public TextBlock(ShapedText text, float width, TextAlign align, float lineHeight)
    {
        List<Line> lines = text.BreakLines(width);
        foreach (Line line in lines) Width = Math.Max(Width, line.Width);
        float maxLength = float.IsInfinity(width) ? Width : width;

        var builders = new List<(SKColor? Color, SKTextBlobBuilder Builder)>();
        foreach (Line line in lines)
        {
            TextAlign side = align == TextAlign.Left && line.RightToLeft ? TextAlign.Right : align;
            float x = side switch
            {
                TextAlign.Right => maxLength - line.Width,
                TextAlign.Center => (maxLength - line.Width) / 2,
                _ => 0
            };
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
    public List<(Cluster Cluster, SKRect Area)> ClusterAreas { get; } = [];

    public string? LinkAt(float x, float y)
    {
        foreach ((Cluster cluster, SKRect area) in ClusterAreas)
            if (cluster.Style.Link != null && area.Contains(x, y)) return cluster.Style.Link;
        return null;
    }

    /// <summary>Returns the index in the text that's closest to a point.</summary>
    public int IndexAt(float x, float y, int length)
    {
        const float otherLinePenalty = 10000;
        (Cluster Cluster, SKRect Area)? nearest = null;
        float minDistance = float.MaxValue;
        foreach ((Cluster cluster, SKRect area) in ClusterAreas)
        {
            float distance = Math.Abs(area.MidX - x);
            bool isOnLine = y >= area.Top && y < area.Bottom;
            if (!isOnLine) distance += otherLinePenalty + Math.Abs(area.MidY - y);
            if (distance >= minDistance) continue;

            nearest = (cluster, area);
            minDistance = distance;
        }
        if (nearest is not { } found) return 0;

        // In text from right to left, the right half of a letter is closer to the previous letter, not to the next one.
        bool isRightHalf = x > found.Area.MidX;
        bool isNextCloser = isRightHalf != found.Cluster.IsRightToLeft && found.Area.Width > 0;
        return isNextCloser ? GetNextIndex(found.Cluster.Start, length) : found.Cluster.Start;
    }

    /// <summary>Returns the area of the caret at an index.</summary>
    public SKRect GetCaretArea(int index, string text, float lineHeight)
    {
        bool isAtEnd = index == text.Length;
        bool isOnEmptyLine = isAtEnd && (text == "" || text[^1] == '\n');
        if (isOnEmptyLine) return new SKRect(0, Height - lineHeight, 3, Height);

        // At the end of the text, the caret is behind the last cluster.
        int clusterStart = isAtEnd ? GetLastStart() : index;
        foreach ((Cluster cluster, SKRect area) in ClusterAreas)
        {
            if (cluster.Start != clusterStart) continue;

            // In text from right to left, a letter begins on its right side.
            bool isOnRightSide = isAtEnd != cluster.IsRightToLeft;
            float x = isOnRightSide ? area.Right : area.Left;
            return new SKRect(x - 1, area.Top, x + 2, area.Bottom);
        }
        return default;
    }

    public void Draw(SKCanvas canvas, SKPaint paint, SKColor defaultColor, PictureLook look)
    {
        foreach ((SKColor? color, SKTextBlob blob) in _blobs)
        {
            paint.Color = look.ApplyTo(color ?? defaultColor);
            canvas.DrawText(blob, 0, 0, paint);
        }
        foreach ((InlinePicture picture, SKRect area) in _pictures) picture.Picture.Draw(canvas, area, look);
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

    private int GetLastStart()
    {
        int last = 0;
        foreach ((Cluster cluster, _) in ClusterAreas) last = Math.Max(last, cluster.Start);
        return last;
    }

    private int GetNextIndex(int start, int length)
    {
        int next = length;
        foreach ((Cluster cluster, _) in ClusterAreas)
            if (cluster.Start > start && cluster.Start < next) next = cluster.Start;
        return next;
    }

    /// <summary>Adds the glyphs and pictures of a line. Their areas are needed for links and the caret.</summary>
    private void AddLine(ShapedText text, Line line, float x, float y, float height, List<(SKColor?, SKTextBlobBuilder)> builders)
    {
        // Collect glyphs until the look changes, because all glyphs with the same look are drawn together.
        var ids = new List<ushort>();
        var points = new List<SKPoint>();
        Cluster last = default;
        foreach (Cluster cluster in line.Clusters)
        {
            ClusterAreas.Add((cluster, new SKRect(x, y, x + cluster.Advance, y + height)));
            if (cluster.Style.Picture is { } picture)
            {
                float top = y + (height - picture.Height) / 2;
                _pictures.Add((picture, SKRect.Create(x, top, picture.Width, picture.Height)));
            }
            else
            {
                if (!cluster.HasSameLook(last)) AddRun(ids, points, last, builders);
                last = cluster;

                // Capital letters are vertically centered in the line.
                const float halfCapitalHeight = 0.355f;
                float baseline = y + height / 2 + cluster.Size * halfCapitalHeight;
                AddGlyphs(text, cluster, x, baseline, ids, points);
            }
            x += cluster.Advance;
        }
        AddRun(ids, points, last, builders);
    }

    /// <summary>Adds the glyphs of a cluster, from left to right.</summary>
    private static void AddGlyphs(
        ShapedText text, Cluster cluster, float x, float baseline, List<ushort> ids, List<SKPoint> points)
    {
        for (int i = cluster.FirstGlyph; i < cluster.EndGlyph; i++)
        {
            Glyph glyph = text.Glyphs[i];
            ids.Add(glyph.Id);
            points.Add(new SKPoint(x + glyph.X, baseline + glyph.Y));
            x += glyph.Advance;
        }
    }

    /// <summary>Adds the collected glyphs to the builder for their color, and clears both lists.</summary>
    /// <param name="look">A cluster with the same font, size and color as the glyphs.</param>
    private static void AddRun(List<ushort> ids, List<SKPoint> points, Cluster look, List<(SKColor?, SKTextBlobBuilder)> builders)
    {
        if (ids.Count == 0) return;

        SKTextBlobBuilder? builder = null;
        foreach ((SKColor? color, SKTextBlobBuilder existing) in builders)
            if (color == look.Style.Color) builder = existing;
        if (builder == null)
        {
            builder = new SKTextBlobBuilder();
            builders.Add((look.Style.Color, builder));
        }

        SKFont font = look.Face.GetFont(look.Size);
        builder.AddPositionedRun(CollectionsMarshal.AsSpan(ids), font, CollectionsMarshal.AsSpan(points));
        ids.Clear();
        points.Clear();
    }
}
