/*
 * Checks the look of theme styles, which the tests get from Theme by name. Some tests draw boxes
 * through Pixels.Draw and examine the pixels. Others draw nothing and compare the cache keys of
 * pictures or the values of a TextLook.
 */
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
                Assert.False(Pixels.IsEmpty(bitmap), $"{name} is invisible in the state {state}");
                Assert.True(style.GetTextLook(state).Size >= 18, $"The text of {name} is too small in the state {state}");
            }
        }
    }

    [Fact]
    public void Wide_box_is_only_stretched_in_the_middle()
    {
        // The boxes start at x = 10, so these 30 columns contain 10 pixels beside the box and 20
        // pixels of its end.
        const int endWidth = 30;
        Style style = Theme.Get("button-gold");
        using SKBitmap narrow = Pixels.Draw(400, 100, canvas => style.Draw(canvas, new SKRect(10, 10, 130, 82)));
        using SKBitmap wide = Pixels.Draw(400, 100, canvas => style.Draw(canvas, new SKRect(10, 10, 390, 82)));
        for (int y = 0; y < 100; y++)
        {
            for (int x = 0; x < endWidth; x++)
            {
                Assert.Equal(narrow.GetPixel(x, y), wide.GetPixel(x, y));
                // The right edges are at 130 and 390, so columns 139 and 399 are equally far
                // outside, and x counts inwards from there.
                Assert.Equal(narrow.GetPixel(139 - x, y), wide.GetPixel(399 - x, y));
            }
            // Columns 70 and 200 are the centers of the two boxes.
            Assert.Equal(narrow.GetPixel(70, y), wide.GetPixel(200, y));
        }
    }

    [Fact]
    public void Shrinking_health_bars_do_not_keep_adding_pictures_to_the_cache()
    {
        Style style = Theme.Get("bar-fight-red");
        var cacheKeys = new HashSet<string>();
        Shrink(from: 24);
        // Each pass requests about 1600 widths. The second pass is shifted by about half a step,
        // so keys containing the exact width would make the set grow.
        int count = cacheKeys.Count;
        // In the next fight, the widths are slightly different.
        Shrink(from: 23.995f);
        Assert.Equal(count, cacheKeys.Count);

        void Shrink(float from)
        {
            for (float width = from; width > 8; width -= .01f)
                cacheKeys.Add(style.GetPicture(BoxState.Normal, width, height: 8).CacheKey);
        }
    }

    [Fact]
    public void Text_style_can_have_a_color_and_an_outline()
    {
        TextLook look = Theme.Text("label gold over-scene");
        Assert.Equal((24, 900, 6), (look.Size, look.Weight, look.Outline));
        Assert.Equal(Theme.Color("gold"), look.Color);
    }

    [Fact]
    public void Disabled_button_has_a_different_text_style()
    {
        Style style = Theme.Get("button-blue");
        Assert.NotEqual(style.GetTextLook(), style.GetTextLook(BoxState.Disabled));
    }
}
