namespace VelkGame.Tests;

/// <summary>Buffs in a fight of five heroes against three monsters that can't be beaten.</summary>
public class BuffTests
{
    private const int Harmful = 1;

    private readonly RecordingView _view = new();
    private readonly FightModelBase _fight;
    private readonly HeroData _hero;
    private readonly MonsterData _monster;

    public BuffTests()
    {
        _fight = Fights.OnBoard(
            EmOperation.Click, ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"], _view, Fights.CreateData(monsterLife: 100000) with
            {
                heroList = [Fights.Hero(1) with { Gender = 2, Profession = 3 }, .. Enumerable.Range(2, 4).Select(Fights.Hero)],
            },
            buffs:
            [
                CreateRow(9001, "3", value: 50), CreateRow(9002, "1", value: 100), CreateRow(9003, "0;1", value: 10, bouts: 9, limit: 3),
                CreateRow(9004, "0;1", value: 20, group: 5), CreateRow(9005, "0;1", value: 30, group: 5),
            ]);
        _hero = _fight.Roles.heros[0];
        _monster = _fight.Roles.monsters[0];
    }

    [Theory]
    [InlineData(5000, true)]
    [InlineData(10, false)]
    public void Shield_absorbs_hits_until_it_breaks(int strength, bool holds)
    {
        Apply(_monster, CreateRow(1, "4", strength, bouts: 3));
        Hit(_hero, _monster);
        Assert.Equal((holds, holds), (_monster.buffs.Count == 1, _monster.currHp == _monster.maxHp));
    }

    /// <summary>Applies the buff of a monster with an attack of 110 to a hero with 1000 of 1500 hit points.</summary>
    [Theory]
    [InlineData("1", "0", 100, 1100)]
    [InlineData("1", "0", -100, 900)]
    [InlineData("1", "2;3", 0.1f, 1150)]
    [InlineData("1", "3;1", 2, 1220)]
    [InlineData("2", "0", 500, 1000, 500)]
    [InlineData("2", "2;0", 0.2f, 1000, 2000)]
    [InlineData("4", "3;1", 2, 1000, 0, 220)]
    [InlineData("5", "0", 2, 1000, 0, 0, 3)]
    public void Buffs_add_a_fixed_amount_or_a_share_of_a_property(
        string function, string valueType, float value, float life, float energy = 0, int shield = 0, int wait = 1)
    {
        _hero.currHp = 1000;
        NewBuffListConfig row = CreateRow(1, function, value, bouts: 3);
        row.ValType = valueType;
        Apply(_hero, row, caster: _monster);
        Assert.Equal((life, energy, shield, wait), (_hero.currHp, _hero.currMp, _hero.Shield, _hero.currAtkFreq));
        Assert.Equal(Math.Max(0, life - 1000), _monster.Statistics.cure);
    }

    /// <summary>Deals 500 damage to a monster with a defense of 20.</summary>
    [Fact]
    public void Damage_of_a_buff_is_never_critical_and_drains_no_life()
    {
        _hero.currHp = 1000;
        foreach (FightPropertyType type in (FightPropertyType[])[FightPropertyType.Crit, FightPropertyType.DrainLifeStrength])
            _hero.AddBuffProperty(type, 10000);
        Apply(_monster, CreateRow(1, "3", value: 500), caster: _hero);
        float loss = _monster.maxHp - _monster.currHp;
        Assert.InRange(loss, 480 * 0.95f, 480 * 1.05f + 1);
        Assert.Equal(1000, _hero.currHp);
        DamageData shown = Assert.Single(_view.Damage, row => row.DamageType != EMDamageType.AddMP);
        Assert.Equal((EMDamageType.Buff, loss), (shown.DamageType, shown.DamageValue));
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(12, 140)]
    public void Buffs_are_stronger_and_more_likely_at_higher_skill_levels(int level, int healed)
    {
        _hero.currHp = 1000;
        NewBuffListConfig row = CreateRow(1, "1", value: 100);
        (row.BasePro, row.LvUpPro, row.LvProSpan, row.LvUpVal, row.LvValSpan) = (0, 0.5f, 5, 20, 5);
        Apply(_hero, row, caster: new HeroData(_fight, Fights.Hero(1) with { ActiveSkillLevel = level }));
        Assert.Equal(1000 + healed, _hero.currHp);
    }

