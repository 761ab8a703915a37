namespace VelkGame.Tests;

/// <summary>Updates of the game data, before the game loads or in the background.</summary>
[Collection("Game")]
public sealed class UpdateTests : IDisposable
{
    private readonly ScriptedUpdater _updater = new() { Code = 4 };

    public void Dispose()
    {
        GateKeeper.autoUpdateEnabled = GateKeeper.IsNewbie = false;
        _updater.Dispose();
    }

    [Fact]
    public void Game_restarts_once_after_an_update()
    {
        _updater.OnStarted = () =>
        {
            // Only the first update has anything to download.
            bool first = _updater.StartCount == 1;
            (_updater.Code, _updater.IsDownloadFinished, _updater.ActualBytesDownloaded) =
                first ? (3, true, 1000) : (4, false, 0);
        };
        using var game = new BootedGame(site: new UpdatingSite());
        GameLogicMgr first = GameLogicMgr.Instance!;
        game.WaitUntil(() => GameLogicMgr.Instance is { IsDownloadDone: true } now && now != first);
        Assert.Equal(2, _updater.StartCount);
        // There's no game server for this login site.
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(Localize("error_message0003"), BootedGame.Message);
        Assert.Equal("UpdateFinish", game.App.App.Store.GetString(PlayerPrefsKey.RestartReason));
    }

    [Fact]
    public void Failed_update_is_retried_three_times_before_the_player_is_asked()
    {
        _updater.Code = 7;
        using var game = new BootedGame(site: new UpdatingSite());
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(4, _updater.StartCount);
        Assert.Equal(Localize("KEY.31072") + "(7)", BootedGame.Message);
        Assert.False(GameLogicMgr.Instance!.IsDownloadDone);
        _updater.Code = 4;
        game.WaitUntil(() => GameLogicMgr.Instance.IsDownloadDone);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Update_with_a_notice_waits_for_the_player()
    {
        using var game = new BootedGame(site: new UpdatingSite(notice: "New land!"));
        game.WaitUntil(() => BootedGame.Message != null);
        Assert.Equal(("New land!", 0), (BootedGame.Message, _updater.StartCount));
        BootedGame.MessageBox.m_Btn_okm.Clicked.Raise(default!);
        game.WaitUntil(() => GameLogicMgr.Instance!.IsDownloadDone);
        Assert.Equal(1, _updater.StartCount);
    }

    [Fact]
    public void New_player_can_play_during_the_update_and_sees_its_progress_after_the_tutorial()
    {
        (_updater.Code, _updater.Description) = (3, "10K/s 1M/2MB");
        using var game = new BootedGame(site: new UpdatingSite(newbie: true));
        game.WaitUntil(() => GameLogicMgr.Instance!.IsDownloadDone);
        GameLogicMgr.Instance!.OnGuideEnd();
        game.App.Step();
        Assert.True(UI.UIManager.Instance.IsUIShow(ComDef.UpdatePatchUI));
        _updater.Code = 4;
        game.App.Step(0.1);
        Assert.False(UI.UIManager.Instance.IsUIShow(ComDef.UpdatePatchUI));
    }

    [Theory]
    [InlineData(4, 0, 1, BgdStatus.Finished)]
    [InlineData(3, 1, 1, BgdStatus.Finished)]
    [InlineData(5, 0, 4, BgdStatus.Failed)]
    [InlineData(2, 0, 1, BgdStatus.Downloading)]
    [InlineData(3, 0.45f, 1, BgdStatus.Downloading)]
    public void Optional_data_is_downloaded_in_the_background(int code, float progress, int starts, BgdStatus end)
    {
        using var app = new HeadlessApp();
        (_updater.Code, _updater.Progress) = (code, progress);
        GameGlobal.Instance.StartBgDownload();
        app.Step(1);
        Assert.Equal(
            (end, starts, end == BgdStatus.Finished), (GameGlobal.Instance.bgdStatus, _updater.PartialDownloadCount, _updater.IsPartialDownloadInstalled));
        Assert.Equal(end != BgdStatus.Finished, GameGlobal.BgDownUnfinished);

        Node? badge = Enumerable.Range(0, app.App.Root.ChildCount).Select(app.App.Root.ChildAt)
            .FirstOrDefault(node => node is UIPrefab.UI_UIDowningBg);
        Assert.Equal(code == 3 && end == BgdStatus.Downloading, badge?.VisibleInTree == true);
        GameGlobal.Instance.Destroy();
        Assert.NotEqual(true, badge?.VisibleInTree);
    }

    [Fact]
    public void Download_speed_is_calculated_from_the_last_few_seconds()
    {
        using var app = new HeadlessApp();
        var speed = new DownloadSpeed();
        Assert.Equal("D", speed.DescribeProgress(0, "0K/s 0M/10.5MB"));
        app.Step(1);
        Assert.Equal(" 1.1M/s", speed.DescribeProgress(0.1f, ""));
        app.Step(0.4);
        Assert.Equal(" 1.1M/s", speed.DescribeProgress(0.5f, ""));
        double[] speeds = [30_000_000, 2_000_000, 1000, 0];
        Assert.Equal(["D", " 1.9M/s", " 1000.0B/s", " 0.0B/s"], speeds.Select(DownloadSpeed.Format));
    }

    /// <summary>Accepts every device and enables updates, but returns the address of a game server that doesn't exist.</summary>
    private sealed class UpdatingSite(bool newbie = false, string notice = "") : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel) =>
            Task.FromResult(new HttpResponseMessage { Content = new StringContent($$$"""
                {"error":"","sessionKey":"0123456789abcdef","uin":"1","userId":1,"serverId":"1","serverIP":"127.0.0.1",
                "serverPort":9,"deviceID":"d","uuid":"u","ISAUON":1,"ISLOGON":1,"ISDELJSON":0,"newbie":{{{(newbie ? 1 : 0)}}},
                "paramSet":{"updateInfo":{"needUpdate":1,"update_notice":"{{{notice}}}" } } }
                """) });
    }
}
