using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The alliance's daily Titan: the fights against it, and the reward when it has been defeated or has left.</summary>
internal static class TitanRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(game =>
        {
            if (game.Save.Alliance.Own != null) UpdateTitan(game);
        });
        rules.On<GetAllianceTitan, GetAllianceTitanReply>((game, _) => GetInfo(game));
        rules.On<GetAllianceTitanRank, GetAllianceTitanRankReply>((game, _) =>
        {
            if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
            var reply = new GetAllianceTitanRankReply { result = RESULT.RESULT_SUCCESS };
            reply.titanRank.AddRange(UpdateTitan(game).GetRanking());
            return reply;
        });
        rules.On<GetAllianceTitanBattle, GetAllianceTitanBattleReply>((game, request) =>
            ApplyAttack(game, request.titanList.Sum(part => (long)part.titanHp)));
        rules.On<GetAllianceTitanReward, GetAllianceTitanRewardReply>((game, _) =>
        {
            if (game.Save.Alliance.LastTitan is not { } last) return new() { result = RESULT.ALLIANCE_FAIL_TITAN_REWARD };
            game.Save.Alliance.LastTitan = null;
            game.Give(last.itemList!.item.Select(item => new IntInt(item.configId, item.count)));
            return last;
        });
    }

    /// <summary>
    /// Sends the player's share of the reward by mail. Call this before the player leaves the alliance, because the fight goes on
    /// without them.
    /// </summary>
    public static void HandleLeavingAlliance(GameSession game)
    {
        if (game.Save.Alliance is { Own: { } own, Titan: { } titan })
        {
            if (!titan.IsOver) PrepareReward(game, new Titan(game, titan));
            game.Save.World.TitanLevels[own.allianceId] = titan.Level;
        }
        MailUnclaimedReward(game);
    }

    /// <summary>Sends the reward for the last Titan by mail if the player hasn't claimed it.</summary>
    private static void MailUnclaimedReward(GameSession game)
    {
        if (game.Save.Alliance.LastTitan is not { } last) return;
        game.SendMail(last.titanState == ALLIANCE_TITAN_STATE.TITAN_DIED ? "titan-fallen" : "titan-escaped",
            last.itemList!.item.Select(item => new IntInt(item.configId, item.count)),
            $"{last.myRank!.attackDamage}", $"{last.myRank.rankNumber}");
    }

    /// <summary>Returns today's Titan. If the last one has been defeated or has left, its fight is ended first.</summary>
    private static Titan UpdateTitan(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        alliance.Titan ??= Titan.CreateTitan(game, game.Save.World.TitanLevels.GetValueOrDefault(alliance.Own!.allianceId, 1));
        var titan = new Titan(game, alliance.Titan);
        if (!titan.IsActive && !alliance.Titan.IsOver) EndFight(game, titan);
        if (alliance.Titan.Day == game.Today) return titan;
        alliance.Titan = Titan.CreateTitan(game, Math.Clamp(alliance.Titan.Level + (titan.IsDead ? 1 : -1), 1, Titan.TopLevel));
        AllianceMembers.Announce(game, AllianceMessage.TitanAppeared, 0);
        return new Titan(game, alliance.Titan);
    }

    private static void EndFight(GameSession game, Titan titan)
    {
        titan.Save.IsOver = true;
        AllianceMembers.Announce(
            game, titan.IsDead ? AllianceMessage.TitanDefeated : AllianceMessage.TitanEscaped, titan.LastAttackerId);
        if (titan.IsDead) AllianceMembers.Announce(game, AllianceMessage.FinalBlow, titan.LastAttackerId);
        PrepareReward(game, titan);
    }

    /// <summary>Saves the player's reward until it's claimed, if the player has fought the Titan.</summary>
    private static void PrepareReward(GameSession game, Titan titan)
    {
        List<AllianceTitanRank> ranks = titan.GetRanking();
        if (ranks.Find(rank => rank.allianceMember!.userId == game.Save.User.userId) is not { } mine) return;
        var result = new GetAllianceTitanRewardReply
        {
            result = RESULT.RESULT_SUCCESS, myRank = mine, itemList = new(), dungeonId = titan.Save.Dungeon, titanHp = titan.Hp,
            titanMaxHp = titan.Save.MaxHp, titanLevel = titan.Save.Level,
            titanState = titan.IsDead ? ALLIANCE_TITAN_STATE.TITAN_DIED : ALLIANCE_TITAN_STATE.TITAN_ALIVE,
        };
        result.titanRank.AddRange(ranks);
        IEnumerable<IntInt> rewards = CityUtil.GetIntInt(game.Config.GetTitanRankReward(titan.Save.Level, mine.rankNumber));
        if (titan.IsDead)
            rewards = rewards.Concat(CityUtil.GetIntInt(game.Config.AllianceBossInfoConfigs.Value![titan.Save.Level]!.KillAward));
        result.itemList.item.AddRange(GameSession.CombineItems(rewards));
        MailUnclaimedReward(game);
        game.Save.Alliance.LastTitan = result;
    }

    private static GetAllianceTitanReply GetInfo(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
        Titan titan = UpdateTitan(game);
        var reply = new GetAllianceTitanReply
        {
            result = RESULT.RESULT_SUCCESS, dungeonId = titan.Save.Dungeon, lastTime = titan.IsActive ? titan.SecondsLeft : 0,
            newTitan = titan.SecondsToNextTitan, titanState = titan.IsDead ? ALLIANCE_TITAN_STATE.TITAN_DIED : ALLIANCE_TITAN_STATE.TITAN_ALIVE,
            titanHp = titan.Hp, titanMaxHp = titan.Save.MaxHp, titanLevel = titan.Save.Level,
        };
        reply.titanRank.AddRange(titan.GetRanking());
        int group = game.Config.NewSceneNodeListConfigs.Value![titan.Save.Dungeon]!.Values.First().MonsterGroupID;
        reply.titanList.AddRange(game.Config.GetSceneDungeonMonstersConfig4GroupId(group)
            .Select(row => new AllianceTitan { titanId = row.ID, titanHp = titan.Hp }));
        return reply;
    }

    /// <summary>
    /// Applies the result of a fight. If the others have defeated the Titan in the meantime, the player shares the victory
    /// without paying vigor.
    /// </summary>
    /// <param name="damage">Damage in this fight. It's limited to the Titan's remaining health.</param>
    private static GetAllianceTitanBattleReply ApplyAttack(GameSession game, long damage)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
        Titan titan = UpdateTitan(game);
        if (!titan.IsDead)
        {
            if (!titan.IsActive) return new() { result = RESULT.ALLIANCE_FAIL_TITAN };
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, 1))
                return new() { result = RESULT.ALLIANCE_FAIL_TITAN_VIGOR };
            int taken = (int)Math.Clamp(damage, 0, titan.Hp);
            titan.Save.Blows.Add(new TitanBlow(game.Save.User.userId, game.Now, taken));
            game.AddToDailyCount(Titan.DailyFightsKey);
            game.Report(PlayerEvent.TitanFought, titan.Save.Level, taken);
            titan = new Titan(game, titan.Save);
            if (titan.IsDead) EndFight(game, titan);
        }
        var reply = new GetAllianceTitanBattleReply
        {
            result = RESULT.RESULT_SUCCESS, titanHp = titan.Hp, titanMaxHp = titan.Save.MaxHp, titanLevel = titan.Save.Level,
            titanState = titan.IsDead ? ALLIANCE_TITAN_STATE.TITAN_DIED : ALLIANCE_TITAN_STATE.TITAN_ALIVE,
            lastTime = titan.IsActive ? titan.SecondsLeft : 0,
        };
        reply.titanRank.AddRange(titan.GetRanking());
        reply.mytitanRank.AddRange(reply.titanRank.Where(rank => rank.allianceMember!.userId == game.Save.User.userId));
        return reply;
    }
}
