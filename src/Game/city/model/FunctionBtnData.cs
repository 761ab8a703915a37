namespace VelkGame;

/// <summary>One button of the ring around a tapped building.</summary>
public sealed record FunctionBtnData(EMFunctionBtnType m_Type, int m_Cost = 0);
