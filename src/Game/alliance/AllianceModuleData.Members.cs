using Client;
using Common;
using Server;

namespace VelkGame;

// What leaders and officers do with the others and with the alliance.
public sealed partial class AllianceModuleData
{
    /// <summary>Changes the alliance's settings. Who may not any more is led out of them.</summary>
    public void SetAllianceSetup(SetAllianceSetup form)
    {
        form.allianceId = AllianceId;
        // The board shows the notice at once; a refusal brings the old one back.
        MyAllianceInfoData.alliance?.allianceNotice = form.allianceNotice;
        NetworkManager.Instance.Send<SetAllianceSetupReply>(
            new ClientMessage { setAllianceSetup = form },
            _ =>
            {
                TipsUtil.OpenTips(Texts.ChangesSaved);
                GetAllianceInfo(isMy: true, 0);
            },
            result => Refuse(result, EventNameConstant.EventCloseAllianceSetting));
    }

    /// <summary>The settings as they are, to change some of them.</summary>
    public SetAllianceSetup Settings()
    {
        Alliance now = MyAllianceInfoData.alliance ?? new();
        SetAllianceSetup form = ProtocolSerializer.As<SetAllianceSetup>(now);
        form.allianceFlag = now.allianceflag;
        return form;
    }

    public void GetAllianceJoinList() => NetworkManager.Instance.Send<GetAllianceJoinListReply>(
        new ClientMessage { getAllianceJoinList = new() { allianceId = AllianceId } },
        reply =>
        {
            ApplyJoinMembers = reply.allianceMember;
            EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceApplyJoin);
        },
        ServerMessages.LogError);

    /// <summary>Answers an application, or with 0 all of them. They go from the list at once.</summary>
    public void SetAllianceJoinAdmin(int userId, ALLIANCE_JOIN_STATE answer)
    {
        ApplyJoinMembers.RemoveAll(applicant => userId == 0 || applicant.userId == userId);
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceApplyData);
        NetworkManager.Instance.Send<SetAllianceJoinAdminReply>(
            new ClientMessage { setAllianceJoinAdmin = new() { allianceId = AllianceId, userId = userId, applyState = answer } },
            _ =>
            {
                TipsUtil.OpenTips(Texts.ApplicationHandled);
                GetAllianceInfo(isMy: true, 0);
            },
            result =>
            {
                if (result == RESULT.ACCOUNT_FAIL_LENGTH) TipsUtil.OpenTips(Texts.ListFull);
                else if (result == RESULT.ALLIANCE_FAIL_JOINED) TipsUtil.OpenTips(Texts.AlreadyInAlliance);
                else Refuse(result, EventNameConstant.EventCloseAllianceApplyToJoin);
                GetAllianceJoinList();
            });
    }

    /// <summary>Raises or lowers a member by a rank.</summary>
    public void SetAlliancePower(int userId, ALLIANCE_SET_POWER power) => NetworkManager.Instance.Send<SetAlliancePowerReply>(
        new ClientMessage { SetAlliancePower = new() { allianceId = AllianceId, memberId = userId, PowerLevel = power } },
        _ => Ordered(userId));

    /// <summary>Hands the lead over.</summary>
    public void SetAllianceAdmin(int userId) => NetworkManager.Instance.Send<SetAllianceAdminReply>(
        new ClientMessage { setAllianceAdmin = new() { allianceId = AllianceId, adminUserId = userId } },
        _ => Ordered(userId));

    public void SetAllianceKickout(int userId) => NetworkManager.Instance.Send<SetAllianceKickoutReply>(
        new ClientMessage { setAllianceKickout = new() { allianceId = AllianceId, kickUserId = userId } },
        _ =>
        {
            EventManager.Brocast(EventNameConstant.EventClosePlayerInfoInfo);
            Ordered(userId);
        });

    /// <summary>Shows the member's card and the alliance as they are now.</summary>
    private void Ordered(int userId)
    {
        TipsUtil.OpenTips(Texts.DoneInAlliance);
        GetAllianceInfo(isMy: true, 0);
        if (PlayerContext.Instance.PlayerInfo.userId == userId)
            PlayerContext.Instance.GetPlayerInfo(userId, targetIsRobot: false);
    }

    private void Refuse(RESULT result, string closes)
    {
        ServerMessages.ShowError(result);
        GetAllianceInfo(isMy: true, 0);
        if (result == RESULT.ALLIANCE_FAIL_POWER) EventManager.Brocast(closes);
    }
}
