using MainUI;

namespace VelkGame;

/// <summary>Shows the city's builders on the main screen. Tapping one selects its building in the city.</summary>
public sealed class UIControllerLobby
{
    private const int HiddenType = 0;

    private readonly List<UI_Build> queueItemListNew = [];

    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static CityData City => PlayerContext.Instance.cityData;

    /// <param name="getControl">Returns the control for a position in the list.</param>
    public void InitQueue(Func<int, UI_Build?> getControl, Scope scope)
    {
        queueItemListNew.Clear();
        foreach (QueueData builder in City.m_QueueDataMgr.m_QueueDataList.Where(builder => builder.m_Config.Type != HiddenType))
        {
            if (getControl(queueItemListNew.Count) is not { } item) continue;
            queueItemListNew.Add(item);
            item.InitItem(builder, Model.OnClickUnlockQueue, OnClickBusy, OnClickIdle, Model.OnClickFreeBtn);
        }
        EventManager.AddListenerT(CityEvents.JobSpedUp, building => FindItem(building)?.SetFlash(), scope);
    }

    public void Refresh() => queueItemListNew.ForEach(item => item.Refresh());

    public UI_Build? GetItemByID(int id) => queueItemListNew.Find(item => item.m_ID == id);

    private UI_Build? FindItem(BuildingData building) =>
        City.m_QueueDataMgr.GetQueueDataByBuildingInstanceID(building.m_InstanceID) is { } builder
            ? GetItemByID(builder.m_ID) : null;

    private void OnClickBusy(int id)
    {
        GetItemByID(id)?.ShowUnlockTime();
        if (City.m_QueueDataMgr.GetQueueItemByID(id)?.m_Building is { } building) Model.SelectBuilding(building);
    }

    private void OnClickIdle(int id)
    {
        GetItemByID(id)?.ShowUnlockTime();
        if (City.GetSuggestUpgradeBuilding() is { } building) Model.SelectBuilding(building);
        else TipsUtil.OpenTips(Texts.NothingToUpgrade);
    }
}
