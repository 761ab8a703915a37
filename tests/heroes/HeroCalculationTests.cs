using System.Text.RegularExpressions;
using Common;
using VelkGame.Content;

namespace VelkGame.Tests;

/// <summary>Tests of heroes and soldiers with small tables, so that all values can be calculated by hand.</summary>
public sealed class HeroCalculationTests
{
    private const int Role = 1, Friend = 2, Talent = 12, LateTalent = 13, OwnDraug = 31, CalledDraug = 32, Soldier = 7;

    private static readonly ConfigDataMgr Tables = WriteTables();

    [Fact]
    public void Attack_includes_all_bonuses()
    {
        HeroDevelopData hero = Grown();
        // (100 from the role + 50 from the stars) × 1.5 for the bond with a friend + 30 for the bond with the draugs = 255.
        // Rates increase this by 0.1 for the role, 0.2 for the draug, 2 × 0.05 for the talent and 0.1 for research: 382.5.
        // Then 2 levels add 6, the quality 20, the talent 5 + 2 × 2, and the equipment 7.
        Assert.Equal((424, 848), (Attack(), hero.m_Power));
        // The next star adds 150 instead of 50: (250 × 1.5 + 30) × 1.5 = 607.5. It also unlocks a talent, which isn't included.
        Assert.Equal([225, 0, 0], hero.GetNextStarGains().Select(gain => gain.m_Value));
        Assert.Equal([3, 0, 0], hero.GetLevelGains(3).Select(gain => gain.m_Value));

        hero.HeroUpStar();
        Assert.Equal(424 + 225 + 1000, Attack());
        hero.GetDraugData(1)!.UpdateDraugInfo(Tables.GetDraugConfigByID(CalledDraug)!);
        Assert.Equal(424 + 225 + 1000 + 4000 + 15, Attack()); // 5 draug stars give 40 instead of 30
        hero.GetDraugData(1)!.AddExp(level: 2, exp: 5);
        Assert.Equal(424 + 225 + 1000 + 8000 + 15, Attack());

        long Attack() => hero.GetPorp(FightPropertyType.Attack)!._value;
    }

    [Fact]
    public void Hero_progress_and_its_costs_come_from_the_tables()
    {
        HeroDevelopData hero = Grown();
        Assert.Equal((110, 100, 300, 3), (hero.m_Exp, hero.m_LevelStartExp, hero.m_LevelUpExp, hero.m_TopLevel));
        Assert.Equal((50, 500), (hero.StarUpFragmentNeeds, hero.StarUpConsume));
        Assert.Equal([true, false], hero.m_EquipmentList.Select(slot => slot.m_Equiped));
        Assert.Equal([true, true, false], hero.m_SkillList.Select(skill => skill.m_UnlockState));
        Assert.Equal(
            [EMDraugLockState.Unlocked, EMDraugLockState.Locked], hero.m_HeroDraugList.Select(slot => slot.m_UnlockState));

        Assert.False(hero.HeroUpQuality(fast: true));
        hero.AddExp(189);
        Assert.Equal((2, 299), (hero.m_Level, hero.m_Exp));
        hero.AddExp(50);
        Assert.Equal((3, 300), (hero.m_Level, hero.m_Exp));
        Assert.False(hero.HeroUpQuality(fast: false));
        Assert.True(hero.HeroUpQuality(fast: true));
        Assert.Equal((2, 1, 0), (hero.m_Quality, hero.m_Level, hero.m_Exp));
        Assert.Equal((43, false), (hero.m_EquipmentList.Single().m_EquipmentID, hero.m_EquipmentList.Single().m_Equiped));
        Assert.Equal(EMDraugLockState.NeedUnlock, hero.m_HeroDraugList[1].m_UnlockState);
        hero.AddExp(1000);
        Assert.False(hero.HeroUpQuality(fast: true));
    }

