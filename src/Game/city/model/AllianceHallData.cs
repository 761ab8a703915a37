namespace VelkGame;

/// <summary>The alliance's building in the city.</summary>
public sealed class AllianceHallData : BuildingData
{
    public override List<FunctionBtnData> GetFunctionBtnData() =>
        [.. base.GetFunctionBtnData(), new(EMFunctionBtnType.AllianceHall)];
}
