using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The alliance's daily Titan: the fights against him, and the reward when he has fallen or left.</summary>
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

    /// <summary>Who leaves his alliance gets his share by letter: he won't be there when the Titan falls.</summary>
    public static void HandleLeavingAlliance(GameSession game)
    {
        if (game.Save.Alliance is { Own: { } own, Titan: { } titan })
        {
            if (!titan.IsOver) PrepareReward(game, new Titan(game, titan));
            game.Save.World.TitanLevels[own.allianceId] = titan.Level;
        }
        MailUnclaimedReward(game);
    }

    /// <summary>A reward that the player hasn't taken comes by letter, before it is forgotten.</summary>
    private static void MailUnclaimedReward(GameSession game)
    {
        if (game.Save.Alliance.LastTitan is not { } last) return;
        game.SendMail(last.titanState == ALLIANCE_TITAN_STATE.TITAN_DIED ? "titan-fallen" : "titan-escaped",
            last.itemList!.item.Select(item => new IntInt(item.configId, item.count)),
            $"{last.myRank!.attackDamage}", $"{last.myRank.rankNumber}");
    }

    /// <summary>The Titan of today. One that has fallen or left is settled first.</summary>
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

    /// <summary>Lays the player's reward ready, if he has fought.</summary>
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

    /// <summary>Ends a fight. Whoever finds that another was faster shares the victory, and keeps his vigor.</summary>
    /// <param name="damage">What the Titan took. Nobody can do more than he has left.</param>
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
