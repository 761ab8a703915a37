/*
 * Tests how a FighterData comes out of monster rows, monster groups and developed heroes, and
 * whether its skills and buffs then work in a real fight. The first tests call FighterFactory or
 * FightEntry and compare single properties. Others walk through the collectable heroes in the
 * game's tables and check rules that their skills have to keep, so a change to the tables alone
 * can make them fail. Tests that need a running fight pass their fighters to StartFight, which
 * returns once the first wave is ready for a move. The tests share one Config and build their own
 * fighters from it.
 */
using static VelkGame.FightPropertyType;

namespace VelkGame.Tests;

/// <summary>The properties with which fighters start, from tables and from a player's heroes.</summary>
public class FighterTests
{
    /// <summary>
    /// IDs of rows in the game's tables. The expected skills, turns and shields below depend on
    /// those rows and have to follow if the tables change.
    /// </summary>
    private const int Wolf = 20011;
    private const int Troll = 20041;
    private const int Regrowth = 200413;
    private const int IceSkin = 20054;

    /// <summary>
    /// Shared with the Fights helpers, so the tests treat it as read-only and change only fighters
    /// that they have created.
    /// </summary>
    private static readonly ConfigDataMgr Config = Fights.Config;

    [Fact]
    public void Monsters_of_the_same_kind_can_have_different_properties_and_positions()
    {
        var fighters = new FighterFactory(Config);
        // Attribute holds pairs of property type and value, separated by bars: "1;500|3;9000" sets
        // attack to 500 and life to 9000. The two strengths that aren't listed keep their starting
        // values of 10000 and 100.
        FighterData first = fighters.CreateFromMonster(new()
        {
            MonsterID = Wolf, FormationID = 5, PositionSort = 1, Attribute = "1;500|3;9000", ReadyTurns = "4|1", Grade = 2,
        });
        Assert.Equal([500, 9000, 10000, 100], GetProperties(first));
        Assert.Equal((0, 1), (first.Row, first.Column));
        Assert.Equal([0, 1, 2], first.StrikeColumns);
        Assert.Equal([4, 1], first.ReadyTurns);
        Assert.Equal(2, first.Grade);

        // The same kind in another place. The listed 2000 is added to the starting 10000, which
        // gives 12000, whereas attack and life are taken as they are. ReadyTurns is left out here,
        // yet the fighter still gets 3 and 2.
        FighterData second = fighters.CreateFromMonster(new()
        {
            MonsterID = Wolf, FormationID = 5, PositionSort = 4, Attribute = "1;70|3;800|4;2000", Wave = 2,
        });
        Assert.Equal([70, 800, 12000, 100], GetProperties(second));
        Assert.Equal((1, 3), (second.Row, second.Column));
        Assert.Equal([0, 1, 2, 3, 4], second.StrikeColumns);
        Assert.Equal([3, 2], second.ReadyTurns);
        Assert.Equal(2, second.Wave);

        // The order of this array is the order of the numbers in the assertions above.
        static IEnumerable<float> GetProperties(FighterData fighter) =>
            new[] { Attack, Life, ToAllHarmStrength, NormalEnergyGatherStrength }.Select(type => fighter.Properties[(int)type]);
    }

    [Fact]
    public void Monsters_get_their_skills_and_element_from_their_kind()
    {
        var fighters = new FighterFactory(Config);
        // Only life is given, so the skills, element, gender and profession can't come from this
        // row and have to be looked up by MonsterID.
        FighterData wolf = fighters.CreateFromMonster(new() { MonsterID = Wolf, Attribute = "3;1" });
        Assert.Equal((200111, 200112), (wolf.NormalAttack, wolf.ActiveSkill));
        Assert.Equal((1, 1, 1), (wolf.Element, wolf.Gender, wolf.Profession));

        FighterData troll = fighters.CreateFromMonster(new() { MonsterID = Troll, Attribute = "3;1" });
        Assert.Equal([Regrowth], troll.PassiveSkills);
    }

    [Fact]
    public void Titan_keeps_its_injuries_from_earlier_fights()
    {
        int group = Config.SceneDungeonMonsterConfigs.Value!.Values.First().MonsterGroupID;
        // The hit points are passed once for the whole group, and each monster in the fight has to
        // start with 300 of 90000, not with full life.
        IReadOnlyList<FighterData> titan = FightEntry.CreateMonsters(Config, group, hitPoints: (Current: 300, Max: 90000));
        // The explicit maxBout of 7 has to win over the BoutRestrict of 20.
        FightEnterData data = FightEntry.Create(
            Config, new() { MonsterGroupID = group, BoutRestrict = 20 }, [Fights.Hero(1)], power: 0, enemies: titan, maxBout: 7);
        Assert.Equal(7, data.maxBout);

        // Only the hero and the monsters are carried over into this fight. The round limit was
        // checked before, because StartFight uses its own.
        FightModelBase fight = StartFight(data.heroList[0], data.tempMonsterList);
        Assert.All(fight.Roles.monsters, monster => Assert.Equal((300, 90000), (monster.currHp, monster.maxHp)));
    }

