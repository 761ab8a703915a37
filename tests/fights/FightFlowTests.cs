namespace VelkGame.Tests;

/// <summary>Bouts, waves and results, with monsters that fall at the first touch or never.</summary>
public class FightFlowTests
{
    private readonly RecordingView _view = new();

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void A_last_kill_in_the_last_bout_wins(EmOperation mode)
    {
        FightModelBase fight = Play(mode, Wave(count: 1, life: 1) with { maxBout = 1 });
        Assert.Equal((true, 1, 3), (fight.isSuccess, fight.currBout, fight.Stars));
        Assert.Equal([true], _view.Results);
    }

    [Theory]
    [InlineData(1, 100000f)]
    [InlineData(2, 1f)]
    public void Heroes_withdraw_when_the_bouts_run_out_before_the_enemies(int waves, float life)
    {
        FightModelBase fight = Play(EmOperation.Click, Wave(waves, life) with { maxBout = 1 });
        Assert.Equal((false, true), (fight.isSuccess, fight.isRunAway));
        Assert.Equal([false], _view.Results);
    }

    [Fact]
    public void The_next_wave_waits_for_the_board_and_does_not_strike_first()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, Rows, _view, Wave(count: 2, life: 1));
        fight.ItemClick("0_0");
        while (fight.copyIndex == 2) fight.Tick();
        Assert.DoesNotContain(fight.Board.Items, item => item.currActive == EMItemActive.Del);

        Fights.Run(fight, 5);
        Assert.Equal((EMGridType.Select, 0), (fight.gridType, _view.Attacks.Count));
    }

    [Fact]
    public void Leaving_during_the_monsters_turn_reports_one_defeat_and_a_revived_fight_another_result()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, Rows, _view, Wave(count: 1, life: 300, readyTurns: 1));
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
    public void Who_leaves_before_the_scene_is_open_does_not_have_to_fight()
    {
        FightModelBase fight = Fights.Create(EmOperation.Slide);
        fight.Enter(Fights.Entry(), seed: 1, _view);
        fight.KillAllHero();
        Fights.Run(fight, 5);
        Assert.Equal([false], _view.Results);

        fight.Resurgence();
        for (int i = 0; i < 300; i++) fight.Tick();
        Assert.Equal((EMGridType.Select, 2, 3), (fight.gridType, fight.copyIndex, fight.Roles.monsters.Count));
    }

    [Fact]
    public void Monsters_strike_front_row_first_when_their_countdown_is_over()
    {
        FighterData[] monsters =
        [
            Fights.Monster(place: 0, life: 100000) with { Row = 1, ReadyTurns = [1] },
            Fights.Monster(place: 1, life: 100000) with { ReadyTurns = [2, 1] },
            Fights.Monster(place: 2, life: 100000) with { ReadyTurns = [1] },
        ];
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, Rows, _view, Fights.Entry() with { tempMonsterList = monsters });
        Assert.Equal("102 100", Strike());
        Assert.Equal("101 102 100", Strike());
        Assert.Equal("101 102 100", Strike());

        string Strike()
        {
            _view.Attacks.Clear();
            fight.ItemClick(fight.Board.Items.First(((FightModel)fight).IsEliminate).key);
            for (int bout = fight.currBout; fight.currBout == bout;) fight.Tick();
            return string.Join(' ', _view.Attacks.Select(attack => attack.Attacker.data.Uid));
        }
    }

    [Fact]
    public void A_monster_with_full_energy_uses_its_skill_before_its_countdown_ends_and_gathers_anew()
    {
        FighterData[] monsters =
        [
            Fights.Monster(place: 0, life: 100000) with { ReadyTurns = [9] },
            Fights.Monster(place: 1, life: 100000) with { ReadyTurns = [1] },
        ];
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, Rows, _view, Fights.Entry() with { tempMonsterList = monsters });
        (MonsterData caster, MonsterData other) = (fight.Roles.monsters[0], fight.Roles.monsters[1]);
        caster.currMp = Role.maxMp;
        fight.ItemClick("0_0");
        while (fight.currBout == 0) fight.Tick();
        Assert.Equal([caster.ActiveSkill!, other.NormalAttack!], _view.Attacks.Select(attack => attack.Skill));
        Assert.True(caster.currMp < Role.maxMp);
    }

    [Fact]
    public void A_hero_casts_with_full_energy_before_the_first_tap_of_a_bout()
    {
        FightModelBase fight = Fights.OnBoard(EmOperation.Click, Rows, _view);
        HeroData hero = fight.Roles.heros[0];
        fight.HeroClick(hero);
        fight.Tick();
        Assert.Empty(_view.Attacks);

        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        Fights.Run(fight, 2);
        Assert.Same(hero, Assert.Single(_view.Attacks).Attacker);
        Assert.True(_view.Attacks[0].Targets[0].currHp < 100000);

        fight.ItemClick("0_0");
        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        fight.Tick();
        Assert.Single(_view.Attacks);
    }

    private static readonly string[] Rows = ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"];

    private static FightEnterData Wave(int count, float life, int readyTurns = 9) => Fights.Entry() with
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
        FightModelBase fight = Fights.OnBoard(mode, Rows, _view, data);
        fight.SetFightWay(EmAutoFightWay.All);
        Fights.Run(fight, 120);
        for (int i = 0; i < 120; i++) fight.Tick();
        return fight;
    }
}
