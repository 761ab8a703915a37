/*
 * Tests the arena rules by playing against an in-process server game, with the clock moved by hand
 * instead of waiting. The helpers at the end send client requests through `_player.Send` and
 * unwrap the reply, while `Get` and `Edit` reach straight into the game state to prepare a
 * situation or check a result. A fight follows a fixed order: find an opponent, start the fight to
 * obtain its `pvpId`, then report the result under that id. Attacks on the player and season
 * changes come from moving the clock and then sending a request that makes the server catch up.
 * The tests rely on the start time and the world seed set in the constructor.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class ArenaRulesTests : IDisposable
{
    private const CURRENCY_TYPE Food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, Ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE,
        Tickets = CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET;

    /// <summary>
    /// xUnit creates a new instance of the class for each test and each theory row, so no test sees
    /// the clock, cups or log left by another.
    /// </summary>
    private readonly ServerGame _player = new();

    public ArenaRulesTests()
    {
        // Start on a Wednesday, in the middle of a season.
        int now = _player.Clock.Now;
        // The season containing the current time may be nearly over, so the tests count from its
        // end, which is a known point in the week.
        int nextMonday = ArenaSeason.At(now).End;
        // The start is 2.5 days after one season's end, and `AdvanceToSettlement` relies on the
        // next end being 4.5 days away (2.5 + 4.5 = 7). Changing this offset shifts the season
        // tests that count in days.
        _player.Clock.Advance(TimeSpan.FromSeconds(nextMonday - now) + TimeSpan.FromDays(2.5));
        // A fixed seed gives the same simulated players in each run. The ranges asserted below
        // were only checked against this world, so another seed can move results out of them.
        _player.Edit(game => game.Save.World.Seed = 7);
    }

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Arena_fight_requires_an_opponent_and_tickets()
    {
        Assert.Equal(1, GetInfo().grade);
        // No opponent has been found yet, so the fight is refused.
        Assert.Equal(RESULT.PVP_FAIL_NO_FIND_USER, StartFight().result);

        GetPvpTargetReply opponent = FindOpponent();
        Assert.Equal(5, opponent.targetDefHeroList.Count);
        // Asking again without changing the opponent must return the same one, or a player could
        // look for an easier target for free.
        Assert.Equal(opponent.targetInfo!.id, FindOpponent().targetInfo!.id);

        int tickets = GetAmount(Tickets);
        StartFight();
        // One started fight costs two tickets. The amount is read after the refused attempt above,
        // so only the successful start is measured.
        Assert.Equal(tickets - 2, GetAmount(Tickets));
    }

    [Fact]
    public void Arena_fight_result_counts_only_once()
    {
        GetPvpTargetReply opponent = FindOpponent();
        int pvpId = StartFight().pvpId;
        GetPvpRewardReply won = ReportResult(pvpId, isWin: 1);
        Assert.Equal(RESULT.RESULT_SUCCESS, won.result);
        // The player starts with no cups, so the gain and the new total are both equal to the
        // number shown before the fight.
        Assert.Equal((opponent.showWinCup, opponent.showWinCup), (won.addCup, won.cup));
        Assert.Equal(opponent.showAddFood, GetReward(won, Food));

        // Reporting the same `pvpId` again must fail and leave the cups alone. Otherwise a
        // repeated request would pay the reward twice.
        Assert.Equal(RESULT.RESULT_FAIL_PARAM, ReportResult(pvpId, isWin: 1).result);
        Assert.Equal(won.cup, GetInfo().cup);
        Assert.NotEqual(opponent.targetInfo!.id, FindOpponent().targetInfo!.id);
    }

    [Fact]
    public void Defeat_in_the_first_grade_costs_no_cups_and_earns_a_third_of_the_coins()
    {
        const CURRENCY_TYPE coins = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, arenaCoins = CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY;
        GetPvpTargetReply opponent = FindOpponent();
        GetPvpRewardReply won = ReportResult(StartFight().pvpId, isWin: 1);
        // No new search is needed here: after a result has been reported, the next fight can be
        // started directly.
        GetPvpRewardReply lost = ReportResult(StartFight().pvpId, isWin: 0);
        Assert.Equal((0, won.cup, GRADESAFE.GRADE_SAFE), (lost.addCup, lost.cup, lost.gradeSafe));

        Assert.Equal((opponent.showAddFood / 2, 20), (GetReward(won, coins), GetReward(won, arenaCoins)));
        // Integer division applies to both currencies: 20 arena coins for a win become 20 / 3 = 6
        // for a defeat.
        Assert.Equal((GetReward(won, coins) / 3, 6), (GetReward(lost, coins), GetReward(lost, arenaCoins)));
        // Two entries mean that the coins and arena coins checked above are the whole reward for a
        // defeat.
        Assert.Equal(2, lost.itemList!.item.Count);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(30)]
    public void First_three_arena_opponents_are_easy_and_later_ones_are_evenly_matched(int days)
    {
        _player.Edit(game => game.SimulateProgress(days));
        for (int fight = 1; fight <= 6; fight++)
        {
            bool isEasy = fight <= 3;
            int opponent = FindOpponent().targetInfo!.id;
            // The opponent's power is taken as a percentage of the player's, so the same limits
            // work after 1 day and after 30 days of progress.
            double powerPercentage = _player.Get(game => 100 * game.World.Find(opponent)!.Power / game.Power);
            (double min, double max) = isEasy ? (35.0, 65.0) : (80.0, 110.0);
            Assert.InRange(powerPercentage, min, max);

            // Two tickets pay for exactly one fight, so the loop cannot run out. Reporting a win
            // moves on to the next opponent and makes the fight count go up.
            _player.Edit(game => game.Give(Tickets, 2));
            ReportResult(StartFight().pvpId, isWin: 1);
        }
    }

    [Fact]
    public void Soldiers_and_research_strengthen_the_arena_defense() => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        // The attackers are stored in an array before anything is weakened. Choosing them again
        // later would use the changed power and compare different opponents. They are about 10%
        // stronger than the player, so that some attacks succeed and some fail.
        SimulatedPlayer[] attackers = [.. game.World.GetPlayersNearPower(game.Power * 11 / 10).Take(200)];
        int repelledAttacks = CountRepelledAttacks();

        Dictionary<int, int> research = game.Save.City.Technologies;
        game.Save.City.Technologies = [];
        // The upper limit of one less than the first count demands a real drop. It also fails if
        // no attack was repelled in the first place, when the comparison would mean nothing.
        Assert.InRange(CountRepelledAttacks(), 0, repelledAttacks - 1);

        // Research is restored before the soldiers are removed, so that each count shows the
        // effect of one change alone.
        game.Save.City.Technologies = research;
        game.Save.Soldiers.Clear();
        Assert.InRange(CountRepelledAttacks(), 0, repelledAttacks - 1);

        // This local function reads the current state of `game` at each call, which is why the
        // same attackers can be counted again after each change.
        int CountRepelledAttacks() => attackers.Count(attacker => !ArenaDefense.IsPlayerBeatenBy(game, attacker));
    });

    [Fact]
    public void Attackers_fight_the_selected_defense_team() => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        // An attacker with a third of the player's power loses against the strong team. The same
        // attacker must win below, so only the choice of team can explain the difference.
        SimulatedPlayer attacker = game.World.GetPlayersNearPower(game.Power / 3).First();
        Assert.False(ArenaDefense.IsPlayerBeatenBy(game, attacker));

        // Defend with a new hero instead of the strong team.
        var newHero = new Hero { heroId = game.NewId(), mHeroId = game.Save.Heroes[0].mHeroId, starLevel = 1 };
        game.Save.Heroes.Add(newHero);
        // The mark is removed from all teams first, so that the weak team is the only one selected
        // for defense.
        foreach (Team team in game.Save.Teams) team.isDefend = IS_DEFEND.UNDEFENDED;
        FormationData weakTeam = FormationData.Create(game.Save.Teams[1]);
        weakTeam.UpdateHeroByIndex(0, newHero.heroId);
        // The team held by the formation data is put back into the save before it is marked, so
        // the mark lands on the object that the defense will read.
        game.Save.Teams[1] = weakTeam.Team;
        game.Save.Teams[1].isDefend = IS_DEFEND.DEFEND;
        Assert.True(ArenaDefense.IsPlayerBeatenBy(game, attacker));
    });

    /// <summary>
    /// The expected numbers show the pattern: equal cups give 25 for a win, and a difference of 400
    /// moves that by 20, to 45 or 5. The loss is four fifths of what remains up to 50, for example
    /// (50 - 5) * 4 / 5 = 36. With 50 cups a defeat costs nothing.
    /// </summary>
    [Theory]
    [InlineData(500, 500, 25, 20)]
    [InlineData(500, 900, 45, 4)]
    [InlineData(900, 500, 5, 36)]
    [InlineData(50, 50, 25, 0)]
    [InlineData(-1, 50, 0, 0)] // The player is below the first grade.
    public void Beating_a_stronger_opponent_earns_more_cups(int mine, int theirs, int win, int lose)
    {
        var config = new ConfigDataMgr();
        Assert.Equal((win, lose), ArenaCups.GetCupsAtStake(ArenaRanks.GetGrade(config, mine), mine, theirs));
    }

    /// <summary>
    /// With 470 cups, a loss of 30 would lead to 440, but the grade begins at 450, so the player
    /// stops there and is protected. A player who already has exactly 450 gets no protection and
    /// drops to 420.
    /// </summary>
    [Theory]
    [InlineData(470, 450, true)]
    [InlineData(450, 420, false)]
    [InlineData(600, 570, false)]
    public void Arena_defeat_only_demotes_players_who_have_the_minimum_cups_for_their_grade(
        int cups, int cupsAfter, bool isProtected)
    {
        ArenaDanGradingConfig grade = ArenaRanks.GetGrade(new ConfigDataMgr(), cups);
        Assert.Equal((cupsAfter, isProtected), ArenaCups.GetCupsAfterDefeat(grade, cups, lose: 30));
    }

    [Fact]
    public void Arena_defeat_costs_as_many_cups_as_shown_before_the_fight()
    {
        GetInfo();
        // Grade protection reduces the loss of cups in the first defeat, but not in the second.
        _player.Edit(game => game.Save.Arena.Cups = 458);
        // The grade begins at 450, so a player with 458 cups can lose only 8, and the number shown
        // before the fight must already include that limit.
        Assert.Equal(-8, FindOpponent().showLoseCup);
        GetPvpRewardReply firstDefeat = ReportResult(StartFight().pvpId, isWin: 0);
        Assert.Equal(-8, firstDefeat.addCup);

        // The reply to the first defeat also announces the stake of the next fight. The player now
        // has exactly 450 cups, so protection no longer applies and the loss must be greater than
        // 8.
        Assert.InRange(firstDefeat.showLoseCup, -100, -9);
        GetPvpRewardReply secondDefeat = ReportResult(StartFight().pvpId, isWin: 0);
        Assert.Equal(firstDefeat.showLoseCup, secondDefeat.addCup);
    }

    [Fact]
    public void Losing_cups_does_not_lower_the_personal_best() => _player.Edit(game =>
    {
        ArenaRules.SetArenaCups(game, 900);
        ArenaRules.SetArenaCups(game, 500);
        Assert.Equal((500, 900), (game.Save.User.cup, game.Save.User.cupHistory));
    });

    [Fact]
    public void Arena_opponents_do_not_repeat_until_all_others_have_come_up()
    {
        _player.Edit(game => game.Give(Tickets, 10));
        var opponents = new HashSet<int>();
        // `Add` returns false for an id that is already in the set, so the first repeated opponent
        // fails the test.
        for (int i = 0; i < 8; i++)
            Assert.True(opponents.Add(ChangeOpponent()), $"Opponent {i + 1} has come up before");
    }

    [Fact]
    public void Arena_opponents_change_daily_even_if_the_players_power_stays_the_same()
    {
        _player.Clock.Advance(TimeSpan.FromDays(200));
        _player.Edit(game =>
        {
            game.SimulateProgress(200);
            // The first three opponents are easy, and there are fewer of them.
            game.Save.Arena.Fights = 3;
        });
        HashSet<int> opponents = [];
        for (int day = 0; day < 3; day++)
        {
            _player.Edit(game => game.Give(Tickets, 10));
            for (int i = 0; i < 10; i++) opponents.Add(ChangeOpponent());
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }
        // Three days with ten changes each give 30 opponents at most. Up to five repeats are
        // tolerated, but a list that stayed the same from day to day would give far fewer.
        Assert.InRange(opponents.Count, 25, 30);
    }

    [Fact]
    public void Arena_opponent_stays_the_same_when_the_player_becomes_slightly_stronger()
    {
        int opponent = _player.Get(game =>
        {
            game.SimulateProgress(30);
            game.Save.Arena.Fights = 3; // The first three opponents are easy.
            // The assignment both stores the opponent as the one already found and returns its id.
            // At 85% of the player's power it is near the lower end of the evenly matched range.
            return game.Save.Arena.Found = game.World.GetPlayersNearPower(game.Power * 85 / 100).First().Id;
        });
        Assert.Equal(opponent, FindOpponent().targetInfo!.id);

        int oldPower = _player.Get(game => game.Power);
        _player.Edit(game => game.Save.Heroes.ForEach(hero => hero.level += 8));
        // The growth has to be small enough to keep the opponent suitable: 85 / 1.06 is about
        // 80.2%, still above the 80% used as the lower limit for even matches. The check fails
        // here if changed hero values break that assumption.
        Assert.InRange(_player.Get(game => game.Power), oldPower * 1.03, oldPower * 1.06);
        Assert.Equal(opponent, FindOpponent().targetInfo!.id);
    }

    [Fact]
    public void New_players_are_attacked_by_other_new_players()
    {
        StartDefending(cups: 0);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        // The report is requested once, and only the selection of ids is deferred. Going through
        // `attackers` twice therefore does not ask for a second report, which would be empty.
        IEnumerable<int> attackers = GetDefenseReport().pvpList.Select(attack => attack.UserInfo!.id);
        // `Assert.All` passes on an empty list, so this check is needed to prove that there were
        // attacks.
        Assert.NotEmpty(attackers);
        Assert.All(attackers, id =>
        {
            SimulatedPlayer attacker = _player.Get(game => game.World.Find(id)!);
            Assert.Equal((0, false), (attacker.Cups, attacker.HasQuit));
        });
    }

    [Fact]
    public void Attacks_on_the_player_are_reported_once()
    {
        StartDefending(cups: 500);
        int ore = GetAmount(Ore);
        _player.Clock.Advance(TimeSpan.FromDays(3));

        GetDefPvpLogReply report = GetDefenseReport();
        Assert.InRange(report.pvpList.Count, 4, 12);
        // The total in the report, the player's cups and the ore in the individual fights must all
        // describe the same attacks.
        Assert.Equal(500 + report.cup, GetInfo().cup);
        Assert.Equal(report.pvpList.Sum(fight => fight.addOre), GetAmount(Ore) - ore);
        // The attackers gain what the player loses, and vice versa.
        Assert.Equal(-report.cup, _player.Get(game => game.Save.World.CupsGained.Values.Sum()));
        // A second request finds nothing new to display, because the first one marked the attacks
        // as reported.
        Assert.Equal(0, GetDefenseReport().display);
    }

    [Fact]
    public void Attacks_that_the_player_has_seen_in_the_battle_log_are_not_reported()
    {
        StartDefending(cups: 500);
        _player.Clock.Advance(TimeSpan.FromDays(3));
        // Without a daily gift, only attacks could be the reason for a notification badge.
        GetInfo();
        // Reading the log is the step under test: it counts as having seen the attacks. `NotEmpty`
        // makes sure that there was something to see.
        Assert.NotEmpty(GetLog());
        GetDefPvpLogReply report = GetDefenseReport();
        Assert.Equal((0, 0), (report.display, report.isRed));
    }

    [Fact]
    public void Player_is_only_attacked_a_few_times_during_a_long_absence()
    {
        StartDefending(cups: 500);
        _player.Clock.Advance(TimeSpan.FromDays(100));
        // At the rate expected for three days, at least 4 attacks, 100 days would bring more than
        // 130. The limit of 25 shows that a long absence is capped.
        Assert.InRange(GetDefenseReport().pvpList.Count, 5, 25);
    }

    [Fact]
    public void Defenders_win_or_lose_half_as_many_cups_as_attackers()
    {
        StartDefending(cups: 500);
        _player.Clock.Advance(TimeSpan.FromDays(3));
        foreach (PvpLog fight in GetDefenseReport().pvpList)
        {
            bool won = fight.isWin == 1;
            // The two pairs tie the outcome to the costs: a successful defense gains cups and
            // loses no ore, while a defeat costs ore and gains no cups.
            Assert.Equal((won, !won), (fight.addCup > 0, fight.addOre < 0));
            // The limits are half of the largest stakes in the cup test above, rounded down: 36 /
            // 2 = 18 and 45 / 2 = 22.
            Assert.InRange(fight.addCup, -18, 22);
            // `StartDefending` gives the player a million ore, so this also shows that the loss in
            // a single attack is limited.
            Assert.InRange(fight.addOre, -1500, 0);
        }
    }

    [Fact]
    public void Attackers_take_a_share_of_the_resources_that_the_warehouse_does_not_protect()
    {
        StartDefending(cups: 500);
        _player.Edit(game =>
        {
            int protectedAmount = new City(game).ProtectedAmount;
            // Giving the difference, which can be negative, sets the amount exactly. Food ends up
            // at the protected amount and ore at 2000 above it.
            game.Give(Food, protectedAmount - game.Amount(Food));
            game.Give(Ore, protectedAmount + 2000 - game.Amount(Ore));
        });
        _player.Clock.Advance(TimeSpan.FromDays(3));
        PvpLog firstDefeat = GetDefenseReport().pvpList.First(fight => fight.isWin == 0);
        // Only the 2000 unprotected ore is at risk, and the attacker takes 5% of it, which is 100.
        // The first defeat is used because later ones start from a smaller amount.
        Assert.Equal((0, -100), (firstDefeat.addFood, firstDefeat.addOre));
        // Without this check, a protected amount of zero would make the missing food loss
        // meaningless.
        Assert.True(GetAmount(Food) > 0);
    }

    [Fact]
    public void Player_can_take_revenge_on_a_victorious_attacker()
    {
        StartDefending(cups: 500);
        _player.Clock.Advance(TimeSpan.FromDays(3));
        PvpLog lost = GetDefenseReport().pvpList.First(fight => fight.isShowRevenge == 1);
        Assert.Equal(0, lost.isWin);
        Assert.True(lost.addCup < 0);

        GetPvpRevengeReply revenge = _player.Send(new() { getPvpRevenge = new() { pvpId = lost.pvpId } }).getPvpRevengeReply!;
        Assert.Equal((RESULT.RESULT_SUCCESS, lost.UserInfo!.id), (revenge.result, revenge.targetInfo?.id));
        // The revenge request has already chosen the opponent, so the fight starts without a
        // search. Its result goes through a separate request from normal arena fights.
        _player.Send(new() { getPvpRevengeReward = new() { pvpId = StartFight().pvpId, isWin = 1 } });

        List<PvpLog> log = GetLog();
        // Revenge can be taken once, so the old entry no longer offers it. The new fight is the
        // last entry in the log, marked as an attack by the player.
        Assert.Equal(0, log.Find(fight => fight.pvpId == lost.pvpId)!.isShowRevenge);
        Assert.Equal((1, 1), (log[^1].isRevenge, log[^1].isAttack));
    }

    [Fact]
    public void Long_battle_log_keeps_the_newest_fights() => _player.Edit(game =>
    {
        for (int fight = 1; fight <= 150; fight++) ArenaRules.AddToArenaLog(game, new PvpLog { createtime = fight });
        // The second argument of `Range` is a count, so the expected times are 101 to 150. Only
        // the end of the log is compared, which leaves open how many older fights are kept.
        Assert.Equal(Enumerable.Range(101, 50), game.Save.Arena.Log.TakeLast(50).Select(fight => fight.createtime));
    });

    [Fact]
    public void Attack_notices_match_the_results_in_the_battle_log()
    {
        GetInfo();
        _player.Edit(game =>
        {
            game.SimulateProgress(30);
            game.Save.Arena.Log.Clear();
        });
        _player.Clock.Advance(TimeSpan.FromDays(3));
        // The first pass only collects the times of the attacks. The second pass then stops just
        // after each of them, to catch the notice that belongs to it.
        int[] times = [.. GetLog().Select(fight => fight.createtime)];
        Assert.InRange(times.Length, 4, 12);

        // Set the clock back: the same attacks happen again at the same times.
        _player.Clock.Advance(TimeSpan.FromDays(-3));
        GetLog();
        // The log is emptied again, so that the last entry in the loop comes from the replay and
        // not from the first pass.
        _player.Edit(game => game.Save.Arena.Log.Clear());
        foreach (int time in times)
        {
            // The clock moves to five seconds after the attack, so it has just happened when the
            // next request is sent. Any request can carry the notice, so an unrelated one is used.
            _player.Clock.Advance(TimeSpan.FromSeconds(time + 5 - _player.Get(game => game.Now)));
            SystemNoticeReply notice = _player.Send(new() { getVigorPoint = new() }).SystemNoticeReply!;
            PvpLog fight = GetLog()[^1];
            bool won = fight.isWin == 1;
            Assert.Equal(fight.UserInfo!.name, notice.noticeInfo);
            Assert.Equal(won ? "ArenaDefenceHeld" : "ArenaDefenceLost", notice.noticeTextId);
            Assert.Equal(won, fight.addCup > 0);
        }
    }

    [Fact]
    public void Setting_the_clock_back_does_not_stop_arena_attacks()
    {
        GetInfo();
        _player.Clock.Advance(TimeSpan.FromDays(100));
        GetDefenseReport();
        _player.Clock.Advance(TimeSpan.FromDays(-100));
        // Returning to the earlier date must not produce attacks by itself. After that, three more
        // days must bring new ones, although the last report was made at a much later time.
        Assert.Empty(GetDefenseReport().pvpList);
        _player.Clock.Advance(TimeSpan.FromDays(3));
        Assert.NotEmpty(GetDefenseReport().pvpList);
    }

    [Fact]
    public void Arena_fights_are_unavailable_during_the_first_hour_of_a_season()
    {
        int season = GetInfo().seasonId;
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        AdvanceToSettlement();
        GetPvpInfoReply settling = GetInfo();
        Assert.Equal((season + 1, 1), (settling.seasonId, settling.seasonSettlementStatus));
        Assert.Equal(RESULT.PVP_FAIL_SEASON_NOSTART, FindOpponent().result);
        Assert.Equal(RESULT.PVP_FAIL_SEASON_NOSTART, StartFight().result);
        // The new season already has its number, but the old one is still being settled: no mail
        // has been sent, and its ranking shows the player's current cups.
        Assert.Empty(GetSeasonMails());
        Assert.Equal(settling.cup, GetRanking().myRank!.cupPoint);

        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(RESULT.RESULT_SUCCESS, FindOpponent().result);
        Assert.Equal(season, GetRanking().seasonId);
        // After the first hour the old season's ranking uses the cups stored at its end, so later
        // fights cannot change it.
        Assert.Equal(_player.Get(game => game.Save.Arena.LastCups), GetRanking().myRank!.cupPoint);
        // The cups carry over into the next season.
        Assert.Equal(settling.cup, GetInfo().cup);

        GetWorldRankReply GetRanking() => _player.Send(new() { getWorldRank = new() { SeasonId = season } }).getWorldRankReply!;
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(2, 1)]
    [InlineData(3, 2)]
    [InlineData(50, 4)]
    public void Season_rewards_for_grade_and_rank_are_mailed_once(int rank, int rewardIndex)
    {
        const int heroToken = 1003;
        int end = ArenaSeason.At(_player.Get(game => game.Now)).End;
        GetInfo();
        AdvanceToSettlement();
        // This request applies the attacks of the past days before the cups are overwritten.
        // Otherwise they would still change the number that decides the rank.
        GetInfo();
        // Having the same cups as the player at a rank is enough to take that rank. The world is
        // taken at the season's end, since other players' cups change with time.
        _player.Edit(game => game.Save.Arena.Cups = game.GetWorldAt(end).Players[rank - 1].Cups);
        _player.Clock.Advance(TimeSpan.FromHours(1));

        // The first request after the settlement sends the mail. The second one must not send it again.
        GetInfo();
        GetInfo();

        Letter mail = Assert.Single(GetSeasonMails());
        var config = new ConfigDataMgr();
        ArenaDanGradingConfig grade = ArenaRanks.GetGrade(config, _player.Get(game => game.Save.Arena.LastCups));
        Assert.Equal("season-end", mail.Kind);
        Assert.Equal([GameSession.MarkAsTextKey(grade.Name), $"{rank}"], mail.With);

        string rankReward = config.GetArenaRankingBands()[rewardIndex].Award;
        Assert.Contains(mail.Items, item => item.configId == heroToken);
        // The mail must hold the grade reward followed by the rank reward, and nothing else.
        Assert.Equal(
            ServerGame.FormatItems([.. CityUtil.GetIntInt(grade.Award), .. CityUtil.GetIntInt(rankReward)]),
            ServerGame.FormatItems(mail.Items.Select(item => new IntInt(item.configId, item.count))));
    }

    [Fact]
    public void Last_seasons_rank_does_not_change_when_the_player_becomes_stronger()
    {
        _player.Edit(game => game.SimulateProgress(60));
        int season = GetInfo().seasonId;
        AdvanceToSettlement();
        GetInfo();
        // The player is just ahead of everybody else.
        int end = new ArenaSeason(season).End;
        _player.Edit(game => game.Save.Arena.Cups = game.GetWorldAt(end).Players[0].Cups + 1);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(1, GetLastRank());

        // The named characters keep pace with the player.
        _player.Edit(game => game.Save.World.TopPower = 2 * game.Power);
        Assert.Equal(1, GetLastRank());

        int GetLastRank() =>
            _player.Send(new() { getWorldRank = new() { SeasonId = season } }).getWorldRankReply!.myRank!.rank;
    }

    [Fact]
    public void Player_profiles_show_the_same_rank_as_the_arena_ranking()
    {
        // This puts the player at about rank 21, well within the 100 rows of the ranking.
        _player.Edit(game => game.Save.Arena.Cups = game.World.Players[20].Cups);
        List<RankList> ranks = _player.Send(new() { getWorldRank = new() }).getWorldRankReply!.rankList;
        Assert.Equal(100, ranks.Count);
        Assert.Equal(ranks.Select(row => row.rank), ranks.Select(row => GetRankInProfile(row.userId)));

        SimulatedPlayer newPlayer = _player.Get(game => game.World.Players[^1]);
        // The last player in the world list is not ranked, which profiles show as 0.
        Assert.Equal(0, GetRankInProfile(newPlayer.Id));

        int GetRankInProfile(int userId) =>
            _player.Send(new() { getPlayerInfo = new() { userId = userId } }).getPlayerInfoReply!.rank;
    }

    [Fact]
    public void Attacks_before_the_end_of_a_season_count_even_if_the_player_was_away()
    {
        int season = GetInfo().seasonId;
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        // Six days are 1.5 days more than the 4.5 that remain in the season, so the single request
        // below has to handle attacks on both sides of its end.
        _player.Clock.Advance(TimeSpan.FromDays(6));
        int currentCups = GetInfo().cup;

        int end = new ArenaSeason(season).End;
        int lastCups = _player.Get(game => game.Save.Arena.LastCups);
        List<PvpLog> log = GetLog();
        Assert.Contains(log, fight => fight.createtime > end);
        int changeBeforeEnd = log.Where(fight => fight.createtime < end).Sum(fight => fight.addCup);
        Assert.NotEqual(0, changeBeforeEnd);
        // Only the attacks before the end count towards the old season. The checks around this
        // line make sure that there were some on both sides and that they made a difference.
        Assert.Equal(2000 + changeBeforeEnd, lastCups);
        Assert.NotEqual(currentCups, lastCups);
    }

    /// <summary>
    /// Seasons end after 4.5 and 11.5 days and the next one after 18.5, so 17 days bring two
    /// rewards. In 170 days 24 seasons end, but only the last four are rewarded.
    /// </summary>
    [Theory]
    [InlineData(17, 2)]
    [InlineData(170, 4)]
    public void Last_seasons_that_ended_while_the_player_was_away_are_rewarded(int days, int rewards)
    {
        GetInfo();
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        _player.Clock.Advance(TimeSpan.FromDays(days));
        int season = GetInfo().seasonId;

        Letter[] mails = GetSeasonMails();
        Assert.Equal(rewards, mails.Length);
        GetWorldRankReply lastSeason =
            _player.Send(new() { getWorldRank = new() { SeasonId = season - 1 } }).getWorldRankReply!;
        // The newest mail comes last, and its second text value is the rank, which must agree with
        // the ranking of the season that has just ended.
        Assert.Equal($"{lastSeason.myRank!.rank}", mails[^1].With[1]);
    }

    [Fact]
    public void Player_returning_after_a_year_gets_a_realistic_season_rank()
    {
        GetInfo();
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        _player.Clock.Advance(TimeSpan.FromDays(365));
        int season = GetInfo().seasonId;
        Assert.InRange(_player.Get(game => game.Save.Arena.BestRank), 2, 5000);
        Assert.Equal(season, _player.Get(game => game.Save.Arena.Season));
    }

    [Fact]
    public void Homeland_ranking_is_sorted_by_cups_and_shows_changes_since_yesterday()
    {
        SimulateRisingPlayer();
        GetLocalRankReply ranking = _player.Send(new() { getLocalRank = new() }).getLocalRankReply!;
        RankList player = ranking.myRank!;
        Assert.Equal(player.userId, ranking.rankList[player.rank - 1].userId);
        // A positive change means that the player has climbed. Adding it to today's rank gives
        // yesterday's: rank 30 with a change of 20 was rank 50.
        Assert.InRange(player.rankChange, 20, 500);

        int[] cups = [.. ranking.rankList.Select(row => row.cupPoint)];
        Assert.Equal(cups.OrderDescending(), cups);
        Assert.True(cups[^1] > 0);
        CheckYesterdaysRanks(ranking.rankList.Select(row => row.rank + row.rankChange));
    }

    [Fact]
    public void Alliance_ranking_contains_the_players_alliance_and_changes_since_yesterday()
    {
        SimulateRisingPlayer();
        GetAllianceRankReply ranking = _player.Send(new() { getAllianceRank = new() }).getAllianceRankReply!;
        AllianceRankList own = ranking.myAllianceRank!;
        Assert.Equal(100, ranking.rankList.Count);
        // `Single` also fails if the player's alliance is listed twice, for example once as a
        // simulated alliance and once as the player's own.
        AllianceRankList listed = Assert.Single(ranking.rankList, row => row.allianceId == own.allianceId);
        Assert.Equal((own.rank, own.cupPoint), (listed.rank, listed.cupPoint));
        SimulatedPlayer leader = _player.Get(game => game.World.FindAlliance(own.allianceId)!.Leader);
        Assert.Equal((leader.Name, leader.Flag), (own.playerName, own.flagId));
        CheckYesterdaysRanks(ranking.rankList.Select(row => row.rank + row.rankChange));
    }

    [Fact]
    public void Beaten_opponent_loses_cups_immediately()
    {
        SimulateRisingPlayer();
        GetPvpTargetReply opponent = FindOpponent();
        GetPvpRewardReply won = ReportResult(StartFight().pvpId, isWin: 1);
        // The opponent loses exactly what the player gains, and the world shows it without any
        // time passing.
        Assert.Equal(opponent.targetCup - won.addCup, _player.Get(game => game.World.Find(opponent.targetInfo!.id)!.Cups));
        Assert.Equal(won.rank, _player.Get(game => game.World.GetRankForCups(won.cup)));
    }

    /// <summary>
    /// The `!` in these helpers does not check anything: if the server answers with a different
    /// reply, the test fails with a null reference when it reads the result.
    /// </summary>
    private GetPvpInfoReply GetInfo() => _player.Send(new() { getPvpInfo = new() }).getPvpInfoReply!;
    private GetPvpTargetReply FindOpponent() => _player.Send(new() { getPvpTarget = new() }).getPvpTargetReply!;
    private int ChangeOpponent() => _player.Send(new() { getPvpTarget = new() { type = 2 } }).getPvpTargetReply!.targetInfo!.id;
    private GetPvpReply StartFight() => _player.Send(new() { getPvp = new() }).getPvpReply!;
    private List<PvpLog> GetLog() => _player.Send(new() { getPvpLog = new() }).getPvpLogReply!.pvpList;
    private GetDefPvpLogReply GetDefenseReport() => _player.Send(new() { getDefPvpLog = new() }).getDefPvpLogReply!;
    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    private GetPvpRewardReply ReportResult(int pvpId, int isWin) =>
        _player.Send(new() { getPvpReward = new() { pvpId = pvpId, isWin = isWin } }).getPvpRewardReply!;

    /// <summary>
    /// `Single` throws if the currency is missing or listed twice, so reading a reward also checks
    /// that it has exactly one entry.
    /// </summary>
    private static int GetReward(GetPvpRewardReply fight, CURRENCY_TYPE currency) =>
        fight.itemList!.item.Single(gain => gain.configId == (int)currency).count;

    /// <summary>Visits the arena, because players are only attacked after that, and gives the player ore to lose.</summary>
    private void StartDefending(int cups)
    {
        GetInfo();
        _player.Edit(game =>
        {
            game.Save.Arena.Cups = cups;
            game.Give(Ore, 1_000_000);
        });
    }

    /// <summary>Advances the time from Wednesday to ten minutes after the end of the season.</summary>
    private void AdvanceToSettlement() => _player.Clock.Advance(TimeSpan.FromDays(4.5) + TimeSpan.FromMinutes(10));

    private Letter[] GetSeasonMails() =>
        _player.Get<Letter[]>(game => [.. game.Save.Letters.Where(mail => mail.Kind.StartsWith("season-end"))]);

    /// <summary>Simulates a month of progress, and gives the player a thousand cups more than yesterday.</summary>
    private void SimulateRisingPlayer() => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        game.Save.Arena.Cups += 1000;
        // The log entry must match the added cups, because it dates the gain to today. The
        // comparison with yesterday depends on knowing when the cups were won.
        game.Save.Arena.Log.Add(new PvpLog { addCup = 1000, createtime = game.Now });
    });

    private static void CheckYesterdaysRanks(IEnumerable<int> ranks)
    {
        int[] all = [.. ranks];
        Assert.All(all, rank => Assert.True(rank > 0));
        // Two players cannot have shared a rank yesterday, so a duplicate means that a rank change
        // was calculated from inconsistent lists.
        Assert.Equal(all.Length, all.Distinct().Count());
    }
}
