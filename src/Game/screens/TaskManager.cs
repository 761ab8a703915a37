namespace VelkGame;

/// <summary>Manages all tasks that have been started and not yet stopped, and updates them every frame.</summary>
public sealed class TaskManager
{
    private static TaskManager? m_instance;

    private readonly List<TaskBase> m_taskList = [];
    private readonly List<TaskBase> m_taskList4TickLoop = [];
    private readonly Dictionary<string, TaskBase> m_taskRegDict = [];

    public static TaskManager? Instance => m_instance;

    internal static DateTime Now => App.Current.Clock.GetLocalNow().DateTime;

    public int Count => m_taskList.Count;

    public static TaskManager CreateTaskManager() => m_instance ??= new TaskManager();

    public bool Initlize() => true;

    public bool RegisterTask(TaskBase task)
    {
        bool hasName = task.Name.Length > 0;
        if (hasName && m_taskRegDict.TryGetValue(task.Name, out TaskBase? existing))
        {
            string error = existing == task ? "Readding task. Name: {0}." : "Task name collision. Name: {0}.";
            Debug.LogError(string.Format(error, task.Name));
            return false;
        }

        m_taskList.Add(task);
        if (hasName) m_taskRegDict[task.Name] = task;
        return true;
    }

    public void UnregisterTask(TaskBase task)
    {
        bool wasRegistered = m_taskList.Remove(task);
        if (!wasRegistered)
            Debug.LogWarning("Can't find task " + task.Name + " in task manager.");
        else if (task.Name.Length > 0)
            m_taskRegDict.Remove(task.Name);
    }

    /// <summary>
    /// Updates all tasks, including paused ones. It works on a copy of the list, because tasks may start or stop others.
    /// </summary>
    public void Tick()
    {
        m_taskList4TickLoop.AddRange(m_taskList);
        foreach (TaskBase task in m_taskList4TickLoop) Guard.Call(task.Tick, task.Name);
        m_taskList4TickLoop.Clear();
    }

    public void Uninitlize()
    {
        foreach (TaskBase task in m_taskList.ToArray()) Guard.Call(task.Stop, task.Name);
        m_taskList.Clear();
        m_taskRegDict.Clear();
        m_instance = null;
    }
}
