using Client;
using Common;
using Server;

namespace VelkGame;

// Requests for starting campaign fights and reporting their results.
public sealed partial class PVEMessage
{
    private const string WarReport = "abc";

    /// <summary>Asks the server to start a fight at a node, and then enters the fight.</summary>
    public void SendGetBattleSeed(FightSetup fight)
    {
        // Clouds cover the screen until the fight is ready.
        GameSceneMgr.CloudHold();
        var request = new GetBattleSeed { chapterId = fight.ChapterId, dungeonId = fight.DungeonId, nodeId = fight.NodeId };
        NetworkManager.Instance.Send<GetBattleSeedReply>(
            new ClientMessage { getBattleSeed = request },
            reply =>
            {
                FightUtil.serverDifficulty = reply.difficulty;
                PveFights.Enter(fight);
            },
            onFailure: result =>
            {
                ServerMessages.ShowError(result);
                PveFights.ShowMapAgain();
            });
    }

    /// <summary>Reports the result of a fight at a node.</summary>
    public void SendGetPveBattleReward(FightSetup fight, FightOutcome outcome)
    {
        var request = new GetPveBattleReward
        {
            chapterId = fight.ChapterId,
            dungeonId = fight.DungeonId,
            nodeId = fight.NodeId,
            star = outcome.ReportedStars,
            warReport = WarReport,
        };
        FightControllerBase controller = FightUtil.FightContr;
        NetworkManager.Instance.Send<GetPveBattleRewardReply>(
            new ClientMessage { getPveBattleReward = request }, ApplyResult, HandleRejectedResult);

        void ApplyResult(GetPveBattleRewardReply reply)
        {
            ShowResult(controller, reply.itemList, reply.star);
            bool isVictory = reply.star >= 1;
            if (!isVictory) return;

            Map.chapterMap.GetValueOrDefault(reply.unlockChapterID)?.UnlockAsNew();
            Map.GetDungeonById(reply.unlockDungeonID)?.UnlockAsNew();
            // Reload everything that the victory may have changed.
            Send(fight.ChapterId, fight.DungeonId);
        }
    }

    /// <summary>Reloads the campaign data that a victory can change.</summary>
    public void Send(int chapterId, int dungeonId)
    {
        SendGetPveChapter();
        SendGetPveDungeon(chapterId);
        SendGetPveDungeonNode(chapterId, dungeonId);
    }

    /// <summary>Reports the result of a tutorial fight.</summary>
    public void SendGetPveBattleRewardForNew(FightSetup fight, FightOutcome outcome)
    {
        var request = new GetPveBattleRewardforNew
        {
            chapterId = fight.ChapterId,
            dungeonId = fight.DungeonId,
            nodeId = fight.NodeId,
            star = outcome.Won ? outcome.Stars : 0,
        };
        FightControllerBase controller = FightUtil.FightContr;
        NetworkManager.Instance.Send<GetPveBattleRewardforNewReply>(
            new ClientMessage { getPveBattleRewardforNew = request },
            reply => ShowResult(controller, reply.itemList, reply.star),
            HandleRejectedResult);
    }

    /// <summary>Stores the rewards of a fight and opens the result screen.</summary>
    /// <param name="controller">Controller of the fight that the result belongs to.</param>
    internal static void ShowResult(FightControllerBase controller, ItemManager? rewards, int stars)
    {
        // If the reply was late, the player may have left that fight, and may be waiting for the result of another one.
        bool isInOtherFight = FightUtil.Session.isInFight && FightUtil.FightContr != controller;
        if (isInOtherFight) return;

        bool isVictory = stars > 0;
        // FightCopyOver ends the wait for the server's reply, or returns false if the player is already in another fight.
        bool canShowResult = FightUtil.FightCopyOver(isVictory);
        if (!canShowResult) return;

        WorldMap.Instance.SetDrop(rewards?.item ?? []);
        // The result screen reads the number of stars from here.
        FightUtil.fightStart = stars;
        EventManager.Brocast(isVictory ? EventNameConstant.EventOnOpenPveWinTask : EventNameConstant.EventOnOpenPveLoseTask);
    }

    /// <summary>Tells the player why the server rejected the result of a fight, and shows the fight as lost.</summary>
    private static void HandleRejectedResult(RESULT result)
    {
        // FightCopyOver ends the wait for the server's reply, or returns false if the player is already in another fight.
        bool canShowResult = FightUtil.FightCopyOver(isSuccess: false);
        ServerMessages.ShowError(result);
        if (!canShowResult) return;

        FightUtil.fightStart = 0;
        UIManager.Instance.Open(ComDef.PveLoseUITask, push: true);
    }
}
