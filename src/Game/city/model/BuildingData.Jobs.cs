using static VelkGame.ComDef.EMCityEventType;
using static VelkGame.EMBuildingBuildState;

namespace VelkGame;

/// <summary>The construction, upgrade or removal that runs in a building.</summary>
/// <param name="Total">The whole job's seconds.</param>
/// <param name="FreeTime">In so many last seconds it may be ended for nothing.</param>
public sealed record BuildingJob(EMBuildingBuildState Kind, int Total, int FreeTime, TimeEvent Countdown);

/// <summary>The training or research that runs in a building.</summary>
/// <param name="Name">What is trained or researched.</param>
public sealed record BuildingWork(string Name, int Total, TimeEvent Countdown);

public partial class BuildingData
{
    /// <summary>The running job; a building has one at a time.</summary>
    public BuildingJob? Job { get; private set; }

    public EMBuildingBuildState m_BuildingBuildState => Job?.Kind ?? Normal;

    public TimeEvent? m_BuildTimeEvent => JobOf(InBuilding)?.Countdown;
    public TimeEvent? m_UpgradeTimeEvent => JobOf(InUpgrading)?.Countdown;
    public TimeEvent? m_RemoveTimeEvent => JobOf(InRemoving)?.Countdown;
    public int m_BuildTotalTime => JobOf(InBuilding)?.Total ?? 0;
    public int m_UpgradeTotalTime => JobOf(InUpgrading)?.Total ?? 0;
    public int m_RemoveTotalTime => JobOf(InRemoving)?.Total ?? 0;
    public int m_BuildRestTime => m_BuildTimeEvent?.m_Time ?? 0;
    public int m_UpgradeRestTime => m_UpgradeTimeEvent?.m_Time ?? 0;
    public int m_RemoveRestTime => m_RemoveTimeEvent?.m_Time ?? 0;

    public int JobRestTime => Job?.Countdown.m_Time ?? 0;

    /// <summary>The running job may be ended for nothing.</summary>
    public bool IsFreeToFinish => Job != null && JobRestTime <= Job.FreeTime;

    /// <summary>The diamonds that end the running job now.</summary>
    public int JobPrice => Job switch
    {
        null => CityRules.Unpayable,
        { Kind: InRemoving } => ConfigDataMgr.Instance.GetRemoveSpeedupNeeds((int)m_BuildingType, m_Level, JobRestTime, Job.Total),
        _ => ConfigDataMgr.Instance.GetBuildUpgradeSpeedupNeeds(
            (int)m_BuildingType, Job.Kind == InBuilding ? 0 : m_Level, JobRestTime, Job.Total),
    };

    /// <summary>
    /// Starts or resumes a job. Its countdown raises the free event when the rest may be skipped for nothing, then the finish
    /// event; a job that should be over by now gets a last second, so that it ends like any other.
    /// </summary>
    public void StartJob(EMBuildingBuildState kind, int total, int rest)
    {
        EndJob();
        (ComDef.EMCityEventType free, ComDef.EMCityEventType finish) = kind switch
        {
            InBuilding => (OnBuildFree, OnBuildFinish),
            InUpgrading => (OnUpgradeFree, OnUpgradeFinish),
            InRemoving => (OnRemoveFree, OnRemoveFinish),
            _ => throw new ArgumentOutOfRangeException(nameof(kind)),
        };
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(Math.Max(rest, 1));
        int freeTime = City.FreeTime;
        countdown.AddAction(freeTime, free, m_InstanceID);
        countdown.AddAction(0, finish, m_InstanceID);
        Job = new BuildingJob(kind, total, freeTime, countdown);
    }

    public void StartBuild(int total, int rest) => StartJob(InBuilding, total, rest);

    public void StartUpgrade(int total, int rest) => StartJob(InUpgrading, total, rest);

    public void StartRemove(int total, int rest) => StartJob(InRemoving, total, rest);

    public void BuildFinish()
    {
        EndJob();
        m_Level = 1;
        InitCollectTime();
        City.RecordBuildingLevel();
    }

    /// <param name="level">The level reached; 0 for the next one.</param>
    public void UpgradeFinish(int level)
    {
        EndJob();
        m_Level = level == 0 ? m_Level + 1 : level;
        Debug.Log("升级完成! " + GetBuildingInfo());
        City.RecordBuildingLevel();
    }

    public void CancelUpgrade() => EndJob();

    public void CancelRemove() => EndJob();

    /// <summary>Takes seconds off the running job; the events of the points it passes are raised within the call.</summary>
    public void SpeedUp(int seconds)
    {
        if (Job is not { Countdown: var countdown }) return;
        countdown.SetPauseState(false);
        countdown.UpdateTime(seconds);
    }

    public void SpeedUpToFinish() => SpeedUp(JobRestTime);

    private BuildingJob? JobOf(EMBuildingBuildState kind) => Job?.Kind == kind ? Job : null;

    private void EndJob()
    {
        if (Job != null) TimeEventManager.Instance.RemoveEvent(Job.Countdown.m_Key);
        Job = null;
    }
}
