using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Unlocks portrait frames. Some are free, and others are earned permanently with an arena grade or a VIP level.
/// </summary>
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
        List<avatarFrameUnlockList> unlocked = game.Save.User.avatarFrameUnlockList;
        int vipLevel = game.Vip?.VipLevel ?? 0;
        PlayerHeadConfig[] newFrames =
            [.. GetUnlockedFrames(game.Config, game.Save.Arena.BestCups, vipLevel).Where(IsNew)];
        if (newFrames.Length == 0) return;

        unlocked.AddRange(newFrames.Select(frame => new avatarFrameUnlockList { avatarId = frame.HeadID }));
        game.PushPlayerProfile();

        bool IsNew(PlayerHeadConfig frame)
        {
            bool isFree = HeadItemData.GetUnlockCondition(frame).By == HeadUnlock.Free;
            return !isFree && !unlocked.Exists(entry => entry.avatarId == frame.HeadID);
        }
    }

    /// <summary>Returns the portrait frames that a player with the given cups and VIP level has unlocked.</summary>
    public static IEnumerable<PlayerHeadConfig> GetUnlockedFrames(ConfigDataMgr config, int bestCups, int vipLevel)
    {
        int grade = ArenaRanks.GetGrade(config, bestCups).DanGrading;
        return config.PlayerHeadConfigs.Value!.Values.Where(head => head.Type == HeadItemData.FrameType && IsFrameUnlocked(head));

        bool IsFrameUnlocked(PlayerHeadConfig frame)
        {
            (HeadUnlock condition, int level) = HeadItemData.GetUnlockCondition(frame);
            return condition switch
            {
                HeadUnlock.Free => true,
                HeadUnlock.ArenaGrade => grade >= level,
                HeadUnlock.VipLevel => vipLevel >= level,
                _ => false,
            };
        }
    }
}
