using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public DailyCopyMgr DailyCopyMgr => field ??= new();

    /// <summary>The trial whose nodes were opened last.</summary>
    public DailyCopyData2? curDailyCopyData { get; set; }

    /// <summary>Reports the result of a fight in a daily trial.</summary>
    public void GetDailyBattleReward(int type, FightOutcome outcome)
    {
        // Trials don't have star ratings, so every victory counts as three stars. If the fight was lost, the server expects a
        // code instead of stars: 0 for a defeat, or −1 if the player has withdrawn.
        int starsOrCode = outcome.Won ? CampaignRules.StarsPerNode : outcome.ReportedStars;
        var request = new GetDailyBattleReward { dungeonType = type, star = starsOrCode };
        FightControllerBase controller = FightUtil.FightContr;
        NetworkManager.Instance.Send<GetDailyBattleRewardReply>(
            new ClientMessage { getDailyBattleReward = request },
            reply =>
            {
                PVEMessage.ShowResult(controller, reply.itemList, reply.star);
                bool isVictory = reply.star > 0;
                if (isVictory) DailyCopyMgr.OnCopyComplete(type);
            },
            onFailure: result =>
            {
                PVEMessage.ShowResult(controller, rewards: null, stars: 0);
                ServerMessages.ShowError(result);
            });
    }

    [Subscribes]
    private void RegisterTrials() => ServerMessages.On<GetDailyDungeonReply>(DailyCopyMgr.Init, ServerMessages.ShowError);
}
