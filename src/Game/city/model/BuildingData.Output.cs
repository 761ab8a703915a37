namespace VelkGame;

public partial class BuildingData
{
    private TimeEvent? _collectTimeEvent;

    /// <summary>Output per second at the current level, without bonuses.</summary>
    public float m_ProducePerSecond { get; private set; }

    /// <summary>
    /// The most that the building can hold until it's collected. A house also raises the city's population limit by this number.
    /// </summary>
    public int m_CurrContainment { get; private set; }

    /// <summary>Additional output during a boost, in units of 0.01%.</summary>
    public float m_IncreaseProduceRate { get; private set; }

    public TimeEvent? m_IncreaseTimeEvent { get; private set; }

    public long m_IncreaseRestTime => m_IncreaseTimeEvent?.m_Time ?? 0;

    /// <summary>Whether there's something to collect.</summary>
    public bool m_CanCollect { get; set; }

    public float m_ProducePerSecondIncrease => IncreaseOf(m_ProducePerSecond);

    public int m_CurrContainmentIncrease => ContainmentIncreaseOf(m_CurrContainment);

    /// <summary>Returns by how much technologies, the VIP level and a boost increase an output.</summary>
    public float IncreaseOf(float output) =>
        output * (City.Bonuses.GetOutputBonus(m_BuildingType) * 10000
            + (m_IncreaseRestTime > 0 ? m_IncreaseProduceRate : 0)) / 10000;

    public int ContainmentIncreaseOf(int containment) =>
        (int)MathF.Floor(City.Bonuses.GetCapacityBonus(m_BuildingType) * containment);

    private bool HasBoost => m_BuildingType is EMBuildingType.Farmland or EMBuildingType.Sawmill or EMBuildingType.Mine;

    private bool Collects => m_BuildingType is EMBuildingType.Farmland or EMBuildingType.Mine or EMBuildingType.Citizenhouse;

    private int CollectInterval => (int)(m_BuildingType == EMBuildingType.Citizenhouse
        ? ComDef.CitizenHouseCollectTime
        : ComDef.ResourcesBuildingCollectTime);

    /// <summary>Key under which the time of the last collection is stored on this computer.</summary>
    private string CollectedKey => $"resCollect{m_InstanceID}";

    public void StartIncrease(int seconds)
    {
        if (m_IncreaseTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_IncreaseTimeEvent.m_Key);
        m_IncreaseTimeEvent = TimeEventManager.Instance.CreateTimeEvent(seconds);
        m_IncreaseTimeEvent.AddAction(0, ComDef.EMCityEventType.OnIncreaseFinish, m_InstanceID);
    }

    /// <summary>Saves the time of the collection, and starts the countdown to the next one.</summary>
    public void CollectResources()
    {
        App.Current.Store.SetInt(CollectedKey, (int)EngineUtil.GetServerTime());
        InitCollectTime();
    }

    private void InitCollectTime()
    {
        StopCollectTime();
        m_CanCollect = false;
        if (!Collects || m_Level < 1) return;
        int now = (int)EngineUtil.GetServerTime();
        // This computer has no time for the building, or its clock has been set back.
        if (App.Current.Store.GetInt(CollectedKey, int.MaxValue) > now) App.Current.Store.SetInt(CollectedKey, now);
        int rest = CollectInterval - (now - App.Current.Store.GetInt(CollectedKey));
        m_CanCollect = rest <= 0;
        if (m_CanCollect) return;
        _collectTimeEvent = TimeEventManager.Instance.CreateTimeEvent(rest);
        _collectTimeEvent.AddAction(0, ComDef.EMCityEventType.OnCanCollectResources, m_InstanceID);
    }

    private void StopCollectTime()
    {
        if (_collectTimeEvent != null) TimeEventManager.Instance.RemoveEvent(_collectTimeEvent.m_Key);
        _collectTimeEvent = null;
    }

    private void ReadOutput()
    {
        if (m_CurrLevelConfig is not { } row || !CityRules.IsResourceBuilding(m_BuildingType)) return;
        IntInt output = CityUtil.GetFirstIntInt(row.Efficacy);
        m_ProducePerSecond = output.m_Key;
        m_CurrContainment = output.m_Value;
        m_IncreaseProduceRate = CityUtil.GetFirstIntInt(row.DoubleEffect).m_Value;
    }
}
