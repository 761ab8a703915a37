namespace VelkGame;

/// <summary>What the city tells the scene and open screens.</summary>
public static class CityEvents
{
    /// <summary>
    /// Something about a building is different: its place, its level, its job or work, or what waits in it. A building without a
    /// plot is gone.
    /// </summary>
    public static readonly GameEvent<BuildingData> BuildingChanged = new();

    /// <summary>A job, a training or a research is done.</summary>
    public static readonly GameEvent<BuildingData> JobFinished = new();

    /// <summary>What runs in a building will end much sooner.</summary>
    public static readonly GameEvent<BuildingData> JobSpedUp = new();

    /// <summary>A building was emptied.</summary>
    public static readonly GameEvent<BuildingData> ResourcesCollected = new();

    /// <summary>A plot was opened.</summary>
    public static readonly GameEvent<AreaData> PlotUnlocked = new();

    /// <summary>A builder got or ended a job, came or left.</summary>
    public static readonly GameEvent<QueueData> BuilderChanged = new();

    /// <summary>A technology is being researched, or has a new level.</summary>
    public static readonly GameEvent<ResearchData> TechnologyChanged = new();

    /// <summary>The player looks for a new place for a building; null when that is over.</summary>
    public static readonly GameEvent<BuildingData?> MovingChanged = new();
}
