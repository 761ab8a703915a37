namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>Castle level for land that can't be unlocked.</summary>
    private const int NeverUnlocked = 99;

    public CityBuildingBuildConfig? GetBuildingConfigByID(int id) => Find(CityBuildingBuildConfigs, id);

    public string? GetBuildingNameByID(int id) =>
        Find(CityBuildingBuildConfigs, id) is { } row ? GetLanguageSetting(row.Name) : null;

    public string? GetBuildingDescByID(int id) =>
        Find(CityBuildingBuildConfigs, id) is { } row ? GetLanguageSetting(row.Describe) : null;

    public string? GetBuildingPrefabNameByID(int id) => Find(CityBuildingBuildConfigs, id)?.Resource;

    public int GetBuildingUnlockLevelByID(int id) => Find(CityBuildingBuildConfigs, id)?.UnlockLv ?? -1;

    /// <summary>
    /// Returns the buildings that a castle level unlocks, except for the castle itself, farms, mines and houses.
    /// </summary>
    public List<CityBuildingBuildConfig> GetUnlockBuildingByLevel(int level)
    {
        return [.. GetRows(CityBuildingBuildConfigs).Where(row => row.UnlockLv == level && !IsExcluded(row))];

        static bool IsExcluded(CityBuildingBuildConfig row) => (EMBuildingType)row.BuildID
            is EMBuildingType.MainCastle or EMBuildingType.Farmland or EMBuildingType.Mine or EMBuildingType.Citizenhouse;
    }

    public Dictionary<int, CityBuildingLevelUpConfig>? GetLevelConfigDicByID(int id) => Find(CityBuildingLevelUpConfigs, id);

    public CityBuildingLevelUpConfig? GetBuildingLevelConfigByIDLv(int id, int lv) =>
        Find(Find(CityBuildingLevelUpConfigs, id), lv);

    /// <summary>Returns the maximum number of buildings at a castle level, by building type.</summary>
    public Dictionary<int, int> GetLimitBuildingNum(int castleLevel) =>
        CityUtil.GetIntIntDic(GetBuildingLevelConfigByIDLv((int)EMBuildingType.MainCastle, castleLevel)?.Efficacy);

    public Dictionary<int, CityBuildingTrainingCampConfig> GetTrainingDicByType(int type) =>
        GetRows(CityBuildingTrainingCampConfigs).Where(row => row.Type == type).ToDictionary(row => row.ID);

    public CityBuildingTrainingCampConfig? GetTrainingCampConfigByTypeItemID(int type, int id) =>
        GetRows(CityBuildingTrainingCampConfigs).LastOrDefault(row => row.Type == type && row.TrainingItem == id);

    public List<CityBuildingTrainingCampConfig> GetUnlockTrainingByTypeLevel(int type, int level) =>
        [.. GetRows(CityBuildingTrainingCampConfigs).Where(row => row.Type == type && row.UnlockLv == level)];

    public Dictionary<int, CityBuildingWorkshopConfig> GetWorkshopConfigDic() =>
        GetRows(CityBuildingWorkshopConfigs).ToDictionary(row => row.ID);

    public string GetResearchNameByID(int researchId) =>
        Find(CityBuildingAcademyConfigs, researchId) is { } row
            ? GetLanguageSetting(row.Name)
            : "";

    public List<CityBuildingAcademyConfig> GetUnlockAcademyByLevel(int level) =>
        [.. GetRows(CityBuildingAcademyConfigs).Where(row => row.UnlockLv == level)];

    public CityBuildingAcademyScienceLevelUpConfig? GetAcademyLevelupConfigByIdLv(int id, int lv) =>
        Find(Find(CityBuildingAcademyScienceLevelUpConfigs, id), lv);

    /// <summary>
    /// Returns an entry for each level of a technology. Each entry contains the level, the number format, the power that the
    /// level is worth, and the effect.
    /// </summary>
    public List<IntIntIntFloat> GetLevelupInfoListByID(int id)
    {
        Dictionary<int, CityBuildingAcademyScienceLevelUpConfig> rows =
            Find(CityBuildingAcademyScienceLevelUpConfigs, id) ?? [];
        var levels = new List<IntIntIntFloat>();
        foreach (CityBuildingAcademyScienceLevelUpConfig row in rows.Values)
        {
            IntIntIntFloat? effect = CityUtil.GetEffectValueIntIntIntFloat(row);
            if (effect == null) continue;

            int numberFormat = effect.m_Key3;
            levels.Add(new IntIntIntFloat(row.Level, numberFormat, row.Fighting, effect.m_Value));
        }
        return levels;
    }

    /// <summary>
    /// Returns the castle level that unlocks a piece of land, which is identified by the shadow that covers it.
    /// </summary>
    public int GetBaseUnlockLvByName(string name) =>
        GetRows(CityBuildingBaseConfigs).LastOrDefault(row => row.Shadow == name)?.UnlockLv ?? NeverUnlocked;
}
