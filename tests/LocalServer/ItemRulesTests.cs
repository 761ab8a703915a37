/*
 * Checks the rules for using and selling items and for gaining, spending and regenerating
 * currencies. The tests change the player directly with Edit, send requests as a client would, and
 * compare both the reply and the resulting amounts. Time passes only when a test advances the
 * player's clock, so regeneration and daily limits can be checked exactly. Private helpers wrap
 * the requests and look up the instance ids these need.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Tests;

public sealed class ItemRulesTests : IDisposable
{
    private const int Book = 1101, Drink = 1121, Purse = 1301;

    private readonly ServerGame _player = new();

    /// <summary>
    /// Clearing the items first gives exactly 3 of each kind, which the expected counts in the
    /// tests rely on.
    /// </summary>
    public ItemRulesTests() => _player.Edit(game =>
    {
        game.Save.Items.Clear();
        foreach (int item in (int[])[Book, Drink, Purse]) game.GiveItem(item, 3);
    });

    public void Dispose() => _player.Dispose();

    /// <summary>
    /// A purse holds 5,000 coins, so using 2 of 3 gives 10,000 and leaves 1. Asking for 4, 0 or -1
    /// is refused as a whole, and no purse is lost. A book is owned but has nothing to give, which
    /// is a different error.
    /// </summary>
    [Theory]
    [InlineData(Purse, 2, RESULT.RESULT_SUCCESS, 10_000, 1)]
    [InlineData(Purse, 3, RESULT.RESULT_SUCCESS, 15_000, 0)]
    [InlineData(Purse, 4, RESULT.PAY_FAIL_ITEM, 0, 3)]
    [InlineData(Purse, 0, RESULT.PAY_FAIL_ITEM, 0, 3)]
    [InlineData(Purse, -1, RESULT.PAY_FAIL_ITEM, 0, 3)]
    [InlineData(Book, 1, RESULT.FAIL_ITEM_EMPTY, 0, 3)]
    public void Using_an_item_gives_its_contents(int item, int count, RESULT expectedResult, int gain, int expectedCount)
    {
        int before = GetAmount(CURRENCY_TYPE_MONEY);
        ServerMessage reply = UseItem(item, count);

        Assert.Equal(expectedResult, reply.useItemReply!.result);
        // The gains of several purses are added up into one entry; after a refusal the list is
        // empty.
        Assert.Equal(gain == 0 ? [] : [gain], reply.useItemReply.item.Select(gained => gained.count));
        Assert.Equal(before + gain, GetAmount(CURRENCY_TYPE_MONEY));
        Assert.Equal(expectedCount, GetItemCount(item));
        // The client learns the new count from the same reply, even when it has dropped to 0.
        if (gain > 0) Assert.Equal(expectedCount, Assert.Single(reply.updateItemReply!.itemList!.item).count);
    }

    [Fact]
    public void Every_usable_item_gives_exactly_what_is_listed_in_the_reply()
    {
        const int runeOfChange = 1008; // Using this item only opens the hero screen.
        _player.Edit(game => game.Save.User.level = 60);
        foreach (ItemListConfig item in new ConfigDataMgr().ItemListConfigs.Value!.Values)
        {
            if (item.IsUsed != 1 || item.ItemID == runeOfChange) continue;

            // The item is given before the changes are measured, so its use shows up as -1 in
            // them.
            _player.Edit(game => game.GiveItem(item.ItemID, 1));
            var request = new UseItem { itemId = GetInstanceId(item.ItemID), itemNum = 1 };
            string changes = _player.SendAndGetChanges(new() { useItem = request }, out ServerMessage reply);

            List<Item> listed = reply.useItemReply!.item;
            Assert.NotEmpty(listed);
            IEnumerable<IntInt> expected = listed.Select(gain => new IntInt(gain.configId, gain.count));
            // Any gain that is missing from the reply, or listed but not given, makes the two
            // strings differ.
            Assert.Equal(ServerGame.FormatItems([new(item.ItemID, -1), .. expected]), changes);
        }
    }

    /// <summary>
    /// A book sells for 10, so 3 bring 30. Selling 4 of 3 fails without a partial sale, and a drink
    /// can't be sold.
    /// </summary>
    [Theory]
    [InlineData(Book, 3, RESULT.RESULT_SUCCESS, 30)]
    [InlineData(Book, 4, RESULT.PAY_FAIL_ITEM, 0)]
    [InlineData(Drink, 1, RESULT.FAIL_ITEM_EMPTY, 0)]
    public void Items_with_a_price_can_be_sold(int item, int count, RESULT expectedResult, int gain)
    {
        int before = GetAmount(CURRENCY_TYPE_MONEY);
        var request = new SellItem { itemId = GetInstanceId(item), itemNum = count };
        Assert.Equal(expectedResult, _player.Send(new ClientMessage { sellItem = request }).sellItemReply!.result);
        Assert.Equal(before + gain, GetAmount(CURRENCY_TYPE_MONEY));
    }

    [Fact]
    public void Drinks_cannot_be_used_if_vigor_would_exceed_its_maximum()
    {
        const int almostFull = 980;
        // Giving the difference sets vigor to exactly 980, whatever the player started with.
        _player.Edit(game => game.Give(CURRENCY_TYPE_VIGOR, almostFull - game.Amount(CURRENCY_TYPE_VIGOR)));
        Assert.Equal(RESULT.ADD_FAIL_VIGOR_MAX, UseItem(Drink, 1).useItemReply!.result);
        // The refusal must cost nothing: neither the vigor nor the number of drinks may change.
        Assert.Equal((almostFull, 3), (GetAmount(CURRENCY_TYPE_VIGOR), GetItemCount(Drink)));
    }

    [Fact]
    public void Currencies_cannot_overflow()
    {
        // Added to an existing balance, this would wrap to a negative number in plain int
        // arithmetic; the amount has to stop at int.MaxValue instead.
        _player.Edit(game => game.Give(CURRENCY_TYPE_MONEY, int.MaxValue));
        Assert.Equal(int.MaxValue, GetAmount(CURRENCY_TYPE_MONEY));
    }

    [Fact]
    public void Experience_levels_up_the_player_and_gives_rewards()
    {
        int diamonds = GetAmount(CURRENCY_TYPE_DIAMOND);
        _player.Edit(game =>
        {
            // TotalExp is used up by reaching level 3, so of the one extra point exactly 1 remains
            // as experience.
            int expForLevel3 = game.Config.PlayerLevelUpConfigs.Value![3]!.TotalExp;
            game.Give(CURRENCY_TYPE_EXP, expForLevel3 + 1);
        });
        Assert.Equal((3, 1), (_player.Get(game => game.Save.User.level), GetAmount(CURRENCY_TYPE_EXP)));
        Assert.True(GetAmount(CURRENCY_TYPE_DIAMOND) > diamonds, "There were no diamonds for the new levels");
    }

    [Fact]
    public void Vigor_regenerates_again_when_a_vip_level_raises_its_cap()
    {
        // A new player starts at the cap, so the hour below adds nothing and no countdown is
        // running.
        int cap = GetAmount(CURRENCY_TYPE_VIGOR);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal((cap, 0), (GetAmount(CURRENCY_TYPE_VIGOR), GetSecondsToNextVigor()));

        _player.Edit(game => game.Give(CURRENCY_TYPE_VIP_EXP, 100));
        Assert.Equal(
            RESULT.RESULT_SUCCESS, _player.Send(new ClientMessage { getVigorPoint = new() }).getVigorPointReply!.result);
        _player.Clock.Advance(TimeSpan.FromMinutes(20));
        // One point takes 10 minutes, so 20 minutes give 2. The hour spent at the old cap must not
        // be counted.
        Assert.Equal(cap + 2, GetAmount(CURRENCY_TYPE_VIGOR));
    }

    [Fact]
    public void Vigor_regenerates_again_after_a_fast_clock_is_corrected()
    {
        // Vigor has to be below its cap, as it doesn't regenerate otherwise.
        _player.Edit(game => game.Pay(CURRENCY_TYPE_VIGOR, 10));
        int vigor = GetAmount(CURRENCY_TYPE_VIGOR);
        // After the clock jumps back, the last regeneration lies 30 days in the future. The
        // countdown must start again from the corrected time instead of waiting until then.
        _player.Clock.Advance(TimeSpan.FromDays(-30));
        Assert.Equal(vigor, GetAmount(CURRENCY_TYPE_VIGOR));

        // Checking the amount doesn't restart the countdown.
        _player.Clock.Advance(TimeSpan.FromMinutes(6));
        // 6 of the 10 minutes have passed, so 4 * 60 = 240 seconds remain.
        Assert.Equal((vigor, 4 * 60), (GetAmount(CURRENCY_TYPE_VIGOR), GetSecondsToNextVigor()));
        _player.Clock.Advance(TimeSpan.FromMinutes(4));
        Assert.Equal(vigor + 1, GetAmount(CURRENCY_TYPE_VIGOR));
    }

    /// <summary>
    /// Relies on a new player having full vigor.
    /// </summary>
    [Fact]
    public void Vigor_cannot_be_bought_when_it_is_full() => Assert.Equal(RESULT.ADD_FAIL_VIGOR_MAX, BuyVigor().result);

    [Fact]
    public void Vigor_gets_more_expensive_until_the_daily_limit_is_reached()
    {
        const int vipLevel2 = 500;
        _player.Edit(game =>
        {
            game.Give(CURRENCY_TYPE_VIP_EXP, vipLevel2);
            game.Give(CURRENCY_TYPE_DIAMOND, 10_000);
        });
        // At this VIP level four purchases are allowed per day: three for 20 diamonds and one for
        // 40.
        foreach (int expectedPrice in (int[])[20, 20, 20, 40])
        {
            // Purchases are refused while vigor is full, so it is emptied before each one.
            UseUpVigor();
            int diamonds = GetAmount(CURRENCY_TYPE_DIAMOND);
            Assert.Equal(RESULT.RESULT_SUCCESS, BuyVigor().result);
            Assert.Equal(expectedPrice, diamonds - GetAmount(CURRENCY_TYPE_DIAMOND));
        }

        // Without this, the refusal could come from full vigor instead of the daily limit.
        UseUpVigor();
        int diamondsLeft = GetAmount(CURRENCY_TYPE_DIAMOND);
        Assert.Equal(RESULT.FAIL_MAX_BUY, BuyVigor().result);
        Assert.Equal(diamondsLeft, GetAmount(CURRENCY_TYPE_DIAMOND));

        _player.Clock.Advance(TimeSpan.FromDays(1));
        UseUpVigor();
        // A count of 1 shows that the purchases of the previous day are no longer included.
        Assert.Equal(1, BuyVigor().buyNum);

        void UseUpVigor() => _player.Edit(game => game.Pay(CURRENCY_TYPE_VIGOR, game.Amount(CURRENCY_TYPE_VIGOR)));
    }

    private ServerMessage UseItem(int item, int count) =>
        _player.Send(new ClientMessage { useItem = new() { itemId = GetInstanceId(item), itemNum = count } });

    private EasyBuyReply BuyVigor() => _player.Send(new ClientMessage { easyBuy = new() }).easyBuyReply!;

    private int GetSecondsToNextVigor() => _player.Get(game => game.GetSecondsToNextPoint(Regeneration.Vigor));

    /// <summary>
    /// Requests refer to an owned stack by its instance id, not by the config id used in the
    /// tables. The player must own the item, or Find returns null and this throws.
    /// </summary>
    private int GetInstanceId(int item) =>
        _player.Get(game => game.Save.Items.Find(owned => owned.configId == item)!.instanceId);

    private int GetItemCount(int item) => _player.Get(game => game.GetItemCount(item));

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));
}
