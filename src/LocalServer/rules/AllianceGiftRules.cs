using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The alliance's daily gift. It's better if there are more members.</summary>
internal static class AllianceGiftRules
{
    private const string GiftKey = "allianceGift";
    private const int MaxStars = 5;

    public static void Register(RuleBook rules)
    {
        rules.On<GetAllianceGiftList, GetAllianceGiftListReply>((game, _) => new()
        {
            result = RESULT.RESULT_SUCCESS, itemList = GetItems(game), giftLevel = GetStars(game),
            status = game.Save.Alliance.Own == null ? RECEIVE_STATUS.STATUS_UNRECEIVE
                : game.GetDailyCount(GiftKey) == 0 ? RECEIVE_STATUS.STATUS_RECEIVABLE : RECEIVE_STATUS.STATUS_RECEIVE,
        });
        rules.On<GetAllianceGift, GetAllianceGiftReply>((game, _) =>
        {
            if (game.Save.Alliance.Own == null || game.GetDailyCount(GiftKey) > 0)
                return new() { result = RESULT.ALLIANCE_FAIL_GIFT };
            game.AddToDailyCount(GiftKey);
            ItemManager items = GetItems(game);
            game.Give(items.item.Select(item => new IntInt(item.configId, item.count)));
            return new() { result = RESULT.RESULT_SUCCESS, itemList = items, giftLevel = GetStars(game) };
        });
    }

    private static int GetStars(GameSession game) =>
        Math.Clamp((AllianceMembers.GetOthers(game).Count + 1) / MaxStars, 1, MaxStars);

    private static ItemManager GetItems(GameSession game)
    {
        var items = new ItemManager();
        items.item.AddRange(CityUtil.GetItems(game.Config.AllianceBossInfoConfigs.Value![GetStars(game)]!.KillAward));
        return items;
    }
}
