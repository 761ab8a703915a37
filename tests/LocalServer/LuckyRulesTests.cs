/*
 * Checks the rules of the lucky draw: card guarantees, prices, links, the changing weekly pool and
 * the free draw. Most tests send a client message to the player's ServerGame and compare the reply
 * with the tables of ConfigDataMgr, while a few look only at the tables or call the drawing code
 * directly. Inside a test the saved game carries state from one message to the next, such as the
 * countdown to a special card or the time of the last free draw. The tests therefore depend on the
 * order of their calls, and they move the player's clock instead of waiting.
 */
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class LuckyRulesTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so diamonds, draws and clock
    /// changes of one test don't reach another.
    /// </summary>
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Every_tenth_lucky_draw_gives_a_special_card()
    {
        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 100_000));
        var config = new ConfigDataMgr();
        LuckyDrawConfig pool = config.LuckyDrawConfigs.Value![LuckyPool.Soldiers]!.Values.First();
        // SpecialOutput is the ID of an output table, written as text. Each row's ItemNumber is
        // parsed into triples, and the first key of the first triple is the item that the row
        // gives.
        int[] specialCards =
        [
            .. config.GetCommonItemOutputListByID(int.Parse(pool.SpecialOutput)).Values
                .Select(row => CityUtil.GetIntIntInt(row.ItemNumber)[0].m_Key1),
        ];
        for (int draw = 1; draw <= 20; draw++)
        {
            var request = new Client.LuckyDraw { type = LuckyPool.Soldiers, num = 1 };
            LuckyDrawReply reply = _player.Send(new() { luckyDraw = request }).luckyDrawReply!;
            // The reply counts down to the next special card: 9 after the first draw, 1 after the
            // ninth, and 10 again after the tenth, because 10 - 10 % 10 is 10.
            Assert.Equal(10 - draw % 10, reply.luckyDraw!.num);
            // Single also fails if one draw gives more than one item. The other draws aren't
            // checked for special cards.
            if (draw % 10 == 0) Assert.Contains(reply.itemList.Single().configId, specialCards);
        }
    }

    [Fact]
    public void Drawing_a_soldier_costs_about_as_much_as_training_one_instantly()
    {
        var config = new ConfigDataMgr();
        LuckyDrawConfig pool = config.LuckyDrawConfigs.Value![LuckyPool.Soldiers]!.Values.First();
        int drawPrice = CityUtil.GetFirstIntInt(pool.UsualCommon).m_Value;
        int trainingPrice =
            config.GetTrainingDicByType((int)EMBuildingType.SoldierTrainingCamp).Values.First().MomentTrainConsume;
        // Both ends are included, so a training price of 100 would allow a draw price from 100 to
        // 300.
        Assert.InRange(drawPrice, trainingPrice, 3 * trainingPrice);
    }

    [Fact]
    public void Items_in_the_lucky_draw_link_to_it_or_to_the_shop()
    {
        var config = new ConfigDataMgr();
        string[] expectedLinks = [$"{(int)JumpType.LuckyDraw};0;0", $"{(int)JumpType.Shop};0;0"];
        IEnumerable<LuckyDrawConfig> pools = config.LuckyDrawConfigs.Value!.Values.SelectMany(rows => rows.Values);
        IEnumerable<int> drawnItems =
            from pool in pools
            from table in new[] { pool.UsualOutput, pool.SpecialOutput }
            from row in config.GetCommonItemOutputListByID(int.Parse(table)).Values
            select CityUtil.GetIntIntInt(row.ItemNumber)[0].m_Key1;
        // The same item can be in several tables, so Distinct checks it once. One matching link is
        // enough, but it must equal an expected link as a whole, including the two zeros.
        Assert.All(drawnItems.Distinct(), item =>
        {
            string[] links = config.GetItemListConfig(item)!.Output.Split('|');
            Assert.True(links.Intersect(expectedLinks).Any(), $"{item} only links to {string.Join(", ", links)}");
        });
    }

    [Fact]
    public void First_hero_drawn_is_always_a_new_one() => _player.Edit(game =>
    {
        int[] heroes =
        [
            .. game.Config.RoleListConfigs.Value!.Values
                .Where(role => role.Type == ProgressionRules.CollectableHero)
                .Select(role => role.RoleID),
        ];
        // The player gets every collectable hero but the last, skipping those already owned. This
        // leaves a single hero that the draw can give as a new one.
        int missingHero = heroes[^1];
        foreach (int hero in heroes.SkipLast(1).Where(hero => !game.HasHero(hero))) game.GiveHero(hero);

        LuckyDrawConfig pool = game.Config.LuckyDrawConfigs.Value![LuckyPool.Heroes]!.Values.First();
        // A new PoolState has no draws behind it, so this is a first draw. It calls DrawCard
        // directly, without a client message.
        Assert.Equal(missingHero, new PoolState().DrawCard(game, pool).m_Key);
    });

    [Fact]
    public void Weekly_lucky_draw_pool_changes_when_its_countdown_ends()
    {
        Common.LuckyDraw firstPool = GetWeeklyPool();
        _player.Clock.Advance(TimeSpan.FromSeconds(firstPool.specialCardCd - 1));
        // One second before the end, the same pool is still offered and its countdown shows 1. The
        // pool changes when the last second has passed, not before.
        Assert.Equal((firstPool.sort, 1), (GetWeeklyPool().sort, GetWeeklyPool().specialCardCd));
        _player.Clock.Advance(TimeSpan.FromSeconds(1));
        Assert.NotEqual(firstPool.sort, GetWeeklyPool().sort);

        Common.LuckyDraw GetWeeklyPool() => _player.Send(new() { getLuckyDrawInfo = new() }).getLuckyDrawInfoReply!.luckyDraw
            .Find(pool => pool.type == LuckyPool.Weekly)!;
    }

    [Fact]
    public void Player_does_not_pay_for_a_weekly_pool_that_they_have_not_seen()
    {
        _player.Edit(game => game.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 100_000));
        var draw = new Client.LuckyDraw { type = LuckyPool.Weekly, num = 1 };
        // Requesting the pools is what counts as seeing them. Without it, the draw below would be
        // for a pool that the player hasn't seen.
        _player.Send(new() { getLuckyDrawInfo = new() });
        Assert.Equal(RESULT.RESULT_SUCCESS, _player.Send(new() { luckyDraw = draw }).luckyDrawReply!.result);

        _player.Clock.Advance(TimeSpan.FromDays(7));
        string changes = _player.SendAndGetChanges(new() { luckyDraw = draw }, out ServerMessage reply);
        // The empty list of changes shows that the refused draw neither took diamonds nor gave an
        // item. After the pools are requested again, the same draw succeeds.
        Assert.Equal((RESULT.SHOP_FAIL_BUYITEM_TIMEOUT, ""), (reply.luckyDrawReply!.result, changes));
        _player.Send(new() { getLuckyDrawInfo = new() });
        Assert.Equal(RESULT.RESULT_SUCCESS, _player.Send(new() { luckyDraw = draw }).luckyDrawReply!.result);
    }

    [Fact]
    public void Free_lucky_draw_is_available_every_two_days()
    {
        Assert.Equal(RESULT.RESULT_SUCCESS, DrawForFree());
        Assert.Equal(RESULT.RESULT_FAIL_TIMES, DrawForFree());
        _player.Clock.Advance(TimeSpan.FromDays(2) - TimeSpan.FromSeconds(1));
        // This refusal comes one second before the two days are over. The success a second later
        // also shows that refused attempts don't start the wait again.
        Assert.Equal(RESULT.RESULT_FAIL_TIMES, DrawForFree());
        _player.Clock.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal(RESULT.RESULT_SUCCESS, DrawForFree());
    }

    [Fact]
    public void Free_lucky_draw_is_available_after_a_clock_that_was_ahead_is_corrected()
    {
        _player.Clock.Advance(TimeSpan.FromDays(400));
        Assert.Equal(RESULT.RESULT_SUCCESS, DrawForFree());
        // The last free draw now lies 400 days in the future. Simply waiting until two days after
        // it would block the player for 402 days, so the draw has to be allowed. The refusal that
        // follows shows that the wait then starts from the corrected time.
        _player.Clock.Advance(TimeSpan.FromDays(-400));
        Assert.Equal(RESULT.RESULT_SUCCESS, DrawForFree());
        Assert.Equal(RESULT.RESULT_FAIL_TIMES, DrawForFree());
    }

    private RESULT DrawForFree()
    {
        var request = new Client.LuckyDraw { type = LuckyPool.Heroes, num = 1, is_free = LUCKY_DRAW_IS_FREE.FREE };
        return _player.Send(new() { luckyDraw = request }).luckyDrawReply!.result;
    }
}
