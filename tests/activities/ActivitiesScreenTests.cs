using Activities;
using Common;
using NoviceActivities;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ActivitiesScreenTests : IDisposable
{
    private const int VipMedal = 1402, RoyalTab = 3, DragonTab = 4, TabOfDivineChests = 5;

    private readonly MainScreenGame _game = new(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000));

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Next_day_of_the_calendar_is_unlocked_while_the_game_runs()
    {
        ActivitiesModel model = Player.activitiesModel;
        model.SignIn(() => { });
        _game.Online.WaitUntil(() => model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE);
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(1));
        _game.Online.WaitUntil(() => model.signinStatus == RECEIVE_STATUS.STATUS_UNRECEIVE);
        Assert.Equal(1, model.signinDayNum);
    }

    [Fact]
    public void Daily_gifts_match_what_is_shown_and_can_be_claimed_once()
    {
        UI_ActivitiesPanel panel = OpenTab(ActivitiesModel.SignInTab);
        Assert.Equal(
            [("Daily Sign-In", true), ("Free Vigor", true), ("Royal Chests", false), ("Dragon Chests", false),
                ("Divine Chests", false)],
            panel.m_ActivityTabList.m_ActivityTabList.Children.Cast<UI_ActivityTab>().Where(tab => tab.Visible)
                .Select(tab => (tab.m_Title.Text, tab.m_Red.Visible)));
        int coins = PlayerContext.UserBase.Coin, vigor = PlayerContext.UserBase.PVEStrength;
        UI_DailySignin calendar = panel.Children.OfType<UI_DailySignin>().Single();
        _game.Tap(calendar.m_Btn_SingIn);
        Assert.Equal(["5000"], CloseRewards());
        Assert.Equal(coins + 5000, PlayerContext.UserBase.Coin);
        Assert.Equal((false, true), (calendar.m_Btn_SingIn.Visible, calendar.m_Btn_Received.Visible));
        string countdown = calendar.m_CountDown.Text;
        Assert.StartsWith("Next sign-in in 11:59:", countdown);
        _game.App.Step(2);
        Assert.NotEqual(countdown, calendar.m_CountDown.Text);
        Assert.Equal([true, false], calendar.m_DailySigninList.m_IconList.Children.Cast<UI_SignCell>().Take(2)
            .Select(day => day.m_ReceivedGroup.Visible));

        OpenTab(ActivitiesModel.FreeVigorTab);
        UI_GiveEnergy feasts = panel.Children.OfType<UI_GiveEnergy>().Single();
        foreach (Button feast in (Button[])[feasts.m_Btn_yellow1, feasts.m_Btn_yellow2])
        {
            _game.Tap(feast);
            Assert.Equal(["30"], CloseRewards());
            Assert.False(feast.Visible);
        }
        Assert.Equal(vigor + 60, PlayerContext.UserBase.PVEStrength);
        // The server offers free vigor at 9 a.m. and at 9 p.m., and tests start at noon.
        Assert.StartsWith(Localize(Texts.ReadyIn, "20:59"), feasts.m_AvailableTime1.Text);
        Assert.StartsWith(Localize(Texts.ReadyIn, "08:59"), feasts.m_AvailableTime2.Text);
        Assert.False(Player.activitiesModel.GetActivitiesRedPoint());
        _game.Online.Server.Clock.Advance(TimeSpan.FromHours(9));
        _game.Online.WaitUntil(() => feasts.m_Btn_yellow2.Visible);
        Assert.False(feasts.m_Btn_yellow1.Visible);
    }

    [Fact]
    public void Survey_reward_can_be_claimed_once()
    {
        Player.activitiesModel.SendLinkAction(ActivitiesModel.Survey, URL_ACT.STATUS_JUMP);
        _game.Online.WaitUntil(() => Player.activitiesModel.GetActIsOpen(ActivitiesModel.Survey));
        UI_ActivitiesPanel panel = OpenTab(ActivitiesModel.TabOffset + ActivitiesModel.Survey);
        UI_FacebookAndQuest page = panel.Children.OfType<UI_FacebookAndQuest>().Single();
        int diamonds = PlayerContext.UserBase.Diamond;
        _game.Tap(page.m_BtnOrange);
        Assert.Equal(["100"], CloseRewards());
        Assert.Equal((diamonds + 100, false), (PlayerContext.UserBase.Diamond, page.m_BtnOrange.Enabled));
    }

    [Fact]
    public void Offers_and_final_reward_of_the_first_days_match_what_is_shown()
    {
        UI_RookieActivityMinPanel days = OpenFiveDays();
        _game.Tap(days.m_Day3);
        Assert.Equal(Localize(Texts.ReadyIn, "1d 23h"), MainScreenGame.Tip);
        Assert.StartsWith("4d 23h 59m", days.m_Time.Text);
        Assert.True(days.m_DailyActivities3.m_Read.Visible);
        _game.Tap(days.m_DailyActivities3);
        _game.App.Step(1);
        Assert.False(days.m_DailyActivities3.m_Read.Visible);
        UI_DailyBenefits offers = days.m_DailyBenefits;
        Assert.Equal(("86", "60"), (offers.m_low.m_Price.Text, offers.m_low.m_btnyellow.m_BuyPrice.Text));
        (int diamonds, int books) = (PlayerContext.UserBase.Diamond, Player.GetItemNumByConfigID(1102));
        _game.Tap(offers.m_low.m_btnyellow);
        _game.App.Step(1);
        Assert.Contains("60", BootedGame.Message);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal(["2", "5", "1"], CloseRewards());
        Assert.Equal((diamonds - 60, books + 2), (PlayerContext.UserBase.Diamond, Player.GetItemNumByConfigID(1102)));
        Assert.Equal((false, true), (offers.m_low.m_btnyellow.Enabled, offers.m_super.m_btnyellow.Enabled));
        Assert.Equal(1, days.m_RookieProgressBar.Value);

        // The other offer and two tasks raise the score to 10, the maximum of the lowest tier.
        _game.Online.Server.Edit(game => game.Save.FirstDaysTaken.UnionWith([14, 15, 19]));
        Assert.False(days.m_Receive.Enabled);
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(5));
        _game.Online.WaitUntil(() => days.m_Receive.Enabled && !days.m_Day5.m_lockGroup.Visible);
        // Each day has its own offers.
        _game.Tap(days.m_Day5);
        _game.App.Step(1);
        Assert.True(days.m_Day5.m_DayLight.Visible && offers.m_low.m_btnyellow.Enabled);
        Assert.Equal(10, Player.rookieActivityModel.score);
        (int prize, string shown) = (Player.rookieActivityModel.GetItem4Score().m_Key, days.m_Text3.Text);
        int owned = Player.GetItemNumByConfigID(prize);
        _game.Tap(days.m_Receive);
        _game.App.Step(1);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal(["15"], CloseRewards());
        Assert.Equal(("15", owned + 15, false), (shown, Player.GetItemNumByConfigID(prize), days.m_Receive.Enabled));
        // The reward isn't offered again after a restart.
        RookieActivityData before = Player.rookieActivityModel.GetCurrData()!;
        Player.GetNewbieActivityData();
        _game.Online.WaitUntil(() => Player.rookieActivityModel.GetCurrData() != before);
        Assert.True(Player.rookieActivityModel.IsRewardClaimed);
    }

    [Fact]
    public void Task_of_the_first_days_can_be_claimed_when_completed()
    {
        UI_RookieActivityMinPanel days = OpenFiveDays();
        _game.Tap(days.m_DailyActivities2);
        Assert.False(Player.rookieActivityModel.IsShowRed());
        for (int victory = 0; victory < 5; victory++)
            _game.Online.Server.Edit(game => game.Report(LocalServer.PlayerEvent.NodeWon, 1, 5));
        Player.GetNewbieActivityData();
        _game.Online.WaitUntil(() => Player.rookieActivityModel.GetCurrData()!.isRedByActivity);
        _game.App.Step(1);
        Assert.True(Player.rookieActivityModel.IsShowRed());
        Assert.True(days.m_Day1.m_Read.Visible && days.m_DailyActivities2.m_Read.Visible);
        Assert.Equal("Win 5 battles in the campaign 5 5m 2 1 5/5 Claim", days.m_RookieList2.Item(0)!.VisibleText());
        _game.Tap(((UI_Lab)days.m_RookieList2.Item(0)!).m_Receive);
        _game.Online.WaitUntil(() => Player.rookieActivityModel.score > 0);
        Assert.Equal(["5", "2", "1"], CloseRewards());

        // After a restart, the server reports all claimed rewards, including a gift that was claimed elsewhere.
        _game.Online.Server.Edit(game => game.Save.FirstDaysTaken.Add(11));
        RookieActivityData before = Player.rookieActivityModel.GetCurrData()!;
        Player.GetNewbieActivityData();
        _game.Online.WaitUntil(() => Player.rookieActivityModel.GetCurrData() != before);
        _game.App.Step(1);
        Assert.Equal((6, false), (Player.rookieActivityModel.score, Player.rookieActivityModel.GetCurrData()!.isRedByActivity));
        Assert.Equal("Win 5 battles in the campaign 5 5m 2 1 5/5 Received", days.m_RookieList2.Item(2)!.VisibleText());

        // Tasks that aren't completed have a button that opens the right screen.
        UI_Lab task = days.m_RookieList2.Children.Cast<UI_Lab>().First(row => row.m_Title.Text == Localize("FirstTopHeroLevel5"));
        Assert.Equal("Raise a hero to level 5 5 5m 2 1 1/5 Go", task.VisibleText());
        _game.Tap(task.m_Receive);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.DevelopUITask));
    }

    [Fact]
    public void Five_days_screen_closes_when_the_event_ends()
    {
        UIManager.Instance.Open(ComDef.RookieActivityUI, push: true);
        _game.App.Step(2);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.RookieActivityUI));
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(7));
        _game.Online.WaitUntil(() => !UIManager.Instance.IsUIShow(ComDef.RookieActivityUI));
        Assert.Equal("This event has ended.", MainScreenGame.Tip);
    }

    [Fact]
    public void Time_while_the_computer_sleeps_does_not_count_as_playing_time()
    {
        RookieActivityListData task =
            Player.rookieActivityModel.activitylist[0].All.First(entry => entry.currType == EmActivityType.Time);
        int played = task.Progress;
        _game.App.App.RunFrame(3600);
        _game.App.Step(10);
        Assert.InRange(task.Progress, played + 9, played + 11);
    }

    [Fact]
    public void Event_without_an_end_stays_open_but_one_that_ended_stays_closed()
    {
        Tell(end: 0);
        Assert.True(Player.activitiesModel.GetActIsOpen(ActivitiesModel.Community));
        int end = (int)EngineUtil.GetServerTime() + 2;
        Tell(end);
        Assert.True(Player.activitiesModel.GetActIsOpen(ActivitiesModel.Community));
        UIManager.Instance.Open(ComDef.Activityies, push: true, ("Open", ActivitiesModel.TabOffset + ActivitiesModel.Community));
        _game.App.Step(4);
        Tell(end);
        Assert.False(Player.activitiesModel.GetActIsOpen(ActivitiesModel.Community));
        _game.App.Step(1);
        Assert.Equal("This event has ended.", MainScreenGame.Tip);

        static void Tell(int end) => MessagePublisher.Instance.RaiseEvent(
            new Server.GetUrlRewardReply { result = RESULT.RESULT_SUCCESS, urlType = "FB", endTime = end });
    }

    [Fact]
    public void Spending_diamonds_unlocks_chests_and_monthly_cards()
    {
        Player.vipModel.UseExpItem(VipMedal, count: 0);
        _game.Online.WaitUntil(() => Player.activitiesModel.HasBadge(DragonTab));
        UIManager.Instance.CloseUI(ComDef.VipUI);

        UI_ActivitiesPanel panel = OpenTab(RoyalTab);
        _game.Online.WaitUntil(() => Player.activitiesModel.HasBadge(RoyalTab));
        _game.App.Step(0.5);
        UI_RechargeReward page = panel.Children.OfType<UI_RechargeReward>().Single();
        List chests = page.m_IconList;
        // Chests reset at midnight, 12 hours from now.
        Assert.StartsWith(Localize(Texts.TimeLeft, "11h 59m"), page.m_RemainingTime.Text);
        // After spending 500 diamonds, the chests for 100 and 300 can be claimed, but not the one for 600.
        for (int opened = 0; opened < 2; opened++)
        {
            _game.Tap(((UI_ActivityAward)chests.Item(0)!).m_Btn_yellows);
            _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ObtainingItems));
            UIManager.Instance.CloseUI(ComDef.ObtainingItems);
            _game.App.Step(0.5);
        }
        Assert.Equal([true, false, false], chests.Children.Cast<UI_ActivityAward>().Select(chest => chest.m_Btn_blues.Visible));
        Assert.False(Player.activitiesModel.HasBadge(RoyalTab));

        // The other types of chests share the page, but have their own rewards.
        OpenTab(DragonTab);
        int diamonds = PlayerContext.UserBase.Diamond;
        Assert.Equal(Localize("ChestForSpending500"), ((UI_ActivityAward)chests.Item(0)!).m_SingleRecharge.Text);
        _game.Tap(((UI_ActivityAward)chests.Item(0)!).m_Btn_yellows);
        Assert.Equal(["20", "3", "5"], CloseRewards());
        Assert.Equal(diamonds + 20, PlayerContext.UserBase.Diamond);

        // The first card costs 1500 diamonds.
        OpenTab(ActivitiesModel.CardsTab);
        UI_MonthlyCard cards = panel.Children.OfType<UI_MonthlyCard>().Single();
        Assert.Equal(Localize(Texts.SpendMoreDiamonds, 1000), cards.m_ReminderText1.Text);
        Assert.Equal(Localize(Texts.SpendMoreDiamonds, 1500), cards.m_ReminderText2.Text);
        _game.Online.Server.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1000));
        OpenTab(ActivitiesModel.CardsTab);
        _game.Online.WaitUntil(() => Player.activitiesModel.CardStatus1);
        _game.App.Step(1);
        Assert.Equal(Localize(Texts.DaysLeft, 30), cards.m_RemainingTime1.Text);
        Assert.Equal((false, true), (cards.m_Btn_yellow1.Visible, cards.m_Btn_yellow2.Visible));
        Assert.Contains("5 diamonds every day 30 days left Active", cards.VisibleText());
        // Other chests show the current amount as soon as their tab is selected.
        panel.m_ActivityTabList.m_ActivityTabList.Item(TabOfDivineChests)!.Press();
        _game.App.Step(1);
        Assert.Equal("Spend 2000 diamonds Progress: 1500 1 2 Go", chests.Item(0)!.VisibleText());
        ((UI_ActivityAward)chests.Item(0)!).m_Btn_blues.Press();
        _game.Online.WaitUntil(() => !panel.VisibleInTree);
        OpenTab(ActivitiesModel.CardsTab);
        _game.Tap(cards.m_Btn_yellow2);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ShopUI));
    }

    private UI_ActivitiesPanel OpenTab(int tab)
    {
        UIManager.Instance.CloseUI(ComDef.Activityies);
        UIManager.Instance.Open(ComDef.Activityies, push: true, ("Open", tab));
        _game.App.Step(1);
        var panel = Panel<UI_ActivitiesPanel>(ComDef.Activityies);
        Assert.Single(panel.Children, page => page is IActivityPage && page.Visible);
        return panel;
    }

    private UI_RookieActivityMinPanel OpenFiveDays()
    {
        UIManager.Instance.Open(ComDef.RookieActivityUI, push: true);
        _game.App.Step(2);
        return Panel<UI_RookieActivityMinPanel>(ComDef.RookieActivityUI);
    }

    /// <summary>Waits for the reward pop-up, returns the amounts that it shows, and closes it.</summary>
    private string[] CloseRewards()
    {
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ObtainingItems));
        string[] amounts = [.. Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children.Cast<UI_ItemCell2>()
            .Select(cell => cell.m_Btn_ItemCell.m_Count.Text)];
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        _game.App.Step(1);
        return amounts;
    }
}
