using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Levels up soldiers and adds stars to them. Both consume other soldiers, which must not be in a team.</summary>
internal static class SoldierRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("soldiers", GiveFirstSoldiers);
        rules.OnSimulateProgress(SimulateSoldierProgress);
        rules.On<GetWarriorList, GetWarriorListReply>((game, _) =>
        {
            var reply = new GetWarriorListReply { result = RESULT.RESULT_SUCCESS };
            reply.warrior.AddRange(game.Save.Soldiers);
            return reply;
        });
        rules.On<SetWarriorLevelUp, SetWarriorLevelUpReply>(LevelUpSoldier);
        rules.On<SetWarriorStarUp, SetWarriorStarUpReply>(AddStarToSoldier);
    }

    /// <summary>Gives new players two soldiers of each basic kind, so that they can soon add the first star.</summary>
    private static void GiveFirstSoldiers(GameSession game)
    {
        IEnumerable<SoldierListConfig> basicKinds =
            game.Config.SoldierListConfigs.Value!.Values.Where(kind => kind.Rating == 1);
        foreach (SoldierListConfig kind in basicKinds) game.GiveSoldier(kind.SoldierID, count: 2);
    }

    /// <summary>
    /// Gives the player a trained soldier of each kind that's typical after a number of days, and recruits that these soldiers
    /// can consume. Five of the trained soldiers join the first team.
    /// </summary>
    private static void SimulateSoldierProgress(GameSession game, int days)
    {
        const int recruits = 3;
        FormationData team = FormationData.Create(game.Save.Teams[0]);
        foreach (SoldierListConfig kind in game.Config.SoldierListConfigs.Value!.Values)
        {
            if (kind.Rating > TypicalProgress.GetMaxRating(days)) continue;

            Warrior soldier = TypicalProgress.CreateSoldier(game.Config, game.NewId(), kind, days);
            game.Save.Soldiers.Add(soldier);
            game.GiveSoldier(kind.SoldierID, recruits);

            // Each of the team's soldier slots is for one element. Elements are numbered from 1.
            int slot = kind.Element - 1;
            if (slot < team.soldierList.Count) team.UpdateSoldierByIndex(slot, soldier.warriorId);
        }
        game.Save.Teams[0] = team.Team;
    }

    private static SetWarriorLevelUpReply LevelUpSoldier(GameSession game, SetWarriorLevelUp request)
    {
        Warrior? soldier = FindSoldier(game, request.warriorId);
        if (soldier == null) return new() { result = RESULT.FAIL_WARRIOR_NO_FOUND };

        ExpCurve levels = game.Config.GetSoldierExpCurve(GetSoldierConfig(game, soldier).Rating);
        if (soldier.level >= levels.MaxLevel) return new() { result = RESULT.UP_FAIL_IVMAX };

        RESULT result = ConsumeSoldiers(game, soldier, request.warriorList, out List<Warrior> consumed);
        if (result != RESULT.RESULT_SUCCESS) return new() { result = result };
        // Without other soldiers to consume, nothing changes.
        if (consumed.Count == 0) return new() { result = RESULT.RESULT_SUCCESS };

        int gainedExp = consumed.Sum(
            other => ProgressionRules.GetExpFromSoldier(
                game.Config, GetSoldierConfig(game, other), other.level, other.starLevel));
        // If the coins are missing, refusing the request restores the consumed soldiers.
        (int Level, int Exp)? progress = Leveling.PayForExp(game, levels, soldier.level, soldier.exp, gainedExp);
        if (progress == null) return new() { result = RESULT.PAY_FAIL_COST };

        (soldier.level, soldier.exp) = progress.Value;
        game.Report(PlayerEvent.SoldierLeveledUp, soldier.mWarriorId, soldier.level);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            instanceId = soldier.warriorId,
            configId = soldier.mWarriorId,
            warriorLevel = soldier.level,
            exp = soldier.exp,
        };
    }

    private static SetWarriorStarUpReply AddStarToSoldier(GameSession game, SetWarriorStarUp request)
    {
        Warrior? soldier = FindSoldier(game, request.warriorId);
        if (soldier == null) return new() { result = RESULT.FAIL_WARRIOR_NO_FOUND };
        if (soldier.starLevel >= GetSoldierConfig(game, soldier).TopStar) return new() { result = RESULT.UP_FAIL_IVMAX };

        SoldierStarUpConfig next = game.Config.GetSoldierStarUpConfigBySoldierIDStar(soldier.mWarriorId, soldier.starLevel + 1)!;
        RESULT result = ConsumeSoldiers(game, soldier, request.warriorList, out List<Warrior> consumed);
        if (result != RESULT.RESULT_SUCCESS) return new() { result = result };
        // Without other soldiers to consume, nothing changes.
        if (consumed.Count == 0) return new() { result = RESULT.RESULT_SUCCESS };

        // If something is wrong from here on, refusing the request restores the consumed soldiers.
        bool areSameKind = consumed.TrueForAll(other => other.mWarriorId == soldier.mWarriorId);
        if (consumed.Count != next.SoldierConsume || !areSameKind) return new() { result = RESULT.FAIL_WARRIOR_NO_ENOUGH };

        bool isPaid = game.Pay(CityUtil.GetIntInt(next.ConsumeList));
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        soldier.starLevel++;
        game.Report(PlayerEvent.SoldierStarAdded, soldier.mWarriorId, soldier.starLevel);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            instanceId = soldier.warriorId,
            configId = soldier.mWarriorId,
            warriorLevel = soldier.level,
            exp = soldier.exp,
            starLevel = soldier.starLevel,
        };
    }

    private static Warrior? FindSoldier(GameSession game, int uid) =>
        game.Save.Soldiers.Find(soldier => soldier.warriorId == uid);

    private static SoldierListConfig GetSoldierConfig(GameSession game, Warrior soldier) =>
        game.Config.GetSoldierConfigByID(soldier.mWarriorId)!;

    /// <summary>
    /// Removes the soldiers that another soldier consumes. If the result isn't a success, refuse the request with this result.
    /// Refusing the request restores the soldiers.
    /// </summary>
    private static RESULT ConsumeSoldiers(
        GameSession game, Warrior soldier, List<Warrior> requested, out List<Warrior> consumed)
    {
        consumed = [];
        foreach (Warrior requestedSoldier in requested)
        {
            Warrior? other = FindSoldier(game, requestedSoldier.warriorId);
            RESULT result = CheckConsumedSoldier(game, soldier, other);
            if (result != RESULT.RESULT_SUCCESS) return result;

            game.Save.Soldiers.Remove(other!);
            consumed.Add(other!);
        }
        return RESULT.RESULT_SUCCESS;
    }

    private static RESULT CheckConsumedSoldier(GameSession game, Warrior soldier, Warrior? consumed)
    {
        if (consumed == null) return RESULT.FAIL_WARRIOR_NO_FOUND;
        if (consumed == soldier) return RESULT.FAIL_WARRIOR_NO_USE_SELF;
        if (game.IsInTeam(consumed.warriorId)) return RESULT.FAIL_WARRIOR_NO_USER;

        return RESULT.RESULT_SUCCESS;
    }
}
