namespace VelkGame;

/// <summary>
/// A plot that keeps its own click action. Use it where a scene answers taps on its plots itself; in the player's city they go to
/// the <see cref="CityModel"/>.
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

    /// <summary>Answers a tap.</summary>
    public void ShowAreaState() => m_actionOnClick?.Invoke();

    public void PreViewBuilding(EMBuildingType type) => _plot.PreViewBuilding(type);

    public void ClearPreviewBuilding() => _plot.ClearPreviewBuilding();

    /// <summary>
    /// Offers an empty plot to a building that moves; until <see cref="ResetMoveAction"/> taps do nothing else.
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
