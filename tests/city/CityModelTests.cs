/*
 * Calls the click handlers of CityModel and checks how the city's data changes once the local
 * server has answered. Each test gets its own PlayerGame, and the constructor waits for the castle
 * before it starts the city module. Replies arrive later than the calls, so a test acts, waits
 * with WaitUntil or WaitForReplies, and only then reads the result. AdvanceTime moves the server's
 * clock and lets the client catch up, while UpdateTime on a countdown ends a job on the client
 * alone. City, Model and Castle come from the PlayerContext singleton, which is why the tests must
 * not run in parallel.
 */
using Common;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the player's actions in the city, with the local server behind them.</summary>
[Collection("Game")]
public sealed class CityModelTests : IDisposable
{
    /// <summary>
    /// FirstPlot is the address of a plot that is free from the start, as is the one after it. The
    /// other two are queue ids of builders that are locked at first.
    /// </summary>
    private const int FirstPlot = 101, HiredBuilder = 2, VipBuilder = 3;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so no test sees the buildings or
    /// the spending of another. The large stock of food and ore pays for the jobs that the tests
    /// start.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: game =>
    {
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 1_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_ORE, 1_000_000);
    });

    public CityModelTests()
    {
        // The city's data arrives some time after the game has been created. Until then, Castle
        // would return null despite its type.
        WaitUntil(() => City.m_MainCastleData != null);
        Model.StartCityModule();
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static MainCastleData Castle => City.m_MainCastleData!;
    private static int Food => PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Construction_keeps_a_builder_busy_until_it_finishes()
    {
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Farmland) == 1);
        BuildingData farm = City.GetBuildingByType(EMBuildingType.Farmland)!;
        // A building exists as soon as its construction starts, but stays at level 0 until the job
        // ends.
        Assert.Equal((EMBuildingBuildState.InBuilding, 0), (farm.m_BuildingBuildState, farm.m_Level));
        // The only unlocked builder is busy and the others are still locked, hence neither "has
        // empty" nor "all busy".
        Assert.Equal(EMConstructionQueueState.NoEmptyHasLocked, City.m_QueueDataMgr.GetQueueState);

        AdvanceTime(farm.Job!.SecondsLeft);
        Assert.Equal((EMBuildingBuildState.Normal, 1), (farm.m_BuildingBuildState, farm.m_Level));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
    }

    [Fact]
    public void Food_can_be_collected_from_a_farm_after_five_minutes()
    {
        BuildingData farm = BuildFarm();
        AdvanceTime(300);
        Assert.True(farm.m_CanCollect);

        int food = Food;
        // Takes all the food away on the server. The amount after the collection is then the
        // harvest alone, not the harvest on top of a million.
        _game.Online.Server.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, food));
        Model.OnClickCollect(farm);
        WaitUntil(() => !farm.m_CanCollect);
        // 300 seconds yield at least 300 food. The margin covers what grows while the app steps
        // and waits for replies.
        Assert.InRange(Food, 300, 320);
    }

    [Fact]
    public void Food_can_still_be_collected_after_a_restart()
    {
        BuildingData farm = BuildFarm();
        AdvanceTime(300);
        var restartedCity = new CityData();
        // The record contains only ids, the plot and the level. That the farm is ready must
        // therefore be known from somewhere other than the first CityData or this record.
        restartedCity.SaveBuildingData(
            [new() { id = farm.m_InstanceID, baseId = FirstPlot, buildingId = (int)EMBuildingType.Farmland, level = 1 }]);
        restartedCity.InitCityData();
        Assert.True(restartedCity.GetBuildingByType(EMBuildingType.Farmland)!.m_CanCollect);
    }

    [Fact]
    public void Upgrading_the_castle_unlocks_land_and_buildings()
    {
        AreaData plot = City.GetAreaByAddress(103)!;
        Assert.Equal(EMBuildingLockState.Locked, City.m_HeroCampData!.m_BuildingLockState);
        Assert.Equal(EMAreaState.Locked, plot.m_AreaState);

        Model.OnClickUpgradeBuilding(Castle);
        WaitUntil(() => Castle.Job != null);
        AdvanceTime(Castle.Job!.SecondsLeft);
        Assert.Equal(2, Castle.m_Level);
        // NeedUnlock is the state between Locked and Unlocked: the castle's level suffices, but
        // the camp hasn't been opened yet.
        Assert.Equal(EMBuildingLockState.NeedUnlock, City.m_HeroCampData.m_BuildingLockState);
        Assert.Equal(EMAreaState.Empty, plot.m_AreaState);
        Assert.Equal(2, City.GetBuildingLimitByType(EMBuildingType.Farmland));
        Assert.Equal(1, City.GetBuildingLimitByType(EMBuildingType.Citizenhouse));
    }

    [Fact]
    public void Castle_at_its_maximum_level_has_unlocked_all_land_and_buildings()
    {
        while (Castle.m_Level < Castle.m_TopLevel) FinishUpgrade(Castle);
        // Buildings in the state NeedUnlock pass this check, as it rules out Locked only. The loop
        // above goes through each level in turn, so whatever a single level unlocks gets its
        // chance.
        Assert.DoesNotContain(
            City.m_BuildingDataDic.Values, building => building.m_BuildingLockState == EMBuildingLockState.Locked);
        Assert.DoesNotContain(City.m_AreaDataDic.Values, plot => plot.m_AreaState == EMAreaState.Locked);
    }

    [Fact]
    public void Finished_upgrade_is_reported_to_the_server()
    {
        // Collects the building ids from the server's replies. Replies without building data count
        // as 0, so they can't be mistaken for the castle.
        var reportedBuildings = new List<int>();
        MessagePublisher.Instance.Subscribe<Server.GetPlayerBuildingInfoReply>(
            reply => reportedBuildings.Add(reply.buildingInfo?.id ?? 0));
        // FinishUpgrade doesn't contact the server itself. A reply about the castle thus shows
        // that the client reported the end of the upgrade on its own.
        FinishUpgrade(Castle);
        WaitUntil(() => reportedBuildings.Contains(Castle.m_InstanceID));
    }

    [Fact]
    public void Castle_upgrade_is_announced_once_if_it_finished_while_the_player_was_away()
    {
        int announcements = 0;
        // EventManager is static, so the listener is tied to a scope that ends with the test.
        using var scope = new Scope();
        EventManager.AddListener(EventNameConstant.EventMainCastleUpgraded, _ => announcements++, scope);
        // Setting the level directly skips the steps of a normal finish, as if the upgrade had
        // ended between two sessions. Each new CityModel below stands for another login.
        Castle.m_Level = 2;
        new CityModel().StartCityModule();
        Assert.Equal(1, announcements);
        Assert.Equal(EMBuildingLockState.Unlocked, City.m_HeroCampData!.m_BuildingLockState);

        new CityModel().StartCityModule();
        // The second model is a new object, so the announced level must be remembered outside the
        // model.
        Assert.Equal(1, announcements);

        // Upgrades that finish during the session aren't announced again.
        Castle.UpgradeFinish(3);
        new CityModel().StartCityModule();
        Assert.Equal(1, announcements);
    }

    [Fact]
    public void Two_buildings_started_in_quick_succession_end_up_on_the_right_plots()
    {
        // Two jobs at once need two builders, and only one is unlocked at the start.
        UnlockBuilders(HiredBuilder);
        StartFarmAndMine();
        Assert.Equal(EMBuildingType.Farmland, City.GetAreaByAddress(FirstPlot)!.m_BuildingData!.m_BuildingType);
        Assert.Equal(EMBuildingType.Mine, City.GetAreaByAddress(FirstPlot + 1)!.m_BuildingData!.m_BuildingType);
    }

    [Fact]
    public void Client_and_server_assign_the_same_builder_to_a_job()
    {
        // The server lists the builders in this order, which differs from the order in the table.
        UnlockBuilders(VipBuilder, HiredBuilder);
        StartFarmAndMine();
        int mineId = City.GetBuildingByType(EMBuildingType.Mine)!.m_InstanceID;
        // The farm takes one builder and the mine the next free one, so it's the mine's job that
        // shows whether both sides choose in the same order. Only agreement is checked, not which
        // builder it is.
        int builderId = City.m_QueueDataMgr.GetQueueDataByBuildingInstanceID(mineId)!.m_ID;
        // The assertion runs inside Edit because that is where the server's saved city can be
        // read.
        _game.Online.Server.Edit(game =>
            Assert.Equal(builderId, game.Save.City.Builders.Single(builder => builder.instanceId == mineId).queueId));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Only_the_VIP_builder_stays_after_the_rental_period(int endTime)
    {
        // A manager of its own, filled by hand, so no server is involved. An end time of 0 or 1
        // lies in the past either way.
        var builders = new QueueDataMgr();
        builders.InitQueue(
        [
            new BuildingQueue { queueId = HiredBuilder, validityTime = endTime },
            new BuildingQueue { queueId = VipBuilder, validityTime = endTime },
        ]);
        // The list contains all three builders, even though only two were passed in. The hired one
        // is locked again, while the VIP builder ignores its end time.
        Assert.Equal([false, true, false], builders.m_QueueDataList.Select(builder => builder.m_Islocked));
    }

    [Fact]
    public void Hired_builder_stays_until_the_rental_period_ends()
    {
        var builders = new QueueDataMgr();
        int endTime = (int)EngineUtil.GetServerTime() + 500;
        builders.InitQueue([new BuildingQueue { queueId = HiredBuilder, validityTime = endTime }]);
        // Only the hired builder has time left: its end time minus the current server time, which
        // is 500. The others show 0.
        Assert.Equal([0, 500, 0], builders.m_QueueDataList.Select(builder => builder.m_UnlockRestTime));
    }

    [Fact]
    public void Instant_construction_reports_its_start_before_its_end()
    {
        // Records the events in the order in which they are raised. Waiting for two entries before
        // comparing keeps a late event from being missed.
        var events = new List<string>();
        using var scope = new Scope();
        EventManager.AddListener(EventNameConstant.EventBuildFinish, _ => events.Add("end"), scope);
        EventManager.AddListener(EventNameConstant.EventBuildBuilding, _ => events.Add("start"), scope);
        Model.OnClickInstantBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        WaitUntil(() => events.Count == 2);
        Assert.Equal(["start", "end"], events);
    }

    [Fact]
    public void VIP_builder_requires_a_VIP_level_and_cannot_be_hired()
    {
        QueueData builder = City.m_QueueDataMgr.GetVIPUnlockQueueData()!;
        // Without the VIP level, the click must neither offer the builder for sale nor unlock it.
        // The same click succeeds after the level has been reached.
        Model.OnClickUnlockQueue(builder.m_ID);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        Assert.True(builder.m_Islocked);

        ReachVipLevelWithBuilder();
        Model.OnClickUnlockQueue(builder.m_ID);
        WaitUntil(() => !builder.m_Islocked);
    }

    [Fact]
    public void VIP_builder_is_available_even_if_the_server_has_already_unlocked_it()
    {
        // The conditional assignment only touches replies that contain an unlock result and leaves
        // others as they are. The client thus sees a failure, yet has to treat the builder as
        // unlocked.
        _game.Online.Server.Faults.EditReply =
            reply => reply.setUnLockBuildingQueueReply?.result = RESULT.BUILDING_FAIL_STATUS;
        ReachVipLevelWithBuilder();
        Model.TryUnlockQueueItemByVIP();
        _game.Online.WaitForReplies();
        Assert.False(City.m_QueueDataMgr.GetVIPUnlockQueueData()!.m_Islocked);
    }

    [Fact]
    public void New_VIP_level_also_applies_to_jobs_in_progress()
    {
        // The upgrade starts before the VIP level rises, so its free time initially comes from the
        // old level.
        Model.OnClickUpgradeBuilding(Castle);
        WaitUntil(() => Castle.Job != null);
        VipPrivilegeConfig level = ReachVipLevelWithBuilder();
        // The event makes the running job take over the free time of the new level. Without that,
        // the benefit would start with the next job only.
        EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        Assert.Equal(level.CityBuildingFreeTime, Castle.Job!.FreeTime);
    }

    [Fact]
    public void Finished_units_can_be_collected_while_others_are_still_in_training()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainTwoSoldiers();
        // A camp that is training can't be upgraded, so its menu must not offer that.
        Assert.DoesNotContain(camp.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.Upgrade);

        // A soldier takes 900 seconds. After 910, the first one is finished and the second one has
        // just begun.
        AdvanceTime(910);
        Assert.Equal((1, 1), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));
        // The count is taken before the collection, so the check holds however many soldiers the
        // player already has.
        int soldierCount = PlayerGame.Roster.GetSoldierData().Count;
        Model.OnClickCollectTrain(camp.m_BuildingType);
        WaitUntil(() => camp.m_FinishedTrainCount == 0);
        WaitUntil(() => PlayerGame.Roster.GetSoldierData().Count == soldierCount + 1);

        // Canceling the last remaining unit requires confirmation.
        Model.OnClickMinusTrain(camp.m_BuildingType, GetFirstUnit(camp).m_Config.TrainingItem);
        Assert.Equal(1, camp.m_RestTrainCount);
    }

    [Fact]
    public void Unit_that_finishes_while_the_others_are_being_collected_stays_in_the_camp()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainTwoSoldiers();
        AdvanceTime(910);
        // The player taps three times before the reply arrives.
        Model.OnClickCollectTrain(camp.m_BuildingType);
        Model.OnClickCollectTrain(camp.m_BuildingType);
        // Ends the second unit's countdown on the client while the first collection is still
        // waiting for its reply. The third tap therefore comes when two units look finished.
        camp.m_TrainTimeEvent!.UpdateTime(camp.m_TrainRestTime);
        Model.OnClickCollectTrain(camp.m_BuildingType);
        _game.Online.WaitForReplies();
        // Only the unit that was finished at the first tap may leave. Clearing the camp on the
        // reply would lose the second one.
        Assert.Equal((0, 1), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));

        // Only the client's countdown was ended early, so the server still needs this time to
        // finish the second unit.
        AdvanceTime(910);
        int soldierCount = PlayerGame.Roster.GetSoldierData().Count;
        Model.OnClickCollectTrain(camp.m_BuildingType);
        WaitUntil(() => PlayerGame.Roster.GetSoldierData().Count == soldierCount + 1);
        Assert.Null(camp.m_CurrTrainingData);
    }

    [Fact]
    public void Camp_is_empty_after_all_units_have_been_collected_even_if_the_server_refused_an_earlier_attempt()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainTwoSoldiers();
        AdvanceTime(910);
        // Rewrites the result of each collection reply, so the client sees a refusal and must keep
        // the finished unit.
        _game.Online.Server.Faults.EditReply = reply => reply.getPlayerBuildingRewardReply?.result = RESULT.RESULT_FAIL;
        Model.OnClickCollectTrain(camp.m_BuildingType);
        _game.Online.WaitForReplies();
        // Removes the fault, because the second collection has to succeed.
        _game.Online.Server.Faults.EditReply = null;
        Assert.Equal(1, camp.m_FinishedTrainCount);

        AdvanceTime(910);
        Model.OnClickCollectTrain(camp.m_BuildingType);
        _game.Online.WaitForReplies();
        // The total covers both units, so nothing may remain of the one whose first collection was
        // refused.
        Assert.Equal(0, camp.m_TotalTrainCount);
    }

    [Fact]
    public void Units_can_be_collected_right_after_paying_for_them_to_finish()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        // With this set, the purchase goes through without a confirmation that the test would have
        // to click.
        City.CityPopupPanelNeedSkip = true;
        TrainTwoSoldiers();
        Model.OnClickSpeedUpTrainByDiamond(camp.m_BuildingType);
        // Collects without waiting for the reply to the payment, as a player who taps quickly
        // would.
        Model.OnClickCollectTrain(camp.m_BuildingType);
        _game.Online.WaitForReplies();
        Assert.Equal(0, camp.m_TotalTrainCount);
    }

    [Fact]
    public void Upgrade_does_not_finish_while_it_is_being_canceled()
    {
        Model.OnClickUpgradeBuilding(Castle);
        WaitUntil(() => Castle.Job != null);
        Model.OnClickUpgradeCancel(Castle);
        BootedGame.MessageBox.m_Btn_ok.Click();
        // Lets the countdown run out after the cancellation has been confirmed but before its
        // reply is handled. Finishing now would raise the castle to level 2 although the upgrade
        // is being canceled.
        Castle.Job!.Countdown.UpdateTime(Castle.Job.SecondsLeft);
        _game.Online.WaitForReplies();
        Assert.Equal((null, 1), (Castle.Job, Castle.m_Level));
        // A canceled upgrade must also give the builder back.
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Building_is_only_removed_if_the_server_refuses_to_cancel_the_removal(bool isRefused)
    {
        BuildingData farm = BuildFarm();
        Model.OnClickRemoveBuilding(farm);
        BootedGame.MessageBox.m_Btn_ok.Click();
        WaitUntil(() => farm.Job != null);
        // Stored now because the job may be gone by the time the value is needed again.
        int secondsLeft = farm.Job!.SecondsLeft;
        // Once the farm is missing from the server's data, the request to cancel its removal gets
        // refused.
        if (isRefused)
            _game.Online.Server.Edit(game => game.Save.City.Buildings.RemoveAll(other => other.id == farm.m_InstanceID));

        Model.OnClickRemoveCancel(farm);
        BootedGame.MessageBox.m_Btn_ok.Click();
        // The removal's countdown ends while the cancellation is pending, so the client can't
        // decide yet whether the farm stays. The reply settles it.
        farm.Job.Countdown.UpdateTime(secondsLeft);
        _game.Online.WaitForReplies();
        // Lets the original removal time pass on the server too. A removal that was canceled
        // correctly must not take effect even then.
        AdvanceTime(secondsLeft);
        // If the cancellation is refused, the removal stands and the plot is empty. Otherwise, the
        // plot still holds the same object.
        Assert.Equal(isRefused ? null : farm, City.GetAreaByAddress(FirstPlot)!.m_BuildingData);
    }

    [Fact]
    public void Suggested_building_can_be_upgraded_right_away()
    {
        // Once the castle and the warehouse are at their maximum level, the camp is the only unlocked building left to upgrade.
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        Castle.m_Level = Castle.m_TopLevel;
        City.m_WarehouseData!.m_Level = City.m_WarehouseData.m_TopLevel;
        Assert.Same(camp, City.GetSuggestUpgradeBuilding());

        // Training makes the camp busy, so it can't be upgraded right away and no suggestion
        // remains.
        camp.StartTraining(GetFirstUnit(camp).m_Config.TrainingItem, 1);
        Assert.Null(City.GetSuggestUpgradeBuilding());

        // The camp is idle again, which leaves the missing food as the reason why there's still no
        // suggestion.
        camp.FinishTrainingInstantly();
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, num = 0 } } });
        Assert.Null(City.GetSuggestUpgradeBuilding());
    }

    [Fact]
    public void Units_can_be_added_to_a_batch_that_finished_while_the_player_was_away()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainData soldier = GetFirstUnit(camp);
        camp.OnRestoreTrainFinish(soldier.m_Config.TrainingItem, totalCount: 2);
        // The count is the new total, not the number of units to add: of 3 units, 2 are already
        // finished and 1 remains. As none was in progress, that one starts with its full training
        // time.
        camp.OnAddTrain(soldier.m_Config.TrainingItem, count: 3);
        Assert.Equal((EMTrainingState.InTraining, soldier.m_Time), (camp.m_TrainState, camp.m_TrainRestTime));
        Assert.Equal((1, 2), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));
    }

    [Fact]
    public void Faster_training_from_research_applies_to_the_current_batch()
    {
        // Effect id by which the test finds the technology that shortens training.
        const int trainingTimeProperty = 17;
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainData soldier = GetFirstUnit(camp);
        int oldTrainingTime = soldier.m_Time;
        camp.StartTraining(soldier.m_Config.TrainingItem, 6);
        // Exactly one unit's time passes, so 1 of the 6 is finished when the research ends.
        AdvanceTime(oldTrainingTime);
        Assert.Equal(1, camp.m_FinishedTrainCount);

        ResearchData technology = City.GetResearchDataListByType(EMResearchType.Development)
            .Find(technology => CityUtil.GetEffectID(technology.m_NextConfig) == trainingTimeProperty)!;
        // Starts the research directly on the client with one second left, which the next step
        // lets run out.
        City.m_ResearchInstituteData!.StartResearch(technology, total: 1, rest: 1);
        AdvanceTime(1);
        Assert.True(soldier.m_Time < oldTrainingTime);
        // The unfinished units are counted again from the time left and the new time per unit. The
        // split between finished and unfinished may shift, but the total has to stay at 6.
        Assert.Equal(CityRules.GetUnfinishedCount(camp.m_TrainRestTime, soldier.m_Time, 6), camp.m_RestTrainCount);
        Assert.Equal(6, camp.m_TotalTrainCount);
    }

    [Fact]
    public void Finished_unit_disappears_from_the_camp_if_the_player_already_got_it()
    {
        // The client shows a finished unit, but the camp is empty on the server.
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int soldier = GetFirstUnit(camp).m_Config.TrainingItem;
        // Sets the state on the client only, so the two sides now disagree.
        camp.OnRestoreTrainFinish(soldier, totalCount: 1);
        Model.OnClickStartTrain(camp.m_BuildingType, soldier);
        WaitUntil(() => camp.IsWorking);
        // The server accepts the new training because its camp is empty. The client has to drop
        // the finished unit then, or it would show (1, 1).
        Assert.Equal((1, 0), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));

        // Creates the disagreement again, this time to resolve it by collecting. The server has no
        // finished unit to give, so the client must stop showing one.
        camp.OnRestoreTrainFinish(soldier, totalCount: 1);
        Model.OnClickCollectTrain(camp.m_BuildingType);
        WaitUntil(() => !camp.HasSomethingToCollect);
    }

    [Fact]
    public void Removing_a_building_frees_its_plot_and_builder()
    {
        BuildingData farm = BuildFarm();
        Model.OnClickRemoveBuilding(farm);
        // The removal only starts after the player has confirmed it.
        BootedGame.MessageBox.m_Btn_ok.Click();
        WaitUntil(() => farm.Job != null);
        AdvanceTime(farm.Job!.SecondsLeft);
        Assert.Equal(EMAreaState.Empty, City.GetAreaByAddress(FirstPlot)!.m_AreaState);
        // The plot and the builder are released separately, so both are checked.
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
    }

    [Fact]
    public void Finishing_research_early_costs_the_current_price()
    {
        ResearchInstituteData academy = City.m_ResearchInstituteData!;
        Model.OnClickResearch(City.GetResearchConfigByID(201)!);
        WaitUntil(() => academy.Work != null);
        City.CityPopupPanelNeedSkip = true;
        // Paying for an upgrade that has just ended must not finish the research that has started since.
        Model.OnClickSpeedupByCoin(EMPropSpeedupType.Upgrading, academy);

        // The price depends on the time left. Halfway through, a price remembered from the start
        // would differ from the current one.
        AdvanceTime(academy.Work!.SecondsLeft / 2);
        // Has to be read before paying, since Work is null once the research has ended.
        int price = academy.Work!.Price;
        int diamonds = PlayerContext.UserBase.Diamond;
        Model.OnClickSpeedUpResearchByDiamond();
        WaitUntil(() => academy.Work == null);
        // The server's clock may be a second ahead.
        Assert.InRange(diamonds - PlayerContext.UserBase.Diamond, price - 1, price);
    }

    [Fact]
    public void No_error_appears_if_the_server_refuses_to_report_the_time_left_after_an_ally_has_helped()
    {
        // Makes both requests for the remaining time fail, while other replies stay unchanged.
        _game.Online.Server.Faults.EditReply = reply =>
        {
            reply.getBuildingQueueReply?.result = RESULT.RESULT_FAIL;
            reply.getBuildingAcademyingReply?.result = RESULT.RESULT_FAIL;
        };
        Model.UpdateBuildingTime();
        Model.UpdateResearchTime();
        _game.Online.WaitForReplies();
        // The client shows its messages as tips, so null means that the player didn't see an
        // error.
        Assert.Null(MainScreenGame.Tip);
    }

    [Fact]
    public void Research_increases_the_output_of_farms()
    {
        ResearchData technology = City.GetResearchConfigByID(201)!;
        Assert.True(technology.RequirementAllQualified);
        Model.OnClickResearch(technology);
        WaitUntil(() => City.m_ResearchInstituteData!.m_CurrResearchData == technology);
        // A technology that is being researched no longer qualifies, which prevents a second
        // start.
        Assert.False(technology.RequirementAllQualified);

        AdvanceTime(City.m_ResearchInstituteData!.m_ResearchRestTime);
        Assert.Equal(1, technology.m_Level);
        // One level adds 4% to the output. The last argument is the number of decimal places
        // compared.
        Assert.Equal(.04f, City.Bonuses.GetOutputBonus(EMBuildingType.Farmland), 4);
    }

    [Fact]
    public void Remaining_time_is_correct_if_the_connection_was_lost_right_after_the_start_of_a_job()
    {
        // Wait for the replies to the login's requests. Otherwise, the connection could end at one of those.
        _game.Online.App.Step(1);
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int unit = GetFirstUnit(camp).m_Config.TrainingItem;
        StartDuringOutage(() => Model.OnClickStartTrain(camp.m_BuildingType, unit), outage: 600);
        WaitUntil(() => camp.Work != null);
        // Of the 900 seconds a unit takes, 600 passed during the outage, so at most 300 remain.
        // The margin covers the time until the client is connected again.
        Assert.InRange(camp.Work!.SecondsLeft, 280, 300);

        StartDuringOutage(() => Model.OnClickAddTrain(camp.m_BuildingType, unit), outage: 100);
        WaitUntil(() => camp.m_RestTrainCount == 2);
        _game.Online.App.Step(1);
        // Up to 300 seconds of the first unit plus 900 of the second, minus the outage of 100,
        // give at most 1100.
        Assert.InRange(camp.Work!.SecondsLeft, 1060, 1100);

        StartDuringOutage(() => Model.OnClickUpgradeBuilding(Castle), outage: 25);
        WaitUntil(() => Castle.Job != null);
        // The outage must have been subtracted here too, but the upgrade must not have ended yet.
        Assert.InRange(Castle.Job!.SecondsLeft, 1, 20);

        void StartDuringOutage(Action start, int outage)
        {
            // Cuts the connection before any further byte of a reply gets through. The server has
            // started the job by then, but the client doesn't know.
            _game.Online.Server.Faults.DisconnectAfterBytes = 0;
            start();
            WaitUntil(() => !NetworkManager.Instance.Connected);
            // The clock moves only after the client has noticed the loss, so the whole outage
            // falls between the start of the job and its late arrival.
            _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(outage));
        }
    }

    [Fact]
    public void New_jobs_never_show_more_than_their_full_time()
    {
        // The client ignores differences of a second, so its clock can stay that far behind.
        long now = EngineUtil.GetServerTime();
        // Goes back 100 seconds first because a direct change to one second less would be ignored.
        // The second call then leaves the clock exactly one second behind.
        EngineUtil.SetServerTime(now - 100);
        EngineUtil.SetServerTime(now - 1);
        Model.OnClickUpgradeBuilding(Castle);
        WaitUntil(() => Castle.Job != null);
        // Subtracting a clock that is one second behind from the end time would give Total + 1, so
        // the client has to cap the value.
        Assert.InRange(Castle.Job!.SecondsLeft, 1, Castle.Job.Total);
    }

    [Fact]
    public void Daily_market_limit_resets_even_if_the_computer_was_asleep()
    {
        MarketData market = City.m_MarketData!;
        market.SetExchangeNum(600);
        // Two days and five hours pass in a single jump of 190,800 seconds, so at least two resets
        // are due at once.
        AdvanceTime(2 * 86400 + 5 * 3600);
        Assert.Equal(0, market.m_DailyExchangeNum);
        int secondsToReset = CityRules.GetSecondsToMarketReset(TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime()));
        // The next countdown has to lead to the coming reset rather than continue from the missed
        // ones. The tolerance covers the seconds spent stepping.
        Assert.Equal(secondsToReset, market.m_ColdDownTimeEvent!.m_Time, tolerance: 2.0);
    }

    [Fact]
    public void Market_keeps_an_exchange_that_already_counts_for_the_next_day()
    {
        const CURRENCY_TYPE ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE;
        _game.Online.Server.Edit(game => game.Pay(ore, game.Amount(ore)));
        MarketData market = City.m_MarketData!;
        // The server's day begins slightly earlier than the client's.
        AdvanceTime(market.m_ColdDownTimeEvent!.m_Time - 4);
        // Waits for the client's last second of the day. The server's new day has begun by then,
        // so it counts the exchange for that day.
        WaitUntil(() => market.m_ColdDownTimeEvent.m_Time == 1);

        Model.OnClickMarkerExchange([new IntIntInt((int)EMResourcesType.Foodstuff, (int)EMResourcesType.Mineral, 100)]);
        // Takes the client past its own reset, which must not wipe out the 100 that the server has
        // already counted.
        _game.Online.App.Step(6);
        Assert.Equal(100, market.m_DailyExchangeNum);
    }

    [Fact]
    public void Exchanges_are_reset_even_if_the_servers_day_begins_slightly_later()
    {
        MarketData market = City.m_MarketData!;
        int secondsLeft = market.m_ColdDownTimeEvent!.m_Time;
        // The moment at which the client expects the new day, in server time.
        long reset = EngineUtil.GetServerTime() + secondsLeft;
        _game.Online.Server.Faults.EditReply = reply =>
        {
            // Up to and including that moment, the server keeps reporting the 100 of the old day.
            // Such a reply can reach the client when it has already reset its counter.
            if (reply.serverTime <= reset) reply.getPlayerBuildingInfoReply?.buildingInfo?.workCount = 100;
        };
        AdvanceTime(secondsLeft - 2);
        // Eight seconds from two seconds before the reset leave time for a late report and for the
        // client to ask again.
        _game.Online.App.Step(8);
        Assert.Equal(0, market.m_DailyExchangeNum);
    }

    /// <summary>
    /// Takes whichever unit comes first in the camp's table, and throws if there is none.
    /// </summary>
    private static TrainData GetFirstUnit(TrainingCampData camp) => camp.m_TrainDataDic.Values.First();

    private void TrainTwoSoldiers()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int soldier = GetFirstUnit(camp).m_Config.TrainingItem;
        Model.OnClickStartTrain(camp.m_BuildingType, soldier);
        // The first unit must be in training before another can be added, so each request waits
        // for the previous one to take effect.
        WaitUntil(() => camp.m_RestTrainCount == 1);
        Model.OnClickAddTrain(camp.m_BuildingType, soldier);
        WaitUntil(() => camp.m_RestTrainCount == 2);
    }

    /// <summary>Builds a farm on the first plot, and waits until it's finished.</summary>
    private BuildingData BuildFarm()
    {
        AreaData plot = City.GetAreaByAddress(FirstPlot)!;
        Model.OnClickStartBuild(plot, EMBuildingType.Farmland);
        // The plot has no building until the server has replied, hence the conditional access.
        WaitUntil(() => plot.m_BuildingData?.Job != null);
        AdvanceTime(plot.m_BuildingData!.Job!.SecondsLeft);
        return plot.m_BuildingData;
    }

    /// <summary>Starts building a farm and a mine in quick succession, without waiting for the server's first reply.</summary>
    private void StartFarmAndMine()
    {
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot + 1)!, EMBuildingType.Mine);
        // Waiting for the mine is enough, since it was requested second. Callers have to unlock a
        // second builder first.
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Mine) == 1);
    }

    /// <summary>Upgrades a building on the client only.</summary>
    private static void FinishUpgrade(BuildingData building)
    {
        // The server never hears of the start. The job exists only so that SpeedUpToFinish runs
        // the regular finish, including what the new level unlocks.
        building.StartUpgrade(total: 2, rest: 1);
        building.SpeedUpToFinish();
    }

    /// <summary>Unlocks builders on both server and client.</summary>
    private void UnlockBuilders(params int[] ids)
    {
        // The ids keep the order in which they were passed, which decides how the server lists its
        // builders. Edit changes the server only, so the client's builders are unlocked separately
        // below.
        _game.Online.Server.Edit(game => game.Save.City.Builders.AddRange(ids.Select(id => new BuildingQueue { queueId = id })));
        foreach (int id in ids) City.m_QueueDataMgr.GetQueueItemByID(id)!.UnlockItem(0);
    }

    /// <summary>Raises the player's VIP level to the first one that comes with a builder, and returns its table row.</summary>
    private VipPrivilegeConfig ReachVipLevelWithBuilder()
    {
        // Throws if no level in the table comes with a builder.
        VipPrivilegeConfig level =
            ConfigDataMgr.Instance.VipPrivilegeConfigs.Value!.Values.First(row => row.PrivilegeCityBuildingSwitch > 0);
        // The experience is added on each side by hand, as the edit alone doesn't tell the client.
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, level.TotalExp));
        PlayerContext.Instance.vipData.AddVIPExp(level.TotalExp, level.VipLevel);
        return level;
    }

    /// <summary>Advances the time on the server. The client's clock follows with the next reply.</summary>
    private void AdvanceTime(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        // The request asks for no particular building. Its purpose is the reply, which carries the
        // server's new time.
        _game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        // Gives the reply time to arrive and the client's countdowns time to react. This adds
        // about a second, so callers compare times with a margin.
        _game.Online.App.Step(1);
    }

    private void WaitUntil(Func<bool> condition) => _game.Online.WaitUntil(condition);
}
