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
    /// <summary>
    /// Key for <see cref="GameSession.GetDailyCount"/>, which returns how many coins the player has earned today by helping.
    /// </summary>
    private const string CoinsKey = "allianceHelp";

    /// <summary>Types of help requests in messages.</summary>
    private const int BuildingHelp = 1, ResearchHelp = 2;

    /// <summary>Length of a time window, in seconds. Each member can ask for help once per window.</summary>
    private const int WindowSeconds = 4 * 3600;

    /// <summary>Each time window has its own range of request IDs. This is the size of that range.</summary>
    private const int IdsPerWindow = 10000;

    /// <summary>Probability that a member asks for help in a time window.</summary>
    private const double RequestChance = 0.35;

    /// <summary>Number of helpers after which a member's request is closed.</summary>
    private const int HelpersNeeded = 8;

    /// <summary>Interval at which members help with another member's request, in seconds.</summary>
    private const int SecondsPerHelper = 1500;

    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(SimulateHelpFromMembers);
        rules.OnTimePassed(NotifyOfNewHelpRequests);
        rules.On<GetAllianceHelpList, GetAllianceHelpListReply>((game, _) => ListHelpRequests(game));
        rules.On<SetAllianceHelp, SetAllianceHelpReply>((game, request) => HelpAllianceMembers(game, request.helpId));
        rules.On<SetAllianceBuildingHelp, SetAllianceBuildingHelpReply>(
            (game, request) => new() { result = AskForHelp(game, request.instanceId) });
        rules.On<SetAllianceWorkHelp, SetAllianceWorkHelpReply>(
            (game, request) => new() { result = AskForHelp(game, request.instanceId) });
    }

    private static GetAllianceHelpListReply ListHelpRequests(GameSession game)
    {
        var reply = new GetAllianceHelpListReply
        {
            result = RESULT.RESULT_SUCCESS,
            dailyRewardCount = game.GetDailyCount(CoinsKey),
        };
        reply.allianceHelpList.AddRange(GetOpenHelpRequests(game).Select(request => CreateHelpRequestEntry(game, request)));
        game.SentHelpRequests = [.. reply.allianceHelpList.Select(request => request.helpId)];
        return reply;
    }

    /// <summary>Tells the client to reload the list of help requests if it has changed.</summary>
    private static void NotifyOfNewHelpRequests(GameSession game)
    {
        // A reply can only carry one notice. If there's already one, this runs again for the next reply.
        bool hasNotice = game.Envelope.SystemNoticeReply != null;
        if (game.SentHelpRequests == null || hasNotice) return;

        HashSet<int> openRequests = [.. GetOpenHelpRequests(game).Select(request => request.Id)];
        if (game.SentHelpRequests.SetEquals(openRequests)) return;

        game.SentHelpRequests = openRequests;
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS,
            noticeType = NOTICE_TYPE.NOTICE_ALLIANCE_NEWHELP,
        };
    }

    /// <summary>Returns other members' open help requests that the player hasn't helped with yet.</summary>
    private static IEnumerable<HelpRequest> GetOpenHelpRequests(GameSession game)
    {
        // Time windows begin at 11:00, 15:00 and so on, so that players who log in at noon already find some requests.
        const int offset = 3600;
        int window = (game.Now + offset) / WindowSeconds;
        int windowStart = window * WindowSeconds - offset;

        var dice = new SeededDice(game.Save.World.Seed);
        foreach (SimulatedPlayer member in AllianceMembers.GetOtherMembers(game))
        {
            // The ID consists of the last digits of the window's number and of the member's ID.
            int id = window % 5000 * IdsPerWindow + member.Id % IdsPerWindow;
            bool asksForHelp = dice.Roll(id, "asks") <= RequestChance;
            if (!asksForHelp || game.Save.Alliance.Helped.Contains(id)) continue;

            // Members ask for help during the first half of the time window.
            int requestTime = windowStart + dice.Roll(id, "time", WindowSeconds / 2);
            int helpers = (game.Now - requestTime) / SecondsPerHelper;
            bool isOpen = requestTime <= game.Now && helpers < HelpersNeeded;
            if (isOpen) yield return new(id, member, helpers);
        }
    }

    /// <summary>Describes a member's request. The building or technology that it's for is chosen at random.</summary>
    private static AllianceHelp CreateHelpRequestEntry(GameSession game, HelpRequest request)
    {
        const double buildingShare = 0.7;
        var dice = new SeededDice(game.Save.World.Seed);
        bool isBuilding = dice.Roll(request.Id, "what") < buildingShare;
        int helpType = isBuilding ? BuildingHelp : ResearchHelp;
        IReadOnlyList<int> possibleIds = isBuilding
            ? [.. City.GetPossibleBuildings(game.Config).Select(building => building.BuildID)]
            : [.. game.Config.CityBuildingAcademyConfigs.Value!.Keys];
        int buildingOrTechnologyId = dice.Pick(request.Id, "thing", possibleIds);

        SimulatedPlayer member = request.Member;
        return new AllianceHelp
        {
            helpId = request.Id,
            userId = member.Id,
            userName = member.Name,
            userLevel = member.Level,
            avatar = member.Avatar,
            avatarFrame = member.AvatarFrame,
            nationalFlag = member.Flag,
            helpTimes = request.Helpers,
            maxTimes = HelpersNeeded,
            helpType = $"{helpType}",
            showId = $"{buildingOrTechnologyId}",
        };
    }

    /// <summary>Helps with one request, or with all if the ID is 0.</summary>
    private static SetAllianceHelpReply HelpAllianceMembers(GameSession game, int helpId)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        bool helpsAll = helpId == 0;
        int[] helped = [.. GetOpenHelpRequests(game).Select(request => request.Id).Where(id => helpsAll || id == helpId)];
        if (helped.Length == 0)
        {
            // The request is closed because either the player or enough other members have already helped.
            bool hasHelped = alliance.Helped.Contains(helpId);
            return new() { result = hasHelped ? RESULT.ALLIANCE_FAIL_HELP_WAS : RESULT.ALLIANCE_FAIL_HELP_TOP };
        }

        // Forget the requests of earlier time windows, because they're closed.
        int window = helped[0] / IdsPerWindow;
        alliance.Helped.RemoveWhere(id => id / IdsPerWindow < window);
        alliance.Helped.UnionWith(helped);
        game.Report(PlayerEvent.Helped, amount: helped.Length);

        var reply = new SetAllianceHelpReply { result = RESULT.RESULT_SUCCESS };
        int coins = GiveCoinsForHelping(game, helped.Length);
        if (coins > 0)
        {
            reply.currencyList = new();
            reply.currencyList.currency.Add(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY, num = coins });
        }
        return reply;
    }

    /// <summary>Gives coins for helping other members, up to the daily limit. Returns the amount.</summary>
    private static int GiveCoinsForHelping(GameSession game, int helpCount)
    {
        int coinsPerHelp = game.Config.GetCoefficient("AllianceHelpGetAllianceCurrency");
        int coinsLeftToday = game.Config.MaxDailyHelpCoins - game.GetDailyCount(CoinsKey);
        int coins = Math.Min(helpCount * coinsPerHelp, coinsLeftToday);
        if (coins <= 0) return 0;

        game.AddToDailyCount(CoinsKey, coins);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY, coins);
        return coins;
    }

    private static RESULT AskForHelp(GameSession game, int buildingId)
    {
        if (game.Save.Alliance.Own == null) return RESULT.ALLIANCE_FAIL_NOTJOIN;

        Building? building = new City(game).Find(buildingId);
        if (building == null || building.endTime <= game.Now) return RESULT.WORK_FAIL_EMPTY;
        if (building.helpStatus != HELP_STATUS.HELP_STATUS_NONE) return RESULT.ALLIANCE_FAIL_HELP;

        building.helpStatus = HELP_STATUS.HELP_STATUS_PROGRESS;
        game.Save.Alliance.Wanted.Add(new HelpWanted(buildingId, game.Now, Given: 0));
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Lets the other members help the player, one after another. The level of the alliance hall determines how many can help,
    /// and how many seconds each of them saves.
    /// </summary>
    private static void SimulateHelpFromMembers(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Wanted.Count == 0) return;

        var city = new City(game);
        (int hallLimit, int savedSeconds) = GetAllianceHallEffect(city);
        int maxHelpers = Math.Min(hallLimit, AllianceMembers.GetOtherMembers(game).Count);

        var openRequests = new List<HelpWanted>();
        foreach (HelpWanted request in alliance.Wanted)
        {
            Building? building = city.Find(request.BuildingId);
            if (building == null || building.endTime <= game.Now) continue;

            // The client only updates the job that the notice is about, and a reply can only carry one notice. All other jobs have to
            // wait for the next reply.
            bool hasNotice = game.Envelope.SystemNoticeReply != null;
            if (hasNotice)
            {
                openRequests.Add(request);
                continue;
            }

            int helpers = SimulateHelpWithJob(game, building, request, maxHelpers, savedSeconds);
            // If the alliance is small, wait for new members.
            bool isOver = building.endTime <= game.Now || helpers >= hallLimit;
            if (!isOver) openRequests.Add(request with { Given = helpers });
        }
        alliance.Wanted = openRequests;
    }

    /// <summary>
    /// Returns how many members can help with a job, and how many seconds each of them saves. Both are 0 if there's no alliance
    /// hall.
    /// </summary>
    private static (int MaxHelpers, int SavedSeconds) GetAllianceHallEffect(City city)
    {
        Building? hall = city.Find(EMBuildingType.AllianceHall);
        if (hall == null) return (0, 0);

        List<int> effect = CityUtil.GetInt(city.FindLevelConfig(hall, hall.level)?.Efficacy);
        int maxHelpers = effect.ElementAtOrDefault(0);
        int savedSeconds = effect.ElementAtOrDefault(1);
        return (maxHelpers, savedSeconds);
    }

    /// <summary>Shortens a job for each member who has helped by now. Returns how many have helped so far.</summary>
    private static int SimulateHelpWithJob(
        GameSession game, Building building, HelpWanted request, int maxHelpers, int savedSeconds)
    {
        IReadOnlyList<SimulatedPlayer> members = AllianceMembers.GetOtherMembers(game);
        // Another member helps every one to six minutes. The interval is different for each request.
        int secondsPerHelper = 60 + new SeededDice(game.Save.World.Seed).Roll(request.Asked, "help", 300);
        int helpers = request.Given;
        while (helpers < maxHelpers && building.endTime > game.Now)
        {
            int nextHelp = request.Asked + (helpers + 1) * secondsPerHelper;
            if (nextHelp > game.Now) break;

            City.ShortenJob(building, savedSeconds);
            // The members take turns. The time of the request determines who begins.
            SimulatedPlayer helper = members[(request.Asked + helpers) % members.Count];
            NotifyPlayerOfHelp(game, building, helper);
            helpers++;
        }
        return helpers;
    }

    private static void NotifyPlayerOfHelp(GameSession game, Building building, SimulatedPlayer helper)
    {
        // If the institute isn't researching anything, its job is an upgrade of the building itself.
        bool isResearch = building.buildingId == (int)EMBuildingType.ResearchInstitute && building.workId != 0;
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS,
            noticeType = NOTICE_TYPE.NOTICE_ALLIANCE_HELP,
            noticeTextId = "AllianceHelped",
            noticeSender = helper.Name,
            noticeInfo = isResearch ? $"{ResearchHelp}:{building.workId}" : $"{BuildingHelp}:{building.buildingId}",
        };
    }

    /// <summary>A request for help from another member.</summary>
    /// <param name="Helpers">Number of members who have helped so far.</param>
    private readonly record struct HelpRequest(int Id, SimulatedPlayer Member, int Helpers);
}
