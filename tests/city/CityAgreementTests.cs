using Common;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Client and server calculate the city independently. Random actions must never make them disagree.</summary>
[Collection("Game")]
public sealed class CityAgreementTests : IDisposable
{
    /// <summary>
    /// Allowed difference in seconds. The server finishes jobs slightly early, and the client counts whole seconds.
    /// </summary>
    private const int Tolerance = 5;

    private static readonly CURRENCY_TYPE[] currencies =
    [
        CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE,
        CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND,
    ];

    private readonly PlayerGame _game = new(prepare: game =>
    {
        foreach (CURRENCY_TYPE currency in currencies) game.Give(currency, 4_000_000);
        foreach (Building building in game.Save.City.Buildings)
            building.level = building.buildingId == (int)EMBuildingType.MainCastle ? 8 : 6;
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
            if (item.Type is >= (int)EMPropType.CommonSpeedupProp and <= (int)EMPropType.ResearchSpeedupProp
                || GivesVipExp(item.ItemID))
                game.GiveItem(item.ItemID, 500);
    });

    public CityAgreementTests()
    {
        _game.Online.WaitUntil(() => City.m_MainCastleData != null);
        Model.StartCityModule();
        City.CityPopupPanelNeedSkip = true;
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static ResearchInstituteData Academy => City.m_ResearchInstituteData!;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(19, false)]
    [InlineData(27, true)]
    public void Client_and_server_agree_after_every_action(int seed, bool isTerse)
    {
        if (isTerse) _game.Online.Server.Faults.EditReply = RemoveRedundantData;
        var random = new Random(seed);
        for (int step = 0; step < 300; step++)
        {
            string done = DoRandomAction(random);
            if (UIManager.Instance.IsUIShow(ComDef.PopUpPanel))
                BootedGame.MessageBox.m_Btn_ok.Click();
            Settle();
            _game.Online.Server.Edit(server => Assert.Equal((step, done, ""), (step, done, DescribeDifferences(server))));
        }
    }

    /// <summary>Removes what the client knows from its own request, because the server may leave it out.</summary>
    private static void RemoveRedundantData(Server.ServerMessage answer)
    {
        if (answer.setPlayerBuildingCreateReply?.buildingInfo is { } building) building.buildingId = building.baseId = 0;
        if (answer.setPlayerBuildingWorkReply is { workCount: 1 } work) work.workCount = 0;
        if (answer.setBuildingAcademyReply is { science.endTime: 0 } research) research.science = null;
    }

    private static bool GivesVipExp(int item) => ConfigDataMgr.Instance.GetVIPExpBuyDic().Values.Any(row => row.ItemID == item);

    private string DoRandomAction(Random random)
    {
        BuildingData building = Pick(City.m_BuildingDataDic.Values);
        TrainingCampData camp = Pick<TrainingCampData>([City.m_HeroCampData!, City.m_SoldierCampData!]);
        (string Name, Func<bool> Fits, Action Do)[] steps =
        [
            ("build", () => City.GetFreeArea() != null, () => Model.OnClickStartBuild(City.GetFreeArea()!, Pick(ResourceBuildings))),
            ("build at once", () => City.GetFreeArea() != null,
                () => Model.OnClickInstantBuild(City.GetFreeArea()!, Pick(ResourceBuildings))),
            ("upgrade", () => building.CurrentJob == null, () => Model.OnClickUpgradeBuilding(building)),
            ("upgrade at once", () => building.CurrentJob == null, () => Model.OnClickInstantUpgrade(building)),
            ("stop", () => building.m_UpgradeTimeEvent != null, () => Model.OnClickUpgradeCancel(building)),
            ("remove", () => building.Job == null && ResourceBuildings.Contains(building.m_BuildingType),
                () => Model.OnClickRemoveBuilding(building)),
            ("keep", () => building.m_RemoveTimeEvent != null, () => Model.OnClickRemoveCancel(building)),
            ("pay", () => building.CurrentJob != null, () => Model.OnClickSpeedupByCoin(building.CurrentJob!.Kind, building)),
            ("shorten", () => building.CurrentJob is { IsFree: false }, () => Model.OnClickUseItemSpeedUp(
                building, building.CurrentJob!.Kind,
                new() { [PlayerContext.Instance.GetItemByConfigID(Pick(building.CurrentJob.SpeedUpItems).ItemID)!.InstanceId] = 1 })),
            ("train", () => camp.Job == null, () => Model.OnClickStartTrain(camp.m_BuildingType, (camp.m_CurrTrainingData
                ?? Pick(camp.m_TrainDataDic.Values.Where(unit => unit.m_UnlockLevel <= camp.m_Level))).m_Config.TrainingItem)),
            ("take off", () => camp.IsWorking,
                () => Model.OnClickMinusTrain(camp.m_BuildingType, camp.m_CurrTrainingData!.m_Config.TrainingItem)),
            ("call in", () => camp.HasSomethingToCollect, () => Model.OnClickCollect(camp)),
            ("research", () => Academy.CurrentJob == null && AvailableTechnologies.Any(), () => Model.OnClickResearch(Pick(AvailableTechnologies))),
            ("research at once", () => Academy.CurrentJob == null && AvailableTechnologies.Any(), () => Model.OnClickInstanceResearch(Pick(AvailableTechnologies))),
            ("harvest", () => building.m_CanCollect, () => Model.OnClickCollect(building)),
            ("VIP", () => true, () => PlayerContext.Instance.BackPackData.UseItem(
                PlayerContext.Instance.AllItems.Find(item => GivesVipExp(item.ConfigId))!.InstanceId, 1)),
            ("wait", () => true, () => AdvanceTime(random.Next(100))),
            ("wait long", () => true, () => AdvanceTime(random.Next(30_000))),
        ];
        (string name, _, Action act) = Pick(steps.Where(step => step.Fits()));
        act();
        return $"{name}: {building.m_BuildingType}, {camp.m_BuildingType}";

        T Pick<T>(IEnumerable<T> choice) => choice.ElementAt(random.Next(choice.Count()));
    }

