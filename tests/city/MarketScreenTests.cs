/*
 * Opens the market screen of a running city and trades through its controls, then compares the
 * texts, the daily count and the player's balances. The base class starts the game and adds the
 * scene before this constructor runs, so the amounts can be set and the market opened right away.
 * One step of the slider stands for 100 units received and 200 paid, and the daily count grows by
 * the units received.
 */
using Common;
using UIPrefab;

namespace VelkGame.Tests;

/// <summary>Tests the market, where players exchange ore and food.</summary>
[Collection("Game")]
public sealed class MarketScreenTests : CityScreens
{
    private const int Owned = 20_000;

    private readonly UI_Canvas_Market _screen;

    public MarketScreenTests()
    {
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, Owned);
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_ORE, Owned);
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.MarketExchange, Market);
        _screen = Panel<UI_Canvas_Market>(ComDef.MarketUITask);
    }

    private static MarketData Market => City.m_MarketData!;

    [Fact]
    public void Food_can_be_exchanged_for_ore()
    {
        _screen.m_togFoodMine.Press();
        Assert.Equal("Exchange rate 2:1", _screen.m_txtRuleInfo.Text);
        // With the slider at zero the lock covers the exchange, and choosing an amount removes it.
        Assert.True(_screen.m_BtnLock.Visible);
        SetSlider(3);
        Assert.Equal(("-600", "+300"), (_screen.m_txtFromNum.Text, _screen.m_txtToNum.Text));
        Assert.False(_screen.m_BtnLock.Visible);

        int[] balances = Balances;
        _screen.m_btnConfirm.Press();
        WaitUntil(() => Market.m_DailyExchangeNum == 300);
        // Positive numbers are spent and negative ones gained: three steps cost 600 food and bring
        // 300 ore.
        Assert.Equal("Food 600, Ore -300, ", DescribeSpending(balances));
    }

    [Fact]
    public void Ore_can_be_exchanged_for_food()
    {
        _screen.m_togMineFood.Press();
        SetSlider(1);
        int[] balances = Balances;
        _screen.m_btnConfirm.Press();
        // Counts the 100 food received, not the 200 ore paid.
        WaitUntil(() => Market.m_DailyExchangeNum == 100);
        Assert.Equal("Food -100, Ore 200, ", DescribeSpending(balances));
    }

    [Fact]
    public void Market_keeps_the_selected_resources_after_an_exchange()
    {
        _screen.m_togFoodMine.Press();
        SetSlider(3);
        _screen.m_btnConfirm.Press();
        WaitUntil(() => Market.m_DailyExchangeNum > 0);
        Game.App.Step();
        Assert.True(_screen.m_togFoodMine.Selected);
        // The slider returns to zero, while the chosen direction stays.
        Assert.Equal(0, _screen.m_sliderNum.Value);
        Assert.Contains($"]300[/color]/{Market.m_DailyExchangeLimit}", _screen.m_txtLimit.Text);
    }

    [Fact]
    public void Exchange_during_the_last_second_of_the_markets_upgrade_is_counted_correctly()
    {
        Model.OnClickUpgradeBuilding(Market);
        WaitUntil(() => Market.Job != null);
        // The server finishes the upgrade slightly earlier than the client.
        AdvanceTime(Market.Job!.SecondsLeft - 3);
        // Waits for the last second, so that the exchange and the end of the upgrade fall
        // together.
        WaitUntil(() => Market.Job.SecondsLeft == 1);

        _screen.m_togFoodMine.Press();
        SetSlider(1);
        _screen.m_btnConfirm.Press();
        WaitUntil(() => Market.Job == null);
        Game.App.Step(1);
        // The 100 units must still be counted after the upgrade has replaced the market's state.
        Assert.Contains($"]100[/color]/{Market.m_DailyExchangeLimit}", _screen.m_txtLimit.Text);
    }

    [Fact]
    public void Market_exchange_is_limited_by_free_storage_and_the_daily_limit()
    {
        _screen.m_togFoodMine.Press();
        // Ore is what the player receives here, so the free space for ore sets the limit.
        long freeStorage = City.m_WarehouseData!.GetTotalLimitByType(EMResourcesType.Mineral) - Owned;
        Assert.Equal(Math.Min(freeStorage, Market.m_DailyExchangeLimit) / 100, (long)_screen.m_sliderNum.Max);
    }

    [Fact]
    public void Market_exchange_is_limited_by_what_the_player_can_pay()
    {
        _screen.m_togFoodMine.Press();
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 500);
        Game.App.Step(1);
        // One step costs 200 food, so 500 food allow two steps and 100 food none.
        Assert.Equal(2, _screen.m_sliderNum.Max);

        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 100);
        Game.App.Step();
        _screen.m_BtnLock.Press();
        Game.App.Step(0.5);
        Assert.Equal("You do not have enough to exchange.", MainScreenGame.Tip);
    }

    [Fact]
    public void Market_is_locked_until_the_next_day_after_reaching_the_daily_limit()
    {
        // Sets the count on the client only, which is enough for the screen to lock.
        Market.SetExchangeNum(Market.m_DailyExchangeLimit);
        _screen.m_togFoodMine.Press();
        Assert.True(_screen.m_BtnLock.Visible);
        Assert.Equal("You have reached today's exchange limit.", _screen.m_txtTips.Text);
        Game.App.Step(2);
        Assert.StartsWith("Resets in 13h 59m", _screen.m_txtResetTime.Text);
    }

    private void SetSlider(int value)
    {
        // Raises the event by hand after setting the value, so that the screen recalculates its
        // amounts as it does when a player drags the slider.
        _screen.m_sliderNum.Value = value;
        _screen.m_sliderNum.Changed.Raise(_screen.m_sliderNum);
    }
}
