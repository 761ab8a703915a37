namespace VelkGame.Tests;

/// <summary>What the client and the server reckon alike about missions.</summary>
public class MissionTermsTests
{
    /// <summary>The first chest of a day holds as much food as ore, and more with a higher castle.</summary>
    [Theory]
    [InlineData(1, "5;6000|7;6000")]
    [InlineData(5, "5;5000|7;5000")]
    [InlineData(9, "5;5000|7;5000")]
    [InlineData(13, "5;12500|7;12500")]
    [InlineData(20, "5;25000|7;25000")]
    public void The_chests_of_a_day_grow_with_the_castle(int castle, string first)
    {
        List<EverydayTaskBoxListConfig> chests = MissionUtil.GetDailyChests(new ConfigDataMgr(), castle);
        Assert.Equal((8, first), (chests.Count, chests[0].Award));
    }

    [Theory]
    [InlineData(7200, 40)]
    [InlineData(3600, 20)]
    [InlineData(3601, 21)]
    [InlineData(1, 1)]
    public void A_job_is_ended_for_the_time_that_is_left(int secondsLeft, int diamonds) =>
        Assert.Equal(diamonds, MissionUtil.GetFinishPrice(new() { FinishTime = 7200, FinishDim = 40 }, secondsLeft));
}
