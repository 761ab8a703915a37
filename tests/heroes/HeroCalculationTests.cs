/*
 * Checks hero and soldier calculations against results worked out by hand. CreateTables builds a
 * small set of configuration rows once, while CreateHero and CreateSoldier wrap a new save object
 * for each test, so the tests share the rows but no hero. Owner supplies what a hero reads from
 * its surroundings: research and the stars of a friend. The expected numbers follow from these
 * rows, so changing one row can shift the results of several tests. In the attribute texts,
 * "1;0;5" adds 5 to the attack and "1;1;0.1" raises it by a rate of 0.1.
 */
using System.Text.RegularExpressions;
using Common;
using VelkGame.Content;

namespace VelkGame.Tests;

/// <summary>Tests of heroes and soldiers with small tables, so that all values can be calculated by hand.</summary>
public sealed class HeroCalculationTests
{
    private const int Role = 1;
    private const int Friend = 2;
    private const int Talent = 12;
    private const int LateTalent = 13;
    private const int FixedDraug = 31;
    private const int OtherDraug = 32;
    private const int Soldier = 7;

    /// <summary>
    /// Built once for the class and shared by its tests, so a test must not change a row. If
    /// CreateTables fails, so does each test that uses the tables.
    /// </summary>
    private static readonly ConfigDataMgr Tables = CreateTables();

    [Fact]
    public void Hero_attack_includes_all_bonuses()
    {
        HeroDevelopData hero = CreateHero();
        // Base: (100 for the role + 50 for the stars) × 1.5 for the bond with a friend + 30 for the bond with the draugs = 255
        // Rates: 255 × (1 + 0.1 for the role + 0.2 for the draug + 2 × 0.05 for the talent + 0.1 for research) = 382.5
        // Amounts: 382.5 + 6 for 2 levels + 20 for the quality + 5 + 2 × 2 for the talent + 7 for the equipment = 424.5
        Assert.Equal(424, GetAttack(hero));
        // The attack is cut to 424 before the power is calculated from it with the weight 2 from
        // the Fighting column: 424 × 2 = 848, whereas 424.5 × 2 would give 849.
        Assert.Equal(848, hero.m_Power);
    }

    [Fact]
    public void New_star_adds_the_previewed_gain_and_unlocks_a_talent()
    {
        HeroDevelopData hero = CreateHero();
        long attack = GetAttack(hero);
        // The next star raises the bonus from 50 to 150, so the attack becomes ((100 + 150) × 1.5 + 30) × 1.5 = 607.5 instead of
        // 382.5. The preview doesn't include the talent.
        Assert.Equal([225, 0, 0], hero.GetNextStarGains().Select(gain => gain.m_Value));
        hero.HeroUpStar();
        Assert.Equal(attack + 225 + 1000, GetAttack(hero));
    }

    /// <summary>
    /// A level adds the AttributeGrow value without the rates, so going from level 2 to 3 gives 3
    /// rather than 3 × 1.5 = 4.5.
    /// </summary>
    [Fact]
    public void Level_preview_shows_how_much_the_attributes_grow()
    {
        Assert.Equal([3, 0, 0], CreateHero().GetLevelGains(3).Select(gain => gain.m_Value));
    }

    [Fact]
    public void Draug_increases_attack_both_directly_and_through_a_bond()
    {
        HeroDevelopData hero = CreateHero();
        long attack = GetAttack(hero);
        // This is the second slot. It's still locked at quality 1, but the data object takes the
        // draug all the same.
        HeroDraugData slot = hero.GetDraugData(1)!;
        slot.UpdateDraugInfo(Tables.GetDraugConfigByID(OtherDraug)!);
        // With 5 stars in total, the bond with the draugs adds 40 instead of 30. Rates increase the difference to 15. The new
        // draug itself adds 4000.
        Assert.Equal(attack + 15 + 4000, GetAttack(hero));
        // Level 2 selects the row with 8000, which replaces the 4000 of level 1 instead of adding
        // to it. The stars stay the same, so the bond still contributes 15.
        slot.AddExp(level: 2, exp: 5);
        Assert.Equal(attack + 15 + 8000, GetAttack(hero));
    }

