namespace VelkGame;

/// <summary>Calculates what a hit does to both fighters: damage, shields, life drain, rebound and energy.</summary>
public sealed class DamageRules(FightModelBase fight)
{
    private const float MinDamageRatio = 0.3f;

    /// <summary>Applies a hit to a fighter.</summary>
    /// <param name="fixedDamage">
    /// Damage of a buff; 0 to calculate it from the skill and the attacker's attack. The damage of buffs can't be critical or
    /// blocked, and causes no life drain or rebound.
    /// </param>
    public void Hit(SkillKind? skill, Role attacker, Role target, int fixedDamage = 0, bool isSoldier = false, string icon = "")
    {
        var hit = new HitInfo(attacker, target, isSoldier, IsBuff: fixedDamage > 0, icon);
        if (target.IsInvincible)
        {
            Show(hit, EMDamageType.Immune, 0);
            return;
        }

        float damage = GetBaseDamage(hit, skill, fixedDamage);
        if (damage == 0) return;

        // These buffs can still change the bonuses and chances for this hit, but no longer its base damage.
        target.TriggerBuffs(Buff_TriCon.TriConBeAttack, attacker);
        if (!isSoldier) attacker.TriggerBuffs(Buff_TriCon.TriConStartAttack, target);

        float elementFactor = fight.Tables.GetDamageFactor(attacker.data.Element, target.data.Element);
        bool isCritical = target.CritTag || RollChance(attacker, FightPropertyType.Crit, target, FightPropertyType.AntiCrit);
        bool isBlocked = RollChance(target, FightPropertyType.Block, attacker, FightPropertyType.AntiBlock);
        float variation = fight.Random.NextFloat(0.95f, 1.05f);
        float soldierFactor = isSoldier ? fight.SoldierHurtRatio : 1;
        damage = ApplyDamageBonuses(damage * soldierFactor * elementFactor * variation, attacker, target);

        // A critical or blocked hit shows a different number, but the target loses the normal amount.
        if (!hit.IsBuff && isCritical) ShowCriticalHit(hit, damage);
        if (!hit.IsBuff && isBlocked) ShowBlockedHit(hit, damage);

        int loss = (int)MathF.Ceiling(damage);
        bool isAbsorbed = target.Shield > loss;
        int taken = isAbsorbed ? AbsorbDamage(hit, loss) : TakeDamage(target, loss);

        if (hit.IsBuff)
        {
            Show(hit, EMDamageType.Buff, taken);
        }
        else
        {
            bool isNormalHit = !isAbsorbed && !isCritical && !isBlocked;
            if (isNormalHit) ShowNormalHit(hit, skill, taken, elementFactor);
            ApplyLifeDrain(hit, loss);
            ApplyRebound(hit, loss);
        }
        GiveEnergyForHit(hit, taken);
        target.ClearControlBuff();
    }

    /// <summary>Gives a hero the energy from a soldier that found no monster to attack.</summary>
    public void HitWallGatherMp(Role hero)
    {
        float ratio = GetPropertyRatio(hero, FightPropertyType.MissrEnergyGatherStrength, min: 0, max: 3);
        int energy = (int)MathF.Ceiling(ratio * GetSoldierEnergy(hero));
        hero.currMp += energy;
        fight.View?.UpdateRole(hero);
    }

    /// <summary>Applies the hit of a soldier without a hero, which deals a single point of damage.</summary>
    public void HitBySoldierWithoutHero(Role target)
    {
        if (target.Shield >= 1)
        {
            target.Shield--;
            fight.RecordDamage(target, new(EMDamageType.Shield, 1, null, target));
            return;
        }

        target.currHp -= 1;
        target.ClearControlBuff();
        fight.RecordDamage(target, new(EMDamageType.Attack, 1, null, target));
    }

    /// <summary>
    /// Returns the damage after subtracting the target's defense. Bonuses and random effects are applied later.
    /// </summary>
    private static float GetBaseDamage(in HitInfo hit, SkillKind? skill, int fixedHurt)
    {
        float damage = fixedHurt;
        if (!hit.IsBuff)
        {
            float attack = hit.Attacker.GetPropValue(FightPropertyType.Attack);
            damage = skill?.GetDamage(hit.Attacker.data.ActiveSkillLevel, attack) ?? 0;
        }
        float defense = hit.Target.GetPropValue(FightPropertyType.Defense);
        return MathF.Ceiling(Math.Max(damage - defense, damage * MinDamageRatio));
    }

