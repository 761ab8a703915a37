/*
 * Defines plain row types for general settings, text, sounds, resources, gift keys and the data
 * version. The types are independent of each other and have no methods, so they neither check nor
 * convert what they hold. Unset text is empty and unset numbers are 0.
 */
namespace VelkGame;

public class CoefficientFunctionConfig
{
    public int ID { get; set; }
    public string Name { get; set; } = "";
    /// <summary>
    /// A float holds whole numbers exactly only up to 16,777,216, so larger settings may be
    /// rounded.
    /// </summary>
    public float Value { get; set; }
}

public class DynamicConfigurationConfig
{
    public int ID { get; set; }
    public int SortID { get; set; }
    public string Name { get; set; } = "";
    public float Value { get; set; }
}

public class DirtywordsListConfig
{
    public int ID { get; set; }
    public string Dirtywords { get; set; } = "";
}

public class BannerManageListConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public int Priority { get; set; }
    public string Banner { get; set; } = "";
    public string ClickFeedback { get; set; } = "";
}

public class SoundListConfig
{
    public int ID { get; set; }
    /// <summary>
    /// Text, unlike the numeric ID above it, so the two can't be swapped in a lookup.
    /// </summary>
    public string SoundID { get; set; } = "";
    public int SoundType { get; set; }
    public string Resource { get; set; } = "";
    public int SoundOff { get; set; }
}

public class MessagePushConfig
{
    public int ID { get; set; }
    public int PushID { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
}

public class ResourceLabListConfig
{
    public int ID { get; set; }
    public int TypeID { get; set; }
    public int Food { get; set; }
    public int Ore { get; set; }
    public int Populace { get; set; }
    public int ItemCard { get; set; }
    public int SoldierCard { get; set; }
    public int HeroCard { get; set; }
    public int Energy { get; set; }
    public int Gold { get; set; }
    public int Diamond { get; set; }
    public int DiamondAdd { get; set; }
    public int AllianceTicket { get; set; }
    public int AllianceCoin { get; set; }
    public int ArenaPoint { get; set; }
    public int ArenaCoin { get; set; }
    public int SwipTicket { get; set; }
    public int InheritCard { get; set; }
    public int RinseCoin { get; set; }
    public int PointCoin { get; set; }
}

public class CDKeyConfig
{
    public int ID { get; set; }
    public int Times { get; set; }
    /// <summary>
    /// StartTime and EndingTime are stored without being compared, so their order depends on the
    /// data.
    /// </summary>
    public int StartTime { get; set; }
    public int EndingTime { get; set; }
    public string RewardProps { get; set; } = "";
}

public class LanguageConfig
{
    public int ID { get; set; }
    /// <summary>
    /// Text as well, so a dictionary with this key distinguishes uppercase from lowercase by
    /// default.
    /// </summary>
    public string LanguageID { get; set; } = "";
    public string ChineseText { get; set; } = "";
    public string EnglishText { get; set; } = "";
}

/// <summary>
/// Has a version but no ID, so it can't be indexed like the other rows here.
/// </summary>
public class DataVersion
{
    public int Version { get; set; }
}

public class FunnelConfig
{
    public int ID { get; set; }
    /// <summary>
    /// The lowercase names in this class are part of its interface. A case-sensitive lookup for
    /// "Key" won't find this property.
    /// </summary>
    public string key { get; set; } = "";
    public string compare { get; set; } = "";
    public float order { get; set; }
}
