/*
 * Covers the time-limited activities of the local server: daily sign-in, feasts, chests for spent
 * diamonds, monthly cards and the five-day event. xUnit creates a new instance of the class for
 * each test, so each one plays its own ServerGame, which Dispose ends. A test prepares the state
 * through Edit, moves the clock forward, and then sends client messages through Send, whose
 * replies show what the server made of both. The small methods at the end wrap these requests, and
 * Spend is the way most tests make progress in chests and cards.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RECEIVE_STATUS;

namespace VelkGame.Tests;

public sealed class ActivityRulesTests : IDisposable
{
    private const CURRENCY_TYPE Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    /// <summary>Diamonds that must be spent for the first monthly card.</summary>
    private const int CardPrice = 1500;

    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Player_can_sign_in_once_a_day_and_the_calendar_restarts_after_the_last_day()
    {
        // Sixteen rounds are one more than the calendar has days. On day 15 the expected number is
        // 14 % 15 + 1 = 15, and on day 16 it is 15 % 15 + 1 = 1, which proves the restart.
        for (int day = 1; day <= 16; day++)
        {
            // For the sign-in, STATUS_UNRECEIVE means that today's reward can still be claimed.
            // For the chests below, the same value marks a chest whose price hasn't been reached
            // yet.
            Assert.Equal(STATUS_UNRECEIVE, GetStatus());
            Assert.Equal((day - 1) % 15 + 1, SignIn().dayNum);
            Assert.Equal(STATUS_RECEIVE, GetStatus());
            Assert.NotEqual(RESULT.RESULT_SUCCESS, SignIn().result);
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }

        RECEIVE_STATUS GetStatus() =>
            Send(new() { getActivityCheckInStatus = new() }).getActivityCheckInStatusReply!.receiveStatus;

        GetActivityCheckInRewardReply SignIn() =>
            Send(new() { getActivityCheckInReward = new() }).getActivityCheckInRewardReply!;
    }

    [Fact]
    public void Feast_can_be_claimed_once_a_day()
    {
        int vigor = GetAmount(Vigor);
        GetActivityGodsRewardReply claimed = ClaimFeast();
        // The claim must come before this line, as the amount is compared with the one read at the
        // start. Only the difference of 30 is fixed, not the starting vigor.
        Assert.Equal(vigor + 30, GetAmount(Vigor));

        GetActivityGodsStatusReply feasts = Send(new() { getActivityGodsStatus = new() }).getActivityGodsStatusReply!;
        // Claiming the moon feast must leave the sun feast open, so the two are tracked
        // separately.
        Assert.Equal(STATUS_RECEIVABLE, feasts.sunStatus);
        Assert.Equal(STATUS_RECEIVE, feasts.moonStatus);
        Assert.Equal(claimed.nextTime, feasts.moonTime);
        Assert.NotEqual(RESULT.RESULT_SUCCESS, ClaimFeast().result);

        // The reply gives the next feast as a point in time, not as a waiting time. Subtracting
        // the current time gives the seconds to wait, so the second claim is made exactly when it
        // becomes possible.
        _player.Clock.Advance(TimeSpan.FromSeconds(claimed.nextTime - _player.Clock.Now));
        Assert.Equal(RESULT.RESULT_SUCCESS, ClaimFeast().result);

        GetActivityGodsRewardReply ClaimFeast() =>
            Send(new() { getActivityGodsReward = new() { godType = ACT_GOD_TYPE.GOD_MOON } }).getActivityGodsRewardReply!;
    }

    [Fact]
    public void Spending_diamonds_unlocks_chests_that_can_be_opened_once()
    {
        // The second chest opens at 300 diamonds. Stopping at 299 and then spending one more
        // checks the exact limit, and that separate payments are added up.
        Spend(299);
        Assert.Equal([STATUS_RECEIVABLE, STATUS_UNRECEIVE, STATUS_UNRECEIVE], GetStatuses());
        Spend(1);
        Assert.Equal([STATUS_RECEIVABLE, STATUS_RECEIVABLE, STATUS_UNRECEIVE], GetStatuses());

        Assert.Equal(RESULT.RESULT_SUCCESS, OpenRoyalChest(2));
        Assert.NotEqual(RESULT.RESULT_SUCCESS, OpenRoyalChest(2));
        Assert.Equal([STATUS_RECEIVABLE, STATUS_RECEIVE, STATUS_UNRECEIVE], GetStatuses());

        IEnumerable<RECEIVE_STATUS> GetStatuses() =>
            GetChests(ACT_BOX_TYPE.KINGS_BOX).boxList!.ActBox.Select(chest => chest.isReward);
    }

    [Fact]
    public void Unopened_chests_are_sent_by_mail_after_the_season()
    {
        Spend(CardPrice);
        OpenRoyalChest(2);
        // Thirty days are longer than any of the three chest seasons (7, 14 and 28 days), so the
        // season in which the diamonds were spent is certainly over.
        _player.Clock.Advance(TimeSpan.FromDays(30));
        Assert.Contains("Royal Chests", GetMailTitles());

        // The letter is found by its kind, which doesn't depend on the language, unlike the title.
        Letter mail = _player.Get(game => game.Save.Letters.First(mail => mail.Kind == "event-chests-left"));
        Assert.Equal([1101, 1200, 1102, 1002, 2], mail.Items.Select(item => item.configId));

        // The mail is shown in the player's current language.
        _player.Edit(game => game.Language = "de-DE");
        Assert.Contains("Königliche Truhen", GetMailTitles());

        IEnumerable<string> GetMailTitles() =>
            Send(new() { getMailList = new() }).getMailListReply!.mailList.Select(mail => mail.title);
    }

    [Theory]
    [InlineData(ACT_BOX_TYPE.KINGS_BOX, 7)]
    [InlineData(ACT_BOX_TYPE.DRAGONS_BOX, 14)]
    [InlineData(ACT_BOX_TYPE.GOD_BOX, 28)]
    public void Count_of_spent_diamonds_is_reset_in_each_chest_season(ACT_BOX_TYPE type, int days)
    {
        Spend(400);
        GetActivityDiamondStatusReply season = GetChests(type);
        Assert.Equal(days * GameSession.SecondsPerDay, season.endTime - season.startTime);

        int secondsLeft = season.endTime - _player.Get(game => game.Now);
        // Stops one minute before the end. With 90,000 seconds left, for example, the clock moves
        // by 89,940, and the season and its count of 400 must be unchanged.
        _player.Clock.Advance(TimeSpan.FromSeconds(secondsLeft - 60));
        Assert.Equal(season.endTime, GetChests(type).endTime);
        Assert.Equal(400, GetChests(type).boxList!.ActBox[0].boxValue);

        _player.Clock.Advance(TimeSpan.FromMinutes(1));
        // The clock is now exactly at the old end time, which already belongs to the new season:
        // it starts without a gap, and its count is 0.
        Assert.Equal(season.endTime, GetChests(type).startTime);
        Assert.Equal(0, GetChests(type).boxList!.ActBox[0].boxValue);
    }

    [Fact]
    public void Spending_diamonds_activates_a_monthly_card()
    {
        Spend(CardPrice - 1);
        Assert.Equal(0, GetCards().elfDay);
        Spend(1);
        // Reaching 1500 starts 30 days and uses up the card's own count, so that it is back at 0.
        Assert.Equal((30, 0), (GetCards().elfDay, GetCards().elfMoney));
        // The other monthly card costs more diamonds.
        Assert.Equal((0, CardPrice), (GetCards().angleDay, GetCards().angleMoney));

        // Diamonds spent while a card is active don't count toward the next one.
        Spend(1);
        // The additional diamond is counted only for the card that isn't active yet: 1500 + 1 =
        // 1501.
        Assert.Equal((0, CardPrice + 1), (GetCards().elfMoney, GetCards().angleMoney));
    }

    [Fact]
    public void Monthly_card_allows_sweeping_without_tickets()
    {
        int dungeon = CampaignRules.GetDungeons(new ConfigDataMgr()).First().DungeonID;
        // Three stars for the first node meet the condition for sweeping it, so the missing ticket
        // is the only thing left that can make the first attempt fail.
        _player.Edit(game => game.GetDungeonProgress(dungeon).Stars = [3]);
        Assert.Equal(RESULT.PAY_FAIL_ITEM, Sweep());
        Spend(CardPrice);
        Assert.Equal(RESULT.RESULT_SUCCESS, Sweep());

        RESULT Sweep()
        {
            var request = new GetPveFastReward { dungeonId = dungeon, nodeId = 1, times = 1 };
            return Send(new() { getPveFastReward = request }).getPveFastRewardReply!.result;
        }
    }

    [Fact]
    public void Monthly_card_sends_a_gift_for_each_day_until_it_expires()
    {
        const int diamondsPerDay = 5;
        Spend(CardPrice);
        GetCards();
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(29, GetCards().elfDay);
        // Two letters after one day: one for the day on which the card was activated, and one for
        // the day after. Each day has its own letter.
        Assert.Equal([diamondsPerDay, diamondsPerDay], GetGifts());

        // In the morning of its last day, the card is still active, but all gifts have been sent.
        _player.Clock.Advance(TimeSpan.FromDays(28.75));
        // 1 + 28.75 = 29.75 days have passed. The remaining quarter of a day is still shown as 1,
        // while all 30 gifts (150 diamonds) have been sent.
        Assert.Equal(1, GetCards().elfDay);
        Assert.Equal(30 * diamondsPerDay, GetGifts().Sum());

        // The client is notified when the card expires.
        _player.Clock.Advance(TimeSpan.FromDays(0.25));
        // The request has nothing to do with cards. The card status comes along in the same reply
        // because it has changed; without it, the test would fail here with a null reference.
        Assert.Equal(0, Send(new() { getVigorPoint = new() }).getActivityContractStatusReply!.elfDay);
        Assert.Equal(30 * diamondsPerDay, GetGifts().Sum());

        // Single throws if a gift contains more than one kind of item, so the sums above can't
        // hide an unexpected one.
        int[] GetGifts() => _player.Get<int[]>(game =>
            [.. game.Save.Letters.Where(mail => mail.Kind == "card-gift").Select(mail => mail.Items.Single().count)]);
    }

    [Fact]
    public void Five_Days_event_unlocks_one_day_at_a_time()
    {
        Assert.Equal([1, 0, 0, 0, 0], GetFiveDays().activityList.Select(day => day.unLock));
        _player.Clock.Advance(TimeSpan.FromDays(5));
        Assert.Equal([1, 1, 1, 1, 1], GetFiveDays().activityList.Select(day => day.unLock));
    }

    [Fact]
    public void Five_Day_Challenge_reward_can_only_be_claimed_once()
    {
        WinNode();
        Welfare task = GetFiveDays().activityList[0].activityList[0];
        // One victory counts as 1, although the event is reported with an amount of 5: this task
        // counts events and ignores the amount.
        Assert.Equal(1, task.progress);
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_NO_FINISH, ClaimTask());

        // These victories change the game without a client request, so the client can learn of
        // them only from a later reply.
        for (int i = 0; i < 4; i++) WinNode();
        // The next reply contains the new progress, but only once.
        Assert.Equal(5, GetPushedProgress());
        Assert.Null(GetPushedProgress());

        Assert.Equal(RESULT.RESULT_SUCCESS, ClaimTask());
        Assert.Equal(4, GetFiveDays().score);
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD, ClaimTask());

        void WinNode() => _player.Edit(game => game.Report(PlayerEvent.NodeWon, subject: 1, amount: 5));

        // Asks for something unrelated. Null means that the reply contained no data of the event,
        // which is what the second call expects.
        int? GetPushedProgress() => Send(new() { getActivityCheckInStatus = new() })
            .getNewbieActivityDataReply?.activityList[0].activityList[0].progress;

        RESULT ClaimTask() => Send(new() { getDaysActivityReward = new() { instanceId = task.instanceId } })
            .getDaysActivityRewardReply!.result;
    }

    [Fact]
    public void Five_Days_offer_adds_to_the_score_and_can_be_bought_once()
    {
        _player.Edit(game => game.Give(Diamonds, 1000));
        int offer = GetFiveDays().activityList[0].saleList[0].instanceId;
        Assert.Equal(1, Buy().score);
        Assert.NotEqual(RESULT.RESULT_SUCCESS, Buy().result);
        Assert.Equal(1, GetFiveDays().score);

        SetDaysSaleReply Buy() => Send(new() { setDaysSale = new() { instanceId = offer } }).setDaysSaleReply!;
    }

    [Fact]
    public void Five_Days_prize_can_be_claimed_once_at_the_end()
    {
        NewbieActivity firstDay = GetFiveDays().activityList[0];
        int[] claimed = [firstDay.activityList[0].instanceId, firstDay.saleList[0].instanceId];
        // Marks one task and one offer as taken without giving their rewards. The task is worth 4
        // points and the offer 1, which makes the score of 5.
        _player.Edit(game => game.Save.FirstDaysTaken.UnionWith(claimed));
        Assert.Equal(5, GetFiveDays().score);
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_NO_GETTIME, ClaimPrize());

        // With a score of 5, the player gets the prize for the next mark, which is 10.
        _player.Clock.Advance(TimeSpan.FromDays(5));
        ICollection<NewbieActivityIntegralConfig> marks = new ConfigDataMgr().NewbieActivityIntegralConfigs.Value![1]!.Values;
        string prize = marks.First(mark => mark.Integral == 10).Award;
        // Compares the items that the player really received with the text in the configuration,
        // not just the result of the request.
        Assert.Equal(prize, _player.SendAndGetChanges(new() { getNewbieActivityReward = new() }));
        Assert.Equal(RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD, ClaimPrize());

        // A prize that the player has claimed isn't sent by mail as well.
        _player.Clock.Advance(TimeSpan.FromDays(30));
        GetFiveDays();
        // Makes sure that the event has been closed. Otherwise, the next check would also pass if
        // the mail simply hadn't been due yet.
        Assert.True(_player.Get(game => game.Save.AreFirstDaysOver));
        Assert.DoesNotContain("challenge-prize", _player.Get(game => game.Save.Letters).Select(mail => mail.Kind));

        RESULT ClaimPrize() => Send(new() { getNewbieActivityReward = new() }).getNewbieActivityRewardReply!.result;
    }

    private ServerMessage Send(ClientMessage request) => _player.Send(request);

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    /// <summary>
    /// Gives the player exactly what is then paid, so the payment can't fail for lack of diamonds,
    /// and the balance is the same afterwards. Only the count of spent diamonds grows.
    /// </summary>
    private void Spend(int diamonds) => _player.Edit(game =>
    {
        game.Give(Diamonds, diamonds);
        game.Pay(Diamonds, diamonds);
    });

    private GetActivityDiamondStatusReply GetChests(ACT_BOX_TYPE type) =>
        Send(new() { getActivityDiamondStatus = new() { boxType = type } }).getActivityDiamondStatusReply!;

    private RESULT OpenRoyalChest(int chest)
    {
        var request = new GetActivityDiamondReward { boxType = ACT_BOX_TYPE.KINGS_BOX, boxId = chest };
        return Send(new() { getActivityDiamondReward = request }).getActivityDiamondRewardReply!.result;
    }

    private GetActivityContractStatusReply GetCards() =>
        Send(new() { getActivityContractStatus = new() }).getActivityContractStatusReply!;

    private GetNewbieActivityDataReply GetFiveDays() =>
        Send(new() { getNewbieActivityData = new() }).getNewbieActivityDataReply!;
}
