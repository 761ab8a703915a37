namespace VelkGame;

/// <summary>The market, where players can exchange food and ore, up to a daily limit.</summary>
public sealed class MarketData : BuildingData
{
    /// <summary>Amount of one resource that the player pays for one unit of the other.</summary>
    public float m_MarketExchangeRate => CityRules.GetExchangeRate(ConfigDataMgr.Instance);

    /// <summary>The player can only buy multiples of this amount.</summary>
    public int m_MarketExchangeUnit => CityRules.GetExchangeUnit(ConfigDataMgr.Instance);

    /// <summary>Maximum amount that the player can buy per day.</summary>
    public long m_DailyExchangeLimit { get; private set; }

    /// <summary>Amount that the player has bought today.</summary>
    public long m_DailyExchangeNum { get; private set; }

    /// <summary>Countdown to the daily reset.</summary>
    public TimeEvent? m_ColdDownTimeEvent { get; private set; }

    public override List<FunctionBtnData> GetFunctionBtnData() =>
        [.. base.GetFunctionBtnData(), new(EMFunctionBtnType.MarketExchange)];

    /// <summary>Sets the amount bought today, and starts the countdown to the next reset.</summary>
    public void StartDay(long received)
    {
        SetExchangeNum(received);
        SetColdDown(CityRules.GetSecondsToMarketReset(TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime())));
    }

    public void SetExchangeNum(long received) => m_DailyExchangeNum = received;

    /// <summary>Starts the countdown to the daily reset.</summary>
    public void SetColdDown(int seconds)
    {
        if (m_ColdDownTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_ColdDownTimeEvent.m_Key);
        m_ColdDownTimeEvent = TimeEventManager.Instance.CreateTimeEvent(seconds);
        m_ColdDownTimeEvent.AddAction(0, ComDef.EMCityEventType.OnMarketColdDownFinish, m_InstanceID);
    }

    protected override void OnLevelUpdate()
    {
        base.OnLevelUpdate();
        if (CityUtil.GetInt(m_CurrLevelConfig?.Efficacy) is [int limit, ..]) m_DailyExchangeLimit = limit;
    }
}
