namespace VelkGame;

public partial class BuildingData
{
    private TimeEvent? _collectTimeEvent;

    /// <summary>Base output per second at the present level.</summary>
    public float m_ProducePerSecond { get; private set; }

    /// <summary>
    /// What the building holds at most until it is collected; for a citizen house also the people it adds to the city.
    /// </summary>
    public int m_CurrContainment { get; private set; }

    /// <summary>What a boost adds to the output, in ten-thousandths.</summary>
    public float m_IncreaseProduceRate { get; private set; }

    public TimeEvent? m_IncreaseTimeEvent { get; private set; }

    public long m_IncreaseRestTime => m_IncreaseTimeEvent?.m_Time ?? 0;

    /// <summary>The building has something to collect.</summary>
    public bool m_CanCollect { get; set; }

    public float m_ProducePerSecondIncrease => IncreaseOf(m_ProducePerSecond);

    public int m_CurrContainmentIncrease => ContainmentIncreaseOf(m_CurrContainment);

    /// <summary>What technologies, VIP level and a running boost add to an output.</summary>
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

    /// <summary>When the building was collected last, kept on this machine.</summary>
    private string CollectedKey => $"resCollect{m_InstanceID}";

    public void StartIncrease(int seconds)
    {
        if (m_IncreaseTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_IncreaseTimeEvent.m_Key);
        m_IncreaseTimeEvent = TimeEventManager.Instance.CreateTimeEvent(seconds);
        m_IncreaseTimeEvent.AddAction(0, ComDef.EMCityEventType.OnIncreaseFinish, m_InstanceID);
    }

    /// <summary>Notes that the building was emptied and waits for the next time.</summary>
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
        // It is new here, or the clock was set back.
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
