using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>
/// The shop's four tabs. Each slot sells one offer at a time, picked at random from the slot's offers for the highest level that
/// the player has reached.
/// </summary>
static class ShopTables
{
    private const int Day = 86400, Week = 7 * Day, NoLimit = -1;

    /// <summary>Number of arena or alliance coins that one diamond is worth.</summary>
    private const int CoinsPerDiamond = 10;

    // Discounts as "price;weight", with prices in hundredths of a percent of the full price. One of them is picked at random.
    private const string FullPrice = "10000;1", SometimesReduced = "10000;6|8000;3|7000;1";
    private const string OftenReduced = "10000;1|8000;1|7000;1|5000;1";

    /// <summary>
    /// Exchange rates, by player level. One diamond buys the given coins or experience. The given amount of resources buys books
    /// if it's food, or materials if it's ore.
    /// </summary>
    private static readonly (int Level, int Coins, int Exp, int Resources, int Books, int Materials)[] ExchangeRates =
    [
        (1, 100, 20, 4_000, 4, 3), (12, 125, 25, 12_000, 6, 3), (20, 200, 30, 60_000, 7, 4),
        (25, 310, 40, 180_000, 10, 3), (34, 470, 70, 500_000, 15, 2),
    ];

    private static readonly Pack[] Packs =
    [
        new(PriceRatio: 8000, [(Goods.EightHours, 3), (Goods.Hour, 10), (Goods.FiveMinutes, 20)]),
        new(PriceRatio: 7000, [(Goods.HeroToken, 3), (Goods.AnyFragment, 20), (Goods.SoldierToken, 5)]),
        new(PriceRatio: 5000, [(Goods.InheritanceRune, 1), (Goods.ItemToken, 10), (Goods.SweepTicket, 50)]),
    ];

    public static void Write(TableSet tables)
    {
        ChestTables.Write(tables);
        VipTables.Write(tables);
        WriteGeneralTab(new ShopTab(tables, EMShopTagType.General, CURRENCY_TYPE_DIAMOND, Day));
        WriteArenaTab(new ShopTab(tables, EMShopTagType.Arena, CURRENCY_TYPE_PVP_MONEY, Day));
        WriteAllianceTab(new ShopTab(tables, EMShopTagType.Alliance, CURRENCY_TYPE_UNION_MONEY, Day));
        WriteVipTab(new ShopTab(tables, EMShopTagType.VIP, CURRENCY_TYPE_DIAMOND, Week));
        WriteLimitedPacks(tables);
        WriteDiamondPacks(tables);
    }

    /// <summary>
    /// Corrects the shop links of all items, so that each link opens a tab that sells the item. Links without such a tab are
    /// removed. Call this after all items have been added.
    /// </summary>
    public static void CorrectShopLinks(TableSet tables)
    {
        const string shop = "4";
        ILookup<string, int> tabsByItem =
            tables.GetRows<ShopItemConfig>().ToLookup(row => row.ItemNum.Split(';')[0], row => row.ShopType);
        foreach (ItemListConfig item in tables.GetRows<ItemListConfig>())
        {
            // Currencies keep their links, because the shop sells them in packs, which are separate items.
            if (item.Type == (int)ItemBase.ItemType.Coin) continue;

            int[] tabs = [.. tabsByItem[$"{item.ItemID}"]];
            List<string> links = [];
            foreach (string link in item.Output.Split('|'))
            {
                // A shop link consists of the screen, the tab and another value.
                string[] parts = link.Split(';');
                bool isShopLink = parts is [shop, _, _];
                bool isValid = !isShopLink || tabs.Contains(int.Parse(parts[1]));
                if (isValid) links.Add(link);
                else if (tabs.Length > 0) links.Add($"{shop};{tabs[0]};0");
            }
            item.Output = links.Count > 0 ? Cell.List(links) : "0";
        }
    }

    /// <summary>
    /// Writes the packs of items that a server can offer for a limited time: for builders, for heroes and for everybody.
    /// </summary>
    private static void WriteLimitedPacks(TableSet tables)
    {
        for (int id = 1; id <= Packs.Length; id++)
        {
            Pack pack = Packs[id - 1];
            // A price ratio of 8000 means that the pack costs 80% of the full price.
            double fullPrice = pack.Items.Sum(item => Goods.GetDiamondValue(item.Id) * item.Count);
            int price = Cell.Round(fullPrice * pack.PriceRatio / 10000);
            tables.Add(
                new BuiltInGiftPushConfig
                {
                    PushID = id,
                    ShowTime = Day,
                    ItemList = Cell.List(pack.Items.Select(item => Cell.Pair(item.Id, item.Count))),
                    Banner = $"Gift{id}Bg",
                    Name = $"GiftPack{id}",
                    Describe = $"GiftPack{id}",
                    Discount = pack.PriceRatio,
                    Price = Cell.Amount(CURRENCY_TYPE_DIAMOND, price),
                },
                id);
        }
    }

