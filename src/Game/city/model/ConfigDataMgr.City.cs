/*
 * Answers questions about buildings, training, workshops and technologies from the city's config
 * tables. Single rows come from Find by key, with levels nested in a second dictionary under the
 * building or technology; filtered lists scan Rows. Missing rows show up as null, an empty result
 * or a marker value, not as an exception. The price methods at the end also read the player's
 * cityData for bonuses and free time, then leave the arithmetic to CityRules.
 */
namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>The castle level of a shadow that no plot has.</summary>
    private const int NeverUnlocked = 99;

    public CityBuildingBuildConfig? GetBuildingConfigByID(int id) => Find(CityBuildingBuildConfigs, id);

    /// <summary>
    /// Null means that the ID has no row; Requirement and MainCastleData turn that into an empty
    /// name.
    /// </summary>
    public string? GetBuildingNameByID(int id) =>
        Find(CityBuildingBuildConfigs, id) is { } row ? GetLanguageSetting(row.Name) : null;

    public string? GetBuildingDescByID(int id) =>
        Find(CityBuildingBuildConfigs, id) is { } row ? GetLanguageSetting(row.Describe) : null;

    /// <summary>
    /// The same Resource value also serves as the building's icon in Requirement and
    /// MainCastleData.
    /// </summary>
    public string? GetBuildingPrefabNameByID(int id) => Find(CityBuildingBuildConfigs, id)?.Resource;

    /// <summary>
    /// An unknown ID gives -1, which keeps it distinct from an unlock level of 0.
    /// </summary>
    public int GetBuildingUnlockLevelByID(int id) => Find(CityBuildingBuildConfigs, id)?.UnlockLv ?? -1;

    /// <summary>The buildings that a castle level opens; those that are built on plots have limits instead.</summary>
    public List<CityBuildingBuildConfig> GetUnlockBuildingByLevel(int level) =>
        [.. Rows(CityBuildingBuildConfigs).Where(row => row.UnlockLv == level && row.BuildID is not (1 or 11 or 13 or 14))];

    public Dictionary<int, CityBuildingLevelUpConfig>? GetLevelConfigDicByID(int id) => Find(CityBuildingLevelUpConfigs, id);

    /// <summary>
    /// An unknown building makes the inner Find return null, which the outer one passes on. A level
    /// past the last row also gives null, so a price for upgrading a building at its top level
    /// becomes Unpayable.
    /// </summary>
    public CityBuildingLevelUpConfig? GetBuildingLevelConfigByIDLv(int id, int lv) =>
        Find(Find(CityBuildingLevelUpConfigs, id), lv);

    /// <summary>How many buildings of a type may stand, by type, at the castle's level.</summary>
    public Dictionary<int, int> GetLimitBuildingNum() =>
        GetLimitBuildingNum(PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 0);

    /// <summary>
    /// The limits are stored in the Efficacy column of the castle's own level row. A type that the
    /// row doesn't list is absent from the result, and MainCastleData then keeps its previous
    /// limit.
    /// </summary>
    public Dictionary<int, int> GetLimitBuildingNum(int castleLevel) =>
        CityUtil.GetIntIntDic(GetBuildingLevelConfigByIDLv((int)EMBuildingType.MainCastle, castleLevel)?.Efficacy);

    /// <summary>
    /// Keyed by the row's ID, not by TrainingItem. ToDictionary throws if two rows of the type
    /// share an ID.
    /// </summary>
    public Dictionary<int, CityBuildingTrainingCampConfig> GetTrainingDicByType(int type) =>
        Rows(CityBuildingTrainingCampConfigs).Where(row => row.Type == type).ToDictionary(row => row.ID);

    /// <summary>
    /// If several rows match, the last one wins.
    /// </summary>
    public CityBuildingTrainingCampConfig? GetTrainingCampConfigByTypeItemID(int type, int id) =>
        Rows(CityBuildingTrainingCampConfigs).LastOrDefault(row => row.Type == type && row.TrainingItem == id);

    /// <summary>
    /// Matches the level exactly: for level 5, it returns what level 5 newly opens, not what level
    /// 3 already did.
    /// </summary>
    public List<CityBuildingTrainingCampConfig> GetUnlockTrainingByTypeLevel(int type, int level) =>
        [.. Rows(CityBuildingTrainingCampConfigs).Where(row => row.Type == type && row.UnlockLv == level)];

    public Dictionary<int, CityBuildingWorkshopConfig> GetWorkshopConfigDic() =>
        Rows(CityBuildingWorkshopConfigs).ToDictionary(row => row.ID);

    /// <summary>
    /// Unlike GetBuildingNameByID, this gives an empty string for an unknown ID.
    /// </summary>
    public string GetResearchNameByID(int researchId) =>
        Find(CityBuildingAcademyConfigs, researchId) is { } row
            ? GetLanguageSetting(row.Name)
            : "";

    /// <summary>
    /// The level is the academy's, not the castle's, and has to match exactly.
    /// </summary>
    public List<CityBuildingAcademyConfig> GetUnlockAcademyByLevel(int level) =>
        [.. Rows(CityBuildingAcademyConfigs).Where(row => row.UnlockLv == level)];

    public CityBuildingAcademyScienceLevelUpConfig? GetAcademyLevelupConfigByIdLv(int id, int lv) =>
        Find(Find(CityBuildingAcademyScienceLevelUpConfigs, id), lv);

    /// <summary>For each level of a technology: the level, how its effect is shown, its power, and the effect.</summary>
    public List<IntIntIntFloat> GetLevelupInfoListByID(int id)
    {
        // An unknown technology becomes an empty dictionary, so the result is an empty list.
        Dictionary<int, CityBuildingAcademyScienceLevelUpConfig> levels =
            Find(CityBuildingAcademyScienceLevelUpConfigs, id) ?? [];
        // Levels without a readable effect are skipped, so find a level by the first key, not by
        // its position. For example, (3, 1, 250, 0.05) means that level 3 has a power of 250 and a
        // rate of 5%.
        return [.. from row in levels.Values
                   let effect = CityUtil.GetEffectValueIntIntIntFloat(row)
                   where effect != null
                   select new IntIntIntFloat(row.Level, effect.m_Key3, row.Fighting, effect.m_Value)];
    }

    /// <summary>The castle level that lifts a shadow from its plots.</summary>
    public int GetBaseUnlockLvByName(string name) =>
        Rows(CityBuildingBaseConfigs).LastOrDefault(row => row.Shadow == name)?.UnlockLv ?? NeverUnlocked;

    /// <summary>The diamonds that end a construction or an upgrade from level <paramref name="lv"/> now.</summary>
    public int GetBuildUpgradeSpeedupNeeds(int type, int lv, long restTime, long totalTime) =>
        GetBuildingLevelConfigByIDLv(type, lv + 1) is { } row
            ? CityRules.FinishPrice(row.PayFinish, restTime, totalTime, PlayerContext.Instance.cityData.FreeTime)
            : CityRules.Unpayable;

    /// <summary>The diamonds that end the removal of a building of level <paramref name="lv"/> now.</summary>
    public int GetRemoveSpeedupNeeds(int type, int lv, long restTime, long totalTime) =>
        GetBuildingLevelConfigByIDLv(type, lv) is { } row
            ? CityRules.FinishPrice(row.PayDismantle, restTime, totalTime, PlayerContext.Instance.cityData.FreeTime)
            : CityRules.Unpayable;

    /// <summary>
    /// TrainTime is the table's unreduced duration, so the camp's time bonus is passed separately.
    /// </summary>
    public int GetTrainingSpeedupNeeds(int type, int id, int restTime) =>
        GetTrainingCampConfigByTypeItemID(type, id) is { } row
            ? CityRules.WorkPrice(row.MomentTrainConsume, restTime, row.TrainTime,
                PlayerContext.Instance.cityData.Bonuses.TrainTime((EMBuildingType)type))
            : CityRules.Unpayable;

    /// <summary>
    /// Goes through the player's ResearchData because the price depends on the current level, whose
    /// row holds the cost of reaching the next one. An unknown technology, or a level without a
    /// row, gives Unpayable.
    /// </summary>
    public int GetResearchSpeedupNeeds(int id, long restTime) =>
        PlayerContext.Instance.cityData.GetResearchConfigByID(id) is { m_LvConfig: { } row } research
            ? CityRules.WorkPrice(row.MomentFinishConsume, restTime, research.m_CurrReserachTime,
                PlayerContext.Instance.cityData.m_TotalResearchTimeReduce)
            : CityRules.Unpayable;
}
