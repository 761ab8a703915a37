/*
 * Defines the server's replies about alliances: finding, creating and joining one, managing its
 * members, helping each other and sharing gifts. Each reply starts with a result in field 1, and
 * many have nothing else, so the receiver must know from its own request what was changed. Replies
 * that carry data use the shared records of the Common namespace. Lists start empty, while single
 * records are nullable and stay null until they are set.
 */
namespace Server;

public sealed class GetAllianceListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Alliance> allianceList { get; } = [];
}

public sealed class SetAllianceCreateReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// A 0 means that no ID was set, so check result before storing it.
    /// </summary>
    [Field(2, ZigZag)] public int allianceId { get; set; }
}

public sealed class SetAllianceRemoveReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetAllianceInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Can be null while allianceMember is merely empty, so the two need different checks.
    /// </summary>
    [Field(2)] public Common.Alliance? allianceInfo { get; set; }
    [Field(3)] public List<Common.AllianceMember> allianceMember { get; } = [];
}

public sealed class SetAllianceJoinReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Separate from result: one reports on the request, the other on the state of the application,
    /// so a successful request alone doesn't prove membership.
    /// </summary>
    [Field(2)] public Common.ALLIANCE_APPLY_STATE applyState { get; set; }
    [Field(3, ZigZag)] public int allianceId { get; set; }
}

public sealed class GetAllianceJoinListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Has the same name and element type as the list in GetAllianceInfoReply, so an entry doesn't
    /// show which list it came from. Keep the two apart by the type of the reply.
    /// </summary>
    [Field(2)] public List<Common.AllianceMember> allianceMember { get; } = [];
}

public sealed class SetAllianceJoinAdminReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetAllianceSetupReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetAllianceAdminReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetAlliancePowerReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int powerLevel { get; set; }
}

/// <summary>
/// Names no member, so take the one to drop from a stored list from the request.
/// </summary>
public sealed class SetAllianceKickoutReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetAllianceQuitReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

/// <summary>
/// Easily confused with SetAllianceHelpListReply, which has a result and no list.
/// </summary>
public sealed class GetAllianceHelpListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.AllianceHelp> allianceHelpList { get; } = [];
    [Field(3, ZigZag)] public int dailyRewardCount { get; set; }
}

public sealed class SetAllianceHelpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    /// <summary>
    /// Holds new totals, as Currency.num does, so assign them; null if the reply brought no
    /// currencies.
    /// </summary>
    [Field(3)] public Common.CurrencyManager? currencyList { get; set; }
}

public sealed class GetAllianceGiftListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int giftCount { get; set; }
    [Field(3)] public Common.ItemManager? itemList { get; set; }
    /// <summary>
    /// Field 4 is the status here but currencyList in GetAllianceGiftReply, although giftCount and
    /// giftLevel have the same numbers in both. Don't merge the two classes.
    /// </summary>
    [Field(4)] public Common.RECEIVE_STATUS status { get; set; } = Common.RECEIVE_STATUS.STATUS_RECEIVE;
    [Field(5, ZigZag)] public int giftLevel { get; set; }
}

public sealed class GetAllianceGiftReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int giftCount { get; set; }
    [Field(3)] public Common.ItemManager? itemList { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyList { get; set; }
    [Field(5, ZigZag)] public int giftLevel { get; set; }
}

public sealed class SetAllianceBuildingHelpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetAllianceWorkHelpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

/// <summary>
/// Carries no messages, just the result, so don't wait for a chat list in this reply.
/// </summary>
public sealed class GetAllianceChatListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetAllianceMemberInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public string nickname { get; set; } = "";
    /// <summary>
    /// The avatar, its frame and the level have no ZigZag, as in PlayerData, while the numbers
    /// after them do. UserSummary encodes its frame and level the other way.
    /// </summary>
    [Field(3)] public int avatar { get; set; }
    [Field(4)] public int avatarFrame { get; set; }
    [Field(5)] public int level { get; set; }
    [Field(6, ZigZag)] public int cup { get; set; }
    [Field(7, ZigZag)] public int rank { get; set; }
    [Field(8, ZigZag)] public int onlinetime { get; set; }
    /// <summary>
    /// Hero.order gives a hero's index in the team, so sort by it instead of relying on the order
    /// of the list.
    /// </summary>
    [Field(9)] public List<Common.Hero> heroList { get; } = [];
    [Field(10)] public List<Common.Warrior> warriorList { get; } = [];
    /// <summary>
    /// Null until it is set, so check it before showing alliance details.
    /// </summary>
    [Field(11)] public Common.Alliance? AllianceInfo { get; set; }
    [Field(12, ZigZag)] public int alliancePowerLevel { get; set; }
    [Field(13, ZigZag)] public int userId { get; set; }
    [Field(14, ZigZag)] public int vipLevel { get; set; }
}

/// <summary>
/// Reports on an action with nothing but a result; the entries themselves come in
/// GetAllianceHelpListReply.
/// </summary>
public sealed class SetAllianceHelpListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}
