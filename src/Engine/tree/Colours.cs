/*
 * Turns a plain colour into the one seen under a look: tinted first, then greyed if required, then
 * faded.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>What a node's look does to plain colours.</summary>
internal static class Colours
{
    public static SKColor Apply(this in PictureLook look, SKColor colour)
    {
        colour = colour.Times(look.Tint);
        if (look.Greyed)
        {
            // The channels have different weights, so pure red becomes 76 (76.5 cut off) but pure
            // green 150.
            var grey = (byte)(colour.Red * 0.3f + colour.Green * 0.59f + colour.Blue * 0.11f);
            colour = new SKColor(grey, grey, grey, colour.Alpha);
        }
        // The tint's alpha is already included here, so both fade the result: 128 with a look
        // alpha of 0.5 gives 64.
        return colour.WithAlpha((byte)(colour.Alpha * look.Alpha));
    }

    public static SKColor Times(this SKColor a, SKColor b)
    {
        if (b == SKColors.White) return a;
        return new SKColor((byte)(a.Red * b.Red / 255), (byte)(a.Green * b.Green / 255), (byte)(a.Blue * b.Blue / 255),
            (byte)(a.Alpha * b.Alpha / 255));
    }
}
