/*
 * Checks which buttons and bubbles a building offers in each state, and what pressing them does.
 * The tests build on CityScreens, whose inherited members give access to the game, the city's
 * data, its model and its view. Some tests change a building's data directly and broadcast
 * BuildingChanged where the view has to hear of it. Others go through the model and the server,
 * and must use WaitUntil before they read the result. Select returns the labels around a building
 * as one string, which is compared as a whole, so order matters too.
 */
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Tests the buttons around a building, and the bubbles above it.</summary>
[Collection("Game")]
public sealed class CityButtonTests : CityScreens
{
    /// <summary>The buttons around each special building, and the screen that the last one opens.</summary>
    private static readonly (EMBuildingType Building, string Buttons, string Screen)[] Functions =
    [
        (MainCastle, "Info, Upgrade", ComDef.UpgradeBuildingUITask),
        (Market, "Info, Upgrade, Exchange", ComDef.MarketUITask),
        (AdvBuilding, "Info, Upgrade, Rewards", ComDef.AdvBuildingUITask),
        (Arena, "Info, Upgrade, Arena", ComDef.ArenaUI),
        (AllianceHall, "Info, Upgrade, Alliance", ComDef.AllianceUI),
        (HeroTrainingCamp, "Info, Upgrade, Train", ComDef.TrainingUITask),
        (SoldierTrainingCamp, "Info, Upgrade, Train", ComDef.TrainingUITask),
        (ResearchInstitute, "Info, Upgrade, Research", ComDef.ResearchUITask),
        (Warehouse, "Info, Upgrade", ComDef.UpgradeBuildingUITask),
    ];

    [Fact]
    public void Buttons_around_a_building_open_the_right_screens()
    {
        foreach ((EMBuildingType type, string buttons, string screen) in Functions)
        {
            // Single() requires exactly one building of each listed type in the test city.
            BuildingData building = City.GetBuildingsByType(type).Single();
            // The type is included so that a failure shows which building has the wrong buttons.
            Assert.Equal((type, buttons), (type, Select(building)));

            PressButton("Info");
            Assert.Equal(building.m_BuildingName, Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_txtName.Text);
            ReturnToCity();

            Select(building);
            // The last label is the building's main function: "Info, Upgrade, Exchange" gives
            // "Exchange". For the castle and the warehouse it is "Upgrade".
            PressButton(buttons.Split(", ")[^1]);
            WaitUntil(() => IsOpen(screen));
            ReturnToCity();
        }
    }

    [Fact]
    public void Mission_links_open_the_screens_of_buildings()
    {
        foreach ((EMBuildingType type, _, string screen) in Functions)
        {
            // The castle and the warehouse have no function of their own.
            if (type is MainCastle or Warehouse) continue;

            // The number after the semicolon selects the building type whose screen opens.
            VelkUtil.Goto($"20;{(int)type}");
            WaitUntil(() => IsOpen(screen));
            UIManager.Instance.CloseAllAboveMainScreen();
            Game.App.Step(1);
        }
    }

    [Fact]
    public void Buttons_around_a_building_match_its_current_job()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        Assert.Equal("Info, Upgrade, Train", Select(camp));
        // Training replaces Upgrade with the two speed-up buttons but keeps Train, so more units
        // can be ordered meanwhile.
        camp.StartTraining(GetFirstUnit(camp), 1);
        Assert.Equal("Info, Finish Now, Use Items, Train", Select(camp));

        City.m_ResearchInstituteData!.StartUpgrade(total: 6000, rest: 5000);
        Assert.Equal("Info, Finish Now, Use Items", Select(City.m_ResearchInstituteData));

