using Common;

namespace VelkGame;

/// <summary>
/// A builder. Each construction, upgrade or removal needs one. Some builders have to be hired or come with the VIP level.
/// </summary>
public sealed class QueueData(CityBuildingQueueConfig config)
{
    /// <summary>The time to pass to <see cref="UnlockItem"/> for a builder who never leaves.</summary>
    public const int Forever = 0;
    public CityBuildingQueueConfig m_Config { get; } = config;
    public int m_ID => m_Config.ID;
    public bool m_Islocked { get; private set; } = config.Type != CityRules.PermanentBuilder;

    /// <summary>The building that the builder is working on; null if idle.</summary>
    public BuildingData? m_Building { get; set; }

    public bool m_IsUsing => m_Building != null;
    public string m_Name => m_Building?.m_BuildingName ?? "";

    /// <summary>Countdown until a hired builder leaves; null if there's no time limit.</summary>
    public TimeEvent? m_UnlockTimeEvent { get; private set; }

    public int m_UnlockRestTime => m_UnlockTimeEvent?.m_Time ?? 0;

    /// <summary>Makes the builder available for a number of seconds, or <see cref="Forever"/>.</summary>
    public void UnlockItem(int restTime)
    {
        StopRentalCountdown();
        m_Islocked = false;
        if (restTime <= Forever) return;

        m_UnlockTimeEvent = TimeEventManager.Instance.CreateTimeEvent(restTime);
        m_UnlockTimeEvent.AddAction(0, ComDef.EMCityEventType.OnQueueUnlockFinish, m_ID);
    }

    /// <summary>Makes the builder unavailable for new jobs. A job in progress continues.</summary>
    public void LockItem()
    {
        StopRentalCountdown();
        m_Islocked = true;
    }

    private void StopRentalCountdown()
    {
        if (m_UnlockTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_UnlockTimeEvent.m_Key);
        m_UnlockTimeEvent = null;
    }
}

/// <summary>All builders of the city, including locked ones.</summary>
public sealed class QueueDataMgr
{
    private List<BuildingQueue> _records = [];

    public List<QueueData> m_QueueDataList { get; } = [];

    public EMConstructionQueueState GetQueueState
    {
        get
        {
            if (GetAvailableQueueItem() != null) return EMConstructionQueueState.HasEmpty;

            bool hasLocked = m_QueueDataList.Exists(builder => builder.m_Islocked);
            return hasLocked ? EMConstructionQueueState.NoEmptyHasLocked : EMConstructionQueueState.NoEmptyNoLocked;
        }
    }

    /// <summary>
    /// Creates the city's builders. Some are always available. The others are locked until the player has hired them or reached
    /// a certain VIP level.
    /// </summary>
    /// <param name="records">The server's list of builders that the player has unlocked at some time.</param>
    public void InitQueue(List<BuildingQueue> records)
    {
        _records = records;
        foreach (CityBuildingQueueConfig row in ConfigDataMgr.Instance.CityBuildingQueueConfigs.Value?.Values ?? [])
        {
            var builder = new QueueData(row);
            m_QueueDataList.Add(builder);

            BuildingQueue? record = records.Find(other => other.queueId == row.ID);
            if (builder.m_Islocked && record != null)
                UnlockIfStillAvailable(builder, record);
        }
    }

    /// <summary>Unlocks a hired builder, unless the rental period is over.</summary>
    private static void UnlockIfStillAvailable(QueueData builder, BuildingQueue record)
    {
        int secondsLeft = (int)(record.validityTime - EngineUtil.GetServerTime());
        if (secondsLeft > 0)
            builder.UnlockItem(secondsLeft);
        else if (StaysForever(builder.m_Config, record))
            builder.UnlockItem(QueueData.Forever);
    }

    /// <summary>Returns whether a builder stays without a time limit after being unlocked.</summary>
    private static bool StaysForever(CityBuildingQueueConfig row, BuildingQueue record)
    {
        // The VIP builder stays even if the server lists an end time that has passed.
        if (row.Type == CityRules.VipBuilder) return true;

        bool hasTimeLimit = record.validityTime >= 1 || row.UnlockTime >= 1;
        return !hasTimeLimit;
    }

    public QueueData? GetAvailableQueueItem() => m_QueueDataList.Find(queue => !queue.m_IsUsing && !queue.m_Islocked);

    /// <summary>
    /// Assigns a builder to a building's job, and returns the builder or null if none is free. A restored job keeps its builder,
    /// even if that builder can't take new jobs.
    /// </summary>
    public QueueData? AddToQueue(BuildingData building, bool isRestored = false)
    {
        QueueData? builder = isRestored ? FindPreviousBuilder(building) : null;
        builder ??= GetAvailableQueueItem();
        if (builder != null) builder.m_Building = building;
        return builder;
    }

    /// <summary>Frees a building's builder, and returns the builder or null if there was none.</summary>
    public QueueData? RemoveFromQueue(BuildingData building)
    {
        QueueData? builder = GetQueueDataByBuildingInstanceID(building.m_InstanceID);
        if (builder != null) builder.m_Building = null;
        return builder;
    }

    /// <param name="instanceId">ID of the building, or -1 to find an idle builder.</param>
    public QueueData? GetQueueDataByBuildingInstanceID(int instanceId) =>
        m_QueueDataList.Find(queue => (queue.m_Building?.m_InstanceID ?? -1) == instanceId);

    public QueueData? GetQueueItemByID(int id) => m_QueueDataList.Find(queue => queue.m_ID == id);

    public List<QueueData> GetUsingQueueItemList() => m_QueueDataList.FindAll(queue => queue.m_IsUsing);

    public QueueData? GetVIPUnlockQueueData() => m_QueueDataList.Find(queue => queue.m_Config.Type == CityRules.VipBuilder);

    /// <summary>Finds the builder who was already working on a building at login.</summary>
    private QueueData? FindPreviousBuilder(BuildingData building)
    {
        BuildingQueue? record = _records.Find(other => other.instanceId == building.m_InstanceID);
        if (record == null) return null;

        QueueData? builder = GetQueueItemByID(record.queueId);
        return builder is { m_IsUsing: false } ? builder : null;
    }
}
