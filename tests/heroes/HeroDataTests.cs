using System.Text.RegularExpressions;
using Common;

namespace VelkGame.Tests;

/// <summary>Tests of heroes and their skills with the game's own tables.</summary>
[Collection("Game")]
public sealed class HeroDataTests : IDisposable
{
    private const int Brand = 2001;

    private readonly HeadlessApp _app = new();

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    public void Dispose()
    {
        Singleton.Destroy(false);
        _app.Dispose();
    }

    [Fact]
    public void Promotion_makes_every_hero_stronger_although_the_level_is_reset()
    {
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values.Where(role => role.FragmentID != 0))
        {
            for (int quality = 0; quality < Config.GetTopQualityByRoleId(role.RoleID); quality++)
            {
                Hero best = Hero(role.RoleID, quality, Config.GetTopLevelByRatingQuality(role.Rating, quality));
                best.equipList.AddRange(Enumerable.Range(1, 6).Select(slot => new Equip { orderId = slot, configId = 1 }));
                int before = Own(best).m_Power, after = Own(Hero(role.RoleID, quality + 1, 1)).m_Power;
                Assert.True(after > before, $"{role.RoleID} falls from {before} to {after} after quality {quality}");
            }
        }
    }

    [Fact]
    public void Creating_a_hero_raises_no_events_but_updating_it_does()
    {
        List<string> heard = [];
        foreach (GameEvent change in typeof(EMDevelopEventType).GetFields()
            .Select(field => field.GetValue(null)).OfType<GameEvent>())
            EventManager.AddListenerT(change, () => heard.Add(change.Name));
        HeroDevelopData hero = Own(Hero(Brand, quality: 1, level: 3));
        _ = new HeroDevelopData(-1, Config.GetRoleListConfig4ID(Brand)!, HeroOwner.Player);
        Assert.Empty(heard);

        hero.UpdateHero(Hero(Brand, quality: 1, level: 4));
        Assert.Contains("OnUpdateHero_Level", heard);
    }

    [Fact]
    public void Update_without_equipment_does_not_remove_any()
    {
        Hero dressed = Hero(Brand, quality: 0, level: 2);
        dressed.equipList.Add(new Equip { orderId = 3, configId = 1 });
        HeroDevelopData hero = Own(dressed);
        int power = hero.m_Power;

        hero.UpdateHero(Hero(Brand, quality: 0, level: 2));
        Assert.Equal((3, power), (hero.m_EquipmentList.Single(slot => slot.m_Equiped).m_GridID, hero.m_Power));

        hero.UpdateHero(Hero(Brand, quality: 1, level: 1));
        Assert.DoesNotContain(hero.m_EquipmentList, slot => slot.m_Equiped);
    }

    [Fact]
    public void Skill_level_is_only_limited_until_the_next_promotion()
    {
        Hero fallen = Hero(Brand, quality: 0, level: Config.GetTopLevelByRatingQuality(1, 0));
        HeroDevelopData hero = Own(fallen);
        fallen.skillList.Add(new Skill { configId = hero.m_ActiveSkill!.m_SkillID, level = 99 });
        hero.UpdateHero(fallen);
        Assert.Equal(hero.m_TopLevel, hero.m_ActiveSkill.m_Level);
        int before = hero.m_TopLevel;
        hero.HeroUpQuality(fast: true);
        Assert.True(hero.m_TopLevel > before);
        Assert.Equal(hero.m_TopLevel, hero.m_ActiveSkill.m_Level);
    }

    [Fact]
    public void Only_unlocked_skills_increase_the_power()
    {
        Hero young = Hero(Brand, quality: 0, level: 1), old = Hero(Brand, quality: 0, level: 1);
        HeroSkillData talent = Own(young).m_PassiveSkillList.First(skill => skill.m_UpPropList.Count > 0);
        Assert.True(talent.m_UnlockState);
        old.skillList.Add(new Skill { configId = talent.m_SkillID, level = 10 });
        Assert.True(Own(old).m_Power > Own(young).m_Power);

        young.starLevel = old.starLevel = talent.m_UnlockStar - 1;
        Assert.Equal(Own(young).m_Power, Own(old).m_Power);
    }

    [Fact]
    public void Previewed_gain_of_a_star_is_correct()
    {
        Hero now = Hero(Brand, quality: 1, level: 5), next = Hero(Brand, quality: 1, level: 5);
        next.starLevel++;
        HeroDevelopData hero = Own(now);
        long before = Attack(hero), gain = (long)hero.GetNextStarGains().First().m_Value;
        Assert.True(gain > 0);
        Assert.Equal((before, before + gain), (Attack(hero), Attack(Own(next))));

        static long Attack(HeroDevelopData hero) => hero.GetPorp(FightPropertyType.Attack)!._value;
    }

    [Fact]
    public void Hero_lent_by_the_tutorial_has_the_attributes_of_its_table_row()
    {
        var row = new SceneDungeonMonsterConfig { ID = 9, MonsterID = Brand, Attribute = "1;500|2;300|99;1" };
        var hero = new HeroDevelopData(row, HeroOwner.Player, isLentHero: true);
        Assert.Equal([500, 300, 0], new[] { FightPropertyType.Attack, FightPropertyType.Defense, FightPropertyType.Life }.Select(Value));
        Assert.Equal(15000, Value(FightPropertyType.CritStrength));

        long Value(FightPropertyType type) => hero.GetPorp(type)!._value;
    }

    [Fact]
    public void Skill_descriptions_contain_the_actual_values()
    {
        LocalizationManager.Instance.Init();
        HeroDevelopData hero = new(-1, Config.GetRoleListConfig4ID(Brand)!, HeroOwner.Player);
        string text = hero.m_ActiveSkill!.GetSkillDesc(isWidget: false);
        Assert.Contains($"[color=#FFFF33]{hero.m_ActiveSkill.m_BaseHurtRate:f1}%[/color]", text);
        Assert.DoesNotContain("{", string.Concat(hero.m_SkillList.Select(skill => skill.GetSkillDesc(isWidget: true))));
    }

    [Fact]
    public void Every_skill_has_visible_gains()
    {
        LocalizationManager.Instance.Init();
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero))
        {
            Hero hero = Hero(role.RoleID, quality: 2, level: 20);
            foreach (HeroSkillData skill in Own(hero).m_SkillList)
            {
                for (int level = 1; level <= 10; skill.SkillSetLevel(++level))
                {
                    Assert.True(skill.NextImprovement.Gains.Count > 0, $"{skill.m_Name} of {role.RoleID} has nothing to gain");
                    Assert.DoesNotContain(skill.NextImprovement.Gains, gain => Regex.IsMatch(gain.m_Value, @"^\+0\.0\d*$"));
                }
            }
        }
    }

    /// <summary>Creates a hero that belongs to the player.</summary>
    private static HeroDevelopData Own(Hero hero) => new(hero, HeroOwner.Player);

    private static Hero Hero(int role, int quality, int level) => new()
    {
        heroId = 1, mHeroId = role, qualityLevel = quality, level = level,
        starLevel = Config.GetRoleListConfig4ID(role)!.InitialStar,
    };
}
