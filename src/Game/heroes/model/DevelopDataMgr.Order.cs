namespace VelkGame;

// Sorts heroes and soldiers for the screens that list them.
public sealed partial class DevelopDataMgr
{
    public List<HeroDevelopData> SortedHeroes =>
    [
        .. _heroes.Values
            .OrderByDescending(hero => hero.m_Rating)
            .ThenByDescending(hero => hero.m_Stars)
            .ThenByDescending(hero => hero.m_Level)
            .ThenBy(hero => hero.m_RoleID),
    ];

    /// <summary>Heroes that the player doesn't have yet, starting with those that the player has enough fragments for.</summary>
    public List<NotOwnedHeroData> SortedNotOwnedHeroes =>
    [
        .. GetNotOwnedHeroData().Values
            .OrderByDescending(hero => hero.m_CanCompose)
            .ThenByDescending(hero => hero.m_Config.Rating)
            .ThenByDescending(hero => hero.m_Config.InitialStar)
            .ThenBy(hero => hero.m_Config.RoleID),
    ];

    public List<SoldierDevelopData> SortedSoldiers =>
    [
        .. _soldiers.Values
            .OrderByDescending(soldier => soldier.m_Rating)
            .ThenByDescending(soldier => soldier.m_Stars)
            .ThenByDescending(soldier => soldier.m_Level)
            .ThenBy(soldier => soldier.m_SoldierID),
    ];
}
