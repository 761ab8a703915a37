namespace VelkGame;

public sealed partial class CityData
{
    /// <summary>The building levels that were last saved on this computer, by building ID.</summary>
    public Dictionary<int, int> m_BuildingLevelCacheDic =>
        CityUtil.GetIntIntDic(App.Current.Store.GetString(PlayerPrefsKey.BuildingLevels));

    /// <summary>
    /// Saves the current building levels on this computer, so that the next session can tell which upgrades have finished since.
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
