using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;

namespace VelkGame.PaceLab;

// Fights are simulated with auto-battle. Nodes with three stars aren't simulated again: repeating them only takes time.
sealed partial class LabPlayer
{
    private const int AllStars = 3, SecondsBetweenFights = 15, SecondsPerRepeat = 75;
    private const double MaxFightSeconds = 1200;

    private int _damageDealt;

    /// <summary>Continues with new nodes until one is too hard. The next visit starts with that node again.</summary>
    private void PlayCampaign()
    {
        int stars = AllStars;
        while (_game.GetFarthestNode() is var node && node.Node > _game.GetNodesWon(node.DungeonID))
        {
            int chapter = CampaignRules.FindDungeon(Config, node.DungeonID)!.ChapterID;
            string? obstacle = !HasTime ? "time" : !TryProvideVigor(node) ? "vigor" : stars == 0 ? "strength" : null;
            if (obstacle != null)
            {
                Diary.RecordObstacle("campaign", obstacle);
                return;
            }
            if (!TrySend(new GetBattleSeed { chapterId = chapter, dungeonId = node.DungeonID, nodeId = node.Node })) return;
            stars = SimulateFight(node, CreateFighters());
            TrySend(new GetPveBattleReward { chapterId = chapter, dungeonId = node.DungeonID, nodeId = node.Node, star = stars });
            if (stars == 0) continue;
            TrySend(new GetPveNodeReward { chapterId = chapter, dungeonId = node.DungeonID, nodeId = node.Node });
            for (int chest = 1; chest <= 3; chest++)
                if (_game.GetChestStatus(node.DungeonID, chest) == RECEIVE_STATUS.STATUS_RECEIVABLE)
                    TrySend(new GetPveStarReward { chapterId = chapter, dungeonId = node.DungeonID, rewardId = chest });
            DoChores();
        }
    }

    private bool TryProvideVigor(NewSceneNodeListConfig node)
    {
        while (GetAmount(CURRENCY_TYPE_VIGOR) < CampaignRules.GetVigorCost(node))
            if (Save.Items.Find(item => GetRow(item).Type == (int)EMPropType.PlayerStrengthProp) is not { } drink
                || !TrySend(new UseItem { itemId = drink.instanceId, itemNum = 1 })) return false;
        return true;
    }

    /// <summary>Fights at a node of each open trial, because that's the best use of vigor.</summary>
    private void FightInTrials()
    {
        foreach (DailyDungeon copy in Send<GetDailyDungeonReply>(new GetDailyDungeon()).dungeonList)
        {
            DailyRaidRefreshConfig type = Config.DailyRaidRefreshConfigs.Value![copy.dungeonType]!;
            NewSceneNodeListConfig node =
                FightEntry.ToNode(Config.DailyRaidConfigs.Value![copy.dungeonType]![copy.dungeonID][copy.nodeId]);
            if (copy.isPass == PASS_STATUS.STATUS_PASS || !TrialWindow.At(type, Save.DailyCopiesFrom, _game.Now).IsOpen
                || !TryProvideVigor(node)) continue;
            TrySend(new GetDailyBattleReward { dungeonType = copy.dungeonType, star = SimulateFight(node, CreateFighters()) });
        }
    }

    /// <summary>Uses the remaining vigor to collect hero fragments and then materials.</summary>
    private void RepeatNodes()
    {
        NewSceneNodeListConfig[] won =
        [
            .. CampaignRules.GetDungeons(Config).SelectMany(dungeon => CampaignRules.GetNodes(Config, dungeon.DungeonID).Values)
                .Where(node => _game.GetNodeStars(node.DungeonID, node.Node) == AllStars).Reverse(),
        ];
        int[] fragments = [.. Team.Select(hero => GetRole(hero).FragmentID)];
        foreach (NewSceneNodeListConfig node in won.Where(node => fragments.Any(fragment => GetAverageDrop(node, fragment) > 0)))
            while (_game.GetAttemptsLeft(node) > 0 && TryRepeat(node)) { }
        while (won.Length > 0 && TryRepeat(PickNode(won))) { }
    }

    /// <summary>
    /// Returns the node that drops most of the material that the weakest hero needs. If nothing is missing, returns the last
    /// node.
    /// </summary>
    private NewSceneNodeListConfig PickNode(NewSceneNodeListConfig[] won)
    {
        IntInt[] lacking = [.. Team.OrderBy(hero => hero.qualityLevel).SelectMany(hero => GetMissingMaterials(hero).Take(1))];
        IEnumerable<NewSceneNodeListConfig> open = won.Where(node => node.Time == 0);
        return lacking.Length == 0 ? open.First() : open.MaxBy(node => GetAverageDrop(node, lacking[0].m_Key))!;
    }

