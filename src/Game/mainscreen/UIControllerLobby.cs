using MainUI;

namespace VelkGame;

/// <summary>Keeps the builders of the main screen in step with the city, and lets taps on them lead there.</summary>
public sealed class UIControllerLobby
{
    private const int NotShown = 0;

    private readonly List<UI_Build> queueItemListNew = [];

    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static CityData City => PlayerContext.Instance.cityData;

    /// <param name="widget">Gives the widget of a place in the list.</param>
    public void InitQueue(Func<int, UI_Build?> widget, Scope scope)
    {
        queueItemListNew.Clear();
        foreach (QueueData builder in City.m_QueueDataMgr.m_QueueDataList.Where(builder => builder.m_Config.Type != NotShown))
        {
            if (widget(queueItemListNew.Count) is not { } item) continue;
            queueItemListNew.Add(item);
            item.InitItem(builder, Model.OnClickUnlockQueue, OnClickBusy, OnClickIdle, Model.OnClickFreeBtn);
        }
        EventManager.AddListenerT(CityEvents.JobSpedUp, building => ItemOf(building)?.SetFlash(), scope);
    }

    public void Refresh() => queueItemListNew.ForEach(item => item.Refresh());

    public UI_Build? GetItemByID(int id) => queueItemListNew.Find(item => item.m_ID == id);

    private UI_Build? ItemOf(BuildingData building) =>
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
