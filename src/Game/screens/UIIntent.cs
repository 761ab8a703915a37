namespace VelkGame.UI;

/// <summary>A request to open a screen: its name, its class, and an optional mode that the screen can read.</summary>
public class UIIntent(string targetTaskName, Type type, string? targetMode = null)
{
    public string TargetTaskName { get; } = targetTaskName;
    public Type TaskType { get; } = type;
    public string? TargetMode { get; } = targetMode;
}

/// <summary>A request to open a screen with named parameters.</summary>
public class UIIntentCustom(string targetTaskName, Type type, string? targetMode = null)
    : UIIntent(targetTaskName, type, targetMode)
{
    private readonly Dictionary<string, object?> m_params = [];

    public UIIntentCustom SetParam(string key, object? value)
    {
        m_params[key] = value;
        return this;
    }

    public UIIntentCustom SetParams(params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        foreach ((string key, object? value) in parameters) m_params[key] = value;
        return this;
    }

    public bool TryGetParam(string key, out object? value) => m_params.TryGetValue(key, out value);

    public T? GetClassParam<T>(string key) where T : class => m_params.GetValueOrDefault(key) as T;

    public T GetStructParam<T>(string key, T fallback = default) where T : struct =>
        m_params.GetValueOrDefault(key) is T value ? value : fallback;
}

/// <summary>A request to open a screen, which also contains the request that opened the previous screen.</summary>
public class UIIntentReturnable(UIIntent prevTaskIntent, string targetTaskName, string? targetMode = null)
    : UIIntentCustom(targetTaskName, prevTaskIntent.TaskType, targetMode)
{
    public UIIntent PrevTaskIntent { get; } = prevTaskIntent;
}
