using System.Numerics;

namespace VelkGame;

/// <summary>A fighter with its hit points, energy, properties and buffs.</summary>
public abstract class Role
{
    private readonly float[] _buffProperties = new float[FighterData.PropertyCount];
    private int _atkFreqIndex;
    private int _currAtkFreq;
    private float _currHp;
    private float _currMp;

    protected Role(FightModelBase fight, FighterData data, Camp camp)
    {
        Fight = fight;
        this.data = data;
        this.camp = camp;
        Statistics = new StatisticsData(this);
        _currAtkFreq = data.ReadyTurns[0];
        ActiveSkill = fight.Tables.FindSkill(data.ActiveSkill);
        NormalAttack = fight.Tables.FindSkill(data.NormalAttack);
        localPos = GetPosition(data);
        ResetHitPoints();
    }

    public enum Camp
    {
        Red = 0,
        Black = 1,
    }

    public const float maxMp = 10000;

    public FighterData data { get; }
    public Camp camp { get; }
    public SkillKind? ActiveSkill { get; }
    public SkillKind? NormalAttack { get; }

    public int row => data.Row;
    public int column => data.Column;
    public string key => FightBoard.GetKey(row, column);
    public Vector2 localPos { get; }
    public EMElementColor currColor => data.Element is >= 1 and <= 5 ? (EMElementColor)data.Element : EMElementColor.None;
    public int Grade => data.Grade;

    /// <summary>Active buffs, oldest first.</summary>
    public List<BuffBase> buffs { get; } = [];

    /// <summary>What has happened to the fighter and hasn't been shown yet.</summary>
    public HurtData hurtData { get; internal set; } = new();

    internal StatisticsData Statistics { get; }

    public EMAtkType atkType { get; internal set; }
    public List<Role> atkList { get; internal set; } = [];

    /// <summary>Damage factors of the current attack for targets that don't take full damage.</summary>
    internal Dictionary<Role, float> AtkDamageRates { get; } = [];

    public float maxHp { get; private set; }
    public int Shield { get; internal set; }

    /// <summary>Share of the maximum hit points with which the fighter will be revived; 0 if it won't.</summary>
    public float rebornAndHPRatio { get; internal set; }
    public bool rebornTag => rebornAndHPRatio > 0;

    public bool IsControl { get; internal set; }
    public bool IsSilencing { get; internal set; }
    public bool IsPowControl => HasBuff(Buff_Fuction.BuffFucPoweCon);
    public bool IsTaunted => HasBuff(Buff_Fuction.BuffFucSneer);
    public bool IsInvincible => HasBuff(Buff_Fuction.BuffFucGod);
    public bool CritTag => HasBuff(Buff_Fuction.BuffFucCritMark);

    public bool isDie => _currHp <= 0;
    public bool isFullMp => _currMp >= maxMp;

    /// <summary>Whether tapping the fighter casts its skill.</summary>
    public bool isClickSkill => !isDie && isFullMp && Fight.gridType == EMGridType.Select && Fight.comboNum < 1;

    public bool CanAct => !IsPowControl && !IsControl;

    protected FightModelBase Fight { get; }

    public float currHp
    {
        get => _currHp;
        internal set
        {
            if (Math.Abs(_currHp - value) <= 0.001f) return;

            bool isKilled = value <= 0 && _currHp > 0;
            if (isKilled && rebornTag)
            {
                // This revives a hero immediately. A monster keeps its current hit points until its death animation ends.
                StartRecover();
                value = _currHp;
            }
            _currHp = Math.Clamp(value, 0, maxHp);

            if (_currHp == 0) TriggerBuffs(Buff_TriCon.TriConDeath);
            TriggerBuffs(Buff_TriCon.TriConLife);
        }
    }

    /// <summary>Energy. It doesn't change while the fighter is dead.</summary>
    public float currMp
    {
        get => _currMp;
        internal set
        {
            if (!isDie) _currMp = Math.Clamp(value, 0, maxMp);
        }
    }

    /// <summary>Rounds until the next normal attack. At 1, the fighter attacks in the current round.</summary>
    public int currAtkFreq
    {
        get => _currAtkFreq;
        internal set
        {
            _currAtkFreq = value;
            if (value > 0) return;

            _atkFreqIndex = Math.Min(_atkFreqIndex + 1, data.ReadyTurns.Count - 1);
            _currAtkFreq = data.ReadyTurns[_atkFreqIndex];
        }
    }

    public float GetNoBuffPropValue(FightPropertyType type) => data.Properties[(int)type];

    public float GetBuffPropById(FightPropertyType type) => _buffProperties[(int)type];

    public float GetPropValue(FightPropertyType type) => GetNoBuffPropValue(type) + GetBuffPropById(type);

    internal void AddPropertyBonus(FightPropertyType type, float value) => _buffProperties[(int)type] += value;

