using SkiaSharp;

namespace VelkGame.Tests;

public sealed class SvgTests
{
    private const string Tones = """
        <style>/* .no { fill:#000 } */ .warm { --main:#FF0000 } .cold { --main:#0000FF } .main { fill:var(--main,#00FF00) } .see { opacity:.5 }</style>
        """;

    [Theory]
    [InlineData("""<rect class="main" fill="#000" width="10" height="10"/>""", null, 0xFF00FF00)] // classes override attributes
    [InlineData("""<rect class="main" width="10" height="10"/>""", "warm", 0xFFFF0000)]
    [InlineData("""<g class="cold"><rect class="main" width="10" height="10"/></g>""", "warm", 0xFF0000FF)] // the innermost class wins
    [InlineData("""<g class="cold"><use href="#thing"/></g>""", null, 0xFF0000FF)] // classes also affect referenced elements
    [InlineData("""<g fill="#FF0000"><use href="#thing" class="warm" x="-10"/></g>""", null, 0)]
    [InlineData("""<use href="#framed" x="4" y="4" width="4" height="4"/>""", null, 0xFFFF0000)] // the frame is scaled to the given size
    [InlineData("""<use href="#framed" x="6" y="6" width="4" height="4"/>""", null, 0)]
    [InlineData("""<g transform="translate(10 0) rotate(90)"><path fill="#FF0000" d="M0 0H10V10H0Z"/></g>""", null, 0xFFFF0000)]
    [InlineData("""<g clip-path="url(#corner)"><rect fill="#FF0000" width="10" height="10"/></g>""", null, 0)]
    [InlineData("""<rect fill="url(#half)" width="10" height="10"/>""", null, 0xFF0000FF)] // gradients are relative to the shape
    public void Shapes_have_the_right_color_and_position(string drawing, string? classes, uint middle)
    {
        var file = new SvgFile($"""
            <svg xmlns="http://www.w3.org/2000/svg">{Tones}<defs>
              <g id="thing"><rect class="main" width="10" height="10"/></g>
              <symbol id="framed" viewBox="100 100 50 50"><rect fill="#FF0000" x="100" y="100" width="90" height="50"/></symbol>
              <clipPath id="corner"><circle r="4"/></clipPath>
              <linearGradient id="half"><stop offset=".4" stop-color="#FF0000"/><stop offset=".4" stop-color="#0000FF"/></linearGradient>
              <symbol id="drawing">{drawing}</symbol>
            </defs></svg>
            """);
        using SKBitmap bitmap = Pixels.Draw(10, 10, canvas => file.Draw(canvas, "drawing", classes));
        Assert.Equal(new SKColor(middle), bitmap.GetPixel(5, 5));
    }

    [Fact]
    public void Translucent_group_fades_as_a_whole()
    {
        var file = new SvgFile($"""
            <svg xmlns="http://www.w3.org/2000/svg">{Tones}<defs><symbol id="drawing">
              <g class="see"><rect fill="#FF0000" width="10" height="10"/><rect fill="#0000FF" width="10" height="10"/></g>
            </symbol></defs></svg>
            """);
        using SKBitmap bitmap = Pixels.Draw(10, 10, canvas => file.Draw(canvas, "drawing", null));
        SKColor middle = bitmap.GetPixel(5, 5);
        Assert.Equal((0, 255), (middle.Red, middle.Blue));
        Assert.InRange(middle.Alpha, 126, 129);
    }

    [Fact]
    public void Part_can_be_left_out_of_a_drawing()
    {
        var file = new SvgFile("""
            <svg xmlns="http://www.w3.org/2000/svg"><defs>
              <symbol id="flag" overflow="visible"><rect fill="#FF0000" width="10" height="10"/></symbol>
              <symbol id="tower"><rect fill="#0000FF" width="10" height="10"/><use href="#flag" transform="translate(2 3) scale(2)"/></symbol>
              <symbol id="drawing"><g transform="translate(1 0)"><use href="#tower"/></g></symbol>
            </defs></svg>
            """);
        SKMatrix place = default;
        using SKBitmap bitmap = Pixels.Draw(10, 10, canvas => file.Draw(canvas, "drawing", null, ["flag"], (_, at) => place = at));
        Assert.Equal(SKColors.Blue, bitmap.GetPixel(5, 5));
        Assert.Equal(new SKPoint(5, 3), place.MapPoint(1, 0));
    }
}
