namespace VelkGame;

/// <summary>Changes a property for as long as the buff lasts.</summary>
public sealed class PropertyBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    private readonly FightPropertyType _property = (FightPropertyType)CellParser.ParseInt(kind.Parameter);
    private float _totalChange;

    protected override bool Do()
    {
        float change = MathF.Ceiling(CalculateValue(includeBuffs: false));
        mounter.AddPropertyBonus(_property, change);
        _totalChange += change;
        return false;
    }

    protected override void OnEnd() => mounter.AddPropertyBonus(_property, -_totalChange);
}

/// <summary>
/// Heals a fighter, or removes hit points regardless of defense. Has no effect on dead fighters, even if a soldier that arrives
/// late triggers the buff.
/// </summary>
public sealed class LifeBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override bool Do()
    {
        if (mounter.isDie) return false;
        int change = (int)MathF.Ceiling(CalculateValue());
        mounter.currHp += change;
        EMDamageType type = change >= 1 ? EMDamageType.AddHP : EMDamageType.Skill;
        Fight.RecordDamage(mounter, new(type, change, attacker, mounter));
        return true;
    }
}

/// <summary>Adds or removes energy.</summary>
public sealed class MPBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override bool Do()
    {
        bool isRelative = Kind.ValueType is Buff_ValType.RateA or Buff_ValType.RateB;
        float unit = isRelative ? Role.maxMp : 1;
        int change = (int)MathF.Ceiling(GetFunctionValue() * unit);
        mounter.currMp += change;
        // A gain is marked like an attack with an element advantage, a loss like one with a disadvantage.
        EMRestrainType mark = change >= 1 ? EMRestrainType.Strong : EMRestrainType.Weak;
        Fight.RecordDamage(mounter, new(EMDamageType.AddMP, change, attacker, mounter, mark));
        return true;
    }
}

/// <summary>Deals damage that depends on defense and other properties, like that of an attack.</summary>
public sealed class HurtBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    protected override bool Do()
    {
        int hurt = (int)CalculateValue();
        if (hurt < 1 || attacker is null) return false;

        Fight.Damage.Hit(skill: null, attacker, mounter, hurt, icon: Kind.Parameter);
        return true;
    }
}