    [Fact]
    public void Heroes_only_use_unlocked_skills_in_a_fight()
    {
        HeroDevelopData hero = CreateHero();
        FighterData fighter = Config.Fighters.CreateFromHero(hero, position: 1);
        // Level 6 comes from the skill record that CreateHero adds for 20012.
        Assert.Equal((7, 20011, 20012, 6), (fighter.Uid, fighter.NormalAttack, fighter.ActiveSkill, fighter.ActiveSkillLevel));
        Assert.Equal((1, 1, 1), (fighter.Element, fighter.Gender, fighter.Profession));
        Assert.Equal(hero.GetPorp(Attack)!.m_TrueValue, fighter.Properties[(int)Attack]);
        // The second passive skill requires two more stars.
        Assert.Equal([20013], fighter.PassiveSkills);
    }

    [Fact]
    public void Stance_determines_the_heros_position_and_adds_its_bonuses()
    {
        HeroDevelopData hero = CreateHero();
        // The attack without a stance, as the base for the expected value below.
        float attack = Config.Fighters.CreateFromHero(hero, position: 1).Properties[(int)Attack];
        // Each bonus is a property type, a kind and an amount. Kind 0 adds the amount and kind 1
        // adds a share of the base, so Attribute2 means 300 more attack and 50% more attack.
        var stance = new FormationPreData(
            new() { FormationID = 13, Attribute1 = "1;0;9", Attribute2 = "1;0;300|1;1;0.5" }, getResearchLevel: _ => 0);
        FighterData fighter = Config.Fighters.CreateFromHero(hero, position: 1, stance, entryBuffs: [3]);
        Assert.Equal([3], fighter.EntryBuffs);
        Assert.Equal((0, 6), (fighter.Row, fighter.Column));
        // The share applies to the base before the fixed amount is added: an attack of 200 would
        // become 200 * 1.5 + 300 = 600. The 9 from Attribute1 must not be included for this
        // position, and the tolerance of 0.1 is small enough to reveal it.
        Assert.Equal(attack * 1.5 + 300, fighter.Properties[(int)Attack], 0.1);
    }

    [Fact]
    public void Soldier_adds_its_bonuses_to_the_attack_and_hit_points_of_its_hero()
    {
        const int soldierId = 104001101;
        HeroDevelopData hero = CreateHero();
        // The same hero without a soldier, so that the difference comes from the soldier alone.
        float[] properties = Config.Fighters.CreateFromHero(hero, position: 1).Properties;
        var soldier = new SoldierDevelopData(uid: 1, Config.GetSoldierConfigByID(soldierId)!, Config);
        FighterData fighter = Config.Fighters.CreateFromHero(hero, position: 1, soldier: soldier);
        Assert.Equal(soldierId, fighter.SoldierId);
        Assert.All([Attack, Life], type =>
        {
            // The rate multiplies the hero's own value first, and the fixed value is added
            // afterwards without being multiplied.
            float expected = properties[(int)type] * (1 + soldier.GetPropRate(type)) + soldier.GetPropValue(type);
            Assert.Equal(expected, fighter.Properties[(int)type], 0.1);
        });
    }

    /// <summary>
    /// The arena building promises between 70% and 99% more damage, on top of other bonuses. Each hit varies at random by up to 5%.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 1.7)]
    [InlineData(20, 3000, 1.99)]
    public void Arena_building_increases_the_damage_of_heroes_from_the_first_hit(int level, int otherBonuses, double factor)
    {
        CityBuildingLevelUpConfig arena = Config.CityBuildingLevelUpConfigs.Value![(int)EMBuildingType.Arena]![level];
        FighterData hero = Fights.Hero(1);
        // Added before the copy below, so both fighters have it. It shows that the arena
        // multiplies the other bonuses: if 99% were merely added to 130%, the factor would be 229
        // / 130 = 1.76, too far from 1.99 to pass.
        hero.Properties[(int)ToAllHarmStrength] += otherBonuses;
        FighterData heroWithArena = hero with { EntryBuffs = CityUtil.GetInt(arena.Efficacy) };
        // Both hits vary, so the ratio varies more than one hit. With a factor of 1.7, it lies
        // between 1.7 * 0.95 / 1.05 = 1.54 and 1.7 * 1.05 / 0.95 = 1.88, hence the tolerance of
        // 0.2.
        Assert.All([1, 2], gender =>
            Assert.Equal(factor, GetDamage(heroWithArena, gender) / GetDamage(hero, gender), 0.2));

        // Starts a new fight for each measurement and strikes once without a move on the board, so
        // the lost life is the damage of exactly one normal attack.
        static float GetDamage(FighterData data, int targetGender)
        {
            FightModelBase fight = StartFight(data, [Fights.Monster() with { Gender = targetGender }]);
            HeroData hero = fight.Roles.heros[0];
            MonsterData monster = fight.Roles.monsters[0];
            fight.Damage.Hit(hero.NormalAttack, hero, monster);
            return monster.maxHp - monster.currHp;
        }
    }

