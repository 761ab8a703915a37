using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>
/// The player's alliance, the alliance whose details the player is viewing, and the results of the last search.
/// </summary>
public sealed partial class AllianceModuleData
{
    public const int Leader = 1, Officer = 2;

    private static readonly string[] positions = [Texts.Leader, Texts.Deputy, Texts.Elder, Texts.Member];

    private int _nextPage, _viewedAllianceId;

    /// <summary>
    /// Whether the player was removed from the alliance. The alliance screen closes as soon as the server confirms the removal.
    /// </summary>
    private bool _wasRemoved;

    /// <summary>Whether the player is in an alliance.</summary>
    public bool haveAlliance => MyAllianceInfoData.alliance != null;

    /// <summary>Whether the player is allowed to change the alliance's settings and to accept new members.</summary>
    public bool CanManage => MyMemberdata is { powerLevel: <= Officer };

    /// <summary>The player's entry in the list of members; null without an alliance.</summary>
    public AllianceMember? MyMemberdata { get; private set; }

    public AllianceInfoData MyAllianceInfoData { get; } = new();

    /// <summary>The alliance whose details the player is viewing.</summary>
    public AllianceInfoData CheckAllianceInfoData { get; } = new();

    /// <summary>Alliances found by the last search. Each entry says whether the player has applied to join.</summary>
    public IReadOnlyList<Alliance> Alliances { get; private set; } = [];
    public bool AreAlliancesLoaded { get; private set; }

    /// <summary>Players who have applied to join the player's alliance.</summary>
    public List<AllianceMember> ApplyJoinMembers { get; private set; } = [];

    /// <summary>Whether to show a notification badge because of help requests or alliance missions.</summary>
    public bool CheckAllianceRedPoint =>
        CheckAllianceHelpRedPoint || PlayerContext.Instance.MissionsModelData.CheckAllianceMissionsRedPoint();

    private int AllianceId => MyAllianceInfoData.alliance?.allianceId ?? 0;

    public static string getPositionByPowerLevel(int powerLevel)
    {
        string? position = positions.ElementAtOrDefault(powerLevel - Leader);
        return position == null ? "" : Localize(position);
    }

    /// <summary>
    /// Whether the player has applied to join an alliance. Some servers only say so in the list, not in an alliance's details.
    /// </summary>
    public bool HasAppliedTo(Alliance alliance)
    {
        return Alliances.Append(alliance).Any(IsApplication);

        bool IsApplication(Alliance entry) =>
            entry.allianceId == alliance.allianceId && entry.joinState == ALLIANCE_MY_STATE.STATE_APPLY;
    }

    /// <summary>Loads the player's own alliance, or an alliance whose details the player wants to see.</summary>
    public void GetAllianceInfo(bool isMy, int allianceId)
    {
        if (isMy)
            LoadOwnAlliance();
        else
            LoadViewedAlliance(allianceId);
    }

    /// <summary>
    /// If the player has no alliance, the server may reply with an error, but still include the alliance whose details the player
    /// wants to see. Accepts the details despite the error.
    /// </summary>
    internal void HandleInfoReply(GetAllianceInfoReply reply)
    {
        if (reply.result == RESULT.ALLIANCE_FAIL_NOTJOIN && reply.allianceInfo?.allianceId == _viewedAllianceId)
            CheckAllianceInfoData.UpdateFrom(reply);
    }

    /// <summary>Loads the alliances that the player can join.</summary>
    public void GetJoinableAlliances() => LoadAlliances(new() { canJoin = 1 });

    /// <summary>Loads the first page of all alliances.</summary>
    public void GetFirstAlliances()
    {
        _nextPage = 0;
        SearchAlliances("");
    }

    /// <summary>Searches for alliances by name. If the name is empty, loads the next page of all alliances.</summary>
    public void SearchAlliances(string name) =>
        LoadAlliances(name == "" ? new() { page = _nextPage++ } : new() { allianceName = name });

