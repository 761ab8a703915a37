using System.Globalization;

namespace VelkGame;

/// <summary>Helper methods for screens.</summary>
public static class VelkUtil
{
    /// <summary>Follows a link from a table, such as "16;1".</summary>
    /// <param name="closeUI">The screen that contains the link. It's closed if the link works.</param>
    public static void Goto(string param, string? closeUI = null) => JumpTable.Instance.FollowLink(param, closeUI);

    public static void Goto(JumpType type, int argument = 0, string? closeUI = null) => Goto($"{type:D};{argument}", closeUI);

    /// <summary>
    /// Returns the value from the server, or the current one if the server sent a negative number, which means "unchanged".
    /// </summary>
    public static int ProtoDefValue(int curValue, int protoValue) => protoValue < 0 ? curValue : protoValue;

    /// <summary>Parses items with their amounts, such as "1101;3|1201;1".</summary>
    public static List<ItemBase> GetItem4ConfigStr(string? str) =>
        [.. CityUtil.GetIntInt(str).Select(item => ItemBase.CreateItem(0, item.m_Key, item.m_Value)).OfType<ItemBase>()];

    /// <summary>Animates the number in a text until it has changed by <paramref name="delta"/>.</summary>
    public static Tween PlayTextAnim2(int delta, Text textField, float time)
    {
        int from = int.Parse(textField.Text, CultureInfo.InvariantCulture);
        return PlayTextAnim3(textField, from, from + delta, time, "{0}");
    }

    /// <summary>Animates a number that's part of a text.</summary>
    /// <param name="text">The text, with {0} in place of the number.</param>
    public static Tween PlayTextAnim3(Text textField, int before, int after, float deltaTime, string text, Action? cb = null)
    {
        Tween animation = Tween.To(before, after, deltaTime, ShowNumber).OwnedBy(textField.Scope);
        return cb == null ? animation : animation.OnComplete(cb);

        void ShowNumber(float value) => textField.Text = string.Format(text, (int)Math.Round(value));
    }

    /// <summary>Shows a gain or loss with its sign, in a matching color.</summary>
    public static void SetText4Value(int value, Text text) => SetText4LongValue(value, text);

    /// <summary>Shows a gain or loss with its sign, in a matching color.</summary>
    public static void SetText4LongValue(long value, Text text)
    {
        (string sign, string color) = value switch
        {
            > 0 => ("+", "good"),
            < 0 => ("-", "bad"),
            _ => ("", "gold"),
        };
        text.Text = sign + CityUtil.GetFixedResourcesNum(Math.Abs(value));
        text.Color = Theme.Color(color);
    }

    /// <summary>Describes how long ago a server time was. If it was at least four days ago, returns the date.</summary>
    public static string GetTimeString(long time)
    {
        var elapsed = TimeSpan.FromSeconds(EngineUtil.GetServerTime() - time);
        return elapsed.Days >= 4 ? TimeUtils.GetDate(time, Texts.DayAndTime) : GetTimeString(elapsed);
    }

    public static string GetTimeStringNormal(long time) => GetTimeString(TimeSpan.FromSeconds(EngineUtil.GetServerTime() - time));

    /// <summary>
    /// Describes how long ago something was, in the largest possible unit. Returns an empty string for less than a second.
    /// </summary>
    public static string GetTimeString(TimeSpan span)
    {
        if (span.Days >= 1) return Localize(Texts.DaysAgo, span.Days);
        if (span.Hours >= 1) return Localize(Texts.HoursAgo, span.Hours);
        if (span.Minutes >= 1) return Localize(Texts.MinutesAgo, span.Minutes);
        return span.Seconds >= 1 ? Localize(Texts.SecondsAgo, span.Seconds) : "";
    }

    /// <summary>Returns the name of an arena grade. Numbers that are out of range are clamped.</summary>
    public static string GetGradeName(int grade)
    {
        List<ArenaDanGradingConfig> grades = ConfigDataMgr.Instance.GetArenaLevelConfigList();
        if (grades.Count == 0) return "";

        int index = Math.Clamp(grade - 1, 0, grades.Count - 1);
        return Localize(grades[index].Name);
    }

    /// <summary>Finds a class by its name, with or without the namespace.</summary>
    public static Type? TypeFromName(string typeName)
    {
        Type[] types = typeof(VelkUtil).Assembly.GetTypes();
        return Array.Find(types, type => type.FullName == typeName) ?? Array.Find(types, type => type.Name == typeName);
    }

    /// <summary>Returns the entries in random order, except that the first one always ends up last.</summary>
    public static List<T> RandomSort<T>(List<T> list)
    {
        var shuffled = new List<T>(list.Count);
        foreach (T entry in list)
        {
            // Never insert anything at the end, so that the first entry stays there.
            int index = Random.Shared.Next(Math.Max(1, shuffled.Count));
            shuffled.Insert(index, entry);
        }
        return shuffled;
    }
}
