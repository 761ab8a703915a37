using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The line to the server breaks at the worst moments, and the game goes on.</summary>
[Collection("Game")]
public sealed class LostConnectionTests : IDisposable
{
    /// <summary>Until the player is asked whether to wait on.</summary>
    private const double LongOutage = 15;

    private readonly BootedGame _game = new();

    public LostConnectionTests()
    {
        _game.Server.Edit(game => game.SimulateProgress(120));
        // The day's greeting would lie over everything.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        _game.WaitUntilPlayable();
        _game.App.Step(5);
    }

    private static NewSceneNodeListConfig FirstNode => CampaignRules.GetNodes(ConfigDataMgr.Instance, 201010001)[1];

    private static UIManager Screens => UIManager.Instance;

    /// <summary>What covers the game.</summary>
    private static string? Trouble => Screens.IsUIShow(ComDef.ReConnectUI) ? "waiting" : BootedGame.Message;

    public void Dispose() => _game.Dispose();

    /// <summary>All screens that ask the server for what they show.</summary>
    [Fact]
    public void A_screen_stands_after_an_outage_that_began_while_it_opened()
    {
        string[] screens =
        [
            ComDef.Activityies, ComDef.AllianceSettingUI, ComDef.AllianceUI, ComDef.ArenaUI, ComDef.FormationUITask,
            ComDef.LuckyUITask, ComDef.MailBoxUI, ComDef.PVEUITask, ComDef.RankUITask, ComDef.RookieActivityUI, ComDef.ShopUI,
        ];
        foreach (string screen in screens)
        {
            Screens.Open(screen, push: true);
            Lose(LongOutage);
            _game.App.Step(5);
            Assert.Equal((screen, true, null), (screen, Screens.IsUIShow(screen), Trouble));
            Screens.CloseUI(screen);
            _game.App.Step(1);
            Assert.Equal((screen, true), (screen, BootedGame.IsPlayable));
        }
    }

    [Fact]
    public void What_the_player_has_asked_for_opens_also_after_the_sign_that_the_server_is_late()
    {
        AllianceModuleData alliances = PlayerContext.Instance.AllianceModuleData;
        (string Screen, Action Ask)[] pages =
        [
            (ComDef.ArenaUI, PlayerContext.Instance.GetPvpInfo),
            (ComDef.PlayerInfoUI, () => PlayerInfoUITask.Open(PlayerContext.UserBase.UserID)),
            (ComDef.AllianceInfoUI, () =>
            {
                alliances.GetAllianceInfo(isMy: false, 1001);
                Screens.Open(ComDef.AllianceInfoUI, push: false);
            }),
        ];
        foreach ((string screen, Action ask) in pages)
        {
            var silence = new TaskCompletionSource();
            _game.Server.Faults.BeforeSending = () => silence.Task;
            ask();
            _game.WaitUntil(() => Trouble == "waiting");
            _game.Server.Faults.BeforeSending = null;
            silence.SetResult();
            _game.App.Step(2);
            Assert.True(Screens.IsUIShow(screen) && Screens.GetTaskBaseByName(screen)!.mWindow!.Content!.Visible, screen);
            Screens.CloseUI(screen);
        }
    }

    [Fact]
    public void Who_waits_behind_clouds_hears_that_his_answer_is_late_also_when_he_had_asked_before()
    {
        int chapter = WorldMap.Instance.IndexToChapterId(0);
        // The server answers, but never this. Nobody waits for it.
        _game.Server.Faults.EditReply = answer => answer.getPveDungeonReply = null;
        _game.Server.Faults.BeforeSending = () => Task.CompletedTask;
        PVEMessage.Instance.SendGetPveDungeon(chapter);
        _game.App.Step(LongOutage);
        Screens.MainUITask!.GoToMap(chapter, dungeonId: -1);
        _game.App.Step(LongOutage);
        Assert.Equal((true, Localize("error_message0003")), (GameSceneMgr.AreCloudsClosed, Trouble));
    }

    [Fact]
    public void An_answer_that_never_comes_covers_no_later_fight()
    {
        _game.Server.Faults.EditReply = answer => answer.getPveDungeonReply = null;
        _game.Server.Faults.BeforeSending = () => Task.CompletedTask;
        PVEMessage.Instance.SendGetPveDungeon(WorldMap.Instance.IndexToChapterId(0));
        _game.App.Step(LongOutage);
        EnterFight(FirstNode);
        _game.App.Step(.5);
        Assert.Null(Trouble);
    }

