/*
 * Defines the client's requests for alliances: searching, founding and managing them, as well as
 * help, gifts and fights against the Titan. The classes have no logic; RecordType reads and writes
 * them based on their Field attributes. Values that equal those of a new message are omitted, so
 * the initial values here are part of the protocol and not just a convenience. Field numbers must
 * be unique within a class, because RecordType looks up fields by number.
 */
namespace Client;

public sealed class GetAllianceList : Record
{
    [Field(1)] public string allianceName { get; set; } = "";
    [Field(2, ZigZag)] public int canJoin { get; set; }
    /// <summary>
    /// Page 1 is omitted, and a request without a page is read as page 1. Page 0 differs from the
    /// default, so it would be written.
    /// </summary>
    [Field(3, ZigZag)] public int page { get; set; } = 1;
}

public sealed class SetAllianceCreate : Record
{
    [Field(1)] public string allianceName { get; set; } = "";
    [Field(2)] public string allianceMessage { get; set; } = "";
    /// <summary>
    /// PUBLIC_JOIN is omitted when writing, so a missing field is read as PUBLIC_JOIN.
    /// </summary>
    [Field(3)] public Common.ALLIANCE_JOIN_TYPE joinType { get; set; } = Common.ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
    [Field(4, ZigZag)] public int joinCup { get; set; }
    [Field(5, ZigZag)] public int joinLevel { get; set; }
    /// <summary>
    /// Starts at 1, unlike flagDP and allianceFlag. A 0 is therefore written explicitly, while 1 is
    /// omitted.
    /// </summary>
    [Field(6, ZigZag)] public int flagBG { get; set; } = 1;
    [Field(7, ZigZag)] public int flagDP { get; set; }
    [Field(8, ZigZag)] public int allianceFlag { get; set; }
    [Field(9)] public string allianceNotice { get; set; } = "";
}

public sealed class SetAllianceRemove : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceInfo : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class SetAllianceJoin : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceJoinList : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class SetAllianceJoinAdmin : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    /// <summary>
    /// Because 0 is the default, it isn't written. A request without this field therefore applies
    /// to all applicants.
    /// </summary>
    [Field(2, ZigZag)] public int userId { get; set; } // 0 for all applicants
    /// <summary>
    /// A missing state is read as SET_AGREE, so accepting an applicant takes only the two IDs.
    /// </summary>
    [Field(3)] public Common.ALLIANCE_JOIN_STATE applyState { get; set; } = Common.ALLIANCE_JOIN_STATE.SET_AGREE;
}

public sealed class SetAllianceSetup : Record
{
    /// <summary>
    /// Takes the number that allianceName has in SetAllianceCreate. Fields 2 to 9 are the same in
    /// both classes, so changes to these settings usually concern both.
    /// </summary>
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2)] public string allianceMessage { get; set; } = "";
    /// <summary>
    /// After reading, a missing field can't be told apart from one that was set to its default. The
    /// message thus describes a complete set of settings, not just the changed ones.
    /// </summary>
    [Field(3)] public Common.ALLIANCE_JOIN_TYPE joinType { get; set; } = Common.ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
    [Field(4, ZigZag)] public int joinCup { get; set; }
    [Field(5, ZigZag)] public int joinLevel { get; set; }
    [Field(6, ZigZag)] public int flagBG { get; set; } = 1;
    [Field(7, ZigZag)] public int flagDP { get; set; }
    [Field(8, ZigZag)] public int allianceFlag { get; set; }
    [Field(9)] public string allianceNotice { get; set; } = "";
}

public sealed class SetAllianceAdmin : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2, ZigZag)] public int adminUserId { get; set; }
}

public sealed class SetAlliancePower : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2, ZigZag)] public int memberId { get; set; }
    /// <summary>
    /// The only property here that starts with a capital letter. ProtocolSerializer.ConvertTo
    /// compares names exactly, so a type that it converts to or from needs the same spelling.
    /// POWER_UP is the default and is omitted.
    /// </summary>
    [Field(3)] public Common.ALLIANCE_SET_POWER PowerLevel { get; set; } = Common.ALLIANCE_SET_POWER.POWER_UP;
}

public sealed class SetAllianceKickout : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2, ZigZag)] public int kickUserId { get; set; }
}

public sealed class SetAllianceQuit : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceHelpList : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class SetAllianceHelp : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    /// <summary>
    /// Helping all members is the default: 0 isn't written, and a missing field is read as 0.
    /// </summary>
    [Field(2, ZigZag)] public int helpId { get; set; } // 0 for all members
}

public sealed class GetAllianceGiftList : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceGift : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class SetAllianceBuildingHelp : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class SetAllianceWorkHelp : Record
{
    [Field(1, ZigZag)] public int instanceId { get; set; }
}

public sealed class GetAllianceTitan : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

/// <summary>Reports the end of a fight against the Titan.</summary>
public sealed class GetAllianceTitanBattle : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2, ZigZag)] public int attackDamage { get; set; }
    /// <summary>
    /// Has no setter, so the list must exist from the start. Reading adds one element for each
    /// occurrence of field 3, and ConvertTo also adds to this list instead of replacing it.
    /// </summary>
    [Field(3)] public List<Common.AllianceTitan> titanList { get; } = []; // damage to each unit of the Titan
}

public sealed class GetAllianceTitanRank : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceTitanReward : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceTitanVigor : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetAllianceChatList : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceMemberInfo : Record
{
    [Field(1, ZigZag)] public int allianceId { get; set; }
    [Field(2, ZigZag)] public int userId { get; set; }
}

public sealed class SetAllianceHelpList : Record
{
    [Field(1, ZigZag)] public int buildingId { get; set; }
}
