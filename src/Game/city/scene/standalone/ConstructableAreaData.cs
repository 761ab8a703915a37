namespace VelkGame;

/// <summary>
/// A plot with its own click action, for scenes that handle taps on plots themselves. In the player's city,
/// <see cref="CityModel"/> handles them.
/// </summary>
public sealed class ConstructableAreaData
{
    private readonly AreaItem _plot;
    private Action? m_actionOnClick;

    public ConstructableAreaData(AreaItem plot)
    {
        _plot = plot;
        InitClickAction();
    }

    public EMAreaState m_AreaState => _plot.m_Area.m_AreaState;
    public BuildingData? m_CurrBuilding => _plot.m_Area.m_BuildingData;

    public void UnlockArea()
    {
        _plot.m_Area.UnlockArea();
        InitClickAction();
    }

    public void SetBuildingData(BuildingData? building)
    {
        _plot.m_Area.SetBuildingData(building);
        InitClickAction();
    }

    public void RemoveBuilding() => SetBuildingData(null);

    /// <summary>Handles a tap on the plot.</summary>
    public void ShowAreaState() => m_actionOnClick?.Invoke();

    public void PreViewBuilding(EMBuildingType type) => _plot.PreViewBuilding(type);

    public void ClearPreviewBuilding() => _plot.ClearPreviewBuilding();

    /// <summary>
    /// Highlights an empty plot as a possible destination for a building that's being moved. Until <see cref="ResetMoveAction"/>
    /// is called, tapping the plot does nothing.
    /// </summary>
    public void SetMoveAction()
    {
        if (m_AreaState != EMAreaState.Empty) return;
        m_actionOnClick = null;
        _plot.ShowOutline();
    }

    public void ResetMoveAction()
    {
        InitClickAction();
        _plot.HideOutline();
    }

    private void InitClickAction()
    {
        _plot.Refresh();
        m_actionOnClick = m_AreaState == EMAreaState.Empty ? () => ConstructionController.Instance?.FocusOnArea(this) : null;
    }
}
