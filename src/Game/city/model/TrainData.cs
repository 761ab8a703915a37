namespace VelkGame;

/// <summary>A kind of unit that a camp can train, with the cost and duration for one unit.</summary>
public sealed class TrainData(EMBuildingType type, CityBuildingTrainingCampConfig config)
{
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>Type of the camp that trains the unit.</summary>
    public EMBuildingType m_TrainType { get; } = type;

    public CityBuildingTrainingCampConfig m_Config { get; } = config;

    public string m_Name => ConfigDataMgr.Instance.GetLanguageSetting(m_Config.TrainingName);

    public string m_Desc => ConfigDataMgr.Instance.GetLanguageSetting(m_Config.TrainingDescribe);

    /// <summary>Training time for one unit, in seconds.</summary>
    public int m_Time => CityRules.ApplyReduction(m_Config.TrainTime, City.Bonuses.GetTrainingTimeReduction(m_TrainType));

    /// <summary>Camp level that unlocks the unit.</summary>
    public int m_UnlockLevel => m_Config.UnlockLv;

    /// <summary>
    /// Cost of one unit, by item ID. The values contain the item ID, the available amount and the required amount.
    /// </summary>
    public Dictionary<int, IntIntInt> m_TrainNeeds =>
        CityRules.GetTrainingCost(ConfigDataMgr.Instance, m_Config, City.Bonuses)
            .ToDictionary(need => need.m_Key, need => new IntIntInt(need.m_Key, City.GetItemCurrCount(need.m_Key), need.m_Value));

    public bool AllNeedEnough => m_TrainNeeds.Values.All(need => need.m_Key2 >= need.m_Value);

    /// <summary>Number of units that the player can afford.</summary>
    public int CanTrainNum =>
        m_TrainNeeds.Values.Select(need => need.m_Value == 0 ? 0 : need.m_Key2 / need.m_Value).DefaultIfEmpty().Min();
}