    /// <summary>Joins a public alliance, or applies to a private one.</summary>
    public void SetAllianceJoin(int allianceId)
    {
        var request = new ClientMessage { setAllianceJoin = new() { allianceId = allianceId } };
        NetworkManager.Instance.Send<SetAllianceJoinReply>(request, OnAccepted, OnRefused);

        void OnAccepted(SetAllianceJoinReply reply)
        {
            bool hasJoined = reply.applyState == ALLIANCE_APPLY_STATE.IS_JOIN;
            if (!hasJoined)
            {
                MarkAsApplied(allianceId, Texts.ApplicationSent);
                return;
            }

            // Return to the alliance screen, which now shows the player's own alliance.
            EventManager.Brocast(EventNameConstant.EventCloseAllianceInfo);
            LoadJoinedAlliance();
        }

        void OnRefused(RESULT result)
        {
            if (result == RESULT.ALLIANCE_FAIL_APPLYED)
                MarkAsApplied(allianceId, Texts.AlreadyApplied);
            else if (result == RESULT.ALLIANCE_FAIL_APPLYTOP)
                TipsUtil.OpenTips(Texts.ListFull);
            else
                ServerMessages.ShowError(result);
        }
    }

    public void SetAllianceCreate(SetAllianceCreate request)
    {
        var message = new ClientMessage { setAllianceCreate = request };
        NetworkManager.Instance.Send<SetAllianceCreateReply>(message, _ => LoadJoinedAlliance(), OnRefused);

        static void OnRefused(RESULT result)
        {
            if (result == RESULT.ALLIANCE_FAIL_NAME)
                TipsUtil.OpenTips(Texts.NameTaken);
            else
                ServerMessages.ShowError(result);
        }
    }

    public void SetAllianceQuit() => NetworkManager.Instance.Send<SetAllianceQuitReply>(
        new ClientMessage { setAllianceQuit = new() { allianceId = AllianceId } }, _ => UpdateOwnAlliance(new()));

    /// <summary>Disbands the alliance.</summary>
    public void SetAllianceRemove() => NetworkManager.Instance.Send<SetAllianceRemoveReply>(
        new ClientMessage { setAllianceRemove = new() { allianceId = AllianceId } }, _ => UpdateOwnAlliance(new()));

    /// <summary>Reloads data after an alliance event in the chat, such as a new member or the defeat of a Titan.</summary>
    internal void UpdateFromChat(IReadOnlyCollection<ChatItemData> messages)
    {
        int playerId = PlayerContext.UserBase.UserID;
        List<AllianceMessage> news = [.. messages.Select(message => message.AllianceEvent)];
        List<AllianceMessage> newsAboutPlayer =
            [.. messages.Where(message => message.userId == playerId).Select(message => message.AllianceEvent)];
        if (newsAboutPlayer.Contains(AllianceMessage.Removed))
            _wasRemoved = true;

        if (IsAllianceOutdated(news, newsAboutPlayer))
            LoadOwnAlliance();
        if (haveAlliance)
            ReloadTitanIfNeeded(news);
    }

    /// <summary>
    /// Whether the alliance has to be reloaded. Changes to the player's own rank always matter, but other changes only matter
    /// while the alliance screen is open.
    /// </summary>
    private static bool IsAllianceOutdated(List<AllianceMessage> news, List<AllianceMessage> newsAboutPlayer)
    {
        bool isScreenOpen = UIManager.Instance.IsUIShow(ComDef.AllianceUI);
        return newsAboutPlayer.Exists(IsAboutPosition) || (isScreenOpen && news.Exists(IsAboutMembersOrSettings));
    }

    private static bool IsAboutPosition(AllianceMessage news) =>
        news is AllianceMessage.Promoted or AllianceMessage.Demoted or AllianceMessage.Removed or AllianceMessage.BecameLeader;

