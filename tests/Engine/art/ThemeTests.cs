using SkiaSharp;

namespace VelkGame.Tests;

public sealed class ThemeTests
{
    [Fact]
    public void Every_style_can_be_drawn_in_every_state()
    {
        foreach (string name in Theme.StyleNames)
        {
            Style style = Theme.Get(name);
            foreach (BoxState state in Enum.GetValues<BoxState>())
            {
                using SKBitmap bitmap = Pixels.Draw(300, 140, canvas => style.Draw(canvas, new SKRect(20, 20, 280, 120), state));
                Assert.False(Pixels.IsEmpty(bitmap), $"{name} {state}");
                Assert.True(style.Text(state).Size >= 18, name);
            }
        }
    }

    [Fact]
    public void Wide_box_is_only_stretched_in_the_middle()
    {
        using SKBitmap narrow = Pixels.Draw(400, 100, canvas => Theme.Get("button-gold").Draw(canvas, new SKRect(10, 10, 130, 82)));
        using SKBitmap wide = Pixels.Draw(400, 100, canvas => Theme.Get("button-gold").Draw(canvas, new SKRect(10, 10, 390, 82)));
        for (int y = 0; y < 100; y++)
        {
            for (int x = 0; x < 30; x++)
            {
                Assert.Equal(narrow.GetPixel(x, y), wide.GetPixel(x, y));
                Assert.Equal(narrow.GetPixel(139 - x, y), wide.GetPixel(399 - x, y));
            }
            Assert.Equal(narrow.GetPixel(70, y), wide.GetPixel(200, y));
        }
    }

    [Fact]
    public void Text_style_can_have_a_color_and_an_outline()
    {
        TextLook look = Theme.Text("label gold over-scene");
        Assert.Equal((24, 900, 6), (look.Size, look.Weight, look.Outline));
        Assert.Equal(Theme.Color("gold"), look.Color);
        Assert.NotEqual(Theme.Get("button-blue").Text(), Theme.Get("button-blue").Text(BoxState.Disabled));
    }
}
