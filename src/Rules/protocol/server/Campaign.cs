/*
 * Defines the replies for the campaign and the daily dungeons. Reading goes from the general to
 * the particular: chapters, then the dungeons of a chapter, then the nodes of a dungeon, with the
 * parent IDs repeated beside the list. Other replies carry battle seeds, rewards, resets and the
 * last position. Each class is plain data with its Common.RESULT in field 1, and the lists start
 * empty while single nested records start as null.
 */
namespace Server;

public sealed class GetPveChapterReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.PveChapter> chapterList { get; } = [];
}

public sealed class GetPveDungeonReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Repeats the chapter so that the reply can be matched to its dungeonList without remembering
    /// the request.
    /// </summary>
    [Field(2, ZigZag)] public int chapterID { get; set; }
    [Field(3)] public List<Common.PveDungeon> dungeonList { get; } = [];
}

public sealed class GetPveDungeonNodeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int chapterID { get; set; }
    [Field(3, ZigZag)] public int dungeonID { get; set; }
    [Field(4)] public List<Common.PveNode> nodeList { get; } = [];
}

public sealed class GetPveStarRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Same type as itemManager below, but a separate slot: mixing up 2 and 3 would compile and
    /// swap the two values unnoticed.
    /// </summary>
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetPveBattleRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
    /// <summary>
    /// User belongs to the Server namespace, so it needs no Common prefix, unlike the other nested
    /// records here.
    /// </summary>
    [Field(4)] public User? userData { get; set; }
    [Field(5, ZigZag)] public int dayTimes { get; set; }
    /// <summary>
    /// The three unlock IDs start at -1 rather than 0, so an ID that was never set can be told from
    /// an ID of 0. Test for -1 before using them as keys.
    /// </summary>
    [Field(6, ZigZag)] public int unlockChapterID { get; set; } = -1;
    [Field(7, ZigZag)] public int unlockDungeonID { get; set; } = -1;
    [Field(8, ZigZag)] public int unlockNodeID { get; set; } = -1;
}

public sealed class GetPveNodeRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    [Field(5, ZigZag)] public int chapterID { get; set; }
    [Field(6, ZigZag)] public int dungeonID { get; set; }
    [Field(7, ZigZag)] public int nodeID { get; set; }
    /// <summary>
    /// An enum of its own, separate from result: result covers the request, this covers the node's
    /// reward.
    /// </summary>
    [Field(8)] public Common.RECEIVE_STATUS receiveStatus { get; set; }
}

public sealed class GetPveFastRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// A list of ItemManager records, where the other reward replies hold one. Nothing here ties an
    /// entry to the one at the same index in allCurrencyList, so don't assume equal lengths.
    /// </summary>
    [Field(2)] public List<Common.ItemManager> allItemList { get; } = [];
    [Field(3)] public List<Common.CurrencyManager> allCurrencyList { get; } = [];
    [Field(4, ZigZag)] public int dayTimes { get; set; }
}

public sealed class GetBattleSeedReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int seed { get; set; }
    [Field(3, ZigZag)] public int warId { get; set; }
    [Field(4, ZigZag)] public int chapterId { get; set; }
    [Field(5, ZigZag)] public int dungeonId { get; set; }
    [Field(6, ZigZag)] public int nodeId { get; set; }
    /// <summary>
    /// Plain int among ZigZag neighbours: difficulty 2 is written as 2, while nodeId 2 is written
    /// as 4.
    /// </summary>
    [Field(7)] public int difficulty { get; set; }
}

public sealed class GetPveLastLogReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int chapterId { get; set; }
    [Field(3, ZigZag)] public int dungeonId { get; set; }
    /// <summary>
    /// Combines two options with a bitwise or. Required is set on this field and not on chapterId
    /// or dungeonId, so keep both flags when editing the line.
    /// </summary>
    [Field(4, ZigZag | Required)] public int nodeId { get; set; }
}

public sealed class SetPveDungeonNodeResetReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int chapterId { get; set; }
    [Field(3, ZigZag)] public int dungeonId { get; set; }
    [Field(4, ZigZag)] public int nodeId { get; set; }
    [Field(5, ZigZag)] public int dayTimes { get; set; }
}

/// <summary>
/// Repeats fields 1 to 3 of GetPveBattleRewardReply and stops there, so it brings no user data, day
/// count or unlock IDs.
/// </summary>
public sealed class GetPveBattleRewardforNewReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
}

public sealed class GetDailyDungeonReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.DailyDungeon> dungeonList { get; } = [];
    [Field(3, ZigZag)] public int initTime { get; set; }
}

public sealed class GetDailyDungeonNodeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int dungeonID { get; set; }
    [Field(3)] public List<Common.DailyNode> nodeList { get; } = [];
}

/// <summary>
/// Same layout as GetPveBattleRewardforNewReply, but a separate type, so the two can't be assigned
/// to each other.
/// </summary>
public sealed class GetDailyBattleRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ItemManager? itemList { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
}
