using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Server rules for the arena's opponents, fights, seasons and rewards.</summary>
internal static class ArenaRules
{
    private const string Gift = "arenaGift";

    /// <summary>Number of easy opponents at the start.</summary>
    private const int EasyFights = 3;

    private const int LongestLog = 100;

    public static void Register(RuleBook rules)
    {
        rules.GrowWith(Grow, step: 2);
        rules.OnTime(EndSeason);
        rules.OnTime(game => ArenaDefence.CatchUp(game, game.Now));
        rules.OnTime(UpdateRank);
        rules.On<GetPvpInfo, GetPvpInfoReply>((game, _) => GetInfo(game));
        rules.On<GetPvpTarget, GetPvpTargetReply>(FindOpponent);
        rules.On<GetPvp, GetPvpReply>((game, _) => StartFight(game));
        rules.On<GetPvpReward, GetPvpRewardReply>((game, request) => ApplyResult(game, request.pvpId, request.isWin != 0));
        rules.On<GetPvpLog, GetPvpLogReply>((game, _) =>
        {
            var reply = new GetPvpLogReply { result = RESULT.RESULT_SUCCESS, userId = game.Save.User.userId };
            reply.pvpList.AddRange(game.Save.Arena.Log);
            return reply;
        });
        rules.On<GetDefPvpLog, GetDefPvpLogReply>((game, _) => GetDefenceReport(game));
        rules.On<GetPvpRevenge, GetPvpRevengeReply>(FindRevengeOpponent);
        rules.On<GetPvpRevengeReward, GetPvpRevengeRewardReply>((game, request) =>
            ProtocolSerializer.As<GetPvpRevengeRewardReply>(ApplyResult(game, request.pvpId, request.isWin != 0)));
    }

    /// <summary>Sets the cups and fills the battle log as if the player had played for this many days.</summary>
    private static void Grow(GameSession game, int days)
    {
        const int between = 7200;
        SetCups(game, game.Save.Arena.LastCups = Growth.Cups(days));
        game.Save.Arena.Told = game.Now;
        Neighbour[] opponents = [.. game.World.NearPower(game.Power).Take(8)];
        foreach ((int i, Neighbour opponent) in opponents.Index())
        {
            bool attacked = i % 2 == 0, won = i % 3 != 0;
            int loot = won != attacked ? 0 : 2400 * (i + 3) * (won ? 1 : -1);
            AddToLog(game, new PvpLog
            {
                UserInfo = opponent.Summary, isAttack = attacked ? 1 : 0, isWin = won ? 1 : 0, addCup = won ? 14 + i : -9 - i,
                addFood = loot, addOre = GetOre(loot),
                isShowRevenge = attacked || won ? 0 : 1, createtime = game.Now - (opponents.Length - i) * between,
            });
        }
    }

    public static void SetCups(GameSession game, int cups)
    {
        ArenaSave arena = game.Save.Arena;
        int grade = Grade(game).DanGrading;
        arena.Cups = Math.Max(cups, 0);
        arena.BestCups = Math.Max(arena.BestCups, arena.Cups);
        (game.Save.User.cup, game.Save.User.cupHistory) = (arena.Cups, arena.BestCups);
        UpdateRank(game);
        game.PushUser();
        if (Grade(game).DanGrading > grade) game.Report(Deed.ArenaGrade, Grade(game).DanGrading);
    }

    /// <summary>
    /// Updates the player's world rank, which also changes when others win or lose cups. It's 0 if the player has too few cups.
    /// </summary>
    private static void UpdateRank(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        int rank = ArenaRanks.HasRank(arena.Cups) ? game.World.RankOf(arena.Cups) : 0;
        if (rank == Math.Max(game.Save.User.rank, 0)) return;
        game.Save.User.rank = rank;
        if (rank > 0) UpdateBestRank(game, rank);
        game.PushUser();
    }