    /// <summary>
    /// The hero has quality 1 and two stars. Of the two items, the save contains only 41.
    /// LateTalent needs a third star, and the second draug slot has to wait for quality 2.
    /// </summary>
    [Fact]
    public void Skills_and_draug_slots_stay_locked_until_their_requirements_are_met()
    {
        HeroDevelopData hero = CreateHero();
        Assert.Equal([true, false], hero.m_EquipmentList.Select(slot => slot.m_Equiped));
        Assert.Equal([true, true, false], hero.m_SkillList.Select(skill => skill.m_UnlockState));
        Assert.Equal(
            [EMDraugLockState.Unlocked, EMDraugLockState.Locked], hero.m_HeroDraugList.Select(slot => slot.m_UnlockState));
    }

    /// <summary>
    /// TotalFragment is cumulative: 80 for star 3 minus 30 for star 2 leaves 50. The amount in
    /// ConsumeList belongs to the single step, so 500 is used as it stands.
    /// </summary>
    [Fact]
    public void Next_star_does_not_charge_again_for_the_fragments_of_earlier_stars()
    {
        HeroDevelopData hero = CreateHero();
        Assert.Equal(50, hero.StarUpFragmentNeeds);
        Assert.Equal(500, hero.StarUpConsume);
    }

    [Fact]
    public void Hero_gains_experience_up_to_the_maximum_level()
    {
        HeroDevelopData hero = CreateHero();
        // The experience counts from level 1, not from the start of the current level: the 10 in
        // the save is added to the 100 of the level 2 row. The level ends at 100 + 200 = 300.
        Assert.Equal((110, 100, 300, 3), (hero.m_Exp, hero.m_LevelStartExp, hero.m_LevelUpExp, hero.m_TopLevel));
        // 110 + 189 = 299 is one short of level 3. Another 50 would make 349, but the total stops
        // at 300, where the highest level starts.
        hero.AddExp(189);
        Assert.Equal((2, 299), (hero.m_Level, hero.m_Exp));
        hero.AddExp(50);
        Assert.Equal((3, 300), (hero.m_Level, hero.m_Exp));
    }

    [Fact]
    public void Promotion_requires_the_maximum_level_and_equipment()
    {
        HeroDevelopData hero = CreateHero();
        // Level 2 of 3 is too low, even for a fast promotion.
        Assert.False(hero.HeroUpQuality(fast: true));
        hero.AddExp(1000);
        // The level is now high enough, but item 42 is missing. A fast promotion accepts the empty
        // slot, a normal one doesn't.
        Assert.False(hero.HeroUpQuality(fast: false));
        Assert.True(hero.HeroUpQuality(fast: true));

        // Quality 2 is the highest, so another promotion isn't possible.
        Assert.Equal(2, hero.m_Quality);
        // Raises the hero to the top level again, since a refusal at level 1 would prove nothing
        // about the quality limit.
        hero.AddExp(1000);
        Assert.False(hero.HeroUpQuality(fast: true));
    }

    /// <summary>
    /// The slots come from the EquipList of the new quality, so the two old ones, one of them
    /// filled, give way to a single empty one. The draug slot changes from Locked to NeedUnlock,
    /// which is not yet Unlocked.
    /// </summary>
    [Fact]
    public void Promotion_resets_level_and_equipment_and_unlocks_a_draug_slot()
    {
        HeroDevelopData hero = CreateHero();
        hero.AddExp(1000);
        hero.HeroUpQuality(fast: true);
        Assert.Equal((1, 0), (hero.m_Level, hero.m_Exp));
        EquipmentData slot = Assert.Single(hero.m_EquipmentList);
        Assert.Equal(43, slot.m_EquipmentID);
        Assert.False(slot.m_Equiped);
        Assert.Equal(EMDraugLockState.NeedUnlock, hero.m_HeroDraugList[1].m_UnlockState);
    }

