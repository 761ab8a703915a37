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
        UITaskBase? asked = UIManager.Instance.Here;
        LoadPvpInfo(() =>
        {
            if (UIManager.Instance.Here == asked) EventManager.Brocast(EventNameConstant.EventOnOpenArenaTask);
        });
    }

    /// <summary>Reloads the arena data while the arena is open.</summary>
    public void ReloadPvpInfo() => LoadPvpInfo(() => EventManager.BrocastT(ComDef.EMArenaEventType.RefreshArena));

    public void GetPvpTarget(int type)
    {
        ComDef.EMArenaEventType answered =
            type == FindOpponent ? ComDef.EMArenaEventType.GetMatchTargetOver : ComDef.EMArenaEventType.ChangeTarget;
        NetworkManager.Instance.Send<GetPvpTargetReply>(
            new ClientMessage { getPvpTarget = new() { type = type } },
            reply =>
            {
                SetOpponent(reply, isRevenge: false);
                needChangeTarget = UIManager.Instance.IsUIShow(ComDef.ArenaUI);
                EventManager.BrocastT(answered);
            },
            result =>
            {
                needChangeTarget = false;
                EventManager.BrocastT(ComDef.EMArenaEventType.OpenMain);
                ServerMessages.Show(result);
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
            result =>
            {
                ServerMessages.Show(result);
                PveFights.StayOut();
            });
    }

    /// <summary>Reports the result of the fight to the server.</summary>
    public void GetPvpReward(bool won)
    {
        int isWin = won ? 1 : 0;
        if (curTargetArenaData is { IsRevenge: true })
            NetworkManager.Instance.Send<GetPvpRevengeRewardReply>(
                new ClientMessage { getPvpRevengeReward = new() { pvpId = _curPvpId, isWin = isWin } },
                reply => OnResultAccepted(ProtocolSerializer.As<GetPvpRewardReply>(reply)), OnResultRejected);
        else
            NetworkManager.Instance.Send<GetPvpRewardReply>(
                new ClientMessage
                {
                    getPvpReward = new() { userId = curTargetArenaData?.User.id ?? 0, pvpId = _curPvpId, isWin = isWin },
                },
                OnResultAccepted, OnResultRejected);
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
        UITaskBase? asked = UIManager.Instance.Here;
        NetworkManager.Instance.Send<GetPvpRevengeReply>(
            new ClientMessage { getPvpRevenge = new() { pvpId = pvpId } },
            reply =>
            {
                (arenaData.GlobalRank, arenaData.Score, arenaData.Grade) = (reply.rank, reply.cup, reply.grade);
                SetOpponent(ProtocolSerializer.As<GetPvpTargetReply>(reply), isRevenge: true);
                if (UIManager.Instance.Here != asked) return;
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
        foreach (WarLogData fight in WarLogList.Concat(DefLogList)) fight.isNew = false;
        arenaData.hasNewLog = false;
        if (arenaData.hasLevelReward) return;
        arenaData.isRed = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
    }

    [Subscribes]
    private void RegisterArena()
    {
        MessagePublisher.Instance.Subscribe<GetDefPvpLogReply>(OnDefenceReport);
        // The reply also says whether there's a new daily gift.
        EventManager.AddListenerT(
            ComDef.EMVIPEventType.OnCheckVIPLogin,
            () => NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getDefPvpLog = new() }));
        News[MainRedPoint.Arena] = () => GetArenaRedPoint;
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
        (arenaData.Score, arenaData.GlobalRank) = (reply.cup, reply.rank);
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
        ServerMessages.Show(result);
        WorldMap.Instance.SetDrop([]);
        (arenaData.WinScore, arenaData.LoseScore, arenaData.gradeSafe) = (0, 0, GRADESAFE.GRADE_NONE);
        ShowResult(won: false);
    }

    private void ShowResult(bool won)
    {
        needChangeTarget = !won;
        if (FightUtil.FightCopyOver(won))
            EventManager.Brocast(won ? EventNameConstant.EventOnOpenPvpWinTask : EventNameConstant.EventOnOpenPvpLoseTask);
        EventManager.BrocastT(ComDef.EMArenaEventType.RefreshArena);
    }

    /// <summary>Updates the battle log and marks unseen attacks on the player as new.</summary>
    private void HandleLogData(List<PvpLog> fights)
    {
        KeyValueStore store = App.Current.Store;
        // Indexes shift when the server drops old fights, so look up the last seen one by ID.
        int seen = store.Has(PlayerPrefsKey.ArenaLogLast)
            ? fights.FindIndex(fight => fight.pvpId == store.GetInt(PlayerPrefsKey.ArenaLogLast))
            : store.GetInt(PlayerPrefsKey.ArenaLogLength, -1);
        HashSet<int> reported = [.. DefLogList.Select(fight => fight.log.pvpId)];
        WarLogList =
        [
            .. fights.Select((fight, i) => new WarLogData(fight)
            {
                isNew = fight.isAttack == 0 && i > seen && !reported.Contains(fight.pvpId),
            }),
        ];
        store.SetInt(PlayerPrefsKey.ArenaLogLength, fights.Count - 1);
        store.SetInt(PlayerPrefsKey.ArenaLogLast, fights.LastOrDefault()?.pvpId ?? 0);
    }

    private void OnDefenceReport(GetDefPvpLogReply reply)
    {
        arenaData.hasNewLog |= reply.display != 0;
        arenaData.isRed |= reply.isRed != 0;
        if (reply.display != 0)
        {
            DefLogList = [.. reply.pvpList.Select(fight => new WarLogData(fight) { isNew = true })];
            DefDeltaCup = reply.cup;
            EventManager.Brocast(EventNameConstant.EventOnPopupFightLogTask);
        }
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
    }
}
