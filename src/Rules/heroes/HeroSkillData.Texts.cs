namespace VelkGame;

public sealed partial class HeroSkillData
{
    private const string NumberColor = "FFFF33";
    private const string NameColor = "FFCC00";

    public string m_Name => Localize(config.Name);
    public string m_Desc => Localize(config.Describe);

    /// <summary>Damage as a percentage of the hero's attack.</summary>
    public float m_BaseHurtRate => (config.BaseHurtRatio + config.UpHurtRatio * CountSteps(config.LevelSpan)) * 100;

    public int m_BaseHurtValue => (int)MathF.Floor(config.BaseHurtValue + config.UpHurtValue * m_Level);

    /// <summary>Labels and amounts of the current level's gains, except for attributes.</summary>
    public List<StringString> m_SkillUpTip => GetOtherGains(m_Level);

    /// <summary>Names and amounts of the attributes that each level improves.</summary>
    public IEnumerable<StringString> AttributeGains => m_UpPropList.Select(gain => new StringString(
        Config.GetDevelopPropNameByType(gain.m_Key1),
        (gain.m_Value > 0 ? "+" : "") + (gain.m_Key2 == 0 ? FormatNumber(gain.m_Value) : FormatNumber(gain.m_Value * 100) + "%")));

    /// <summary>The next level that has any gains, and what they are. Some skills only improve every few levels.</summary>
    public (int Level, List<StringString> Gains) NextImprovement
    {
        get
        {
            int level = m_Level + 1;
            while (level < m_TopLevel && m_UpPropList.Count + GetOtherGains(level).Count == 0) level++;
            return (level, [.. AttributeGains, .. GetOtherGains(level)]);
        }
    }

    /// <summary>Describes the skill at its current level, with highlighted numbers.</summary>
    /// <param name="isWidget">Whether to use markup with angle brackets.</param>
    public string GetSkillDesc(bool isWidget)
    {
        string Color(string text, string color) => ColorUtil.AddColor(text, color, isWidget);

        List<string> own = [];
        if (m_Desc != "-")
        {
            own.Add(Color(m_Desc, "FFFFFF")
                .Replace("{0}", Color(FormatFixed(m_BaseHurtRate) + "%", NumberColor))
                .Replace("{1}", Color("+" + m_BaseHurtValue, NumberColor)));
        }

        PropertySums props = m_PropDic;
        if (own.Count > 0 && props.Types.Count > 0) own.Add("");
        foreach (FightPropertyType type in props.Types)
        {
            string name = Color(Config.GetDevelopPropNameByType((int)type), NameColor) + " ";
            string line = "";
            if (props.GetAmount(type) != 0) line += name + Color("+" + FormatWhole(props.GetAmount(type)), NumberColor);
            if (props.GetRate(type) != 0) line += name + Color("+" + FormatRate(props.GetRate(type)), NumberColor);
            own.Add(line);
        }

        IEnumerable<string> buffs = from buff in GetBuffs()
            let text = Localize(buff.Describe)
            where text != "-"
            select Color(text, NameColor)
                .Replace("{0}", FormatNumber(MathF.Abs((buff.BasePro + buff.LvUpPro * CountSteps(buff.LvProSpan)) * 100)) + "%")
                .Replace("{1}", Color(
                    FormatBuffValue(buff, MathF.Abs(buff.BaseVal + buff.LvUpVal * CountSteps(buff.LvValSpan)), FormatWhole), NumberColor));

        return string.Join("\n\n", new[] { string.Join('\n', own), string.Join('\n', buffs) }.Where(part => part != ""));
    }

    private List<StringString> GetOtherGains(int level)
    {
        List<StringString> tips = [];
        if (config.UpHurtValue > 0) tips.Add(new(Localize(Texts.BonusDamage), "+" + FormatNumber(config.UpHurtValue)));
        if (config.UpHurtRatio > 0 && IsStep(config.LevelSpan))
            tips.Add(new(Localize(Texts.SkillDamage), "+" + FormatRate(config.UpHurtRatio)));
        foreach (NewBuffListConfig buff in GetBuffs())
        {
            if (buff.LvUpPro != 0 && IsStep(buff.LvProSpan)) tips.Add(new(Localize(buff.ProUpTips), "+" + FormatRate(buff.LvUpPro)));
            if (buff.LvUpVal != 0 && IsStep(buff.LvValSpan))
                tips.Add(new(Localize(buff.ValUpTips), "+" + FormatBuffValue(buff, MathF.Abs(buff.LvUpVal), FormatNumber)));
        }
        return tips;

        bool IsStep(int span) => span > 0 && level % span == 0;
    }

    private IEnumerable<NewBuffListConfig> GetBuffs() =>
        m_TotalBuffList.Select(id => Config.NewBuffListConfigs.Value?[id]).OfType<NewBuffListConfig>();

    /// <summary>Returns how many times a bonus was added that comes every <paramref name="span"/> levels.</summary>
    private int CountSteps(int span) => span > 0 ? m_Level / span : 0;

    /// <summary>
    /// Formats a value of a buff. Depending on the buff's table row, it's an amount, hundredths of a percent, or a rate.
    /// </summary>
    private static string FormatBuffValue(NewBuffListConfig buff, float value, Func<float, string> formatAmount) => buff.ValType switch
    {
        "0" => formatAmount(value),
        "1" => FormatFixed(value / 100) + "%",
        _ => FormatRate(value),
    };

    private string Localize(string key) => Config.GetLanguageSetting(key);

    private static string FormatFixed(float value) => value.ToString("f1");

    private static string FormatNumber(float value) => value.ToString("G7");

    private static string FormatRate(float rate) => FormatFixed(MathF.Abs(rate) * 100) + "%";

    private static string FormatWhole(float value) => MathF.Floor(MathF.Abs(value)).ToString("f0");
}
