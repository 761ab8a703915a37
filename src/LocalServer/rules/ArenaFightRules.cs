using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Server rules for finding and fighting arena opponents.</summary>
internal static class ArenaFightRules
{
    /// <summary>Number of fights in which a new player gets easy opponents.</summary>
    private const int EasyFights = 3;

    public static void Register(RuleBook rules)
    {
        rules.On<GetPvpTarget, GetPvpTargetReply>(FindArenaOpponent);
        rules.On<GetPvpRevenge, GetPvpRevengeReply>(FindRevengeOpponent);
        rules.On<GetPvp, GetPvpReply>((game, _) => StartArenaFight(game));
        rules.On<GetPvpReward, GetPvpRewardReply>((game, request) =>
            ApplyArenaFightResult(game, request.pvpId, request.isWin != 0));
        rules.On<GetPvpRevengeReward, GetPvpRevengeRewardReply>((game, request) =>
            ProtocolSerializer.ConvertTo<GetPvpRevengeRewardReply>(
                ApplyArenaFightResult(game, request.pvpId, request.isWin != 0)));
    }

    /// <summary>Returns how much ore is plundered together with the given amount of food.</summary>
    public static int GetPlunderedOre(int food) => food * 4 / 5;

    private static GetPvpTargetReply FindArenaOpponent(GameSession game, GetPvpTarget request)
    {
        const int changeOpponent = 2;
        if (ArenaRules.IsArenaSeasonBeingSettled(game)) return new() { result = RESULT.PVP_FAIL_SEASON_NOSTART };

        bool isChange = request.type == changeOpponent;
        if (isChange)
        {
            int price = ArenaRules.Grade(game).RefreshConsume;
            bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, price);
            if (!isPaid) return new() { result = RESULT.PVP_FAIL_VIGOR_NO_ENOUGH };
        }

