namespace VelkGame.LocalServer;

/// <summary>How fights change cups.</summary>
public static class ArenaCups
{
    /// <summary>So many cups ahead, somebody is expected to win ten times as often as to lose.</summary>
    private const double Scale = 400;

    /// <summary>
    /// What a victory brings and a defeat costs. The less somebody was expected to win, the more he gains by it, and the less he
    /// loses otherwise.
    /// </summary>
    public static (int Win, int Lose) AtStake(ArenaDanGradingConfig grade, int mine, int theirs)
    {
        double expected = 1 / (1 + Math.Pow(10, (theirs - mine) / Scale));
        int win = (int)Math.Round(2 * grade.AwardBase * (1 - expected));
        int lose = (int)Math.Round(2 * grade.PuniBase * expected);
        return (Math.Clamp(win, grade.AwardCoef, grade.AwardLimit), Math.Min(lose, grade.PuniLimit));
    }

    /// <summary>
    /// The cups after a defeat. Who stands above the start of his grade doesn't fall below it at once: the grade protects him.
    /// </summary>
    public static (int Cups, bool Protected) AfterDefeat(ArenaDanGradingConfig grade, int cups, int lose) =>
        cups == grade.Integral && grade.DanGrading > 1 ? (cups - lose, false)
        : cups - lose < grade.Integral || lose == 0 ? (Math.Max(cups - lose, grade.Integral), true)
        : (cups - lose, false);
}
