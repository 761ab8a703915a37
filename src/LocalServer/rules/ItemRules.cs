using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The bag: listing, using and selling items.</summary>
internal static class ItemRules
{
    public static void Register(RuleBook rules)
    {
        rules.On<GetItemList, GetItemListReply>((game, _) =>
        {
            var reply = new GetItemListReply { result = RESULT.RESULT_SUCCESS, item = new() };
            reply.item.item.AddRange(game.Save.Items);
            return reply;
        });
    }
}
