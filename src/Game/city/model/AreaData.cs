namespace VelkGame;

/// <summary>One building plot of the city.</summary>
public sealed class AreaData
{
    /// <summary>The plot's key, and the base id of the server's buildings.</summary>
    public int m_AddressNumber { get; private set; }

    public EMAreaType m_AreaType { get; private set; }
    public EMAreaState m_AreaState { get; private set; }

    /// <summary>The name of the shadow that lies over the plot while it is locked.</summary>
    public string m_ShadowTag { get; private set; } = "";

    /// <summary>The name of the plot's place in the scene.</summary>
    public string m_Node { get; private set; } = "";

    /// <summary>The castle level that opens the plot.</summary>
    public int m_UnlockLevel { get; private set; }

    public EMBuildingType m_DefaultBuildingType { get; private set; }
    public BuildingData? m_BuildingData { get; private set; }

    /// <summary>Whether a resource building can be built here.</summary>
    public bool CanHoldResourceBuilding => m_AreaType == EMAreaType.ResourcesBuildingArea && m_AreaState != EMAreaState.Locked;

    public void InitArea(CityBuildingBaseConfig row)
    {
        m_AddressNumber = row.BaseID;
        m_AreaType = (EMAreaType)row.BaseType;
        m_UnlockLevel = row.UnlockLv;
        m_DefaultBuildingType = (EMBuildingType)row.DefaultBuild;
        m_ShadowTag = row.Shadow;
        m_Node = row.Node;
        m_AreaState = m_AreaType == EMAreaType.BasicBuildingArea ? EMAreaState.Constructed : EMAreaState.Locked;
    }

    /// <summary>Opens the plot; a building that the server put there early keeps it.</summary>
    public void UnlockArea() => m_AreaState = m_BuildingData == null ? EMAreaState.Empty : EMAreaState.Constructed;

    public void ChangeAreaState(EMAreaState state) => m_AreaState = state;

    public void SetBuildingData(BuildingData? building)
    {
        m_BuildingData = building;
        m_AreaState = building == null ? EMAreaState.Empty : EMAreaState.Constructed;
    }

    public void RemoveBuilding() => SetBuildingData(null);
}
