namespace VelkGame.Tests;

/// <summary>Rounds, waves and results. The monsters die from the first hit or not at all.</summary>
public class FightFlowTests
{
    private readonly RecordingView _view = new();

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Killing_the_last_monster_in_the_last_round_wins_the_fight(EmOperation mode)
    {
        FightModelBase fight = Play(mode, CreateWaves(count: 1, life: 1) with { maxBout = 1 });
        Assert.Equal((true, 1, 3), (fight.isSuccess, fight.currBout, fight.Stars));
        Assert.Equal([true], _view.Results);
    }

    [Theory]
    [InlineData(1, 2)]
    [InlineData(4, 1)]
    public void Each_dead_hero_costs_a_star(int dead, int stars)
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 1));
        foreach (HeroData hero in fight.Roles.heros.Take(dead)) hero.currHp = 0;
        fight.ItemClick("0_0");
        Fights.Run(fight, 20);
        Assert.Equal((true, stars), (fight.isSuccess, fight.Stars));
    }

    [Fact]
    public void Most_valuable_hero_has_the_largest_shares_of_damage_and_healing()
    {
        StatisticsData[] side = [.. Fights.OnBoard(EmOperation.Click, TwoRows).allStatisticsData.Take(3)];
        side[0].hurt = 100;
        (side[1].hurt, side[1].bear) = (50, 80);
        (side[2].hurt, side[2].bear, side[2].cure) = (50, 20, 10);
        StatisticsData.Summarize(side);
        Assert.Equal([false, false, true], side.Select(row => row.isMvp));
        Assert.Equal((0.5f, 0.8f, 1), (side[0].GetHurtRatio, side[1].GetBearRatio, side[2].GetCureRatio));
    }

    /// <summary>
    /// Columns 0 to 2 belong to monster 100 and columns 3 to 5 to monster 101 in the back row. Monster 102 stands in front of it
    /// and covers columns 3 to 7.
    /// </summary>
    [Theory]
    [InlineData("100 100 100 102 102 102 102 102 -", false)]
    [InlineData("100 100 100 101 101 101 - - -", true)]
    public void Soldiers_fight_for_heroes_of_their_color_and_attack_the_front_monster_above_them(string struck, bool isFrontDead)
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, Fights.CreateData() with
        {
            heroList = [Fights.Hero(1), Fights.Hero(1) with { Uid = 11 }, Fights.Hero(2)],
            tempMonsterList =
            [
                Fights.Monster(place: 0, life: 100000), Fights.Monster(place: 1, life: 100000) with { Row = 1 },
                Fights.Monster(place: 2, life: 100000) with { StrikeColumns = [3, 4, 5, 6, 7] },
            ],
        });
        if (isFrontDead) fight.Roles.monsters[2].currHp = 0;
        fight.ItemClick("0_0");
        while (fight.currBout == 0) fight.Tick();
        IEnumerable<SoldierData> soldiers = _view.Soldiers.OrderBy(soldier => soldier.key);
        Assert.Equal(struck, string.Join(' ', soldiers.Select(soldier => soldier.monsterData?.data.Uid.ToString() ?? "-")));
        Assert.Equal([1, 11], _view.Soldiers.Select(soldier => soldier.hero!.data.Uid).Distinct().Order());
        Assert.Equal(9 * 621, fight.Roles.heros[0].currMp + fight.Roles.heros[1].currMp);
        Assert.Equal(0, fight.Roles.heros[2].currMp);
    }

    [Fact]
    public void Soldiers_without_a_hero_deal_one_point_of_damage()
    {
        FightModelBase fight = Fights.OnBoard(
            EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 100000) with { heroList = [Fights.Hero(2)] });
        MonsterData monster = fight.Roles.monsters[0];
        monster.Shield = 4;
        fight.ItemClick("0_0");
        while (fight.currBout == 0) fight.Tick();
        Assert.Equal((0, 100000 - 5), (monster.Shield, monster.currHp));
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void First_fight_provides_the_energy_for_the_skills_that_it_teaches(EmOperation mode)
    {
        NewSceneNodeListConfig node = Fights.Config.NewSceneNodeListConfigs.Value![201010001]![1];
        FightModelBase fight = Fights.Create(mode);
        FightEnterData data = FightEntry.Create(Fights.Config, node, Fights.CreateData().heroList, power: 0);
        // Remove all other sources of energy.
        foreach (FighterData hero in data.heroList)
            hero.Properties[(int)FightPropertyType.NormalEnergyGatherStrength] =
                hero.Properties[(int)FightPropertyType.MissrEnergyGatherStrength] = 0;
        fight.Enter(data, seed: 1);
        fight.SetFightWay(EmAutoFightWay.All);
        while (fight.currBout < 2) fight.Tick();
        // The first hero uses the skill immediately.
        Assert.All(fight.Roles.heros.Skip(1), hero => Assert.True(hero.isFullMp));
    }

    /// <summary>The first refill gives energy to two heroes and the first enemy, the second refill to another hero.</summary>
    [Fact]
    public void Refill_gives_energy_to_the_fighters_that_the_board_specifies()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, data: Fights.CreateData(monsterLife: 100000) with
        {
            tempMonsterList =
                [.. Enumerable.Range(0, 3).Select(i => Fights.Monster(place: i, life: 100000) with { Stance = i + 1 })],
        }, energy: "1=a>2&3|b>1;2=a>5");
        fight.ItemClick("0_0");
        while (fight.currBout == 0 && !fight.Roles.GetRoles().Any(role => role.isFullMp)) fight.Tick();
        Assert.Equal([2, 3, 100], fight.Roles.GetRoles().Where(role => role.isFullMp).Select(role => role.data.Uid));
    }

    [Fact]
    public void Fighters_gain_energy_after_each_round()
    {
        FighterData hero = Fights.Hero(2);
        hero.Properties[(int)FightPropertyType.EnergyRoundRecover] = 300;
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, Fights.CreateData() with
        {
            heroList = [hero, Fights.Hero(3)],
            tempMonsterList =
            [
                Fights.Monster(place: 0, life: 100000) with { ReadyTurns = [9] },
                Fights.Monster(place: 1, life: 100000) with { ReadyTurns = [9], Grade = 0 },
            ],
        });
        for (int bout = 0; bout < 2; bout++)
        {
            fight.ItemClick(fight.Board.Items.First(item => item.column > 5 && ((FightModel)fight).IsEliminate(item)).key);
            while (fight.currBout == bout) fight.Tick();
        }
        Assert.Equal([600, 0, 3000, 0], fight.Roles.GetRoles().Select(role => role.currMp));
    }

    [Theory]
    [InlineData(1, 100000f)]
    [InlineData(2, 1f)]
    public void Heroes_withdraw_if_enemies_are_left_after_the_last_round(int waves, float life)
    {
        FightModelBase fight = Play(EmOperation.Click, CreateWaves(waves, life) with { maxBout = 1 });
        Assert.Equal((false, true), (fight.isSuccess, fight.isRunAway));
        Assert.Equal([false], _view.Results);
        fight.Resurgence();
        fight.Tick();
        Assert.Equal((0, false), (fight.currBout, fight.isRunAway));
    }

    [Fact]
    public void Next_wave_waits_for_the_board_and_does_not_attack_first()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 2, life: 1));
        fight.ItemClick("0_0");
        while (fight.copyIndex == 2) fight.Tick();
        Assert.DoesNotContain(fight.Board.Items, item => item.currActive == EMItemActive.Del);

        Fights.Run(fight, 5);
        Assert.Equal((EMGridType.Select, 0), (fight.gridType, _view.Attacks.Count));
        Assert.Equal(2, Assert.Single(fight.Roles.monsters).Wave);
    }

    [Fact]
    public void Leaving_during_the_monsters_turn_reports_one_defeat_and_a_revived_fight_another_result()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 300, readyTurns: 1));
        fight.ItemClick("0_0");
        while (_view.Attacks.Count == 0) fight.Tick();
        fight.KillAllHero();
        Fights.Run(fight, 20);
        for (int i = 0; i < 600; i++) fight.Tick();
        Assert.Equal([false], _view.Results);

        fight.Resurgence();
        fight.SetFightWay(EmAutoFightWay.All);
        fight.Tick();
        Assert.Equal((EMGridType.Select, 1, 0, false), (fight.gridType, fight.resurgenceNum, fight.currBout, fight.isRunAway));
        Assert.All(fight.Roles.heros, hero => Assert.Equal(hero.maxHp, hero.currHp));
        Fights.Run(fight, 600);
        Fights.Run(fight, 0);
        for (int i = 0; i < 60; i++) fight.Tick();
        Assert.Equal([false, true], _view.Results);
    }

    [Fact]
    public void Leaving_before_the_scene_has_loaded_ends_the_fight_when_it_starts()
    {
        FightModelBase fight = Fights.Create(EmOperation.Slide);
        fight.Enter(Fights.CreateData(), seed: 1, _view);
        fight.KillAllHero();
        Fights.Run(fight, 5);
        Assert.Equal([false], _view.Results);

        fight.Resurgence();
        for (int i = 0; i < 300; i++) fight.Tick();
        Assert.Equal((EMGridType.Select, 2, 3), (fight.gridType, fight.copyIndex, fight.Roles.monsters.Count));
    }

    [Fact]
    public void Monsters_attack_front_row_first_when_their_countdown_ends()
    {
        FighterData[] monsters =
        [
            Fights.Monster(place: 0, life: 100000) with { Row = 1, ReadyTurns = [1] },
            Fights.Monster(place: 1, life: 100000) with { ReadyTurns = [2, 1] },
            Fights.Monster(place: 2, life: 100000) with { ReadyTurns = [1] },
        ];
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, Fights.CreateData() with { tempMonsterList = monsters });
        Assert.Equal("102 100", Strike());
        Assert.Equal("101 102 100", Strike());
        Assert.Equal("101 102 100", Strike());
        // A monster that dies before its attack doesn't delay the others.
        Assert.Equal("101 100", Strike(falling: fight.Roles.monsters[2]));
        // Attacks that were pending when the heroes left aren't made up for after the revival.
        fight.ItemClick(fight.Board.Items.First(((FightModel)fight).IsEliminate).key);
        _view.Attacks.Clear();
        while (_view.Attacks.Count == 0) fight.Tick();
        fight.KillAllHero();
        Fights.Run(fight, 20);
        fight.Resurgence();
        fight.Tick();
        Assert.Equal("101 100", Strike());

        string Strike(MonsterData? falling = null)
        {
            _view.Attacks.Clear();
            fight.ItemClick(fight.Board.Items.First(((FightModel)fight).IsEliminate).key);
            while (_view.Attacks.Count == 0) fight.Tick();
            if (falling != null) falling.currHp = 0;
            Fights.Run(fight, 20);
            return string.Join(' ', _view.Attacks.Select(attack => attack.Attacker.data.Uid));
        }
    }

    [Fact]
    public void Monster_with_full_energy_uses_its_skill_before_its_countdown_ends()
    {
        FighterData[] monsters =
        [
            Fights.Monster(place: 0, life: 100000) with { ReadyTurns = [9] },
            Fights.Monster(place: 1, life: 100000) with { ReadyTurns = [1] },
            // A hero of an arena opponent.
            Fights.Hero(5) with { Column = 7, ReadyTurns = [9] },
            // Monsters of grade 0 have no skill.
            Fights.Monster(place: 2, life: 100000) with { Grade = 0, ReadyTurns = [9] },
        ];
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, Fights.CreateData() with { tempMonsterList = monsters });
        (MonsterData caster, MonsterData other, MonsterData hero) =
            (fight.Roles.monsters[0], fight.Roles.monsters[1], fight.Roles.monsters[2]);
        caster.currMp = hero.currMp = fight.Roles.monsters[3].currMp = Role.maxMp;
        fight.ItemClick("0_0");
        while (fight.currBout == 0) fight.Tick();
        Assert.Equal(
            [caster.ActiveSkill!, other.NormalAttack!, hero.ActiveSkill!], _view.Attacks.Select(attack => attack.Skill));
        Assert.All([caster, hero], role => Assert.True(role.currMp < Role.maxMp));
    }

    [Fact]
    public void Hero_can_use_a_skill_with_full_energy_before_the_first_tap_of_a_round()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view);
        (HeroData dead, HeroData hero) = (fight.Roles.heros[0], fight.Roles.heros[1]);
        (dead.currMp, dead.currHp) = (Role.maxMp, 0);
        fight.HeroClick(dead);
        fight.HeroClick(hero);
        fight.Tick();
        Assert.Empty(_view.Attacks);

        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        Fights.Run(fight, 2);
        Assert.Same(hero, Assert.Single(_view.Attacks).Attacker);
        Assert.True(_view.Attacks[0].Targets[0].currHp < 100000);
        Assert.Equal(0, hero.currMp);

        fight.ItemClick("0_0");
        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        fight.Tick();
        Assert.Single(_view.Attacks);
    }

    [Fact]
    public void Killing_the_last_monster_with_a_skill_wins_the_fight()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 1));
        fight.Roles.heros[0].currMp = Role.maxMp;
        fight.HeroClick(fight.Roles.heros[0]);
        Fights.Run(fight, 10);
        Assert.True(fight.isSuccess);
        Assert.Equal(EMGridType.ClearIng, fight.gridType);
    }

    private static readonly string[] TwoRows = ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"];

    private static FightEnterData CreateWaves(int count, float life, int readyTurns = 9) => Fights.CreateData() with
    {
        tempMonsterList =
        [
            .. Enumerable.Range(1, count).Select(wave => Fights.Monster(wave, life: life) with
            {
                StrikeColumns = [.. Enumerable.Range(0, 9)], ReadyTurns = [readyTurns], Grade = 0,
            }),
        ],
    };

    private FightModelBase Play(EmOperation mode, FightEnterData data)
    {
        FightModelBase fight = Fights.OnBoard(mode, TwoRows, _view, data);
        fight.SetFightWay(EmAutoFightWay.All);
        Fights.Run(fight, 120);
        for (int i = 0; i < 120; i++) fight.Tick();
        return fight;
    }
}
