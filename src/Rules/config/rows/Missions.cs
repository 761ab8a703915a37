/*
 * Holds the table rows for stage, daily, glory and alliance tasks, along with the daily reward
 * boxes. Stage groups are found by GroupID and linked by NextGroupID, and glory tasks by
 * TaskGroupID and NextTaskID. The four task classes repeat the same VipLevel, PlayerLevel,
 * BuildingLevel and SceneDungeon properties without a common base, so a new requirement has to be
 * added to them one by one. Player progress isn't stored here.
 */
namespace VelkGame;

public class StageTaskGroupListConfig
{
    public int ID { get; set; }
    public int GroupID { get; set; }
    public int Sort { get; set; }
    /// <summary>
    /// Reads 0 when unset, so a walk along the groups has to end when no group matches.
    /// </summary>
    public int NextGroupID { get; set; }
    public string Title { get; set; } = "";
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Banner1 { get; set; } = "";
    public string Banner2 { get; set; } = "";
    public string Award { get; set; } = "";
    public int IsHint { get; set; }
}

/// <summary>
/// GroupID leads back to StageTaskGroupListConfig, which has an Award of its own, separate from the
/// one on the task.
/// </summary>
public class StageTaskSubListConfig
{
    public int ID { get; set; }
    public int GroupID { get; set; }
    public int TaskID { get; set; }
    public string Describe { get; set; } = "";
    public string Value { get; set; } = "";
    public string Award { get; set; } = "";
    public string Trace { get; set; } = "";
    public string Icon { get; set; } = "";
    public int VipLevel { get; set; }
    public int PlayerLevel { get; set; }
    /// <summary>
    /// A string among int requirements: it needs parsing, and an unset one is empty where the
    /// others are 0.
    /// </summary>
    public string BuildingLevel { get; set; } = "";
    public int SceneDungeon { get; set; }
}

/// <summary>
/// Has both Integral and Award, and EverydayTaskBoxListConfig has the two as well, so points and
/// rewards of a task mustn't be mixed up with those of a box.
/// </summary>
public class EverydayTaskListConfig
{
    public int ID { get; set; }
    public int TaskID { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Value { get; set; } = "";
    public int Integral { get; set; }
    public string Trace { get; set; } = "";
    public string Icon { get; set; } = "";
    public int VipLevel { get; set; }
    public int PlayerLevel { get; set; }
    public string BuildingLevel { get; set; } = "";
    public int SceneDungeon { get; set; }
    public string Award { get; set; } = "";
}

public class EverydayTaskBoxListConfig
{
    public int ID { get; set; }
    public int FortLv { get; set; }
    public int Integral { get; set; }
    /// <summary>
    /// The only float in these rows; casting it to int would drop the fraction, turning 0.5 into 0.
    /// </summary>
    public float UnitPlan { get; set; }
    public string Icon { get; set; } = "";
    public string Icon1 { get; set; } = "";
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Award { get; set; } = "";
}

/// <summary>
/// The group number is called TaskGroupID here, not GroupID as on stage tasks, and there is no
/// group class for it, so the title and order are on the task itself.
/// </summary>
public class GloryTaskSubListConfig
{
    public int ID { get; set; }
    public int TaskGroupID { get; set; }
    public int TaskID { get; set; }
    public int Sort { get; set; }
    public int NextTaskID { get; set; }
    public string Title { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Award { get; set; } = "";
    public string Value { get; set; } = "";
    public string Trace { get; set; } = "";
    public string Icon { get; set; } = "";
    public int VipLevel { get; set; }
    public int PlayerLevel { get; set; }
    public string BuildingLevel { get; set; } = "";
    public int SceneDungeon { get; set; }
}

/// <summary>
/// Carries no Describe, Value or Trace, so code written for the other task rows can't read a goal
/// from this one. Star, Weight and FinishTime exist here instead.
/// </summary>
public class AllianceTaskListConfig
{
    public int ID { get; set; }
    public int TaskID { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public int Star { get; set; }
    public int Weight { get; set; }
    public int FinishTime { get; set; }
    public int FinishDim { get; set; }
    public string Award { get; set; } = "";
    public int VipLevel { get; set; }
    public int PlayerLevel { get; set; }
    public string BuildingLevel { get; set; } = "";
    public int SceneDungeon { get; set; }
}
