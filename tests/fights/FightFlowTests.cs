/*
 * Drives the fight model directly, without a screen, and checks round order, soldier targets,
 * energy, waves, skills and results. A typical test builds data with CreateWaves or a monster
 * list, starts on the TwoRows board, taps "0_0" to send off the red bottom row, and advances the
 * clock by ticks until the state of interest is reached. The recording view passed to most fights
 * collects soldiers, attacks and results, which the assertions then read. StartFirstAttack,
 * PlayRound and GetAttackers work together on that record to compare the attack order of single
 * rounds.
 */
namespace VelkGame.Tests;

/// <summary>Tests rounds, waves and results. Monsters either die from the first hit or survive all of them.</summary>
public class FightFlowTests
{
    /// <summary>A board with only two rows, the bottom one completely red.</summary>
    private static readonly string[] TwoRows = ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"];

    /// <summary>
    /// xUnit creates a new instance of the class for every test case, so the recorded lists start
    /// empty. Within one test they keep growing, which is why Results can show a defeat followed by
    /// a victory.
    /// </summary>
    private readonly RecordingView _view = new();

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Killing_the_last_monster_in_the_last_round_wins_the_fight(EmOperation mode)
    {
        // With maxBout set to 1, the only round is also the last. The monster has 1 life, so the
        // first soldiers kill it, and the victory must take precedence over the withdrawal that
        // the round limit would otherwise cause.
        FightModelBase fight = PlayAuto(mode, CreateWaves(count: 1, life: 1) with { maxBout = 1 });
        Assert.True(fight.isSuccess);
        Assert.Equal(1, fight.currBout);
        Assert.Equal(3, fight.Stars);
        Assert.Equal([true], _view.Results);
    }

