namespace VelkGame;

public partial class BuildingData
{
    private TimeEvent? _collectCountdown;

    /// <summary>Output per second at the current level, without bonuses.</summary>
    public float m_ProducePerSecond { get; private set; }

    /// <summary>
    /// Maximum amount that the building stores until the player collects it, without the bonus from research. Houses also raise
    /// the city's population limit by this amount and the bonus.
    /// </summary>
    public int m_CurrContainment { get; private set; }

    /// <summary>Additional output during a boost, in units of 0.01%.</summary>
    public float m_IncreaseProduceRate { get; private set; }

    public TimeEvent? m_IncreaseTimeEvent { get; private set; }

    public long m_IncreaseRestTime => m_IncreaseTimeEvent?.m_Time ?? 0;

    /// <summary>Whether the player can collect the building's resources.</summary>
    public bool m_CanCollect { get; set; }

    public float m_ProducePerSecondIncrease => GetOutputIncrease(m_ProducePerSecond);

    public int m_CurrContainmentIncrease => GetCapacityIncrease(m_CurrContainment);

    /// <summary>Returns how much technologies, the VIP level and a current boost add to the given output.</summary>
    public float GetOutputIncrease(float output)
    {
        float permanentBonus = City.Bonuses.GetOutputBonus(m_BuildingType) * CityRules.BoostUnit;
        float boost = m_IncreaseRestTime > 0 ? m_IncreaseProduceRate : 0;
        return output * (permanentBonus + boost) / CityRules.BoostUnit;
    }

    public int GetCapacityIncrease(int containment) =>
        CityRules.GetCapacityIncrease(containment, m_BuildingType, City.Bonuses);

    private bool CanBeBoosted => m_BuildingType is EMBuildingType.Farmland or EMBuildingType.Sawmill or EMBuildingType.Mine;

    private bool IsCollectable => m_BuildingType is EMBuildingType.Farmland or EMBuildingType.Mine or EMBuildingType.Citizenhouse;

    private int CollectInterval => (int)(m_BuildingType == EMBuildingType.Citizenhouse
        ? ComDef.CitizenHouseCollectTime
        : ComDef.ResourcesBuildingCollectTime);

    /// <summary>Key under which the time of the last collection is stored on this computer.</summary>
    private string LastCollectionKey => $"resCollect{m_InstanceID}";

    public void StartIncrease(int seconds)
    {
        if (m_IncreaseTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_IncreaseTimeEvent.m_Key);
        m_IncreaseTimeEvent = TimeEventManager.Instance.CreateTimeEvent(seconds);
        m_IncreaseTimeEvent.AddAction(0, ComDef.EMCityEventType.OnIncreaseFinish, m_InstanceID);
    }

    /// <summary>Saves the time of the collection, and starts the countdown to the next one.</summary>
    public void CollectResources()
    {
        App.Current.Store.SetInt(LastCollectionKey, (int)EngineUtil.GetServerTime());
        InitCollectTime();
    }

    /// <summary>Starts the countdown until the player can collect the building's resources again.</summary>
    private void InitCollectTime()
    {
        StopCollectCountdown();
        m_CanCollect = false;
        if (!IsCollectable || m_Level < 1) return;

        int now = (int)EngineUtil.GetServerTime();
        int lastCollection = App.Current.Store.GetInt(LastCollectionKey, int.MaxValue);
        if (lastCollection > now)
        {
            // The time of the last collection isn't known, or the computer's clock has been set back since then.
            lastCollection = now;
            App.Current.Store.SetInt(LastCollectionKey, now);
        }

        int secondsLeft = CollectInterval - (now - lastCollection);
        m_CanCollect = secondsLeft <= 0;
        if (m_CanCollect) return;

        _collectCountdown = TimeEventManager.Instance.CreateTimeEvent(secondsLeft);
        _collectCountdown.AddAction(0, ComDef.EMCityEventType.OnCanCollectResources, m_InstanceID);
    }

    private void StopCollectCountdown()
    {
        if (_collectCountdown != null) TimeEventManager.Instance.RemoveEvent(_collectCountdown.m_Key);
        _collectCountdown = null;
    }

    private void UpdateOutput()
    {
        if (m_CurrLevelConfig is not { } row || !CityRules.IsResourceBuilding(m_BuildingType)) return;

        IntInt output = CityUtil.GetFirstIntInt(row.Efficacy);
        m_ProducePerSecond = output.m_Key;
        m_CurrContainment = output.m_Value;
        m_IncreaseProduceRate = CityUtil.GetFirstIntInt(row.DoubleEffect).m_Value;
    }
}
