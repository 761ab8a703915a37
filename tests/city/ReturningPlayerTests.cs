using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Everything in the city that continues while the player is away.</summary>
[Collection("Game")]
public sealed class ReturningPlayerTests : IDisposable
{
    private const int Plot = 101, Soldier = 104001101, SecondsPerSoldier = 900, Technology = 201, HiredBuilder = 2;

    private readonly PlayerGame _game = new(prepare: game =>
    {
        List<Building> city = game.Save.City.Buildings;
        Building castle =
            StartJob(EMBuildingType.MainCastle, 400), camp = StartJob(EMBuildingType.SoldierTrainingCamp, SecondsPerSoldier + 100);
        Building academy = StartJob(EMBuildingType.ResearchInstitute, 500), heroes = Find(EMBuildingType.HeroTrainingCamp);
        Building market = Find(EMBuildingType.Market), stage = Find(EMBuildingType.AdvBuilding);
        castle.status = BUILDING_STATUS.BUILDING_STATUS_UPDATE;
        (camp.workStatus, camp.workId, camp.workCount) = (WORK_STATUS.WORK_STATUS_PROGRESS, Soldier, 3);
        (academy.workStatus, academy.workId) = (WORK_STATUS.WORK_STATUS_PROGRESS, Technology);
        academy.helpStatus = HELP_STATUS.HELP_STATUS_PROGRESS;
        (heroes.workStatus, heroes.workId, heroes.workCount) = (WORK_STATUS.WORK_STATUS_REWARD, 1, 2);
        (market.workCount, market.endWork, stage.endWork) = (300, game.Now + 3600, game.Now + 700);
        city.Add(new Building
        {
            id = game.NewId(), buildingId = (int)EMBuildingType.Farmland, baseId = Plot, level = 1,
            startWork = game.Now, startPower = game.Now - 500, endPower = game.Now + 1000,
        });
        // The builder's rental period ended before the job.
        game.Save.City.Builders.Add(new BuildingQueue { queueId = HiredBuilder, instanceId = castle.id, validityTime = game.Now - 5 });

        Building StartJob(EMBuildingType type, int rest)
        {
            Building building = Find(type);
            (building.startTime, building.endTime) = (game.Now - 1000, game.Now + rest);
            return building;
        }

        Building Find(EMBuildingType type) => city.Single(building => building.buildingId == (int)type);
    });

    public ReturningPlayerTests() => _game.Online.WaitUntil(() => City.m_MainCastleData != null);

    private static CityData City => PlayerContext.Instance.cityData;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Everything_in_progress_is_restored_at_login()
    {
        PlayerContext.Instance.cityModel.StartCityModule();
        Assert.Equal((EMBuildingBuildState.InUpgrading, 1400), (City.m_MainCastleData!.m_BuildingBuildState, City.m_MainCastleData.m_UpgradeTotalTime));
        Assert.InRange(City.m_MainCastleData.m_UpgradeRestTime, 390, 400);
        QueueData rented = City.m_QueueDataMgr.GetQueueItemByID(HiredBuilder)!;
        Assert.Equal((City.m_MainCastleData, true), (rented.m_Building, rented.m_Islocked));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
        Assert.Equal((2, 1), (City.m_SoldierCampData!.m_RestTrainCount, City.m_SoldierCampData.m_FinishedTrainCount));
        Assert.Equal(Technology, City.m_ResearchInstituteData!.m_CurrResearchData?.m_ID);
        Assert.InRange(City.GetBuildingByType(EMBuildingType.Farmland)!.m_IncreaseRestTime, 990, 1000);
        Assert.Equal((2, 300), (City.m_HeroCampData!.m_FinishedTrainCount, City.m_MarketData!.m_DailyExchangeNum));
        Assert.InRange(City.m_AdvBuildingData!.m_ColdDownTimeEvent!.m_Time, 690, 700);
        Assert.Equal((true, false), (City.m_ResearchInstituteData.IsHelpRequested, City.m_MainCastleData.IsHelpRequested));
    }

    [Theory]
    [InlineData(BUILDING_STATUS.BUILDING_STATUS_CREATE, EMBuildingBuildState.InBuilding)]
    [InlineData(BUILDING_STATUS.BUILDING_STATUS_REMOVE, EMBuildingBuildState.InRemoving)]
    public void Construction_and_removal_continue_after_login(BUILDING_STATUS status, EMBuildingBuildState state)
    {
        BuildingData farm = City.GetBuildingByType(EMBuildingType.Farmland)!;
        int now = (int)EngineUtil.GetServerTime();
        (farm.m_OriData!.status, farm.m_OriData.startTime, farm.m_OriData.endTime) = (status, now - 100, now + 600);
        PlayerContext.Instance.cityModel.StartCityModule();
        Assert.Equal((state, 700, 600), (farm.m_BuildingBuildState, farm.Job!.Total, farm.Job.SecondsLeft));
    }

    [Fact]
    public void Jobs_that_end_while_the_city_is_loading_finish_normally()
    {
        AdvanceTime(SecondsPerSoldier + 300);
        PlayerContext.Instance.cityModel.StartCityModule();
        AdvanceTime(2);
        Assert.Equal(
            (EMBuildingBuildState.Normal, 2), (City.m_MainCastleData!.m_BuildingBuildState, City.m_MainCastleData.m_Level));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
        Assert.Equal((0, 3), (City.m_SoldierCampData!.m_RestTrainCount, City.m_SoldierCampData.m_FinishedTrainCount));
        Assert.False(City.m_SoldierCampData.IsWorking);
        Assert.Equal((null, 1), (City.m_ResearchInstituteData!.m_CurrResearchData, City.GetResearchLevelByID(Technology)));
    }

    [Fact]
    public void Job_continues_until_the_server_reports_its_builder_as_idle()
    {
        PlayerContext.Instance.cityModel.StartCityModule();
        _game.Online.Server.Edit(game => game.Save.City.Builders.RemoveAll(builder => builder.queueId == HiredBuilder));
        PlayerContext.Instance.cityModel.UpdateBuildingTime();
        AdvanceTime(1);
        Assert.NotNull(City.m_MainCastleData!.Job);
        _game.Online.Server.Edit(game => game.Save.City.Builders.Add(new BuildingQueue { queueId = HiredBuilder }));
        PlayerContext.Instance.cityModel.UpdateBuildingTime();
        _game.Online.WaitUntil(() => City.m_MainCastleData.Job == null);
    }

    private void AdvanceTime(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        _game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        _game.Online.App.Step(1);
    }
}
