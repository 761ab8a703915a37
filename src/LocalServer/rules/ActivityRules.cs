using Client;
using Common;
using Server;
using static Common.RECEIVE_STATUS;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>Number of days on which the player has signed in during the current calendar.</summary>
    public int SignedDays { get; set; }
    public int LastSignIn { get; set; }

    /// <summary>The day on which each feast was last claimed.</summary>
    public Dictionary<ACT_GOD_TYPE, int> Feasts { get; set; } = [];

    /// <summary>The current season of each kind of diamond chests.</summary>
    public Dictionary<int, ChestSeason> ChestSeasons { get; set; } = [];

    /// <summary>The monthly cards, by ID.</summary>
    public Dictionary<int, MonthCard> MonthCards { get; set; } = [];

    /// <summary>Status of the rewards for visiting the fan page and the survey.</summary>
    public Dictionary<string, RECEIVE_STATUS> Visits { get; set; } = [];
}

public sealed class ChestSeason
{
    public int Number { get; set; }
    public int Spent { get; set; }
    public HashSet<int> Opened { get; set; } = [];
}

public sealed class MonthCard
{
    public int Spent { get; set; }
    public int Until { get; set; }

    /// <summary>The last day whose gift has been sent.</summary>
    public int LastGift { get; set; }
}

public sealed partial class GameSession
{
    /// <summary>Days left on both monthly cards, as the client knows them; null until it requests them.</summary>
    internal (int, int)? SentCardDays { get; set; }
}

/// <summary>Events: sign-in, feasts, monthly cards, chests for spent diamonds, and rewards for following links.</summary>
internal static class ActivityRules
{
    private const int DaysInCalendar = 15, SweepCardId = 1;

    /// <summary>Length of a season for each kind of diamond chests, in weeks.</summary>
    private static readonly int[] SeasonWeeks = [1, 2, 4];

    private static readonly string[] chestNames = [Texts.RoyalChests, Texts.DragonChests, Texts.DivineChests];

