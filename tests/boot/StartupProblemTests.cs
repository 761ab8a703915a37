/*
 * Starts the client against login sites and servers that refuse, stall, lose the connection or
 * can't read the save, and checks what the player sees until the game runs again. Most tests
 * create a BootedGame, cause one problem, and advance the game with WaitUntil or Step until
 * BootedGame.Message shows or drops the expected text. Tests that need a particular save create
 * the GameServer through the factory of a LoginSite, while ScriptedSite and SlowSite replace or
 * delay the replies of the login site. Faults on the server have to be set before the steps in
 * which they should take effect.
 */
using System.Net;
using VelkGame.Desktop;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Problems during the startup: the player sees a message, and the game recovers.</summary>
[Collection("Game")]
public sealed class StartupProblemTests
{
    [Fact]
    public void Failed_startup_step_is_retried_at_increasing_intervals_until_it_succeeds()
    {
        using var app = new HeadlessApp();
        // No game is booted here, so the test creates the UI that shows the message, and also has
        // to take it down at the end.
        UIManager.CreteUIMgr().Initlize();
        bool isSolved = false;
        string problem = "It is late";
        int retries = 0;
        // The problem is passed as a function, so a text that changes during the wait can reach
        // the open message.
        Routine wait = app.App.Routines.Start(Retry.Until(() => isSolved, () => problem, () => retries++));
        Assert.Equal("It is late", BootedGame.Message);

        // The first automatic retry follows after two seconds.
        app.Step(1.9);
        Assert.Equal(0, retries);
        app.Step(0.3);
        Assert.Equal(1, retries);

        // The second retry follows four seconds after the first.
        app.Step(3.6);
        // 5.8 seconds have passed by now, and the second retry is due after 2 + 4 = 6 seconds. The
        // next step reaches 6.1 seconds.
        Assert.Equal(1, retries);
        problem = "It is very late";
        app.Step(0.3);
        Assert.Equal(2, retries);
        Assert.Equal("It is very late", BootedGame.Message);

        BootedGame.ConfirmMessage();
        // Confirming the message retries at once: no step is needed between the click and this
        // check.
        Assert.Equal(3, retries);

        isSolved = true;
        app.Step();
        Assert.Null(BootedGame.Message);
        Assert.True(wait.Done);
        // The UI has to go before the app is disposed at the end of the method. The task manager
        // may not exist, hence the null check.
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
    }

    /// <param name="laterReply">What the login site replies after refusing two logins; null if it doesn't reply.</param>
    [Theory]
    [InlineData(null)]
    [InlineData("<html>502 Bad Gateway</html>")]
    public void Login_is_retried_if_the_login_site_refuses_it_or_does_not_reply(string? laterReply)
    {
        int logins = 0;
        using var game = new BootedGame(site: new ScriptedSite(Reply, HttpStatusCode.Forbidden));
        game.WaitUntil(() => BootedGame.Message != null);
        // The reason given by the site appears below the localized text. It is escaped, so its
        // square brackets are shown and not read as markup.
        Assert.Equal($"{Localize("StartLoginRefused")}\n{Markup.Escape("[closed]")}", BootedGame.Message);

        game.WaitUntil(() => BootedGame.Message == Localize("StartLoginFailed"));
        // Logins 1 and 2 are refused and login 3 is the first to fail differently, so a fourth one
        // proves that the client keeps trying after that failure too.
        game.WaitUntil(() => logins > 3);
        Assert.NotNull(BootedGame.Message);

        string Reply(string route)
        {
            logins++;
            if (logins < 3) return """{"error":"[closed]"}""";
            return laterReply ?? throw new HttpRequestException();
        }
    }

    [Fact]
    [Trait("Category", "Slow")]
    public void Game_starts_even_if_each_login_takes_fifteen_seconds()
    {
        using var game = new BootedGame();
        // The slow site wraps the normal one, so a login that is given enough time still succeeds.
        // It has to be in place before the first step of the game.
        Web.UseHandler(new BlockingSite(new SlowSite(game.Site, TimeSpan.FromSeconds(15))));

        // The first login fails after ten seconds, so that the player soon hears about the problem. The second one has more time.
        game.WaitUntil(() => BootedGame.Message == Localize("StartLoginFailed"));
        game.App.Step(3);
        // The second login also takes fifteen seconds and can't have finished yet, so the message
        // has to close while the login is still running.
        Assert.Null(BootedGame.Message);
        game.WaitUntilPlayable();
    }

    [Fact]
    public void Web_replies_that_are_too_long_are_rejected()
    {
        // 2 << 20 is 2,097,152 characters. The requested route has to start with "hero/", because
        // ScriptedSite answers other routes with an empty text.
        Web.UseHandler(new ScriptedSite(_ => new string(' ', 2 << 20)));
        WebReply reply = Web.Get("http://login.velkgame.example/?r=hero/DeviceID");
        Assert.True(reply.Done);
        Assert.Equal("", reply.Text);
        Assert.NotNull(reply.Error);
    }

