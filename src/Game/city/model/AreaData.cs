namespace VelkGame;

/// <summary>A plot of the city, on which one building can stand.</summary>
public sealed class AreaData
{
    /// <summary>Number of the plot in the tables. On the server, it's the <c>baseId</c> of a building.</summary>
    public int m_AddressNumber { get; private set; }

    public EMAreaType m_AreaType { get; private set; }
    public EMAreaState m_AreaState { get; private set; }

    /// <summary>Name of the shadow that covers the plot while it's locked.</summary>
    public string m_ShadowTag { get; private set; } = "";

    /// <summary>Name of the plot in the scene.</summary>
    public string m_Node { get; private set; } = "";

    /// <summary>Castle level that unlocks the plot.</summary>
    public int m_UnlockLevel { get; private set; }

    public EMBuildingType m_DefaultBuildingType { get; private set; }
    public BuildingData? m_BuildingData { get; private set; }

    /// <summary>Whether the plot is unlocked and meant for resource buildings. It may already have a building.</summary>
    public bool CanHoldResourceBuilding => m_AreaType == EMAreaType.ResourcesBuildingArea && m_AreaState != EMAreaState.Locked;

    public void InitArea(CityBuildingBaseConfig row)
    {
        m_AddressNumber = row.BaseID;
        m_AreaType = (EMAreaType)row.BaseType;
        m_UnlockLevel = row.UnlockLv;
        m_DefaultBuildingType = (EMBuildingType)row.DefaultBuild;
        m_ShadowTag = row.Shadow;
        m_Node = row.Node;
        // Basic plots always have a building. The other plots are unlocked later, depending on the castle's level.
        m_AreaState = m_AreaType == EMAreaType.BasicBuildingArea ? EMAreaState.Constructed : EMAreaState.Locked;
    }

    /// <summary>Unlocks the plot. It may already have a building.</summary>
    public void UnlockArea() => m_AreaState = m_BuildingData == null ? EMAreaState.Empty : EMAreaState.Constructed;

    public void ChangeAreaState(EMAreaState state) => m_AreaState = state;

    public void SetBuildingData(BuildingData? building)
    {
        m_BuildingData = building;
        m_AreaState = building == null ? EMAreaState.Empty : EMAreaState.Constructed;
    }

    public void RemoveBuilding() => SetBuildingData(null);
}
