/*
 * Holds the rows that set up a fight: monsters, formations, difficulty, board pieces and board
 * contents. A monster group is gathered by MonsterGroupID and split by Wave, and FormationID with
 * PositionSort then leads to a place in FormationCoordinateConfig. EmbattleEffectConfig names a
 * formation by the same FormationID. These are plain values with no links or checks, so a number
 * without a matching row shows up only when a reader searches for it.
 */
namespace VelkGame;

/// <summary>
/// Several rows can share a MonsterGroupID, so a search for a group should collect a list rather
/// than stop at the first match.
/// </summary>
public class SceneDungeonMonsterConfig
{
    public int ID { get; set; }
    public int MonsterGroupID { get; set; }
    public int Wave { get; set; }
    public int FormationID { get; set; }
    public int PositionSort { get; set; }
    public int MonsterID { get; set; }
    public int AvatarScale { get; set; }
    public int Grade { get; set; }
    public int SkillLv { get; set; }
    public string ReadyTurns { get; set; } = "";
    public string Attribute { get; set; } = "";
    public string BUFF { get; set; } = "";
}

/// <summary>
/// A place needs both FormationID and PositionSort. Coordinate is text and has to be parsed before
/// it can be used as a position.
/// </summary>
public class FormationCoordinateConfig
{
    public int ID { get; set; }
    public int FormationID { get; set; }
    public int PositionSort { get; set; }
    public string Coordinate { get; set; } = "";
    public int PositionSkewing { get; set; }
    public string SufferAttackRange { get; set; } = "";
    public string ReadyTurns { get; set; } = "";
}

/// <summary>
/// The five attributes and five buffs are separate properties, not arrays, so a reader has to name
/// them one by one and adding a sixth means changing that reader too. EmbattleID and Level together
/// tell the rows apart.
/// </summary>
public class EmbattleEffectConfig
{
    public int ID { get; set; }
    public int EmbattleID { get; set; }
    public int Level { get; set; }
    public string Unlock { get; set; } = "";
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public int FormationID { get; set; }
    public string Attribute1 { get; set; } = "";
    public string Attribute2 { get; set; } = "";
    public string Attribute3 { get; set; } = "";
    public string Attribute4 { get; set; } = "";
    public string Attribute5 { get; set; } = "";
    public string BUFF1 { get; set; } = "";
    public string BUFF2 { get; set; } = "";
    public string BUFF3 { get; set; } = "";
    public string BUFF4 { get; set; } = "";
    public string BUFF5 { get; set; } = "";
}

public class SceneDifficultyLevelConfig
{
    public int ID { get; set; }
    public int Integral { get; set; }
    public string ModPro_1 { get; set; } = "";
    public string ModPro_2 { get; set; } = "";
}

public class SceneDifficultyControlConfig
{
    public int ID { get; set; }
    public int Event { get; set; }
    public int Value { get; set; }
    public int Integral { get; set; }
    public int Range { get; set; }
    public int Time { get; set; }
}

public class ElementListConfig
{
    public int ID { get; set; }
    /// <summary>
    /// A string, whereas Element on RoleListConfig is an int, so the two don't compare directly.
    /// </summary>
    public string ElementID { get; set; } = "";
    public int Type { get; set; }
    public int Attribute { get; set; }
    public string Icon { get; set; } = "";
    public int Cost { get; set; }
    public float ShowTime { get; set; }
    public float DelTime { get; set; }
    /// <summary>
    /// This and the next two flags are ints, which C# doesn't accept as conditions, so they have to
    /// be compared with a number.
    /// </summary>
    public int IsCoexistence { get; set; }
    public int IsFixed { get; set; }
    public int IsBlocked { get; set; }
    public string BoutCondition { get; set; } = "";
    public string BoutEffect { get; set; } = "";
    public string ClearCondition { get; set; } = "";
    public string ClearEffect { get; set; } = "";
    public string IconChange { get; set; } = "";
}

/// <summary>
/// Active and Passivity give the pair a direction: a row with 1 and 2 says nothing about 2 against
/// 1, which needs a row of its own. HarmRatio is an int, so integer division would drop its
/// fraction.
/// </summary>
public class ElementRestrainConfig
{
    public int ID { get; set; }
    public int Active { get; set; }
    public int Passivity { get; set; }
    public int RestrainType { get; set; }
    public int HarmRatio { get; set; }
}

public class SceneDungeonChessboardConfig
{
    public int ID { get; set; }
    public int ChessboardID { get; set; }
    public string Content { get; set; } = "";
    public string Replenishment { get; set; } = "";
    public string ReplenishChess { get; set; } = "";
    public string ReplenishSpecial { get; set; } = "";
}