    public static void Register(RuleBook rules)
    {
        rules.On<GetActivityCheckInStatus, GetActivityCheckInStatusReply>((game, _) => new()
        {
            result = RESULT.RESULT_SUCCESS, dayNum = GetSignedDays(game), nextTime = GetStartOfTomorrow(game),
            receiveStatus = game.Save.LastSignIn == game.Today ? STATUS_RECEIVE : STATUS_UNRECEIVE,
        });
        rules.On<GetActivityCheckInReward, GetActivityCheckInRewardReply>(SignIn);
        rules.On<GetActivityGodsStatus, GetActivityGodsStatusReply>((game, _) => new()
        {
            result = RESULT.RESULT_SUCCESS,
            sunStatus = GetFeast(game, ACT_GOD_TYPE.GOD_SUN).Status, sunTime = GetFeast(game, ACT_GOD_TYPE.GOD_SUN).Next,
            moonStatus = GetFeast(game, ACT_GOD_TYPE.GOD_MOON).Status, moonTime = GetFeast(game, ACT_GOD_TYPE.GOD_MOON).Next,
        });
        rules.On<GetActivityGodsReward, GetActivityGodsRewardReply>(ClaimFeast);
        rules.On<GetActivityContractStatus, GetActivityContractStatusReply>((game, _) => GetCardStatus(game));
        rules.On<GetActivityDiamondStatus, GetActivityDiamondStatusReply>((game, request) =>
            IsChestType((int)request.boxType) ? ListChests(game, (int)request.boxType) : new() { result = RESULT.RESULT_FAIL_PARAM });
        rules.On<GetActivityDiamondReward, GetActivityDiamondRewardReply>(OpenChest);
        rules.On<GetUrlReward, GetUrlRewardReply>(HandleLink);
        rules.OnPlayerEvent((game, data) =>
        {
            if (data is { Event: PlayerEvent.CurrencySpent, Subject: (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND })
                CountSpentDiamonds(game, data.Amount);
        });
        rules.OnTimePassed(SendCardGifts);
        rules.OnTimePassed(game =>
        {
            for (int type = 1; type <= SeasonWeeks.Length; type++) GetSeason(game, type);
        });
        rules.AfterRequests(game =>
        {
            // The client can't know when a card expires, because it only gets the number of days.
            if (game.SentCardDays is { } told && told != (GetCardDaysLeft(game, 1), GetCardDaysLeft(game, 2)))
                game.Envelope.getActivityContractStatusReply = GetCardStatus(game);
        });
    }

    private static int GetStartOfTomorrow(GameSession game) => (game.Today + 1) * GameSession.SecondsPerDay - GameSession.TimeZone;

    /// <summary>Returns the number of signed-in days. After a full calendar, the next day starts a new one.</summary>
    private static int GetSignedDays(GameSession game) =>
        game.Save.SignedDays == DaysInCalendar && game.Save.LastSignIn != game.Today ? 0 : game.Save.SignedDays;

    private static GetActivityCheckInRewardReply SignIn(GameSession game, GetActivityCheckInReward request)
    {
        if (game.Save.LastSignIn == game.Today) return new() { result = RESULT.RESULT_FAIL_TIMES };
        game.Save.SignedDays = GetSignedDays(game) + 1;
        game.Save.LastSignIn = game.Today;
        game.Give(CityUtil.GetIntInt(game.Config.BuiltInSignConfigs.Value?[game.Save.SignedDays]?.Award));
        return new() { result = RESULT.RESULT_SUCCESS, dayNum = game.Save.SignedDays, nextTime = GetStartOfTomorrow(game) };
    }

    /// <summary>Returns the status of a feast, which can be claimed from its hour until the same hour of the next day.</summary>
    private static (RECEIVE_STATUS Status, int Next, int Day) GetFeast(GameSession game, ACT_GOD_TYPE feast)
    {
        int hour = game.Config.GetCoefficient(feast == ACT_GOD_TYPE.GOD_SUN ? "PhysicalGetTime1" : "PhysicalGetTime2");
        int day = (game.Now + GameSession.TimeZone - hour) / GameSession.SecondsPerDay;
        int next = (day + 1) * GameSession.SecondsPerDay + hour - GameSession.TimeZone;
        return (game.Save.Feasts.GetValueOrDefault(feast) == day ? STATUS_RECEIVE : STATUS_RECEIVABLE, next, day);
    }

    private static GetActivityGodsRewardReply ClaimFeast(GameSession game, GetActivityGodsReward request)
    {
        (RECEIVE_STATUS status, int next, int day) = GetFeast(game, request.godType);
        if (status != STATUS_RECEIVABLE) return new() { result = RESULT.RESULT_FAIL_TIMES };
        game.Save.Feasts[request.godType] = day;
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        int amount = game.Config.GetCoefficient("PhysicalGetValue");
        game.Give(vigor, amount);
        var reply = new GetActivityGodsRewardReply
        {
            result = RESULT.RESULT_SUCCESS, godType = request.godType, nextTime = next, currencyList = new(),
        };
        reply.currencyList.currency.Add(new Currency { type = vigor, num = amount });
        return reply;
    }

    /// <summary>Counts spent diamonds toward chests and monthly cards, and adds those that they unlock to the reply.</summary>
    private static void CountSpentDiamonds(GameSession game, int diamonds)
    {
        for (int type = 1; type <= SeasonWeeks.Length; type++)
        {
            ChestSeason season = GetSeason(game, type);
            int before = season.Spent;
            season.Spent += diamonds;
            if (GetChests(game, type).Any(row => int.Parse(row.Value) is var price && price > before && price <= season.Spent))
                game.Envelope.getActivityDiamondStatusReply = ListChests(game, type);
        }
        foreach (BuiltInMonthCardConfig row in game.Config.BuiltInMonthCardConfigs.Value?.Values ?? [])
        {
            MonthCard card = GetCard(game, row.ID);
            if (card.Until > game.Now) continue;
            card.Spent += diamonds;
            if (card.Spent < row.PayValue) continue;
            card.Spent = 0;
            card.Until = game.Now + row.Indate * GameSession.SecondsPerDay;
            if (row.ID == SweepCardId) game.Save.SweepCardUntil = card.Until;
            game.Envelope.getActivityContractStatusReply = GetCardStatus(game);
        }
    }

    /// <summary>Sends the daily gifts of the monthly cards. Gifts for several days come in one mail.</summary>
    private static void SendCardGifts(GameSession game)
    {
        foreach (BuiltInMonthCardConfig row in game.Config.BuiltInMonthCardConfigs.Value?.Values ?? [])
        {
            MonthCard card = GetCard(game, row.ID);
            int end = (card.Until + GameSession.TimeZone) / GameSession.SecondsPerDay;
            int last = card.Until > game.Now ? game.Today : end - 1;
            // The last gift can be in the future if the computer's clock was set back.
            int before = card.LastGift > game.Today ? game.Today - 1 : Math.Max(card.LastGift, end - row.Indate - 1);
            if (last <= before) continue;
            card.LastGift = last;
            game.SendMail(
                "card-gift", Enumerable.Repeat(CityUtil.GetIntInt(row.EverydayAward), last - before).SelectMany(gift => gift),
                GameSession.MarkAsTextKey(row.Name));
        }
    }

    private static MonthCard GetCard(GameSession game, int id)
    {
        if (!game.Save.MonthCards.TryGetValue(id, out MonthCard? card)) game.Save.MonthCards[id] = card = new();
        return card;
    }

    private static GetActivityContractStatusReply GetCardStatus(GameSession game)
    {
        game.SentCardDays = (GetCardDaysLeft(game, 1), GetCardDaysLeft(game, 2));
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            elfMoney = GetCard(game, 1).Spent, elfDay = GetCardDaysLeft(game, 1),
            angleMoney = GetCard(game, 2).Spent, angleDay = GetCardDaysLeft(game, 2),
        };
    }

