/*
 * Runs single hits through the fight's damage code and compares the lost hit points with
 * hand-calculated values. A test calls one of the StartDuel overloads, which put one hero and one
 * monster into the shared fields, and then HitOnce, which reads the loss off the monster. With
 * 1000 attack and no defense a plain hit costs about 1000, so an expected loss reads directly as a
 * share of the attack. Most strength properties are shares with 10000 as 100%, so 5000 halves a
 * value. The area skill test builds a larger fight of its own.
 */
using static VelkGame.FightPropertyType;

namespace VelkGame.Tests;

/// <summary>Hits of a hero on a monster. Damage varies at random by up to 5%.</summary>
public class DamageTests
{
    private readonly RecordingView _view = new();
    /// <summary>
    /// StartDuel fills these three fields, so it has to run before HitOnce or
    /// GetEffectiveProperties.
    /// </summary>
    private FightModelBase _fight = null!;
    private HeroData _hero = null!;
    private MonsterData _monster = null!;

    /// <summary>
    /// Defense is subtracted from the 1000 attack, but 950 defense still lets 300 through instead
    /// of 50. The bonuses are multipliers: 5000 halves the damage if it matches the default target,
    /// while the purple one doesn't match and leaves 1000. A value of 90000 only doubles the
    /// damage, so the multiplier is bounded. Rows without a bonus just set the attack to the 1000
    /// it already has.
    /// </summary>
    [Theory]
    [InlineData(0, 1000)]
    [InlineData(600, 400)]
    [InlineData(950, 300)]
    [InlineData(0, 2000, ToAllHarmStrength, 90000)]
    [InlineData(0, 500, ToRedHarmStrength, 5000)]
    [InlineData(0, 1000, ToPurpleHarmStrength, 5000)]
    [InlineData(0, 500, ToWomanHarmStrength, 5000)]
    public void Damage_depends_on_the_targets_defense_and_the_attackers_bonuses(
        int defense, int loss, FightPropertyType bonus = Attack, int value = 1000)
    {
        StartDuel((bonus, value), (Defense, defense));
        Assert.InRange(HitOnce(), loss * 0.95f, loss * 1.05f + 1);
    }

    [Fact]
    public void Damage_bonuses_only_apply_to_fighters_with_the_matching_color_gender_or_role()
    {
        // The attacker is a red woman who specializes in attacks, the target a purple man who specializes in skills.
        StartDuel(
            MakeStrong(Fights.Hero(1)) with { Gender = 2, Profession = 1 },
            Fights.Monster(place: 1, life: 1000000) with { Gender = 1, Profession = 3 });

        // The expected lists follow the order of the enum, because GetEffectiveProperties walks
        // through it in ascending order.
        FightPropertyType[] bonuses = [ToAllHarmStrength, ToPurpleHarmStrength, ToManHarmStrength, ToSkillHarmStrength];
        Assert.Equal(bonuses, GetEffectiveProperties(_hero));

        // Resistances are shares of the damage taken, so lowering one also lowers the loss. They
        // match the attacker's traits, not those of their owner.
        FightPropertyType[] resistances =
            [BearAllHarmStrength, BearRedHarmStrength, BearWomanHarmStrength, BearAttackHarmStrength];
        Assert.Equal(resistances, GetEffectiveProperties(_monster));
    }

    /// <summary>Flame beats leaf, leaf beats drop, drop beats flame; rune and sun beat each other.</summary>
    [Theory]
    [InlineData(1, "==+=-")]
    [InlineData(2, "===+=")]
    [InlineData(3, "-===+")]
    [InlineData(4, "=+===")]
    [InlineData(5, "+=-==")]
    public void Fighters_deal_more_damage_if_their_element_is_stronger(int element, string results)
    {
        // Collects one character per target element, so position 3 of a row is the result against
        // element 3. Element 1 has "==+=-": it beats 3 and loses to 5.
        string found = "";
        for (int target = 1; target <= 5; target++)
        {
            StartDuel(MakeStrong(Fights.Hero(element)), Fights.Monster(life: 10000) with { Element = target });
            float loss = HitOnce();
            // A neutral hit costs 950 to 1051, so the limits of 900 and 1100 can't be crossed by
            // the random variation alone.
            char result = loss > 1100 ? '+' : loss < 900 ? '-' : '=';
            EMRestrainType shown = _monster.hurtData.DamageDataList[0].RestrainType;
            // The relation shown to the player has to agree with the measured damage. The string
            // maps the enum's values 0, 1 and 2 to neutral, stronger and weaker.
            Assert.Equal(result, "=+-"[(int)shown]);
            found += result;
        }
        Assert.Equal(results, found);
    }

