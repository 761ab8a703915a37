using Common;

namespace VelkGame.LocalServer;

/// <summary>The frames for a portrait that a player earns in the arena and by his VIP level. He keeps them if he falls back.</summary>
internal static class FrameRules
{
    public static void Register(RuleBook rules) => rules.AfterRequests(game =>
    {
        if (Unlock(game)) game.PushUser();
    });

    /// <summary>Hands over what the player has earned by now; false if there is nothing new.</summary>
    public static bool Unlock(GameSession game)
    {
        List<avatarFrameUnlockList> owned = game.Save.User.avatarFrameUnlockList;
        int grade = ArenaRanks.Grade(game.Config, game.Save.Arena.BestCups).DanGrading, vip = game.Vip?.VipLevel ?? 0;
        int[] earned =
        [
            .. from head in game.Config.PlayerHeadConfigs.Value!.Values
               let condition = HeadItemData.Condition(head)
               where condition.By == HeadUnlock.ArenaGrade && grade >= condition.Level
                   || condition.By == HeadUnlock.VipLevel && vip >= condition.Level
               where !owned.Exists(unlocked => unlocked.avatarId == head.HeadID)
               select head.HeadID,
        ];
        owned.AddRange(earned.Select(frame => new avatarFrameUnlockList { avatarId = frame }));
        return earned.Length > 0;
    }
}
