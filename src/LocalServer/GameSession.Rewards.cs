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
    public List<Item> GiveRandomItem(int outputId) => PickRandomItem(outputId) is { m_Key: > 0 } drawn ? Give([drawn]) : [];

    /// <summary>Picks an item from an output table, with a random count. The item ID is 0 if there is none.</summary>
    /// <param name="canPick">Whether an item can be picked. If null, all can.</param>
    public IntInt PickRandomItem(int outputId, Predicate<int>? canPick = null)
    {
        CommonItemOutputConfig? drawn = PickByWeight(
            Config.GetCommonItemOutputListByID(outputId).Values,
            row => canPick?.Invoke(Held(row)!.m_Key1) == false ? 0 : row.Weight);
        return Held(drawn) is { } item ? new(item.m_Key1, Random.Next(item.m_Key2, item.m_Value + 1)) : new(0, 0);

        static IntIntInt? Held(CommonItemOutputConfig? row) => CityUtil.GetIntIntInt(row?.ItemNumber).FirstOrDefault();
    }
}
