using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class ShopRulesTests : IDisposable
{
    private const int General = 0, Arena = 1, Vip = 3, VipCoin = 1401;

    private readonly ServerGame _player = new();

    public ShopRulesTests() => _player.Edit(game =>
    {
        game.Give(CURRENCY_TYPE_DIAMOND, 100_000);
        game.Give(CURRENCY_TYPE_PVP_MONEY, 1000);
    });

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Offers_stay_until_the_end_of_the_day_or_until_the_player_pays_for_new_ones()
    {
        ShopItemList tickets = Shelf(Arena).ShopItemList[3];
        Assert.Equal(SHOP_FAIL_BUYITEM_NUM, Buy(Arena, tickets, tickets.maxBuyNum + 1));
        Assert.Equal(SHOP_FAIL_BUYITEM_NUM, Buy(Arena, tickets, -1));
        Assert.Equal(RESULT_SUCCESS, Buy(Arena, tickets, 2));
        Assert.Equal(1000 - 2 * tickets.PayNum, Amount(CURRENCY_TYPE_PVP_MONEY));
        Assert.Equal(tickets.maxBuyNum - 2, Shelf(Arena).ShopItemList[3].maxBuyNum);

        ShopGroupList renewed = Reset(Arena).shopGroupList.Single();
        Assert.Equal((tickets.maxBuyNum, 1), (renewed.ShopItemList[3].maxBuyNum, renewed.refreshCount));
        int before = Amount(CURRENCY_TYPE_PVP_MONEY);
        Reset(Arena);
        Assert.Equal(before - 40, Amount(CURRENCY_TYPE_PVP_MONEY));
        Assert.NotEqual(RESULT_SUCCESS, Reset(General).result);

        _player.Clock.Advance(TimeSpan.FromSeconds(renewed.refreshTime - _player.Clock.Now));
        Assert.Equal(SHOP_FAIL_BUYITEM_TIMEOUT, Buy(Arena, renewed.ShopItemList[3], 1));
        Assert.Equal(0, Shelf(Arena).refreshCount);
    }

    [Fact]
    public void Every_offer_costs_the_price_that_is_shown()
    {
        _player.Edit(game =>
        {
            game.SimulateProgress(120);
            game.Save.Arena.Cups = 5000;
            game.Give(CURRENCY_TYPE_VIP_EXP, 1_000_000);
        });
        foreach (int tab in new ConfigDataMgr().ShopInfoConfigs.Value!.Keys)
            foreach (ShopItemList offer in Shelf(tab).ShopItemList)
            {
                // The tag shows the discount.
                Assert.Equal((long)CityUtil.GetFirstIntInt(offer.cost).m_Value * offer.off / 10000, offer.PayNum);
                Assert.Equal(
                    (tab, ServerGame.FormatItems([new(offer.PayId, -offer.PayNum), new(offer.itemId, offer.itemNum)])),
                    (tab, _player.SendAndGetChanges(
                        new() { buyItem = new() { shopId = tab + 1, itemSort = offer.itemSort, itemNum = 1 } })));
            }
    }

    [Fact]
    public void Every_tenth_draw_gives_a_special_card()
    {
        var config = new ConfigDataMgr();
        LuckyDrawConfig pool = config.LuckyDrawConfigs.Value![LuckyPool.Soldiers]!.Values.First();
        int[] great = [.. config.GetCommonItemOutputListByID(int.Parse(pool.SpecialOutput)).Values
            .Select(row => CityUtil.GetIntIntInt(row.ItemNumber)[0].m_Key1)];
        for (int draw = 1; draw <= 20; draw++)
        {
            LuckyDrawReply drawn =
                _player.Send(new() { luckyDraw = new() { type = LuckyPool.Soldiers, num = 1 } }).luckyDrawReply!;
            Assert.Equal(10 - draw % 10, drawn.luckyDraw!.num);
            if (draw % 10 == 0) Assert.Contains(drawn.itemList.Single().configId, great);
        }
    }

    [Fact]
    public void First_hero_drawn_is_always_a_new_one() => _player.Edit(game =>
    {
        LuckyDrawConfig pool = game.Config.LuckyDrawConfigs.Value![LuckyPool.Heroes]!.Values.First();
        int[] heroes = [.. game.Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero).Select(role => role.RoleID)];
        foreach (int known in heroes.SkipLast(1).Where(hero => !game.HasHero(hero))) game.GiveHero(known);
        Assert.Equal(heroes[^1], new PoolState().DrawCard(game, pool).m_Key);
    });

    [Fact]
    public void Weekly_pool_changes_when_its_countdown_ends()
    {
        Common.LuckyDraw first = Pool();
        _player.Clock.Advance(TimeSpan.FromSeconds(first.specialCardCd - 1));
        Assert.Equal((first.sort, 1), (Pool().sort, Pool().specialCardCd));
        _player.Clock.Advance(TimeSpan.FromSeconds(1));
        Assert.NotEqual(first.sort, Pool().sort);

        Common.LuckyDraw Pool() => _player.Send(new() { getLuckyDrawInfo = new() }).getLuckyDrawInfoReply!.luckyDraw
            .Find(pool => pool.type == LuckyPool.Weekly)!;
    }

    [Fact]
    public void Items_that_link_to_the_shop_are_always_for_sale()
    {
        var config = new ConfigDataMgr();
        int[] wanted = [.. Enum.GetValues<EMPanelPropItemType>().SelectMany(panel => config.GetItemListByType((int)panel))
            .Where(item => item.Output.Split('|').Contains($"{(int)JumpType.Shop};{General};0")).Select(item => item.ItemID)];
        Assert.NotEmpty(wanted);
        Assert.Empty(wanted.Except(Shelf(General).ShopItemList.Select(offer => offer.itemId)));
    }

    [Fact]
    public void Shop_and_free_draws_work_after_a_fast_clock_is_corrected()
    {
        _player.Clock.Advance(TimeSpan.FromDays(400));
        Shelf(Arena);
        Assert.Equal([RESULT_SUCCESS, RESULT_FAIL_TIMES], [Draw(), Draw()]);
        _player.Clock.Advance(TimeSpan.FromDays(-400));
        Assert.InRange(Shelf(Arena).refreshTime - _player.Clock.Now, 1, GameSession.SecondsPerDay);
        Assert.Equal([RESULT_SUCCESS, RESULT_FAIL_TIMES], [Draw(), Draw()]);
        // The next draw is free after two days.
        _player.Clock.Advance(TimeSpan.FromDays(2) - TimeSpan.FromSeconds(1));
        Assert.Equal(RESULT_FAIL_TIMES, Draw());
        _player.Clock.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal(RESULT_SUCCESS, Draw());

        RESULT Draw() => _player.Send(new()
        {
            luckyDraw = new() { type = LuckyPool.Heroes, num = 1, is_free = LUCKY_DRAW_IS_FREE.FREE },
        }).luckyDrawReply!.result;
    }

    [Fact]
    public void Locked_or_unaffordable_offers_cannot_be_bought()
    {
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, Buy(Vip, Shelf(Vip).ShopItemList[0], 1));
        Assert.Equal(SHOP_FAIL_BUYITEM_PVPLEVEL, Buy(Arena, Shelf(Arena).ShopItemList.First(offer => offer.pvpLevel > 1), 1));
        // This offer is random and may be cheap, so leave almost no money.
        _player.Edit(game => game.Pay([new IntInt((int)CURRENCY_TYPE_PVP_MONEY, 999)]));
        ShopItemList dear = Shelf(Arena).ShopItemList[5];
        Assert.Equal(SHOP_FAIL_BUYITEM_PAY, Buy(Arena, dear, 2));
        Assert.Equal(1, Amount(CURRENCY_TYPE_PVP_MONEY));
    }

    [Theory]
    [InlineData(2, 3, 4, RESULT_SUCCESS)]
    [InlineData(1, 3, 4, VIP_FAIL_LEVEL_NO_ENOUGH)]
    [InlineData(2, 2, 4, SHOP_FAIL_BUYITEM_PVPLEVEL)]
    [InlineData(2, 3, 3, SHOP_FAIL_BUYITEM_BUILDING)]
    public void Offer_requires_a_vip_level_an_arena_grade_and_a_building(int vip, int league, int hall, RESULT expected)
    {
        var offer = new ShopItemList { vipLevel = 2, pvpLevel = 3, building = $"{(int)EMBuildingType.AllianceHall};4" };
        Assert.Equal(
            expected, ShopLock.GetLockReason(
                offer, vip, league, building => building == (int)EMBuildingType.AllianceHall ? hall : 0));
    }

    [Fact]
    public void Logging_in_on_consecutive_days_gives_more_and_more_vip_points()
    {
        Assert.Equal((1, 60), Visit());
        Assert.Equal((1, 60), Visit());
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal((2, 130), Visit());
        _player.Clock.Advance(TimeSpan.FromDays(-1));
        Assert.Equal((2, 130), Visit());
        _player.Clock.Advance(TimeSpan.FromDays(3));
        Assert.Equal((1, 190), Visit());

        (int, int) Visit() => _player.Send(
            new() { setVipInfo = new() }).setVipInfoReply is { } reply ? (reply.loginDay, reply.vipExp) : default;
    }

    [Fact]
    public void Each_vip_level_has_a_daily_chest_and_one_for_sale()
    {
        _player.Send(new() { setVipInfo = new() });
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, Daily(1));
        SetVipExpReply bought = _player.Send(new() { setVipExp = new() { configId = VipCoin, count = 0 } }).setVipExpReply!;
        Assert.Equal((1, 110, 1), (bought.vipLevel, bought.vipExp, bought.isLevelup));
        Assert.Equal(
            PAY_FAIL_ITEM, _player.Send(new() { setVipExp = new() { configId = VipCoin, count = 1 } }).setVipExpReply!.result);

        Assert.Equal([RESULT_SUCCESS, VIP_FAIL_GIFT, VIP_FAIL_LEVEL_NO_ENOUGH], [Daily(1), Daily(1), Daily(2)]);
        int diamonds = Amount(CURRENCY_TYPE_DIAMOND);
        Assert.Equal([RESULT_SUCCESS, VIP_FAIL_GIFT], [Premium(1), Premium(1)]);
        Assert.Equal(
            diamonds - _player.Get(game => game.Config.GetVIPLevelConfigByLevel(1)!.PayBoxPrice), Amount(CURRENCY_TYPE_DIAMOND));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        _player.Send(new() { setVipInfo = new() });
        Assert.Equal([RESULT_SUCCESS, VIP_FAIL_GIFT], [Daily(1), Premium(1)]);

        // On the next day, only the chest of the new level is available.
        _player.Edit(game => game.Give(CURRENCY_TYPE_VIP_EXP, 500));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        _player.Send(new() { setVipInfo = new() });
        Assert.Equal([VIP_FAIL_LEVEL_NO_ENOUGH, RESULT_SUCCESS], [Daily(1), Daily(2)]);
    }

    private ShopGroupList Shelf(int tab) =>
        _player.Send(new() { getShopGroupInfo = new() { groupId = tab } }).getShopGroupInfoReply!.shopGroupList.Single();

    private ResetShopGroupInfoReply Reset(int tab) =>
        _player.Send(new() { resetShopGroupInfo = new() { groupId = tab } }).resetShopGroupInfoReply!;

    private RESULT Buy(int tab, ShopItemList offer, int count) => _player.Send(new()
    {
        buyItem = new() { shopId = tab + 1, itemSort = offer.itemSort, itemNum = count, costType = offer.PayId },
    }).buyItemReply!.result;

    private RESULT Daily(int level) =>
        _player.Send(new() { getVipDailyGift = new() { vipLevel = level } }).getVipDailyGiftReply!.result;

    private RESULT Premium(int level) =>
        _player.Send(new() { getVipLevelGift = new() { vipLevel = level } }).getVipLevelGiftReply!.result;

    private int Amount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));
}
