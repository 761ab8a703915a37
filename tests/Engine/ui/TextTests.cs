/*
 * Checks text from its markup to the screen: parsing into styled pieces, writing direction,
 * translation, layout, drawing and clicks on links. Most layout tests measure a new node, which is
 * as large as its single line of text, then change its fit or size and compare with that baseline,
 * so they need no exact font metrics. Only the tests that draw or click add their node to the
 * app's root. Text.Translate is static, so the test that replaces it has to put it back.
 */
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class TextTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Theory]
    [InlineData("[color=#FF0000]a[/color]b", "ab", "0:#ffff0000 1:")]
    [InlineData("<color=#FF000080>a</color>b", "ab", "0:#80ff0000 1:")]
    [InlineData("a[color=#FF0000]b[color=#00FF00]c", "abc", "0: 1:#ffff0000 2:#ff00ff00")]
    [InlineData("[color=FF0000]a[/color]", "a", "0:#ffff0000 1:")]
    [InlineData("3/5 [x] 1<2 <>[/color]", "3/5 [x] 1<2 <>", "0:")]
    [InlineData("[color=red]a", "[color=red]a", "0:")]
    [InlineData("a<br/>b", "a\nb", "0:")]
    [InlineData("<img src='ui://CommonIcon/gem'width='30' height='20'/>x", "\uFFFCx", "0:30x20 1:")]
    [InlineData("<size=30>{0}</size>", "{0}", "0:30 3:")]
    [InlineData("<a href='mail:1'>go</a>", "go", "0:mail:1 2:")]
    public void Markup_tags_can_have_square_or_angle_brackets(string source, string text, string pieces)
    {
        Markup markup = Markup.Parse(source);
        Assert.Equal(text, markup.Text);
        Assert.Equal(pieces, string.Join(' ', markup.Pieces.Select(piece => $"{piece.Start}:{Describe(piece.Style)}")));
        // Plain parsing must return the source unchanged, tags included.
        Assert.Equal(source, Markup.Parse(source, plain: true).Text);

        // A size of 0 means that the style sets none. It becomes null, which string interpolation
        // prints as nothing.
        static string Describe(TextStyle style) =>
            $"{style.Color}{(style.Size > 0 ? style.Size : null)}{style.Link}"
            + (style.Picture is { } picture ? $"{picture.Width}x{picture.Height}" : "");
    }

    [Fact]
    public void Text_typed_by_players_is_not_parsed_as_markup()
    {
        const string name = "[b]<size=90>\u001B<br/>[x]";
        Markup markup = Markup.Parse($"<b>{Markup.Escape(name)}</b>!");
        Assert.Equal("[b]<size=90><br/>[x]!", markup.Text);
        // Exactly two pieces are expected, the bold name and the "!" behind it. A tag in the name
        // that took effect would add a piece or end the bold one early.
        Assert.Equal([0, markup.Text.Length - 1], markup.Pieces.Select(piece => piece.Start));
    }

    /// <param name="levels">
    /// The level of each character as a digit, which is odd for characters from right to left. Null if there are none.
    /// </param>
    [Theory]
    [InlineData("abc 12", null)]
    [InlineData("שלום 12 ab", "1111122122")]
    [InlineData("ab שלום 3,240/5 c", "00011111222222200")]
    [InlineData("ab!\nשלום!", "000011111")]
    public void Writing_direction_depends_on_the_script(string text, string? levels) =>
        Assert.Equal(levels, TextDirection.GetLevels(text) is { } found ? string.Concat(found) : null);

    [Fact]
    public void Text_keys_are_translated_unless_a_player_has_typed_them()
    {
        // The translator is shared by all Text nodes, so the previous one is kept to be restored.
        Func<string, string> translate = Text.Translate;
        Text.Translate = key => key == "KEY.1" ? "word" : key;

        var translated = new Text { Text = "KEY.1" };
        var typed = new Text { PlainText = "KEY.1" };

        // Restored before the assertions, so that a failing one cannot leave the replacement to
        // other tests. The nodes must have translated their text when it was assigned, since
        // "word" is expected even now.
        Text.Translate = translate;
        Assert.Equal("word", translated.Text);
        Assert.Equal("KEY.1", typed.Text);
    }

    [Fact]
    public void Node_grows_with_its_text()
    {
        var text = new Text { Text = "some words in a row" };
        float width = text.Width, lineHeight = text.Height;

        text.Text += " and more";
        Assert.True(text.Width > width);
        Assert.Equal(lineHeight, text.Height);
    }

    [Fact]
    public void Text_wraps_at_the_width_of_its_node()
    {
        var text = new Text { Text = "some words in a row and more" };
        float width = text.Width, lineHeight = text.Height;

        // GrowDown keeps the width that is set and lets the height follow the wrapped lines. A
        // third of the single line's width forces several of them.
        text.Fit = TextFit.GrowDown;
        text.Width = width / 3;
        Assert.True(text.Height >= 2 * lineHeight);
    }

    [Fact]
    public void Non_breaking_space_keeps_words_on_the_same_line()
    {
        // The node is only 1 wider than "two three". With a normal space the first line would be
        // "one two" and the widest line narrower. The non-breaking space allows a break only after
        // "one", so the widest line is "two three".
        float width = new Text { Text = "two three" }.Width;
        var text = new Text { Text = "one two\u00A0three", Fit = TextFit.GrowDown, Width = width + 1 };
        Assert.Equal(width, text.TextWidth, 1f);
    }

    [Fact]
    public void Text_shrinks_to_fit_its_node()
    {
        var text = new Text { Text = "one two three" };
        float width = text.Width, lineHeight = text.Height;

        text.Fit = TextFit.Shrink;
        text.SetSize(width * 0.7f, lineHeight);
        // The lower bound catches text that shrinks far more than needed, and the height check
        // below catches a wrap onto a second line.
        Assert.InRange(text.TextWidth, width * 0.3f, width * 0.7f + 1);
        Assert.True(text.TextHeight < lineHeight * 1.3f);
    }

    [Fact]
    public void Long_word_is_only_split_if_shrinking_it_is_not_enough()
    {
        var text = new Text { Text = "equipment" };
        float width = text.Width, lineHeight = text.Height;

        // There is room for two lines, so splitting the word would fit at full size. At 80% of the
        // width it must shrink on one line instead, and only at 30% may it be split.
        text.Fit = TextFit.Shrink;
        text.SetSize(width * 0.8f, lineHeight * 2);
        Assert.InRange(text.TextHeight, 1, lineHeight);

        text.Width = width * 0.3f;
        Assert.True(text.TextHeight > lineHeight);
    }

    [Fact]
    public void Text_is_drawn_with_its_color_and_alignment()
    {
        var text = new Text { Fit = TextFit.Wrap, Align = TextAlign.Right, Text = "[color=#FF0000]HHH[/color]" };
        text.SetSize(300, 40);
        _app.App.Root.Add(text);

        using SKBitmap drawn = Pixels.Draw(300, 40, text.DrawAtOrigin);

        // Pure red appears only where a letter covers a pixel completely, as smoothed edges are
        // blended.
        Assert.Contains(SKColors.Red, drawn.Pixels);
        // The pixels are stored row by row, so i % 300 is the x coordinate. The left half must
        // stay fully transparent, which proves the alignment to the right.
        IEnumerable<SKColor> leftHalf = drawn.Pixels.Where((_, i) => i % 300 < 150);
        Assert.All(leftHalf, pixel => Assert.Equal(0, pixel.Alpha));
    }

    [Fact]
    public void Clicks_next_to_a_link_are_ignored()
    {
        var text = new RichText { Text = "Look <a href='here'>here</a> now" };
        string? clicked = null;
        text.LinkClicked.Add(e => clicked = e.Link);
        _app.App.Root.Add(text);

        // The first click lands on "Look" and the second on the middle of the line, where the link
        // is.
        _app.Click(5, 15);
        Assert.Null(clicked);
        _app.Click(text.Width / 2, 15);
        Assert.Equal("here", clicked);
    }

    /// <summary>
    /// Each piece is repeated to 60,000 characters, for example 30,000 times "a ". Work that grows
    /// with the square of the length would exceed the limit of two seconds.
    /// </summary>
    [Theory]
    [InlineData("[", false)]
    [InlineData("a ", true)]
    [InlineData("\uE123 \uE124", true)]
    public void Long_texts_are_laid_out_quickly(string piece, bool plain)
    {
        string text = string.Concat(Enumerable.Repeat(piece, 60_000 / piece.Length));
        // Processor time is measured instead of elapsed time, so waiting for other processes does
        // not count.
        TimeSpan begun = Environment.CpuUsage.TotalTime;
        using var block = new TextBlock(new ShapedText(Markup.Parse(text, plain), 24, 500), 600, TextAlign.Left, 1.4f);
        // The caret behind the last character must touch the bottom of the block, which shows that
        // the text was laid out to its end.
        Assert.InRange(block.GetCaretArea(text.Length, text, 30).Bottom, block.Height - 1, block.Height + 1);
        Assert.InRange((Environment.CpuUsage.TotalTime - begun).TotalSeconds, 0, 2);
    }
}
