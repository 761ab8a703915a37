using static VelkGame.FightPropertyType;

namespace VelkGame.Tests;

/// <summary>The properties with which fighters start, from tables and from a player's heroes.</summary>
public class FighterTests
{
    private const int Wolf = 20011, Troll = 20041, Regrowth = 200413;
    private const int IceSkin = 20054;

    private static readonly ConfigDataMgr Config = Fights.Config;

    [Fact]
    public void Monsters_get_their_properties_and_position_from_their_own_row()
    {
        var fighters = new FighterFactory(Config);
        FighterData first = fighters.FromMonster(
            new()
            {
                MonsterID = Wolf, FormationID = 5, PositionSort = 1, Attribute = "1;500|3;9000", ReadyTurns = "4|1", Grade = 2,
            });
        FighterData second = fighters.FromMonster(
            new() { MonsterID = Wolf, FormationID = 5, PositionSort = 4, Attribute = "1;70|3;800|4;2000", Wave = 2 });
        Assert.Equal([500, 9000, 10000, 100], Strengths(first));
        Assert.Equal([70, 800, 12000, 100], Strengths(second));
        Assert.Equal((0, 1, "0 1 2", "4 1"), Place(first));
        Assert.Equal((1, 3, "0 1 2 3 4", "3 2"), Place(second));
        Assert.Equal((200111, 200112), (first.NormalAttack, first.ActiveSkill));
        Assert.Equal((1, 1, 1), (first.Element, first.Gender, first.Profession));
        Assert.Equal((2, 2), (first.Grade, second.Wave));
        Assert.Equal([Regrowth], fighters.FromMonster(new() { MonsterID = Troll, Attribute = "3;1" }).PassiveSkills);

        static IEnumerable<float> Strengths(FighterData fighter) =>
            new[] { Attack, Life, ToAllHarmStrength, NormalEnergyGatherStrength }.Select(type => fighter.Properties[(int)type]);

        static (int, int, string, string) Place(FighterData fighter) =>
            (fighter.Row, fighter.Column, string.Join(' ', fighter.StrikeColumns), string.Join(' ', fighter.ReadyTurns));
    }

    [Fact]
    public void Titan_replaces_the_nodes_monsters_and_keeps_its_injuries()
    {
        int group = Config.SceneDungeonMonsterConfigs.Value!.Values.First().MonsterGroupID;
        FightEnterData data = FightEntry.Create(
            Config, new() { MonsterGroupID = group, BoutRestrict = 20 }, [Fights.Hero(1)], power: 0,
            enemies: FightEntry.CreateMonsters(Config, group, hitPoints: (Current: 300, Max: 90000)), maxBout: 7);
        FightModelBase fight = StartFight(data.heroList[0], data.tempMonsterList);
        Assert.All(fight.Roles.monsters, monster => Assert.Equal((300, 90000), (monster.currHp, monster.maxHp)));
        Assert.Equal(7, data.maxBout);
    }

    [Fact]
    public void Hero_brings_learned_skills_and_the_bonuses_of_stance_and_soldier()
    {
        var record = new Common.Hero { heroId = 7, mHeroId = 2001, starLevel = Config.GetRoleListConfig4ID(2001)!.InitialStar };
        record.skillList.Add(new() { configId = 20012, level = 6 });
        var hero = new HeroDevelopData(record, new HeroOwner(Config));
        FighterData alone = Config.Fighters.FromHero(hero, position: 1);
        Assert.Equal((7, 20011, 20012, 6), (alone.Uid, alone.NormalAttack, alone.ActiveSkill, alone.ActiveSkillLevel));
        Assert.Equal((1, 1, 1), (alone.Element, alone.Gender, alone.Profession));
        // The second passive skill requires two more stars.
        Assert.Equal([20013], alone.PassiveSkills);
        Assert.Equal(hero.GetPorp(Attack)!.m_TrueValue, alone.Properties[(int)Attack]);

        var stance = new FormationPreData(
            new() { FormationID = 13, Attribute1 = "1;0;9", Attribute2 = "1;0;300|1;1;0.5" }, researchLevel: _ => 0);
        FighterData placed = Config.Fighters.FromHero(hero, position: 1, stance, entryBuffs: [3]);
        Assert.Equal([3], placed.EntryBuffs);
        Assert.Equal((0, 6), (placed.Row, placed.Column));
        Assert.Equal(alone.Properties[(int)Attack] * 1.5 + 300, placed.Properties[(int)Attack], 0.1);

        var soldier = new SoldierDevelopData(uid: 1, Config.GetSoldierConfigByID(104001101)!, Config);
        FighterData led = Config.Fighters.FromHero(hero, position: 1, soldier: soldier);
        Assert.Equal(104001101, led.SoldierId);
        Assert.All([Attack, Life], type => Assert.Equal(
            alone.Properties[(int)type] * (1 + soldier.GetPropRate(type)) + soldier.GetPropValue(type),
            led.Properties[(int)type], 0.1));
    }

    /// <summary>The arena building promises 70% more damage. Each hit varies at random by up to 5%.</summary>
    [Fact]
    public void Arena_building_increases_the_damage_of_heroes_from_the_first_hit()
    {
        List<int> buffs = CityUtil.GetInt(Config.CityBuildingLevelUpConfigs.Value![(int)EMBuildingType.Arena]![1].Efficacy);
        Assert.Equal(1.7, Loss(Fights.Hero(1) with { EntryBuffs = buffs }) / Loss(Fights.Hero(1)), 0.2);

        static float Loss(FighterData data)
        {
            FightModelBase fight = StartFight(data, [Fights.Monster()]);
            MonsterData monster = fight.Roles.monsters[0];
            fight.Damage.Hit(fight.Roles.heros[0].NormalAttack, fight.Roles.heros[0], monster);
            return monster.maxHp - monster.currHp;
        }
    }

    [Fact]
    public void Passive_skills_work_again_after_a_revival()
    {
        FightModelBase fight = StartFight(
            Fights.Hero(5) with { PassiveSkills = [IceSkin] }, [Fights.Monster() with { PassiveSkills = [IceSkin] }]);
        Assert.Equal((150, 90), (fight.Roles.heros[0].Shield, fight.Roles.monsters[0].Shield));
        fight.KillAllHero();
        Fights.Run(fight, 20);
        Assert.Equal(0, fight.Roles.heros[0].Shield);
        fight.Resurgence();
        fight.Tick();
        Assert.Equal(150, fight.Roles.heros[0].Shield);
    }

    private static FightModelBase StartFight(FighterData hero, IReadOnlyList<FighterData> monsters) => Fights.OnBoard(
        EmOperation.Click, ["1 1 2 2 3 3 4 4 5"], data: Fights.CreateData() with { heroList = [hero], tempMonsterList = monsters });
}
