/*
 * Answers two client requests, one that shows the alliance gift and one that claims it. Both
 * derive the star level from the current member count and use it to look up the items, so neither
 * level nor items are saved. The daily count under one key records the claim and decides the
 * status.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Gives the alliance's daily gift. The more members there are, the better the gift is.</summary>
internal static class AllianceGiftRules
{
    /// <summary>
    /// Key for <see cref="GameSession.GetDailyCount"/>, which returns how often the player has claimed the gift today.
    /// </summary>
    private const string GiftKey = "allianceGift";

    private const int MembersPerStar = 5;
    private const int MaxStars = 5;

    public static void Register(RuleBook rules)
    {
        rules.On<GetAllianceGiftList, GetAllianceGiftListReply>((game, _) => new()
        {
            result = RESULT.RESULT_SUCCESS,
            itemList = GetAllianceGiftItems(game),
            giftLevel = GetAllianceGiftStars(game),
            status = GetAllianceGiftStatus(game),
        });
        rules.On<GetAllianceGift, GetAllianceGiftReply>((game, _) => ClaimAllianceGift(game));
    }

    private static RECEIVE_STATUS GetAllianceGiftStatus(GameSession game)
    {
        // Without an alliance, the list request still succeeds, but this status makes a claim
        // fail.
        if (game.Save.Alliance.Own == null) return RECEIVE_STATUS.STATUS_UNRECEIVE;

        bool isClaimed = game.GetDailyCount(GiftKey) > 0;
        return isClaimed ? RECEIVE_STATUS.STATUS_RECEIVE : RECEIVE_STATUS.STATUS_RECEIVABLE;
    }

    private static GetAllianceGiftReply ClaimAllianceGift(GameSession game)
    {
        if (GetAllianceGiftStatus(game) != RECEIVE_STATUS.STATUS_RECEIVABLE) return new() { result = RESULT.ALLIANCE_FAIL_GIFT };

        // From here on, the status is STATUS_RECEIVE, so another claim on the same day is refused.
        game.AddToDailyCount(GiftKey);
        ItemManager items = GetAllianceGiftItems(game);
        game.Give(items.item.Select(item => new IntInt(item.configId, item.count)));
        return new() { result = RESULT.RESULT_SUCCESS, itemList = items, giftLevel = GetAllianceGiftStars(game) };
    }

    private static int GetAllianceGiftStars(GameSession game)
    {
        int members = AllianceMembers.GetOtherMembers(game).Count + 1;
        // The division rounds down: 4 members give 0, raised to 1 star; 14 give 2; 25 or more give
        // 5.
        return Math.Clamp(members / MembersPerStar, 1, MaxStars);
    }

    private static ItemManager GetAllianceGiftItems(GameSession game)
    {
        var items = new ItemManager();
        // Stars serve as the row key, so the table needs rows 1 to 5.
        items.item.AddRange(CityUtil.GetItems(game.Config.AllianceBossInfoConfigs.Value![GetAllianceGiftStars(game)]!.KillAward));
        return items;
    }
}
