/*
 * Checks the binary format of table files in both directions: TableSet writes rows, and
 * ConfigDataMgr and BJSON read them back. Expected and broken files are written as hex text, which
 * ParseHex turns into bytes. The reading tests pass a function to ConfigDataMgr that supplies
 * these bytes in place of a resource.
 */
using VelkGame.Content;

namespace VelkGame.Tests;

public sealed class TableTests
{
    /// <summary>
    /// The broken files below are built around this row too, so a change of the format affects them
    /// as well.
    /// </summary>
    private const string Row = "01 07024944 05 0a07000000 06 07044e616d65 05 080100000061 02";
    private const string File = "01 070137 05 16 1a000000" + Row + "02";

    [Fact]
    public void Each_table_row_is_stored_as_a_separate_document()
    {
        var tables = new TableSet();
        tables.Add(new MessagePushConfig { ID = 7, Name = "a" }, 7);
        Assert.Equal(ParseHex(File), tables.GetFiles().Single(file => file.Resource == "ConfigData/MessagePushConfig").Content);
    }

    [Fact]
    public void Table_rows_are_loaded_in_the_order_in_which_they_were_added()
    {
        var tables = new TableSet();
        // The three keys nest the rows: 9, then 2, then 1 or 2. Key 9 is added before 3 and must
        // stay first, so the keys aren't sorted.
        tables.Add(new RoleLevelUpConfig { Level = 1, UpExp = 10 }, 9, 2, 1);
        tables.Add(new RoleLevelUpConfig { Level = 2, UpExp = 20 }, 9, 2, 2);
        tables.Add(new RoleLevelUpConfig { Level = 1, UpExp = 30 }, 3, 2, 1);
        var config = new ConfigDataMgr(resource => tables.GetFiles().First(file => file.Resource == resource).Content);

        Assert.Equal([9, 3], config.RoleLevelUpConfigs.Value!.Keys);
        Assert.Equal([10, 20], config.RoleLevelUpConfigs.Value[9]![2].Values.Select(row => row.UpExp));
        // Looking up the same key twice returns the same object, so callers can rely on its
        // identity. A key that doesn't exist gives null.
        Assert.Same(config.RoleLevelUpConfigs.Value[3], config.RoleLevelUpConfigs.Value[3]);
        Assert.Null(config.RoleLevelUpConfigs.Value[4]);
    }

    [Theory]
    [InlineData("", null, 0)]                                                                // no file
    [InlineData("01 070137 05 16 1a000000 01", null, 0)]                                     // cut off
    [InlineData("01 0703616263 05 16 00000000 02", null, 0)]                                 // key "abc" in a table of numbers
    [InlineData("01 070137 05 16 01000000 1b 06 070138 05 16 1a000000" + Row + "02", "a", 2)] // one bad row of two
    [InlineData("01 070138 05 16 1a000000" + Row + "06 07023038 05 16 01000000 1b 02", "a", 1)] // key "08" next to "8"
    public void Broken_table_files_and_rows_are_skipped(string file, string? nameOfRow8, int count)
    {
        var config = new ConfigDataMgr(_ => file == "" ? null : ParseHex(file));
        // A rejected file and an empty table both count as 0 here. A single broken row still
        // counts, as the case with 2 shows, but looking it up gives null.
        Assert.Equal(count, config.MessagePushConfigs.Value?.Count ?? 0);
        Assert.Null(config.MessagePushConfigs.Value?[7]);
        Assert.Equal(nameOfRow8, config.MessagePushConfigs.Value?[8]?.Name);
    }

    [Theory]
    [InlineData("08 02000000 3132", 12, 12)]        // text
    [InlineData("12 0000000000000440", 2, 2.5f)] // double; halves are rounded to the even number
    [InlineData("0d 0300000000000000", 3, 3)]       // unsigned long
    [InlineData("17", 0, 0)]                        // null leaves the field as it is
    public void Numbers_from_table_files_are_converted_to_the_type_of_their_field(string value, int whole, float fraction)
    {
        // The same value is written to a whole-number field and to a fractional one, so each case
        // covers both conversions.
        byte[] document = ParseHex($"01 07026964 05 {value} 06 070556414c5545 05 {value} 06 070178 05 18 02");
        var row = BJSON.ToObject<CoefficientFunctionConfig>(document);
        Assert.Equal(whole, row.ID);
        Assert.Equal(fraction, row.Value);
    }

    [Fact]
    public void Table_files_with_too_many_nested_levels_are_rejected()
    {
        // Without a limit, parsing this many levels recursively could overflow the stack, which
        // ends a .NET process and can't be caught.
        byte[] document = [.. Enumerable.Repeat((byte)BJsonToken.ArrayStart, 100_000)];
        Assert.Throws<FormatException>(() => BJSON.Parse(document));
    }

    [Fact]
    public void All_experience_and_speed_up_items_can_be_obtained()
    {
        var config = new ConfigDataMgr();
        ItemListConfig[] offered =
            [.. Enum.GetValues<EMPanelPropItemType>().SelectMany(panel => config.GetItemListByType((int)panel)).Distinct()];
        // If no items were found, the next assertion would pass without checking anything.
        Assert.NotEmpty(offered);
        // Selecting the IDs makes a failure name the items whose output can't be read.
        Assert.Empty(offered.Where(item => CityUtil.GetIntIntInt(item.Output).Count == 0).Select(item => item.ItemID));
    }

    private static byte[] ParseHex(string hex) => Convert.FromHexString(hex.Replace(" ", ""));
}
