using Client;
using Common;
using Server;

namespace VelkGame;

// Managing the alliance and its members.
public sealed partial class AllianceModuleData
{
    /// <summary>
    /// Saves the alliance's settings. If the player isn't allowed to change them anymore, the settings screen closes.
    /// </summary>
    public void SetAllianceSetup(SetAllianceSetup request)
    {
        request.allianceId = AllianceId;
        // Show the new notice right away. If the server refuses it, reloading the alliance brings back the old one.
        MyAllianceInfoData.alliance?.allianceNotice = request.allianceNotice;
        NetworkManager.Instance.Send<SetAllianceSetupReply>(
            new ClientMessage { setAllianceSetup = request },
            _ =>
            {
                TipsUtil.OpenTips(Texts.ChangesSaved);
                GetAllianceInfo(isMy: true, 0);
            },
            result => HandleRefusal(result, EventNameConstant.EventCloseAllianceSetting));
    }

    /// <summary>Returns a request with the current settings, so that the caller only has to change some of them.</summary>
    public SetAllianceSetup GetSettings()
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

    /// <summary>Accepts or rejects an application and removes it from the list right away.</summary>
    /// <param name="userId">ID of the applicant; 0 for all applicants.</param>
    public void SetAllianceJoinAdmin(int userId, ALLIANCE_JOIN_STATE decision)
    {
        ApplyJoinMembers.RemoveAll(applicant => userId == 0 || applicant.userId == userId);
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceApplyData);
        NetworkManager.Instance.Send<SetAllianceJoinAdminReply>(
            new ClientMessage { setAllianceJoinAdmin = new() { allianceId = AllianceId, userId = userId, applyState = decision } },
            _ =>
            {
                TipsUtil.OpenTips(Texts.ApplicationHandled);
                GetAllianceInfo(isMy: true, 0);
            },
            result =>
            {
                if (result == RESULT.ACCOUNT_FAIL_LENGTH) TipsUtil.OpenTips(Texts.ListFull);
                else if (result == RESULT.ALLIANCE_FAIL_JOINED) TipsUtil.OpenTips(Texts.AlreadyInAlliance);
                else HandleRefusal(result, EventNameConstant.EventCloseAllianceApplyToJoin);
                GetAllianceJoinList();
            });
    }

    /// <summary>Promotes or demotes a member by one rank.</summary>
    public void SetAlliancePower(int userId, ALLIANCE_SET_POWER power) => NetworkManager.Instance.Send<SetAlliancePowerReply>(
        new ClientMessage { SetAlliancePower = new() { allianceId = AllianceId, memberId = userId, PowerLevel = power } },
        _ => OnMemberChanged(userId));

    /// <summary>Makes a member the new leader.</summary>
    public void SetAllianceAdmin(int userId) => NetworkManager.Instance.Send<SetAllianceAdminReply>(
        new ClientMessage { setAllianceAdmin = new() { allianceId = AllianceId, adminUserId = userId } },
        _ => OnMemberChanged(userId));

    public void SetAllianceKickout(int userId) => NetworkManager.Instance.Send<SetAllianceKickoutReply>(
        new ClientMessage { setAllianceKickout = new() { allianceId = AllianceId, kickUserId = userId } },
        _ =>
        {
            EventManager.Brocast(EventNameConstant.EventClosePlayerInfoInfo);
            OnMemberChanged(userId);
        });

    /// <summary>
    /// Reloads the alliance after a member has changed, and the member's profile if it's the one that was viewed last.
    /// </summary>
    private void OnMemberChanged(int userId)
    {
        TipsUtil.OpenTips(Texts.DoneInAlliance);
        GetAllianceInfo(isMy: true, 0);
        if (PlayerContext.Instance.PlayerInfo.userId == userId)
            PlayerContext.Instance.GetPlayerInfo(userId, targetIsRobot: false);
    }

    private void HandleRefusal(RESULT result, string closeEvent)
    {
        ServerMessages.ShowError(result);
        GetAllianceInfo(isMy: true, 0);
        if (result == RESULT.ALLIANCE_FAIL_POWER) EventManager.Brocast(closeEvent);
    }
}
