namespace VelkGame;

/// <summary>Events that tell the scene and other features about changes in the city.</summary>
public static class CityEvents
{
    /// <summary>
    /// Raised when a building's plot, level, job or contents have changed. After the building's removal, it has no plot.
    /// </summary>
    public static readonly GameEvent<BuildingData> BuildingChanged = new();

    /// <summary>Raised when construction, training or research in a building has finished.</summary>
    public static readonly GameEvent<BuildingData> JobFinished = new();

    /// <summary>Raised when a job in a building has been shortened.</summary>
    public static readonly GameEvent<BuildingData> JobSpedUp = new();

    /// <summary>Raised when the resources of a building have been collected.</summary>
    public static readonly GameEvent<BuildingData> ResourcesCollected = new();

    /// <summary>Raised when a plot has been unlocked.</summary>
    public static readonly GameEvent<AreaData> PlotUnlocked = new();

    /// <summary>Raised when a builder has started or finished a job, has been hired, or has left.</summary>
    public static readonly GameEvent<QueueData> BuilderChanged = new();

    /// <summary>Raised when research on a technology has started or finished.</summary>
    public static readonly GameEvent<ResearchData> TechnologyChanged = new();

    /// <summary>
    /// Raised with a building when the player starts to move it, and with null when the move is finished or canceled.
    /// </summary>
    public static readonly GameEvent<BuildingData?> MovingChanged = new();
}