    [Fact]
    public void Shield_reduces_the_damage_of_the_hit_that_breaks_it()
    {
        StartDuel((Attack, 1000), (Defense, 0));
        _monster.Shield = 1500;
        Assert.Equal(0, HitOnce());
        // The first hit of 950 to 1050 is absorbed completely and leaves 450 to 550 of the shield.
        // The second loses that rest and costs 400 to 600 hit points, and the third meets no
        // shield.
        Assert.InRange(_monster.Shield, 450, 550);
        Assert.InRange(HitOnce(), 400, 600);
        Assert.Equal(0, _monster.Shield);
        Assert.InRange(HitOnce(), 950, 1051);
    }

    [Fact]
    public void Fighters_gain_energy_from_the_damage_they_take()
    {
        StartDuel((Attack, 1000), (Defense, 0));
        float loss = HitOnce();
        Assert.Equal(0, _hero.currMp);
        // Energy is 1.25 times the lost hit points, so a loss of 1000 gives 1250. The attacker
        // gets nothing from a normal attack on a monster.
        Assert.Equal(loss * 1.25, _monster.currMp, 1.0);
    }

    /// <summary>
    /// A chance of 10000 makes the crit or block certain, and the same value of the opposing
    /// property cancels it. The share compares the displayed number with the real loss: a crit
    /// displays 1.5 times the loss, a block 0.75 times.
    /// </summary>
    [Theory]
    [InlineData(EMDamageType.Crit, 1.5, Crit, 10000)]
    [InlineData(EMDamageType.Attack, 1, Crit, 10000, AntiCrit, 10000)]
    [InlineData(EMDamageType.Parry, 0.75, Attack, 1000, Block, 10000)]
    [InlineData(EMDamageType.Attack, 1, AntiBlock, 10000, Block, 10000)]
    public void Critical_hits_and_blocks_depend_on_the_properties_of_both_fighters(
        EMDamageType shownType, double shownShare, FightPropertyType herosProperty, int herosValue,
        FightPropertyType monstersProperty = Defense, int monstersValue = 0)
    {
        StartDuel((herosProperty, herosValue), (monstersProperty, monstersValue));
        float loss = HitOnce();
        DamageData shown = _monster.hurtData.DamageDataList[0];
        Assert.Equal(shownType, shown.DamageType);
        Assert.Equal(shownShare, shown.DamageValue / loss, 0.01);
    }

    [Fact]
    public void Skills_deal_more_damage_at_higher_levels()
    {
        StartDuel(MakeStrong(Fights.Hero(1)) with { ActiveSkillLevel = 12 }, Fights.Monster(life: 10000));
        // This StartDuel overload leaves the monster's defense as it is, so it is cleared here.
        _monster.data.Properties[(int)Defense] = 0;
        var config = new RoleSkillListConfig
        {
            BaseHurtRatio = 1.5f, UpHurtRatio = 0.25f, LevelSpan = 5, BaseHurtValue = 200, UpHurtValue = 100,
        };
        _fight.Damage.Hit(new SkillKind(config, new Dictionary<int, BuffKind>()), _hero, _monster);
        // The percentage increases every five levels, the fixed damage with each level.
        Assert.InRange(_monster.maxHp - _monster.currHp, 3400 * 0.95f, 3400 * 1.05f + 1);
    }

    [Fact]
    public void Critical_hit_shows_more_damage_than_it_deals()
    {
        StartDuel((Crit, 10000), (Defense, 0));
        // Even this huge value raises the displayed share only from 1.5 to 2.
        _hero.data.Properties[(int)CritStrength] = 90000;
        float loss = HitOnce();
        // The hit also adds a row for the energy the monster gains, which has to be left out to
        // find the damage.
        DamageData shown = Assert.Single(_monster.hurtData.DamageDataList, row => row.DamageType != EMDamageType.AddMP);
        Assert.Equal(EMDamageType.Crit, shown.DamageType);
        Assert.Equal(2, shown.DamageValue / loss, 0.01);

        // The reward for fighting a Titan depends on the statistics.
        Assert.Equal(shown.DamageValue, _hero.Statistics.hurt);
        Assert.Equal(shown.DamageValue, _monster.Statistics.bear);
    }

    [Fact]
    public void Heroes_gain_energy_from_soldiers_even_if_no_monster_is_hit()
    {
        const int energy = 621;
        StartDuel((Attack, 1000), (Defense, 0));
        _fight.Damage.Hit(_hero.NormalAttack, _hero, _monster, isSoldier: true);
        // A soldier's hit deals about 15% of the normal damage, here 150.
        Assert.InRange(_monster.maxHp - _monster.currHp, 143, 160);
        Assert.Equal(energy, _hero.currMp);

        _fight.Damage.HitWallGatherMp(_hero);
        Assert.Equal(2 * energy, _hero.currMp);
    }

