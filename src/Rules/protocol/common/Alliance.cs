/*
 * Defines the data about alliances that other messages can contain: the alliance itself, its
 * members, requests for help, rankings, the titan and gifts. The classes only hold values, and
 * AllianceTitanRank reuses AllianceMember to describe the player in a row. Several properties
 * start with a value other than 0, which a reader sees if nothing has been assigned, so changing a
 * default changes the meaning of missing data.
 */
namespace Common;

public sealed class Alliance : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2)] public string allianceName { get; set; } = "";
    [Field(3)] public string allianceMessage { get; set; } = "";
    [Field(4)] public ALLIANCE_JOIN_TYPE joinType { get; set; } = ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
    [Field(5, ZigZag)] public int joinCup { get; set; } // key of a condition, not the number of cups
    [Field(6, ZigZag)] public int joinLevel { get; set; } // key of a condition, not the level
    /// <summary>
    /// Starts at 1 because a flag has a background even without an emblem, while 0 in flagDP means
    /// that there's no emblem.
    /// </summary>
    [Field(7, ZigZag)] public int flagBG { get; set; } = 1; // background
    [Field(8, ZigZag)] public int flagDP { get; set; } // emblem; 0 if there's none
    [Field(9)] public string adminName { get; set; } = "";
    /// <summary>
    /// Despite its name, this isn't the picture on the flag, which consists of flagBG and flagDP.
    /// </summary>
    [Field(10, ZigZag)] public int allianceflag { get; set; } // language
    [Field(11, ZigZag)] public int alliancePeople { get; set; }
    [Field(12, ZigZag)] public int allianceCup { get; set; }
    [Field(13)] public string allianceNotice { get; set; } = "";
    [Field(14)] public ALLIANCE_MY_STATE joinState { get; set; }
}

public sealed class AllianceHelp : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2)] public string userName { get; set; } = "";
    [Field(3, ZigZag)] public int userLevel { get; set; }
    [Field(4, ZigZag)] public int helpTimes { get; set; }
    [Field(5, ZigZag)] public int maxTimes { get; set; }
    /// <summary>
    /// Text and not a number, so it has to be compared with "1". It also decides how to read
    /// showId: as a building for "1", otherwise as a technology.
    /// </summary>
    [Field(6)] public string helpType { get; set; } = ""; // "1" for a building, anything else for research
    [Field(7)] public string typeId { get; set; } = "";
    /// <summary>
    /// The default of -1 in this and the next two properties marks a value that hasn't been set,
    /// which keeps it distinct from 0.
    /// </summary>
    [Field(8)] public int avatar { get; set; } = -1;
    [Field(9)] public int avatarFrame { get; set; } = -1;
    [Field(10)] public int nationalFlag { get; set; } = -1;
    [Field(11)] public int helpId { get; set; }
    [Field(12)] public string showId { get; set; } = ""; // ID of what's being built or researched
}

public sealed class AllianceMember : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2)] public string userName { get; set; } = "";
    [Field(3, ZigZag)] public int userLevel { get; set; }
    [Field(4, ZigZag)] public int vipLevel { get; set; }
    /// <summary>
    /// A lower number means a higher position, so a check for at least an officer has to accept 1
    /// and 2 and not everything from 2 up.
    /// </summary>
    [Field(5, ZigZag)] public int powerLevel { get; set; } // 1 for the leader, 2 for an officer
    [Field(6, ZigZag)] public int userCup { get; set; }
    [Field(7)] public int avatar { get; set; } = -1;
    [Field(8)] public int avatarFrame { get; set; } = -1;
    [Field(9)] public int nationalFlag { get; set; } = -1;
}

/// <summary>
/// One row of a ranking and not a list, despite its name: it has a single rank and a single
/// alliance.
/// </summary>
public sealed class AllianceRankList : Record
{
    [Field(1, ZigZag)] public int rank { get; set; }
    [Field(2, ZigZag)] public int rankChange { get; set; }
    [Field(3, ZigZag)] public int cupPoint { get; set; }
    [Field(4)] public string allianceName { get; set; } = "";
    [Field(5)] public string playerName { get; set; } = "";
    [Field(6, ZigZag)] public int flagId { get; set; }
    [Field(7, ZigZag)] public int allianceLevel { get; set; }
    [Field(8, ZigZag)] public int alliancePeople { get; set; }
    [Field(9, ZigZag)] public int LastRank { get; set; }
    [Field(10, ZigZag)] public int LastCupPoint { get; set; }
    [Field(11, ZigZag)] public int BastRank { get; set; }
    [Field(12, ZigZag)] public int BastCupPoint { get; set; }
    [Field(13, ZigZag)] public int flagBG { get; set; } = 1;
    [Field(14, ZigZag)] public int flagDP { get; set; }
    [Field(15, ZigZag)] public int allianceId { get; set; }
}

public sealed class AllianceTitan : Record
{
    [Field(1, ZigZag)] public int titanId { get; set; }
    /// <summary>
    /// The meaning depends on the message. With 1000 health and a hit of 300, the health that's
    /// left is 700, but a report contains 300.
    /// </summary>
    [Field(2, ZigZag)] public int titanHp { get; set; } // health that's left or, in a report, the damage
}

public sealed class AllianceTitanRank : Record
{
    /// <summary>
    /// Null until it's assigned, so a reader has to check it before using the player's name or
    /// avatar.
    /// </summary>
    [Field(1)] public AllianceMember? allianceMember { get; set; }
    [Field(2, ZigZag)] public int attackDamage { get; set; }
    [Field(3, ZigZag)] public int rankNumber { get; set; }
}

public sealed class AllianceTitanVigor : Record
{
    /// <summary>
    /// The numbers start at 2 in this class. Renumbering from 1 would break the wire format.
    /// </summary>
    [Field(2, ZigZag)] public int vigorPoint { get; set; }
    [Field(3, ZigZag)] public int nextTime { get; set; }
}

public sealed class AllianceGiftLog : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
    [Field(2)] public string userName { get; set; } = "";
    [Field(3, ZigZag)] public int dateline { get; set; }
    [Field(4, ZigZag)] public int giftCount { get; set; }
}