    /// <summary>Returns how many of an item a victory brings on average.</summary>
    private double GetAverageDrop(NewSceneNodeListConfig node, int item) => CityUtil.GetIntInt(node.OutputGroupID).Sum(group =>
    {
        ICollection<CommonItemOutputConfig> rows = Config.GetCommonItemOutputListByID(group.m_Key).Values;
        return rows.Sum(row => CityUtil.GetIntIntInt(row.ItemNumber) is [var drop, ..] && drop.m_Key1 == item
            ? row.Weight * (drop.m_Key2 + drop.m_Value) / 2.0 : 0) / rows.Sum(row => row.Weight);
    });

    /// <summary>Wins a node again, with a sweep ticket or with auto-battle.</summary>
    private bool TryRepeat(NewSceneNodeListConfig node)
    {
        if (!TryProvideVigor(node)) return false;
        if (TrySend(new GetPveFastReward { dungeonId = node.DungeonID, nodeId = node.Node })) return true;
        if (!HasTime) return false;
        AdvanceTime(SecondsPerRepeat);
        return TrySend(new GetPveBattleReward { dungeonId = node.DungeonID, nodeId = node.Node, star = AllStars });
    }

    private void FightInArena()
    {
        TrySend(new GetPvpInfo());
        while (HasTime && TrySend(new GetPvpTarget()) && Send(new GetPvp()) is GetPvpReply { result: RESULT.RESULT_SUCCESS } granted)
        {
            SimulatedPlayer opponent = _game.World.Find(Save.Arena.Offer!.UserId)!;
            var stranger = new HeroOwner(Config);
            FighterData[] enemies = [.. opponent.Heroes.Select((hero, place) => Config.Fighters.FromHero(
                new HeroDevelopData(hero, stranger), place, Stance, new SoldierDevelopData(opponent.Soldiers[place], Config)))];
            List<int> blessing = CityUtil.GetInt(GetLevelRow(EMBuildingType.Arena, GetLevel(EMBuildingType.Arena)).Efficacy);
            int dungeon = ArenaRanks.Grade(Config, Save.Arena.Cups).Dungeon;
            NewSceneNodeListConfig place = CampaignRules.GetNodes(Config, dungeon).Values.First();
            TrySend(new GetPvpReward { pvpId = granted.pvpId, isWin = SimulateFight(place, CreateFighters(blessing), enemies) > 0 ? 1 : 0 });
        }
    }

    private void FightTitan()
    {
        while (HasTime && GetAmount(CURRENCY_TYPE_TITANS_VIGOR) > 0
            && Send<GetAllianceTitanReply>(new GetAllianceTitan()) is { result: RESULT.RESULT_SUCCESS, lastTime: > 0 } titan)
        {
            NewSceneNodeListConfig place = CampaignRules.GetNodes(Config, titan.dungeonId).Values.First();
            FighterData enemy = Config.Fighters.FromMonster(
                Config.GetSceneDungeonMonstersConfig4GroupId(place.MonsterGroupID)[0], (titan.titanHp, titan.titanMaxHp));
            SimulateFight(place, CreateFighters(), [enemy]);
            TrySend(new GetAllianceTitanBattle { attackDamage = _damageDealt });
        }
    }

    private FormationPreData? Stance =>
        new FormationModel(Config, technology => Save.City.Technologies.GetValueOrDefault(technology)).GetFormationPreData(1);

    private FighterData[] CreateFighters(IReadOnlyList<int>? blessing = null)
    {
        FormationData team = FormationData.Create(Save.Teams[0]);
        FormationPreData? stance = Stance;
        HeroDevelopData[] helpers = [.. team.helpHeroList.Select(_game.FindHero).OfType<Hero>()
            .Select(hero => new HeroDevelopData(hero, _game.HeroOwner))];
        return
        [
            .. from place in Enumerable.Range(0, FormationData.SlotCount)
                let hero = _game.FindHero(team.heroList[place])
                where hero != null
                let soldier = Save.Soldiers.Find(soldier => soldier.warriorId == team.soldierList[place])
                select Config.Fighters.FromHero(
                    new HeroDevelopData(hero, _game.HeroOwner), place, stance,
                    soldier == null ? null : new SoldierDevelopData(soldier, Config), blessing, helpers),
        ];
    }

    /// <summary>Simulates a fight and returns the number of stars, or 0 for a defeat.</summary>
    private int SimulateFight(NewSceneNodeListConfig place, FighterData[] heroes, FighterData[]? enemies = null)
    {
        var fight = new FightModel(Config.FightTables);
        fight.Enter(FightEntry.Create(Config, place, heroes, Power, enemies: enemies), Random.Shared.Next(1, int.MaxValue));
        fight.SetFightWay(EmAutoFightWay.All);
        while (fight.gridType != EMGridType.ClearIng && fight.Clock.Now < MaxFightSeconds) fight.Tick();
        _damageDealt = (int)(fight.allStatisticsData.Find(row => row.camp == Role.Camp.Red)?.allHurtValue ?? 0);
        AdvanceTime(fight.Clock.Now + SecondsBetweenFights);
        return fight.isSuccess ? fight.Stars : 0;
    }
}
