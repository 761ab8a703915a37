using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>The rules of battle. The board, the line-ups and the monsters have files of their own.</summary>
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

    /// <summary>The buffs that developers give fighters with the fight's console.</summary>
    private static void WriteTrialBuffs(TableSet t)
    {
        new SkillWriter(t, 40043000, "rune").With(Attack, 0.2f, bouts: 3).With(Defense, 0.2f, bouts: 3);
        new SkillWriter(t, 40016000, "rune").With(Shield, 0.1f, bouts: 3);
        new SkillWriter(t, 40047000, "rune").With(Weaken, -0.1f, bouts: 3);
    }
}
