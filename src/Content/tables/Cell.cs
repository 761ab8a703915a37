using Common;

namespace VelkGame.Content;

/// <summary>Formats values for table cells, such as "1001;5|1002;2".</summary>
static class Cell
{
    /// <summary>Formats a bonus that adds an amount to an attribute.</summary>
    public static string Flat(FightPropertyType type, double value) => FormatBonus(type, 0, Math.Round(value, 2));

    /// <summary>Formats a bonus that increases an attribute by a percentage. A value of 0.05 adds 5%.</summary>
    public static string Rate(FightPropertyType type, double value) => FormatBonus(type, 1, Math.Round(value, 4));

    public static string Amount(CURRENCY_TYPE currency, int amount) => Pair((int)currency, amount);

    public static string Pair(int id, int count) => $"{id};{count}";

    /// <summary>Formats a random drop with its minimum and maximum amount.</summary>
    public static string Range(int id, int min, int max) => $"{id};{min};{max}";

    /// <summary>Joins the items of a list with the separator that most cells use.</summary>
    public static string List(params IEnumerable<string> items) => string.Join('|', items);

    public static string Numbers(params IEnumerable<int> numbers) => string.Join(';', numbers);

    /// <summary>Rounds an amount to two significant digits, because that's easier to read.</summary>
    public static int Round(double amount)
    {
        double digitsAfterFirst = Math.Floor(Math.Log10(Math.Max(amount, 1)));
        double unit = Math.Pow(10, Math.Max(0, digitsAfterFirst - 1));
        return (int)(Math.Round(amount / unit) * unit);
    }

    private static string FormatBonus(FightPropertyType type, int mode, double value) =>
        FormattableString.Invariant($"{(int)type};{mode};{value}");
}
