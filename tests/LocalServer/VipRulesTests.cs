/*
 * Checks how VIP points are earned and what the VIP levels unlock. Each test starts with a new
 * player who gets 100,000 diamonds for purchases. LogIn sends the request that grants the daily
 * points, so tests that span several days move the clock first and then log in again. GivePoints
 * skips the logins where only the level matters.
 */
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class VipRulesTests : IDisposable
{
    private readonly ServerGame _player = new();

    public VipRulesTests() => _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 100_000));

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Logging_in_on_consecutive_days_gives_more_vip_points_each_day()
    {
        // The first day gives 60 points and a second login on that day gives none. The next day
        // adds 70, which makes 130.
        Assert.Equal((1, 60), LogInAndGetPoints());
        Assert.Equal((1, 60), LogInAndGetPoints());
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal((2, 130), LogInAndGetPoints());

        // Setting the clock back doesn't start a new day. After a missed day, the count of consecutive days starts again.
        _player.Clock.Advance(TimeSpan.FromDays(-1));
        Assert.Equal((2, 130), LogInAndGetPoints());
        _player.Clock.Advance(TimeSpan.FromDays(3));
        // The clock went forward by one day, back by one and forward by three, so it is now day 4
        // and day 3 was missed. The streak restarts at 1 with 60 points: 130 + 60 = 190.
        Assert.Equal((1, 190), LogInAndGetPoints());

        (int Days, int Points) LogInAndGetPoints()
        {
            SetVipInfoReply reply = LogIn();
            return (reply.loginDay, reply.vipExp);
        }
    }

    [Fact]
    public void Vip_coin_can_be_bought_and_used_in_one_step()
    {
        const int vipCoin = 1401;
        LogIn();
        // A count of 0 means that the coin is bought with diamonds and used at once. The login
        // gave 60 points and the coin adds 50, so 110 are enough for level 1.
        SetVipExpReply reply = _player.Send(new() { setVipExp = new() { configId = vipCoin, count = 0 } }).setVipExpReply!;
        Assert.Equal((1, 110, 1), (reply.vipLevel, reply.vipExp, reply.isLevelup));

        // A count of 1 uses a coin that the player already owns. The bought one is used up, so
        // this fails.
        reply = _player.Send(new() { setVipExp = new() { configId = vipCoin, count = 1 } }).setVipExpReply!;
        Assert.Equal(PAY_FAIL_ITEM, reply.result);
    }

    /// <summary>
    /// The two counts cover buying a medal and using the owned one. In both cases, the empty list
    /// of changes proves that neither diamonds nor the medal were taken.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Vip_items_are_not_wasted_after_the_highest_level_is_reached(int count)
    {
        const int vipMedal = 1402;
        LogIn();
        _player.Edit(game => game.GiveItem(vipMedal, 1));
        // The last entry of the table must be the highest level, as its total is given to reach
        // it.
        GivePoints(new ConfigDataMgr().VipPrivilegeConfigs.Value!.Values.Last().TotalExp);
        string changes = _player.SendAndGetChanges(
            new() { setVipExp = new() { configId = vipMedal, count = count } }, out ServerMessage reply);
        Assert.Equal((UP_FAIL_IVMAX, ""), (reply.setVipExpReply!.result, changes));

        // The same is true if they're used from the bag.
        int medalId = _player.Get(game => game.Save.Items.Find(item => item.configId == vipMedal)!.instanceId);
        // Items in the bag are used by their instanceId, not by the configId that setVipExp takes.
        changes = _player.SendAndGetChanges(new() { useItem = new() { itemId = medalId, itemNum = 1 } }, out reply);
        Assert.Equal((UP_FAIL_IVMAX, ""), (reply.useItemReply!.result, changes));
    }

    [Fact]
    public void Daily_vip_chest_of_the_current_level_can_be_claimed_once_a_day()
    {
        LogIn();
        // The 60 points of the first login aren't enough for level 1. With 50 more, the player has
        // 110.
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, ClaimDailyChest(1));
        GivePoints(50);
        Assert.Equal(RESULT_SUCCESS, ClaimDailyChest(1));
        Assert.Equal(VIP_FAIL_GIFT, ClaimDailyChest(1));
        // A chest above the player's level is refused, just like the lower one after the next
        // level is reached.
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, ClaimDailyChest(2));

        _player.Clock.Advance(TimeSpan.FromDays(1));
        LogIn();
        Assert.Equal(RESULT_SUCCESS, ClaimDailyChest(1));

        // On the next day, only the chest of the new level is available.
        GivePoints(500);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        LogIn();
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, ClaimDailyChest(1));
        Assert.Equal(RESULT_SUCCESS, ClaimDailyChest(2));
    }

    [Fact]
    public void Paid_chest_of_each_vip_level_can_only_be_bought_once()
    {
        GivePoints(100);
        int diamonds = GetDiamonds();
        Assert.Equal(RESULT_SUCCESS, BuyChest(1));
        Assert.Equal(VIP_FAIL_GIFT, BuyChest(1));
        int price = new ConfigDataMgr().GetVIPLevelConfigByLevel(1)!.PayBoxPrice;
        // Exactly one price was paid, so the refused second purchase cost nothing.
        Assert.Equal(diamonds - price, GetDiamonds());

        _player.Clock.Advance(TimeSpan.FromDays(1));
        LogIn();
        // Unlike the daily chest, this one doesn't become available again on a new day.
        Assert.Equal(VIP_FAIL_GIFT, BuyChest(1));
    }

    private SetVipInfoReply LogIn() => _player.Send(new() { setVipInfo = new() }).setVipInfoReply!;

    private void GivePoints(int points) => _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, points));

    private RESULT ClaimDailyChest(int level) =>
        _player.Send(new() { getVipDailyGift = new() { vipLevel = level } }).getVipDailyGiftReply!.result;

    private RESULT BuyChest(int level) =>
        _player.Send(new() { getVipLevelGift = new() { vipLevel = level } }).getVipLevelGiftReply!.result;

    private int GetDiamonds() => _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND));
}
