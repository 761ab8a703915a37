using static VelkGame.Content.MonsterKind;

namespace VelkGame.Content;

/// <summary>The campaign: its chapters, their dungeons, and what waits at each node. Strength grows from node to node.</summary>
static class CampaignTables
{
    public const int TitanDungeon = 301010001;
    public const int ArenaDungeon = 401010001;

    private const int NodesOfDungeon = 5;
    private const string Scene = "battle-distant";
    private const int Vigor = (int)Common.CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
    private const int Coins = (int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY;

    private static readonly Dungeon[] Dungeons =
    [
        new(Chapter: 1, BattleBoard.Plain, [Wolf, Draug], Element: 1, Waves: [1, 1, 1, 2, 2]),
        new(Chapter: 1, BattleBoard.Ice, [Wolf, Wraith], Element: 5, Waves: [1, 2, 1, 2, 4]),
        new(Chapter: 2, BattleBoard.Crates, [Draug, Wolf], Element: 3, Waves: [1, 2, 2, 1, 4]),
        new(Chapter: 2, BattleBoard.Vines, [Wraith, Draug], Element: 2, Waves: [2, 1, 2, 2, 4]),
        new(Chapter: 3, BattleBoard.Chains, [Draug, Wraith], Element: 4, Waves: [2, 2, 1, 2, 4]),
        new(Chapter: 3, BattleBoard.Rocks, [Wolf, Draug], Element: 1, Waves: [2, 2, 4, 2, 4]),
    ];

    public static void Write(TableSet t)
    {
        foreach (int chapter in Dungeons.Select(dungeon => dungeon.Chapter).Distinct()) WriteChapter(t, chapter);
        for (int i = 0; i < Dungeons.Length; i++) WriteDungeon(t, Dungeons[i], i);
        WriteTitan(t);
        WriteArena(t);
        WriteDailyCopy(t);
    }

    /// <summary>How strong enemies are at a node, and what power the node is made for.</summary>
    private static double Strength(int index) => 0.48 * Math.Pow(1.075, index);

    private static int Power(int index) => (int)(1874 * Strength(index) / 50) * 50;

    private static void WriteChapter(TableSet t, int chapter) => t.Add(
        new NewSceneChapterListConfig
        {
            ChapterID = ChapterId(chapter), Type = 1, Sort = chapter, NextChapterID = chapter < 3 ? ChapterId(chapter + 1) : 0,
            Name = $"Chapter{chapter}", UnlockLv = 0,
        },
        ChapterId(chapter));

    private static int ChapterId(int chapter) => 20100 + chapter;

    private static void WriteDungeon(TableSet t, Dungeon dungeon, int place)
    {
        int sort = place % 2 + 1;
        int id = ChapterId(dungeon.Chapter) * 10000 + sort;
        t.Add(
            new NewSceneDungeonListConfig
            {
                // The campaign's map keeps dungeons by this id, over all chapters.
                ID = place + 1, ChapterID = ChapterId(dungeon.Chapter), DungeonID = id, Sort = sort,
                NextDungeonID = sort == 1 ? id + 1 : 0,
                Name = $"Dungeon{place + 1}", Icon = Scene, Banner = Scene, StarBox = "0|0|0",
            },
            ChapterId(dungeon.Chapter), id);

        for (int node = 1; node <= NodesOfDungeon; node++)
        {
            int index = place * NodesOfDungeon + node - 1;
            int group = 1000 + index;
            int waves = dungeon.Waves[node - 1];
            // Who is new to combos needs three times as many bouts.
            int patience = place == 0 ? 14 : 0;
            for (int wave = 1; wave <= waves; wave++)
                WriteWave(t, dungeon, group, wave, waves, index, hasBoss: wave == waves && node == NodesOfDungeon);
            WriteNode(t, id, node, group, index == 0 ? BattleBoard.FirstFight : node == 1 ? BattleBoard.Plain : dungeon.Board,
                Power(index), maxBout: 18 + 8 * waves + patience, isSlide: waves > 1);
        }
    }

    /// <summary>A wave grows from two to five enemies; the last one of a dungeon has a troll in its middle.</summary>
    private static void WriteWave(TableSet t, Dungeon dungeon, int group, int wave, int waves, int index, bool hasBoss)
    {
        int count = hasBoss ? 3 : Math.Min(5, 2 + (index + wave) / 5);
        for (int place = 1; place <= count; place++)
        {
            bool isBoss = hasBoss && place == 2;
            MonsterKind kind = isBoss ? Troll : dungeon.Kinds[(place + wave) % dungeon.Kinds.Length];
            int element = isBoss || place % 2 == 1 ? dungeon.Element : (dungeon.Element + place + wave) % 5 + 1;
            int grade = isBoss ? 2 : kind == Wraith || index > 8 && place == 1 ? 1 : 0;
            WriteMonster(t, group, wave, layout: count, place, kind, element, grade, Strength(index),
                crowd: count * Math.Sqrt(waves) / 3);
        }
    }

    /// <param name="crowd">The more enemies there are in a wave, and waves in a fight, the less each of them can take.</param>
    private static void WriteMonster(
        TableSet t, int group, int wave, int layout, int place, MonsterKind kind, int element, int grade,
        double strength, double crowd = 1)
    {
        (double attack, double defence, double life) = kind switch
        {
            Wolf => (260, 15, 800),
            Draug => (220, 30, 1100),
            Wraith => (235, 20, 850),
            Troll => (280, 40, 2000),
            _ => (400, 60, 60000),
        };
        int id = group * 100 + wave * 10 + place;
        t.Add(
            new SceneDungeonMonsterConfig
            {
                ID = id, MonsterGroupID = group, Wave = wave, FormationID = layout, PositionSort = place,
                MonsterID = BattleMonsters.Id(kind, element), AvatarScale = grade == 2 ? 12000 : 10000, Grade = grade,
                SkillLv = 1,
                ReadyTurns = kind == Wolf ? "2|2" : place % 2 == 0 ? "3|2" : "2|3",
                Attribute = $"1;{attack * strength:0}|2;{defence * strength:0}|3;{life * strength / crowd:0}", BUFF = "0",
            },
            id);
    }

    private static void WriteNode(
        TableSet t, int dungeon, int node, int group, int board, int power, int maxBout, bool isSlide,
        string music = "mu-battle") =>
        t.Add(
            new NewSceneNodeListConfig
            {
                DungeonID = dungeon, Node = node, NextNode = node < NodesOfDungeon ? node + 1 : 0, BoutRestrict = maxBout,
                MonsterGroupID = group, SuggestFighting = power, ChessboardInitialize = board,
                SceneDistantView = Scene, SceneCloseShot = "battle-close", SceneTransition = "mist", SceneBGM = music,
                IsSlide = isSlide ? 1 : 0, OutputGroupID = "0", InevitableDrop = "0", FirstAward = $"{Coins};{power}",
                Consume = $"{Vigor};6", MyTroops = "0",
            },
            dungeon, node);

    private static void WriteTitan(TableSet t)
    {
        const int group = 3000;
        WriteMonster(t, group, wave: 1, layout: 1, place: 1, Titan, element: 2, grade: 2, strength: 1);
        WriteNode(t, TitanDungeon, node: 1, group, BattleBoard.Plain, power: 0, maxBout: 15, isSlide: false, music: "mu-titan");
    }

    /// <summary>The arena's place; its enemies are the opponent's heroes.</summary>
    private static void WriteArena(TableSet t) =>
        WriteNode(t, ArenaDungeon, node: 1, group: 0, BattleBoard.Plain, power: 0, maxBout: 99, isSlide: false);

    private static void WriteDailyCopy(TableSet t)
    {
        const int type = 1, dungeon = 501010001;
        for (int node = 1; node <= 3; node++)
        {
            int group = 4000 + node, index = 6 * node;
            for (int place = 1; place <= 3; place++)
            {
                int element = (place + node - 1) % 5 + 1;
                WriteMonster(t, group, wave: 1, layout: 3, place, Wolf, element, grade: 1, Strength(index));
            }
            t.Add(
                new DailyRaidConfig
                {
                    DungeonType = type, DungeonID = dungeon, DungeonName = "DailyCopy1", Node = node,
                    NextNode = dungeon,
                    BoutRestrict = 20, MonsterGroupID = group, SuggestFighting = Power(index),
                    ChessboardInitialize = BattleBoard.Lake,
                    SceneDistantView = Scene, SceneCloseShot = "battle-close", SceneTransition = "mist", SceneBGM = "mu-battle",
                    InevitableDrop = "0", DropIcon = $"{Coins};{Power(index)}", OutputGroupID = "0",
                    Consume = $"{Vigor};10", DungeonIcon = Scene,
                    Elements = $"{node + 1};{node + 2}",
                },
                type, dungeon, node);
        }
        const int day = 86400;
        t.Add(new DailyRaidRefreshConfig { DungeonType = type, RefreshCycle = day, ExistenceTme = day }, type);
    }

    private sealed record Dungeon(int Chapter, int Board, MonsterKind[] Kinds, int Element, int[] Waves);
}
