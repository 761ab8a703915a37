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
            itemList = GetItems(game),
            giftLevel = GetStars(game),
            status = GetStatus(game),
        });
        rules.On<GetAllianceGift, GetAllianceGiftReply>((game, _) => ClaimGift(game));
    }

    private static RECEIVE_STATUS GetStatus(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return RECEIVE_STATUS.STATUS_UNRECEIVE;

        bool isClaimed = game.GetDailyCount(GiftKey) > 0;
        return isClaimed ? RECEIVE_STATUS.STATUS_RECEIVE : RECEIVE_STATUS.STATUS_RECEIVABLE;
    }

    private static GetAllianceGiftReply ClaimGift(GameSession game)
    {
        if (GetStatus(game) != RECEIVE_STATUS.STATUS_RECEIVABLE) return new() { result = RESULT.ALLIANCE_FAIL_GIFT };

        game.AddToDailyCount(GiftKey);
        ItemManager items = GetItems(game);
        game.Give(items.item.Select(item => new IntInt(item.configId, item.count)));
        return new() { result = RESULT.RESULT_SUCCESS, itemList = items, giftLevel = GetStars(game) };
    }

    private static int GetStars(GameSession game)
    {
        int members = AllianceMembers.GetOthers(game).Count + 1;
        return Math.Clamp(members / MembersPerStar, 1, MaxStars);
    }

    private static ItemManager GetItems(GameSession game)
    {
        var items = new ItemManager();
        items.item.AddRange(CityUtil.GetItems(game.Config.AllianceBossInfoConfigs.Value![GetStars(game)]!.KillAward));
        return items;
    }
}
