namespace VelkGame;

/// <summary>One kind of unit that a camp can train, with what one of it takes.</summary>
public sealed class TrainData(EMBuildingType type, CityBuildingTrainingCampConfig config)
{
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>The camp that trains it.</summary>
    public EMBuildingType m_TrainType { get; } = type;

    public CityBuildingTrainingCampConfig m_Config { get; } = config;

    public string m_Name => ConfigDataMgr.Instance.GetLanguageSetting(m_Config.TrainingName);

    public string m_Desc => ConfigDataMgr.Instance.GetLanguageSetting(m_Config.TrainingDescribe);

    /// <summary>The seconds that one unit takes.</summary>
    public int m_Time => CityRules.ApplyReduction(m_Config.TrainTime, City.Bonuses.GetTrainingTimeReduction(m_TrainType));

    /// <summary>The camp level that opens the unit.</summary>
    public int m_UnlockLevel => m_Config.UnlockLv;

    /// <summary>By item id: the item, how many the player holds, how many one unit needs.</summary>
    public Dictionary<int, IntIntInt> m_TrainNeeds =>
        CityRules.GetTrainingCost(ConfigDataMgr.Instance, m_Config, City.Bonuses)
            .ToDictionary(need => need.m_Key, need => new IntIntInt(need.m_Key, City.GetItemCurrCount(need.m_Key), need.m_Value));

    public bool AllNeedEnough => m_TrainNeeds.Values.All(need => need.m_Key2 >= need.m_Value);

    /// <summary>How many units the player can pay for.</summary>
    public int CanTrainNum =>
        m_TrainNeeds.Values.Select(need => need.m_Value == 0 ? 0 : need.m_Key2 / need.m_Value).DefaultIfEmpty().Min();
}
