using System.Globalization;
using Common;

namespace VelkGame;

/// <summary>Parses lists in table cells, such as "1;5|2;6", and formats values for display.</summary>
public static partial class CityUtil
{
    private static readonly CultureInfo Invariant = CultureInfo.InvariantCulture;

    public static List<int> GetInt(string? cell) => Parse(cell, ';', (List<int> list, string[] f) => list.Add(Int(f[0])));

    public static Dictionary<int, int> GetIntIntDic(string? cell) =>
        Parse(cell, '|', (Dictionary<int, int> map, string[] f) => map.Add(Int(f[0]), Int(f[1])));

    public static List<IntInt> GetIntInt(string? cell) => Items(cell, ReadIntInt);

    /// <summary>Parses items and currencies with their amounts.</summary>
    public static List<Item> GetItems(string? cell) =>
        Items(cell, f => new Item { configId = Int(f[0]), count = Int(f[1]) });

    public static List<IntFloat> GetIntFloat(string? cell) => Items(cell, f => new IntFloat(Int(f[0]), Float(f[1])));

    public static List<IntIntInt> GetIntIntInt(string? cell) => Items(cell, f => new IntIntInt(Int(f[0]), Int(f[1]), Int(f[2])));

    public static List<IntIntFloat> GetIntIntFloat(string? cell) => Items(cell, ReadIntIntFloat);

    public static List<IntIntIntInt> GetIntIntIntInt(string? cell) =>
        Items(cell, f => new IntIntIntInt(Int(f[0]), Int(f[1]), Int(f[2]), Int(f[3])));

    public static List<IntIntIntFloat> GetIntIntIntFloat(string? cell) => Items(cell, ReadIntIntIntFloat);

    public static IntInt GetFirstIntInt(string? cell) => First(cell, ReadIntInt) ?? new(0, 0);

    public static IntIntFloat GetFirstIntIntFloat(string? cell) => First(cell, ReadIntIntFloat) ?? new(0, 0, 0);

    public static IntIntIntFloat GetFirstIntIntIntFloat(string? cell) => First(cell, ReadIntIntIntFloat) ?? new(0, 0, 0, 0);

    private static IntInt ReadIntInt(string[] f) => new(Int(f[0]), Int(f[1]));

    private static IntIntFloat ReadIntIntFloat(string[] f) => new(Int(f[0]), Int(f[1]), Float(f[2]));

    private static IntIntIntFloat ReadIntIntIntFloat(string[] f) => new(Int(f[0]), Int(f[1]), Int(f[2]), Float(f[3]));

    private static int Int(string field) => int.Parse(field, Invariant);

    private static float Float(string field) => float.Parse(field, Invariant);

    private static List<T> Items<T>(string? cell, Func<string[], T> read) =>
        Parse(cell, '|', (List<T> list, string[] fields) => list.Add(read(fields)));

    private static T? First<T>(string? cell, Func<string[], T> read) where T : class =>
        Items(cell?.Split('|')[0], read).FirstOrDefault();

    /// <summary>Parses all entries of a cell. If one is malformed, it's logged and the rest is skipped.</summary>
    private static T Parse<T>(string? cell, char separator, Action<T, string[]> add) where T : new()
    {
        var result = new T();
        if (cell is null or "" or "[]" or "0") return result;
        try
        {
            foreach (string item in cell.Split(separator)) add(result, item.Split(';'));
        }
        catch (Exception e) when (e is FormatException or OverflowException or IndexOutOfRangeException or ArgumentException)
        {
            Debug.LogError($"Table cell \"{cell}\": {e.Message}");
        }
        return result;
    }
}
