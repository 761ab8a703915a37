namespace VelkGame.Content;

/// <summary>The rules of battle. The board, the line-ups and the monsters have files of their own.</summary>
static class BattleTables
{
    public static void Write(TableSet t)
    {
        BattleBoard.Write(t);
        BattleLineups.Write(t);
        BattleMonsters.Write(t);
        foreach (HeroTables.Hero hero in HeroTables.Heroes) HeroSkills.Write(t, hero.Id, hero.Element, hero.Role);
    }
}
