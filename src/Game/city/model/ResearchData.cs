namespace VelkGame;

/// <summary>A technology of the academy. The table row of a level contains its effect, and the cost of the next level.</summary>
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

    /// <summary>Position in the technology tree.</summary>
    public int m_Node { get; }

    public string m_Name { get; }
    public string m_Icon { get; }
    public int m_TopLevel { get; }

    /// <summary>Academy level that unlocks the technology.</summary>
    public int m_UnlockLevel { get; }

    /// <summary>Prerequisite technologies and their required levels.</summary>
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
            m_LvConfig = GetLevelConfig(value);
            m_NextConfig = GetLevelConfig(value + 1);
            m_lastConfig = GetLevelConfig(value - 1);
        }
    }

    public string m_Desc => m_LvConfig == null ? "" : ConfigDataMgr.Instance.GetLanguageSetting(m_LvConfig.Describe);

    public bool m_Islocked => (City.m_ResearchInstituteData?.m_Level ?? 0) < m_UnlockLevel;

    /// <summary>The attribute that the technology improves; -1 if its level isn't in the tables.</summary>
    public int m_PropID => m_LvConfig == null ? -1 : CityUtil.GetEffectID(m_LvConfig);

    /// <summary>
    /// Effect of the current level. The first key says who has the improved attribute, the second key is the attribute, and the
    /// third key says whether the value is an amount or a rate.
    /// </summary>
    public IntIntIntFloat m_CurrLvInfo => CityUtil.GetEffectValueIntIntIntFloat(m_LvConfig) ?? new(0, 0, 0, 0);

    public float m_CurrEffectValue => CityUtil.GetEffectValueFloat(m_LvConfig);

    public string m_CurrEffectValueStr => CityUtil.GetEffectValueString(m_LvConfig);

    /// <summary>Duration of the research for the next level, in seconds.</summary>
    public int m_CurrReserachTime => CityRules.ApplyReduction(m_LvConfig?.ResearchTime ?? 0, City.Bonuses.ResearchTimeReduction);

    /// <summary>For each prerequisite technology: its ID, its current level and the required level.</summary>
    public List<IntIntInt> m_PreNodeNeeeds =>
        [.. m_PreNodeLevel.Select(need => new IntIntInt(need.m_Key, City.GetResearchLevelByID(need.m_Key), need.m_Value))];

    /// <summary>For each currency that the next level costs: its ID, the available amount and the required amount.</summary>
    public List<IntIntInt> m_ResearchNeeds =>
        [.. CityRules.ApplyReduction(m_LvConfig?.CurrencyConsume, City.Bonuses.ResearchCostReduction)
            .Select(need => new IntIntInt(need.m_Key, PlayerContext.Instance.GetCurrencyNumById(need.m_Key), need.m_Value))];

    /// <summary>Whether research on the next level can start now.</summary>
    public bool RequirementAllQualified
    {
        get
        {
            if (m_Islocked || m_LvConfig == null || m_Level >= m_TopLevel) return false;

            bool isAcademyIdle = City.m_ResearchInstituteData is { m_CurrResearchState: not EMTrainingState.InTraining };
            return isAcademyIdle && m_ResearchNeeds.All(IsMet) && m_PreNodeNeeeds.All(IsMet);

            static bool IsMet(IntIntInt need)
            {
                (int current, int required) = (need.m_Key2, need.m_Value);
                return current >= required;
            }
        }
    }

    private CityBuildingAcademyScienceLevelUpConfig? GetLevelConfig(int level) => level >= _initialLevel && level <= m_TopLevel
        ? ConfigDataMgr.Instance.GetAcademyLevelupConfigByIdLv(m_ID, level)
        : null;
}
