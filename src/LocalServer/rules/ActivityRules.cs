using Client;
using Common;
using Server;
using static Common.RECEIVE_STATUS;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>Number of days on which the player has signed in during the current sign-in calendar.</summary>
    public int SignedDays { get; set; }

    /// <summary>The day of the last sign-in, counted like <see cref="GameSession.Today"/>.</summary>
    public int LastSignIn { get; set; }

    /// <summary>
    /// The day on which each feast was last claimed. These days begin at the hour of the feast, not at midnight.
    /// </summary>
    public Dictionary<ACT_GOD_TYPE, int> Feasts { get; set; } = [];

    /// <summary>The current season of the diamond chests, by type.</summary>
    public Dictionary<int, ChestSeason> ChestSeasons { get; set; } = [];

    /// <summary>The monthly cards, by ID.</summary>
    public Dictionary<int, MonthCard> MonthCards { get; set; } = [];

    /// <summary>Status of the rewards for visiting the fan page and answering the survey.</summary>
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

    /// <summary>The last day for which the daily gift has been sent, counted like <see cref="GameSession.Today"/>.</summary>
    public int LastGift { get; set; }
}

public sealed partial class GameSession
{
    /// <summary>Days left on both monthly cards, as last sent to the client; null until the client requests them.</summary>
    internal (int, int)? SentCardDays { get; set; }
}

/// <summary>
/// Handles events: signing in, feasts, monthly cards, chests for spent diamonds, and rewards for following links.
/// </summary>
internal static class ActivityRules
{
    private const int DaysInCalendar = 15;
    private const int ElfCardId = 1;
    private const int AngelCardId = 2;

    /// <summary>Length of a season in weeks, for each type of diamond chest.</summary>
    private static readonly int[] SeasonWeeks = [1, 2, 4];

    private static readonly string[] ChestNameKeys = [Texts.RoyalChests, Texts.DragonChests, Texts.DivineChests];

    public static void Register(RuleBook rules)
    {
        rules.On<GetActivityCheckInStatus, GetActivityCheckInStatusReply>((game, _) => GetSignInStatus(game));
        rules.On<GetActivityCheckInReward, GetActivityCheckInRewardReply>(SignInForDailyReward);
        rules.On<GetActivityGodsStatus, GetActivityGodsStatusReply>((game, _) => GetFeasts(game));
        rules.On<GetActivityGodsReward, GetActivityGodsRewardReply>(ClaimFeastVigor);
        rules.On<GetActivityContractStatus, GetActivityContractStatusReply>((game, _) => GetMonthlyCardStatus(game));
        rules.On<GetActivityDiamondStatus, GetActivityDiamondStatusReply>((game, request) =>
        {
            int type = (int)request.boxType;
            return IsChestType(type) ? ListEventChests(game, type) : new() { result = RESULT.RESULT_FAIL_PARAM };
        });
        rules.On<GetActivityDiamondReward, GetActivityDiamondRewardReply>(OpenEventChest);
        rules.On<GetUrlReward, GetUrlRewardReply>(HandleLinkReward);
        rules.OnPlayerEvent((game, data) =>
        {
            if (data is { Event: PlayerEvent.CurrencySpent, Subject: (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND })
                AddSpentDiamonds(game, data.Amount);
        });
        rules.OnTimePassed(SendMonthlyCardGifts);
        rules.OnTimePassed(StartNewChestSeasons);
        rules.AfterRequests(PushChangedMonthlyCardDays);
    }

    private static GetActivityCheckInStatusReply GetSignInStatus(GameSession game) => new()
    {
        result = RESULT.RESULT_SUCCESS,
        dayNum = GetSignInCount(game),
        nextTime = GetStartOfTomorrow(game),
        receiveStatus = game.Save.LastSignIn == game.Today ? STATUS_RECEIVE : STATUS_UNRECEIVE,
    };

    private static int GetStartOfTomorrow(GameSession game) =>
        (game.Today + 1) * GameSession.SecondsPerDay - GameSession.TimeZone;

    /// <summary>
    /// Returns the number of days on which the player has signed in during the current calendar. The day after a calendar is
    /// full, a new one begins.
    /// </summary>
    private static int GetSignInCount(GameSession game)
    {
        bool isCalendarOver = game.Save.SignedDays == DaysInCalendar && game.Save.LastSignIn != game.Today;
        return isCalendarOver ? 0 : game.Save.SignedDays;
    }

    private static GetActivityCheckInRewardReply SignInForDailyReward(GameSession game, GetActivityCheckInReward request)
    {
        if (game.Save.LastSignIn == game.Today) return new() { result = RESULT.RESULT_FAIL_TIMES };

        int day = GetSignInCount(game) + 1;
        game.Save.SignedDays = day;
        game.Save.LastSignIn = game.Today;
        game.Give(CityUtil.GetIntInt(game.Config.BuiltInSignConfigs.Value?[day]?.Award));
        return new() { result = RESULT.RESULT_SUCCESS, dayNum = day, nextTime = GetStartOfTomorrow(game) };
    }

    private static GetActivityGodsStatusReply GetFeasts(GameSession game)
    {
        (RECEIVE_STATUS sunStatus, int sunTime, _) = GetFeastStatus(game, ACT_GOD_TYPE.GOD_SUN);
        (RECEIVE_STATUS moonStatus, int moonTime, _) = GetFeastStatus(game, ACT_GOD_TYPE.GOD_MOON);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            sunStatus = sunStatus,
            sunTime = sunTime,
            moonStatus = moonStatus,
            moonTime = moonTime,
        };
    }

