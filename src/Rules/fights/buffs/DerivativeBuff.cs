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
    internal void HandleEvent(Role? other)
    {
        _triggeringFighter = other;
        // The new buffs may deal damage, which may trigger further buffs. Without a limit, two of them could trigger each other
        // forever.
        Fight.RunTriggered(TryTrigger);
    }

    protected override void OnStart()
    {
        if (TriggerType == Buff_TriCon.TriConNothing && m_config.MouBout == 0) TryTrigger();
    }

    protected override bool Do()
    {
        if (!IsTriggered()) return false;
        foreach (string pair in Kind.Function.Skip(1))
        {
            if (CellParser.ParseInts(pair) is not [var aim, var id] || id == m_config.ID) continue;
            if (Fight.Tables.FindBuff(id) is not { } derived) continue;
            IReadOnlyList<Role> found = aim == (int)Buff_MouObj.TriggerMan && _triggeringFighter is not null
                ? [_triggeringFighter]
                : Fight.Skills.GetBuffTargets(aim, mounter, skillTargets);
            foreach (Role target in found) target.TryAttachAndStartBuff(Create(Fight, derived, attacker, [target]));
        }
        return false;
    }

    private bool IsTriggered()
    {
        (_, float condition, float value) = Kind.Trigger;
        switch (TriggerType)
        {
            case Buff_TriCon.TriConLife:
                float health = mounter.currHp / mounter.maxHp;
                return condition < 0 ? health < value : condition > 0 ? health > value : Math.Abs(health - value) < 0.0001f;
            case Buff_TriCon.TriConWaitBout:
                if (--_roundsLeft > 0.0001f) return false;
                _roundsLeft = condition;
                return true;
            default:
                return true;
        }
    }
}
