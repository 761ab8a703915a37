/*
 * Attaches buffs, built as table rows in code, to fighters and checks their effect on hit points,
 * properties, skills and turns. The constructor starts the same fight for each test and keeps the
 * first hero and the first monster as the usual opponents. CreateBuff and CreateReaction build
 * rows, Apply attaches them, Hit and AttackMonster cause damage, and PlayRoundWithoutAttacks lets
 * time pass. The recording view collects damage and attacks for the assertions. Reactions name the
 * buff they apply by its ID, so that buff must be among those passed to the fight in the
 * constructor.
 */
using static VelkGame.Buff_Fuction;

namespace VelkGame.Tests;

/// <summary>Buffs in a fight of five heroes against three monsters that can't be beaten.</summary>
public class BuffTests
{
    // IDs of the buffs that these tests add to the game's own.
    private const int FireBuff = 9001;
    private const int HealingBuff = 9002;
    private const int AttackBuff = 9003;
    private const int GroupedBuff = 9004;
    private const int OtherGroupedBuff = 9005;

    /// <summary>Parameter that makes a property buff change the attack.</summary>
    private const string Attack = "1";

    // Value types of buffs: a fixed amount, or a share of a property.
    private const string Amount = "0", ShareOfOwnLife = "2;3", ShareOfOwnAttack = "2;1", ShareOfCastersAttack = "3;1";
    /// <summary>
    /// The first number picks the fighter, 2 for the one who has the buff and 3 for the caster. The
    /// second picks the property: 0 for energy, 1 for attack, 3 for life.
    /// </summary>
    private const string ShareOfMaxEnergy = "2;0";

    private readonly RecordingView _view = new();
    private readonly FightModelBase _fight;
    private readonly HeroData _hero;
    private readonly MonsterData _monster;