    private static bool IsAboutMembersOrSettings(AllianceMessage news) =>
        news is >= AllianceMessage.Joined and <= AllianceMessage.Founded;

    /// <summary>Reloads the Titan and its rewards if the news is about them.</summary>
    private void ReloadTitanIfNeeded(List<AllianceMessage> news)
    {
        bool hasLeft = news.Contains(AllianceMessage.TitanDefeated) || news.Contains(AllianceMessage.TitanEscaped);
        if (hasLeft || news.Contains(AllianceMessage.TitanAppeared))
            GetAllianceTitan();
        if (hasLeft || news.Contains(AllianceMessage.TitanOver))
            GetAllianceTitanReward();
    }

    internal void HandleNotice(SystemNoticeReply notice)
    {
        switch (notice.noticeType)
        {
            case NOTICE_TYPE.NOTICE_ALLIANCE_HELP:
                HandleHelpNotice(notice);
                break;
            case NOTICE_TYPE.NOTICE_ALLIANCE_NEWHELP:
                GetAllianceHelpList();
                break;
            case NOTICE_TYPE.NOTICE_ALLIANCE_JOINED:
                LoadJoinedAlliance();
                break;
        }
    }

    private void LoadOwnAlliance()
    {
        // The server returns the player's own alliance for ID 0.
        var request = new ClientMessage { getAllianceInfo = new() { allianceId = 0 } };
        NetworkManager.Instance.Send<GetAllianceInfoReply>(request, UpdateOwnAlliance, OnFailure);

        void OnFailure(RESULT result)
        {
            // An empty reply stands for a player without an alliance.
            if (result == RESULT.ALLIANCE_FAIL_NOTJOIN)
                UpdateOwnAlliance(new());
            else
                ShowLoadError(result);
        }
    }

    private void LoadViewedAlliance(int allianceId)
    {
        // Discard the alliance that the player viewed before, so that it isn't mistaken for the new one.
        CheckAllianceInfoData.alliance = null;
        _viewedAllianceId = allianceId;
        NetworkManager.Instance.Send<GetAllianceInfoReply>(
            new ClientMessage { getAllianceInfo = new() { allianceId = allianceId } }, OnLoaded, OnFailure);

        void OnLoaded(GetAllianceInfoReply reply)
        {
            if (reply.allianceInfo == null)
            {
                OnFailure(RESULT.ALLIANCE_FAIL_NOTFIND);
                return;
            }

            // Ignore the reply if the player is now viewing a different alliance. Don't compare the reply with this request's ID,
            // because the server may have skipped this request and replied to the next one.
            bool isStillViewed = reply.allianceInfo.allianceId == _viewedAllianceId;
            if (isStillViewed)
            {
                CheckAllianceInfoData.UpdateFrom(reply);
                EventManager.Brocast(EventNameConstant.EventOnUpdateCheckAllianceInfoData);
            }
        }

        void OnFailure(RESULT result)
        {
            bool isLoaded = CheckAllianceInfoData.alliance != null;
            if (isLoaded) return;

            ShowLoadError(result);
            // Close the screen that's still waiting for the alliance's details.
            if (_viewedAllianceId == allianceId)
                EventManager.Brocast(EventNameConstant.EventCloseAllianceInfo);
        }
    }

    private static void ShowLoadError(RESULT result) =>
        TipsUtil.OpenTips(result == RESULT.ALLIANCE_FAIL_NOTFIND ? Texts.AllianceNotFound : ServerMessages.GetErrorKey(result));

