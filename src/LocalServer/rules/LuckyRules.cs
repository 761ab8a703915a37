using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The player's progress in each lucky draw pool, by type.</summary>
    public Dictionary<int, PoolState> Pools { get; set; } = [];
}

/// <summary>The player's progress in a lucky draw pool.</summary>
public sealed class PoolState
{
    /// <summary>Time of the next free draw.</summary>
    public int FreeAt { get; set; }

    public int Draws { get; set; }

    /// <summary>The table row that the client knows; null until it has requested the pools.</summary>
    public int? ShownSort { get; set; }

    /// <summary>
    /// Picks the next card at random. The first hero is always a new one, because the draw is part of the tutorial.
    /// </summary>
    public IntInt DrawCard(GameSession game, LuckyDrawConfig pool)
    {
        Draws++;
        bool isFirstHero = Draws == 1 && pool.Type == LuckyPool.Heroes;
        if (isFirstHero)
        {
            IntInt newHero = game.PickRandomItem(int.Parse(pool.SpecialOutput), item => !game.HasHero(item));
            bool isFound = newHero.m_Key > 0;
            if (isFound) return newHero;
        }

        bool isSpecial = Draws % LuckyPool.GuaranteedDrawInterval == 0;
        string outputId = isSpecial ? pool.SpecialOutput : pool.UsualOutput;
        return game.PickRandomItem(int.Parse(outputId));
    }
}

/// <summary>Draws cards from the lucky draw pools.</summary>
internal static class LuckyRules
{
    private const int DaysPerWeek = 7, HeroBannerId = 1;

    public static void Register(RuleBook rules)
    {
        rules.On<GetLuckyDrawInfo, GetLuckyDrawInfoReply>((game, _) =>
        {
            var reply = new GetLuckyDrawInfoReply { result = RESULT.RESULT_SUCCESS };
            reply.luckyDraw.AddRange(game.Config.LuckyDrawConfigs.Value!.Keys.Select(type => GetDrawPoolInfo(game, type)));
            return reply;
        });
        rules.On<Client.LuckyDraw, LuckyDrawReply>(DrawCardsFromPool);
        rules.On<GetServiceConf, GetServiceConfReply>(GetWeeklyHeroes);
    }

    private static LuckyDrawReply DrawCardsFromPool(GameSession game, Client.LuckyDraw request)
    {
        LuckyDrawConfig? config = GetCurrentDrawPoolConfig(game, request.type);
        if (config == null || request.num is not (1 or 10)) return new() { result = RESULT.RESULT_FAIL_PARAM };

        PoolState pool = GetDrawPoolState(game, request.type);
        // The request only names the type. Don't let the player pay for a new weekly pool that they haven't seen.
        bool hasBeenReplaced = pool.ShownSort != null && pool.ShownSort != config.Sort;
        if (hasBeenReplaced) return new() { result = RESULT.SHOP_FAIL_BUYITEM_TIMEOUT };

        RESULT payment = PayForDraws(game, request, config, pool);
        if (payment != RESULT.RESULT_SUCCESS) return new() { result = payment };

        var reply = new LuckyDrawReply { result = RESULT.RESULT_SUCCESS };
        for (int i = 0; i < request.num; i++)
        {
            IntInt card = pool.DrawCard(game, config);
            reply.itemList.Add(GiveDrawnCard(game, card));
        }
        reply.luckyDraw = GetDrawPoolInfo(game, request.type);
        game.Report(PlayerEvent.CardsDrawn, request.type, request.num);
        return reply;
    }