    /// <summary>
    /// The attribute grows at each level: 5 + 12 × 2 = 29. The two values of the buff grow in steps
    /// of their own: the first is 0.25 + 2 × 0.125 = 50%, since 12 / 5 gives 2 whole steps, and the
    /// second is 5 + 3 × 2 = 11, since 12 / 4 gives 3. The regular expression removes tags in
    /// square brackets before the comparison.
    /// </summary>
    [Fact]
    public void Skill_description_contains_the_values_for_its_level()
    {
        var row = new RoleSkillListConfig
        {
            Describe = "Strikes for {0} {1}",
            BaseHurtRatio = 1.5f,
            UpHurtRatio = 0.1f,
            LevelSpan = 5,
            BaseHurtValue = 10,
            UpHurtValue = 3,
            BaseAttribute = "1;0;5",
            UpAttribute = "1;0;2",
            BuffList = "51;1;1",
        };
        // The fixed level isn't limited by the hero, whose own levels end at 3.
        var skill = new HeroSkillData(CreateHero(), row, EMSkillType.ActiveSkill, unlockStar: 0, fixedLevel: 12);
        // At level 12, the damage rate has increased twice, to 1.5 + 2 × 0.1 = 170%. The additional damage is 10 + 12 × 3 = 46.
        Assert.Equal(
            "Strikes for 170.0% +46\n\nAttack +29\n\nBurns 50%, 11",
            Regex.Replace(skill.GetSkillDesc(isWidget: false), @"\[.*?\]", ""));
    }

    [Fact]
    public void Skill_preview_skips_levels_that_do_not_improve_the_skill()
    {
        // With a span of 3, the rate grows only when the whole number of level / 3 does. Level 2
        // brings nothing, so the preview from level 1 goes to level 3.
        var row = new RoleSkillListConfig { UpHurtRatio = 0.1f, LevelSpan = 3 };
        var skill = new HeroSkillData(CreateHero(), row, EMSkillType.ActiveSkill, unlockStar: 0, fixedLevel: 1);
        Assert.Equal(3, skill.NextImprovement.Level);
        Assert.Equal("+10.0%", Assert.Single(skill.NextImprovement.Gains).m_Value);

        // This talent has no span and improves at each level, by an amount of 2 and a rate of
        // 0.05.
        HeroSkillData talent = CreateHero().m_SkillList[1];
        Assert.Equal(["+2", "+5%"], talent.NextImprovement.Gains.Select(gain => gain.m_Value));
    }

    /// <summary>
    /// The rates are sums of powers of two, such as 1/32 and 1/64. A float holds them exactly, so
    /// the test can compare them without a tolerance.
    /// </summary>
    [Fact]
    public void Soldier_bonuses_depend_on_level_and_stars()
    {
        SoldierDevelopData soldier = CreateSoldier();
        // At level 2, the soldier adds 40 + 2 × 6 to the life, and 0.03125 + 2 × 0.015625 to the attack rate. There's no bonus
        // for stars yet.
        Assert.Equal((52, 0.0625f), GetBonuses());
        soldier.SoldierUpStar();
        Assert.Equal((52, 0.5625f), GetBonuses());
        // Level 3 gives a life of 40 + 3 × 6 = 58.
        soldier.AddExp(1000);
        Assert.Equal(58, GetBonuses().Life);

        (float Life, float AttackRate) GetBonuses() =>
            (soldier.GetPropValue(FightPropertyType.Life), soldier.GetPropRate(FightPropertyType.Attack));
    }

    [Fact]
    public void Soldier_gains_experience_up_to_the_maximum_level()
    {
        SoldierDevelopData soldier = CreateSoldier();
        // As with heroes, the total includes the earlier levels: 40 + 5 = 45.
        Assert.Equal((45, 40, 110, 3), (soldier.m_Exp, soldier.m_LevelStartExp, soldier.m_LevelUpExp, soldier.m_TopLevel));
        // The result tells whether experience was gained. The 1000 is cut to a total of 110, where
        // level 3 starts, and after that even 1 more is refused.
        Assert.True(soldier.AddExp(1000));
        Assert.Equal((3, 110), (soldier.m_Level, soldier.m_Exp));
        Assert.False(soldier.AddExp(1));
    }

