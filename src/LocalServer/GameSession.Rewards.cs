using Common;

namespace VelkGame.LocalServer;

// What the player wins: of whatever kind, by its number in the item list.
public sealed partial class GameSession
{
    /// <summary>The row of the player's VIP level.</summary>
    public VipPrivilegeConfig? Vip => Config.VipPrivilegeConfigs.Value?.Values
        .LastOrDefault(row => row.TotalExp <= Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP));

    /// <summary>Gives a currency or items and tells what was gained, for the reply's list.</summary>
    public Item Reward(int itemId, int count)
    {
        if (Config.ItemListConfigs.Value?[itemId]?.Type != (int)ItemBase.ItemType.Coin) return GiveItem(itemId, count);
        Give((CURRENCY_TYPE)itemId, count);
        return new Item { configId = itemId, count = count };
    }

    /// <summary>Draws one row of an output table by weight and adds what it gave to <paramref name="gained"/>.</summary>
    public void Draw(int outputId, List<Item> gained)
    {
        Dictionary<int, CommonItemOutputConfig> rows = Config.GetCommonItemOutputListByID(outputId);
        int lot = Random.Shared.Next(rows.Values.Sum(row => row.Weight));
        CommonItemOutputConfig drawn = rows.Values.First(row => (lot -= row.Weight) < 0);
        foreach (IntIntInt item in CityUtil.GetIntIntInt(drawn.ItemNumber))
            gained.Add(Reward(item.m_Key1, Random.Shared.Next(item.m_Key2, item.m_Value + 1)));
    }
}
