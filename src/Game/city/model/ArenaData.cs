namespace VelkGame;

/// <summary>The arena's building. Its level gives buffs to the player's team in arena fights.</summary>
public sealed class ArenaData : BuildingData
{
    /// <summary>Buff IDs of the current level.</summary>
    public List<int> m_CurrLvBuff => CityUtil.GetInt(m_CurrLevelConfig?.Efficacy);

    public override List<FunctionBtnData> GetFunctionBtnData() => [.. base.GetFunctionBtnData(), new(EMFunctionBtnType.Arena)];
}