    [Fact]
    public void Skill_description_contains_the_values_at_its_level()
    {
        var row = new RoleSkillListConfig
        {
            Describe = "Strikes for {0} {1}", BaseHurtRatio = 1.5f, UpHurtRatio = 0.1f, LevelSpan = 5, BaseHurtValue = 10,
            UpHurtValue = 3, BaseAttribute = "1;0;5", UpAttribute = "1;0;2", BuffList = "51;1;1",
        };
        var skill = new HeroSkillData(Grown(), row, EMSkillType.ActiveSkill, unlockStar: 0, fixedLevel: 12);
        // The damage improves every few levels: 1.5 + 2 × 0.1 of the attack, plus 10 + 12 × 3.
        Assert.Equal(
            "Strikes for 170.0% +46\n\nAttack +29\n\nBurns 50%, 11",
            Regex.Replace(skill.GetSkillDesc(isWidget: false), @"\[.*?\]", ""));

        var slow = new HeroSkillData(
            Grown(), new() { UpHurtRatio = 0.1f, LevelSpan = 3 }, EMSkillType.ActiveSkill, unlockStar: 0, fixedLevel: 1);
        Assert.Equal((3, "+10.0%"), (slow.NextImprovement.Level, Assert.Single(slow.NextImprovement.Gains).m_Value));
        Assert.Equal(["+2", "+5%"], Grown().m_SkillList[1].NextImprovement.Gains.Select(gain => gain.m_Value));
    }

    [Fact]
    public void Soldier_gives_higher_bonuses_and_more_experience_as_it_improves()
    {
        var soldier = new SoldierDevelopData(new Warrior { mWarriorId = Soldier, starLevel = 1, level = 2, exp = 5 }, Tables);
        Assert.Equal((45, 40, 110, 3), (soldier.m_Exp, soldier.m_LevelStartExp, soldier.m_LevelUpExp, soldier.m_TopLevel));
        Assert.Equal((52, 0.0625f), Bonus()); // 40 + 2 × 6, and 0.03125 + 2 × 0.015625 without a star
        Assert.Equal((62, 2, "2;1500"), (soldier.FurnishExp, soldier.StarUpSameSoldierNeeds, soldier.StarUpConsume));

        soldier.SoldierUpStar();
        Assert.Equal((52, 0.5625f), Bonus());
        Assert.True(soldier.AddExp(1000));
        Assert.Equal((3, 110, 58), (soldier.m_Level, soldier.m_Exp, Bonus().Flat));
        Assert.Equal(70 + 300, soldier.FurnishExp);
        Assert.False(soldier.AddExp(1));

        (float Flat, float Rate) Bonus() =>
            (soldier.GetPropValue(FightPropertyType.Life), soldier.GetPropRate(FightPropertyType.Attack));
    }

    private static HeroDevelopData Grown()
    {
        var hero = new Hero { heroId = 5, mHeroId = Role, qualityLevel = 1, starLevel = 2, level = 2, exp = 10 };
        hero.skillList.Add(new Skill { configId = Talent, level = 2 });
        hero.skillList.Add(new Skill { configId = LateTalent, level = 1 });
        hero.draugList.Add(new Draug { grid = 0, mDraugId = OwnDraug, level = 2 });
        hero.equipList.Add(new Equip { orderId = 1, configId = 41 });
        return new(hero, new Owner());
    }

