using static VelkGame.ComDef.EMCityEventType;
using static VelkGame.EMPropSpeedupType;

namespace VelkGame;

public partial class BuildingData
{
    /// <summary>The current construction, upgrade or removal; null if there's none.</summary>
    public TimedJob? Job { get; private set; }

    /// <summary>The current training or research; null if there's none.</summary>
    public virtual TimedJob? Work => null;

    /// <summary>
    /// The building's current <see cref="Job"/>, or else its current <see cref="Work"/>; null if nothing is in progress.
    /// </summary>
    public TimedJob? CurrentJob => Job ?? Work;

    public EMBuildingBuildState m_BuildingBuildState => Job?.Kind switch
    {
        Building => EMBuildingBuildState.InBuilding,
        Upgrading => EMBuildingBuildState.InUpgrading,
        Removing => EMBuildingBuildState.InRemoving,
        _ => EMBuildingBuildState.Normal,
    };

    public TimeEvent? m_BuildTimeEvent => GetJob(Building)?.Countdown;
    public TimeEvent? m_UpgradeTimeEvent => GetJob(Upgrading)?.Countdown;
    public TimeEvent? m_RemoveTimeEvent => GetJob(Removing)?.Countdown;
    public int m_BuildTotalTime => GetJob(Building)?.Total ?? 0;
    public int m_UpgradeTotalTime => GetJob(Upgrading)?.Total ?? 0;
    public int m_RemoveTotalTime => GetJob(Removing)?.Total ?? 0;
    public int m_BuildRestTime => GetJob(Building)?.SecondsLeft ?? 0;
    public int m_UpgradeRestTime => GetJob(Upgrading)?.SecondsLeft ?? 0;
    public int m_RemoveRestTime => GetJob(Removing)?.SecondsLeft ?? 0;

    /// <summary>Whether the player can finish the current job for free.</summary>
    public bool IsFreeToFinish => Job is { IsFree: true };

    /// <summary>
    /// Starts or resumes a job. The countdown raises one event when the player can finish the job for free, and another when the
    /// job is over.
    /// </summary>
    /// <param name="total">Duration in seconds.</param>
    /// <param name="rest">
    /// Seconds left. A job that should already be over still runs for one second, so that it finishes like any other job.
    /// </param>
    public void StartJob(EMPropSpeedupType kind, int total, int rest)
    {
        EndJob();

        int freeTime = City.FreeTime;
        TimeEvent countdown = StartJobCountdown(kind, Math.Max(rest, 1), freeTime);
        Job = new TimedJob(kind, Location: this, Name: "", total, freeTime, countdown, PriceAt: GetPrice);

        int GetPrice(int secondsLeft) => GetFinishPrice(kind, secondsLeft, total);
    }

    public void StartBuild(int total, int rest) => StartJob(Building, total, rest);

    public void StartUpgrade(int total, int rest) => StartJob(Upgrading, total, rest);

    public void StartRemove(int total, int rest) => StartJob(Removing, total, rest);

    public void BuildFinish()
    {
        EndJob();
        m_Level = 1;
        InitCollectTime();
        City.RecordBuildingLevel();
    }

    /// <param name="level">The new level; 0 for the next one.</param>
    public void UpgradeFinish(int level)
    {
        EndJob();
        m_Level = level == 0 ? m_Level + 1 : level;
        Debug.Log("升级完成! " + GetBuildingInfo());
        City.RecordBuildingLevel();
    }

    public void CancelUpgrade() => EndJob();

    public void CancelRemove() => EndJob();

    /// <summary>
    /// Shortens the current job. If the job becomes free to finish or is over, the events for that are raised before the method
    /// returns.
    /// </summary>
    public void SpeedUp(int seconds)
    {
        if (Job == null) return;

        TimeEvent countdown = Job.Countdown;
        // The tutorial may have paused the countdown, and a paused countdown can't be shortened.
        countdown.SetPauseState(false);
        // The countdown continues as if this number of seconds had passed.
        countdown.UpdateTime(seconds);
    }

    public void SpeedUpToFinish() => SpeedUp(Job?.SecondsLeft ?? 0);

    private TimeEvent StartJobCountdown(EMPropSpeedupType kind, int seconds, int freeTime)
    {
        (GameEvent<int> freeEvent, GameEvent<int> finishEvent) = kind switch
        {
            Building => (OnBuildFree, OnBuildFinish),
            Upgrading => (OnUpgradeFree, OnUpgradeFinish),
            Removing => (OnRemoveFree, OnRemoveFinish),
            _ => throw new ArgumentOutOfRangeException(nameof(kind)),
        };
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(seconds);
        countdown.AddAction(freeTime, freeEvent, m_InstanceID);
        countdown.AddAction(0, finishEvent, m_InstanceID);
        return countdown;
    }

    private int GetFinishPrice(EMPropSpeedupType kind, int secondsLeft, int total)
    {
        int type = (int)m_BuildingType;
        return kind == Removing
            ? ConfigDataMgr.Instance.GetRemoveSpeedupNeeds(type, m_Level, secondsLeft, total)
            : ConfigDataMgr.Instance.GetBuildUpgradeSpeedupNeeds(type, m_Level, secondsLeft, total);
    }

    private TimedJob? GetJob(EMPropSpeedupType kind) => Job?.Kind == kind ? Job : null;

    private void EndJob()
    {
        if (Job != null) TimeEventManager.Instance.RemoveEvent(Job.Countdown.m_Key);
        Job = null;
    }
}