    /// <summary>
    /// Returns the status of a feast. Each feast begins at the same hour every day, and can be claimed once until it begins
    /// again.
    /// </summary>
    private static (RECEIVE_STATUS Status, int NextTime, int Day) GetFeastStatus(GameSession game, ACT_GOD_TYPE feast)
    {
        string hourKey = feast == ACT_GOD_TYPE.GOD_SUN ? "PhysicalGetTime1" : "PhysicalGetTime2";
        int secondsAfterMidnight = game.Config.GetCoefficient(hourKey);

        // Count the days from feast to feast instead of from midnight to midnight, starting with the first feast in 1970.
        int firstFeast = secondsAfterMidnight - GameSession.TimeZone;
        int day = (game.Now - firstFeast) / GameSession.SecondsPerDay;
        int nextTime = firstFeast + (day + 1) * GameSession.SecondsPerDay;

        bool isClaimed = game.Save.Feasts.GetValueOrDefault(feast) == day;
        return (isClaimed ? STATUS_RECEIVE : STATUS_RECEIVABLE, nextTime, day);
    }

    private static GetActivityGodsRewardReply ClaimFeastVigor(GameSession game, GetActivityGodsReward request)
    {
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        (RECEIVE_STATUS status, int nextTime, int day) = GetFeastStatus(game, request.godType);
        if (status != STATUS_RECEIVABLE) return new() { result = RESULT.RESULT_FAIL_TIMES };

        game.Save.Feasts[request.godType] = day;
        int amount = game.Config.GetCoefficient("PhysicalGetValue");
        game.Give(vigor, amount);

        var reply = new GetActivityGodsRewardReply
        {
            result = RESULT.RESULT_SUCCESS,
            godType = request.godType,
            nextTime = nextTime,
            currencyList = new(),
        };
        reply.currencyList.currency.Add(new Currency { type = vigor, num = amount });
        return reply;
    }

    /// <summary>
    /// Counts spent diamonds toward chests and monthly cards. If this unlocks any, their new status is added to the reply.
    /// </summary>
    private static void AddSpentDiamonds(GameSession game, int diamonds)
    {
        CountTowardEventChests(game, diamonds);
        CountTowardMonthlyCards(game, diamonds);
    }

    private static void CountTowardEventChests(GameSession game, int diamonds)
    {
        for (int type = 1; type <= SeasonWeeks.Length; type++)
        {
            ChestSeason season = GetOrStartChestSeason(game, type);
            BuiltInActivityContentConfig[] lockedChests =
                [.. GetEventChestConfigs(game, type).Where(chest => !IsChestUnlocked(season, chest))];
            season.Spent += diamonds;

            bool isChestUnlocked = lockedChests.Any(chest => IsChestUnlocked(season, chest));
            if (isChestUnlocked) game.Envelope.getActivityDiamondStatusReply = ListEventChests(game, type);
        }
    }

    private static void CountTowardMonthlyCards(GameSession game, int diamonds)
    {
        foreach (BuiltInMonthCardConfig row in GetMonthlyCardConfigs(game))
        {
            MonthCard card = GetMonthlyCard(game, row.ID);
            bool isActive = card.Until > game.Now;
            if (isActive) continue;

            card.Spent += diamonds;
            if (card.Spent >= row.PayValue) ActivateMonthlyCard(game, card, row);
        }
    }

    private static void ActivateMonthlyCard(GameSession game, MonthCard card, BuiltInMonthCardConfig row)
    {
        card.Spent = 0;
        card.Until = game.Now + row.Indate * GameSession.SecondsPerDay;
        if (row.ID == ElfCardId) game.Save.SweepCardUntil = card.Until;
        game.Envelope.getActivityContractStatusReply = GetMonthlyCardStatus(game);
    }

