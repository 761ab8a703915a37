namespace VelkGame;

public sealed partial class CityData
{
    /// <summary>Levels of the buildings when they were last saved on this computer, by the ID of the building.</summary>
    public Dictionary<int, int> m_BuildingLevelCacheDic =>
        CityUtil.GetIntIntDic(App.Current.Store.GetString(PlayerPrefsKey.BuildingLevels));

    /// <summary>
    /// Saves the current levels, so that the next session can tell which upgrades have finished in the meantime.
    /// </summary>
    public void RecordBuildingLevel() => App.Current.Store.SetString(PlayerPrefsKey.BuildingLevels,
        string.Join('|', m_BuildingDataDic.Values.Select(building => $"{building.m_InstanceID};{building.m_Level}")));

    public bool GetBuildingLevelCache(int instanceId, out int level)
    {
        if (m_BuildingLevelCacheDic.TryGetValue(instanceId, out level)) return true;
        level = -1;
        return false;
    }
}
