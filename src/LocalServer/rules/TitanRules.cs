using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Handles the fights against the alliance's daily Titan, and gives rewards after it has been defeated or has left.
/// </summary>
internal static class TitanRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(game =>
        {
            if (game.Save.Alliance.Own != null) UpdateTitan(game);
        });
        rules.On<GetAllianceTitan, GetAllianceTitanReply>((game, _) => GetTitanInfo(game));
        rules.On<GetAllianceTitanRank, GetAllianceTitanRankReply>((game, _) =>
        {
            if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

            var reply = new GetAllianceTitanRankReply { result = RESULT.RESULT_SUCCESS };
            reply.titanRank.AddRange(UpdateTitan(game).GetDamageRanking());
            return reply;
        });
        rules.On<GetAllianceTitanBattle, GetAllianceTitanBattleReply>((game, request) =>
            ApplyTitanFightResult(game, request.titanList.Sum(part => (long)part.titanHp)));
        rules.On<GetAllianceTitanReward, GetAllianceTitanRewardReply>((game, _) => ClaimTitanReward(game));
    }

    private static GetAllianceTitanRewardReply ClaimTitanReward(GameSession game)
    {
        GetAllianceTitanRewardReply? reward = game.Save.Alliance.LastTitan;
        if (reward == null) return new() { result = RESULT.ALLIANCE_FAIL_TITAN_REWARD };

        game.Save.Alliance.LastTitan = null;
        game.Give(GetTitanRewardItems(reward));
        return reward;
    }

    private static IEnumerable<IntInt> GetTitanRewardItems(GetAllianceTitanRewardReply reward) =>
        reward.itemList!.item.Select(item => new IntInt(item.configId, item.count));

    /// <summary>
    /// Sends the player's share of the reward by mail, because the alliance continues the fight without the player. Call this
    /// before the player leaves the alliance.
    /// </summary>
    public static void HandleLeavingAlliance(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own != null && alliance.Titan != null)
        {
            if (!alliance.Titan.IsOver) SaveTitanReward(game, new Titan(game, alliance.Titan));
            // If the player comes back to this alliance, its next Titan has the same level.
            game.Save.World.TitanLevels[alliance.Own.allianceId] = alliance.Titan.Level;
        }
        MailUnclaimedTitanReward(game);
    }

    /// <summary>Sends the reward for the last Titan by mail if the player hasn't claimed it.</summary>
    private static void MailUnclaimedTitanReward(GameSession game)
    {
        // This doesn't remove the reward from the saved game. The callers replace or delete it, so that it isn't sent twice.
        GetAllianceTitanRewardReply? unclaimedReward = game.Save.Alliance.LastTitan;
        if (unclaimedReward == null) return;

        bool isDefeated = unclaimedReward.titanState == ALLIANCE_TITAN_STATE.TITAN_DIED;
        string mailKind = isDefeated ? "titan-fallen" : "titan-escaped";
        AllianceTitanRank rank = unclaimedReward.myRank!;
        game.SendMail(mailKind, GetTitanRewardItems(unclaimedReward), $"{rank.attackDamage}", $"{rank.rankNumber}");
    }

    /// <summary>
    /// Returns today's Titan. If the saved Titan has been defeated or has left, the fight against it is ended first.
    /// </summary>
    private static Titan UpdateTitan(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Titan == null)
        {
            int firstLevel = game.Save.World.TitanLevels.GetValueOrDefault(alliance.Own!.allianceId, 1);
            alliance.Titan = Titan.CreateTitan(game, firstLevel);
        }

        TitanSave save = alliance.Titan;
        var titan = new Titan(game, save);
        bool hasFightJustEnded = !titan.IsActive && !save.IsOver;
        if (hasFightJustEnded) EndTitanFight(game, titan);
        if (save.Day == game.Today) return titan;

        // The next Titan is stronger if the alliance has defeated this one, and weaker if it hasn't.
        int nextLevel = titan.IsDead ? save.Level + 1 : save.Level - 1;
        alliance.Titan = Titan.CreateTitan(game, Math.Clamp(nextLevel, 1, Titan.MaxLevel));
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.TitanAppeared, userId: 0);
        return new Titan(game, alliance.Titan);
    }

    private static void EndTitanFight(GameSession game, Titan titan)
    {
        titan.Save.IsOver = true;
        if (titan.IsDead)
        {
            // The first message is about the victory, the second one praises the player who struck the final blow.
            AllianceMembers.ReportAllianceNews(game, AllianceMessage.TitanDefeated, titan.LastAttackerId);
            AllianceMembers.ReportAllianceNews(game, AllianceMessage.FinalBlow, titan.LastAttackerId);
        }
        else
        {
            AllianceMembers.ReportAllianceNews(game, AllianceMessage.TitanEscaped, titan.LastAttackerId);
        }
        SaveTitanReward(game, titan);
    }

    /// <summary>If the player has fought the Titan, saves the player's reward until it's claimed.</summary>
    private static void SaveTitanReward(GameSession game, Titan titan)
    {
        List<AllianceTitanRank> ranking = titan.GetDamageRanking();
        AllianceTitanRank? ownRank = ranking.Find(rank => rank.allianceMember!.userId == game.Save.User.userId);
        if (ownRank == null) return;

        List<IntInt> items = GetTitanRewardForRank(game, titan, ownRank.rankNumber);

        var reward = new GetAllianceTitanRewardReply
        {
            result = RESULT.RESULT_SUCCESS,
            myRank = ownRank,
            itemList = new(),
            dungeonId = titan.Save.Dungeon,
            titanHp = titan.Hp,
            titanMaxHp = titan.Save.MaxHp,
            titanLevel = titan.Save.Level,
            titanState = titan.State,
        };
        reward.titanRank.AddRange(ranking);
        reward.itemList.item.AddRange(GameSession.CombineItems(items));
        // Only one reward can be saved, so send an earlier one by mail before it's replaced.
        MailUnclaimedTitanReward(game);
        game.Save.Alliance.LastTitan = reward;
    }

    private static List<IntInt> GetTitanRewardForRank(GameSession game, Titan titan, int rank)
    {
        List<IntInt> items = CityUtil.GetIntInt(game.Config.GetTitanRankReward(titan.Save.Level, rank));
        if (!titan.IsDead) return items;

        string victoryReward = game.Config.AllianceBossInfoConfigs.Value![titan.Save.Level]!.KillAward;
        return [.. items, .. CityUtil.GetIntInt(victoryReward)];
    }

    private static GetAllianceTitanReply GetTitanInfo(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        Titan titan = UpdateTitan(game);
        var reply = new GetAllianceTitanReply
        {
            result = RESULT.RESULT_SUCCESS,
            dungeonId = titan.Save.Dungeon,
            lastTime = titan.SecondsLeft,
            newTitan = titan.SecondsToNextTitan,
            titanState = titan.State,
            titanHp = titan.Hp,
            titanMaxHp = titan.Save.MaxHp,
            titanLevel = titan.Save.Level,
        };
        reply.titanRank.AddRange(titan.GetDamageRanking());

        int monsterGroup = game.Config.NewSceneNodeListConfigs.Value![titan.Save.Dungeon]!.Values.First().MonsterGroupID;
        // The Titan is the only monster in its dungeon, so that monster has all of the Titan's health.
        reply.titanList.AddRange(game.Config.GetSceneDungeonMonstersConfig4GroupId(monsterGroup)
            .Select(row => new AllianceTitan { titanId = row.ID, titanHp = titan.Hp }));
        return reply;
    }

    /// <summary>
    /// Applies the result of a fight. If the others have defeated the Titan in the meantime, the player shares the victory
    /// without paying vigor.
    /// </summary>
    /// <param name="damage">Damage in this fight. It's limited to the Titan's remaining health.</param>
    private static GetAllianceTitanBattleReply ApplyTitanFightResult(GameSession game, long damage)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        Titan titan = UpdateTitan(game);
        if (titan.IsDead) return CreateTitanAttackReply(game, titan);

        RESULT result = AddAttackToTitanFight(game, titan, damage);
        if (result != RESULT.RESULT_SUCCESS) return new() { result = result };

        // The health is calculated from the saved attacks when a Titan object is created, so create a new one.
        var attackedTitan = new Titan(game, titan.Save);
        if (attackedTitan.IsDead) EndTitanFight(game, attackedTitan);
        return CreateTitanAttackReply(game, attackedTitan);
    }

    private static GetAllianceTitanBattleReply CreateTitanAttackReply(GameSession game, Titan titan)
    {
        var reply = new GetAllianceTitanBattleReply
        {
            result = RESULT.RESULT_SUCCESS,
            titanHp = titan.Hp,
            titanMaxHp = titan.Save.MaxHp,
            titanLevel = titan.Save.Level,
            titanState = titan.State,
            lastTime = titan.SecondsLeft,
        };
        reply.titanRank.AddRange(titan.GetDamageRanking());
        reply.mytitanRank.AddRange(reply.titanRank.Where(rank => rank.allianceMember!.userId == game.Save.User.userId));
        return reply;
    }

    /// <summary>Pays the vigor for an attack and adds the attack to the fight.</summary>
    private static RESULT AddAttackToTitanFight(GameSession game, Titan titan, long damage)
    {
        if (!titan.IsActive) return RESULT.ALLIANCE_FAIL_TITAN;

        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, 1);
        if (!isPaid) return RESULT.ALLIANCE_FAIL_TITAN_VIGOR;

        int actualDamage = (int)Math.Clamp(damage, 0, titan.Hp);
        titan.Save.Blows.Add(new TitanBlow(game.Save.User.userId, game.Now, actualDamage));
        game.AddToDailyCount(Titan.DailyFightsKey);
        game.Report(PlayerEvent.TitanFought, titan.Save.Level, actualDamage);
        return RESULT.RESULT_SUCCESS;
    }
}
