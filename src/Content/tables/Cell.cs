using Common;

namespace VelkGame.Content;

/// <summary>Writes what table cells hold.</summary>
static class Cell
{
    /// <summary>An amount that is added to an attribute.</summary>
    public static string Flat(FightPropertyType type, double value) => Bonus(type, 0, Math.Round(value, 2));

    /// <summary>A share by which an attribute grows; 0.05 adds 5 %.</summary>
    public static string Rate(FightPropertyType type, double value) => Bonus(type, 1, Math.Round(value, 4));

    public static string Amount(CURRENCY_TYPE currency, int amount) => Pair((int)currency, amount);

    public static string Pair(int id, int count) => $"{id};{count}";

    /// <summary>An item of an output table with the least and the most amount.</summary>
    public static string Range(int id, int least, int most) => $"{id};{least};{most}";

    /// <summary>Items of a list, separated as most cells do.</summary>
    public static string List(params IEnumerable<string> items) => string.Join('|', items);

    public static string Numbers(params IEnumerable<int> numbers) => string.Join(';', numbers);

    /// <summary>An amount cut to two leading digits, which are enough for what players read.</summary>
    public static int Neat(double amount)
    {
        double unit = Math.Pow(10, Math.Max(0, Math.Floor(Math.Log10(Math.Max(amount, 1))) - 1));
        return (int)(Math.Round(amount / unit) * unit);
    }

    private static string Bonus(FightPropertyType type, int mode, double value) =>
        FormattableString.Invariant($"{(int)type};{mode};{value}");
}
