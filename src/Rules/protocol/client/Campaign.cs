/*
 * Defines the client's requests for scene dungeons, the campaign and daily dungeons. Most of them
 * locate something by chapter, dungeon and node, in this order, and some add an index, a reward or
 * the result of a fight. RecordType reads and writes the classes based on their Field attributes.
 * Many of the IDs are required, which means that they are written even if they are 0; the others
 * are omitted in that case. Both are read as 0, so the difference only matters to a receiver that
 * insists on the field.
 */
namespace Client;

/// <summary>
/// Has no fields, so it's written as zero bytes. If data is received nevertheless, RecordType keeps
/// it as unknown fields.
/// </summary>
public sealed class GetPlayerSceneChapter : Record;

public sealed class GetPlayerSceneDungeon : Record
{
    /// <summary>
    /// Chapter 0 is written as the bytes 08 00. Without Required, the whole message would be empty.
    /// </summary>
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
}

public sealed class GetPlayerSceneDungeonContent : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
}

public sealed class GetPlayerSceneChapterReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int rewardId { get; set; }
}

public sealed class GetPlayerSceneDungeonReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
}

public sealed class GetPlayerSceneDungeonNodeReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    /// <summary>
    /// Required here, unlike the indexId of the requests below, which omit index 0.
    /// </summary>
    [Field(4, ZigZag | Required)] public int indexId { get; set; }
}

public sealed class ResetPlayerSceneDungeonContent : Record
{
    /// <summary>
    /// Not required, unlike in most requests for scene dungeons, so a 0 is omitted.
    /// </summary>
    [Field(1, ZigZag)] public int chapterId { get; set; }
    [Field(2, ZigZag)] public int dungeonId { get; set; }
}

public sealed class GetSceneDungeonBattleReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    [Field(4)] public string warReport { get; set; } = "";
    /// <summary>
    /// Number 5 because warReport takes number 4, as in GetPveBattleReward.
    /// </summary>
    [Field(5, ZigZag)] public int star { get; set; }
}

public sealed class GetSceneDungeonResourceReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    /// <summary>
    /// Index 0 is omitted, and a missing index is read as 0. The three IDs before it are always
    /// written.
    /// </summary>
    [Field(4, ZigZag)] public int indexId { get; set; }
}

public sealed class GetSceneDungeonRandomReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    [Field(4, ZigZag)] public int indexId { get; set; }
}

public sealed class GetSceneDungeonItemBox : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    [Field(4, ZigZag)] public int indexId { get; set; }
}

public sealed class GetSceneDungeonBuffBox : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    /// <summary>
    /// The requests for resources, random rewards, item boxes and buff boxes share this layout.
    /// Only the type of the message tells them apart, because the bytes don't contain it.
    /// </summary>
    [Field(4, ZigZag)] public int indexId { get; set; }
}

public sealed class GetSceneDungeonItemBoxReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    [Field(4, ZigZag)] public int indexId { get; set; }
}

public sealed class GetSceneDungeonBuffBoxReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    [Field(4, ZigZag)] public int indexId { get; set; }
}

public sealed class GetPveChapter : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetPveDungeon : Record
{
    [Field(1, ZigZag)] public int chapterId { get; set; }
}

public sealed class GetPveDungeonNode : Record
{
    [Field(1, ZigZag)] public int chapterId { get; set; }
    [Field(2, ZigZag)] public int dungeonId { get; set; }
}

public sealed class GetPveStarReward : Record
{
    [Field(1, ZigZag)] public int chapterId { get; set; }
    [Field(2, ZigZag)] public int dungeonId { get; set; }
    /// <summary>
    /// Since the numbers start at 1, a chest is always written, and 0 can only mean that the field
    /// is missing or invalid.
    /// </summary>
    [Field(3, ZigZag)] public int rewardId { get; set; } // number of the chest, from 1 to 3
}

/// <summary>Reports the end of a campaign fight.</summary>
public sealed class GetPveBattleReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    [Field(4)] public string warReport { get; set; } = "";
    /// <summary>
    /// A defeat is omitted, so a report without stars is read as a defeat. ZigZag keeps the
    /// negative value short: -1 is stored as 1, and 3 as 6. Without it, -1 would take ten bytes.
    /// </summary>
    [Field(5, ZigZag)] public int star { get; set; } // 0 for a defeat, -1 if the player fled
}

public sealed class GetPveNodeReward : Record
{
    /// <summary>
    /// For chapter 1, dungeon 2 and node 3, the message is 08 02 10 04 18 06. Each key is the
    /// number shifted left by three bits, and each value is doubled by ZigZag.
    /// </summary>
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
}

public sealed class GetPveFastReward : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    /// <summary>
    /// A single fight is the default and is omitted, so a missing field is read as 1. A 0 would be
    /// written explicitly.
    /// </summary>
    [Field(4, ZigZag)] public int times { get; set; } = 1; // number of fights to skip
}

public sealed class GetBattleSeed : Record
{
    [Field(1, ZigZag)] public int chapterId { get; set; }
    [Field(2, ZigZag)] public int dungeonId { get; set; }
    [Field(3, ZigZag)] public int nodeId { get; set; }
    /// <summary>
    /// None of the fields is required, so a request takes no space for those that stay 0.
    /// </summary>
    [Field(4, ZigZag)] public int targetUserId { get; set; }
}

public sealed class GetPveLastLog : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetPveDungeonNodeReset : Record
{
    /// <summary>
    /// Not required, unlike the same IDs in the requests that report or skip a fight.
    /// </summary>
    [Field(1, ZigZag)] public int chapterId { get; set; }
    [Field(2, ZigZag)] public int dungeonId { get; set; }
    [Field(3, ZigZag)] public int nodeId { get; set; }
}

/// <summary>Reports the end of the tutorial fight.</summary>
public sealed class GetPveBattleRewardforNew : Record
{
    [Field(1, ZigZag | Required)] public int chapterId { get; set; }
    [Field(2, ZigZag | Required)] public int dungeonId { get; set; }
    [Field(3, ZigZag | Required)] public int nodeId { get; set; }
    /// <summary>
    /// Has number 4, which is warReport in GetPveBattleReward. The bytes of one message therefore
    /// can't be read as the other, although their first three fields match.
    /// </summary>
    [Field(4, ZigZag)] public int star { get; set; }
}

public sealed class GetDailyDungeon : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetDailyDungeonNode : Record
{
    [Field(1, ZigZag)] public int dungeonId { get; set; }
}

/// <summary>Reports the end of a fight in a daily dungeon.</summary>
public sealed class GetDailyBattleReward : Record
{
    /// <summary>
    /// Neither field is required, so a defeat in dungeon type 1 is just 08 02, and a defeat in type
    /// 0 is an empty message.
    /// </summary>
    [Field(1, ZigZag)] public int dungeonType { get; set; }
    /// <summary>
    /// Uses the same values as the star in GetPveBattleReward, but with number 2, because there is
    /// no chapter, node or war report.
    /// </summary>
    [Field(2, ZigZag)] public int star { get; set; } // 0 for a defeat, -1 if the player fled
}
