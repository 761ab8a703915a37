namespace VelkGame;

public sealed partial class CityData
{
    /// <summary>The building levels that this machine saw last, by instance id.</summary>
    public Dictionary<int, int> m_BuildingLevelCacheDic =>
        CityUtil.GetIntIntDic(App.Current.Store.GetString(PlayerPrefsKey.BuildingLevels));

    /// <summary>Keeps the present levels, so that the next start can tell what was finished in between.</summary>
    public void RecordBuildingLevel() => App.Current.Store.SetString(PlayerPrefsKey.BuildingLevels,
        string.Join('|', m_BuildingDataDic.Values.Select(building => $"{building.m_InstanceID};{building.m_Level}")));

    public bool GetBuildingLevelCache(int instanceId, out int level)
    {
        if (m_BuildingLevelCacheDic.TryGetValue(instanceId, out level)) return true;
        level = -1;
        return false;
    }
}
