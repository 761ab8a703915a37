/*
 * Plays random city actions on a client that is connected to a local server, and compares the two
 * after each one. The test loop calls DoRandomAction, which gathers candidates from the
 * construction, training and research methods and runs one that is possible. Settle then exchanges
 * messages until both sides have caught up, and DescribeDifferences lists what still differs in
 * buildings, technologies and currencies. Values close to a job's end are left out of the
 * comparison, since one side may finish a moment before the other. The seed fixes the random
 * choices.
 */
using Common;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests that client and server, which calculate the city independently, still agree after random actions.</summary>
[Collection("Game")]
public sealed class CityAgreementTests : IDisposable
{
    /// <summary>
    /// Allowed difference between client and server, in seconds. The server finishes jobs slightly early, and the client counts
    /// whole seconds.
    /// </summary>
    private const int Tolerance = 5;

    /// <summary>
    /// These currencies are both handed out at the start and compared after each action.
    /// </summary>
    private static readonly CURRENCY_TYPE[] currencies =
    [
        CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE,
        CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND,
    ];

    /// <summary>
    /// Prepares the saved game with enough resources, building levels and items to keep many
    /// actions possible. A step uses at most one item, so 500 of each kind outlast the 300 steps.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: game =>
    {
        foreach (CURRENCY_TYPE currency in currencies) game.Give(currency, 4_000_000);
        foreach (Building building in game.Save.City.Buildings)
            building.level = building.buildingId == (int)EMBuildingType.MainCastle ? 8 : 6;
        foreach (ItemListConfig item in game.Config.ItemListConfigs.Value!.Values)
        {
            // The range check depends on the order of EMPropType: it accepts each type from
            // CommonSpeedupProp through ResearchSpeedupProp.
            bool isSpeedUp = item.Type is >= (int)EMPropType.CommonSpeedupProp and <= (int)EMPropType.ResearchSpeedupProp;
            if (isSpeedUp || GivesVipExp(item.ItemID)) game.GiveItem(item.ItemID, 500);
        }
    });

    private Random _random = new(0);

    public CityAgreementTests()
    {
        // The castle's data must have arrived first, because Settle sends the castle's instance ID
        // with its requests.
        _game.Online.WaitUntil(() => City.m_MainCastleData != null);
        Model.StartCityModule();
        City.CityPopupPanelNeedSkip = true;
    }

    private static CityData City => PlayerContext.Instance.cityData;
    private static CityModel Model => PlayerContext.Instance.cityModel;
    private static ResearchInstituteData Academy => City.m_ResearchInstituteData!;

    private static EMBuildingType[] ResourceBuildings =>
        [EMBuildingType.Farmland, EMBuildingType.Mine, EMBuildingType.Citizenhouse];

    /// <summary>
    /// Evaluated anew on each enumeration, so it reflects the technologies that qualify at that
    /// moment.
    /// </summary>
    private static IEnumerable<ResearchData> AvailableTechnologies => Enum.GetValues<EMResearchType>()
        .SelectMany(City.GetResearchDataListByType).Where(technology => technology.RequirementAllQualified);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(19, false)]
    [InlineData(27, true)]
    public void Client_and_server_agree_on_the_city_after_every_action(int seed, bool omitsRedundantData)
    {
        _random = new Random(seed);
        if (omitsRedundantData) _game.Online.Server.Faults.EditReply = RemoveRedundantData;
        for (int step = 0; step < 300; step++)
        {
            string action = DoRandomAction();
            // An action can leave a pop-up open even though CityPopupPanelNeedSkip is set.
            // Pressing OK carries the action through before the comparison.
            if (UIManager.Instance.IsUIShow(ComDef.PopUpPanel)) BootedGame.MessageBox.m_Btn_ok.Click();
            Settle();
            // Step and action are part of both tuples only so that a failure message shows them.
            // The empty string means that nothing differs.
            _game.Online.Server.Edit(server => Assert.Equal((step, action, ""), (step, action, DescribeDifferences(server))));
        }
    }

    /// <summary>
    /// Removes data that the client already knows from its own request, because the server may leave such data out of its reply.
    /// </summary>
    private static void RemoveRedundantData(Server.ServerMessage reply)
    {
        // Zero or null stands for a value that was left out. A work count is dropped only if it is
        // 1, and science only if its end time is 0, so other values still reach the client.
        if (reply.setPlayerBuildingCreateReply?.buildingInfo is { } building) building.buildingId = building.baseId = 0;
        if (reply.setPlayerBuildingWorkReply is { workCount: 1 } work) work.workCount = 0;
        if (reply.setBuildingAcademyReply is { science.endTime: 0 } research) research.science = null;
    }

    private static bool GivesVipExp(int item) =>
        ConfigDataMgr.Instance.GetVIPExpBuyDic().Values.Any(row => row.ItemID == item);

    /// <summary>Performs a random action that's currently possible, and returns its description.</summary>
    private string DoRandomAction()
    {
        // Building and camp are picked once, so that the conditions and the action concern the
        // same objects. Both appear in the description, even if the action used neither.
        BuildingData building = Pick(City.m_BuildingDataDic.Values);
        TrainingCampData camp = Pick<TrainingCampData>([City.m_HeroCampData!, City.m_SoldierCampData!]);
        (string Name, bool IsPossible, Action Do)[] actions =
        [
            .. GetConstructionActions(building),
            .. GetTrainingActions(camp),
            .. GetResearchActions(),
            ("harvest", building.m_CanCollect, () => Model.OnClickCollect(building)),
            ("gain VIP experience", true, UseVipItem),
            ("wait", true, () => AdvanceTime(_random.Next(100))),
            ("wait long", true, () => AdvanceTime(_random.Next(30_000))),
        ];

        (string name, _, Action action) = Pick(actions.Where(action => action.IsPossible));
        action();
        return $"{name}: {building.m_BuildingType}, {camp.m_BuildingType}";
    }

    private IEnumerable<(string Name, bool IsPossible, Action Do)> GetConstructionActions(BuildingData building)
    {
        AreaData? plot = City.GetFreeArea();
        bool isIdle = building.CurrentJob == null;
        bool isRemovable = building.Job == null && ResourceBuildings.Contains(building.m_BuildingType);
        // DoRandomAction drops entries that aren't possible before it runs one. That is why the
        // lambdas may use plot! and CurrentJob! without checking for null.
        return
        [
            ("build", plot != null, () => Model.OnClickStartBuild(plot!, Pick(ResourceBuildings))),
            ("build instantly", plot != null, () => Model.OnClickInstantBuild(plot!, Pick(ResourceBuildings))),
            ("upgrade", isIdle, () => Model.OnClickUpgradeBuilding(building)),
            ("upgrade instantly", isIdle, () => Model.OnClickInstantUpgrade(building)),
            ("cancel upgrade", building.m_UpgradeTimeEvent != null, () => Model.OnClickUpgradeCancel(building)),
            ("remove", isRemovable, () => Model.OnClickRemoveBuilding(building)),
            ("cancel removal", building.m_RemoveTimeEvent != null, () => Model.OnClickRemoveCancel(building)),
            ("finish for diamonds", !isIdle, () => Model.OnClickSpeedupByCoin(building.CurrentJob!.Kind, building)),
            ("use speed-up item", building.CurrentJob is { IsFree: false }, () => UseSpeedUpItem(building)),
        ];
    }

    private IEnumerable<(string Name, bool IsPossible, Action Do)> GetTrainingActions(TrainingCampData camp) =>
    [
        ("train", camp.Job == null, () => Train(camp)),
        ("cancel training", camp.IsWorking,
            () => Model.OnClickMinusTrain(camp.m_BuildingType, camp.m_CurrTrainingData!.m_Config.TrainingItem)),
        ("collect units", camp.HasSomethingToCollect, () => Model.OnClickCollect(camp)),
    ];

    private IEnumerable<(string Name, bool IsPossible, Action Do)> GetResearchActions()
    {
        // Any() is needed because Pick throws if no technology qualifies.
        bool isPossible = Academy.CurrentJob == null && AvailableTechnologies.Any();
        return
        [
            ("research", isPossible, () => Model.OnClickResearch(Pick(AvailableTechnologies))),
            ("research instantly", isPossible, () => Model.OnClickInstanceResearch(Pick(AvailableTechnologies))),
        ];
    }

    private void Train(TrainingCampData camp)
    {
        IEnumerable<TrainData> unlockedUnits = camp.m_TrainDataDic.Values.Where(unit => unit.m_UnlockLevel <= camp.m_Level);
        // If the camp already has a current unit, the same one is trained again. Otherwise the
        // choice is limited to units that the camp's level has unlocked.
        TrainData unit = camp.m_CurrTrainingData ?? Pick(unlockedUnits);
        Model.OnClickStartTrain(camp.m_BuildingType, unit.m_Config.TrainingItem);
    }

    private void UseSpeedUpItem(BuildingData building)
    {
        TimedJob job = building.CurrentJob!;
        // SpeedUpItems holds configuration IDs, but using an item takes the instance ID of the
        // player's own item.
        ItemBase item = PlayerContext.Instance.GetItemByConfigID(Pick(job.SpeedUpItems).ItemID)!;
        Model.OnClickUseItemSpeedUp(building, job.Kind, new() { [item.InstanceId] = 1 });
    }

    private static void UseVipItem()
    {
        ItemBase item = PlayerContext.Instance.AllItems.Find(item => GivesVipExp(item.ConfigId))!;
        PlayerContext.Instance.BackPackData.UseItem(item.InstanceId, 1);
    }

    /// <summary>
    /// Needs at least one choice: for an empty sequence, Next(0) returns 0 and ElementAt(0) throws.
    /// DoRandomAction meets this because waiting is always possible.
    /// </summary>
    private T Pick<T>(IEnumerable<T> choices) => choices.ElementAt(_random.Next(choices.Count()));

    private void AdvanceTime(int seconds)
    {
        // Jumps ahead on the server's clock, exchanges messages, and then lets the app run for 4
        // seconds, one less than Tolerance.
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        Settle();
        _game.Online.App.Step(Tolerance - 1);
    }

    /// <summary>Waits for all replies, and lets the server finish jobs that are over.</summary>
    private void Settle()
    {
        for (int i = 0; i < 3; i++)
        {
            // The castle's data isn't used here; the request makes the server process the city and
            // reply. Repeating it gives messages caused by one round time to arrive in the next.
            _game.Online.Send<Server.GetPlayerBuildingInfoReply>(
                new() { getPlayerBuildingInfo = new() { instanceId = City.m_MainCastleData!.m_InstanceID } });
            _game.Online.App.Step(0.1);
        }
    }

    /// <summary>Returns everything on which client and server disagree, or an empty string.</summary>
    private static string DescribeDifferences(GameSession server)
    {
        List<string> differences = [];
        foreach (Building saved in server.Save.City.Buildings)
            CompareBuilding(saved, server.Now, differences);

        // The level may already have risen on one side only, so technologies are skipped for these
        // few seconds.
        bool isResearchAboutToFinish = Academy.CurrentJob is { SecondsLeft: < Tolerance };
        if (!isResearchAboutToFinish)
        {
            foreach ((int technology, int level) in server.Save.City.Technologies)
                if (City.GetResearchLevelByID(technology) != level) differences.Add($"technology {technology}: {level}");
        }

        foreach (CURRENCY_TYPE currency in currencies)
        {
            int amount = server.Amount(currency);
            if (amount != PlayerContext.Instance.GetCurrencyNumById(currency)) differences.Add($"{currency}: {amount}");
        }
        return string.Join("; ", differences);
    }

    private static void CompareBuilding(Building saved, int now, List<string> differences)
    {
        BuildingData? shown = City.GetBuildingDataByInstanceID(saved.id);
        int secondsLeft = saved.endTime == 0 ? 0 : saved.endTime - now;
        // An end time of 0 means no job, so an idle building is still compared. With 4 seconds
        // left on either side the building is skipped; with 5 on both it is compared.
        bool isAboutToFinish =
            saved.endTime != 0 && secondsLeft < Tolerance || shown?.CurrentJob is { SecondsLeft: < Tolerance };
        if (isAboutToFinish) return;

        int timeDifference = Math.Abs(secondsLeft - (shown?.CurrentJob?.SecondsLeft ?? 0));
        Compare("level", saved.level, shown?.m_Level);
        Compare("plot", saved.baseId, shown?.m_AddressNumber);
        // Integer division hides small deviations: 120 against 117 seconds gives 3 / 5 = 0, while
        // a difference of 5 gives 1 and is reported.
        Compare("time", 0, timeDifference / Tolerance);
        if (shown is TrainingCampData camp)
        {
            Compare("units", saved.workCount, camp.m_TotalTrainCount);
            if (GetUnfinishedCount(camp, saved.workCount, secondsLeft) is { } unfinishedCount)
                Compare("unfinished units", unfinishedCount, camp.m_RestTrainCount);
        }

        void Compare(string what, object onServer, object? onClient)
        {
            // A building that the client lacks arrives here as null, which equals no server value
            // and is therefore reported.
            if (!onServer.Equals(onClient))
                differences.Add($"{what} of {(EMBuildingType)saved.buildingId}: {onServer}, not {onClient}");
        }
    }

    /// <summary>
    /// Returns how many units the server still has to train. Returns null if a unit has just finished or is about to finish,
    /// because client and server may disagree about that unit for a moment.
    /// </summary>
    private static int? GetUnfinishedCount(TrainingCampData camp, int totalCount, int secondsLeft)
    {
        if (camp.Work == null) return null;

        int unitTime = camp.m_CurrTrainingData!.m_Time;
        // With 60 seconds per unit, 183 seconds left gives 3, so a unit is about to finish, and
        // 178 gives 58, so one has just finished. Both return null. 150 gives 30, which is far
        // enough from either end to compare.
        int unitSecondsLeft = secondsLeft % unitTime;
        bool isUnitAboutToFinish = unitSecondsLeft <= Tolerance;
        bool hasUnitJustFinished = unitSecondsLeft >= unitTime - Tolerance;
        if (isUnitAboutToFinish || hasUnitJustFinished) return null;

        return CityRules.GetUnfinishedCount(secondsLeft, unitTime, totalCount);
    }
}
