/*
 * Tests the city's screens for constructing, upgrading and inspecting buildings. A test first
 * brings the city model into the state it needs, such as missing food or a busy builder, then
 * opens the screen through the model and presses its buttons. CountMissing and GetFirstRequirement
 * read the list of requirements, which decides whether the upgrade button is enabled. The model
 * can change while a screen is open, so tests let the app run a step before they read the screen
 * again.
 */
using Common;
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Tests the screens for constructing, upgrading and inspecting buildings.</summary>
[Collection("Game")]
public sealed class BuildingScreenTests : CityScreens
{
    [Fact]
    public void Double_click_constructs_the_selected_building_only_once()
    {
        Model.OnClickAreaItem(View.GetAreaItemByAddress(FirstPlot)!);
        var screen = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        Assert.Equal("choosing", screen.m_state.SelectedPage);
        // The mine is pressed first to check that a later choice replaces an earlier one instead
        // of adding to it.
        screen.m_btnMineBuild.Press();
        screen.m_btnFarmBuild.Press();
        Assert.Equal("chosen", screen.m_state.SelectedPage);
        Assert.True(screen.m_btnFarmBuild.Selected);
        Assert.False(screen.m_btnMineBuild.Selected);

        screen.m_btnNormalBuild.Press();
        // The second press follows before the server can have answered the first. Single below
        // fails if this leads to two farms.
        screen.m_btnNormalBuild.Press();
        WaitUntil(() => !IsOpen(ComDef.CreateBuildingUITask));
        Assert.Equal(EMBuildingBuildState.InBuilding, City.GetBuildingsByType(Farmland).Single().m_BuildingBuildState);
        Game.App.Step(1);
        Assert.False(BuildCameraController.Instance!.m_IsInEnlarge);
        Assert.NotEqual("BUILDING_FAIL_BASE", MainScreenGame.Tip);
    }

    [Fact]
    public void Upgrade_can_start_as_soon_as_the_player_has_enough_food()
    {
        BuildingData warehouse = City.m_WarehouseData!;
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0);
        UI_Canvas_Upgrade screen = OpenUpgradeScreen(warehouse);
        // Food is the one thing missing, so the same screen can go from blocked to ready with a
        // single change of balance.
        Assert.Equal(1, CountMissing(screen));
        Assert.False(screen.m_btnStartUpgrade.Enabled);
        Assert.False(screen.m_btnInstantFinish.Enabled);

