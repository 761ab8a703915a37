namespace VelkGame;

// Where a hero's attributes come from.
public sealed partial class HeroDevelopData
{
    private const int FlatMode = 0;
    private const int RateMode = 1;

    /// <summary>Every attribute that heroes have, whether or not anything adds to it.</summary>
    public Dictionary<FightPropertyType, DevelopPropertyItem> m_PropertyDic { get; private set; } = [];

    public int m_Power => m_PropertyDic.Values.Sum(item => item.m_Power);

    public DevelopPropertyItem? GetPorp(FightPropertyType type) => m_PropertyDic.GetValueOrDefault(type);

    /// <summary>
    /// Works every attribute out anew. The sums are 32-bit floats, so the order of the sources and adding growth once per
    /// level, not multiplied, decide the last digit.
    /// </summary>
    public void UpdateProp()
    {
        foreach (DevelopPropertyItem item in m_PropertyDic.Values) item.Clear();

        AddBase(m_RoleListConfig.Attribute);
        Add(CityUtil.GetIntIntFloat(m_QualityUpConfig?.AttributeGrow), m_Level);
        Add(CityUtil.GetIntIntFloat(m_QualityUpConfig?.Attribute));
        AddBase(m_StarUpConfig?.Attribute);
        foreach (HeroDraugData draug in m_HeroDraugList) Add(draug.m_LevelPropList);
        foreach (HeroSkillData skill in m_SkillList.Where(skill => skill.m_UnlockState))
        {
            Add(skill.m_BasePropList);
            Add(skill.m_UpPropList, skill.m_Level);
        }
        foreach (EquipmentData slot in m_EquipmentList.Where(slot => slot.m_Equiped)) Add(slot.m_EquipmentPropList);
        Add(m_Owner.Research);
        foreach (HeroRelationData relation in m_RelationList) AddRelation(relation.m_CurrValue);
    }

    /// <summary>What the next star itself adds to attributes. A skill that it opens may add more.</summary>
    public long[] NextStarGains(params ReadOnlySpan<FightPropertyType> types)
    {
        RoleStarUpConfig? present = m_StarUpConfig;
        long[] gains = new long[types.Length];
        m_StarUpConfig = m_NextStarUpConfig;
        UpdateProp();
        for (int i = 0; i < gains.Length; i++) gains[i] = GetPorp(types[i])?._value ?? 0;
        m_StarUpConfig = present;
        UpdateProp();
        for (int i = 0; i < gains.Length; i++) gains[i] -= GetPorp(types[i])?._value ?? 0;
        return gains;
    }

    private void InitPorpDic() =>
        m_PropertyDic = Config.GetDevelopPropList().Select(row => new DevelopPropertyItem(row)).ToDictionary(item => item.m_Type);

    /// <summary>Role and stars make the base of an attribute; their rates count for the whole.</summary>
    private void AddBase(string? cell)
    {
        foreach (IntIntFloat entry in CityUtil.GetIntIntFloat(cell))
        {
            if (entry.m_Key2 == FlatMode) Item(entry)?.AddToA(entry.m_Value);
            else if (entry.m_Key2 == RateMode) Item(entry)?.AddToD(entry.m_Value);
        }
    }

    private void Add(IEnumerable<IntIntFloat> entries, int times = 1)
    {
        foreach (IntIntFloat entry in entries)
        {
            if (Item(entry) is not { } item) continue;
            for (int i = 0; i < times; i++)
            {
                if (entry.m_Key2 == FlatMode) item.AddToE(entry.m_Value);
                else if (entry.m_Key2 == RateMode) item.AddToD(entry.m_Value);
            }
        }
    }

    private void AddRelation(IntIntFloat entry)
    {
        if (entry.m_Key2 == FlatMode) Item(entry)?.AddToC(entry.m_Value);
        else if (entry.m_Key2 == RateMode) Item(entry)?.AddToB(entry.m_Value);
    }

    /// <summary>A hero that the tutorial lends has nothing but the amounts of its row on top of the defaults.</summary>
    private void UpdateFakeProp(string cell)
    {
        foreach (IntInt amount in CityUtil.GetIntInt(cell)) GetPorp((FightPropertyType)amount.m_Key)?.AddToA(amount.m_Value);
    }

    private DevelopPropertyItem? Item(IntIntFloat entry) => GetPorp((FightPropertyType)entry.m_Key1);
}
