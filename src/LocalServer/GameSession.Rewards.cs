using Common;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>The row of the player's VIP level.</summary>
    public VipPrivilegeConfig? Vip => Config.VipPrivilegeConfigs.Value?.Values
        .LastOrDefault(row => row.TotalExp <= Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP));

    /// <summary>Draws one row of an output table, gives what it holds, and lists that for the reply.</summary>
    public List<Item> GiveOutput(int outputId)
    {
        CommonItemOutputConfig? drawn = Draw(Config.GetCommonItemOutputListByID(outputId).Values, row => row.Weight);
        return Give(CityUtil.GetIntIntInt(drawn?.ItemNumber)
            .Select(item => new IntInt(item.m_Key1, Random.Shared.Next(item.m_Key2, item.m_Value + 1))));
    }
}
