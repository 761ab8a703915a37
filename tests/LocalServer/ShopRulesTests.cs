/*
 * Checks the shop's rules by sending requests to a server without a client and comparing the
 * replies and the player's possessions. The helpers at the end wrap the requests: GetOffers reads
 * a tab, ReplaceOffers resets it and Buy purchases from it. Some tests only compare the
 * configuration tables, and one calls ShopLock directly with made-up levels. xUnit creates a new
 * instance for each test case, so each starts with a new player who owns 1000 arena money.
 */
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class ShopRulesTests : IDisposable
{
    /// <summary>
    /// These are the group IDs that the server expects, counted from 0. Purchases use shop IDs that
    /// are one higher, see Buy.
    /// </summary>
    private const int GeneralTab = 0, ArenaTab = 1, AllianceTab = 2, VipTab = 3;

    /// <summary>Index of the arena tickets on the shop's arena tab.</summary>
    private const int TicketIndex = 3;

    private readonly ServerGame _player = new();

    /// <summary>
    /// The tests calculate with exactly this amount, so changing it also means changing the
    /// expected balances and the payment of 999.
    /// </summary>
    public ShopRulesTests() => _player.Edit(game => game.Give(CURRENCY_TYPE_PVP_MONEY, 1000));

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Shop_offer_can_only_be_bought_a_limited_number_of_times()
    {
        ShopItemList tickets = GetTickets();
        // One more than the limit and a negative count are both refused. The balance that is
        // checked below also proves that neither attempt moved any money.
        Assert.Equal(SHOP_FAIL_BUYITEM_NUM, Buy(ArenaTab, tickets, tickets.maxBuyNum + 1));
        Assert.Equal(SHOP_FAIL_BUYITEM_NUM, Buy(ArenaTab, tickets, -1));

        Assert.Equal(RESULT_SUCCESS, Buy(ArenaTab, tickets, 2));
        Assert.Equal(1000 - 2 * tickets.PayNum, GetAmount(CURRENCY_TYPE_PVP_MONEY));
        // maxBuyNum is what remains, not a fixed limit: if 5 could be bought before, 3 are left
        // after buying 2.
        Assert.Equal(tickets.maxBuyNum - 2, GetTickets().maxBuyNum);
    }

    [Fact]
    public void Player_can_pay_to_replace_the_offers_in_the_shop()
    {
        ShopItemList tickets = GetTickets();
        Buy(ArenaTab, tickets, 2);
        ShopGroupList newOffers = ReplaceOffers(ArenaTab).shopGroupList.Single();
        // Replacing the offers restores the full number of purchases, although two were used up,
        // and counts as the first replacement.
        Assert.Equal((tickets.maxBuyNum, 1), (newOffers.ShopItemList[TicketIndex].maxBuyNum, newOffers.refreshCount));

        // The balance is read after the first replacement, so the 40 is the price of the second
        // one alone.
        int amount = GetAmount(CURRENCY_TYPE_PVP_MONEY);
        ReplaceOffers(ArenaTab);
        Assert.Equal(amount - 40, GetAmount(CURRENCY_TYPE_PVP_MONEY));
        // The general tab can't be replaced at all, whatever the player owns.
        Assert.NotEqual(RESULT_SUCCESS, ReplaceOffers(GeneralTab).result);
    }

    [Fact]
    public void Shop_offers_expire_at_the_end_of_the_day()
    {
        ShopGroupList offers = ReplaceOffers(ArenaTab).shopGroupList.Single();
        // Moves the clock exactly to refreshTime. Offers have thus already expired in that very
        // second, not one second later.
        _player.Clock.Advance(TimeSpan.FromSeconds(offers.refreshTime - _player.Clock.Now));
        Assert.Equal(SHOP_FAIL_BUYITEM_TIMEOUT, Buy(ArenaTab, offers.ShopItemList[TicketIndex], 1));
        // The player must not pay for new offers that are free now.
        Assert.Equal(SHOP_FAIL_BUYITEM_TIMEOUT, ReplaceOffers(ArenaTab).result);
        // The refused replacement isn't counted, and the new day's offers start at zero.
        Assert.Equal(0, GetOffers(ArenaTab).refreshCount);
    }

    [Fact]
    public void Shop_offers_expire_normally_after_a_fast_clock_is_corrected()
    {
        _player.Clock.Advance(TimeSpan.FromDays(400));
        // Loading the tab while the clock is 400 days ahead makes the server work with a refresh
        // time in that future. Without this call, the test would have nothing to correct.
        GetOffers(ArenaTab);
        _player.Clock.Advance(TimeSpan.FromDays(-400));
        // After the correction, the refresh time must be at most a day away again. Otherwise, the
        // old offers would stay for about 400 days.
        Assert.InRange(GetOffers(ArenaTab).refreshTime - _player.Clock.Now, 1, GameSession.SecondsPerDay);
    }

    [Fact]
    public void Every_offer_costs_what_the_shop_shows()
    {
        // Raises the progress, the arena cups and the VIP points far enough that no offer is
        // refused because it is locked or too expensive. A refused purchase would change nothing
        // and fail the comparison below.
        _player.Edit(game =>
        {
            game.SimulateProgress(120);
            game.Save.Arena.Cups = 5000;
            game.Give(CURRENCY_TYPE_VIP_EXP, 1_000_000);
        });
        foreach (int tab in new ConfigDataMgr().ShopInfoConfigs.Value!.Keys)
        {
            foreach (ShopItemList offer in GetOffers(tab).ShopItemList)
            {
                long fullPrice = CityUtil.GetFirstIntInt(offer.cost).m_Value;
                // The discount is given in ten-thousandths, and the division rounds down: a full
                // price of 255 with an off value of 5000 costs 127. As fullPrice is a long, the
                // product can't overflow an int.
                Assert.Equal(fullPrice * offer.off / 10000, offer.PayNum);

                // Builds the expected change in the same format as the measured one. Paying 30 of
                // kind 2 for 5 of kind 1301 gives "2;-30|1301;5". FormatItems sorts by kind, so it
                // doesn't matter which entry comes first.
                string expected = ServerGame.FormatItems([new(offer.PayId, -offer.PayNum), new(offer.itemId, offer.itemNum)]);
                string changes = _player.SendAndGetChanges(
                    new() { buyItem = new() { shopId = tab + 1, itemSort = offer.itemSort, itemNum = 1 } });
                // The tab is part of both tuples only so that a failure shows which tab is
                // affected.
                Assert.Equal((tab, expected), (tab, changes));
            }
        }
    }

    [Fact]
    public void Hourglasses_cost_less_than_finishing_a_job_of_that_length_instantly()
    {
        var config = new ConfigDataMgr();
        // Flattens the upgrades of all buildings into one list, because only their duration and
        // price matter here.
        CityBuildingLevelUpConfig[] upgrades =
            [.. config.CityBuildingLevelUpConfigs.Value!.Values.SelectMany(levels => levels.Values)];
        IEnumerable<ShopItemConfig> offers = config.ShopItemConfigs.Value!.Values
            .SelectMany(slots => slots.Values)
            .SelectMany(slot => slot.Values);
        foreach (ShopItemConfig offer in offers)
        {
            IntInt price = CityUtil.GetFirstIntInt(offer.Cost);
            IntInt item = CityUtil.GetFirstIntInt(offer.ItemNum);
            ItemListConfig itemConfig = config.GetItemListConfig(item.m_Key)!;
            // The pattern includes both ends and relies on the speedup types having consecutive
            // numbers in EMPropType.
            bool isHourglass =
                (EMPropType)itemConfig.Type is >= EMPropType.CommonSpeedupProp and <= EMPropType.ResearchSpeedupProp;
            // Prices in other currencies can't be compared with the price of finishing a job,
            // which is in diamonds.
            if (price.m_Key != (int)CURRENCY_TYPE_DIAMOND || !isHourglass) continue;

            int seconds = int.Parse(itemConfig.Value);
            // Takes the shortest upgrade that lasts at least as long as the hourglass. If an
            // hourglass is longer than every upgrade, MinBy returns null and the test fails with
            // an exception.
            CityBuildingLevelUpConfig upgrade =
                upgrades.Where(upgrade => upgrade.UpTime >= seconds).MinBy(upgrade => upgrade.UpTime)!;
            // Takes the hourglass's share of the upgrade's price. If finishing 7200 seconds costs
            // 100, an hourglass of 3600 seconds must cost less than 50. When three are sold
            // together for 90, each one costs 30 and passes.
            double finishPrice = (double)upgrade.PayFinish * seconds / upgrade.UpTime;
            double hourglassPrice = (double)price.m_Value / item.m_Value;
            Assert.True(hourglassPrice < finishPrice, $"{item.m_Key} costs {hourglassPrice} instead of {finishPrice}");
        }
    }

    [Theory]
    [InlineData(ArenaTab)]
    [InlineData(AllianceTab)]
    public void Fragments_of_a_single_hero_cost_less_than_universal_fragments(int tab)
    {
        ShopItemList heroFragments = FindHeroFragments(tab);
        ShopItemList universalFragments =
            GetOffers(tab).ShopItemList.Find(offer => offer.itemId == ProgressionRules.UniversalFragment)!;
        Assert.True(GetFullPrice(heroFragments) < GetFullPrice(universalFragments));

        // Uses the price before the discount, so that a random reduction can't decide the result,
        // and divides by the number of fragments because offers can have different sizes.
        static double GetFullPrice(ShopItemList offer) =>
            (double)CityUtil.GetFirstIntInt(offer.cost).m_Value / offer.itemNum;
    }

    [Fact]
    public void Items_that_link_to_the_shop_are_always_for_sale()
    {
        var config = new ConfigDataMgr();
        // Links consist of the jump type, the tab and a 0. An item can have several, separated by
        // "|", so they are split before comparing.
        string link = $"{(int)JumpType.Shop};{GeneralTab};0";
        int[] linkedItems =
        [
            .. Enum.GetValues<EMPanelPropItemType>()
                .SelectMany(type => config.GetItemListByType((int)type))
                .Where(item => item.Output.Split('|').Contains(link))
                .Select(item => item.ItemID),
        ];
        // Without any linked items, the next check would pass without testing anything.
        Assert.NotEmpty(linkedItems);
        Assert.Empty(linkedItems.Except(GetOffers(GeneralTab).ShopItemList.Select(offer => offer.itemId)));
    }

    [Theory]
    [InlineData(ArenaTab)]
    [InlineData(AllianceTab)]
    public void Hero_fragments_link_to_the_shop_tab_that_sells_them(int tab)
    {
        ItemListConfig fragment = new ConfigDataMgr().GetItemListConfig(FindHeroFragments(tab).itemId)!;
        Assert.Contains($"{(int)JumpType.Shop};{tab};0", fragment.Output.Split('|'));
    }

    [Fact]
    public void Locked_shop_offers_cannot_be_bought()
    {
        Assert.Equal(VIP_FAIL_LEVEL_NO_ENOUGH, Buy(VipTab, GetOffers(VipTab).ShopItemList[0], 1));
        // A new player is below arena grade 2, so the first offer that needs more than grade 1 is
        // locked.
        ShopItemList lockedOffer = GetOffers(ArenaTab).ShopItemList.First(offer => offer.pvpLevel > 1);
        Assert.Equal(SHOP_FAIL_BUYITEM_PVPLEVEL, Buy(ArenaTab, lockedOffer, 1));
    }

    [Fact]
    public void Unaffordable_shop_offer_cannot_be_bought()
    {
        // This offer is random and may be cheap, so leave almost no money.
        _player.Edit(game => game.Pay(CURRENCY_TYPE_PVP_MONEY, 999));
        // Only 1 of the 1000 is left, so buying two is too expensive even at a price of 1 each.
        Assert.Equal(SHOP_FAIL_BUYITEM_PAY, Buy(ArenaTab, GetOffers(ArenaTab).ShopItemList[5], 2));
        Assert.Equal(1, GetAmount(CURRENCY_TYPE_PVP_MONEY));
    }

    /// <summary>
    /// The first case meets each requirement exactly, which is enough. Each of the others is one
    /// short in a single value, so the expected result shows which requirement was checked.
    /// </summary>
    [Theory]
    [InlineData(2, 3, 4, RESULT_SUCCESS)]
    [InlineData(1, 3, 4, VIP_FAIL_LEVEL_NO_ENOUGH)]
    [InlineData(2, 2, 4, SHOP_FAIL_BUYITEM_PVPLEVEL)]
    [InlineData(2, 3, 3, SHOP_FAIL_BUYITEM_BUILDING)]
    public void Shop_offer_is_locked_until_the_player_meets_all_its_requirements(
        int vipLevel, int arenaGrade, int buildingLevel, RESULT expected)
    {
        const int building = (int)EMBuildingType.AllianceHall;
        // The building requirement has the format "type;level", here level 4 of the alliance hall.
        var offer = new ShopItemList { vipLevel = 2, pvpLevel = 3, building = $"{building};4" };
        // Other building types report level 0, so looking up the wrong building would lock the
        // offer in the first case too.
        RESULT reason = ShopLock.GetLockReason(offer, vipLevel, arenaGrade, type => type == building ? buildingLevel : 0);
        Assert.Equal(expected, reason);
    }

    /// <summary>Returns the tab's offer of fragments that only suit one hero.</summary>
    private ShopItemList FindHeroFragments(int tab)
    {
        var config = new ConfigDataMgr();
        // Returns the first match. If the tab has none, the result is null despite the "!", and
        // the calling test fails when it uses it.
        return GetOffers(tab).ShopItemList.Find(
            offer => config.GetItemListConfig(offer.itemId)!.Type == (int)ItemBase.ItemType.HeroPart)!;
    }

    /// <summary>
    /// Asks the server each time, so a second call after a purchase shows the remaining number.
    /// </summary>
    private ShopItemList GetTickets() => GetOffers(ArenaTab).ShopItemList[TicketIndex];

    private ShopGroupList GetOffers(int tab) =>
        _player.Send(new() { getShopGroupInfo = new() { groupId = tab } }).getShopGroupInfoReply!.shopGroupList.Single();

    private ResetShopGroupInfoReply ReplaceOffers(int tab) =>
        _player.Send(new() { resetShopGroupInfo = new() { groupId = tab } }).resetShopGroupInfoReply!;

    /// <summary>
    /// The server's shop IDs start at 1, so the arena tab with index 1 is sent as shop 2. The offer
    /// is identified by its itemSort, not by its position in the list.
    /// </summary>
    private RESULT Buy(int tab, ShopItemList offer, int count)
    {
        var request = new Client.BuyItem
        {
            shopId = tab + 1, itemSort = offer.itemSort, itemNum = count, costType = offer.PayId,
        };
        return _player.Send(new() { buyItem = request }).buyItemReply!.result;
    }

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));
}