    private void Show(in HitInfo hit, EMDamageType type, int value, EMRestrainType restrainType = EMRestrainType.None) =>
        fight.RecordDamage(hit.Target, new(type, value, hit.Attacker, hit.Target, restrainType) { DamageIconPath = hit.Icon });

    private void ShowCriticalHit(in HitInfo hit, float damage)
    {
        float strength = GetPropertyRatio(hit.Attacker, FightPropertyType.CritStrength, min: 1.5f, max: 2);
        Show(hit, EMDamageType.Crit, (int)(damage * strength));
        if (!hit.IsSoldier) hit.Attacker.TriggerBuffs(Buff_TriCon.TriConCrit, hit.Target);
    }

    private void ShowBlockedHit(in HitInfo hit, float damage)
    {
        float strength = GetPropertyRatio(hit.Target, FightPropertyType.BlockStrength, min: 0.25f, max: 0.5f);
        Show(hit, EMDamageType.Parry, (int)(damage * (1 - strength)));
        if (!hit.IsSoldier) hit.Target.TriggerBuffs(Buff_TriCon.TriConBlock, hit.Attacker);
    }

    private void ShowNormalHit(in HitInfo hit, SkillKind? skill, int taken, float elementFactor)
    {
        EMDamageType type = skill?.Config.Type == 0 ? EMDamageType.Attack : EMDamageType.Skill;
        Show(hit, type, taken, GetElementAdvantage(elementFactor));
    }

    /// <summary>
    /// Subtracts the damage from the target's shield, which must be strong enough to absorb all of it. Returns the damage.
    /// </summary>
    private int AbsorbDamage(in HitInfo hit, int loss)
    {
        hit.Target.Shield -= loss;
        Show(hit, EMDamageType.Shield, loss);
        return loss;
    }

    /// <summary>
    /// Breaks the target's shield and applies the rest of the damage. Returns the hit points that the target has lost.
    /// </summary>
    private static int TakeDamage(Role target, int loss)
    {
        float rest = loss - target.Shield;
        int taken = (int)rest;
        // If several buffs share the damage, the last one determines how much is left for the target.
        foreach (ShareBuff share in target.buffs.OfType<ShareBuff>().ToArray()) taken = share.ShareDamage(rest);

        target.currHp -= taken;
        target.Shield = 0;
        target.EndBuffs(buff => buff.FunctionType == Buff_Fuction.BuffFucShield);
        return taken;
    }

    /// <summary>Heals the attacker by a share of the damage.</summary>
    private void ApplyLifeDrain(in HitInfo hit, int loss)
    {
        Role attacker = hit.Attacker;
        float drain = attacker.GetPropValue(FightPropertyType.DrainLifeStrength)
            + hit.Target.GetPropValue(FightPropertyType.ByDrainHp);
        if (drain <= 0) return;

        int healed = (int)MathF.Ceiling(Math.Min(drain / 10000, 1) * loss);
        Show(hit, EMDamageType.DrainLife, healed);
        if (!attacker.isDie) attacker.currHp += healed;
    }

    /// <summary>Deals a share of the damage back to the attacker.</summary>
    private void ApplyRebound(in HitInfo hit, int loss)
    {
        float rebound = hit.Target.GetPropValue(FightPropertyType.ReboundStrength);
        if (rebound <= 0) return;

        int returned = (int)MathF.Ceiling(Math.Min(rebound / 10000, 1) * loss);
        hit.Attacker.currHp -= returned;
        Show(hit, EMDamageType.Rebound, returned);
    }

