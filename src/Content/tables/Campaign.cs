using Common;
using static VelkGame.Content.MonsterKind;

namespace VelkGame.Content;

/// <summary>
/// The campaign: its chapters, their dungeons, and what waits at each node. What a node asks for and gives follows from the
/// number of nodes before it.
/// </summary>
static class CampaignTables
{
    private const int FirstTitanDungeon = 301010001;
    public const int ArenaDungeon = 401010001;

    /// <summary>The later a node, the more skills and equipment make of grown heroes than their power says.</summary>
    private const double Skills = 0.55, SkillsGrow = 90;

    /// <summary>How much less the enemies of the first dungeon can take: nothing is at stake there.</summary>
    private const double FirstFightsShorter = 1.8;

    /// <summary>The power of a team whose heroes are as strong as enemies of the strength 1.</summary>
    private const double PowerOfOne = 1874;

    /// <summary>The last node of a dungeon can be fought only so often a day: it gives fragments.</summary>
    private const int LastNodeAttempts = 3;

    /// <summary>Where Titans stand: each has an element of his own.</summary>
    public static IEnumerable<int> TitanDungeons => Enumerable.Range(FirstTitanDungeon, Elements.Count);

    public static IReadOnlyList<CampaignNode> Nodes { get; } = [.. Order()];

    public static void Write(TableSet t)
    {
        CampaignBoards.Write(t);
        foreach (CampaignChapter chapter in CampaignChapter.All)
        {
            WriteChapter(t, chapter);
            Monsters.WriteMonster(
                t, chapter.BossId, chapter.BossKind, chapter.Element, chapter.BossFigure, $"Boss{chapter.Number}");
        }
        foreach (CampaignNode node in Nodes)
        {
            if (node.Number == 1) WriteDungeon(t, node);
            WriteNode(t, node);
        }
        CampaignLoot.Write(t);
        Trials.Write(t);
        WriteTitan(t);
        WriteArena(t);
    }

    /// <summary>The power that the n-th node of the campaign is made for, before its place in the dungeon counts.</summary>
    public static double Power(double n) => 850 + 42 * n + n * n / 38;

    /// <summary>How strong enemies are that suit a power after so many nodes.</summary>
    public static double Strength(double power, double n) => power / PowerOfOne * (1 + Skills * n / (n + SkillsGrow));

    private static IEnumerable<CampaignNode> Order()
    {
        int index = 0, dungeon = 0;
        foreach (CampaignChapter chapter in CampaignChapter.All)
        {
            for (int sort = 1; sort <= chapter.Dungeons; sort++)
            {
                dungeon++;
                for (int number = 1; number <= chapter.NodesOfDungeon; number++)
                    yield return new CampaignNode(chapter, sort, dungeon, number, index++);
            }
        }
    }

    private static void WriteChapter(TableSet t, CampaignChapter chapter) => t.Add(
        new NewSceneChapterListConfig
        {
            ChapterID = chapter.Id, Type = 1, Sort = chapter.Number,
            NextChapterID = chapter == CampaignChapter.All[^1] ? 0 : chapter.Id + 1, Name = $"Chapter{chapter.Number}",
        },
        chapter.Id);

    private static void WriteDungeon(TableSet t, CampaignNode first) => t.Add(
        new NewSceneDungeonListConfig
        {
            ID = first.Dungeon, ChapterID = first.Chapter.Id, DungeonID = first.DungeonId, Sort = first.Sort,
            NextDungeonID = first.Sort < first.Chapter.Dungeons ? first.DungeonId + 1 : 0,
            Name = $"Dungeon{first.Dungeon}", Icon = first.Chapter.Picture, Banner = first.Chapter.Picture,
            StarBox = string.Join('|', CampaignLoot.StarChests(first.Dungeon)),
        },
        first.Chapter.Id, first.DungeonId);

