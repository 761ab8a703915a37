/*
 * Runs the academy's research: starts a technology's next level, speeds it up, and reports levels
 * and the current job. The job is kept in the academy building itself (workId, workStatus,
 * startTime and endTime), while the levels reached are kept in the save's Technologies.
 * StartResearch checks, charges and then fills in the job; SpeedUpResearch hands a running one to
 * CitySpeedUps. Levels are read through GetTechnologyLevel, because the save may have no entry for
 * a technology.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Lets the academy research technologies.</summary>
internal static class CityResearchRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(SimulateResearchProgress);
        rules.On<GetBuildingAcademy, GetBuildingAcademyReply>((game, _) => ListTechnologies(game));
        rules.On<GetBuildingAcademying, GetBuildingAcademyingReply>((game, _) => GetCurrentResearch(game));
        rules.On<SetBuildingAcademy, SetBuildingAcademyReply>(StartResearch);
        rules.On<SetUpSpeedBuildingAcademy, SetUpSpeedBuildingAcademyReply>(SpeedUpResearch);
    }

    /// <summary>
    /// Upgrades one technology after another by one level, until the total is typical for the given number of days.
    /// </summary>
    private static void SimulateResearchProgress(GameSession game, int days)
    {
        int[] technologies = [.. game.Config.CityBuildingAcademyConfigs.Value!.Keys];
        int researchCount = TypicalProgress.GetTotalTechnologyLevels(days);
        for (int i = 0; i < researchCount; i++)
        {
            // Takes the technologies in turn: with 3 of them and a total of 7, the first gains 3
            // levels and the others 2 each. A technology whose initial level is 1 is stored as 2
            // after its first turn.
            int id = technologies[i % technologies.Length];
            game.Save.City.Technologies[id] = GetTechnologyLevel(game, id) + 1;
        }
    }

    private static GetBuildingAcademyReply ListTechnologies(GameSession game)
    {
        var city = new City(game);
        var technologies = new ScienceManager();
        // Lists the technologies that have an entry in the save; one that is still at its initial
        // level without an entry is left out.
        technologies.Science.AddRange(game.Save.City.Technologies.Keys.Select(id => CreateTechnologyEntry(game, city, id)));
        return new() { result = RESULT.RESULT_SUCCESS, ScienceManager = technologies };
    }

    private static GetBuildingAcademyingReply GetCurrentResearch(GameSession game)
    {
        var city = new City(game);
        // A workId of 0 stands for no research, and a missing academy is treated the same way: the
        // reply succeeds without a Science.
        int technology = city.Find(EMBuildingType.ResearchInstitute)?.workId ?? 0;
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            Science = technology == 0 ? null : CreateTechnologyEntry(game, city, technology),
        };
    }

    private static SetBuildingAcademyReply StartResearch(GameSession game, SetBuildingAcademy request)
    {
        var city = new City(game);
        int id = request.scienceId;
        Building? academy = city.Find(EMBuildingType.ResearchInstitute);
        // An endTime other than 0 means that the academy is busy, and starting now would overwrite
        // that job.
        if (academy == null || academy.endTime != 0) return new() { result = RESULT.BUILDING_FAIL_STATUS };

        RESULT result = CheckResearchPrerequisites(game, academy, id);
        if (result != RESULT.RESULT_SUCCESS) return new() { result = result };

        // Rows are looked up by the level already reached, so going from 3 to 4 uses the row for
        // 3. The prerequisite check has to come first: it refuses unknown technologies and those
        // at their top level, and the row is used here without a null check.
        CityBuildingAcademyScienceLevelUpConfig row =
            game.Config.GetAcademyLevelupConfigByIdLv(id, GetTechnologyLevel(game, id))!;
        bool isPaid = game.Pay(CityRules.ApplyReduction(row.CurrencyConsume, city.Bonuses.ResearchCostReduction));
        if (!isPaid) return new() { result = RESULT.BUILDING_FAIL_RESOURCE };

        int seconds = CityRules.ApplyReduction(row.ResearchTime, city.Bonuses.ResearchTimeReduction);
        // The job is recorded before the instant option is handled, because FinishJob is given the
        // building, not the technology.
        academy.workId = id;
        academy.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        academy.startTime = game.Now;
        academy.endTime = game.Now + seconds;

        bool instantly = request.isSkip == 1;
        if (instantly)
        {
            int price = CityRules.GetWorkFinishPrice(
                row.MomentFinishConsume, restTime: seconds, unitTime: seconds, city.Bonuses.ResearchTimeReduction);
            // If the player doesn't have enough diamonds, refusing the request also refunds the resources.
            bool isInstantPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price);
            if (!isInstantPaid) return new() { result = RESULT.PAY_FAIL_COST };

            city.FinishJob(academy);
        }
        return new() { result = RESULT.RESULT_SUCCESS, science = CreateTechnologyEntry(game, city, id) };
    }

    /// <summary>Checks whether the next level of a technology can be researched.</summary>
    private static RESULT CheckResearchPrerequisites(GameSession game, Building academy, int id)
    {
        CityBuildingAcademyConfig? technology = game.Config.CityBuildingAcademyConfigs.Value?[id];
        if (technology == null) return RESULT.RESULT_FAIL_PARAM;
        if (GetTechnologyLevel(game, id) >= technology.TopLevel) return RESULT.BUILDING_FAIL_TOP;
        if (academy.level < technology.UnlockLv) return RESULT.BUILDING_FAIL_LEVEL;

        // Each pair holds a technology ID and the level it must have. A pair of 12 and 3 refuses
        // the request while technology 12 is at level 2. Initial levels count, too.
        foreach (IntInt prerequisite in CityUtil.GetIntInt(technology.PreconditionNode))
        {
            (int requiredTechnology, int minLevel) = (prerequisite.m_Key, prerequisite.m_Value);
            if (GetTechnologyLevel(game, requiredTechnology) < minLevel) return RESULT.BUILDING_FAIL_LEVEL;
        }
        return RESULT.RESULT_SUCCESS;
    }

    private static SetUpSpeedBuildingAcademyReply SpeedUpResearch(GameSession game, SetUpSpeedBuildingAcademy request)
    {
        var city = new City(game);
        Building? academy = city.Find(EMBuildingType.ResearchInstitute);
        if (academy == null || academy.workStatus != WORK_STATUS.WORK_STATUS_PROGRESS)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };

        // Read the ID and the row before calling SpeedUp, which may finish the job: the price is
        // based on the level that the research started from, and the reply still needs the ID.
        int id = academy.workId;
        CityBuildingAcademyScienceLevelUpConfig row =
            game.Config.GetAcademyLevelupConfigByIdLv(id, GetTechnologyLevel(game, id))!;
        float timeReduction = city.Bonuses.ResearchTimeReduction;
        // Use the city's time, which is slightly ahead. Otherwise, the price could be higher than the one that the client shows.
        int secondsLeft = academy.endTime - city.Now;
        // The full duration is recalculated with the current bonuses, not taken from the job's
        // start and end times.
        int totalSeconds = CityRules.ApplyReduction(row.ResearchTime, timeReduction);
        int price = CityRules.GetWorkFinishPrice(row.MomentFinishConsume, secondsLeft, totalSeconds, timeReduction);

        var payment = new SpeedUpPayment(request.payType, price, request.itemList, EMPropType.ResearchSpeedupProp);
        RESULT result = CitySpeedUps.SpeedUp(game, city, academy, payment, out int seconds);
        return new() { result = result, science = CreateTechnologyEntry(game, city, id), upspeedTime = seconds };
    }

    /// <summary>Returns the level of a technology. Some technologies start at a higher level than 0.</summary>
    internal static int GetTechnologyLevel(GameSession game, int id)
    {
        int initialLevel = game.Config.CityBuildingAcademyConfigs.Value?[id]?.InitialLevel ?? 0;
        // A stored level takes precedence; the initial one applies only while the save has no
        // entry.
        return game.Save.City.Technologies.GetValueOrDefault(id, initialLevel);
    }

    private static Science CreateTechnologyEntry(GameSession game, City city, int id)
    {
        Building? academy = city.Find(EMBuildingType.ResearchInstitute);
        // Without an academy, this compares null with the ID and is false, so the technology is
        // shown as not running, with both times 0.
        bool isRunning = academy?.workId == id;
        return new Science
        {
            scienceId = id,
            scienceLevel = GetTechnologyLevel(game, id),
            scienceStatus = (int)(isRunning ? SCIENCE_STATUS.SCIENCE_UPDATE : SCIENCE_STATUS.SCIENCE_VALID),
            startTime = isRunning ? academy!.startTime : 0,
            endTime = isRunning ? academy!.endTime : 0,
        };
    }
}
