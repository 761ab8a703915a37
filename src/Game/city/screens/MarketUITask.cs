using UIPrefab;
using static VelkGame.EMResourcesType;

namespace VelkGame;

/// <summary>The market, where players exchange ore and food, up to a daily limit.</summary>
[Screen(ComDef.MarketUITask)]
public sealed class MarketUITask(string name) : CityScreen<UI_Canvas_Market>(name)
{
    private EMResourcesType _from, _to;
    private long _shownExchangeNum;
    private TimeEvent? _untilReset;

    private static MarketData? Market => City.m_MarketData;

    /// <summary>Amount to buy, as set with the slider.</summary>
    private int SelectedAmount => (int)panel.m_sliderNum.Value * (Market?.m_MarketExchangeUnit ?? 0);

    protected override void OnGameObjectCreate()
    {
        panel.m_btnClose.Clicked.Set(Close);
        panel.m_togMineFood.Clicked.Set(() => SetDirection(from: Mineral, to: Foodstuff));
        panel.m_togFoodMine.Clicked.Set(() => SetDirection(from: Foodstuff, to: Mineral));
        panel.m_sliderNum.Changed.Add(_ =>
        {
            ShowAmounts();
            panel.m_weigh.Play();
        });
        SetUpRequestButton(panel.m_btnConfirm, () =>
        {
            if (SelectedAmount > 0)
                Model.OnClickMarkerExchange([new IntIntInt((int)_from, (int)_to, SelectedAmount)]);
        });
        // The locked button explains why the player can't exchange anything, or asks them to choose an amount.
        panel.m_BtnLock.Clicked.Set(() =>
            TipsUtil.OpenTips(panel.m_txtTips.Visible ? panel.m_txtTips.Text : Texts.CityChooseAmount));
        base.OnGameObjectCreate();
    }

    protected override void StartUpdateView()
    {
        // Preselect ore if the player was sent here to get it.
        bool needsOre = GetStructParam<int>("Open") == (int)Mineral;
        if (needsOre)
            SetDirection(from: Foodstuff, to: Mineral);
        else
            SetDirection(from: Mineral, to: Foodstuff);
        Refresh();
    }

    public override void Refresh()
    {
        if (Market is not { } market) return;

        // After an exchange, keep the selected resources but reset the amount.
        if (market.m_DailyExchangeNum != _shownExchangeNum)
            panel.m_sliderNum.Value = 0;
        _shownExchangeNum = market.m_DailyExchangeNum;
        UpdateLimit();

        bool isLimitReached = _shownExchangeNum >= market.m_DailyExchangeLimit;
        string color = isLimitReached ? "#E84955FF" : "#FFFFFFFF";
        panel.m_txtLimit.Text = Localize(Texts.ExchangedToday)
            + $"    [color={color}]{_shownExchangeNum}[/color]/{market.m_DailyExchangeLimit}";
        panel.m_txtRuleInfo.Text = Localize(Texts.ExchangeRate, $"{market.m_MarketExchangeRate}:1");
        ShowCountdown();
    }

    /// <summary>
    /// Shows the time until the daily limit is reset, and keeps it up to date. The market starts a new countdown every day.
    /// </summary>
    private void ShowCountdown()
    {
        if (Market?.m_ColdDownTimeEvent is not { } untilReset || untilReset == _untilReset) return;

        _untilReset = untilReset;
        untilReset.AddUpdateAction(ShowResetTime, panel.Scope);
        ShowResetTime(untilReset.m_Time);
    }

    private void ShowResetTime(int seconds) => panel.m_txtResetTime.Text = Localize(Texts.ResetsIn, Duration.Full(seconds));

    private void SetDirection(EMResourcesType from, EMResourcesType to)
    {
        _from = from;
        _to = to;

        bool givesOre = from == Mineral;
        panel.m_togMineFood.Selected = givesOre;
        panel.m_togMineFood_HightLight.Visible = givesOre;
        panel.m_togFoodMine.Selected = !givesOre;
        panel.m_togFoodMine_HightLight.Visible = !givesOre;
        panel.m_imgFromResources.Icon = ConfigDataMgr.Instance.GetItemIconByID((int)from) ?? "";
        panel.m_imgToResources.Icon = ConfigDataMgr.Instance.GetItemIconByID((int)to) ?? "";
        panel.m_sliderNum.Value = 0;
        UpdateLimit();
    }

    /// <summary>Limits the slider to what the player can pay and store, and to what's left of the daily limit.</summary>
    private void UpdateLimit()
    {
        if (Market is not { } market || City.m_WarehouseData is not { } warehouse) return;

        int unit = Math.Max(market.m_MarketExchangeUnit, 1);
        int unitPrice = Math.Max(CityRules.GetExchangePrice(ConfigDataMgr.Instance, unit), 1);
        long affordableUnits = GetBalance(_from) / unitPrice;
        long storableUnits = (warehouse.GetTotalLimitByType(_to) - GetBalance(_to)) / unit;
        long allowedUnits = (market.m_DailyExchangeLimit - market.m_DailyExchangeNum) / unit;
        int maxUnits = (int)Math.Max(0, Math.Min(Math.Min(affordableUnits, storableUnits), allowedUnits));

        panel.m_txtTips.Visible = maxUnits == 0;
        panel.m_txtTips.Text = GetLimitReason(affordableUnits, allowedUnits);
        panel.m_sliderNum.Enabled = maxUnits > 0;
        // Even a disabled slider needs a range.
        panel.m_sliderNum.Max = Math.Max(maxUnits, 1);
        panel.m_sliderNum.Value = Math.Clamp(panel.m_sliderNum.Value, 0, maxUnits);
        ShowAmounts();
    }

    /// <summary>Returns why the player can't buy anything.</summary>
    private static string GetLimitReason(long affordableUnits, long allowedUnits)
    {
        if (allowedUnits < 1) return Texts.ExchangeLimitReached;
        return affordableUnits < 1 ? Texts.NotEnoughToExchange : Texts.StorageFull;
    }

    private void ShowAmounts()
    {
        int price = CityRules.GetExchangePrice(ConfigDataMgr.Instance, SelectedAmount);
        panel.m_txtFromNum.PlainText = price < 1 ? "0" : "-" + CityUtil.GetFixedResourcesNum(price);
        panel.m_txtToNum.PlainText = SelectedAmount < 1 ? "0" : "+" + CityUtil.GetFixedResourcesNum(SelectedAmount);
        panel.m_btnConfirm.Visible = SelectedAmount >= 1;
        panel.m_BtnLock.Visible = SelectedAmount < 1;
    }

    private static long GetBalance(EMResourcesType type) => PlayerContext.Instance.GetCurrencyNumById((int)type);
}
