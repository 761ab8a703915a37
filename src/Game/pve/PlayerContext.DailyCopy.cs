using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Tells how a fight in a daily copy ended.</summary>
    public void GetDailyBattleReward(int type, FightOutcome outcome)
    {
        // Copies know no stars: a victory is a whole one.
        var request = new GetDailyBattleReward { dungeonType = type, star = outcome.Won ? 3 : outcome.Reported };
        NetworkManager.Instance.Send<GetDailyBattleRewardReply>(
            new ClientMessage { getDailyBattleReward = request },
            reply => PVEMessage.ShowResult(reply.itemList, reply.star),
            _ => PVEMessage.ShowResult(null, 0));
    }
}
