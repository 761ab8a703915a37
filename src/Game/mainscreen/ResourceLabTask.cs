using MainUI;

namespace VelkGame;

/// <summary>
/// The bar that shows the player's resources. It's in front of all screens, and shows the resources that the top screen needs.
/// </summary>
[Screen(ComDef.ResourceLab, Order = 1)]
public sealed class ResourceLabTask(string name) : PanelTask<UI_ResourceLab>(name), IResourceBar
{
    /// <summary>Returns the control that resources from a building fly to, or null if there's none.</summary>
    public static Node? GetResItemByBuildingType(EMBuildingType type)
    {
        var task = UIManager.Instance.GetTaskBaseByName(ComDef.ResourceLab) as ResourceLabTask;
        if (task is not { m_GOCreated: true }) return null;

        UI_MainUIRes resources = task.panel.m_MainUIRes;
        return type switch
        {
            EMBuildingType.Farmland => resources.m_resBtn0,
            EMBuildingType.Mine => resources.m_resBtn1,
            EMBuildingType.Citizenhouse => resources.m_resBtn2,
            _ => null,
        };
    }

    public void RefreshShow(ResourceLabShowType mode)
    {
        if (!m_GOCreated) return;

        if (ConfigDataMgr.Instance.ResourceLabListConfigs.Value?[(int)mode] is { } row)
            panel.UpdateResModeByCfg(row);
        else
            Debug.LogError("资源栏显示类型未配置 ： " + mode);
    }

    protected override void StartUpdateView() => panel.OnStartUpdateView();

    public override void Refresh() => panel.UpdateResources(isAnimated: true);
}