    public BuffTests()
    {
        // The tests of buff conditions rely on this gender and profession.
        FighterData hero = Fights.Hero(1) with { Gender = 2, Profession = 3 };
        FightEnterData data = Fights.CreateData(monsterLife: 100000) with
        {
            heroList = [hero, .. Enumerable.Range(2, 4).Select(Fights.Hero)],
        };
        // These rows belong to the fight's tables, so reactions can find them by ID. The two
        // grouped buffs share group 5, which makes them exclude each other.
        NewBuffListConfig[] buffs =
        [
            CreateBuff(BuffFucHurt, value: 50, id: FireBuff),
            CreateBuff(BuffFucLife, value: 100, id: HealingBuff),
            CreateBuff(BuffFucProp, Attack, value: 10, rounds: 9, id: AttackBuff, limit: 3),
            CreateBuff(BuffFucProp, Attack, value: 20, id: GroupedBuff, group: 5),
            CreateBuff(BuffFucProp, Attack, value: 30, id: OtherGroupedBuff, group: 5),
        ];
        // One row consists of nine equal items, so a group for a tap is available in click mode.
        _fight = Fights.StartOnBoard(
            EmOperation.Click, ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"], _view, data, buffs: buffs);
        _hero = _fight.Roles.heros[0];
        _monster = _fight.Roles.monsters[0];
    }

    /// <summary>
    /// The weaker shield is used up by the hit and removed, and the rest of the damage reaches the
    /// hit points.
    /// </summary>
    [Theory]
    [InlineData(5000, true)]
    [InlineData(10, false)]
    public void Shield_absorbs_hits_until_it_breaks(int strength, bool holds)
    {
        Apply(_monster, CreateBuff(BuffFucShield, value: strength, rounds: 3));
        Hit(_hero, _monster);
        Assert.Equal(holds, _monster.buffs.Count == 1);
        Assert.Equal(holds, _monster.currHp == _monster.maxHp);
    }

    /// <summary>Applies the buff of a monster with an attack of 110 to a hero with 1000 of 1500 hit points.</summary>
    [Theory]
    [InlineData(BuffFucLife, Amount, 100, 1100)]
    [InlineData(BuffFucLife, Amount, -100, 900)]
    [InlineData(BuffFucLife, ShareOfOwnLife, 0.1f, 1150)]
    [InlineData(BuffFucLife, ShareOfCastersAttack, 2, 1220)]
    [InlineData(BuffFucEnergy, Amount, 500, 1000, 500)]
    [InlineData(BuffFucEnergy, ShareOfMaxEnergy, 0.2f, 1000, 2000)]
    [InlineData(BuffFucShield, ShareOfCastersAttack, 2, 1000, 0, 220)]
    [InlineData(BuffFucBout, Amount, 2, 1000, 0, 0, 3)]
    public void Strength_of_a_buff_is_a_fixed_amount_or_a_share_of_a_property(
        Buff_Fuction function, string valueType, float value, float hitPoints, float energy = 0, int shield = 0,
        int roundsToAttack = 1)
    {
        // With 1000 of 1500 hit points there is room for healing. A tenth of the maximum adds 150,
        // and twice the caster's attack adds 220. A fifth of the maximum energy of 10000 is 2000.
        _hero.currHp = 1000;
        NewBuffListConfig buff = CreateBuff(function, value: value, rounds: 3);
        buff.ValType = valueType;
        // The monster is the caster because its attack of 110 differs from the hero's 100. Using
        // the wrong fighter's attack would give 1200 instead of 1220.
        Apply(_hero, buff, caster: _monster);

        Assert.Equal(hitPoints, _hero.currHp);
        Assert.Equal(energy, _hero.currMp);
        Assert.Equal(shield, _hero.Shield);
        Assert.Equal(roundsToAttack, _hero.currAtkFreq);

        // Healing is credited to the caster, and a buff that takes hit points away counts as no
        // healing: 900 - 1000 is raised to 0.
        float healed = Math.Max(0, hitPoints - 1000);
        Assert.Equal(healed, _monster.Statistics.cure);
    }

    /// <summary>The buff deals 500 damage to a monster with a defense of 20.</summary>
    [Fact]
    public void Buff_that_deals_damage_cannot_land_critical_hits_or_heal_its_caster()
    {
        // The hero is wounded so that drained life would show up as healing.
        _hero.currHp = 1000;
        // Property values are hundredths of a percent, so 10000 would make every normal hit
        // critical and return all of its damage as life.
        _hero.AddPropertyBonus(FightPropertyType.Crit, 10000);
        _hero.AddPropertyBonus(FightPropertyType.DrainLifeStrength, 10000);
        Apply(_monster, CreateBuff(BuffFucHurt, value: 500), caster: _hero);

        float loss = _monster.maxHp - _monster.currHp;
        // 500 - 20 leaves 480, which varies randomly by 5 percent. The extra 1 allows for
        // rounding.
        Assert.InRange(loss, 480 * 0.95f, 480 * 1.05f + 1);
        Assert.Equal(1000, _hero.currHp);

        DamageData shown = Assert.Single(_view.Damage, row => row.DamageType != EMDamageType.AddMP);
        Assert.Equal(EMDamageType.Buff, shown.DamageType);
        Assert.Equal(loss, shown.DamageValue);
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(12, 140)]
    public void Buffs_are_stronger_and_more_likely_at_higher_skill_levels(int level, int healed)
    {
        _hero.currHp = 1000;
        NewBuffListConfig buff = CreateBuff(BuffFucLife, value: 100);
        // Both the chance and the strength grow once per 5 levels. Level 4 has no full step, so
        // the chance stays 0. Level 12 has two: the chance is 2 * 0.5 = 1 and the healing 100 + 2
        // * 20 = 140.
        buff.BasePro = 0;
        buff.LvUpPro = 0.5f;
        buff.LvProSpan = 5;
        buff.LvUpVal = 20;
        buff.LvValSpan = 5;
        // The level is taken from the caster's active skill, so a separate hero with that level
        // casts the buff.
        var caster = new HeroData(_fight, Fights.Hero(1) with { ActiveSkillLevel = level });
        Apply(_hero, buff, caster: caster);
        Assert.Equal(1000 + healed, _hero.currHp);
    }

    /// <summary>
    /// Both fighters get the same reaction, which strengthens its own bearer. Whoever has the
    /// attack bonus afterwards is the one for whom the trigger fired.
    /// </summary>
    [Theory]
    [InlineData(Buff_TriCon.TriConBeAttack, false)]
    [InlineData(Buff_TriCon.TriConStartAttack, true)]
    [InlineData(Buff_TriCon.TriConKillTarget, true)]
    [InlineData(Buff_TriCon.TriConDeath, false)]
    [InlineData(Buff_TriCon.TriConCrit, true)]
    [InlineData(Buff_TriCon.TriConBlock, false)]
    public void Attack_can_trigger_buffs_of_both_the_attacker_and_the_target(Buff_TriCon trigger, bool isForAttacker)
    {
        // Certain critical hits and certain blocks make sure that these two triggers occur in the
        // one attack of this test.
        _hero.AddPropertyBonus(FightPropertyType.Crit, 10000);
        _monster.AddPropertyBonus(FightPropertyType.Block, 10000);
        Apply(_hero, CreateReaction(trigger, Buff_MouObj.FriendlySelf, AttackBuff));
        Apply(_monster, CreateReaction(trigger, Buff_MouObj.FriendlySelf, AttackBuff));

        // With one hit point left the attack kills the monster, which the triggers for killing and
        // dying need.
        _monster.currHp = 1;
        AttackMonster();
        Assert.Equal(isForAttacker, HasAttackBuff(_hero));
        Assert.Equal(!isForAttacker, HasAttackBuff(_monster));

        static bool HasAttackBuff(Role role) => role.GetBuffPropById(FightPropertyType.Attack) == 10;
    }

    [Fact]
    public void Buff_that_heals_after_a_hit_is_triggered_by_every_hit()
    {
        Apply(_monster, CreateReaction(Buff_TriCon.TriConBeAttack, Buff_MouObj.FriendlySelf, HealingBuff));
        for (int i = 0; i < 10; i++) AttackMonster();
        Assert.Equal(10, _view.Damage.Count(row => row.DamageType == EMDamageType.AddHP));
    }

    /// <summary>The skill gives its targets a shield of 50.</summary>
    [Theory]
    [InlineData("1;0;0", 0)] // before the hit
    [InlineData("1;1;0", 50)] // after the hit
    public void Skill_can_apply_buffs_before_or_after_its_hit(string buffList, int shieldLeft)
    {
        // The buff goes to the skill's targets, which is why the caster must end up without a
        // shield.
        NewBuffListConfig shield = CreateBuff(BuffFucShield, value: 50, rounds: 3);
        shield.MouObj = (int)Buff_MouObj.SkillTarget;
        // The hero's attack of 100 times 1.2, minus the monster's defense of 20, gives the 100
        // damage of this hit.
        var config = new RoleSkillListConfig { BuffList = buffList, BaseHurtRatio = 1.2f, LevelSpan = 1 };
        // The skill looks up its buff ID in this dictionary, so the ID 1 in the buff list must be
        // a key here.
        var skill = new SkillKind(config, new Dictionary<int, BuffKind> { [1] = new(shield) });

        _hero.atkList = [_monster];
        _fight.Skills.CastSkill(skill, _hero);
        Assert.Equal(shieldLeft, _monster.Shield);
        Assert.Equal(0, _hero.Shield);
        // The hit deals 100 damage, half of which the shield can absorb.
        Assert.InRange(_monster.maxHp - _monster.currHp, shieldLeft + 45, shieldLeft + 56);
    }

    [Fact]
    public void Invincible_fighters_take_no_damage()
    {
        Apply(_monster, CreateBuff(BuffFucGod, rounds: 9));
        Hit(_hero, _monster);
        Assert.Equal(EMDamageType.Immune, _monster.hurtData.DamageDataList[0].DamageType);
        Assert.Equal(_monster.maxHp, _monster.currHp);
    }

    [Fact]
    public void Buff_can_make_every_hit_on_a_fighter_critical()
    {
        Apply(_monster, CreateBuff(BuffFucCritMark, rounds: 9));
        Hit(_hero, _monster);
        Assert.Equal(EMDamageType.Crit, _monster.hurtData.DamageDataList[0].DamageType);
        Assert.True(_monster.currHp < _monster.maxHp);
    }

    [Fact]
    public void Revived_heroes_lose_their_debuffs()
    {
        Apply(_hero, CreateBuff(BuffFucSilence, rounds: 9, isHarmful: true));
        // Killing all heroes leads to a defeat, which must be reported once before they can be
        // revived.
        foreach (HeroData hero in _fight.Roles.heros) hero.currHp = 0;
        _fight.ItemClick("0_0");
        Fights.Run(_fight, 20);
        _fight.Tick(120);
        Assert.Equal([false], _view.Results);

        _fight.Resurgence();
        // The hit points are checked after a tick, in which the revival can take effect.
        _fight.Tick();
        Assert.Equal(_hero.maxHp, _hero.currHp);
        Assert.False(_hero.IsSilencing);
        // Soldiers that arrived while the heroes were dead gave them no energy.
        Assert.Equal(0, _hero.currMp);
    }

    /// <summary>
    /// Each fighter answers damage with a buff that hurts the other for 50, so one hit could start
    /// an endless exchange. The hero must lose something, but at most 400, which proves that the
    /// chain ends.
    /// </summary>
    [Fact]
    public void Buffs_cannot_trigger_each_other_forever()
    {
        Apply(_hero, CreateReaction(Buff_TriCon.TriConBeAttack, Buff_MouObj.TriggerMan, FireBuff));
        Apply(_monster, CreateReaction(Buff_TriCon.TriConBeAttack, Buff_MouObj.TriggerMan, FireBuff));
        Hit(_hero, _monster);
        Assert.InRange(_hero.maxHp - _hero.currHp, 1, 400);
    }

    /// <summary>
    /// In the first trigger, -1 stands for below and 0.5 for half of the maximum: 10 of 1500 hit
    /// points qualify.
    /// </summary>
    [Theory]
    [InlineData("1;-1;0.5", 10)] // less than half of the hit points left
    [InlineData("7;0", 0)] // death
    public void Low_hit_points_or_death_can_trigger_a_buff_that_heals_an_ally(string trigger, float hitPoints)
    {
        HeroData friend = _fight.Roles.heros[1];
        friend.currHp = 100;
        NewBuffListConfig reaction = CreateReaction(Buff_TriCon.TriConNothing, Buff_MouObj.TriggerMan, HealingBuff);
        // The helper can't express a trigger with a threshold, so its cell is replaced as a whole.
        reaction.TriCon = trigger;
        Apply(_hero, reaction, skillTargets: [friend]);

        // Setting the hit points is enough to fire the trigger, without a tick. The friend is
        // healed from 100 to 200, and the hero keeps the value that was set.
        _hero.currHp = hitPoints;
        Assert.Equal(hitPoints, _hero.currHp);
        Assert.Equal(200, friend.currHp);
    }

    [Fact]
    public void Attack_returns_to_normal_when_buffs_expire()
    {
        float attack = GetAttack();
        // The two buffs have different IDs and last two rounds. With a base attack of 100 they
        // give 110 + 50 = 160; a percentage of the already increased attack would give 165.
        Apply(_hero, CreateBuff(BuffFucProp, Attack, value: 50, rounds: 2, id: 3));
        NewBuffListConfig percentage = CreateBuff(BuffFucProp, Attack, value: 0.1f, rounds: 2);
        percentage.ValType = ShareOfOwnAttack;
        Apply(_hero, percentage);

        // The percentage applies to the base attack, without other buffs.
        float increased = attack * 1.1f + 50;
        Assert.Equal(increased, GetAttack());
        PlayRoundWithoutAttacks();
        Assert.Equal(increased, GetAttack());
        PlayRoundWithoutAttacks();
        Assert.Equal(attack, GetAttack());
        Assert.Empty(_hero.buffs);

        float GetAttack() => _hero.GetPropValue(FightPropertyType.Attack);
    }

    [Fact]
    public void Buff_without_a_trigger_heals_after_each_round_until_it_expires()
    {
        _hero.currHp = 100;
        NewBuffListConfig healing = CreateReaction(Buff_TriCon.TriConNothing, Buff_MouObj.FriendlySelf, HealingBuff);
        // Two rounds of healing lift 100 hit points to 300. The third round shows that nothing
        // more is healed after the buff has expired.
        healing.MouBout = 2;
        Apply(_hero, healing);
        for (int round = 0; round < 3; round++) PlayRoundWithoutAttacks();
        Assert.Equal(300, _hero.currHp);
        Assert.Empty(_hero.buffs);
    }

    [Fact]
    public void New_buff_replaces_an_older_one_of_the_same_group()
    {
        // The stronger buff comes first. The result of 120 and not 130 or 150 shows that the newer
        // one wins even if it's weaker, and that the two don't add up.
        foreach (int id in (int[])[OtherGroupedBuff, GroupedBuff])
            _hero.TryAttachAndStartBuff(BuffBase.Create(_fight, _fight.Tables.FindBuff(id)!, _hero, [_hero]));
        Assert.Equal(120, _hero.GetPropValue(FightPropertyType.Attack));
    }

    [Fact]
    public void Fourth_buff_replaces_the_oldest_if_only_three_are_allowed()
    {
        NewBuffListConfig row = CreateBuff(BuffFucProp, Attack, value: 10, rounds: 9, id: AttackBuff, limit: 3);
        BuffBase[] buffs = [.. Enumerable.Range(0, 4).Select(_ => Apply(_hero, row))];
        // The first buff is gone and the others keep their order. Three bonuses of 10 on an attack
        // of 100 give 130.
        Assert.Equal(buffs[1..], _hero.buffs);
        Assert.Equal(130, _hero.GetPropValue(FightPropertyType.Attack));
    }

    [Fact]
    public void Immunity_blocks_dispellable_debuffs_until_the_immunity_is_dispelled()
    {
        // Parameter 1 blocks harmful buffs. The first silence is refused, but the second is marked
        // as not dispellable and gets through.
        Apply(_hero, CreateBuff(BuffFucImmune, "1", rounds: 9));
        Apply(_hero, CreateBuff(BuffFucSilence, rounds: 9, isHarmful: true, id: 2));
        Assert.False(_hero.IsSilencing);
        Apply(_hero, CreateBuff(BuffFucSilence, rounds: 9, isHarmful: true, id: 3, canDispel: false));
        Assert.True(_hero.IsSilencing);

        // Parameter 2 dispels helpful buffs, and the immunity itself is one of them, so the taunt
        // that follows isn't blocked.
        Apply(_hero, CreateBuff(BuffFucDispel, "2", id: 4));
        Apply(_hero, CreateBuff(BuffFucSneer, rounds: 9, isHarmful: true, id: 5));
        Assert.True(_hero.IsTaunted);
    }

    /// <summary>The skill protects its caster and taunts all enemies.</summary>
    [Fact]
    public void Skill_shows_immunity_even_for_fighters_that_are_not_its_targets()
    {
        const int sunAegis = 20092, iceSkin = 20054;
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.CreateData() with
            {
                heroList = [Fights.Hero(4) with { ActiveSkill = sunAegis }],
                tempMonsterList = [Fights.Monster(), Fights.Monster(place: 1) with { PassiveSkills = [iceSkin] }],
            });
        HeroData hero = fight.Roles.heros[0];
        // A hero needs full energy before a click on it can cast the skill.
        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        Fights.Run(fight, 3);

        // The first monster is taunted by the skill, while the second has a passive skill that
        // makes it immune and must be the one shown as such.
        Assert.True(fight.Roles.monsters[0].IsTaunted);
        DamageData shown = Assert.Single(_view.Damage, row => row.DamageType == EMDamageType.Immune);
        Assert.Same(fight.Roles.monsters[1], shown.Target);
    }

