using Client;
using Common;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Types for <see cref="GetPvpTarget"/>: find a first opponent, or pay tickets for a different one.</summary>
    public const int FindOpponent = 1, ChangeOpponent = 2;

    /// <summary>ID of the current fight, assigned by the server.</summary>
    private int _curPvpId;

    /// <summary>Whether the player has just seen the latest attacks, so that the next defense report isn't shown.</summary>
    private bool _hidesNextReport;

    public ArenaData arenaData { get; } = new();

    public ArenaOpponent? curTargetArenaData { get; private set; }

    /// <summary>Whether the arena still has to switch to the opponent in <see cref="curTargetArenaData"/>.</summary>
    public bool needChangeTarget { get; set; }

    /// <summary>Fights in the battle log, oldest first.</summary>
    public List<WarLogData> WarLogList { get; private set; } = [];
    public bool IsWarLogLoaded { get; private set; }

    /// <summary>Attacks on the player while they were away.</summary>
    public List<WarLogData> DefLogList { get; private set; } = [];

    /// <summary>Total change in the player's cups from attacks while they were away, such as -12.</summary>
    public int DefDeltaCup { get; private set; }

    public bool GetArenaRedPoint => arenaData.isRed;

    /// <summary>Loads the arena data, then opens the arena if the player is still on the same screen.</summary>
    public void GetPvpInfo()
    {
        UITaskBase? originalScreen = UIManager.Instance.CurrentScreen;
        LoadPvpInfo(() =>
        {
            if (UIManager.Instance.CurrentScreen == originalScreen)
                EventManager.Brocast(EventNameConstant.EventOnOpenArenaTask);
        });
    }

    /// <summary>
    /// Reloads the arena data while the arena is open. Errors are only logged, because the arena does this by itself and retries.
    /// </summary>
    public void ReloadPvpInfo() =>
        LoadPvpInfo(() => EventManager.BrocastT(ComDef.EMArenaEventType.RefreshArena), ServerMessages.LogError);

    /// <summary>Looks for an opponent.</summary>
    /// <param name="type"><see cref="FindOpponent"/> or <see cref="ChangeOpponent"/>.</param>
    public void GetPvpTarget(int type)
    {
        var request = new ClientMessage { getPvpTarget = new() { type = type } };
        NetworkManager.Instance.Send<GetPvpTargetReply>(request, OnFound, OnRefused);

        void OnFound(GetPvpTargetReply reply)
        {
            SetOpponent(reply, isRevenge: false);
            // If the arena is on screen, it keeps showing the previous opponent until its gate has closed.
            bool isArenaShown = UIManager.Instance.IsUIShow(ComDef.ArenaUI);
            needChangeTarget = isArenaShown;

            bool isFirstOpponent = type == FindOpponent;
            EventManager.BrocastT(
                isFirstOpponent ? ComDef.EMArenaEventType.GetMatchTargetOver : ComDef.EMArenaEventType.ChangeTarget);
        }

        void OnRefused(RESULT result)
        {
            needChangeTarget = false;
            EventManager.BrocastT(ComDef.EMArenaEventType.OpenMain);
            ServerMessages.ShowError(result);
        }
    }

    public void StartPvp()
    {
        // Cover the screen with clouds right away, so the player can't leave while tickets are being spent.
        GameSceneMgr.CloudHold();
        NetworkManager.Instance.Send<GetPvpReply>(new ClientMessage { getPvp = new() }, OnAccepted, OnRefused);

        void OnAccepted(GetPvpReply reply)
        {
            _curPvpId = reply.pvpId;
            EventManager.BrocastT(ComDef.EMArenaEventType.OpenFightBattle);
        }

        static void OnRefused(RESULT result)
        {
            ServerMessages.ShowError(result);
            PveFights.ShowMapAgain();
        }
    }

    /// <summary>Reports the result of the fight to the server.</summary>
    public void GetPvpReward(bool won)
    {
        if (curTargetArenaData is { IsRevenge: true })
            ReportRevenge(won);
        else
            ReportFight(won);
    }

    private void ReportFight(bool won)
    {
        var request = new GetPvpReward
        {
            userId = curTargetArenaData?.User.id ?? 0,
            pvpId = _curPvpId,
            isWin = won ? 1 : 0,
        };
        NetworkManager.Instance.Send<GetPvpRewardReply>(
            new ClientMessage { getPvpReward = request }, OnResultAccepted, OnResultRejected);
    }

    private void ReportRevenge(bool won)
    {
        var request = new GetPvpRevengeReward { pvpId = _curPvpId, isWin = won ? 1 : 0 };
        NetworkManager.Instance.Send<GetPvpRevengeRewardReply>(
            new ClientMessage { getPvpRevengeReward = request },
            reply => OnResultAccepted(ProtocolSerializer.ConvertTo<GetPvpRewardReply>(reply)),
            OnResultRejected);
    }

    public void GetPvpLog() => NetworkManager.Instance.Send<GetPvpLogReply>(
        new ClientMessage { getPvpLog = new() },
        reply =>
        {
            HandleLogData(reply.pvpList);
            EventManager.Brocast(EventNameConstant.EventAreanaLogRefresh);
        });

    /// <summary>Loads the attacker from a battle log entry and opens the arena to take revenge.</summary>
    public void GetPvpRevenge(int pvpId)
    {
        UITaskBase? originalScreen = UIManager.Instance.CurrentScreen;
        var request = new ClientMessage { getPvpRevenge = new() { pvpId = pvpId } };
        NetworkManager.Instance.Send<GetPvpRevengeReply>(request, OnLoaded);

        void OnLoaded(GetPvpRevengeReply reply)
        {
            arenaData.Grade = reply.grade;
            // The attacker's details have the same fields as those of any other opponent.
            SetOpponent(ProtocolSerializer.ConvertTo<GetPvpTargetReply>(reply), isRevenge: true);
            bool isStillOnScreen = UIManager.Instance.CurrentScreen == originalScreen;
            if (isStillOnScreen)
                OpenArenaForRevenge();
        }
    }

    private void OpenArenaForRevenge()
    {
        needChangeTarget = true;
        EventManager.Brocast(EventNameConstant.EventOnCloseFightLogTask);
        MarkAttacksAsSeen();

        EventManager.Brocast(EventNameConstant.EventOnOpenArenaTask);
        // If the arena was already open, these events make it show the attacker.
        EventManager.BrocastT(ComDef.EMArenaEventType.ChangeTargetRevenge);
        EventManager.BrocastT(ComDef.EMArenaEventType.ChangeBtnAlpha);
    }

    /// <summary>Marks all attacks as seen, and hides the arena's notification badge unless there's a daily gift.</summary>
    public void MarkAttacksAsSeen()
    {
        foreach (WarLogData fight in WarLogList.Concat(DefLogList))
            fight.isNew = false;
        arenaData.hasNewLog = false;
        if (arenaData.hasLevelReward) return;

        arenaData.isRed = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
        // Before the first visit of the day, only the server knows whether there's a gift.
        _hidesNextReport = true;
        LoadDefenseReport();
    }

    [Subscribes]
    private void RegisterArena()
    {
        MessagePublisher.Instance.Subscribe<GetDefPvpLogReply>(OnDefenseReport);
        // Load the latest attacks on the player once a day. The reply also says whether there's a new daily gift.
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnCheckVIPLogin, LoadDefenseReport);
        MainScreenContent[MainScreenBadge.Arena] = () => GetArenaRedPoint;
    }

    private static void LoadDefenseReport() =>
        NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getDefPvpLog = new() });

    private void LoadPvpInfo(Action onLoaded, Action<RESULT>? onFailure = null) => NetworkManager.Instance.Send<GetPvpInfoReply>(
        new ClientMessage { getPvpInfo = new() },
        reply =>
        {
            arenaData.UpdateFrom(reply);
            onLoaded();
        },
        onFailure);

    private void SetOpponent(GetPvpTargetReply reply, bool isRevenge)
    {
        arenaData.Score = reply.cup;
        arenaData.GlobalRank = reply.rank;
        curTargetArenaData = new ArenaOpponent(reply, isRevenge);
    }

    private void OnResultAccepted(GetPvpRewardReply reply)
    {
        WorldMap.Instance.SetDrop(reply.itemList?.item ?? []);
        arenaData.UpdateFrom(reply);
        curTargetArenaData?.UpdateFrom(reply);
        ShowResult(reply.isWin != 0);
    }

    /// <summary>Called if the server rejects the result of a fight. Shows a defeat in which the player loses nothing.</summary>
    private void OnResultRejected(RESULT result)
    {
        ServerMessages.ShowError(result);
        WorldMap.Instance.SetDrop([]);
        arenaData.WinScore = 0;
        arenaData.LoseScore = 0;
        arenaData.gradeSafe = GRADESAFE.GRADE_NONE;
        ShowResult(won: false);
    }

    private void ShowResult(bool won)
    {
        // After a defeat, the arena shows the same opponent again.
        needChangeTarget = !won;
        bool canShowResult = FightUtil.FightCopyOver(won);
        if (canShowResult)
            EventManager.Brocast(won ? EventNameConstant.EventOnOpenPvpWinTask : EventNameConstant.EventOnOpenPvpLoseTask);
        EventManager.BrocastT(ComDef.EMArenaEventType.RefreshArena);
    }

    /// <summary>Updates the battle log and marks unseen attacks on the player as new.</summary>
    /// <param name="fights">All fights in the log, oldest first.</param>
    private void HandleLogData(List<PvpLog> fights)
    {
        int lastSeenIndex = GetLastSeenIndex(fights);
        // The player has already seen these attacks in the defense report.
        HashSet<int> reportedIds = [.. DefLogList.Select(fight => fight.log.pvpId)];
        // If the log is updated while the player is reading it, the attacks in it stay marked as new.
        bool isLogOpen = UIManager.Instance.IsUIShow(ComDef.FightLog);
        HashSet<int> markedIds = [.. WarLogList.Where(fight => isLogOpen && fight.isNew).Select(fight => fight.log.pvpId)];

        var entries = new List<WarLogData>();
        for (int i = 0; i < fights.Count; i++)
        {
            PvpLog fight = fights[i];
            bool isAttackOnPlayer = fight.isAttack == 0;
            bool isSeen = i <= lastSeenIndex || reportedIds.Contains(fight.pvpId);
            bool isNew = markedIds.Contains(fight.pvpId) || (isAttackOnPlayer && !isSeen);
            entries.Add(new WarLogData(fight) { isNew = isNew });
        }
        WarLogList = entries;
        IsWarLogLoaded = true;
        SaveLastSeenFight(fights);
    }

    private static void SaveLastSeenFight(List<PvpLog> fights)
    {
        KeyValueStore store = App.Current.Store;
        store.SetInt(PlayerPrefsKey.ArenaLogLength, fights.Count - 1);
        store.SetInt(PlayerPrefsKey.ArenaLogLast, fights.LastOrDefault()?.pvpId ?? 0);
    }

    /// <summary>Returns the index of the last fight that the player has seen in the battle log; -1 if there's none.</summary>
    private static int GetLastSeenIndex(List<PvpLog> fights)
    {
        KeyValueStore store = App.Current.Store;
        // Older versions of the game only saved the index.
        if (!store.HasKey(PlayerPrefsKey.ArenaLogLast)) return store.GetInt(PlayerPrefsKey.ArenaLogLength, -1);

        // Indexes shift when the server drops old fights, so look up the fight by ID.
        int lastId = store.GetInt(PlayerPrefsKey.ArenaLogLast);
        return fights.FindIndex(fight => fight.pvpId == lastId);
    }

    private void OnDefenseReport(GetDefPvpLogReply reply)
    {
        // Some servers report the same attacks again.
        HashSet<int> knownIds = [.. DefLogList.Concat(WarLogList).Select(fight => fight.log.pvpId)];
        bool isRepeated = reply.pvpList.Count > 0 && reply.pvpList.TrueForAll(fight => knownIds.Contains(fight.pvpId));
        bool hasNewAttacks = reply.display != 0 && !isRepeated && !_hidesNextReport;
        _hidesNextReport = false;
        bool needsBadge = reply.isRed != 0;
        arenaData.hasNewLog |= hasNewAttacks;
        arenaData.isRed |= needsBadge;
        if (hasNewAttacks)
        {
            DefLogList = [.. reply.pvpList.Select(fight => new WarLogData(fight) { isNew = true })];
            DefDeltaCup = reply.cup;
            EventManager.Brocast(EventNameConstant.EventOnPopupFightLogTask);
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
    }
}
