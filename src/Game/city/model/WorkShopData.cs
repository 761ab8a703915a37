namespace VelkGame;

/// <summary>The workshop. It stands in the city, but nothing can be ordered there.</summary>
public sealed class WorkShopData : BuildingData
{
    /// <summary>What it could craft, by the id of the row.</summary>
    public Dictionary<int, CityBuildingWorkshopConfig> m_TrainingTypeDic =>
        field ??= ConfigDataMgr.Instance.GetWorkshopConfigDic();

    public override List<FunctionBtnData> GetFunctionBtnData() => [];
}
