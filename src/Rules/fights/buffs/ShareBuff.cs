namespace VelkGame;

/// <summary>Spreads the damage that its mounter takes over a group, and with kind 1 the buffs that it is offered too.</summary>
public sealed class ShareBuff(FightModelBase fight, BuffKind kind, Role? attacker, IReadOnlyList<Role> targets)
    : BuffBase(fight, kind, attacker, targets)
{
    private readonly List<Role> _group = [];

    private bool SharesBuffs => Kind.Function.ElementAtOrDefault(1) == "1";

    protected override void OnStart()
    {
        _group.AddRange(Fight.Skills.MountTargets(Kind, attacker ?? mounter, skillTargets));
        if (_group.Count < 2) mounter.EndBuff(this);
    }

    /// <summary>What the mounter keeps of a loss; the others take as much at once.</summary>
    internal int Share(float loss)
    {
        int part = (int)MathF.Ceiling(loss / _group.Count);
        foreach (Role member in _group.ToArray())
        {
            if (member == mounter) continue;
            member.currHp -= part;
            Fight.AddDamage(member, new(EMDamageType.Attack, part, attacker, member));
            Fight.ShowStrike(member);
        }
        return part;
    }

    /// <summary>Offers a copy of a buff that the mounter was offered to the whole group.</summary>
    internal void PassOn(BuffBase offered)
    {
        if (!SharesBuffs || IsShareCreate || offered is ShareBuff) return;
        foreach (Role member in _group.ToArray())
            member.TryAttachAndStartBuff(Create(Fight, offered.Kind, member, skillTargets, isCopy: true));
    }

    protected override void OnEnd()
    {
        _group.Remove(mounter);
        if (_group is [var last] && last.buffs.Find(buff => buff is ShareBuff) is { } lonely) last.EndBuff(lonely);
        _group.Clear();
    }
}
