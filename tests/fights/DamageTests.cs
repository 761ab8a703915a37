using static VelkGame.FightPropertyType;

namespace VelkGame.Tests;

/// <summary>One hit of a hero on a monster. Chance spreads damage by 5 % to either side.</summary>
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
    public void Defence_and_strengths_shape_the_loss(int defence, int loss, FightPropertyType strength = Attack, int value = 1000)
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = Duel((strength, value), (Defense, defence));
        fight.Damage.Hit(fight.Tables.Skill(20011), hero, monster);
        Assert.InRange(monster.maxHp - monster.currHp, loss * 0.95f, loss * 1.05f + 1);
    }

    [Fact]
    public void A_critical_hit_shows_more_than_it_takes()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = Duel((Crit, 10000), (Defense, 0));
        hero.data.Properties[(int)CritStrength] = 90000;
        fight.Damage.Hit(fight.Tables.Skill(20011), hero, monster);
        DamageData row = Assert.Single(monster.hurtData.DamageDataList, row => row.DamageType != EMDamageType.AddMP);
        Assert.Equal(EMDamageType.Crit, row.DamageType);
        Assert.Equal(2, row.DamageValue / (monster.maxHp - monster.currHp), 0.01);
        // A Titan pays for what the fight's statistics say.
        Assert.Equal((row.DamageValue, row.DamageValue), (hero.Statistics.hurt, monster.Statistics.bear));
    }

    [Fact]
    public void A_soldier_brings_its_hero_energy_with_or_without_a_target()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = Duel((Attack, 1000), (Defense, 0));
        fight.Damage.Hit(fight.Tables.Skill(20011), hero, monster, isSoldier: true);
        Assert.InRange(monster.maxHp - monster.currHp, 143, 160);
        Assert.Equal(621, hero.currMp);
        fight.Damage.HitWallGatherMp(hero);
        Assert.Equal(2 * 621, hero.currMp);
    }

    [Fact]
    public void Drain_and_rebound_give_back_a_share_of_the_loss()
    {
        (HeroData hero, MonsterData monster, FightModelBase fight) = Duel((DrainLifeStrength, 5000), (ReboundStrength, 2000));
        hero.currHp = 400;
        fight.Damage.Hit(fight.Tables.Skill(20011), hero, monster);
        Assert.Equal(400 + 0.3 * (monster.maxHp - monster.currHp), hero.currHp, 2.0);
    }

    [Fact]
    public void An_area_skill_halves_its_own_blows_beside_the_target_and_no_later_ones()
    {
        const int runeBurst = 20022;
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.Entry(monsterLife: 100000) with { heroList = [Fights.Hero(2) with { ActiveSkill = runeBurst }] });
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

    private (HeroData, MonsterData, FightModelBase) Duel(
        (FightPropertyType Type, int Value) ofHero, (FightPropertyType Type, int Value) ofMonster)
    {
        FighterData hero = Fights.Hero(1) with { Properties = Fights.Properties(attack: 1000, defence: 0, life: 10000) };
        FighterData monster = Fights.Monster(life: 10000);
        monster.Properties[(int)Defense] = 0;
        hero.Properties[(int)ofHero.Type] = ofHero.Value;
        monster.Properties[(int)ofMonster.Type] = ofMonster.Value;
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.Entry() with { heroList = [hero], tempMonsterList = [monster] });
        return (fight.Roles.heros[0], fight.Roles.monsters[0], fight);
    }
}