    /// <summary>Pays for the requested draws, or uses the free draw if that's what the client requested.</summary>
    private static RESULT PayForDraws(GameSession game, Client.LuckyDraw request, LuckyDrawConfig config, PoolState pool)
    {
        if (request.is_free != LUCKY_DRAW_IS_FREE.FREE)
        {
            IntInt price = LuckyPool.GetPrice(config, request.num, game.GetItemCount);
            bool isPaid = game.Pay([price]);
            return isPaid ? RESULT.RESULT_SUCCESS : RESULT.PAY_FAIL_COST;
        }

        bool isSingleDraw = request.num == 1;
        bool isFree = isSingleDraw && config.FreeCD != 0 && GetSecondsToFreeDraw(game, config) == 0;
        if (!isFree) return RESULT.RESULT_FAIL_TIMES;

        pool.FreeAt = game.Now + config.FreeCD;
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>Gives the player a card. Heroes that the player already has become fragments.</summary>
    private static LuckyItem GiveDrawnCard(GameSession game, IntInt card)
    {
        (int itemId, int count) = (card.m_Key, card.m_Value);
        RoleListConfig? hero = game.Config.RoleListConfigs.Value?[itemId];
        if (hero != null && game.HasHero(itemId))
        {
            int fragments = ProgressionRules.GetFragmentsToCompose(game.Config, hero);
            game.GiveItem(hero.FragmentID, fragments);
            return new() { configId = hero.FragmentID, count = fragments, isHero = IS_HERO.THIS_HERO };
        }

        game.Give([card]);
        return new() { configId = itemId, count = count };
    }

    /// <summary>Returns the two best heroes in this week's lucky draw pool.</summary>
    private static GetServiceConfReply GetWeeklyHeroes(GameSession game, GetServiceConf request)
    {
        int element = GetCurrentDrawPoolConfig(game, LuckyPool.Weekly)!.Element;
        IEnumerable<RoleListConfig> bestHeroes = game.Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero && role.Element == element)
            .OrderByDescending(role => role.Rating)
            .Take(2);

        var reply = new GetServiceConfReply { result = RESULT.RESULT_SUCCESS };
        reply.dynamicList.AddRange(
            bestHeroes.Select(role => new Dynamic { configId = HeroBannerId, configVal = role.RoleID }));
        return reply;
    }

    private static Common.LuckyDraw GetDrawPoolInfo(GameSession game, int type)
    {
        LuckyDrawConfig config = GetCurrentDrawPoolConfig(game, type)!;
        PoolState pool = GetDrawPoolState(game, type);
        pool.ShownSort = config.Sort;

        int drawsSinceGuaranteed = pool.Draws % LuckyPool.GuaranteedDrawInterval;
        int daysLeftInWeek = DaysPerWeek - game.Today % DaysPerWeek;
        int secondsOfToday = (game.Now + GameSession.TimeZone) % GameSession.SecondsPerDay;
        int secondsToNextWeek = daysLeftInWeek * GameSession.SecondsPerDay - secondsOfToday;
        return new()
        {
            type = type,
            sort = config.Sort,
            freeCd = GetSecondsToFreeDraw(game, config),
            num = LuckyPool.GuaranteedDrawInterval - drawsSinceGuaranteed,
            specialCardCd = secondsToNextWeek,
        };
    }

    /// <summary>Returns the current table row of a lucky draw pool. Some pools change every week.</summary>
    private static LuckyDrawConfig? GetCurrentDrawPoolConfig(GameSession game, int type)
    {
        Dictionary<int, LuckyDrawConfig>? rows = game.Config.LuckyDrawConfigs.Value?[type];
        if (rows == null) return null;

        int week = game.Today / DaysPerWeek;
        return rows.Values.ElementAt(week % rows.Count);
    }

    /// <summary>
    /// Returns the seconds until the next free draw. If the wait seems to be longer than the cooldown, the computer's clock was
    /// set back, so the draw is free.
    /// </summary>
    private static int GetSecondsToFreeDraw(GameSession game, LuckyDrawConfig config)
    {
        int seconds = GetDrawPoolState(game, config.Type).FreeAt - game.Now;
        return seconds > 0 && seconds <= config.FreeCD ? seconds : 0;
    }

    private static PoolState GetDrawPoolState(GameSession game, int type)
    {
        if (!game.Save.Pools.TryGetValue(type, out PoolState? pool))
        {
            pool = new();
            game.Save.Pools[type] = pool;
        }
        return pool;
    }
}