    /// <summary>Sends the daily gifts of the monthly cards. Gifts for several days are sent together.</summary>
    private static void SendMonthlyCardGifts(GameSession game)
    {
        foreach (BuiltInMonthCardConfig row in GetMonthlyCardConfigs(game))
        {
            MonthCard card = GetMonthlyCard(game, row.ID);
            (int firstDay, int lastDay) = GetMissingGiftDays(game, card, durationInDays: row.Indate);
            int missingGifts = lastDay - firstDay + 1;
            if (missingGifts <= 0) continue;

            card.LastGift = lastDay;
            List<IntInt> gift = CityUtil.GetIntInt(row.EverydayAward);
            IEnumerable<IntInt> gifts = Enumerable.Repeat(gift, missingGifts).SelectMany(items => items);
            game.SendMail("card-gift", gifts, GameSession.MarkAsTextKey(row.Name));
        }
    }

    /// <summary>
    /// Returns the first and the last day for which the gift of a monthly card hasn't been sent yet. If no gifts are missing, the
    /// last day is before the first.
    /// </summary>
    private static (int First, int Last) GetMissingGiftDays(GameSession game, MonthCard card, int durationInDays)
    {
        int expiryDay = (card.Until + GameSession.TimeZone) / GameSession.SecondsPerDay;
        // The card expires in the course of a day. That day gets no gift, because the day of the activation got one.
        int lastDay = Math.Min(game.Today, expiryDay - 1);

        // If the last gift was sent on a later day than today, the computer's clock was set back, and only today's gift is
        // missing.
        if (card.LastGift > game.Today) return (game.Today, lastDay);

        int activationDay = expiryDay - durationInDays;
        return (Math.Max(activationDay, card.LastGift + 1), lastDay);
    }

    private static IEnumerable<BuiltInMonthCardConfig> GetMonthlyCardConfigs(GameSession game) =>
        game.Config.BuiltInMonthCardConfigs.Value?.Values.AsEnumerable() ?? [];

    private static MonthCard GetMonthlyCard(GameSession game, int id)
    {
        if (!game.Save.MonthCards.TryGetValue(id, out MonthCard? card))
        {
            card = new();
            game.Save.MonthCards[id] = card;
        }
        return card;
    }

