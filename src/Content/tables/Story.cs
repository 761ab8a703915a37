/*
 * Builds the chapters of the story and their tasks from the list in Saga. Write goes through the
 * chapters in order, looks up the rewards for each with GetPhase, adds a row for the chapter and
 * then has WriteTask add one for each of its tasks. Chapter numbers start at 1 and come from the
 * position in Saga; they also determine IDs, text keys and rewards. Saga and Phases therefore have
 * to be changed together.
 */
using static VelkGame.MissionKind;

namespace VelkGame.Content;

/// <summary>Story missions, which introduce new players to every feature in the order in which features are unlocked.</summary>
static class StoryTables
{
    /// <summary>
    /// Item IDs for the rewards, each of which is combined with an amount by Cell.Pair.
    /// </summary>
    private const int Diamonds = 1, Coins = 2, Food = 5, Ore = 7, HeroToken = 1003, Hourglass = 1200;

    /// <summary>A task in a story chapter.</summary>
    /// <param name="Subject">
    /// The type of building, the resource or the campaign chapter that the task is about; 0 for all.
    /// </param>
    /// <param name="Link">Link to where the player can complete the task.</param>
    private sealed record Task(MissionKind Kind, int Goal, int Subject, string Link);

    /// <summary>
    /// The medal is written as Banner1 and the picture as Banner2. Tasks must not be empty, because
    /// Write divides the chapter's diamonds by their number.
    /// </summary>
    private sealed record Chapter(string Picture, string Medal, Task[] Tasks);

    /// <summary>
    /// Rewards for completing a story chapter. Longer chapters give more. Each entry applies to the given number of consecutive
    /// chapters.
    /// </summary>
    private static readonly (int Chapters, int Coins, int Resources, int Diamonds)[] Phases =
        [(3, 1900, 8700, 13), (2, 2000, 10_000, 11), (6, 5000, 18_000, 19), (3, 17_000, 44_000, 38), (2, 39_000, 135_000, 57)];

    /// <summary>
    /// Moving a chapter changes its ID, its text keys and its rewards, as well as those of the
    /// chapters it passes. Pictures may repeat, as "SagaLanding" does, since no key is made from
    /// them. For Buildings and BuildingLevel, the building type appears both as the subject and at
    /// the end of the link, so change both at once.
    /// </summary>
    private static readonly Chapter[] Saga =
    [
        new("SagaLanding", "longship",
        [
            new(Buildings, 1, 11, "22;11"),
            new(BattlesWon, 2, 0, "2"),
            new(HeroLevels, 3, 0, "8"),
            new(BuildingLevel, 2, 1, "21;1"),
        ]),
        new("SagaHall", "icon-home",
        [
            new(Buildings, 1, 14, "22;14"),
            new(BuildingLevel, 2, 10, "21;10"),
            new(CardsDrawn, 3, 0, "11"),
            new(Heroes, 5, 0, "8"),
        ]),
        new("SagaGate", "iceberg",
        [
            new(BuildingLevel, 3, 1, "21;1"),
            new(SoldiersTrained, 5, 0, "20;8"),
            new(TeamSize, 5, 0, "8"),
            new(ChaptersDone, 1, 1, "17;20101"),
        ]),
        new("SagaHarvest", "farmland",
        [
            new(Buildings, 2, 11, "22;11"),
            new(Collected, 5000, 5, "20;11"),
            new(SongsHeard, 1, 0, "20;4"),
            new(MissionsDone, 5, 0, "19;0"),
        ]),
        new("SagaWolves", "icon-sword",
        [
            new(SkillLevels, 5, 0, "8"),
            new(Stars, 30, 0, "2"),
            new(HeroesCalled, 3, 0, "20;7"),
            new(HeroLevels, 20, 0, "8"),
        ]),
        new("SagaCamp", "soldier-camp",
        [
            new(BuildingLevel, 4, 1, "21;1"),
            new(BuildingLevel, 3, 8, "21;8"),
            new(SoldiersTrained, 20, 0, "20;8"),
            new(ItemsWorn, 12, 0, "8"),
        ]),
        new("SagaMine", "icon-ore",
        [
            new(Buildings, 1, 13, "22;13"),
            new(Collected, 10000, 7, "20;13"),
            new(Researched, 5, 0, "20;9"),
            new(Traded, 1000, 0, "20;3"),
        ]),
        new("SagaWheel", "icon-draw",
        [
            new(CardsDrawn, 20, 0, "11"),
            new(Heroes, 8, 0, "8"),
            new(HeroStars, 1, 0, "8"),
        ]),
        new("SagaArena", "icon-arena",
        [
            new(BuildingLevel, 5, 1, "21;1"),
            new(ArenaFought, 5, 0, "3"),
            new(ArenaWon, 2, 0, "3"),
        ]),
        new("SagaFeast", "barrel",
        [
            new(BuildingLevel, 6, 1, "21;1"),
            new(InAlliance, 1, 0, "14"),
            new(Helped, 10, 0, "20;6"),
        ]),
        new("SagaTroll", "anvil",
        [
            new(HeroQualities, 3, 0, "8"),
            new(ItemsWorn, 40, 0, "8"),
            new(ChaptersDone, 1, 3, "17"),
            new(SoldierStars, 3, 0, "9"),
        ]),
        new("SagaBarrow", "icon-skull",
        [
            new(Draugs, 5, 0, "8"),
            new(ChaptersDone, 1, 4, "17"),
            new(SkillLevels, 60, 0, "8"),
        ]),
        new("SagaSerpent", "icon-drop",
        [
            new(TrialsWon, 15, 0, "26"),
            new(ChaptersDone, 1, 6, "17"),
            new(Stars, 300, 0, "2"),
            new(BuildingLevel, 8, 1, "21;1"),
        ]),
        new("SagaTitan", "icon-titan",
        [
            new(TitanFought, 10, 0, "14"),
            new(Helped, 100, 0, "20;6"),
            new(HeroStars, 10, 0, "8"),
        ]),
        new("SagaCrown", "icon-key",
        [
            new(BuildingLevel, 10, 1, "21;1"),
            new(Heroes, 15, 0, "8"),
            new(Researched, 60, 0, "20;9"),
            new(HeroQualities, 15, 0, "8"),
        ]),
        new("SagaLanding", "icon-food",
        [
            new(ChaptersDone, 1, 10, "17"),
            new(ArenaWon, 100, 0, "3"),
            new(MissionsDone, 300, 0, "19;0"),
            new(BuildingLevel, 15, 1, "21;1"),
        ]),
    ];

