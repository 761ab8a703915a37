namespace VelkGame;

/// <summary>What a mission counts; the first number of its goal. What was done before it came counts, too.</summary>
public enum MissionKind
{
    /// <summary>The highest level of a type of buildings; of all without one.</summary>
    BuildingLevel = 1,

    /// <summary>Buildings of a type that stand.</summary>
    Buildings = 2,

    /// <summary>Battles of the campaign that were won, each once.</summary>
    NodesWon = 3,

    /// <summary>Finished chapters of the campaign; with a number only that one.</summary>
    ChaptersDone = 4,
    Stars = 5,
    Heroes = 6,

    /// <summary>Levels, qualities and stars that heroes gained.</summary>
    HeroLevels = 7,
    HeroQualities = 8,
    HeroStars = 9,
    SkillLevels = 10,
    SoldiersTrained = 11,
    SoldierStars = 12,
    CardsDrawn = 13,
    HeroesCalled = 14,

    /// <summary>Resources of a kind that were brought in.</summary>
    Collected = 15,
    Researched = 16,
    Traded = 17,
    SongsHeard = 18,
    ArenaFought = 19,
    ArenaWon = 20,
    InAlliance = 21,
    Helped = 22,
    TitanFought = 23,
    MissionsDone = 24,
    TrialsWon = 25,
    Draugs = 26,
    ItemsWorn = 27,

    /// <summary>Heroes in the fullest team.</summary>
    TeamSize = 28,
    PlayerLevel = 29,

    /// <summary>The best that a hero has reached.</summary>
    TopHeroLevel = 30,
    TopHeroQuality = 31,
    TopHeroStar = 32,

    /// <summary>Battles of the campaign that were won, again and again.</summary>
    BattlesWon = 33,
    Swept = 34,
    MinutesSaved = 35,
    BuildingsGrown = 36,
    SecondsPlayed = 53,
}

/// <summary>The lists that missions are in.</summary>
public enum MissionType { Daily = 1, Achievement = 2, Alliance = 3, Story = 4 }

/// <summary>How it stands with a mission.</summary>
public enum MissionStatus { Available = 1, InProgress = 2, Completed = 3, Claimed = 4 }

/// <summary>What the client and the server must see in the same way.</summary>
public static class MissionUtil
{
    /// <summary>The diamonds that end an alliance's job at once.</summary>
    public static int GetFinishPrice(AllianceTaskListConfig job, long secondsLeft) =>
        (int)MathF.Ceiling((float)job.FinishDim / job.FinishTime * secondsLeft);

    /// <summary>How much a mission asks for.</summary>
    public static int GetGoal(string value) => Math.Max(CityUtil.GetFirstIntInt(value).m_Value, 1);

    /// <summary>The chests of a day for a castle.</summary>
    public static List<EverydayTaskBoxListConfig> GetDailyChests(ConfigDataMgr config, int castle)
    {
        IEnumerable<Dictionary<int, EverydayTaskBoxListConfig>> bands = config.EverydayTaskBoxListConfigs.Value?.Values ?? [];
        Dictionary<int, EverydayTaskBoxListConfig>? fitting =
            bands.FirstOrDefault(band => band.Values.First().FortLv >= castle) ?? bands.FirstOrDefault();
        return [.. fitting?.Values.AsEnumerable() ?? []];
    }
}
