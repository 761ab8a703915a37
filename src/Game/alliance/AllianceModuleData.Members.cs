using Client;
using Common;
using Server;

namespace VelkGame;

// Managing the alliance and its members.
public sealed partial class AllianceModuleData
{
    /// <summary>The settings that the player saved last.</summary>
    private SetAllianceSetup? _savedSettings;

    /// <summary>
    /// Saves the alliance's settings. If the player isn't allowed to change them anymore, the settings screen closes.
    /// </summary>
    public void SetAllianceSetup(SetAllianceSetup request)
    {
        request.allianceId = AllianceId;
        // Use the new settings right away, because the player may change others before the server replies. If the server refuses
        // the change, reloading the alliance restores the old settings.
        _savedSettings = request;
        if (MyAllianceInfoData.alliance != null)
            AllianceSettings.Apply(request, MyAllianceInfoData.alliance);
        NetworkManager.Instance.Send<SetAllianceSetupReply>(
            new ClientMessage { setAllianceSetup = request },
            _ =>
            {
                TipsUtil.OpenTips(Texts.ChangesSaved);
                LoadOwnAlliance();
            },
            result => HandleRefusal(result, EventNameConstant.EventCloseAllianceSetting));
    }

    /// <summary>Applies the settings that the player saved last, unless the server has replied to them or skipped them.</summary>
    private void ApplyPendingSettings()
    {
        bool arePending = NetworkManager.Instance.IsPending(request => request.setAllianceSetup != null);
        Alliance? alliance = MyAllianceInfoData.alliance;
        if (arePending && alliance != null && alliance.allianceId == _savedSettings?.allianceId)
            AllianceSettings.Apply(_savedSettings, alliance);
    }

    /// <summary>Returns a request with the current settings, so that the caller only has to change some of them.</summary>
    public SetAllianceSetup CreateSettingsRequest()
    {
        Alliance alliance = MyAllianceInfoData.alliance ?? new();
        SetAllianceSetup request = ProtocolSerializer.ConvertTo<SetAllianceSetup>(alliance);
        // Copy the flag separately, because its field is spelled differently in the request.
        request.allianceFlag = alliance.allianceflag;
        return request;
    }

    public void GetAllianceJoinList() => NetworkManager.Instance.Send<GetAllianceJoinListReply>(
        new ClientMessage { getAllianceJoinList = new() { allianceId = AllianceId } },
        reply =>
        {
            // This list may still contain an applicant that the player has just decided on. It's reloaded after the decision.
            if (NetworkManager.Instance.IsPending(request => request.setAllianceJoinAdmin != null)) return;

            ApplyJoinMembers = reply.allianceMember;
            EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceApplyJoin);
        },
        ServerMessages.LogError);

    /// <summary>Accepts or rejects an application and removes it from the list right away.</summary>
    /// <param name="userId">ID of the applicant; 0 for all applicants.</param>
    public void SetAllianceJoinAdmin(int userId, ALLIANCE_JOIN_STATE decision)
    {
        bool isForAll = userId == 0;
        ApplyJoinMembers.RemoveAll(applicant => isForAll || applicant.userId == userId);
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceApplyData);

        var request = new SetAllianceJoinAdmin { allianceId = AllianceId, userId = userId, applyState = decision };
        NetworkManager.Instance.Send<SetAllianceJoinAdminReply>(
            new ClientMessage { setAllianceJoinAdmin = request }, OnAccepted, OnRefused);

        void OnAccepted(SetAllianceJoinAdminReply reply)
        {
            TipsUtil.OpenTips(Texts.ApplicationHandled);
            LoadOwnAlliance();
        }

        void OnRefused(RESULT result)
        {
            // The server reports a full alliance with a code that normally stands for text of the wrong length.
            bool isAllianceFull = result == RESULT.ACCOUNT_FAIL_LENGTH;
            if (isAllianceFull)
                TipsUtil.OpenTips(Texts.ListFull);
            else if (result == RESULT.ALLIANCE_FAIL_JOINED)
                TipsUtil.OpenTips(Texts.AlreadyInAlliance);
            else
                HandleRefusal(result, EventNameConstant.EventCloseAllianceApplyToJoin);
            GetAllianceJoinList();
        }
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
    /// Reloads the alliance after a member was removed or has a new rank. Also reloads the member's profile if it's the last one
    /// that the player opened.
    /// </summary>
    private void OnMemberChanged(int userId)
    {
        TipsUtil.OpenTips(Texts.DoneInAlliance);
        LoadOwnAlliance();
        if (PlayerContext.Instance.PlayerInfo.userId == userId)
            PlayerContext.Instance.GetPlayerInfo(userId, targetIsRobot: false);
    }

    /// <summary>
    /// Tells the player why the server has refused a request. If the player no longer has permission to manage the alliance,
    /// closes the panel that sent the request.
    /// </summary>
    /// <param name="closeEvent">Name of the event that closes the panel.</param>
    private void HandleRefusal(RESULT result, string closeEvent)
    {
        ServerMessages.ShowError(result);
        LoadOwnAlliance();
        if (result == RESULT.ALLIANCE_FAIL_POWER)
            EventManager.Brocast(closeEvent);
    }
}