    [Theory]
    [InlineData(Buff_TriCon.TriConBeAttack, false)]
    [InlineData(Buff_TriCon.TriConStartAttack, true)]
    [InlineData(Buff_TriCon.TriConKillTarget, true)]
    [InlineData(Buff_TriCon.TriConDeath, false)]
    [InlineData(Buff_TriCon.TriConCrit, true)]
    [InlineData(Buff_TriCon.TriConBlock, false)]
    public void Critical_blocked_and_deadly_hits_trigger_the_buffs_that_react_to_them(Buff_TriCon trigger, bool isForAttacker)
    {
        _hero.AddBuffProperty(FightPropertyType.Crit, 10000);
        _monster.AddBuffProperty(FightPropertyType.Block, 10000);
        foreach (Role role in (Role[])[_hero, _monster])
            Apply(role, CreateRow(1, "16|0;9003", bouts: 9, trigger: $"{(int)trigger};0"));
        _monster.currHp = 1;
        _hero.atkList = [_monster];
        _fight.Skills.Cast(_hero.NormalAttack!, _hero);
        Assert.Equal((isForAttacker, !isForAttacker), (IsAwake(_hero), IsAwake(_monster)));

        static bool IsAwake(Role role) => role.GetBuffPropById(FightPropertyType.Attack) == 10;
    }

    [Fact]
    public void Buff_that_heals_after_a_hit_is_triggered_by_every_hit()
    {
        Apply(_monster, CreateRow(1, "16|0;9002", bouts: 9, trigger: $"{(int)Buff_TriCon.TriConBeAttack};0"));
        _hero.atkList = [_monster];
        for (int blow = 0; blow < 10; blow++) _fight.Skills.Cast(_hero.NormalAttack!, _hero);
        Assert.Equal(10, _view.Damage.Count(row => row.DamageType == EMDamageType.AddHP));
    }

    /// <summary>The skill gives its targets a shield of 50.</summary>
    [Theory]
    [InlineData("1;0;0", 0)]
    [InlineData("1;1;0", 50)]
    public void Buffs_of_a_skill_are_applied_before_or_after_its_hit(string list, int left)
    {
        NewBuffListConfig shield = CreateRow(1, "4", value: 50, bouts: 3);
        shield.MouObj = (int)Buff_MouObj.SkillTarget;
        var skill = new RoleSkillListConfig { BuffList = list, BaseHurtRatio = 1.2f, LevelSpan = 1 };
        _hero.atkList = [_monster];
        _fight.Skills.Cast(new SkillKind(skill, new Dictionary<int, BuffKind> { [1] = new(shield) }), _hero);
        Assert.Equal((left, 0), (_monster.Shield, _hero.Shield));
        // The hit deals 100 damage, half of which the shield can absorb.
        Assert.InRange(_monster.maxHp - _monster.currHp, left + 45, left + 56);
    }

    [Theory]
    [InlineData("14", EMDamageType.Immune)]
    [InlineData("15", EMDamageType.Crit)]
    public void Invincible_fighters_take_no_damage_and_marked_ones_only_critical_hits(string function, EMDamageType shown)
    {
        Apply(_monster, CreateRow(1, function, bouts: 9));
        Hit(_hero, _monster);
        Assert.Equal(shown, _monster.hurtData.DamageDataList[0].DamageType);
        Assert.Equal(shown == EMDamageType.Immune, _monster.currHp == _monster.maxHp);
    }

    [Fact]
    public void Revived_heroes_lose_their_debuffs()
    {
        Apply(_hero, CreateRow(1, "8", bouts: 9, kind: Harmful));
        foreach (HeroData hero in _fight.Roles.heros) hero.currHp = 0;
        _fight.ItemClick("0_0");
        Fights.Run(_fight, 20);
        Fights.Run(_fight, 0);
        for (int i = 0; i < 120; i++) _fight.Tick();
        Assert.Equal([false], _view.Results);
        _fight.Resurgence();
        _fight.Tick();
        // Their soldiers didn't bring energy while they were dead.
        Assert.Equal((_hero.maxHp, 0, false), (_hero.currHp, _hero.currMp, _hero.IsSilencing));
    }

