/*
 * Defines the replies the server sends for PvP battles: the player's standing, a target, a battle
 * seed, the rewards, the logs and the revenge variants. The classes hold data without logic, and
 * the number in a Field attribute says which slot of the message the property fills. Each reply
 * keeps its Common.RESULT in field 1, so the outcome can be checked in the same way before the
 * rest is used. Changing a number or an encoding option breaks the exchange with a peer that still
 * uses the old layout.
 */
namespace Server;

public sealed class GetPvpInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// ZigZag stores signed numbers so that small negatives stay short: 0, -1, 1, -2 become 0, 1,
    /// 2, 3. Both sides must use the same option, because a rank of 3 is stored as 6 and a plain
    /// reader would see 6.
    /// </summary>
    [Field(2, ZigZag)] public int rank { get; set; }
    [Field(3, ZigZag)] public int cup { get; set; }
    [Field(4, ZigZag)] public int grade { get; set; }
    [Field(5, ZigZag)] public int endtime { get; set; }
    [Field(6, ZigZag)] public int changeNeedFood { get; set; }
    [Field(7, ZigZag)] public int findNum { get; set; }
    [Field(8, ZigZag)] public int level { get; set; }
    [Field(9, ZigZag)] public int dailyGiftDisplay { get; set; }
    [Field(10, ZigZag)] public int seasonId { get; set; }
    [Field(11, ZigZag)] public int seasonSettlementStatus { get; set; }
    [Field(12, ZigZag)] public int seasonSettlementEndtime { get; set; }
}

public sealed class GetPvpTargetReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Stays null until it is set, unlike the lists, so check it before reading the target.
    /// </summary>
    [Field(2)] public Common.UserSummary? targetInfo { get; set; }
    [Field(3, ZigZag)] public int targetCup { get; set; }
    [Field(4, ZigZag)] public int targetGrade { get; set; }
    /// <summary>
    /// Created empty and get-only: code fills the existing list and can't assign a new one. With no
    /// heroes added it is an empty list, not null.
    /// </summary>
    [Field(5)] public List<Common.Hero> targetDefHeroList { get; } = [];
    [Field(6, ZigZag)] public int findNum { get; set; }
    [Field(7, ZigZag)] public int targetRank { get; set; }
    [Field(8)] public Common.Team? team { get; set; }
    [Field(9, ZigZag)] public int cup { get; set; }
    [Field(10, ZigZag)] public int rank { get; set; }
    [Field(11, ZigZag)] public int showAddFood { get; set; }
    [Field(12, ZigZag)] public int showAddOre { get; set; }
    [Field(13, ZigZag)] public int showWinCup { get; set; }
    [Field(14, ZigZag)] public int showLoseCup { get; set; }
    /// <summary>
    /// Starts at 1, while targetFlagDP starts at 0, so a reply that leaves both unset shows 1 and
    /// 0.
    /// </summary>
    [Field(15, ZigZag)] public int targetFlagBG { get; set; } = 1;
    [Field(16, ZigZag)] public int targetFlagDP { get; set; }
    [Field(17, ZigZag)] public int grade { get; set; }
    [Field(18, ZigZag)] public int targetIsRobot { get; set; }
}

public sealed class GetPvpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int seed { get; set; }
    [Field(3, ZigZag)] public int pvpId { get; set; }
    /// <summary>
    /// An int rather than a bool, so C# code has to compare it with a number.
    /// </summary>
    [Field(4, ZigZag)] public int isRevenge { get; set; }
}