    private static void WriteNode(TableSet t, CampaignNode node)
    {
        int group = 1000 + node.Index;
        for (int wave = 1; wave <= node.Waves; wave++) WriteWave(t, node, group, wave);
        int suggested = (int)(node.Power / 50) * 50;
        t.Add(
            new NewSceneNodeListConfig
            {
                DungeonID = node.DungeonId, Node = node.Number, NextNode = node.IsLast ? 0 : node.Number + 1,
                NodeType = node.IsBoss ? 3 : node.IsLast ? 2 : 0, Time = node.IsLast ? LastNodeAttempts : 0,
                BoutRestrict = node.Bouts, MonsterGroupID = group, SuggestFighting = suggested,
                ChessboardInitialize = CampaignBoards.Of(node),
                SceneDistantView = $"battle-{node.Chapter.Place}-distant", SceneCloseShot = $"battle-{node.Chapter.Place}-close",
                SceneTransition = AirOf(node.Chapter.Place), SceneBGM = node.IsBoss ? "mu-boss" : node.Chapter.Music,
                IsSlide = node.Waves > 1 ? 1 : 0,
                OutputGroupID = CampaignLoot.Drops(node), InevitableDrop = CampaignLoot.Certain(node),
                FirstAward = CampaignLoot.FirstAward(node),
                Consume = Cell.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, node.Chapter.Vigor),
                MyTroops = node.Index == 0 ? GuideTables.Guests : "0",
            },
            node.DungeonId, node.Number);
    }

    /// <summary>A wave grows from two to five enemies; the last one of a dungeon has its master in the middle.</summary>
    private static void WriteWave(TableSet t, CampaignNode node, int group, int wave)
    {
        CampaignChapter chapter = node.Chapter;
        bool hasMaster = node.IsLast && wave == node.Waves;
        int count = hasMaster ? 3 : Math.Min(2 + (node.Index + wave) / 5, 3 + (node.Number + wave) % 3);
        double strength = Strength(node.Power, node.Index) * (node.IsBoss ? chapter.Might : node.IsLast ? chapter.Masters : 1);
        // Five who strike at once are worse than their number tells.
        if (count == 5 && !node.IsLast) strength *= 0.9;
        double crowd = count * Math.Sqrt(node.Waves) / 3 * (node.Dungeon == 1 ? FirstFightsShorter : 1);
        for (int place = 1; place <= count; place++)
        {
            bool isMaster = hasMaster && place == 2, isLeader = place == 1 && node.Index > 8;
            // Nodes take turns in who leads; at the end of a dungeon its master does.
            int lead = node.IsLast ? 1 : (node.Sort + node.Number) % chapter.Kinds.Length;
            int rank = isMaster || node.Index == 0 ? 0 : place == 1 || node.IsLast ? lead : lead + 1 + (place + wave) % 2;
            MonsterKind kind = chapter.Kinds[rank % chapter.Kinds.Length];
            bool isStranger = place % 2 == 0 || node.Number % 4 == 3;
            int element = isMaster || !isStranger ? chapter.Element : (chapter.Element + node.Number + place + wave) % 5 + 1;
            int id = isMaster && node.IsBoss ? chapter.BossId : Monsters.Id(kind, element);
            WriteMonster(
                t, group, wave, layout: count, place, id, isMaster ? Build.Master : BuildOf(kind),
                grade: isMaster ? 2 : isLeader ? 1 : 0, strength, crowd);
        }
    }

    /// <summary>What drifts over a battlefield.</summary>
    public static string AirOf(string place) => place.Replace("battle-", "") switch
    {
        "snow" or "ice" => "snowfall",
        "fire" => "embers",
        "birch" => "leaffall",
        _ => "mist",
    };

    private static Build BuildOf(MonsterKind kind) => kind switch
    {
        Wolf or Raven or Boar or Nisse or Crawler => Build.Fierce,
        Wraith or Witch or Serpent => Build.Caster,
        _ => Build.Sturdy,
    };

    /// <param name="crowd">The more enemies there are in a wave, and waves in a fight, the less each of them can take.</param>
    public static void WriteMonster(
        TableSet t, int group, int wave, int layout, int place, int monster, Build build, int grade,
        double strength, double crowd = 1)
    {
        int id = group * 100 + wave * 10 + place;
        t.Add(
            new SceneDungeonMonsterConfig
            {
                ID = id, MonsterGroupID = group, Wave = wave, FormationID = layout, PositionSort = place, MonsterID = monster,
                AvatarScale = grade == 2 ? 12000 : 10000, Grade = grade, SkillLv = 1,
                ReadyTurns = build == Build.Fierce ? "2|2" : place % 2 == 0 ? "3|2" : "2|3",
                Attribute = $"1;{build.Attack * strength:0}|2;{build.Defense * strength:0}|3;{build.Life * strength / crowd:0}",
                BUFF = "0",
            },
            id);
    }

    private static void WriteTitan(TableSet t)
    {
        foreach ((int i, int dungeon) in TitanDungeons.Index())
        {
            int group = 3000 + i, titan = Monsters.Id(Titan, element: (i + 1) % Elements.Count + 1);
            WriteMonster(t, group, wave: 1, layout: 1, place: 1, titan, Build.Titan, grade: 2, strength: 1);
            WritePlace(t, dungeon, group, maxBout: 15, "battle-titan", "mu-titan");
        }
    }

    /// <summary>The arena's place; its enemies are the opponent's heroes.</summary>
    private static void WriteArena(TableSet t) => WritePlace(t, ArenaDungeon, group: 0, maxBout: 99, "battle-arena", "mu-arena");

    private static void WritePlace(TableSet t, int dungeon, int group, int maxBout, string place, string music) => t.Add(
        new NewSceneNodeListConfig
        {
            DungeonID = dungeon, Node = 1, BoutRestrict = maxBout, MonsterGroupID = group,
            ChessboardInitialize = FightBoards.Plain,
            SceneDistantView = place + "-distant", SceneCloseShot = place + "-close", SceneTransition = AirOf(place),
            SceneBGM = music,
            OutputGroupID = "0", InevitableDrop = "0", FirstAward = "0", Consume = "0", MyTroops = "0",
        },
        dungeon, 1);
}

