namespace VelkGame;

public sealed partial class HeroSkillData
{
    private const string NumberColor = "FFFF33";
    private const string NameColor = "FFCC00";
    private const string TextColor = "FFFFFF";

    /// <summary>Placeholder for a missing description in the tables.</summary>
    private const string NoDescription = "-";

    public string m_Name => Localize(config.Name);
    public string m_Desc => Localize(config.Describe);

    /// <summary>Damage as a percentage of the hero's attack.</summary>
    public float m_BaseHurtRate => (config.BaseHurtRatio + config.UpHurtRatio * CountPeriodicBonuses(config.LevelSpan)) * 100;

    public int m_BaseHurtValue => (int)MathF.Floor(config.BaseHurtValue + config.UpHurtValue * m_Level);

    /// <summary>
    /// What the skill gained by reaching its current level, apart from attributes. Each gain has a label and an amount.
    /// </summary>
    public List<StringString> m_SkillUpTip => GetNonAttributeGains(m_Level);

    /// <summary>Names and amounts of the attributes that each level improves.</summary>
    public IEnumerable<StringString> AttributeGains => m_UpPropList.Select(gain =>
    {
        bool isRate = gain.m_Key2 != 0;
        string sign = gain.m_Value > 0 ? "+" : "";
        string amount = isRate ? FormatNumber(gain.m_Value * 100) + "%" : FormatNumber(gain.m_Value);
        return new StringString(Config.GetDevelopPropNameByType(gain.m_Key1), sign + amount);
    });

    /// <summary>
    /// The next level at which the skill improves, and what it gains at that level. Some skills only improve every few levels.
    /// </summary>
    public (int Level, List<StringString> Gains) NextImprovement
    {
        get
        {
            int level = m_Level + 1;
            while (level < m_TopLevel && !HasGainsAtLevel(level)) level++;
            return (level, [.. AttributeGains, .. GetNonAttributeGains(level)]);
        }
    }

    private bool HasGainsAtLevel(int level) => m_UpPropList.Count > 0 || GetNonAttributeGains(level).Count > 0;

    /// <summary>Describes the skill at its current level, with highlighted numbers.</summary>
    /// <param name="isWidget">Whether to use markup with angle brackets instead of square brackets.</param>
    public string GetSkillDesc(bool isWidget)
    {
        List<string> lines = [];
        if (m_Desc != NoDescription) lines.Add(DescribeDamage(isWidget));

        List<string> attributes = DescribeAttributes(isWidget);
        if (lines.Count > 0 && attributes.Count > 0) lines.Add("");
        lines.AddRange(attributes);

        string ownEffects = string.Join('\n', lines);
        string buffs = string.Join('\n', DescribeBuffs(isWidget));
        return string.Join("\n\n", new[] { ownEffects, buffs }.Where(part => part != ""));
    }

    private string DescribeDamage(bool isWidget)
    {
        string percentage = ColorUtil.AddColor(FormatWithOneDecimal(m_BaseHurtRate) + "%", NumberColor, isWidget);
        string amount = ColorUtil.AddColor("+" + m_BaseHurtValue, NumberColor, isWidget);
        return ColorUtil.AddColor(m_Desc, TextColor, isWidget).Replace("{0}", percentage).Replace("{1}", amount);
    }

    private List<string> DescribeAttributes(bool isWidget)
    {
        List<string> lines = [];
        PropertySums bonuses = m_PropDic;
        foreach (FightPropertyType type in bonuses.Types)
        {
            string name = ColorUtil.AddColor(Config.GetDevelopPropNameByType((int)type), NameColor, isWidget) + " ";
            float amount = bonuses.GetBonusAmount(type);
            float rate = bonuses.GetBonusRate(type);
            string line = "";
            if (amount != 0) line += name + ColorUtil.AddColor("+" + FormatWholeNumber(amount), NumberColor, isWidget);
            if (rate != 0) line += name + ColorUtil.AddColor("+" + FormatRateAsPercentage(rate), NumberColor, isWidget);
            lines.Add(line);
        }
        return lines;
    }

