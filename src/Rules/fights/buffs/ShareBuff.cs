namespace VelkGame;

/// <summary>Divides the damage to a fighter among a group. With the parameter "1", the group also shares new buffs.</summary>
public sealed class ShareBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    private readonly List<Role> _group = [];

    private bool SharesBuffs => Kind.Parameter == "1";

    protected override void OnStart()
    {
        _group.AddRange(Fight.Skills.GetBuffTargets(Kind, attacker ?? mounter, skillTargets));
        if (_group.Count < 2) mounter.EndBuff(this);
    }

    /// <summary>Deals equal shares of the damage to the rest of the group. Returns the fighter's own share.</summary>
    internal int ShareDamage(float damage)
    {
        int part = (int)MathF.Ceiling(damage / _group.Count);
        // The damage may end this buff, which changes the group, so use a copy.
        foreach (Role member in _group.ToArray())
        {
            if (member == mounter) continue;
            member.currHp -= part;
            Fight.RecordDamage(member, new(EMDamageType.Attack, part, attacker, member));
            Fight.ShowDamage(member);
        }
        return part;
    }

    /// <summary>Applies a copy of a new buff to every member of the group.</summary>
    internal void ShareBuffWithGroup(BuffBase buff)
    {
        if (!SharesBuffs || IsShareCreate || buff is ShareBuff) return;

        foreach (Role member in _group.ToArray())
            member.TryAttachAndStartBuff(Create(Fight, buff.Kind, member, skillTargets, isCopy: true));
    }

    protected override void OnEnd()
    {
        _group.Remove(mounter);
        if (_group.Count == 1) EndShareBuff(_group[0]);
        _group.Clear();
    }

    /// <summary>Ends the buff of the last fighter in the group, who has nobody left to share damage with.</summary>
    private static void EndShareBuff(Role last)
    {
        BuffBase? share = last.buffs.Find(buff => buff is ShareBuff);
        if (share is not null) last.EndBuff(share);
    }
}
