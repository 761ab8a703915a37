namespace VelkGame;

/// <summary>What a sweep brought.</summary>
public sealed partial class SweepAwayUITask
{
    /// <summary>A sweep was asked for, and its screen hasn't closed yet. Until then it tells of new levels itself.</summary>
    public static bool sweeping { get; set; }
}
