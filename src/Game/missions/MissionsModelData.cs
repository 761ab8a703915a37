using Client;
using Common;
using Server;
using static VelkGame.MissionStatus;

namespace VelkGame;

/// <summary>The player's missions: daily missions, achievements, alliance missions and the story.</summary>
public sealed partial class MissionsModelData
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;
    private static PlayerContext Player => PlayerContext.Instance;

    /// <summary>ID of the current story chapter.</summary>
    public int chapterConfigId { get; private set; }

    /// <summary>Whether the reward of the last story chapter has been claimed.</summary>
    public bool IsStoryFinished { get; private set; }

    public int Score { get; private set; }
    public List<MissionsDataItem> StoryMissionsList { get; private set; } = [];
    public List<MissionsDataItem> DailyMissionsList { get; private set; } = [];
    public List<MissionsDataItem> AchievementMissionsList { get; private set; } = [];
    public List<MissionsDataItem> AllianceMissionsList { get; private set; } = [];

    /// <summary>Countdown to the next reset of the daily missions.</summary>
    public DailyReset? DailyMissionsReset { get; private set; }

    /// <summary>Countdown to the next reset of the alliance missions.</summary>
    public DailyReset? AllianceMissionsReset { get; private set; }

    /// <summary>Number of times that the alliance missions were refreshed today.</summary>
    public int AllianceMissionsFreeRefreshCount { get; private set; }

    /// <summary>Indexes of the daily chests that the player has claimed today.</summary>
    private HashSet<int> ReceivedBoxList { get; } = [];

    public void GetDailyMissions() => Send(new() { getDailyMissions = new() { userId = PlayerContext.UserBase.UserID } });

    public void GetAllianceMissions() => Send(new() { getAllianceMissions = new() { userId = PlayerContext.UserBase.UserID } });

    /// <summary>Claims a daily chest.</summary>
    public void ScoreChestExchange(int index)
    {
        var request = new ClientMessage { scoreChestExchange = new() { configId = index } };
        NetworkManager.Instance.Send<ScoreChestExchangeReply>(request, ShowReward, ServerMessages.LogError);

        void ShowReward(ScoreChestExchangeReply reply)
        {
            ReceivedBoxList.Add(reply.configId);
            if (GetBoxCfgByIndex(reply.configId) is { } chest) RewardPopups.Show(CityUtil.GetItems(chest.Award));
            RaiseEvents(EventNameConstant.EventOnRefreshDailyMissions);
        }
    }

    /// <summary>
    /// Claims the rewards of a mission. Players with a high VIP level can also claim alliance missions that aren't completed yet.
    /// </summary>
    public void MissionAward(MissionsDataItem mission)
    {
        var request = new ClientMessage { missionAward = new() { instanceId = mission.missions.missionId } };
        NetworkManager.Instance.Send<MissionAwardReply>(request, _ => FinishMission(mission), ServerMessages.LogError);
    }

    /// <summary>Marks a mission as claimed and shows its rewards.</summary>
    private void FinishMission(MissionsDataItem mission)
    {
        // If this was a step of an achievement, the list may already contain the next step, whose status stays the same.
        mission.Status = Claimed;
        if (mission.missionsType == MissionType.Alliance)
            AllianceMissionsList.RemoveAll(item => item.missions.missionId == mission.missions.missionId);
        RaiseEvents(GetRefreshEvent(mission.missionsType));

        // Don't open a pop-up, because the player may want to claim other rewards, too.
        TipsUtil.OpenTips(mission.itemList, Localize(Texts.YouReceived) + " ");
    }

    /// <summary>Claims the reward of the current story chapter and moves on to the next chapter.</summary>
    public void StoryMissionsAward()
    {
        var request = new ClientMessage { storyMissionAward = new() { configId = chapterConfigId } };
        NetworkManager.Instance.Send<StoryMissionAwardReply>(request, StartNextChapter, ServerMessages.LogError);

        void StartNextChapter(StoryMissionAwardReply reply)
        {
            List<Item> rewards = GetUnclaimedChapterRewards();
            SelectNextChapter();
            UpdateStoryMissionsData(reply.missionList);
            EventManager.Brocast(EventNameConstant.EventOnRefreshNewChapter);
            RewardPopups.Show(rewards);
        }
    }

    /// <summary>
    /// Returns the reward of the current story chapter and the unclaimed rewards of its tasks. The server claims all of them
    /// together.
    /// </summary>
    private List<Item> GetUnclaimedChapterRewards()
    {
        IEnumerable<MissionsDataItem> unclaimedTasks = StoryMissionsList.Where(task => task.Status == Completed);
        return [.. GetMissionsGroupItemListByConfigId(), .. unclaimedTasks.SelectMany(task => task.itemList)];
    }

    private void SelectNextChapter()
    {
        int claimedChapter = chapterConfigId;
        chapterConfigId = GetNowMissionsGroup()?.NextGroupID ?? claimedChapter;
        // In the table, the last chapter is its own successor.
        IsStoryFinished = chapterConfigId == claimedChapter;
    }

    public void RefreshAllianceMission()
    {
        var request = new ClientMessage { refreshAllianceMission = new() { userId = PlayerContext.UserBase.UserID } };
        NetworkManager.Instance.Send<RefreshAllianceMissionReply>(
            request, reply => InitAllianceMissions(reply.missionList, reply.useFreeNum));
    }

    public void StartAllianceMission(MissionsDataItem mission)
    {
        Missions record = mission.missions;
        var request = new ClientMessage
        {
            startAllianceMission = new() { instanceId = record.missionId, configId = record.configId },
        };
        NetworkManager.Instance.Send<StartAllianceMissionReply>(request, _ =>
        {
            mission.EndTime = (int)EngineUtil.GetServerTime() + mission.AllianceRow!.FinishTime;
            mission.Status = InProgress;
            RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
        });
    }

    /// <summary>Completes an alliance mission instantly for diamonds.</summary>
    public void SpeedAllianceMission(MissionsDataItem mission)
    {
        var request = new ClientMessage { speedAllianceMission = new() { instanceId = mission.missions.missionId } };
        NetworkManager.Instance.Send<SpeedAllianceMissionReply>(
            request, _ => AllianceMissionComplete(mission), ServerMessages.LogError);
    }

    public void ClearAllianceMissions()
    {
        AllianceMissionsList.Clear();
        RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
    }

    public void Register()
    {
        DailyMissionsReset = new DailyReset(Config.GetCoefficient("EverydayTaskRefreshTime"), GetDailyMissions);
        AllianceMissionsReset = new DailyReset(Config.GetCoefficient("AllianceTaskRefreshTime"), GetAllianceMissions);
        App.Current.Every(1, CompleteDueAllianceMission, Player.Session);
        ServerMessages.On<GetStoryMissionsReply>(UpdateFrom);
        ServerMessages.On<GetDailyMissionsReply>(UpdateFrom);
        ServerMessages.On<GetAchievementMissionsReply>(UpdateFrom);
        ServerMessages.On<GetAllianceMissionsReply>(reply => InitAllianceMissions(reply.missionList, reply.useFreeNum));
        ServerMessages.On<UpdateMissionReply>(UpdateMissionsData);
        ServerMessages.On<MissionAwardReply>(OnDailyMissionClaimed);
    }

    private void UpdateFrom(GetStoryMissionsReply reply)
    {
        chapterConfigId = reply.configId;
        bool isLastChapter = GetNowMissionsGroup()?.NextGroupID == chapterConfigId;
        IsStoryFinished = isLastChapter && reply.isGetAll == 1;
        UpdateStoryMissionsData(reply.missionList);
        EventManager.Brocast(EventNameConstant.EventOnRefreshNewChapter);
    }

    private void UpdateFrom(GetDailyMissionsReply reply)
    {
        Score = reply.score;
        IEnumerable<MissionsDataItem> missions = UpdateOrCreateMissions(
            DailyMissionsList, Config.EverydayTaskListConfigs, reply.missionList, MissionsDataItem.CreateDailyMissionsDataItem);
        DailyMissionsList = [.. missions];
        ReceivedBoxList.Clear();
        ReceivedBoxList.UnionWith(reply.chestList.Select(chest => chest.configId));
        RaiseEvents(EventNameConstant.EventOnRefreshDailyMissions);
    }

    private void UpdateFrom(GetAchievementMissionsReply reply)
    {
        AchievementMissionsList = [.. reply.missionList.Select(CreateAchievement).OfType<MissionsDataItem>()];
        RaiseEvents(EventNameConstant.EventOnRefreshAchievementMissions);
    }

    /// <summary>
    /// Updates a daily mission that the server has claimed automatically. Players can't claim daily missions themselves.
    /// </summary>
    private void OnDailyMissionClaimed(MissionAwardReply reply)
    {
        if (reply.type != (int)MissionType.Daily) return;

        Score = reply.score;
        MissionsDataItem? mission = DailyMissionsList.Find(item => item.missions.missionId == reply.instanceId);
        if (mission != null) mission.Status = Claimed;
        RaiseEvents(EventNameConstant.EventOnRefreshDailyMissions);
        TipsUtil.OpenTips(Localize(Texts.ScoreN, Score));
    }

    /// <summary>Completes the alliance mission in progress if its time is up.</summary>
    private void CompleteDueAllianceMission()
    {
        long now = EngineUtil.GetServerTime();
        MissionsDataItem? dueMission =
            AllianceMissionsList.Find(mission => mission.Status == InProgress && mission.EndTime <= now);
        if (dueMission != null) AllianceMissionComplete(dueMission);
    }

    private static void AllianceMissionComplete(MissionsDataItem mission)
    {
        mission.Status = Completed;
        RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
    }

    private void UpdateStoryMissionsData(List<Missions> records)
    {
        Dictionary<int, StageTaskSubListConfig> rows = Config.StageTaskSubListConfigs.Value?[chapterConfigId] ?? [];
        StoryMissionsList = [.. rows.Values.Select(CreateMission)];
        if (StoryMissionsList.Count == 0) Debug.LogError($"The story has no chapter {chapterConfigId}");

        foreach (MissionsDataItem mission in StoryMissionsList)
        {
            if (mission.Status == Completed) TrackCompletion(mission);
        }
        RaiseEvents(EventNameConstant.EventOnRefreshStroyMissions);

        MissionsDataItem CreateMission(StageTaskSubListConfig row)
        {
            Missions record = records.Find(mission => mission.configId == row.TaskID) ?? new() { configId = row.TaskID };
            return MissionsDataItem.CreateStoryMissionsDataItem(row, record);
        }
    }

    private void InitAllianceMissions(List<Missions> records, int refreshCount)
    {
        AllianceMissionsFreeRefreshCount = refreshCount;
        IEnumerable<MissionsDataItem> missions = UpdateOrCreateMissions(
            AllianceMissionsList, Config.AllianceTaskListConfigs, records, MissionsDataItem.CreateAllianceMissionsDataItem);
        AllianceMissionsList = [.. missions.Where(mission => mission.Status < Claimed)];
        RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
    }

    private void UpdateMissionsData(UpdateMissionReply reply)
    {
        // The score is 0 if the update doesn't include it.
        if (reply.dailyScore > 0) Score = reply.dailyScore;

        List<MissionsDataItem> completedMissions = UpdateMissions(reply.missionList);
        foreach (MissionsDataItem mission in completedMissions)
        {
            if (mission.missionsType == MissionType.Story) TrackCompletion(mission);
        }

        IEnumerable<MissionType> changedTypes = reply.missionList.Select(record => (MissionType)record.type).Distinct();
        RaiseEvents(changedTypes);

        // Only announce the first completed mission, even if there are several.
        if (completedMissions.Count > 0)
            TipsUtil.OpenTips(Localize(Texts.MissionDone, Localize(completedMissions[0].Describe)));
    }

    /// <summary>Updates missions from the server, and returns those that were completed by this update.</summary>
    private List<MissionsDataItem> UpdateMissions(List<Missions> records)
    {
        List<MissionsDataItem> completedMissions = [];
        foreach (Missions record in records)
        {
            MissionsDataItem? completedMission = UpdateMission(record);
            if (completedMission != null) completedMissions.Add(completedMission);
        }
        return completedMissions;
    }

    private static void RaiseEvents(IEnumerable<MissionType> changedTypes)
    {
        foreach (MissionType type in changedTypes)
        {
            EventManager.Brocast(GetRefreshEvent(type));
            if (type == MissionType.Story) EventManager.Brocast(EventNameConstant.EventOnRefreshNewChapter);
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshMissionsRedPoint);
    }

    /// <summary>
    /// Updates a mission from the server. Returns the mission if it was completed by this update, otherwise null.
    /// </summary>
    private MissionsDataItem? UpdateMission(Missions record)
    {
        List<MissionsDataItem> list = GetMissions((MissionType)record.type);
        int index = FindMissionIndex(list, record);
        if (index < 0)
        {
            // Updates may arrive before the missions have been loaded, so an empty list isn't an error.
            if (list.Count > 0) Debug.LogError($"There is no mission {record.missionId}");
            return null;
        }

        MissionsDataItem mission = list[index];
        bool wasCompleted = mission.Status == Completed;

        // After a step of an achievement has been claimed, the next step takes its place in the list.
        bool isNextStep =
            mission.missionsType == MissionType.Achievement && mission.missions.configId != record.configId;
        if (isNextStep)
        {
            mission = CreateAchievement(record) ?? mission;
            list[index] = mission;
            wasCompleted = false;
        }

        mission.UpdateFrom(record);
        bool isClaimedAllianceMission = mission is { missionsType: MissionType.Alliance, Status: Claimed };
        if (isClaimedAllianceMission) list.RemoveAt(index);

        bool isNewlyCompleted = mission.Status == Completed && !wasCompleted;
        return isNewlyCompleted ? mission : null;
    }

    private static int FindMissionIndex(List<MissionsDataItem> list, Missions record)
    {
        // Story and daily missions are identified by their table row, because they may not have an ID yet.
        bool hasUniqueRow = (MissionType)record.type is MissionType.Story or MissionType.Daily;
        return hasUniqueRow
            ? list.FindIndex(item => item.missions.configId == record.configId)
            : list.FindIndex(item => item.missions.missionId == record.missionId);
    }

    private List<MissionsDataItem> GetMissions(MissionType type) => type switch
    {
        MissionType.Daily => DailyMissionsList,
        MissionType.Achievement => AchievementMissionsList,
        MissionType.Alliance => AllianceMissionsList,
        MissionType.Story => StoryMissionsList,
        _ => [],
    };

    private static string GetRefreshEvent(MissionType type) => type switch
    {
        MissionType.Daily => EventNameConstant.EventOnRefreshDailyMissions,
        MissionType.Achievement => EventNameConstant.EventOnRefreshAchievementMissions,
        MissionType.Alliance => EventNameConstant.EventOnRefreshAllianceMissions,
        _ => EventNameConstant.EventOnRefreshStroyMissions,
    };

    private static MissionsDataItem? CreateAchievement(Missions record)
    {
        // The table is grouped by achievement, so look for the step's ID in each group.
        GloryTaskSubListConfig? row = Config.GloryTaskSubListConfigs.Value?.Values
            .Select(steps => steps.GetValueOrDefault(record.configId))
            .FirstOrDefault(step => step != null);
        if (row == null)
        {
            Debug.LogError($"There is no achievement {record.configId}");
            return null;
        }

        return MissionsDataItem.CreateAchievementMissionsDataItem(row, record);
    }

    /// <summary>
    /// Combines the player's missions with their table rows. Missions without a row are skipped. Known missions are updated and
    /// not replaced, because the player may have opened the details of one, or may be about to pay for it.
    /// </summary>
    private static IEnumerable<MissionsDataItem> UpdateOrCreateMissions<TRow>(
        List<MissionsDataItem> known, DictDataGetter<int, TRow> table, List<Missions> records,
        Func<TRow, Missions, MissionsDataItem> create) where TRow : class
    {
        foreach (Missions record in records)
        {
            MissionsDataItem? mission = known.Find(item =>
                item.missions.missionId == record.missionId && item.missions.configId == record.configId);
            if (mission != null)
            {
                mission.UpdateFrom(record);
                yield return mission;
                continue;
            }

            TRow? row = table.Value?[record.configId];
            if (row != null)
                yield return create(row, record);
            else
                Debug.LogError($"{typeof(TRow).Name} has no row {record.configId}");
        }
    }

    private static void TrackCompletion(MissionsDataItem mission) => TrackUtil.LogPixel($"Mission_{mission.missions.configId}");

    private static void RaiseEvents(string changed)
    {
        EventManager.Brocast(changed);
        EventManager.Brocast(EventNameConstant.EventOnRefreshMissionsRedPoint);
    }

    private static void Send(ClientMessage request) => NetworkManager.Instance.SendProtobufMessage(request);
}
