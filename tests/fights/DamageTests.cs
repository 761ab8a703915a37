using static VelkGame.FightPropertyType;

namespace VelkGame.Tests;

/// <summary>Hits of a hero on a monster. Damage varies at random by up to 5%.</summary>
public class DamageTests
{
    private readonly RecordingView _view = new();

    [Theory]
    [InlineData(0, 1000)]
    [InlineData(600, 400)]
    [InlineData(950, 300)]
    [InlineData(0, 2000, ToAllHarmStrength, 90000)]
    [InlineData(0, 500, ToRedHarmStrength, 5000)]
    [InlineData(0, 1000, ToPurpleHarmStrength, 5000)]
    [InlineData(0, 500, ToWomanHarmStrength, 5000)]
    public void Damage_depends_on_the_targets_defense_and_the_attackers_bonuses(int defense, int loss, FightPropertyType strength = Attack, int value = 1000)
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((strength, value), (Defense, defense));
        fight.Damage.Hit(fight.Tables.FindSkill(20011), hero, monster);
        Assert.InRange(monster.maxHp - monster.currHp, loss * 0.95f, loss * 1.05f + 1);
    }

    [Fact]
    public void Damage_bonuses_and_resistances_only_apply_to_matching_fighters()
    {
        // The attacker is a red woman who specializes in attacks, the target a purple man who specializes in skills.
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel(
            MakeStrong(Fights.Hero(1)) with { Gender = 2, Profession = 1 },
            Fights.Monster(place: 1, life: 1000000) with { Gender = 1, Profession = 3 });
        Assert.Equal([ToAllHarmStrength, ToPurpleHarmStrength, ToManHarmStrength, ToSkillHarmStrength], Halving(hero));
        Assert.Equal(
            [BearAllHarmStrength, BearRedHarmStrength, BearWomanHarmStrength, BearAttackHarmStrength], Halving(monster));

        IEnumerable<FightPropertyType> Halving(Role role)
        {
            for (FightPropertyType strength = ToAllHarmStrength; strength <= BearSkillHarmStrength; strength++)
            {
                role.AddBuffProperty(strength, -5000);
                if (HitOnce(fight, hero, monster) < 600) yield return strength;
                role.AddBuffProperty(strength, 5000);
            }
        }
    }

    /// <summary>Flame beats leaf, leaf beats drop, drop beats flame; rune and sun beat each other.</summary>
    [Theory]
    [InlineData(1, "==+=-")]
    [InlineData(2, "===+=")]
    [InlineData(3, "-===+")]
    [InlineData(4, "=+===")]
    [InlineData(5, "+=-==")]
    public void Elements_deal_more_damage_to_those_that_they_beat(int element, string onEach)
    {
        string found = "";
        for (int target = 1; target <= 5; target++)
        {
            (HeroData hero, MonsterData monster, FightModelBase fight) =
                StartDuel(MakeStrong(Fights.Hero(element)), Fights.Monster(life: 10000) with { Element = target });
            float loss = HitOnce(fight, hero, monster);
            found += loss > 1100 ? "+" : loss < 900 ? "-" : "=";
            Assert.Equal(found[^1], "=+-"[(int)monster.hurtData.DamageDataList[0].RestrainType]);
        }
        Assert.Equal(onEach, found);
    }

    [Fact]
    public void Shield_reduces_the_damage_of_the_hit_that_breaks_it()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((Attack, 1000), (Defense, 0));
        monster.Shield = 1500;
        Assert.Equal(0, HitOnce(fight, hero, monster));
        Assert.InRange(monster.Shield, 450, 550);
        Assert.InRange(HitOnce(fight, hero, monster), 400, 600);
        Assert.Equal(0, monster.Shield);
        Assert.InRange(HitOnce(fight, hero, monster), 950, 1051);
    }

    [Fact]
    public void Fighters_gain_energy_from_the_damage_they_take()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((Attack, 1000), (Defense, 0));
        float loss = HitOnce(fight, hero, monster);
        Assert.Equal(0, hero.currMp);
        Assert.Equal(loss * 1.25, monster.currMp, 1.0);
    }

    [Theory]
    [InlineData(EMDamageType.Crit, 1.5, Crit, 10000)]
    [InlineData(EMDamageType.Attack, 1, Crit, 10000, AntiCrit, 10000)]
    [InlineData(EMDamageType.Parry, 0.75, Attack, 1000, Block, 10000)]
    [InlineData(EMDamageType.Attack, 1, AntiBlock, 10000, Block, 10000)]
    public void Critical_hits_and_blocks_depend_on_the_properties_of_both_fighters(
        EMDamageType shown, double ofLoss, FightPropertyType ofHero, int value, FightPropertyType ofMonster = Defense,
        int other = 0)
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((ofHero, value), (ofMonster, other));
        float loss = HitOnce(fight, hero, monster);
        DamageData row = monster.hurtData.DamageDataList[0];
        Assert.Equal(shown, row.DamageType);
        Assert.Equal(ofLoss, row.DamageValue / loss, 0.01);
    }

    [Fact]
    public void Skills_deal_more_damage_at_higher_levels()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) =
            StartDuel(MakeStrong(Fights.Hero(1)) with { ActiveSkillLevel = 12 }, Fights.Monster(life: 10000));
        monster.data.Properties[(int)Defense] = 0;
        var skill = new RoleSkillListConfig
        {
            BaseHurtRatio = 1.5f, UpHurtRatio = 0.25f, LevelSpan = 5, BaseHurtValue = 200, UpHurtValue = 100,
        };
        fight.Damage.Hit(new SkillKind(skill, new Dictionary<int, BuffKind>()), hero, monster);
        // The percentage increases every five levels, the fixed damage with each level.
        Assert.InRange(monster.maxHp - monster.currHp, 3400 * 0.95f, 3400 * 1.05f + 1);
    }

    [Fact]
    public void Critical_hit_shows_more_damage_than_it_deals()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((Crit, 10000), (Defense, 0));
        hero.data.Properties[(int)CritStrength] = 90000;
        fight.Damage.Hit(fight.Tables.FindSkill(20011), hero, monster);
        DamageData row = Assert.Single(monster.hurtData.DamageDataList, row => row.DamageType != EMDamageType.AddMP);
        Assert.Equal(EMDamageType.Crit, row.DamageType);
        Assert.Equal(2, row.DamageValue / (monster.maxHp - monster.currHp), 0.01);
        // The reward for fighting a Titan depends on the statistics.
        Assert.Equal((row.DamageValue, row.DamageValue), (hero.Statistics.hurt, monster.Statistics.bear));
    }

    [Fact]
    public void Soldiers_bring_energy_with_or_without_a_target()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((Attack, 1000), (Defense, 0));
        fight.Damage.Hit(fight.Tables.FindSkill(20011), hero, monster, isSoldier: true);
        Assert.InRange(monster.maxHp - monster.currHp, 143, 160);
        Assert.Equal(621, hero.currMp);
        fight.Damage.HitWallGatherMp(hero);
        Assert.Equal(2 * 621, hero.currMp);
        // This property increases the energy by half.
        hero.AddBuffProperty(NormalEnergyGatherStrength, 50);
        fight.Damage.HitWallGatherMp(hero);
        Assert.Equal(2 * 621 + 932, hero.currMp);
    }

    [Fact]
    public void Life_drain_and_rebound_return_a_share_of_the_damage()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = StartDuel((DrainLifeStrength, 5000), (ReboundStrength, 2000));
        hero.currHp = 400;
        fight.Damage.Hit(fight.Tables.FindSkill(20011), hero, monster);
        Assert.Equal(400 + 0.3 * (monster.maxHp - monster.currHp), hero.currHp, 2.0);
    }

    [Fact]
    public void Area_skill_deals_half_damage_next_to_its_target_without_affecting_later_attacks()
    {
        const int runeBurst = 20022;
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.CreateData(monsterLife: 100000) with { heroList = [Fights.Hero(2) with { ActiveSkill = runeBurst }] });
        (HeroData hero, MonsterData[] monsters) = (fight.Roles.heros[0], [.. fight.Roles.monsters]);
        hero.currMp = Role.maxMp;
        fight.SelectMonster(monsters[1]);
        fight.HeroClick(hero);
        Fights.Run(fight, 3);
        float[] life = [.. monsters.Select(monster => monster.currHp)];
        float most = monsters[1].maxHp - life[1];
        Assert.All([life[0], life[2]], left => Assert.Equal(0.5, (monsters[0].maxHp - left) / most, 0.06));

        foreach (MonsterData monster in monsters) fight.Damage.Hit(hero.NormalAttack, hero, monster, isSoldier: true);
        Assert.All(monsters.Zip(life), struck => Assert.InRange(struck.Second - struck.First.currHp, 11, 14));
    }

    private (HeroData, MonsterData, FightModelBase) StartDuel(
        (FightPropertyType Type, int Value) ofHero, (FightPropertyType Type, int Value) ofMonster)
    {
        FighterData hero = MakeStrong(Fights.Hero(1));
        FighterData monster = Fights.Monster(life: 10000);
        monster.Properties[(int)Defense] = 0;
        hero.Properties[(int)ofHero.Type] = ofHero.Value;
        monster.Properties[(int)ofMonster.Type] = ofMonster.Value;
        return StartDuel(hero, monster);
    }

    private (HeroData, MonsterData, FightModelBase) StartDuel(FighterData hero, FighterData monster)
    {
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.CreateData() with { heroList = [hero], tempMonsterList = [monster] });
        return (fight.Roles.heros[0], fight.Roles.monsters[0], fight);
    }

    private static FighterData MakeStrong(FighterData hero) =>
        hero with { Properties = Fights.Properties(attack: 1000, defense: 0, life: 10000) };

    /// <summary>Attacks once and returns the monster's loss of hit points.</summary>
    private static float HitOnce(FightModelBase fight, HeroData hero, MonsterData monster)
    {
        float before = monster.currHp;
        fight.Damage.Hit(hero.NormalAttack, hero, monster);
        return before - monster.currHp;
    }
}
