namespace VelkGame;

/// <summary>
/// One attribute of a hero. What contributes to it goes into one of five sums, and the value is
/// E + (C + A × (1 + B)) × (1 + D): A is the base, B a rate on it, C a flat amount after that, D a rate on the whole,
/// E a flat amount at the end.
/// </summary>
public sealed class DevelopPropertyItem(PanelAttributeShowConfig config)
{
    private float _a = config.Default;
    private float _b, _c, _d, _e;

    public PanelAttributeShowConfig m_Config { get; } = config;
    public FightPropertyType m_Type => (FightPropertyType)m_Config.Indexes;
    public EMPropertyShowType m_ShowType => (EMPropertyShowType)m_Config.ShowMode;
    public EMPropertyValueType m_ValueType => (EMPropertyValueType)m_Config.ValueMode;

    /// <summary>The value as whole number, cut toward zero.</summary>
    public long _value
    {
        get
        {
            float based = _a * (_b + 1);
            return (long)(_e + (_c + based) * (_d + 1));
        }
    }

    public float m_TrueValue => _value;

    /// <summary>What the attribute adds to the hero's power.</summary>
    public int m_Power => (int)MathF.Floor((m_TrueValue - m_Config.Default) * m_Config.Fighting);

    public bool IsDefaultValue => m_TrueValue == m_Config.Default;

    public void AddToA(float value) => _a += value;
    public void AddToB(float value) => _b += value;
    public void AddToC(float value) => _c += value;
    public void AddToD(float value) => _d += value;
    public void AddToE(float value) => _e += value;

    public string GetFixedValue()
    {
        float value = m_TrueValue;
        return m_ValueType switch
        {
            EMPropertyValueType.DivideFloat => Text(value / 10000, "f2"),
            EMPropertyValueType.Divide => Text(value / 100, "G7") + "%",
            EMPropertyValueType.MinusDivide => Text(MathF.Round((value - m_Config.Default) / 100), "f0") + "%",
            EMPropertyValueType.DivideF2 => Text(value / 100, "f2"),
            _ => Text(value, "f0"),
        };
    }

    private static string Text(float value, string format) => MathF.Abs(value).ToString(format);
}
