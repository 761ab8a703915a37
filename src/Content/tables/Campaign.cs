using Common;
using static VelkGame.Content.MonsterKind;

namespace VelkGame.Content;

/// <summary>
/// The campaign: its chapters, dungeons and nodes. Difficulty and rewards depend on the number of previous nodes.
/// </summary>
static class CampaignTables
{
    private const int FirstTitanDungeon = 301010001;
    public const int ArenaDungeon = 401010001;

    /// <summary>
    /// Additional strength of enemies at the end of a very long campaign: 0.55 for 55%. It makes up for skills and equipment,
    /// which make heroes stronger than their power suggests.
    /// </summary>
    private const double MaxStrengthIncrease = 0.55;

    /// <summary>Number of nodes after which enemies have half of <see cref="MaxStrengthIncrease"/>.</summary>
    private const double NodesToHalfIncrease = 90;

    /// <summary>Divides the life of enemies in the first dungeon, because these fights should be short.</summary>
    private const double FirstDungeonLifeDivisor = 1.8;

    /// <summary>Power that a team needs to match enemies with a strength of 1.</summary>
    private const double PowerOfStrengthOne = 1874;

    /// <summary>Daily attempts at the last node of a dungeon. They're limited because the node drops hero fragments.</summary>
    private const int LastNodeAttempts = 3;

    /// <summary>Enemy grades. Leaders and masters can use their skill, and masters are larger than the others.</summary>
    private const int NormalGrade = 0, LeaderGrade = 1, MasterGrade = 2;

    /// <summary>The dungeons of the Titans, one for each element.</summary>
    public static IEnumerable<int> TitanDungeons => Enumerable.Range(FirstTitanDungeon, Elements.Count);

    public static IReadOnlyList<CampaignNode> Nodes { get; } = [.. CreateNodes()];

    public static void Write(TableSet tables)
    {
        CampaignBoards.Write(tables);
        foreach (CampaignChapter chapter in CampaignChapter.All)
        {
            WriteChapter(tables, chapter);
            Monsters.WriteMonster(
                tables, chapter.BossId, chapter.BossKind, chapter.Element, chapter.BossFigure, $"Boss{chapter.Number}");
        }
        foreach (CampaignNode node in Nodes)
        {
            if (node.Number == 1) WriteDungeon(tables, node);
            WriteNode(tables, node);
        }
        CampaignLoot.Write(tables);
        Trials.Write(tables);
        WriteTitanFights(tables);
        WriteArena(tables);
    }

    /// <summary>
    /// Returns the recommended power after this many campaign nodes. <see cref="CampaignNode.Power"/> adjusts it to a node's
    /// position in its dungeon.
    /// </summary>
    public static double GetPower(double nodes) => 850 + 42 * nodes + nodes * nodes / 38;

    /// <summary>
    /// Returns the strength that enemies need to match a team with this power. It grows with the number of completed nodes.
    /// </summary>
    public static double GetStrength(double power, double nodes)
    {
        double increase = MaxStrengthIncrease * nodes / (nodes + NodesToHalfIncrease);
        return power / PowerOfStrengthOne * (1 + increase);
    }

    private static IEnumerable<CampaignNode> CreateNodes()
    {
        int index = 0;
        int dungeon = 0;
        foreach (CampaignChapter chapter in CampaignChapter.All)
        {
            for (int sort = 1; sort <= chapter.Dungeons; sort++)
            {
                dungeon++;
                for (int number = 1; number <= chapter.NodesPerDungeon; number++)
                {
                    yield return new CampaignNode(chapter, sort, dungeon, number, index);
                    index++;
                }
            }
        }
    }

    private static void WriteChapter(TableSet tables, CampaignChapter chapter) => tables.Add(
        new NewSceneChapterListConfig
        {
            ChapterID = chapter.Id,
            Type = 1,
            Sort = chapter.Number,
            NextChapterID = chapter == CampaignChapter.All[^1] ? 0 : chapter.Id + 1,
            Name = $"Chapter{chapter.Number}",
        },
        chapter.Id);

