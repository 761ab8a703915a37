using Common;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>The table row of the player's VIP level.</summary>
    public VipPrivilegeConfig? Vip => Config.VipPrivilegeConfigs.Value?.Values
        .LastOrDefault(row => row.TotalExp <= Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP));

    /// <summary>Gives the player everything in a chest.</summary>
    public List<Item> GiveChest(int chest) =>
        Give(Config.GetChestOutputByItemID(chest).Values.SelectMany(row => CityUtil.GetIntInt(row.ItemID)));

    /// <summary>Picks an item from an output table and gives it to the player. Returns a list for the reply.</summary>
    public List<Item> GiveRandomItem(int outputId)
    {
        IntInt item = PickRandomItem(outputId);
        return item.m_Key > 0 ? Give([item]) : [];
    }

    /// <summary>Picks an item from an output table, with a random count. If there's nothing to pick, the item ID is 0.</summary>
    /// <param name="canPick">Returns whether an item can be picked. If null, all items can.</param>
    public IntInt PickRandomItem(int outputId, Predicate<int>? canPick = null)
    {
        CommonItemOutputConfig? picked = PickByWeight(Config.GetCommonItemOutputListByID(outputId).Values, GetWeight);
        IntIntInt? range = GetItemCountRange(picked);
        if (range == null) return new(0, 0);

        (int itemId, int minCount, int maxCount) = (range.m_Key1, range.m_Key2, range.m_Value);
        return new(itemId, Random.Next(minCount, maxCount + 1));

        int GetWeight(CommonItemOutputConfig row)
        {
            bool isPossible = canPick == null || canPick(GetItemCountRange(row)!.m_Key1);
            return isPossible ? row.Weight : 0;
        }

        static IntIntInt? GetItemCountRange(CommonItemOutputConfig? row) =>
            CityUtil.GetIntIntInt(row?.ItemNumber).FirstOrDefault();
    }
}
