using System.Globalization;

namespace VelkGame;

/// <summary>Small functions that screens of many features share.</summary>
public static class VelkUtil
{
    /// <summary>Goes where a jump text points; the screen it came from closes when the way was open.</summary>
    public static void Goto(string param, string? closeUI = null) => JumpTable.Instance.Follow(param, closeUI);

    public static void Goto(JumpType type, int argument = 0, string? closeUI = null) => Goto($"{type:D};{argument}", closeUI);

    /// <summary>A value from the server, where a negative one means that it wasn't sent.</summary>
    public static int ProtoDefValue(int curValue, int protoValue) => protoValue < 0 ? curValue : protoValue;

    /// <summary>The items of a table cell: number and count, several of them with lines between.</summary>
    public static List<ItemBase> GetItem4ConfigStr(string? str) =>
        [.. CityUtil.GetIntInt(str).Select(item => ItemBase.CreateItem(0, item.m_Key, item.m_Value)).OfType<ItemBase>()];

    /// <summary>Counts the number that a text shows on by <paramref name="delta"/>.</summary>
    public static Tween PlayTextAnim2(int delta, Text textField, float time)
    {
        int from = int.Parse(textField.Text, CultureInfo.InvariantCulture);
        return PlayTextAnim3(textField, from, from + delta, time, "{0}");
    }

    /// <summary>Counts from one number to another inside a format.</summary>
    public static Tween PlayTextAnim3(Text textField, int before, int after, float deltaTime, string text, Action? cb = null)
    {
        Tween count = Tween.To(before, after, deltaTime, value => textField.Text = string.Format(text, (int)Math.Round(value)))
            .OwnedBy(textField.Scope);
        return cb == null ? count : count.OnComplete(cb);
    }

    /// <summary>Shows by sign and color whether a value rose or fell.</summary>
    public static void SetText4Value(int value, Text text) => SetText4LongValue(value, text);

    public static void SetText4LongValue(long value, Text text)
    {
        string amount = CityUtil.GetFixedResourcesNum(Math.Abs(value));
        text.Text = value switch { > 0 => "+" + amount, < 0 => "-" + amount, _ => amount };
        text.Color = Theme.Color(value switch { > 0 => "good", < 0 => "bad", _ => "gold" });
    }

    /// <summary>How long ago a moment of the server's time was; its date when that is four days or more.</summary>
    public static string GetTimeString(long time)
    {
        var elapsed = TimeSpan.FromSeconds(EngineUtil.GetServerTime() - time);
        return elapsed.Days >= 4 ? TimeUtils.GetDate(time, Texts.DayAndTime) : GetTimeString(elapsed);
    }

    public static string GetTimeStringNormal(long time) => GetTimeString(TimeSpan.FromSeconds(EngineUtil.GetServerTime() - time));

    /// <summary>A span in its largest unit; nothing when it is under a second.</summary>
    public static string GetTimeString(TimeSpan span)
    {
        (int Count, string Unit) largest =
            span.Days >= 1 ? (span.Days, Texts.DaysAgo)
            : span.Hours >= 1 ? (span.Hours, Texts.HoursAgo)
            : span.Minutes >= 1 ? (span.Minutes, Texts.MinutesAgo)
            : (span.Seconds, Texts.SecondsAgo);
        return largest.Count < 1 ? "" : Localize(largest.Unit, largest.Count);
    }

    /// <summary>The name of an arena grade; grades beyond either end take the nearest.</summary>
    public static string GetGradeName(int grade)
    {
        List<ArenaDanGradingConfig> grades = ConfigDataMgr.Instance.GetArenaLevelConfigList();
        return grades.Count == 0
            ? "" : Localize(grades[Math.Clamp(grade - 1, 0, grades.Count - 1)].Name);
    }

    /// <summary>The class of a name, with or without its namespace.</summary>
    public static Type? TypeFromName(string typeName)
    {
        Type[] types = typeof(VelkUtil).Assembly.GetTypes();
        return Array.Find(types, type => type.FullName == typeName) ?? Array.Find(types, type => type.Name == typeName);
    }

    /// <summary>Mixes a list by inserting each entry somewhere before the last one so far.</summary>
    public static List<T> RandomSort<T>(List<T> list)
    {
        var mixed = new List<T>(list.Count);
        foreach (T entry in list) mixed.Insert(Random.Shared.Next(Math.Max(1, mixed.Count)), entry);
        return mixed;
    }
}