    /// <summary>Saves a current or past rank if it's the player's best so far.</summary>
    public static void UpdateBestRank(GameSession game, int rank)
    {
        ArenaSave arena = game.Save.Arena;
        if (arena.BestRank != 0 && arena.BestRank <= rank) return;
        game.Save.User.rankBest = arena.BestRank = rank;
        game.PushUser();
    }

    public static void AddToLog(GameSession game, PvpLog fight)
    {
        List<PvpLog> log = game.Save.Arena.Log;
        if (fight.pvpId == 0) fight.pvpId = game.NewId();
        log.Add(fight);
        if (log.Count > LongestLog) log.RemoveRange(0, LongestLog / 2);
    }

    private static ArenaDanGradingConfig Grade(GameSession game) => ArenaRanks.Grade(game.Config, game.Save.Arena.Cups);

    private static bool IsSettling(GameSession game) => game.Now < ArenaSeason.At(game.Now).Settled;

    /// <summary>Returns the arena data. The first request of the day also gives the daily gift.</summary>
    private static GetPvpInfoReply GetInfo(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaSeason season = ArenaSeason.At(game.Now);
        if (arena.Season == 0) (arena.Season, arena.Defended) = (season.Id, game.Now);
        bool hasGift = game.DoneToday(Gift) == 0;
        if (hasGift)
        {
            game.Give(CityUtil.GetIntInt(ArenaRanks.DailyGift(game.Config, Grade(game).DanGrading)));
            game.NoteToday(Gift);
        }
        return new()
        {
            result = RESULT.RESULT_SUCCESS, rank = game.Save.User.rank, cup = arena.Cups,
            grade = Grade(game).DanGrading, level = game.Save.User.level, endtime = season.End, seasonId = season.Id,
            dailyGiftDisplay = hasGift ? 1 : 0,
            seasonSettlementStatus = IsSettling(game) ? 1 : 0, seasonSettlementEndtime = season.Settled,
        };
    }

    private static GetPvpTargetReply FindOpponent(GameSession game, GetPvpTarget request)
    {
        const int another = 2;
        ArenaSave arena = game.Save.Arena;
        ArenaDanGradingConfig grade = Grade(game);
        if (IsSettling(game)) return new() { result = RESULT.PVP_FAIL_SEASON_NOSTART };
        if (request.type == another && !game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, grade.RefreshConsume))
            return new() { result = RESULT.PVP_FAIL_VIGOR_NO_ENOUGH };

