using Common;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Base class for tests of the alliance screen. At first, the player isn't in an alliance.</summary>
public abstract class AllianceScreens : IDisposable
{
    protected AllianceScreens()
    {
        Game.Online.WaitUntil(() => Model.Alliances.Count > 0);
        Screens.Open(ComDef.AllianceUI, push: true);
        Hall = Panel<UI_Canvas_Alliance>(ComDef.AllianceUI);
        // The screen first requests the player's alliance and, because there is none, then a list of alliances.
        Game.Online.WaitForReplies();
        Game.Online.WaitForReplies();
        Game.App.Step(1);
    }

    protected MainScreenGame Game { get; } = new(server =>
    {
        server.Save.World.Seed = 7;
        server.Save.User.level = 30;
        foreach (Building building in server.Save.City.Buildings)
            building.level = 8;
    });

    protected UI_Canvas_Alliance Hall { get; }

    protected static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;
    protected static UIManager Screens => UIManager.Instance;
    protected static Alliance OwnAlliance => Model.MyAllianceInfoData.alliance!;
    protected static List<AllianceMember> Members => Model.MyAllianceInfoData.allianceMembers;

    public void Dispose() => Game.Dispose();

    /// <summary>Creates an alliance called Nightwatch, with some other members.</summary>
    protected void CreateAlliance(int otherMembers, ALLIANCE_JOIN_TYPE joinType = ALLIANCE_JOIN_TYPE.PUBLIC_JOIN)
    {
        Model.SetAllianceCreate(new() { allianceName = "Nightwatch", joinType = joinType });
        Game.Online.WaitUntil(() => Model.haveAlliance);
        Game.Online.Server.Edit(server =>
        {
            int[] newMembers = [.. server.World.Players.Where(player => player.Alliance == null)
                .Take(otherMembers).Select(player => player.Id)];
            foreach (int id in newMembers)
                AllianceSimulation.AddAllianceMember(server, id);
        });
        ReloadAlliance();
        Game.Online.WaitUntil(() => Members.Count == otherMembers + 1);
        Game.App.Step(1);
    }

    protected void JoinPublicAlliance()
    {
        Alliance alliance = Model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN);
        Model.SetAllianceJoin(alliance.allianceId);
        Game.Online.WaitUntil(() => Model.haveAlliance);
    }

    protected static void ReloadAlliance() => Model.GetAllianceInfo(isMy: true, allianceId: 0);

    /// <summary>Removes the player from the alliance, as if its leader had done it.</summary>
    protected void RemovePlayer()
    {
        // Wait for the replies to all earlier requests. Otherwise, a late reply could put the player back into the alliance.
        Game.Online.WaitForReplies();
        Game.Online.Server.Edit(server => server.Save.Alliance = new AllianceSave());
        var news = new Server.GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = ChatModel.AllianceRoom };
        news.messageList.Add(new()
        {
            messageId = int.MaxValue,
            messageType = MESSAGE_TYPE.MSG_ALLIANCE,
            messageText = "AllianceMessage_5",
            sender = new() { id = PlayerContext.UserBase.UserID, name = PlayerContext.UserBase.Nickname! },
        });
        MessagePublisher.Instance.RaiseEvent(news);
        Game.Online.WaitUntil(() => !Model.haveAlliance);
    }

    protected UI_Canvas_AllianceSetting OpenSettings()
    {
        Game.Tap(Hall.m_AllianceSettingBtn);
        Game.App.Step(1);
        return Panel<UI_Canvas_AllianceSetting>(ComDef.AllianceSettingUI);
    }

    /// <summary>Waits for the gift that pops up when the player returns to the alliance screen, and closes it.</summary>
    protected void CloseGift()
    {
        WaitForGift();
        Game.App.Click(375, 1000).Step(1);
    }

    protected PVP.UI_RankRewardTip WaitForGift()
    {
        Game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.JumpItemUI));
        // The gift can't be closed before its animation ends.
        Game.App.Step(3);
        return Panel<PVP.UI_RankRewardTip>(ComDef.JumpItemUI);
    }

    /// <summary>Taps OK in the message box that's about to open.</summary>
    protected void Confirm()
    {
        Game.App.Step(0.5);
        Game.TapOk();
        Game.App.Step(0.5);
    }
}
