/*
 * Holds settable rows for alliance join conditions, head icons and bosses, where numbers start at
 * 0 and strings at empty instead of null.
 */
namespace VelkGame;

public class AllianceJoinConditionConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public int Value { get; set; }
}

public class AllianceHeadListConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public string Icon { get; set; } = "";
}

/// <summary>
/// The number is IDifficulty here but Difficulty in AllianceBossAwardConfig, so code that compares
/// the two rows needs both names.
/// </summary>
public class AllianceBossInfoConfig
{
    public int ID { get; set; }
    public int IDifficulty { get; set; }
    public int ShowTime { get; set; }
    public int ExistTime { get; set; }
    public string DungeonList { get; set; } = "";
    public string KillAward { get; set; } = "";
    public int SignBox { get; set; }
}

public class AllianceBossAwardConfig
{
    public int ID { get; set; }
    public int Difficulty { get; set; }
    public string Ranking { get; set; } = "";
    public string InevitableDrop { get; set; } = "";
}