        int power = game.Power, least = power * grade.SearchLow / 100, most = power * grade.SearchUpper / 100;
        IEnumerable<Neighbour> near = arena.Fights < EasyFights
            ? game.World.NearPower(power / 2).Take(20)
            : game.World.NearPower((least + most) / 2).Where(near => near.Power >= least && near.Power <= most);
        // Searching again returns the same opponent, because getting a different one costs tickets.
        if (request.type != another && near.FirstOrDefault(near => near.Id == arena.Found) is { } same)
            return CreateOffer(game, same, revenge: 0);
        Neighbour[] some = [.. near.Where(near => near.Id != arena.Offer?.UserId).Take(10).OrderBy(near => near.Id)];
        if (some.Length == 0) some = [.. game.World.NearPower(power).Take(1)];
        // Go through the candidates by ID, so that nobody repeats before all others have come up.
        Neighbour found = Array.Find(some, near => near.Id > arena.Offer?.UserId) ?? some[0];
        arena.Found = found.Id;
        return CreateOffer(game, found, revenge: 0);
    }

    private static GetPvpTargetReply CreateOffer(GameSession game, Neighbour opponent, int revenge)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaDanGradingConfig grade = Grade(game);
        (int win, int lose) = ArenaCups.AtStake(grade, arena.Cups, opponent.Cups);
        int plunder = grade.PlunderRatio * (90 + opponent.Id % 21) / 100;
        arena.Offer = new ArenaOffer(opponent.Id, win, lose, plunder, revenge);
        var reply = new GetPvpTargetReply
        {
            result = RESULT.RESULT_SUCCESS, targetInfo = opponent.Summary, targetCup = opponent.Cups,
            targetGrade = ArenaRanks.Grade(game.Config, opponent.Cups).DanGrading, targetRank = game.RankOf(opponent),
            team = opponent.Team,
            cup = arena.Cups, rank = game.Save.User.rank, grade = grade.DanGrading,
            showAddFood = plunder, showAddOre = GetOre(plunder), showWinCup = win, showLoseCup = GetLoss(game, lose),
            targetFlagBG = opponent.Alliance?.Ground ?? 1, targetFlagDP = opponent.Alliance?.Sign ?? 0,
        };
        reply.targetDefHeroList.AddRange(opponent.Heroes);
        return reply;
    }

    /// <summary>Returns how a defeat would change the player's cups now, including grade protection.</summary>
    private static int GetLoss(GameSession game, int lose) =>
        ArenaCups.AfterDefeat(Grade(game), game.Save.Arena.Cups, lose).Cups - game.Save.Arena.Cups;

    private static GetPvpRevengeReply FindRevengeOpponent(GameSession game, GetPvpRevenge request)
    {
        PvpLog? fight = game.Save.Arena.Log.Find(fight => fight.pvpId == request.pvpId && fight.isShowRevenge != 0);
        GetPvpTargetReply reply = IsSettling(game) ? new() { result = RESULT.PVP_FAIL_SEASON_NOSTART }
            : game.World.Find(fight?.UserInfo?.id ?? 0) is { } opponent ? CreateOffer(game, opponent, request.pvpId)
            : new() { result = RESULT.PVP_FAIL_NO_FIND_USER };
        if (reply.result == RESULT.RESULT_SUCCESS) return ProtocolSerializer.As<GetPvpRevengeReply>(reply);
        return new()
        {
            result = reply.result, cup = game.Save.Arena.Cups, rank = game.Save.User.rank, grade = Grade(game).DanGrading,
        };
    }

    private static GetPvpReply StartFight(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        if (IsSettling(game)) return new() { result = RESULT.PVP_FAIL_SEASON_NOSTART };
        if (arena.Offer == null) return new() { result = RESULT.PVP_FAIL_NO_FIND_USER };
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, Grade(game).ChallengeConsume))
            return new() { result = RESULT.PVP_FAIL_VIGOR_NO_ENOUGH };
        arena.Granted = game.NewId();
        return new()
        {
            result = RESULT.RESULT_SUCCESS, pvpId = arena.Granted, seed = game.Random.Next(1, int.MaxValue),
            isRevenge = arena.Offer.Revenge == 0 ? 0 : 1,
        };
    }

    /// <summary>Applies the result of a fight. Each fight counts only once.</summary>
    private static GetPvpRewardReply ApplyResult(GameSession game, int pvpId, bool won)
    {
        ArenaSave arena = game.Save.Arena;
        if (pvpId == 0 || pvpId != arena.Granted || arena.Offer is not { } offer
            || game.World.Find(offer.UserId) is not { } opponent)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        arena.Granted = 0;
        arena.Fights++;
        if (arena.Found == opponent.Id) arena.Found = 0;

        int before = arena.Cups;
        ArenaDanGradingConfig grade = Grade(game);
        (int after, bool isSafe) = won ? (before + offer.WinCups, false) : ArenaCups.AfterDefeat(grade, before, offer.LoseCups);
        game.Save.World.Gain(opponent.Id, before - after);
        game.Save.World.Changes++;
        opponent = game.World.Find(opponent.Id)!;
        SetCups(game, after);
        List<Item> gains = game.Give(GetRewards(grade, offer, won));
        PvpLog? avenged = arena.Log.Find(fight => fight.pvpId == offer.Revenge);
        if (won && avenged != null) avenged.isShowRevenge = 0;
        AddToLog(game, new PvpLog
        {
            pvpId = pvpId, UserInfo = opponent.Summary, createtime = game.Now, isAttack = 1, isWin = won ? 1 : 0,
            isRevenge = offer.Revenge == 0 ? 0 : 1, addCup = after - before, addFood = won ? offer.Plunder : 0,
            addOre = won ? GetOre(offer.Plunder) : 0,
        });
        game.Report(Deed.ArenaFought, won ? 1 : 0);

        (int win, int lose) = ArenaCups.AtStake(Grade(game), after, opponent.Cups);
        arena.Offer = offer with { WinCups = win, LoseCups = lose };
        var reply = new GetPvpRewardReply
        {
            result = RESULT.RESULT_SUCCESS, isWin = won ? 1 : 0, cup = after, addCup = after - before,
            rank = game.Save.User.rank, grade = Grade(game).DanGrading,
            gradeSafe = isSafe ? GRADESAFE.GRADE_SAFE : GRADESAFE.GRADE_NONE, itemList = new(),
            targetUserId = opponent.Id, targetCup = opponent.Cups, targetRank = game.RankOf(opponent),
            showAddFood = offer.Plunder, showAddOre = GetOre(offer.Plunder), showWinCup = win, showLoseCup = GetLoss(game, lose),
            seasonSettlementStatus = IsSettling(game) ? 1 : 0,
        };
        reply.itemList.item.AddRange(gains);
        return reply;
    }

    /// <summary>Returns the amount of ore that's plundered along with this amount of food.</summary>
    private static int GetOre(int food) => food * 4 / 5;

    /// <summary>Returns the rewards of a fight. A defeat only earns a third of the coins, and no food or ore.</summary>
    private static IEnumerable<IntInt> GetRewards(ArenaDanGradingConfig grade, ArenaOffer offer, bool won)
    {
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, won ? offer.Plunder / 2 : offer.Plunder / 6);
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY, won ? grade.WinGet : grade.LoseGet);
        if (!won) yield break;
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_FOOD, offer.Plunder);
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_ORE, GetOre(offer.Plunder));
    }

    /// <summary>Returns the attacks that the player hasn't been notified of yet.</summary>
    private static GetDefPvpLogReply GetDefenceReport(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        PvpLog[] news = [.. arena.Log.Where(fight => fight.isAttack == 0 && fight.createtime > arena.Told)];
        if (news.Length > 0) arena.Told = news[^1].createtime;
        bool hasGift = arena.Season != 0 && game.DoneToday(Gift) == 0;
        var reply = new GetDefPvpLogReply
        {
            result = RESULT.RESULT_SUCCESS, display = news.Length > 0 ? 1 : 0, cup = news.Sum(fight => fight.addCup),
            isRed = news.Length > 0 || hasGift ? 1 : 0,
        };
        reply.pvpList.AddRange(news);
        return reply;
    }

    /// <summary>Sends the rewards of the last season once its settlement is over.</summary>
    private static void EndSeason(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaSeason now = ArenaSeason.At(game.Now);
        if (arena.Season == 0 || arena.Season == now.Id || game.Now < now.Settled) return;
        int end = new ArenaSeason(arena.Season).End;
        // Include attacks from before the season ended, even if the player was offline.
        ArenaDefence.CatchUp(game, end);
        int rank = game.WorldAt(end).RankOf(arena.Cups);
        bool isRanked = ArenaRanks.HasRank(arena.Cups);
        if (isRanked) UpdateBestRank(game, rank);
        IEnumerable<IntInt> rewards = CityUtil.GetIntInt(Grade(game).Award);
        if (isRanked) rewards = rewards.Concat(CityUtil.GetIntInt(game.Config.GetArenaRankingBand(rank)?.Award));
        string league = GameSession.Named(Grade(game).Name);
        string[] with = isRanked ? [league, $"{rank}"] : [league];
        game.Write(isRanked ? "season-end" : "season-end-unranked", rewards, with);
        (arena.Season, arena.LastCups) = (now.Id, arena.Cups);
    }
}
