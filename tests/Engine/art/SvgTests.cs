/*
 * Renders small SVG documents on a bitmap of 10 by 10 pixels and checks the color at (5, 5). Each
 * test builds an SvgFile from text and draws its symbol "drawing" through Pixels.Draw. The theory
 * places its fragments in a shared document, whose style sheet and definitions they refer to by
 * class and id.
 */
using SkiaSharp;

namespace VelkGame.Tests;

public sealed class SvgTests
{
    /// <summary>
    /// The class main takes its color from --main, which warm or cold sets on the element or around
    /// it. Without either, the fallback #00FF00 applies.
    /// </summary>
    private const string StyleSheet = """
        <style>
          /* .comment { fill:#000 } */
          .warm { --main:#FF0000 }
          .cold { --main:#0000FF }
          .main { fill:var(--main,#00FF00) }
          .translucent { opacity:.5 }
        </style>
        """;

    /// <summary>
    /// The expected colors are ARGB, and 0 means that nothing covers the pixel. For example,
    /// rotate(90) turns (x, y) into (-y, x) and translate(10 0) then makes it (10 - y, x), so the
    /// square covers the bitmap again. In the opposite order, it would end up outside. The symbol
    /// placed at 4 with size 4 covers 4 to 8 and hits the pixel, but at 6 it misses it.
    /// </summary>
    [Theory]
    // Classes override attributes.
    [InlineData("""<rect class="main" fill="#000" width="10" height="10"/>""", null, 0xFF00FF00)]
    [InlineData("""<rect class="main" width="10" height="10"/>""", "warm", 0xFFFF0000)]
    // The innermost class wins.
    [InlineData("""<g class="cold"><rect class="main" width="10" height="10"/></g>""", "warm", 0xFF0000FF)]
    // Classes also affect referenced elements.
    [InlineData("""<g class="cold"><use href="#square"/></g>""", null, 0xFF0000FF)]
    [InlineData("""<g fill="#FF0000"><use href="#square" class="warm" x="-10"/></g>""", null, 0)]
    // Symbols are scaled to the given size.
    [InlineData("""<use href="#symbol" x="4" y="4" width="4" height="4"/>""", null, 0xFFFF0000)]
    [InlineData("""<use href="#symbol" x="6" y="6" width="4" height="4"/>""", null, 0)]
    [InlineData("""<g transform="translate(10 0) rotate(90)"><path fill="#FF0000" d="M0 0H10V10H0Z"/></g>""", null, 0xFFFF0000)]
    [InlineData("""<g clip-path="url(#corner)"><rect fill="#FF0000" width="10" height="10"/></g>""", null, 0)]
    // Gradients are relative to the shape.
    [InlineData("""<rect fill="url(#half)" width="10" height="10"/>""", null, 0xFF0000FF)]
    public void Svg_shapes_have_the_right_color_and_position(string drawing, string? classes, uint expectedColor)
    {
        var file = new SvgFile($"""
            <svg xmlns="http://www.w3.org/2000/svg">{StyleSheet}<defs>
              <g id="square"><rect class="main" width="10" height="10"/></g>
              <symbol id="symbol" viewBox="100 100 50 50"><rect fill="#FF0000" x="100" y="100" width="90" height="50"/></symbol>
              <clipPath id="corner"><circle r="4"/></clipPath>
              <linearGradient id="half">
                <stop offset=".4" stop-color="#FF0000"/>
                <stop offset=".4" stop-color="#0000FF"/>
              </linearGradient>
              <symbol id="drawing">{drawing}</symbol>
            </defs></svg>
            """);
        using SKBitmap bitmap = Pixels.Draw(10, 10, canvas => file.Draw(canvas, "drawing", classes));
        // The center of this pixel is (5.5, 5.5). That's outside the clip circle with radius 4,
        // and at .55 of the gradient, past the hard edge at .4.
        Assert.Equal(new SKColor(expectedColor), bitmap.GetPixel(5, 5));
    }

    [Fact]
    public void Overlapping_shapes_in_a_translucent_group_do_not_show_through()
    {
        var file = new SvgFile($"""
            <svg xmlns="http://www.w3.org/2000/svg">{StyleSheet}<defs><symbol id="drawing">
              <g class="translucent">
                <rect fill="#FF0000" width="10" height="10"/>
                <rect fill="#0000FF" width="10" height="10"/>
              </g>
            </symbol></defs></svg>
            """);
        using SKBitmap bitmap = Pixels.Draw(10, 10, canvas => file.Draw(canvas, "drawing", null));
        SKColor color = bitmap.GetPixel(5, 5);
        // The opacity must apply to the finished group, in which blue has already covered red.
        // Alpha is then about 255 * .5 = 127.5. If each rectangle were translucent by itself, red
        // would remain visible and alpha would be about 191.
        Assert.Equal(0, color.Red);
        Assert.Equal(255, color.Blue);
        Assert.InRange(color.Alpha, 126, 129);
    }

    [Fact]
    public void Part_can_be_left_out_of_a_drawing()
    {
        var file = new SvgFile("""
            <svg xmlns="http://www.w3.org/2000/svg"><defs>
              <symbol id="flag" overflow="visible"><rect fill="#FF0000" width="10" height="10"/></symbol>
              <symbol id="tower">
                <rect fill="#0000FF" width="10" height="10"/>
                <use href="#flag" transform="translate(2 3) scale(2)"/>
              </symbol>
              <symbol id="drawing"><g transform="translate(1 0)"><use href="#tower"/></g></symbol>
            </defs></svg>
            """);
        SKMatrix flagMatrix = default;
        using SKBitmap bitmap = Pixels.Draw(10, 10, canvas =>
            file.Draw(canvas, "drawing", null, omittedIds: ["flag"], onOmitted: (_, matrix) => flagMatrix = matrix));
        // If the flag were drawn, it would cover 3 to 23 in both directions and turn this pixel
        // red.
        Assert.Equal(SKColors.Blue, bitmap.GetPixel(5, 5));
        // The matrix includes the transforms of all levels: (1, 0) is scaled to (2, 0), moved by
        // (2, 3) to (4, 3) and by the outer group to (5, 3).
        Assert.Equal(new SKPoint(5, 3), flagMatrix.MapPoint(1, 0));
    }
}