    private static void WriteDungeon(TableSet tables, CampaignNode firstNode)
    {
        CampaignChapter chapter = firstNode.Chapter;
        bool isLast = firstNode.Sort == chapter.Dungeons;
        tables.Add(
            new NewSceneDungeonListConfig
            {
                ID = firstNode.Dungeon,
                ChapterID = chapter.Id,
                DungeonID = firstNode.DungeonId,
                Sort = firstNode.Sort,
                NextDungeonID = isLast ? 0 : firstNode.DungeonId + 1,
                Name = $"Dungeon{firstNode.Dungeon}",
                Icon = chapter.Picture,
                Banner = chapter.Picture,
                StarBox = string.Join('|', CampaignLoot.GetStarChestIds(firstNode.Dungeon)),
            },
            chapter.Id, firstNode.DungeonId);
    }

    private static void WriteNode(TableSet tables, CampaignNode node)
    {
        const int firstGroup = 1000;
        int group = firstGroup + node.Index;
        for (int wave = 1; wave <= node.Waves; wave++) WriteWave(tables, node, group, wave);

        int roundedPower = (int)(node.Power / 50) * 50;

        CampaignChapter chapter = node.Chapter;
        tables.Add(
            new NewSceneNodeListConfig
            {
                DungeonID = node.DungeonId,
                Node = node.Number,
                NextNode = node.IsLast ? 0 : node.Number + 1,
                NodeType = GetNodeIcon(node),
                Time = node.IsLast ? LastNodeAttempts : 0,
                BoutRestrict = node.MaxRounds,
                MonsterGroupID = group,
                SuggestFighting = roundedPower,
                ChessboardInitialize = CampaignBoards.GetBoard(node),
                SceneDistantView = $"battle-{chapter.Landscape}-distant",
                SceneCloseShot = $"battle-{chapter.Landscape}-close",
                SceneTransition = GetWeatherEffect(chapter.Landscape),
                SceneBGM = node.IsBoss ? "mu-boss" : chapter.Music,
                IsSlide = node.Waves > 1 ? 1 : 0,
                OutputGroupID = CampaignLoot.GetDropGroups(node),
                InevitableDrop = CampaignLoot.GetFixedRewards(node),
                FirstAward = CampaignLoot.GetFirstVictoryReward(node),
                Consume = Cell.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, chapter.VigorCost),
                // In the very first fight, the player borrows heroes.
                MyTroops = node.Index == 0 ? GuideTables.GuestTeam : "0",
            },
            node.DungeonId, node.Number);
    }

    /// <summary>Returns the number of the icon that marks a node on the map, or 0 for none.</summary>
    private static int GetNodeIcon(CampaignNode node)
    {
        if (node.IsBoss) return 3;
        return node.IsLast ? 2 : 0;
    }

    /// <summary>
    /// Writes the enemies of a wave. There are two to five, depending on the node. The last wave of a dungeon always has three,
    /// with the dungeon's strongest enemy, the master, in the middle.
    /// </summary>
    private static void WriteWave(TableSet tables, CampaignNode node, int group, int wave)
    {
        bool hasMaster = node.IsLast && wave == node.Waves;
        int countByProgress = 2 + (node.Index + wave) / 5;
        int maxCount = 3 + (node.Number + wave) % 3;
        int count = hasMaster ? 3 : Math.Min(countByProgress, maxCount);

        double strength = GetStrength(node.Power, node.Index) * node.StrengthFactor;
        // Five enemies that attack at once are harder than their number suggests.
        if (count == 5 && !node.IsLast) strength *= 0.9;

        double lifeDivisor = count * Math.Sqrt(node.Waves) / 3;
        if (node.Dungeon == 1) lifeDivisor *= FirstDungeonLifeDivisor;

        for (int place = 1; place <= count; place++)
        {
            bool isMaster = hasMaster && place == 2;
            if (isMaster) AddEnemy(place, GetMasterId(node), EnemyStats.Master, MasterGrade);
            else AddOrdinaryEnemy(place);
        }

        void AddOrdinaryEnemy(int place)
        {
            MonsterKind kind = GetEnemyKind(node, wave, place);
            int monster = Monsters.GetId(kind, GetEnemyElement(node, wave, place));
            // There are no leaders in the first fights, so that new players don't have to deal with enemy skills yet.
            bool isLeader = place == 1 && node.Index > 8;
            AddEnemy(place, monster, GetStats(kind), isLeader ? LeaderGrade : NormalGrade);
        }

        void AddEnemy(int place, int monster, EnemyStats stats, int grade) =>
            WriteEnemy(tables, group, wave, layout: count, place, monster, stats, grade, strength, lifeDivisor);
    }

    /// <summary>
    /// Returns the ID of the strongest enemy in a dungeon. In the last dungeon of a chapter, that's the chapter's boss.
    /// </summary>
    private static int GetMasterId(CampaignNode node) =>
        node.IsBoss ? node.Chapter.BossId : Monsters.GetId(node.Chapter.Kinds[0], node.Chapter.Element);

    /// <summary>
    /// Returns an enemy's kind. Each chapter has three kinds. If the first enemy of a wave is a wolf, for example, the others are
    /// draugs and ravens in turns. At the next node, the first enemy is a draug.
    /// </summary>
    private static MonsterKind GetEnemyKind(CampaignNode node, int wave, int place)
    {
        MonsterKind[] kinds = node.Chapter.Kinds;
        bool isVeryFirst = node.Index == 0;
        if (isVeryFirst) return kinds[0];
        // In the last fight of a dungeon, only the master can be of the chapter's first kind.
        if (node.IsLast) return kinds[1];

        // Rotate the list, so that the first enemy's kind changes from node to node.
        int firstKind = (node.Sort + node.Number) % kinds.Length;
        MonsterKind[] kindsOfNode = [.. kinds[firstKind..], .. kinds[..firstKind]];
        if (place == 1) return kindsOfNode[0];

        bool isEven = (place + wave) % 2 == 0;
        return isEven ? kindsOfNode[1] : kindsOfNode[2];
    }

    /// <summary>
    /// Returns an enemy's element. Half of the enemies have the chapter's element. The others, and all enemies at every fourth
    /// node, have mixed elements.
    /// </summary>
    private static int GetEnemyElement(CampaignNode node, int wave, int place)
    {
        bool isMixedNode = node.Number % 4 == 3;
        bool isMixed = isMixedNode || place % 2 == 0;
        if (!isMixed) return node.Chapter.Element;

        // The element changes with each place, wave and node.
        int steps = node.Number + place + wave;
        return (node.Chapter.Element + steps) % Elements.Count + 1;
    }

    /// <summary>Returns the name of the weather effect for a landscape, such as "snow" or "battle-arena".</summary>
    public static string GetWeatherEffect(string landscape) => landscape.Replace("battle-", "") switch
    {
        "snow" or "ice" => "snowfall",
        "fire" => "embers",
        "birch" => "leaffall",
        _ => "mist",
    };

    private static EnemyStats GetStats(MonsterKind kind) => kind switch
    {
        Wolf or Raven or Boar or Nisse or Crawler => EnemyStats.Fierce,
        Wraith or Witch or Serpent => EnemyStats.Caster,
        _ => EnemyStats.Sturdy,
    };

    /// <summary>Writes an enemy for a fight.</summary>
    /// <param name="grade">0 for a normal enemy, 1 for a leader, which can use its skill, and 2 for a master or boss.</param>
    /// <param name="lifeDivisor">
    /// Divides the enemy's life. It's larger in fights with many enemies or waves, so that they don't take too long.
    /// </param>
    public static void WriteEnemy(
        TableSet tables, int group, int wave, int layout, int place, int monster, EnemyStats stats, int grade,
        double strength, double lifeDivisor = 1)
    {
        double attack = stats.Attack * strength;
        double defense = stats.Defense * strength;
        double life = stats.Life * strength / lifeDivisor;

        // Rounds until the enemy's first attack, and between later ones.
        string readyTurns = place % 2 == 0 ? "3|2" : "2|3";
        if (stats == EnemyStats.Fierce) readyTurns = "2|2";

        // For example, 100523 is the third enemy in the second wave of group 1005.
        int id = group * 100 + wave * 10 + place;
        tables.Add(
            new SceneDungeonMonsterConfig
            {
                ID = id,
                MonsterGroupID = group,
                Wave = wave,
                FormationID = layout,
                PositionSort = place,
                MonsterID = monster,
                AvatarScale = grade == MasterGrade ? 12000 : 10000,
                Grade = grade,
                SkillLv = 1,
                ReadyTurns = readyTurns,
                Attribute = $"1;{attack:0}|2;{defense:0}|3;{life:0}",
                BUFF = "0",
            },
            id);
    }

    /// <summary>Writes the fights against the Titans. They take turns: every day, a Titan of another element appears.</summary>
    private static void WriteTitanFights(TableSet tables)
    {
        const int firstGroup = 3000;
        const int flame = 1, rune = 2, leaf = 3, sun = 4, drop = 5;
        int[] elements = [rune, leaf, sun, drop, flame];
        foreach ((int i, int dungeon) in TitanDungeons.Index())
        {
            int group = firstGroup + i;
            int titan = Monsters.GetId(Titan, elements[i]);
            WriteEnemy(tables, group, wave: 1, layout: 1, place: 1, titan, EnemyStats.Titan, MasterGrade, strength: 1);
            WriteBattlefield(tables, dungeon, group, maxRounds: 15, "battle-titan", "mu-titan");
        }
    }

    /// <summary>Writes the arena's battlefield, where the enemies are the opponent's heroes.</summary>
    private static void WriteArena(TableSet tables) =>
        WriteBattlefield(tables, ArenaDungeon, group: 0, maxRounds: 99, "battle-arena", "mu-arena");

    private static void WriteBattlefield(
        TableSet tables, int dungeon, int group, int maxRounds, string landscape, string music) => tables.Add(
        new NewSceneNodeListConfig
        {
            DungeonID = dungeon,
            Node = 1,
            BoutRestrict = maxRounds,
            MonsterGroupID = group,
            ChessboardInitialize = FightBoards.Plain,
            SceneDistantView = landscape + "-distant",
            SceneCloseShot = landscape + "-close",
            SceneTransition = GetWeatherEffect(landscape),
            SceneBGM = music,
            OutputGroupID = "0",
            InevitableDrop = "0",
            FirstAward = "0",
            Consume = "0",
            MyTroops = "0",
        },
        dungeon, 1);
}