    [Fact]
    public void Buffs_can_increase_the_energy_gained_from_soldiers()
    {
        StartDuel((Attack, 1000), (Defense, 0));
        _hero.AddPropertyBonus(NormalEnergyGatherStrength, 50);
        _fight.Damage.HitWallGatherMp(_hero);
        // This bonus is in percent, unlike the shares of 10000: 621 * 1.5 = 931.5, rounded to 932.
        Assert.Equal(932, _hero.currMp);
    }

    [Fact]
    public void Attacker_gains_hit_points_from_life_drain_and_loses_some_to_rebound()
    {
        StartDuel((DrainLifeStrength, 5000), (ReboundStrength, 2000));
        // Starting far below the maximum leaves room for the healing. A loss of 1000 gives back
        // 500 and costs 200, so the hero ends at 700.
        _hero.currHp = 400;
        float loss = HitOnce();
        Assert.Equal(400 + (0.5 - 0.2) * loss, _hero.currHp, 2.0);
    }

    [Fact]
    public void Area_skill_deals_half_damage_next_to_its_target()
    {
        const int runeBurst = 20022;
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view,
            Fights.CreateData(monsterLife: 100000) with { heroList = [Fights.Hero(2) with { ActiveSkill = runeBurst }] });
        HeroData hero = fight.Roles.heros[0];
        MonsterData[] monsters = [.. fight.Roles.monsters];
        hero.currMp = Role.maxMp;
        // The middle monster has to be selected before the click casts the skill, so that it has a
        // neighbor on both sides.
        fight.SelectMonster(monsters[1]);
        fight.HeroClick(hero);
        Fights.Run(fight, 3);
        float[] losses = [.. monsters.Select(monster => monster.maxHp - monster.currHp)];
        // Both losses vary by 5%, so the ratio can reach 0.5 * 1.05 / 0.95 = 0.553, just within
        // the tolerance.
        Assert.Equal(0.5, losses[0] / losses[1], 0.06);
        Assert.Equal(0.5, losses[2] / losses[1], 0.06);

        foreach (MonsterData monster in monsters)
        {
            float hitPoints = monster.currHp;
            fight.Damage.Hit(hero.NormalAttack, hero, monster, isSoldier: true);
            Assert.InRange(hitPoints - monster.currHp, 11, 14);
        }
    }

    private void StartDuel(
        (FightPropertyType Type, int Value) herosProperty, (FightPropertyType Type, int Value) monstersProperty)
    {
        FighterData hero = MakeStrong(Fights.Hero(1));
        FighterData monster = Fights.Monster(life: 10000);
        // Cleared before the given properties are written, so that a test can still pass its own
        // defense.
        monster.Properties[(int)Defense] = 0;
        hero.Properties[(int)herosProperty.Type] = herosProperty.Value;
        monster.Properties[(int)monstersProperty.Type] = monstersProperty.Value;
        StartDuel(hero, monster);
    }

    private void StartDuel(FighterData hero, FighterData monster)
    {
        FightEnterData data = Fights.CreateData() with { heroList = [hero], tempMonsterList = [monster] };
        _fight = Fights.StartOnBoard(EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], _view, data);
        _hero = _fight.Roles.heros[0];
        _monster = _fight.Roles.monsters[0];
    }

    private static FighterData MakeStrong(FighterData hero) =>
        hero with { Properties = Fights.Properties(attack: 1000, defense: 0, life: 10000) };

    /// <summary>Attacks once and returns the monster's loss of hit points.</summary>
    private float HitOnce()
    {
        // Damage absorbed by a shield isn't part of the result, because only hit points are
        // compared. The fight isn't ticked in between, so nothing else changes them.
        float hitPoints = _monster.currHp;
        _fight.Damage.Hit(_hero.NormalAttack, _hero, _monster);
        return hitPoints - _monster.currHp;
    }

    /// <summary>Returns the damage bonuses or resistances of a fighter that affect the hero's hits on the monster.</summary>
    private IEnumerable<FightPropertyType> GetEffectiveProperties(Role role)
    {
        // Relies on the enum listing the bonuses and resistances without other properties in
        // between.
        for (FightPropertyType type = ToAllHarmStrength; type <= BearSkillHarmStrength; type++)
        {
            role.AddPropertyBonus(type, -5000);
            // An effective property halves the hit to at most about 526, any other leaves at least
            // 950.
            bool isDamageReduced = HitOnce() < 600;
            // Restored before the result is yielded, so each property is measured alone, even if
            // the caller stops early.
            role.AddPropertyBonus(type, 5000);
            if (isDamageReduced) yield return type;
        }
    }
}
