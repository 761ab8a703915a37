using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>
/// Daily trials for books, for coins and for draugs. Each is open twice a day. There are dungeons for every stage of the game: an
/// easy, a medium and a hard one that take turns.
/// </summary>
static class Trials
{
    private const int Vigor = 10, NodesPerDungeon = 5, Dungeons = 3;
    private const int HalfDay = 43200, Hour = 3600;

    /// <summary>
    /// Value of the rewards from two fights, which is what a player can win in a day. The node says how far players are in the
    /// campaign at this stage.
    /// </summary>
    private static readonly Stage[] Stages =
    [
        new(Node: 40, Coins: 9400, Books: 2000, Essences: 230, RinsePoints: 28, Stores: 7100),
        new(Node: 80, Coins: 12000, Books: 3000, Essences: 600, RinsePoints: 54, Stores: 6000),
        new(Node: 130, Coins: 20000, Books: 3800, Essences: 800, RinsePoints: 63, Stores: 7500),
        new(Node: 220, Coins: 31000, Books: 5000, Essences: 1200, RinsePoints: 72, Stores: 15000),
        new(Node: 370, Coins: 48000, Books: 8800, Essences: 1800, RinsePoints: 90, Stores: 30000),
        new(Node: 520, Coins: 70000, Books: 13000, Essences: 2600, RinsePoints: 110, Stores: 50000),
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
                for (int dungeon = 1; dungeon <= Dungeons; dungeon++)
                    for (int node = 1; node <= NodesPerDungeon; node++)
                        WriteNode(tables, type, stage, dungeon, node);
            tables.Add(
                new DailyRaidRefreshConfig
                {
                    DungeonType = type, FirstRefresh = Types[type - 1].OpeningTime, RefreshCycle = HalfDay, ExistenceTme = 6 * Hour,
                },
                type);
        }
    }

    private static void WriteNode(TableSet tables, int type, int stage, int dungeon, int node)
    {
        (Trial copy, Stage at) = (Types[type - 1], Stages[stage]);
        int first = 500000 + type * 1000 + stage * 10, id = first + dungeon, group = 100000 + (id - 500000) * 10 + node;
        // Both the nodes of a dungeon and the dungeons of a stage get harder.
        double worth = (0.55 + 0.15 * node) * (0.8 + 0.1 * dungeon), power = CampaignTables.GetPower(at.Node) * worth;
        double strength = CampaignTables.GetStrength(power, at.Node);
        int[] elements = [copy.Element, copy.Element % 5 + 1];
        for (int place = 1; place <= 3; place++)
        {
            CampaignTables.WriteMonster(
                tables, group, wave: 1, layout: 3, place, Monsters.Id(copy.Monster, elements[place % 2]),
                EnemyStats.Sturdy, grade: place == 2 ? 1 : 0, strength);
        }
        string[] gains = [.. GetRewards(type, at, worth)];
        tables.Add(
            new DailyRaidConfig
            {
                DungeonType = type, DungeonID = id, DungeonName = $"DailyCopy{type}", Node = node,
                NextNode = first + dungeon % Dungeons + 1,
                BoutRestrict = 30, MonsterGroupID = group, SuggestFighting = (int)(power / 50) * 50,
                ChessboardInitialize = new[] { FightBoards.Plain, FightBoards.Lake, FightBoards.Ice }[dungeon - 1],
                SceneDistantView = copy.Place + "-distant", SceneCloseShot = copy.Place + "-close",
                SceneTransition = CampaignTables.GetWeather(copy.Place),
                SceneBGM = "mu-battle-deep",
                InevitableDrop = Cell.List(gains.Append(Cell.Amount(CURRENCY_TYPE_EXP, Vigor))),
                DropIcon = Cell.List(gains.Take(3)),
                OutputGroupID = "0", Consume = Cell.Amount(CURRENCY_TYPE_VIGOR, Vigor), DungeonIcon = copy.Picture,
                Elements = string.Join('|', elements),
            },
            type, id, node);
    }

    private static IEnumerable<string> GetRewards(int type, Stage at, double worth)
    {
        const int book = 1102, essence = 1112, bookSize = 500, essenceSize = 250;
        yield return type switch
        {
            1 => Cell.Pair(book, GetShare(at.Books / (double)bookSize)),
            2 => Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Round(GetShare(at.Coins))),
            _ => Cell.Pair(essence, GetShare(at.Essences / (double)essenceSize)),
        };
        if (type == 3) yield return Cell.Amount(CURRENCY_TYPE_RINSE_POINTS, GetShare(at.RinsePoints));
        yield return Cell.Amount(type == 2 ? CURRENCY_TYPE_ORE : CURRENCY_TYPE_FOOD, Cell.Round(GetShare(at.Stores / 2.0)));

        int GetShare(double ofDay) => (int)Math.Max(Math.Round(ofDay / 2 * worth), 1);
    }

    private sealed record Stage(int Node, int Coins, int Books, int Essences, int RinsePoints, int Stores);

    /// <param name="OpeningTime">Time of day when it opens first, in seconds.</param>
    private sealed record Trial(string Picture, string Place, int Element, MonsterKind Monster, int OpeningTime);
}