    /// <summary>
    /// One part depends on the level and the other on the stars: 60 for level 2 plus 2 for star 1.
    /// The costs of a new star come from the row of the star to be reached, so the row of star 2
    /// applies here.
    /// </summary>
    [Fact]
    public void Better_soldiers_give_more_experience_when_used_up()
    {
        SoldierDevelopData soldier = CreateSoldier();
        Assert.Equal(60 + 2, soldier.FurnishExp);
        Assert.Equal((2, "2;1500"), (soldier.StarUpSameSoldierNeeds, soldier.StarUpConsume));
        soldier.SoldierUpStar();
        soldier.AddExp(1000);
        Assert.Equal(70 + 300, soldier.FurnishExp);
    }

    private static long GetAttack(HeroDevelopData hero) => hero.GetPorp(FightPropertyType.Attack)!._value;

    private static SoldierDevelopData CreateSoldier() =>
        new(new Warrior { mWarriorId = Soldier, starLevel = 1, level = 2, exp = 5 }, Tables);

    /// <summary>
    /// The exp value counts from the start of the level. Only the first equipment slot is filled,
    /// and LateTalent already has a level although two stars don't unlock it, so neither 500 nor
    /// 1000 may show up in the attack yet.
    /// </summary>
    private static HeroDevelopData CreateHero()
    {
        var hero = new Hero { heroId = 5, mHeroId = Role, qualityLevel = 1, starLevel = 2, level = 2, exp = 10 };
        hero.skillList.Add(new Skill { configId = Talent, level = 2 });
        hero.skillList.Add(new Skill { configId = LateTalent, level = 1 });
        hero.draugList.Add(new Draug { grid = 0, mDraugId = FixedDraug, level = 2 });
        hero.equipList.Add(new Equip { orderId = 1, configId = 41 });
        return new(hero, new Owner());
    }

