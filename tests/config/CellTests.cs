/*
 * Checks how table cells are parsed into number pairs, and how durations, past times, amounts and
 * bonuses become text for the player. Most tests are theories that pass one input to a static
 * helper and compare the exact string. xUnit creates a new instance for each case, so the headless
 * app is started first, the localization is loaded next, and Dispose ends the app afterwards.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class CellTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public CellTests() => LocalizationManager.Instance.Init();

    public void Dispose() => _app.Dispose();

    /// <summary>
    /// Reading stops at the first malformed pair: "1;5|2;x|3;7" yields 1:5 and drops the
    /// well-formed 3;7. A third number is ignored, and "0" means no pairs while "0;0" is a real
    /// one.
    /// </summary>
    [Theory]
    [InlineData(null, "")]
    [InlineData("0", "")]
    [InlineData("[]", "")]
    [InlineData("0;0", "0:0")]
    [InlineData("1;5|2;6", "1:5 2:6")]
    [InlineData("3;4;9", "3:4")]
    [InlineData("1;5|2;x|3;7", "1:5")]
    [InlineData("1;5|", "1:5")]
    [InlineData("7|8;1", "")]
    public void Pairs_in_a_table_cell_are_read_up_to_the_first_malformed_one(string? cell, string expected)
    {
        Assert.Equal(expected, string.Join(' ', CityUtil.GetIntInt(cell).Select(pair => $"{pair.m_Key}:{pair.m_Value}")));
        Assert.Equal(expected, string.Join(' ', CityUtil.GetIntIntDic(cell).Select(pair => $"{pair.Key}:{pair.Value}")));
    }

    /// <summary>
    /// Only the first pair counts here. If it's malformed, the result is 0, 0 and not the next good
    /// pair, as "x;1|2;3" shows.
    /// </summary>
    [Theory]
    [InlineData("2;3|x", 2, 3)]
    [InlineData("x;1|2;3", 0, 0)]
    [InlineData("", 0, 0)]
    public void First_pair_in_a_table_cell_is_read_even_if_the_next_one_is_malformed(string cell, int key, int value)
    {
        IntInt first = CityUtil.GetFirstIntInt(cell);
        Assert.Equal((key, value), (first.m_Key, first.m_Value));
    }

    /// <summary>
    /// Units that are zero are left out, so 86460 seconds, a day and a minute, give "1d 1m". The
    /// short form stops after the second unit even if that is zero, hence "1d". The clock has no
    /// days and counts on to 24 hours.
    /// </summary>
    [Theory]
    [InlineData(0, "0s", "0s", "00:00:00")]
    [InlineData(59, "59s", "59s", "00:00:59")]
    [InlineData(3661, "1h 1m 1s", "1h 1m", "01:01:01")]
    [InlineData(86460, "1d 1m", "1d", "24:01:00")]
    public void Durations_can_be_shown_in_words_or_like_a_clock(long seconds, string full, string shortened, string clock)
    {
        Assert.Equal(full, Duration.Full(seconds));
        Assert.Equal(shortened, Duration.Short(seconds));
        Assert.Equal(clock, Duration.Clock(seconds));
        // The last five characters are minutes and seconds, so 24:01:00 becomes 01:00 without
        // hours.
        Assert.Equal(clock[^5..], Duration.Clock(seconds, showHours: false));
    }

    [Theory]
    [InlineData(0, "Wood")]
    [InlineData(2, "Bronze")]
    [InlineData(99, "Crown")]
    public void Arena_grades_have_names(int grade, string name) => Assert.Equal(name, VelkUtil.GetGradeName(grade));

    /// <summary>
    /// Units are rounded down: 119 seconds are 1 minute, and 345,599 are one second short of four
    /// days. From four days on, a date is shown, which can be written down here only if the server
    /// time is the same in each run.
    /// </summary>
    [Theory]
    [InlineData(0, "")]
    [InlineData(59, "59s ago")]
    [InlineData(119, "1 min ago")]
    [InlineData(7200, "2h ago")]
    [InlineData(345_599, "3d ago")]
    [InlineData(345_600, "06/13 12:00")]
    public void Past_times_are_shown_relative_to_now_or_as_a_date(int seconds, string expected) =>
        Assert.Equal(expected, VelkUtil.GetTimeString(EngineUtil.GetServerTime() - seconds));

    /// <summary>
    /// The number is cut, not rounded: 99,999,999 / 1000 gives 99999K.
    /// </summary>
    [Theory]
    [InlineData(-150_000, "-150000")]
    [InlineData(99_999, "99999")]
    [InlineData(100_000, "100K")]
    [InlineData(99_999_999, "99999K")]
    [InlineData(99_999_999_999, "99999M")]
    [InlineData(100_000_000_000, "100G")]
    public void Large_amounts_of_resources_are_abbreviated(long amount, string expected) =>
        Assert.Equal(expected, CityUtil.GetFixedResourcesNum(amount));

    /// <summary>
    /// Kind 1 holds a fraction, so -0.125 is -12.50%. Crit holds hundredths of a percent even with
    /// kind 0, so 1550 is 15.5%. ToAllHarmStrength is shown relative to 10000: (12000 - 10000) /
    /// 100 = 20%.
    /// </summary>
    [Theory]
    [InlineData(FightPropertyType.Attack, 0, 1234.9f, "1234")]
    [InlineData(FightPropertyType.Attack, 1, -0.125f, "-12.50%")]
    [InlineData(FightPropertyType.Crit, 0, 1550, "15.5%")]
    [InlineData(FightPropertyType.ToAllHarmStrength, 0, 12000, "20.0%")]
    public void Attributes_are_shown_as_numbers_or_percentages(FightPropertyType type, int kind, float value, string expected) =>
        Assert.Equal(expected, CityUtil.GetFightPropertyShowModel(new IntIntFloat((int)type, kind, value)));

    [Theory]
    [InlineData(FightPropertyType.Attack, 0, 1234.9f, "1234", "+12%")]
    [InlineData(FightPropertyType.Attack, 1, 0.125f, "12.5%", "+12%")]
    [InlineData(FightPropertyType.Crit, 0, 1550, "15.5%", "+15%")]
    public void Draug_and_bond_bonuses_are_shown_as_numbers_or_percentages(
        FightPropertyType type, int kind, float value, string draug, string bond)
    {
        var bonus = new IntIntFloat((int)type, kind, value);
        Assert.Equal(draug, DevelopDataMgr.FormatBonus(bonus));
        Assert.Equal(bond, DevelopTexts.FormatBondBonus(bonus));
    }

    [Fact]
    public void Each_draug_level_shows_a_different_bonus()
    {
        foreach (Dictionary<int, RoleDraugLevelConfig> levels in ConfigDataMgr.Instance.RoleDraugLevelConfigs.Value!.Values)
        {
            Assert.Distinct(
                levels.Values.Select(row => DevelopDataMgr.GetDraugPropByIDLevel(row.DraugID, row.Level).m_Value));
        }
    }

    [Fact]
    public void Each_level_of_a_skill_that_improves_attributes_shows_a_gain()
    {
        IEnumerable<string> gainsPerLevel =
            ConfigDataMgr.Instance.RoleSkillListConfigs.Value!.Values.Select(skill => skill.UpAttribute).Where(gains => gains != "");
        Assert.All(gainsPerLevel, gains => Assert.NotEmpty(DevelopDataMgr.DescribeGains(CityUtil.GetIntIntFloat(gains))));
    }

    /// <summary>
    /// The limit counts UTF-8 bytes. Two umlauts take 4 of 5 bytes and a third would need 6; the
    /// emoji takes 4 bytes, which don't fit after the "a".
    /// </summary>
    [Theory]
    [InlineData("Thirty letters would be longer", 20, "Thirty letters would")]
    [InlineData("äöüß", 5, "äö")]
    [InlineData("国国国", 8, "国国")]
    [InlineData("a😀b", 4, "a")]
    [InlineData("short", 20, "short")]
    public void Long_text_is_never_cut_off_in_the_middle_of_a_character(string text, int bytes, string expected) =>
        Assert.Equal(expected, StringUtil.CutByteString(text, bytes));

    /// <summary>
    /// The third number is in ten-thousandths: 25000 is 2.5, cut to 2, and 550 is 0.055, or 5.5%.
    /// </summary>
    [Theory]
    [InlineData("0", "")]
    [InlineData("1;0;25000", "Attack <color=#418D3BFF>+2</color>")]
    [InlineData("2;1;550", "Defense <color=#418D3BFF>+5.5%</color>")]
    public void Description_of_a_bonus_contains_an_amount_or_a_percentage(string cell, string text) =>
        Assert.Equal(text, FightUtil.GetPropStr(cell));
}
