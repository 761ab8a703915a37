using Common;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The city's model through the real connection: what the player does, and what becomes of it.</summary>
[Collection("Game")]
public sealed class CityModelTests : IDisposable
{
    private const int FirstField = 101;

    private readonly PlayerGame _game = new(prepare: game =>
    {
        foreach (CURRENCY_TYPE currency in (CURRENCY_TYPE[])[CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE])
            game.Give(currency, 1_000_000);
    });

    public CityModelTests()
    {
        Until(() => City.m_MainCastleData != null);
        Model.StartCityModule();
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_farm_is_built_grows_and_feeds_the_city()
    {
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstField)!, EMBuildingType.Farmland);
        Until(() => City.GetBuildingNumByType(EMBuildingType.Farmland) == 1);
        BuildingData farm = City.GetBuildingsByType(EMBuildingType.Farmland).Single();
        Assert.Equal((EMBuildingBuildState.InBuilding, 0), (farm.m_BuildingBuildState, farm.m_Level));
        Assert.Equal(EMConstructionQueueState.NoEmptyHasLocked, City.m_QueueDataMgr.GetQueueState);

        Pass(farm.Job!.SecondsLeft);
        Assert.Equal((EMBuildingBuildState.Normal, 1), (farm.m_BuildingBuildState, farm.m_Level));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);

        Pass(300);
        Assert.True(farm.m_CanCollect);
        // Also for who comes back only now.
        var restarted = new CityData();
        restarted.SaveBuildingData(
            [new() { id = farm.m_InstanceID, baseId = FirstField, buildingId = (int)EMBuildingType.Farmland, level = 1 }]);
        restarted.InitCityData();
        Assert.True(restarted.GetBuildingByType(EMBuildingType.Farmland)!.m_CanCollect);
        int food = Food;
        _game.Online.Server.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, food));
        Model.OnClickCollect(farm);
        Until(() => !farm.m_CanCollect);
        Assert.InRange(Food, 300, 320);
    }

    [Fact]
    public void A_castle_that_grows_opens_land_and_buildings()
    {
        BuildingData camp = City.m_HeroCampData!;
        Assert.Equal(EMBuildingLockState.Locked, camp.m_BuildingLockState);
        Assert.Equal(EMAreaState.Locked, City.GetAreaByAddress(103)!.m_AreaState);
        Model.OnClickUpgradeBuilding(City.m_MainCastleData!);
        Until(() => City.m_MainCastleData!.Job != null);
        int asked = 0;
        MessagePublisher.Instance.Subscribe<Server.GetPlayerBuildingInfoReply>(reply => asked = reply.buildingInfo!.id);
        Pass(City.m_MainCastleData!.Job!.SecondsLeft);
        Until(() => asked == City.m_MainCastleData.m_InstanceID);
        Assert.Equal(2, City.m_MainCastleData.m_Level);
        Assert.Equal(EMBuildingLockState.NeedUnlock, camp.m_BuildingLockState);
        Assert.Equal(EMAreaState.Empty, City.GetAreaByAddress(103)!.m_AreaState);
        Assert.Equal((2, 1), (City.GetBuildingLimitByType(EMBuildingType.Farmland), City.GetBuildingLimitByType(EMBuildingType.Citizenhouse)));

        // In the end all is open.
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
    public void A_castle_that_grew_while_the_player_was_away_is_announced_once()
    {
        int told = 0;
        using var scope = new Scope();
        EventManager.AddListener(EventNameConstant.EventMainCastleUpgraded, _ => told++, scope);
        City.m_MainCastleData!.m_Level = 2;
        new CityModel().StartCityModule();
        Assert.Equal((1, EMBuildingLockState.Unlocked), (told, City.m_HeroCampData!.m_BuildingLockState));
        new CityModel().StartCityModule();
        Assert.Equal(1, told);
        // What he has seen himself is no news either.
        City.m_MainCastleData.UpgradeFinish(3);
        new CityModel().StartCityModule();
        Assert.Equal(1, told);
    }

    [Fact]
    public void Two_quick_actions_reach_the_plots_they_were_meant_for()
    {
        _game.Online.Server.Edit(game => game.Save.City.Builders.Add(new BuildingQueue { queueId = 2 }));
        City.m_QueueDataMgr.GetQueueItemByID(2)!.UnlockItem(0);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstField)!, EMBuildingType.Farmland);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstField + 1)!, EMBuildingType.Mine);
        Until(() => City.GetBuildingNumByType(EMBuildingType.Mine) == 1);
        Assert.Equal(EMBuildingType.Farmland, City.GetAreaByAddress(FirstField)!.m_BuildingData!.m_BuildingType);
        Assert.Equal(EMBuildingType.Mine, City.GetAreaByAddress(FirstField + 1)!.m_BuildingData!.m_BuildingType);
    }

    [Fact]
    public void A_job_has_the_same_builder_on_both_sides()
    {
        int[] came = [3, 2];
        _game.Online.Server.Edit(game => game.Save.City.Builders.AddRange(came.Select(id => new BuildingQueue { queueId = id })));
        foreach (int id in came) City.m_QueueDataMgr.GetQueueItemByID(id)!.UnlockItem(0);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstField)!, EMBuildingType.Farmland);
        Model.OnClickStartBuild(City.GetAreaByAddress(FirstField + 1)!, EMBuildingType.Mine);
        Until(() => City.GetBuildingNumByType(EMBuildingType.Mine) == 1);
        int busy = City.GetBuildingByType(EMBuildingType.Mine)!.m_InstanceID;
        _game.Online.Server.Edit(game => Assert.Equal(
            City.m_QueueDataMgr.GetQueueDataByBuildingInstanceID(busy)!.m_ID,
            game.Save.City.Builders.Single(builder => builder.instanceId == busy).queueId));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Only_the_builder_of_the_VIP_level_stays_without_an_end(int end)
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
    public void What_is_built_at_once_begins_before_it_ends()
    {
        var told = new List<string>();
        using var scope = new Scope();
        foreach (string notice in (string[])[EventNameConstant.EventBuildFinish, EventNameConstant.EventBuildBuilding])
            EventManager.AddListener(notice, _ => told.Add(notice), scope);
        Model.OnClickInstantBuild(City.GetAreaByAddress(FirstField)!, EMBuildingType.Farmland);
        Until(() => told.Count == 2);
        Assert.Equal([EventNameConstant.EventBuildBuilding, EventNameConstant.EventBuildFinish], told);
    }

    [Fact]
    public void The_builder_of_the_VIP_level_can_not_be_rented()
    {
        QueueData builder = City.m_QueueDataMgr.GetVIPUnlockQueueData()!;
        Model.OnClickUnlockQueue(builder.m_ID);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.PopUpPanel));
        Assert.True(builder.m_Islocked);

        Model.OnClickUpgradeBuilding(City.m_MainCastleData!);
        Until(() => City.m_MainCastleData!.Job != null);
        VipPrivilegeConfig level =
            ConfigDataMgr.Instance.VipPrivilegeConfigs.Value!.Values.First(row => row.PrivilegeCityBuildingSwitch > 0);
        _game.Online.Server.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, level.TotalExp));
        PlayerContext.Instance.vipData.AddVIPExp(level.TotalExp, level.VipLevel);
        Model.OnClickUnlockQueue(builder.m_ID);
        Until(() => !builder.m_Islocked);
        EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        Assert.Equal(level.CityBuildingFreeTime, City.m_MainCastleData!.Job!.FreeTime);
    }

    [Fact]
    public void A_camp_counts_its_units_and_hands_them_over()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int soldier = camp.m_TrainDataDic.Values.First().m_Config.TrainingItem;
        Model.OnClickStartTrain(camp.m_BuildingType, soldier);
        Until(() => camp.m_RestTrainCount == 1);
        Model.OnClickAddTrain(camp.m_BuildingType, soldier);
        Until(() => camp.m_RestTrainCount == 2);
        Assert.DoesNotContain(camp.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.Upgrade);
        Pass(910);
        Assert.Equal((1, 1), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));

        int held = PlayerGame.Owned.GetSoldierData().Count;
        Model.OnClickCollectTrain(camp.m_BuildingType);
        Until(() => camp.m_FinishedTrainCount == 0);
        Until(() => PlayerGame.Owned.GetSoldierData().Count == held + 1);
        Model.OnClickMinusTrain(camp.m_BuildingType, soldier);
        Assert.Equal(1, camp.m_RestTrainCount);
    }

    [Fact]
    public void An_idle_builder_leads_to_a_building_that_can_grow_now()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        City.m_MainCastleData!.m_Level = City.m_MainCastleData.m_TopLevel;
        City.m_WarehouseData!.m_Level = City.m_WarehouseData.m_TopLevel;
        Assert.Same(camp, City.GetSuggestUpgradeBuilding());
        camp.StartTraining(camp.m_TrainDataDic.Values.First().m_Config.TrainingItem, 1);
        // All others are locked.
        Assert.Null(City.GetSuggestUpgradeBuilding());

        camp.FinishTrainingInstantly();
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, num = 0 } } });
        Assert.Null(City.GetSuggestUpgradeBuilding());
    }

    [Fact]
    public void A_camp_trains_on_after_a_batch_was_finished_while_the_player_was_away()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainData soldier = camp.m_TrainDataDic.Values.First();
        camp.OnRestoreTrainFinish(soldier.m_Config.TrainingItem, 2);
        camp.OnAddTrain(soldier.m_Config.TrainingItem, 3);
        Assert.Equal((EMTrainingState.InTraining, 1, 2, soldier.m_Time),
            (camp.m_TrainState, camp.m_RestTrainCount, camp.m_FinishedTrainCount, camp.m_TrainRestTime));
    }

    [Fact]
    public void Research_that_speeds_training_up_counts_for_the_running_batch_as_on_the_server()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        TrainData soldier = camp.m_TrainDataDic.Values.First();
        int unitTime = soldier.m_Time;
        camp.StartTraining(soldier.m_Config.TrainingItem, 6);
        Pass(unitTime);
        Assert.Equal(1, camp.m_FinishedTrainCount);

        ResearchData drill = City.GetResearchDataListByType(EMResearchType.Development)
            .Find(research => CityUtil.GetEffectID(research.m_NextConfig) == 17)!;
        City.m_ResearchInstituteData!.StartResearch(drill, 1, 1);
        Pass(1);
        Assert.True(soldier.m_Time < unitTime);
        Assert.Equal(CityRules.GetUnfinishedCount(camp.m_TrainRestTime, soldier.m_Time, 6), camp.m_RestTrainCount);
        Assert.Equal(6, camp.m_TotalTrainCount);
    }

    [Fact]
    public void A_unit_that_the_server_handed_over_early_does_not_haunt_the_camp()
    {
        SoldierTrainingCampData camp = City.m_SoldierCampData!;
        int soldier = camp.m_TrainDataDic.Values.First().m_Config.TrainingItem;
        camp.OnRestoreTrainFinish(soldier, 1);
        Model.OnClickStartTrain(camp.m_BuildingType, soldier);
        Until(() => camp.IsWorking);
        Assert.Equal((1, 0), (camp.m_RestTrainCount, camp.m_FinishedTrainCount));

        camp.OnRestoreTrainFinish(soldier, 1);
        Model.OnClickCollectTrain(camp.m_BuildingType);
        Until(() => !camp.HasSomethingToCollect);
    }

    [Fact]
    public void A_building_that_is_torn_down_leaves_its_plot_and_its_builder()
    {
        AreaData plot = City.GetAreaByAddress(FirstField)!;
        Model.OnClickStartBuild(plot, EMBuildingType.Farmland);
        Until(() => plot.m_BuildingData?.Job != null);
        BuildingData farm = plot.m_BuildingData!;
        Pass(farm.Job!.SecondsLeft);
        Model.OnClickRemoveBuilding(farm);
        BootedGame.MessageBox.m_Btn_ok.Click();
        Until(() => farm.Job != null);
        Pass(farm.Job!.SecondsLeft);
        Assert.Equal((EMAreaState.Empty, EMConstructionQueueState.HasEmpty), (plot.m_AreaState, City.m_QueueDataMgr.GetQueueState));
    }

    [Fact]
    public void A_research_that_is_ended_costs_what_the_player_was_told()
    {
        ResearchInstituteData academy = City.m_ResearchInstituteData!;
        Model.OnClickResearch(City.GetResearchConfigByID(201)!);
        Until(() => academy.Running != null);
        City.CityPopupPanelNeedSkip = true;
        // Who taps for an upgrade that has just ended doesn't pay for what has begun since.
        Model.OnClickSpeedupByCoin(EMPropSpeedupType.Upgrading, academy);
        Pass(academy.Running!.SecondsLeft / 2);
        (int price, int diamonds) = (academy.Running!.Price, PlayerContext.UserBase.Diamond);
        Model.OnClickSpeedUpResearchByDiamond();
        Until(() => academy.Running == null);
        // The server may be a second ahead.
        Assert.InRange(diamonds - PlayerContext.UserBase.Diamond, price - 1, price);
    }

    [Fact]
    public void Research_strengthens_the_city()
    {
        ResearchData ploughs = City.GetResearchConfigByID(201)!;
        Assert.True(ploughs.RequirementAllQualified);
        Model.OnClickResearch(ploughs);
        Until(() => City.m_ResearchInstituteData!.m_CurrResearchData == ploughs);
        Assert.False(ploughs.RequirementAllQualified);
        Pass(City.m_ResearchInstituteData!.m_ResearchRestTime);
        Assert.Equal(1, ploughs.m_Level);
        Assert.Equal(.04f, City.Bonuses.GetOutputBonus(EMBuildingType.Farmland), 4);
    }

    [Fact]
    public void The_markets_day_ends_at_its_hour_though_the_computer_slept_through_one()
    {
        MarketData market = City.m_MarketData!;
        market.SetExchangeNum(600);
        Pass(2 * 86400 + 5 * 3600);
        Assert.Equal(0, market.m_DailyExchangeNum);
        Assert.Equal(
            CityRules.GetSecondsToMarketReset(TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime())),
            market.m_ColdDownTimeEvent!.m_Time, 2.0);
    }

    private static int Food => PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);

    /// <summary>Lets time pass for the server, and for the client with the server's next word.</summary>
    private void Pass(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        _game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        _game.Online.App.Step(1);
    }

    private void Until(Func<bool> condition) => _game.Online.WaitUntil(condition);
}
