using Common;

namespace VelkGame.LocalServer;

/// <summary>Portrait frames. Some are free, and others are unlocked permanently by an arena grade or a VIP level.</summary>
internal static class FrameRules
{
    public static void Register(RuleBook rules)
    {
        // Run this before requests, too, so that the reply to a login includes new frames.
        rules.OnTimePassed(UnlockFrames);
        rules.AfterRequests(UnlockFrames);
    }

    /// <summary>Unlocks the frames that the player has earned.</summary>
    private static void UnlockFrames(GameSession game)
    {
        List<avatarFrameUnlockList> owned = game.Save.User.avatarFrameUnlockList;
        avatarFrameUnlockList[] earned =
        [
            .. from frame in GetUnlockedFrames(game.Config, game.Save.Arena.BestCups, game.Vip?.VipLevel ?? 0)
               where HeadItemData.GetUnlockCondition(frame).By != HeadUnlock.Free
                   && !owned.Exists(unlocked => unlocked.avatarId == frame.HeadID)
               select new avatarFrameUnlockList { avatarId = frame.HeadID },
        ];
        owned.AddRange(earned);
        if (earned.Length > 0) game.PushUser();
    }

    /// <summary>Returns the portrait frames for a player with these cups and this VIP level.</summary>
    public static IEnumerable<PlayerHeadConfig> GetUnlockedFrames(ConfigDataMgr config, int bestCups, int vip)
    {
        int grade = ArenaRanks.Grade(config, bestCups).DanGrading;
        return
            from head in config.PlayerHeadConfigs.Value!.Values
            where head.Type == HeadItemData.FrameType
            let condition = HeadItemData.GetUnlockCondition(head)
            where condition.By switch
            {
                HeadUnlock.Free => true,
                HeadUnlock.ArenaGrade => grade >= condition.Level,
                HeadUnlock.VipLevel => vip >= condition.Level,
                _ => false,
            }
            select head;
    }
}