    [Fact]
    public void Buffs_cannot_trigger_each_other_forever()
    {
        foreach (Role role in (Role[])[_hero, _monster]) Apply(role, CreateRow(1, "16|8;9001", bouts: 9, trigger: "4;0"));
        Hit(_hero, _monster);
        Assert.InRange(_hero.maxHp - _hero.currHp, 1, 400);
    }

    [Theory]
    [InlineData("1;-1;0.5", 10)]
    [InlineData("7;0", 0)]
    public void Triggered_buff_applies_to_the_skills_targets_if_no_other_fighter_triggered_it(string trigger, float health)
    {
        HeroData friend = _fight.Roles.heros[1];
        friend.currHp = 100;
        Apply(_hero, CreateRow(1, "16|8;9002", bouts: 9, trigger: trigger), [friend]);
        _hero.currHp = health;
        Assert.Equal((health, 200), (_hero.currHp, friend.currHp));
    }

    [Fact]
    public void Expired_buff_takes_back_its_changes()
    {
        float attack = _hero.GetPropValue(FightPropertyType.Attack);
        NewBuffListConfig row = CreateRow(1, "0;1", value: 0.1f, bouts: 2);
        row.ValType = "2;1";
        // The percentage applies to the base attack, without other buffs.
        Apply(_hero, CreateRow(3, "0;1", value: 50, bouts: 2));
        Apply(_hero, row);
        _hero.currHp = 100;
        Apply(_hero, CreateRow(2, "16|0;9002", bouts: 2, trigger: "0;0"));
        float[] values = [_hero.GetPropValue(FightPropertyType.Attack), AfterBout(), AfterBout()];
        Assert.Equal([attack * 1.1f + 50, attack * 1.1f + 50, attack], values);
        Assert.Equal(300, _hero.currHp);
        Assert.Empty(_hero.buffs);

        float AfterBout()
        {
            _fight.ItemClick(_fight.Board.Items.First(((FightModel)_fight).IsEliminate).key);
            for (int bout = _fight.currBout; _fight.currBout == bout;)
            {
                foreach (MonsterData monster in _fight.Roles.monsters) monster.currAtkFreq = 5;
                _fight.Tick();
            }
            return _hero.GetPropValue(FightPropertyType.Attack);
        }
    }

    [Fact]
    public void New_buff_replaces_another_one_of_the_same_group()
    {
        foreach (int id in (int[])[9005, 9004])
            _hero.TryAttachAndStartBuff(BuffBase.Create(_fight, _fight.Tables.FindBuff(id)!, _hero, [_hero]));
        Assert.Equal(120, _hero.GetPropValue(FightPropertyType.Attack));
    }

    [Fact]
    public void Fourth_buff_replaces_the_oldest_if_three_are_allowed()
    {
        NewBuffListConfig row = CreateRow(9003, "0;1", value: 10, bouts: 9, limit: 3);
        BuffBase[] mounted = [.. Enumerable.Range(0, 4).Select(_ => Apply(_hero, row))];
        Assert.Equal(mounted[1..], _hero.buffs);
        Assert.Equal(130, _hero.GetPropValue(FightPropertyType.Attack));
    }

    [Fact]
    public void Immunity_blocks_dispellable_debuffs_until_it_is_dispelled()
    {
        Apply(_hero, CreateRow(1, "11;1", bouts: 9));
        Apply(_hero, CreateRow(2, "8", bouts: 9, kind: Harmful));
        Assert.False(_hero.IsSilencing);
        Apply(_hero, CreateRow(3, "8", bouts: 9, kind: Harmful, canDispel: false));
        Assert.True(_hero.IsSilencing);

        Apply(_hero, CreateRow(4, "10;2"));
        Apply(_hero, CreateRow(5, "9", bouts: 9, kind: Harmful));
        Assert.True(_hero.IsTaunted);
    }

