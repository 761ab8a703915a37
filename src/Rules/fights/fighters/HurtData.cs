namespace VelkGame;

/// <summary>What happened to a fighter since it was last shown, in order.</summary>
public sealed class HurtData
{
    public List<DamageData> DamageDataList { get; } = [];

    public bool isPlayStrike =>
        !DamageDataList.Exists(row => row.DamageType == EMDamageType.AddHP) && DamageDataList.Exists(row => row.DamageValue >= 1);

    public bool isNormAtk => DamageDataList.Exists(row => row.DamageType == EMDamageType.Attack);

    public DamageData? GetSkillDamageData => DamageDataList.Find(row => row.DamageType == EMDamageType.Skill);
}

/// <summary>One number or word over a fighter: damage, healing, energy or a refused buff.</summary>
public sealed record DamageData(
    EMDamageType DamageType, int DamageValue, Role? Attacker, Role? Target, EMRestrainType RestrainType = EMRestrainType.None)
{
    /// <summary>How a hard control holds its target: 1 frozen, 2 stunned.</summary>
    public int extendValue { get; init; }

    public string DamageIconPath { get; init; } = "";

    public int getHurt => DamageType is EMDamageType.Attack or EMDamageType.Skill or EMDamageType.DrainLife
        or EMDamageType.Rebound or EMDamageType.Crit or EMDamageType.Buff ? Math.Abs(DamageValue) : 0;

    public int getCure => DamageType == EMDamageType.AddHP ? Math.Abs(DamageValue) : 0;
}
