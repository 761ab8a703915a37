/*
 * Checks mission configuration and price calculations directly on a new ConfigDataMgr and
 * MissionUtil, without starting a game or a server.
 */
using Common;

namespace VelkGame.Tests;

/// <summary>Mission calculations shared by client and server.</summary>
public class MissionTermsTests
{
    private const int Hourglass = 1200;

    [Theory]
    [InlineData(1, "5;6000|7;6000")]
    [InlineData(5, "5;5000|7;5000")]
    [InlineData(9, "5;5000|7;5000")]
    [InlineData(13, "5;12500|7;12500")]
    [InlineData(20, "5;25000|7;25000")]
    public void Daily_chests_depend_on_the_castle_level(int castleLevel, string firstChest)
    {
        List<EverydayTaskBoxListConfig> chests = MissionUtil.GetDailyChests(new ConfigDataMgr(), castleLevel);
        Assert.Equal(8, chests.Count);
        Assert.Equal(firstChest, chests[0].Award);
    }

    /// <summary>
    /// The price is the full price times the share of time left, rounded up: 3601 of 7200 seconds
    /// at 40 diamonds gives 20.006, so 21, and the last second still costs 1.
    /// </summary>
    [Theory]
    [InlineData(7200, 40)]
    [InlineData(3600, 20)]
    [InlineData(3601, 21)]
    [InlineData(1, 1)]
    public void Price_for_finishing_an_alliance_mission_depends_on_the_time_left(int secondsLeft, int diamonds) =>
        Assert.Equal(diamonds, MissionUtil.GetFinishPrice(new() { FinishTime = 7200, FinishDim = 40 }, secondsLeft));

    [Fact]
    public void Finishing_an_alliance_mission_does_not_cost_more_than_its_reward_is_worth()
    {
        // What players pay for each item in the shop, in diamonds, when they join their first alliance.
        var prices = new Dictionary<int, double>
        {
            [(int)CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY] = 0.1,
            [(int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY] = 0.01,
            [ProgressionRules.UniversalFragment] = 20,
            [Hourglass] = 1.25,
        };
        Assert.All(new ConfigDataMgr().AllianceTaskListConfigs.Value!.Values, mission =>
        {
            // Values the award as amount times shop price, summed over its items. An awarded item
            // without an entry in prices throws here, so a new kind of reward needs a price above.
            double value = CityUtil.GetIntInt(mission.Award).Sum(item => item.m_Value * prices[item.m_Key]);
            Assert.InRange(mission.FinishDim, 1, value);
        });
    }
}
