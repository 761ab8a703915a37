/*
 * Plays out production in a running game: a test places a building, reads the output its screen
 * promises, advances the clock and compares that promise with the change in the player's balance.
 * Collect does the harvesting; it presses the bubble, waits until the building has nothing left
 * and returns the gain. Two tests leave no room for the harvest and expect a refusal, and the
 * market test applies the storage limit to buying. Balances are captured before the action that
 * changes them.
 */
using Common;
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Tests what farms and houses produce, and what the market sells.</summary>
[Collection("Game")]
public sealed class CityOutputTests : CityScreens
{
    private const CURRENCY_TYPE Food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD;
    private const CURRENCY_TYPE Ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE;
    private const CURRENCY_TYPE People = CURRENCY_TYPE.CURRENCY_TYPE_POPULACE;
    private const int TenMinutes = 600;

    [Fact]
    public void Farm_produces_as_much_per_second_as_its_screen_shows()
    {
        BuildingData farm = AddBuilding(Farmland, level: 19);
        int output = ReadValues(farm)[0];
        AdvanceTime(TenMinutes);
        // The harvest divided by 600 seconds gives the rate. Rounding absorbs the few extra
        // seconds that game steps add: at 30 per second, 3 more seconds shift the result by just
        // 0.15.
        Assert.Equal(output, Math.Round((double)Collect(farm, Food) / TenMinutes));
    }

    [Fact]
    public void Boost_increases_the_output_of_a_farm_for_four_hours()
    {
        BuildingData farm = AddBuilding(Farmland, level: 19);
        int output = ReadValues(farm)[0];
        Assert.Equal("Info, Upgrade, Boost", Select(farm));
        PressButton("Boost");
        int[] balances = Balances;
        Confirm(
            "Boost the output by 19 per second for 4h? Collect often, because a full building stops producing.\n"
            + "The price is 24 diamonds.");
        WaitUntil(() => farm.m_IncreaseRestTime > 0);
        Assert.Equal("Diamonds 24, ", DescribeSpending(balances));

        Assert.Equal("Info, Upgrade, Boosted", Select(farm));
        Assert.StartsWith("3h 59m", RingButtons.Last().m_Amount.Text);
        PressButton("Boosted");
        Game.App.Step(0.5);
        Assert.Equal("Again in 3h 59m", MainScreenGame.Tip);

        AdvanceTime(TenMinutes);
        Assert.Equal(output + 19, Math.Round((double)Collect(farm, Food) / TenMinutes));
        // Ten minutes have passed already, so these four hours end after the boost does.
        AdvanceTime(4 * 3600);
        Assert.Equal("Info, Upgrade, Boost", Select(farm));
    }

    [Fact]
    public void Tapping_a_farm_collects_its_food()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        AdvanceTime(TenMinutes);
        Assert.True(farm.m_CanCollect);
        // Select taps the field itself, not the bubble above it, and that tap alone must bring in
        // the harvest.
        Select(farm);
        WaitUntil(() => !farm.m_CanCollect);
    }

    [Fact]
    public void Food_cannot_be_collected_while_the_warehouse_is_full()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        SetAmount(Food, (int)City.m_WarehouseData!.GetTotalLimitByType(Food));
        AdvanceTime(TenMinutes);
        ((Button)GetBubble(farm, "Collect")).Press();
        Game.App.Step(1);
        Assert.Equal("Your storage is full.", MainScreenGame.Tip);
        Assert.True(farm.m_CanCollect);
    }

    [Fact]
    public void House_adds_as_many_people_as_its_screen_shows()
    {
        BuildingData house = AddBuilding(Citizenhouse, level: 5);
        int people = ReadValues(house)[1];
        SetAmount(People, 0);
        AdvanceTime(TenMinutes);
        Assert.False(GetBubble(house, "Collect").Visible);

        // The house pays nothing at 600 seconds and one full batch later: although the wait is now
        // 600 seconds longer than the collect time, the amount equals the single number on the
        // screen.
        AdvanceTime((int)CityRules.CitizenHouseCollectTime);
        Assert.Equal(people, Collect(house, People));
    }

    [Fact]
    public void People_cannot_be_collected_while_the_city_has_no_room()
    {
        BuildingData house = AddBuilding(Citizenhouse, level: 5);
        // The city can hold 30 people without houses. This house has room for 60, and research adds 5%.
        Assert.Equal(93, City.m_WarehouseData!.GetTotalLimitByType(EMResourcesType.Population));
        AdvanceTime((int)CityRules.CitizenHouseCollectTime);
        ((Button)GetBubble(house, "Collect")).Press();
        Game.App.Step(1);
        Assert.Equal("Your city has no room for more people.", MainScreenGame.Tip);
    }

    [Fact]
    public void Market_does_not_sell_more_than_the_warehouse_can_hold()
    {
        const int unit = 100;
        int capacity = ReadValues(City.m_WarehouseData!)[0];
        // Leaves room for 350 ore. Three units of 100 fit and a fourth doesn't, so the slider must
        // end at 3, and after the purchase the remaining 50 count as full storage.
        SetAmount(Ore, capacity - 3 * unit - unit / 2);
        VelkUtil.Goto($"20;{(int)Market};{(int)Ore}");
        var screen = Panel<UI_Canvas_Market>(ComDef.MarketUITask);
        Assert.Equal(3, screen.m_sliderNum.Max);

        screen.m_sliderNum.Value = 3;
        screen.m_sliderNum.Changed.Raise(screen.m_sliderNum);
        Assert.Equal((GetIcon(Food), "-600"), (screen.m_imgFromResources.Icon, screen.m_txtFromNum.Text));
        Assert.Equal((GetIcon(Ore), "+300"), (screen.m_imgToResources.Icon, screen.m_txtToNum.Text));

        int[] balances = Balances;
        screen.m_btnConfirm.Press();
        WaitUntil(() => DescribeSpending(balances) != "");
        Game.App.Step();
        Assert.Equal("Food 600, Ore -300, ", DescribeSpending(balances));
        Assert.Equal("Your storage is full.", screen.m_txtTips.Text);

        static string? GetIcon(CURRENCY_TYPE currency) => ConfigDataMgr.Instance.GetItemIconByID((int)currency);
    }

    /// <summary>
    /// Collects a building's output by tapping the bubble above it, checks the message, and returns the amount.
    /// </summary>
    private int Collect(BuildingData building, CURRENCY_TYPE currency)
    {
        int before = PlayerContext.Instance.GetCurrencyNumById(currency);
        Assert.True(GetBubble(building, "Collect").Visible);
        ((Button)GetBubble(building, "Collect")).Press();
        // The balance is read after this flag falls; earlier, the difference could still be 0.
        WaitUntil(() => !building.m_CanCollect);

        int amount = PlayerContext.Instance.GetCurrencyNumById(currency) - before;
        Game.App.Step(1);
        Assert.Contains($"{amount}", MainScreenGame.Tip);
        return amount;
    }
}