    private static GetActivityContractStatusReply GetMonthlyCardStatus(GameSession game)
    {
        int elfDays = GetMonthlyCardDaysLeft(game, ElfCardId);
        int angelDays = GetMonthlyCardDaysLeft(game, AngelCardId);
        game.SentCardDays = (elfDays, angelDays);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            elfMoney = GetMonthlyCard(game, ElfCardId).Spent,
            elfDay = elfDays,
            angleMoney = GetMonthlyCard(game, AngelCardId).Spent,
            angleDay = angelDays,
        };
    }

    private static int GetMonthlyCardDaysLeft(GameSession game, int card)
    {
        int secondsLeft = Math.Max(GetMonthlyCard(game, card).Until - game.Now, 0);
        return (int)Math.Ceiling(secondsLeft / (double)GameSession.SecondsPerDay);
    }

    private static void PushChangedMonthlyCardDays(GameSession game)
    {
        if (game.SentCardDays == null) return;

        // The client only gets the number of days left, so it can't know the exact time at which a card expires.
        (int, int) daysLeft = (GetMonthlyCardDaysLeft(game, ElfCardId), GetMonthlyCardDaysLeft(game, AngelCardId));
        if (game.SentCardDays != daysLeft) game.Envelope.getActivityContractStatusReply = GetMonthlyCardStatus(game);
    }

    private static bool IsChestType(int type) => type >= 1 && type <= SeasonWeeks.Length;

    private static void StartNewChestSeasons(GameSession game)
    {
        for (int type = 1; type <= SeasonWeeks.Length; type++) GetOrStartChestSeason(game, type);
    }

    /// <summary>
    /// Returns the current season of the given type of chests. If a new season has begun, the unopened chests of the last one are
    /// sent by mail.
    /// </summary>
    private static ChestSeason GetOrStartChestSeason(GameSession game, int type)
    {
        int number = game.Today / GetChestSeasonDays(type);
        ChestSeason? lastSeason = game.Save.ChestSeasons.GetValueOrDefault(type);
        if (lastSeason?.Number == number) return lastSeason;

        if (lastSeason != null) SendUnopenedChests(game, type, lastSeason);

        var newSeason = new ChestSeason { Number = number };
        game.Save.ChestSeasons[type] = newSeason;
        return newSeason;
    }

    private static int GetChestSeasonDays(int type) => SeasonWeeks[type - 1] * 7;

    private static void SendUnopenedChests(GameSession game, int type, ChestSeason season)
    {
        IEnumerable<string> rewards = GetEventChestConfigs(game, type)
            .Where(chest => IsChestUnlocked(season, chest) && !season.Opened.Contains(chest.Sort))
            .Select(chest => chest.Award);
        string chestName = GameSession.MarkAsTextKey(ChestNameKeys[type - 1]);
        game.SendUnclaimedRewards("event-chests-left", rewards, chestName);
    }

    private static IEnumerable<BuiltInActivityContentConfig> GetEventChestConfigs(GameSession game, int type) =>
        game.Config.BuiltInActivityContentConfigs.Value?[type]?.Values.AsEnumerable() ?? [];

    /// <summary>Returns the number of diamonds that a player must spend to unlock a chest.</summary>
    private static int GetDiamondsToUnlockChest(BuiltInActivityContentConfig chest) => int.Parse(chest.Value);

    private static bool IsChestUnlocked(ChestSeason season, BuiltInActivityContentConfig chest) =>
        season.Spent >= GetDiamondsToUnlockChest(chest);

    private static GetActivityDiamondStatusReply ListEventChests(GameSession game, int type)
    {
        ChestSeason season = GetOrStartChestSeason(game, type);
        // Seasons are numbered from 1970 and begin at midnight in the server's time zone.
        int seasonLength = GetChestSeasonDays(type) * GameSession.SecondsPerDay;
        int startTime = season.Number * seasonLength - GameSession.TimeZone;
        var reply = new GetActivityDiamondStatusReply
        {
            result = RESULT.RESULT_SUCCESS,
            boxType = (ACT_BOX_TYPE)type,
            boxList = new(),
            startTime = startTime,
            endTime = startTime + seasonLength,
        };

        foreach (BuiltInActivityContentConfig chest in GetEventChestConfigs(game, type))
        {
            RECEIVE_STATUS status = GetEventChestStatus(season, chest);
            reply.boxList.ActBox.Add(new ActBox { boxId = chest.Sort, boxValue = season.Spent, isReward = status });
        }
        return reply;
    }

    private static RECEIVE_STATUS GetEventChestStatus(ChestSeason season, BuiltInActivityContentConfig chest)
    {
        if (season.Opened.Contains(chest.Sort)) return STATUS_RECEIVE;
        return IsChestUnlocked(season, chest) ? STATUS_RECEIVABLE : STATUS_UNRECEIVE;
    }

    private static GetActivityDiamondRewardReply OpenEventChest(GameSession game, GetActivityDiamondReward request)
    {
        int type = (int)request.boxType;
        if (!IsChestType(type)) return new() { result = RESULT.RESULT_FAIL_PARAM };

        ChestSeason season = GetOrStartChestSeason(game, type);
        BuiltInActivityContentConfig? chest =
            game.Config.BuiltInActivityContentConfigs.Value?[type]?.GetValueOrDefault(request.boxId);
        if (chest == null || !IsChestUnlocked(season, chest)) return new() { result = RESULT.RESULT_FAIL_PARAM };

        bool isUnopened = season.Opened.Add(request.boxId);
        if (!isUnopened) return new() { result = RESULT.RESULT_FAIL_PARAM };

        game.Give(CityUtil.GetIntInt(chest.Award));
        return new() { result = RESULT.RESULT_SUCCESS, boxType = request.boxType, boxId = request.boxId };
    }

    /// <summary>
    /// Handles a player's visit to a linked page, or gives the reward for it. The reward can only be claimed after the visit.
    /// </summary>
    private static GetUrlRewardReply HandleLinkReward(GameSession game, GetUrlReward request)
    {
        if (request.urlType is not ("FB" or "Survey")) return new() { result = RESULT.RESULT_FAIL_PARAM };

        // At login, the client asks whether to offer the link. There's neither a fan page nor a survey yet.
        if (request.urlAct == URL_ACT.STATUS_LOGIN) return new() { result = RESULT.ACTIVITY_FAIL_NOTSTART };

        var reply = new GetUrlRewardReply
        {
            result = RESULT.RESULT_SUCCESS,
            urlType = request.urlType,
            urlAct = request.urlAct,
            status = game.Save.Visits.GetValueOrDefault(request.urlType),
        };
        bool isFirstVisit = request.urlAct == URL_ACT.STATUS_JUMP && reply.status == STATUS_UNRECEIVE;
        if (isFirstVisit) reply.status = STATUS_RECEIVABLE;

        bool claimsReward = request.urlAct == URL_ACT.STATUS_REWARD;
        if (claimsReward)
        {
            if (reply.status != STATUS_RECEIVABLE) return new() { result = RESULT.RESULT_FAIL_PARAM };

            reply.itemList = GiveLinkVisitReward(game, request.urlType);
            reply.status = STATUS_RECEIVE;
        }
        game.Save.Visits[request.urlType] = reply.status;
        return reply;
    }

    private static ItemManager GiveLinkVisitReward(GameSession game, string linkType)
    {
        string amountKey = linkType == "FB" ? "FBReward" : "SurveyReward";
        var diamonds = new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, game.Config.GetCoefficient(amountKey));
        var items = new ItemManager();
        items.item.AddRange(game.Give([diamonds]));
        return items;
    }
}
