/*
 * Defines the replies for daily, achievement, alliance and story missions, the exchange of score
 * for chests, and mission awards. Reading replies return lists of Common.Missions with counters or
 * a refresh time, while action replies mostly repeat IDs so that the caller can find the mission
 * in a list it already has. The classes are plain data with the Common.RESULT in field 1, and
 * their int fields use ZigZag. The number of missionList varies from 2 to 5.
 */
namespace Server;

public sealed class GetDailyMissionsReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int score { get; set; }
    [Field(3, ZigZag)] public int refreshTime { get; set; }
    /// <summary>
    /// Chests come before missions: 4 is the chest list and 5 the missions, whereas the alliance
    /// and story replies use 4 for missions.
    /// </summary>
    [Field(4)] public List<Common.Chest> chestList { get; } = [];
    [Field(5)] public List<Common.Missions> missionList { get; } = [];
}

public sealed class GetAchievementMissionsReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Missions> missionList { get; } = [];
}

/// <summary>
/// Same layout as RefreshAllianceMissionReply, so the caller can replace its list and counters from
/// either in the same way.
/// </summary>
public sealed class GetAllianceMissionsReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int useFreeNum { get; set; }
    [Field(3, ZigZag)] public int refreshTime { get; set; }
    [Field(4)] public List<Common.Missions> missionList { get; } = [];
}

public sealed class GetStoryMissionsReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
    /// <summary>
    /// An int flag; its unset value is 0, which can't be told from a 0 that was sent.
    /// </summary>
    [Field(3, ZigZag)] public int isGetAll { get; set; }
    [Field(4)] public List<Common.Missions> missionList { get; } = [];
}

/// <summary>
/// Returns the configId but no score or items, so the caller can't update those from this reply.
/// </summary>
public sealed class ScoreChestExchangeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
}

public sealed class MissionAwardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Sent along with configId and instanceId, as the class itself isn't bound to one kind of
    /// mission.
    /// </summary>
    [Field(2, ZigZag)] public int type { get; set; }
    [Field(3, ZigZag)] public int configId { get; set; }
    [Field(4, ZigZag)] public int score { get; set; }
    [Field(5, ZigZag)] public int instanceId { get; set; }
}

public sealed class StoryMissionAwardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
    /// <summary>
    /// Field 3 here but 4 in GetStoryMissionsReply, because isGetAll is absent; don't copy the
    /// number across.
    /// </summary>
    [Field(3)] public List<Common.Missions> missionList { get; } = [];
}

public sealed class RefreshAllianceMissionReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int useFreeNum { get; set; }
    [Field(3, ZigZag)] public int refreshTime { get; set; }
    [Field(4)] public List<Common.Missions> missionList { get; } = [];
}

/// <summary>
/// Same layout as AutoAllianceMissionReply; the two differ by type alone, so the type has to tell
/// which action was answered.
/// </summary>
public sealed class StartAllianceMissionReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int configId { get; set; }
}

public sealed class AutoAllianceMissionReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int configId { get; set; }
}

public sealed class SpeedAllianceMissionReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int configId { get; set; }
    /// <summary>
    /// Adds the mission record to the IDs that the start and auto replies return. It can be null,
    /// and instanceId is then still there to find the mission.
    /// </summary>
    [Field(4)] public Common.Missions? mission { get; set; }
}
