using Common;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The player's actions in the city, with the local server behind them.</summary>
[Collection("Game")]
public sealed class CityModelTests : IDisposable
{
    private const int FirstPlot = 101;

    private readonly PlayerGame _game = new(prepare: game =>
    {
        foreach (CURRENCY_TYPE currency in (CURRENCY_TYPE[])[CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE])
            game.Give(currency, 1_000_000);
    });

    public CityModelTests()
    {
        WaitUntil(() => City.m_MainCastleData != null);
        Model.StartCityModule();
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void New_farm_can_be_harvested_after_a_while()
    {
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Farmland) == 1);
        BuildingData farm = City.GetBuildingsByType(EMBuildingType.Farmland).Single();
        Assert.Equal((EMBuildingBuildState.InBuilding, 0), (farm.m_BuildingBuildState, farm.m_Level));
        Assert.Equal(EMConstructionQueueState.NoEmptyHasLocked, City.m_QueueDataMgr.GetQueueState);

        AdvanceTime(farm.Job!.SecondsLeft);
        Assert.Equal((EMBuildingBuildState.Normal, 1), (farm.m_BuildingBuildState, farm.m_Level));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);

        AdvanceTime(300);
        Assert.True(farm.m_CanCollect);
        // The same is true after a restart.
        var restarted = new CityData();
        restarted.SaveBuildingData(
            [new() { id = farm.m_InstanceID, baseId = FirstPlot, buildingId = (int)EMBuildingType.Farmland, level = 1 }]);
        restarted.InitCityData();
        Assert.True(restarted.GetBuildingByType(EMBuildingType.Farmland)!.m_CanCollect);
        int food = Food;
        _game.Online.Server.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, food));
        Model.OnClickCollect(farm);
        WaitUntil(() => !farm.m_CanCollect);
        Assert.InRange(Food, 300, 320);
    }

    [Fact]
    public void Upgrading_the_castle_unlocks_land_and_buildings()
    {
        BuildingData camp = City.m_HeroCampData!;
        Assert.Equal(EMBuildingLockState.Locked, camp.m_BuildingLockState);
        Assert.Equal(EMAreaState.Locked, City.GetAreaByAddress(103)!.m_AreaState);
        Model.OnClickUpgradeBuilding(City.m_MainCastleData!);
        WaitUntil(() => City.m_MainCastleData!.Job != null);
        int asked = 0;
        MessagePublisher.Instance.Subscribe<Server.GetPlayerBuildingInfoReply>(reply => asked = reply.buildingInfo!.id);
        AdvanceTime(City.m_MainCastleData!.Job!.SecondsLeft);
        WaitUntil(() => asked == City.m_MainCastleData.m_InstanceID);
        Assert.Equal(2, City.m_MainCastleData.m_Level);
        Assert.Equal(EMBuildingLockState.NeedUnlock, camp.m_BuildingLockState);
        Assert.Equal(EMAreaState.Empty, City.GetAreaByAddress(103)!.m_AreaState);
        Assert.Equal((2, 1), (City.GetBuildingLimitByType(EMBuildingType.Farmland), City.GetBuildingLimitByType(EMBuildingType.Citizenhouse)));

        // At the maximum level, everything is unlocked.
        while (City.m_MainCastleData.m_Level < City.m_MainCastleData.m_TopLevel)
        {
            City.m_MainCastleData.StartUpgrade(2, 1);
            City.m_MainCastleData.SpeedUpToFinish();
        }
        Assert.DoesNotContain(
            EMBuildingLockState.Locked, City.m_BuildingDataDic.Values.Select(building => building.m_BuildingLockState));
        Assert.DoesNotContain(EMAreaState.Locked, City.m_AreaDataDic.Values.Select(area => area.m_AreaState));
    }

    [Fact]
    public void Castle_upgrade_is_announced_once_if_it_finished_while_the_player_was_away()
    {
        int told = 0;
        using var scope = new Scope();
        EventManager.AddListener(EventNameConstant.EventMainCastleUpgraded, _ => told++, scope);
        City.m_MainCastleData!.m_Level = 2;
        new CityModel().StartCityModule();
        Assert.Equal((1, EMBuildingLockState.Unlocked), (told, City.m_HeroCampData!.m_BuildingLockState));
        new CityModel().StartCityModule();
        Assert.Equal(1, told);
        // Upgrades that finish during the session aren't announced again.
        City.m_MainCastleData.UpgradeFinish(3);
        new CityModel().StartCityModule();
        Assert.Equal(1, told);
    }

    [Fact]
    public void Two_buildings_started_in_quick_succession_end_up_on_the_right_plots()
    {
        _game.Online.Server.Edit(game => game.Save.City.Builders.Add(new BuildingQueue { queueId = 2 }));
        City.m_QueueDataMgr.GetQueueItemByID(2)!.UnlockItem(0);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot + 1)!, EMBuildingType.Mine);
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Mine) == 1);
        Assert.Equal(EMBuildingType.Farmland, City.GetAreaByAddress(FirstPlot)!.m_BuildingData!.m_BuildingType);
        Assert.Equal(EMBuildingType.Mine, City.GetAreaByAddress(FirstPlot + 1)!.m_BuildingData!.m_BuildingType);
    }

    [Fact]
    public void Client_and_server_assign_the_same_builder_to_a_job()
    {
        int[] came = [3, 2];
        _game.Online.Server.Edit(game => game.Save.City.Builders.AddRange(came.Select(id => new BuildingQueue { queueId = id })));
        foreach (int id in came) City.m_QueueDataMgr.GetQueueItemByID(id)!.UnlockItem(0);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstPlot + 1)!, EMBuildingType.Mine);
        WaitUntil(() => City.GetBuildingNumByType(EMBuildingType.Mine) == 1);
        int busy = City.GetBuildingByType(EMBuildingType.Mine)!.m_InstanceID;
        _game.Online.Server.Edit(game => Assert.Equal(
            City.m_QueueDataMgr.GetQueueDataByBuildingInstanceID(busy)!.m_ID,
            game.Save.City.Builders.Single(builder => builder.instanceId == busy).queueId));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Only_the_VIP_builder_stays_without_a_time_limit(int end)
    {
        var builders = new QueueDataMgr();
        builders.InitQueue(
            [new BuildingQueue { queueId = 2, validityTime = end }, new BuildingQueue { queueId = 3, validityTime = end }]);
        Assert.Equal([false, true, false], builders.m_QueueDataList.Select(builder => builder.m_Islocked));

        builders = new QueueDataMgr();
        builders.InitQueue([new BuildingQueue { queueId = 2, validityTime = (int)EngineUtil.GetServerTime() + 500 }]);
        Assert.Equal([0, 500, 0], builders.m_QueueDataList.Select(builder => builder.m_UnlockRestTime));
    }

    [Fact]
    public void Instant_construction_reports_its_start_before_its_end()
    {
        var told = new List<string>();
        using var scope = new Scope();
        foreach (string notice in (string[])[EventNameConstant.EventBuildFinish, EventNameConstant.EventBuildBuilding])
            EventManager.AddListener(notice, _ => told.Add(notice), scope);
        Model.OnClickInstantBuild(City.GetAreaByAddress(FirstPlot)!, EMBuildingType.Farmland);
        WaitUntil(() => told.Count == 2);
        Assert.Equal([EventNameConstant.EventBuildBuilding, EventNameConstant.EventBuildFinish], told);
    }

    [Fact]
    public void VIP_builder_comes_with_the_VIP_level_and_cannot_be_hired()
    {
        QueueData builder = City.m_QueueDataMgr.GetVIPUnlockQueueData()!;
        Model.OnClickUnlockQueue(builder.m_ID);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        Assert.True(builder.m_Islocked);

        Model.OnClickUpgradeBuilding(City.m_MainCastleData!);
        WaitUntil(() => City.m_MainCastleData!.Job != null);
        VipPrivilegeConfig level =
            ConfigDataMgr.Instance.VipPrivilegeConfigs.Value!.Values.First(row => row.PrivilegeCityBuildingSwitch > 0);
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, level.TotalExp));
        PlayerContext.Instance.vipData.AddVIPExp(level.TotalExp, level.VipLevel);
        Model.OnClickUnlockQueue(builder.m_ID);
        WaitUntil(() => !builder.m_Islocked);
        EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        Assert.Equal(level.CityBuildingFreeTime, City.m_MainCastleData!.Job!.FreeTime);
    }

    [Fact]
    public void Finished_units_can_be_collected_while_others_are_still_in_training()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int soldier = camp.m_TrainDataDic.Values.First().m_Config.TrainingItem;
        Model.OnClickStartTrain(camp.m_BuildingType, soldier);
        WaitUntil(() => camp.m_RestTrainCount == 1);
        Model.OnClickAddTrain(camp.m_BuildingType, soldier);
        WaitUntil(() => camp.m_RestTrainCount == 2);
        Assert.DoesNotContain(camp.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.Upgrade);
        AdvanceTime(910);
        Assert.Equal((1, 1), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));

        int held = PlayerGame.Roster.GetSoldierData().Count;
        Model.OnClickCollectTrain(camp.m_BuildingType);
        WaitUntil(() => camp.m_FinishedTrainCount == 0);
        WaitUntil(() => PlayerGame.Roster.GetSoldierData().Count == held + 1);
        Model.OnClickMinusTrain(camp.m_BuildingType, soldier);
        Assert.Equal(1, camp.m_RestTrainCount);
    }

    [Fact]
    public void Suggested_building_can_be_upgraded_right_away()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        City.m_MainCastleData!.m_Level = City.m_MainCastleData.m_TopLevel;
        City.m_WarehouseData!.m_Level = City.m_WarehouseData.m_TopLevel;
        Assert.Same(camp, City.GetSuggestUpgradeBuilding());
        camp.StartTraining(camp.m_TrainDataDic.Values.First().m_Config.TrainingItem, 1);
        // All other buildings are locked.
        Assert.Null(City.GetSuggestUpgradeBuilding());

        camp.FinishTrainingInstantly();
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, num = 0 } } });
        Assert.Null(City.GetSuggestUpgradeBuilding());
    }

    [Fact]
    public void Camp_can_add_units_to_a_batch_that_finished_while_the_player_was_away()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainData soldier = camp.m_TrainDataDic.Values.First();
        camp.OnRestoreTrainFinish(soldier.m_Config.TrainingItem, 2);
        camp.OnAddTrain(soldier.m_Config.TrainingItem, 3);
        Assert.Equal((EMTrainingState.InTraining, 1, 2, soldier.m_Time),
            (camp.m_TrainState, camp.m_RestTrainCount, camp.m_FinishedTrainCount, camp.m_TrainRestTime));
    }

    [Fact]
    public void Faster_training_from_research_applies_to_the_current_batch()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainData soldier = camp.m_TrainDataDic.Values.First();
        int unitTime = soldier.m_Time;
        camp.StartTraining(soldier.m_Config.TrainingItem, 6);
        AdvanceTime(unitTime);
        Assert.Equal(1, camp.m_FinishedTrainCount);

        ResearchData drill = City.GetResearchDataListByType(EMResearchType.Development)
            .Find(research => CityUtil.GetEffectID(research.m_NextConfig) == 17)!;
        City.m_ResearchInstituteData!.StartResearch(drill, 1, 1);
        AdvanceTime(1);
        Assert.True(soldier.m_Time < unitTime);
        Assert.Equal(CityRules.GetUnfinishedCount(camp.m_TrainRestTime, soldier.m_Time, 6), camp.m_RestTrainCount);
        Assert.Equal(6, camp.m_TotalTrainCount);
    }

    [Fact]
    public void Camp_is_empty_after_the_server_delivered_a_unit_early()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int soldier = camp.m_TrainDataDic.Values.First().m_Config.TrainingItem;
        camp.OnRestoreTrainFinish(soldier, 1);
        Model.OnClickStartTrain(camp.m_BuildingType, soldier);
        WaitUntil(() => camp.IsWorking);
        Assert.Equal((1, 0), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));

        camp.OnRestoreTrainFinish(soldier, 1);
        Model.OnClickCollectTrain(camp.m_BuildingType);
        WaitUntil(() => !camp.HasSomethingToCollect);
    }

    [Fact]
    public void Removing_a_building_frees_its_plot_and_builder()
    {
        AreaData plot = City.GetAreaByAddress(FirstPlot)!;
        Model.OnClickStartBuild(plot, EMBuildingType.Farmland);
        WaitUntil(() => plot.m_BuildingData?.Job != null);
        BuildingData farm = plot.m_BuildingData!;
        AdvanceTime(farm.Job!.SecondsLeft);
        Model.OnClickRemoveBuilding(farm);
        BootedGame.MessageBox.m_Btn_ok.Click();
        WaitUntil(() => farm.Job != null);
        AdvanceTime(farm.Job!.SecondsLeft);
        Assert.Equal((EMAreaState.Empty, EMConstructionQueueState.HasEmpty), (plot.m_AreaState, City.m_QueueDataMgr.GetQueueState));
    }

    [Fact]
    public void Finishing_research_instantly_costs_the_price_shown()
    {
        ResearchInstituteData academy = City.m_ResearchInstituteData!;
        Model.OnClickResearch(City.GetResearchConfigByID(201)!);
        WaitUntil(() => academy.CurrentJob != null);
        City.CityPopupPanelNeedSkip = true;
        // Paying for an upgrade that has just ended must not finish the research that has started since.
        Model.OnClickSpeedupByCoin(EMPropSpeedupType.Upgrading, academy);
        AdvanceTime(academy.CurrentJob!.SecondsLeft / 2);
        (int price, int diamonds) = (academy.CurrentJob!.Price, PlayerContext.UserBase.Diamond);
        Model.OnClickSpeedUpResearchByDiamond();
        WaitUntil(() => academy.CurrentJob == null);
        // The server's clock may be a second ahead.
        Assert.InRange(diamonds - PlayerContext.UserBase.Diamond, price - 1, price);
    }

    [Fact]
    public void Research_increases_the_output_of_farms()
    {
        ResearchData ploughs = City.GetResearchConfigByID(201)!;
        Assert.True(ploughs.RequirementAllQualified);
        Model.OnClickResearch(ploughs);
        WaitUntil(() => City.m_ResearchInstituteData!.m_CurrResearchData == ploughs);
        Assert.False(ploughs.RequirementAllQualified);
        AdvanceTime(City.m_ResearchInstituteData!.m_ResearchRestTime);
        Assert.Equal(1, ploughs.m_Level);
        Assert.Equal(.04f, City.Bonuses.GetOutputBonus(EMBuildingType.Farmland), 4);
    }

    [Fact]
    public void Market_resets_on_time_after_the_computer_was_asleep()
    {
        MarketData market = City.m_MarketData!;
        market.SetExchangeNum(600);
        AdvanceTime(2 * 86400 + 5 * 3600);
        Assert.Equal(0, market.m_DailyExchangeNum);
        Assert.Equal(
            CityRules.GetSecondsToMarketReset(TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime())),
            market.m_ColdDownTimeEvent!.m_Time, 2.0);
    }

    private static int Food => PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);

    /// <summary>Advances the time on the server. The client's clock follows with the next reply.</summary>
    private void AdvanceTime(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        _game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        _game.Online.App.Step(1);
    }

    private void WaitUntil(Func<bool> condition) => _game.Online.WaitUntil(condition);
}