    /// <summary>A stun, a debuff, a buff, and a buff that can't be dispelled.</summary>
    [Theory]
    [InlineData("0", "1")]
    [InlineData("1", "1 2")]
    [InlineData("2", "3")]
    public void Dispelling_and_immunity_only_affect_the_specified_kind_of_buff(string kind, string against)
    {
        NewBuffListConfig[] rows =
        [
            CreateRow(1, "7", bouts: 9, kind: Harmful), CreateRow(2, "0;1", bouts: 9, kind: Harmful), CreateRow(3, "0;1", bouts: 9),
            CreateRow(4, "0;1", bouts: 9, canDispel: false),
        ];
        rows[0].IsControl = 1;
        foreach (NewBuffListConfig row in rows) Apply(_hero, row);
        Apply(_hero, CreateRow(5, $"10;{kind}"));
        Assert.Equal(against, Missing(_hero));

        Apply(_fight.Roles.heros[1], CreateRow(6, $"11;{kind}", bouts: 9));
        foreach (NewBuffListConfig row in rows) Apply(_fight.Roles.heros[1], row);
        Assert.Equal(against, Missing(_fight.Roles.heros[1]));

        string Missing(Role role) =>
            string.Join(' ', rows.Where(row => !role.buffs.Exists(buff => buff.m_config == row)).Select(row => row.ID));
    }

    [Theory]
    [InlineData("6", false, true)]
    [InlineData("7", false, false)]
    [InlineData("8", false, false)]
    [InlineData("9", true, true)]
    public void Heroes_cannot_use_skills_while_they_are_frozen_stunned_or_silenced(string control, bool before, bool after)
    {
        Apply(_hero, CreateRow(1, control, bouts: 9, kind: Harmful), caster: _monster);
        Assert.Equal(before, Casts());
        Hit(_monster, _hero);
        Assert.Equal(after, Casts());
        _hero.EndBuffs(_ => true);
        Assert.True(Casts());

        bool Casts()
        {
            _hero.currMp = Role.maxMp;
            bool isOffered = _fight.Roles.GetHeroCanUseSkill() == _hero;
            Assert.Equal(isOffered, _fight.TryCastSkill(_hero));
            return isOffered;
        }
    }

