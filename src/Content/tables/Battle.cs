namespace VelkGame.Content;

/// <summary>The rules of battle. The board, the line-ups and the monsters have files of their own.</summary>
static class BattleTables
{
    public static void Write(TableSet t)
    {
        BattleBoard.Write(t);
        BattleLineups.Write(t);
        BattleMonsters.Write(t);
        for (int hero = 1001; hero <= 1020; hero++)
            HeroSkills.Write(t, hero, (hero - 1001) % 5 + 1, (HeroRole)((hero - 1001) / 5));
    }
}
