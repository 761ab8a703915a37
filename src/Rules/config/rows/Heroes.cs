/*
 * Holds the table rows for heroes: models, base data, growth by level, quality, star and
 * awakening, relations, draugs and displayed attributes. RoleListConfig is the centre: its ModelID
 * leads to a model, and its RoleID is repeated on the quality, star and awakening rows. Level rows
 * are the exception, being chosen by Rating, Quality and Level instead of by hero. Lists,
 * attributes and buffs remain text for the reader to parse, and no class here computes or checks
 * anything.
 */
namespace VelkGame;

/// <summary>
/// World and UI settings come in pairs that don't fall back to each other: an unset AvatarScaleUI
/// is 0, not AvatarScale. Scales are ints while rotations are floats, so dividing a scale needs a
/// float operand to keep its fraction.
/// </summary>
public class ModelListConfig
{
    public int ID { get; set; }
    public int ModelID { get; set; }
    public string Resource { get; set; } = "";
    public string ResourceUI { get; set; } = "";
    public string UIBG { get; set; } = "";
    public string UIPlatform { get; set; } = "";
    public int AvatarScale { get; set; }
    public int AvatarScaleUI { get; set; }
    public float DieTime { get; set; }
    public float Rotation { get; set; }
    public float RotationUI { get; set; }
    public float RotationX { get; set; }
    public float RotationXUI { get; set; }
    public string Pos { get; set; } = "";
    public string ShowVoice { get; set; } = "";
}

/// <summary>
/// RoleID, FragmentID and ModelID are three different numbers and shouldn't be swapped in lookups,
/// which the compiler won't notice as they are all ints.
/// </summary>
public class RoleListConfig
{
    public int ID { get; set; }
    public int RoleID { get; set; }
    public int FragmentID { get; set; }
    public int Type { get; set; }
    public int ModelID { get; set; }
    public int Rating { get; set; }
    public int InitialStar { get; set; }
    public int TopStar { get; set; }
    /// <summary>
    /// Lower-case, unlike its neighbours, which matters to case-sensitive lookups by name.
    /// </summary>
    public int profession { get; set; }
    public int MagnaFragment { get; set; }
    public int Gender { get; set; }
    public int Element { get; set; }
    public string Head { get; set; } = "";
    public int NormalAttack { get; set; }
    public int ProactiveSkill { get; set; }
    /// <summary>
    /// Text, while NormalAttack and ProactiveSkill are ints, so it needs parsing before use as a
    /// number.
    /// </summary>
    public string UniteSkill { get; set; } = "";
    public string AutoSkillList { get; set; } = "";
    public string RelationList { get; set; } = "";
    public string Attribute { get; set; } = "";
    public string DraugID { get; set; } = "";
    public string ReadyTurns { get; set; } = "";
}

/// <summary>
/// Holds no RoleID, so heroes with the same Rating and Quality share these rows, and an edit
/// affects them together.
/// </summary>
public class RoleLevelUpConfig
{
    public int ID { get; set; }
    public int Rating { get; set; }
    public int Quality { get; set; }
    public int Level { get; set; }
    public int UpExp { get; set; }
    /// <summary>
    /// Stored, not summed from UpExp. If steps of 100 and 150 are meant to total 250, changing the
    /// first to 120 leaves 250 here until it is edited as well.
    /// </summary>
    public int TotalExp { get; set; }
    public int UpCurrency { get; set; }
    public int TotalCurrency { get; set; }
}

/// <summary>
/// RoleID and Quality pick the row. Attribute and AttributeGrow are separate texts, so a reader of
/// one doesn't get the other.
/// </summary>
public class RoleQualityUpConfig
{
    public int ID { get; set; }
    public int RoleID { get; set; }
    public int Quality { get; set; }
    public int InheritRatio { get; set; }
    public string AttributeGrow { get; set; } = "";
    public string Attribute { get; set; } = "";
    public string EquipList { get; set; } = "";
    public string BUFF { get; set; } = "";
    public int UpCurrency { get; set; }
    public int TotalCurrency { get; set; }
    public string ConsumeList { get; set; } = "";
}

