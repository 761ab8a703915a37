namespace VelkGame;

/// <summary>
/// A temporary effect on a fighter. This class contains the simple effects, such as shields, attack delays and control effects.
/// More complex ones have classes of their own.
/// </summary>
public class BuffBase
{
    protected BuffBase(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> skillTargets)
    {
        Fight = fight;
        Kind = kind;
        this.attacker = attacker;
        this.skillTargets = skillTargets;
        bout = kind.Config.MouBout;
    }

    public BuffKind Kind { get; }
    public NewBuffListConfig m_config => Kind.Config;
    public Buff_Fuction FunctionType => Kind.Code;
    public Buff_TriCon TriggerType => Kind.Trigger.Kind;

    public Role? attacker { get; }
    public Role mounter { get; private set; } = null!;
    public IReadOnlyList<Role> skillTargets { get; }

    /// <summary>Rounds left.</summary>
    public int bout { get; internal set; }

    /// <summary>Whether this is a copy of another buff. Copies don't share new buffs with a group.</summary>
    public bool IsShareCreate { get; private set; }

    public bool isContrl => m_config.IsControl == 1 && Kind.CanDispel;
    public bool isDeBuff => m_config.IsUseful == 1 && Kind.CanDispel;
    public bool isBuff => m_config.IsUseful == 0 && Kind.CanDispel;
    public bool IsDeBuff => m_config.IsUseful != 0;
    public bool isHaveIcon => m_config.Icon is not ("" or "-" or "0");
    public bool isHaveMark => m_config.Mark is not ("" or "-" or "0");

    protected FightModelBase Fight { get; }

    /// <summary>Returns the buff's strength at the level of its caster's skill.</summary>
    public float GetFunctionValue() => Kind.GetValue(CasterLevel);

    private int CasterLevel => attacker?.data.ActiveSkillLevel ?? 1;

    internal static BuffBase Create(
        FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets, bool isCopy = false)
    {
        BuffBase buff = kind.Code switch
        {
            Buff_Fuction.BuffFucProp => new PropertyBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucLife => new LifeBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucEnergy => new MPBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucHurt => new HurtBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucDispel => new DispelBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucImmune => new ImmuneBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucShare => new ShareBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucRevive => new ReviveBuff(fight, kind, attacker, targets),
            Buff_Fuction.BuffFucHatch => new DerivativeBuff(fight, kind, attacker, targets),
            _ => new BuffBase(fight, kind, attacker, targets),
        };
        buff.IsShareCreate = isCopy;
        return buff;
    }

    /// <summary>Returns whether a fighter meets the condition for getting the buff.</summary>
    internal bool IsConditionMet(Role target)
    {
        (Buff_MouCon condition, float value, float threshold) = Kind.MountCondition;
        return condition switch
        {
            Buff_MouCon.MouConLife => IsHealthBeyondThreshold(target, direction: value, threshold),
            Buff_MouCon.MouConElement => target.data.Element == (int)value,
            Buff_MouCon.MouConGender => target.data.Gender == (int)value,
            Buff_MouCon.MouConProfession => target.data.Profession == (int)value,
            Buff_MouCon.MouConBuffType => target.buffs.Exists(buff => buff.m_config.Classify == (int)value),
            _ => true,
        };
    }

    /// <summary>Compares a fighter's hit points, relative to the maximum, with a threshold.</summary>
    /// <param name="direction">Positive if the hit points must be above the threshold, negative if they must be below it.</param>
    private static bool IsHealthBeyondThreshold(Role target, float direction, float threshold)
    {
        float health = target.currHp / target.maxHp;
        if (direction > 0) return health > threshold;
        return direction < 0 && health < threshold;
    }

    /// <summary>Decides at random whether the buff is applied.</summary>
    internal bool RollChance() => Fight.Random.NextFloat() - Kind.GetProbability(CasterLevel) <= 0;

    internal void Start(Role target)
    {
        mounter = target;
        Fight.View?.HandleBuffStart(this);
        OnStart();
    }

    internal void End()
    {
        OnEnd();
        Fight.View?.HandleBuffEnd(this);
    }

    /// <summary>Applies the effect once and shows the result.</summary>
    internal void TryTrigger()
    {
        bool hasResult = Do();
        if (hasResult) Fight.ShowDamage(mounter);
        Fight.View?.UpdateRole(mounter);
    }

    protected virtual void OnStart() => TryTrigger();

    /// <summary>Applies the effect. Returns whether there's something to show above the fighter.</summary>
    protected virtual bool Do()
    {
        switch (FunctionType)
        {
            case Buff_Fuction.BuffFucShield:
                mounter.Shield += (int)CalculateValue();
                break;
            case Buff_Fuction.BuffFucBout:
                mounter.currAtkFreq += (int)GetFunctionValue();
                break;
            case Buff_Fuction.BuffFucPuniCon:
                mounter.IsControl = true;
                break;
            case Buff_Fuction.BuffFucSilence:
                mounter.IsSilencing = true;
                break;
            case Buff_Fuction.BuffFucPoweCon:
                int pose = CellParser.ParseInt(Kind.Parameter);
                Fight.RecordDamage(mounter, new(EMDamageType.PowControl, 0, attacker, mounter) { extendValue = pose });
                return true;
        }
        return false;
    }

    protected virtual void OnEnd()
    {
        switch (FunctionType)
        {
            case Buff_Fuction.BuffFucShield:
                mounter.Shield = 0;
                break;
            case Buff_Fuction.BuffFucPuniCon:
                mounter.IsControl = false;
                break;
            case Buff_Fuction.BuffFucSilence:
                mounter.IsSilencing = false;
                break;
            // Another buff may still keep the fighter frozen or stunned.
            case Buff_Fuction.BuffFucPoweCon when !mounter.IsPowControl:
                Fight.View?.ResumeAnimation(mounter);
                break;
        }
    }

    /// <summary>
    /// Returns the buff's value. If it's relative to a property of the affected fighter or the caster, the result is rounded up.
    /// </summary>
    protected float CalculateValue(bool includeBuffs = true)
    {
        Role? source = Kind.ValueType switch
        {
            Buff_ValType.RateA => mounter,
            Buff_ValType.RateB => attacker,
            _ => null,
        };
        bool hasProperty = Kind.ValueProperty >= 0;
        if (source is null || !hasProperty) return GetFunctionValue();

        float property = includeBuffs ? source.GetPropValue(Kind.ValueProperty) : source.GetNoBuffPropValue(Kind.ValueProperty);
        return MathF.Ceiling(GetFunctionValue() * property);
    }
}
