namespace VelkGame;

/// <summary>Applies the hits and buffs of skills.</summary>
public sealed class SkillController(FightModelBase fight)
{
    /// <summary>Casts a skill on the targets that were selected at the start of the attack.</summary>
    public void CastSkill(SkillKind skill, Role attacker)
    {
        Role[] targets = [.. attacker.atkList];
        ApplyBuffs(skill.BuffsBefore, attacker, targets);
        foreach (Role target in targets) fight.Damage.Hit(skill, attacker, target);
        ApplyBuffs(skill.BuffsAfter, attacker, targets);

        // The reduced damage of area skills doesn't apply to later attacks.
        attacker.AtkDamageRates.Clear();

        foreach (Role role in fight.Roles.GetRoles()) role.EndBuffs(buff => buff.bout < 1);
        foreach (Role target in targets)
            if (target.isDie) attacker.TriggerBuffs(Buff_TriCon.TriConKillTarget);
    }

    /// <summary>
    /// Handles the arrival of a soldier. It deals the damage of its hero's normal attack or, if there's no target, only gives the
    /// hero energy.
    /// </summary>
    public void HandleSoldierHit(SoldierData soldier)
    {
        HeroData? hero = soldier.hero;
        MonsterData? target = soldier.monsterData;
        if (hero is null)
        {
            if (target is not null) fight.Damage.HitBySoldierWithoutHero(target);
        }
        else if (target is null)
        {
            fight.Damage.HitWallGatherMp(hero);
        }
        else if (hero.NormalAttack is not null)
        {
            fight.Damage.Hit(hero.NormalAttack, hero, target, isSoldier: true);
        }
    }

    /// <summary>
    /// Applies buffs to their targets. If a target has a buff that shares new ones with a group, the whole group gets them.
    /// </summary>
    public void ApplyBuffs(IEnumerable<BuffKind> buffs, Role caster, IReadOnlyList<Role> skillTargets)
    {
        foreach (BuffKind kind in buffs)
        {
            Role[] buffTargets = [.. GetBuffTargets(kind, caster, skillTargets)];
            foreach (Role target in buffTargets)
            {
                var buff = BuffBase.Create(fight, kind, caster, skillTargets);
                target.TryAttachAndStartBuff(buff);

                // Sharing a buff changes the list of the target's buffs, so use a copy.
                ShareBuff[] shares = [.. target.buffs.OfType<ShareBuff>()];
                foreach (ShareBuff share in shares) share.ShareBuffWithGroup(buff);
            }
        }
    }

    public IReadOnlyList<Role> GetBuffTargets(BuffKind kind, Role caster, IReadOnlyList<Role> skillTargets) =>
        GetBuffTargets(kind.Config.MouObj, caster, skillTargets);

    /// <summary>Returns the fighters that get a buff.</summary>
    /// <param name="aim">A value of <see cref="Buff_MouObj"/>.</param>
    public IReadOnlyList<Role> GetBuffTargets(int aim, Role caster, IReadOnlyList<Role> skillTargets) =>
        aim is (int)Buff_MouObj.SkillTarget or (int)Buff_MouObj.TriggerMan
            ? skillTargets
            : fight.Targets.GetTargetGroup(aim, caster, fallBack: false);
}
