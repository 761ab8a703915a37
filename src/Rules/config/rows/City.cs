/*
 * Holds the table rows for the city's building plots, buildings, queues, training, research and
 * crafting. General facts and per-level facts are kept apart: BuildID joins a building to its
 * level rows, and ScienceID joins a science to its own. Costs, conditions and effects stay as text
 * until a reader parses them, while times and instant-finish prices are ints. Nothing is looked up
 * or validated here.
 */
namespace VelkGame;

public class CityBuildingBaseConfig
{
    public int ID { get; set; }
    public int BaseID { get; set; }
    public int BaseType { get; set; }
    public string Node { get; set; } = "";
    public int DefaultBuild { get; set; }
    /// <summary>
    /// Text, unlike the int BaseType, so it can't be compared with a type number until it is
    /// parsed.
    /// </summary>
    public string AllowBuildType { get; set; } = "";
    public int UnlockLv { get; set; }
    public string Shadow { get; set; } = "";
}

/// <summary>
/// Level limits sit here and the figures for a level in CityBuildingLevelUpConfig, so raising TopLv
/// also calls for rows that cover the new levels.
/// </summary>
public class CityBuildingBuildConfig
{
    public int ID { get; set; }
    public int BuildID { get; set; }
    public int InitialLv { get; set; }
    public int TopLv { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Resource { get; set; } = "";
    public int UnlockLv { get; set; }
    /// <summary>
    /// The lower-case name matters to lookups by name, which are case-sensitive in C# unless told
    /// otherwise.
    /// </summary>
    public string sound { get; set; } = "";
    public int BuildPriority { get; set; }
}

public class CityBuildingQueueConfig
{
    public int ID { get; set; }
    public int Sort { get; set; }
    public int Type { get; set; }
    public string UnlockCost { get; set; } = "";
    public int UnlockTime { get; set; }
}

/// <summary>
/// BuildID and BuildLv together pick a row; BuildID alone can match several levels.
/// </summary>
public class CityBuildingLevelUpConfig
{
    public int ID { get; set; }
    public int BuildID { get; set; }
    public int BuildLv { get; set; }
    public string Efficacy { get; set; } = "";
    public string UpConsume { get; set; } = "";
    public string UpCondition { get; set; } = "";
    public int UpTime { get; set; }
    public int PayFinish { get; set; }
    public string UpAward { get; set; } = "";
    public int DismantleTime { get; set; }
    public int PayDismantle { get; set; }
    public string DoubleEffect { get; set; } = "";
    public string DoubleConsume { get; set; } = "";
    public string Facade { get; set; } = "";
    /// <summary>
    /// UpFighting and Fighting are stored separately, so changing one leaves the other as it was.
    /// </summary>
    public int UpFighting { get; set; }
    public int Fighting { get; set; }
    public int PlayerExp { get; set; }
    public int MomentFinishTime { get; set; }
}

public class CityBuildingTrainingCampConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int TrainingItem { get; set; }
    public string TrainingName { get; set; } = "";
    public string TrainingDescribe { get; set; } = "";
    public string Icon { get; set; } = "";
    public int Element { get; set; }
    public int UnlockLv { get; set; }
    public string TrainConsume { get; set; } = "";
    public int TrainTime { get; set; }
    public int MomentTrainConsume { get; set; }
    public int OutputID { get; set; }
}

/// <summary>
/// PreconditionNode is a string while Node is an int, so checking one against the other takes a
/// parse or a conversion first.
/// </summary>
public class CityBuildingAcademyConfig
{
    public int ID { get; set; }
    public int ScienceID { get; set; }
    public int Type { get; set; }
    public int Node { get; set; }
    public string PreconditionNode { get; set; } = "";
    public int UnlockLv { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public int InitialLevel { get; set; }
    public int TopLevel { get; set; }
}

/// <summary>
/// ScienceID leads back to CityBuildingAcademyConfig, and Level tells the rows of one science
/// apart. CurrencyConsume and ResearchConsume are separate texts, so a reader that needs the full
/// cost has to look at both.
/// </summary>
public class CityBuildingAcademyScienceLevelUpConfig
{
    public int ID { get; set; }
    public int ScienceID { get; set; }
    public int Level { get; set; }
    public string Attribute { get; set; } = "";
    public string Describe { get; set; } = "";
    public string CurrencyConsume { get; set; } = "";
    public int ResearchTime { get; set; }
    public int MomentFinishConsume { get; set; }
    public string BUFF { get; set; } = "";
    public string ResearchConsume { get; set; } = "";
    public string ResearchCondition { get; set; } = "";
    public int Fighting { get; set; }
}

/// <summary>
/// Keyed by ItemID as well as by the row's own ID; the item's name and icon are in ItemListConfig,
/// not here.
/// </summary>
public class CityBuildingWorkshopConfig
{
    public int ID { get; set; }
    public int ItemID { get; set; }
    public int UnlockLv { get; set; }
    public string CraftConsume { get; set; } = "";
    public int CraftTime { get; set; }
    public int MomentCraftConsume { get; set; }
}