    private List<string> DescribeBuffs(bool isWidget)
    {
        List<string> lines = [];
        foreach (NewBuffListConfig buff in GetBuffs())
        {
            string description = Localize(buff.Describe);
            if (description == NoDescription) continue;

            float probability = buff.BasePro + buff.LvUpPro * CountPeriodicBonuses(buff.LvProSpan);
            float value = buff.BaseVal + buff.LvUpVal * CountPeriodicBonuses(buff.LvValSpan);
            string probabilityText = FormatNumber(MathF.Abs(probability * 100)) + "%";
            string formattedValue = FormatBuffValue(buff, MathF.Abs(value), FormatWholeNumber);
            string valueText = ColorUtil.AddColor(formattedValue, NumberColor, isWidget);
            string line = ColorUtil.AddColor(description, NameColor, isWidget);
            lines.Add(line.Replace("{0}", probabilityText).Replace("{1}", valueText));
        }
        return lines;
    }

    /// <summary>Returns what the skill gains by reaching a level, apart from attributes.</summary>
    private List<StringString> GetNonAttributeGains(int level)
    {
        List<StringString> gains = [];
        if (config.UpHurtValue > 0) gains.Add(new(Localize(Texts.BonusDamage), "+" + FormatNumber(config.UpHurtValue)));
        if (config.UpHurtRatio > 0 && IsPeriodicBonusDue(level, config.LevelSpan))
            gains.Add(new(Localize(Texts.SkillDamage), "+" + FormatRateAsPercentage(config.UpHurtRatio)));

        foreach (NewBuffListConfig buff in GetBuffs())
        {
            if (buff.LvUpPro != 0 && IsPeriodicBonusDue(level, buff.LvProSpan))
                gains.Add(new(Localize(buff.ProUpTips), "+" + FormatRateAsPercentage(buff.LvUpPro)));

            if (buff.LvUpVal != 0 && IsPeriodicBonusDue(level, buff.LvValSpan))
            {
                string value = FormatBuffValue(buff, MathF.Abs(buff.LvUpVal), FormatNumber);
                gains.Add(new(Localize(buff.ValUpTips), "+" + value));
            }
        }
        return gains;
    }

    private IEnumerable<NewBuffListConfig> GetBuffs() =>
        m_TotalBuffList.Select(id => Config.NewBuffListConfigs.Value?[id]).OfType<NewBuffListConfig>();

    /// <summary>Returns whether a bonus that's added every <paramref name="span"/> levels is due at the given level.</summary>
    private static bool IsPeriodicBonusDue(int level, int span) => span > 0 && level % span == 0;

    /// <summary>Returns how many times the skill has gained a bonus that's added every <paramref name="span"/> levels.</summary>
    private int CountPeriodicBonuses(int span) => span > 0 ? m_Level / span : 0;

    /// <summary>
    /// Formats a buff's value. The buff's table row determines whether it's an amount, a percentage times 100, or a rate.
    /// </summary>
    private static string FormatBuffValue(
        NewBuffListConfig buff, float value, Func<float, string> formatAmount) => buff.ValType switch
    {
        "0" => formatAmount(value),
        "1" => FormatWithOneDecimal(value / 100) + "%",
        _ => FormatRateAsPercentage(value),
    };

    private string Localize(string key) => Config.GetLanguageSetting(key);

    private static string FormatWithOneDecimal(float value) => value.ToString("f1");

    private static string FormatNumber(float value) => value.ToString("G7");

    private static string FormatRateAsPercentage(float rate) => FormatWithOneDecimal(MathF.Abs(rate) * 100) + "%";

    private static string FormatWholeNumber(float value) => MathF.Floor(MathF.Abs(value)).ToString("f0");
}
