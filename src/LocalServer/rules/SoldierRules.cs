using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Soldiers level up and get stars by consuming other soldiers, which must not be in a team.</summary>
internal static class SoldierRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("soldiers", GiveFirstSoldiers);
        rules.OnSimulateProgress(SimulateProgress);
        rules.On<GetWarriorList, GetWarriorListReply>((game, _) =>
        {
            var reply = new GetWarriorListReply { result = RESULT.RESULT_SUCCESS };
            reply.warrior.AddRange(game.Save.Soldiers);
            return reply;
        });
        rules.On<SetWarriorLevelUp, SetWarriorLevelUpReply>(LevelUp);
        rules.On<SetWarriorStarUp, SetWarriorStarUpReply>(AddStar);
    }

    /// <summary>Gives new players two soldiers of each basic kind, so that they can soon add the first star.</summary>
    private static void GiveFirstSoldiers(GameSession game)
    {
        foreach (SoldierListConfig soldier in game.Config.SoldierListConfigs.Value!.Values.Where(soldier => soldier.Rating == 1))
            game.GiveSoldier(soldier.SoldierID, 2);
    }

    /// <summary>
    /// Gives the player a trained soldier of each kind that's typical at that time, and recruits to consume. Five soldiers join
    /// the first team.
    /// </summary>
    private static void SimulateProgress(GameSession game, int days)
    {
        const int recruits = 3;
        FormationData team = FormationData.Create(game.Save.Teams[0]);
        foreach (SoldierListConfig kind in game.Config.SoldierListConfigs.Value!.Values)
        {
            if (kind.Rating > TypicalProgress.MaxRating(days)) continue;
            Warrior soldier = TypicalProgress.CreateSoldier(game.Config, game.NewId(), kind, days);
            game.Save.Soldiers.Add(soldier);
            game.GiveSoldier(kind.SoldierID, recruits);
            if (kind.Element <= team.soldierList.Count) team.UpdateSoldierByIndex(kind.Element - 1, soldier.warriorId);
        }
        game.Save.Teams[0] = team.Team;
    }

    private static SetWarriorLevelUpReply LevelUp(GameSession game, SetWarriorLevelUp request)
    {
        if (Find(game, request.warriorId) is not { } soldier) return new() { result = RESULT.FAIL_WARRIOR_NO_FOUND };
        ExpCurve levels = game.Config.GetSoldierLevels(GetConfig(game, soldier).Rating);
        if (soldier.level >= levels.MaxLevel) return new() { result = RESULT.UP_FAIL_IVMAX };
        if (!TryConsumeSoldiers(game, soldier, request.warriorList, out List<Warrior> others, out RESULT refusal))
            return new() { result = refusal };

        int gain = others.Sum(
            other => ProgressionRules.GetExpFromSoldier(game.Config, GetConfig(game, other), other.level, other.starLevel));
        if (Leveling.PayForExp(game, levels, soldier.level, soldier.exp, gain) is not { } grown)
            return new() { result = RESULT.PAY_FAIL_COST };
        (soldier.level, soldier.exp) = grown;
        game.Report(PlayerEvent.SoldierLeveledUp, soldier.mWarriorId, soldier.level);
        return new()
        {
            result = RESULT.RESULT_SUCCESS, instanceId = soldier.warriorId, configId = soldier.mWarriorId,
            warriorLevel = soldier.level, exp = soldier.exp,
        };
    }

    private static SetWarriorStarUpReply AddStar(GameSession game, SetWarriorStarUp request)
    {
        if (Find(game, request.warriorId) is not { } soldier) return new() { result = RESULT.FAIL_WARRIOR_NO_FOUND };
        if (soldier.starLevel >= GetConfig(game, soldier).TopStar) return new() { result = RESULT.UP_FAIL_IVMAX };
        SoldierStarUpConfig next = game.Config.GetSoldierStarUpConfigBySoldierIDStar(soldier.mWarriorId, soldier.starLevel + 1)!;
        if (!TryConsumeSoldiers(game, soldier, request.warriorList, out List<Warrior> others, out RESULT refusal))
            return new() { result = refusal };
        if (others.Count != next.SoldierConsume || others.Exists(other => other.mWarriorId != soldier.mWarriorId))
            return new() { result = RESULT.FAIL_WARRIOR_NO_ENOUGH };
        if (!game.Pay(CityUtil.GetIntInt(next.ConsumeList))) return new() { result = RESULT.PAY_FAIL_COST };
        soldier.starLevel++;
        game.Report(PlayerEvent.SoldierStarAdded, soldier.mWarriorId, soldier.starLevel);
        return new()
        {
            result = RESULT.RESULT_SUCCESS, instanceId = soldier.warriorId, configId = soldier.mWarriorId,
            warriorLevel = soldier.level, exp = soldier.exp, starLevel = soldier.starLevel,
        };
    }

    private static Warrior? Find(GameSession game, int uid) => game.Save.Soldiers.Find(soldier => soldier.warriorId == uid);

    private static SoldierListConfig GetConfig(GameSession game, Warrior soldier) =>
        game.Config.GetSoldierConfigByID(soldier.mWarriorId)!;

    private static bool TryConsumeSoldiers(
        GameSession game, Warrior soldier, List<Warrior> named, out List<Warrior> others, out RESULT refusal)
    {
        others = [];
        refusal = RESULT.RESULT_SUCCESS;
        foreach (int uid in named.Select(other => other.warriorId))
        {
            Warrior? other = Find(game, uid);
            refusal = other is null ? RESULT.FAIL_WARRIOR_NO_FOUND
                : other == soldier ? RESULT.FAIL_WARRIOR_NO_USE_SELF
                : game.IsInTeam(uid) ? RESULT.FAIL_WARRIOR_NO_USER
                : RESULT.RESULT_SUCCESS;
            if (refusal != RESULT.RESULT_SUCCESS) return false;
            game.Save.Soldiers.Remove(other!);
            others.Add(other!);
        }
        return others.Count > 0;
    }
}
