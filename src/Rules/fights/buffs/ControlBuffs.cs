namespace VelkGame;

/// <summary>Takes control buffs (0), harmful (1) or helpful ones (2) off its mounter.</summary>
public sealed class DispelBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override bool Do()
    {
        string which = Kind.Function.ElementAtOrDefault(1) ?? "";
        mounter.EndBuffs(buff => buff.Kind.CanDispel && which switch
        {
            "0" => buff.isContrl,
            "1" => buff.isDeBuff,
            "2" => buff.isBuff,
            _ => true,
        });
        return false;
    }
}

/// <summary>Refuses new control buffs (0), harmful (1) or helpful ones (2).</summary>
public sealed class ImmuneBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    internal bool Refuses(BuffBase buff) => Kind.Function.ElementAtOrDefault(1) switch
    {
        "0" => buff.isContrl,
        "1" => buff.isDeBuff,
        "2" => buff.isBuff,
        _ => false,
    };
}

/// <summary>Brings its mounter back once killed, with a share of its hit points.</summary>
public sealed class ReviveBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override void OnStart() => mounter.rebornAndHPRatio = GetFunctionValue();

    protected override void OnEnd() => mounter.rebornAndHPRatio = 0;
}
