namespace VelkGame;

/// <summary>The workshop. It's part of the city, but nothing can be produced there.</summary>
public sealed class WorkShopData : BuildingData
{
    /// <summary>Recipes, by the ID of their table row.</summary>
    public Dictionary<int, CityBuildingWorkshopConfig> m_TrainingTypeDic =>
        field ??= ConfigDataMgr.Instance.GetWorkshopConfigDic();

    public override List<FunctionBtnData> GetFunctionBtnData() => [];
}
