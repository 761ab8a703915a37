/*
 * Logs in to a save with jobs, boosts and countdowns already under way, and checks that the client
 * picks them up correctly. The constructor only waits for the loaded data and adds no scene. Each
 * test calls StartCityModule itself, which turns the data into running jobs, so it can first
 * change the data or let time pass. Expected numbers follow from the offsets to the server's
 * current time in PrepareCity.
 */
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Tests everything in the city that continues while the player is away.</summary>
[Collection("Game")]
public sealed class ReturningPlayerTests : IDisposable
{
    private const int FirstPlot = 101, Soldier = 104001101, SecondsPerSoldier = 900, Technology = 201, HiredBuilder = 2;

    private readonly PlayerGame _game = new(prepare: PrepareCity);

    public ReturningPlayerTests() => _game.Online.WaitUntil(() => City.m_MainCastleData != null);

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static MainCastleData Castle => City.m_MainCastleData!;
    private static SoldierTrainingCampData SoldierCamp => City.m_SoldierCampData!;
    private static ResearchInstituteData Academy => City.m_ResearchInstituteData!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Jobs_in_progress_continue_after_login()
    {
        Model.StartCityModule();
        // The upgrade began 1000 seconds ago and has 400 left, which makes 1400 in total.
        Assert.Equal((EMBuildingBuildState.InUpgrading, 1400), (Castle.m_BuildingBuildState, Castle.m_UpgradeTotalTime));
        // Leaves up to ten seconds for the login, as the clock may run on meanwhile. Other tests
        // use the same margin.
        Assert.InRange(Castle.m_UpgradeRestTime, 390, 400);
        // Of three soldiers, 1000 seconds of training are left at 900 each. This is more than one
        // soldier's time, so two are still to come and one is done.
        Assert.Equal((2, 1), (SoldierCamp.m_RestTrainCount, SoldierCamp.m_FinishedTrainCount));
        Assert.Equal(Technology, Academy.m_CurrResearchData?.m_ID);
        Assert.Equal((true, false), (Academy.IsHelpRequested, Castle.IsHelpRequested));
    }

    [Fact]
    public void Hired_builder_finishes_the_current_job_even_after_the_rental_period_ends()
    {
        Model.StartCityModule();
        QueueData builder = City.m_QueueDataMgr.GetQueueItemByID(HiredBuilder)!;
        // The builder counts as locked because the rental is over, yet keeps the castle as its
        // job.
        Assert.Equal((Castle, true), (builder.m_Building, builder.m_Islocked));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
    }

