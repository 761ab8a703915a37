namespace VelkGame;

/// <summary>
/// Applies other buffs whenever it's triggered, for example by a hit, a kill, a death, a change of hit points or the end of a
/// round.
/// </summary>
public sealed class DerivativeBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    private float _roundsLeft = kind.Trigger.Condition;
    private Role? _triggeringFighter;

    /// <summary>Handles an event that triggers the buff.</summary>
    internal void HandleTriggerEvent(Role? other)
    {
        _triggeringFighter = other;
        // The new buffs may deal damage, which may trigger further buffs, and so on. The limit keeps this from going on forever.
        Fight.RunWithNestingLimit(TryTrigger);
    }

    protected override void OnStart()
    {
        if (TriggerType == Buff_TriCon.TriConNothing && m_config.MouBout == 0) TryTrigger();
    }

    protected override bool Do()
    {
        bool isTriggered = CheckTriggerCondition();
        if (!isTriggered) return false;

        // After the function code, each part contains a target and the ID of the buff for that target, such as "0;1001".
        foreach (string part in Kind.FunctionParts.Skip(1))
        {
            if (CellParser.ParseInts(part) is not [var aim, var buffId]) continue;

            bool appliesItself = buffId == m_config.ID;
            if (!appliesItself) ApplyBuff(aim, buffId);
        }
        // There's nothing to show here, because the new buffs show their own results.
        return false;
    }

    private void ApplyBuff(int aim, int buffId)
    {
        BuffKind? kind = Fight.Tables.FindBuff(buffId);
        if (kind is null) return;

        foreach (Role target in GetNewBuffTargets(aim)) target.TryAttachAndStartBuff(Create(Fight, kind, attacker, [target]));
    }

    private IReadOnlyList<Role> GetNewBuffTargets(int aim)
    {
        if (aim == (int)Buff_MouObj.TriggerMan && _triggeringFighter is not null) return [_triggeringFighter];
        return Fight.Skills.GetBuffTargets(aim, mounter, skillTargets);
    }

    /// <summary>
    /// Returns whether the buff takes effect now. If the buff waits for a number of rounds, each call counts down one of them.
    /// </summary>
    private bool CheckTriggerCondition()
    {
        (_, float condition, float value) = Kind.Trigger;
        switch (TriggerType)
        {
            case Buff_TriCon.TriConLife:
                float health = mounter.currHp / mounter.maxHp;
                if (condition < 0) return health < value;
                if (condition > 0) return health > value;
                return Math.Abs(health - value) < 0.0001f;

            case Buff_TriCon.TriConWaitBout:
                _roundsLeft--;
                if (_roundsLeft > 0.0001f) return false;
                _roundsLeft = condition;
                return true;

            default:
                return true;
        }
    }
}
