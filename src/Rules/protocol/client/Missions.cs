/*
 * Defines the requests for listing missions, claiming their rewards and handling alliance
 * missions, which ClientMessage carries under the numbers 1101 to 1111. A mission is addressed by
 * instanceId, configId or both, depending on the request.
 */
namespace Client;

public sealed class GetDailyMissions : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetAchievementMissions : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetAllianceMissions : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetStoryMissions : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class ScoreChestExchange : Record
{
    [Field(1, ZigZag)] public int configId { get; set; } // index of the chest
}

public sealed class MissionAward : Record
{
    [Field(1, ZigZag | Required)] public int instanceId { get; set; }
}

public sealed class StoryMissionAward : Record
{
    /// <summary>
    /// There's no instanceId here, unlike in MissionAward, so a story mission is identified by its
    /// configId alone.
    /// </summary>
    [Field(1, ZigZag)] public int configId { get; set; }
}

public sealed class RefreshAllianceMission : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class StartAllianceMission : Record
{
    [Field(1, ZigZag | Required)] public int instanceId { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
}

/// <summary>
/// Has the same fields as StartAllianceMission. The receiver can distinguish them by their numbers
/// in ClientMessage, 1109 and 1110.
/// </summary>
public sealed class AutoAllianceMission : Record
{
    [Field(1, ZigZag | Required)] public int instanceId { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
}

public sealed class SpeedAllianceMission : Record
{
    [Field(1, ZigZag | Required)] public int instanceId { get; set; }
    [Field(2, ZigZag)] public int num { get; set; }
}
