namespace VelkGame;

/// <summary>One buff in the tip of a fighter: how strong it is and how long it stays.</summary>
public sealed record FightHeroTipsBuffData(BuffBase buff, float addValue, int addValueType, int bout)
{
    /// <param name="buff">Shows the value that its caster's skill gives it; a shield, what is left of it.</param>
    public FightHeroTipsBuffData(BuffBase buff) : this(
        buff, buff.FunctionType == Buff_Fuction.BuffFucShield ? buff.mounter.Shield : buff.GetFunctionValue(),
        (int)buff.Kind.ValueType, buff.bout)
    {
    }

    /// <summary>
    /// An amount, or a share in per cent: kept in hundredths of a per cent by type 1, as a fraction by the others.
    /// </summary>
    public string GetAddValue => addValueType == 0 || buff.FunctionType == Buff_Fuction.BuffFucShield
        ? $"{(int)Math.Abs(addValue)}"
        : $"{Math.Abs(addValue) * (addValueType == 1 ? 0.01f : 100):f1}%";
}
