namespace VelkGame;

/// <summary>Calculates what a hit does to both fighters: damage, shields, life drain, rebound and energy.</summary>
public sealed class DamageRules(FightModelBase fight)
{
    private const float MinDamageRatio = 0.3f;

    /// <summary>Applies a hit to a fighter.</summary>
    /// <param name="fixedHurt">
    /// Damage of a buff; 0 to calculate it from the skill and the attacker's attack. The damage of buffs can't be critical or
    /// blocked, and causes no life drain or rebound.
    /// </param>
    public void Hit(SkillKind? skill, Role attacker, Role target, int fixedHurt = 0, bool isSoldier = false, string icon = "")
    {
        void Add(DamageData row) => fight.AddDamage(target, row with { DamageIconPath = icon });

        if (target.IsInvincible)
        {
            Add(new(EMDamageType.Immune, 0, attacker, target));
            return;
        }

        bool isBuff = fixedHurt > 0;
        float raw = isBuff
            ? fixedHurt
            : skill?.GetDamage(attacker.data.ActiveSkillLevel, attacker.GetPropValue(FightPropertyType.Attack)) ?? 0;
        float damage = MathF.Ceiling(Math.Max(raw - target.GetPropValue(FightPropertyType.Defense), raw * MinDamageRatio));
        if (damage == 0) return;

        target.TriggerBuffs(Buff_TriCon.TriConBeAttack, attacker);
        if (!isSoldier) attacker.TriggerBuffs(Buff_TriCon.TriConStartAttack, target);

        float restraint = fight.Tables.GetDamageFactor(attacker.data.Element, target.data.Element);
        bool isCritical = target.CritTag || RollChance(attacker, FightPropertyType.Crit, target, FightPropertyType.AntiCrit);
        bool isBlocked = RollChance(target, FightPropertyType.Block, attacker, FightPropertyType.AntiBlock);
        float spread = fight.Random.NextFloat(0.95f, 1.05f);
        damage = ApplyBonuses(damage * (isSoldier ? fight.SoldierHurtRatio : 1) * restraint * spread, attacker, target);

        if (!isBuff && isCritical)
        {
            float strength = GetRatio(attacker, FightPropertyType.CritStrength, 1.5f, 2);
            Add(new(EMDamageType.Crit, (int)(damage * strength), attacker, target));
            if (!isSoldier) attacker.TriggerBuffs(Buff_TriCon.TriConCrit, target);
        }
        if (!isBuff && isBlocked)
        {
            float strength = GetRatio(target, FightPropertyType.BlockStrength, 0.25f, 0.5f);
            Add(new(EMDamageType.Parry, (int)(damage * (1 - strength)), attacker, target));
            if (!isSoldier) target.TriggerBuffs(Buff_TriCon.TriConBlock, attacker);
        }

        // A critical or blocked hit shows a different number, but the target loses the normal amount.
        int loss = (int)MathF.Ceiling(damage);
        int taken = loss;
        if (target.Shield > loss)
        {
            target.Shield -= loss;
            Add(new(EMDamageType.Shield, loss, attacker, target));
        }
        else
        {
            taken = TakeDamage(target, loss);
            if (!isBuff && !isCritical && !isBlocked)
            {
                EMDamageType type = skill?.Config.Type == 0 ? EMDamageType.Attack : EMDamageType.Skill;
                Add(new(type, taken, attacker, target, GetRestrainType(restraint)));
            }
        }

        if (isBuff) Add(new(EMDamageType.Buff, taken, attacker, target));
        else ApplyDrainAndRebound(attacker, target, loss, Add);
        GatherEnergy(attacker, target, taken, isSoldier, Add);
        target.ClearControlBuff();
    }

    /// <summary>Gives a hero the energy of a soldier that didn't find a monster.</summary>
    public void HitWallGatherMp(Role hero)
    {
        int energy = (int)MathF.Ceiling(GetRatio(hero, FightPropertyType.MissrEnergyGatherStrength, 0, 3) * GetSoldierEnergy(hero));
        hero.currMp += energy;
        fight.View?.UpdateRole(hero);
    }

    /// <summary>Applies the hit of a soldier without a hero, which deals a single point of damage.</summary>
    public void HitWithoutHero(Role target)
    {
        if (target.Shield >= 1)
        {
            target.Shield--;
            fight.AddDamage(target, new(EMDamageType.Shield, 1, null, target));
            return;
        }
        target.currHp -= 1;
        target.ClearControlBuff();
        fight.AddDamage(target, new(EMDamageType.Attack, 1, null, target));
    }

