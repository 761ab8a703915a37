using static VelkGame.MissionKind;

namespace VelkGame.Content;

static class MissionTables
{
    private const int Diamonds = 1, Coins = 2, Food = 5, Ore = 7, AllianceCoins = 13, ItemToken = 1001, SoldierToken = 1002;
    private const int HeroToken = 1003, SweepTicket = 1007, HeroBook = 1102, VigorDrink = 1121, Hourglass = 1200;
    private const int Castle = (int)EMBuildingType.MainCastle;

    /// <summary>
    /// Daily missions: what they count, the goal, the score for reaching it, a link to the right place in the game, and the
    /// castle level that unlocks the mission.
    /// </summary>
    private static readonly (MissionKind Kind, int Subject, int Goal, int Score, string Link, int Castle)[] Daily =
    [
        (BattlesWon, 0, 5, 15, "2", 1),
        (Collected, Food, 2000, 10, "20;11", 1),
        (Collected, Ore, 2000, 10, "20;13", 1),
        (HeroLevels, 0, 3, 10, "8", 1),
        (CardsDrawn, 0, 1, 10, "11", 1),
        (BuildingsGrown, 0, 1, 15, "21;0", 1),
        (SkillLevels, 0, 3, 10, "8", 1),
        (SoldiersTrained, 0, 3, 10, "20;8", 1),
        (MinutesSaved, 0, 30, 5, "21;1", 1),
        (Swept, 0, 5, 10, "2", 2),
        (SongsHeard, 0, 1, 10, "20;4", 3),
        (Researched, 0, 1, 10, "20;9", 3),
        (TrialsWon, 0, 1, 15, "26", 1),
        (ArenaFought, 0, 3, 15, "3", 5),
        (Helped, 0, 5, 10, "20;6", 6),
    ];

    /// <summary>Scores that unlock the eight daily mission chests.</summary>
    private static readonly int[] ChestScores = [10, 20, 35, 50, 65, 80, 100, 120];

    /// <summary>Combined contents of the eight daily mission chests, by castle level.</summary>
    private static readonly ChestContent[] ChestContents =
    [
        new(1, 6000, 12_000, 2, 20, 5), new(4, 6100, 12_000, 3, 20, 10), new(9, 7800, 10_000, 4, 35, 12),
        new(12, 13_000, 12_000, 5, 45, 9), new(16, 20_000, 25_000, 6, 55, 6), new(20, 31_000, 50_000, 11, 70, 5),
    ];

    /// <summary>
    /// Deeds, which are long-term missions: what they count, a series of increasing goals, a picture, and a link to where the
    /// player can reach the goals.
    /// </summary>
    private static readonly (MissionKind Kind, int Subject, int[] Goals, string Picture, string Link)[] Deeds =
    [
        (NodesWon, 0, [10, 25, 50, 100, 200, 350, 500], "icon-sword", "2"),
        (Stars, 0, [30, 75, 150, 300, 600, 1000, 1500], "icon-star", "2"),
        (ChaptersDone, 0, [1, 2, 4, 6, 8, 10], "icon-map", "2"),
        (BuildingLevel, Castle, [3, 5, 8, 10, 13, 16, 20], "castle-5", "21;1"),
        (BuildingsGrown, 0, [10, 25, 50, 100, 200], "icon-hammer", "21;0"),
        (Heroes, 0, [5, 8, 11, 14, 17, 20], "icon-heroes", "8"),
        (HeroLevels, 0, [20, 50, 100, 200, 400, 700], "icon-up", "8"),
        (HeroQualities, 0, [3, 8, 15, 30, 60, 100], "icon-armour", "8"),
        (HeroStars, 0, [2, 5, 10, 20, 40, 70], "stars-eagle", "8"),
        (SkillLevels, 0, [20, 50, 100, 200, 400, 700], "icon-scroll", "8"),
        (ItemsWorn, 0, [12, 40, 100, 200, 400], "icon-boots", "8"),
        (Draugs, 0, [3, 10, 25, 50, 80], "icon-skull", "8"),
        (SoldiersTrained, 0, [20, 50, 100, 250, 500, 1000], "icon-soldiers", "20;8"),
        (SoldierStars, 0, [2, 5, 10, 20, 40], "icon-shield", "9"),
        (CardsDrawn, 0, [10, 30, 75, 150, 300, 600], "icon-draw", "11"),
        (HeroesCalled, 0, [5, 15, 40, 80, 150], "hero-camp", "20;7"),
        (Collected, Food, [20_000, 100_000, 500_000, 2_000_000, 8_000_000], "food-large", "20;11"),
        (Collected, Ore, [20_000, 100_000, 500_000, 2_000_000, 8_000_000], "ore-large", "20;13"),
        (Researched, 0, [10, 25, 50, 100, 200], "academy", "20;9"),
        (Traded, 0, [5000, 25_000, 100_000, 400_000, 1_500_000], "market", "20;3"),
        (SongsHeard, 0, [5, 15, 40, 80, 150], "skald-stage", "20;4"),
        (ArenaWon, 0, [5, 20, 50, 100, 200, 400], "icon-arena", "3"),
        (Helped, 0, [20, 60, 150, 400, 1000], "icon-help", "20;6"),
        (TitanFought, 0, [5, 15, 40, 80, 150], "icon-titan", "14"),
        (TrialsWon, 0, [5, 20, 50, 100, 200], "icon-trials", "26"),
        (MissionsDone, 0, [20, 60, 150, 400, 800], "icon-missions", "25;0"),
    ];

