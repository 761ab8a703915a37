using Common;

namespace VelkGame;

/// <summary>
/// Announces the new level of a building or technology. When the pop-up closes, the building in the city plays its own animation.
/// </summary>
[Screen(ComDef.BuildingLvUpPop, Order = 2, Modal = true)]
public sealed class BuildingLvUpPopUITask(string name) : PanelTask<UI_BuildingUpgrade>(name)
{
    private BuildingData? _currData;

    protected override void StartUpdateView()
    {
        _currData = GetClassParam<BuildingData>("building");
        if (GetClassParam<ResearchData>("tech") is { } research)
            panel.RefreshTechPanel(research);
        else
            panel.Refresh(_currData);
    }

    protected override void Close()
    {
        BuildingData? building = _currData;
        _currData = null;
        base.Close();
        if (building != null)
            PlayerContext.Instance.cityModel.ShowUpgradeFinishEffect(building);
    }
}
