/*
 * Checks how TrialStatus.At turns a time into the number of openings so far, whether the trial is
 * open, and the seconds until that changes.
 */
namespace VelkGame.Tests;

public sealed class TrialStatusTests
{
    private const int Start = 1_000_000, Day = 86400;

    /// <summary>
    /// At 10000 seconds the opening of 7200 is over, so 86400 - 10000 = 76400 remain.
    /// </summary>
    [Theory]
    [InlineData(-100, 0, false, 100)]
    [InlineData(0, 0, false, 1)]
    [InlineData(3600, 1, true, 3600)]
    [InlineData(7199, 1, true, 1)]
    [InlineData(10000, 1, false, 76400)]
    [InlineData(90000, 2, true, 3600)]
    public void Trial_opens_at_the_start_of_each_cycle(int elapsed, int openings, bool isOpen, int secondsToChange)
    {
        const int firstOpening = 600;
        var refresh = new DailyRaidRefreshConfig { FirstRefresh = firstOpening, RefreshCycle = Day, ExistenceTme = 7200 };
        TrialStatus status = TrialStatus.At(refresh, Start, now: Start + firstOpening + elapsed);
        Assert.Equal(new TrialStatus(openings, isOpen, secondsToChange), status);
    }
}