    private static int TakeDamage(Role target, int loss)
    {
        float rest = loss - target.Shield;
        int taken = (int)rest;
        foreach (ShareBuff share in target.buffs.OfType<ShareBuff>().ToArray()) taken = share.ShareDamage(rest);
        target.currHp -= taken;
        target.Shield = 0;
        target.EndBuffs(buff => buff.FunctionType == Buff_Fuction.BuffFucShield);
        return taken;
    }

    private static void ApplyDrainAndRebound(Role attacker, Role target, int loss, Action<DamageData> add)
    {
        float drain = attacker.GetPropValue(FightPropertyType.DrainLifeStrength)
            + target.GetPropValue(FightPropertyType.ByDrainHp);
        if (drain > 0)
        {
            int healed = (int)MathF.Ceiling(Math.Min(drain / 10000, 1) * loss);
            add(new(EMDamageType.DrainLife, healed, attacker, target));
            if (!attacker.isDie) attacker.currHp += healed;
        }
        float rebound = target.GetPropValue(FightPropertyType.ReboundStrength);
        if (rebound > 0)
        {
            int returned = (int)MathF.Ceiling(Math.Min(rebound / 10000, 1) * loss);
            attacker.currHp -= returned;
            add(new(EMDamageType.Rebound, returned, attacker, target));
        }
    }

    private void GatherEnergy(Role attacker, Role target, int taken, bool isSoldier, Action<DamageData> add)
    {
        if (isSoldier)
        {
            int energy = GetSoldierEnergy(attacker);
            add(new(EMDamageType.AddMP, energy, attacker, target));
            attacker.currMp += energy;
        }
        float gather = target.GetPropValue(FightPropertyType.NormalEnergyGatherStrength);
        int gained = (int)MathF.Ceiling(Math.Max(0, gather * (taken / target.maxHp * Role.maxMp * 1.25f) / 100));
        add(new(EMDamageType.AddMP, gained, target, attacker));
        target.currMp += gained;
    }

    private int GetSoldierEnergy(Role hero) => (int)MathF.Ceiling(
        fight.ElementEnergy * Math.Clamp(hero.GetPropValue(FightPropertyType.NormalEnergyGatherStrength) / 100, 0, 2));

    private bool RollChance(Role role, FightPropertyType chance, Role other, FightPropertyType against) =>
        fight.Random.NextFloat() - Math.Min(1, (role.GetPropValue(chance) - other.GetPropValue(against)) / 10000) <= 0;

    /// <summary>
    /// Applies the attacker's bonuses against this kind of target, and the target's resistances to this kind of attacker. The
    /// properties of a group follow each other: elements 1 to 5; women, men; professions 1 to 3.
    /// </summary>
    private static float ApplyBonuses(float damage, Role attacker, Role target)
    {
        float toAll = GetRatio(attacker, FightPropertyType.ToAllHarmStrength, 0, 2)
            * attacker.AtkDamageRates.GetValueOrDefault(target, 1);
        // Don't change the order of the factors: with single precision, the result would be rounded differently.
        return damage * toAll
            * GetGroupFactor(attacker, FightPropertyType.ToRedHarmStrength, target.data.Element, 5)
            * GetGroupFactor(attacker, FightPropertyType.ToWomanHarmStrength, target.data.Gender == 1 ? 2 : 1, 2)
            * GetGroupFactor(attacker, FightPropertyType.ToAttackHarmStrength, target.data.Profession, 3)
            * GetGroupFactor(target, FightPropertyType.BearAttackHarmStrength, attacker.data.Profession, 3)
            * GetRatio(target, FightPropertyType.BearAllHarmStrength, 0, 2)
            * GetGroupFactor(target, FightPropertyType.BearRedHarmStrength, attacker.data.Element, 5)
            * GetGroupFactor(target, FightPropertyType.BearWomanHarmStrength, attacker.data.Gender == 1 ? 2 : 1, 2);
    }

    private static float GetGroupFactor(Role role, FightPropertyType first, int member, int size) =>
        member >= 1 && member <= size ? GetRatio(role, first + member - 1, 0, 2) : 1;

    private static float GetRatio(Role role, FightPropertyType type, float min, float max) =>
        Math.Clamp(role.GetPropValue(type) / 10000, min, max);

    private static EMRestrainType GetRestrainType(float restraint) =>
        Math.Abs(restraint - 1) < 0.0001f ? EMRestrainType.None : restraint < 1 ? EMRestrainType.Weak : EMRestrainType.Strong;
}
