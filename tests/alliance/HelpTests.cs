/*
 * Checks how alliance help shortens a running job, how coins for helping are counted per day, and
 * how a help request is worded. The constructor's callback prepares a saved city with research
 * already under way. The tests then drive the game through _game and read the outcome from
 * PlayerContext.Instance and MainScreenGame.Tip. Those are static, so the shared collection
 * matters: xUnit doesn't run its tests in parallel.
 */
using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests how alliance members help each other with construction and research.</summary>
[Collection("Game")]
public sealed class HelpTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        game.Save.User.level = 30;
        game.Save.City.Buildings.Add(new() { id = 77, buildingId = (int)EMBuildingType.AllianceHall });
        // The alliance hall is added before this loop so that it's raised to level 8 too.
        foreach (Building building in game.Save.City.Buildings)
            building.level = building.buildingId == (int)EMBuildingType.Warehouse ? 5 : 8;
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 1_000_000);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_ORE, 1_000_000);

        Building academy = game.Save.City.Buildings
            .Find(building => building.buildingId == (int)EMBuildingType.ResearchInstitute)!;
        // Research 101 is "Sharp Blades", the name that the tests below expect. It has 7200
        // seconds to go.
        academy.workId = 101;
        academy.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        academy.startTime = game.Now;
        academy.endTime = game.Now + 7200;
    });

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(EMBuildingType.Warehouse, "Warehouse")]
    [InlineData(EMBuildingType.ResearchInstitute, "Sharp Blades")]
    public void Help_from_alliance_members_shortens_construction_and_research(EMBuildingType type, string jobName)
    {
        CityModel city = PlayerContext.Instance.cityModel;
        BuildingData building = PlayerContext.Instance.cityData.GetBuildingByType(type)!;
        // The research institute has its work from the prepared save, so just the warehouse needs
        // an upgrade to be started.
        if (building.Work == null)
            city.OnClickUpgradeBuilding(building);
        _game.Online.WaitUntil(() => building.Job != null || building.Work != null);

        AllianceModuleData model = PlayerContext.Instance.AllianceModuleData;
        Alliance alliance = model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN);
        model.SetAllianceJoin(alliance.allianceId);
        // RequestHelp is null without an alliance, so its presence shows that joining has taken
        // effect.
        _game.Online.WaitUntil(() => city.RequestHelp != null);
        _game.App.Step(3);
        city.RequestHelp!(building);
        _game.Online.WaitUntil(() => MainScreenGame.Tip == Localize(Texts.HelpAsked));

        // If 7200 seconds are left here, at most 6300 may remain afterwards. The lower bound of 1
        // demands that the job is still running.
        int secondsLeft = GetSecondsLeft();
        _game.Online.AdvanceTime(TimeSpan.FromMinutes(10));
        _game.App.Step(1);
        // Ten minutes have passed, and at least one helper has shortened the job by another five minutes.
        Assert.InRange(GetSecondsLeft(), 1, secondsLeft - 600 - 300);
        Assert.EndsWith($"helped you with: {jobName}", MainScreenGame.Tip);

        int GetSecondsLeft() => (building.Job ?? building.Work)!.SecondsLeft;
    }

    [Fact]
    public void Coins_for_helping_are_counted_from_zero_at_midnight()
    {
        AllianceModuleData model = PlayerContext.Instance.AllianceModuleData;
        model.SetAllianceJoin(model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.WaitUntil(() => model.haveAlliance);
        // Stops five seconds short of the daily reset. The first two seconds stepped below stay
        // before it, and the next seven cross it.
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(TimeUtils.RefreshCountDown(0) - 5));
        _game.Online.WaitForReplies();
        _game.Online.Server.Edit(game => game.AddToDailyCount("allianceHelp", 200));
        model.GetAllianceHelpList();
        UIManager.Instance.Open(ComDef.AllianceHelpUI, push: true);
        _game.App.Step(2);
        var screen = Panel<UI_Canvas_AllianceHelp>(ComDef.AllianceHelpUI);
        Assert.Equal("200/200", screen.m_AllianceCurrency.Text);

        _game.App.Step(7);
        Assert.Equal("0/200", screen.m_AllianceCurrency.Text);
    }

    [Theory]
    [InlineData("1", "1", "Upgrading Castle")]
    [InlineData("2", "101", "Researching Sharp Blades")]
    public void Help_requests_show_the_job_and_how_many_helpers_are_still_needed(string helpType, string id, string expected)
    {
        var row = UIPrefab.UI_AllianceHelpItem.CreateInstance();
        // The helpType decides what showId refers to: "1" a building, "2" a research. With 3 of 8
        // helpers done, 8 - 3 = 5 are still needed.
        row.Show(new() { helpType = helpType, showId = id, helpTimes = 3, maxTimes = 8 });
        Assert.Equal(expected, row.m_HelpContent.Text);
        Assert.Equal("5/8", row.m_HelpCount.Text);
    }
}
