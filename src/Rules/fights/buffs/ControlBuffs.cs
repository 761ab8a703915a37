namespace VelkGame;

/// <summary>
/// Removes buffs from a fighter. The parameter says which: control effects (0), debuffs (1) or helpful buffs (2).
/// </summary>
public sealed class DispelBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override bool Do()
    {
        mounter.EndBuffs(buff => buff.Kind.CanDispel && MustRemove(buff));
        return false;
    }

    private bool MustRemove(BuffBase buff) => Kind.Parameter switch
    {
        "0" => buff.isContrl,
        "1" => buff.isDeBuff,
        "2" => buff.isBuff,
        _ => true,
    };
}

/// <summary>
/// Protects a fighter from new buffs. The parameter says which: control effects (0), debuffs (1) or helpful buffs (2).
/// </summary>
public sealed class ImmuneBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    internal bool BlocksBuff(BuffBase buff) => Kind.Parameter switch
    {
        "0" => buff.isContrl,
        "1" => buff.isDeBuff,
        "2" => buff.isBuff,
        _ => false,
    };
}

/// <summary>Revives a fighter after its death, with a share of its maximum hit points.</summary>
public sealed class ReviveBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override void OnStart() => mounter.rebornAndHPRatio = GetFunctionValue();

    protected override void OnEnd() => mounter.rebornAndHPRatio = 0;
}
