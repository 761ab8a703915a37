/*
 * Drives one text box in a headless app the way a player would, with clicks, drags, key presses
 * and typed text, and checks its text, focus, events and clipboard. xUnit constructs the class
 * anew for each test, so each starts with an empty, unfocused box under a new app and disposes
 * that app at the end. Typing reaches the box only while it has focus, so tests call ClickInput
 * first and chain further input on the app it returns. Shortcuts go through PressWithControl,
 * which holds the modifier around a key press.
 */
namespace VelkGame.Tests;

/// <summary>
/// xUnit runs the tests of one collection one after another, so these never overlap with the other
/// classes in "Game".
/// </summary>
[Collection("Game")]
public sealed class TextInputTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly TextInput _input = new() { Width = 300, Height = 64 };

    public TextInputTests() => _app.App.Root.Add(_input);

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Text_box_only_accepts_typing_while_it_is_focused()
    {
        // Nothing has been clicked yet, so the box has no focus and the text is dropped.
        _app.Type("ignored");
        Assert.Equal("", _input.Text);

        ClickInput().Type("typed");
        Assert.True(_input.Focused);
        Assert.Equal("typed", _input.Text);

        ClickElsewhere().Type("ignored");
        Assert.False(_input.Focused);
        Assert.Equal("typed", _input.Text);
    }

    [Fact]
    public void Pressing_Escape_ends_typing_in_a_text_box()
    {
        ClickInput().Type("typed").Press(Key.Escape).Type("ignored");
        Assert.False(_input.Focused);
        Assert.Equal("typed", _input.Text);
    }

    [Fact]
    public void Hidden_text_box_no_longer_receives_keys()
    {
        int backSteps = 0;
        // Counts the Escape presses that arrive at the root. Exactly one is expected, which shows
        // that the hidden box neither takes the letters nor swallows the key.
        _app.App.Root.BackPressed.Add(() => backSteps++);
        ClickInput().Type("typed");

        _input.Visible = false;
        _app.Type("ignored").Press(Key.Escape);
        Assert.Equal("typed", _input.Text);
        Assert.Equal(1, backSteps);
    }

    [Fact]
    public void Read_only_text_box_cannot_be_focused()
    {
        _input.Editable = false;
        ClickInput().Type("a");
        Assert.False(_input.Focused);
        Assert.Equal("", _input.Text);
    }

    [Fact]
    public void Placeholder_is_shown_until_the_text_box_is_focused()
    {
        _input.Placeholder = "Name";
        // TextWidth measures what is displayed, so it covers the placeholder although Text is
        // empty. With focus it falls to 0 before anything is typed.
        Assert.Equal(GetWidth("Name"), _input.TextWidth);

        ClickInput();
        Assert.Equal(0, _input.TextWidth);
    }

    [Fact]
    public void Operating_system_is_told_where_the_focused_text_box_is()
    {
        ClickInput();
        Assert.Equal(_input.GlobalRect, _app.App.Host.TextInputArea);

        ClickElsewhere();
        Assert.Null(_app.App.Host.TextInputArea);
    }

    [Fact]
    public void Unfinished_text_from_an_input_method_is_shown_but_not_inserted()
    {
        ClickInput().Type("a");
        // The width of the inserted "a" alone is the baseline: the composition must widen it, and
        // losing focus must discard the composition so that the same width returns.
        float width = _input.TextWidth;

        _app.App.Input.Composition = "ka";
        // The composition is set directly on the input state, so a frame is run before the box is
        // measured.
        _app.Step();
        Assert.True(_input.TextWidth > width);

        ClickElsewhere();
        ClickInput();
        Assert.Equal("a", _input.Text);
        Assert.Equal(width, _input.TextWidth);
    }

    [Fact]
    public void Pressing_Enter_submits_a_single_line_text_box()
    {
        int submissions = 0;
        _input.Submitted.Add(() => submissions++);
        ClickInput().Type("typed").Press(Key.Enter);
        Assert.Equal(1, submissions);
        Assert.Equal("typed", _input.Text);
    }

    [Fact]
    public void Pressing_Enter_starts_a_new_line_in_a_multi_line_text_box()
    {
        int submissions = 0;
        _input.Submitted.Add(() => submissions++);
        _input.MultiLine = true;
        ClickInput().Type("one").Press(Key.Enter).Type("two");
        Assert.Equal(0, submissions);
        Assert.Equal("one\ntwo", _input.Text);
    }

    [Fact]
    public void Line_breaks_become_spaces_in_a_single_line_text_box()
    {
        // The line break is replaced and not dropped, so the text keeps its seven characters.
        ClickInput().Type("one\ntwo");
        Assert.Equal("one two", _input.Text);
    }

    [Fact]
    public void Password_is_hidden_and_cannot_be_copied()
    {
        _input.Password = true;
        // A known clipboard value reveals a copy of any kind, whether of the password or of its
        // bullets.
        _app.App.Host.Clipboard = "before";
        ClickInput().Type("secret");
        // Six bullets stand for the six letters of "secret". Only the displayed width is compared.
        Assert.Equal(GetWidth("••••••"), _input.TextWidth);

        PressWithControl(Key.A);
        PressWithControl(Key.C);
        Assert.Equal("before", _app.App.Host.Clipboard);
    }

    [Fact]
    public void Word_can_be_selected_and_cut_with_the_keyboard()
    {
        ClickInput().Type("two words").Press(Key.Home);
        // Shift stays down around the whole shortcut, so that Right arrives with both modifiers.
        // From the start of the text it selects "two " including the space, which leaves "words"
        // after the cut.
        _app.App.Input.Press(Key.Shift);
        PressWithControl(Key.Right);
        _app.App.Input.Release(Key.Shift);

        PressWithControl(Key.X);
        Assert.Equal("words", _input.Text);
        Assert.Equal("two ", _app.App.Host.Clipboard);
    }

    [Fact]
    public void Pasted_text_is_cut_off_at_the_maximum_length_of_a_text_box()
    {
        // "words" and the first paste make 5 + 4 = 9 characters. The second paste has room for 3
        // more, so it loses its trailing space.
        _input.MaxLength = 12;
        _app.App.Host.Clipboard = "two ";
        ClickInput().Type("words");

        PressWithControl(Key.V);
        PressWithControl(Key.V);
        Assert.Equal("wordstwo two", _input.Text);
    }

    [Fact]
    public void Player_can_copy_and_replace_all_text_in_a_text_box()
    {
        ClickInput().Type("whole text");
        PressWithControl(Key.A);
        PressWithControl(Key.C);
        Assert.Equal("whole text", _app.App.Host.Clipboard);

        _app.Type("new");
        Assert.Equal("new", _input.Text);
    }

    [Fact]
    public void Letter_keys_without_Control_do_not_select_or_copy()
    {
        // Press sends only the key and Type only the text. If the bare A key selected everything,
        // the typed "a" would replace "b" and leave "a".
        ClickInput().Type("b").Press(Key.A).Type("a");
        Assert.Equal("ba", _input.Text);
    }

    [Fact]
    public void Text_box_reports_each_change_by_the_player_once()
    {
        // Typing a whole word counts as one change. Moving the caret and selecting add none, while
        // Backspace, cut and paste add one each: 1 + 1 + 1 + 1 = 4.
        int changes = 0;
        _input.Changed.Add(() => changes++);
        ClickInput().Type("word");
        Assert.Equal(1, changes);

        _app.Press(Key.Left);
        Assert.Equal(1, changes);
        _app.Press(Key.Backspace);
        Assert.Equal(2, changes);

        PressWithControl(Key.A);
        Assert.Equal(2, changes);
        PressWithControl(Key.X);
        PressWithControl(Key.V);
        Assert.Equal(4, changes);
    }

    [Fact]
    public void Backspace_deletes_a_whole_emoji()
    {
        // The emoji is a thumb followed by a skin tone, four UTF-16 units in all. Left steps over
        // "x" only, and one Backspace must then remove all four units, not leave half a character.
        ClickInput().Type("👍🏽x").Press(Key.Left).Press(Key.Backspace);
        Assert.Equal("x", _input.Text);
    }

    [Fact]
    public void Repeated_backspace_keeps_deleting_the_letter_before_the_caret()
    {
        // After Left the caret stands before "d". The first Backspace removes "c" and the second
        // "b", so the caret has to move back with each deletion.
        ClickInput().Type("abcd").Press(Key.Left).Press(Key.Backspace).Press(Key.Backspace);
        Assert.Equal("ad", _input.Text);
    }

    [Fact]
    public void Delete_removes_the_letter_after_the_caret()
    {
        ClickInput().Type("also").Press(Key.Home).Press(Key.Delete);
        Assert.Equal("lso", _input.Text);
    }

    [Fact]
    public void Player_can_keep_typing_after_code_has_cleared_the_text_box()
    {
        ClickInput().Type("sent");
        // The caret stood at index 4 behind "sent", which lies outside the emptied text. It must
        // come back into range, and the box must keep its focus, for the next typing to work.
        _input.Text = "";
        _app.Type("more");
        Assert.Equal("more", _input.Text);
    }

    [Fact]
    public void Typed_text_is_inserted_where_the_player_clicked()
    {
        ClickInput().Type("more");
        // The click at the left edge puts the caret before the first letter. A caret left at the
        // end would give "moreno ".
        _app.Click(2, 30).Type("no ");
        Assert.Equal("no more", _input.Text);
    }

    [Fact]
    public void Typing_replaces_text_that_was_selected_by_dragging()
    {
        ClickInput().Type("no more");
        // Drags from right to left, so the selection ends before where it began and must still
        // cover the whole text.
        _app.Drag(298, 30, 2, 30).Type("all");
        Assert.Equal("all", _input.Text);
    }

    [Fact]
    public void Right_arrow_key_moves_the_caret_to_the_end_of_the_selection()
    {
        // Shift and Home select everything and leave the caret at 0. Right must jump to the end at
        // 3, so Backspace removes the last "l" and "so" completes "also". A caret that merely
        // moved from 0 to 1 would give "soll".
        ClickInput().Type("all");
        _app.App.Input.Press(Key.Shift);
        _app.Press(Key.Home);
        _app.App.Input.Release(Key.Shift);

        _app.Press(Key.Right).Press(Key.Backspace).Type("so");
        Assert.Equal("also", _input.Text);
    }

    /// <summary>
    /// The point lies inside the 300 by 64 box, which is added without a position of its own, while
    /// that of ClickElsewhere is far outside it.
    /// </summary>
    private HeadlessApp ClickInput() => _app.Click(150, 30);

    private HeadlessApp ClickElsewhere() => _app.Click(600, 600);

    private void PressWithControl(Key key)
    {
        // Control must be down before the key arrives and up again afterwards, or later keys in
        // the same test would count as shortcuts too.
        _app.App.Input.Press(Key.Control);
        _app.Press(key);
        _app.App.Input.Release(Key.Control);
    }

    /// <summary>
    /// Measures with a default Text node, so the comparisons hold only while the text box uses the
    /// same font and size.
    /// </summary>
    private static float GetWidth(string text) => new Text { Text = text }.TextWidth;
}
