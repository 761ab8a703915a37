using Common;

namespace VelkGame;

/// <summary>
/// A builder. Each construction, upgrade or removal keeps one busy; some have to be rented or come with the VIP level.
/// </summary>
public sealed class QueueData(CityBuildingQueueConfig config)
{
    public CityBuildingQueueConfig m_Config { get; } = config;
    public int m_ID => m_Config.ID;
    public bool m_Islocked { get; private set; } = config.Type != CityRules.PermanentBuilder;

    /// <summary>The building whose job keeps the builder busy.</summary>
    public BuildingData? m_Building { get; set; }

    public bool m_IsUsing => m_Building != null;
    public string m_Name => m_Building?.m_BuildingName ?? "";

    /// <summary>The countdown to the end of the rent; null without an end.</summary>
    public TimeEvent? m_UnlockTimeEvent { get; private set; }

    public int m_UnlockRestTime => m_UnlockTimeEvent?.m_Time ?? 0;

    /// <summary>Opens the queue for some seconds, or for good.</summary>
    public void UnlockItem(int restTime)
    {
        EndRent();
        m_Islocked = false;
        if (restTime < 1) return;
        m_UnlockTimeEvent = TimeEventManager.Instance.CreateTimeEvent(restTime);
        m_UnlockTimeEvent.AddAction(0, ComDef.EMCityEventType.OnQueueUnlockFinish, m_ID);
    }

    /// <summary>Closes the queue for new jobs; the one that runs in it goes on.</summary>
    public void LockItem()
    {
        EndRent();
        m_Islocked = true;
    }

    private void EndRent()
    {
        if (m_UnlockTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_UnlockTimeEvent.m_Key);
        m_UnlockTimeEvent = null;
    }
}

/// <summary>The city's builders.</summary>
public sealed class QueueDataMgr
{
    private List<BuildingQueue> _records = [];

    public List<QueueData> m_QueueDataList { get; } = [];

    public EMConstructionQueueState GetQueueState =>
        GetAvailableQueueItem() != null ? EMConstructionQueueState.HasEmpty
        : m_QueueDataList.Any(queue => queue.m_Islocked) ? EMConstructionQueueState.NoEmptyHasLocked
        : EMConstructionQueueState.NoEmptyNoLocked;

    /// <summary>Makes the queues of the table and opens those that the server reports as open.</summary>
    public void InitQueue(List<BuildingQueue> records)
    {
        long now = EngineUtil.GetServerTime();
        _records = records;
        foreach (CityBuildingQueueConfig row in ConfigDataMgr.Instance.CityBuildingQueueConfigs.Value?.Values ?? [])
        {
            var queue = new QueueData(row);
            m_QueueDataList.Add(queue);
            BuildingQueue? record = records.Find(r => r.queueId == row.ID);
            if (record == null || !queue.m_Islocked) continue;
            int rest = (int)(record.validityTime - now);
            // For the builder of the VIP level a time that has passed is no end.
            bool stays = row.Type == CityRules.VipBuilder || (record.validityTime < 1 && row.UnlockTime < 1);
            if (rest > 0 || stays) queue.UnlockItem(rest);
        }
    }

    public QueueData? GetAvailableQueueItem() => m_QueueDataList.Find(queue => !queue.m_IsUsing && !queue.m_Islocked);

    /// <summary>
    /// Gives a building's job a builder: the one who worked on it before the start, even if he takes no new jobs, else a free
    /// one; null if there is none.
    /// </summary>
    public QueueData? AddToQueue(BuildingData building, bool isRestored = false)
    {
        int known = isRestored ? _records.Find(record => record.instanceId == building.m_InstanceID)?.queueId ?? 0 : 0;
        QueueData? queue = GetQueueItemByID(known) is { m_IsUsing: false } before ? before : GetAvailableQueueItem();
        if (queue != null) queue.m_Building = building;
        return queue;
    }

    /// <summary>Frees the builder of a building; null if it had none.</summary>
    public QueueData? RemoveFromQueue(BuildingData building)
    {
        QueueData? queue = GetQueueDataByBuildingInstanceID(building.m_InstanceID);
        if (queue != null) queue.m_Building = null;
        return queue;
    }

    /// <param name="instanceId">-1 for one who is idle.</param>
    public QueueData? GetQueueDataByBuildingInstanceID(int instanceId) =>
        m_QueueDataList.Find(queue => (queue.m_Building?.m_InstanceID ?? -1) == instanceId);

    public QueueData? GetQueueItemByID(int id) => m_QueueDataList.Find(queue => queue.m_ID == id);

    public List<QueueData> GetUsingQueueItemList() => m_QueueDataList.FindAll(queue => queue.m_IsUsing);

    public QueueData? GetVIPUnlockQueueData() => m_QueueDataList.Find(queue => queue.m_Config.Type == CityRules.VipBuilder);
}
