using Common;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>The row of the player's VIP level.</summary>
    public VipPrivilegeConfig? Vip => Config.VipPrivilegeConfigs.Value?.Values
        .LastOrDefault(row => row.TotalExp <= Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP));

    /// <summary>Gives all that lies in a chest.</summary>
    public List<Item> GiveChest(int chest) =>
        Give(Config.GetChestOutputByItemID(chest).Values.SelectMany(row => CityUtil.GetIntInt(row.ItemID)));

    /// <summary>Draws one row of an output table, gives what it holds, and lists that for the reply.</summary>
    public List<Item> GiveRandomItem(int outputId) => PickRandomItem(outputId) is { m_Key: > 0 } drawn ? Give([drawn]) : [];

    /// <summary>Draws one row of an output table; item 0 for nothing.</summary>
    /// <param name="canPick">Which items may come; all without it.</param>
    public IntInt PickRandomItem(int outputId, Predicate<int>? canPick = null)
    {
        CommonItemOutputConfig? drawn = PickByWeight(
            Config.GetCommonItemOutputListByID(outputId).Values,
            row => canPick?.Invoke(Held(row)!.m_Key1) == false ? 0 : row.Weight);
        return Held(drawn) is { } item ? new(item.m_Key1, Random.Next(item.m_Key2, item.m_Value + 1)) : new(0, 0);

        static IntIntInt? Held(CommonItemOutputConfig? row) => CityUtil.GetIntIntInt(row?.ItemNumber).FirstOrDefault();
    }
}
