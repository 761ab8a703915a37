namespace VelkGame.UI;

/// <summary>The bar that shows the player's currencies. The current screen determines which ones.</summary>
public interface IResourceBar
{
    void RefreshShow(ResourceLabShowType mode);
}

public sealed partial class UIManager
{
    private ResourceLabShowType m_preResShow = ResourceLabShowType.Hide;

    /// <summary>
    /// Returns which resources the resource bar shows for a screen. While a map is open, the main screen uses the map's setting.
    /// </summary>
    public ResourceLabShowType CheckIsPveResourceShow(UITaskBase task)
    {
        bool isMainScreenOverMap = task.Name == ComDef.MainUI && m_LowUITasks.Count > 0;
        return isMainScreenOverMap ? m_LowUITasks[^1].m_ResourceShow : task.m_ResourceShow;
    }

    public void RefreshResourceLabShow(ResourceLabShowType mode)
    {
        if (mode == ResourceLabShowType.None) return;

        m_preResShow = mode;
        bool isVisible = mode != ResourceLabShowType.Hide;
        ShowResourceLab(isVisible);
        if (isVisible && GetTaskBaseByName(ComDef.ResourceLab) is IResourceBar bar) bar.RefreshShow(mode);
    }

    public static void ShowResourceLab(bool show)
    {
        UIManager manager = Instance;
        bool isShown = manager.GetTaskBaseByName(ComDef.ResourceLab) is { State: TaskBase.TaskState.Running };
        if (isShown == show) return;

        if (!show)
        {
            manager.CloseUI(ComDef.ResourceLab);
            return;
        }

        Type? type = ScreenAttribute.FindClass(ComDef.ResourceLab);
        if (type != null) manager.StartUITask(new UIIntent(ComDef.ResourceLab, type));
    }

    /// <summary>
    /// Shows the top screen's resources again after another screen has closed. A screen without a setting of its own shows the
    /// same resources as the one below it.
    /// </summary>
    private void RestoreResourceBar()
    {
        UITaskBase? screen = m_RunUITasks.FindLast(task => CheckIsPveResourceShow(task) != ResourceLabShowType.None);
        if (screen != null) UpdateResourceBar(screen);
    }

    private void UpdateResourceBar(UITaskBase task)
    {
        ResourceLabShowType mode = CheckIsPveResourceShow(task);
        if (mode != m_preResShow) RefreshResourceLabShow(mode);
    }
}
