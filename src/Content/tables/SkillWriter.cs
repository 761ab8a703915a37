namespace VelkGame.Content;

/// <summary>Writes a skill and its buffs. The ID of each buff consists of the skill's ID and another digit.</summary>
sealed class SkillWriter(TableSet tables, int id, string elementName)
{
    private const int Forever = 9999;

    private readonly List<string> _buffs = [];
    private int _buffCount;
    private bool _heals;

    /// <summary>Writes the normal attack of a hero or monster, which hits a single target in the given row.</summary>
    public void WriteNormalAttack(Aim row) => tables.Add(
        new RoleSkillListConfig
        {
            ID = id,
            SkillID = id,
            Type = 0,
            Name = "SkillNormal",
            Describe = "SkillNormalDescribe",
            Icon = "skill-war-cry",
            Motion = "Attack",
            Speed = 10000,
            BuffList = FormatBuffs(),
            TargetRange = row.Range,
            TargetType = "0",
            BaseHurtRatio = 1,
            LevelSpan = 1,
            StartTime = 1500,
            ActionTime = 2500,
            FlightTime = 2000,
            HitTime = 2000,
            FlightEffect = "bolt-" + elementName,
            IsMove = 1,
            FlightSound = "sk_blow_flight",
            HitSound = "sk_blow_hit",
            HitEffect = "hit-blow",
            HitEffect2D = "hit-blow",
            HitPos = "0;0;0",
            EffectLink = "Body",
            Shake = "1;0.08",
        },
        id);

    /// <summary>Writes an active skill, which requires full energy. Skills with a damage ratio of 0 only have effects.</summary>
    public void WriteActiveSkill(string name, string icon, Aim aim, float ratio = 0)
    {
        bool isArea = aim != Aim.One && aim != Aim.OneInFront;
        bool doesDamage = ratio > 0;
        string helpSound = _heals ? "sk_heal" : "sk_shield";
        string hitEffect = _heals && !doesDamage ? "heal" : "burst-" + elementName;
        tables.Add(
            new RoleSkillListConfig
            {
                ID = id,
                SkillID = id,
                Type = 1,
                Name = "Skill" + name,
                Describe = $"Skill{name}Describe",
                Icon = icon,
                Motion = "Skill",
                Speed = 10000,
                BuffList = FormatBuffs(),
                TargetRange = aim.Range,
                TargetType = aim.Choice,
                BaseHurtRatio = ratio,
                UpHurtRatio = ratio * 0.01f,
                LevelSpan = 2,
                BaseFighting = 100,
                UpFighting = 10,
                StartTime = 6000,
                ActionTime = 3000,
                FlightTime = 4000,
                HitTime = 3000,
                StartEffect = "cast-" + elementName,
                FlightEffect = doesDamage ? "bolt-" + elementName : "0",
                HitEffect = hitEffect,
                HitEffect2D = hitEffect,
                IsMove = 1,
                StartSound = name == "WarCry" ? "sk_warcry" : $"sk_{elementName}_start",
                FlightSound = $"sk_{elementName}_flight",
                HitSound = doesDamage ? $"sk_{elementName}_hit" : helpSound,
                HitPos = "0;0;0",
                EffectLink = "Body",
                Shake = isArea ? "2;0.1" : "1;0.14",
                HitShake = ratio > 2 ? 1 : 0,
            },
            id);
    }

    /// <summary>
    /// Writes a passive skill, which improves its owner's attributes or has effects. Add the effects before calling this.
    /// </summary>
    public void WritePassiveSkill(string name, string icon, string attribute = "", string perLevel = "")
    {
        // All effects depend on the level of the active skill, so those of passive skills stay the same.
        foreach (NewBuffListConfig effect in tables.GetRows<NewBuffListConfig>().Where(buff => buff.ID / 10 == id))
            effect.LvUpVal = effect.LvUpPro = 0;

        tables.Add(
            new RoleSkillListConfig
            {
                ID = id,
                SkillID = id,
                Type = 3,
                Name = "Skill" + name,
                Describe = $"Skill{name}Describe",
                Icon = icon,
                BuffList = FormatBuffs(),
                TargetRange = Aim.Self.Range,
                TargetType = Aim.Self.Choice,
                LevelSpan = 1,
                BaseAttribute = attribute,
                UpAttribute = perLevel,
                BaseFighting = 50,
                UpFighting = 5,
            },
            id);
    }

    /// <summary>Adds an effect. It's applied after the damage, so that a skill can't benefit from its own effects.</summary>
    public SkillWriter WithEffect(
        SkillEffect effect, float value = 0, int rounds = 0, float chance = 1, Buff_MouObj on = Buff_MouObj.SkillTarget)
    {
        int buff = WriteBuff(effect, value, rounds, chance, on);
        AddBuff(buff, isAfterDamage: true);
        if (effect == SkillEffect.Heal) _heals = true;
        return this;
    }

