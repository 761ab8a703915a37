/*
 * Runs the game, or just its background download, against a ScriptedUpdater and checks how it
 * reacts to the reported state. The tests of the first update boot a whole game with an
 * UpdatingSite as its login site, while the others use a HeadlessApp and call GameGlobal or
 * DownloadSpeed directly. The updater is a field, so it's installed before a test creates its game
 * and is removed after that game has been disposed.
 */
namespace VelkGame.Tests;

/// <summary>Game data updates, both before the game loads and in the background.</summary>
[Collection("Game")]
public sealed class UpdateTests : IDisposable
{
    /// <summary>
    /// With this code an update is expected to succeed at the first start, unless a test sets
    /// another one.
    /// </summary>
    private readonly ScriptedUpdater _updater = new() { Code = 4 };

    public void Dispose()
    {
        // These flags are static and would otherwise carry over into the next test.
        GateKeeper.autoUpdateEnabled = GateKeeper.IsNewbie = false;
        _updater.Dispose();
    }

    [Fact]
    public void Game_restarts_once_after_an_update()
    {
        // The first start reports a finished download of 1000 bytes, which makes the game restart.
        // The second start reports that there's nothing to do and 0 bytes, so the restarted game
        // goes on instead of restarting again.
        _updater.OnStarted = () =>
        {
            bool isFirstUpdate = _updater.StartCount == 1;
            _updater.Code = isFirstUpdate ? IPatchUpdater.Downloading : IPatchUpdater.NothingToDo;
            _updater.IsDownloadFinished = isFirstUpdate;
            _updater.ActualBytesDownloaded = isFirstUpdate ? 1000 : 0;
        };
        using var game = new BootedGame(site: new UpdatingSite());
        GameLogicMgr firstRun = GameLogicMgr.Instance!;
        // A restart creates a new GameLogicMgr, so a different instance proves that it happened.
        // The pattern also covers moments when there's no instance.
        game.WaitUntil(() => GameLogicMgr.Instance is { IsDownloadDone: true } currentRun && currentRun != firstRun);
        Assert.Equal(2, _updater.StartCount);
        Assert.Equal("UpdateFinish", game.App.App.Store.GetString(PlayerPrefsKey.RestartReason));

        // The game can't connect, because this login site returns the address of a server that doesn't exist.
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize(Texts.AskKeepTrying), BootedGame.Message);
    }

    [Fact]
    public void Failed_update_is_retried_three_times_before_the_player_is_asked()
    {
        _updater.Code = 7;
        using var game = new BootedGame(site: new UpdatingSite());
        game.WaitUntil(() => BootedGame.Message != null);
        // One first attempt and three retries make four starts.
        Assert.Equal(4, _updater.StartCount);
        Assert.Equal(Localize(Texts.UpdateFailed) + "(7)", BootedGame.Message);
        Assert.False(GameLogicMgr.Instance!.IsDownloadDone);

        // The message isn't confirmed here. It's enough that the updater reports another code,
        // after which the game continues and the message is gone.
        _updater.Code = 4;
        game.WaitUntil(() => GameLogicMgr.Instance.IsDownloadDone);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Update_with_a_notice_waits_for_confirmation()
    {
        using var game = new BootedGame(site: new UpdatingSite(notice: "New land!"));
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal("New land!", BootedGame.Message);
        // The update must not start before the notice has been confirmed.
        Assert.Equal(0, _updater.StartCount);

        BootedGame.ConfirmMessage();
        game.WaitUntil(() => GameLogicMgr.Instance!.IsDownloadDone);
        Assert.Equal(1, _updater.StartCount);
    }

    [Fact]
    public void New_player_can_play_during_the_update_and_sees_its_progress_after_the_tutorial()
    {
        // The download never ends by itself in this test. IsDownloadDone still becomes true,
        // because a new player is let into the game while the data is loading.
        _updater.Code = IPatchUpdater.Downloading;
        _updater.Description = "10K/s 1M/2MB";
        using var game = new BootedGame(site: new UpdatingSite(isNewbie: true));
        game.WaitUntil(() => GameLogicMgr.Instance!.IsDownloadDone);
        GameLogicMgr.Instance!.OnGuideEnd();
        game.App.Step();
        Assert.True(UI.UIManager.Instance.IsUIShow(ComDef.UpdatePatchUI));

        _updater.Code = IPatchUpdater.NothingToDo;
        game.App.Step(0.1);
        Assert.False(UI.UIManager.Instance.IsUIShow(ComDef.UpdatePatchUI));
    }

    /// <summary>
    /// Downloading counts as finished when the progress reaches 1, but not at 0.45. An error is
    /// retried three times within the second that is simulated, which makes four starts, and then
    /// the status is Failed.
    /// </summary>
    [Theory]
    [InlineData(IPatchUpdater.NothingToDo, 0, 1, BgdStatus.Finished)]
    [InlineData(IPatchUpdater.Downloading, 1, 1, BgdStatus.Finished)]
    [InlineData(IPatchUpdater.FirstError, 0, 4, BgdStatus.Failed)]
    [InlineData(IPatchUpdater.Checked, 0, 1, BgdStatus.Downloading)]
    [InlineData(IPatchUpdater.Downloading, 0.45f, 1, BgdStatus.Downloading)]
    public void Optional_data_is_downloaded_in_the_background(int code, float progress, int starts, BgdStatus status)
    {
        using var app = new HeadlessApp();
        _updater.Code = code;
        _updater.Progress = progress;
        GameGlobal.Instance.StartBgDownload();
        app.Step(1);

        // A failed download counts as unfinished too, so just the Finished rows expect the data to
        // be installed and BgDownUnfinished to be false.
        bool isFinished = status == BgdStatus.Finished;
        Assert.Equal(status, GameGlobal.Instance.bgdStatus);
        Assert.Equal(starts, _updater.PartialDownloadCount);
        Assert.Equal(isFinished, _updater.IsPartialDownloadInstalled);
        Assert.Equal(!isFinished, GameGlobal.BgDownUnfinished);
    }

    [Fact]
    public void Progress_badge_is_shown_during_a_background_download()
    {
        using var app = new HeadlessApp();
        _updater.Code = IPatchUpdater.Checked;
        GameGlobal.Instance.StartBgDownload();
        app.Step(1);
        // While the updater has merely checked for data, there's nothing to show yet.
        Assert.False(IsBadgeVisible(app));

        _updater.Code = IPatchUpdater.Downloading;
        app.Step();
        Assert.True(IsBadgeVisible(app));

        GameGlobal.Instance.Destroy();
        Assert.False(IsBadgeVisible(app));
    }

    [Theory]
    [InlineData(IPatchUpdater.NothingToDo)]
    [InlineData(IPatchUpdater.FirstError)]
    public void Progress_badge_disappears_when_a_background_download_ends(int code)
    {
        using var app = new HeadlessApp();
        _updater.Code = IPatchUpdater.Downloading;
        GameGlobal.Instance.StartBgDownload();
        app.Step(1);
        Assert.True(IsBadgeVisible(app));

        _updater.Code = code;
        app.Step(1);
        Assert.False(IsBadgeVisible(app));
    }

    [Fact]
    public void Download_speed_is_calculated_from_the_last_few_seconds()
    {
        using var app = new HeadlessApp();
        var speed = new DownloadSpeed();
        // The first call has no earlier progress to compare with, so it returns "D". It also
        // supplies the total size of 10.5 MB, which the later calls with an empty description rely
        // on.
        Assert.Equal("D", speed.DescribeSpeed(0, "0K/s 0M/10.5MB"));
        app.Step(1);
        // A tenth of 10.5 MB in one second is 1.05 MB/s, shown as 1.1.
        Assert.Equal(" 1.1M/s", speed.DescribeSpeed(0.1f, ""));

        // The speed is only updated every half second.
        app.Step(0.4);
        Assert.Equal(" 1.1M/s", speed.DescribeSpeed(0.5f, ""));
    }

    /// <summary>
    /// Units are powers of 1024: 2,000,000 / 1,048,576 is about 1.9M, while 1000 is below 1024 and
    /// stays in bytes. A speed as high as 30,000,000 gives "D" instead of a number.
    /// </summary>
    [Theory]
    [InlineData(30_000_000, "D")]
    [InlineData(2_000_000, " 1.9M/s")]
    [InlineData(1000, " 1000.0B/s")]
    [InlineData(0, " 0.0B/s")]
    public void Download_speed_has_a_suitable_unit(double bytesPerSecond, string text) =>
        Assert.Equal(text, DownloadSpeed.FormatSpeed(bytesPerSecond));

    /// <summary>
    /// Returns false both when the badge is hidden and when it doesn't exist.
    /// </summary>
    private static bool IsBadgeVisible(HeadlessApp app) =>
        app.App.Root.Children.OfType<UIPrefab.UI_UIDowningBg>().Any(badge => badge.VisibleInTree);

    /// <summary>
    /// Accepts every device and enables updates, but returns the address of a game server that doesn't exist.
    /// </summary>
    private sealed class UpdatingSite(bool isNewbie = false, string notice = "") : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            // Each request gets this same reply, whatever its address. Values are inserted between
            // three braces, so single braces are plain JSON, and the closing ones are kept apart
            // because three in a row would end an insertion. The notice isn't escaped, so it must
            // not contain quotes or backslashes.
            string reply = $$$"""
                {"error":"","sessionKey":"0123456789abcdef","uin":"1","userId":1,"serverId":"1","serverIP":"127.0.0.1",
                "serverPort":9,"deviceID":"d","uuid":"u","ISAUON":1,"ISLOGON":1,"ISDELJSON":0,"newbie":{{{(isNewbie ? 1 : 0)}}},
                "paramSet":{"updateInfo":{"needUpdate":1,"update_notice":"{{{notice}}}" } } }
                """;
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent(reply) });
        }
    }
}
