namespace VelkGame;

/// <summary>A bond of a hero. Its level depends on the stars of the related heroes, or on those of the hero's draugs.</summary>
public sealed class HeroRelationData(HeroDevelopData hero, int relationId)
{
    private const int MaxStars = 7;

    public int m_HeroUid => hero.m_Uid;
    public int m_CurrHeroConfigID => hero.m_RoleID;
    public int m_RelationID { get; } = relationId;
    public RoleRelationListConfig? m_Config { get; } = hero.m_Owner.Config.GetRelationConfigByID(relationId);
    public EMRelationType m_Type => (EMRelationType)(m_Config?.Type ?? 0);

    /// <summary>The bond's levels, with their requirements and bonuses.</summary>
    public Dictionary<int, RoleRelationLevelConfig> m_LevelConfigDic { get; } =
        hero.m_Owner.Config.GetRelationLevelConfigsByID(relationId);

    public string m_Name => hero.m_Owner.Config.GetLanguageSetting(m_Config?.Name ?? "");

    /// <summary>Current level of the bond; 0 if the bond isn't active.</summary>
    public int m_CurrLevel => m_Type switch
    {
        EMRelationType.RelationStar => FindHighestReachedLevel(row => row.Value <= GetLowestStars()),
        EMRelationType.DraugStars =>
            FindHighestReachedLevel(row => row.Value == hero.m_HeroDraugList.Sum(draug => draug.m_DraugStar)),
        _ => 0,
    };

    /// <summary>Bonus of the current level. If the bond isn't active, the ID of the bonus's attribute is 0.</summary>
    public IntIntFloat m_CurrValue => CityUtil.GetFirstIntIntFloat(m_LevelConfigDic.GetValueOrDefault(m_CurrLevel)?.Attribute);

    private int FindHighestReachedLevel(Func<RoleRelationLevelConfig, bool> isReached) =>
        m_LevelConfigDic.LastOrDefault(level => isReached(level.Value)).Key;

    /// <summary>
    /// Returns the lowest number of stars among the bond's other heroes, or -1 if the owner doesn't have all of them.
    /// </summary>
    private int GetLowestStars()
    {
        int lowest = MaxStars;
        foreach (int roleId in CityUtil.GetInt(m_Config?.Value))
        {
            if (hero.m_Owner.GetHeroStars(roleId) is not { } stars) return -1;
            lowest = Math.Min(lowest, stars);
        }
        return lowest;
    }
}
