using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Linking accounts with other services to the player.</summary>
[Collection("Game")]
public sealed class AccountTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _routes = [];
    private string _answer = """{"error":""}""";
    private int _changes;

    public AccountTests()
    {
        UIManager.CreteUIMgr().Initlize();
        Web.UseHandler(new ScriptedSite(route =>
        {
            _routes.Add(route["hero/GameCenter/".Length..]);
            return _answer;
        }));
        PlatformTools.SocialSignIn = done => done(new LinkedAccount("F1", "Freya"));
        PlatformTools.GameAccountSignIn = done => done(new LinkedAccount("G1", "Gunnar"));
        GameCenterUtil.Instance.GameCenterInit();
        EventManager.AddListener("BindAccount", _ => _changes++);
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
        Do(FaceBookUtil.Instance.BindFaceBook, Texts.AccountLinked);
        Assert.Equal(("F1", 1), (Player.bindFacebookID, _changes));
        _answer = """{"error":"no"}""";
        Do(FaceBookUtil.Instance.UnBindFacebook, Texts.AccountNotUnlinked);
        _answer = """{"error":""}""";
        Do(FaceBookUtil.Instance.UnBindFacebook, Texts.AccountUnlinked);
        Assert.Equal(("", 2), (Player.bindFacebookID, _changes));
        Assert.Equal(["checklinkfb", "unlinkfb", "unlinkfb"], _routes);
    }

    [Fact]
    public void Switching_to_the_player_of_an_account_requires_confirmation()
    {
        _answer = """{"error":"STATE_NEED_LINKED","linkedAccountLevel":12}""";
        Do(FaceBookUtil.Instance.BindFaceBook, string.Format(Texts.AskMoveAccount, 12, "Unknown"));
        Assert.Equal("", Player.bindFacebookID);
        _answer = """{"error":""}""";
        BootedGame.MessageBox.m_Btn_ok.Clicked.Raise(default!);
        Until(() => Player.bindFacebookID == "F1");
        Assert.Equal("linkfb", _routes[^1]);
        Assert.True(_app.App.Host.IsRestartRequested);
    }

    [Fact]
    public void Game_account_can_be_linked_and_failures_are_reported()
    {
        Do(GameCenterUtil.Instance.BindGameCenter, Texts.AccountLinked);
        Assert.Equal("G1", Player.bindGoogleOrAppleID);
        PlatformTools.GameAccountSignIn = done => done(null);
        Do(GameCenterUtil.Instance.GameCenterChangeAccount, Texts.AccountNotLinked);
        Assert.Equal(("G1", false), (Player.bindGoogleOrAppleID, Player.SDKLogin));
        _answer = "<html>";
        Do(GameCenterUtil.Instance.UnBindGameCenter, Texts.AccountNotUnlinked);
    }

    /// <summary>Runs an action and checks the message that it shows in the end.</summary>
    private void Do(Action action, string message)
    {
        UIManager.Instance.CloseUI(ComDef.PopUpPanel);
        action();
        Until(() => BootedGame.Message != null);
        Assert.Equal(message, BootedGame.Message);
    }

    private void Until(Func<bool> condition) => Assert.True(_app.StepUntil(condition));
}