    /// <summary>
    /// Kind 0 covers control effects, kind 1 harmful buffs including control effects, and kind 2
    /// helpful ones. Buff 4 can't be dispelled, so no kind affects it.
    /// </summary>
    [Theory]
    [InlineData("0", "1")]
    [InlineData("1", "1 2")]
    [InlineData("2", "3")]
    public void Dispelling_and_immunity_only_affect_the_specified_kind_of_buff(string kind, string affectedIds)
    {
        NewBuffListConfig stun = CreateBuff(BuffFucPoweCon, rounds: 9, isHarmful: true, id: 1);
        stun.IsControl = 1;
        NewBuffListConfig debuff = CreateBuff(BuffFucProp, Attack, rounds: 9, isHarmful: true, id: 2);
        NewBuffListConfig helpful = CreateBuff(BuffFucProp, Attack, rounds: 9, id: 3);
        NewBuffListConfig permanent = CreateBuff(BuffFucProp, Attack, rounds: 9, id: 4, canDispel: false);
        NewBuffListConfig[] all = [stun, debuff, helpful, permanent];

        foreach (NewBuffListConfig buff in all) Apply(_hero, buff);
        Apply(_hero, CreateBuff(BuffFucDispel, kind, id: 5));
        Assert.Equal(affectedIds, GetMissingIds(_hero));

        // The second hero gets the immunity before the buffs. The ones it keeps out must be the
        // same that dispelling removed from the first hero.
        HeroData immune = _fight.Roles.heros[1];
        Apply(immune, CreateBuff(BuffFucImmune, kind, rounds: 9, id: 6));
        foreach (NewBuffListConfig buff in all) Apply(immune, buff);
        Assert.Equal(affectedIds, GetMissingIds(immune));

        string GetMissingIds(Role role)
        {
            IEnumerable<NewBuffListConfig> active = role.buffs.Select(buff => buff.m_config);
            return string.Join(' ', all.Except(active).Select(buff => buff.ID));
        }
    }

