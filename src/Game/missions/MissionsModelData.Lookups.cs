using Common;
using MainUI;
using static VelkGame.MissionStatus;

namespace VelkGame;

// What the screens need to know about missions: their status, texts and order.
public sealed partial class MissionsModelData
{
    private const int MaxChestCount = 8;

    private static readonly MissionStatus[] achievementOrder = [Completed, InProgress, Available, Claimed];

    /// <summary>Texts for required building levels, in the order of <see cref="EMBuildingType"/>.</summary>
    private static readonly string[] buildingLevelTexts =
    [
        Texts.CastleLevelN, Texts.WorkshopLevelN, Texts.MarketLevelN, Texts.SkaldStageLevelN, Texts.ArenaLevelN,
        Texts.AllianceHallLevelN, Texts.HeroCampLevelN, Texts.SoldierCampLevelN, Texts.AcademyLevelN, Texts.WarehouseLevelN,
        Texts.FarmLevelN, Texts.SawmillLevelN, Texts.MineLevelN, Texts.HouseLevelN,
    ];

    /// <summary>The daily chests for the player's castle level.</summary>
    private static List<EverydayTaskBoxListConfig> DailyChests =>
        MissionUtil.GetDailyChests(Config, Player.cityData.m_MainCastleData?.m_Level ?? 1);

    public EverydayTaskBoxListConfig? GetBoxCfgByIndex(int index) => DailyChests.ElementAtOrDefault(index);

    /// <summary>Returns the number of chests that the score has unlocked.</summary>
    public int GetDailyMissionsBoxStage() => DailyChests.Count(chest => chest.Integral <= Score);

    /// <summary>
    /// Returns how much of the score bar is filled, from 0 to 1. Each chest takes up the same width of the bar.
    /// </summary>
    public float getCurrentStagefillAmount()
    {
        List<EverydayTaskBoxListConfig> chests = DailyChests;
        int unlockedCount = GetDailyMissionsBoxStage();
        float filledChests = unlockedCount;
        if (unlockedCount < chests.Count)
        {
            int lastUnlockScore = unlockedCount > 0 ? chests[unlockedCount - 1].Integral : 0;
            int pointsTowardNextChest = Score - lastUnlockScore;
            // UnitPlan is the part of a chest's width that a single point fills.
            filledChests += chests[unlockedCount].UnitPlan * pointsTowardNextChest;
        }
        return Math.Min(filledChests / MaxChestCount, 1);
    }

    public bool CheckBoxReceived(int index) => ReceivedBoxList.Contains(index);

    public StageTaskGroupListConfig? GetNowMissionsGroup() => Config.StageTaskGroupListConfigs.Value?[chapterConfigId];

    /// <summary>Returns the rewards for completing the current story chapter.</summary>
    public List<Item> GetMissionsGroupItemListByConfigId() => CityUtil.GetItems(GetNowMissionsGroup()?.Award);

    /// <summary>
    /// Whether all tasks of the current story chapter are completed, and the chapter's reward hasn't been claimed yet.
    /// </summary>
    public bool CheckChapterDone() =>
        StoryMissionsList.Count > 0 && StoryMissionsList.TrueForAll(mission => mission.Status >= Completed) && !IsStoryFinished;

    /// <summary>
    /// Returns the name of the current story chapter, and a text with its number and the number of completed tasks, such as
    /// "Chapter 1 (2/3)".
    /// </summary>
    public (string Title, string Progress) GetChapterText()
    {
        if (GetNowMissionsGroup() is not { } chapter) return default;

        int completedCount = StoryMissionsList.Count(mission => mission.Status >= Completed);
        return (chapter.Name, $"{Localize(chapter.Title)} ({completedCount}/{StoryMissionsList.Count})");
    }

    /// <summary>
    /// Whether the player meets the requirement of a mission. If a mission has several requirements, only the first one counts.
    /// </summary>
    public static bool CheckMissionUnLock(MissionsDataItem mission)
    {
        if (mission.VipLevel != 0) return Player.vipData.m_VIPLevel >= mission.VipLevel;
        if (mission.PlayerLevel != 0) return PlayerContext.UserBase.Level >= mission.PlayerLevel;

        IntInt building = CityUtil.GetFirstIntInt(mission.BuildingLevel);
        int buildingType = building.m_Key;
        int requiredLevel = building.m_Value;
        bool needsBuilding = buildingType != 0;
        return !needsBuilding || Player.cityData.GetBuildingLevelByType((EMBuildingType)buildingType) >= requiredLevel;
    }

