using System.Net;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Problems during the startup: the player sees a message, and the game recovers.</summary>
[Collection("Game")]
public sealed class StartupProblemTests
{
    [Fact]
    public void Problem_is_shown_and_retried_at_increasing_intervals_until_it_is_solved()
    {
        using var app = new HeadlessApp();
        UIManager.CreteUIMgr().Initlize();
        bool here = false;
        int tries = 0;
        string trouble = "It is late";
        Routine wait = app.App.Routines.Start(Retry.Until(() => here, () => trouble, () => tries++));
        Assert.Equal("It is late", BootedGame.Message);

        app.Step(1.9);
        Assert.Equal(0, tries);
        app.Step(0.3);
        Assert.Equal(1, tries);
        app.Step(3.6);
        Assert.Equal(1, tries);
        trouble = "It is very late";
        app.Step(0.3);
        Assert.Equal((2, trouble), (tries, BootedGame.Message));

        BootedGame.MessageBox.m_Btn_ok.Clicked.Raise(default!);
        Assert.Equal(3, tries);
        here = true;
        app.Step();
        Assert.Null(BootedGame.Message);
        Assert.True(wait.Done);
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
    }

    /// <param name="later">What the site replies after refusing two logins; null if it doesn't reply.</param>
    [Theory]
    [InlineData(null)]
    [InlineData("<html>502 Bad Gateway</html>")]
    public void Login_is_retried_if_the_site_refuses_it_or_does_not_reply(string? later)
    {
        int asked = 0;
        using var game = new BootedGame(site: new ScriptedSite(
            _ => ++asked < 3 ? """{"error":"[closed]"}""" : later ?? throw new HttpRequestException(), HttpStatusCode.Forbidden));
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal($"{Localize("StartLoginRefused")}\n{Markup.Escape("[closed]")}", BootedGame.Message);
        game.WaitUntil(() => BootedGame.Message == Localize("StartLoginFailed"));
        game.WaitUntil(() => asked > 3);
        Assert.NotNull(BootedGame.Message);
    }

    [Fact]
    public void Web_replies_that_are_too_long_are_rejected()
    {
        Web.UseHandler(new ScriptedSite(_ => new string(' ', 2 << 20)));
        WebReply answer = Web.Get("http://login.velkgame.example/?r=hero/DeviceID");
        Assert.Equal((true, "", true), (answer.Done, answer.Text, answer.Error != null));
    }

