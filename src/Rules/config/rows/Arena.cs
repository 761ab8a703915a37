/*
 * Holds the arena's table rows for gradings, rankings and rewards as numbers and unparsed text,
 * leaving the calculations to the code that reads them.
 */
namespace VelkGame;

/// <summary>
/// Base, limit and coefficient are stored side by side and not combined here. PlunderRatio and the
/// coefficients are ints, so dividing one by a larger int gives 0: 5 / 100 is 0, while 5 / 100f is
/// 0.05.
/// </summary>
public class ArenaDanGradingConfig
{
    public int ID { get; set; }
    public int DanGrading { get; set; }
    public int Integral { get; set; }
    public int IntegralUpper { get; set; }
    public int FallRate { get; set; }
    public string Name { get; set; } = "";
    public int Dungeon { get; set; }
    public int SearchLow { get; set; }
    public int SearchUpper { get; set; }
    public int AwardBase { get; set; }
    public int AwardLimit { get; set; }
    public int AwardCoef { get; set; }
    public int PuniBase { get; set; }
    public int PuniLimit { get; set; }
    public int PuniCoef { get; set; }
    public int WinGet { get; set; }
    public int LoseGet { get; set; }
    public int ChallengeConsume { get; set; }
    public int RefreshConsume { get; set; }
    public int PlunderRatio { get; set; }
    public string Award { get; set; } = "";
    public int IsHint { get; set; }
}

/// <summary>
/// RankLow and RankUpper are independent values; the code that compares a rank with them decides
/// whether the ends count.
/// </summary>
public class ArenaRankingConfig
{
    public int ID { get; set; }
    public int Sort { get; set; }
    public int RankLow { get; set; }
    public int RankUpper { get; set; }
    public string Award { get; set; } = "";
    public int IsHint { get; set; }
}

public class ArenaRewardsConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public int Value { get; set; }
    public int TopValue { get; set; }
    public string Name { get; set; } = "";
    public string Award { get; set; } = "";
}
