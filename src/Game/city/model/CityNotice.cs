namespace VelkGame;

/// <summary>
/// What the city tells the scene and open screens. These are typed events of <see cref="EventManager"/>; each names
/// what it carries.
/// </summary>
public enum CityNotice
{
    /// <summary>
    /// (<see cref="BuildingData"/>) Something about a building is different: its place, its level, its job or work, or what waits
    /// in it. A building without a plot is gone.
    /// </summary>
    BuildingChanged,

    /// <summary>(<see cref="BuildingData"/>) A job, a training or a research is done.</summary>
    WorkDone,

    /// <summary>(<see cref="BuildingData"/>) What runs in a building will end much sooner.</summary>
    WorkShortened,

    /// <summary>(<see cref="BuildingData"/>) A building was emptied.</summary>
    BuildingEmptied,

    /// <summary>(<see cref="AreaData"/>) A plot was opened.</summary>
    PlotOpened,

    /// <summary>(<see cref="QueueData"/>) A builder got or ended a job, came or left.</summary>
    BuilderChanged,

    /// <summary>(<see cref="ResearchData"/>) A technology is being researched, or has a new level.</summary>
    TechnologyChanged,

    /// <summary>(<see cref="BuildingData"/>) The player looks for a new place for a building; null when that is over.</summary>
    MovingChanged,
}
