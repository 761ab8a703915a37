using VelkGame.Content;

namespace VelkGame.Tests;

public sealed class ProgressionRulesTests
{
    private static readonly ExpCurve Levels = new(
    [
        new(TotalExp: 0, UpExp: 100, TotalPrice: 0, UpPrice: 50),
        new(TotalExp: 100, UpExp: 200, TotalPrice: 50, UpPrice: 90),
        new(TotalExp: 300, UpExp: 0, TotalPrice: 140, UpPrice: 0),
    ]);

    [Theory]
    [InlineData(0, 1)]
    [InlineData(99, 1)]
    [InlineData(100, 2)]
    [InlineData(299, 2)]
    [InlineData(300, 3)]
    [InlineData(9999, 3)]
    public void Level_depends_on_the_total_experience(int exp, int level) => Assert.Equal(level, Levels.GetLevelForExp(exp));

    [Theory]
    [InlineData(0, 250, null, 250)]
    [InlineData(250, 250, null, 300)]
    [InlineData(300, int.MaxValue, null, 300)]
    [InlineData(50, 250, 2, 100)]
    [InlineData(150, 10, 2, 150)] // already above the maximum, but nothing is lost
    public void Experience_is_limited_by_the_maximum_level(int exp, int gain, int? top, int after) =>
        Assert.Equal(after, Levels.AddExp(exp, gain, top));

    [Theory]
    [InlineData(0, 1, 1)] // partial levels cost a proportionate amount, rounded up
    [InlineData(0, 100, 50)]
    [InlineData(30, 130, 48)] // 64 - 16, because 0.3 × 50 is slightly more than 15 with 32-bit floats
    [InlineData(100, 300, 90)]
    public void Level_up_price_depends_on_the_experience_gained(int from, int to, int coins) =>
        Assert.Equal(coins, Levels.GetExpPrice(from, to));

    [Theory]
    [InlineData("", 110, "3:6")] // both missing components are crafted, for 10 coins in total
    [InlineData("2:2", 100, "2:2")] // components that the player has are used
    [InlineData("2:1", 110, "3:6")] // one component isn't enough, so both are crafted
    [InlineData("1:9,2:2", 100, "2:2")] // the crafted item itself is never used
    public void Quick_crafting_replaces_missing_components_with_their_ingredients(string held, int coins, string taken)
    {
        var tables = new TableSet();
        tables.Add(new EquipCompoundConfig { EquipID = 1, CompoundList = "2;2", ConsumeList = "2;100" }, 1);
        tables.Add(new EquipCompoundConfig { EquipID = 2, CompoundList = "3;3", ConsumeList = "2;10" }, 2);
        Dictionary<string, byte[]> files = tables.GetFiles().ToDictionary(file => file.Resource, file => file.Content);
        var config = new ConfigDataMgr(files.GetValueOrDefault);
        Dictionary<int, int> ownedItems = ParseItems(held);

        List<IntInt> ingredients =
            QuickCompose.GetIngredients(config, ownedItems.GetValueOrDefault, itemId: 1, count: 1, out int price);

        Assert.Equal(coins, price);
        Assert.Equal(taken, string.Join(',', ingredients.Select(item => $"{item.m_Key}:{item.m_Value}")));
    }

    /// <summary>Parses item IDs and their counts, such as "1:9,2:2".</summary>
    private static Dictionary<int, int> ParseItems(string text)
    {
        Dictionary<int, int> items = [];
        foreach (string item in text.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] parts = item.Split(':');
            items.Add(int.Parse(parts[0]), int.Parse(parts[1]));
        }
        return items;
    }

    [Fact]
    public void Missing_items_are_listed_once_with_their_total_amount()
    {
        List<IntInt> lacking = QuickCompose.GetMissingItems(id => id == 6 ? 0 : 1, [new(5, 1), new(6, 2), new(5, 1), new(7, 1)]);
        Assert.Equal([(5, 1), (6, 2)], lacking.Select(item => (item.m_Key, item.m_Value)));
    }
}
