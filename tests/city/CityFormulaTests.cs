/*
 * Checks the city's calculations with fixed numbers, without starting a game. The tests call
 * CityRules, CityTexts and SpeedUpAdvice directly and concentrate on limits, where rounding or
 * capping decides the result. The class belongs to no named collection, so xUnit may run it
 * alongside others.
 */
namespace VelkGame.Tests;

public sealed class CityFormulaTests
{
    /// <summary>
    /// The free time is subtracted from the rest, and the price is rounded up: 100 * (1801 - 900) /
    /// 3600 = 25.03 gives 26. It doesn't fall below 0.
    /// </summary>
    [Theory]
    [InlineData(3600, 3600, 0, 100)]
    [InlineData(1800, 3600, 0, 50)]
    [InlineData(3600, 3600, 900, 75)]
    [InlineData(1801, 3600, 900, 26)]
    [InlineData(900, 3600, 900, 0)]
    [InlineData(300, 300, 900, 0)]
    public void Price_of_finishing_a_job_falls_with_the_remaining_time(int rest, int total, int free, int price) =>
        Assert.Equal(price, CityRules.GetFinishPrice(100, rest, total, free));

    /// <summary>
    /// One unit costs 40, so 7200 seconds cost 80. A single second still costs 1.
    /// </summary>
    [Theory]
    [InlineData(7200, 0, 80)]
    [InlineData(3600, .25, 30)]
    [InlineData(1, 0, 1)]
    public void Price_of_finishing_training_falls_with_the_remaining_time(int rest, float reduction, int price) =>
        Assert.Equal(price, CityRules.GetWorkFinishPrice(40, rest, unitTime: 3600, reduction));

    /// <summary>
    /// A started unit counts in full: 2701 / 900 gives 4. The batch size caps the result, so 9000
    /// seconds give 5, not 10.
    /// </summary>
    [Theory]
    [InlineData(2700, 5, 3)]
    [InlineData(2701, 5, 4)]
    [InlineData(1, 5, 1)]
    [InlineData(9000, 5, 5)]
    public void Unit_in_training_counts_as_unfinished(int rest, int batch, int unfinished) =>
        Assert.Equal(unfinished, CityRules.GetUnfinishedCount(rest, unitTime: 900, batch));

    [Fact]
    public void Technology_increases_the_capacity_of_a_farm()
    {
        var level = new CityBuildingLevelUpConfig { Efficacy = "2;1000", DoubleEffect = "1;5000" };
        var config = new ConfigDataMgr();
        Assert.Equal(1000, GetProduction(technologyLevel: 0));
        Assert.InRange(GetProduction(technologyLevel: 1), 1001, 1500);

        int GetProduction(int technologyLevel)
        {
            // The lambda reports the same level for every technology, so the test needn't know
            // which one affects farms.
            var bonuses = new CityBonuses(config, _ => technologyLevel, vip: null);
            return CityRules.GetProduction(level, EMBuildingType.Farmland, bonuses, seconds: 3600, boostedSeconds: 0);
        }
    }

    [Fact]
    public void Reduced_costs_are_rounded_up()
    {
        // 101 less 10% is 90.9 and becomes 91, while 1000 must become exactly 900 despite float
        // arithmetic.
        List<IntInt> cost = CityRules.ApplyReduction("1;101|3;1000", .1f);
        Assert.Equal([(1, 91), (3, 900)], cost.Select(need => (need.m_Key, need.m_Value)));
        Assert.Equal(75, CityRules.ApplyReduction(100, .25f));
    }

    /// <summary>
    /// The held amount is rounded down and the needed one up, so being short by 1 stays visible.
    /// </summary>
    [Theory]
    [InlineData(800, 900, "800/900")]
    [InlineData(12_345_678, 12_345_679, "12345K/12346K")]
    public void Rounding_never_makes_a_missing_resource_look_sufficient(int held, int need, string text) =>
        Assert.Equal(text, CityTexts.FormatStock(held, need));

    /// <summary>
    /// At exactly 2:00 a full day remains, not 0 seconds.
    /// </summary>
    [Theory]
    [InlineData(1, 59, 60)]
    [InlineData(2, 0, 86400)]
    [InlineData(14, 0, 43200)]
    public void Daily_market_limit_resets_at_two_in_the_morning(int hour, int minute, int seconds) =>
        Assert.Equal(seconds, CityRules.GetSecondsToMarketReset(new DateTime(2026, 6, 17, hour, minute, 0)));

    /// <param name="available">The player's items: "60x10" stands for ten items that save 60 seconds each.</param>
    /// <param name="suggested">The suggested items in the same format.</param>
    [Theory]
    [InlineData(500, "60x10 300x5", "60x9")]
    [InlineData(600, "300x5 3600x0 60x10", "60x6 300x1")]
    [InlineData(4470, "300x13 3600x2", "300x3 3600x1")]
    [InlineData(3500, "60x3 300x11 3600x1", "3600x1")]
    [InlineData(4069, "60x3 300x11 900x1", "60x3 300x10 900x1")]
    [InlineData(9000, "60x3 300x2", "60x3 300x2")]
    [InlineData(0, "60x10", "")]
    [InlineData(-100, "60x10", "")]
    public void Suggested_speed_up_items_finish_the_job_without_waste(int seconds, string available, string suggested)
    {
        IEnumerable<(int Seconds, int Count)> items = available.Split(' ').Select(Parse);
        // For 4470 seconds, one item of 3600 and three of 300 give 4500. If all items together are
        // too few, as for 9000, all are suggested.
        var suggestion = SpeedUpAdvice.ChooseItems(seconds, items, item => item.Seconds, item => item.Count);
        Assert.Equal(suggested, string.Join(' ', suggestion.Select(part => $"{part.Item.Seconds}x{part.Count}")));

        static (int Seconds, int Count) Parse(string text)
        {
            string[] parts = text.Split('x');
            return (int.Parse(parts[0]), int.Parse(parts[1]));
        }
    }

    /// <summary>
    /// Two items would finish the job exactly; the limit allows one more.
    /// </summary>
    [Fact]
    public void Player_can_select_enough_speed_up_items_to_exceed_the_remaining_time() =>
        Assert.Equal(3, SpeedUpAdvice.GetMaxUsefulCount(seconds: 600, secondsPerItem: 300));
}
