using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RECEIVE_STATUS;

namespace VelkGame.Tests;

public sealed class ActivityRulesTests : IDisposable
{
    private const CURRENCY_TYPE Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Player_can_sign_in_once_a_day_and_the_calendar_restarts_after_the_last_day()
    {
        for (int day = 1; day <= 16; day++)
        {
            Assert.Equal(
                STATUS_UNRECEIVE, Send(new() { getActivityCheckInStatus = new() }).getActivityCheckInStatusReply!.receiveStatus);
            Assert.Equal((day - 1) % 15 + 1, SignIn().dayNum);
            Assert.Equal(
                STATUS_RECEIVE, Send(new() { getActivityCheckInStatus = new() }).getActivityCheckInStatusReply!.receiveStatus);
            Assert.NotEqual(RESULT.RESULT_SUCCESS, SignIn().result);
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }

        GetActivityCheckInRewardReply SignIn() => Send(new() { getActivityCheckInReward = new() }).getActivityCheckInRewardReply!;
    }

    [Fact]
    public void Feast_can_be_claimed_once_until_its_hour_comes_again()
    {
        var eat = new ClientMessage { getActivityGodsReward = new() { godType = ACT_GOD_TYPE.GOD_MOON } };
        int before = GetAmount(Vigor);
        GetActivityGodsRewardReply eaten = Send(eat).getActivityGodsRewardReply!;
        Assert.Equal(before + 30, GetAmount(Vigor));
        GetActivityGodsStatusReply feasts = Send(new() { getActivityGodsStatus = new() }).getActivityGodsStatusReply!;
        Assert.Equal((STATUS_RECEIVABLE, STATUS_RECEIVE, eaten.nextTime), (feasts.sunStatus, feasts.moonStatus, feasts.moonTime));
        Assert.NotEqual(RESULT.RESULT_SUCCESS, Send(eat).getActivityGodsRewardReply!.result);
        _player.Clock.Advance(TimeSpan.FromSeconds(eaten.nextTime - _player.Clock.Now));
        Assert.Equal(RESULT.RESULT_SUCCESS, Send(eat).getActivityGodsRewardReply!.result);
    }

    [Fact]
    public void Spending_diamonds_unlocks_chests_and_a_monthly_card()
    {
        _player.Edit(game => game.Give(Diamonds, 2000));
        Spend(299);
        Assert.Equal([STATUS_RECEIVABLE, STATUS_UNRECEIVE, STATUS_UNRECEIVE], Chests());
        Spend(1);
        Assert.Equal([STATUS_RECEIVABLE, STATUS_RECEIVABLE, STATUS_UNRECEIVE], Chests());
        var open = new ClientMessage { getActivityDiamondReward = new() { boxType = ACT_BOX_TYPE.KINGS_BOX, boxId = 2 } };
        Assert.Equal(RESULT.RESULT_SUCCESS, Send(open).getActivityDiamondRewardReply!.result);
        Assert.NotEqual(RESULT.RESULT_SUCCESS, Send(open).getActivityDiamondRewardReply!.result);
        Assert.Equal([STATUS_RECEIVABLE, STATUS_RECEIVE, STATUS_UNRECEIVE], Chests());

        Assert.Equal((0, RESULT.PAY_FAIL_ITEM), (Cards().elfDay, Sweep()));
        Spend(1200);
        // Sweeping no longer needs tickets.
        Assert.Equal((30, 0, RESULT.RESULT_SUCCESS), (Cards().elfDay, Cards().elfMoney, Sweep()));
        // The other card needs more diamonds.
        Assert.Equal((0, 1500), (Cards().angleDay, Cards().angleMoney));
        // Diamonds spent while a card is active don't count toward the next one.
        Spend(1);
        Assert.Equal((0, 1501), (Cards().elfMoney, Cards().angleMoney));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(29, Cards().elfDay);
        Cards();
        // A gift was sent on each of the two days.
        _player.Edit(game => Assert.Equal(
            [5, 5], game.Save.Letters.Where(letter => letter.Kind == "card-gift").Select(letter => letter.Items.Single().count)));

        // The client is notified when the card expires.
        _player.Clock.Advance(TimeSpan.FromDays(29));
        Assert.Equal(0, Send(new() { getVigorPoint = new() }).getActivityContractStatusReply!.elfDay);

        // The remaining gifts and the unopened chests are sent by mail.
        _player.Edit(game =>
        {
            Assert.Equal(28 * 5, game.Save.Letters.Last(letter => letter.Kind == "card-gift").Items.Single().count);
            Letter[] left = [.. game.Save.Letters.Where(letter => letter.Kind == "event-chests-left")];
            Assert.Equal([1101, 1200, 1102, 1002, 2], left[0].Items.Select(item => item.configId));
        });
        // The mail is shown in the player's current language.
        Assert.Contains("Royal Chests", Titles());
        _player.Edit(game => game.Language = "de-DE");
        Assert.Contains("Königliche Truhen", Titles());

        RESULT Sweep()
        {
            int dungeon = CampaignRules.GetDungeons(new ConfigDataMgr()).First().DungeonID;
            _player.Edit(game => game.GetDungeonProgress(dungeon).Stars = [3]);
            var sweep = new GetPveFastReward { dungeonId = dungeon, nodeId = 1, times = 1 };
            return Send(new() { getPveFastReward = sweep }).getPveFastRewardReply!.result;
        }
        void Spend(int diamonds) => _player.Edit(game => game.Pay(Diamonds, diamonds));
        IEnumerable<string> Titles() => Send(new() { getMailList = new() }).getMailListReply!.mailList.Select(mail => mail.title);
        GetActivityContractStatusReply Cards() => Send(new() { getActivityContractStatus = new() }).getActivityContractStatusReply!;
        IEnumerable<RECEIVE_STATUS> Chests() => Send(new() { getActivityDiamondStatus = new() { boxType = ACT_BOX_TYPE.KINGS_BOX } })
            .getActivityDiamondStatusReply!.boxList!.ActBox.Select(box => box.isReward);
    }

