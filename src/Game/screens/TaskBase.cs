namespace VelkGame;

/// <summary>
/// Base class of all screens. It manages their life cycle: they can be started, paused, resumed and stopped, and are updated
/// every frame.
/// </summary>
/// <remarks>
/// When starting or stopping, the state changes before the callbacks run. When pausing or resuming, it changes afterwards.
/// Screens rely on this: while a screen is being resumed, its state is still <see cref="TaskState.Paused"/>.
/// </remarks>
public class TaskBase(string name)
{
    public enum TaskState
    {
        Init = 0,
        Running = 1,
        Paused = 2,
        Stopped = 3,
    }

    private readonly TaskManager m_taskManager = TaskManager.CreateTaskManager();

    public event Action<TaskBase>? EventOnStart;
    public event Action<TaskBase>? EventOnStop;
    public event Action<TaskBase>? EventOnPause;
    public event Action<TaskBase>? EventOnResume;

    public string Name { get; } = name;
    public TaskState State { get; private set; }
    public DateTime PauseStartTime { get; private set; }

    public bool Start(object? param)
    {
        if (State != TaskState.Init) return false;

        bool isRegistered = m_taskManager.RegisterTask(this);
        if (!isRegistered) return false;

        State = TaskState.Running;
        bool isStarted = OnStart(param);
        if (!isStarted)
        {
            Stop();
            return false;
        }

        EventOnStart?.Invoke(this);
        return true;
    }

    public void Pause()
    {
        if (State is TaskState.Paused or TaskState.Stopped) return;
        PauseStartTime = TaskManager.Now;
        OnPause();
        EventOnPause?.Invoke(this);
        State = TaskState.Paused;
    }

    public bool Resume(object? param)
    {
        if (State != TaskState.Paused) return false;

        bool isResumed = OnResume(param);
        if (!isResumed) return false;

        // Screens count as paused until they have been resumed completely, so change the state last.
        EventOnResume?.Invoke(this);
        State = TaskState.Running;
        return true;
    }

    public void Stop()
    {
        if (State == TaskState.Stopped) return;
        State = TaskState.Stopped;
        OnStop();
        EventOnStop?.Invoke(this);
        m_taskManager.UnregisterTask(this);
    }

    public void Tick() => OnTick();

    public void ClearOnStopEvent() => EventOnStop = null;

    protected virtual bool OnStart(object? param) => true;

    protected virtual void OnPause()
    {
    }

    protected virtual bool OnResume(object? param) => true;

    protected virtual void OnStop()
    {
    }

    protected virtual void OnTick()
    {
    }
}
