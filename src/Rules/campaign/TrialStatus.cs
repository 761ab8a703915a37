namespace VelkGame;

/// <summary>Whether a daily trial is open, and when it will open or close next. This happens at regular intervals.</summary>
/// <param name="Openings">Number of times that the trial has opened.</param>
/// <param name="SecondsToChange">Seconds until an open trial closes, or until a closed trial opens.</param>
public readonly record struct TrialStatus(int Openings, bool IsOpen, int SecondsToChange)
{
    /// <summary>Player level that unlocks the daily trials.</summary>
    public const int UnlockLevel = 12;

    /// <summary>Returns whether a trial is open at the given time, and when that will change.</summary>
    /// <param name="start">Server time when the countdown to the first opening began.</param>
    public static TrialStatus At(DailyRaidRefreshConfig refresh, long start, long now)
    {
        long firstOpening = start + refresh.FirstRefresh;
        if (now <= firstOpening)
        {
            long secondsToOpening = Math.Max(firstOpening - now, 1);
            return new(Openings: 0, IsOpen: false, (int)secondsToOpening);
        }

        long elapsed = now - firstOpening;
        int cycleLength = Math.Max(refresh.RefreshCycle, 1);
        int openings = (int)(elapsed / cycleLength) + 1;
        int timeInCycle = (int)(elapsed % cycleLength);

        bool isOpen = timeInCycle < refresh.ExistenceTme;
        int nextChange = isOpen ? refresh.ExistenceTme : cycleLength;
        return new(openings, isOpen, SecondsToChange: nextChange - timeInCycle);
    }
}