    /// <summary>
    /// A hit ends BuffFucPuniCon, so the hero can cast again, but not the next two effects. A taunt
    /// doesn't prevent casting at all.
    /// </summary>
    [Theory]
    [InlineData(BuffFucPuniCon, false, true)]
    [InlineData(BuffFucPoweCon, false, false)]
    [InlineData(BuffFucSilence, false, false)]
    [InlineData(BuffFucSneer, true, true)]
    public void Control_effects_prevent_heroes_from_using_skills(
        Buff_Fuction control, bool canCast, bool canCastAfterHit)
    {
        Apply(_hero, CreateBuff(control, rounds: 9, isHarmful: true), caster: _monster);
        Assert.Equal(canCast, TryCastSkill());
        Hit(_monster, _hero);
        Assert.Equal(canCastAfterHit, TryCastSkill());
        // Without any buffs the skill must work again, so nothing of the control effect may be
        // left behind.
        _hero.EndBuffs(_ => true);
        Assert.True(TryCastSkill());

        bool TryCastSkill()
        {
            // Casting uses up energy, so it's refilled before each attempt, and control effects
            // remain the only obstacle.
            _hero.currMp = Role.maxMp;
            bool isOffered = _fight.Roles.GetHeroCanUseSkill() == _hero;
            bool isCast = _fight.TryCastSkill(_hero);
            // The hero offered for automatic casting must be one that can really cast, so both
            // answers have to agree.
            Assert.Equal(isOffered, isCast);
            return isCast;
        }
    }