    [Fact]
    public void Five_Days_unlocks_one_day_at_a_time_and_ends_with_a_prize()
    {
        _player.Edit(game => game.Report(PlayerEvent.NodeWon, 1, 5));
        Assert.Equal([1, 0, 0, 0, 0], State().activityList.Select(day => day.unLock));
        Welfare won = State().activityList[0].activityList[0];
        Assert.Equal(1, won.progress);
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_NO_FINISH, Claim(won).result);
        for (int i = 0; i < 4; i++) _player.Edit(game => game.Report(PlayerEvent.NodeWon, 1, 5));
        // The next reply contains the new progress, but only once.
        var other = new ClientMessage { getActivityCheckInStatus = new() };
        Assert.Equal([5, null], new[] { Send(other), Send(other) }.Select(
            answer => answer.getNewbieActivityDataReply?.activityList[0].activityList[0].progress));
        Assert.Equal((RESULT.RESULT_SUCCESS, 4), (Claim(won).result, State().score));
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD, Claim(won).result);
        // Buying an offer also adds to the score.
        _player.Edit(game => game.Give(Diamonds, 1000));
        var buy = new ClientMessage { setDaysSale = new() { instanceId = State().activityList[0].saleList[0].instanceId } };
        Assert.Equal([5, 0], new[] { Send(buy), Send(buy) }.Select(answer => answer.setDaysSaleReply!.score));

        var prize = new ClientMessage { getNewbieActivityReward = new() };
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_NO_GETTIME, Send(prize).getNewbieActivityRewardReply!.result);
        _player.Clock.Advance(TimeSpan.FromDays(5));
        Assert.All(State().activityList, day => Assert.Equal(1, day.unLock));
        // It's the prize for the next mark above the score of 5.
        ICollection<NewbieActivityIntegralConfig> marks = new ConfigDataMgr().NewbieActivityIntegralConfigs.Value![1]!.Values;
        Assert.Equal(marks.First(mark => mark.Integral == 10).Award, _player.SendAndGetChanges(prize));
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD, Send(prize).getNewbieActivityRewardReply!.result);
        // A claimed prize isn't sent by mail as well.
        _player.Clock.Advance(TimeSpan.FromDays(30));
        State();
        _player.Edit(game => Assert.Equal(
            (true, false), (game.Save.AreFirstDaysOver, game.Save.Letters.Exists(letter => letter.Kind == "challenge-prize"))));

        GetNewbieActivityDataReply State() => Send(new() { getNewbieActivityData = new() }).getNewbieActivityDataReply!;
        GetDaysActivityRewardReply Claim(Welfare task) =>
            Send(new() { getDaysActivityReward = new() { instanceId = task.instanceId } }).getDaysActivityRewardReply!;
    }

    [Theory]
    [InlineData(ACT_BOX_TYPE.KINGS_BOX, 7)]
    [InlineData(ACT_BOX_TYPE.DRAGONS_BOX, 14)]
    [InlineData(ACT_BOX_TYPE.GOD_BOX, 28)]
    public void Spent_diamonds_count_until_the_announced_end_of_the_season(ACT_BOX_TYPE type, int days)
    {
        _player.Edit(game => game.Give(Diamonds, 1000));
        _player.Edit(game => game.Pay(Diamonds, 400));
        GetActivityDiamondStatusReply told = Status();
        Assert.Equal(days * GameSession.SecondsPerDay, told.endTime - told.startTime);
        _player.Clock.Advance(TimeSpan.FromSeconds(told.endTime - _player.Get(game => game.Now) - 60));
        Assert.Equal((told.endTime, 400), (Status().endTime, Status().boxList!.ActBox[0].boxValue));
        _player.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal((told.endTime, 0), (Status().startTime, Status().boxList!.ActBox[0].boxValue));

        GetActivityDiamondStatusReply Status() =>
            Send(new() { getActivityDiamondStatus = new() { boxType = type } }).getActivityDiamondStatusReply!;
    }

    private ServerMessage Send(ClientMessage request) => _player.Send(request);

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));
}
