using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>
/// Daily trials, in which players win books, coins or materials for draugs. Each trial is open twice a day. For every stage of
/// the game, it has three dungeons that take turns: an easy, a medium and a hard one.
/// </summary>
static class Trials
{
    private const int Vigor = 4, NodesPerDungeon = 5, Dungeons = 3;
    private const int HalfDay = 43200, Hour = 3600;
    private const int FirstDungeon = 500000, FirstMonsterGroup = 100000;

    /// <summary>
    /// Stages of the game: the number of campaign nodes that players have completed by then, and the rewards for two fights in
    /// each trial. That's one per opening, although players can win all five nodes each time if they have enough vigor.
    /// </summary>
    private static readonly Stage[] Stages =
    [
        new(Node: 40, Coins: 9400, Books: 2000, Essences: 230, RinsePoints: 28, Resources: 7100),
        new(Node: 80, Coins: 12000, Books: 3000, Essences: 600, RinsePoints: 54, Resources: 6000),
        new(Node: 130, Coins: 20000, Books: 3800, Essences: 800, RinsePoints: 63, Resources: 7500),
        new(Node: 220, Coins: 31000, Books: 5000, Essences: 1200, RinsePoints: 72, Resources: 15000),
        new(Node: 370, Coins: 48000, Books: 8800, Essences: 1800, RinsePoints: 90, Resources: 30000),
        new(Node: 520, Coins: 70000, Books: 13000, Essences: 2600, RinsePoints: 110, Resources: 50000),
    ];

    private static readonly Trial[] Types =
    [
        new("book-hero-2", "battle-hall", Element: 2, MonsterKind.Wraith, OpeningTime: 7 * Hour),
        new("icon-coin", "battle-mine", Element: 4, MonsterKind.Golem, OpeningTime: 9 * Hour),
        new("icon-skull", "battle-bog", Element: 3, MonsterKind.Draug, OpeningTime: 11 * Hour),
    ];

    public static void Write(TableSet tables)
    {
        for (int type = 1; type <= Types.Length; type++)
        {
            for (int stage = 0; stage < Stages.Length; stage++)
            {
                for (int dungeon = 1; dungeon <= Dungeons; dungeon++) WriteDungeon(tables, type, stage, dungeon);
            }
            tables.Add(
                new DailyRaidRefreshConfig
                {
                    DungeonType = type,
                    FirstRefresh = Types[type - 1].OpeningTime,
                    RefreshCycle = HalfDay,
                    ExistenceTme = 6 * Hour,
                },
                type);
        }
    }

    private static void WriteDungeon(TableSet tables, int type, int stage, int dungeon)
    {
        // The last digit of the ID is the dungeon's number. After the last dungeon of a stage, the first one follows again.
        int stageId = FirstDungeon + type * 1000 + stage * 10;
        int nextDungeon = dungeon == Dungeons ? 1 : dungeon + 1;

        // The three dungeons of a stage have a difficulty of 90%, 100% and 110%.
        double dungeonFactor = 0.8 + 0.1 * dungeon;
        for (int node = 1; node <= NodesPerDungeon; node++)
        {
            // From 70% at the first node to 130% at the last.
            double nodeFactor = 0.55 + 0.15 * node;
            WriteNode(
                tables, type, Stages[stage], dungeon, dungeonId: stageId + dungeon, nextDungeonId: stageId + nextDungeon, node,
                factor: nodeFactor * dungeonFactor);
        }
    }

    /// <param name="factor">Multiplies the difficulty and the rewards.</param>
    private static void WriteNode(
        TableSet tables, int type, Stage stage, int dungeon, int dungeonId, int nextDungeonId, int node, double factor)
    {
        Trial trial = Types[type - 1];
        int[] elements = [trial.Element, trial.Element % Elements.Count + 1];
        int group = FirstMonsterGroup + (dungeonId - FirstDungeon) * 10 + node;
        double power = CampaignTables.GetPower(stage.Node) * factor;
        WriteMonsters(tables, group, trial.Monster, elements, CampaignTables.GetStrength(power, stage.Node));

        int[] boards = [FightBoards.Plain, FightBoards.Lake, FightBoards.Ice];
        string[] rewards = [.. GetRewards(type, stage, factor)];
        tables.Add(
            new DailyRaidConfig
            {
                DungeonType = type,
                DungeonID = dungeonId,
                DungeonName = $"DailyCopy{type}",
                Node = node,
                NextNode = nextDungeonId,
                BoutRestrict = 30,
                MonsterGroupID = group,
                SuggestFighting = (int)(power / 50) * 50,
                ChessboardInitialize = boards[dungeon - 1],
                SceneDistantView = trial.Place + "-distant",
                SceneCloseShot = trial.Place + "-close",
                SceneTransition = CampaignTables.GetWeatherEffect(trial.Place),
                SceneBGM = "mu-battle-deep",
                InevitableDrop = Cell.List(rewards.Append(Cell.Amount(CURRENCY_TYPE_EXP, Vigor))),
                DropIcon = Cell.List(rewards.Take(3)),
                OutputGroupID = "0",
                Consume = Cell.Amount(CURRENCY_TYPE_VIGOR, Vigor),
                DungeonIcon = trial.Picture,
                Elements = string.Join('|', elements),
            },
            type, dungeonId, node);
    }

    /// <summary>Writes three monsters. The leader in the middle has the first element, and the others have the second.</summary>
    private static void WriteMonsters(TableSet tables, int group, MonsterKind kind, int[] elements, double strength)
    {
        for (int place = 1; place <= 3; place++)
        {
            bool isLeader = place == 2;
            int monster = Monsters.GetId(kind, isLeader ? elements[0] : elements[1]);
            CampaignTables.WriteEnemy(
                tables, group, wave: 1, layout: 3, place, monster, EnemyStats.Sturdy, grade: isLeader ? 1 : 0, strength);
        }
    }

    private static IEnumerable<string> GetRewards(int type, Stage stage, double factor)
    {
        const int books = 1, coins = 2, draugs = 3;
        const int book = 1102, expPerBook = 500, essence = 1112, expPerEssence = 250;
        switch (type)
        {
            case books:
                yield return Cell.Pair(book, GetShare(stage.Books / (double)expPerBook));
                break;
            case coins:
                yield return Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Round(GetShare(stage.Coins)));
                break;
            case draugs:
                yield return Cell.Pair(essence, GetShare(stage.Essences / (double)expPerEssence));
                yield return Cell.Amount(CURRENCY_TYPE_RINSE_POINTS, GetShare(stage.RinsePoints));
                break;
        }

        CURRENCY_TYPE resource = type == coins ? CURRENCY_TYPE_ORE : CURRENCY_TYPE_FOOD;
        double resourcesPerTrial = stage.Resources / 2.0;
        yield return Cell.Amount(resource, Cell.Round(GetShare(resourcesPerTrial)));

        // Returns the share of a single fight, which is at least 1.
        int GetShare(double dailyValue)
        {
            const int fightsPerDay = 2;
            return (int)Math.Max(Math.Round(dailyValue / fightsPerDay * factor), 1);
        }
    }

    private sealed record Stage(int Node, int Coins, int Books, int Essences, int RinsePoints, int Resources);

    /// <param name="OpeningTime">Time of day when the trial first opens, in seconds after midnight.</param>
    private sealed record Trial(string Picture, string Place, int Element, MonsterKind Monster, int OpeningTime);
}
