/*
 * Splits table cells into entries and entries into fields at semicolons, then builds a typed list
 * or map. The public methods differ in the fields they expect, and all of them end up in Parse,
 * which handles empty cells and errors. The GetFirst methods cut the cell down to its first entry
 * and return zeros if that gives nothing, so callers such as CityRules.GetProduction needn't check
 * for null.
 */
using System.Globalization;
using Common;

namespace VelkGame;

/// <summary>Parses lists in table cells, such as "1;5|2;6", and formats values for display.</summary>
public static partial class CityUtil
{
    /// <summary>
    /// Keeps the decimal point a point on machines whose language uses a comma.
    /// </summary>
    private static readonly CultureInfo Invariant = CultureInfo.InvariantCulture;

    /// <summary>
    /// Here the semicolon separates entries, so each entry has one field: "3;7;9" gives 3, 7 and 9.
    /// </summary>
    public static List<int> GetInt(string? cell) =>
        Parse(cell, ';', (List<int> list, string[] fields) => list.Add(ParseInt(fields[0])));

    /// <summary>
    /// A repeated key counts as malformed, because Add throws: "1;5|1;6|2;7" gives only 1 with 5.
    /// </summary>
    public static Dictionary<int, int> GetIntIntDic(string? cell) =>
        Parse(cell, '|', (Dictionary<int, int> map, string[] fields) => map.Add(ParseInt(fields[0]), ParseInt(fields[1])));

    /// <summary>
    /// Builds new objects on each call. CityRules.ApplyReduction overwrites their amounts, so
    /// caching the list here would reduce the same cost repeatedly.
    /// </summary>
    public static List<IntInt> GetIntInt(string? cell) => ParseList(cell, ToIntInt);

    /// <summary>Parses items and currencies with their amounts.</summary>
    public static List<Item> GetItems(string? cell) =>
        ParseList(cell, fields => new Item { configId = ParseInt(fields[0]), count = ParseInt(fields[1]) });

    public static List<IntFloat> GetIntFloat(string? cell) =>
        ParseList(cell, fields => new IntFloat(ParseInt(fields[0]), ParseFloat(fields[1])));

    public static List<IntIntInt> GetIntIntInt(string? cell) =>
        ParseList(cell, fields => new IntIntInt(ParseInt(fields[0]), ParseInt(fields[1]), ParseInt(fields[2])));

    public static List<IntIntFloat> GetIntIntFloat(string? cell) => ParseList(cell, ToIntIntFloat);

    public static List<IntIntIntInt> GetIntIntIntInt(string? cell) => ParseList(
        cell,
        fields => new IntIntIntInt(ParseInt(fields[0]), ParseInt(fields[1]), ParseInt(fields[2]), ParseInt(fields[3])));

    public static List<IntIntIntFloat> GetIntIntIntFloat(string? cell) => ParseList(cell, ToIntIntIntFloat);

    public static IntInt GetFirstIntInt(string? cell) => ParseFirst(cell, ToIntInt) ?? new(0, 0);

    public static IntIntFloat GetFirstIntIntFloat(string? cell) => ParseFirst(cell, ToIntIntFloat) ?? new(0, 0, 0);

    public static IntIntIntFloat GetFirstIntIntIntFloat(string? cell) => ParseFirst(cell, ToIntIntIntFloat) ?? new(0, 0, 0, 0);

    /// <summary>
    /// Fields beyond those read are ignored, while a missing one throws and makes Parse stop.
    /// </summary>
    private static IntInt ToIntInt(string[] fields) => new(ParseInt(fields[0]), ParseInt(fields[1]));

    private static IntIntFloat ToIntIntFloat(string[] fields) =>
        new(ParseInt(fields[0]), ParseInt(fields[1]), ParseFloat(fields[2]));

    private static IntIntIntFloat ToIntIntIntFloat(string[] fields) =>
        new(ParseInt(fields[0]), ParseInt(fields[1]), ParseInt(fields[2]), ParseFloat(fields[3]));

    private static int ParseInt(string field) => int.Parse(field, Invariant);

    private static float ParseFloat(string field) => float.Parse(field, Invariant);

    private static List<T> ParseList<T>(string? cell, Func<string[], T> parseItem) =>
        Parse(cell, '|', (List<T> list, string[] fields) => list.Add(parseItem(fields)));

    /// <summary>
    /// Only the first entry is parsed, so errors in later ones go unnoticed. T must be a class so
    /// that an empty list gives null, which triggers the callers' fallback.
    /// </summary>
    private static T? ParseFirst<T>(string? cell, Func<string[], T> parseItem) where T : class =>
        ParseList(cell?.Split('|')[0], parseItem).FirstOrDefault();

    /// <summary>Parses the entries of a cell. Stops at the first malformed entry and logs the error.</summary>
    private static T Parse<T>(string? cell, char separator, Action<T, string[]> add) where T : new()
    {
        var result = new T();
        // These spellings all mean an empty list. Without this check, "0" would become an entry in
        // GetInt and an error in the methods that need more fields.
        if (cell is null or "" or "[]" or "0") return result;

        try
        {
            // Entries are added as they are parsed, so those before an error survive:
            // "1;5|x;6|3;7" read as pairs gives only 1 with 5.
            foreach (string item in cell.Split(separator)) add(result, item.Split(';'));
        }
        catch (Exception e) when (e is FormatException or OverflowException or IndexOutOfRangeException or ArgumentException)
        {
            Debug.LogError($"Table cell \"{cell}\": {e.Message}");
        }
        return result;
    }
}
