namespace VelkGame;

/// <summary>The damage and other effects on a fighter that haven't been shown yet, in order.</summary>
public sealed class HurtData
{
    public List<DamageData> DamageDataList { get; } = [];

    public bool isPlayStrike =>
        !DamageDataList.Exists(row => row.DamageType == EMDamageType.AddHP) && DamageDataList.Exists(row => row.DamageValue >= 1);

    public bool isNormAtk => DamageDataList.Exists(row => row.DamageType == EMDamageType.Attack);

    public DamageData? GetSkillDamageData => DamageDataList.Find(row => row.DamageType == EMDamageType.Skill);
}

/// <summary>A number or word that appears above a fighter, for example for damage, healing, energy or a blocked buff.</summary>
public sealed record DamageData(
    EMDamageType DamageType, int DamageValue, Role? Attacker, Role? Target, EMRestrainType RestrainType = EMRestrainType.None)
{
    /// <summary>Pose of a fighter that can't act: 1 for frozen, 2 for stunned.</summary>
    public int extendValue { get; init; }

    public string DamageIconPath { get; init; } = "";

    public int getHurt
    {
        get
        {
            bool isDamage = DamageType is EMDamageType.Attack or EMDamageType.Skill or EMDamageType.DrainLife
                or EMDamageType.Rebound or EMDamageType.Crit or EMDamageType.Buff;
            return isDamage ? Math.Abs(DamageValue) : 0;
        }
    }

    public int getCure => DamageType == EMDamageType.AddHP ? Math.Abs(DamageValue) : 0;
}
