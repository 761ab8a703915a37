/*
 * Answers a GetBattleSeed request with success, a random seed of at least 1 and a new fight ID,
 * and repeats the requested chapter, dungeon and node.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Gives each fight its seed.</summary>
internal static class BattleRules
{
    public static void Register(RuleBook rules) => rules.On<GetBattleSeed, GetBattleSeedReply>((game, request) => new()
    {
        result = RESULT.RESULT_SUCCESS,
        seed = Random.Shared.Next(1, int.MaxValue),
        warId = game.NewId(),
        chapterId = request.chapterId,
        dungeonId = request.dungeonId,
        nodeId = request.nodeId,
    });
}