/// <summary>
/// RoleID and Star pick the row. The Total values are stored beside the Up values and don't follow
/// when those change.
/// </summary>
public class RoleStarUpConfig
{
    public int ID { get; set; }
    public int RoleID { get; set; }
    public int Star { get; set; }
    public string Attribute { get; set; } = "";
    public int UpFragment { get; set; }
    public int UpConsume { get; set; }
    public int TotalFragment { get; set; }
    public int TotalConsume { get; set; }
    public string ConsumeList { get; set; } = "";
    public string BUFF { get; set; } = "";
}

/// <summary>
/// Value is text here but an int on RoleRelationLevelConfig, the table that RelationID leads to for
/// the levels.
/// </summary>
public class RoleRelationListConfig
{
    public int ID { get; set; }
    public int RelationID { get; set; }
    public string Name { get; set; } = "";
    public int Type { get; set; }
    public string Value { get; set; } = "";
}

public class RoleRelationLevelConfig
{
    public int ID { get; set; }
    public int RelationID { get; set; }
    public int Level { get; set; }
    public int Value { get; set; }
    public string Attribute { get; set; } = "";
    public string Describe { get; set; } = "";
    public string BUFF { get; set; } = "";
}

/// <summary>
/// DraugID leads to the RoleDraugLevelConfig rows. BaseAttribute and UpAttribute are kept apart,
/// and nothing here adds them up for a level.
/// </summary>
public class RoleDraugListConfig
{
    public int ID { get; set; }
    public int DraugID { get; set; }
    public int Type { get; set; }
    public int Star { get; set; }
    public int Weight { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Describe { get; set; } = "";
    public string BaseAttribute { get; set; } = "";
    public string UpAttribute { get; set; } = "";
    public string BUFF { get; set; } = "";
}

public class RoleDraugLevelConfig
{
    public int ID { get; set; }
    public int DraugID { get; set; }
    public int Level { get; set; }
    public string Attribute { get; set; } = "";
}

/// <summary>
/// A row describes one change, from NowStar to FutureStar, so choosing a result means gathering the
/// rows with the same NowStar first.
/// </summary>
public class RoleDraugRinseConfig
{
    public int ID { get; set; }
    public int NowStar { get; set; }
    public int FutureStar { get; set; }
    public int Weight { get; set; }
}

/// <summary>
/// Has no DraugID, so the costs can't differ between draugs. Both totals are stored and need
/// editing along with their steps.
/// </summary>
public class RoleDraugFrameUpConfig
{
    public int ID { get; set; }
    public int Level { get; set; }
    public int UpExp { get; set; }
    public int TotalExp { get; set; }
    public int UpGold { get; set; }
    public int TotalGold { get; set; }
}

public class PanelAttributeShowConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Indexes { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public int ShowPriority { get; set; }
    public int ShowMode { get; set; }
    public int ValueMode { get; set; }
    /// <summary>
    /// Default and Fighting are floats, unlike the int Fighting on the city rows, so adding them
    /// together gives a float.
    /// </summary>
    public float Default { get; set; }
    public float Fighting { get; set; }
    public int IsInherit { get; set; }
    public int Hierarchy { get; set; }
    public int AddShowMode { get; set; }
}

/// <summary>
/// Follows the pattern of the star rows, with Awaken as the step, but has only ConsumeList for
/// costs and no totals.
/// </summary>
public class RoleAwakenUpConfig
{
    public int ID { get; set; }
    public int RoleID { get; set; }
    public int Awaken { get; set; }
    public string Attribute { get; set; } = "";
    public string BUFF { get; set; } = "";
    public string ConsumeList { get; set; } = "";
}

public class RoleDraugRinseConsumeConfig
{
    public int ID { get; set; }
    public int Time { get; set; }
    public int Consume { get; set; }
}
