/*
 * Adds the alliance hall button after the base building's buttons.
 */
namespace VelkGame;

public sealed class AllianceHallData : BuildingData
{
    public override List<FunctionBtnData> GetFunctionBtnData() =>
        [.. base.GetFunctionBtnData(), new(EMFunctionBtnType.AllianceHall)];
}
