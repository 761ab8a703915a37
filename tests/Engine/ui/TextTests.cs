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
    public void Markup_is_parsed_with_square_and_angle_brackets(string source, string text, string pieces)
    {
        Markup markup = Markup.Parse(source);
        Assert.Equal(text, markup.Text);
        Assert.Equal(pieces, string.Join(' ', markup.Pieces.Select(piece => $"{piece.Start}:{Describe(piece.Style)}")));
        Assert.Equal(source, Markup.Parse(source, plain: true).Text);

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
        Assert.Equal([0, markup.Text.Length - 1], markup.Pieces.Select(piece => piece.Start));
    }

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
        Func<string, string> translate = Text.Translate;
        Text.Translate = key => key == "KEY.1" ? "word" : key;
        var text = new Text { Text = "KEY.1" };
        Assert.Equal("word", text.Text);
        text.PlainText = "KEY.1";
        Assert.Equal("KEY.1", text.Text);
        Text.Translate = translate;
    }

    [Fact]
    public void Text_grows_wraps_or_shrinks_to_fit()
    {
        var text = new Text { Text = "some words in a row" };
        float line = text.Height, all = text.Width;
        text.Text += " and more";
        Assert.True(text.Width > all && text.Height == line);

        text.Fit = TextFit.GrowDown;
        text.Width = all / 2;
        Assert.True(text.Height >= 2 * line);
        // A non-breaking space keeps both words on the same line.
        float pair = new Text { Text = "two three" }.Width;
        text.Width = pair + 1;
        text.Text = "one two\u00A0three";
        Assert.Equal(pair, text.TextWidth, 1f);

        text.Fit = TextFit.Shrink;
        text.SetSize(all / 2, line);
        Assert.InRange(text.TextWidth, all / 6, all / 2 + 1);
        Assert.True(text.TextHeight < line * 1.3f);
    }

    [Fact]
    public void Long_word_shrinks_before_it_is_split()
    {
        var text = new Text { Text = "equipment" };
        (float line, float word) = (text.Height, text.Width);
        text.Fit = TextFit.Shrink;
        text.SetSize(word * 0.8f, line * 2);
        Assert.InRange(text.TextHeight, 1, line);
        text.Width = word * 0.3f;
        Assert.True(text.TextHeight > line);
    }

    [Fact]
    public void Text_is_drawn_with_its_color_and_alignment()
    {
        var text = new Text { Fit = TextFit.Wrap, Align = TextAlign.Right, Text = "[color=#FF0000]HHH[/color]" };
        text.SetSize(300, 40);
        _app.App.Root.Add(text);
        using SKBitmap drawn = Pixels.Draw(300, 40, text.DrawAtOrigin);
        Assert.Contains(SKColors.Red, drawn.Pixels);
        Assert.All(drawn.Pixels.Where((_, i) => i % 300 < 150), pixel => Assert.Equal(0, pixel.Alpha));
    }

    [Fact]
    public void Only_the_link_in_a_text_can_be_clicked()
    {
        var text = new RichText { Text = "Look <a href='here'>here</a> now" };
        string? clicked = null;
        text.LinkClicked.Add(e => clicked = e.Link);
        _app.App.Root.Add(text);
        _app.Click(5, 15);
        Assert.Null(clicked);
        _app.Click(text.Width / 2, 15);
        Assert.Equal("here", clicked);
    }

    [Fact]
    public void Unfinished_text_from_an_input_method_is_shown_but_not_inserted()
    {
        var input = new TextInput { Width = 300, Height = 64 };
        _app.App.Root.Add(input);
        _app.Click(150, 30).Type("a");
        float written = input.TextWidth;
        _app.App.Input.Composition = "ka";
        _app.Step();
        Assert.True(input.TextWidth > written);
        _app.Click(600, 600).Click(150, 30);
        Assert.Equal(("a", written), (input.Text, input.TextWidth));
    }

    [Theory]
    [InlineData("[", false)]
    [InlineData("a ", true)]
    [InlineData("\uE123 \uE124", true)]
    public void Long_texts_are_laid_out_quickly(string piece, bool plain)
    {
        string text = string.Concat(Enumerable.Repeat(piece, 60_000 / piece.Length));
        TimeSpan begun = Environment.CpuUsage.TotalTime;
        using var block = new TextBlock(new ShapedText(Markup.Parse(text, plain), 24, 500), 600, TextAlign.Left, 1.4f);
        Assert.InRange(block.CaretAt(text.Length, text, 30).Bottom, block.Height - 1, block.Height + 1);
        Assert.InRange((Environment.CpuUsage.TotalTime - begun).TotalSeconds, 0, 2);
    }

    [Fact]
    public void Enter_submits_a_single_line_or_starts_a_new_one()
    {
        int sent = 0;
        var input = new TextInput { Width = 300, Height = 64, Password = true };
        input.Submitted.Add(() => sent++);
        _app.App.Root.Add(input);
        _app.App.Host.Clipboard = "before";
        _app.Click(150, 30).Type("secret").Press(Key.Enter);
        Assert.Equal((1, "secret", new Text { Text = "••••••" }.TextWidth), (sent, input.Text, input.TextWidth));
        _app.App.Input.Press(Key.Control);
        _app.Press(Key.A).Press(Key.C);
        _app.App.Input.Release(Key.Control);
        Assert.Equal("before", _app.App.Host.Clipboard);

        (input.Password, input.MultiLine) = (false, true);
        // Each letter comes with its key.
        _app.Type("one").Press(Key.Enter).Press(Key.A).Type("and");
        Assert.Equal((1, "one\nand"), (sent, input.Text));
        _app.Press(Key.Escape).Type("unheard");
        Assert.Equal((false, "one\nand"), (input.Focused, input.Text));

        int back = 0;
        _app.App.Root.BackPressed.Add(() => back++);
        _app.Step(1).Click(150, 30);
        input.Visible = false;
        _app.Type("unheard").Press(Key.Escape);
        Assert.Equal((1, "one\nand"), (back, input.Text));
    }

    [Fact]
    public void Text_box_supports_typing_selecting_and_the_clipboard()
    {
        var input = new TextInput { MaxLength = 12, Width = 300, Height = 64 };
        int changes = 0;
        input.Changed.Add(() => changes++);
        _app.App.Root.Add(input);
        _app.Type("nobody listens");
        _app.Click(150, 30);
        Assert.True(input.Focused);
        _app.Type("two words").Press(Key.Home);
        _app.App.Input.Press(Key.Control);
        _app.App.Input.Press(Key.Shift);
        _app.Press(Key.Right);
        _app.App.Input.Release(Key.Shift);
        _app.Press(Key.X);
        Assert.Equal(("words", "two "), (input.Text, _app.App.Host.Clipboard));
        _app.Press(Key.End).Press(Key.V).Press(Key.V);
        Assert.Equal("wordstwo two", input.Text);
        _app.Press(Key.A).Press(Key.C);
        Assert.Equal(("wordstwo two", "wordstwo two"), (input.Text, _app.App.Host.Clipboard));
        _app.App.Input.Release(Key.Control);
        _app.Type("👍🏽x").Press(Key.Left).Press(Key.Backspace);
        Assert.Equal("x", input.Text);
        Assert.Equal(6, changes);

        _app.Press(Key.End);
        input.Text = "";
        _app.Type("more");
        Assert.Equal("more", input.Text);
        _app.Click(2, 30).Type("no ");
        Assert.Equal("no more", input.Text);
        _app.Drag(298, 30, 2, 30).Type("all");
        Assert.Equal("all", input.Text);
        _app.App.Input.Press(Key.Shift);
        _app.Press(Key.Home);
        _app.App.Input.Release(Key.Shift);
        _app.Press(Key.Right).Press(Key.Backspace).Type("so").Press(Key.Home).Press(Key.Delete);
        Assert.Equal("lso", input.Text);
        _app.Click(600, 600);
        Assert.False(input.Focused);
    }

    [Fact]
    public void Empty_text_box_shows_its_placeholder()
    {
        var input = new TextInput { Width = 300, Height = 64, Placeholder = "Name" };
        _app.App.Root.Add(input);
        Assert.Equal(new Text { Text = "Name" }.TextWidth, input.TextWidth);
        _app.Click(150, 30);
        Assert.Equal((0, input.GlobalRect), (input.TextWidth, _app.App.Host.TextInputArea));
        _app.Type("one\ntwo");
        Assert.Equal("one two", input.Text);
        _app.Click(600, 600);
        Assert.Null(_app.App.Host.TextInputArea);
        input.Text = "";
        input.Editable = false;
        _app.Step(1).Click(150, 30).Type("a");
        Assert.Equal((false, ""), (input.Focused, input.Text));
    }
}
