using Common;

namespace VelkGame;

/// <summary>A pool of the lucky draw: what it costs, when it is free again, and what lies in it.</summary>
public sealed class LuckyData
{
    private readonly long _freeAt, _endsAt;
    private readonly bool _ends;

    public LuckyData(LuckyDrawConfig config, Common.LuckyDraw state)
    {
        configData = config;
        num = state.num;
        _freeAt = EngineUtil.GetServerTime() + state.freeCd;
        _endsAt = EngineUtil.GetServerTime() + state.specialCardCd;
        _ends = type == LuckyPool.Weekly && state.specialCardCd > 0;
    }

    public LuckyDrawConfig configData { get; }
    public int type => configData.Type;
    public int sort => configData.Sort;

    /// <summary>Draws until one that brings something great for sure.</summary>
    public int num { get; }

    /// <summary>Seconds until the pool's free draw.</summary>
    public int free_cd => Rest(_freeAt);

    /// <summary>Seconds until the weekly pool changes.</summary>
    public int specialCardCd => Rest(_endsAt);

    /// <summary>Another week has begun, and another pool has taken its place.</summary>
    public bool IsOver => _ends && specialCardCd < 1;

    public bool IsFree => type != LuckyPool.Weekly && free_cd < 1;

    /// <summary>Everything that can be drawn, with its chance in any draw.</summary>
    public List<LuckyPreData> preList => field ??=
    [
        .. LuckyPreData.Of(configData.UsualOutput, LuckyPool.GuaranteedDrawInterval - 1)
            .Concat(LuckyPreData.Of(configData.SpecialOutput, 1))
            .Concat(LuckyPreData.Of(configData.TenOutput, 1)).GroupBy(entry => entry.itemListConfig.ItemID)
            .Select(entries => entries.First() with { Chance = entries.Sum(entry => entry.Chance) }),
    ];

    public UVector2 GetDiscount(int draws)
    {
        IntInt price = LuckyPool.GetPrice(configData, draws, PlayerContext.Instance.GetItemNumByConfigID);
        return new(price.m_Key, price.m_Value);
    }

    /// <summary>The tokens that pay for draws; nothing if they don't.</summary>
    public UVector2 Token(int draws) =>
        GetDiscount(draws) is var price && price.x == CityUtil.GetFirstIntInt(configData.PriorityConsume).m_Key
            ? price : UVector2.zero;

    /// <summary>The draws that cost no diamonds: the one that time brings, and one for a token.</summary>
    public int GetFreeTimes() => (IsFree ? 1 : 0) + (Token(1).x > 0 ? 1 : 0);

    public List<LuckyPreData> GetPreListByHero() => Of(ItemBase.ItemType.Hero);

    public List<LuckyPreData> GetPreListBySoldier() => Of(ItemBase.ItemType.Soldier);

    public List<LuckyPreData> GetPreListByItem() => Sorted(preList.Where(entry => (ItemBase.ItemType)entry.itemListConfig.Type
        is not (ItemBase.ItemType.Hero or ItemBase.ItemType.Soldier)));

    private List<LuckyPreData> Of(ItemBase.ItemType type) =>
        Sorted(preList.Where(entry => entry.itemListConfig.Type == (int)type));

    private static List<LuckyPreData> Sorted(IEnumerable<LuckyPreData> entries) =>
        [.. entries.OrderByDescending(entry => entry.itemListConfig.Star)];

    private static int Rest(long end) => (int)Math.Max(end - EngineUtil.GetServerTime(), 0);
}

/// <summary>Something that a pool may bring.</summary>
/// <param name="Chance">Its share of all draws.</param>
public sealed record LuckyPreData(ItemListConfig itemListConfig, int minNum, int maxNum, double Chance)
{
    public HeroDevelopData? heroDevelopData =>
        ConfigDataMgr.Instance.GetRoleListConfig4ID(itemListConfig.ItemID) is { } role ? new(0, role, HeroOwner.Player) : null;

    public SoldierDevelopData? soldierDevelopData =>
        ConfigDataMgr.Instance.GetSoldierListConfig4ID(itemListConfig.ItemID) is { } soldier
            ? new(0, soldier, ConfigDataMgr.Instance) : null;

    /// <param name="outputs">A cell with output tables, of which the first counts.</param>
    /// <param name="draws">How many of ten draws come from it.</param>
    public static IEnumerable<LuckyPreData> Of(string outputs, int draws)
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
