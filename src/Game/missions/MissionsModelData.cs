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

    /// <summary>Reset of the daily missions.</summary>
    public DailyReset? DailyMissionsReset { get; private set; }

    /// <summary>Reset of the alliance missions.</summary>
    public DailyReset? AllianceMissionsReset { get; private set; }

    /// <summary>Number of times that the alliance missions were refreshed today.</summary>
    public int AllianceMissionsFreeRefreshCount { get; private set; }

    /// <summary>Indexes of the daily chests that were claimed.</summary>
    private HashSet<int> ReceivedBoxList { get; } = [];

    public void GetDailyMissions() => Send(new() { getDailyMissions = new() { userId = PlayerContext.UserBase.UserID } });

    public void GetAllianceMissions() => Send(new() { getAllianceMissions = new() { userId = PlayerContext.UserBase.UserID } });

    /// <summary>Claims a daily chest.</summary>
    public void ScoreChestExchange(int index) => NetworkManager.Instance.Send<ScoreChestExchangeReply>(
        new ClientMessage { scoreChestExchange = new() { configId = index } },
        reply =>
        {
            ReceivedBoxList.Add(reply.configId);
            if (GetBoxCfgByIndex(reply.configId) is { } chest) RewardPopups.Show(CityUtil.GetItems(chest.Award));
            RaiseEvents(EventNameConstant.EventOnRefreshDailyMissions);
        }, ServerMessages.LogError);

    /// <summary>Claims the rewards of a mission. With some VIP levels, this also completes an alliance mission.</summary>
    public void MissionAward(MissionsDataItem mission) => NetworkManager.Instance.Send<MissionAwardReply>(
        new ClientMessage { missionAward = new() { instanceId = mission.missions.missionId } },
        _ =>
        {
            // If the reply contained the next step of an achievement, that has already replaced this one in the list.
            mission.Status = Claimed;
            if (mission.missionsType == MissionType.Alliance)
                AllianceMissionsList.RemoveAll(job => job.missions.missionId == mission.missions.missionId);
            RaiseEvents(GetRefreshEvent(mission.missionsType));
            // Don't open a pop-up, because the player may want to claim other rewards, too.
            TipsUtil.OpenTips(mission.itemList, Localize(Texts.YouReceived) + " ");
        },
        ServerMessages.LogError);

    /// <summary>Claims the reward of the story chapter and moves on to the next one.</summary>
    public void StoryMissionsAward() => NetworkManager.Instance.Send<StoryMissionAwardReply>(
        new ClientMessage { storyMissionAward = new() { configId = chapterConfigId } },
        reply =>
        {
            // This also claims the remaining rewards of the chapter's tasks.
            List<Item> gained =
            [
                .. GetMissionsGroupItemListByConfigId(),
                .. StoryMissionsList.Where(mission => mission.Status == Completed).SelectMany(mission => mission.itemList),
            ];
            int claimed = chapterConfigId;
            chapterConfigId = GetNowMissionsGroup()?.NextGroupID ?? claimed;
            IsStoryFinished = chapterConfigId == claimed;
            UpdateStoryMissionsData(reply.missionList);
            EventManager.Brocast(EventNameConstant.EventOnRefreshNewChapter);
            RewardPopups.Show(gained);
        }, ServerMessages.LogError);

    public void RefreshAllianceMission() => NetworkManager.Instance.Send<RefreshAllianceMissionReply>(
        new ClientMessage { refreshAllianceMission = new() { userId = PlayerContext.UserBase.UserID } },
        reply => InitAllianceMissions(reply.missionList, reply.useFreeNum));

    public void StartAllianceMission(MissionsDataItem mission) => NetworkManager.Instance.Send<StartAllianceMissionReply>(
        new ClientMessage
        {
            startAllianceMission = new() { instanceId = mission.missions.missionId, configId = mission.missions.configId },
        },
        _ =>
        {
            mission.missions.progress = (int)EngineUtil.GetServerTime() + mission.AllianceRow!.FinishTime;
            mission.Status = InProgress;
            RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
        });

    public void SpeedAllianceMission(MissionsDataItem mission) => NetworkManager.Instance.Send<SpeedAllianceMissionReply>(
        new ClientMessage { speedAllianceMission = new() { instanceId = mission.missions.missionId } },
            _ => AllianceMissionComplete(mission), ServerMessages.LogError);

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
        ServerMessages.On<GetStoryMissionsReply>(reply =>
        {
            chapterConfigId = reply.configId;
            IsStoryFinished = reply.isGetAll == 1 && GetNowMissionsGroup()?.NextGroupID == chapterConfigId;
            UpdateStoryMissionsData(reply.missionList);
            EventManager.Brocast(EventNameConstant.EventOnRefreshNewChapter);
        });
        ServerMessages.On<GetDailyMissionsReply>(reply =>
        {
            Score = reply.score;
            DailyMissionsList =
                [.. CreateMissions(Config.EverydayTaskListConfigs, reply.missionList, MissionsDataItem.CreateDailyMissionsDataItem)];
            ReceivedBoxList.Clear();
            ReceivedBoxList.UnionWith(reply.chestList.Select(chest => chest.configId));
            RaiseEvents(EventNameConstant.EventOnRefreshDailyMissions);
        });
        ServerMessages.On<GetAchievementMissionsReply>(reply =>
        {
            AchievementMissionsList = [.. reply.missionList.Select(CreateAchievement).OfType<MissionsDataItem>()];
            RaiseEvents(EventNameConstant.EventOnRefreshAchievementMissions);
        });
        ServerMessages.On<GetAllianceMissionsReply>(reply => InitAllianceMissions(reply.missionList, reply.useFreeNum));
        ServerMessages.On<UpdateMissionReply>(UpdateMissionsData);
        ServerMessages.On<MissionAwardReply>(reply =>
        {
            // Daily missions can't be claimed by the player, but the server may claim them automatically.
            if (reply.type != (int)MissionType.Daily) return;
            Score = reply.score;
            if (DailyMissionsList.Find(item => item.missions.missionId == reply.instanceId) is { } mission)
                mission.Status = Claimed;
            RaiseEvents(EventNameConstant.EventOnRefreshDailyMissions);
            TipsUtil.OpenTips(Localize(Texts.ScoreN, Score));
        });
    }

    /// <summary>Completes the alliance mission whose time is up.</summary>
    private void CompleteDueAllianceMission()
    {
        long now = EngineUtil.GetServerTime();
        if (AllianceMissionsList.Find(job => job.Status == InProgress && job.missions.progress < now) is { } job)
            AllianceMissionComplete(job);
    }

    private static void AllianceMissionComplete(MissionsDataItem mission)
    {
        mission.Status = Completed;
        RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
    }

    private void UpdateStoryMissionsData(List<Missions> records)
    {
        StoryMissionsList =
        [
            .. (Config.StageTaskSubListConfigs.Value?[chapterConfigId]?.Values.AsEnumerable() ?? []).Select(row =>
                MissionsDataItem.CreateStoryMissionsDataItem(
                    row, records.Find(record => record.configId == row.TaskID) ?? new() { configId = row.TaskID })),
        ];
        if (StoryMissionsList.Count == 0) Debug.LogError($"The saga has no chapter {chapterConfigId}");
        foreach (MissionsDataItem done in StoryMissionsList.Where(mission => mission.Status == Completed)) TrackCompletion(done);
        RaiseEvents(EventNameConstant.EventOnRefreshStroyMissions);
    }

    private void InitAllianceMissions(List<Missions> records, int refreshes)
    {
        AllianceMissionsFreeRefreshCount = refreshes;
        AllianceMissionsList =
        [
            .. CreateMissions(Config.AllianceTaskListConfigs, records, MissionsDataItem.CreateAllianceMissionsDataItem)
                .Where(job => job.Status < Claimed),
        ];
        RaiseEvents(EventNameConstant.EventOnRefreshAllianceMissions);
    }

    private void UpdateMissionsData(UpdateMissionReply reply)
    {
        if (reply.dailyScore > 0) Score = reply.dailyScore;
        List<MissionsDataItem> done = [.. reply.missionList.Select(UpdateMission).OfType<MissionsDataItem>()];
        foreach (MissionsDataItem mission in done.Where(mission => mission.missionsType == MissionType.Story)) TrackCompletion(mission);
        foreach (MissionType type in reply.missionList.Select(record => (MissionType)record.type).Distinct())
        {
            EventManager.Brocast(GetRefreshEvent(type));
            if (type == MissionType.Story) EventManager.Brocast(EventNameConstant.EventOnRefreshNewChapter);
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshMissionsRedPoint);
        if (done.Count == 0) return;
        LocalizationManager texts = LocalizationManager.Instance;
        TipsUtil.OpenTips(texts.Format(Texts.MissionDone, texts.GetString(done[0].Describe)));
    }

    /// <summary>
    /// Updates a mission from the server. Returns the mission if it was completed by this update, otherwise null.
    /// </summary>
    private MissionsDataItem? UpdateMission(Missions record)
    {
        List<MissionsDataItem> list = GetList((MissionType)record.type);
        // Story and daily missions are identified by their table row, because they may not have an ID yet.
        int place = (MissionType)record.type is MissionType.Story or MissionType.Daily
            ? list.FindIndex(item => item.missions.configId == record.configId)
            : list.FindIndex(item => item.missions.missionId == record.missionId);
        if (place < 0)
        {
            // Updates may arrive before the list.
            if (list.Count > 0) Debug.LogError($"There is no mission {record.missionId}");
            return null;
        }
        MissionsDataItem item = list[place];
        bool isOther = item.missions.configId != record.configId;
        bool isNews = record.status == (int)Completed && (item.Status != Completed || isOther);
        if (isOther && CreateAchievement(record) is { } next) item = list[place] = next;
        if (item.missions.missionId == 0) item.missions.missionId = record.missionId;
        (item.missions.status, item.missions.progress) = (record.status, record.progress);
        if (item.Status == Claimed && item.missionsType == MissionType.Alliance) list.RemoveAt(place);
        return isNews ? item : null;
    }

    private List<MissionsDataItem> GetList(MissionType type) => type switch
    {
        MissionType.Daily => DailyMissionsList,
        MissionType.Achievement => AchievementMissionsList,
        MissionType.Alliance => AllianceMissionsList,
        _ => StoryMissionsList,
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
        GloryTaskSubListConfig? row = Config.GloryTaskSubListConfigs.Value?.Values
            .Select(chain => chain.GetValueOrDefault(record.configId))
            .FirstOrDefault(row => row != null);
        if (row == null) Debug.LogError($"There is no great deed {record.configId}");
        return row == null ? null : MissionsDataItem.CreateAchievementMissionsDataItem(row, record);
    }

    private static IEnumerable<MissionsDataItem> CreateMissions<TRow>(
        DictDataGetter<int, TRow> table, List<Missions> records, Func<TRow, Missions, MissionsDataItem> create) where TRow : class
    {
        foreach (Missions record in records)
        {
            if (table.Value?[record.configId] is { } row) yield return create(row, record);
            else Debug.LogError($"{typeof(TRow).Name} has no row {record.configId}");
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
