using Common;

namespace VelkGame.LocalServer;

/// <summary>Simulates attacks by other players on the player's defense team, even while the player is away.</summary>
internal static class ArenaDefense
{
    /// <summary>Length of an attack window, in seconds. There's at most one attack in each.</summary>
    private const int WindowSeconds = 21600;

    /// <summary>Maximum number of attack windows to simulate after a long absence.</summary>
    private const int MaxPastWindows = 24;

    /// <summary>Probability of an attack in each attack window.</summary>
    private const double AttackChance = 0.7;

    /// <summary>
    /// Maximum age of an attack that the player is notified of right away, in seconds. Older attacks go into the report.
    /// </summary>
    private const int MaxNoticeAge = 120;

    /// <summary>Maximum length of a simulated fight, in seconds.</summary>
    private const double MaxFightLength = 1200;

    /// <param name="until">Server time up to which attacks are simulated.</param>
    public static void SimulateMissedAttacks(GameSession game, int until)
    {
        ArenaSave arena = game.Save.Arena;
        bool hasVisitedArena = arena.Season != 0;
        if (!hasVisitedArena) return;

        CorrectFutureArenaTimes(arena, game.Now);
        List<int> attackTimes = PickNewAttackTimes(game, Math.Min(until, game.Now));
        if (attackTimes.Count == 0) return;

        // Use one snapshot of the world for all fights, because updating it after each would take longer than the fights.
        World world = game.World;
        foreach (int time in attackTimes)
            SimulateAttackOnPlayer(game, world, time);
        game.InvalidateWorld();
    }

    /// <summary>Simulates a fight and returns whether the attacker beats the player's defense team.</summary>
    public static bool IsPlayerBeatenBy(GameSession game, SimulatedPlayer attacker)
    {
        const int attackersStanceId = 1;
        FormationData team = GetDefenseTeam(game);
        Dictionary<int, List<FormationPreData>> stanceLevels =
            FormationPreData.GetLevelsByStance(game.Config, technology => CityResearchRules.GetTechnologyLevel(game, technology));
        // Attackers always use the lowest level of their stance, just as they do when they defend themselves against the player.
        FormationPreData? attackersStance = stanceLevels.GetValueOrDefault(attackersStanceId)?.First();
        FormationPreData? defendersStance = FormationPreData.FindHighestUnlockedLevel(stanceLevels, team.EmbattleID);
        List<FighterData> attackers = CreateAttackers(game.Config, attacker, attackersStance);
        List<FighterData> defenders = CreateDefenders(game, team, defendersStance);

        // Arena fights take place at the first node of the grade's dungeon.
        ArenaDanGradingConfig grade = ArenaRanks.GetGrade(game.Config, attacker.Cups);
        NewSceneNodeListConfig node = game.Config.NewSceneNodeListConfigs.Value![grade.Dungeon]!.Values.First();
        FightEnterData entry = FightEntry.Create(game.Config, node, attackers, attacker.Power, enemies: defenders);
        return IsWonByAttackers(game, entry);
    }

    /// <summary>Simulates a fight with auto-battle until it's over or takes too long.</summary>
    private static bool IsWonByAttackers(GameSession game, FightEnterData entry)
    {
        var fight = new FightModel(game.Config.FightTables);
        fight.Enter(entry, seed: game.Now);
        fight.SetAutoBattleMode(EmAutoFightWay.All);

        // The state changes to ClearIng when the fight is over.
        while (fight.gridType != EMGridType.ClearIng && fight.Clock.Now < MaxFightLength)
            fight.Tick();
        return fight.isSuccess;
    }

    /// <summary>
    /// Replaces stored times that are in the future with the current time. Such times exist if the computer's clock was set back,
    /// and would prevent new attacks.
    /// </summary>
    private static void CorrectFutureArenaTimes(ArenaSave arena, int now)
    {
        arena.Defended = Math.Min(arena.Defended, now);
        arena.Told = Math.Min(arena.Told, now);
        foreach (PvpLog fight in arena.Log)
            fight.createtime = Math.Min(fight.createtime, now);
    }

    /// <summary>Returns the times of new attacks up to the given time. Each attack is returned only once.</summary>
    private static List<int> PickNewAttackTimes(GameSession game, int until)
    {
        ArenaSave arena = game.Save.Arena;
        var dice = new SeededDice(game.Save.World.Seed);
        // After a long absence, only simulate the most recent windows.
        int firstWindow = Math.Max(arena.Defended / WindowSeconds, game.Now / WindowSeconds - MaxPastWindows);
        int lastWindow = until / WindowSeconds;

        var attackTimes = new List<int>();
        for (int window = firstWindow; window <= lastWindow; window++)
        {
            int time = window * WindowSeconds + dice.Roll(window, "attack", WindowSeconds);
            bool isNew = time > arena.Defended && time <= until;
            if (!isNew) continue;

            // Save the time even if there's no attack, so that this window isn't simulated again.
            arena.Defended = time;
            bool isSettling = time < ArenaSeason.At(time).Settled;
            bool isAttacked = dice.Roll(window, "comes") < AttackChance;
            if (isAttacked && !isSettling)
                attackTimes.Add(time);
        }
        return attackTimes;
    }

    private static List<FighterData> CreateAttackers(ConfigDataMgr config, SimulatedPlayer attacker, FormationPreData? stance)
    {
        var owner = new HeroOwner(config);
        // Simulated players have no buildings, so derive the level of their arena, which gives them buffs, from their own level.
        var buildingLevels = config.CityBuildingLevelUpConfigs.Value![(int)EMBuildingType.Arena]!;
        int buildingLevel = Math.Clamp(attacker.Level / 3, 1, buildingLevels.Count);
        List<int> buffs = CityUtil.GetInt(buildingLevels[buildingLevel].Efficacy);

        var fighters = new List<FighterData>();
        for (int position = 0; position < attacker.Heroes.Count; position++)
        {
            var hero = new HeroDevelopData(attacker.Heroes[position], owner);
            var soldier = new SoldierDevelopData(attacker.Soldiers[position], config);
            fighters.Add(config.Fighters.CreateFromHero(hero, position, stance, soldier, buffs));
        }
        return fighters;
    }