    /// <summary>
    /// The keys follow the row in each call, for example rating, quality and level for
    /// RoleLevelUpConfig. Bonuses that must not count yet are large, so that a mistake is obvious
    /// in the result.
    /// </summary>
    private static ConfigDataMgr CreateTables()
    {
        var tables = new TableSet();
        foreach (FightPropertyType type in HeroDevelopData.MainTypes)
            tables.Add(new PanelAttributeShowConfig { Indexes = (int)type, Name = $"{type}", Fighting = 2 }, 0, (int)type);
        tables.Add(new RoleListConfig
        {
            RoleID = Role, Rating = 1, InitialStar = 1, TopStar = 3, ProactiveSkill = 11,
            AutoSkillList = $"2;{Talent}|3;{LateTalent}", RelationList = "21;22", Attribute = "1;0;100|1;1;0.1",
            DraugID = $"1;{FixedDraug};0;0|0;0;1;2",
        }, Role);

        // The rows set the top level: 3 for quality 1, and 2 for quality 2. TotalExp is the sum of
        // the UpExp values of the lower levels.
        tables.Add(new RoleLevelUpConfig { UpExp = 100 }, 1, 1, 1);
        tables.Add(new RoleLevelUpConfig { TotalExp = 100, UpExp = 200 }, 1, 1, 2);
        tables.Add(new RoleLevelUpConfig { TotalExp = 300 }, 1, 1, 3);
        tables.Add(new RoleLevelUpConfig { UpExp = 100 }, 1, 2, 1);
        tables.Add(new RoleLevelUpConfig { TotalExp = 100 }, 1, 2, 2);
        tables.Add(new RoleQualityUpConfig { AttributeGrow = "1;0;3", Attribute = "1;0;20", EquipList = "41;42" }, Role, 1);
        tables.Add(new RoleQualityUpConfig { EquipList = "43" }, Role, 2);
        tables.Add(new EquipListConfig { Attribute = "1;0;7" }, 41);
        tables.Add(new EquipListConfig { Attribute = "1;0;500" }, 42);
        tables.Add(new RoleStarUpConfig { Attribute = "1;0;50", TotalFragment = 30 }, Role, 2);
        tables.Add(new RoleStarUpConfig { Attribute = "1;0;150", TotalFragment = 80, ConsumeList = "2;500" }, Role, 3);

        tables.Add(new RoleSkillListConfig { SkillID = 11 }, 11);
        tables.Add(new NewBuffListConfig
        {
            BuffID = 51, Describe = "Burns {0}, {1}", BasePro = 0.25f, LvUpPro = 0.125f, LvProSpan = 5, ValType = "0",
            BaseVal = 5, LvUpVal = 2, LvValSpan = 4,
        }, 51);
        tables.Add(new RoleSkillListConfig { SkillID = Talent, BaseAttribute = "1;0;5", UpAttribute = "1;0;2|1;1;0.05" }, Talent);
        tables.Add(new RoleSkillListConfig { SkillID = LateTalent, BaseAttribute = "1;0;1000" }, LateTalent);

        tables.Add(new RoleDraugListConfig { DraugID = FixedDraug, Star = 3 }, FixedDraug);
        tables.Add(new RoleDraugLevelConfig { Attribute = "1;1;0.2" }, FixedDraug, 2);
        tables.Add(new RoleDraugListConfig { DraugID = OtherDraug, Star = 2 }, OtherDraug);
        tables.Add(new RoleDraugLevelConfig { Attribute = "1;0;4000" }, OtherDraug, 1);
        tables.Add(new RoleDraugLevelConfig { Attribute = "1;0;8000" }, OtherDraug, 2);
        tables.Add(new RoleRelationListConfig { Type = (int)EMRelationType.RelationStar, Value = $"{Friend}" }, 21);
        tables.Add(new RoleRelationLevelConfig { Value = 1, Attribute = "1;1;0.25" }, 21, 1);
        tables.Add(new RoleRelationLevelConfig { Value = 3, Attribute = "1;1;0.5" }, 21, 2);
        // The friend has only three stars, so this level must stay unused. The reached level also
        // replaces the lower one; adding 0.25 and 0.5 would give a factor of 1.75 instead of 1.5.
        tables.Add(new RoleRelationLevelConfig { Value = 4, Attribute = "1;1;9" }, 21, 3);
        tables.Add(new RoleRelationListConfig { Type = (int)EMRelationType.DraugStars }, 22);
        tables.Add(new RoleRelationLevelConfig { Value = 3, Attribute = "1;0;30" }, 22, 3);
        tables.Add(new RoleRelationLevelConfig { Value = 5, Attribute = "1;0;40" }, 22, 5);

        tables.Add(new SoldierListConfig
        {
            SoldierID = Soldier, Rating = 1, InitialStar = 1, TopStar = 2,
            BaseAttribute = "1;1;0.03125|3;0;40", UpAttribute = "1;1;0.015625|3;0;6",
        }, Soldier);
        tables.Add(new SoldierLevelUpConfig { UpExp = 40 }, 1, 1);
        tables.Add(new SoldierLevelUpConfig { TotalExp = 40, UpExp = 70, FurnishExp = 60 }, 1, 2);
        tables.Add(new SoldierLevelUpConfig { TotalExp = 110, FurnishExp = 70 }, 1, 3);
        tables.Add(new SoldierStarUpConfig { FurnishExp = 2 }, Soldier, 1);
        tables.Add(
            new SoldierStarUpConfig { SoldierConsume = 2, ConsumeList = "2;1500", Attribute = "1;1;0.5", FurnishExp = 300 },
            Soldier, 2);
        // Stops before a test can use rows that the set reports as a problem. The manager then
        // gets its content by resource name, and a default value instead of an exception for a
        // resource that has no table here.
        Assert.Empty(tables.Problems);
        return new(tables.GetFiles().ToDictionary(file => file.Resource, file => file.Content).GetValueOrDefault);
    }

    /// <summary>A hero owner with military research, and with a friend of the tested hero that has three stars.</summary>
    private sealed class Owner() : HeroOwner(Tables)
    {
        public override IEnumerable<IntIntFloat> Research => [new(1, 1, 0.1f)];

        public override int? GetHeroStars(int roleId) => roleId == Friend ? 3 : null;
    }
}
