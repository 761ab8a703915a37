/*
 * Checks the problems that are found in table content. Keys are checked as soon as a row is added
 * to the TableSet, while references to texts, pictures and items are checked when ContentCheck
 * runs over the finished set. Both report to the same Problems list, whose order is part of the
 * expectation.
 */
using VelkGame.Content;

namespace VelkGame.Tests;

public sealed class ContentCheckTests
{
    private readonly TableSet _tables = new();

    [Fact]
    public void References_to_missing_content_are_reported()
    {
        _tables.Add(new ItemListConfig { ItemID = 7, Name = "known|unknown", Icon = "no-picture" }, 7);
        _tables.Add(new BuiltInSignConfig { Time = 1, Award = "7;1|8;1" }, 1);
        _tables.Add(new PlayerLevelUpConfig { Level = 3, UpAward = "0" }, 4);

        // One text is known and the other two lookups deny everything. Item 7 exists because its
        // row was added above, so only item 8 is missing.
        new ContentCheck(_tables, text => text == "known", _ => false, _ => false).Run();

        Assert.Equal(
            [
                "PlayerLevelUpConfig[4]: the row doesn't hold its own key",
                "ItemListConfig[7].Icon: there is no picture \"no-picture\"",
                "ItemListConfig[7].Name: there is no text \"unknown\"",
                "BuiltInSignConfig[1].Award: there is no item \"8\"",
            ],
            _tables.Problems);
    }

    [Fact]
    public void Table_rows_with_invalid_or_duplicate_keys_are_reported()
    {
        _tables.Add(new RoleLevelUpConfig(), 1, 2);
        _tables.Add(new ItemListConfig(), "one");
        _tables.Add(new FunnelConfig(), 1);
        _tables.Add(new SoundListConfig(), "twice");
        _tables.Add(new SoundListConfig(), "twice");

        // Comparing the part before the colon leaves the wording of the messages free to change.
        Assert.Equal(
            ["RoleLevelUpConfig[1, 2]", "ItemListConfig[one]", "FunnelConfig[1]", "SoundListConfig[twice]"],
            _tables.Problems.Select(problem => problem.Split(':')[0]));
    }
}