    private static readonly int[] DiamondsPerGoal = [5, 10, 15, 20, 30, 50, 80];

    /// <summary>
    /// For deeds about one type of job, such as research: the smallest speed-up item for this job. Later goals of the deed are
    /// rewarded with larger ones.
    /// </summary>
    private static readonly Dictionary<MissionKind, int> MatchingSpeedUps = new()
    {
        [BuildingsGrown] = Goods.BuilderMinutes, [HeroesCalled] = Goods.HeroMinutes,
        [SoldiersTrained] = Goods.SoldierMinutes, [Researched] = Goods.ScholarMinutes,
    };

    /// <summary>Alliance missions, grouped by their length in hours. There's one mission for each picture.</summary>
    private static readonly (int Hours, string[] Pictures)[] AllianceMissions =
    [
        (1, ["rowboat", "barrel", "food-small"]), (2, ["logs", "icon-shield", "longship"]),
        (4, ["cart", "icon-map", "skald-stage"]), (8, ["beacon", "iceberg", "food-large"]), (12, ["road-torch", "icon-titan"]),
    ];

    public static void Write(TableSet tables)
    {
        WriteDailyMissions(tables);
        WriteDailyChests(tables);
        for (int deed = 1; deed <= Deeds.Length; deed++) WriteDeed(tables, deed);
        WriteAllianceMissions(tables);
        StoryTables.Write(tables);
    }

    private static void WriteDailyMissions(TableSet tables)
    {
        for (int id = 1; id <= Daily.Length; id++)
        {
            (MissionKind kind, int subject, int goal, int score, string link, int castle) = Daily[id - 1];
            string text = GetTextKey(kind, subject);
            tables.Add(
                new EverydayTaskListConfig
                {
                    ID = id,
                    TaskID = id,
                    Name = $"{text}Name",
                    Describe = text,
                    Value = Cell.Numbers((int)kind, goal, subject),
                    Integral = score,
                    Trace = link,
                    Icon = GetMissionPicture(kind, subject),
                    PlayerLevel = kind == TrialsWon ? TrialStatus.UnlockLevel : 0,
                    BuildingLevel = Cell.Pair(Castle, castle),
                    Award = "",
                },
                id);
        }
    }

    private static void WriteDailyChests(TableSet tables)
    {
        string[] pictures = ["wood", "wood", "wood", "silver", "silver", "silver", "gold", "gold"];
        foreach (ChestContent content in ChestContents)
        {
            string[] awards = GetChestContents(content);
            int previousScore = 0;
            for (int i = 0; i < ChestScores.Length; i++)
            {
                int id = 100 * content.Castle + i;
                int pointsForChest = ChestScores[i] - previousScore;
                tables.Add(
                    new EverydayTaskBoxListConfig
                    {
                        ID = id,
                        FortLv = content.Castle,
                        Integral = ChestScores[i],
                        // The part of the chest's section of the progress bar that a single point fills.
                        UnitPlan = 1f / pointsForChest,
                        Icon = $"chest-{pictures[i]}",
                        Icon1 = $"chest-{pictures[i]}-open",
                        Name = "MissionsChest",
                        Award = awards[i],
                    },
                    content.Castle, id);
                previousScore = ChestScores[i];
            }
        }
    }

    /// <summary>Distributes the contents among the eight daily mission chests.</summary>
    private static string[] GetChestContents(ChestContent content)
    {
        const int minutesPerHourglass = 5;
        // Three of the chests contain coins, and two contain food and ore.
        string coins = Cell.Pair(Coins, content.Coins / 3);
        string food = Cell.Pair(Food, content.Resources / 2);
        string ore = Cell.Pair(Ore, content.Resources / 2);
        string diamonds = Cell.Pair(Diamonds, 10);
        return
        [
            Cell.List(food, ore),
            Cell.List(coins, Cell.Pair(ItemToken, 1)),
            Cell.List(Cell.Pair(VigorDrink, 1), Cell.Pair(HeroBook, content.Books)),
            Cell.List(diamonds, Cell.Pair(SweepTicket, content.Tickets)),
            Cell.List(coins, Cell.Pair(Hourglass, content.Minutes / minutesPerHourglass)),
            Cell.List(diamonds, Cell.Pair(SoldierToken, 1)),
            Cell.List(coins, food, ore),
            Cell.List(diamonds, Cell.Pair(ProgressionRules.UniversalFragment, 1)),
        ];
    }

