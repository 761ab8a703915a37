namespace VelkGame;

/// <summary>
/// A soldier with its level, stars, and bonuses for its hero. Also used for soldiers that the player doesn't have.
/// </summary>
public sealed class SoldierDevelopData
{
    /// <summary>
    /// Keys of a soldier's formatted bonuses: "0" for an amount such as "52", "1" for a percentage such as "6%".
    /// </summary>
    public const string AmountKey = "0", PercentageKey = "1";

    private const int Unreachable = int.MaxValue;

    private readonly ExpCurve _levels;

    /// <summary>Creates a soldier at its initial level.</summary>
    public SoldierDevelopData(int uid, SoldierListConfig config, ConfigDataMgr tables)
        : this(tables, uid, config, config.InitialStar, level: 1, exp: 0)
    {
    }

    /// <summary>Creates a soldier from the server's data.</summary>
    public SoldierDevelopData(Common.Warrior soldier, ConfigDataMgr tables)
        : this(
            tables, soldier.warriorId, tables.GetSoldierConfigByID(soldier.mWarriorId) ?? new(),
            soldier.starLevel, soldier.level, soldier.exp)
    {
    }

    /// <param name="exp">Experience since the start of the level.</param>
    private SoldierDevelopData(ConfigDataMgr tables, int uid, SoldierListConfig config, int stars, int level, int exp)
    {
        Config = tables;
        m_Uid = uid;
        m_SoldierListConfig = config;
        _levels = Config.GetSoldierExpCurve(config.Rating);
        SetProgress(stars, level, exp);
    }

    private ConfigDataMgr Config { get; }

    public int m_Uid { get; }
    public SoldierListConfig m_SoldierListConfig { get; }
    public int m_SoldierID => m_SoldierListConfig.SoldierID;
    public int m_Gender => m_SoldierListConfig.Gender;
    public int m_Rating => m_SoldierListConfig.Rating;
    public int m_Element => m_SoldierListConfig.Element;
    public int m_TopStars => m_SoldierListConfig.TopStar;

    public ItemListConfig? m_ItemListConfig => field ??= Config.GetItemListConfig(m_SoldierID);
    public string m_Name => field ??= Config.GetItemNameByID(m_SoldierID) ?? "";
    public string m_HeadSprite => m_ItemListConfig?.Icon ?? "";

    public int m_Stars { get; private set; }
    public int m_Level { get; private set; }

    /// <summary>Total experience since level 1.</summary>
    public int m_Exp { get; private set; }

    public int m_TopLevel => _levels.MaxLevel;
    public int m_TopLevelExp => _levels.MaxExp;
    public int m_LevelStartExp => _levels.GetLevelStartExp(m_Level);
    public int m_LevelUpExp => _levels.GetLevelEndExp(m_Level);
    public bool AtTopLevel => m_Level >= m_TopLevel;

    public SoldierLevelUpConfig? m_LevelUpConfig => Config.GetSoldierLevelupConfigByRatingLevel(m_Rating, m_Level);
    public SoldierStarUpConfig? m_StarUpConfig => Config.GetSoldierStarUpConfigBySoldierIDStar(m_SoldierID, m_Stars);

    public SoldierStarUpConfig? m_NextStarUpConfig =>
        m_Stars < m_TopStars ? Config.GetSoldierStarUpConfigBySoldierIDStar(m_SoldierID, m_Stars + 1) : null;

    /// <summary>The soldier's bonuses for its hero, in the order in which screens list them.</summary>
    public PropertySums m_PropDic { get; private set; } = new();

    /// <summary>Numbers of the teams that the soldier is in.</summary>
    public List<int> m_FormationList { get; internal set; } = [];

    /// <summary>How much experience another soldier gains if this one is used up.</summary>
    public int FurnishExp => ProgressionRules.GetExpFromSoldier(Config, m_SoldierListConfig, m_Level, m_Stars);

    public int StarUpSameSoldierNeeds => m_NextStarUpConfig?.SoldierConsume ?? Unreachable;
    public string StarUpConsume => m_NextStarUpConfig?.ConsumeList ?? "";

    public float GetPropValue(FightPropertyType type) => m_PropDic.GetBonusAmount(type);

    public float GetPropRate(FightPropertyType type) => m_PropDic.GetBonusRate(type);

    /// <summary>Updates the soldier with newer data from the server.</summary>
    public void UpdateSoldier(Common.Warrior soldier) => SetProgress(soldier.starLevel, soldier.level, soldier.exp);

    /// <returns>Whether the soldier gained any experience.</returns>
    public bool AddExp(int exp)
    {
        int total = _levels.AddExp(m_Exp, exp);
        if (AtTopLevel || total == m_Exp) return false;

        m_Exp = total;
        int level = _levels.GetLevelForExp(total);
        if (level != m_Level)
        {
            m_Level = level;
            UpdateProp();
        }
        return true;
    }

    public void SoldierUpStar()
    {
        m_Stars++;
        UpdateProp();
    }

    /// <summary>
    /// Formats the amount that the soldier adds to an attribute, or returns null if there's none. Some attributes are shown as a
    /// percentage.
    /// </summary>
    public StringString? GetShowValue(FightPropertyType type, bool needNoDecimal)
    {
        float value = GetPropValue(type);
        PanelAttributeShowConfig? row = Config.GetDevelopPropByType((int)type);
        if (value == 0 || row == null) return null;

        return (EMPropertyValueType)row.ValueMode switch
        {
            EMPropertyValueType.Default => new(AmountKey, Format(MathF.Truncate(value), "f0")),
            EMPropertyValueType.DivideFloat => new(AmountKey, Format(value / 10000, "f1")),
            EMPropertyValueType.Divide => new(PercentageKey, FormatPercentage(value / 100, needNoDecimal)),
            EMPropertyValueType.MinusDivide =>
                new(PercentageKey, FormatPercentage((value - row.Default) / 100, needNoDecimal)),
            _ => new(AmountKey, ""),
        };
    }

    /// <summary>Formats the rate by which the soldier increases an attribute, or returns null if there's none.</summary>
    public StringString? GetShowRate(FightPropertyType type, bool needNoDecimal)
    {
        float rate = GetPropRate(type);
        return rate == 0 ? null : new(PercentageKey, FormatPercentage(rate * 100, needNoDecimal));
    }

    public int SortByLv(SoldierDevelopData other) => other.m_Level.CompareTo(m_Level);
    public int SortByStar(SoldierDevelopData other) => other.m_Stars.CompareTo(m_Stars);
    public int SortByRating(SoldierDevelopData other) => other.m_Rating.CompareTo(m_Rating);

    private static string FormatPercentage(float value, bool needNoDecimal)
    {
        string number = needNoDecimal ? Format(MathF.Floor(MathF.Abs(value)), "f0") : Format(value, "f1");
        return number + "%";
    }

    private static string Format(float value, string format) => MathF.Abs(value).ToString(format);

    /// <param name="exp">Experience since the start of the level.</param>
    private void SetProgress(int stars, int level, int exp)
    {
        m_Stars = stars;
        m_Exp = _levels.GetLevelStartExp(level) + exp;
        m_Level = _levels.GetLevelForExp(m_Exp);
        UpdateProp();
    }

    private void UpdateProp()
    {
        m_PropDic = new();
        m_PropDic.Add(CityUtil.GetIntIntFloat(m_SoldierListConfig.BaseAttribute));
        m_PropDic.Add(CityUtil.GetIntIntFloat(m_SoldierListConfig.UpAttribute), m_Level);
        m_PropDic.Add(CityUtil.GetIntIntFloat(m_StarUpConfig?.Attribute));
    }
}
