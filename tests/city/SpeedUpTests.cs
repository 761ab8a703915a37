/*
 * Speeds up and finishes jobs through the screens a player would use, and checks what each way
 * costs. The constructor starts all jobs, so every test finds buildings already at work.
 * OpenSpeedUpScreen selects a building and opens its item screen, from which tests spend items,
 * take or reject the suggestion, or pay diamonds. Balances are recorded before the spending step
 * and compared through DescribeSpending afterwards, where an empty text means that nothing was
 * spent.
 */
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the screen for choosing speed-up items, and other ways to finish a job from a screen.</summary>
[Collection("Game")]
public sealed class SpeedUpTests : CityScreens
{
    /// <summary>Seconds that each of the player's items saves.</summary>
    private const int SecondsPerItem = 300;

    public SpeedUpTests() => StartAllJobs();

    private static int ItemCount => PlayerContext.Instance.AllItems.Sum(item => item.Count);

    [Fact]
    public void Speed_up_items_work_for_every_kind_of_job_and_cost_nothing_else()
    {
        foreach (BuildingData building in WorkingBuildings)
        {
            UI_Canvas_ItemSpeedUp screen = OpenSpeedUpScreen(building);
            Assert.Contains("1h Hourglass", screen.m_PropItemGroup.VisibleText());

            int secondsLeft = building.CurrentJob!.SecondsLeft;
            int[] balances = Balances;
            screen.m_btnAdd.Press();
            // The promised saving is read before the items are used, because using them resets the
            // selection and with it this text.
            string savedTime = screen.m_txtCurrSpeedupTime.Text;
            screen.m_btnUseProp.Press();
            // The job may end altogether or just get shorter. Requiring more than 30 seconds keeps
            // the normal countdown from ending the wait too early.
            WaitUntil(() => building.CurrentJob is not { } job || job.SecondsLeft < secondsLeft - 30);
            Assert.Equal(savedTime, Duration.Full(secondsLeft - building.CurrentJob?.SecondsLeft ?? 0));
            Assert.Equal("", DescribeSpending(balances));
            // Closes the screen so that the next round opens a new one for its own building.
            UIManager.Instance.CloseUI(ComDef.SpeedUpUITask);
        }
    }

    [Fact]
    public void Selected_speed_up_items_stay_selected_while_the_player_looks_at_others()
    {
        UI_Canvas_ItemSpeedUp screen = OpenSpeedUpScreen(City.m_WarehouseData!);
        screen.m_btnAdd.Press();
        string savedTime = screen.m_txtCurrSpeedupTime.Text;

        // Any item without the mark will do, since the test only needs to move the mark away from
        // the selected one.
        UI_PanelPropItem other = screen.m_PropItemGroup.Children.Cast<UI_PanelPropItem>().First(item => !item.m_Mark.Visible);
        other.Press();
        Assert.True(other.m_Mark.Visible);
        Assert.Equal(savedTime, screen.m_txtCurrSpeedupTime.Text);
    }

    [Fact]
    public void Suggested_speed_up_items_are_not_used_if_they_are_no_longer_needed()
    {
        BuildingData warehouse = City.m_WarehouseData!;
        UI_Canvas_ItemSpeedUp screen = OpenSpeedUpScreen(warehouse);
        screen.m_btnInstantUse.Press();
        // The counts contain markup, which has to be removed before they can be parsed. Their sum
        // is the number of items suggested, and at 300 seconds each, 4 items must be announced as
        // 1200 seconds.
        int suggestedCount = screen.m_SuggestGroup.Children.Cast<UI_PanelPropItem>()
            .Sum(item => int.Parse(RemoveTags(item.m_Count.Text)));
        Assert.Equal(Duration.Full(SecondsPerItem * suggestedCount), screen.m_txtSuggestSpeedUpTime.Text);

        // Meanwhile, help from the alliance makes one of the items unnecessary.
        Game.Online.Server.Edit(server =>
            server.Save.City.Buildings.Single(saved => saved.id == warehouse.m_InstanceID).endTime -= SecondsPerItem);
        // The client's job is shortened by the same 300 seconds as the server's, so both agree
        // that one item fewer is needed, while the suggestion on screen was made for the longer
        // job.
        warehouse.SpeedUp(SecondsPerItem);

        int itemCount = ItemCount;
        int[] balances = Balances;
        screen.m_btnUseSuggest.Press();
        WaitUntil(() => warehouse.CurrentJob == null);
        // One suggested item must be left over: if 4 were suggested, 3 are used and the count
        // falls by 4 - 1.
        Assert.Equal(itemCount - suggestedCount + 1, ItemCount);
        Assert.Equal("", DescribeSpending(balances));
    }

    [Fact]
    public void Player_can_reject_suggested_speed_up_items()
    {
        UI_Canvas_ItemSpeedUp screen = OpenSpeedUpScreen(City.m_WarehouseData!);
        screen.m_btnInstantUse.Press();
        Assert.True(screen.m_panelSuggest.Visible);
        screen.m_btnCancelSuggest.Press();
        Assert.False(screen.m_panelSuggest.Visible);
    }

    [Fact]
    public void Speed_up_screen_can_finish_the_job_for_diamonds()
    {
        UI_Canvas_ItemSpeedUp screen = OpenSpeedUpScreen(City.m_HeroCampData!);
        // The price is read before the button is pressed, so the question and the final payment
        // are both held to what the screen showed.
        string price = screen.m_txtCoinCost.Text;
        int[] balances = Balances;
        screen.m_btnSpeedupByCoin.Press();
        ConfirmPrice(price);
        WaitUntil(() => City.m_HeroCampData!.CurrentJob == null);
        // The whole text is compared, so spending any other listed resource along with the
        // diamonds would fail too.
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(balances));
    }

    [Fact]
    public void Training_screen_can_finish_and_collect_units()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.SoldierCampTrain, camp);
        var screen = Panel<UI_Canvas_Training>(ComDef.TrainingUITask);
        Game.App.Step(1);
        // Single relies on exactly one row being shown as in training; its price and its button
        // belong to the running job.
        UI_TrainingItem unit =
            screen.m_TrainingItemContent.Children.OfType<UI_TrainingItem>().Single(row => row.m_Training.Visible);
        string price = unit.m_Cost.Text;
        int[] balances = Balances;
        unit.m_SpeedUp.Press();
        ConfirmPrice(price);
        WaitUntil(() => camp.CurrentJob == null);
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(balances));

        // Counted after the job has ended but before collecting, so the increase by one comes from
        // the collect button and not from finishing.
        int soldierCount = PlayerGame.Roster.GetSoldierData().Count;
        Game.App.Step(1);
        screen.m_btnCollect.Press();
        WaitUntil(() => PlayerGame.Roster.GetSoldierData().Count == soldierCount + 1);
        Assert.False(camp.HasSomethingToCollect);
    }

    /// <summary>
    /// Goes through the building's own buttons instead of calling the model, so it also covers the
    /// path from the city to the screen. The step gives the screen time to fill in its texts before
    /// a test reads them.
    /// </summary>
    private UI_Canvas_ItemSpeedUp OpenSpeedUpScreen(BuildingData building)
    {
        Select(building);
        PressButton("Use Items");
        Game.App.Step(1);
        return Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
    }
}
