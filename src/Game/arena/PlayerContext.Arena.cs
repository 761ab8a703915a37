using Client;
using Common;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Types of opponent search. Changing the opponent costs tickets.</summary>
    public const int FindOpponent = 1, ChangeOpponent = 2;

    /// <summary>ID of the current fight, assigned by the server.</summary>
    private int _curPvpId;

    public ArenaData arenaData { get; } = new();

    public ArenaOpponent? curTargetArenaData { get; private set; }

    /// <summary>Whether the arena should switch to <see cref="curTargetArenaData"/>.</summary>
    public bool needChangeTarget { get; set; }

    /// <summary>The battle log, oldest first.</summary>
    public List<WarLogData> WarLogList { get; private set; } = [];

    /// <summary>Attacks on the player while they were away.</summary>
    public List<WarLogData> DefLogList { get; private set; } = [];

    /// <summary>Total cups gained or lost in those attacks.</summary>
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

    /// <summary>Reloads the arena data while the arena is open.</summary>
    public void ReloadPvpInfo() => LoadPvpInfo(() => EventManager.BrocastT(ComDef.EMArenaEventType.RefreshArena));

    public void GetPvpTarget(int type)
    {
        ComDef.EMArenaEventType foundEvent = type == FindOpponent
            ? ComDef.EMArenaEventType.GetMatchTargetOver
            : ComDef.EMArenaEventType.ChangeTarget;
        NetworkManager.Instance.Send<GetPvpTargetReply>(
            new ClientMessage { getPvpTarget = new() { type = type } },
            reply =>
            {
                SetOpponent(reply, isRevenge: false);
                needChangeTarget = UIManager.Instance.IsUIShow(ComDef.ArenaUI);
                EventManager.BrocastT(foundEvent);
            },
            onFailure: result =>
            {
                needChangeTarget = false;
                EventManager.BrocastT(ComDef.EMArenaEventType.OpenMain);
                ServerMessages.ShowError(result);
            });
    }

    public void StartPvp()
    {
        // Cover the screen right away, so the player can't leave while tickets are being spent.
        GameSceneMgr.CloudHold();
        NetworkManager.Instance.Send<GetPvpReply>(
            new ClientMessage { getPvp = new() },
            reply =>
            {
                _curPvpId = reply.pvpId;
                EventManager.BrocastT(ComDef.EMArenaEventType.OpenFightBattle);
            },
            onFailure: result =>
            {
                ServerMessages.ShowError(result);
                PveFights.ShowMapAgain();
            });
    }

    /// <summary>Reports the result of the fight to the server.</summary>
    public void GetPvpReward(bool won)
    {
        int isWin = won ? 1 : 0;
        if (curTargetArenaData is { IsRevenge: true })
        {
            var request = new ClientMessage { getPvpRevengeReward = new() { pvpId = _curPvpId, isWin = isWin } };
            NetworkManager.Instance.Send<GetPvpRevengeRewardReply>(
                request, reply => OnResultAccepted(ProtocolSerializer.As<GetPvpRewardReply>(reply)), OnResultRejected);
        }
        else
        {
            int userId = curTargetArenaData?.User.id ?? 0;
            var request = new ClientMessage { getPvpReward = new() { userId = userId, pvpId = _curPvpId, isWin = isWin } };
            NetworkManager.Instance.Send<GetPvpRewardReply>(request, OnResultAccepted, OnResultRejected);
        }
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
        NetworkManager.Instance.Send<GetPvpRevengeReply>(
            new ClientMessage { getPvpRevenge = new() { pvpId = pvpId } },
            reply =>
            {
                arenaData.Grade = reply.grade;
                SetOpponent(ProtocolSerializer.As<GetPvpTargetReply>(reply), isRevenge: true);
                if (UIManager.Instance.CurrentScreen != originalScreen) return;

                needChangeTarget = true;
                EventManager.Brocast(EventNameConstant.EventOnCloseFightLogTask);
                MarkAttacksAsSeen();
                EventManager.Brocast(EventNameConstant.EventOnOpenArenaTask);
                EventManager.BrocastT(ComDef.EMArenaEventType.ChangeTargetRevenge);
                EventManager.BrocastT(ComDef.EMArenaEventType.ChangeBtnAlpha);
            });
    }

    /// <summary>Marks all attacks as seen, and clears the arena's badge unless there's a gift.</summary>
    public void MarkAttacksAsSeen()
    {
        foreach (WarLogData fight in WarLogList.Concat(DefLogList))
            fight.isNew = false;
        arenaData.hasNewLog = false;
        if (arenaData.hasLevelReward) return;

        arenaData.isRed = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
    }

    [Subscribes]
    private void RegisterArena()
    {
        MessagePublisher.Instance.Subscribe<GetDefPvpLogReply>(OnDefenseReport);
        // The reply also says whether there's a new daily gift.
        EventManager.AddListenerT(
            ComDef.EMVIPEventType.OnCheckVIPLogin,
            () => NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getDefPvpLog = new() }));
        MainScreenContent[MainScreenBadge.Arena] = () => GetArenaRedPoint;
    }

    private void LoadPvpInfo(Action onLoaded) => NetworkManager.Instance.Send<GetPvpInfoReply>(
        new ClientMessage { getPvpInfo = new() },
        reply =>
        {
            arenaData.UpdateFrom(reply);
            onLoaded();
        });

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

    /// <summary>Shows a defeat without gains or losses if the server rejects the result.</summary>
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
        needChangeTarget = !won;
        bool canShowResult = FightUtil.FightCopyOver(won);
        if (canShowResult)
            EventManager.Brocast(won ? EventNameConstant.EventOnOpenPvpWinTask : EventNameConstant.EventOnOpenPvpLoseTask);
        EventManager.BrocastT(ComDef.EMArenaEventType.RefreshArena);
    }

    /// <summary>Updates the battle log and marks unseen attacks on the player as new.</summary>
    private void HandleLogData(List<PvpLog> fights)
    {
        int lastSeen = GetLastSeenIndex(fights);
        HashSet<int> reportedIds = [.. DefLogList.Select(fight => fight.log.pvpId)];

        var entries = new List<WarLogData>();
        for (int i = 0; i < fights.Count; i++)
        {
            PvpLog fight = fights[i];
            bool isAttackOnPlayer = fight.isAttack == 0;
            bool isSeen = i <= lastSeen || reportedIds.Contains(fight.pvpId);
            entries.Add(new WarLogData(fight) { isNew = isAttackOnPlayer && !isSeen });
        }
        WarLogList = entries;

        KeyValueStore store = App.Current.Store;
        store.SetInt(PlayerPrefsKey.ArenaLogLength, fights.Count - 1);
        store.SetInt(PlayerPrefsKey.ArenaLogLast, fights.LastOrDefault()?.pvpId ?? 0);
    }

    /// <summary>Returns the index of the last fight that the player has seen in the battle log; -1 if there's none.</summary>
    private static int GetLastSeenIndex(List<PvpLog> fights)
    {
        KeyValueStore store = App.Current.Store;
        if (!store.Has(PlayerPrefsKey.ArenaLogLast)) return store.GetInt(PlayerPrefsKey.ArenaLogLength, -1);

        // Indexes shift when the server drops old fights, so look up the fight by ID.
        int lastId = store.GetInt(PlayerPrefsKey.ArenaLogLast);
        return fights.FindIndex(fight => fight.pvpId == lastId);
    }

    private void OnDefenseReport(GetDefPvpLogReply reply)
    {
        bool hasNewAttacks = reply.display != 0;
        arenaData.hasNewLog |= hasNewAttacks;
        arenaData.isRed |= reply.isRed != 0;
        if (hasNewAttacks)
        {
            DefLogList = [.. reply.pvpList.Select(fight => new WarLogData(fight) { isNew = true })];
            DefDeltaCup = reply.cup;
            EventManager.Brocast(EventNameConstant.EventOnPopupFightLogTask);
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
    }
}