        // Sets exactly the amount needed, the lowest balance that must unlock both buttons. The
        // first resource in the list has to be food for this to work.
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, warehouse.m_UpgradeResourcesNeeds[0].m_Value);
        Game.App.Step();
        Assert.Equal(0, CountMissing(screen));
        Assert.True(screen.m_btnStartUpgrade.Enabled);
        Assert.True(screen.m_btnInstantFinish.Enabled);

        screen.m_btnStartUpgrade.Press();
        WaitUntil(() => warehouse.Job != null);
        Assert.False(IsOpen(ComDef.UpgradeBuildingUITask));
    }

    [Fact]
    public void Camp_cannot_be_upgraded_while_it_trains_a_unit_or_all_builders_are_busy()
    {
        UI_Canvas_Upgrade screen = OpenBlockedUpgrade();
        // The busy builder and the unit in training count separately. Finishing the warehouse
        // later removes the first, so one remains and the upgrade stays blocked.
        Assert.Equal(2, CountMissing(screen));
        UI_UpgradeRequirementItem builder = GetFirstRequirement(screen);
        Assert.Equal(("Warehouse", Duration.Full(5000)), (builder.m_Name.Text, builder.m_Requirement.Text));
        Assert.True(builder.m_Speedup.Visible);
        Assert.False(builder.m_JumpTo.Visible);

        City.m_WarehouseData!.SpeedUpToFinish();
        Game.App.Step();
        Assert.Equal(1, CountMissing(screen));
        Assert.False(screen.m_btnStartUpgrade.Enabled);
    }

    [Fact]
    public void Freeing_a_busy_builder_never_spends_diamonds_without_showing_the_price()
    {
        UI_UpgradeRequirementItem builder = GetFirstRequirement(OpenBlockedUpgrade());
        builder.m_Speedup.Press();
        // With the question turned on, pressing the button asks first, and canceling leaves the
        // builder busy for the second attempt.
        Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_Btn_cancel.Press();

        City.CityPopupPanelNeedSkip = true;
        builder.m_Speedup.Press();
        // With the question turned off, the button has to lead to the speed-up screen, where the
        // price is shown, instead of paying at once.
        Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
    }

    [Fact]
    public void Tapping_a_locked_upgrade_button_shows_where_to_get_missing_food()
    {
        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 0);
        TapUpgradeButton(City.m_WarehouseData!);
        Assert.Equal("Food", Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
        Assert.True(IsOpen(ComDef.UpgradeBuildingUITask));
    }

    [Fact]
    public void Tapping_a_locked_upgrade_button_selects_the_castle_if_the_castle_level_is_too_low()
    {
        // A warehouse at the castle's level can't go higher, so the castle becomes the unmet
        // requirement.
        City.m_WarehouseData!.m_Level = City.m_MainCastleData!.m_Level;
        TapUpgradeButton(City.m_WarehouseData);
        Assert.Same(City.m_MainCastleData, View.Selected?.m_Data);
        Assert.Contains("Castle", MainScreenGame.Tip);
    }

    [Fact]
    public void Tapping_a_locked_upgrade_button_does_not_finish_the_removal_of_another_building()
    {
        BuildingData camp = City.m_SoldierCampData!;
        // The camp is being removed with 20 seconds left and is put into the queue, so it keeps
        // the builder busy. The tap may select it, but its job must still exist afterwards.
        camp.StartRemove(total: 30, rest: 20);
        City.m_QueueDataMgr.AddToQueue(camp);
        TapUpgradeButton(City.m_WarehouseData!);
        Assert.Same(camp, View.Selected?.m_Data);
        Assert.NotNull(camp.Job);
        Assert.Equal("All builders are busy.", MainScreenGame.Tip);
    }

    [Fact]
    public void Canceling_an_upgrade_closes_the_info_screen()
    {
        BuildingData warehouse = City.m_WarehouseData!;
        // Started through the model and confirmed by waiting for the job, so there is an upgrade
        // that can be canceled. While it runs, the cancel button takes the place of the move
        // button.
        Model.OnClickUpgradeBuilding(warehouse);
        WaitUntil(() => warehouse.Job != null);
        UI_Canvas_BuildingInfo screen = OpenInfoScreen(warehouse);
        Assert.True(screen.m_btnUpgradeCancel.Visible);
        Assert.False(screen.m_btnMove.Visible);
        Assert.Equal(20, screen.m_BuildingInfoItemGroup.ItemCount);

        screen.m_btnUpgradeCancel.Press();
        Panel<UI_PopUpPanel>(ComDef.PopUpPanel).m_Btn_ok.Press();
        WaitUntil(() => !IsOpen(ComDef.BuildingInfoUITask));
        Assert.Null(warehouse.Job);
    }

    [Fact]
    public void Info_screen_stays_open_when_an_upgrade_finishes()
    {
        BuildingData warehouse = City.m_WarehouseData!;
        // Puts the job straight into the client's model, halfway through. Finishing it while the
        // screen is open must refresh the level and hide the cancel button.
        warehouse.StartUpgrade(total: 100, rest: 50);
        UI_Canvas_BuildingInfo screen = OpenInfoScreen(warehouse);
        warehouse.SpeedUpToFinish();
        Game.App.Step();
        Assert.Equal("Lv.6", screen.m_txtLevel.Text);
        Assert.False(screen.m_btnUpgradeCancel.Visible);

        Game.App.Step(1).Press(Key.Escape);
        Assert.False(IsOpen(ComDef.BuildingInfoUITask));
    }

    private UI_Canvas_Upgrade OpenUpgradeScreen(BuildingData building)
    {
        Model.OnClickOpenUpgrade(building);
        var screen = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
        Game.App.Step();
        return screen;
    }

    /// <summary>Opens the upgrade screen of a camp that's training a unit, while the builder is busy at the warehouse.</summary>
    private UI_Canvas_Upgrade OpenBlockedUpgrade()
    {
        // The 5000 seconds left are what the test for a blocked camp expects to see. The job also
        // has to be in the queue, or the builder would count as free.
        City.m_WarehouseData!.StartUpgrade(total: 6000, rest: 5000);
        City.m_QueueDataMgr.AddToQueue(City.m_WarehouseData);
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        // Training a single unit is enough for the second unmet requirement. The screen is opened
        // last, so it shows both.
        camp.StartTraining(GetFirstUnit(camp), 1);
        return OpenUpgradeScreen(camp);
    }

    /// <summary>Taps the button that starts an upgrade, even if it's locked.</summary>
    private void TapUpgradeButton(BuildingData building)
    {
        UI_Canvas_Upgrade screen = OpenUpgradeScreen(building);
        // Gives the screen a second to finish opening before the tap, and the step after it lets
        // the selection, tip or pop-up appear.
        Game.App.Step(1);
        Game.Tap(screen.m_btnStartUpgrade);
        Game.App.Step(1);
    }

    private UI_Canvas_BuildingInfo OpenInfoScreen(BuildingData building)
    {
        Model.ShowBuildingInfo(building);
        return Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask);
    }

    private static UI_UpgradeRequirementItem GetFirstRequirement(UI_Canvas_Upgrade screen) =>
        (UI_UpgradeRequirementItem)screen.m_RequirementItemGroup.Item(0)!;

    /// <summary>Returns how many requirements aren't met.</summary>
    private static int CountMissing(UI_Canvas_Upgrade screen) =>
        screen.m_RequirementItemGroup.Children.Cast<UI_UpgradeRequirementItem>().Count(row => row.m_No.Visible);
}