    private void LoadAlliances(GetAllianceList request)
    {
        NetworkManager.Instance.Send<GetAllianceListReply>(new ClientMessage { getAllianceList = request }, OnLoaded);

        void OnLoaded(GetAllianceListReply reply)
        {
            // After the last page of all alliances, start again with the first one.
            bool isListOfAll = request.allianceName == "" && request.canJoin == 0;
            bool isPastLastPage = isListOfAll && request.page > 0 && reply.allianceList.Count == 0;
            if (isPastLastPage)
            {
                GetFirstAlliances();
                return;
            }

            Alliances = reply.allianceList;
            AreAlliancesLoaded = true;
            EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceList);
        }
    }

    private void MarkAsApplied(int allianceId, string message)
    {
        TipsUtil.OpenTips(message);
        // The alliance can be in the list, in the details that the player is viewing, or in both.
        foreach (Alliance? alliance in Alliances.Append(CheckAllianceInfoData.alliance))
        {
            if (alliance?.allianceId == allianceId)
                alliance.joinState = ALLIANCE_MY_STATE.STATE_APPLY;
        }
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceList);
    }

    /// <summary>Loads the alliance that the player has just joined, with its missions and its gift.</summary>
    private void LoadJoinedAlliance()
    {
        LoadOwnAlliance();
        PlayerContext.Instance.MissionsModelData.GetAllianceMissions();
        GetAllianceGiftList();
    }

    /// <summary>Updates the player's alliance, then loads or clears everything that belongs to it.</summary>
    private void UpdateOwnAlliance(GetAllianceInfoReply reply)
    {
        bool isNew = reply.allianceInfo != null && reply.allianceInfo.allianceId != AllianceId;
        MyAllianceInfoData.UpdateFrom(reply);
        // The server may have sent this reply before it received the latest settings.
        ApplyPendingSettings();
        MyMemberdata = MyAllianceInfoData.allianceMembers.Find(member => member.userId == PlayerContext.UserBase.UserID);

        // Players without an alliance can't request help with construction and research.
        PlayerContext player = PlayerContext.Instance;
        player.cityModel.RequestHelp = haveAlliance ? RequestHelp : null;
        if (isNew || !haveAlliance)
            player.chatModel.ClearChatListById(ChatModel.AllianceRoom);

        if (haveAlliance)
        {
            LoadAllianceData(isNew);
        }
        else
        {
            // The player hasn't read anything in the chat of their next alliance yet.
            player.chatModel.lastMessageId = 0;
            ClearAllianceData();
            GetJoinableAlliances();
            CloseMemberScreens();
        }
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceState);
    }

    private void LoadAllianceData(bool isNew)
    {
        if (CanManage)
            GetAllianceJoinList();
        GetAllianceTitan();
        GetAllianceTitanRank();
        if (!isNew) return;

        // Everything else only has to be loaded once, because the server announces later changes.
        GetAllianceHelpList();
        GetAllianceTitanReward();
        PlayerContext.Instance.chatModel.GetChatChannelLogs(ChatModel.AllianceRoom);
    }

    /// <summary>Clears everything that only members of an alliance have.</summary>
    private void ClearAllianceData()
    {
        ApplyJoinMembers = [];
        HasGift = false;
        UpdateHelpRequests([]);
        RemoveTitan();
        PlayerContext.Instance.MissionsModelData.ClearAllianceMissions();
    }

    /// <summary>
    /// Closes the alliance's settings. If the player was removed from the alliance, also closes the alliance screen.
    /// </summary>
    private void CloseMemberScreens()
    {
        EventManager.Brocast(EventNameConstant.EventCloseAllianceSetting);
        if (_wasRemoved)
            EventManager.Brocast(EventNameConstant.EventOnCloseAllianceUI);
        _wasRemoved = false;
    }
}

/// <summary>An alliance and a list of its members. Those with the most cups come first.</summary>
public sealed class AllianceInfoData
{
    public Alliance? alliance { get; set; }
    public List<AllianceMember> allianceMembers { get; private set; } = [];

    internal void UpdateFrom(GetAllianceInfoReply reply)
    {
        alliance = reply.allianceInfo;
        allianceMembers = [.. reply.allianceMember.OrderByDescending(member => member.userCup)];
    }
}
