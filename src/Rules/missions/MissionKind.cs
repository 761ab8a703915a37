namespace VelkGame;

/// <summary>
/// What the player has to do or reach to complete a mission. Anything that was done before the mission became available counts,
/// too. Don't rename the values, because saved games contain their names.
/// </summary>
public enum MissionKind
{
    /// <summary>Highest level of any building, or of any building of a certain type.</summary>
    BuildingLevel = 1,

    /// <summary>Number of buildings of a certain type.</summary>
    Buildings = 2,

    /// <summary>Number of different nodes that the player has won in the campaign.</summary>
    NodesWon = 3,

    /// <summary>Number of completed chapters. If the mission is about a certain chapter, only that chapter counts.</summary>
    ChaptersDone = 4,
    Stars = 5,
    Heroes = 6,

    /// <summary>Total number of levels that the player's heroes have gained.</summary>
    HeroLevels = 7,
    HeroQualities = 8,
    HeroStars = 9,
    SkillLevels = 10,
    SoldiersTrained = 11,
    SoldierStars = 12,
    CardsDrawn = 13,
    HeroesCalled = 14,

    /// <summary>Total amount of a certain resource that the player has collected.</summary>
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

    /// <summary>Number of heroes in the largest team.</summary>
    TeamSize = 28,
    PlayerLevel = 29,

    /// <summary>Highest level of any hero.</summary>
    TopHeroLevel = 30,
    TopHeroQuality = 31,
    TopHeroStar = 32,

    /// <summary>Number of victories in the campaign, including repeated victories at the same node.</summary>
    BattlesWon = 33,
    Swept = 34,
    MinutesSaved = 35,
    BuildingsGrown = 36,
    SecondsPlayed = 53,
}

/// <summary>The list that a mission belongs to.</summary>
public enum MissionType { Daily = 1, Achievement = 2, Alliance = 3, Story = 4 }

/// <summary>Status of a mission.</summary>
public enum MissionStatus { Available = 1, InProgress = 2, Completed = 3, Claimed = 4 }

/// <summary>Mission calculations shared by client and server.</summary>
public static class MissionUtil
{
    /// <summary>Returns the price in diamonds for finishing an alliance mission instantly.</summary>
    public static int GetFinishPrice(AllianceTaskListConfig mission, long secondsLeft) =>
        (int)MathF.Ceiling((float)mission.FinishDim / mission.FinishTime * secondsLeft);

    /// <summary>Returns the number that the player has to reach to complete a mission.</summary>
    public static int GetGoal(string value) => Math.Max(CityUtil.GetFirstIntInt(value).m_Value, 1);

    /// <summary>Returns the daily reward chests for a castle level.</summary>
    public static List<EverydayTaskBoxListConfig> GetDailyChests(ConfigDataMgr config, int castleLevel)
    {
        // Each group of chests is for castles up to a certain level.
        IEnumerable<Dictionary<int, EverydayTaskBoxListConfig>> groups = config.EverydayTaskBoxListConfigs.Value?.Values ?? [];
        Dictionary<int, EverydayTaskBoxListConfig>? chests =
            groups.FirstOrDefault(group => group.Values.First().FortLv >= castleLevel) ?? groups.FirstOrDefault();
        return chests == null ? [] : [.. chests.Values];
    }
}
