using Common;

namespace VelkGame.Tests;

/// <summary>What a player has from his alliance when he builds.</summary>
[Collection("Game")]
public sealed class HelpTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        game.Save.User.level = 30;
        game.Save.City.Buildings.Add(new() { id = 77, buildingId = (int)EMBuildingType.AllianceHall });
        foreach (Building building in game.Save.City.Buildings)
            building.level = building.buildingId == (int)EMBuildingType.Warehouse ? 5 : 8;
        foreach (CURRENCY_TYPE currency in (CURRENCY_TYPE[])[CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE])
            game.Give(currency, 1_000_000);
        Building academy = game.Save.City.Buildings.Find(one => one.buildingId == (int)EMBuildingType.ResearchInstitute)!;
        (academy.workId, academy.workStatus) = (101, WORK_STATUS.WORK_STATUS_PROGRESS);
        (academy.startTime, academy.endTime) = (game.Now, game.Now + 7200);
    });

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(EMBuildingType.Warehouse, "Warehouse")]
    [InlineData(EMBuildingType.ResearchInstitute, "Sharp Blades")]
    public void Friends_shorten_what_he_asks_them_to_help_with(EMBuildingType place, string work)
    {
        CityModel city = PlayerContext.Instance.cityModel;
        AllianceModuleData model = PlayerContext.Instance.AllianceModuleData;
        BuildingData building = PlayerContext.Instance.cityData.GetBuildingByType(place)!;
        if (building.Work == null) city.OnClickUpgradeBuilding(building);
        _game.Online.WaitUntil(() => building.Job != null || building.Work != null);
        model.SetAllianceJoin(model.Alliances.First(one => one.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.WaitUntil(() => city.RequestHelp != null);
        _game.App.Step(3);
        city.RequestHelp!(building);
        _game.Online.WaitUntil(() => MainScreenGame.Tip == Localize(Texts.HelpAsked));

        int rest = Rest();
        _game.Online.AdvanceTime(TimeSpan.FromMinutes(10));
        _game.App.Step(1);
        // At this level of the hall each of them saves five minutes.
        Assert.InRange(Rest(), 1, rest - 600 - 300);
        Assert.EndsWith($"helped you with: {work}", MainScreenGame.Tip);

        int Rest() => (building.Job ?? building.Work)!.SecondsLeft;
    }

    [Theory]
    [InlineData("1", "1", "Upgrading Castle")]
    [InlineData("2", "101", "Researching Sharp Blades")]
    public void Who_wants_help_says_what_with_and_how_often(string kind, string what, string words)
    {
        var row = UIPrefab.UI_AllianceHelpItem.CreateInstance();
        row.Show(new() { helpType = kind, showId = what, helpTimes = 3, maxTimes = 8 });
        Assert.Equal((words, "5/8"), (row.m_HelpContent.Text, row.m_HelpCount.Text));
    }
}