    /// <summary>
    /// Writes the names and pictures of diamond packs. There are no prices, because the local server doesn't sell diamonds.
    /// </summary>
    private static void WriteDiamondPacks(TableSet tables)
    {
        const int anyPlatform = 0, noMark = 0, mostDiamonds = 1, popular = 2;
        int[] marks = [noMark, noMark, popular, noMark, noMark, mostDiamonds];
        for (int number = 1; number <= marks.Length; number++)
        {
            foreach (PAY_TYPE type in Enum.GetValues<PAY_TYPE>())
            {
                tables.Add(
                    new BuiltInPayConfig
                    {
                        PayName = $"DiamondPack{number}",
                        Sym = "€",
                        Icon = $"gems-{number}",
                        PayMark = marks[number - 1],
                    },
                    anyPlatform, (int)type, number);
            }
        }
    }

    /// <summary>
    /// Writes the shop's main tab. Some of its offers depend on the player's level, because progress makes coins, books and
    /// materials cheaper.
    /// </summary>
    private static void WriteGeneralTab(ShopTab tab)
    {
        tab.AddSlot(limit: 10, GetCoinOffers());
        tab.AddSlot(limit: 5, GetLargeBookOffers());
        tab.AddSlot(Goods.Hour, count: 1, limit: 10, SometimesReduced);
        tab.AddSlot(limit: 5, GetBookOffers());
        tab.AddSlot(limit: 5, GetMaterialOffers());
        tab.AddSlot(Goods.EightHours, count: 1, limit: 3, SometimesReduced);
        tab.AddSlot(Goods.SweepTicket, count: 10, NoLimit);
        tab.AddSlot(Goods.ItemToken, count: 1, limit: 10, SometimesReduced);
        tab.AddSlot(Goods.SoldierToken, count: 1, limit: 5, SometimesReduced);
        tab.AddSlot(Goods.HeroToken, count: 1, NoLimit);
        tab.AddSlot(Goods.InheritanceRune, count: 1, limit: 1);
        tab.AddSlot(Goods.VipCoin, count: 1, NoLimit);
        WriteSpeedUpItems(tab);
    }

    /// <summary>Returns offers of 5000 coins. They cost 50 diamonds at level 1, and only 10 at level 34.</summary>
    private static IEnumerable<Offer> GetCoinOffers()
    {
        const int coinPack = 1301, coinsPerPack = 5000;
        return
            from rate in ExchangeRates
            select new Offer(coinPack, Count: 1, Price: coinsPerPack / rate.Coins) { PlayerLevel = rate.Level };
    }

    /// <summary>Returns offers of a large book. It costs 125 diamonds at level 1, and only 35 at level 34.</summary>
    private static IEnumerable<Offer> GetLargeBookOffers()
    {
        const int expPerBook = 2500;
        return
            from rate in ExchangeRates
            select new Offer(Goods.LargeBook, Count: 1, Price: expPerBook / rate.Exp) { PlayerLevel = rate.Level };
    }

    /// <summary>Returns offers of small books for food.</summary>
    private static IEnumerable<Offer> GetBookOffers() =>
        from rate in ExchangeRates
        select new Offer(Goods.Book, rate.Books, Price: rate.Resources)
        {
            PlayerLevel = rate.Level,
            Currency = CURRENCY_TYPE_FOOD,
        };

    /// <summary>Returns offers of each raw material for ore.</summary>
    private static IEnumerable<Offer> GetMaterialOffers() =>
        from rate in ExchangeRates
        from material in EquipmentTables.RawMaterialIds
        select new Offer(material, rate.Materials, Price: rate.Resources)
        {
            PlayerLevel = rate.Level,
            Currency = CURRENCY_TYPE_ORE,
        };

    /// <summary>Adds the speed-up items that only work for one type of job.</summary>
    private static void WriteSpeedUpItems(ShopTab tab)
    {
        // The IDs of the larger items follow the smallest one.
        const int sizes = 5;
        int[] smallestItems = [Goods.BuilderMinutes, Goods.HeroMinutes, Goods.SoldierMinutes, Goods.ScholarMinutes];
        foreach (int smallest in smallestItems)
        {
            tab.AddSlot(smallest, count: 12, limit: 3);
            for (int size = 1; size < sizes; size++) tab.AddSlot(smallest + size, count: 1, limit: 3);
        }
    }

    private static void WriteArenaTab(ShopTab tab)
    {
        tab.AddSlot(GetBestHeroFragment(HeroRole.Attacker), count: 3, limit: 3);
        tab.AddSlot(Goods.AnyFragment, count: 1, limit: 5);
        tab.AddSlot(Goods.Hour, count: 1, limit: 5, SometimesReduced);
        tab.AddSlot(Goods.SweepTicket, count: 10, limit: 5);
        tab.AddSlot(Goods.ItemToken, count: 1, limit: 3, SometimesReduced);
        tab.AddSlot(Goods.SoldierToken, count: 1, limit: 2, SometimesReduced);
        tab.AddSlot(Goods.HeroToken, count: 1, limit: 1, arenaGrade: 4);
        tab.AddSlot(Goods.EightHours, count: 1, limit: 1, SometimesReduced, arenaGrade: 5);
        tab.AddSlot(Goods.InheritanceRune, count: 1, limit: 1, arenaGrade: 6);
    }