/// <summary>What an enemy of the strength 1 can deal and take.</summary>
sealed record Build(double Attack, double Defense, double Life)
{
    public static readonly Build Fierce = new(260, 15, 800);
    public static readonly Build Sturdy = new(220, 30, 1100);
    public static readonly Build Caster = new(235, 20, 850);
    public static readonly Build Master = new(280, 40, 2000);
    public static readonly Build Titan = new(400, 60, 60000);
}

/// <summary>A node with its place in the campaign.</summary>
/// <param name="Sort">The number of its dungeon in the chapter.</param>
/// <param name="Dungeon">The same in the whole campaign.</param>
/// <param name="Index">How many nodes come before it.</param>
sealed record CampaignNode(CampaignChapter Chapter, int Sort, int Dungeon, int Number, int Index)
{
    public int DungeonId => Chapter.Id * 10000 + Sort;
    public bool IsLast => Number == Chapter.NodesOfDungeon;
    public bool IsBoss => IsLast && Sort == Chapter.Dungeons;

    /// <summary>Each dungeon begins a little easier than the last one ended.</summary>
    public double Power => CampaignTables.Power(Index) * (0.96 + 0.1 * (Number - 1) / (Chapter.NodesOfDungeon - 1));

    public int Waves => IsBoss ? 4 : IsLast ? 3 : Index > 7 && Number % 2 == 0 ? 2 : 1;

    /// <summary>Who is new to combos needs three times as many bouts.</summary>
    public int Bouts => 20 + 9 * Waves + (Dungeon == 1 ? 14 : 0);
}
