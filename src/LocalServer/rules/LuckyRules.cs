using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    public Dictionary<int, PoolState> Pools { get; set; } = [];
}

/// <summary>State of a lucky draw pool.</summary>
public sealed class PoolState
{
    /// <summary>Time of the next free draw.</summary>
    public int FreeAt { get; set; }

    public int Draws { get; set; }

    /// <summary>
    /// Picks the next card at random. The first hero is always a new one, because the draw is part of the tutorial.
    /// </summary>
    public IntInt DrawCard(GameSession game, LuckyDrawConfig pool)
    {
        bool isFirst = ++Draws == 1 && pool.Type == LuckyPool.Heroes;
        if (isFirst && game.PickRandomItem(int.Parse(pool.SpecialOutput), item => !game.HasHero(item)) is { m_Key: > 0 } somebody)
            return somebody;
        return game.PickRandomItem(
            int.Parse(Draws % LuckyPool.GuaranteedDrawInterval == 0 ? pool.SpecialOutput : pool.UsualOutput));
    }
}

/// <summary>The lucky draw.</summary>
internal static class LuckyRules
{
    private const int DaysPerWeek = 7, HeroBannerId = 1;

    public static void Register(RuleBook rules)
    {
        rules.On<GetLuckyDrawInfo, GetLuckyDrawInfoReply>((game, _) =>
        {
            var reply = new GetLuckyDrawInfoReply { result = RESULT.RESULT_SUCCESS };
            reply.luckyDraw.AddRange(game.Config.LuckyDrawConfigs.Value!.Keys.Select(type => GetPoolInfo(game, type)));
            return reply;
        });
        rules.On<Client.LuckyDraw, LuckyDrawReply>(Draw);
        rules.On<GetServiceConf, GetServiceConfReply>(GetWeeklyHeroes);
    }

    private static LuckyDrawReply Draw(GameSession game, Client.LuckyDraw request)
    {
        if (GetCurrentConfig(game, request.type) is not { } row || request.num is not (1 or 10))
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        PoolState pool = GetState(game, request.type);
        if (request.is_free == LUCKY_DRAW_IS_FREE.FREE)
        {
            if (request.num != 1 || row.FreeCD == 0 || GetSecondsToFreeDraw(game, row) > 0) return new() { result = RESULT.RESULT_FAIL_TIMES };
            pool.FreeAt = game.Now + row.FreeCD;
        }
        else if (!game.Pay([LuckyPool.GetPrice(row, request.num, game.ItemCount)]))
        {
            return new() { result = RESULT.PAY_FAIL_COST };
        }

        var reply = new LuckyDrawReply { result = RESULT.RESULT_SUCCESS };
        for (int i = 0; i < request.num; i++) reply.itemList.Add(GiveCard(game, pool.DrawCard(game, row)));
        reply.luckyDraw = GetPoolInfo(game, request.type);
        game.Report(PlayerEvent.CardsDrawn, request.type, request.num);
        return reply;
    }

    /// <summary>Gives the player a card. Heroes that the player already has become fragments.</summary>
    private static LuckyItem GiveCard(GameSession game, IntInt drawn)
    {
        if (game.Config.RoleListConfigs.Value?[drawn.m_Key] is not { } role || !game.HasHero(drawn.m_Key))
        {
            game.Give([drawn]);
            return new() { configId = drawn.m_Key, count = drawn.m_Value };
        }
        int fragments = ProgressionRules.GetFragmentsToCompose(game.Config, role);
        game.GiveItem(role.FragmentID, fragments);
        return new() { configId = role.FragmentID, count = fragments, isHero = IS_HERO.THIS_HERO };
    }

    /// <summary>Returns the two best heroes of this week's pool.</summary>
    private static GetServiceConfReply GetWeeklyHeroes(GameSession game, GetServiceConf request)
    {
        const int most = 2;
        int element = GetCurrentConfig(game, LuckyPool.Weekly)!.Element;
        var reply = new GetServiceConfReply { result = RESULT.RESULT_SUCCESS };
        reply.dynamicList.AddRange(game.Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero && role.Element == element)
            .OrderByDescending(role => role.Rating).Take(most)
            .Select(role => new Dynamic { configId = HeroBannerId, configVal = role.RoleID }));
        return reply;
    }

    private static Common.LuckyDraw GetPoolInfo(GameSession game, int type) => new()
    {
        type = type, sort = GetCurrentConfig(game, type)!.Sort,
        freeCd = GetSecondsToFreeDraw(game, GetCurrentConfig(game, type)!),
        num = LuckyPool.GuaranteedDrawInterval - GetState(game, type).Draws % LuckyPool.GuaranteedDrawInterval,
        specialCardCd = (DaysPerWeek - game.Today % DaysPerWeek) * GameSession.SecondsPerDay
            - (game.Now + GameSession.TimeZone) % GameSession.SecondsPerDay,
    };

    /// <summary>Returns the current table row of a pool. Some pools change every week.</summary>
    private static LuckyDrawConfig? GetCurrentConfig(GameSession game, int type) =>
        game.Config.LuckyDrawConfigs.Value?[type] is { } rows ? rows.Values.ElementAt(game.Today / DaysPerWeek % rows.Count) : null;

    /// <summary>
    /// Returns the seconds until the next free draw. If it's further away than the cooldown, the computer's clock was set back,
    /// so the draw is free.
    /// </summary>
    private static int GetSecondsToFreeDraw(GameSession game, LuckyDrawConfig row) =>
        GetState(game, row.Type).FreeAt - game.Now is > 0 and var rest && rest <= row.FreeCD ? rest : 0;

    private static PoolState GetState(GameSession game, int type)
    {
        if (!game.Save.Pools.TryGetValue(type, out PoolState? pool)) game.Save.Pools[type] = pool = new();
        return pool;
    }
}