    /// <summary>The soldiers hit all three monsters before their turn, which ends the weaker control effect (6).</summary>
    [Theory]
    [InlineData("6", "Skill Skill Skill")]
    [InlineData("7", "")]
    [InlineData("8", "Norm Norm Norm")]
    public void Stunned_monsters_skip_their_turn_and_silenced_ones_use_normal_attacks(string control, string attacks)
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Apply(monster, CreateRow(1, control, bouts: 9, kind: Harmful), caster: _hero);
            (monster.currMp, monster.currAtkFreq) = (Role.maxMp, 1);
        }
        _fight.ItemClick("0_0");
        while (_fight.currBout == 0) _fight.Tick();
        Assert.Equal(attacks, string.Join(' ', _view.Attacks.Select(attack => attack.Type)));
    }

    [Fact]
    public void Revival_buff_works_once()
    {
        Apply(_hero, CreateRow(1, "13", value: 0.5f, bouts: 9));
        Apply(_monster, CreateRow(1, "13", value: 0.5f, bouts: 9));
        _hero.currHp = -10;
        Assert.Equal(_hero.maxHp / 2, _hero.currHp);
        _hero.currHp = -10;
        Assert.True(_hero.isDie);

        _monster.currHp = -10;
        Assert.Equal(_monster.maxHp, _monster.currHp);
        Fights.Run(_fight, 1);
        Assert.Equal(_monster.maxHp / 2, _monster.currHp);
    }

    [Fact]
    public void Revival_buff_has_no_effect_if_it_ends_before_the_revival()
    {
        foreach (MonsterData monster in _fight.Roles.monsters) Apply(monster, CreateRow(1, "13", value: 0.5f, bouts: 9));
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            monster.currHp = -10;
            monster.EndBuffs(_ => true);
        }
        Fights.Run(_fight, 1);
        Assert.True(_fight.isSuccess);
        Assert.NotEqual(EMGridType.Select, _fight.gridType);
    }

    [Fact]
    public void Buff_that_heals_after_a_hit_does_not_revive_a_dead_fighter()
    {
        Apply(_monster, CreateRow(1, "16|0;9002", bouts: 9, trigger: "4;0"));
        _monster.currHp = 0;
        Hit(_hero, _monster);
        Assert.True(_monster.isDie);
    }

    [Fact]
    public void Damage_is_shared_among_a_bonded_group()
    {
        NewBuffListConfig bond = CreateRow(1, "12;0", bouts: 9);
        bond.MouObj = (int)Buff_MouObj.SkillTarget;
        MonsterData[] all = [.. _fight.Roles.monsters];
        foreach (MonsterData monster in all) Apply(monster, bond, all);
        Hit(_hero, _monster);
        Assert.True(_monster.currHp < _monster.maxHp);
        Assert.All(all, monster => Assert.Equal(_monster.currHp, monster.currHp));
    }

    [Fact]
    public void Taunted_monsters_attack_the_hero_that_taunted_them()
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Apply(monster, CreateRow(1, "9", bouts: 9, kind: Harmful), caster: _fight.Roles.heros[4]);
            monster.currAtkFreq = 1;
        }
        _fight.ItemClick("0_0");
        while (_view.Attacks.Count < 3) _fight.Tick();
        Assert.All(_view.Attacks, attack => Assert.Same(_fight.Roles.heros[4], Assert.Single(attack.Targets)));
    }

    [Fact]
    public void Taunted_hero_attacks_the_monster_that_taunted_last()
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Apply(_hero, CreateRow(1, "9", bouts: 9, kind: Harmful), caster: monster);
            _hero.currMp = Role.maxMp;
            Assert.True(_fight.TryCastSkill(_hero));
            Assert.Same(monster, Assert.Single(_hero.atkList));
        }
    }

    [Fact]
    public void Taunted_healer_still_heals_allies()
    {
        const int greenBalm = 20132;
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.CreateData() with { heroList = [Fights.Hero(3) with { ActiveSkill = greenBalm }] });
        HeroData healer = fight.Roles.heros[0];
        NewBuffListConfig taunt = CreateRow(1, "9", bouts: 9, kind: Harmful);
        taunt.MouObj = (int)Buff_MouObj.SkillTarget;
        fight.Skills.ApplyBuffs([new BuffKind(taunt)], fight.Roles.monsters[0], [healer]);
        healer.currMp = Role.maxMp;
        fight.HeroClick(healer);
        fight.Tick();
        Assert.Same(healer, Assert.Single(Assert.Single(_view.Attacks).Targets));
    }

    [Theory]
    [InlineData("1;-1;0.3", 100, true)]
    [InlineData("1;-1;0.3", 1000, false)]
    [InlineData("1;1;0.3", 1000, true)]
    [InlineData("2;1;0", 1000, true)]
    [InlineData("2;3;0", 1000, false)]
    [InlineData("3;2;0", 1000, true)]
    [InlineData("3;1;0", 1000, false)]
    [InlineData("4;3;0", 1000, true)]
    [InlineData("4;2;0", 1000, false)]
    public void Buff_is_only_applied_if_its_condition_is_met(string condition, float hitPoints, bool mounts)
    {
        _hero.currHp = hitPoints;
        NewBuffListConfig row = CreateRow(1, "14", bouts: 9);
        row.MouCon = condition;
        Apply(_hero, row);
        Assert.Equal(mounts, _hero.IsInvincible);
    }

    private static NewBuffListConfig CreateRow(
        int id, string function, float value = 0, int bouts = 0, string trigger = "0;0", int kind = 0, int limit = 0,
        bool canDispel = true, int group = 0) => new()
    {
        ID = id, BuffID = id, Fuction = function, BaseVal = value, MouBout = bouts, TriCon = trigger, IsUseful = kind,
        IsRepetition = limit, Classify = group,
        IsDispel = canDispel ? 1 : 0, BasePro = 1, LvProSpan = 1, LvValSpan = 1, ValType = "0", MouCon = "0;0;0",
    };

    private BuffBase Apply(Role role, NewBuffListConfig row, IReadOnlyList<Role>? targets = null, Role? caster = null)
    {
        var buff = BuffBase.Create(_fight, new BuffKind(row), caster ?? role, targets ?? [role]);
        role.TryAttachAndStartBuff(buff);
        return buff;
    }

    private void Hit(Role attacker, Role target) => _fight.Damage.Hit(_fight.Tables.FindSkill(20011), attacker, target);
}
