namespace VelkGame;

/// <summary>A buff in a fighter's tooltip, with its strength and the number of rounds left.</summary>
public sealed record FightHeroTipsBuffData(BuffBase buff, float addValue, int addValueType, int bout)
{
    public FightHeroTipsBuffData(BuffBase buff) : this(buff, GetBuffStrength(buff), (int)buff.Kind.ValueType, buff.bout)
    {
    }

    /// <summary>
    /// The buff's strength as text, such as "120" or "15.0%". Percentages of the type ValueB are stored in hundredths of a
    /// percent, those of the other types as fractions.
    /// </summary>
    public string GetAddValue
    {
        get
        {
            var type = (Buff_ValType)addValueType;
            float strength = Math.Abs(addValue);
            if (type == Buff_ValType.ValueA || IsShield(buff)) return $"{(int)strength}";

            float percentage = type == Buff_ValType.ValueB ? strength * 0.01f : strength * 100;
            return $"{percentage:f1}%";
        }
    }

    /// <summary>Returns the buff's strength or, for a shield, the damage that it can still absorb.</summary>
    private static float GetBuffStrength(BuffBase buff) => IsShield(buff) ? buff.mounter.Shield : buff.GetFunctionValue();

    private static bool IsShield(BuffBase buff) => buff.FunctionType == Buff_Fuction.BuffFucShield;
}