    /// <summary>The hits of soldiers don't trigger these skills.</summary>
    [Fact]
    public void Only_heroes_who_can_hit_enemies_have_skills_that_require_it()
    {
        // Triggers that depend on the hero's own hits: starting an attack, killing a target and
        // landing a critical hit.
        Buff_TriCon[] triggers = [Buff_TriCon.TriConStartAttack, Buff_TriCon.TriConKillTarget, Buff_TriCon.TriConCrit];
        FightTables tables = Config.FightTables;
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
        {
            if (role.Type != ProgressionRules.CollectableHero) continue;

            // A hero counts as able to hit if the active skill has a damage ratio above zero.
            bool canHit = tables.FindSkill(role.ProactiveSkill)!.Config.BaseHurtRatio > 0;
            bool requiresHits = CityUtil.GetIntInt(role.AutoSkillList)
                .SelectMany(skill => tables.FindSkill(skill.m_Value)!.BuffsBefore)
                .Any(buff => triggers.Contains(buff.Trigger.Kind));
            // An implication: heroes who can hit may have any triggers, and the others must have
            // none of the three.
            Assert.True(canHit || !requiresHits, $"Hero {role.RoleID}");
        }
    }

    [Fact]
    public void Passive_skills_do_not_repeat_what_the_active_skill_always_does_to_its_targets()
    {
        FightTables tables = Config.FightTables;
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
        {
            if (role.Type != ProgressionRules.CollectableHero) continue;

            // Level 1 is used because an effect has to be certain from the start to make a passive
            // one redundant.
            IEnumerable<Buff_Fuction> certainEffects = tables.FindSkill(role.ProactiveSkill)!.BuffsAfter
                .Where(buff => buff.GetProbability(level: 1) >= 1)
                .Select(buff => buff.Code);
            // After the function code, a triggered buff lists its targets and the effects on them.
            IEnumerable<Buff_Fuction> passiveEffects = CityUtil.GetIntInt(role.AutoSkillList)
                .SelectMany(skill => tables.FindSkill(skill.m_Value)!.BuffsBefore)
                .SelectMany(buff => buff.FunctionParts.Skip(1).SelectMany(CityUtil.GetIntInt))
                .Where(effect => effect.m_Key == (int)Buff_MouObj.TriggerMan)
                .Select(effect => tables.FindBuff(effect.m_Value)!.Code);
            // Function codes are compared, not buff IDs, so two different buffs with the same
            // function count as a repetition.
            Assert.Empty(passiveEffects.Intersect(certainEffects));
        }
    }

    [Fact]
    public void Heroes_whose_skill_requires_critical_hits_or_blocks_have_a_chance_of_them_from_the_start()
    {
        // Maps each trigger to the property that gives the chance of it. Triggers outside this map
        // are ignored below.
        Dictionary<Buff_TriCon, FightPropertyType> chances = new()
        {
            [Buff_TriCon.TriConCrit] = Crit,
            [Buff_TriCon.TriConBlock] = Block,
        };
        HashSet<Buff_TriCon> found = [];
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
        {
            if (role.Type != ProgressionRules.CollectableHero) continue;

            // Built from the table row alone, without a saved record, so this is the hero as first
            // obtained.
            var hero = new HeroDevelopData(uid: 7, role, new HeroOwner(Config));
            IEnumerable<Buff_TriCon> triggers = CityUtil.GetIntInt(role.AutoSkillList)
                .SelectMany(skill => Config.FightTables.FindSkill(skill.m_Value)!.BuffsBefore)
                .Select(buff => buff.Trigger.Kind)
                .Where(chances.ContainsKey);
            foreach (Buff_TriCon trigger in triggers)
            {
                found.Add(trigger);
                Assert.True(hero.GetPorp(chances[trigger])!.m_TrueValue > 0, $"Hero {role.RoleID}");
            }
        }
        // Makes sure that the loop has tested something: both triggers must occur among the
        // collectable heroes.
        Assert.Equal(chances.Count, found.Count);
    }

