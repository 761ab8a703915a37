namespace VelkGame;

// Calculates the attributes of a hero.
public sealed partial class HeroDevelopData
{
    private const int FlatMode = 0;
    private const int RateMode = 1;

    /// <summary>The attributes that every screen shows, in this order.</summary>
    public static FightPropertyType[] MainTypes { get; } =
        [FightPropertyType.Attack, FightPropertyType.Defense, FightPropertyType.Life];

    /// <summary>All attributes that heroes can have, including those at their default value.</summary>
    public Dictionary<FightPropertyType, DevelopPropertyItem> m_PropertyDic { get; private set; } = [];

    public int m_Power => m_PropertyDic.Values.Sum(item => item.m_Power);

    public DevelopPropertyItem? GetPorp(FightPropertyType type) => m_PropertyDic.GetValueOrDefault(type);

    /// <summary>Recalculates all attributes.</summary>
    public void UpdateProp() => m_PropertyDic = CalculateAttributes(m_StarUpConfig, m_Level);

    /// <summary>
    /// Returns how much the next star improves the main attributes. If the star also unlocks a skill, the skill's bonuses aren't
    /// included.
    /// </summary>
    public IEnumerable<IntIntFloat> GetNextStarGains() => GetMainAttributeGains(CalculateAttributes(m_NextStarUpConfig, m_Level));

    /// <summary>Returns how much the main attributes will have improved when the hero reaches the given level.</summary>
    public IEnumerable<IntIntFloat> GetLevelGains(int level) => GetMainAttributeGains(CalculateAttributes(m_StarUpConfig, level));

    private IEnumerable<IntIntFloat> GetMainAttributeGains(Dictionary<FightPropertyType, DevelopPropertyItem> newAttributes)
    {
        foreach (FightPropertyType type in MainTypes)
        {
            long gain = newAttributes[type]._value - m_PropertyDic[type]._value;
            yield return new((int)type, FlatMode, gain);
        }
    }

    private Dictionary<FightPropertyType, DevelopPropertyItem> CreateAttributes() =>
        Config.GetDevelopPropList().Select(row => new DevelopPropertyItem(row)).ToDictionary(item => item.m_Type);

    /// <summary>
    /// Calculates the attributes for a number of stars and a level. The sums are 32-bit floats, so their rounding depends on the
    /// order of the additions. That's also why the growth is added once per level instead of being multiplied.
    /// </summary>
    private Dictionary<FightPropertyType, DevelopPropertyItem> CalculateAttributes(RoleStarUpConfig? star, int level)
    {
        Dictionary<FightPropertyType, DevelopPropertyItem> attributes = CreateAttributes();

        AddBaseBonuses(m_RoleListConfig.Attribute);
        AddBonuses(CityUtil.GetIntIntFloat(m_QualityUpConfig?.AttributeGrow), times: level);
        AddBonuses(CityUtil.GetIntIntFloat(m_QualityUpConfig?.Attribute));
        AddBaseBonuses(star?.Attribute);

        foreach (HeroDraugData draug in m_HeroDraugList) AddBonuses(draug.m_LevelPropList);
        foreach (HeroSkillData skill in m_SkillList.Where(skill => skill.m_UnlockState))
        {
            AddBonuses(skill.m_BasePropList);
            AddBonuses(skill.m_UpPropList, times: skill.m_Level);
        }
        foreach (EquipmentData slot in m_EquipmentList.Where(slot => slot.m_Equiped)) AddBonuses(slot.m_EquipmentPropList);

        AddBonuses(m_Owner.Research);
        foreach (HeroRelationData relation in m_RelationList) AddBondBonus(relation.m_CurrValue);
        return attributes;

        // Amounts from the role and its stars are added to the base value, but rates apply to the total.
        void AddBaseBonuses(string? cell)
        {
            foreach (IntIntFloat bonus in CityUtil.GetIntIntFloat(cell))
            {
                DevelopPropertyItem? attribute = FindAttribute(bonus);
                if (bonus.m_Key2 == FlatMode) attribute?.AddToA(bonus.m_Value);
                else if (bonus.m_Key2 == RateMode) attribute?.AddToD(bonus.m_Value);
            }
        }

        void AddBonuses(IEnumerable<IntIntFloat> bonuses, int times = 1)
        {
            foreach (IntIntFloat bonus in bonuses)
            {
                DevelopPropertyItem? attribute = FindAttribute(bonus);
                if (attribute == null) continue;

                for (int i = 0; i < Math.Min(times, PropertySums.MaxLevels); i++)
                {
                    if (bonus.m_Key2 == FlatMode) attribute.AddToE(bonus.m_Value);
                    else if (bonus.m_Key2 == RateMode) attribute.AddToD(bonus.m_Value);
                }
            }
        }

        void AddBondBonus(IntIntFloat bonus)
        {
            DevelopPropertyItem? attribute = FindAttribute(bonus);
            if (bonus.m_Key2 == FlatMode) attribute?.AddToC(bonus.m_Value);
            else if (bonus.m_Key2 == RateMode) attribute?.AddToB(bonus.m_Value);
        }

        DevelopPropertyItem? FindAttribute(IntIntFloat bonus) => attributes.GetValueOrDefault((FightPropertyType)bonus.m_Key1);
    }

    /// <summary>
    /// Sets the attributes of a hero that the tutorial lends to the player: the default values, plus the amounts in the hero's
    /// table row.
    /// </summary>
    private void UpdateFakeProp(string cell)
    {
        foreach (IntInt amount in CityUtil.GetIntInt(cell)) GetPorp((FightPropertyType)amount.m_Key)?.AddToA(amount.m_Value);
    }
}
