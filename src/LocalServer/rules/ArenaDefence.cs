using Common;

namespace VelkGame.LocalServer;

/// <summary>Simulates attacks by neighbours on the player's defence team, even while the player is away.</summary>
internal static class ArenaDefence
{
    /// <summary>Length of an attack window, in seconds. There's at most one attack in each.</summary>
    private const int Watch = 21600;

    private const double Often = 0.7;

    /// <summary>Limits how many windows are simulated after a long absence, to twice this number.</summary>
    private const int Most = 12;

    /// <summary>Maximum age for an attack to be announced right away, in seconds. Older ones go into the report.</summary>
    private const int JustNow = 120;

    private const double LongestFight = 1200;

    /// <param name="until">Server time up to which attacks are simulated.</param>
    public static void CatchUp(GameSession game, int until)
    {
        ArenaSave arena = game.Save.Arena;
        if (arena.Season == 0) return;
        // If the computer's clock was set back, stored times may be in the future and would prevent new attacks.
        until = Math.Min(until, game.Now);
        (arena.Defended, arena.Told) = (Math.Min(arena.Defended, game.Now), Math.Min(arena.Told, game.Now));
        foreach (PvpLog fight in arena.Log) fight.createtime = Math.Min(fight.createtime, game.Now);
        var dice = new Dice(game.Save.World.Seed);
        int first = Math.Max(arena.Defended / Watch, game.Now / Watch - 2 * Most);
        // Use one snapshot of the world for all fights, because updating it after each would take longer than the fights.
        World? world = null;
        for (int watch = first; watch <= until / Watch; watch++)
        {
            int time = watch * Watch + dice.Roll(watch, "attack", Watch);
            if (time <= arena.Defended || time > until) continue;
            arena.Defended = time;
            // There are no fights during the settlement.
            if (time < ArenaSeason.At(time).Settled) continue;
            if (dice.Roll(watch, "comes") < Often) SimulateAttack(game, world ??= game.World, time);
        }
        if (world != null) game.Save.World.Changes++;
    }

    /// <summary>Simulates a fight and returns whether the attacker beats the player's defence team.</summary>
    public static bool IsBeatenBy(GameSession game, Neighbour attacker)
    {
        FormationData team = GetDefenceTeam(game);
        var stances = FormationPreData.All(game.Config, id => CityResearchRules.LevelOf(game, id));
        var owner = game.HeroOwner;
        var buildings = game.Config.CityBuildingLevelUpConfigs.Value![(int)EMBuildingType.Arena]!;
        List<int> buffs = CityUtil.GetInt(buildings[Math.Clamp(attacker.Level / 3, 1, buildings.Count)].Efficacy);
        FighterFactory fighters = game.Config.Fighters;

        FighterData[] attackers = [.. attacker.Heroes.Select((hero, place) => fighters.FromHero(
            new HeroDevelopData(hero, new HeroOwner(game.Config)), place, FormationPreData.Reached(stances, 1),
            new SoldierDevelopData(attacker.Soldiers[place], game.Config), buffs))];
        HeroDevelopData[] helpers = [.. team.helpHeroList.Select(game.FindHero).OfType<Hero>()
            .Select(hero => new HeroDevelopData(hero, owner))];
        FighterData[] defenders = [.. Enumerable.Range(0, FormationData.Positions)
            .Select(place => (Place: place, Hero: game.FindHero(team.heroList[place]))).Where(stand => stand.Hero != null)
            .Select(stand => fighters.FromHero(
                new HeroDevelopData(stand.Hero!, owner), stand.Place, FormationPreData.Reached(stances, team.EmbattleID),
                game.Save.Soldiers.Find(soldier => soldier.warriorId == team.soldierList[stand.Place]) is { } soldier
                    ? new SoldierDevelopData(soldier, game.Config) : null, helpers: helpers))];

        NewSceneNodeListConfig node = GetArenaNode(game.Config, ArenaRanks.Grade(game.Config, attacker.Cups));
        var fight = new FightModel(game.Config.FightTables);
        fight.Enter(FightEntry.Create(game.Config, node, attackers, attacker.Power, enemies: defenders), seed: game.Now);
        fight.SetFightWay(EmAutoFightWay.All);
        while (fight.gridType != EMGridType.ClearIng && fight.Clock.Now < LongestFight) fight.Tick();
        return fight.isSuccess;
    }

    public static NewSceneNodeListConfig GetArenaNode(ConfigDataMgr config, ArenaDanGradingConfig grade) =>
        config.NewSceneNodeListConfigs.Value![grade.Dungeon]!.Values.First();

    private static FormationData GetDefenceTeam(GameSession game) =>
        game.Save.Teams.Select(FormationData.Create).First(team => team.isDefend);

    private static void SimulateAttack(GameSession game, World world, int time)
    {
        if (GetDefenceTeam(game).HeroIsNull) return;
        ArenaSave arena = game.Save.Arena;
        Neighbour[] near = [.. world.NearPower(game.Power).Where(near => near.Cups > 0).Take(20)];
        if (near.Length == 0) return;
        Neighbour attacker = new Dice(game.Save.World.Seed).Pick(time, "attacker", near);

        bool lost = IsBeatenBy(game, attacker);
        ArenaDanGradingConfig grade = ArenaRanks.Grade(game.Config, arena.Cups);
        (int win, int lose) = ArenaCups.AtStake(grade, arena.Cups, attacker.Cups);
        // Defenders only win or lose half the cups, because they didn't choose to fight.
        int before = arena.Cups;
        ArenaRules.SetCups(game, lost ? ArenaCups.AfterDefeat(grade, before, lose / 2).Cups : before + win / 2);
        game.Save.World.Gain(attacker.Id, before - arena.Cups);
        int food = lost ? Plunder(game, CURRENCY_TYPE.CURRENCY_TYPE_FOOD, grade) : 0;
        int ore = lost ? Plunder(game, CURRENCY_TYPE.CURRENCY_TYPE_ORE, grade) : 0;
        ArenaRules.AddToLog(game, new PvpLog
        {
            UserInfo = attacker.Summary, addCup = arena.Cups - before, addFood = -food, addOre = -ore,
            isWin = lost ? 0 : 1, createtime = time, isShowRevenge = lost ? 1 : 0,
        });
        bool hasReport = arena.Log.Exists(fight =>
            fight.isAttack == 0 && fight.createtime > arena.Told && fight.createtime < time);
        // A reply can only carry one notice. All other attacks go into the report.
        if (time < game.Now - JustNow || hasReport || game.Envelope.SystemNoticeReply != null) return;
        arena.Told = time;
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS, noticeInfo = attacker.Name,
            noticeTextId = lost ? "ArenaDefenceLost" : "ArenaDefenceHeld",
        };
    }

    /// <summary>
    /// Takes 5% of the resources that the warehouse doesn't protect, up to a limit set by the player's grade. Returns the amount.
    /// </summary>
    private static int Plunder(GameSession game, CURRENCY_TYPE resource, ArenaDanGradingConfig grade)
    {
        int open = Math.Max(game.Amount(resource) - new City(game).Protected, 0);
        int taken = Math.Min(open / 20, grade.PlunderRatio / 2);
        return game.Pay(resource, taken) ? taken : 0;
    }
}