    private static IEnumerable<EMBuildingType> ResourceBuildings =>
        [EMBuildingType.Farmland, EMBuildingType.Mine, EMBuildingType.Citizenhouse];

    private static IEnumerable<ResearchData> AvailableTechnologies =>
        Enum.GetValues<EMResearchType>().SelectMany(City.GetResearchDataListByType)
            .Where(research => research.RequirementAllQualified);

    private void AdvanceTime(int seconds)
    {
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        Settle();
        _game.Online.App.Step(Tolerance - 1);
    }

    /// <summary>Waits for all replies, and lets the server finish what's due.</summary>
    private void Settle()
    {
        for (int i = 0; i < 3; i++)
        {
            _game.Online.Send<Server.GetPlayerBuildingInfoReply>(
                new() { getPlayerBuildingInfo = new() { instanceId = City.m_MainCastleData!.m_InstanceID } });
            _game.Online.App.Step(0.1);
        }
    }

    private static string DescribeDifferences(GameSession server)
    {
        var found = new List<string>();
        foreach (Building known in server.Save.City.Buildings)
        {
            BuildingData? shown = City.GetBuildingDataByInstanceID(known.id);
            int rest = known.endTime == 0 ? 0 : known.endTime - server.Now;
            if (known.endTime != 0 && rest < Tolerance || shown?.CurrentJob is { SecondsLeft: < Tolerance }) continue;
            Compare("level", known.level, shown?.m_Level);
            Compare("place", known.baseId, shown?.m_AddressNumber);
            Compare("time", 0, Math.Abs(rest - (shown?.CurrentJob?.SecondsLeft ?? 0)) / Tolerance);
            if (shown is not TrainingCampData camp) continue;
            Compare("units", known.workCount, camp.m_TotalTrainCount);
            if (camp.Work == null) continue;
            int unit = camp.m_CurrTrainingData!.m_Time, begun = rest % unit;
            if (begun > Tolerance && begun < unit - Tolerance)
                Compare("units to come", CityRules.GetUnfinishedCount(rest, unit, known.workCount), camp.m_RestTrainCount);

            void Compare(string what, object there, object? here)
            {
                if (!there.Equals(here)) found.Add($"{what} of {(EMBuildingType)known.buildingId}: {there}, not {here}");
            }
        }
        if (Academy.CurrentJob is not { SecondsLeft: < Tolerance })
            found.AddRange(from known in server.Save.City.Technologies
                           where City.GetResearchLevelByID(known.Key) != known.Value
                           select $"technology {known.Key}: {known.Value}");
        found.AddRange(from currency in currencies
                       where server.Amount(currency) != PlayerContext.Instance.GetCurrencyNumById(currency)
                       select $"{currency}: {server.Amount(currency)}");
        return string.Join("; ", found);
    }
}
