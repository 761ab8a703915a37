namespace VelkGame;

/// <summary>Events that tell the scene and other features about changes in the city.</summary>
public static class CityEvents
{
    /// <summary>A building's plot, level, job or contents have changed. A building without a plot has been removed.</summary>
    public static readonly GameEvent<BuildingData> BuildingChanged = new();

    /// <summary>Construction, training or research in a building has finished.</summary>
    public static readonly GameEvent<BuildingData> JobFinished = new();

    /// <summary>A job in a building was shortened.</summary>
    public static readonly GameEvent<BuildingData> JobSpedUp = new();

    /// <summary>The resources of a building were collected.</summary>
    public static readonly GameEvent<BuildingData> ResourcesCollected = new();

    /// <summary>A plot was unlocked.</summary>
    public static readonly GameEvent<AreaData> PlotUnlocked = new();

    /// <summary>A builder has started or finished a job, was hired, or has left.</summary>
    public static readonly GameEvent<QueueData> BuilderChanged = new();

    /// <summary>Research on a technology has started or finished.</summary>
    public static readonly GameEvent<ResearchData> TechnologyChanged = new();

    /// <summary>The player has started to move a building. The event passes null when the move is finished or canceled.</summary>
    public static readonly GameEvent<BuildingData?> MovingChanged = new();
}
