using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// Bonds, which improve a hero's attributes. Every hero has three: with another hero of the same element, with another hero of
/// the same role, and with their own draugs.
/// </summary>
static class BondTables
{
    private const int RoleCount = 4;
    private const int DraugSlots = 4;
    private const int ElementBond = 1, RoleBond = 2, DraugBond = 3;

    private static readonly int[] RequiredStars = [1, 3, 5, 7];

    public static IEnumerable<int> GetIds(HeroTables.Hero hero) =>
        [GetId(hero, ElementBond), GetId(hero, RoleBond), GetId(hero, DraugBond)];

    public static void Write(TableSet tables)
    {
        foreach (HeroTables.Hero hero in HeroTables.Heroes)
        {
            // Each hero's friends have the next role or the next element. For example, the friends of the flame attacker are the
            // flame guardian and the rune attacker.
            var nextRole = (HeroRole)(((int)hero.Role + 1) % RoleCount);
            int nextElement = hero.Element % Elements.Count + 1;
            HeroTables.Hero elementFriend = FindHero(hero.Element, nextRole);
            HeroTables.Hero roleFriend = FindHero(nextElement, hero.Role);
            WriteBond(tables, hero, ElementBond, $"BondElement{hero.Element}", elementFriend, bonus: Attack);
            WriteBond(tables, hero, RoleBond, $"BondRole{(int)hero.Role + 1}", roleFriend, bonus: Life);
            WriteDraugBond(tables, hero);
        }
    }

    private static int GetId(HeroTables.Hero hero, int bond) => hero.Id * 10 + bond;

    private static HeroTables.Hero FindHero(int element, HeroRole role) =>
        HeroTables.Heroes.Single(hero => hero.Element == element && hero.Role == role);

    private static void WriteBond(
        TableSet tables, HeroTables.Hero hero, int bond, string name, HeroTables.Hero friend, FightPropertyType bonus)
    {
        int id = GetId(hero, bond);
        tables.Add(
            new RoleRelationListConfig
            {
                RelationID = id,
                Name = name,
                Type = (int)EMRelationType.RelationStar,
                Value = $"{friend.Id}",
            },
            id);
        for (int level = 1; level <= RequiredStars.Length; level++)
            WriteLevel(tables, id, level, RequiredStars[level - 1], Cell.Rate(bonus, 0.04 * level));
    }

    /// <summary>
    /// Writes a hero's bond with their draugs. A level only applies if the draugs have exactly the required number of stars in
    /// total, so there's a level for every possible total.
    /// </summary>
    private static void WriteDraugBond(TableSet tables, HeroTables.Hero hero)
    {
        const int maxDraugStars = 5;
        int id = GetId(hero, DraugBond);
        tables.Add(
            new RoleRelationListConfig { RelationID = id, Name = "BondDraugs", Type = (int)EMRelationType.DraugStars }, id);
        for (int stars = 1; stars <= DraugSlots * maxDraugStars; stars++)
            WriteLevel(tables, id, level: stars, value: stars, Cell.Rate(Defense, 0.01 * stars));
    }

    private static void WriteLevel(TableSet tables, int id, int level, int value, string attribute) => tables.Add(
        new RoleRelationLevelConfig
        {
            RelationID = id,
            Level = level,
            Value = value,
            Attribute = attribute,
            Describe = "BondDescribe",
        },
        id, level);
}
