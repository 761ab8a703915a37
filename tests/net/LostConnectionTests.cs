/*
 * Plays the booted game against a local server and interrupts the connection while screens open,
 * maps load and fights begin or end. ServerSilence holds back replies for as long as it exists,
 * which makes them late, whereas SimulateOutage also ends the connection, which loses them. The
 * tests then check that the requested screen or result still appears, that no connection message
 * stays on top, and that vigor is charged correctly. The fight tests combine EnterFight,
 * DefeatMonsters and ConfirmVictory in this order, with a disturbance in between.
 */
using Server;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The game continues if the connection is lost at an inconvenient moment.</summary>
[Collection("Game")]
public sealed class LostConnectionTests : IDisposable
{
    /// <summary>
    /// Length of an outage in seconds. It's long enough for the game to ask the player whether to keep waiting.
    /// </summary>
    private const double LongOutage = 15;

    private readonly BootedGame _game = new();

    public LostConnectionTests()
    {
        _game.Server.Edit(game => game.SimulateProgress(120));
        // Prevent the daily greeting from covering the other screens.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        _game.WaitUntilPlayable();
        _game.App.Step(5);
    }

    /// <summary>
    /// Index 1 is the second entry of the list. The fight tests enter this node and calculate the
    /// expected vigor from it.
    /// </summary>
    private static NewSceneNodeListConfig FirstNode => CampaignRules.GetNodes(ConfigDataMgr.Instance, 201010001)[1];

    private static UIManager Screens => UIManager.Instance;

    /// <summary>
    /// What covers the game because of a connection problem: "waiting", the text of a message, or null for nothing.
    /// </summary>
    private static string? VisibleProblem => Screens.IsUIShow(ComDef.ReConnectUI) ? "waiting" : BootedGame.Message;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Screen_stays_open_if_the_connection_is_lost_while_it_opens()
    {
        // These are all screens that request data from the server.
        string[] screens =
        [
            ComDef.Activityies, ComDef.AllianceSettingUI, ComDef.AllianceUI, ComDef.ArenaUI, ComDef.FormationUITask,
            ComDef.LuckyUITask, ComDef.MailBoxUI, ComDef.PVEUITask, ComDef.RankUITask, ComDef.RookieActivityUI, ComDef.ShopUI,
        ];
        foreach (string screen in screens)
        {
            // No frame runs between opening the screen and the start of the outage, so the screen
            // has to cope without its data from the beginning.
            Screens.Open(screen, push: true);
            SimulateOutage(LongOutage);
            _game.App.Step(5);
            Assert.True(Screens.IsUIShow(screen), $"{screen} has closed");
            Assert.True(VisibleProblem == null, $"{screen} is still covered: {VisibleProblem}");

            // Each screen is closed again so that the next one also starts from the main screen.
            Screens.CloseUI(screen);
            _game.App.Step(1);
            Assert.True(BootedGame.IsPlayable, $"The main screen isn't visible after closing {screen}");
        }
    }

    /// <summary>
    /// The test only calls GetPvpInfo and doesn't open a screen itself, so the arena has to appear
    /// as a consequence of that call.
    /// </summary>
    [Fact]
    public void Arena_opens_even_if_the_reply_is_late() =>
        ExpectScreenDespiteLateReply(ComDef.ArenaUI, PlayerContext.Instance.GetPvpInfo);

    [Fact]
    public void Player_profile_opens_even_if_the_reply_is_late() =>
        ExpectScreenDespiteLateReply(ComDef.PlayerInfoUI, () => PlayerInfoUITask.Open(PlayerContext.UserBase.UserID));

    [Fact]
    public void Alliance_opens_even_if_the_reply_is_late() => ExpectScreenDespiteLateReply(ComDef.AllianceInfoUI, () =>
    {
        // Here the request is sent first and the screen is opened right afterwards, while the
        // reply is still missing.
        PlayerContext.Instance.AllianceModuleData.GetAllianceInfo(isMy: false, 1001);
        Screens.Open(ComDef.AllianceInfoUI, push: false);
    });

