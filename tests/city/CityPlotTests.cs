/*
 * Drives the plot-related actions of the city through its screens: moving, swapping and removing
 * buildings, and refusing new ones when a limit or the land is used up. OpenInfo brings up the
 * information screen whose buttons start a move or a removal, and StartRemoval goes on from there
 * through the confirmation until the building has a job. The tests then wait for the city's data
 * to change before they compare buildings, plots and jobs. Refusals are checked through the return
 * value and the tip that follows.
 */
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Tests moving and removing buildings, and the maximum number of buildings.</summary>
[Collection("Game")]
public sealed class CityPlotTests : CityScreens
{
    [Fact]
    public void Building_can_be_moved_to_a_free_plot()
    {
        BuildingData mine = AddBuilding(Mine, level: 1);
        AreaData freePlot = City.GetFreeArea()!;
        OpenInfo(mine).m_btnMove.Press();
        // The tap after Move chooses the target; tapping an occupied plot swaps instead, as the
        // next test shows.
        Model.OnTap(View.GetAreaItemByAddress(freePlot.m_AddressNumber)!.Child("Base"));
        WaitUntil(() => mine.m_AreaData == freePlot);
    }

    [Fact]
    public void Two_buildings_can_swap_plots()
    {
        BuildingData mine = AddBuilding(Mine, level: 1);
        BuildingData farm = AddBuilding(Farmland, level: 1);
        // Both plots are remembered now, because after the swap m_AreaData refers to the other
        // one.
        AreaData minePlot = mine.m_AreaData!;
        AreaData farmPlot = farm.m_AreaData!;
        OpenInfo(mine).m_btnMove.Press();
        Model.OnTap(View.FindItem(farm));
        WaitUntil(() => mine.m_AreaData == farmPlot);
        // A building and its plot refer to each other, so a swap changes four references. The wait
        // covered the mine's; this checks the other three.
        Assert.Equal((minePlot, mine, farm), (farm.m_AreaData, farmPlot.m_BuildingData, minePlot.m_BuildingData));
    }

    [Fact]
    public void Removing_a_building_requires_a_free_builder()
    {
        BuildingData mine = AddBuilding(Mine, level: 1);
        // The running upgrade keeps the builder busy, so the removal asks about builders instead
        // of starting.
        Model.OnClickUpgradeBuilding(City.m_WarehouseData!);
        WaitUntil(() => City.m_WarehouseData!.Job != null);
        OpenInfo(mine).m_btnRemove.Press();
        Confirm("All builders are busy. You can unlock another one.");
        Assert.Null(mine.Job);
    }

    [Fact]
    public void Removal_can_be_canceled()
    {
        BuildingData mine = AddBuilding(Mine, level: 1);
        AreaData plot = mine.m_AreaData!;
        StartRemoval(mine);
        Assert.Equal((EMBuildingBuildState.InRemoving, 10), (mine.m_BuildingBuildState, mine.Job!.Total));

        OpenInfo(mine).m_btnRemoveCancel.Press();
        Confirm("Stop the removal of this building?");
        WaitUntil(() => mine.Job == null);
        Assert.Equal((1, plot), (mine.m_Level, mine.m_AreaData));
    }

    [Fact]
    public void Use_Items_button_finishes_a_removal_for_free_if_that_is_possible()
    {
        BuildingData mine = AddBuilding(Mine, level: 1);
        AreaData plot = mine.m_AreaData!;
        StartRemoval(mine);
        Select(mine);
        PressButton("Use Items");
        // Ends when the job is gone or has at most 5 of its 10 seconds left. A removal that merely
        // runs down would still have a job at that point and fail the next check.
        WaitUntil(() => mine.Job is not { SecondsLeft: > 5 });
        Assert.Equal((null, EMAreaState.Empty), (mine.Job, plot.m_AreaState));
        Assert.Null(View.GetBuildingItemByAddress(plot.m_AddressNumber));
    }

    [Fact]
    public void Finish_Now_button_asks_for_confirmation_before_it_finishes_a_removal_for_free()
    {
        BuildingData mine = AddBuilding(Mine, level: 1);
        AreaData plot = mine.m_AreaData!;
        StartRemoval(mine);
        Select(mine);
        PressButton("Finish Now");
        // The price is 0, yet the question still appears; Use Items ends the same job without
        // asking.
        ConfirmPrice("0");
        WaitUntil(() => mine.Job is not { SecondsLeft: > 5 });
        Assert.Equal((null, EMAreaState.Empty), (mine.Job, plot.m_AreaState));
    }

    [Fact]
    public void Message_shows_which_castle_level_allows_another_house()
    {
        AddBuilding(Citizenhouse, level: 1);
        Assert.True(Model.CheckCanBuild(Citizenhouse));
        AddBuilding(Citizenhouse, level: 1);
        Assert.False(Model.CheckCanBuild(Citizenhouse));
        Game.App.Step(0.5);
        Assert.Equal("Castle level 11 allows another one.", MainScreenGame.Tip);
        // Links from missions must not lead to the construction of a building that isn't allowed.
        Assert.False(Model.JumpToArea4Build(Citizenhouse, null));
    }

    [Fact]
    public void Construction_screen_shows_how_many_buildings_are_allowed()
    {
        AddBuilding(Citizenhouse, level: 1);
        AddBuilding(Citizenhouse, level: 1);
        Model.OnClickAreaItem(View.GetAreaItemByAddress(City.GetFreeArea()!.m_AddressNumber)!);
        var screen = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        UI_ChooseBuildingItem[] cards = [screen.m_btnFarmBuild, screen.m_btnMineBuild, screen.m_btnHouseBuild];
        Assert.Equal(["Farm   0/3", "Mine   0/2", "House   2/2"], cards.Select(card => card.m_Text.Text));
        Assert.Equal([false, false, true], cards.Select(card => card.m_Limit.Visible));

        Game.App.Step(1).Press(Key.Escape);
        Assert.False(IsOpen(ComDef.CreateBuildingUITask));
    }

    [Fact]
    public void Locked_land_shows_the_castle_level_that_unlocks_it()
    {
        IEnumerable<Node> lockedLand = BuildCameraController.Instance!.FindDeep("ShadowGroup")!.Children;
        // Order sorts text, not numbers: "10" precedes "7" because 1 comes before 7.
        Assert.Equal(
            ["Opens at castle level 10", "Opens at castle level 7"], lockedLand.Select(land => land.VisibleText()).Order());
    }

    [Fact]
    public void Message_appears_if_there_is_no_free_plot_for_a_new_building()
    {
        // No empty plot remains after this, so the refusal comes from the land and not from a
        // limit on mines.
        foreach (AreaData plot in City.m_AreaDataDic.Values) plot.ChangeAreaState(EMAreaState.Constructed);
        Assert.False(Model.JumpToArea4Build(Mine, null));
        Game.App.Step(0.5);
        Assert.Equal("There is no free plot.", MainScreenGame.Tip);
    }

    private UI_Canvas_BuildingInfo OpenInfo(BuildingData building)
    {
        Game.App.Step(1);
        Model.ShowBuildingInfo(building);
        return Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask);
    }

    private void StartRemoval(BuildingData building)
    {
        OpenInfo(building).m_btnRemove.Press();
        // The expected text names level 1 and 10 seconds, so this helper suits just level 1
        // buildings.
        Confirm("Remove this building? Level 1 will be lost, and it takes a builder 10s.");
        WaitUntil(() => building.Job != null);
    }
}