    /// <summary>Adds an effect that's repeated at the end of each round, for the given number of rounds.</summary>
    public SkillWriter WithRepeatedEffect(SkillEffect effect, float value, int rounds, Buff_MouObj on = Buff_MouObj.SkillTarget)
    {
        int repeatedBuff = WriteBuff(effect, value, rounds: 0, chance: 1, Buff_MouObj.FriendlySelf);
        int trigger = WriteTrigger(
            Buff_TriCon.TriConNothing, repeatedBuff, triggeredOn: Buff_MouObj.FriendlySelf, rounds, on, shownEffect: effect);
        AddBuff(trigger, isAfterDamage: true);
        return this;
    }

    /// <summary>
    /// Adds an effect that's triggered whenever a condition is met, for example when the skill's owner is attacked.
    /// </summary>
    public SkillWriter WithTriggeredEffect(
        Buff_TriCon condition, SkillEffect effect, float value, int rounds = 0, float chance = 1,
        Buff_MouObj on = Buff_MouObj.FriendlySelf)
    {
        int triggeredBuff = WriteBuff(effect, value, rounds, chance, on);
        int trigger = WriteTrigger(
            condition, triggeredBuff, triggeredOn: on, Forever, Buff_MouObj.FriendlySelf, shownEffect: null);
        AddBuff(trigger, isAfterDamage: false);
        return this;
    }

    private void AddBuff(int buff, bool isAfterDamage) => _buffs.Add($"{buff};{(isAfterDamage ? 1 : 0)};0");

    private string FormatBuffs() => string.Join('|', _buffs);

    private int WriteBuff(SkillEffect effect, float value, int rounds, float chance, Buff_MouObj on)
    {
        _buffCount++;
        int buff = id * 10 + _buffCount;
        tables.Add(
            new NewBuffListConfig
            {
                ID = buff,
                BuffID = buff,
                Classify = effect.Group,
                IsDispel = 1,
                // Despite this column's name, 1 stands for a harmful effect.
                IsUseful = effect.IsHarmful ? 1 : 0,
                IsControl = effect.IsControl ? 1 : 0,
                Mark = rounds > 0 ? "Mark" + effect.Name : "-",
                Describe = "Effect" + effect.Name,
                Icon = rounds > 0 ? effect.Icon : "0",
                ProUpTips = "EffectChance",
                ValUpTips = "EffectValue",
                MouObj = (int)on,
                MouCon = "0;0;0",
                BasePro = chance,
                MouBout = rounds,
                // Effects without a value become more likely as the skill levels up. Otherwise, leveling up wouldn't change
                // anything.
                LvUpPro = value == 0 && chance < 1 ? chance * 0.01f : 0,
                LvProSpan = 5,
                Fuction = effect.Extra == "" ? $"{(int)effect.Code}" : $"{(int)effect.Code};{effect.Extra}",
                TriCon = "0;0;0",
                ValType = effect.Value,
                BaseVal = value,
                LvValSpan = 5,
                // Delays don't grow with the skill's level, because they have to be whole rounds.
                LvUpVal = effect == SkillEffect.Delay ? 0 : value * 0.05f,
                MouEff2D = effect.IsHarmful ? "curse" : "bless",
                MouEff3D = effect.IsHarmful ? "curse" : "bless",
                EffectLink = "Head",
                BuffPos = "0;0;0",
            },
            buff);
        return buff;
    }

    /// <summary>Writes a buff that applies another one whenever a condition is met.</summary>
    /// <param name="shownEffect">The effect that players see while this buff is active, or null to hide it.</param>
    private int WriteTrigger(
        Buff_TriCon condition, int triggeredBuff, Buff_MouObj triggeredOn, int rounds, Buff_MouObj on, SkillEffect? shownEffect)
    {
        _buffCount++;
        int buff = id * 10 + _buffCount;
        tables.Add(
            new NewBuffListConfig
            {
                ID = buff,
                BuffID = buff,
                IsDispel = shownEffect == null ? 0 : 1,
                // Despite this column's name, 1 stands for a harmful effect.
                IsUseful = shownEffect is { IsHarmful: true } ? 1 : 0,
                Mark = shownEffect == null ? "-" : "Mark" + shownEffect.Name,
                Describe = "-",
                Icon = shownEffect?.Icon ?? "0",
                MouObj = (int)on,
                MouCon = "0;0;0",
                BasePro = 1,
                LvProSpan = 1,
                MouBout = rounds,
                LvValSpan = 1,
                Fuction = $"{(int)Buff_Fuction.BuffFucHatch}|{(int)triggeredOn};{triggeredBuff}",
                TriCon = $"{(int)condition};0",
                ValType = "0",
                MouEff2D = "0",
                MouEff3D = "0",
                EffectLink = "Head",
                BuffPos = "0;0;0",
            },
            buff);
        return buff;
    }
}
