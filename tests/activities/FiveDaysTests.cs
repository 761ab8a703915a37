/*
 * Tests the Five Days event through its screen and through RookieActivityModel: locked days,
 * offers, tasks, score and the final reward. A test usually opens the screen with OpenFiveDays,
 * changes the server's save or clock, and waits until the client shows the result. The server
 * records claimed tasks and bought offers together as ids in FirstDaysTaken, and the score follows
 * from them. After an edit that the client can't know about, ReloadEvent fetches the event again.
 */
using NoviceActivities;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The Five Days event for new players.</summary>
[Collection("Game")]
public sealed class FiveDaysTests : ActivityScreens
{
    private const int HeroBook = 1102;

    private static RookieActivityModel Model => Player.rookieActivityModel;

    [Fact]
    public void Tapping_a_locked_event_day_shows_when_it_will_be_unlocked()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        Game.Tap(panel.m_Day3);
        // The third day opens two days after the start, and a few seconds have already passed.
        Assert.Equal(Localize(Texts.ReadyIn, "1d 23h"), MainScreenGame.Tip);
    }

    [Fact]
    public void Event_day_that_the_server_unlocks_later_than_planned_stays_locked()
    {
        // Index 2 is the third day. Other kinds of replies have no activity data and stay
        // unchanged. The change must be in place before the event is loaded again.
        Game.Online.Server.Faults.EditReply = reply => reply.getNewbieActivityDataReply?.activityList[2].unLock = 0;
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        // Goes beyond the two days after which the day would normally open, so only the server's
        // answer keeps it locked.
        Game.Online.AdvanceTime(TimeSpan.FromDays(3));
        Game.Tap(panel.m_Day3);
        Assert.Equal("This is still locked.", MainScreenGame.Tip);
    }

    [Fact]
    public void Badge_on_the_offers_tab_disappears_when_the_tab_is_opened()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        // Checks that the badge is there at first, so that its absence later is due to opening the
        // tab.
        Assert.True(panel.m_DailyActivities3.m_Read.Visible);
        Game.Tap(panel.m_DailyActivities3);
        App.Step(1);
        Assert.False(panel.m_DailyActivities3.m_Read.Visible);
    }

    [Fact]
    public void Event_offer_can_be_bought_once_for_the_price_shown()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        Game.Tap(panel.m_DailyActivities3);
        App.Step(1);
        UI_DailyBenefits offers = panel.m_DailyBenefits;
        Assert.Equal("86", offers.m_low.m_Price.Text);
        Assert.Equal("60", offers.m_low.m_btnyellow.m_BuyPrice.Text);

        int diamonds = PlayerContext.UserBase.Diamond;
        int books = Player.GetItemNumByConfigID(HeroBook);
        Game.Tap(offers.m_low.m_btnyellow);
        App.Step(1);
        // The confirmation must name the same price as the button. The purchase only happens after
        // TapOk.
        Assert.Contains("60", BootedGame.Message);
        Game.TapOk();
        Assert.Equal(["2", "5", "1"], CloseRewards());
        Assert.Equal(diamonds - 60, PlayerContext.UserBase.Diamond);
        // The first of the three amounts above is for the hero books.
        Assert.Equal(books + 2, Player.GetItemNumByConfigID(HeroBook));
        // Buying an offer adds one point to the event score.
        Assert.Equal(1, panel.m_RookieProgressBar.Value);
        Assert.False(offers.m_low.m_btnyellow.Enabled);
        Assert.True(offers.m_super.m_btnyellow.Enabled);
    }

    [Fact]
    public void Buying_an_offer_does_not_affect_the_offers_of_other_days()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        // The player has already bought the first offer of the first day.
        EditServer(server => server.Save.FirstDaysTaken.Add(18));
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(5));
        // The unlocked fifth day shows that the client has caught up with the server, including
        // the offer added above.
        WaitUntil(() => !panel.m_Day5.m_lockGroup.Visible);
        Game.Tap(panel.m_DailyActivities3);
        App.Step(1);
        Assert.False(panel.m_DailyBenefits.m_low.m_btnyellow.Enabled);

        Game.Tap(panel.m_Day5);
        App.Step(1);
        Assert.True(panel.m_Day5.m_DayLight.Visible);
        // This is the same button as before, now showing the offer of the fifth day, so its state
        // must be refreshed when the day changes.
        Assert.True(panel.m_DailyBenefits.m_low.m_btnyellow.Enabled);
    }

    [Fact]
    public void Final_reward_of_the_Five_Days_event_can_be_claimed_once()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        Assert.StartsWith("4d 23h 59m", panel.m_Time.Text);
        Assert.False(panel.m_Receive.Enabled);

        // Two offers and two tasks raise the score to 10, which is the highest score for the smallest final reward.
        EditServer(server => server.Save.FirstDaysTaken.UnionWith([14, 15, 18, 19]));
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(5));
        // Waits for the fifth day as well as for the button, so that the score and the new day
        // have both arrived.
        WaitUntil(() => panel.m_Receive.Enabled && !panel.m_Day5.m_lockGroup.Visible);
        App.Step(1);
        Assert.Equal(10, Model.score);

        // The reward depends on the score, so its item and the owned number are read before
        // claiming.
        int rewardId = Model.GetItem4Score().m_Key;
        int ownedCount = Player.GetItemNumByConfigID(rewardId);
        Assert.Equal("15", panel.m_Text3.Text);
        Game.Tap(panel.m_Receive);
        App.Step(1);
        // A better reward is still possible with more points, so the game asks for confirmation
        // first.
        Game.TapOk();
        Assert.Equal(["15"], CloseRewards());
        Assert.Equal(ownedCount + 15, Player.GetItemNumByConfigID(rewardId));
        Assert.False(panel.m_Receive.Enabled);

        // The reward is still marked as claimed after a restart.
        ReloadEvent();
        // Reads the state from newly loaded data and not from what the client remembered after the
        // claim.
        Assert.True(Model.IsRewardClaimed);
    }

    [Fact]
    public void Final_reward_includes_points_that_were_claimed_just_before()
    {
        // The score is 10, which is the highest one for the smallest final reward. At level 3, the player can claim a gift.
        EditServer(server =>
        {
            server.Save.FirstDaysTaken.UnionWith([14, 15, 18, 19]);
            server.Save.User.level = 3;
        });
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(5));
        ReloadEvent();
        // Both claims are made during the silence, so the final reward is requested before the
        // client has received the points for the task.
        using (new ServerSilence(Game.Online.Server))
        {
            Model.ClaimTask(Model.GetCurrData()!.welfareList.First(task => task.isCanGet));
            Model.ClaimFinalReward();
            App.Step();
        }

        // Close the task's reward first.
        WaitUntil(() => Screens.IsUIShow(ComDef.ObtainingItems));
        App.Step(1);
        App.Press(Key.Escape);
        App.Step(1);
        // The final reward is 25 and not the 15 that a score of 10 gives, so the task's points
        // were counted.
        Assert.Equal(["25"], CloseRewards());
    }

    [Fact]
    public void Claiming_the_best_final_reward_needs_no_confirmation()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        // All tasks together are worth 90 points, and one offer is enough for the best reward.
        const int offer = 18;
        int[] tasks = [.. ConfigDataMgr.Instance.NewbieActivityContentTaskConfigs.Value!.Keys];
        EditServer(server => server.Save.FirstDaysTaken.UnionWith([.. tasks, offer]));
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(5));
        // 90 points for the tasks and 1 for the offer.
        WaitUntil(() => panel.m_Receive.Enabled && Model.score == 91);
        App.Step(1);

        Game.Tap(panel.m_Receive);
        // No TapOk comes before this, so a confirmation would keep the reward from appearing and
        // the wait would fail.
        Assert.Equal(["100"], CloseRewards());
    }

    [Fact]
    public void Completed_event_task_shows_badges_until_its_reward_is_claimed()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        Game.Tap(panel.m_DailyActivities2);
        Assert.False(Model.IsShowRed());

        for (int victories = 0; victories < 5; victories++)
            EditServer(server => server.Report(LocalServer.PlayerEvent.NodeWon, 1, 5));
        // The victories were reported on the server only, so the client has to load the event to
        // see the progress.
        ReloadEvent();
        Assert.True(Model.IsShowRed());
        Assert.True(panel.m_Day1.m_Read.Visible);
        Assert.True(panel.m_DailyActivities2.m_Read.Visible);

        // Claimable tasks are at the top, and claimed ones at the bottom.
        var task = (UI_Lab)panel.m_RookieList2.Item(0)!;
        Assert.Equal("Win 5 battles in the campaign 5 5m 2 1 5/5 Claim", task.VisibleText());
        Game.Tap(task.m_Receive);
        WaitUntil(() => Model.score == 4);
        Assert.Equal(["5", "2", "1"], CloseRewards());

        // The task stays where it is until the list is sorted again.
        Assert.Equal("Win 5 battles in the campaign 5 5m 2 1 5/5 Received", task.VisibleText());
        // Loading the event sorts the list again, which moves the claimed task from index 0 to
        // index 2.
        ReloadEvent();
        Assert.False(Model.GetCurrData()!.isRedByActivity);
        Assert.Equal(
            "Win 5 battles in the campaign 5 5m 2 1 5/5 Received", panel.m_RookieList2.Item(2)!.VisibleText());
    }

    [Fact]
    public void Claiming_an_event_task_does_not_mark_an_offer_with_the_same_id_as_bought()
    {
        Game.Online.Server.Faults.EditReply = reply =>
        {
            Common.NewbieActivity? day = reply.getNewbieActivityDataReply?.activityList[0];
            // Gives the first offer the id of the task with the most progress, which is the one
            // that the victories below complete.
            day?.saleList[0].instanceId = day.activityList.MaxBy(task => task.progress)!.instanceId;
        };
        for (int victories = 0; victories < 5; victories++)
            EditServer(server => server.Report(LocalServer.PlayerEvent.NodeWon, 1, 5));
        ReloadEvent();

        RookieActivityData day = Model.GetCurrData()!;
        RookieActivityListData task = day.activityList.Single(task => task.isCanGet);
        RookieActivityListData offer = day.shopList[0];
        // Confirms that the ids really collide. Otherwise, the last assertion would prove nothing.
        Assert.Equal(task.instanceId, offer.instanceId);
        Model.ClaimTask(task);
        CloseRewards();
        Assert.True(task.isGet);
        Assert.False(offer.isGet);
    }

    [Fact]
    public void Rewards_claimed_on_another_computer_count_toward_the_event_score()
    {
        EditServer(server => server.Save.FirstDaysTaken.Add(11));
        ReloadEvent();
        // The entry with id 11 is worth two points, although this client never claimed it.
        Assert.Equal(2, Model.score);
    }

    [Fact]
    public void Tapping_Go_on_an_event_task_about_heroes_opens_the_hero_screen()
    {
        UI_RookieActivityMinPanel panel = OpenFiveDays();
        Game.Tap(panel.m_DailyActivities2);
        // Searches by title because the position of a task depends on how the list is sorted.
        UI_Lab task = panel.m_RookieList2.Children.Cast<UI_Lab>()
            .First(task => task.m_Title.Text == Localize("FirstTopHeroLevel5"));
        Assert.Equal("Raise a hero to level 5 5 5m 2 1 1/5 Go", task.VisibleText());
        Game.Tap(task.m_Receive);
        WaitUntil(() => Screens.IsUIShow(ComDef.DevelopUITask));
    }

    [Fact]
    public void Five_Days_screen_closes_when_the_event_ends()
    {
        OpenFiveDays();
        Assert.True(Screens.IsUIShow(ComDef.RookieActivityUI));
        // The event lasts five days, so this is well past its end.
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(7));
        WaitUntil(() => !Screens.IsUIShow(ComDef.RookieActivityUI));
        Assert.Equal("This event has ended.", MainScreenGame.Tip);
    }

    [Fact]
    public void Playing_time_excludes_the_time_when_the_computer_was_asleep()
    {
        RookieActivityListData task = Model.activitylist[0].All.First(task => task.currType == EmActivityType.Time);
        int playingTime = task.Progress;
        // A single frame of 3600 seconds stands for the time asleep. Only the 10 seconds that
        // follow may count, give or take one.
        App.App.RunFrame(3600);
        App.Step(10);
        Assert.InRange(task.Progress, playingTime + 9, playingTime + 11);
    }

    private UI_RookieActivityMinPanel OpenFiveDays()
    {
        Screens.Open(ComDef.RookieActivityUI, push: true);
        App.Step(2);
        return Panel<UI_RookieActivityMinPanel>(ComDef.RookieActivityUI);
    }

    /// <summary>Loads the event from the server again, as the game does at each start.</summary>
    private void ReloadEvent()
    {
        // Is null if nothing has been loaded yet, in which case the wait below ends with the first
        // data that arrives.
        RookieActivityData? previous = Model.GetCurrData();
        Player.GetNewbieActivityData();
        WaitUntil(() => Model.GetCurrData() != previous);
        App.Step(1);
    }
}
