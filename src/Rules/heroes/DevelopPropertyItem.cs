namespace VelkGame;

/// <summary>
/// One attribute of a hero. Everything that affects the attribute is added to one of five sums: A is the base value, B a rate
/// that only increases A, C an amount, D a rate that increases both A and C, and E an amount that no rate increases. The value is
/// E + (C + A × (1 + B)) × (1 + D).
/// </summary>
public sealed class DevelopPropertyItem(PanelAttributeShowConfig config)
{
    private float _a = config.Default;
    private float _b, _c, _d, _e;

    public PanelAttributeShowConfig m_Config { get; } = config;
    public FightPropertyType m_Type => (FightPropertyType)m_Config.Indexes;
    public EMPropertyShowType m_ShowType => (EMPropertyShowType)m_Config.ShowMode;
    public EMPropertyValueType m_ValueType => (EMPropertyValueType)m_Config.ValueMode;

    /// <summary>The value as a whole number, rounded toward zero.</summary>
    public long _value
    {
        get
        {
            float baseValue = _a * (_b + 1);
            return (long)(_e + (_c + baseValue) * (_d + 1));
        }
    }

    public float m_TrueValue => _value;

    /// <summary>What the attribute contributes to the hero's power.</summary>
    public int m_Power => (int)MathF.Floor((m_TrueValue - m_Config.Default) * m_Config.Fighting);

    public bool IsDefaultValue => m_TrueValue == m_Config.Default;

    public void AddToA(float value) => _a += value;
    public void AddToB(float value) => _b += value;
    public void AddToC(float value) => _c += value;
    public void AddToD(float value) => _d += value;
    public void AddToE(float value) => _e += value;

    /// <summary>
    /// Formats the value. Percentages and fractions are stored as whole numbers, so they're divided by 100 or 10,000 first.
    /// </summary>
    public string GetFixedValue()
    {
        float value = m_TrueValue;
        return m_ValueType switch
        {
            EMPropertyValueType.DivideFloat => Format(value / 10000, "f2"),
            EMPropertyValueType.Divide => Format(value / 100, "G7") + "%",
            EMPropertyValueType.MinusDivide => Format(MathF.Round((value - m_Config.Default) / 100), "f0") + "%",
            EMPropertyValueType.DivideF2 => Format(value / 100, "f2"),
            _ => Format(value, "f0"),
        };
    }

    private static string Format(float value, string format) => MathF.Abs(value).ToString(format);
}