    /// <summary>
    /// Gives energy to the target for the damage it has taken. If a soldier attacked, its hero gains energy, too.
    /// </summary>
    private void GiveEnergyForHit(in HitInfo hit, int taken)
    {
        if (hit.IsSoldier)
        {
            int energy = GetSoldierEnergy(hit.Attacker);
            Show(hit, EMDamageType.AddMP, energy);
            hit.Attacker.currMp += energy;
        }

        // Losing all hit points would give 125% of the maximum energy.
        Role target = hit.Target;
        float lostShare = taken / target.maxHp;
        float energyForLoss = lostShare * Role.maxMp * 1.25f;
        float gatherPercentage = target.GetPropValue(FightPropertyType.NormalEnergyGatherStrength);
        int gained = (int)MathF.Ceiling(Math.Max(0, gatherPercentage * energyForLoss / 100));
        // The target gains this energy, so its record names the two fighters the other way around.
        fight.RecordDamage(target, new(EMDamageType.AddMP, gained, target, hit.Attacker) { DamageIconPath = hit.Icon });
        target.currMp += gained;
    }

    private int GetSoldierEnergy(Role hero)
    {
        float ratio = Math.Clamp(hero.GetPropValue(FightPropertyType.NormalEnergyGatherStrength) / 100, 0, 2);
        return (int)MathF.Ceiling(fight.ElementEnergy * ratio);
    }

    /// <summary>
    /// Rolls whether a fighter lands a critical hit or blocks a hit. The opponent's resistance reduces the probability.
    /// </summary>
    private bool RollChance(Role role, FightPropertyType chance, Role opponent, FightPropertyType resistance)
    {
        float probability = Math.Min(1, (role.GetPropValue(chance) - opponent.GetPropValue(resistance)) / 10000);
        return fight.Random.NextFloat() - probability <= 0;
    }

    /// <summary>
    /// Applies the attacker's bonuses against this kind of target, and the target's resistances to this kind of attacker. There's
    /// one property for each element (1 to 5), gender (women, men) and profession (1 to 3), with consecutive numbers.
    /// </summary>
    private static float ApplyDamageBonuses(float damage, Role attacker, Role target)
    {
        float toAll = GetPropertyRatio(attacker, FightPropertyType.ToAllHarmStrength, min: 0, max: 2)
            * attacker.AtkDamageRates.GetValueOrDefault(target, 1);
        // Don't change the order of the factors: with single precision, the result would be rounded differently.
        return damage * toAll
            * GetGroupDamageFactor(attacker, FightPropertyType.ToRedHarmStrength, member: target.data.Element, size: 5)
            * GetGroupDamageFactor(attacker, FightPropertyType.ToWomanHarmStrength, member: GetGenderIndex(target), size: 2)
            * GetGroupDamageFactor(attacker, FightPropertyType.ToAttackHarmStrength, member: target.data.Profession, size: 3)
            * GetGroupDamageFactor(target, FightPropertyType.BearAttackHarmStrength, member: attacker.data.Profession, size: 3)
            * GetPropertyRatio(target, FightPropertyType.BearAllHarmStrength, min: 0, max: 2)
            * GetGroupDamageFactor(target, FightPropertyType.BearRedHarmStrength, member: attacker.data.Element, size: 5)
            * GetGroupDamageFactor(target, FightPropertyType.BearWomanHarmStrength, member: GetGenderIndex(attacker), size: 2);
    }

    private static int GetGenderIndex(Role role) => role.data.Gender == 1 ? 2 : 1;

    /// <summary>
    /// Returns the damage factor for a member of a group, such as one of the five elements; 1 if the group has no such member.
    /// </summary>
    /// <param name="first">The property for member 1. Those for the other members follow it.</param>
    private static float GetGroupDamageFactor(Role role, FightPropertyType first, int member, int size) =>
        member >= 1 && member <= size ? GetPropertyRatio(role, first + member - 1, min: 0, max: 2) : 1;

    private static float GetPropertyRatio(Role role, FightPropertyType type, float min, float max) =>
        Math.Clamp(role.GetPropValue(type) / 10000, min, max);

    private static EMRestrainType GetElementAdvantage(float elementFactor)
    {
        if (Math.Abs(elementFactor - 1) < 0.0001f) return EMRestrainType.None;
        return elementFactor < 1 ? EMRestrainType.Weak : EMRestrainType.Strong;
    }

    /// <summary>The data of a hit that doesn't change while the hit is applied.</summary>
    /// <param name="IsBuff">Whether the damage comes from a buff, not from an attack or skill.</param>
    /// <param name="Icon">Icon that's shown with the damage.</param>
    private readonly record struct HitInfo(Role Attacker, Role Target, bool IsSoldier, bool IsBuff, string Icon);
}
