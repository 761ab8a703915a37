namespace VelkGame.Tests;

/// <summary>Buffs on a team of five against three monsters that nobody beats.</summary>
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
            EmOperation.Click, ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"], _view, Fights.Entry(monsterLife: 100000),
            refills: "0", Row(9001, "3", value: 50), Row(9002, "1", value: 100), Row(9003, "0;1", value: 10, limit: 3));
        _hero = _fight.Roles.heros[0];
        _monster = _fight.Roles.monsters[0];
    }

    [Theory]
    [InlineData(5000, true)]
    [InlineData(10, false)]
    public void A_shield_takes_hits_until_it_breaks(int strength, bool holds)
    {
        Mount(_monster, Row(1, "4", strength, bouts: 3));
        Hit(_hero, _monster);
        Assert.Equal((holds, holds), (_monster.buffs.Count == 1, _monster.currHp == _monster.maxHp));
    }

    [Fact]
    public void Buffs_that_answer_each_other_come_to_an_end()
    {
        foreach (Role role in (Role[])[_hero, _monster]) Mount(role, Row(1, "16|8;9001", bouts: 9, trigger: "4;0"));
        Hit(_hero, _monster);
        Assert.InRange(_hero.maxHp - _hero.currHp, 1, 400);
    }

    [Theory]
    [InlineData("1;-1;0.5", 10)]
    [InlineData("7;0", 0)]
    public void A_buff_that_answers_to_no_other_fighter_reaches_those_whom_its_skill_chose(string trigger, float health)
    {
        HeroData friend = _fight.Roles.heros[1];
        friend.currHp = 100;
        Mount(_hero, Row(1, "16|8;9002", bouts: 9, trigger: trigger), [friend]);
        _hero.currHp = health;
        Assert.Equal((health, 200), (_hero.currHp, friend.currHp));
    }

    [Fact]
    public void A_buff_ends_with_its_last_bout_and_takes_back_what_it_gave()
    {
        float attack = _hero.GetPropValue(FightPropertyType.Attack);
        NewBuffListConfig row = Row(1, "0;1", value: 0.1f, bouts: 2);
        row.ValType = "2;1";
        // The share is one of the plain attack, whatever others have added.
        Mount(_hero, Row(3, "0;1", value: 50, bouts: 2));
        Mount(_hero, row);
        _hero.currHp = 100;
        Mount(_hero, Row(2, "16|0;9002", bouts: 2, trigger: "0;0"));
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
    public void A_fourth_buff_of_a_kind_replaces_the_oldest_of_three()
    {
        NewBuffListConfig row = Row(9003, "0;1", value: 10, bouts: 9, limit: 3);
        BuffBase[] mounted = [.. Enumerable.Range(0, 4).Select(_ => Mount(_hero, row))];
        Assert.Equal(mounted[1..], _hero.buffs);
        Assert.Equal(130, _hero.GetPropValue(FightPropertyType.Attack));
    }

    [Fact]
    public void Immunity_refuses_what_can_be_dispelled_and_dispelling_ends_it()
    {
        Mount(_hero, Row(1, "11;1", bouts: 9));
        Mount(_hero, Row(2, "8", bouts: 9, kind: Harmful));
        Assert.False(_hero.IsSilencing);
        Mount(_hero, Row(3, "8", bouts: 9, kind: Harmful, canDispel: false));
        Assert.True(_hero.IsSilencing);

        Mount(_hero, Row(4, "10;2"));
        Mount(_hero, Row(5, "9", bouts: 9, kind: Harmful));
        Assert.True(_hero.IsTaunted);
    }

    [Fact]
    public void A_killed_fighter_with_a_promise_comes_back_once()
    {
        Mount(_hero, Row(1, "13", value: 0.5f, bouts: 9));
        Mount(_monster, Row(1, "13", value: 0.5f, bouts: 9));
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
    public void A_promise_that_ends_before_the_rebirth_is_none()
    {
        foreach (MonsterData monster in _fight.Roles.monsters) Mount(monster, Row(1, "13", value: 0.5f, bouts: 9));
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
    public void Soldiers_that_come_too_late_wake_nobody()
    {
        Mount(_monster, Row(1, "16|0;9002", bouts: 9, trigger: "4;0"));
        _monster.currHp = 0;
        Hit(_hero, _monster);
        Assert.True(_monster.isDie);
    }

    [Fact]
    public void A_bond_spreads_damage_over_the_group()
    {
        NewBuffListConfig bond = Row(1, "12;0", bouts: 9);
        bond.MouObj = (int)Buff_MouObj.SkillTarget;
        MonsterData[] all = [.. _fight.Roles.monsters];
        foreach (MonsterData monster in all) Mount(monster, bond, all);
        Hit(_hero, _monster);
        Assert.True(_monster.currHp < _monster.maxHp);
        Assert.All(all, monster => Assert.Equal(_monster.currHp, monster.currHp));
    }

    [Fact]
    public void A_taunted_monster_strikes_whoever_taunted_it()
    {
        foreach (MonsterData monster in _fight.Roles.monsters)
        {
            Mount(monster, Row(1, "9", bouts: 9, kind: Harmful), caster: _fight.Roles.heros[4]);
            monster.currAtkFreq = 1;
        }
        _fight.ItemClick("0_0");
        while (_view.Attacks.Count < 3) _fight.Tick();
        Assert.All(_view.Attacks, attack => Assert.Same(_fight.Roles.heros[4], Assert.Single(attack.Targets)));
    }

    [Fact]
    public void A_taunted_healer_still_heals_friends()
    {
        const int greenBalm = 20132;
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.Entry() with { heroList = [Fights.Hero(3) with { ActiveSkill = greenBalm }] });
        HeroData healer = fight.Roles.heros[0];
        NewBuffListConfig taunt = Row(1, "9", bouts: 9, kind: Harmful);
        taunt.MouObj = (int)Buff_MouObj.SkillTarget;
        fight.Skills.Mount([new BuffKind(taunt)], fight.Roles.monsters[0], [healer]);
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
    public void A_buff_mounts_where_its_condition_holds(string condition, float hitPoints, bool mounts)
    {
        _hero.currHp = hitPoints;
        NewBuffListConfig row = Row(1, "14", bouts: 9);
        row.MouCon = condition;
        Mount(_hero, row);
        Assert.Equal(mounts, _hero.IsInvincible);
    }

    private static NewBuffListConfig Row(
        int id, string function, float value = 0, int bouts = 0, string trigger = "0;0", int kind = 0, int limit = 0,
        bool canDispel = true) => new()
    {
        ID = id, BuffID = id, Fuction = function, BaseVal = value, MouBout = bouts, TriCon = trigger, IsUseful = kind,
        IsRepetition = limit,
        IsDispel = canDispel ? 1 : 0, BasePro = 1, LvProSpan = 1, LvValSpan = 1, ValType = "0", MouCon = "0;0;0",
    };

    private BuffBase Mount(Role role, NewBuffListConfig row, IReadOnlyList<Role>? targets = null, Role? caster = null)
    {
        var buff = BuffBase.Create(_fight, new BuffKind(row), caster ?? role, targets ?? [role]);
        role.TryAttachAndStartBuff(buff);
        return buff;
    }

    private void Hit(Role attacker, Role target) => _fight.Damage.Hit(_fight.Tables.Skill(20011), attacker, target);
}