    [Fact]
    public void Page_of_a_fight_is_hidden_during_the_fight_even_if_the_reply_was_late()
    {
        FightSetup fight = PveFights.ForNode(FirstNode);
        NodeDetails.Open(fight);
        using (new ServerSilence(_game.Server))
        {
            PVEMessage.Instance.SendGetBattleSeed(fight);
            _game.WaitUntil(() => VisibleProblem == "waiting");
        }
        // The fight starts only when the delayed reply arrives. By then, the page from which it
        // was requested must not remain on top of it.
        _game.WaitUntil(() => FightUtil.Session.isInFight);
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel));
    }

    [Fact]
    public void Player_traveling_to_a_map_is_notified_if_its_data_is_late()
    {
        int chapter = WorldMap.Instance.IndexToChapterId(0);
        // This has to happen before the first request. The replies stay suppressed until the end
        // of the test, so traveling to the map can't succeed later either.
        OmitMapReplies();
        PVEMessage.Instance.SendGetPveDungeon(chapter);
        _game.App.Step(LongOutage);

        Screens.MainUITask!.GoToMap(chapter, dungeonId: -1);
        _game.App.Step(LongOutage);
        Assert.True(GameSceneMgr.AreCloudsClosed);
        Assert.Equal(Localize(Texts.AskKeepTrying), VisibleProblem);
    }

    [Fact]
    public void Unanswered_request_for_map_data_does_not_interrupt_the_next_fight()
    {
        OmitMapReplies();
        PVEMessage.Instance.SendGetPveDungeon(WorldMap.Instance.IndexToChapterId(0));
        _game.App.Step(LongOutage);
        // Only the map reply is removed from the server's messages, so the fight itself can start
        // normally.
        EnterFight(FirstNode);
        _game.App.Step(0.5);
        Assert.Null(VisibleProblem);
    }

    public enum Moment { Entering, Fighting, Winning }

    [Theory]
    [InlineData(Moment.Entering, 0)]
    [InlineData(Moment.Entering, 4)]
    [InlineData(Moment.Entering, 15)]
    [InlineData(Moment.Fighting, 0)]
    [InlineData(Moment.Fighting, 4)]
    [InlineData(Moment.Fighting, 15)]
    [InlineData(Moment.Winning, 0)]
    [InlineData(Moment.Winning, 4)]
    [InlineData(Moment.Winning, 15)]
    public void Fight_can_be_won_despite_an_outage_and_costs_vigor_only_once(Moment moment, double seconds)
    {
        int vigor = PlayerContext.UserBase.PVEStrength;
        // Null means no outage, while 0 means that the connection ends without a silence before
        // it. The two must not be confused.
        EnterFight(FirstNode, moment == Moment.Entering ? seconds : null);
        if (moment == Moment.Fighting) SimulateOutage(seconds);
        DefeatMonsters();
        if (moment == Moment.Winning) SimulateOutage(seconds);
        ConfirmVictory();
        // A request that is repeated after the outage must not be charged again. If the node costs
        // 6, a player with 100 vigor must have 94 left, not 88.
        Assert.Equal(vigor - CampaignRules.GetVigorCost(FirstNode), PlayerContext.UserBase.PVEStrength);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Player_who_leaves_before_the_server_confirms_a_fight_sees_the_result_later(bool triesAgainFirst)
    {
        EnterFight(FirstNode);
        // The silence lasts until the player has left, so the result can't arrive during the
        // fight. The victory screen has to open afterwards, outside of the fight.
        using (new ServerSilence(_game.Server))
        {
            DefeatMonsters();
            if (triesAgainFirst)
            {
                // The message about the late reply replaces the message that lets the player leave the fight, which opens again
                // later.
                _game.WaitUntil(() => BootedGame.Message == Localize(Texts.AskKeepTrying));
                BootedGame.MessageBox.m_Btn_ok.Click();
            }
            LeaveUnconfirmedFight();
            Assert.False(FightUtil.Session.isInFight);
        }
        ConfirmVictory();
    }

    [Fact]
    public void Lost_result_of_a_fight_does_not_affect_the_next_fight()
    {
        int vigor = PlayerContext.UserBase.PVEStrength;
        EnterFight(FirstNode);
        // This must precede the victory, which makes the client request the reward. The first
        // fight then never gets its result.
        _game.Server.OmitNextReply<GetPveBattleRewardReply>();
        DefeatMonsters();
        LeaveUnconfirmedFight();

        EnterFight(FirstNode);
        DefeatMonsters();
        _game.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        // Both fights are charged, even though the first result was lost. With a cost of 6, 100
        // vigor must become 88.
        Assert.Equal(vigor - 2 * CampaignRules.GetVigorCost(FirstNode), PlayerContext.UserBase.PVEStrength);
    }

    private void ExpectScreenDespiteLateReply(string screen, Action open)
    {
        using (new ServerSilence(_game.Server))
        {
            open();
            // Waiting for this indicator proves that the reply really is late before the silence
            // ends.
            _game.WaitUntil(() => VisibleProblem == "waiting");
        }
        _game.App.Step(2);
        Assert.True(Screens.IsUIShow(screen));
        // A screen can count as shown while its content is still hidden, so both are checked.
        Assert.True(Screens.GetTaskBaseByName(screen)!.mWindow!.Content!.Visible);
    }

    /// <summary>Makes the server answer everything except requests for the map.</summary>
    private void OmitMapReplies()
    {
        _game.Server.Faults.EditReply = reply => reply.getPveDungeonReply = null;
        // Without this, each frame would wait for the removed reply until the time limit in
        // Lockstep makes the test fail.
        _game.Server.ExpectMissingReplies();
    }

    /// <summary>Waits for the message that lets the player leave the fight, and confirms it.</summary>
    private void LeaveUnconfirmedFight()
    {
        // The visible m_Btn_okm distinguishes this message from others, such as the question
        // whether to keep trying, which is answered with m_Btn_ok.
        _game.WaitUntil(() => BootedGame.Message != null && BootedGame.MessageBox.m_Btn_okm.Visible);
        // The button ignores clicks until the player has had time to read the message.
        _game.App.Step(4);
        (float x, float y) = BootedGame.MessageBox.m_Btn_okm.LocalToGlobal(20, 20);
        // This clicks a position on the screen instead of calling the button directly, so it only
        // works if the button can really be reached there.
        _game.App.Click(x, y).Step(3);
    }

    private void EnterFight(NewSceneNodeListConfig node, double? outage = null)
    {
        PVEMessage.Instance.SendGetBattleSeed(PveFights.ForNode(node));
        // The outage begins before another frame runs, so the reply that starts the fight is lost
        // and has to be requested again.
        if (outage is { } seconds) SimulateOutage(seconds);
        // The model is only read once a fight is in progress. The Select state is awaited so that
        // callers get a fight that has finished its introduction.
        _game.WaitUntil(() => FightUtil.Session.isInFight && FightUtil.Session.Model.gridType == EMGridType.Select);
    }

    /// <summary>Defeats all waves of monsters.</summary>
    private void DefeatMonsters()
    {
        // The model is kept because the session may change when the fight ends.
        FightModelBase fight = FightUtil.Session.Model;
        // The condition has a side effect: it kills the current monsters in each frame, because
        // the next wave only appears after the previous one is gone.
        _game.WaitUntil(() =>
        {
            if (fight.gridType == EMGridType.ClearIng) return true;

            fight.KillMonsters();
            return false;
        });
    }

    private void ConfirmVictory()
    {
        _game.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        // The pause gives a leftover connection message time to appear before the check for it.
        _game.App.Step(5);
        Assert.Null(VisibleProblem);
        Panel<Common.UI_PveWin>(ComDef.PveWinUITask).m_Confirm.Click();
        _game.App.Step(3);
        Assert.False(FightUtil.Session.isInFight);
        Assert.True(BootedGame.IsPlayable);
    }

    /// <summary>
    /// Makes the server stop responding for some time, and then ends the connection, so that all replies are lost.
    /// </summary>
    private void SimulateOutage(double seconds)
    {
        using var silence = new ServerSilence(_game.Server);
        _game.App.Step(seconds);
        // The silence ends only when this method returns. Setting the limit while it still lasts
        // ensures that the connection ends before any byte of the delayed replies gets out.
        _game.Server.Faults.DisconnectAfterBytes = 0;
    }
}