    private static void WriteAllianceTab(ShopTab tab)
    {
        tab.AddSlot(GetBestHeroFragment(HeroRole.Guardian), count: 3, limit: 3);
        tab.AddSlot(Goods.AnyFragment, count: 1, limit: 5, SometimesReduced);
        tab.AddSlot(Goods.FiveMinutes, count: 4, limit: 10);
        tab.AddSlot(Goods.SweepTicket, count: 10, limit: 5);
        tab.AddSlot(Goods.ItemToken, count: 1, limit: 3, SometimesReduced);
        tab.AddSlot(Goods.SoldierToken, count: 1, limit: 2);
        tab.AddSlot(Goods.EightHours, count: 1, limit: 2, SometimesReduced, hallLevel: 8);
        tab.AddSlot(Goods.HeroToken, count: 1, limit: 1, hallLevel: 10);
        tab.AddSlot(Goods.InheritanceRune, count: 1, limit: 1, hallLevel: 12);
    }

    /// <summary>
    /// Adds a slot for each VIP level, starting with level 1. Only players who have reached the level can buy from its slot.
    /// </summary>
    private static void WriteVipTab(ShopTab tab)
    {
        (int Item, int Count)[] itemsByVipLevel =
        [
            (Goods.Hour, 5), (Goods.ItemToken, 5), (Goods.AnyFragment, 10), (Goods.SoldierToken, 5), (Goods.HeroToken, 1),
            (Goods.Day, 1), (Goods.AnyFragment, 20), (Goods.HeroToken, 2), (Goods.InheritanceRune, 1),
            (Goods.SoldierToken, 10), (Goods.EightHours, 5),
            (Goods.HeroToken, 3), (Goods.AnyFragment, 40), (Goods.InheritanceRune, 1), (Goods.HeroToken, 5),
        ];
        for (int level = 1; level <= itemsByVipLevel.Length; level++)
        {
            (int item, int count) = itemsByVipLevel[level - 1];
            tab.AddSlot(item, count, limit: 2, OftenReduced, vipLevel: level);
        }
    }

    /// <summary>Returns the fragment item of the highest-rated hero with this role.</summary>
    private static int GetBestHeroFragment(HeroRole role) =>
        HeroTables.Heroes.Where(hero => hero.Role == role).MaxBy(hero => hero.Rating)!.Fragment;

    /// <param name="PriceRatio">Price of the pack compared with the total price of its items, in hundredths of a percent.</param>
    private sealed record Pack(int PriceRatio, (int Id, int Count)[] Items);

    private sealed record Offer(int Item, int Count, int Price)
    {
        public int PlayerLevel { get; init; }
        public CURRENCY_TYPE? Currency { get; init; }
    }

    /// <summary>Writes a shop tab and its slots.</summary>
    private sealed class ShopTab
    {
        private readonly TableSet _tables;
        private readonly EMShopTagType _tab;
        private readonly CURRENCY_TYPE _currency;
        private int _slotCount;

        public ShopTab(TableSet tables, EMShopTagType tab, CURRENCY_TYPE currency, int period)
        {
            _tables = tables;
            _tab = tab;
            _currency = currency;
            tables.Add(new ShopInfoConfig { ShopID = (int)tab + 1, Type = (int)tab, AutoRefreshTime = period }, (int)tab);
        }

        /// <summary>Adds a slot that sells a single item. The price is converted to the tab's currency.</summary>
        public void AddSlot(
            int item, int count, int limit, string discount = FullPrice, int vipLevel = 0, int arenaGrade = 0, int hallLevel = 0)
        {
            int rate = _currency == CURRENCY_TYPE_DIAMOND ? 1 : CoinsPerDiamond;
            int price = Cell.Round(Goods.GetDiamondValue(item) * count * rate);
            AddOffers(limit, discount, vipLevel, arenaGrade, hallLevel, [new Offer(item, count, price)]);
        }

        public void AddSlot(int limit, params IEnumerable<Offer> offers) =>
            AddOffers(limit, FullPrice, vipLevel: 0, arenaGrade: 0, hallLevel: 0, [.. offers]);

        private void AddOffers(int limit, string discount, int vipLevel, int arenaGrade, int hallLevel, Offer[] offers)
        {
            _slotCount++;
            for (int i = 0; i < offers.Length; i++)
            {
                Offer offer = offers[i];
                _tables.Add(
                    new ShopItemConfig
                    {
                        ShopType = (int)_tab,
                        ItemGroup = _slotCount,
                        Sort = i + 1,
                        Weight = 1,
                        PlayerLevel = offer.PlayerLevel,
                        VipLevel = vipLevel,
                        ArenaLevel = arenaGrade,
                        BuildingNum = hallLevel == 0 ? "0" : Cell.Pair((int)EMBuildingType.AllianceHall, hallLevel),
                        ItemNum = Cell.Pair(offer.Item, offer.Count),
                        Cost = Cell.Amount(offer.Currency ?? _currency, offer.Price),
                        Discount = discount,
                        MaxBuyNum = limit,
                    },
                    (int)_tab, _slotCount, i + 1);
            }
        }
    }
}
