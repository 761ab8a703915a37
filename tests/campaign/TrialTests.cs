/*
 * Plays through the Daily Trials in the client against the test server. Most tests call
 * EnterTrial, which opens the map, moves the clock on if no trial is open, and taps the gate to
 * reach the list of fights. From there they tap a node to get to the page of its fight. The tests
 * about results skip the map and enter FirstFight directly, then control when the server's replies
 * arrive. The properties look up the current trial, gate and list anew on each access, so their
 * values can change when time moves on.
 */
using System.Numerics;
using Common;
using DailyCopy;
using PVE;
using SkiaSharp;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The Daily Trials, from the gate on the map to the result of a fight.</summary>
[Collection("Game")]
public sealed class TrialTests : CampaignScreens
{
    /// <summary>
    /// Null while no trial is open. If several are open, the first in the list is used.
    /// </summary>
    private static DailyCopyData2? CurrentTrial => Player.DailyCopyMgr.AllDatas.Find(trial => trial.IsOpen);

    /// <summary>
    /// The gate is found by a name made of the dungeon type. It's null when no trial is open, and
    /// also while the map hasn't created the gate yet, which OpenMap uses for waiting.
    /// </summary>
    private static UI_CopyCell? Gate => CurrentTrial is { } trial
        ? (UI_CopyCell?)Panel<UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).FindDeep($"Gate{trial.m_Config.DungeonType}")
        : null;

    private static UI_CopyNodeListPanel NodePanel => Panel<UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask);

    /// <summary>
    /// Takes the first dungeon of the first type. The final 1 is the key of a node, not a position
    /// in a list.
    /// </summary>
    private static FightSetup FirstFight =>
        PveFights.ForTrial(ConfigDataMgr.Instance.DailyRaidConfigs.Value!.Values.First().Values.First()[1]);

    [Fact]
    public void Cost_and_rewards_of_a_trial_match_what_is_shown()
    {
        EnterTrial();
        UI_CopyNode node = GetNode(0);
        // Price, enemy power and drops are read from the list before the tap, to be compared with
        // the page of the fight and with what the victory really changes.
        int price = int.Parse(node.m_Number1.Text);
        string enemyPower = node.m_Number2.Text;
        string[] drops = [.. node.m_Drops.Children.Cast<UI_DropCell>().Select(drop => drop.m_Number.Text)];
        SetAmount(Vigor, price);

        Game.Tap(node);
        App.Step(1);
        Assert.Equal(NodePanel.m_Middle.m_Name.Text, FightPage.m_Name.Text);
        Assert.Equal(enemyPower, FightPage.m_PowerNumber.Text);

        Dictionary<int, int> before = GetBelongings();
        Win();
        (int Id, int Count)[] changes = [.. GetChangesSince(before)];
        Assert.Equal(-price, changes.Single(change => change.Id == (int)Vigor).Count);
        // Each drop shown must appear among the changes, written in the same short form. Changes
        // that aren't shown as drops, such as the vigor spent, don't matter here.
        Assert.Empty(drops.Except(changes.Select(change => CityUtil.GetFixedResourcesNum(change.Count))));
    }

    [Fact]
    public void List_of_fights_stays_visible_until_the_page_of_a_fight_fades_in()
    {
        EnterTrial();
        UI_CopyNode neighbor = GetNode(1);
        SKColor color = GetColor(neighbor);
        Game.Tap(GetNode(0));
        Assert.True(Screens.IsUIShow(ComDef.NodeDetailPanel));
        // No time passes between the tap and this check, so it sees the moment when the new page
        // has just opened. The neighbor must not have started to fade by then.
        Assert.Equal(color, GetColor(neighbor));
    }

    [Fact]
    public void Player_without_enough_vigor_for_a_trial_is_offered_more_vigor()
    {
        EnterTrial();
        // One less than the price is the closest balance that still has to be turned down.
        SetAmount(Vigor, int.Parse(GetNode(0).m_Number1.Text) - 1);
        Game.Tap(GetNode(0));
        App.Step(0.5);
        Assert.True(Screens.IsUIShow(ComDef.PopUpPanel));
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel));
    }

    [Fact]
    public void Nodes_of_a_trial_can_only_be_won_once_and_in_order()
    {
        EnterTrial();
        Game.Tap(GetNode(0));
        App.Step(1);
        Win();
        ConfirmVictory();
        Assert.True(Screens.IsUIShow(ComDef.CopyNodeListUITask));
        Assert.True(GetNode(0).m_Star.Visible);
        Assert.False(GetNode(1).m_Lock.Visible);

        Game.Tap(GetNode(0));
        Assert.Equal("You have already won this fight.", MainScreenGame.Tip);
        // The first victory unlocked the second node, but the third one stays closed until the
        // second is won.
        Game.Tap(GetNode(2));
        Assert.Equal("Win the previous stage first.", MainScreenGame.Tip);
    }

    [Fact]
    public void Map_can_be_zoomed_and_dragged_even_if_the_pointer_is_on_a_gate()
    {
        OpenMap();
        var map = (TrialsMap)Panel<UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).m_World.Content!;
        float height = map.Camera.Distance;
        var pointer = new Vector2(Gate!.GlobalRect.MidX, Gate.GlobalRect.MidY);
        // Puts the pointer on the gate without pressing, so the wheel acts on whatever lies
        // beneath it. A smaller camera distance then means that the map has zoomed in.
        App.App.Input.Touch(0, pointer, down: false);
        App.App.Input.Wheel = 1;
        App.Step(1);
        Assert.True(map.Camera.Distance < height);

        Vector3 position = map.Camera.WorldCamera.Position;
        // The drag starts on the gate and must move the camera rather than count as a tap, so the
        // list of fights has to stay closed.
        App.Drag(pointer.X, pointer.Y, pointer.X + 60, pointer.Y + 60);
        App.Step(1);
        Assert.NotEqual(position, map.Camera.WorldCamera.Position);
        Assert.False(Screens.IsUIShow(ComDef.CopyNodeListUITask));
    }

    [Fact]
    public void Trial_can_be_entered_again_after_leaving_it()
    {
        EnterTrial();
        Game.Tap(NodePanel.m_Middle.m_MapBack);
        App.Step(2);
        Assert.True(Gate!.Touchable);
        Assert.True(Game.MainPanel.m_MainBoard.m_BtnTeam.VisibleInTree);
    }

    [Fact]
    public void Fight_in_a_trial_cannot_be_started_after_the_trial_has_closed()
    {
        EnterTrial();
        // Kept in a variable, because the Gate property looks for an open trial and would return
        // another gate or null once this one closes.
        UI_CopyCell gate = Gate!;
        Game.Tap(GetNode(0));
        App.Step(1);
        // Jumps to 20 seconds before closing. AdvanceTime then runs the app for 2 seconds, which
        // leaves about 18 and explains the range from 15 to 19.
        AdvanceTime(CurrentTrial!.CloseTime - EngineUtil.GetServerTime() - 20);
        Assert.Matches("^00:00:1[5-9]$", gate.m_time.Text);

        AdvanceTime(22);
        Game.Tap(FightPage.m_SingleEnter);
        Assert.Equal(Localize(Texts.TrialClosed), MainScreenGame.Tip);
        Assert.False(FightUtil.Session.isInFight);
        Assert.False(gate.VisibleInTree);
        // Another trial may still be open at this time, so the notice that the trials are closed
        // is expected just when none is left.
        Assert.Equal(CurrentTrial == null, Panel<UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).m_Closed.Visible);
    }

    [Fact]
    public void Late_result_of_an_earlier_fight_does_not_end_the_current_fight()
    {
        PveFights.Enter(FirstFight);
        var delay = new TaskCompletionSource();
        // The server waits for this task before it sends a reply, which holds back the result of
        // the first fight until the second has begun.
        Game.Online.Server.Faults.BeforeSending = () => delay.Task;
        ReportVictory();
        FightUtil.FightContr.ExitFight(false);

        PveFights.Enter(FirstFight);
        // The hook is removed before the task completes, so the old reply goes out while later
        // ones aren't delayed.
        Game.Online.Server.Faults.BeforeSending = null;
        delay.SetResult();
        Game.Online.WaitForReplies();
        App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.PveWinUITask));
        Assert.True(FightUtil.Session.isInFight);
    }

    [Fact]
    public void Victory_is_shown_even_if_the_late_result_of_an_earlier_fight_arrives_just_before()
    {
        // Holds back the server's replies until the block ends, so the defeat of the first fight
        // and the victory of the second arrive right after one another.
        using (new ServerSilence(Game.Online.Server))
        {
            PveFights.Enter(FirstFight);
            // Withdrawing reports a defeat for the first fight. Its late reply must not be taken
            // as the result of the second.
            FightUtil.FightContr.Report(new FightOutcome(Won: false, Stars: 0, HasWithdrawn: true));
            FightUtil.FightContr.ExitFight(false);

            PveFights.Enter(FirstFight);
            App.Step(3);
            ReportVictory();
        }
        Game.Online.WaitForReplies();
        App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.PveLoseUITask));
        Assert.True(Screens.IsUIShow(ComDef.PveWinUITask));
    }

    [Fact]
    public void Confirming_a_victory_after_leaving_the_fight_does_not_open_the_trial()
    {
        PveFights.Enter(FirstFight);
        App.Step(3);
        ReportVictory();
        // The fight is left before the wait for the victory screen. Confirming that screen must
        // then close it without leading the player back to the list.
        FightUtil.FightContr.ExitFight(false);
        WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        ConfirmVictory();
        Assert.False(Screens.IsUIShow(ComDef.PveWinUITask));
        Assert.False(Screens.IsUIShow(ComDef.CopyNodeListUITask));
    }

    [Fact]
    public void Fight_counts_as_lost_if_the_server_refuses_the_victory()
    {
        // With no vigor left on the server, it can't charge for the fight and refuses the victory
        // that the client reports.
        EditServer(server => server.Pay(Vigor, server.Amount(Vigor)));
        FightSetup campaignFight = PveFights.ForNode(Map.GetNodeById(FirstDungeon, LastNode)!.config);
        // Campaign and trial fights are both tried. The wait at the end of the loop makes sure
        // that the first has ended before the next one starts.
        foreach (FightSetup fight in (FightSetup[])[campaignFight, FirstFight])
        {
            PveFights.Enter(fight);
            App.Step(3);
            ReportVictory();
            WaitUntil(() => Screens.IsUIShow(ComDef.PveLoseUITask));
            App.Step(3);
            Game.Tap(Panel<UI_PveLose>(ComDef.PveLoseUITask).m_Confirm);
            WaitUntil(() => !FightUtil.Session.isInFight);
        }
    }

    private static UI_CopyNode GetNode(int index) => (UI_CopyNode)NodePanel.m_Middle.m_ChallengeList.Item(index)!;

    /// <summary>Opens the map of the Daily Trials and waits until it has a gate.</summary>
    private void OpenMap()
    {
        VelkUtil.Goto("26");
        WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtDailyCopy);
        // At least one trial opens within two hours.
        if (CurrentTrial == null) Game.Online.AdvanceTime(TimeSpan.FromHours(2));
        // The gate appears some time after the scene has loaded or the clock was moved, so callers
        // can rely on it not being null once this returns.
        WaitUntil(() => Gate != null);
        App.Step(1);
    }

    private void EnterTrial()
    {
        OpenMap();
        Game.Tap(Gate!);
        App.Step(2);
    }

    private void AdvanceTime(long seconds)
    {
        Game.Online.AdvanceTime(TimeSpan.FromSeconds(seconds));
        // The client needs to run after the jump to notice it. These two seconds add to the time
        // asked for.
        App.Step(2);
    }
}
