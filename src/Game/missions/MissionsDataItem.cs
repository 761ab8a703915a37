using Common;

namespace VelkGame;

/// <summary>A mission of any type: its data from the tables and the player's progress.</summary>
public sealed class MissionsDataItem
{
    private MissionsDataItem(MissionType type, Missions record, string award)
    {
        missionsType = type;
        missions = record;
        itemList = CityUtil.GetItems(award);
    }

    public MissionType missionsType { get; }

    /// <summary>The server's record of the player's progress in this mission.</summary>
    public Missions missions { get; }

    public List<Item> itemList { get; }
    public string Name { get; private init; } = "";
    public string Describe { get; private init; } = "";
    public string Icon { get; private init; } = "";
    public string Trace { get; private init; } = "";
    public int VipLevel { get; private init; }
    public int PlayerLevel { get; private init; }
    public string BuildingLevel { get; private init; } = "";
    public int Goal { get; private init; } = 1;

    /// <summary>Points that a daily mission adds to the day's score.</summary>
    public int Integral { get; private init; }

    /// <summary>Table row of an alliance mission; null for all others.</summary>
    public AllianceTaskListConfig? AllianceRow { get; private init; }

    /// <summary>Progress that the mission list showed last, from 0 to 1.</summary>
    public float lastProgress { get; set; }

    public MissionStatus Status
    {
        get => (MissionStatus)missions.status;
        set => missions.status = (int)value;
    }

    public int Progress => Math.Min(missions.progress, Goal);

    /// <summary>
    /// Server time when an alliance mission in progress will be completed. Alliance missions store this time instead of their
    /// progress.
    /// </summary>
    public int EndTime
    {
        get => missions.progress;
        set => missions.progress = value;
    }

    /// <summary>Seconds until an alliance mission in progress is completed.</summary>
    public long SecondsLeft => EndTime - EngineUtil.GetServerTime();

    /// <summary>Updates the status and the progress from the server's data.</summary>
    public void UpdateFrom(Missions record)
    {
        if (missions.missionId == 0) missions.missionId = record.missionId;
        missions.status = record.status;
        missions.progress = record.progress;
    }

    public static MissionsDataItem CreateStoryMissionsDataItem(StageTaskSubListConfig row, Missions record) =>
        new(MissionType.Story, record, row.Award)
        {
            Describe = row.Describe,
            Trace = row.Trace,
            Goal = MissionUtil.GetGoal(row.Value),
        };

    public static MissionsDataItem CreateDailyMissionsDataItem(EverydayTaskListConfig row, Missions record) =>
        new(MissionType.Daily, record, "")
        {
            Name = row.Name,
            Describe = row.Describe,
            Icon = row.Icon,
            Trace = row.Trace,
            Goal = MissionUtil.GetGoal(row.Value),
            Integral = row.Integral,
            VipLevel = row.VipLevel,
            PlayerLevel = row.PlayerLevel,
            BuildingLevel = row.BuildingLevel,
        };

    public static MissionsDataItem CreateAchievementMissionsDataItem(GloryTaskSubListConfig row, Missions record) =>
        new(MissionType.Achievement, record, row.Award)
        {
            Name = row.Title,
            Describe = row.Describe,
            Icon = row.Icon,
            Trace = row.Trace,
            Goal = MissionUtil.GetGoal(row.Value),
            VipLevel = row.VipLevel,
            PlayerLevel = row.PlayerLevel,
            BuildingLevel = row.BuildingLevel,
        };

    public static MissionsDataItem CreateAllianceMissionsDataItem(AllianceTaskListConfig row, Missions record) =>
        new(MissionType.Alliance, record, row.Award)
        {
            Name = Texts.AllianceMission,
            Describe = row.Name,
            Icon = row.Icon,
            AllianceRow = row,
        };
}
