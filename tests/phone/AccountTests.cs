/*
 * Tests linking, unlinking and switching accounts without a real website or sign-in. The
 * constructor installs a `ScriptedSite`, which records routes and answers with `_reply`, and
 * sign-ins that return fixed accounts. A test sets `_reply`, runs an action through
 * `RunAndExpectMessage`, then checks the player's IDs, the routes or the number of `BindAccount`
 * events. `Dispose` removes the sign-ins again because they're static.
 */
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Linking the player to accounts with other services.</summary>
[Collection("Game")]
public sealed class AccountTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _routes = [];
    /// <summary>
    /// Read when a request arrives, so a change applies from the next request on. An empty `error`
    /// means success.
    /// </summary>
    private string _reply = """{"error":""}""";
    private int _changeEvents;

    public AccountTests()
    {
        UIManager.CreteUIMgr().Initlize();
        Web.UseHandler(new ScriptedSite(route =>
        {
            _routes.Add(route["hero/GameCenter/".Length..]);
            return _reply;
        }));
        PlatformTools.SocialSignIn = done => done(new LinkedAccount("F1", "Freya"));
        PlatformTools.GameAccountSignIn = done => done(new LinkedAccount("G1", "Gunnar"));
        GameCenterUtil.Instance.GameCenterInit();
        EventManager.AddListener("BindAccount", _ => _changeEvents++);
    }

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose()
    {
        PlatformTools.SocialSignIn = PlatformTools.GameAccountSignIn = null;
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
        _app.Dispose();
    }

    [Fact]
    public void Social_media_account_can_be_linked_and_unlinked()
    {
        RunAndExpectMessage(FaceBookUtil.Instance.BindFaceBook, Texts.AccountLinked);
        Assert.Equal("F1", Player.bindFacebookID);
        Assert.Equal(1, _changeEvents);

        // A refused unlink keeps the ID and raises no event. The total at the end is therefore 2:
        // one for linking and one for unlinking.
        _reply = """{"error":"no"}""";
        RunAndExpectMessage(FaceBookUtil.Instance.UnBindFacebook, Texts.AccountNotUnlinked);
        Assert.Equal("F1", Player.bindFacebookID);

        _reply = """{"error":""}""";
        RunAndExpectMessage(FaceBookUtil.Instance.UnBindFacebook, Texts.AccountUnlinked);
        Assert.Equal("", Player.bindFacebookID);
        Assert.Equal(2, _changeEvents);
        Assert.Equal(["checklinkfb", "unlinkfb", "unlinkfb"], _routes);
    }

    [Fact]
    public void Switching_to_the_player_of_a_linked_account_requires_confirmation()
    {
        // The reply contains a level but nothing else about the other player, so the question
        // shows 12 and "Unknown".
        _reply = """{"error":"STATE_NEED_LINKED","linkedAccountLevel":12}""";
        RunAndExpectMessage(FaceBookUtil.Instance.BindFaceBook, string.Format(Texts.AskMoveAccount, 12, "Unknown"));
        Assert.Equal("", Player.bindFacebookID);

        // Has to be set before the confirmation, which sends the `linkfb` request that this
        // answers.
        _reply = """{"error":""}""";
        BootedGame.ConfirmMessage();
        WaitUntil(() => Player.bindFacebookID == "F1");
        Assert.Equal("linkfb", _routes[^1]);
        Assert.True(_app.App.Host.IsRestartRequested);
    }

    [Fact]
    public void Failed_sign_in_does_not_change_the_linked_game_account()
    {
        RunAndExpectMessage(GameCenterUtil.Instance.BindGameCenter, Texts.AccountLinked);
        Assert.Equal("G1", Player.bindGoogleOrAppleID);

        // Null stands for a failed sign-in. The ID from the first sign-in, G1, has to survive it.
        PlatformTools.GameAccountSignIn = onSignedIn => onSignedIn(null);
        RunAndExpectMessage(GameCenterUtil.Instance.GameCenterChangeAccount, Texts.AccountNotLinked);
        Assert.Equal("G1", Player.bindGoogleOrAppleID);
        Assert.False(Player.SDKLogin);
    }

    [Fact]
    public void Player_is_notified_if_a_game_account_cannot_be_unlinked()
    {
        // This isn't JSON, so the client can't read a result from it and has to report a failure.
        _reply = "<html>";
        RunAndExpectMessage(GameCenterUtil.Instance.UnBindGameCenter, Texts.AccountNotUnlinked);
    }

    /// <summary>Runs an action and checks which message the player finally sees.</summary>
    private void RunAndExpectMessage(Action action, string message)
    {
        // Closes an earlier message, which would otherwise end the wait below at once.
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);
        action();
        WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(message, BootedGame.Message);
    }

    private void WaitUntil(Func<bool> condition) => Assert.True(_app.StepUntil(condition));
}