    public enum Moment { Enters, Fights, Wins }

    [Theory]
    [InlineData(Moment.Enters, 0)]
    [InlineData(Moment.Enters, 4)]
    [InlineData(Moment.Enters, 15)]
    [InlineData(Moment.Fights, 0)]
    [InlineData(Moment.Fights, 4)]
    [InlineData(Moment.Fights, 15)]
    [InlineData(Moment.Wins, 0)]
    [InlineData(Moment.Wins, 4)]
    [InlineData(Moment.Wins, 15)]
    public void A_fight_is_entered_won_and_paid_once(Moment moment, double seconds)
    {
        int vigor = PlayerContext.UserBase.PVEStrength;
        EnterFight(FirstNode, moment == Moment.Enters ? seconds : null);
        if (moment == Moment.Fights) Lose(seconds);
        Win();
        if (moment == Moment.Wins) Lose(seconds);
        ConfirmVictory();
        Assert.Equal(vigor - CampaignRules.GetVigorCost(FirstNode), PlayerContext.UserBase.PVEStrength);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_leaves_an_unanswered_fight_hears_at_home_how_it_ended(bool asksAgain)
    {
        var silence = new TaskCompletionSource();
        EnterFight(FirstNode);
        _game.Server.Faults.BeforeSending = () => silence.Task;
        Win();
        if (asksAgain)
        {
            // That message takes the place of the way out, which comes again.
            _game.WaitUntil(() => BootedGame.Message == Localize("error_message0003"));
            BootedGame.MessageBox.m_Btn_ok.Click();
        }
        _game.WaitUntil(() => BootedGame.Message != null && BootedGame.MessageBox.m_Btn_okm.Visible);
        // He reads it first.
        _game.App.Step(4);
        (float x, float y) = BootedGame.MessageBox.m_Btn_okm.LocalToGlobal(20, 20);
        _game.App.Click(x, y).Step(3);
        Assert.False(FightUtil.Session.isInFight);
        _game.Server.Faults.BeforeSending = null;
        silence.SetResult();
        ConfirmVictory();
    }

    [Fact]
    public void After_a_lost_result_the_next_fight_hears_its_own()
    {
        int vigor = PlayerContext.UserBase.PVEStrength;
        EnterFight(FirstNode);
        NetworkFaults faults = _game.Server.Faults;
        faults.BeforeSending = () => Task.CompletedTask;
        faults.EditReply = answer =>
        {
            if (answer.getPveBattleRewardReply == null) return;
            answer.getPveBattleRewardReply = null;
            faults.EditReply = null;
        };
        Win();
        _game.WaitUntil(() => BootedGame.Message != null && BootedGame.MessageBox.m_Btn_okm.Visible);
        BootedGame.MessageBox.m_Btn_okm.Click();
        _game.App.Step(3);
        EnterFight(FirstNode);
        Win();
        _game.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        Assert.Equal(vigor - 2 * CampaignRules.GetVigorCost(FirstNode), PlayerContext.UserBase.PVEStrength);
    }

    private void EnterFight(NewSceneNodeListConfig node, double? outage = null)
    {
        PVEMessage.Instance.SendGetBattleSeed(PveFights.ForNode(node));
        if (outage is { } seconds) Lose(seconds);
        _game.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.Session.Model.gridType == EMGridType.Select);
    }

    /// <summary>Fells one wave after another.</summary>
    private void Win()
    {
        while (FightUtil.Session.Model.gridType != EMGridType.ClearIng)
        {
            FightUtil.Session.Model.KillMonsters();
            _game.App.Step(.1);
        }
    }

    private void ConfirmVictory()
    {
        _game.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        _game.App.Step(5);
        Assert.Null(Trouble);
        Panel<Common.UI_PveWin>(ComDef.PveWinUITask).m_Confirm.Click();
        _game.App.Step(3);
        Assert.Equal((false, true), (FightUtil.Session.isInFight, BootedGame.IsPlayable));
    }

    /// <summary>The server falls silent for a while, and what it has answered is lost with the connection.</summary>
    private void Lose(double seconds)
    {
        var silence = new TaskCompletionSource();
        NetworkFaults faults = _game.Server.Faults;
        faults.BeforeSending = () => silence.Task;
        _game.App.Step(seconds);
        faults.DisconnectAfterBytes = 0;
        faults.BeforeSending = null;
        silence.SetResult();
    }
}
