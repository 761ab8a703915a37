namespace VelkGame;

/// <summary>
/// Where the daily trial of a type stands in its cycle: it opens at the start of each cycle and closes after some time. Client and
/// server reckon with it, each with its own clock's idea of now.
/// </summary>
/// <param name="Openings">How often it has opened since the beginning.</param>
/// <param name="SecondsToChange">Until it closes, or opens.</param>
public readonly record struct TrialWindow(int Openings, bool IsOpen, int SecondsToChange)
{
    /// <summary>The player's level that opens the way to the copies.</summary>
    public const int UnlockLevel = 12;

    /// <param name="start">The moment from which the first cycle is counted.</param>
    public static TrialWindow At(DailyRaidRefreshConfig refresh, long start, long now)
    {
        long elapsed = now - (start + refresh.FirstRefresh);
        if (elapsed <= 0) return new(0, IsOpen: false, (int)Math.Max(-elapsed, 1));
        int cycle = Math.Max(refresh.RefreshCycle, 1), inCycle = (int)(elapsed % cycle);
        bool isOpen = inCycle < refresh.ExistenceTme;
        return new((int)(elapsed / cycle) + 1, isOpen, (isOpen ? refresh.ExistenceTme : cycle) - inCycle);
    }
}
