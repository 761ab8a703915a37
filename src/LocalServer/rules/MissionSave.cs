using Common;

namespace VelkGame.LocalServer;

/// <summary>Progress and claimed rewards of the player's missions.</summary>
public sealed class MissionSave
{
    /// <summary>The current story chapter.</summary>
    public int Chapter { get; set; } = 1;

    /// <summary>IDs of the tasks in the current chapter whose rewards have been claimed.</summary>
    public HashSet<int> TasksTaken { get; set; } = [];

    /// <summary>Whether the last story chapter has been completed.</summary>
    public bool IsSagaTold { get; set; }

    /// <summary>The day that the daily missions belong to, counted like <see cref="GameSession.Today"/>.</summary>
    public int Day { get; set; }

    /// <summary>
    /// Value of each daily mission's counter at the start of the day, by mission ID. Only later progress counts toward the
    /// mission.
    /// </summary>
    public Dictionary<int, int> Before { get; set; } = [];

    /// <summary>IDs of the daily missions that have been completed.</summary>
    public HashSet<int> DailyDone { get; set; } = [];
    public int Score { get; set; }

    /// <summary>Indexes of the chests that were opened today.</summary>
    public HashSet<int> Chests { get; set; } = [];

    /// <summary>
    /// ID of each deed's current step; 0 if the deed is completed. Deeds that aren't listed are at their first step.
    /// </summary>
    public Dictionary<int, int> Steps { get; set; } = [];

    /// <summary>End times of the alliance jobs that are offered today, by ID; 0 if a job hasn't been started.</summary>
    public Dictionary<int, int> Jobs { get; set; } = [];
    public int JobsDay { get; set; }
}

public sealed partial class PlayerSave
{
    public MissionSave Missions { get; set; } = new();
}

public sealed partial class GameSession
{
    /// <summary>The missions as they were last sent to the client, by ID.</summary>
    internal Dictionary<int, Missions> SentMissions { get; } = [];
}
