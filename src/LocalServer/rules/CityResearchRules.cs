using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The academy's technologies.</summary>
internal static class CityResearchRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(SimulateProgress);
        rules.On<GetBuildingAcademy, GetBuildingAcademyReply>((game, _) =>
        {
            var city = new City(game);
            var sciences = new ScienceManager();
            sciences.Science.AddRange(game.Save.City.Technologies.Keys.Select(id => CreateMessage(game, city, id)));
            return new() { result = RESULT.RESULT_SUCCESS, ScienceManager = sciences };
        });
        rules.On<GetBuildingAcademying, GetBuildingAcademyingReply>((game, _) =>
        {
            var city = new City(game);
            int running = city.Find(EMBuildingType.ResearchInstitute)?.workId ?? 0;
            return new() { result = RESULT.RESULT_SUCCESS, Science = running == 0 ? null : CreateMessage(game, city, running) };
        });
        rules.On<SetBuildingAcademy, SetBuildingAcademyReply>(Research);
        rules.On<SetUpSpeedBuildingAcademy, SetUpSpeedBuildingAcademyReply>(SpeedUp);
    }

    /// <summary>Raises the technologies in turn by one level each.</summary>
    private static void SimulateProgress(GameSession game, int days)
    {
        int[] technologies = [.. game.Config.CityBuildingAcademyConfigs.Value!.Keys];
        for (int level = 0; level < TypicalProgress.TechnologyLevels(days); level++)
        {
            int id = technologies[level % technologies.Length];
            game.Save.City.Technologies[id] = GetLevel(game, id) + 1;
        }
    }

    private static SetBuildingAcademyReply Research(GameSession game, SetBuildingAcademy request)
    {
        var city = new City(game);
        int id = request.scienceId;
        if (city.Find(EMBuildingType.ResearchInstitute) is not { endTime: 0 } academy)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (game.Config.CityBuildingAcademyConfigs.Value?[id] is not { } technology)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        int level = GetLevel(game, id);
        if (level >= technology.TopLevel) return new() { result = RESULT.BUILDING_FAIL_TOP };
        if (technology.UnlockLv > academy.level
            || CityUtil.GetIntInt(technology.PreconditionNode).Exists(need => GetLevel(game, need.m_Key) < need.m_Value))
            return new() { result = RESULT.BUILDING_FAIL_LEVEL };
        CityBuildingAcademyScienceLevelUpConfig row = game.Config.GetAcademyLevelupConfigByIdLv(id, level)!;
        if (!game.Pay(CityRules.ApplyReduction(row.CurrencyConsume, city.Bonuses.ResearchCostReduction)))
            return new() { result = RESULT.BUILDING_FAIL_RESOURCE };

        int seconds = CityRules.ApplyReduction(row.ResearchTime, city.Bonuses.ResearchTimeReduction);
        academy.workId = id;
        academy.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        academy.startTime = game.Now;
        academy.endTime = game.Now + seconds;
        if (request.isSkip == 1)
        {
            int price = CityRules.GetWorkFinishPrice(
                row.MomentFinishConsume, seconds, seconds, city.Bonuses.ResearchTimeReduction);
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price)) return new() { result = RESULT.PAY_FAIL_COST };
            city.FinishJob(academy);
        }
        return new() { result = RESULT.RESULT_SUCCESS, science = CreateMessage(game, city, id) };
    }

    private static SetUpSpeedBuildingAcademyReply SpeedUp(GameSession game, SetUpSpeedBuildingAcademy request)
    {
        var city = new City(game);
        if (city.Find(EMBuildingType.ResearchInstitute) is not { workStatus: WORK_STATUS.WORK_STATUS_PROGRESS } academy)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };
        int id = academy.workId;
        CityBuildingAcademyScienceLevelUpConfig row = game.Config.GetAcademyLevelupConfigByIdLv(id, GetLevel(game, id))!;
        int price = CityRules.GetWorkFinishPrice(row.MomentFinishConsume, academy.endTime - game.Now,
            CityRules.ApplyReduction(row.ResearchTime, city.Bonuses.ResearchTimeReduction), city.Bonuses.ResearchTimeReduction);
        RESULT result = CitySpeedUps.SpeedUp(game, city, academy, request.payType, request.itemList, price,
            EMPropType.ResearchSpeedupProp, out int seconds);
        return new() { result = result, science = CreateMessage(game, city, id), upspeedTime = seconds };
    }

    /// <summary>Returns the level of a technology. Some don't start at 0.</summary>
    internal static int GetLevel(GameSession game, int id) => game.Save.City.Technologies.GetValueOrDefault(
        id, game.Config.CityBuildingAcademyConfigs.Value?[id]?.InitialLevel ?? 0);

    private static Science CreateMessage(GameSession game, City city, int id)
    {
        Building? academy = city.Find(EMBuildingType.ResearchInstitute);
        bool isRunning = academy?.workId == id;
        return new Science
        {
            scienceId = id,
            scienceLevel = GetLevel(game, id),
            scienceStatus = (int)(isRunning ? SCIENCE_STATUS.SCIENCE_UPDATE : SCIENCE_STATUS.SCIENCE_VALID),
            startTime = isRunning ? academy!.startTime : 0,
            endTime = isRunning ? academy!.endTime : 0,
        };
    }
}
