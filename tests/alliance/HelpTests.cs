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
    });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Friends_shorten_what_he_asks_them_to_help_with()
    {
        CityModel city = PlayerContext.Instance.cityModel;
        AllianceModuleData model = PlayerContext.Instance.AllianceModuleData;
        BuildingData warehouse = PlayerContext.Instance.cityData.m_WarehouseData!;
        city.OnClickUpgradeBuilding(warehouse);
        _game.Online.Until(() => warehouse.Job != null);
        model.SetAllianceJoin(model.Alliances.First(one => one.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.Until(() => city.AskForHelp != null);
        _game.App.Step(3);
        city.AskForHelp!(warehouse);
        _game.Online.Until(() => MainScreenGame.Tip == Words.Of(Texts.HelpAsked));

        int rest = warehouse.Job!.Rest;
        _game.Online.Server.Clock.Advance(TimeSpan.FromMinutes(10));
        _game.Online.Ask<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.App.Step(1);
        // At this level of the hall each of them saves five minutes.
        Assert.InRange(warehouse.Job!.Rest, 1, rest - 600 - 300);
    }
}