    /// <summary>Applies the buffs of passive skills and those that the fighter starts with.</summary>
    internal void ApplyInitialBuffs()
    {
        foreach (int id in data.PassiveSkills)
        {
            if (Fight.Tables.FindSkill(id) is not { } skill) continue;

            List<Role> targets = Fight.Targets.SelectTargets(skill, this);
            Fight.Skills.ApplyBuffs(skill.BuffsBefore, this, targets);
            Fight.Skills.ApplyBuffs(skill.BuffsAfter, this, targets);
        }

        foreach (int id in data.EntryBuffs)
        {
            BuffKind? kind = Fight.Tables.FindBuff(id);
            // Mark the buff as a copy, so that it doesn't share later buffs with other fighters.
            if (kind is not null) TryAttachAndStartBuff(BuffBase.Create(Fight, kind, this, [this], isCopy: true));
        }
    }

    internal void ResetHitPoints()
    {
        maxHp = data.HitPoints?.Max ?? GetPropValue(FightPropertyType.Life);
        _currHp = Math.Min(maxHp, data.HitPoints?.Current ?? maxHp);
    }

    /// <summary>
    /// Adds a buff. Returns false if the fighter is immune to it or doesn't meet its condition, or if the buff fails at random.
    /// </summary>
    internal bool TryAttachAndStartBuff(BuffBase buff)
    {
        bool isImmune = buffs.Exists(other => other is ImmuneBuff immunity && immunity.BlocksBuff(buff));
        if (isImmune)
        {
            Fight.RecordDamage(this, new(EMDamageType.Immune, 0, buff.attacker, this));
            return false;
        }
        if (!buff.IsConditionMet(this)) return false;

        bool isSuccessful = buff.RollChance();
        if (!isSuccessful) return false;

        ClearBuff4Repetition(buff.Kind);
        buffs.Add(buff);
        buff.Start(this);
        return true;
    }

    /// <summary>
    /// Makes room for a new buff by removing others of its group, depending on how many are allowed at the same time.
    /// </summary>
    internal void ClearBuff4Repetition(BuffKind kind)
    {
        // BuffID refers to the row with the rules for the buff's whole group.
        NewBuffListConfig? rules = Fight.Tables.FindBuff(kind.Config.BuffID)?.Config;
        if (rules is null) return;

        int category = rules.Classify;
        List<BuffBase> group = category != 0
            ? buffs.FindAll(buff => buff.m_config.Classify == category)
            : buffs.FindAll(buff => buff.m_config.BuffID == rules.BuffID);

        int limit = rules.IsRepetition;
        if (limit <= 0) EndBuffs(group.Contains);
        else if (group.Count >= limit) EndBuff(group[0]);
    }

    internal void EndBuff(BuffBase buff)
    {
        bool isActive = buffs.Remove(buff);
        if (isActive) buff.End();
    }

    internal void EndBuffs(Predicate<BuffBase> condition)
    {
        if (!buffs.Exists(condition)) return;
        foreach (BuffBase buff in buffs.FindAll(condition)) EndBuff(buff);
    }

    internal void ClearControlBuff()
    {
        IsControl = false;
        EndBuffs(buff => buff.FunctionType == Buff_Fuction.BuffFucPuniCon);
    }

    /// <summary>Triggers the buffs that react to an event.</summary>
    /// <param name="other">The other fighter involved: the target of an attack, or the attacker.</param>
    internal void TriggerBuffs(Buff_TriCon trigger, Role? other = null)
    {
        if (!buffs.Exists(ReactsToTrigger)) return;

        foreach (BuffBase buff in buffs.FindAll(ReactsToTrigger))
        {
            // A buff that was triggered earlier in this loop may have ended this one.
            if (buffs.Contains(buff)) ((DerivativeBuff)buff).HandleTriggerEvent(other);
        }

        bool ReactsToTrigger(BuffBase buff) => buff is DerivativeBuff && buff.TriggerType == trigger;
    }

    /// <summary>Starts the revival after the fighter's death; see <see cref="rebornAndHPRatio"/>.</summary>
    protected abstract void StartRecover();

    protected void Recover()
    {
        _currHp = rebornAndHPRatio * maxHp;
        Fight.RecordDamage(this, new(EMDamageType.Revive, (int)MathF.Ceiling(_currHp), null, this));
        EndBuffs(buff => buff.Kind.CanDispel);
        Fight.ShowDamage(this);
        Fight.View?.UpdateRole(this);
    }

    /// <summary>Revives the fighter when the player revives the team.</summary>
    internal void Resurgence()
    {
        currHp = maxHp;
        EndBuffs(buff => buff.Kind.CanDispel);
    }

    /// <summary>Removes the fighter from the fight.</summary>
    internal void Clear()
    {
        EndBuffs(_ => true);
        currHp = 0;
    }

    /// <summary>Returns a fighter's position above the board, in board units.</summary>
    private static Vector2 GetPosition(FighterData data)
    {
        float column = data.Column + data.Skewing * 0.5f;
        float row = FightUtil.mapRow + data.Row * 0.5f;
        float margin = data.Row == 0 ? 45 : 75;
        return new Vector2(column * FightUtil.gridCellSize, row * FightUtil.gridCellSize + margin);
    }

    private bool HasBuff(Buff_Fuction function) => buffs.Exists(buff => buff.FunctionType == function);
}
