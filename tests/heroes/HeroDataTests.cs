/*
 * Runs hero calculations on the game's real tables, so the tests check rules that those numbers
 * must keep rather than hand-made values. CreateSave builds the kind of object the server sends,
 * and CreateHero turns it into a hero of the player. Several tests compare heroes whose saves
 * differ in one respect, or update a hero with a second save. xUnit creates the class, and with it
 * the app, anew for each test. The collection keeps the tests in it from running in parallel,
 * which matters because they use global state.
 */
using System.Text.RegularExpressions;
using Common;

namespace VelkGame.Tests;

/// <summary>Tests of heroes and their skills with the game's own tables.</summary>
[Collection("Game")]
public sealed class HeroDataTests : IDisposable
{
    private const int Brand = 2001;

    private readonly HeadlessApp _app = new();

    /// <summary>
    /// Fetched at each use, because a stored instance could belong to the app of an earlier test.
    /// </summary>
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    public void Dispose()
    {
        // Singletons are static and would outlive this test, so they are destroyed along with the
        // app.
        Singleton.Destroy(false);
        _app.Dispose();
    }

    /// <summary>
    /// Compares a hero with the top level and six filled slots to one of the next quality at level
    /// 1 without equipment. Both have their initial stars, so the quality alone must make up for
    /// the loss.
    /// </summary>
    [Fact]
    public void Promotion_makes_every_hero_stronger_even_though_it_resets_the_level()
    {
        foreach (RoleListConfig role in Config.RoleListConfigs.Value!.Values.Where(role => role.FragmentID != 0))
        {
            for (int quality = 0; quality < Config.GetTopQualityByRoleId(role.RoleID); quality++)
            {
                Hero ready = CreateSave(role.RoleID, quality, Config.GetTopLevelByRatingQuality(role.Rating, quality));
                ready.equipList.AddRange(Enumerable.Range(1, 6).Select(slot => new Equip { orderId = slot, configId = 1 }));
                Hero promoted = CreateSave(role.RoleID, quality + 1, level: 1);
                int before = CreateHero(ready).m_Power;
                int after = CreateHero(promoted).m_Power;
                Assert.True(after > before, $"Hero {role.RoleID} drops from {before} to {after} after quality {quality}");
            }
        }
    }

    [Fact]
    public void Creating_a_hero_raises_no_events_but_updating_it_does()
    {
        List<string> raisedEvents = [];
        // Reflection finds the events, so one that is added later is covered too. OfType drops
        // fields of other types. The listeners must be registered before the heroes are created,
        // or the empty list would prove nothing.
        IEnumerable<GameEvent> events = typeof(EMDevelopEventType).GetFields()
            .Select(field => field.GetValue(null)).OfType<GameEvent>();
        foreach (GameEvent gameEvent in events)
            EventManager.AddListenerT(gameEvent, () => raisedEvents.Add(gameEvent.Name));

        HeroDevelopData hero = CreateHero(CreateSave(Brand, quality: 1, level: 3));
        _ = new HeroDevelopData(-1, Config.GetRoleListConfig4ID(Brand)!, HeroOwner.Player);
        Assert.Empty(raisedEvents);

        hero.UpdateHero(CreateSave(Brand, quality: 1, level: 4));
        Assert.Contains("OnUpdateHero_Level", raisedEvents);
    }

    [Fact]
    public void Hero_keeps_its_equipment_if_a_server_update_does_not_include_it()
    {
        Hero equipped = CreateSave(Brand, quality: 0, level: 2);
        equipped.equipList.Add(new Equip { orderId = 3, configId = 1 });
        HeroDevelopData hero = CreateHero(equipped);
        int power = hero.m_Power;

        // An empty equipList at the same quality leaves slot 3 filled. At a higher quality, the
        // same empty list clears the slots.
        hero.UpdateHero(CreateSave(Brand, quality: 0, level: 2));
        Assert.Equal(3, hero.m_EquipmentList.Single(slot => slot.m_Equiped).m_GridID);
        Assert.Equal(power, hero.m_Power);

        // A promotion has used up the equipment.
        hero.UpdateHero(CreateSave(Brand, quality: 1, level: 1));
        Assert.DoesNotContain(hero.m_EquipmentList, slot => slot.m_Equiped);
    }

    [Fact]
    public void Promotion_raises_a_skill_level_that_was_limited_by_the_quality()
    {
        // The hero needs the top level of quality 0, because even a fast promotion refuses a lower
        // one.
        Hero save = CreateSave(Brand, quality: 0, level: Config.GetTopLevelByRatingQuality(1, 0));
        HeroDevelopData hero = CreateHero(save);
        HeroSkillData skill = hero.m_ActiveSkill!;
        save.skillList.Add(new Skill { configId = skill.m_SkillID, level = 99 });
        hero.UpdateHero(save);
        int oldLimit = hero.m_TopLevel;
        // The save says 99, but the skill stops at the limit. After the promotion it rises to the
        // new limit, although the hero itself is back at level 1. So the limit depends on the top
        // level, not on the current one.
        Assert.Equal(oldLimit, skill.m_Level);

        hero.HeroUpQuality(fast: true);
        Assert.True(hero.m_TopLevel > oldLimit);
        Assert.Equal(hero.m_TopLevel, skill.m_Level);
    }