    private static List<FighterData> CreateDefenders(GameSession game, FormationData team, FormationPreData? stance)
    {
        HeroOwner owner = game.HeroOwner;
        IEnumerable<Hero> helpingHeroes = team.helpHeroList.Select(game.FindHero).OfType<Hero>();
        HeroDevelopData[] helpers = [.. helpingHeroes.Select(hero => new HeroDevelopData(hero, owner))];

        var fighters = new List<FighterData>();
        for (int position = 0; position < FormationData.SlotCount; position++)
        {
            Hero? savedHero = game.FindHero(team.heroList[position]);
            if (savedHero == null) continue;

            var hero = new HeroDevelopData(savedHero, owner);
            Warrior? savedSoldier = game.Save.Soldiers.Find(saved => saved.warriorId == team.soldierList[position]);
            SoldierDevelopData? soldier = savedSoldier == null ? null : new(savedSoldier, game.Config);
            fighters.Add(game.Config.Fighters.CreateFromHero(hero, position, stance, soldier, helpers: helpers));
        }
        return fighters;
    }

    private static FormationData GetDefenseTeam(GameSession game) =>
        game.Save.Teams.Select(FormationData.Create).First(team => team.isDefend);

    private static void SimulateAttackOnPlayer(GameSession game, World world, int time)
    {
        bool hasDefenders = !GetDefenseTeam(game).HeroIsNull;
        if (!hasDefenders) return;

        SimulatedPlayer[] candidates = [.. world.GetPlayersNearPower(game.Power).Where(player => !player.HasQuit).Take(20)];
        if (candidates.Length == 0) return;

        SimulatedPlayer attacker = new SeededDice(game.Save.World.Seed).Pick(time, "attacker", candidates);
        bool isPlayerBeaten = IsPlayerBeatenBy(game, attacker);
        ApplyDefenseResult(game, attacker, isPlayerBeaten, time);
        NotifyPlayerOfRecentAttack(game, attacker, isPlayerBeaten, time);
    }

    /// <summary>Moves cups between both players, takes the plundered resources, and adds the attack to the battle log.</summary>
    private static void ApplyDefenseResult(GameSession game, SimulatedPlayer attacker, bool isPlayerBeaten, int time)
    {
        ArenaSave arena = game.Save.Arena;
        ArenaDanGradingConfig grade = ArenaRules.Grade(game);
        int oldCups = arena.Cups;
        (int winCups, int loseCups) = ArenaCups.GetCupsAtStake(grade, mine: oldCups, theirs: attacker.Cups);
        // Defenders only win or lose half the cups, because they didn't choose to fight.
        int newCups = isPlayerBeaten
            ? ArenaCups.GetCupsAfterDefeat(grade, oldCups, lose: loseCups / 2).Cups
            : oldCups + winCups / 2;
        ArenaRules.SetArenaCups(game, newCups);
        int gainedCups = arena.Cups - oldCups;
        game.Save.World.AddCups(attacker.Id, -gainedCups);

        int lostFood = 0;
        int lostOre = 0;
        if (isPlayerBeaten)
        {
            lostFood = PlunderResourceFromPlayer(game, CURRENCY_TYPE.CURRENCY_TYPE_FOOD, grade);
            lostOre = PlunderResourceFromPlayer(game, CURRENCY_TYPE.CURRENCY_TYPE_ORE, grade);
        }

        ArenaRules.AddToArenaLog(game, new PvpLog
        {
            UserInfo = attacker.Summary,
            isWin = isPlayerBeaten ? 0 : 1,
            addCup = gainedCups,
            addFood = -lostFood,
            addOre = -lostOre,
            isShowRevenge = isPlayerBeaten ? 1 : 0,
            createtime = time,
        });
    }

    /// <summary>
    /// Takes 5% of the resources that the warehouse doesn't protect, up to a limit set by the player's grade. Returns the amount.
    /// </summary>
    private static int PlunderResourceFromPlayer(GameSession game, CURRENCY_TYPE resource, ArenaDanGradingConfig grade)
    {
        int unprotected = Math.Max(game.Amount(resource) - new City(game).ProtectedAmount, 0);
        int taken = Math.Min(unprotected / 20, grade.PlunderRatio / 2);
        game.Pay(resource, taken);
        return taken;
    }

    /// <summary>Notifies the player of an attack that has just happened. Older attacks go into the report.</summary>
    private static void NotifyPlayerOfRecentAttack(GameSession game, SimulatedPlayer attacker, bool lost, int time)
    {
        ArenaSave arena = game.Save.Arena;
        bool isRecent = time >= game.Now - MaxNoticeAge;
        // Don't notify the player of this attack if there are earlier ones to report, because those would then be missing from
        // the report.
        bool hasEarlierAttacks = arena.Log.Exists(fight =>
            fight.isAttack == 0 && fight.createtime > arena.Told && fight.createtime < time);
        // A reply can only carry one notice.
        bool hasNotice = game.Envelope.SystemNoticeReply != null;
        if (!isRecent || hasEarlierAttacks || hasNotice) return;

        arena.Told = time;
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS,
            noticeInfo = attacker.Name,
            noticeTextId = lost ? "ArenaDefenceLost" : "ArenaDefenceHeld",
        };
    }
}
