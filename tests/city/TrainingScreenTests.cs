/*
 * Trains soldiers through the training screen and checks its buttons, prices and questions against
 * the camp's state and the player's balances. The constructor opens the screen for the soldier
 * camp and keeps its first unit, which most actions press. StartTraining begins a job directly
 * through the model, and Hold simulates a finger that rests on a button. Where the timing of
 * replies matters, a ServerSilence holds them back while buttons are pressed, and the test then
 * waits for the camp's count to catch up. One test uses only the configuration, to compare what
 * units yield.
 */
using System.Text.RegularExpressions;
using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the screen for training heroes and soldiers.</summary>
[Collection("Game")]
public sealed class TrainingScreenTests : CityScreens
{
    private readonly UI_Canvas_Training _screen;
    private readonly UI_TrainingItem _firstUnit;

    public TrainingScreenTests()
    {
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.SoldierCampTrain, Camp);
        _screen = Panel<UI_Canvas_Training>(ComDef.TrainingUITask);
        _firstUnit = GetUnit(0);
    }

    private static SoldierTrainingCampData Camp => City.m_SoldierCampData!;
    private static int Food => PlayerContext.Instance.GetCurrencyNumById((int)EMResourcesType.Foodstuff);

    [Fact]
    public void Locked_units_show_the_required_camp_level()
    {
        // The first three units can be trained and the next two can't; the fourth, at index 3,
        // names the level that it needs.
        Assert.Equal(
            [true, true, true, false, false],
            _screen.m_TrainingItemContent.Children.OfType<UI_TrainingItem>().Take(5).Select(unit => unit.m_Train.Visible));
        Assert.Equal($"Unlocks at {Camp.m_BuildingName} level 6", GetUnit(3).m_UnlockInfo.Text);
    }

    [Fact]
    public void Large_units_yield_more_than_the_plain_ones_that_could_be_trained_instead()
    {
        foreach (EMBuildingType camp in (EMBuildingType[])[EMBuildingType.HeroTrainingCamp, EMBuildingType.SoldierTrainingCamp])
        {
            var units = ConfigDataMgr.Instance.GetTrainingDicByType((int)camp).Values;
            foreach (var unitsOfElement in units.GroupBy(unit => unit.Element))
            {
                // Within an element, training time tells the units apart: the quickest is the
                // plain one and the slowest the large one.
                CityBuildingTrainingCampConfig plain = unitsOfElement.MinBy(unit => unit.TrainTime)!;
                CityBuildingTrainingCampConfig large = unitsOfElement.MaxBy(unit => unit.TrainTime)!;
                // How many plain units fit into the time of a large one, rounded down: 3600
                // seconds against 600 give 6. The large unit must then yield over 5% more than
                // those 6 together.
                int plainCount = large.TrainTime / plain.TrainTime;
                Assert.True(GetAverageYield(large) > 1.05 * plainCount * GetAverageYield(plain), large.TrainingName);
            }
        }

        // Returns the average number of fragments or soldiers, multiplied by their ratings.
        static double GetAverageYield(CityBuildingTrainingCampConfig unit)
        {
            ConfigDataMgr config = ConfigDataMgr.Instance;
            var results = config.GetCommonItemOutputListByID(unit.OutputID).Values;
            // Averages the rows by weight: values 10 and 20 with weights 1 and 3 give (10 + 60) /
            // 4 = 17.5.
            return results.Sum(row => row.Weight * GetValue(row)) / results.Sum(row => row.Weight);

            double GetValue(CommonItemOutputConfig row)
            {
                IntIntInt range = CityUtil.GetIntIntInt(row.ItemNumber)[0];
                int rating = config.GetItemListConfig(range.m_Key1)!.Star;
                // Takes the middle of the smallest and largest number and multiplies it by the
                // rating: 1 to 4 pieces rated 3 give 3 * 5 / 2.0 = 7.5. Dividing by 2.0 keeps the
                // half.
                return rating * (range.m_Key2 + range.m_Value) / 2.0;
            }
        }
    }

    [Fact]
    public void Training_starts_after_confirmation()
    {
        _firstUnit.m_Train.Press();
        // Closing the question first shows that the Train button alone starts nothing and that the
        // question can be opened again.
        _screen.m_btnTrainConfirmClose.Press();
        Assert.False(_screen.m_panelTrainConfirm.Visible);

        _firstUnit.m_Train.Press();
        Assert.Equal(_firstUnit.m_TrainingName.Text, _screen.m_txtTrainName.Text);
        _screen.m_btnTrainConfirm.Press();
        WaitUntil(() => Camp.IsWorking);
        Assert.True(_firstUnit.m_Training.Visible);
        Assert.False(_firstUnit.m_Info.Visible);
        Assert.False(_screen.m_panelTrainConfirm.Visible);
    }

    [Fact]
    public void Tutorial_finds_the_Train_button_and_the_unit_in_training()
    {
        var task = (UITaskBase)UIManager.Instance.GetTaskBaseByName(ComDef.TrainingUITask)!;
        // The number before the semicolon picks the unit and the word after it the button. With an
        // empty argument, the other function returns the unit in training.
        Assert.Same(_firstUnit.m_Train, task.GetUIByFunc("IdxItemByName", "0;Train"));
        StartTraining();
        Assert.Same(_firstUnit, task.GetUIByFunc("IdxItem", ""));
    }

    [Fact]
    public void Holding_the_plus_or_minus_button_keeps_adding_or_removing_units()
    {
        int foodBefore = Food;
        StartTraining();
        // The first unit's cost is measured from the food it took, and serves as the price for all
        // later sums.
        int price = foodBefore - Food;
        _firstUnit.m_Add.Press();
        WaitUntil(() => Camp.m_RestTrainCount == 2);
        Hold(_firstUnit.m_Add, untilCount: 4);
        // Holding the button stops at the last unit, because removing that one requires confirmation.
        Hold(_firstUnit.m_Minus, untilCount: 1);
        Assert.False(IsOpen(ComDef.PopUpPanel));

        Hold(_firstUnit.m_Add, untilCount: 5);
        // The count went from 1 to 2, 4, 1 and 5, yet just five units are paid for, so removed
        // units must have been refunded in full.
        Assert.Equal(5 * price, foodBefore - Food);
        Game.App.Step(1);
        Assert.Contains("]5[", _firstUnit.m_Num.Text);
        // Integer division gives the units that the remaining food still pays for: 1050 food at
        // 100 each is 10.
        Assert.Equal($"{Food / price}", _firstUnit.m_CanAdd.Text);
    }

    [Fact]
    public void Training_is_not_finished_while_a_unit_is_being_added_that_the_price_does_not_include()
    {
        StartTraining();
        City.CityPopupPanelNeedSkip = true;
        Game.App.Step(1);
        int[] balances = Balances;
        using (new ServerSilence(Game.Online.Server))
        {
            _firstUnit.m_Add.Press();
            // The speed-up is pressed while the added unit is still unconfirmed, so its price
            // would cover one unit too few. It must fail with the tip and cost no diamonds,
            // although the unit itself is added once the replies arrive.
            _firstUnit.m_SpeedUp.Press();
            Game.App.Step(1);
            Assert.Equal("The server did not respond.", MainScreenGame.Tip);
        }
        Game.Online.WaitForReplies();
        Assert.DoesNotContain("Diamonds", DescribeSpending(balances));
        Assert.Equal(2, Camp.m_RestTrainCount);
    }

    [Fact]
    public void Training_can_be_finished_right_after_adding_a_unit()
    {
        StartTraining();
        Game.App.Step(1);
        using (new ServerSilence(Game.Online.Server))
        {
            _firstUnit.m_Add.Press();
            _firstUnit.m_SpeedUp.Press();
            // The silence is short here, so the waiting speed-up goes on after the reply instead
            // of failing, and asks for a price that covers both units.
            Game.App.Step(0.2);
        }
        WaitUntil(() => Camp.m_RestTrainCount == 2);
        Game.App.Step(1);

        int[] balances = Balances;
        UI_PopUpWithSkip question = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        // Tags are removed first, since they could contain digits of their own. The first number
        // in the remaining message is the price.
        string price = Regex.Match(RemoveTags(question.m_msg.Text), @"\d+").Value;
        question.m_Btn_ok.Press();
        WaitUntil(() => Camp.m_FinishedTrainCount == 2);
        Assert.Equal($"Diamonds {price}, ", DescribeSpending(balances));
    }

    [Fact]
    public void Price_that_has_just_changed_cannot_be_confirmed_by_accident()
    {
        StartTraining();
        using (new ServerSilence(Game.Online.Server))
        {
            _firstUnit.m_Add.Press();
            _firstUnit.m_SpeedUp.Press();
            Game.App.Step(1);
        }
        WaitUntil(() => Camp.m_RestTrainCount == 2);
        // Pressed right after the count changes, with no step in between, so the question has only
        // just got its new price. The press must be ignored, which leaves both units in training.
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_ok.Press();
        Game.Online.WaitForReplies();
        Assert.Equal(2, Camp.m_RestTrainCount);
    }

    [Fact]
    public void Training_is_not_finished_for_more_diamonds_than_the_player_has_confirmed()
    {
        City.CityPopupPanelNeedSkip = true;
        PlayerContext.Instance.AllItems.Clear();
        StartTraining();
        _firstUnit.m_ItemSpeedUp.Press();
        // Without any items, the screen offers to pay with diamonds.
        Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask).m_btnInstantUse.Press();
        // The question was opened for one unit, and this adds a second behind it, which raises the
        // cost above what the player was shown.
        _firstUnit.m_Add.Press();
        WaitUntil(() => Camp.m_RestTrainCount == 2);

        int[] balances = Balances;
        Game.App.Step(1);
        // Confirms the question after the cost has gone up. The payment must be refused, so no
        // diamonds may appear in the spending.
        Game.TapOk();
        Game.Online.WaitForReplies();
        Assert.DoesNotContain("Diamonds", DescribeSpending(balances));
    }

    [Fact]
    public void Training_can_be_sped_up_with_items()
    {
        StartTraining();
        _firstUnit.m_ItemSpeedUp.Press();
        Assert.Equal("Soldier Training", Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask).m_txtTitle.Text);
    }

    [Fact]
    public void Training_screen_shows_where_to_get_food_for_another_unit()
    {
        StartTraining();
        // The food is taken away after training has started, because starting needs it too. Adding
        // a unit must then open the panel about missing resources.
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0);
        Game.App.Step(1);
        _firstUnit.m_Add.Press();
        Assert.True(_screen.m_panelLackResources.Visible);
        _screen.m_btnLackResourcesClose.Press();
        Assert.False(_screen.m_panelLackResources.Visible);

        _firstUnit.m_Add.Press();
        _screen.m_btnLackResourcesConfirm.Press();
        Assert.False(_screen.m_panelLackResources.Visible);
        Assert.Equal("Food", Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
    }

    [Fact]
    public void Player_must_collect_finished_units_before_training_a_different_kind()
    {
        StartTraining();
        // Takes off all of the remaining time at once, so the single unit is finished and waits to
        // be collected.
        Camp.MinusTrainTime(Camp.m_TrainRestTime);
        Game.App.Step();
        Assert.True(_firstUnit.m_Finish.Visible);
        Assert.True(_screen.m_CollectBG.Visible);
        Assert.EndsWith("/1", _screen.m_txtCollectCount.Text);
        // The second unit stays covered as long as the finished one has not been collected.
        Assert.True(GetUnit(1).m_Mask.Visible);

        _firstUnit.m_Finish.Press();
        WaitUntil(() => !Camp.HasSomethingToCollect);
    }

    private UI_TrainingItem GetUnit(int index) => (UI_TrainingItem)_screen.m_TrainingItemContent.Item(index)!;

    /// <summary>
    /// Skips the confirmation panel, which has a test of its own, and returns only when the camp is
    /// working, so callers can press the add and speed-up buttons at once.
    /// </summary>
    private void StartTraining()
    {
        Model.OnClickStartTrain(Camp.m_BuildingType, GetFirstUnit(Camp));
        WaitUntil(() => Camp.IsWorking);
    }

    /// <summary>
    /// Keeps a touch on a point just inside the button until the camp has the wanted count. The
    /// count must lie in the direction in which the button changes it, or the wait can't succeed.
    /// The last step lets the app process the release before the next touch.
    /// </summary>
    private void Hold(Button button, int untilCount)
    {
        (float x, float y) = button.LocalToGlobal(20, 20);
        Game.App.App.Input.Touch(0, new(x, y), down: true);
        WaitUntil(() => Camp.m_RestTrainCount == untilCount);
        Game.App.App.Input.Touch(0, new(x, y), down: false);
        Game.App.Step();
    }
}
