namespace VelkGame;

/// <summary>A hero that the player doesn't have yet.</summary>
/// <param name="m_Num">Number of the hero's fragments that the player has.</param>
/// <param name="m_TotalNum">Number of fragments needed to get the hero.</param>
public sealed record NotOwnedHeroData(RoleListConfig m_Config, int m_Num, int m_TotalNum)
{
    public bool m_CanCompose => m_Num >= m_TotalNum;
}