    /// <summary>Returns the text that explains what unlocks a mission.</summary>
    public static string GetMissionsUnLockText(MissionsDataItem mission)
    {
        LocalizationManager texts = LocalizationManager.Instance;
        if (mission.VipLevel != 0) return texts.Format(Texts.ReachVip, mission.VipLevel);
        if (mission.PlayerLevel != 0) return texts.Format(Texts.ReachPlayerLevel, mission.PlayerLevel);

        IntInt building = CityUtil.GetFirstIntInt(mission.BuildingLevel);
        int buildingType = building.m_Key;
        int requiredLevel = building.m_Value;
        // Building types start at 1.
        string? text = buildingLevelTexts.ElementAtOrDefault(buildingType - 1);
        return text == null ? "" : texts.Format(text, requiredLevel);
    }

    /// <summary>Returns the description of a mission and its progress.</summary>
    public static string GetMissionsProgressText(MissionsDataItem mission)
    {
        const string unlockedColor = "edd897", lockedColor = "ff922d";
        string color = CheckMissionUnLock(mission) ? unlockedColor : lockedColor;
        string progress = CityUtil.GetFixedResourcesNum(mission.Progress);
        string goal = CityUtil.GetFixedResourcesNum(mission.Goal);
        string coloredProgress = ColorUtil.AddColorF($"({progress}/{goal})", color);
        return $"{Localize(mission.Describe)} {coloredProgress}";
    }

    public static bool CanGoTo(string param) => param is not ("" or "0") && !param.StartsWith("0;");

    /// <summary>Whether an alliance mission can be started. Only one of them can be in progress at a time.</summary>
    public bool CheckMissionsNoDoing() => !AllianceMissionsList.Exists(mission => mission.Status == InProgress);

    public static int GetMaxRefreshCount() => Config.GetCoefficient("AllianceTaskRefreshCount");

    /// <summary>Whether the player's VIP level allows completing alliance missions instantly.</summary>
    public static bool CanFinishInstantly => Player.vipData.AllianceTaskAutoFinishSwitch == 1;

    /// <summary>Returns the achievements: claimable ones first, locked ones last.</summary>
    public IEnumerable<MissionsDataItem> SortList()
    {
        return GetListedMissions(AchievementMissionsList).OrderBy(GetOrder);

        static int GetOrder(MissionsDataItem mission) =>
            CheckMissionUnLock(mission) ? Array.IndexOf(achievementOrder, mission.Status) : achievementOrder.Length;
    }

    /// <summary>Returns the daily missions: first those that can be done, then locked ones, then completed ones.</summary>
    public IEnumerable<MissionsDataItem> SortList2()
    {
        return GetListedMissions(DailyMissionsList).OrderBy(GetOrder);

        static int GetOrder(MissionsDataItem mission)
        {
            if (mission.Status == Claimed) return 4;
            if (mission.Status == Completed) return 3;
            if (!CheckMissionUnLock(mission)) return 2;

            return mission.Status == InProgress ? 0 : 1;
        }
    }

    /// <summary>
    /// Returns the missions to show in a list. Unlocked missions without a valid status are left out, because the server hasn't
    /// assigned them to the player yet.
    /// </summary>
    private static IEnumerable<MissionsDataItem> GetListedMissions(List<MissionsDataItem> missions) =>
        missions.Where(mission => Enum.IsDefined(mission.Status) || !CheckMissionUnLock(mission));

    /// <summary>Returns the alliance missions, completed ones first.</summary>
    public IEnumerable<MissionsDataItem> SortList3() =>
        AllianceMissionsList.OrderByDescending(mission => mission.Status == Completed);

    public bool CheckStoryMissionsRedPoint() =>
        CheckChapterDone() || StoryMissionsList.Exists(mission => mission.Status == Completed);

    public bool CheckDailyMissionsRedPoint() =>
        Enumerable.Range(0, GetDailyMissionsBoxStage()).Any(chest => !CheckBoxReceived(chest));

    public bool CheckAchievementMissionsRedPoint() =>
        AchievementMissionsList.Exists(mission => mission.Status == Completed && CheckMissionUnLock(mission));

    public bool CheckAllianceMissionsRedPoint() =>
        AllianceMissionsList.Exists(mission => mission.Status == Completed || CanFinishInstantly);

    public bool CheckFunctionMissionsRedPoint() =>
        CheckDailyMissionsRedPoint() || CheckAchievementMissionsRedPoint() || CheckAllianceMissionsRedPoint();
}