/// <summary>Attributes of an enemy with a strength of 1.</summary>
sealed record EnemyStats(double Attack, double Defense, double Life)
{
    public static readonly EnemyStats Fierce = new(260, 15, 800);
    public static readonly EnemyStats Sturdy = new(220, 30, 1100);
    public static readonly EnemyStats Caster = new(235, 20, 850);
    public static readonly EnemyStats Master = new(280, 40, 2000);
    public static readonly EnemyStats Titan = new(400, 60, 60000);
}

/// <summary>A node and its position in the campaign.</summary>
/// <param name="Sort">Number of the node's dungeon in the chapter, starting at 1.</param>
/// <param name="Dungeon">Number of the node's dungeon in the whole campaign, starting at 1.</param>
/// <param name="Index">Number of previous nodes in the campaign.</param>
sealed record CampaignNode(CampaignChapter Chapter, int Sort, int Dungeon, int Number, int Index)
{
    public int DungeonId => Chapter.Id * 10000 + Sort;
    public bool IsLast => Number == Chapter.NodesPerDungeon;
    public bool IsBoss => IsLast && Sort == Chapter.Dungeons;

    /// <summary>Recommended power. Each dungeon begins a little easier than the previous one ended.</summary>
    public double Power => CampaignTables.GetPower(Index) * (0.96 + 0.1 * (Number - 1) / (Chapter.NodesPerDungeon - 1));

    public int Waves
    {
        get
        {
            if (IsBoss) return 4;
            if (IsLast) return 3;
            return Index > 7 && Number % 2 == 0 ? 2 : 1;
        }
    }

    /// <summary>
    /// Factor that adjusts the enemies' strength, because some masters and bosses have better skills than others.
    /// </summary>
    public double StrengthFactor
    {
        get
        {
            if (IsBoss) return Chapter.BossFactor;
            return IsLast ? Chapter.MasterFactor : 1;
        }
    }

    /// <summary>
    /// Maximum number of rounds in the fight. The first dungeon allows more, because new players aren't used to combos.
    /// </summary>
    public int MaxRounds => 20 + 9 * Waves + (Dungeon == 1 ? 14 : 0);
}
