namespace VelkGame;

/// <summary>
/// Something with a name that can be started, paused, resumed, stopped and ticked: every screen,
/// and the few things that only need a hook per frame.
/// </summary>
/// <remarks>
/// The state changes before the hook in start and stop, and after it in pause and resume. Screens rely on it:
/// an update of the view that runs inside a resume still sees <see cref="TaskState.Paused"/>.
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
        if (State != TaskState.Init || !m_taskManager.RegisterTask(this)) return false;
        State = TaskState.Running;
        if (!OnStart(param))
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
        if (State != TaskState.Paused || !OnResume(param)) return false;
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
