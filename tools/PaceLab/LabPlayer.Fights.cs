using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;

namespace VelkGame.PaceLab;

// The simulated player's fights, which use auto-battle. Fights at nodes that already have three stars aren't simulated: they take
// a fixed time, and the player always wins.
sealed partial class LabPlayer
{
    private const int AllStars = 3, SecondsBetweenFights = 15, SecondsPerRepeat = 75;
    private const double MaxFightSeconds = 1200;

    /// <summary>Damage that the player's team dealt in the last simulated fight.</summary>
    private int _damageDealt;

    /// <summary>
    /// Fights at one new campaign node after another until one is too hard. The next visit starts with that node again.
    /// </summary>
    private void PlayCampaign()
    {
        while (FindNewNode() is { } node)
        {
            string? obstacle = PrepareFight(node);
            if (obstacle != null)
            {
                Diary.RecordObstacle("campaign", obstacle);
                return;
            }

            int chapter = CampaignRules.FindDungeon(Config, node.DungeonID)!.ChapterID;
            bool isStarted = TrySend(new GetBattleSeed { chapterId = chapter, dungeonId = node.DungeonID, nodeId = node.Node });
            if (!isStarted) return;

            int stars = SimulateFight(node, CreateFighters());
            TrySend(new GetPveBattleReward { chapterId = chapter, dungeonId = node.DungeonID, nodeId = node.Node, star = stars });
            bool hasLost = stars == 0;
            if (hasLost)
            {
                // If the player has enough time and vigor for another attempt, only a stronger team helps.
                Diary.RecordObstacle("campaign", PrepareFight(node) ?? "strength");
                return;
            }

            ClaimNodeRewards(chapter, node);
            DoChores();
        }
    }

    private NewSceneNodeListConfig? FindNewNode()
    {
        NewSceneNodeListConfig node = _game.GetFarthestNode();
        return node.Node > _game.GetNodesWon(node.DungeonID) ? node : null;
    }

    /// <summary>
    /// Makes sure that the player has enough time and vigor for a fight. Returns what keeps the player from fighting, or null if
    /// nothing does.
    /// </summary>
    private string? PrepareFight(NewSceneNodeListConfig node)
    {
        if (!HasTime) return "time";

        bool hasVigor = TryRefillVigor(node);
        return hasVigor ? null : "vigor";
    }

    private void ClaimNodeRewards(int chapter, NewSceneNodeListConfig node)
    {
        TrySend(new GetPveNodeReward { chapterId = chapter, dungeonId = node.DungeonID, nodeId = node.Node });
        for (int chest = 1; chest <= 3; chest++)
        {
            bool isUnlocked = _game.GetChestStatus(node.DungeonID, chest) == RECEIVE_STATUS.STATUS_RECEIVABLE;
            if (isUnlocked) TrySend(new GetPveStarReward { chapterId = chapter, dungeonId = node.DungeonID, rewardId = chest });
        }
    }

    /// <summary>Uses vigor drinks until there's enough vigor for a fight. Returns false if there aren't enough drinks.</summary>
    private bool TryRefillVigor(NewSceneNodeListConfig node)
    {
        while (GetAmount(CURRENCY_TYPE_VIGOR) < CampaignRules.GetVigorCost(node))
        {
            Item? drink = Save.Items.Find(item => GetItemRow(item).Type == (int)EMPropType.PlayerStrengthProp);
            if (drink == null) return false;

            bool isUsed = TrySend(new UseItem { itemId = drink.instanceId, itemNum = 1 });
            if (!isUsed) return false;
        }
        return true;
    }

    /// <summary>Fights once in each open daily trial, because that's the best use of vigor.</summary>
    private void FightInTrials()
    {
        foreach (DailyDungeon trial in Send<GetDailyDungeonReply>(new GetDailyDungeon()).dungeonList)
        {
            DailyRaidRefreshConfig schedule = Config.DailyRaidRefreshConfigs.Value![trial.dungeonType]!;
            bool isOpen = TrialStatus.At(schedule, Save.DailyCopiesFrom, _game.Now).IsOpen;
            if (trial.isPass == PASS_STATUS.STATUS_PASS || !isOpen) continue;

            DailyRaidConfig row = Config.DailyRaidConfigs.Value![trial.dungeonType]![trial.dungeonID][trial.nodeId];
            NewSceneNodeListConfig node = FightEntry.ToNode(row);
            bool hasVigor = TryRefillVigor(node);
            if (!hasVigor) continue;

            int stars = SimulateFight(node, CreateFighters());
            TrySend(new GetDailyBattleReward { dungeonType = trial.dungeonType, star = stars });
        }
    }

