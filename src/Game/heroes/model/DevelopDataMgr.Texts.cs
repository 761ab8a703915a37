namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    /// <summary>Formats a bonus in the way that the attribute's table row specifies.</summary>
    public static string GetPropAdditiveShowModelByValue(int type, float value) =>
        Config.GetDevelopPropByType(type)?.AddShowMode switch
        {
            0 => Format(MathF.Floor(value), "f0"),
            1 => Format(MathF.Abs(value / 100), "0.0#") + "%",
            2 => Format(MathF.Abs(value / 100), "f2"),
            3 => Format(MathF.Abs(value / 10000), "f2"),
            _ => "",
        };

    /// <summary>Formats a bonus that's either an amount or a rate.</summary>
    public static string FormatBonus(IntIntFloat bonus)
    {
        bool isRate = bonus.m_Key2 == 1;
        return isRate
            ? Format(MathF.Abs(bonus.m_Value * 100), "0.0#") + "%"
            : GetPropAdditiveShowModelByValue(bonus.m_Key1, bonus.m_Value);
    }

    /// <summary>Returns the name of an attribute and the formatted bonus.</summary>
    public static StringString DescribeBonus(IntIntFloat bonus) =>
        new(Config.GetDevelopPropNameByType(bonus.m_Key1), FormatBonus(bonus));

    /// <summary>
    /// Returns the name and formatted gain of each attribute, such as "+1.50% +20" for a rate and an amount. Gains that would be
    /// shown as 0 are left out.
    /// </summary>
    /// <param name="times">Number of times that the attributes are gained.</param>
    public static List<StringString> DescribeGains(IEnumerable<IntIntFloat> attributes, int times = 1)
    {
        OrderedDictionary<int, List<string>> gainsByAttribute = [];
        foreach (IntIntFloat gain in attributes)
        {
            var total = new IntIntFloat(gain.m_Key1, gain.m_Key2, gain.m_Value * times);
            string text = CityUtil.GetFightPropertyShowModel(total);
            if (text == "0") continue;

            gainsByAttribute.TryAdd(gain.m_Key1, []);
            gainsByAttribute[gain.m_Key1].Add("+" + text);
        }

        List<StringString> descriptions = [];
        foreach ((int attribute, List<string> gains) in gainsByAttribute)
            descriptions.Add(new(Config.GetDevelopPropNameByType(attribute), string.Join(' ', gains)));
        return descriptions;
    }

    public static StringString GetDraugPropByIDLevel(int draugId, int level)
    {
        string? attributes = Config.GetDraugLevelConfigByIDLevel(draugId, level)?.Attribute;
        return DescribeBonus(CityUtil.GetFirstIntIntFloat(attributes));
    }

    private static string Format(float value, string format) => value.ToString(format);
}