    private static ConfigDataMgr WriteTables()
    {
        var t = new TableSet();
        foreach (FightPropertyType type in HeroDevelopData.MainTypes)
            t.Add(new PanelAttributeShowConfig { Indexes = (int)type, Name = $"{type}", Fighting = 2 }, 0, (int)type);
        t.Add(new RoleListConfig
        {
            RoleID = Role, Rating = 1, InitialStar = 1, TopStar = 3, ProactiveSkill = 11,
            AutoSkillList = $"2;{Talent}|3;{LateTalent}", RelationList = "21;22", Attribute = "1;0;100|1;1;0.1",
            DraugID = $"1;{OwnDraug};0;0|0;0;1;2",
        }, Role);

        t.Add(new RoleLevelUpConfig { UpExp = 100 }, 1, 1, 1);
        t.Add(new RoleLevelUpConfig { TotalExp = 100, UpExp = 200 }, 1, 1, 2);
        t.Add(new RoleLevelUpConfig { TotalExp = 300 }, 1, 1, 3);
        t.Add(new RoleLevelUpConfig { UpExp = 100 }, 1, 2, 1);
        t.Add(new RoleLevelUpConfig { TotalExp = 100 }, 1, 2, 2);
        t.Add(new RoleQualityUpConfig { AttributeGrow = "1;0;3", Attribute = "1;0;20", EquipList = "41;42" }, Role, 1);
        t.Add(new RoleQualityUpConfig { EquipList = "43" }, Role, 2);
        t.Add(new EquipListConfig { Attribute = "1;0;7" }, 41);
        t.Add(new EquipListConfig { Attribute = "1;0;500" }, 42);
        t.Add(new RoleStarUpConfig { Attribute = "1;0;50", TotalFragment = 30 }, Role, 2);
        t.Add(new RoleStarUpConfig { Attribute = "1;0;150", TotalFragment = 80, ConsumeList = "2;500" }, Role, 3);

        t.Add(new RoleSkillListConfig { SkillID = 11 }, 11);
        t.Add(new NewBuffListConfig
        {
            BuffID = 51, Describe = "Burns {0}, {1}", BasePro = 0.25f, LvUpPro = 0.125f, LvProSpan = 5, ValType = "0",
            BaseVal = 5, LvUpVal = 2, LvValSpan = 4,
        }, 51);
        t.Add(new RoleSkillListConfig { SkillID = Talent, BaseAttribute = "1;0;5", UpAttribute = "1;0;2|1;1;0.05" }, Talent);
        t.Add(new RoleSkillListConfig { SkillID = LateTalent, BaseAttribute = "1;0;1000" }, LateTalent);

        t.Add(new RoleDraugListConfig { DraugID = OwnDraug, Star = 3 }, OwnDraug);
        t.Add(new RoleDraugLevelConfig { Attribute = "1;1;0.2" }, OwnDraug, 2);
        t.Add(new RoleDraugListConfig { DraugID = CalledDraug, Star = 2 }, CalledDraug);
        t.Add(new RoleDraugLevelConfig { Attribute = "1;0;4000" }, CalledDraug, 1);
        t.Add(new RoleDraugLevelConfig { Attribute = "1;0;8000" }, CalledDraug, 2);
        t.Add(new RoleRelationListConfig { Type = (int)EMRelationType.RelationStar, Value = $"{Friend}" }, 21);
        t.Add(new RoleRelationLevelConfig { Value = 1, Attribute = "1;1;0.25" }, 21, 1);
        t.Add(new RoleRelationLevelConfig { Value = 3, Attribute = "1;1;0.5" }, 21, 2);
        t.Add(new RoleRelationLevelConfig { Value = 4, Attribute = "1;1;9" }, 21, 3);
        t.Add(new RoleRelationListConfig { Type = (int)EMRelationType.DraugStars }, 22);
        t.Add(new RoleRelationLevelConfig { Value = 3, Attribute = "1;0;30" }, 22, 3);
        t.Add(new RoleRelationLevelConfig { Value = 5, Attribute = "1;0;40" }, 22, 5);

        t.Add(new SoldierListConfig
        {
            SoldierID = Soldier, Rating = 1, InitialStar = 1, TopStar = 2,
            BaseAttribute = "1;1;0.03125|3;0;40", UpAttribute = "1;1;0.015625|3;0;6",
        }, Soldier);
        t.Add(new SoldierLevelUpConfig { UpExp = 40 }, 1, 1);
        t.Add(new SoldierLevelUpConfig { TotalExp = 40, UpExp = 70, FurnishExp = 60 }, 1, 2);
        t.Add(new SoldierLevelUpConfig { TotalExp = 110, FurnishExp = 70 }, 1, 3);
        t.Add(new SoldierStarUpConfig { FurnishExp = 2 }, Soldier, 1);
        t.Add(
            new SoldierStarUpConfig { SoldierConsume = 2, ConsumeList = "2;1500", Attribute = "1;1;0.5", FurnishExp = 300 },
            Soldier, 2);
        Assert.Empty(t.Problems);
        return new(t.GetFiles().ToDictionary(file => file.Resource, file => file.Content).GetValueOrDefault);
    }

    /// <summary>The owner has a friend with three stars, and military research.</summary>
    private sealed class Owner() : HeroOwner(Tables)
    {
        public override IEnumerable<IntIntFloat> Research => [new(1, 1, 0.1f)];

        public override int? GetStars(int roleId) => roleId == Friend ? 3 : null;
    }
}