    [Fact]
    public void Requirements_leave_out_a_busy_builder_whose_rental_period_has_ended()
    {
        Model.StartCityModule();
        BuildingData farm = City.GetBuildingByType(EMBuildingType.Farmland)!;
        // Occupies the other builder with the farm, so that both are busy.
        City.m_QueueDataMgr.AddToQueue(farm);

        CityBuildingLevelUpConfig level =
            ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)EMBuildingType.Market, 2)!;
        IEnumerable<string> busyBuilders = Requirement.GetAllForLevel(level)
            .Where(requirement => requirement.Kind == EMRequirementType.QueueUsing)
            .Select(requirement => requirement.Name);
        // Only the farm is named: waiting for the castle wouldn't help, as its builder is no
        // longer rented afterwards.
        Assert.Equal([farm.m_BuildingName], busyBuilders);
    }

    [Fact]
    public void Boosts_and_cooldowns_continue_after_login()
    {
        Model.StartCityModule();
        Assert.InRange(City.GetBuildingByType(EMBuildingType.Farmland)!.m_IncreaseRestTime, 990, 1000);
        Assert.InRange(City.m_AdvBuildingData!.m_ColdDownTimeEvent!.m_Time, 690, 700);
        Assert.Equal(2, City.m_HeroCampData!.m_FinishedTrainCount);
        Assert.Equal(300, City.m_MarketData!.m_DailyExchangeNum);
    }

    [Theory]
    [InlineData(BUILDING_STATUS.BUILDING_STATUS_CREATE, EMBuildingBuildState.InBuilding)]
    [InlineData(BUILDING_STATUS.BUILDING_STATUS_REMOVE, EMBuildingBuildState.InRemoving)]
    public void Construction_and_removal_continue_after_login(BUILDING_STATUS status, EMBuildingBuildState state)
    {
        BuildingData farm = City.GetBuildingByType(EMBuildingType.Farmland)!;
        int now = (int)EngineUtil.GetServerTime();
        // Changes the loaded data before the module starts, as the jobs are created from it.
        // Starting 100 seconds ago and ending in 600 gives a total of 700.
        farm.m_OriData!.status = status;
        farm.m_OriData.startTime = now - 100;
        farm.m_OriData.endTime = now + 600;
        Model.StartCityModule();
        Assert.Equal((state, 700, 600), (farm.m_BuildingBuildState, farm.Job!.Total, farm.Job.SecondsLeft));
    }

    [Fact]
    public void Jobs_that_end_while_the_city_is_loading_finish_normally()
    {
        // Passes 1200 seconds, more than the 400, 500 and 1000 that the jobs have left, so they
        // are all overdue when the module starts.
        AdvanceTime(SecondsPerSoldier + 300);
        Model.StartCityModule();
        AdvanceTime(2);
        Assert.Equal((EMBuildingBuildState.Normal, 2), (Castle.m_BuildingBuildState, Castle.m_Level));
        Assert.Equal(EMConstructionQueueState.HasEmpty, City.m_QueueDataMgr.GetQueueState);
        Assert.False(SoldierCamp.IsWorking);
        Assert.Equal((0, 3), (SoldierCamp.m_RestTrainCount, SoldierCamp.m_FinishedTrainCount));
        Assert.Equal((null, 1), (Academy.m_CurrResearchData, City.GetResearchLevelByID(Technology)));
    }

    [Fact]
    public void Job_continues_until_the_server_reports_its_builder_as_idle()
    {
        Model.StartCityModule();
        // Removes the builder from the server's list, so the next report says nothing about it.
        // The castle's own countdown still has minutes to go.
        _game.Online.Server.Edit(game => game.Save.City.Builders.RemoveAll(builder => builder.queueId == HiredBuilder));
        Model.UpdateBuildingTime();
        AdvanceTime(1);
        Assert.NotNull(Castle.Job);

        // Adds the builder again without a building, which reports it as idle. This ends the job,
        // although its countdown isn't over.
        _game.Online.Server.Edit(game => game.Save.City.Builders.Add(new BuildingQueue { queueId = HiredBuilder }));
        Model.UpdateBuildingTime();
        _game.Online.WaitUntil(() => Castle.Job == null);
    }

    /// <summary>Sets up jobs, boosts and countdowns that were started before the player logged in.</summary>
    private static void PrepareCity(GameSession game)
    {
        Building castle = StartJob(EMBuildingType.MainCastle, secondsLeft: 400);
        castle.status = BUILDING_STATUS.BUILDING_STATUS_UPDATE;
        // The builder's rental period has ended, but the castle upgrade is still in progress.
        game.Save.City.Builders.Add(
            new BuildingQueue { queueId = HiredBuilder, instanceId = castle.id, validityTime = game.Now - 5 });

        // Leaves 1000 seconds, deliberately no multiple of the time per soldier, so that one
        // soldier is partly trained.
        Building soldierCamp = StartJob(EMBuildingType.SoldierTrainingCamp, SecondsPerSoldier + 100);
        soldierCamp.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        soldierCamp.workId = Soldier;
        soldierCamp.workCount = 3;

        Building academy = StartJob(EMBuildingType.ResearchInstitute, secondsLeft: 500);
        academy.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        academy.workId = Technology;
        academy.helpStatus = HELP_STATUS.HELP_STATUS_PROGRESS;

        Building heroCamp = Find(EMBuildingType.HeroTrainingCamp);
        // This training is already complete, so its two units only wait to be collected.
        heroCamp.workStatus = WORK_STATUS.WORK_STATUS_REWARD;
        heroCamp.workId = 1;
        heroCamp.workCount = 2;

        // For the market, the work count holds the amount exchanged today.
        Building market = Find(EMBuildingType.Market);
        market.workCount = 300;
        market.endWork = game.Now + 3600;
        Find(EMBuildingType.AdvBuilding).endWork = game.Now + 700;

        game.Save.City.Buildings.Add(new Building
        {
            id = game.NewId(),
            buildingId = (int)EMBuildingType.Farmland,
            baseId = FirstPlot,
            level = 1,
            startWork = game.Now,
            startPower = game.Now - 500,
            endPower = game.Now + 1000,
        });

        // Starts each job 1000 seconds in the past, so its total time is 1000 plus the seconds
        // left. Status fields are left to the caller, as they differ between upgrades and other
        // work.
        Building StartJob(EMBuildingType type, int secondsLeft)
        {
            Building building = Find(type);
            building.startTime = game.Now - 1000;
            building.endTime = game.Now + secondsLeft;
            return building;
        }

        Building Find(EMBuildingType type) =>
            game.Save.City.Buildings.Single(building => building.buildingId == (int)type);
    }

    private void AdvanceTime(int seconds)
    {
        // Moves the server's clock first, so that the reply to the request carries the new time to
        // the client. The final step lets the client act on it.
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        _game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        _game.Online.App.Step(1);
    }
}
