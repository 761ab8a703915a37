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

    /// <summary>Number of draws until a special one is guaranteed.</summary>
    public int num { get; }

    /// <summary>Seconds until the next free draw.</summary>
    public int free_cd => GetSecondsLeft(_freeAt);

    /// <summary>Seconds until the weekly pool is replaced.</summary>
    public int specialCardCd => GetSecondsLeft(_endsAt);

    /// <summary>Whether this is a weekly pool whose time is over.</summary>
    public bool IsOver => _hasEnd && specialCardCd < 1;

    public bool IsFree => type != LuckyPool.Weekly && free_cd < 1;

    /// <summary>Everything that can be drawn, with its average chance per draw.</summary>
    public List<LuckyPreData> preList => field ??=
    [
        .. LuckyPreData.GetEntries(configData.UsualOutput, LuckyPool.GuaranteedDrawInterval - 1)
            .Concat(LuckyPreData.GetEntries(configData.SpecialOutput, 1))
            .Concat(LuckyPreData.GetEntries(configData.TenOutput, 1)).GroupBy(entry => entry.itemListConfig.ItemID)
            .Select(entries => entries.First() with { Chance = entries.Sum(entry => entry.Chance) }),
    ];

    public UVector2 GetDiscount(int draws)
    {
        IntInt price = LuckyPool.GetPrice(configData, draws, PlayerContext.Instance.GetItemNumByConfigID);
        return new(price.m_Key, price.m_Value);
    }

    /// <summary>Returns the price of the draws if it's paid in tokens; otherwise zero.</summary>
    public UVector2 Token(int draws) =>
        GetDiscount(draws) is var price && price.x == CityUtil.GetFirstIntInt(configData.PriorityConsume).m_Key
            ? price : UVector2.zero;

    /// <summary>Returns how many draws are possible without diamonds: the free draw, and one if the player has a token.</summary>
    public int GetFreeTimes() => (IsFree ? 1 : 0) + (Token(1).x > 0 ? 1 : 0);

    public List<LuckyPreData> GetPreListByHero() => GetPreList(ItemBase.ItemType.Hero);

    public List<LuckyPreData> GetPreListBySoldier() => GetPreList(ItemBase.ItemType.Soldier);

    public List<LuckyPreData> GetPreListByItem() => SortByStars(preList.Where(entry => (ItemBase.ItemType)entry.itemListConfig.Type
        is not (ItemBase.ItemType.Hero or ItemBase.ItemType.Soldier)));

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
    public HeroDevelopData? heroDevelopData =>
        ConfigDataMgr.Instance.GetRoleListConfig4ID(itemListConfig.ItemID) is { } role ? new(0, role, HeroOwner.Player) : null;

    public SoldierDevelopData? soldierDevelopData =>
        ConfigDataMgr.Instance.GetSoldierListConfig4ID(itemListConfig.ItemID) is { } soldier
            ? new(0, soldier, ConfigDataMgr.Instance) : null;

    /// <param name="outputs">The IDs of output tables, of which only the first is used.</param>
    /// <param name="draws">The number of draws out of ten that use this table.</param>
    public static IEnumerable<LuckyPreData> GetEntries(string outputs, int draws)
    {
        if (CityUtil.GetInt(outputs) is not [> 0 and var output, ..]) yield break;
        ICollection<CommonItemOutputConfig> rows = ConfigDataMgr.Instance.GetCommonItemOutputListByID(output).Values;
        double all = rows.Sum(row => row.Weight);
        foreach (CommonItemOutputConfig row in rows)
            if (CityUtil.GetIntIntInt(row.ItemNumber) is [var item, ..]
                && ConfigDataMgr.Instance.GetItemListConfig(item.m_Key1) is { } config)
                yield return new(config, item.m_Key2, item.m_Value, row.Weight / all * draws / LuckyPool.GuaranteedDrawInterval);
    }
}