    /// <summary>
    /// Effects depend on the level of the active skill, so those of passive skills have to stay the same. Otherwise, the hero's page
    /// would show the wrong values.
    /// </summary>
    [Fact]
    public void Levels_of_passive_skills_improve_attributes_but_not_effects()
    {
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
        {
            if (role.Type != ProgressionRules.CollectableHero) continue;

            var hero = new HeroDevelopData(new Common.Hero { heroId = 7, mHeroId = role.RoleID }, new HeroOwner(Config));
            Assert.All(hero.m_PassiveSkillList, skill =>
            {
                Assert.NotEmpty(skill.AttributeGains);
                // LvUpVal and LvUpPro are what a level adds to an effect, so both have to be zero.
                Assert.All(skill.m_TotalBuffList.Select(id => Config.NewBuffListConfigs.Value![id]!), effect =>
                    Assert.Equal((0, 0), (effect.LvUpVal, effect.LvUpPro)));
            });
        }
    }

    [Fact]
    public void Levels_of_active_skills_change_fights()
    {
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values)
        {
            if (role.Type != ProgressionRules.CollectableHero) continue;

            int skill = role.ProactiveSkill;
            // Both fights use the same board and seed, so a difference in either life comes from
            // the skill's level. It's enough if one of the two values differs.
            Assert.True(CastAndGetLife(skill, level: 1) != CastAndGetLife(skill, level: 60), $"Hero {role.RoleID}");
        }

        // Casts a skill, and returns the life of the caster and the enemy a few rounds later.
        static (float, float) CastAndGetLife(int skill, int level)
        {
            // Enough life to survive all rounds, because a dead enemy would hide differences in
            // damage.
            FighterData enemy = Fights.Monster() with { Properties = Fights.Properties(attack: 300, defense: 20, life: 100000) };
            FightModelBase fight = StartFight(Fights.Hero(1) with { ActiveSkill = skill, ActiveSkillLevel = level }, [enemy]);
            HeroData hero = fight.Roles.heros[0];
            // At half life, healing can show as well as damage. Full energy is needed before
            // HeroClick can cast the skill.
            hero.currHp = hero.maxHp / 2;
            hero.currMp = Role.maxMp;
            fight.HeroClick(hero);
            Fights.Run(fight, seconds: 2);

            // The row is drawn as 1 1 2 2 3 3 4 4 5, so each of these squares starts a pair in
            // columns of its own.
            foreach (string square in new[] { "0_0", "0_2", "0_4" })
            {
                fight.ItemClick(square);
                fight.FinishRound();
            }
            return (hero.currHp, fight.Roles.monsters[0].currHp);
        }
    }

    [Fact]
    public void Sun_Aegis_protects_opponents_from_the_players_next_move()
    {
        const int sunAegis = 20092;
        FightModelBase fight = StartFight(Fights.Hero(1), [Fights.Monster(life: 100000) with { ActiveSkill = sunAegis }]);
        MonsterData opponent = fight.Roles.monsters[0];
        // With full energy, the opponent can cast the skill in the round that the tap below
        // starts. The protection must still be active when that round is over, as the player moves
        // next.
        opponent.currMp = Role.maxMp;
        fight.ItemClick("0_0");
        fight.FinishRound();
        Assert.True(opponent.IsInvincible);
    }

    [Fact]
    public void Passive_skills_work_again_after_a_revival()
    {
        FightModelBase fight = StartFight(
            Fights.Hero(5) with { PassiveSkills = [IceSkin] }, [Fights.Monster() with { PassiveSkills = [IceSkin] }]);
        HeroData hero = fight.Roles.heros[0];
        // Both shields are a tenth of life: 150 of the hero's 1500 and 90 of the monster's 900.
        Assert.Equal(150, hero.Shield);
        Assert.Equal(90, fight.Roles.monsters[0].Shield);

        fight.KillAllHero();
        Fights.Run(fight, 20);
        // Checked before the revival, so that the 150 at the end has to be a new shield and not
        // the old one.
        Assert.Equal(0, hero.Shield);
        fight.Resurgence();
        fight.Tick();
        Assert.Equal(150, hero.Shield);
    }

    /// <summary>
    /// Starts a fight in tap mode with one hero and the given monsters on a single row that begins
    /// with four pairs. The other settings come from Fights.CreateData, and the seed is fixed, so
    /// equal fighters give equal fights.
    /// </summary>
    private static FightModelBase StartFight(FighterData hero, IReadOnlyList<FighterData> monsters)
    {
        FightEnterData data = Fights.CreateData() with { heroList = [hero], tempMonsterList = monsters };
        return Fights.StartOnBoard(EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], data: data);
    }

    /// <summary>
    /// Creates hero 2001 with its initial stars, which keeps the second passive skill locked, and
    /// with skill 20012 at level 6.
    /// </summary>
    private static HeroDevelopData CreateHero()
    {
        int stars = Config.GetRoleListConfig4ID(2001)!.InitialStar;
        var record = new Common.Hero { heroId = 7, mHeroId = 2001, starLevel = stars };
        record.skillList.Add(new() { configId = 20012, level = 6 });
        return new HeroDevelopData(record, new HeroOwner(Config));
    }
}
