/*
 * Holds campaign and daily dungeon progress as plain data records: chapters, dungeons and nodes,
 * with their stars, locks and reward states. The records contain no logic, so whoever fills one
 * must keep its values consistent. ChapterList nests its DungeonList entries, while node records
 * stand apart from the dungeon records. A Field number and its ZigZag flag define how a value is
 * serialized, so sender and receiver must agree on both.
 */
namespace Common;

public sealed class PveChapter : Record
{
    [Field(1, ZigZag)] public int sort { get; set; }
    [Field(2, ZigZag)] public int chapterID { get; set; }
    /// <summary>
    /// The @ is there because lock is a C# keyword; reflection sees the name without it.
    /// </summary>
    [Field(3)] public LOCK_STATUS @lock { get; set; }
}

public sealed class PveDungeon : Record
{
    [Field(1, ZigZag)] public int sort { get; set; }
    [Field(2, ZigZag)] public int dungeonID { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
    [Field(4)] public RECEIVE_STATUS rewardFirst { get; set; }
    [Field(5)] public RECEIVE_STATUS rewardSecond { get; set; }
    [Field(6)] public RECEIVE_STATUS rewardLast { get; set; }
}

public sealed class PveNode : Record
{
    [Field(1, ZigZag)] public int nodeId { get; set; }
    [Field(2, ZigZag)] public int star { get; set; }
    [Field(3)] public RECEIVE_STATUS isReward { get; set; }
    [Field(4)] public PASS_STATUS isPass { get; set; }
    /// <summary>
    /// Because this is what remains and not what was used, 0 means that no attempts are left, but
    /// it is also the value of a property that was not set.
    /// </summary>
    [Field(5, ZigZag)] public int dayTimes { get; set; } // attempts left today
}

public sealed class DailyDungeon : Record
{
    [Field(1, ZigZag)] public int sort { get; set; }
    [Field(2, ZigZag)] public int dungeonID { get; set; }
    [Field(3, ZigZag)] public int dungeonType { get; set; }
    [Field(4, ZigZag)] public int startTime { get; set; }
    [Field(5, ZigZag)] public int endTime { get; set; }
    [Field(6, ZigZag)] public int nextTime { get; set; }
    [Field(7, ZigZag)] public int nodeId { get; set; }
    [Field(8)] public PASS_STATUS isPass { get; set; }
}

public sealed class DailyNode : Record
{
    [Field(1, ZigZag)] public int nodeID { get; set; }
    [Field(2)] public LOCK_STATUS isLock { get; set; }
    [Field(3)] public PASS_STATUS isPass { get; set; }
}

public sealed class ChapterList : Record
{
    [Field(1, ZigZag)] public int sort { get; set; }
    [Field(2, ZigZag)] public int chapterID { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
    [Field(4)] public RECEIVE_STATUS rewardA { get; set; }
    [Field(5)] public RECEIVE_STATUS rewardB { get; set; }
    [Field(6)] public RECEIVE_STATUS rewardC { get; set; }
    /// <summary>
    /// There is no setter, so fill the list with Add. It starts empty and not null, so a chapter
    /// without dungeons can be looped over without a check.
    /// </summary>
    [Field(7)] public List<DungeonList> dungeonList { get; } = [];
}

public sealed class DungeonList : Record
{
    [Field(1, ZigZag)] public int sort { get; set; }
    [Field(2, ZigZag)] public int dungeonID { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
    [Field(4)] public LOCK_STATUS @lock { get; set; }
}

public sealed class DungeonNodeList : Record
{
    [Field(1, ZigZag)] public int node { get; set; }
    [Field(2)] public LOCK_STATUS isLock { get; set; }
    [Field(3)] public PASS_STATUS status { get; set; }
    /// <summary>
    /// Holds bare integers, not DungeonNodeRewardLog objects.
    /// </summary>
    [Field(4, ZigZag)] public List<int> rewardLog { get; } = [];
}

public sealed class DungeonNodeRewardLog : Record
{
    [Field(1, ZigZag)] public int index { get; set; }
}

public sealed class BuffTemplate : Record
{
    [Field(1, ZigZag)] public int buffId { get; set; }
}