    public static void Write(TableSet tables)
    {
        for (int number = 1; number <= Saga.Length; number++)
        {
            Chapter chapter = Saga[number - 1];
            (int _, int coins, int resources, int diamonds) = GetPhase(number);
            // Chapters alternate between two special rewards: odd ones give a hero token, and even
            // ones give hourglasses.
            bool givesHeroToken = number % 2 == 1;
            // The integer division adds an hourglass for every three chapters, so chapter 2 gives
            // 2, chapter 4 gives 3 and chapter 16 gives 7. The result is unused for odd chapters.
            int hourglasses = 2 + number / 3;
            string specialReward = givesHeroToken ? Cell.Pair(HeroToken, 1) : Cell.Pair(Hourglass, hourglasses);
            // Each chapter leads to the next one. Math.Min makes the last chapter name itself as
            // its successor, so that NextGroupID never refers to a missing row. The phase's
            // resources are given twice, once as food and once as ore.
            tables.Add(
                new StageTaskGroupListConfig
                {
                    ID = number,
                    GroupID = number,
                    Sort = number,
                    NextGroupID = Math.Min(number + 1, Saga.Length),
                    Title = $"Saga{number}Part",
                    Name = $"Saga{number}Name",
                    Describe = $"Saga{number}Text",
                    Banner1 = chapter.Medal,
                    Banner2 = chapter.Picture,
                    Award = Cell.List(
                        specialReward, Cell.Pair(Coins, coins), Cell.Pair(Food, resources), Cell.Pair(Ore, resources)),
                    IsHint = 1,
                },
                number);

            // The tasks share the chapter's diamonds, but each gives at least three.
            int diamondsPerTask = Math.Max(diamonds / chapter.Tasks.Length, 3);
            // The division drops any remainder, and the minimum can raise the total. Chapter 1 has
            // 13 diamonds for four tasks, so each gives 3, or 12 in all. Chapter 4 has 11 for four
            // tasks, which would be 2 each, but the minimum makes it 3, and again 12 in all.
            for (int i = 1; i <= chapter.Tasks.Length; i++) WriteTask(tables, number, i, chapter.Tasks[i - 1], diamondsPerTask);
        }
    }

    /// <summary>
    /// Writes one task, whose number starts at 1 within its chapter. A chapter can have up to 99
    /// tasks before its IDs run into those of the next chapter.
    /// </summary>
    private static void WriteTask(TableSet tables, int chapter, int number, Task task, int diamonds)
    {
        // For example, the second task of chapter 3 has the ID 302.
        int id = 100 * chapter + number;
        // The GroupID links the task to its chapter's row. The text key uses the chapter and the
        // task number separately, so task 302 is described by "Saga3Task2".
        tables.Add(
            new StageTaskSubListConfig
            {
                ID = id,
                GroupID = chapter,
                TaskID = id,
                Describe = $"Saga{chapter}Task{number}",
                Value = Cell.Numbers((int)task.Kind, task.Goal, task.Subject),
                Trace = task.Link,
                BuildingLevel = "0",
                Award = Cell.Pair(Diamonds, diamonds),
            },
            chapter, id);
    }

    /// <summary>
    /// Returns the phase of the saga that a chapter belongs to. The first phase has three chapters, for example, so chapter 4
    /// belongs to the second phase.
    /// </summary>
    private static (int Chapters, int Coins, int Resources, int Diamonds) GetPhase(int chapter)
    {
        // Number of the last chapter in the phases seen so far.
        int lastChapter = 0;
        foreach (var phase in Phases)
        {
            // Chapter 7, for example, is compared with 3, 5 and 11, and so gets the third phase.
            // The first match has to win, because later sums are larger still.
            lastChapter += phase.Chapters;
            if (chapter <= lastChapter) return phase;
        }
        // Reached if the chapter lies beyond the last phase. The phases cover 16 chapters, exactly
        // as many as Saga has, so an additional chapter stops the writing here until Phases covers
        // it too.
        throw new ArgumentOutOfRangeException(nameof(chapter));
    }
}