    [Fact]
    public void Hit_by_a_soldier_without_a_hero_ends_a_freeze()
    {
        Apply(_monster, CreateBuff(BuffFucPuniCon, rounds: 9, isHarmful: true));
        _fight.Damage.HitBySoldierWithoutHero(_monster);
        Assert.Empty(_monster.buffs);
    }

    /// <summary>
    /// The soldiers hit all three monsters before the monsters' turn. These hits end the weaker control effect, but not the
    /// others.
    /// </summary>
    [Theory]
    [InlineData(BuffFucPuniCon, "Skill Skill Skill")]
    [InlineData(BuffFucPoweCon, "")]
    [InlineData(BuffFucSilence, "Norm Norm Norm")]
    public void Stunned_monsters_skip_their_turn_and_silenced_ones_use_normal_attacks(Buff_Fuction control, string attacks)
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Apply(monster, CreateBuff(control, rounds: 9, isHarmful: true), caster: _hero);
            // With full energy a monster uses its skill, and a countdown of 1 makes it act in this
            // round. An attack that is missing or normal is therefore due to the control effect.
            monster.currMp = Role.maxMp;
            monster.currAtkFreq = 1;
        }
        _fight.ItemClick("0_0");
        _fight.FinishRound();
        Assert.Equal(attacks, string.Join(' ', _view.Attacks.Select(attack => attack.Type)));
    }

    [Fact]
    public void Revival_buff_revives_a_hero_once()
    {
        Apply(_hero, CreateBuff(BuffFucRevive, value: 0.5f, rounds: 9));
        _hero.currHp = -10;
        // Half of the maximum is restored at once. The buff is used up by that, so the second
        // deadly blow is final.
        Assert.Equal(_hero.maxHp / 2, _hero.currHp);
        _hero.currHp = -10;
        Assert.True(_hero.isDie);
    }

    [Fact]
    public void Revival_buff_revives_a_monster_after_its_death_animation()
    {
        Apply(_monster, CreateBuff(BuffFucRevive, value: 0.5f, rounds: 9));
        _monster.currHp = -10;
        // Unlike a hero, a monster isn't revived at once: it reads as having full hit points until
        // the fight has run on, and then has half of them.
        Assert.Equal(_monster.maxHp, _monster.currHp);
        Fights.Run(_fight, 1);
        Assert.Equal(_monster.maxHp / 2, _monster.currHp);
    }

    [Fact]
    public void Revival_buff_has_no_effect_if_it_ends_before_the_revival()
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
            Apply(monster, CreateBuff(BuffFucRevive, value: 0.5f, rounds: 9));
        // The buffs end after the deaths but before the revivals are carried out, so the monsters
        // must stay dead. The fight then counts as won and the board doesn't wait for another
        // move.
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
        Apply(_monster, CreateReaction(Buff_TriCon.TriConBeAttack, Buff_MouObj.FriendlySelf, HealingBuff));
        // The monster is dead before the hit, so healing it by 100 would bring it back if the
        // reaction worked on the dead.
        _monster.currHp = 0;
        Hit(_hero, _monster);
        Assert.True(_monster.isDie);
    }

    [Fact]
    public void Monsters_linked_by_a_buff_share_damage_equally()
    {
        NewBuffListConfig bond = CreateBuff(BuffFucShare, "0", rounds: 9);
        bond.MouObj = (int)Buff_MouObj.SkillTarget;
        MonsterData[] group = [.. _fight.Roles.monsters];
        // Each monster gets its own buff with the whole group as targets, so a hit on any one of
        // them can be passed on to the others.
        foreach (MonsterData monster in group) Apply(monster, bond, skillTargets: group);

        Hit(_hero, _monster);
        Assert.True(_monster.currHp < _monster.maxHp);
        Assert.All(group, monster => Assert.Equal(_monster.currHp, monster.currHp));
    }

    [Fact]
    public void Taunted_monsters_attack_the_hero_that_taunted_them()
    {
        HeroData taunter = _fight.Roles.heros[4];
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Apply(monster, CreateBuff(BuffFucSneer, rounds: 9, isHarmful: true), caster: taunter);
            // A countdown of 1 makes the monster attack in its next turn.
            monster.currAtkFreq = 1;
        }
        _fight.ItemClick("0_0");
        _fight.TickUntil(() => _view.Attacks.Count >= 3);
        // The taunter is the last of five heroes, so it's unlikely to be picked by chance for all
        // three attacks.
        Assert.All(_view.Attacks, attack => Assert.Same(taunter, Assert.Single(attack.Targets)));
    }

    /// <summary>
    /// The taunts add up on the hero. After each new one, the skill must go to the monster that has
    /// just cast it, although the earlier taunts still last.
    /// </summary>
    [Fact]
    public void Taunted_hero_attacks_the_monster_that_taunted_last()
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Apply(_hero, CreateBuff(BuffFucSneer, rounds: 9, isHarmful: true), caster: monster);
            _hero.currMp = Role.maxMp;
            Assert.True(_fight.TryCastSkill(_hero));
            Assert.Same(monster, Assert.Single(_hero.atkList));
        }
    }

    [Fact]
    public void Taunted_healer_still_heals_allies()
    {
        const int greenBalm = 20132;
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.CreateData() with { heroList = [Fights.Hero(3) with { ActiveSkill = greenBalm }] });
        HeroData healer = fight.Roles.heros[0];
        NewBuffListConfig taunt = CreateBuff(BuffFucSneer, rounds: 9, isHarmful: true);
        taunt.MouObj = (int)Buff_MouObj.SkillTarget;
        // The monster casts the taunt, so a skill that followed the taunt would have the monster
        // as its target. The healer is the only hero and must therefore heal itself.
        fight.Skills.ApplyBuffs([new BuffKind(taunt)], fight.Roles.monsters[0], [healer]);

        healer.currMp = Role.maxMp;
        fight.HeroClick(healer);
        fight.Tick();
        AttackEvent cast = Assert.Single(_view.Attacks);
        Assert.Same(healer, Assert.Single(cast.Targets));
    }

    /// <summary>
    /// For hit points, -1 means below and 1 above the given share. 30 percent of 1500 are 450, so
    /// 100 is below and 1000 above. The other conditions compare their first number with the hero's
    /// element, gender or profession.
    /// </summary>
    [Theory]
    [InlineData(Buff_MouCon.MouConLife, "-1;0.3", 100, true)]
    [InlineData(Buff_MouCon.MouConLife, "-1;0.3", 1000, false)]
    [InlineData(Buff_MouCon.MouConLife, "1;0.3", 1000, true)]
    [InlineData(Buff_MouCon.MouConElement, "1;0", 1000, true)]
    [InlineData(Buff_MouCon.MouConElement, "3;0", 1000, false)]
    [InlineData(Buff_MouCon.MouConGender, "2;0", 1000, true)]
    [InlineData(Buff_MouCon.MouConGender, "1;0", 1000, false)]
    [InlineData(Buff_MouCon.MouConProfession, "3;0", 1000, true)]
    [InlineData(Buff_MouCon.MouConProfession, "2;0", 1000, false)]
    public void Buff_is_only_applied_if_its_condition_is_met(
        Buff_MouCon condition, string parameters, float hitPoints, bool isApplied)
    {
        _hero.currHp = hitPoints;
        NewBuffListConfig buff = CreateBuff(BuffFucGod, rounds: 9);
        buff.MouCon = $"{(int)condition};{parameters}";
        Apply(_hero, buff);
        Assert.Equal(isApplied, _hero.IsInvincible);
    }

    /// <summary>
    /// Builds a row that works as soon as it's applied: a chance of 1 makes it certain, and the
    /// caster's level has no influence because no growth is set. IsUseful is 1 for harmful buffs,
    /// contrary to its name. A limit or group of 0 means that there is none.
    /// </summary>
    private static NewBuffListConfig CreateBuff(
        Buff_Fuction function, string parameter = "", float value = 0, int rounds = 0, bool isHarmful = false, int id = 1,
        int limit = 0, int group = 0, bool canDispel = true) => new()
    {
        ID = id,
        BuffID = id,
        Fuction = parameter == "" ? $"{(int)function}" : $"{(int)function};{parameter}",
        BaseVal = value,
        MouBout = rounds,
        TriCon = "0;0",
        IsUseful = isHarmful ? 1 : 0,
        IsRepetition = limit,
        Classify = group,
        IsDispel = canDispel ? 1 : 0,
        BasePro = 1,
        LvProSpan = 1,
        LvValSpan = 1,
        ValType = Amount,
        MouCon = "0;0;0",
    };

    /// <summary>Creates a buff that applies another one whenever it's triggered.</summary>
    private static NewBuffListConfig CreateReaction(Buff_TriCon trigger, Buff_MouObj target, int buffId)
    {
        NewBuffListConfig reaction = CreateBuff(BuffFucHatch, rounds: 9);
        // The target and the ID of the other buff follow the function after a bar. The ID must
        // exist in the fight's tables.
        reaction.Fuction = $"{(int)BuffFucHatch}|{(int)target};{buffId}";
        reaction.TriCon = $"{(int)trigger};0";
        return reaction;
    }

    /// <summary>
    /// Without further arguments the fighter is both caster and target. The buff is returned even
    /// if an immunity, a condition or chance keeps it from being attached, so tests look at the
    /// fighter to see whether it worked.
    /// </summary>
    private BuffBase Apply(Role role, NewBuffListConfig row, IReadOnlyList<Role>? skillTargets = null, Role? caster = null)
    {
        var buff = BuffBase.Create(_fight, new BuffKind(row), caster ?? role, skillTargets ?? [role]);
        role.TryAttachAndStartBuff(buff);
        return buff;
    }

    /// <summary>
    /// Deals the damage directly, without casting a skill. Reactions to being hit are still
    /// triggered.
    /// </summary>
    private void Hit(Role attacker, Role target) => _fight.Damage.Hit(_fight.Tables.FindSkill(20011), attacker, target);

    /// <summary>Lets the hero attack the monster, including everything that the attack triggers.</summary>
    private void AttackMonster()
    {
        // The targets have to be set before the skill is cast, since it takes them from this list.
        _hero.atkList = [_monster];
        _fight.Skills.CastSkill(_hero.NormalAttack!, _hero);
    }

    private void PlayRoundWithoutAttacks()
    {
        _fight.TapAnyItem();
        int round = _fight.currBout;
        // The countdown of the monsters is reset before each tick, so they don't get to attack
        // before the round number changes.
        _fight.TickUntil(() => _fight.currBout != round, beforeTick: () =>
        {
            foreach (MonsterData monster in _fight.Roles.monsters) monster.currAtkFreq = 5;
        });
    }
}