    /// <summary>Spends the remaining vigor on repeating nodes, first for hero fragments and then for materials.</summary>
    private void RepeatNodes()
    {
        NewSceneNodeListConfig[] lastNodesFirst =
        [
            .. CampaignRules.GetDungeons(Config).SelectMany(dungeon => CampaignRules.GetNodes(Config, dungeon.DungeonID).Values)
                .Where(node => _game.GetNodeStars(node.DungeonID, node.Node) == AllStars).Reverse(),
        ];
        if (lastNodesFirst.Length == 0) return;

        // Nodes that drop fragments have a limited number of attempts.
        int[] fragments = [.. Team.Select(hero => GetRole(hero).FragmentID)];
        foreach (NewSceneNodeListConfig node in lastNodesFirst)
        {
            bool dropsFragments = fragments.Any(fragment => GetAverageDropCount(node, fragment) > 0);
            if (dropsFragments) RepeatUntilFailure(() => _game.GetAttemptsLeft(node) > 0 && TryRepeatNode(node));
        }

        RepeatUntilFailure(() => TryRepeatNode(PickMaterialNode(lastNodesFirst)));
    }

    /// <summary>
    /// Returns the best node for collecting the next material that the team needs. If nothing is missing, returns the last node.
    /// </summary>
    private NewSceneNodeListConfig PickMaterialNode(NewSceneNodeListConfig[] lastNodesFirst)
    {
        IEnumerable<NewSceneNodeListConfig> unlimitedNodes = lastNodesFirst.Where(node => node.Time == 0);
        IntInt? material = Team.OrderBy(hero => hero.qualityLevel).SelectMany(GetMissingMaterials).FirstOrDefault();
        return material == null
            ? unlimitedNodes.First()
            : unlimitedNodes.MaxBy(node => GetAverageDropCount(node, material.m_Key))!;
    }

    /// <summary>Returns how many of an item a victory at this node gives on average.</summary>
    private double GetAverageDropCount(NewSceneNodeListConfig node, int item) =>
        CityUtil.GetIntInt(node.OutputGroupID).Sum(group => GetAverageDropCount(group.m_Key, item));

    private double GetAverageDropCount(int dropGroup, int item)
    {
        ICollection<CommonItemOutputConfig> rows = Config.GetCommonItemOutputListByID(dropGroup).Values;
        double weightedCount = 0;
        foreach (CommonItemOutputConfig row in rows)
        {
            IntIntInt? drop = CityUtil.GetIntIntInt(row.ItemNumber).FirstOrDefault();
            // Empty drops don't add anything, but their weight counts below.
            if (drop == null) continue;

            (int droppedItem, int minCount, int maxCount) = (drop.m_Key1, drop.m_Key2, drop.m_Value);
            if (droppedItem != item) continue;

            weightedCount += row.Weight * (minCount + maxCount) / 2.0;
        }
        return weightedCount / rows.Sum(row => row.Weight);
    }

    /// <summary>Wins a node again, with a sweep ticket or with auto-battle.</summary>
    private bool TryRepeatNode(NewSceneNodeListConfig node)
    {
        bool hasVigor = TryRefillVigor(node);
        if (!hasVigor) return false;

        bool isSwept = TrySend(new GetPveFastReward { dungeonId = node.DungeonID, nodeId = node.Node });
        if (isSwept) return true;
        if (!HasTime) return false;

        AdvanceTime(SecondsPerRepeat);
        return TrySend(new GetPveBattleReward { dungeonId = node.DungeonID, nodeId = node.Node, star = AllStars });
    }

    private void FightInArena()
    {
        // This enters the arena, which gives the player the daily gift.
        TrySend(new GetPvpInfo());
        while (HasTime)
        {
            bool hasOpponent = TrySend(new GetPvpTarget());
            if (!hasOpponent) return;

            var fight = Send<GetPvpReply>(new GetPvp());
            if (fight.result != RESULT.RESULT_SUCCESS) return;

            int dungeon = ArenaRanks.GetGrade(Config, Save.Arena.Cups).Dungeon;
            NewSceneNodeListConfig battlefield = CampaignRules.GetNodes(Config, dungeon).Values.First();
            // The player's heroes get a bonus from the arena building.
            List<int> bonus = CityUtil.GetInt(GetLevelRow(EMBuildingType.Arena, GetLevel(EMBuildingType.Arena)).Efficacy);
            int stars = SimulateFight(battlefield, CreateFighters(bonus), CreateArenaEnemies());
            TrySend(new GetPvpReward { pvpId = fight.pvpId, isWin = stars > 0 ? 1 : 0 });
        }
    }

