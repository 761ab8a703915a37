namespace VelkGame;

/// <summary>What the city tells the scene and open screens.</summary>
public static class CityNotice
{
    /// <summary>
    /// Something about a building is different: its place, its level, its job or work, or what waits in it. A building without a
    /// plot is gone.
    /// </summary>
    public static readonly Notice<BuildingData> BuildingChanged = new();

    /// <summary>A job, a training or a research is done.</summary>
    public static readonly Notice<BuildingData> WorkDone = new();

    /// <summary>What runs in a building will end much sooner.</summary>
    public static readonly Notice<BuildingData> WorkShortened = new();

    /// <summary>A building was emptied.</summary>
    public static readonly Notice<BuildingData> BuildingEmptied = new();

    /// <summary>A plot was opened.</summary>
    public static readonly Notice<AreaData> PlotOpened = new();

    /// <summary>A builder got or ended a job, came or left.</summary>
    public static readonly Notice<QueueData> BuilderChanged = new();

    /// <summary>A technology is being researched, or has a new level.</summary>
    public static readonly Notice<ResearchData> TechnologyChanged = new();

    /// <summary>The player looks for a new place for a building; null when that is over.</summary>
    public static readonly Notice<BuildingData?> MovingChanged = new();
}
