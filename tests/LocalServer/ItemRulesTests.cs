using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class ItemRulesTests : IDisposable
{
    private const CURRENCY_TYPE Money = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
    private const int Book = 1101, Drink = 1121, Purse = 1301;

    private readonly ServerGame _player = new();

    public ItemRulesTests() => _player.Edit(game =>
    {
        game.Save.Items.Clear();
        foreach (int item in (int[])[Book, Drink, Purse]) game.GiveItem(item, 3);
    });

    public void Dispose() => _player.Dispose();

    [Theory]
    [InlineData(Purse, 2, RESULT.RESULT_SUCCESS, 10_000, 1)]
    [InlineData(Purse, 3, RESULT.RESULT_SUCCESS, 15_000, 0)]
    [InlineData(Purse, 4, RESULT.PAY_FAIL_ITEM, 0, 3)]
    [InlineData(Purse, 0, RESULT.PAY_FAIL_ITEM, 0, 3)]
    [InlineData(Purse, -1, RESULT.PAY_FAIL_ITEM, 0, 3)]
    [InlineData(Book, 1, RESULT.FAIL_ITEM_EMPTY, 0, 3)]
    public void Using_an_item_gives_its_contents(int item, int count, RESULT result, int gain, int left)
    {
        int before = Amount(Money);
        var request = new UseItem { itemId = Stack(item), itemNum = count };
        ServerMessage answer = _player.Send(new ClientMessage { useItem = request });
        Assert.Equal(result, answer.useItemReply!.result);
        Assert.Equal(gain == 0 ? [] : [gain], answer.useItemReply.item.Select(gained => gained.count));
        Assert.Equal(before + gain, Amount(Money));
        Assert.Equal(left, Held(item));
        if (gain > 0) Assert.Equal(left, Assert.Single(answer.updateItemReply!.itemList!.item).count);
    }

    [Fact]
    public void Every_usable_item_gives_what_the_reply_lists()
    {
        const int change = 1008; // Opens the hero screen instead.
        _player.Edit(game => game.Save.User.level = 60);
        foreach (ItemListConfig item in new ConfigDataMgr().ItemListConfigs.Value!.Values)
        {
            if (item.IsUsed != 1 || item.ItemID == change) continue;
            _player.Edit(game => game.GiveItem(item.ItemID, 1));
            string gained = _player.SendAndGetChanges(
                new() { useItem = new() { itemId = Stack(item.ItemID), itemNum = 1 } }, out ServerMessage answer);
            List<Item> seen = answer.useItemReply!.item;
            Assert.NotEmpty(seen);
            Assert.Equal(gained, ServerGame.FormatItems(
                [new(item.ItemID, -1), .. seen.Select(gain => new IntInt(gain.configId, gain.count))]));
        }
    }

    [Theory]
    [InlineData(Book, 3, RESULT.RESULT_SUCCESS, 30)]
    [InlineData(Book, 4, RESULT.PAY_FAIL_ITEM, 0)]
    [InlineData(Drink, 1, RESULT.FAIL_ITEM_EMPTY, 0)]
    public void Items_with_a_price_can_be_sold(int item, int count, RESULT result, int gain)
    {
        int before = Amount(Money);
        var request = new SellItem { itemId = Stack(item), itemNum = count };
        Assert.Equal(result, _player.Send(new ClientMessage { sellItem = request }).sellItemReply!.result);
        Assert.Equal(before + gain, Amount(Money));
    }

    [Fact]
    public void Vigor_and_coins_cannot_exceed_their_limits()
    {
        _player.Edit(game =>
        {
            game.Give(Vigor, 980 - game.Amount(Vigor));
            game.Give(Money, int.MaxValue);
        });
        var request = new UseItem { itemId = Stack(Drink), itemNum = 1 };
        Assert.Equal(RESULT.ADD_FAIL_VIGOR_MAX, _player.Send(new ClientMessage { useItem = request }).useItemReply!.result);
        Assert.Equal((980, 3, int.MaxValue), (Amount(Vigor), Held(Drink), Amount(Money)));
    }

    [Fact]
    public void Experience_levels_up_the_player_and_gives_rewards()
    {
        int diamonds = Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND);
        int levels = 0;
        _player.Edit(game =>
        {
            int needed = game.Config.PlayerLevelUpConfigs.Value![3]!.TotalExp;
            game.Give(CURRENCY_TYPE.CURRENCY_TYPE_EXP, needed + 1);
            levels = game.Save.User.level;
        });
        Assert.Equal(3, levels);
        Assert.Equal(1, Amount(CURRENCY_TYPE.CURRENCY_TYPE_EXP));
        Assert.True(Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND) > diamonds);
    }

    [Fact]
    public void Vigor_regenerates_again_when_a_vip_level_raises_its_cap()
    {
        int full = Amount(Vigor);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal((full, 0), (Amount(Vigor), _player.Get(game => game.GetSecondsToNextPoint(Regeneration.Vigor))));

        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, 100));
        Assert.Equal(
            RESULT.RESULT_SUCCESS, _player.Send(new ClientMessage { getVigorPoint = new() }).getVigorPointReply!.result);
        _player.Clock.Advance(TimeSpan.FromMinutes(20));
        Assert.Equal(full + 2, Amount(Vigor));

        _player.Clock.Advance(TimeSpan.FromDays(-30)); // The computer's clock is set back.
        Assert.Equal(full + 2, Amount(Vigor));
        // Checking the amount doesn't restart the countdown.
        _player.Clock.Advance(TimeSpan.FromMinutes(6));
        Assert.Equal((full + 2, 4 * 60), (Amount(Vigor), _player.Get(game => game.GetSecondsToNextPoint(Regeneration.Vigor))));
        _player.Clock.Advance(TimeSpan.FromMinutes(4));
        Assert.Equal(full + 3, Amount(Vigor));
    }

    [Fact]
    public void Vigor_gets_more_expensive_until_the_daily_limit_is_reached()
    {
        var prices = new List<int>();
        RESULT result = RESULT.RESULT_SUCCESS;
        Assert.Equal(RESULT.ADD_FAIL_VIGOR_MAX, _player.Send(new ClientMessage { easyBuy = new() }).easyBuyReply!.result);
        const int secondLevel = 500;
        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, secondLevel));
        while (result == RESULT.RESULT_SUCCESS)
        {
            _player.Edit(game =>
            {
                game.Pay(Vigor, game.Amount(Vigor));
                game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000);
            });
            int before = Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND);
            result = _player.Send(new ClientMessage { easyBuy = new() }).easyBuyReply!.result;
            prices.Add(before - Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND));
        }
        Assert.Equal(RESULT.FAIL_MAX_BUY, result);
        Assert.Equal([20, 20, 20, 40, 0], prices);

        _player.Clock.Advance(TimeSpan.FromDays(1));
        _player.Edit(game => game.Pay(Vigor, game.Amount(Vigor)));
        Assert.Equal(1, _player.Send(new ClientMessage { easyBuy = new() }).easyBuyReply!.buyNum);
    }

    private int Stack(int item) => _player.Get(game => game.Save.Items.Find(held => held.configId == item)!.instanceId);
    private int Held(int item) => _player.Get(game => game.ItemCount(item));
    private int Amount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));
}