    [Fact]
    public void Locked_skills_do_not_increase_the_power()
    {
        Hero beginner = CreateSave(Brand, quality: 0, level: 1);
        Hero expert = CreateSave(Brand, quality: 0, level: 1);
        HeroSkillData talent = CreateHero(beginner).m_PassiveSkillList.First(skill => skill.m_UpPropList.Count > 0);
        expert.skillList.Add(new Skill { configId = talent.m_SkillID, level = 10 });
        Assert.True(talent.m_UnlockState);
        Assert.True(CreateHero(expert).m_Power > CreateHero(beginner).m_Power);

        // One star below the unlocking star, both heroes have the same star bonus, so a difference
        // could only come from the level of the locked talent.
        beginner.starLevel = talent.m_UnlockStar - 1;
        expert.starLevel = talent.m_UnlockStar - 1;
        Assert.Equal(CreateHero(beginner).m_Power, CreateHero(expert).m_Power);
    }

    [Fact]
    public void New_star_increases_the_attack_by_the_previewed_amount()
    {
        Hero save = CreateSave(Brand, quality: 1, level: 5);
        HeroDevelopData hero = CreateHero(save);
        long gain = (long)hero.GetNextStarGains().First().m_Value;
        Assert.True(gain > 0);

        // The existing hero has to keep its old attack when the save changes. The sum holds only
        // if the new star unlocks no talent that raises the attack, because the preview leaves
        // talents out.
        save.starLevel++;
        Assert.Equal(GetAttack(hero) + gain, GetAttack(CreateHero(save)));

        static long GetAttack(HeroDevelopData hero) => hero.GetPorp(FightPropertyType.Attack)!._value;
    }

    [Fact]
    public void Hero_lent_by_the_tutorial_has_the_attributes_of_its_table_row()
    {
        // The entries have two parts, type and value, unlike the three parts in the hero tables.
        // Life isn't listed and must read as 0 rather than be missing.
        var row = new SceneDungeonMonsterConfig { ID = 9, MonsterID = Brand, Attribute = "1;500|2;300|99;1" };
        var hero = new HeroDevelopData(row, HeroOwner.Player, isLentHero: true);
        Assert.Equal([500, 300, 0], HeroDevelopData.MainTypes.Select(GetValue));
        Assert.Equal(15000, GetValue(FightPropertyType.CritStrength));

        long GetValue(FightPropertyType type) => hero.GetPorp(type)!._value;
    }

    [Fact]
    public void Skill_descriptions_contain_the_actual_values()
    {
        LocalizationManager.Instance.Init();
        HeroDevelopData hero = new(-1, Config.GetRoleListConfig4ID(Brand)!, HeroOwner.Player);
        string text = hero.m_ActiveSkill!.GetSkillDesc(isWidget: false);
        // The rate is already a percentage, so it only needs formatting. In the next check, a
        // remaining brace would mean that a placeholder wasn't filled.
        Assert.Contains($"[color=#FFFF33]{hero.m_ActiveSkill.m_BaseHurtRate:f1}%[/color]", text);
        Assert.DoesNotContain("{", string.Concat(hero.m_SkillList.Select(skill => skill.GetSkillDesc(isWidget: true))));
    }

    [Fact]
    public void Every_skill_level_previews_the_next_improvement()
    {
        LocalizationManager.Instance.Init();
        IEnumerable<RoleListConfig> roles = Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero);
        foreach (RoleListConfig role in roles)
        {
            foreach (HeroSkillData skill in CreateHero(CreateSave(role.RoleID, quality: 2, level: 20)).m_SkillList)
            {
                for (int level = 1; level <= 10; level++)
                {
                    skill.SkillSetLevel(level);
                    List<StringString> gains = skill.NextImprovement.Gains;
                    Assert.True(gains.Count > 0, $"{skill.m_Name} of hero {role.RoleID} gains nothing after level {level}");
                    // The pattern finds gains that look like nothing, such as +0.0 or +0.04, but
                    // accepts +0.4.
                    Assert.DoesNotContain(gains, gain => Regex.IsMatch(gain.m_Value, @"^\+0\.0\d*$"));
                }
            }
        }
    }

    /// <summary>Creates a hero that belongs to the player.</summary>
    private static HeroDevelopData CreateHero(Hero save) => new(save, HeroOwner.Player);

    /// <summary>
    /// Skills, equipment and draugs start empty, and tests add what they need. The constant heroId
    /// lets one save serve as an update for a hero created from another.
    /// </summary>
    private static Hero CreateSave(int role, int quality, int level) => new()
    {
        heroId = 1,
        mHeroId = role,
        qualityLevel = quality,
        level = level,
        starLevel = Config.GetRoleListConfig4ID(role)!.InitialStar,
    };
}