    /// <summary>
    /// One dead hero lowers the three stars to two. Four dead heroes still leave one star, so a
    /// victory doesn't drop to zero or below.
    /// </summary>
    [Theory]
    [InlineData(1, 2)]
    [InlineData(4, 1)]
    public void Each_dead_hero_costs_a_star(int deadCount, int stars)
    {
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 1));
        // The heroes are killed before the tap, so they already count as dead when the winning
        // round is evaluated.
        foreach (HeroData hero in fight.Roles.heros.Take(deadCount)) hero.currHp = 0;
        fight.ItemClick("0_0");
        Fights.Run(fight, 20);
        Assert.True(fight.isSuccess);
        Assert.Equal(stars, fight.Stars);
    }

    /// <summary>
    /// Damage adds up to 200, damage taken to 100 and healing to 10. The first row has the largest
    /// damage share, 100 / 200 = 0.5, but the third wins with 50 / 200 = 0.25 of the damage and 10
    /// / 10 = 1 of the healing.
    /// </summary>
    [Fact]
    public void Most_valuable_hero_has_the_largest_shares_of_damage_and_healing()
    {
        StatisticsData[] side = [.. Fights.StartOnBoard(EmOperation.Click, TwoRows).allStatisticsData.Take(3)];
        side[0].hurt = 100;
        side[1].hurt = 50;
        side[1].bear = 80;
        side[2].hurt = 50;
        side[2].bear = 20;
        side[2].cure = 10;
        // The ratios and isMvp are only read after this call, because the shares depend on the
        // totals of the whole side.
        StatisticsData.CalculateTotalsAndMvp(side);
        Assert.Equal([false, false, true], side.Select(row => row.isMvp));
        Assert.Equal(0.5f, side[0].GetHurtRatio);
        Assert.Equal(0.8f, side[1].GetBearRatio);
        Assert.Equal(1, side[2].GetCureRatio);
    }

    /// <summary>
    /// Columns 0 to 2 belong to monster 100 and columns 3 to 5 to monster 101, both in the back row. Monster 102 stands in front
    /// of monster 101 and covers columns 3 to 7.
    /// </summary>
    [Theory]
    [InlineData("100 100 100 102 102 102 102 102 -", false)]
    [InlineData("100 100 100 101 101 101 - - -", true)]
    public void Soldiers_attack_the_front_monster_above_them(string targets, bool isFrontDead)
    {
        // The positions in this array matter, because index 2 is used below to kill the front
        // monster. Its columns 3 to 7 overlap those of monster 101 in columns 3 to 5, so only the
        // row decides who is hit there.
        FighterData[] monsters =
        [
            Fights.Monster(place: 0, life: 100000),
            Fights.Monster(place: 1, life: 100000) with { Row = 1 },
            Fights.Monster(place: 2, life: 100000) with { StrikeColumns = [3, 4, 5, 6, 7] },
        ];
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, TwoRows, _view, Fights.CreateData() with { tempMonsterList = monsters });
        // Without the front monster, columns 3 to 5 fall through to monster 101, while columns 6
        // and 7 have no target left. Column 8 has none in either case.
        if (isFrontDead) fight.Roles.monsters[2].currHp = 0;
        fight.ItemClick("0_0");
        fight.FinishRound();

        // Soldiers may be recorded in a different order, so they are sorted by key. Column numbers
        // have one digit, so sorting the text also sorts the columns from 0 to 8.
        IEnumerable<SoldierData> soldiers = _view.Soldiers.OrderBy(soldier => soldier.key);
        Assert.Equal(targets, string.Join(' ', soldiers.Select(GetTargetId)));

        static string GetTargetId(SoldierData soldier) =>
            soldier.monsterData == null ? "-" : $"{soldier.monsterData.data.Uid}";
    }

    [Fact]
    public void Soldiers_fight_for_the_heroes_of_their_color_and_give_them_energy()
    {
        // Heroes 1 and 11 share the color red and hero 2 has another one. The nine red items must
        // therefore be divided between the first two heroes only.
        FighterData red = Fights.Hero(1);
        FightEnterData data = CreateWaves(count: 1, life: 100000) with
        {
            heroList = [red, red with { Uid = 11 }, Fights.Hero(2)],
        };
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view, data);
        fight.ItemClick("0_0");
        fight.FinishRound();
        Assert.Equal([1, 11], _view.Soldiers.Select(soldier => soldier.hero!.data.Uid).Distinct().Order());

        List<HeroData> heroes = fight.Roles.heros;
        // Only the sum is checked, since the test leaves open how the nine portions of energy are
        // split between the two red heroes.
        Assert.Equal(9 * fight.ElementEnergy, heroes[0].currMp + heroes[1].currMp);
        Assert.Equal(0, heroes[2].currMp);
    }

    [Fact]
    public void Soldiers_without_a_hero_deal_one_point_of_damage()
    {
        // The only hero isn't red, so none of the nine red soldiers has a hero to fight for.
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 100000) with { heroList = [Fights.Hero(2)] });
        MonsterData monster = fight.Roles.monsters[0];
        monster.Shield = 4;
        fight.ItemClick("0_0");
        fight.FinishRound();
        // Nine soldiers deal 9 points in total. The shield absorbs the first 4, and the remaining
        // 5 reduce the monster's life.
        Assert.Equal(0, monster.Shield);
        Assert.Equal(100000 - 5, monster.currHp);
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void First_fight_gives_heroes_enough_energy_to_use_their_skills(EmOperation mode)
    {
        // This test uses the real configuration of the node instead of the two-row board, because
        // the energy is expected to come from the refills set up for that node.
        NewSceneNodeListConfig node = Fights.Config.NewSceneNodeListConfigs.Value![201010001]![1];
        FightEnterData data = FightEntry.Create(Fights.Config, node, Fights.CreateData().heroList, power: 0);
        // Keep heroes from gaining energy in any other way.
        foreach (FighterData hero in data.heroList)
        {
            hero.Properties[(int)FightPropertyType.NormalEnergyGatherStrength] = 0;
            hero.Properties[(int)FightPropertyType.MissrEnergyGatherStrength] = 0;
        }

        FightModelBase fight = Fights.Create(mode);
        fight.Enter(data, seed: 1);
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        // Two rounds have to be completed, so that the refills that follow them have delivered
        // their energy.
        fight.TickUntil(() => fight.currBout >= 2);
        // The first hero is skipped, because auto-battle has already used that hero's skill.
        Assert.All(fight.Roles.heros.Skip(1), hero => Assert.True(hero.isFullMp));
    }

    /// <summary>The first refill gives energy to two heroes and the first enemy, the second refill to another hero.</summary>
    [Fact]
    public void Refill_gives_energy_to_the_fighters_that_the_board_specifies()
    {
        FightEnterData data = Fights.CreateData() with
        {
            tempMonsterList =
                [.. Enumerable.Range(0, 3).Select(i => Fights.Monster(place: i, life: 100000) with { Stance = i + 1 })],
        };
        // The part before the semicolon belongs to the first refill. It leads to the expected IDs:
        // 2 and 3 are heroes, and the entry b>1 selects the enemy with Stance 1, which is monster
        // 100. The part for the second refill must not have any effect yet.
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, data: data, energy: "1=a>2&3|b>1;2=a>5");
        fight.ItemClick("0_0");
        // The end of the round also stops the wait, so that a refill without energy leads to a
        // failed assertion and not to further waiting.
        fight.TickUntil(() => fight.currBout > 0 || GetIdsWithFullEnergy().Any());
        Assert.Equal([2, 3, 100], GetIdsWithFullEnergy());

        IEnumerable<int> GetIdsWithFullEnergy() =>
            fight.Roles.GetRoles().Where(role => role.isFullMp).Select(role => role.data.Uid);
    }

    /// <summary>
    /// Energy is read after two rounds without hits or attacks. The first hero gets 2 * 300 = 600
    /// and the second has no such property and stays at 0. The first monster reaches 3000, while
    /// the one of grade 0 gains nothing. ReadyTurns of 9 keeps both monsters from attacking in the
    /// meantime.
    /// </summary>
    [Fact]
    public void Fighters_gain_energy_after_each_round()
    {
        FighterData hero = Fights.Hero(2);
        hero.Properties[(int)FightPropertyType.EnergyRoundRecover] = 300;
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view, Fights.CreateData() with
        {
            heroList = [hero, Fights.Hero(3)],
            tempMonsterList =
            [
                Fights.Monster(place: 0, life: 100000) with { ReadyTurns = [9] },
                Fights.Monster(place: 1, life: 100000) with { ReadyTurns = [9], Grade = 0 },
            ],
        });
        for (int round = 0; round < 2; round++)
        {
            // Soldiers from these columns don't hit any monster.
            fight.TapAnyItem(item => item.column > 5);
            fight.FinishRound();
        }
        Assert.Equal([600, 0, 3000, 0], fight.Roles.GetRoles().Select(role => role.currMp));
    }

    /// <summary>
    /// Both cases leave an enemy after the single round: in the first the monster survives the
    /// hits, and in the second it dies but another wave is still waiting.
    /// </summary>
    [Theory]
    [InlineData(1, 100000f)]
    [InlineData(2, 1f)]
    public void Heroes_withdraw_if_enemies_are_left_after_the_last_round(int waves, float life)
    {
        FightModelBase fight = PlayAuto(EmOperation.Click, CreateWaves(waves, life) with { maxBout = 1 });
        Assert.False(fight.isSuccess);
        Assert.True(fight.isRunAway);
        Assert.Equal([false], _view.Results);

        fight.Resurgence();
        // A tick has to follow Resurgence before the state is checked. It then shows a fresh
        // fight, with the round counter at 0 and the withdrawal cleared.
        fight.Tick();
        Assert.Equal(0, fight.currBout);
        Assert.False(fight.isRunAway);
    }

    [Fact]
    public void Next_wave_arrives_after_the_refill_and_does_not_attack_first()
    {
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 2, life: 1));
        fight.ItemClick("0_0");
        // The value of copyIndex is 2 during the first wave, so the wait ends as soon as the next
        // wave takes over. No item may be marked as deleted at that moment, which shows that the
        // refill came first.
        fight.TickUntil(() => fight.copyIndex != 2);
        Assert.DoesNotContain(fight.Board.Items, item => item.currActive == EMItemActive.Del);

        Fights.Run(fight, 5);
        // The player is to move again although no monster has attacked, and the dead monster of
        // the first wave is no longer in the list.
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Empty(_view.Attacks);
        Assert.Equal(2, Assert.Single(fight.Roles.monsters).Wave);
    }

    [Fact]
    public void Leaving_during_the_monsters_turn_reports_a_single_defeat()
    {
        // A life of 300 lets the monster survive the first tap, and a countdown of 1 makes it
        // attack in the same round. That opens the window in which the heroes leave.
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 300, readyTurns: 1));
        fight.ItemClick("0_0");
        fight.TickUntil(() => _view.Attacks.Count > 0);
        fight.KillAllHero();
        Fights.Run(fight, 20);
        // These extra ticks give the interrupted monsters' turn time to report a second defeat,
        // which the comparison of the whole list would reveal.
        fight.Tick(600);
        Assert.Equal([false], _view.Results);

        fight.Resurgence();
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        fight.Tick();
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(1, fight.resurgenceNum);
        Assert.Equal(0, fight.currBout);
        Assert.False(fight.isRunAway);
        Assert.All(fight.Roles.heros, hero => Assert.Equal(hero.maxHp, hero.currHp));

        Fights.Run(fight, 600);
        fight.Tick(60);
        Assert.Equal([false, true], _view.Results);
    }

    [Fact]
    public void Fight_is_lost_immediately_if_the_player_left_while_the_scene_was_loading()
    {
        FightModelBase fight = Fights.Create(EmOperation.Slide);
        fight.Enter(Fights.CreateData(), seed: 1, _view);
        // No tick has passed since Enter, so the fight hasn't reached the player's first move yet.
        fight.KillAllHero();
        Fights.Run(fight, 5);
        Assert.Equal([false], _view.Results);

        fight.Resurgence();
        // After the revival, the interrupted start has to run to its end: the first wave is
        // complete and the player can move.
        fight.Tick(300);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(2, fight.copyIndex);
        Assert.Equal(3, fight.Roles.monsters.Count);
    }

    [Fact]
    public void Monsters_in_the_front_row_attack_first()
    {
        // Monster 101 waits two rounds for its first attack and one for later ones, so it is
        // absent from the first round only. Monster 100 comes first in the list but attacks last,
        // because it stands in the back row.
        FightModelBase fight = StartAgainstTwoRows(middleReadyTurns: [2, 1]);
        Assert.Equal("102 100", PlayRound(fight));
        Assert.Equal("101 102 100", PlayRound(fight));
        Assert.Equal("101 102 100", PlayRound(fight));
    }

    [Fact]
    public void Monster_that_dies_before_its_attack_does_not_delay_the_others()
    {
        FightModelBase fight = StartAgainstTwoRows(middleReadyTurns: [1]);
        StartFirstAttack(fight);
        // Monster 101 is attacking at this point and monster 102 is next. Its death must neither
        // stop monster 100 nor keep the round from being counted.
        fight.Roles.monsters[2].currHp = 0;
        Fights.Run(fight, 20);
        Assert.Equal("101 100", GetAttackers());
        Assert.Equal(1, fight.currBout);
    }

    [Fact]
    public void Monsters_stop_attacking_when_the_heroes_leave()
    {
        FightModelBase fight = StartAgainstTwoRows(middleReadyTurns: [1]);
        StartFirstAttack(fight);
        fight.KillAllHero();
        Fights.Run(fight, 20);
        Assert.Equal("101", GetAttackers());

        fight.Resurgence();
        fight.Tick();
        // The revival starts a new turn order, so monsters 102 and 100, whose attacks were
        // dropped, appear in their usual places again.
        Assert.Equal("101 102 100", PlayRound(fight));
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
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, TwoRows, _view, Fights.CreateData() with { tempMonsterList = monsters });
        MonsterData caster = fight.Roles.monsters[0];
        MonsterData attacker = fight.Roles.monsters[1];
        MonsterData hero = fight.Roles.monsters[2];
        MonsterData weakMonster = fight.Roles.monsters[3];
        // The attacker gets no energy here and strikes because its countdown is over. The other
        // three have a countdown of 9, so only full energy can make them act this round.
        foreach (MonsterData monster in (MonsterData[])[caster, hero, weakMonster]) monster.currMp = Role.maxMp;

        fight.ItemClick("0_0");
        fight.FinishRound();
        // The weak monster is missing from the expected list: its energy is full, but it has no
        // skill to use. Using a skill must also take the energy away from the other two.
        SkillKind[] skills = [caster.ActiveSkill!, attacker.NormalAttack!, hero.ActiveSkill!];
        Assert.Equal(skills, _view.Attacks.Select(attack => attack.Skill));
        Assert.False(caster.isFullMp);
        Assert.False(hero.isFullMp);
    }

    [Fact]
    public void Heroes_can_only_use_skills_before_the_first_tap_of_a_round()
    {
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view);
        HeroData hero = fight.Roles.heros[1];
        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        Fights.Run(fight, 2);
        AttackEvent cast = Assert.Single(_view.Attacks);
        Assert.Same(hero, cast.Attacker);
        Assert.True(cast.Targets[0].currHp < 100000);
        Assert.Equal(0, hero.currMp);

        // The tap ends the phase in which skills are allowed. The energy is filled up again, so
        // that a lack of it can't be the reason why the second click is ignored.
        fight.ItemClick("0_0");
        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        fight.Tick();
        Assert.Single(_view.Attacks);
    }

    [Fact]
    public void Heroes_cannot_use_skills_if_they_are_dead_or_lack_energy()
    {
        // Each of the two heroes fails only one condition: the first has full energy but no life,
        // and the second is alive but was given no energy.
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view);
        HeroData dead = fight.Roles.heros[0];
        dead.currMp = Role.maxMp;
        dead.currHp = 0;
        fight.HeroClick(dead);
        fight.HeroClick(fight.Roles.heros[1]);
        fight.Tick();
        Assert.Empty(_view.Attacks);
    }

    [Fact]
    public void Killing_the_last_monster_with_a_skill_wins_the_fight()
    {
        // No item is tapped in this test, so the victory has to be noticed after the skill itself
        // and not at the end of a round.
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, TwoRows, _view, CreateWaves(count: 1, life: 1));
        HeroData hero = fight.Roles.heros[0];
        hero.currMp = Role.maxMp;
        fight.HeroClick(hero);
        Fights.Run(fight, 10);
        Assert.True(fight.isSuccess);
        Assert.Equal(EMGridType.ClearIng, fight.gridType);
    }

    /// <summary>Returns data with one monster per wave, which all soldiers can hit.</summary>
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

    /// <summary>
    /// Plays the fight with auto-battle, from start to result. The additional ticks at the end give
    /// a duplicate result time to show up in the list of the view.
    /// </summary>
    private FightModelBase PlayAuto(EmOperation mode, FightEnterData data)
    {
        FightModelBase fight = Fights.StartOnBoard(mode, TwoRows, _view, data);
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        Fights.Run(fight, 120);
        fight.Tick(120);
        return fight;
    }

    /// <summary>Starts a fight against monster 100 in the back row, and 101 and 102 in the front row.</summary>
    private FightModelBase StartAgainstTwoRows(int[] middleReadyTurns)
    {
        FighterData[] monsters =
        [
            Fights.Monster(place: 0, life: 100000) with { Row = 1, ReadyTurns = [1] },
            Fights.Monster(place: 1, life: 100000) with { ReadyTurns = middleReadyTurns },
            Fights.Monster(place: 2, life: 100000) with { ReadyTurns = [1] },
        ];
        return Fights.StartOnBoard(EmOperation.Click, TwoRows, _view, Fights.CreateData() with { tempMonsterList = monsters });
    }

    /// <summary>
    /// Stops in the middle of the monsters' turn, right after the first attack. This needs a
    /// monster whose countdown ends in the current round. Earlier attacks are cleared first, as
    /// they would end the wait at once.
    /// </summary>
    private void StartFirstAttack(FightModelBase fight)
    {
        _view.Attacks.Clear();
        fight.TapAnyItem();
        fight.TickUntil(() => _view.Attacks.Count > 0);
    }

    /// <summary>Plays a round and returns the IDs of the monsters that have attacked.</summary>
    private string PlayRound(FightModelBase fight)
    {
        StartFirstAttack(fight);
        Fights.Run(fight, 20);
        return GetAttackers();
    }

    /// <summary>
    /// Lists attackers in the order of their attacks since the last clearing, so a monster that
    /// attacked twice would appear twice.
    /// </summary>
    private string GetAttackers() => string.Join(' ', _view.Attacks.Select(attack => attack.Attacker.data.Uid));
}
