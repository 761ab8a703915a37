namespace VelkGame;

public sealed partial class HeroSkillData
{
    private const string NumberColor = "FFFF33";
    private const string NameColor = "FFCC00";

    public string m_Name => Text(config.Name);
    public string m_Desc => Text(config.Describe);

    /// <summary>Damage as a percentage of the hero's attack.</summary>
    public float m_BaseHurtRate => (config.BaseHurtRatio + config.UpHurtRatio * Steps(config.LevelSpan)) * 100;

    public int m_BaseHurtValue => (int)MathF.Floor(config.BaseHurtValue + config.UpHurtValue * m_Level);

    /// <summary>Labels and amounts of the current level's gains, except for attributes.</summary>
    public List<StringString> m_SkillUpTip => UpTip(m_Level);

    /// <summary>Names and amounts of the attributes that each level improves.</summary>
    public IEnumerable<StringString> AttributeTips => m_UpPropList.Select(gain => new StringString(
        Config.GetDevelopPropNameByType(gain.m_Key1),
        (gain.m_Value > 0 ? "+" : "") + (gain.m_Key2 == 0 ? General(gain.m_Value) : General(gain.m_Value * 100) + "%")));

    /// <summary>The next level that has any gains, and what they are. Some skills only improve every few levels.</summary>
    public (int Level, List<StringString> Gains) NextUp
    {
        get
        {
            int level = m_Level + 1;
            while (level < m_TopLevel && m_UpPropList.Count + UpTip(level).Count == 0) level++;
            return (level, [.. AttributeTips, .. UpTip(level)]);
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
                .Replace("{0}", Color(Fixed(m_BaseHurtRate) + "%", NumberColor))
                .Replace("{1}", Color("+" + m_BaseHurtValue, NumberColor)));
        }

        PropertySums props = m_PropDic;
        if (own.Count > 0 && props.Types.Count > 0) own.Add("");
        foreach (FightPropertyType type in props.Types)
        {
            string name = Color(Config.GetDevelopPropNameByType((int)type), NameColor) + " ";
            string line = "";
            if (props.Flat(type) != 0) line += name + Color("+" + Whole(props.Flat(type)), NumberColor);
            if (props.Rate(type) != 0) line += name + Color("+" + Percent(props.Rate(type)), NumberColor);
            own.Add(line);
        }

        IEnumerable<string> buffs = from buff in Buffs()
            let text = Text(buff.Describe)
            where text != "-"
            select Color(text, NameColor)
                .Replace("{0}", General(MathF.Abs((buff.BasePro + buff.LvUpPro * Steps(buff.LvProSpan)) * 100)) + "%")
                .Replace("{1}", Color(
                    BuffValue(buff, MathF.Abs(buff.BaseVal + buff.LvUpVal * Steps(buff.LvValSpan)), Whole), NumberColor));

        return string.Join("\n\n", new[] { string.Join('\n', own), string.Join('\n', buffs) }.Where(part => part != ""));
    }

    private List<StringString> UpTip(int level)
    {
        List<StringString> tips = [];
        if (config.UpHurtValue > 0) tips.Add(new(Text(Texts.BonusDamage), "+" + General(config.UpHurtValue)));
        if (config.UpHurtRatio > 0 && IsStep(config.LevelSpan))
            tips.Add(new(Text(Texts.SkillDamage), "+" + Percent(config.UpHurtRatio)));
        foreach (NewBuffListConfig buff in Buffs())
        {
            if (buff.LvUpPro != 0 && IsStep(buff.LvProSpan)) tips.Add(new(Text(buff.ProUpTips), "+" + Percent(buff.LvUpPro)));
            if (buff.LvUpVal != 0 && IsStep(buff.LvValSpan))
                tips.Add(new(Text(buff.ValUpTips), "+" + BuffValue(buff, MathF.Abs(buff.LvUpVal), General)));
        }
        return tips;

        bool IsStep(int span) => span > 0 && level % span == 0;
    }

    private IEnumerable<NewBuffListConfig> Buffs() =>
        m_TotalBuffList.Select(id => Config.NewBuffListConfigs.Value?[id]).OfType<NewBuffListConfig>();

    /// <summary>Returns how many times a bonus was added that comes every <paramref name="span"/> levels.</summary>
    private int Steps(int span) => span > 0 ? m_Level / span : 0;

    /// <summary>
    /// Formats a value of a buff. Depending on the buff's table row, it's an amount, hundredths of a percent, or a rate.
    /// </summary>
    private static string BuffValue(NewBuffListConfig buff, float value, Func<float, string> plain) => buff.ValType switch
    {
        "0" => plain(value),
        "1" => Fixed(value / 100) + "%",
        _ => Percent(value),
    };

    private string Text(string key) => Config.GetLanguageSetting(key);

    private static string Fixed(float value) => value.ToString("f1");

    private static string General(float value) => value.ToString("G7");

    private static string Percent(float rate) => Fixed(MathF.Abs(rate) * 100) + "%";

    private static string Whole(float value) => MathF.Floor(MathF.Abs(value)).ToString("f0");
}
