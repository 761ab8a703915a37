using Common;

namespace VelkGame;

public sealed partial class CityData
{
    private readonly Dictionary<EMResearchType, List<ResearchData>> _technologyTrees = [];

    /// <summary>Bonuses from the player's technologies and VIP level.</summary>
    public CityBonuses Bonuses =>
        new(ConfigDataMgr.Instance, GetResearchLevelByID, PlayerContext.Instance.vipData.m_CurrLevelConfig);

    /// <summary>How many seconds before its end a construction job becomes free to finish.</summary>
    public int FreeTime => Bonuses.FreeTime;

    public float m_TotalBuildingTimeReduceRate => Bonuses.BuildingTimeReduction;
    public float m_TotalBuildingResReduceRate => Bonuses.BuildingCostReduction;
    public float m_TotalHeroTrainTimeReduce => Bonuses.GetTrainingTimeReduction(EMBuildingType.HeroTrainingCamp);
    public float m_TotalHeroTrainResReduce => Bonuses.GetTrainingCostReduction(EMBuildingType.HeroTrainingCamp);
    public float m_TotalSoldierTrainTimeReduce => Bonuses.GetTrainingTimeReduction(EMBuildingType.SoldierTrainingCamp);
    public float m_TotalSoldierTrainResReduce => Bonuses.GetTrainingCostReduction(EMBuildingType.SoldierTrainingCamp);
    public float m_TotalResearchTimeReduce => Bonuses.ResearchTimeReduction;
    public float m_TotalResearchResReduce => Bonuses.ResearchCostReduction;

    /// <summary>Creates the technologies at their initial levels, unless they already exist.</summary>
    private void InitConfigSetting()
    {
        if (_technologyTrees.Count > 0) return;
        foreach (CityBuildingAcademyConfig row in ConfigDataMgr.Instance.CityBuildingAcademyConfigs.Value?.Values ?? [])
        {
            var research = new ResearchData(row);
            if (!_technologyTrees.TryGetValue(research.m_ResearchType, out List<ResearchData>? tree))
            {
                tree = [];
                _technologyTrees[research.m_ResearchType] = tree;
            }
            tree.Add(research);
        }
    }

    /// <summary>Updates the levels of technologies that are in the server's list.</summary>
    public void SaveResearchData(List<Science> levels)
    {
        // The levels may arrive before the rest of the city's data, so the technologies may not exist yet.
        InitConfigSetting();
        foreach (Science science in levels)
        {
            ResearchData? research = GetResearchConfigByID(science.scienceId);
            if (research != null)
                research.m_Level = science.scienceLevel;
        }
    }

    public List<ResearchData> GetResearchDataListByType(EMResearchType tree) => _technologyTrees.GetValueOrDefault(tree) ?? [];

    public ResearchData? GetResearchConfigByID(int id)
    {
        ResearchData? research = FindResearch(id);
        if (research == null) Debug.LogError("未找到配置 : " + id);
        return research;
    }

    public int GetResearchLevelByID(int id) => FindResearch(id)?.m_Level ?? 0;

    private ResearchData? FindResearch(int id) =>
        _technologyTrees.Values.SelectMany(tree => tree).FirstOrDefault(research => research.m_ID == id);
}
