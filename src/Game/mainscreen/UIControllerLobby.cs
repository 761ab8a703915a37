using MainUI;

namespace VelkGame;

/// <summary>
/// Shows the city's builders on the main screen. Tapping a busy builder selects the building that they're working on, and tapping
/// an idle one selects a building to upgrade.
/// </summary>
public sealed class UIControllerLobby
{
    private const int HiddenType = 0;

    private readonly List<UI_Build> queueItemListNew = [];

    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>Assigns a control to each of the city's builders, except for hidden ones.</summary>
    /// <param name="getControl">Returns the control for a position in the list.</param>
    public void InitQueue(Func<int, UI_Build?> getControl, Scope scope)
    {
        queueItemListNew.Clear();
        IEnumerable<QueueData> builders =
            City.m_QueueDataMgr.m_QueueDataList.Where(builder => builder.m_Config.Type != HiddenType);
        foreach (QueueData builder in builders)
        {
            if (getControl(queueItemListNew.Count) is not { } item) continue;

            queueItemListNew.Add(item);
            item.InitItem(
                builder,
                onLockedClick: Model.OnClickUnlockQueue,
                onBusyClick: OnClickBusy,
                onIdleClick: OnClickIdle,
                onFreeClick: Model.OnClickFreeBtn);
        }
        EventManager.AddListenerT(CityEvents.JobSpedUp, building => FindItem(building)?.SetFlash(), scope);
    }

    public void Refresh() => queueItemListNew.ForEach(item => item.Refresh());

    public UI_Build? GetItemByID(int id) => queueItemListNew.Find(item => item.m_ID == id);

    private UI_Build? FindItem(BuildingData building)
    {
        QueueData? builder = City.m_QueueDataMgr.GetQueueDataByBuildingInstanceID(building.m_InstanceID);
        return builder == null ? null : GetItemByID(builder.m_ID);
    }

    private void OnClickBusy(int id)
    {
        GetItemByID(id)?.ShowUnlockTime();
        if (City.m_QueueDataMgr.GetQueueItemByID(id)?.m_Building is { } building) Model.SelectBuilding(building);
    }

    private void OnClickIdle(int id)
    {
        GetItemByID(id)?.ShowUnlockTime();
        if (City.GetSuggestUpgradeBuilding() is { } building)
            Model.SelectBuilding(building);
        else
            TipsUtil.OpenTips(Texts.NothingToUpgrade);
    }
}