    private static int GetCardDaysLeft(GameSession game, int card) =>
        (int)Math.Ceiling(Math.Max(GetCard(game, card).Until - game.Now, 0) / (double)GameSession.SecondsPerDay);

    private static bool IsChestType(int type) => type >= 1 && type <= SeasonWeeks.Length;

    /// <summary>
    /// Returns the current season of a kind of chests. When a new one begins, unopened chests are sent by mail.
    /// </summary>
    private static ChestSeason GetSeason(GameSession game, int type)
    {
        int number = game.Today / (SeasonWeeks[type - 1] * 7);
        if (game.Save.ChestSeasons.TryGetValue(type, out ChestSeason? season) && season.Number == number) return season;
        game.SendUnclaimedRewards(
            "event-chests-left",
            GetChests(game, type).Where(row => season?.Spent >= int.Parse(row.Value) && !season.Opened.Contains(row.Sort))
                .Select(row => row.Award),
            GameSession.MarkAsTextKey(chestNames[type - 1]));
        return game.Save.ChestSeasons[type] = new() { Number = number };
    }

    private static (int Start, int End) GetSeasonTimes(GameSession game, int type)
    {
        int length = SeasonWeeks[type - 1] * 7 * GameSession.SecondsPerDay, number = GetSeason(game, type).Number;
        return (number * length - GameSession.TimeZone, (number + 1) * length - GameSession.TimeZone);
    }

    private static IEnumerable<BuiltInActivityContentConfig> GetChests(GameSession game, int type) =>
        game.Config.BuiltInActivityContentConfigs.Value?[type]?.Values ?? Enumerable.Empty<BuiltInActivityContentConfig>();

    private static GetActivityDiamondStatusReply ListChests(GameSession game, int type)
    {
        ChestSeason season = GetSeason(game, type);
        (int start, int end) = GetSeasonTimes(game, type);
        var reply = new GetActivityDiamondStatusReply
        {
            result = RESULT.RESULT_SUCCESS, boxType = (ACT_BOX_TYPE)type, boxList = new(), startTime = start, endTime = end,
        };
        foreach (BuiltInActivityContentConfig row in GetChests(game, type))
        {
            reply.boxList.ActBox.Add(new ActBox
            {
                boxId = row.Sort, boxValue = season.Spent,
                isReward = season.Opened.Contains(row.Sort) ? STATUS_RECEIVE
                    : season.Spent >= int.Parse(row.Value) ? STATUS_RECEIVABLE : STATUS_UNRECEIVE,
            });
        }
        return reply;
    }

    private static GetActivityDiamondRewardReply OpenChest(GameSession game, GetActivityDiamondReward request)
    {
        int type = (int)request.boxType;
        if (!IsChestType(type)) return new() { result = RESULT.RESULT_FAIL_PARAM };
        ChestSeason season = GetSeason(game, type);
        if (game.Config.BuiltInActivityContentConfigs.Value?[type]?.GetValueOrDefault(request.boxId) is not { } row
            || season.Spent < int.Parse(row.Value) || !season.Opened.Add(request.boxId))
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        game.Give(CityUtil.GetIntInt(row.Award));
        return new() { result = RESULT.RESULT_SUCCESS, boxType = request.boxType, boxId = request.boxId };
    }

    /// <summary>Handles a link that's rewarded. The reward can be claimed once the player has followed the link.</summary>
    private static GetUrlRewardReply HandleLink(GameSession game, GetUrlReward request)
    {
        if (request.urlType is not ("FB" or "Survey")) return new() { result = RESULT.RESULT_FAIL_PARAM };
        // There's neither a fan page nor a survey yet, so don't offer them to the player.
        if (request.urlAct == URL_ACT.STATUS_LOGIN) return new() { result = RESULT.ACTIVITY_FAIL_NOTSTART };
        RECEIVE_STATUS status = game.Save.Visits.GetValueOrDefault(request.urlType);
        var reply = new GetUrlRewardReply { result = RESULT.RESULT_SUCCESS, urlType = request.urlType, urlAct = request.urlAct };
        if (request.urlAct == URL_ACT.STATUS_JUMP && status == STATUS_UNRECEIVE) status = STATUS_RECEIVABLE;
        if (request.urlAct == URL_ACT.STATUS_REWARD)
        {
            if (status != STATUS_RECEIVABLE) return new() { result = RESULT.RESULT_FAIL_PARAM };
            status = STATUS_RECEIVE;
            int diamonds = game.Config.GetCoefficient(request.urlType == "FB" ? "FBReward" : "SurveyReward");
            reply.itemList = new();
            reply.itemList.item.AddRange(game.Give([new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, diamonds)]));
        }
        game.Save.Visits[request.urlType] = reply.status = status;
        return reply;
    }
}