    [Fact]
    public void Second_game_waits_until_the_first_one_is_closed()
    {
        string save = GetNewSavePath();
        // This server keeps the save in use until it is disposed, so the factory of the login site
        // below can't open the same save for the second game.
        var firstServer = new GameServer(save);
        SkipTutorial(firstServer);
        using var site = new LoginSite(() => new GameServer(save), PopUpUtil.ShowMessage);
        using var game = new BootedGame(site: site);
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("StartPlayerInUse"), BootedGame.Message);

        firstServer.Dispose();
        // Nobody confirms the message: the automatic retry alone has to notice that the save is
        // free.
        game.WaitUntilPlayable();
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Damaged_save_file_is_reported_before_a_new_game_begins()
    {
        string save = GetNewSavePath();
        // A single brace is incomplete JSON, so the file exists but can't be parsed.
        File.WriteAllText(save, "{");
        using var site = new LoginSite(() => new GameServer(save), PopUpUtil.ShowMessage);
        using var game = new BootedGame(site: site);
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("SaveDamaged"), BootedGame.Message);
        // StepUntil returns false if the condition isn't met in time. The client must not connect
        // before the player has confirmed the loss of the save.
        Assert.False(game.App.StepUntil(() => NetworkManager.Instance.Connected));

        BootedGame.ConfirmMessage();
        // The opening dialogue shows that a new game has begun.
        game.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.SceneDialogue));
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Game_waits_for_a_save_file_that_is_locked_by_another_program()
    {
        string save = GetNewSavePath();
        // The server has to be disposed before the file is locked, because FileShare.None requires
        // that nobody else has it open.
        using (var server = new GameServer(save))
        {
            SkipTutorial(server);
            server.Edit(game => game.Save.User.nickname = "Astrid");
        }
        FileStream lockedFile = File.Open(save, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        using var site = new LoginSite(() => new GameServer(save), PopUpUtil.ShowMessage);
        using var game = new BootedGame(site: site);
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("StartSaveUnread"), BootedGame.Message);

        lockedFile.Dispose();
        game.WaitUntilPlayable();
        // The nickname proves that the existing save was loaded after the wait and not replaced by
        // a new one.
        Assert.Equal("Astrid", PlayerContext.UserBase.Nickname);
    }

    [Fact]
    public void Client_reconnects_if_the_server_refuses_a_session_that_worked_before()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        NetworkManager.Instance.CloseConnection(101);
        game.WaitUntil(() => NetworkManager.Instance.Connected);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Player_can_restart_the_game_after_the_server_has_ended_the_session()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        // Logging in again starts a new session, which ends the current one.
        game.Server.LogIn();
        NetworkManager.Instance.ReTryConnect4User();
        game.WaitUntil(() => BootedGame.Message != null);
        // The text is kept for comparison, because the same message has to return after the other
        // one is confirmed.
        string sessionEndMessage = BootedGame.Message!;

        // The message about the ended session opens again after a different message has replaced it.
        ShowOtherMessage();
        BootedGame.ConfirmMessage();
        game.App.Step();
        Assert.Equal(sessionEndMessage, BootedGame.Message);

        // Instance is null for a while during a restart. Comparing with the ended run makes sure
        // that the wait ends at the new run and not at the old one.
        GameLogicMgr endedRun = GameLogicMgr.Instance!;
        BootedGame.ConfirmMessage();
        game.WaitUntil(() => GameLogicMgr.Instance != endedRun && GameLogicMgr.Instance != null && BootedGame.IsPlayable);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Player_is_asked_whether_to_retry_if_a_reply_is_very_late()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        // The server's replies are held back until this object is disposed, which the test does
        // early to let the late reply arrive.
        using var silence = new ServerSilence(game.Server);
        PlayerContext.Instance.ReloadCity();
        game.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ReConnectUI));
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize(Texts.AskKeepTrying), BootedGame.Message);
        // The question replaces the reconnecting screen, so both must not be visible together.
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ReConnectUI));

        // The message about the late reply opens again after a different message has replaced it.
        ShowOtherMessage();
        game.App.Step(4);
        BootedGame.ConfirmMessage();
        game.WaitUntil(() => BootedGame.Message == Localize(Texts.AskKeepTrying));

        // The message closes when the server replies.
        silence.Dispose();
        game.WaitUntil(() => BootedGame.Message == null);
    }

    [Fact]
    public void Other_messages_stay_open_when_a_late_reply_arrives()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        using (new ServerSilence(game.Server))
        {
            PlayerContext.Instance.ReloadCity();
            game.WaitUntil(() => BootedGame.Message == Localize(Texts.AskKeepTrying));
            // The other message takes the place of the question just before the silence ends, so
            // the late reply finds a message that it must not close.
            ShowOtherMessage();
        }
        PlayerContext.Instance.ReloadCity();
        game.App.Step(2);
        game.WaitUntil(() => BootedGame.IsPlayable);
        Assert.Equal("Something else", BootedGame.Message);
    }

    [Fact]
    public void Restarting_because_of_a_late_reply_requires_no_second_confirmation()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        using var silence = new ServerSilence(game.Server);
        PlayerContext.Instance.ReloadCity();
        game.WaitUntil(() => BootedGame.Message == Localize(Texts.AskKeepTrying));

        // The click is raised directly on the cancel button. One step later the restart has to be
        // requested, with no further question open.
        BootedGame.MessageBox.m_Btn_cancel.Clicked.Raise(default!);
        game.App.Step();
        Assert.True(game.App.App.Host.IsRestartRequested);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Logins_after_a_lost_connection_are_counted()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        KeyValueStore store = game.App.App.Store;
        // The login during startup isn't counted, so the key is still missing and the first
        // reconnection brings the number to 1.
        Assert.False(store.HasKey(PlayerPrefsKey.StartNums));
        for (int logins = 1; logins <= 2; logins++)
        {
            NetworkManager.Instance.ReTryConnect4User();
            game.WaitUntil(() => store.GetInt(PlayerPrefsKey.StartNums) == logins);
        }
        Assert.True(store.HasKey(PlayerPrefsKey.InstallDate));
    }

    [Fact]
    public void Game_starts_even_if_the_connection_is_lost_during_startup()
    {
        // The connection is cut after 5, 10 and so on up to 40 frames, with a new game each time,
        // so that the loss hits different stages of the startup.
        for (int frames = 5; frames <= 40; frames += 5)
        {
            using var game = new BootedGame();
            for (int i = 0; i < frames; i++) game.App.Step();
            game.Server.Faults.DisconnectAfterBytes = 0;
            // The additional steps give a message or reconnecting screen that appears late the
            // chance to be noticed.
            game.WaitUntilPlayable().App.Step(5);

            bool isCovered = BootedGame.Message != null || UIManager.Instance.IsUIShow(ComDef.ReConnectUI);
            Assert.False(isCovered, $"Still covered after losing the connection in frame {frames}");
        }
    }

    [Fact]
    public void City_is_requested_again_if_the_server_does_not_send_it()
    {
        using var game = new BootedGame();
        // The silence ends as soon as the player sees a message. The game then has to become
        // playable without a confirmation.
        using (new ServerSilence(game.Server)) game.WaitUntil(() => BootedGame.Message != null);
        game.WaitUntilPlayable();
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Research_improves_heroes_even_if_the_city_is_loaded_after_them()
    {
        using var game = new BootedGame();
        game.Server.Edit(player => player.SimulateProgress(days: 30));
        // Only the first reply with the buildings is turned into a failure. The hook then removes
        // itself, so the repeated request succeeds, but after the heroes have been loaded.
        game.Server.Faults.EditReply = reply =>
        {
            if (reply.getPlayerBuildingsReply == null) return;

            reply.getPlayerBuildingsReply = new() { result = Common.RESULT.RESULT_FAIL };
            game.Server.Faults.EditReply = null;
        };
        game.WaitUntilPlayable();

        PlayerContext player = PlayerContext.Instance;
        FormationData team = player.formationModel.GetDefaultFormationData();
        int power = team.power;
        // Recalculating must not change the power. If the research had been missed while loading,
        // the value recorded before would differ from the new one.
        player.m_DevelopData.UpdateAttributesOfAllHeroes();
        Assert.Equal(team.power, power);
    }

    /// <summary>
    /// The folder is new and the file doesn't exist yet, so a server that opens this path starts
    /// without a save.
    /// </summary>
    private static string GetNewSavePath() =>
        Path.Combine(Directory.CreateTempSubdirectory("velkgame-").FullName, "player.json");

    /// <summary>
    /// Without this record, a new save begins with the opening dialogue and not with the playable
    /// city.
    /// </summary>
    private static void SkipTutorial(GameServer server) =>
        server.Edit(game => game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config));

    /// <summary>
    /// Replaces the open message, which lets tests check whether the earlier one returns or the new
    /// one is left alone.
    /// </summary>
    private static void ShowOtherMessage() =>
        PopUpUtil.OpenPopUp(fromPackage: false, title: "", "Something else", Common.MessageBoxStyleType.OK);
}

/// <summary>A login site with replies from a test, which depend on the requested route.</summary>
internal sealed class ScriptedSite(Func<string, string> getReply, HttpStatusCode status = HttpStatusCode.OK) : HttpMessageHandler
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        // For example, "?r=hero/DeviceID&a=1" becomes "hero/DeviceID".
        string route = request.RequestUri!.Query.Split('&')[0].Replace("?r=", "");
        // Other routes don't reach the callback, so a test that counts its calls counts only
        // requests below "hero/".
        string content = route.StartsWith("hero/") ? getReply(route) : "";
        return Task.FromResult(new HttpResponseMessage(status) { Content = new StringContent(content) });
    }
}

/// <summary>A login site that takes a while to answer each login.</summary>
internal sealed class SlowSite(HttpMessageHandler site, TimeSpan delay) : DelegatingHandler(site)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        bool isLogin = request.RequestUri!.Query.Contains("hero/DeviceID");
        // Passing on the token lets a client that gives up end the delay early.
        if (isLogin) await Task.Delay(delay, cancel);
        return await base.SendAsync(request, cancel);
    }
}
