namespace VelkGame.LocalServer;

/// <summary>Calculates cup gains and losses, similar to Elo ratings.</summary>
public static class ArenaCups
{
    /// <summary>With a lead of this many cups, a player is expected to win ten times as often as they lose.</summary>
    private const double Scale = 400;

    /// <summary>Returns the cups won by a victory and lost by a defeat, depending on the opponent's strength.</summary>
    public static (int Win, int Lose) GetCupsAtStake(ArenaDanGradingConfig grade, int mine, int theirs)
    {
        double expected = 1 / (1 + Math.Pow(10, (theirs - mine) / Scale));
        int win = (int)Math.Round(2 * grade.AwardBase * (1 - expected));
        int lose = (int)Math.Round(2 * grade.PuniBase * expected);
        return (Math.Clamp(win, grade.AwardCoef, grade.AwardLimit), Math.Min(lose, grade.PuniLimit));
    }

    /// <summary>
    /// Returns the player's cups after a defeat, and whether grade protection applied. Players above the grade's minimum can't
    /// fall below it. Players exactly at the minimum can drop to a lower grade, except in the first one.
    /// </summary>
    public static (int Cups, bool Protected) GetCupsAfterDefeat(ArenaDanGradingConfig grade, int cups, int lose)
    {
        int newCups = cups - lose;
        int minCups = grade.Integral;
        bool canLoseGrade = cups == minCups && grade.DanGrading > 1;
        if (canLoseGrade) return (newCups, false);

        // In the first grade, a defeat costs no cups. This counts as protection, too.
        bool isProtected = newCups < minCups || lose == 0;
        return (Math.Max(newCups, minCups), isProtected);
    }
}