    [Fact]
    public void Second_game_reports_that_the_player_is_in_use_and_starts_when_the_first_is_closed()
    {
        string save = Path.Combine(Directory.CreateTempSubdirectory("velkgame-").FullName, "player.json");
        var first = new GameServer(save);
        first.Edit(game => game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config));
        using var site = new LoginSite(() => new GameServer(save), PopUpUtil.ShowMessage);
        using var game = new BootedGame(site: site);
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("StartPlayerInUse"), BootedGame.Message);
        first.Dispose();
        game.WaitUntilPlayable();
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Damaged_save_file_is_reported_before_a_new_game_begins()
    {
        string save = Path.Combine(Directory.CreateTempSubdirectory("velkgame-").FullName, "player.json");
        File.WriteAllText(save, "{");
        using var site = new LoginSite(() => new GameServer(save), PopUpUtil.ShowMessage);
        using var game = new BootedGame(site: site);
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("SaveDamaged"), BootedGame.Message);
        Assert.False(game.App.StepUntil(() => NetworkManager.Instance.Connected));
        BootedGame.MessageBox.m_Btn_okm.Clicked.Raise(default!);
        game.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.SceneDialogue));
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Game_waits_for_a_save_file_that_is_locked_by_another_program()
    {
        string save = Path.Combine(Directory.CreateTempSubdirectory("velkgame-").FullName, "player.json");
        using (var server = new GameServer(save))
        {
            server.Edit(game =>
            {
                game.Save.User.nickname = "Astrid";
                game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config);
            });
        }
        FileStream held = File.Open(save, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        using var site = new LoginSite(() => new GameServer(save), PopUpUtil.ShowMessage);
        using var game = new BootedGame(site: site);
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("StartSaveUnread"), BootedGame.Message);
        held.Dispose();
        game.WaitUntilPlayable();
        Assert.Equal("Astrid", PlayerContext.UserBase.Nickname);
    }

    [Fact]
    public void Player_can_restart_the_game_after_the_server_has_ended_the_session()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        // The server had replied before, so the client first tries to reconnect.
        NetworkManager.Instance.CloseConnection(101);
        game.WaitUntil(() => NetworkManager.Instance.Connected);
        Assert.Null(BootedGame.Message);

        game.Server.LogIn();
        NetworkManager.Instance.ReTryConnect4User();
        game.WaitUntil(() => BootedGame.Message != null);
        string end = BootedGame.Message!;
        PopUpUtil.OpenPopUp(false, "", "Something else", Common.MessageBoxStyleType.OK);
        BootedGame.MessageBox.m_Btn_okm.Clicked.Raise(default!);
        game.App.Step();
        Assert.Equal(end, BootedGame.Message);

        GameLogicMgr ended = GameLogicMgr.Instance!;
        BootedGame.MessageBox.m_Btn_okm.Clicked.Raise(default!);
        game.WaitUntil(() => GameLogicMgr.Instance != ended && GameLogicMgr.Instance != null && BootedGame.IsPlayable);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Late_reply_first_covers_the_screen_and_then_asks_the_player_whether_to_retry()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        var silence = new TaskCompletionSource();
        game.Server.Faults.BeforeSending = () => silence.Task;
        PlayerContext.Instance.ReloadCity();
        game.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ReConnectUI));
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("error_message0003"), BootedGame.Message);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ReConnectUI));

        PopUpUtil.OpenPopUp(false, "", "Something else", Common.MessageBoxStyleType.OK);
        game.App.Step(4);
        BootedGame.MessageBox.m_Btn_okm.Clicked.Raise(default!);
        game.WaitUntil(() => BootedGame.Message == Localize("error_message0003"));

        PopUpUtil.OpenPopUp(false, "", "Something else", Common.MessageBoxStyleType.OK);
        game.Server.Faults.BeforeSending = null;
        silence.SetResult();
        PlayerContext.Instance.ReloadCity();
        game.App.Step(2);
        game.WaitUntil(() => BootedGame.IsPlayable);
        Assert.Equal("Something else", BootedGame.Message);
    }

    [Fact]
    public void Restarting_because_of_a_late_reply_needs_no_second_confirmation()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        var silence = new TaskCompletionSource();
        game.Server.Faults.BeforeSending = () => silence.Task;
        PlayerContext.Instance.ReloadCity();
        game.WaitUntil(() => BootedGame.Message == Localize("error_message0003"));
        BootedGame.MessageBox.m_Btn_cancel.Clicked.Raise(default!);
        game.App.Step();
        Assert.Equal((true, null), (game.App.App.Host.IsRestartRequested, BootedGame.Message));
        silence.SetResult();
    }

    [Fact]
    public void Logins_after_a_lost_connection_are_counted()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        Assert.False(game.App.App.Store.Has(PlayerPrefsKey.StartNums));
        for (int logins = 1; logins <= 2; logins++)
        {
            NetworkManager.Instance.ReTryConnect4User();
            game.WaitUntil(() => game.App.App.Store.GetInt(PlayerPrefsKey.StartNums) == logins);
        }
        Assert.True(game.App.App.Store.Has(PlayerPrefsKey.InstallDate));
    }

    [Fact]
    public void Losing_the_connection_during_startup_only_delays_it()
    {
        for (int frames = 5; frames <= 40; frames += 5)
        {
            using var game = new BootedGame();
            for (int i = 0; i < frames; i++) game.App.Step();
            game.Server.Faults.DisconnectAfterBytes = 0;
            game.WaitUntilPlayable().App.Step(5);
            Assert.Equal((frames, null, false), (frames, BootedGame.Message, UIManager.Instance.IsUIShow(ComDef.ReConnectUI)));
        }
    }

    [Fact]
    public void City_is_requested_again_if_the_server_does_not_send_it()
    {
        var silence = new TaskCompletionSource();
        using var game = new BootedGame();
        game.Server.Faults.BeforeSending = () => silence.Task;
        game.WaitUntil(() => BootedGame.Message != null);
        game.Server.Faults.BeforeSending = null;
        silence.SetResult();
        game.WaitUntilPlayable();
        Assert.Null(BootedGame.Message);
    }
}

/// <summary>A login site with replies from a test, which depend on the requested route.</summary>
internal sealed class ScriptedSite(Func<string, string> answer, HttpStatusCode status = HttpStatusCode.OK) : HttpMessageHandler
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        string route = request.RequestUri!.Query.Split('&')[0].Replace("?r=", "");
        return Task.FromResult(
            new HttpResponseMessage(status) { Content = new StringContent(route.StartsWith("hero/") ? answer(route) : "") });
    }
}
