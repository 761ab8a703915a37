using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class ArenaRulesTests : IDisposable
{
    private const int Week = 604800;

    private readonly ServerGame _player = new();

    public ArenaRulesTests()
    {
        // A Wednesday, in the middle of a season.
        int now = _player.Clock.Now;
        _player.Clock.Advance(TimeSpan.FromSeconds(Week - (now - 4 * 86400 + 28800) % Week + 2.5 * 86400));
        _player.Edit(game => game.Save.World.Seed = 7);
    }

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Fight_costs_tickets_and_its_result_counts_only_once()
    {
        Assert.Equal(1, GetInfo().grade);
        Assert.Equal(RESULT.PVP_FAIL_NO_FIND_USER, StartFight().result);
        GetPvpTargetReply opponent = FindOpponent();
        Assert.Equal(5, opponent.targetDefHeroList.Count);
        Assert.Equal(opponent.targetInfo!.id, FindOpponent().targetInfo!.id);
        int tickets = GetTickets(), pvpId = StartFight().pvpId;
        Assert.Equal(tickets - 2, GetTickets());

        GetPvpRewardReply won = ReportResult(pvpId, isWin: 1);
        Assert.Equal((RESULT.RESULT_SUCCESS, opponent.showWinCup, opponent.showWinCup), (won.result, won.addCup, won.cup));
        Assert.Contains(won.itemList!.item, gain => gain.configId == 5 && gain.count == opponent.showAddFood);
        Assert.Equal(RESULT.RESULT_FAIL_PARAM, ReportResult(pvpId, isWin: 1).result);
        Assert.Equal(won.cup, GetInfo().cup);

        // Defeats in the first grade don't cost any cups.
        GetPvpRewardReply lost = ReportResult(StartFight().pvpId, isWin: 0);
        Assert.Equal((0, won.cup, GRADESAFE.GRADE_SAFE), (lost.addCup, lost.cup, lost.gradeSafe));
        // A defeat earns a third of the coins, and no food or ore.
        const int coins = (int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, arenaCoins = (int)CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY;
        Assert.Equal((20, opponent.showAddFood / 2), (GetAmount(won, arenaCoins), GetAmount(won, coins)));
        Assert.Equal(
            [(coins, GetAmount(won, coins) / 3), (arenaCoins, 6)],
            lost.itemList!.item.Select(gain => (gain.configId, gain.count)));
        Assert.NotEqual(opponent.targetInfo.id, FindOpponent().targetInfo!.id);

        static int GetAmount(GetPvpRewardReply fight, int id) => fight.itemList!.item.Single(gain => gain.configId == id).count;
    }

    [Theory]
    [InlineData(1)]
    [InlineData(30)]
    public void First_three_opponents_are_easy_and_later_ones_evenly_matched(int days)
    {
        _player.Edit(game => game.SimulateProgress(days));
        for (int fight = 0; fight < 6; fight++)
        {
            int opponent = FindOpponent().targetInfo!.id;
            double strength = _player.Get(game => 100 * game.World.Find(opponent)!.Power / game.Power);
            Assert.InRange(strength, fight < 3 ? 35 : 80, fight < 3 ? 65 : 110);
            _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, 2));
            ReportResult(StartFight().pvpId, isWin: 1);
        }
    }

    [Fact]
    public void Soldiers_and_research_strengthen_the_defense() => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        SimulatedPlayer[] attackers = [.. game.World.GetPlayersNearPower(game.Power * 11 / 10).Take(20)];
        int held = CountRepelledAttacks();
        Dictionary<int, int> research = game.Save.City.Technologies;
        game.Save.City.Technologies = [];
        Assert.InRange(CountRepelledAttacks(), 0, held - 1);
        game.Save.City.Technologies = research;
        game.Save.Soldiers.Clear();
        Assert.InRange(CountRepelledAttacks(), 0, held - 1);

        int CountRepelledAttacks() => attackers.Count(attacker => !ArenaDefense.IsBeatenBy(game, attacker));
    });

    [Fact]
    public void Attackers_fight_the_selected_defense_team() => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        SimulatedPlayer attacker = game.World.GetPlayersNearPower(game.Power / 3).First();
        Assert.False(ArenaDefense.IsBeatenBy(game, attacker));
        // Defend with a new hero instead of the strong team.
        var recruit = new Hero { heroId = game.NewId(), mHeroId = game.Save.Heroes[0].mHeroId, starLevel = 1 };
        game.Save.Heroes.Add(recruit);
        foreach (Team team in game.Save.Teams) team.isDefend = IS_DEFEND.UNDEFENDED;
        FormationData gate = FormationData.Create(game.Save.Teams[1]);
        gate.UpdateHeroByIndex(0, recruit.heroId);
        game.Save.Teams[1] = gate.Team;
        game.Save.Teams[1].isDefend = IS_DEFEND.DEFEND;
        Assert.True(ArenaDefense.IsBeatenBy(game, attacker));
    });

    [Theory]
    [InlineData(500, 500, 25, 20)]
    [InlineData(500, 900, 45, 4)]
    [InlineData(900, 500, 5, 36)]
    [InlineData(50, 50, 25, 0)]
    [InlineData(-1, 50, 0, 0)] // below the first grade
    public void Beating_a_stronger_opponent_earns_more_cups(int mine, int theirs, int win, int lose)
    {
        var config = new ConfigDataMgr();
        Assert.Equal((win, lose), ArenaCups.AtStake(ArenaRanks.Grade(config, mine), mine, theirs));
    }

    [Theory]
    [InlineData(470, 450, true)]
    [InlineData(450, 420, false)]
    [InlineData(600, 570, false)]
    public void Players_lose_a_grade_only_if_they_are_at_its_minimum(int cups, int after, bool isProtected) => Assert.Equal(
        (after, isProtected), ArenaCups.AfterDefeat(ArenaRanks.Grade(new ConfigDataMgr(), cups), cups, lose: 30));

    [Fact]
    public void Defeats_cost_as_many_cups_as_shown_beforehand()
    {
        GetInfo();
        // Grade protection only limits the first defeat.
        _player.Edit(game => game.Save.Arena.Cups = 458);
        int first = FindOpponent().showLoseCup;
        GetPvpRewardReply lost = ReportResult(StartFight().pvpId, isWin: 0);
        Assert.Equal((-8, -8), (first, lost.addCup));
        Assert.InRange(lost.showLoseCup, -100, -9);
        Assert.Equal(lost.showLoseCup, ReportResult(StartFight().pvpId, isWin: 0).addCup);
        // Losing cups doesn't lower the player's personal best.
        _player.Edit(game =>
        {
            foreach (int cups in (int[])[900, 500]) ArenaRules.SetCups(game, cups);
            Assert.Equal((500, 900), (game.Save.User.cup, game.Save.User.cupHistory));
        });
    }

    [Fact]
    public void Changing_the_opponent_goes_through_all_others_before_repeating()
    {
        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, 10));
        int[] met = [.. Enumerable.Range(0, 8).Select(_ =>
            _player.Send(new() { getPvpTarget = new() { type = 2 } }).getPvpTargetReply!.targetInfo!.id)];
        Assert.Equal(met.Length, met.Distinct().Count());
    }

    [Fact]
    public void Attacks_on_the_player_are_reported_once_and_can_be_avenged()
    {
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE;
        GetInfo();
        _player.Edit(game =>
        {
            game.Save.Arena.Cups = 500;
            game.Pay(food, Math.Max(game.Amount(food) - new City(game).ProtectedAmount, 0));
            game.Give(ore, 1_000_000);
        });
        int before = _player.Get(game => game.Amount(ore));
        _player.Clock.Advance(TimeSpan.FromDays(3));
        GetDefPvpLogReply report = _player.Send(new() { getDefPvpLog = new() }).getDefPvpLogReply!;
        Assert.InRange(report.pvpList.Count, 4, 12);
        Assert.Equal(500 + report.cup, GetInfo().cup);
        Assert.Equal(report.pvpList.Sum(fight => fight.addOre), _player.Get(game => game.Amount(ore)) - before);
        Assert.All(report.pvpList, fight =>
            Assert.Equal((fight.isWin == 0, fight.isWin == 1), (fight.addOre < 0, fight.addCup > 0)));
        // Defenders have half as much at stake as attackers.
        Assert.All(report.pvpList, fight => Assert.Equal(
            (Math.Clamp(fight.addCup, -18, 22), Math.Max(fight.addOre, -1500)), (fight.addCup, fight.addOre)));
        // The attackers gain what the player loses, and vice versa.
        Assert.Equal(-report.cup, _player.Get(game => game.Save.World.CupsGained.Values.Sum()));
        Assert.Equal(0, _player.Send(new() { getDefPvpLog = new() }).getDefPvpLogReply!.display);

        PvpLog lost = report.pvpList.First(fight => fight.isShowRevenge == 1);
        Assert.True(lost.addCup < 0 && lost.isWin == 0);
        // The warehouse protects all of the player's food.
        Assert.Equal((0, true), (lost.addFood, _player.Get(game => game.Amount(food)) > 0));
        GetPvpRevengeReply revenge = _player.Send(new() { getPvpRevenge = new() { pvpId = lost.pvpId } }).getPvpRevengeReply!;
        Assert.Equal((RESULT.RESULT_SUCCESS, lost.UserInfo!.id), (revenge.result, revenge.targetInfo?.id));
        int pvpId = StartFight().pvpId;
        _player.Send(new() { getPvpRevengeReward = new() { pvpId = pvpId, isWin = 1 } });
        List<PvpLog> log = _player.Send(new() { getPvpLog = new() }).getPvpLogReply!.pvpList;
        Assert.Equal(0, log.Find(fight => fight.pvpId == lost.pvpId)!.isShowRevenge);
        Assert.Equal((1, 1), (log[^1].isRevenge, log[^1].isAttack));

        // Attackers take 5% of the unprotected ore.
        _player.Edit(game => game.Give(ore, new City(game).ProtectedAmount + 2000 - game.Amount(ore)));
        _player.Clock.Advance(TimeSpan.FromDays(1));
        report = _player.Send(new() { getDefPvpLog = new() }).getDefPvpLogReply!;
        Assert.Equal(-100, report.pvpList.First(fight => fight.isWin == 0).addOre);
    }

    [Fact]
    public void Long_battle_log_keeps_the_newest_fights() => _player.Edit(game =>
    {
        for (int fight = 1; fight <= 150; fight++) ArenaRules.AddToLog(game, new PvpLog { createtime = fight });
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
        int[] times = [.. GetLog().Select(fight => fight.createtime)];
        Assert.InRange(times.Length, 4, 12);
        // Set the clock back: the same attacks happen again at the same times.
        _player.Clock.Advance(TimeSpan.FromDays(-3));
        GetLog();
        _player.Edit(game => game.Save.Arena.Log.Clear());
        foreach (int time in times)
        {
            _player.Clock.Advance(TimeSpan.FromSeconds(time + 5 - _player.Get(game => game.Now)));
            SystemNoticeReply notice = _player.Send(new() { getVigorPoint = new() }).SystemNoticeReply!;
            PvpLog fight = GetLog()[^1];
            Assert.Equal(
                (fight.UserInfo!.name, fight.isWin == 1 ? "ArenaDefenceHeld" : "ArenaDefenceLost"),
                (notice.noticeInfo, notice.noticeTextId));
            Assert.Equal(fight.isWin == 1, fight.addCup > 0);
        }

        List<PvpLog> GetLog() => _player.Send(new() { getPvpLog = new() }).getPvpLogReply!.pvpList;
    }

    [Fact]
    public void Setting_the_clock_back_does_not_stop_attacks()
    {
        GetInfo();
        _player.Clock.Advance(TimeSpan.FromDays(100));
        _player.Send(new() { getDefPvpLog = new() });
        _player.Clock.Advance(TimeSpan.FromDays(-100));
        Assert.Empty(_player.Send(new() { getDefPvpLog = new() }).getDefPvpLogReply!.pvpList);
        _player.Clock.Advance(TimeSpan.FromDays(3));
        Assert.NotEmpty(_player.Send(new() { getDefPvpLog = new() }).getDefPvpLogReply!.pvpList);
    }

    [Fact]
    public void Season_rewards_are_mailed_once_after_an_hour_of_settlement()
    {
        int season = GetInfo().seasonId;
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        _player.Clock.Advance(TimeSpan.FromDays(4.5) + TimeSpan.FromMinutes(10));
        GetPvpInfoReply settling = GetInfo();
        Assert.Equal((season + 1, 1), (settling.seasonId, settling.seasonSettlementStatus));
        Assert.Equal((RESULT.PVP_FAIL_SEASON_NOSTART, RESULT.PVP_FAIL_SEASON_NOSTART), (FindOpponent().result, StartFight().result));
        Assert.Equal(0, _player.Get(game => game.Save.Letters.Count(letter => letter.Kind.StartsWith("season-end"))));
        Assert.Equal(settling.cup, GetRanking().myRank!.cupPoint);

        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(RESULT.RESULT_SUCCESS, FindOpponent().result);
        _player.Edit(game =>
        {
            Letter letter = Assert.Single(game.Save.Letters, letter => letter.Kind.StartsWith("season-end"));
            Assert.Equal("season-end", letter.Kind);
            Assert.Contains(letter.Items, item => item.configId == 1003);
            ArenaDanGradingConfig grade = ArenaRanks.Grade(game.Config, game.Save.Arena.LastCups);
            Assert.Equal(GameSession.MarkAsTextKey(grade.Name), letter.With[0]);
            int rank = int.Parse(letter.With[1]);
            Assert.Equal(
                ServerGame.FormatItems(CityUtil.GetIntInt(grade.Award).Concat(
                    CityUtil.GetIntInt(game.Config.GetArenaRankingBand(rank)!.Award))),
                ServerGame.FormatItems(letter.Items.Select(item => new IntInt(item.configId, item.count))));
        });
        Assert.Equal(season, GetRanking().seasonId);
        Assert.Equal(_player.Get(game => game.Save.Arena.LastCups), GetRanking().myRank!.cupPoint);
        // The cups carry over into the next season.
        Assert.Equal(settling.cup, GetInfo().cup);

        GetWorldRankReply GetRanking() => _player.Send(new() { getWorldRank = new() { SeasonId = season } }).getWorldRankReply!;
    }

    [Fact]
    public void Player_info_has_the_same_rank_as_the_ranking()
    {
        _player.Edit(game => game.Save.Arena.Cups = game.World.Players[20].Cups);
        List<RankList> ranks = _player.Send(new() { getWorldRank = new() }).getWorldRankReply!.rankList;
        Assert.Equal(ranks.Select(row => row.rank), ranks.Select(row =>
            _player.Send(new() { getPlayerInfo = new() { userId = row.userId } }).getPlayerInfoReply!.rank));
    }

    [Fact]
    public void Attacks_before_the_end_of_a_season_count_even_if_the_player_was_away()
    {
        int season = GetInfo().seasonId;
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        _player.Clock.Advance(TimeSpan.FromDays(6));
        int now = GetInfo().cup;
        _player.Edit(game =>
        {
            int end = new ArenaSeason(season).End;
            Assert.Contains(game.Save.Arena.Log, fight => fight.createtime > end);
            int before = game.Save.Arena.Log.Where(fight => fight.createtime < end).Sum(fight => fight.addCup);
            Assert.NotEqual(0, before);
            Assert.Equal(2000 + before, game.Save.Arena.LastCups);
            Assert.NotEqual(now, game.Save.Arena.LastCups);
        });
    }

    [Fact]
    public void Player_returning_after_a_year_gets_a_realistic_rank_for_the_season()
    {
        GetInfo();
        _player.Edit(game => game.Save.Arena.Cups = 2000);
        _player.Clock.Advance(TimeSpan.FromDays(365));
        int season = GetInfo().seasonId;
        Assert.InRange(_player.Get(game => game.Save.Arena.BestRank), 2, 5000);
        Assert.Equal(season, _player.Get(game => game.Save.Arena.Season));
    }

    [Fact]
    public void Rankings_are_sorted_by_cups_and_show_changes_since_yesterday()
    {
        _player.Edit(game =>
        {
            game.SimulateProgress(30);
            game.Save.Arena.Cups += 1000;
            game.Save.Arena.Log.Add(new PvpLog { addCup = 1000, createtime = game.Now });
        });
        GetLocalRankReply homeland = _player.Send(new() { getLocalRank = new() }).getLocalRankReply!;
        RankList me = homeland.myRank!;
        Assert.Equal(me.userId, homeland.rankList[me.rank - 1].userId);
        Assert.InRange(me.rankChange, 20, 500);
        int[] cups = [.. homeland.rankList.Select(row => row.cupPoint)];
        Assert.Equal(cups.OrderDescending(), cups);
        Assert.True(cups[^1] > 0);
        int[] yesterday = [.. homeland.rankList.Select(row => row.rank + row.rankChange)];
        Assert.Equal(yesterday.Length, yesterday.Distinct().Count(rank => rank > 0));

        GetAllianceRankReply alliances = _player.Send(new() { getAllianceRank = new() }).getAllianceRankReply!;
        AllianceRankList own = alliances.myAllianceRank!;
        yesterday = [.. alliances.rankList.Select(row => row.rank + row.rankChange)];
        Assert.Equal(yesterday.Length, yesterday.Distinct().Count(rank => rank > 0));
        Assert.Equal((own.rank, own.cupPoint), alliances.rankList.Where(row => row.allianceId == own.allianceId)
            .Select(row => (row.rank, row.cupPoint)).Single());

        // Beaten opponents lose their cups immediately.
        GetPvpTargetReply beaten = FindOpponent();
        GetPvpRewardReply won = ReportResult(StartFight().pvpId, isWin: 1);
        Assert.Equal(beaten.targetCup - won.addCup, _player.Get(game => game.World.Find(beaten.targetInfo!.id)!.Cups));
        Assert.Equal(won.rank, _player.Get(game => game.World.RankOf(won.cup)));
    }

    private GetPvpInfoReply GetInfo() => _player.Send(new() { getPvpInfo = new() }).getPvpInfoReply!;
    private GetPvpTargetReply FindOpponent() => _player.Send(new() { getPvpTarget = new() }).getPvpTargetReply!;
    private GetPvpReply StartFight() => _player.Send(new() { getPvp = new() }).getPvpReply!;
    private int GetTickets() => _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET));

    private GetPvpRewardReply ReportResult(int pvpId, int isWin) =>
        _player.Send(new() { getPvpReward = new() { pvpId = pvpId, isWin = isWin } }).getPvpRewardReply!;
}
