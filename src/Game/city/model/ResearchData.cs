namespace VelkGame;

/// <summary>
/// One technology of the academy. The row of a level holds its effect and the price of the step to the next one.
/// </summary>
public sealed class ResearchData
{
    private readonly int _initialLevel;

    public ResearchData(CityBuildingAcademyConfig row)
    {
        m_ResearchType = (EMResearchType)row.Type;
        m_ID = row.ScienceID;
        m_Node = row.Node;
        m_Name = ConfigDataMgr.Instance.GetLanguageSetting(row.Name);
        m_Icon = row.Icon;
        m_TopLevel = row.TopLevel;
        m_UnlockLevel = row.UnlockLv;
        m_PreNodeLevel = CityUtil.GetIntInt(row.PreconditionNode);
        _initialLevel = row.InitialLevel;
        m_Level = _initialLevel;
    }

    private static CityData City => PlayerContext.Instance.cityData;

    public EMResearchType m_ResearchType { get; }
    public int m_ID { get; }

    /// <summary>The place of the technology in its tree.</summary>
    public int m_Node { get; }

    public string m_Name { get; }
    public string m_Icon { get; }
    public int m_TopLevel { get; }

    /// <summary>The academy level that opens the technology.</summary>
    public int m_UnlockLevel { get; }

    /// <summary>The technologies, with their levels, that come first.</summary>
    public List<IntInt> m_PreNodeLevel { get; }

    public CityBuildingAcademyScienceLevelUpConfig? m_LvConfig { get; private set; }
    public CityBuildingAcademyScienceLevelUpConfig? m_NextConfig { get; private set; }
    public CityBuildingAcademyScienceLevelUpConfig? m_lastConfig { get; private set; }

    public int m_Level
    {
        get;
        set
        {
            field = value;
            m_LvConfig = LevelRow(value);
            m_NextConfig = LevelRow(value + 1);
            m_lastConfig = LevelRow(value - 1);
        }
    }

    public string m_Desc => m_LvConfig == null ? "" : ConfigDataMgr.Instance.GetLanguageSetting(m_LvConfig.Describe);

    public bool m_Islocked => (City.m_ResearchInstituteData?.m_Level ?? 0) < m_UnlockLevel;

    /// <summary>The attribute that the technology changes; -1 without a row for its level.</summary>
    public int m_PropID => m_LvConfig == null ? -1 : CityUtil.GetEffectID(m_LvConfig);

    /// <summary>The effect: family, attribute, kind of value, value.</summary>
    public IntIntIntFloat m_CurrLvInfo => CityUtil.GetEffectValueIntIntIntFloat(m_LvConfig) ?? new(0, 0, 0, 0);

    public float m_CurrEffectValue => CityUtil.GetEffectValueFloat(m_LvConfig);

    public string m_CurrEffectValueStr => CityUtil.GetEffectValueString(m_LvConfig);

    /// <summary>The seconds that the next level takes.</summary>
    public int m_CurrReserachTime => CityRules.ApplyReduction(m_LvConfig?.ResearchTime ?? 0, City.Bonuses.ResearchTimeReduction);

    /// <summary>The technologies that come first: id, present level, needed level.</summary>
    public List<IntIntInt> m_PreNodeNeeeds =>
        [.. m_PreNodeLevel.Select(need => new IntIntInt(need.m_Key, City.GetResearchLevelByID(need.m_Key), need.m_Value))];

    /// <summary>What the next level costs: currency, how much the player holds, how much it takes.</summary>
    public List<IntIntInt> m_ResearchNeeds =>
        [.. CityRules.ApplyReduction(m_LvConfig?.CurrencyConsume, City.Bonuses.ResearchCostReduction)
            .Select(need => new IntIntInt(need.m_Key, PlayerContext.Instance.GetCurrencyNumById(need.m_Key), need.m_Value))];

    /// <summary>The next level can be researched now.</summary>
    public bool RequirementAllQualified => m_Level < m_TopLevel && m_LvConfig != null && !m_Islocked
        && City.m_ResearchInstituteData is { m_CurrResearchState: not EMTrainingState.InTraining }
        && m_ResearchNeeds.All(need => need.m_Key2 >= need.m_Value)
        && m_PreNodeNeeeds.All(need => need.m_Key2 >= need.m_Value);

    private CityBuildingAcademyScienceLevelUpConfig? LevelRow(int level) => level >= _initialLevel && level <= m_TopLevel
        ? ConfigDataMgr.Instance.GetAcademyLevelupConfigByIdLv(m_ID, level)
        : null;
}
