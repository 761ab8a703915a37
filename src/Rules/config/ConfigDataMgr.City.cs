namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>The castle level of a shadow that no plot has.</summary>
    private const int NeverUnlocked = 99;

    public CityBuildingBuildConfig? GetBuildingConfigByID(int id) => Find(CityBuildingBuildConfigs, id);

    public string? GetBuildingNameByID(int id) =>
        Find(CityBuildingBuildConfigs, id) is { } row ? GetLanguageSetting(row.Name) : null;

    public string? GetBuildingDescByID(int id) =>
        Find(CityBuildingBuildConfigs, id) is { } row ? GetLanguageSetting(row.Describe) : null;

    public string? GetBuildingPrefabNameByID(int id) => Find(CityBuildingBuildConfigs, id)?.Resource;

    public int GetBuildingUnlockLevelByID(int id) => Find(CityBuildingBuildConfigs, id)?.UnlockLv ?? -1;

    /// <summary>The buildings that a castle level opens; those that are built on plots have limits instead.</summary>
    public List<CityBuildingBuildConfig> GetUnlockBuildingByLevel(int level) =>
        [.. Rows(CityBuildingBuildConfigs).Where(row => row.UnlockLv == level && row.BuildID is not (1 or 11 or 13 or 14))];

    public Dictionary<int, CityBuildingLevelUpConfig>? GetLevelConfigDicByID(int id) => Find(CityBuildingLevelUpConfigs, id);

    public CityBuildingLevelUpConfig? GetBuildingLevelConfigByIDLv(int id, int lv) =>
        Find(Find(CityBuildingLevelUpConfigs, id), lv);

    /// <summary>How many buildings of a type may stand, by type, at a level of the castle.</summary>
    public Dictionary<int, int> GetLimitBuildingNum(int castleLevel) =>
        CityUtil.GetIntIntDic(GetBuildingLevelConfigByIDLv((int)EMBuildingType.MainCastle, castleLevel)?.Efficacy);

    public Dictionary<int, CityBuildingTrainingCampConfig> GetTrainingDicByType(int type) =>
        Rows(CityBuildingTrainingCampConfigs).Where(row => row.Type == type).ToDictionary(row => row.ID);

    public CityBuildingTrainingCampConfig? GetTrainingCampConfigByTypeItemID(int type, int id) =>
        Rows(CityBuildingTrainingCampConfigs).LastOrDefault(row => row.Type == type && row.TrainingItem == id);

    public List<CityBuildingTrainingCampConfig> GetUnlockTrainingByTypeLevel(int type, int level) =>
        [.. Rows(CityBuildingTrainingCampConfigs).Where(row => row.Type == type && row.UnlockLv == level)];

    public Dictionary<int, CityBuildingWorkshopConfig> GetWorkshopConfigDic() =>
        Rows(CityBuildingWorkshopConfigs).ToDictionary(row => row.ID);

    public string GetResearchNameByID(int researchId) =>
        Find(CityBuildingAcademyConfigs, researchId) is { } row
            ? GetLanguageSetting(row.Name)
            : "";

    public List<CityBuildingAcademyConfig> GetUnlockAcademyByLevel(int level) =>
        [.. Rows(CityBuildingAcademyConfigs).Where(row => row.UnlockLv == level)];

    public CityBuildingAcademyScienceLevelUpConfig? GetAcademyLevelupConfigByIdLv(int id, int lv) =>
        Find(Find(CityBuildingAcademyScienceLevelUpConfigs, id), lv);

    /// <summary>For each level of a technology: the level, how its effect is shown, its power, and the effect.</summary>
    public List<IntIntIntFloat> GetLevelupInfoListByID(int id)
    {
        Dictionary<int, CityBuildingAcademyScienceLevelUpConfig> levels =
            Find(CityBuildingAcademyScienceLevelUpConfigs, id) ?? [];
        return [.. from row in levels.Values
                   let effect = CityUtil.GetEffectValueIntIntIntFloat(row)
                   where effect != null
                   select new IntIntIntFloat(row.Level, effect.m_Key3, row.Fighting, effect.m_Value)];
    }

    /// <summary>The castle level that lifts a shadow from its plots.</summary>
    public int GetBaseUnlockLvByName(string name) =>
        Rows(CityBuildingBaseConfigs).LastOrDefault(row => row.Shadow == name)?.UnlockLv ?? NeverUnlocked;
}
