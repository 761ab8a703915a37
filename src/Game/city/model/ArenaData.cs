namespace VelkGame;

/// <summary>The arena's building. Its level strengthens the player's defense there.</summary>
public sealed class ArenaData : BuildingData
{
    /// <summary>The buffs of the present level.</summary>
    public List<int> m_CurrLvBuff => CityUtil.GetInt(m_CurrLevelConfig?.Efficacy);

    public override List<FunctionBtnData> GetFunctionBtnData() => [.. base.GetFunctionBtnData(), new(EMFunctionBtnType.Arena)];
}
