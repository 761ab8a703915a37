using Activities;
using Common;
using NoviceActivities;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>What is on, with the local server behind it.</summary>
[Collection("Game")]
public sealed class ActivitiesScreenTests : IDisposable
{
    private const int VipMedal = 1402, RoyalTab = 3, DragonTab = 4;

    private readonly MainScreenGame _game = new(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000));

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_next_day_opens_the_next_gift_while_the_game_runs()
    {
        ActivitiesModel model = Player.activitiesModel;
        model.SignIn(() => { });
        _game.Online.Until(() => model.signinStatus == RECEIVE_STATUS.STATUS_RECEIVE);
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(1));
        _game.Online.Until(() => model.signinStatus == RECEIVE_STATUS.STATUS_UNRECEIVE);
        Assert.Equal(1, model.signinDayNum);
    }

    [Fact]
    public void A_task_of_the_first_days_is_claimed_as_soon_as_it_is_done()
    {
        UIManager.Instance.Open(ComDef.RookieActivityUI, push: true);
        _game.App.Step(2);
        var days = (UI_RookieActivityMinPanel)
            ((UITaskBase)UIManager.Instance.GetTaskBaseByName(ComDef.RookieActivityUI)!).mWindow!.Content!;
        _game.Tap(days.m_DailyActivities2);
        for (int victory = 0; victory < 5; victory++)
            _game.Online.Server.Edit(game => game.Report(LocalServer.Deed.NodeWon, 1, 5));
        Player.GetNewbieActivityData();
        _game.Online.Until(() => Player.rookieActivityModel.GetCurrData()!.isRedByActivity);
        _game.App.Step(1);
        _game.Tap(((UI_Lab)days.m_RookieList2.Item(0)!).m_Receive);
        _game.Online.Until(() => Player.rookieActivityModel.score > 0);
    }

    [Fact]
    public void The_first_days_close_when_they_are_over()
    {
        UIManager.Instance.Open(ComDef.RookieActivityUI, push: true);
        _game.App.Step(2);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.RookieActivityUI));
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(7));
        _game.Online.Until(() => !UIManager.Instance.IsUIShow(ComDef.RookieActivityUI));
        Assert.Equal("This event has ended.", MainScreenGame.Tip);
    }

    [Fact]
    public void A_sleeping_computer_plays_no_time()
    {
        RookieActivityListData task =
            Player.rookieActivityModel.activitylist[0].All.First(entry => entry.currType == EmActivityType.Time);
        int played = task.Progress;
        _game.App.App.Frame(3600);
        _game.App.Step(10);
        Assert.InRange(task.Progress, played + 9, played + 11);
    }

    [Fact]
    public void What_has_no_end_stays_open_and_what_ended_stays_closed()
    {
        Tell(end: 0);
        Assert.True(Player.activitiesModel.GetActIsOpen(ActivitiesModel.Link));
        int end = (int)EngineUtil.GetServerTime() + 2;
        Tell(end);
        Assert.True(Player.activitiesModel.GetActIsOpen(ActivitiesModel.Link));
        UIManager.Instance.Open(ComDef.Activityies, push: true, ("Open", ActivitiesModel.TabsBefore + ActivitiesModel.Link));
        _game.App.Step(4);
        Tell(end);
        Assert.False(Player.activitiesModel.GetActIsOpen(ActivitiesModel.Link));
        _game.App.Step(1);
        Assert.Equal("This event has ended.", MainScreenGame.Tip);

        static void Tell(int end) => MessagePublisher.Instance.RaiseEvent(
            new Server.GetUrlRewardReply { result = RESULT.RESULT_SUCCESS, urlType = "FB", endTime = end });
    }

    [Fact]
    public void Spent_diamonds_call_for_the_player_until_the_last_chest_is_open()
    {
        Player.vipModel.UseExpItem(VipMedal, count: 0);
        _game.Online.Until(() => Player.activitiesModel.HasRedPoint(DragonTab));
        UIManager.Instance.CloseUI(ComDef.VipUI);

        UIManager.Instance.Open(ComDef.Activityies, push: true, ("Open", RoyalTab));
        _game.Online.Until(() => Player.activitiesModel.HasRedPoint(RoyalTab));
        _game.App.Step(0.5);
        var panel = (UI_ActivitiesPanel)((UITaskBase)UIManager.Instance.GetTaskBaseByName(ComDef.Activityies)!).mWindow!.Content!;
        List chests = panel.Children.OfType<UI_RechargeReward>().Single().m_IconList;
        // 500 diamonds open the chests for 100 and for 300; one for 600 remains.
        for (int opened = 0; opened < 2; opened++)
        {
            _game.Tap(((UI_ActivityAward)chests.Item(0)!).m_Btn_yellows);
            _game.Online.Until(() => UIManager.Instance.IsUIShow(ComDef.ObtainingItems));
            UIManager.Instance.CloseUI(ComDef.ObtainingItems);
            _game.App.Step(0.5);
        }
        Assert.Equal([true, false, false], chests.Children.Cast<UI_ActivityAward>().Select(chest => chest.m_Btn_blues.Visible));
        Assert.False(Player.activitiesModel.HasRedPoint(RoyalTab));
    }
}
