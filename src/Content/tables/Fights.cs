using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>Everything that fights need: the board, the positions, the monsters and the skills.</summary>
static class FightRuleTables
{
    public static void Write(TableSet t)
    {
        FightBoards.Write(t);
        FightLineups.Write(t);
        Monsters.Write(t);
        foreach (HeroTables.Hero hero in HeroTables.Heroes) HeroSkills.Write(t, hero.Id, hero.Element, hero.Role);
        WriteTrialBuffs(t);
    }

    /// <summary>Writes the buffs that developers can give to fighters in the fight console.</summary>
    private static void WriteTrialBuffs(TableSet t)
    {
        new SkillWriter(t, 40043000, "rune").With(Attack, 0.2f, bouts: 3).With(Defense, 0.2f, bouts: 3);
        new SkillWriter(t, 40016000, "rune").With(Shield, 0.1f, bouts: 3);
        new SkillWriter(t, 40047000, "rune").With(Weaken, -0.1f, bouts: 3);
    }
}
