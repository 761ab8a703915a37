using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>How a partly visible picture fills up: from one of its sides, or around its center.</summary>
public enum FillFrom { Left, Right, Top, Bottom, Clockwise, CounterClockwise }

/// <summary>Shows a picture.</summary>
public class Image : Node
{
    private string _name = "";
    private SKPath? _sector;
    private (SKRect, FillFrom, float) _sectorKey;

    /// <summary>The displayed picture; null for none.</summary>
    public Picture? Picture { get; set; }

    /// <summary>The picture's color variation, such as "red" or "blue"; null for its own colors.</summary>
    public string? Colors
    {
        get;
        set
        {
            field = value;
            if (_name != "") Icon = _name;
        }
    }

    /// <summary>Width of the edges that keep their size when the picture is stretched; 0 to stretch everything.</summary>
    public float Slice { get; set; }
    public bool Tiled { get; set; }
    public FillFrom FillFrom { get; set; }

    /// <summary>The visible fraction of the picture, from 0 to 1.</summary>
    public float Fill { get; set; } = 1;

    /// <summary>Brightness of the picture, from 0 (normal) to 1 (white).</summary>
    public float Glow { get; set; }

    /// <summary>Name of the displayed picture; empty for none.</summary>
    public override string Icon
    {
        get => _name;
        set
        {
            _name = value ?? "";
            Picture = _name == "" ? null : Pictures.Get(Loader.GetName(_name), Colors);
        }
    }

    protected override void OnDraw(SKCanvas canvas)
    {
        base.OnDraw(canvas);
        if (Picture != null && Fill > 0) DrawPicture(canvas, Picture, new SKRect(0, 0, Width, Height));
    }

    protected override void OnDispose() => _sector?.Dispose();

    private protected void DrawPicture(SKCanvas canvas, Picture picture, SKRect area)
    {
        bool isClipped = Fill < 1;
        if (isClipped)
        {
            canvas.Save();
            if (FillFrom is FillFrom.Clockwise or FillFrom.CounterClockwise) ClipSector(canvas, area);
            else canvas.ClipRect(GetFilledArea(area));
        }

        if (Tiled) DrawTiles(canvas, picture, area);
        else if (Slice > 0) DrawSlices(canvas, picture, area);
        else picture.Draw(canvas, area, Glow > 0 ? DrawnLook with { Glow = Glow } : DrawnLook);

        if (isClipped) canvas.Restore();
    }

    private SKRect GetFilledArea(SKRect area)
    {
        switch (FillFrom)
        {
            case FillFrom.Left: area.Right = area.Left + area.Width * Fill; break;
            case FillFrom.Right: area.Left = area.Right - area.Width * Fill; break;
            case FillFrom.Top: area.Bottom = area.Top + area.Height * Fill; break;
            case FillFrom.Bottom: area.Top = area.Bottom - area.Height * Fill; break;
        }
        return area;
    }

    /// <summary>Only shows a sector of the picture, so that it fills up in a circle.</summary>
    private void ClipSector(SKCanvas canvas, SKRect area)
    {
        if (_sector == null || _sectorKey != (area, FillFrom, Fill))
        {
            _sector?.Dispose();
            _sector = CreateSector(area);
            _sectorKey = (area, FillFrom, Fill);
        }
        canvas.ClipPath(_sector, antialias: true);
    }

    private SKPath CreateSector(SKRect area)
    {
        // The circle has to be large enough to contain the corners of the picture.
        float radius = area.Width + area.Height;
        var circle = new SKRect(area.MidX - radius, area.MidY - radius, area.MidX + radius, area.MidY + radius);
        float sweepAngle = (FillFrom == FillFrom.Clockwise ? 360 : -360) * Fill;

        using var sector = new SKPathBuilder();
        sector.MoveTo(area.MidX, area.MidY);
        sector.ArcTo(circle, startAngle: -90, sweepAngle, forceMoveTo: false);
        sector.Close();
        return sector.Detach();
    }

    private void DrawTiles(SKCanvas canvas, Picture picture, SKRect area)
    {
        canvas.Save();
        canvas.ClipRect(area);
        for (float y = area.Top; y < area.Bottom; y += picture.Height)
            for (float x = area.Left; x < area.Right; x += picture.Width)
                picture.Draw(canvas, new SKRect(x, y, x + picture.Width, y + picture.Height), DrawnLook);
        canvas.Restore();
    }

    /// <summary>
    /// Draws the picture in three columns and three rows. The corners keep their size, and only the other sections are stretched.
    /// </summary>
    private void DrawSlices(SKCanvas canvas, Picture picture, SKRect area)
    {
        // The borders of the columns and rows, first in the picture and then on the canvas.
        ReadOnlySpan<float> sourceX = [0, Slice, picture.Width - Slice, picture.Width];
        ReadOnlySpan<float> sourceY = [0, Slice, picture.Height - Slice, picture.Height];
        float edge = Math.Min(Slice, Math.Min(area.Width, area.Height) / 2);
        ReadOnlySpan<float> targetX = [area.Left, area.Left + edge, area.Right - edge, area.Right];
        ReadOnlySpan<float> targetY = [area.Top, area.Top + edge, area.Bottom - edge, area.Bottom];

        for (int row = 0; row < 3; row++)
        {
            for (int column = 0; column < 3; column++)
            {
                var target = new SKRect(targetX[column], targetY[row], targetX[column + 1], targetY[row + 1]);
                if (target.Right <= target.Left || target.Bottom <= target.Top) continue;
                var source = new SKRect(sourceX[column], sourceY[row], sourceX[column + 1], sourceY[row + 1]);
                picture.DrawPart(canvas, source, target, DrawnLook);
            }
        }
    }
}
