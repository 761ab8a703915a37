using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>IDs of the open help requests that the client knows; null until it requests the list.</summary>
    internal HashSet<int>? SentHelpRequests { get; set; }
}

/// <summary>Lets alliance members help each other with buildings and research, and pays the player coins for it.</summary>
internal static class AllianceHelpRules
{
    private const string CoinsKey = "allianceHelp";
    private const int BuildingHelp = 1, ResearchHelp = 2;

    /// <summary>Length of a time window, in seconds. Each member can ask for help once per window.</summary>
    private const int Window = 4 * 3600;

    private const double RequestChance = 0.35;

    /// <summary>Number of helpers that each member needs, and the seconds from one to the next.</summary>
    private const int HelpersNeeded = 8, SecondsPerHelper = 1500;

    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(SimulateHelp);
        rules.OnTimePassed(NotifyOfNewRequests);
        rules.On<GetAllianceHelpList, GetAllianceHelpListReply>((game, _) =>
        {
            var reply =
                new GetAllianceHelpListReply { result = RESULT.RESULT_SUCCESS, dailyRewardCount = game.GetDailyCount(CoinsKey) };
            reply.allianceHelpList.AddRange(GetOpenRequests(game).Select(help => CreateMessage(game, help)));
            game.SentHelpRequests = [.. reply.allianceHelpList.Select(help => help.helpId)];
            return reply;
        });
        rules.On<SetAllianceHelp, SetAllianceHelpReply>((game, request) => HelpMembers(game, request.helpId));
        rules.On<SetAllianceBuildingHelp, SetAllianceBuildingHelpReply>((game, request) =>
            new() { result = AskForHelp(game, request.instanceId) });
        rules.On<SetAllianceWorkHelp, SetAllianceWorkHelpReply>(
            (game, request) => new() { result = AskForHelp(game, request.instanceId) });
    }

    /// <summary>Tells the client to reload the list if other requests are open than before.</summary>
    private static void NotifyOfNewRequests(GameSession game)
    {
        if (game.SentHelpRequests is not { } known || game.Envelope.SystemNoticeReply != null) return;
        HashSet<int> open = [.. GetOpenRequests(game).Select(help => help.Id)];
        if (known.SetEquals(open)) return;
        game.SentHelpRequests = open;
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS, noticeType = NOTICE_TYPE.NOTICE_ALLIANCE_NEWHELP,
        };
    }

    /// <summary>Returns the open requests of other members that the player hasn't helped with yet.</summary>
    private static IEnumerable<(int Id, SimulatedPlayer Member, int Given)> GetOpenRequests(GameSession game)
    {
        var dice = new SeededDice(game.Save.World.Seed);
        // A window begins an hour before noon, so players who log in at noon find somebody to help.
        int watch = (game.Now + Window / 4) / Window, begin = watch * Window - Window / 4;
        foreach (SimulatedPlayer member in AllianceMembers.GetOthers(game))
        {
            int id = watch % 5000 * 10000 + member.Id % 10000, asked = begin + dice.Roll(id, "time", Window / 2);
            int given = (game.Now - asked) / SecondsPerHelper;
            if (dice.Roll(id, "asks") <= RequestChance && asked <= game.Now && given < HelpersNeeded && !game.Save.Alliance.Helped.Contains(id))
                yield return (id, member, given);
        }
    }

    private static AllianceHelp CreateMessage(GameSession game, (int Id, SimulatedPlayer Member, int Given) help)
    {
        (int id, SimulatedPlayer member, int given) = help;
        var dice = new SeededDice(game.Save.World.Seed);
        bool isBuilding = dice.Roll(id, "what") < 0.7;
        IReadOnlyList<int> things = isBuilding
            ? [.. game.Config.CityBuildingBuildConfigs.Value!.Keys] : [.. game.Config.CityBuildingAcademyConfigs.Value!.Keys];
        return new AllianceHelp
        {
            helpId = id, userId = member.Id, userName = member.Name, userLevel = member.Level, avatar = member.Avatar,
            avatarFrame = member.AvatarFrame, nationalFlag = member.Flag, helpTimes = given, maxTimes = HelpersNeeded,
            helpType = $"{(isBuilding ? BuildingHelp : ResearchHelp)}", showId = $"{dice.Pick(id, "thing", things)}",
        };
    }

    /// <summary>Helps with one request, or with all if the ID is 0.</summary>
    private static SetAllianceHelpReply HelpMembers(GameSession game, int helpId)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
        int[] helped = [.. GetOpenRequests(game).Select(help => help.Id).Where(id => helpId == 0 || id == helpId)];
        if (helped.Length == 0)
        {
            bool wasPlayer = game.Save.Alliance.Helped.Contains(helpId);
            return new() { result = wasPlayer ? RESULT.ALLIANCE_FAIL_HELP_WAS : RESULT.ALLIANCE_FAIL_HELP_TOP };
        }
        // Forget the requests of earlier days.
        if (game.GetDailyCount(CoinsKey) == 0) game.Save.Alliance.Helped.Clear();
        foreach (int id in helped) game.Save.Alliance.Helped.Add(id);
        game.Report(PlayerEvent.Helped, amount: helped.Length);

        int left = game.Config.MaxDailyHelpCoins - game.GetDailyCount(CoinsKey);
        int gain = Math.Min(helped.Length * game.Config.GetCoefficient("AllianceHelpGetAllianceCurrency"), left);
        var reply = new SetAllianceHelpReply { result = RESULT.RESULT_SUCCESS };
        if (gain <= 0) return reply;
        game.AddToDailyCount(CoinsKey, gain);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY, gain);
        reply.currencyList = new();
        reply.currencyList.currency.Add(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY, num = gain });
        return reply;
    }

    private static RESULT AskForHelp(GameSession game, int buildingId)
    {
        if (game.Save.Alliance.Own == null) return RESULT.ALLIANCE_FAIL_NOTJOIN;
        if (new City(game).Find(buildingId) is not { } building || building.endTime <= game.Now) return RESULT.WORK_FAIL_EMPTY;
        if (building.helpStatus != HELP_STATUS.HELP_STATUS_NONE) return RESULT.ALLIANCE_FAIL_HELP;
        building.helpStatus = HELP_STATUS.HELP_STATUS_PROGRESS;
        game.Save.Alliance.Wanted.Add(new HelpWanted(buildingId, game.Now, Given: 0));
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Lets the other members help the player, one after another. The level of the alliance hall determines how many can help,
    /// and how many seconds each of them saves.
    /// </summary>
    private static void SimulateHelp(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Wanted.Count == 0) return;
        var city = new City(game);
        var dice = new SeededDice(game.Save.World.Seed);
        List<int> hall = city.Find(EMBuildingType.AllianceHall) is { } building
            ? CityUtil.GetInt(city.FindLevelConfig(building, building.level)?.Efficacy) : [];
        IReadOnlyList<SimulatedPlayer> members = AllianceMembers.GetOthers(game);
        int most = Math.Min(hall.FirstOrDefault(), members.Count);
        foreach (HelpWanted wanted in alliance.Wanted.ToArray())
        {
            Building? helped = city.Find(wanted.BuildingId);
            int given = wanted.Given;
            bool isOver = false;
            while (!(isOver = given >= most || helped == null || helped.endTime <= game.Now)
                && wanted.Asked + (given + 1) * (60 + dice.Roll(wanted.Asked, "help", 300)) <= game.Now)
            {
                SimulatedPlayer friend = members[(wanted.Asked + given++) % members.Count];
                helped!.startTime -= hall[1];
                helped.endTime -= hall[1];
                bool isResearch = helped.buildingId == (int)EMBuildingType.ResearchInstitute && helped.workId != 0;
                game.Envelope.SystemNoticeReply = new()
                {
                    result = RESULT.RESULT_SUCCESS, noticeType = NOTICE_TYPE.NOTICE_ALLIANCE_HELP,
                    noticeTextId = "AllianceHelped",
                    noticeSender = friend.Name,
                    noticeInfo = isResearch ? $"{ResearchHelp}:{helped.workId}" : $"{BuildingHelp}:{helped.buildingId}",
                };
            }
            if (given == wanted.Given && !isOver) continue;
            int index = alliance.Wanted.IndexOf(wanted);
            if (isOver) alliance.Wanted.RemoveAt(index);
            else alliance.Wanted[index] = wanted with { Given = given };
        }
    }
}
