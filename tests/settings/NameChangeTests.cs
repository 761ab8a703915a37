/*
 * Plays through the name dialog with a local server: rejected names, the free first change, lost
 * or delayed replies, and the paid change. Each test opens the dialog, types into m_Enter and taps
 * m_Sure, then waits for the server before it compares the client's data. Anything that affects
 * the price has to be set before the dialog is opened.
 */
using Common;
using Server;
using Set;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the dialog for changing the player's name.</summary>
[Collection("Game")]
public sealed class NameChangeTests : IDisposable
{
    private readonly MainScreenGame _game = new();

    private static UserBase User => PlayerContext.UserBase;
    private static UIManager Screens => UIManager.Instance;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The second name has only 8 letters but is rejected for its length, so the limit isn't a
    /// plain count of characters.
    /// </summary>
    [Theory]
    [InlineData("X", "The name must be 2 to 14 characters long.")]
    [InlineData("ÄÖÜÄÖÜÄÖ", "The name must be 2 to 14 characters long.")]
    [InlineData("A.B", "This text contains words or characters that are not allowed.")]
    [InlineData("shitty", "This text contains words or characters that are not allowed.")]
    public void Invalid_name_shows_a_message_and_keeps_the_dialog_open(string name, string message)
    {
        UI_NameModify dialog = OpenDialog();
        dialog.m_Enter.PlainText = name;
        _game.Tap(dialog.m_Sure);
        Assert.Equal(message, MainScreenGame.Tip);
        Assert.True(Screens.IsUIShow(ComDef.ChangeNameUITask));
    }

    [Fact]
    public void First_name_change_is_free_even_after_a_double_tap()
    {
        UI_NameModify dialog = OpenDialog();
        Assert.True(dialog.m_Get.Visible);
        Assert.False(dialog.m_Pay.Visible);

        dialog.m_Enter.PlainText = "Sigurd";
        _game.Tap(dialog.m_Sure);
        // The second tap must neither send a paid change nor show an error, which the checks of
        // the tip and the name confirm after all replies have arrived.
        _game.Tap(dialog.m_Sure);
        _game.Online.WaitUntil(() => !Screens.IsUIShow(ComDef.ChangeNameUITask));
        _game.Online.WaitForReplies();
        Assert.Equal("Sigurd", User.Nickname);
        Assert.Null(MainScreenGame.Tip);
        Assert.True(OpenDialog().m_Pay.Visible);
    }

    [Fact]
    public void Player_does_not_pay_for_another_name_before_the_first_change_is_confirmed()
    {
        UI_NameModify dialog = OpenDialog();
        int diamonds = User.Diamond;
        // The server stays silent for both taps, so the second name is entered while the first
        // change is still unconfirmed.
        using (new ServerSilence(_game.Online.Server))
        {
            dialog.m_Enter.PlainText = "Sigurd";
            _game.Tap(dialog.m_Sure);
            dialog.m_Enter.PlainText = "Eydis";
            _game.Tap(dialog.m_Sure);
        }
        _game.Online.WaitForReplies();
        // The first name wins and the diamonds are unchanged, so the second tap had no effect.
        Assert.Equal(("Sigurd", diamonds), (User.Nickname, User.Diamond));
    }

    [Fact]
    public void Name_change_is_repeated_if_the_server_has_skipped_it()
    {
        UI_NameModify dialog = OpenDialog();
        _game.Online.Server.OmitNextReply<SetNicknameReply>();
        dialog.m_Enter.PlainText = "Sigurd";
        _game.Tap(dialog.m_Sure);
        _game.Online.WaitForReplies();

        dialog.m_Enter.PlainText = "Eydis";
        _game.Tap(dialog.m_Sure);
        _game.Online.WaitForReplies();
        // The second tap repeats the unanswered change instead of sending the new text, so the
        // name is "Sigurd", not "Eydis".
        Assert.Equal("Sigurd", User.Nickname);
        Assert.False(Screens.IsUIShow(ComDef.ChangeNameUITask));
    }

    [Fact]
    public void Name_change_that_costs_diamonds_requires_a_click_on_the_price()
    {
        const CURRENCY_TYPE diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
        // The server's save and the client's copy both have to say that the free change is used
        // up, before the dialog reads it.
        _game.Online.Server.Edit(game => game.Save.User.nicknameUpdateNum = 1);
        User.NicknameUpdateNum = 1;
        UI_NameModify dialog = OpenDialog();
        string? oldName = User.Nickname;

        // Enter doesn't confirm the new name.
        dialog.m_Enter.PlainText = "Eydis";
        dialog.m_Enter.Focus();
        _game.App.Press(Key.Enter).Step(0.5);
        // Waits so that a request sent by mistake would have changed the name by now.
        _game.Online.WaitForReplies();
        Assert.Equal(oldName, User.Nickname);

        // The player has just enough diamonds.
        int price = int.Parse(dialog.m_Pay.m_Number.Text);
        // Pays everything above the price: with 500 diamonds and a price of 200, it takes 300 and
        // leaves 200. The client is then told the same balance, and the purchase has to bring it
        // to exactly 0.
        _game.Online.Server.Edit(game => game.Pay(diamonds, game.Amount(diamonds) - price));
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = diamonds, num = price });
        _game.Tap(dialog.m_Sure);
        _game.Online.WaitUntil(() => User.Nickname == "Eydis");
        Assert.Equal(0, User.Diamond);
    }

    /// <summary>
    /// Opens the dialog as a pop-up and returns its current panel, so it can also be called again
    /// after the dialog has closed.
    /// </summary>
    private static UI_NameModify OpenDialog()
    {
        Screens.Open(ComDef.ChangeNameUITask, push: false);
        return Panel<UI_NameModify>(ComDef.ChangeNameUITask);
    }
}