    private static void WriteDeed(TableSet tables, int deed)
    {
        (MissionKind kind, int subject, int[] goals, string picture, string link) = Deeds[deed - 1];
        string text = GetTextKey(kind, subject);
        for (int i = 0; i < goals.Length; i++)
        {
            // For example, the goals of the third deed have the IDs 300, 301, 302 and so on.
            int id = 100 * deed + i;
            bool isLast = i == goals.Length - 1;
            tables.Add(
                new GloryTaskSubListConfig
                {
                    ID = id,
                    TaskGroupID = deed,
                    TaskID = id,
                    Sort = i + 1,
                    NextTaskID = isLast ? 0 : id + 1,
                    Title = $"{text}Name",
                    Describe = text,
                    Value = Cell.Numbers((int)kind, goals[i], subject),
                    Icon = picture,
                    Trace = link,
                    BuildingLevel = "0",
                    Award = Cell.List(Cell.Pair(Diamonds, DiamondsPerGoal[i]), GetDeedReward(kind, i, isLast)),
                },
                deed, id);
        }
    }

    /// <summary>Returns what players get for reaching a deed's goal, in addition to diamonds.</summary>
    private static string GetDeedReward(MissionKind kind, int goalIndex, bool isLast)
    {
        // 1000 coins for the first goal, 4000 for the second, 9000 for the third, and so on.
        int goalNumber = goalIndex + 1;
        string coins = Cell.Pair(Coins, 1000 * goalNumber * goalNumber);
        if (isLast) return Cell.List(coins, Cell.Pair(HeroToken, 1));

        // Larger speed-up items have the IDs after the smallest one.
        bool isLateGoal = goalIndex >= 3;
        if (isLateGoal && MatchingSpeedUps.TryGetValue(kind, out int smallestItem)) return Cell.Pair(smallestItem + goalIndex, 1);

        return Cell.List(coins, Cell.Pair(Hourglass, goalNumber));
    }

    /// <summary>
    /// Writes the alliance missions. Their rewards grow with the square root of their length, so that short missions suit active
    /// players, and long ones suit those who rarely play.
    /// </summary>
    private static void WriteAllianceMissions(TableSet tables)
    {
        const int secondsPerHour = 3600;
        // Finishing a mission instantly costs about as much as its reward is worth.
        const int diamondsPerHour = 4;
        int id = 0;
        for (int star = 1; star <= AllianceMissions.Length; star++)
        {
            (int hours, string[] pictures) = AllianceMissions[star - 1];
            // For example, a mission of four hours gives twice as many coins as a mission of one hour.
            double factor = Math.Sqrt(hours);
            // One to three hourglasses for the short missions, and one or two fragments for the long ones.
            string item = star <= 3 ? Cell.Pair(Hourglass, star) : Cell.Pair(ProgressionRules.UniversalFragment, star - 3);
            string reward = Cell.List(
                Cell.Pair(AllianceCoins, (int)(12 * factor)), Cell.Pair(Coins, Cell.Round(600 * factor)), item);
            foreach (string picture in pictures)
            {
                id++;
                tables.Add(
                    new AllianceTaskListConfig
                    {
                        ID = id,
                        TaskID = id,
                        Name = $"AllianceJob{id}",
                        Icon = picture,
                        Star = star,
                        // Long missions are offered less often.
                        Weight = 12 - 2 * star,
                        FinishTime = hours * secondsPerHour,
                        FinishDim = hours * diamondsPerHour,
                        BuildingLevel = "0",
                        Award = reward,
                    },
                    id);
            }
        }
    }

    private static string GetTextKey(MissionKind kind, int subject) =>
        subject > 0 ? $"Mission{kind}{subject}" : $"Mission{kind}";

    /// <summary>
    /// Returns the picture of a daily mission. Most missions share it with the deed that counts the same thing.
    /// </summary>
    private static string GetMissionPicture(MissionKind kind, int subject) => kind switch
    {
        BattlesWon => "icon-sword",
        Swept => "ticket-sweep",
        MinutesSaved => "hourglass-any",
        ArenaFought => "icon-arena",
        _ => Deeds.First(deed => deed.Kind == kind && deed.Subject == subject).Picture,
    };

    /// <param name="Castle">Highest castle level at which the chests have this content.</param>
    private sealed record ChestContent(int Castle, int Coins, int Resources, int Books, int Minutes, int Tickets);
}
