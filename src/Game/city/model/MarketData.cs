namespace VelkGame;

/// <summary>The market, where food and ore are exchanged up to a daily amount.</summary>
public sealed class MarketData : BuildingData
{
    /// <summary>How much is given for one received.</summary>
    public float m_MarketExchangeRate => CityRules.GetExchangeRate(ConfigDataMgr.Instance);

    /// <summary>The step in which is received.</summary>
    public int m_MarketExchangeUnit => CityRules.GetExchangeUnit(ConfigDataMgr.Instance);

    /// <summary>The most that may be received in a day.</summary>
    public long m_DailyExchangeLimit { get; private set; }

    /// <summary>What was received today.</summary>
    public long m_DailyExchangeNum { get; private set; }

    /// <summary>The countdown to the next day.</summary>
    public TimeEvent? m_ColdDownTimeEvent { get; private set; }

    public override List<FunctionBtnData> GetFunctionBtnData() =>
        [.. base.GetFunctionBtnData(), new(EMFunctionBtnType.MarketExchange)];

    /// <summary>Begins the market's day, or takes it up where the player left it.</summary>
    public void StartDay(long received)
    {
        SetExchangeNum(received);
        SetColdDown(CityRules.GetSecondsToMarketReset(TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime())));
    }

    public void SetExchangeNum(long received) => m_DailyExchangeNum = received;

    /// <summary>Counts down to the end of the market's day.</summary>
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
