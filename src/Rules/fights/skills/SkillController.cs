namespace VelkGame;

/// <summary>Casts: the buffs before the hits, the hits, the buffs after them, and what a kill sets off.</summary>
public sealed class SkillController(FightModelBase fight)
{
    /// <summary>The attacker's skill or attack reaches the targets that it chose when it began.</summary>
    public void Cast(SkillKind skill, Role attacker)
    {
        Role[] targets = [.. attacker.atkList];
        Mount(skill.BuffsBefore, attacker, targets);
        foreach (Role target in targets) fight.Damage.Hit(skill, attacker, target);
        Mount(skill.BuffsAfter, attacker, targets);
        // The attacker's later blows are worth the same on everybody.
        attacker.AtkDamageRates.Clear();

        foreach (Role role in fight.Roles.GetRoles()) role.EndBuffs(buff => buff.bout < 1);
        foreach (Role target in targets)
            if (target.isDie) attacker.Raise(Buff_TriCon.TriConKillTarget);
    }

    /// <summary>A soldier arrives: its hero's normal attack on the monster, or energy alone when there was none.</summary>
    public void SoldierHit(SoldierData soldier)
    {
        if (soldier.hero is { } hero)
        {
            if (soldier.monsterData is not { } target) fight.Damage.HitWallGatherMp(hero);
            else if (hero.NormalAttack is { } attack) fight.Damage.Hit(attack, hero, target, isSoldier: true);
        }
        else if (soldier.monsterData is { } target)
        {
            fight.Damage.Scratch(target);
        }
    }

    public void Mount(IEnumerable<BuffKind> buffs, Role caster, IReadOnlyList<Role> skillTargets)
    {
        foreach (BuffKind kind in buffs)
        {
            foreach (Role target in MountTargets(kind, caster, skillTargets).ToArray())
            {
                var buff = BuffBase.Create(fight, kind, caster, skillTargets);
                target.TryAttachAndStartBuff(buff);
                foreach (ShareBuff share in target.buffs.OfType<ShareBuff>().ToArray()) share.PassOn(buff);
            }
        }
    }

    public IReadOnlyList<Role> MountTargets(BuffKind kind, Role caster, IReadOnlyList<Role> skillTargets) =>
        MountTargets(kind.Config.MouObj, caster, skillTargets);

    /// <summary>Who gets a buff, by <see cref="Buff_MouObj"/>: a row of a side, or the skill's targets.</summary>
    public IReadOnlyList<Role> MountTargets(int aim, Role caster, IReadOnlyList<Role> skillTargets) =>
        aim is (int)Buff_MouObj.SkillTarget or (int)Buff_MouObj.TriggerMan
            ? skillTargets
            : fight.Targets.InRange(aim, caster, fallBack: false);
}
