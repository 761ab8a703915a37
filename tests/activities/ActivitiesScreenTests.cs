/*
 * Drives the events screen of a headless game that is connected to a local server, and checks
 * badges, countdowns and the rewards for each claim. OpenTab opens the screen anew and returns its
 * panel, GetPage finds a tab's page in it, and CloseRewards returns the amounts in the reward
 * pop-up. Tests prepare a situation by moving the server's clock, editing its session or its
 * replies, or raising a reply directly in the client. Replies arrive some frames later, so the
 * tests wait for a condition before they check what depends on one.
 */
using Activities;
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The events screen with all its tabs.</summary>
[Collection("Game")]
public sealed class ActivitiesScreenTests : ActivityScreens
{
    /// <summary>
    /// Positions in the tab list, which are also the numbers that HasBadge expects.
    /// </summary>
    private const int RoyalTab = 3, DragonTab = 4, DivineTab = 5;

    /// <summary>
    /// Looks the model up at each access, because each test starts its own game and a stored model
    /// could belong to an earlier one.
    /// </summary>
    private static ActivitiesModel Model => Player.activitiesModel;

    [Fact]
    public void Event_tabs_show_badges_for_claimable_gifts()
    {
        UI_ActivitiesPanel panel = OpenTab(ActivitiesModel.SignInTab);
        IEnumerable<UI_ActivityTab> tabs = panel.m_ActivityTabList.m_ActivityTabList.Children.Cast<UI_ActivityTab>();
        // Hidden tabs are filtered out first, so this checks which tabs are visible and in what
        // order, as well as their badges.
        Assert.Equal(
            [("Daily Sign-In", true), ("Free Vigor", true), ("Royal Chests", false), ("Dragon Chests", false),
                ("Divine Chests", false)],
            tabs.Where(tab => tab.Visible).Select(tab => (tab.m_Title.Text, tab.m_Red.Visible)));
    }

    [Fact]
    public void Daily_sign_in_gives_coins_and_starts_the_countdown_to_the_next_sign_in()
    {
        UI_DailySignin calendar = GetPage<UI_DailySignin>(OpenTab(ActivitiesModel.SignInTab));
        int coins = PlayerContext.UserBase.Coin;
        Game.Tap(calendar.m_Btn_SingIn);
        // Assert.Single returns the only element, so the sign-in must show exactly one reward.
        int reward = int.Parse(Assert.Single(CloseRewards()));
        Assert.Equal(5000, reward);
        Assert.Equal(coins + reward, PlayerContext.UserBase.Coin);
        Assert.False(calendar.m_Btn_SingIn.Visible);
        Assert.True(calendar.m_Btn_Received.Visible);

        IEnumerable<UI_SignCell> days = calendar.m_DailySigninList.m_IconList.Children.Cast<UI_SignCell>();
        Assert.Equal([true, false], days.Take(2).Select(day => day.m_ReceivedGroup.Visible));

        string countdown = calendar.m_CountDown.Text;
        // Midnight is 12 hours away because tests start at noon. The seconds are left out since
        // they depend on how long the steps before took.
        Assert.StartsWith("Next sign-in in 11:59:", countdown);
        // Two seconds are enough to change the seconds in the text, which proves that the
        // countdown is running.
        App.Step(2);
        Assert.NotEqual(countdown, calendar.m_CountDown.Text);
    }

    [Fact]
    public void Sign_in_calendar_only_highlights_a_reward_that_can_be_claimed_today()
    {
        UI_DailySignin calendar = GetPage<UI_DailySignin>(OpenTab(ActivitiesModel.SignInTab));
        Assert.Equal(["Day 1"], GetHighlightedDays());
        Game.Tap(calendar.m_Btn_SingIn);
        CloseRewards();
        Assert.Empty(GetHighlightedDays());

        // Evaluated anew at each call, so it reflects the calendar after the tap as well. A day
        // whose effect has no content counts as not highlighted.
        IEnumerable<string> GetHighlightedDays() => calendar.m_DailySigninList.m_IconList.Children.Cast<UI_SignCell>()
            .Where(day => day.m_Effect.Content is { Visible: true }).Select(day => day.m_Days.Text);
    }

