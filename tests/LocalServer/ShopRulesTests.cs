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
    public void A_shelf_keeps_its_goods_until_the_day_ends_or_the_player_pays()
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
    public void Everything_on_the_shelves_comes_for_the_price_that_stands_there()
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
                // The tag says by how much it is cheaper.
                Assert.Equal((long)CityUtil.GetFirstIntInt(offer.cost).m_Value * offer.off / 10000, offer.PayNum);
                Assert.Equal(
                    (tab, ServerGame.FormatItems([new(offer.PayId, -offer.PayNum), new(offer.itemId, offer.itemNum)])),
                    (tab, _player.SendAndGetChanges(
                        new() { buyItem = new() { shopId = tab + 1, itemSort = offer.itemSort, itemNum = 1 } })));
            }
    }

    [Fact]
    public void A_pool_counts_down_to_something_great()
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
    public void The_first_hero_drawn_is_somebody_new() => _player.Edit(game =>
    {
        LuckyDrawConfig pool = game.Config.LuckyDrawConfigs.Value![LuckyPool.Heroes]!.Values.First();
        int[] heroes = [.. game.Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero).Select(role => role.RoleID)];
        foreach (int known in heroes.SkipLast(1).Where(hero => !game.HasHero(hero))) game.GiveHero(known);
        Assert.Equal(heroes[^1], new PoolState().DrawCard(game, pool).m_Key);
    });

    [Fact]
    public void The_weeks_pool_changes_when_it_said()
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
    public void What_leads_to_the_shop_stands_there_each_day()
    {
        var config = new ConfigDataMgr();
        int[] wanted = [.. Enum.GetValues<EMPanelPropItemType>().SelectMany(panel => config.GetItemListByType((int)panel))
            .Where(item => item.Output.Split('|').Contains($"{(int)JumpType.Shop};{General};0")).Select(item => item.ItemID)];
        Assert.NotEmpty(wanted);
        Assert.Empty(wanted.Except(Shelf(General).ShopItemList.Select(offer => offer.itemId)));
    }

    [Fact]
    public void A_clock_that_once_stood_ahead_locks_neither_shelves_nor_free_draws()
    {
        _player.Clock.Advance(TimeSpan.FromDays(400));
        Shelf(Arena);
        Assert.Equal([RESULT_SUCCESS, RESULT_FAIL_TIMES], [Draw(), Draw()]);
        _player.Clock.Advance(TimeSpan.FromDays(-400));
        Assert.InRange(Shelf(Arena).refreshTime - _player.Clock.Now, 1, GameSession.SecondsPerDay);
        Assert.Equal([RESULT_SUCCESS, RESULT_FAIL_TIMES], [Draw(), Draw()]);
        // The next one is free after two days.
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
    public void Offers_for_others_stay_locked()
    {
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, Buy(Vip, Shelf(Vip).ShopItemList[0], 1));
        Assert.Equal(SHOP_FAIL_BUYITEM_PVPLEVEL, Buy(Arena, Shelf(Arena).ShopItemList.First(offer => offer.pvpLevel > 1), 1));
        // What lies here changes from player to player, and some of it is cheap.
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
    public void An_offer_opens_to_who_has_just_what_it_asks_for(int vip, int league, int hall, RESULT expected)
    {
        var offer = new ShopItemList { vipLevel = 2, pvpLevel = 3, building = $"{(int)EMBuildingType.AllianceHall};4" };
        Assert.Equal(
            expected, ShopLock.GetLockReason(
                offer, vip, league, building => building == (int)EMBuildingType.AllianceHall ? hall : 0));
    }

    [Fact]
    public void Days_in_a_row_bring_more_and_more_points()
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
    public void Each_vip_level_has_a_chest_for_every_day_and_one_for_sale()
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

        // The next morning only the chest of the level that he has then is open.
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
