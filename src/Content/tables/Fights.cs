using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>Everything that fights need: the board, positions, monsters and skills.</summary>
static class FightRuleTables
{
    public static void Write(TableSet tables)
    {
        FightBoards.Write(tables);
        FightLineups.Write(tables);
        Monsters.Write(tables);
        foreach (HeroTables.Hero hero in HeroTables.Heroes) HeroSkills.Write(tables, hero.Id, hero.Element, hero.Role);
        WriteConsoleBuffs(tables);
    }

    /// <summary>Writes the buffs that developers can give to fighters in the fight console.</summary>
    private static void WriteConsoleBuffs(TableSet tables)
    {
        new SkillWriter(tables, 40043000, "rune").WithEffect(Attack, 0.2f, rounds: 3).WithEffect(Defense, 0.2f, rounds: 3);
        new SkillWriter(tables, 40016000, "rune").WithEffect(Shield, 0.1f, rounds: 3);
        new SkillWriter(tables, 40047000, "rune").WithEffect(Weaken, -0.1f, rounds: 3);
    }
}
