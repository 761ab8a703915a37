using Common;

namespace VelkGame;

/// <summary>A pool of the lucky draw: its prices, countdowns and contents.</summary>
public sealed class LuckyData
{
    private readonly long _freeAt, _endsAt;
    private readonly bool _hasEnd;

    public LuckyData(LuckyDrawConfig config, Common.LuckyDraw state)
    {
        configData = config;
        num = state.num;
        _freeAt = EngineUtil.GetServerTime() + state.freeCd;
        _endsAt = EngineUtil.GetServerTime() + state.specialCardCd;
        _hasEnd = type == LuckyPool.Weekly && state.specialCardCd > 0;
    }

    public LuckyDrawConfig configData { get; }
    public int type => configData.Type;
    public int sort => configData.Sort;

    /// <summary>Number of draws until a special reward is guaranteed.</summary>
    public int num { get; }

    /// <summary>Seconds until the next free draw.</summary>
    public int free_cd => GetSecondsLeft(_freeAt);

    /// <summary>Seconds until the weekly pool is replaced.</summary>
    public int specialCardCd => GetSecondsLeft(_endsAt);

    /// <summary>Whether this is a weekly pool whose time is over.</summary>
    public bool IsOver => _hasEnd && specialCardCd < 1;

    public bool IsFree => type != LuckyPool.Weekly && free_cd < 1;

    /// <summary>Everything that can be drawn from this pool, with the average chance per draw.</summary>
    public List<LuckyPreData> preList => field ??= CreatePreList();

    public UVector2 GetDiscount(int draws)
    {
        IntInt price = LuckyPool.GetPrice(configData, draws, PlayerContext.Instance.GetItemNumByConfigID);
        return new(price.m_Key, price.m_Value);
    }

    /// <summary>Returns the price in tokens, or zero if the player can't pay for the draws with tokens.</summary>
    public UVector2 Token(int draws)
    {
        UVector2 price = GetDiscount(draws);
        int token = CityUtil.GetFirstIntInt(configData.PriorityConsume).m_Key;
        return price.x == token ? price : UVector2.zero;
    }

    /// <summary>Returns how many draws are possible without diamonds: the free draw, and one if the player has a token.</summary>
    public int GetFreeTimes()
    {
        int freeDraws = IsFree ? 1 : 0;
        int tokenDraws = Token(draws: 1).x > 0 ? 1 : 0;
        return freeDraws + tokenDraws;
    }

    public List<LuckyPreData> GetPreListByHero() => GetPreList(ItemBase.ItemType.Hero);

    public List<LuckyPreData> GetPreListBySoldier() => GetPreList(ItemBase.ItemType.Soldier);

    public List<LuckyPreData> GetPreListByItem()
    {
        IEnumerable<LuckyPreData> items = preList.Where(entry =>
            entry.itemListConfig.Type is not ((int)ItemBase.ItemType.Hero or (int)ItemBase.ItemType.Soldier));
        return SortByStars(items);
    }

    private List<LuckyPreData> CreatePreList()
    {
        // Out of ten draws, nine use the usual table, and one uses the special table.
        IEnumerable<LuckyPreData> entries =
        [
            .. LuckyPreData.GetEntries(configData.UsualOutput, draws: LuckyPool.GuaranteedDrawInterval - 1),
            .. LuckyPreData.GetEntries(configData.SpecialOutput, draws: 1),
            .. LuckyPreData.GetEntries(configData.TenOutput, draws: 1),
        ];

        // An item can be in several tables, so add up its chances.
        IEnumerable<IGrouping<int, LuckyPreData>> entriesByItem = entries.GroupBy(entry => entry.itemListConfig.ItemID);
        return [.. entriesByItem.Select(same => same.First() with { Chance = same.Sum(entry => entry.Chance) })];
    }

    private List<LuckyPreData> GetPreList(ItemBase.ItemType type) =>
        SortByStars(preList.Where(entry => entry.itemListConfig.Type == (int)type));

    private static List<LuckyPreData> SortByStars(IEnumerable<LuckyPreData> entries) =>
        [.. entries.OrderByDescending(entry => entry.itemListConfig.Star)];

    private static int GetSecondsLeft(long endTime) => (int)Math.Max(endTime - EngineUtil.GetServerTime(), 0);
}

/// <summary>Something that can be drawn from a pool.</summary>
/// <param name="Chance">The average chance per draw, from 0 to 1.</param>
public sealed record LuckyPreData(ItemListConfig itemListConfig, int minNum, int maxNum, double Chance)
{
    public HeroDevelopData? heroDevelopData
    {
        get
        {
            RoleListConfig? hero = ConfigDataMgr.Instance.GetRoleListConfig4ID(itemListConfig.ItemID);
            return hero == null ? null : new(uid: 0, hero, HeroOwner.Player);
        }
    }

    public SoldierDevelopData? soldierDevelopData
    {
        get
        {
            SoldierListConfig? soldier = ConfigDataMgr.Instance.GetSoldierListConfig4ID(itemListConfig.ItemID);
            return soldier == null ? null : new(uid: 0, soldier, ConfigDataMgr.Instance);
        }
    }

    /// <summary>Returns the items in an output table, with their chances.</summary>
    /// <param name="outputs">The IDs of output tables. Only the first is used.</param>
    /// <param name="draws">The number of draws out of ten that use this table.</param>
    public static IEnumerable<LuckyPreData> GetEntries(string outputs, int draws)
    {
        int tableId = CityUtil.GetInt(outputs).FirstOrDefault();
        if (tableId <= 0) yield break;

        ICollection<CommonItemOutputConfig> rows = ConfigDataMgr.Instance.GetCommonItemOutputListByID(tableId).Values;
        double totalWeight = rows.Sum(row => row.Weight);
        foreach (CommonItemOutputConfig row in rows)
        {
            List<IntIntInt> items = CityUtil.GetIntIntInt(row.ItemNumber);
            if (items.Count == 0) continue;

            // Each row contains a single item: its ID, and the minimum and maximum number that players can draw.
            IntIntInt item = items[0];
            ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(item.m_Key1);
            if (config == null) continue;

            double chanceInTable = row.Weight / totalWeight;
            double averageChance = chanceInTable * draws / LuckyPool.GuaranteedDrawInterval;
            yield return new(config, minNum: item.m_Key2, maxNum: item.m_Value, averageChance);
        }
    }
}
