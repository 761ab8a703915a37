namespace VelkGame;

/// <summary>The castle. Its level unlocks plots and buildings, and limits the number of resource buildings.</summary>
public sealed class MainCastleData : BuildingData
{
    public int m_FarmlandBuildLimit { get; private set; }
    public int m_SawmillBuildLimit { get; private set; }
    public int m_MineBuildLimit { get; private set; }
    public int m_CitizenHouseBuildLimit { get; private set; }

    /// <summary>Finds the next level that unlocks buildings, and returns their names and icons.</summary>
    public List<StringString> GetNearestUnlockBuilding(out int lv) => FindNextUnlocks(
        ConfigDataMgr.Instance.GetUnlockBuildingByLevel,
        row => new StringString(ConfigDataMgr.Instance.GetBuildingNameByID(row.BuildID) ?? "", row.Resource), out lv);

    protected override void OnLevelUpdate()
    {
        base.OnLevelUpdate();
        if (m_CurrLevelConfig == null) return;
        Dictionary<int, int> limits = ConfigDataMgr.Instance.GetLimitBuildingNum(m_Level);
        m_FarmlandBuildLimit = limits.GetValueOrDefault((int)EMBuildingType.Farmland, m_FarmlandBuildLimit);
        m_SawmillBuildLimit = limits.GetValueOrDefault((int)EMBuildingType.Sawmill, m_SawmillBuildLimit);
        m_MineBuildLimit = limits.GetValueOrDefault((int)EMBuildingType.Mine, m_MineBuildLimit);
        m_CitizenHouseBuildLimit = limits.GetValueOrDefault((int)EMBuildingType.Citizenhouse, m_CitizenHouseBuildLimit);
    }
}
