namespace VelkGame;

// Calculates prices and limits that depend on the player's city.
public static partial class ConfigDataMgrClient
{
    private static CityData City => PlayerContext.Instance.cityData;

    extension(ConfigDataMgr tables)
    {
        /// <summary>Returns how many buildings the castle's level allows, by building type.</summary>
        public Dictionary<int, int> GetLimitBuildingNum() => tables.GetLimitBuildingNum(City.m_MainCastleData?.m_Level ?? 0);

        /// <summary>
        /// Returns the diamonds needed to finish a construction or upgrade from level <paramref name="lv"/> instantly.
        /// </summary>
        public int GetBuildUpgradeSpeedupNeeds(int type, int lv, long restTime, long totalTime) =>
            tables.GetBuildingLevelConfigByIDLv(type, lv + 1) is { } row
                ? CityRules.GetFinishPrice(row.PayFinish, restTime, totalTime, City.FreeTime)
                : CityRules.Unpayable;

        /// <summary>Returns the diamonds needed to finish removing a building of level <paramref name="lv"/> instantly.</summary>
        public int GetRemoveSpeedupNeeds(int type, int lv, long restTime, long totalTime) =>
            tables.GetBuildingLevelConfigByIDLv(type, lv) is { } row
                ? CityRules.GetFinishPrice(row.PayDismantle, restTime, totalTime, City.FreeTime)
                : CityRules.Unpayable;

        public int GetTrainingSpeedupNeeds(int type, int id, int restTime)
        {
            if (tables.GetTrainingCampConfigByTypeItemID(type, id) is not { } unit) return CityRules.Unpayable;

            float timeReduction = City.Bonuses.GetTrainingTimeReduction((EMBuildingType)type);
            return CityRules.GetWorkFinishPrice(unit.MomentTrainConsume, restTime, unit.TrainTime, timeReduction);
        }

        public int GetResearchSpeedupNeeds(int id, long restTime)
        {
            ResearchData? research = City.GetResearchConfigByID(id);
            if (research?.m_LvConfig is not { } level) return CityRules.Unpayable;

            return CityRules.GetWorkFinishPrice(
                level.MomentFinishConsume, restTime, research.m_CurrReserachTime, City.m_TotalResearchTimeReduce);
        }
    }
}
