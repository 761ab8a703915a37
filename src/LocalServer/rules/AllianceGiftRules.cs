using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The alliance's daily gift. It's better if there are more members.</summary>
internal static class AllianceGiftRules
{
    private const string Gift = "allianceGift";
    private const int MostStars = 5;

    public static void Register(RuleBook rules)
    {
        rules.On<GetAllianceGiftList, GetAllianceGiftListReply>((game, _) => new()
        {
            result = RESULT.RESULT_SUCCESS, itemList = Items(game), giftLevel = Stars(game),
            status = game.Save.Alliance.Own == null ? RECEIVE_STATUS.STATUS_UNRECEIVE
                : game.GetDailyCount(Gift) == 0 ? RECEIVE_STATUS.STATUS_RECEIVABLE : RECEIVE_STATUS.STATUS_RECEIVE,
        });
        rules.On<GetAllianceGift, GetAllianceGiftReply>((game, _) =>
        {
            if (game.Save.Alliance.Own == null || game.GetDailyCount(Gift) > 0)
                return new() { result = RESULT.ALLIANCE_FAIL_GIFT };
            game.AddToDailyCount(Gift);
            ItemManager items = Items(game);
            game.Give(items.item.Select(item => new IntInt(item.configId, item.count)));
            return new() { result = RESULT.RESULT_SUCCESS, itemList = items, giftLevel = Stars(game) };
        });
    }

    private static int Stars(GameSession game) =>
        Math.Clamp((AllianceMembers.Others(game).Count + 1) / MostStars, 1, MostStars);

    private static ItemManager Items(GameSession game)
    {
        var items = new ItemManager();
        items.item.AddRange(CityUtil.GetItems(game.Config.AllianceBossInfoConfigs.Value![Stars(game)]!.KillAward));
        return items;
    }
}