        // Searching again returns the same opponent, because getting a different one costs tickets.
        ArenaSave arena = game.Save.Arena;
        IEnumerable<SimulatedPlayer> candidates = GetPossibleOpponents(game);
        bool mustSearch = isChange || arena.Found == 0;
        SimulatedPlayer? previous = mustSearch ? null : candidates.FirstOrDefault(candidate => candidate.Id == arena.Found);
        SimulatedPlayer opponent = previous ?? PickOpponent(game, candidates);
        arena.Found = opponent.Id;
        return OfferOpponent(game, opponent, revenge: 0);
    }

    /// <summary>Returns players of suitable power, best match first.</summary>
    private static IEnumerable<SimulatedPlayer> GetPossibleOpponents(GameSession game)
    {
        int power = game.Power;
        // New players get easy opponents.
        if (game.Save.Arena.Fights < EasyFights) return game.World.GetPlayersNearPower(power / 2).Take(20);

        ArenaDanGradingConfig grade = ArenaRules.Grade(game);
        int minPower = power * grade.SearchLow / 100;
        int maxPower = power * grade.SearchUpper / 100;
        // Don't calculate the power of thousands of players if the previous opponent isn't suitable anymore.
        IEnumerable<SimulatedPlayer?> bestMatches = game.World.GetPlayersNearPower((minPower + maxPower) / 2).Take(100);
        // The previous opponent stays suitable for a while after the player has become stronger.
        return bestMatches.Append(game.World.Find(game.Save.Arena.Found)).OfType<SimulatedPlayer>()
            .Where(player => player.Power >= minPower && player.Power <= maxPower);
    }

    /// <summary>
    /// Picks one of the day's ten opponents. They take turns, so that the same opponent doesn't come up again too soon.
    /// </summary>
    private static SimulatedPlayer PickOpponent(GameSession game, IEnumerable<SimulatedPlayer> candidates)
    {
        const int opponentsPerDay = 10, groupCount = 5;
        // Use a different group every day. Otherwise, players whose power no longer grows would always meet the same opponents.
        int group = 1 + game.Today % groupCount;
        int? lastId = game.Save.Arena.Offer?.UserId;
        IEnumerable<SimulatedPlayer> bestMatches =
            candidates.Where(other => other.Id != lastId).Take(group * opponentsPerDay);
        SimulatedPlayer[] others = [.. bestMatches.TakeLast(opponentsPerDay).OrderBy(other => other.Id)];
        if (others.Length == 0) return game.World.GetPlayersNearPower(game.Power).First();

        // Continue with the next higher ID, or start over.
        return Array.Find(others, other => other.Id > lastId) ?? others[0];
    }

    private static GetPvpRevengeReply FindRevengeOpponent(GameSession game, GetPvpRevenge request)
    {
        if (ArenaRules.IsArenaSeasonBeingSettled(game)) return CreateRefusal(RESULT.PVP_FAIL_SEASON_NOSTART);

        PvpLog? attack = game.Save.Arena.Log.Find(fight => fight.pvpId == request.pvpId && fight.isShowRevenge != 0);
        SimulatedPlayer? attacker = game.World.Find(attack?.UserInfo?.id ?? 0);
        if (attacker == null) return CreateRefusal(RESULT.PVP_FAIL_NO_FIND_USER);

        // Both kinds of replies have the same fields.
        GetPvpTargetReply offer = OfferOpponent(game, attacker, revenge: request.pvpId);
        return ProtocolSerializer.ConvertTo<GetPvpRevengeReply>(offer);

        GetPvpRevengeReply CreateRefusal(RESULT result) => new()
        {
            result = result,
            cup = game.Save.Arena.Cups,
            rank = game.Save.User.rank,
            grade = ArenaRules.Grade(game).DanGrading,
        };
    }

    /// <summary>
    /// Makes a simulated player the current opponent. Returns the opponent's data, and the cups and resources at stake.
    /// </summary>
    /// <param name="revenge">ID of the fight that the player is taking revenge for; 0 if it's a normal attack.</param>
    private static GetPvpTargetReply OfferOpponent(GameSession game, SimulatedPlayer opponent, int revenge)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaDanGradingConfig grade = ArenaRules.Grade(game);
        (int win, int lose) = ArenaCups.GetCupsAtStake(grade, mine: arena.Cups, theirs: opponent.Cups);
        // Depending on the opponent, the player can plunder between 90% and 110% of the usual amount.
        int percentage = 90 + opponent.Id % 21;
        int plunder = grade.PlunderRatio * percentage / 100;
        arena.Offer = new ArenaOffer(opponent.Id, win, lose, plunder, revenge);

        var reply = new GetPvpTargetReply
        {
            result = RESULT.RESULT_SUCCESS,
            cup = arena.Cups,
            grade = grade.DanGrading,
            rank = game.Save.User.rank,
            targetInfo = opponent.Summary,
            targetCup = opponent.Cups,
            targetGrade = ArenaRanks.GetGrade(game.Config, opponent.Cups).DanGrading,
            targetRank = game.GetArenaRank(opponent),
            targetFlagBG = opponent.Alliance?.FlagBackground ?? 1,
            targetFlagDP = opponent.Alliance?.FlagSymbol ?? 0,
            team = opponent.Team,
            showAddFood = plunder,
            showAddOre = GetPlunderedOre(plunder),
            showWinCup = win,
            showLoseCup = GetCupChangeAfterDefeat(game, lose),
        };
        reply.targetDefHeroList.AddRange(opponent.Heroes);
        return reply;
    }

    /// <summary>
    /// Returns the change in the player's cups after a defeat, as a negative number or 0. Grade protection can reduce the loss.
    /// </summary>
    private static int GetCupChangeAfterDefeat(GameSession game, int lose)
    {
        int cups = game.Save.Arena.Cups;
        return ArenaCups.GetCupsAfterDefeat(ArenaRules.Grade(game), cups, lose).Cups - cups;
    }

    private static GetPvpReply StartArenaFight(GameSession game)
    {
        ArenaSave arena = game.Save.Arena;
        if (ArenaRules.IsArenaSeasonBeingSettled(game)) return new() { result = RESULT.PVP_FAIL_SEASON_NOSTART };
        if (arena.Offer == null) return new() { result = RESULT.PVP_FAIL_NO_FIND_USER };

        int price = ArenaRules.Grade(game).ChallengeConsume;
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, price);
        if (!isPaid) return new() { result = RESULT.PVP_FAIL_VIGOR_NO_ENOUGH };

        arena.Granted = game.NewId();
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            pvpId = arena.Granted,
            seed = game.Random.Next(1, int.MaxValue),
            isRevenge = arena.Offer.Revenge == 0 ? 0 : 1,
        };
    }

    /// <summary>Applies the result of a fight. Each fight counts only once.</summary>
    private static GetPvpRewardReply ApplyArenaFightResult(GameSession game, int pvpId, bool won)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaOffer? offer = arena.Offer;
        bool isCurrentFight = pvpId != 0 && pvpId == arena.Granted;
        if (!isCurrentFight || offer == null || game.World.Find(offer.UserId) == null)
            return new() { result = RESULT.RESULT_FAIL_PARAM };

        arena.Granted = 0;
        arena.Fights++;
        // The next search has to find a different opponent.
        if (arena.Found == offer.UserId)
            arena.Found = 0;

        // The rewards depend on the grade before the fight.
        IntInt[] rewards = [.. GetArenaFightRewards(ArenaRules.Grade(game), offer, won)];
        (int gainedCups, bool isProtected) = TransferCupsToWinner(game, offer, won);
        var items = new ItemManager();
        items.item.AddRange(game.Give(rewards));
        if (won) PreventSecondRevenge(arena, offer.Revenge);

        // Moving cups has updated the other players, so get the opponent's new data.
        SimulatedPlayer opponent = game.World.Find(offer.UserId)!;
        AddAttackToArenaLog(game, offer, opponent, pvpId, won, gainedCups);
        game.Report(PlayerEvent.ArenaFought, won ? 1 : 0);

        GetPvpRewardReply reply = OfferSameOpponentAgain(game, offer, opponent);
        reply.isWin = won ? 1 : 0;
        reply.addCup = gainedCups;
        reply.gradeSafe = isProtected ? GRADESAFE.GRADE_SAFE : GRADESAFE.GRADE_NONE;
        reply.itemList = items;
        return reply;
    }

    /// <summary>Prevents the player from taking revenge for the same attack again.</summary>
    private static void PreventSecondRevenge(ArenaSave arena, int attackId)
    {
        PvpLog? attack = arena.Log.Find(fight => fight.pvpId == attackId);
        if (attack != null) attack.isShowRevenge = 0;
    }

    /// <summary>
    /// Lets the player attack the same opponent again, with new stakes. Returns a reply with these stakes and both players'
    /// standings.
    /// </summary>
    private static GetPvpRewardReply OfferSameOpponentAgain(GameSession game, ArenaOffer offer, SimulatedPlayer opponent)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaDanGradingConfig grade = ArenaRules.Grade(game);
        (int win, int lose) = ArenaCups.GetCupsAtStake(grade, mine: arena.Cups, theirs: opponent.Cups);
        arena.Offer = offer with { WinCups = win, LoseCups = lose };
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            cup = arena.Cups,
            grade = grade.DanGrading,
            rank = game.Save.User.rank,
            targetUserId = opponent.Id,
            targetCup = opponent.Cups,
            targetRank = game.GetArenaRank(opponent),
            showAddFood = offer.Plunder,
            showAddOre = GetPlunderedOre(offer.Plunder),
            showWinCup = win,
            showLoseCup = GetCupChangeAfterDefeat(game, lose),
            seasonSettlementStatus = ArenaRules.IsArenaSeasonBeingSettled(game) ? 1 : 0,
        };
    }

    /// <summary>
    /// Moves cups between the player and the opponent. Returns the player's gain, which is negative after a defeat, and whether
    /// grade protection applied.
    /// </summary>
    private static (int Gain, bool IsProtected) TransferCupsToWinner(GameSession game, ArenaOffer offer, bool won)
    {
        int oldCups = game.Save.Arena.Cups;
        (int newCups, bool isProtected) = won
            ? (oldCups + offer.WinCups, false)
            : ArenaCups.GetCupsAfterDefeat(ArenaRules.Grade(game), oldCups, offer.LoseCups);

        int gain = newCups - oldCups;
        game.Save.World.AddCups(offer.UserId, -gain);
        // Update the other players, so that the opponent's new cups count at once.
        game.InvalidateWorld();
        ArenaRules.SetArenaCups(game, newCups);
        return (gain, isProtected);
    }

    /// <summary>Returns the rewards for a fight. A defeat only earns a third of the coins, and no food or ore.</summary>
    private static IEnumerable<IntInt> GetArenaFightRewards(ArenaDanGradingConfig grade, ArenaOffer offer, bool won)
    {
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, won ? offer.Plunder / 2 : offer.Plunder / 6);
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY, won ? grade.WinGet : grade.LoseGet);
        if (!won) yield break;

        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_FOOD, offer.Plunder);
        yield return new((int)CURRENCY_TYPE.CURRENCY_TYPE_ORE, GetPlunderedOre(offer.Plunder));
    }

    private static void AddAttackToArenaLog(
        GameSession game, ArenaOffer offer, SimulatedPlayer opponent, int pvpId, bool won, int gainedCups)
    {
        int food = won ? offer.Plunder : 0;
        ArenaRules.AddToArenaLog(game, new PvpLog
        {
            pvpId = pvpId,
            UserInfo = opponent.Summary,
            isAttack = 1,
            isRevenge = offer.Revenge == 0 ? 0 : 1,
            isWin = won ? 1 : 0,
            addCup = gainedCups,
            addFood = food,
            addOre = GetPlunderedOre(food),
            createtime = game.Now,
        });
    }
}