    [Fact]
    public void Next_day_of_the_sign_in_calendar_is_unlocked_without_a_restart()
    {
        Model.SignIn(() => { });
        WaitUntil(() => Model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE);
        // Nothing is reopened or reloaded by the test, so the client has to notice the new day by
        // itself.
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(1));
        WaitUntil(() => Model.signinStatus == RECEIVE_STATUS.STATUS_UNRECEIVE);
        Assert.Equal(1, Model.signinDayNum);
    }

    [Fact]
    public void Free_vigor_can_be_claimed_twice_a_day()
    {
        UI_GiveEnergy page = GetPage<UI_GiveEnergy>(OpenTab(ActivitiesModel.FreeVigorTab));
        foreach (Button button in (Button[])[page.m_Btn_yellow1, page.m_Btn_yellow2])
        {
            // Read again for each button, since the first claim has already added 30.
            int vigor = PlayerContext.UserBase.PVEStrength;
            Game.Tap(button);
            Assert.Equal(["30"], CloseRewards());
            Assert.Equal(vigor + 30, PlayerContext.UserBase.PVEStrength);
            Assert.False(button.Visible);
        }
        // The server offers free vigor at 9 a.m. and at 9 p.m., and tests start at noon.
        Assert.StartsWith(Localize(Texts.ReadyIn, "20:59"), page.m_AvailableTime1.Text);
        // From noon, it's 21 hours until 9 a.m. and 9 hours until 9 p.m. A few seconds have
        // passed, hence 20:59 and 08:59.
        Assert.StartsWith(Localize(Texts.ReadyIn, "08:59"), page.m_AvailableTime2.Text);

        // Moves the clock to 9 p.m., when only the second button may come back.
        Game.Online.Server.Clock.Advance(TimeSpan.FromHours(9));
        WaitUntil(() => page.m_Btn_yellow2.Visible);
        Assert.False(page.m_Btn_yellow1.Visible);
    }

    [Fact]
    public void Claiming_the_evening_vigor_does_not_delay_the_morning_vigor()
    {
        Model.ClaimFreeVigor(ACT_GOD_TYPE.GOD_SUN);
        WaitUntil(() => Model.sunStatus == RECEIVE_STATUS.STATUS_RECEIVE);

        // The client only learns from the reply that the next morning has come.
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(1));
        Model.ClaimFreeVigor(ACT_GOD_TYPE.GOD_MOON);
        WaitUntil(() => Model.moonStatus == RECEIVE_STATUS.STATUS_RECEIVE);
        // The morning vigor was claimed a day ago, so it must become claimable again although only
        // the evening vigor was requested.
        WaitUntil(() => Model.sunStatus == RECEIVE_STATUS.STATUS_RECEIVABLE);
    }

    [Fact]
    public void Main_screen_has_no_badge_after_all_daily_gifts_are_claimed()
    {
        // Makes sure that there is a badge to begin with. Otherwise, the wait at the end would
        // succeed without any claim.
        Assert.True(Model.GetActivitiesRedPoint());
        Model.SignIn(() => { });
        Model.ClaimFreeVigor(ACT_GOD_TYPE.GOD_SUN);
        Model.ClaimFreeVigor(ACT_GOD_TYPE.GOD_MOON);
        WaitUntil(() => !Model.GetActivitiesRedPoint());
    }

    [Fact]
    public void Survey_reward_can_be_claimed_once()
    {
        // The survey's tab can only be opened once the event is open, so the test triggers the
        // link action and waits for that first.
        Model.SendLinkAction(ActivitiesModel.Survey, URL_ACT.STATUS_JUMP);
        WaitUntil(() => Model.GetActIsOpen(ActivitiesModel.Survey));
        UI_FacebookAndQuest page =
            GetPage<UI_FacebookAndQuest>(OpenTab(ActivitiesModel.TabOffset + ActivitiesModel.Survey));
        int diamonds = PlayerContext.UserBase.Diamond;
        Game.Tap(page.m_BtnOrange);
        Assert.Equal(["100"], CloseRewards());
        Assert.Equal(diamonds + 100, PlayerContext.UserBase.Diamond);
        Assert.False(page.m_BtnOrange.Enabled);
    }

    [Fact]
    public void Community_reward_can_be_claimed_after_tapping_Go()
    {
        ReceiveCommunityEvent(endTime: 0);
        UI_FacebookAndQuest page =
            GetPage<UI_FacebookAndQuest>(OpenTab(ActivitiesModel.TabOffset + ActivitiesModel.Community));
        // The blue button is Go. The orange one for claiming appears only after it.
        Game.Tap(page.m_BtnBlue);
        WaitUntil(() => page.m_BtnOrange.Visible);
        // Buttons ignore taps for a moment if they appear where the player has just tapped.
        App.Step(1);
        Game.Tap(page.m_BtnOrange);
        Assert.Equal(["100"], CloseRewards());
    }

    [Fact]
    public void Event_without_an_end_time_stays_open()
    {
        ReceiveCommunityEvent(endTime: 0);
        Assert.True(Model.GetActIsOpen(ActivitiesModel.Community));
    }

    [Fact]
    public void Ended_event_stays_closed_even_if_the_server_sends_it_again()
    {
        // The event has two seconds left, and the four-second step below takes the client past its
        // end while the screen is open.
        int endTime = (int)EngineUtil.GetServerTime() + 2;
        ReceiveCommunityEvent(endTime);
        Assert.True(Model.GetActIsOpen(ActivitiesModel.Community));
        Screens.Open(ComDef.Activityies, push: true, ("Open", ActivitiesModel.TabOffset + ActivitiesModel.Community));
        App.Step(4);
        // Sends the same end time again, which is now in the past.
        ReceiveCommunityEvent(endTime);
        Assert.False(Model.GetActIsOpen(ActivitiesModel.Community));
        App.Step(1);
        Assert.Equal("This event has ended.", MainScreenGame.Tip);
    }

    [Fact]
    public void Unclaimed_chest_causes_no_badge_after_its_event_has_ended()
    {
        int endTime = (int)EngineUtil.GetServerTime() + 5;
        // Must be set before LoadChests, because it changes replies on their way to the client.
        // Replies about anything else pass through unchanged.
        Game.Online.Server.Faults.EditReply = reply =>
        {
            if (reply.getActivityDiamondStatusReply is not { } chests) return;

            chests.endTime = endTime;
            chests.boxList!.ActBox[0].isReward = RECEIVE_STATUS.STATUS_RECEIVABLE;
        };
        Model.LoadChests(type: 1);
        // Proves that the claimable chest does cause a badge before the event ends after 5
        // seconds. The 10 seconds that follow are well beyond that.
        WaitUntil(() => Model.HasBadge(RoyalTab));
        App.Step(10);
        Assert.False(Model.HasBadge(RoyalTab));
    }

    /// <summary>
    /// The test never opens the events screen, so the badge must result from the purchase alone.
    /// </summary>
    [Fact]
    public void Spending_diamonds_shows_a_badge_even_if_the_events_screen_is_closed()
    {
        const int vipMedal = 1402;
        // The player has no medal, so using one buys it for diamonds first.
        Player.vipModel.UseExpItem(vipMedal, count: 0);
        WaitUntil(() => Model.HasBadge(DragonTab));
    }

    [Fact]
    public void Chests_can_be_claimed_after_spending_enough_diamonds()
    {
        SpendDiamonds(500);
        UI_RechargeReward page = GetPage<UI_RechargeReward>(OpenTab(RoyalTab));
        WaitUntil(() => Model.HasBadge(RoyalTab));
        // Lets the countdown drop below the full 12 hours, so that it reads 11h 59m.
        App.Step(0.5);
        // Chests reset at midnight, 12 hours from now.
        Assert.StartsWith(Localize(Texts.TimeLeft, "11h 59m"), page.m_RemainingTime.Text);

        // The chests for 100 and 300 diamonds can be claimed, but not the one for 600.
        for (int claimed = 0; claimed < 2; claimed++)
        {
            // Uses index 0 both times because a claimed chest moves down and the next claimable
            // one takes its place.
            Game.Tap(GetChest(page, 0).m_Btn_yellows);
            CloseRewards();
        }
        IEnumerable<UI_ActivityAward> chests = page.m_IconList.Children.Cast<UI_ActivityAward>();
        // The chest for 600 is now first and still has its blue button. The two claimed ones below
        // it have none.
        Assert.Equal([true, false, false], chests.Select(chest => chest.m_Btn_blues.Visible));
        Assert.False(Model.HasBadge(RoyalTab));
    }

    [Fact]
    public void Switching_to_the_dragon_tab_replaces_the_royal_chests_with_dragon_chests()
    {
        SpendDiamonds(500);
        // Opens the royal chests first, so that there is old content that the dragon tab has to
        // replace.
        OpenTab(RoyalTab);
        UI_RechargeReward page = GetPage<UI_RechargeReward>(OpenTab(DragonTab));
        Assert.Equal(Localize("ChestForSpending500"), GetChest(page, 0).m_SingleRecharge.Text);
        int diamonds = PlayerContext.UserBase.Diamond;
        Game.Tap(GetChest(page, 0).m_Btn_yellows);
        Assert.Equal(["20", "3", "5"], CloseRewards());
        // The first of the three amounts is the diamonds, which go straight to the balance.
        Assert.Equal(diamonds + 20, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Claiming_chests_quickly_does_not_leave_the_events_screen()
    {
        SpendDiamonds(500);
        UI_RechargeReward page = GetPage<UI_RechargeReward>(OpenTab(DragonTab));
        Button claimButton = GetChest(page, 0).m_Btn_yellows;
        // Claim the only unlocked chest and close its reward. After that, a locked chest has moved into its place.
        for (int taps = 0; taps < 4; taps++)
        {
            Game.Tap(claimButton);
            App.Step(0.42);
        }
        // A locked chest has a button that leads to the shop, so a hasty tap on it would have
        // closed this screen.
        Assert.True(Screens.IsUIShow(ComDef.Activityies));
    }

    [Fact]
    public void Chest_shows_the_diamonds_spent_and_links_to_the_shop()
    {
        UI_ActivitiesPanel panel = OpenTab(RoyalTab);
        SpendDiamonds(1500);
        // The panel from the first call is still used after this one, so the test relies on the
        // screen keeping its panel when it is reopened.
        OpenTab(RoyalTab);
        panel.m_ActivityTabList.m_ActivityTabList.Item(DivineTab)!.Press();
        App.Step(1);
        UI_ActivityAward chest = GetChest(GetPage<UI_RechargeReward>(panel), 0);
        // The chest needs 2000 diamonds, so with 1500 it shows the progress and Go instead of a
        // claim button.
        Assert.Equal("Spend 2000 diamonds Progress: 1500 1 2 Go", chest.VisibleText());
        chest.m_Btn_blues.Press();
        WaitUntil(() => !panel.VisibleInTree);
    }

    [Fact]
    public void Monthly_card_is_activated_by_spending_enough_diamonds()
    {
        SpendDiamonds(500);
        UI_MonthlyCard cards = GetPage<UI_MonthlyCard>(OpenTab(ActivitiesModel.CardsTab));
        // The cards need 1500 and 2000 diamonds in total, of which 500 are spent. Another 1000
        // activate the first card and leave the second one 500 short.
        Assert.Equal(Localize(Texts.SpendMoreDiamonds, 1000), cards.m_ReminderText1.Text);
        Assert.Equal(Localize(Texts.SpendMoreDiamonds, 1500), cards.m_ReminderText2.Text);

        SpendDiamonds(1000);
        OpenTab(ActivitiesModel.CardsTab);
        WaitUntil(() => Model.CardStatus1);
        App.Step(1);
        Assert.Equal(Localize(Texts.DaysLeft, 30), cards.m_RemainingTime1.Text);
        Assert.Contains("5 diamonds every day 30 days left Active", cards.VisibleText());
        Assert.False(cards.m_Btn_yellow1.Visible);

        Assert.True(cards.m_Btn_yellow2.Visible);
        Game.Tap(cards.m_Btn_yellow2);
        WaitUntil(() => Screens.IsUIShow(ComDef.ShopUI));
    }

    /// <summary>
    /// Finds the page by its type, whether it is visible or not, and throws if the panel has none
    /// or several of that type.
    /// </summary>
    private static T GetPage<T>(UI_ActivitiesPanel panel) where T : Component => panel.Children.OfType<T>().Single();

    private static UI_ActivityAward GetChest(UI_RechargeReward page, int index) =>
        (UI_ActivityAward)page.m_IconList.Item(index)!;

    /// <summary>
    /// Raises the reply in the client as if the server had sent it. The server itself knows nothing
    /// about this event.
    /// </summary>
    private static void ReceiveCommunityEvent(int endTime) => MessagePublisher.Instance.RaiseEvent(
        new Server.GetUrlRewardReply
        {
            result = RESULT.RESULT_SUCCESS,
            urlType = "FB",
            status = RECEIVE_STATUS.STATUS_UNRECEIVE,
            endTime = endTime,
        });

    /// <summary>Takes diamonds from the player, both on the server and in the client.</summary>
    private void SpendDiamonds(int amount)
    {
        const CURRENCY_TYPE diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
        // Changes only the server's session, so the next line sets the client's balance too.
        // Without both, the two would disagree about the diamonds.
        EditServer(server => server.Pay(diamonds, amount));
        Player.UpdateCurrency4Server(new Currency { type = diamonds, num = PlayerContext.UserBase.Diamond - amount });
    }

    /// <summary>Opens the events screen with the given tab, and checks that only the page of this tab is visible.</summary>
    private UI_ActivitiesPanel OpenTab(int tab)
    {
        // Closing the screen first makes the new tab argument take effect even if the screen is
        // already open.
        Screens.CloseUI(ComDef.Activityies);
        Screens.Open(ComDef.Activityies, push: true, ("Open", tab));
        App.Step(1);
        var panel = Panel<UI_ActivitiesPanel>(ComDef.Activityies);
        Assert.Single(panel.Children, page => page is IActivityPage && page.Visible);
        return panel;
    }
}
