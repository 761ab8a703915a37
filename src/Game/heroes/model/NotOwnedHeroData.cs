namespace VelkGame;

/// <summary>A hero that the player doesn't own yet, with the fragments held and needed to compose it.</summary>
public sealed record NotOwnedHeroData(RoleListConfig m_Config, int m_Num, int m_TotalNum)
{
    public bool m_CanCompose => m_Num >= m_TotalNum;
}
