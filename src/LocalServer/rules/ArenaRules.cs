using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Server rules for the arena's cups, ranks, seasons and battle log.</summary>
internal static class ArenaRules
{
    /// <summary>
    /// Key for <see cref="GameSession.GetDailyCount"/>, which returns how often the player has received the daily gift today.
    /// </summary>
    private const string GiftKey = "arenaGift";

    private const int MaxLogEntries = 100;

    /// <summary>Maximum number of past seasons that returning players are rewarded for.</summary>
    private const int MaxMissedSeasons = 4;

    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(SimulateArenaProgress, step: 2);
        rules.OnTimePassed(EndArenaSeasonIfOver);
        rules.OnTimePassed(game => ArenaDefense.SimulateMissedAttacks(game, game.Now));
        rules.OnTimePassed(UpdateArenaRank);
        rules.On<GetPvpInfo, GetPvpInfoReply>((game, _) => GetArenaInfo(game));
        rules.On<GetPvpLog, GetPvpLogReply>((game, _) => GetArenaLog(game));
        rules.On<GetDefPvpLog, GetDefPvpLogReply>((game, _) => GetDefenseReport(game));
    }

    public static ArenaDanGradingConfig Grade(GameSession game) => ArenaRanks.GetGrade(game.Config, game.Save.Arena.Cups);

    /// <summary>Returns whether the last season is being settled, which prevents new fights.</summary>
    public static bool IsArenaSeasonBeingSettled(GameSession game) => game.Now < ArenaSeason.At(game.Now).Settled;

    public static void SetArenaCups(GameSession game, int cups)
    {
        ArenaSave arena = game.Save.Arena;
        int oldGrade = Grade(game).DanGrading;

        arena.Cups = Math.Max(cups, 0);
        arena.BestCups = Math.Max(arena.BestCups, arena.Cups);
        game.Save.User.cup = arena.Cups;
        game.Save.User.cupHistory = arena.BestCups;
        UpdateArenaRank(game);
        game.PushPlayerProfile();

        int newGrade = Grade(game).DanGrading;
        if (newGrade > oldGrade)
            game.Report(PlayerEvent.ArenaGradeReached, newGrade);
    }

    /// <summary>Saves a current or past rank if it's the player's best so far.</summary>
    public static void UpdateBestArenaRank(GameSession game, int rank)
    {
        ArenaSave arena = game.Save.Arena;
        if (arena.BestRank != 0 && arena.BestRank <= rank) return;

        arena.BestRank = rank;
        game.Save.User.rankBest = rank;
        game.PushPlayerProfile();
    }

    public static void AddToArenaLog(GameSession game, PvpLog fight)
    {
        List<PvpLog> log = game.Save.Arena.Log;
        if (fight.pvpId == 0)
            fight.pvpId = game.NewId();
        log.Add(fight);
        if (log.Count > MaxLogEntries)
            log.RemoveRange(0, MaxLogEntries / 2);
    }

    /// <summary>
    /// Updates the player's world rank, which also changes when others win or lose cups. The rank is 0 if the player has too few
    /// cups.
    /// </summary>
    private static void UpdateArenaRank(GameSession game)
    {
        int cups = game.Save.Arena.Cups;
        int rank = ArenaRanks.HasEnoughCups(cups) ? game.World.GetRankForCups(cups) : 0;
        // The rank of new players is -1.
        int oldRank = Math.Max(game.Save.User.rank, 0);
        if (rank == oldRank) return;

        game.Save.User.rank = rank;
        if (rank > 0)
            UpdateBestArenaRank(game, rank);
        game.PushPlayerProfile();
    }

    /// <summary>Gives the player the cups and battle log of someone who has played for this many days.</summary>
    private static void SimulateArenaProgress(GameSession game, int days)
    {
        int cups = TypicalProgress.GetArenaCups(days);
        game.Save.Arena.LastCups = cups;
        SetArenaCups(game, cups);
        AddSampleArenaFights(game);
    }

    /// <summary>Adds made-up fights to the battle log, one every two hours.</summary>
    private static void AddSampleArenaFights(GameSession game)
    {
        const int interval = 7200;
        // Don't notify the player of these attacks.
        game.Save.Arena.Told = game.Now;
        SimulatedPlayer[] opponents = [.. game.World.GetPlayersNearPower(game.Power).Take(8)];

        for (int i = 0; i < opponents.Length; i++)
        {
            bool isAttack = i % 2 == 0;
            bool won = i % 3 != 0;
            // Resources are only plundered if the attacker wins.
            bool hasAttackerWon = won == isAttack;
            int plunder = hasAttackerWon ? 2400 * (i + 3) : 0;
            int food = won ? plunder : -plunder;
            AddToArenaLog(game, new PvpLog
            {
                UserInfo = opponents[i].Summary,
                isAttack = isAttack ? 1 : 0,
                isWin = won ? 1 : 0,
                addCup = won ? 14 + i : -9 - i,
                addFood = food,
                addOre = ArenaFightRules.GetPlunderedOre(food),
                isShowRevenge = !isAttack && !won ? 1 : 0,
                createtime = game.Now - (opponents.Length - i) * interval,
            });
        }
    }

    /// <summary>Returns the arena data. The first request of the day also gives the daily gift.</summary>
    private static GetPvpInfoReply GetArenaInfo(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaSeason season = ArenaSeason.At(game.Now);
        bool isFirstVisit = arena.Season == 0;
        if (isFirstVisit)
        {
            arena.Season = season.Id;
            // Other players can only attack from now on.
            arena.Defended = game.Now;
        }

        bool hasGift = TryGiveDailyArenaGift(game);

        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            level = game.Save.User.level,
            cup = arena.Cups,
            grade = Grade(game).DanGrading,
            rank = game.Save.User.rank,
            dailyGiftDisplay = hasGift ? 1 : 0,
            seasonId = season.Id,
            endtime = season.End,
            seasonSettlementStatus = IsArenaSeasonBeingSettled(game) ? 1 : 0,
            seasonSettlementEndtime = season.Settled,
        };
    }

    /// <summary>Gives the daily gift. Returns false if the player has already received it today.</summary>
    private static bool TryGiveDailyArenaGift(GameSession game)
    {
        if (game.GetDailyCount(GiftKey) != 0) return false;

        string gift = ArenaRanks.GetDailyGift(game.Config, Grade(game).DanGrading);
        game.Give(CityUtil.GetIntInt(gift));
        game.AddToDailyCount(GiftKey);
        return true;
    }

    /// <summary>Returns the battle log. The attacks in it don't have to be reported anymore.</summary>
    private static GetPvpLogReply GetArenaLog(GameSession game)
    {
        TakeUnreportedAttacks(game);
        var reply = new GetPvpLogReply { result = RESULT.RESULT_SUCCESS, userId = game.Save.User.userId };
        reply.pvpList.AddRange(game.Save.Arena.Log);
        return reply;
    }

    /// <summary>Returns the attacks that the player hasn't been notified of yet. Each attack is only returned once.</summary>
    private static PvpLog[] TakeUnreportedAttacks(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        PvpLog[] attacks = [.. arena.Log.Where(fight => fight.isAttack == 0 && fight.createtime > arena.Told)];
        if (attacks.Length > 0)
            arena.Told = attacks[^1].createtime;
        return attacks;
    }

    private static GetDefPvpLogReply GetDefenseReport(GameSession game)
    {
        PvpLog[] attacks = TakeUnreportedAttacks(game);
        bool hasAttacks = attacks.Length > 0;

        bool hasVisitedArena = game.Save.Arena.Season != 0;
        bool hasGift = hasVisitedArena && game.GetDailyCount(GiftKey) == 0;
        bool needsBadge = hasAttacks || hasGift;
        var reply = new GetDefPvpLogReply
        {
            result = RESULT.RESULT_SUCCESS,
            display = hasAttacks ? 1 : 0,
            cup = attacks.Sum(fight => fight.addCup),
            isRed = needsBadge ? 1 : 0,
        };
        reply.pvpList.AddRange(attacks);
        return reply;
    }

    /// <summary>Sends the rewards for the seasons that have ended since the player's last visit, once they are settled.</summary>
    private static void EndArenaSeasonIfOver(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaSeason currentSeason = ArenaSeason.At(game.Now);
        bool hasSeasonEnded = arena.Season != 0 && arena.Season != currentSeason.Id;
        if (!hasSeasonEnded || IsArenaSeasonBeingSettled(game)) return;

        int playersPower = game.World.PlayersPower;
        int firstSeason = Math.Max(arena.Season, currentSeason.Id - MaxMissedSeasons);
        for (int season = firstSeason; season < currentSeason.Id; season++)
            SendSeasonRewards(game, new ArenaSeason(season).End, playersPower);

        arena.Season = currentSeason.Id;
        arena.LastCups = arena.Cups;
        arena.LastPower = playersPower;
    }

    /// <param name="end">Server time at which the season ended.</param>
    /// <param name="playersPower">Power of the player's strongest heroes, which affects the named characters' cups.</param>
    private static void SendSeasonRewards(GameSession game, int end, int playersPower)
    {
        // Include attacks from before the season ended, even if the player was offline.
        ArenaDefense.SimulateMissedAttacks(game, end);

        int cups = game.Save.Arena.Cups;
        ArenaDanGradingConfig grade = Grade(game);
        string gradeName = GameSession.MarkAsTextKey(grade.Name);
        List<IntInt> rewards = CityUtil.GetIntInt(grade.Award);
        if (ArenaRanks.HasEnoughCups(cups))
        {
            int rank = game.GetWorldAt(end, playersPower).GetRankForCups(cups);
            UpdateBestArenaRank(game, rank);
            rewards.AddRange(CityUtil.GetIntInt(game.Config.GetArenaRankingBand(rank)?.Award));
            game.SendMail("season-end", rewards, gradeName, $"{rank}");
        }
        else
        {
            game.SendMail("season-end-unranked", rewards, gradeName);
        }
    }
}