        BuildingData farm = AddBuilding(Farmland, level: 3);
        farm.StartUpgrade(total: 6000, rest: 5000);
        Assert.Equal("Info, Finish Now, Use Items, Boost", Select(farm));
        // Removal, unlike an upgrade, also takes away the farm's Boost button.
        farm.StartRemove(total: 6000, rest: 5000);
        Assert.Equal("Info, Finish Now, Use Items", Select(farm));
    }

    [Fact]
    public void Speed_up_buttons_disappear_when_the_job_ends()
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        farm.StartRemove(total: 6000, rest: 5000);
        Select(farm);

        farm.CancelRemove();
        // The selection is checked without a Step in between, so the view has to drop it while it
        // handles this event.
        EventManager.BrocastT(CityEvents.BuildingChanged, farm);
        Assert.Null(View.Selected);
    }

    [Fact]
    public void Building_at_its_maximum_level_cannot_be_upgraded()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        // Setting the level directly avoids playing through the upgrades.
        camp.m_Level = camp.m_TopLevel;
        Assert.Equal("Info, Max Level, Train", Select(camp));

        // The button stays pressable at the maximum level, but only explains itself with a tip.
        PressButton("Max Level");
        Game.App.Step(0.5);
        Assert.Equal("The building is at max level.", MainScreenGame.Tip);
    }

    [Theory]
    [InlineData(EMPropSpeedupType.Building)]
    [InlineData(EMPropSpeedupType.Upgrading)]
    [InlineData(EMPropSpeedupType.Removing)]
    public void Free_button_appears_when_a_job_can_be_finished_for_free(EMPropSpeedupType job)
    {
        BuildingData farm = AddBuilding(Farmland, level: 3);
        // Starts 150 seconds above the free limit. That is two and a half minutes, which the
        // bubble shows as 3m.
        farm.StartJob(job, total: 6000, rest: City.FreeTime + 150);
        EventManager.BrocastT(CityEvents.BuildingChanged, farm);
        Game.App.Step();
        Assert.False(GetBubble(farm, "Free").Visible);
        Assert.Equal("Free in 3m", ((Text)GetBubble(farm, "FreeTime")).Text);

        // Takes off exactly the surplus, so the remaining time is down to FreeTime and the job
        // counts as free.
        farm.SpeedUp(150);
        Assert.True(GetBubble(farm, "Free").Visible);
    }

    [Fact]
    public void Tapping_a_building_finishes_its_job_if_that_is_free()
    {
        Model.OnClickStartBuild(City.GetFreeArea()!, Mine);
        WaitUntil(() => City.GetBuildingByType(Mine) != null);
        BuildingData mine = City.GetBuildingByType(Mine)!;
        // Finishes the construction at once, since a new mine's remaining time is short enough to
        // be free.
        Model.OnTap(View.FindItem(mine));
        WaitUntil(() => mine.m_Level == 1);

        Model.OnClickUpgradeBuilding(mine);
        WaitUntil(() => mine.Job != null);
        Model.OnTap(View.FindItem(mine));
        // The tap was spent on finishing the job, so it must not select the mine as well.
        Assert.Null(View.Selected);
        WaitUntil(() => mine.m_Level == 2);
    }

    [Fact]
    public void Finished_units_can_be_collected_before_the_whole_batch_is_done()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        camp.StartTraining(GetFirstUnit(camp), 2);
        EventManager.BrocastT(CityEvents.BuildingChanged, camp);
        Game.App.Step();
        Assert.False(GetBubble(camp, "Collect").Visible);
        Assert.Equal(camp.m_CurrTrainingData!.m_Name, ((Text)GetBubble(camp, "FreeTime")).Text);

        // Goes one second past the first of two units. At 60 seconds each, 120 / 2 + 1 = 61 leaves
        // 59, so one unit is ready and the other still in training.
        camp.MinusTrainTime(camp.m_TrainRestTime / 2 + 1);
        Assert.True(GetBubble(camp, "Collect").Visible);
    }

    [Fact]
    public void Alliance_can_be_asked_for_help_once_per_job()
    {
        var requests = new List<BuildingData>();
        // Records the requests in a list instead of passing them on.
        Model.RequestHelp = requests.Add;
        StartAllJobs();
        BuildingData[] helpable = [City.m_WarehouseData!, City.m_ResearchInstituteData!];
        // Only the upgrade and the research qualify among the running jobs. The comparison
        // includes order, so helpable must be listed in the order of WorkingBuildings.
        Assert.Equal(helpable, WorkingBuildings.Where(CanAskForHelp));

        foreach (BuildingData building in helpable) ((Button)GetBubble(building, "Help")).Press();
        Assert.Equal(helpable, requests);
        Assert.DoesNotContain(WorkingBuildings, CanAskForHelp);

        // The right to ask belongs to the job, not the building, so new jobs bring the bubbles
        // back.
        RestartUpgradeAndResearch();
        Assert.All(helpable, building => Assert.True(CanAskForHelp(building)));

        static bool CanAskForHelp(BuildingData building) => GetBubble(building, "Help").Visible;
    }

    [Fact]
    public void Help_from_the_alliance_shortens_upgrades_and_research()
    {
        const int help = 300;
        StartAllJobs();
        BuildingData[] helped = [City.m_WarehouseData!, City.m_ResearchInstituteData!];
        // Copies the remaining times before the server changes, as the baseline for GetReductions.
        int[] secondsLeft = [.. helped.Select(building => building.CurrentJob!.SecondsLeft)];
        Game.Online.Server.Edit(server =>
        {
            foreach (Common.Building building in server.Save.City.Buildings.FindAll(building => building.endTime > 0))
            {
                // Moving start and end by the same amount keeps the job's total length and
                // shortens only what remains.
                building.startTime -= help;
                building.endTime -= help;
            }
        });

        // The edit touched only the server's data. These calls make the client fetch the new
        // times, one for buildings and one for research.
        Model.UpdateBuildingTime();
        Model.UpdateResearchTime();
        WaitUntil(() => GetReductions().All(seconds => seconds > 0));
        // The clocks of server and client may differ by a second, and the jobs have continued in the meantime.
        Assert.All(GetReductions(), seconds => Assert.InRange(seconds, help - 1, help + 2));

        // Reads the client's current times on each call, so WaitUntil sees the change as soon as
        // it arrives.
        IEnumerable<int> GetReductions() =>
            helped.Zip(secondsLeft, (building, before) => before - building.CurrentJob!.SecondsLeft);
    }

    [Fact]
    public void Construction_finished_by_the_tutorial_also_finishes_on_the_server()
    {
        using var tutorialStep = new Scope();
        Model.OnClickStartBuild(City.GetFreeArea()!, Mine);
        WaitUntil(() => City.GetBuildingByType(Mine) != null);
        BuildingData mine = City.GetBuildingByType(Mine)!;

        Model.ForceBuildSpeedUp(mine.m_InstanceID, tutorialStep);
        ((Button)GetBubble(mine, "Free")).Press();
        // The client ends the job immediately, without waiting for a reply. The request that
        // follows proves that the server has completed it too.
        Assert.Null(mine.Job);
        Server.GetPlayerBuildingInfoReply reply = Game.Online.Send<Server.GetPlayerBuildingInfoReply>(
            new() { getPlayerBuildingInfo = new() { instanceId = mine.m_InstanceID } });
        Assert.Equal(1, reply.buildingInfo!.level);
    }

    /// <summary>Ends the warehouse's upgrade and the current research, and starts both again.</summary>
    private void RestartUpgradeAndResearch()
    {
        // Both jobs must have ended before new ones start, since a busy building can't take
        // another. Research is finished with diamonds, while cancelling the upgrade asks for
        // confirmation.
        BuildingData[] buildings = [City.m_WarehouseData!, City.m_ResearchInstituteData!];
        City.CityPopupPanelNeedSkip = true;
        Model.OnClickSpeedUpResearchByDiamond();
        Model.OnClickUpgradeCancel(City.m_WarehouseData!);
        Confirm("Stop this upgrade?\nHalf of its resources will be lost.");
        WaitUntil(() => Array.TrueForAll(buildings, building => building.CurrentJob == null));

        Model.OnClickResearch(City.GetResearchConfigByID(SharpBlades)!);
        Model.OnClickUpgradeBuilding(City.m_WarehouseData!);
        WaitUntil(() => Array.TrueForAll(buildings, building => building.CurrentJob != null));
    }

    /// <summary>
    /// Presses Escape until all screens are closed. Some screens open together with a pop-up, which has to be closed first.
    /// </summary>
    private void ReturnToCity()
    {
        // Gives a pop-up that belongs to the screen time to open, so that Escape reaches it first.
        Game.App.Step(1);
        // The condition also acts: each check presses Escape once, unless the city is already
        // visible.
        WaitUntil(() =>
        {
            bool isCityVisible = UIManager.Instance.IsShowMainUI(true);
            if (!isCityVisible) Game.App.Press(Key.Escape);
            return isCityVisible;
        });
        Game.App.Step(1);
    }
}
