namespace VelkGame;

/// <summary>One of the buttons around a selected building.</summary>
/// <param name="m_Cost">Price in diamonds; 0 if it's free.</param>
public sealed record FunctionBtnData(EMFunctionBtnType m_Type, int m_Cost = 0);
