using Common;

namespace VelkGame.LocalServer;

/// <summary>The player's missions: what was claimed, and what each day began with.</summary>
public sealed class MissionSave
{
    /// <summary>The chapter of the saga, and the tasks of it whose reward was taken.</summary>
    public int Chapter { get; set; } = 1;
    public HashSet<int> TasksTaken { get; set; } = [];
    public bool IsSagaTold { get; set; }

    /// <summary>The day of the daily missions, and how far everything was when it began, by mission.</summary>
    public int Day { get; set; }
    public Dictionary<int, int> Before { get; set; } = [];
    public HashSet<int> DailyDone { get; set; } = [];
    public int Score { get; set; }

    /// <summary>The chests of the day that were opened, by place.</summary>
    public HashSet<int> Chests { get; set; } = [];

    /// <summary>The step that each great deed is at; 0 after the last one. A deed that isn't here is at its first.</summary>
    public Dictionary<int, int> Steps { get; set; } = [];

    /// <summary>The jobs that the alliance offers today, with the end of the one that runs.</summary>
    public Dictionary<int, int> Jobs { get; set; } = [];
    public int JobsDay { get; set; }
}

public sealed partial class PlayerSave
{
    public MissionSave Missions { get; set; } = new();
}

public sealed partial class GameSession
{
    /// <summary>What the client knows of the missions, by their numbers.</summary>
    internal Dictionary<int, Missions> SentMissions { get; } = [];
}