/// <summary>
/// Has the same numbers, types and encodings as GetPvpRevengeRewardReply. The two share no layout
/// through inheritance, so a change here must be repeated there by hand to keep them alike.
/// </summary>
public sealed class GetPvpRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int isWin { get; set; }
    [Field(3, ZigZag)] public int cup { get; set; }
    /// <summary>
    /// Stored as a plain int, unlike cup above it: an addCup of 5 is written as 5, a cup of 5 as
    /// 10.
    /// </summary>
    [Field(4)] public int addCup { get; set; }
    [Field(5)] public Common.ItemManager? itemList { get; set; }
    [Field(6, ZigZag)] public int rank { get; set; }
    [Field(7, ZigZag)] public int targetUserId { get; set; }
    [Field(8, ZigZag)] public int targetCup { get; set; }
    [Field(9, ZigZag)] public int targetRank { get; set; }
    [Field(10, ZigZag)] public int grade { get; set; }
    [Field(11)] public Common.GRADESAFE gradeSafe { get; set; }
    [Field(12, ZigZag)] public int seasonSettlementStatus { get; set; }
    [Field(13, ZigZag)] public int showAddFood { get; set; }
    [Field(14, ZigZag)] public int showAddOre { get; set; }
    [Field(15, ZigZag)] public int showWinCup { get; set; }
    [Field(16, ZigZag)] public int showLoseCup { get; set; }
}

public sealed class GetPvpLogReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int userId { get; set; }
    [Field(3)] public List<Common.PvpLog> pvpList { get; } = [];
}

public sealed class GetDefPvpLogReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int display { get; set; }
    [Field(3, ZigZag)] public int cup { get; set; }
    /// <summary>
    /// Sits in field 4 here but in field 3 in GetPvpLogReply, so the two log replies can't be read
    /// with one layout.
    /// </summary>
    [Field(4)] public List<Common.PvpLog> pvpList { get; } = [];
    [Field(5, ZigZag)] public int isRed { get; set; }
}

/// <summary>
/// Carries the same data as GetPvpTargetReply except findNum. Without it, targetRank and team move
/// down to 6 and 7, and from cup at 9 onward both classes use the same numbers again.
/// </summary>
public sealed class GetPvpRevengeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.UserSummary? targetInfo { get; set; }
    [Field(3, ZigZag)] public int targetCup { get; set; }
    [Field(4, ZigZag)] public int targetGrade { get; set; }
    [Field(5)] public List<Common.Hero> targetDefHeroList { get; } = [];
    [Field(6, ZigZag)] public int targetRank { get; set; }
    [Field(7)] public Common.Team? team { get; set; }
    /// <summary>
    /// Number 8 is skipped before this field. Closing the gap would move cup to 8 and shift the
    /// fields after it, which breaks the match with GetPvpTargetReply.
    /// </summary>
    [Field(9, ZigZag)] public int cup { get; set; }
    [Field(10, ZigZag)] public int rank { get; set; }
    [Field(11, ZigZag)] public int showAddFood { get; set; }
    [Field(12, ZigZag)] public int showAddOre { get; set; }
    [Field(13, ZigZag)] public int showWinCup { get; set; }
    [Field(14, ZigZag)] public int showLoseCup { get; set; }
    [Field(15, ZigZag)] public int targetFlagBG { get; set; } = 1;
    [Field(16, ZigZag)] public int targetFlagDP { get; set; }
    [Field(17, ZigZag)] public int grade { get; set; }
    [Field(18, ZigZag)] public int targetIsRobot { get; set; }
}

public sealed class GetPvpRevengeRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int isWin { get; set; }
    [Field(3, ZigZag)] public int cup { get; set; }
    [Field(4)] public int addCup { get; set; }
    [Field(5)] public Common.ItemManager? itemList { get; set; }
    [Field(6, ZigZag)] public int rank { get; set; }
    [Field(7, ZigZag)] public int targetUserId { get; set; }
    [Field(8, ZigZag)] public int targetCup { get; set; }
    [Field(9, ZigZag)] public int targetRank { get; set; }
    [Field(10, ZigZag)] public int grade { get; set; }
    [Field(11)] public Common.GRADESAFE gradeSafe { get; set; }
    [Field(12, ZigZag)] public int seasonSettlementStatus { get; set; }
    [Field(13, ZigZag)] public int showAddFood { get; set; }
    [Field(14, ZigZag)] public int showAddOre { get; set; }
    [Field(15, ZigZag)] public int showWinCup { get; set; }
    [Field(16, ZigZag)] public int showLoseCup { get; set; }
}

/// <summary>
/// Reports the outcome alone; no new amount comes back with it.
/// </summary>
public sealed class GetPvpVigorReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}
