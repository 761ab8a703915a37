namespace VelkGame.Tests;

/// <summary>What the city reckons: prices and times, alike for client and server, and which items to use.</summary>
public sealed class CityFormulaTests
{
    [Theory]
    [InlineData(3600, 3600, 0, 100)]
    [InlineData(1800, 3600, 0, 50)]
    [InlineData(3600, 3600, 900, 75)]
    [InlineData(1801, 3600, 900, 26)]
    [InlineData(900, 3600, 900, 0)]
    [InlineData(300, 300, 900, 0)]
    public void The_price_of_a_job_falls_with_the_time_that_is_not_free(int rest, int total, int free, int price) =>
        Assert.Equal(price, CityRules.GetFinishPrice(100, rest, total, free));

    [Theory]
    [InlineData(7200, 0, 80)]
    [InlineData(3600, .25, 30)]
    [InlineData(1, 0, 1)]
    public void The_price_of_a_batch_grows_with_its_time(int rest, float reduction, int price) =>
        Assert.Equal(price, CityRules.GetWorkFinishPrice(40, rest, unitTime: 3600, reduction));

    [Theory]
    [InlineData(2700, 5, 3)]
    [InlineData(2701, 5, 4)]
    [InlineData(1, 5, 1)]
    [InlineData(9000, 5, 5)]
    public void A_unit_that_has_begun_is_not_done(int rest, int batch, int unfinished) =>
        Assert.Equal(unfinished, CityRules.GetUnfinishedCount(rest, unitTime: 900, batch));

    [Fact]
    public void A_full_field_holds_more_with_the_technology_for_it()
    {
        var level = new CityBuildingLevelUpConfig { Efficacy = "2;1000", DoubleEffect = "1;5000" };
        var config = new ConfigDataMgr();
        Assert.Equal(1000, Made(0));
        Assert.InRange(Made(1), 1001, 1500);

        int Made(int researched) => CityRules.GetProduction(
            level, EMBuildingType.Farmland, new CityBonuses(config, _ => researched, vip: null), seconds: 3600, boostedSeconds: 0);
    }

    [Fact]
    public void A_reduction_spares_no_more_than_it_says()
    {
        Assert.Equal(
            [(1, 91), (3, 900)], CityRules.ApplyReduction("1;101|3;1000", .1f).Select(need => (need.m_Key, need.m_Value)));
        Assert.Equal(75, CityRules.ApplyReduction(100, .25f));
    }

    [Theory]
    [InlineData(800, 900, "800/900")]
    [InlineData(12_345_678, 12_345_679, "12345K/12346K")]
    public void What_is_missing_by_little_does_not_look_as_if_it_were_there(int held, int need, string text) =>
        Assert.Equal(text, CityTexts.FormatStock(held, need));

    [Theory]
    [InlineData(1, 59, 60)]
    [InlineData(2, 0, 86400)]
    [InlineData(14, 0, 43200)]
    public void The_markets_day_begins_at_two(int hour, int minute, int seconds) =>
        Assert.Equal(seconds, CityRules.GetSecondsToMarketReset(new DateTime(2026, 6, 17, hour, minute, 0)));

    [Theory]
    [InlineData(500, "60x10 300x5", "60x9")]
    [InlineData(600, "300x5 3600x0 60x10", "60x6 300x1")]
    [InlineData(4470, "300x13 3600x2", "300x3 3600x1")]
    [InlineData(3500, "60x3 300x11 3600x1", "3600x1")]
    [InlineData(4069, "60x3 300x11 900x1", "60x3 300x10 900x1")]
    [InlineData(9000, "60x3 300x2", "60x3 300x2")]
    [InlineData(0, "60x10", "")]
    [InlineData(-100, "60x10", "")]
    public void Advice_takes_small_items_first_and_none_that_is_needless(int seconds, string held, string advice)
    {
        (int Value, int Held)[] items =
            [.. held.Split(' ').Select(part => part.Split('x')).Select(part => (int.Parse(part[0]), int.Parse(part[1])))];
        Assert.Equal(advice, string.Join(' ', SpeedUpAdvice.Choose(seconds, items, item => item.Value, item => item.Held)
            .Select(part => $"{part.Item.Value}x{part.Count}")));
        Assert.Equal(3, SpeedUpAdvice.GetMaxUsefulCount(600, 300));
    }
}