    private FighterData[] CreateArenaEnemies()
    {
        SimulatedPlayer opponent = _game.World.Find(Save.Arena.Offer!.UserId)!;
        var owner = new HeroOwner(Config);
        return [.. opponent.Heroes.Select(CreateFighter)];

        FighterData CreateFighter(Hero hero, int slot)
        {
            var soldier = new SoldierDevelopData(opponent.Soldiers[slot], Config);
            return Config.Fighters.CreateFromHero(new HeroDevelopData(hero, owner), slot, Stance, soldier);
        }
    }

    private void FightTitan()
    {
        while (HasTime && GetAmount(CURRENCY_TYPE_TITANS_VIGOR) > 0)
        {
            var titan = Send<GetAllianceTitanReply>(new GetAllianceTitan());
            bool hasLeft = titan.lastTime <= 0;
            if (titan.result != RESULT.RESULT_SUCCESS || hasLeft) return;

            NewSceneNodeListConfig battlefield = CampaignRules.GetNodes(Config, titan.dungeonId).Values.First();
            SceneDungeonMonsterConfig monster = Config.GetSceneDungeonMonstersConfig4GroupId(battlefield.MonsterGroupID)[0];
            FighterData enemy = Config.Fighters.CreateFromMonster(monster, (titan.titanHp, titan.titanMaxHp));
            SimulateFight(battlefield, CreateFighters(), [enemy]);
            // The Titan is the only enemy, so it has taken all of the damage.
            var damageToTitan = new AllianceTitan { titanId = monster.ID, titanHp = _damageDealt };
            TrySend(new GetAllianceTitanBattle { attackDamage = _damageDealt, titanList = { damageToTitan } });
        }
    }

    private FormationPreData? Stance => new FormationModel(Config, GetTechnologyLevel).GetFormationPreData(1);

    private FighterData[] CreateFighters(IReadOnlyList<int>? bonus = null)
    {
        FormationData team = FormationData.Create(Save.Teams[0]);
        FormationPreData? stance = Stance;
        IEnumerable<Hero> helperHeroes = team.helpHeroList.Select(_game.FindHero).OfType<Hero>();
        HeroDevelopData[] helpers = [.. helperHeroes.Select(hero => new HeroDevelopData(hero, _game.HeroOwner))];

        var fighters = new List<FighterData>();
        for (int slot = 0; slot < FormationData.SlotCount; slot++)
        {
            Hero? hero = _game.FindHero(team.heroList[slot]);
            if (hero == null) continue;

            int soldierId = team.soldierList[slot];
            Warrior? soldier = Save.Soldiers.Find(soldier => soldier.warriorId == soldierId);
            SoldierDevelopData? soldierData = soldier == null ? null : new SoldierDevelopData(soldier, Config);
            var heroData = new HeroDevelopData(hero, _game.HeroOwner);
            fighters.Add(Config.Fighters.CreateFromHero(heroData, slot, stance, soldierData, bonus, helpers));
        }
        return [.. fighters];
    }

    /// <summary>Simulates a fight and saves the damage dealt. Returns the number of stars, or 0 for a defeat.</summary>
    private int SimulateFight(NewSceneNodeListConfig place, FighterData[] heroes, FighterData[]? enemies = null)
    {
        FightEnterData data = FightEntry.Create(Config, place, heroes, Power, enemies: enemies);
        int seed = Random.Shared.Next(1, int.MaxValue);
        var fight = new FightModel(Config.FightTables);
        fight.Enter(data, seed);
        fight.SetAutoBattleMode(EmAutoFightWay.All);

        // ClearIng means that the fight has been decided.
        while (fight.gridType != EMGridType.ClearIng && fight.Clock.Now < MaxFightSeconds) fight.Tick();

        _damageDealt = (int)(fight.allStatisticsData.Find(row => row.camp == Role.Camp.Red)?.allHurtValue ?? 0);
        AdvanceTime(fight.Clock.Now + SecondsBetweenFights);
        return fight.isSuccess ? fight.Stars : 0;
    }
}
