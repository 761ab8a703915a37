using Server;

namespace VelkGame;

/// <summary>A daily trial, or one of its nodes.</summary>
public sealed class DailyCopyData2(DailyRaidConfig config)
{
    public const int Playable = 0, Finished = 1, Locked = 2;

    /// <summary>Table row of the next node to win. It also contains the ID of the current dungeon.</summary>
    public DailyRaidConfig m_Config { get; set; } = config;

    /// <summary>
    /// Status of the node: <see cref="Playable"/>, <see cref="Finished"/> or <see cref="Locked"/>. A trial is finished when its
    /// last node has been won.
    /// </summary>
    public int State { get; set; }

    public bool IsOpen { get; set; }

    /// <summary>Server time when the trial closes.</summary>
    public long CloseTime { get; set; }

    /// <summary>Position on the map, starting at 1, or −1 if the trial has no position.</summary>
    public int pos { get; set; } = -1;

    /// <summary>Number of times that the trial has opened. Each opening moves the trial on to its next dungeon.</summary>
    internal int OpeningCount { get; set; }

    /// <summary>Returns the text that explains why the player can't fight at a node, or null if the player can.</summary>
    public string? GetLockReason(int dungeonId, int nodeId)
    {
        if (dungeonId != m_Config.DungeonID) return Texts.TrialClosed;
        if (nodeId > m_Config.Node) return Texts.NodeLocked;
        if (nodeId < m_Config.Node || State == Finished) return Texts.TrialWon;

        return IsOpen ? null : Texts.TrialClosed;
    }

    /// <summary>Returns all nodes of the trial's current dungeon.</summary>
    public List<DailyCopyData2> GetCopyList()
    {
        Dictionary<int, DailyRaidConfig> rows =
            ConfigDataMgr.Instance.DailyRaidConfigs.Value![m_Config.DungeonType]![m_Config.DungeonID];
        return [.. rows.Values.Select(row => new DailyCopyData2(row) { IsOpen = true, State = GetNodeState(row.Node) })];
    }

    private int GetNodeState(int nodeId)
    {
        if (nodeId < m_Config.Node) return Finished;
        if (nodeId > m_Config.Node) return Locked;

        return State;
    }
}

/// <summary>The daily trials: when they open, where they are on the map, and the player's progress.</summary>
public sealed class DailyCopyMgr
{
    private const string PositionKey = "DailyCopyData";
    private const int PositionCount = 9;

    private int _startTime;

    /// <summary>Whether the trials have been loaded.</summary>
    public bool HasInited { get; private set; }

    public List<DailyCopyData2> AllDatas { get; } = [];

    /// <summary>Seconds until the next trial opens. Only valid while all trials are closed.</summary>
    public int SecondsToOpening =>
        AllDatas.Select(copy => GetStatus(copy.m_Config.DungeonType).SecondsToChange).DefaultIfEmpty().Min();

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>
    /// Creates the trials from the first reply. Later replies are ignored, because the trials open and close on a fixed schedule.
    /// </summary>
    public void Init(GetDailyDungeonReply reply)
    {
        if (HasInited) return;

        HasInited = true;
        _startTime = reply.initTime;
        foreach (Common.DailyDungeon trial in reply.dungeonList)
        {
            DailyRaidConfig? row = FindNode(trial.dungeonType, trial.dungeonID, trial.nodeId);
            if (row == null || Config.DailyRaidRefreshConfigs.Value?[trial.dungeonType] == null)
            {
                Debug.LogError($"Daily trial {trial.dungeonType}: there is no node {trial.dungeonID}, {trial.nodeId}");
                continue;
            }

            bool isWon = trial.isPass == Common.PASS_STATUS.STATUS_PASS;
            AllDatas.Add(new DailyCopyData2(row)
            {
                State = isWon ? DailyCopyData2.Finished : DailyCopyData2.Playable,
                OpeningCount = GetStatus(row.DungeonType).Openings,
            });
        }

        UpdateOpenTrials();
        App.Current.Every(1, UpdateOpenTrials, PlayerContext.Instance.Session);
    }

    /// <summary>
    /// Moves a trial on to its next node after a victory. If that was the last node, marks the trial as finished.
    /// </summary>
    public void OnCopyComplete(int type)
    {
        DailyCopyData2? trial = AllDatas.Find(data => data.m_Config.DungeonType == type);
        if (trial == null) return;

        DailyRaidConfig? nextNode = FindNode(type, trial.m_Config.DungeonID, trial.m_Config.Node + 1);
        if (nextNode != null)
            trial.m_Config = nextNode;
        else
            trial.State = DailyCopyData2.Finished;
        EventManager.Brocast(EventNameConstant.EventDailyCopyRefresh, type);
    }

    private static DailyRaidConfig? FindNode(int type, int dungeon, int node) =>
        Config.DailyRaidConfigs.Value?[type]?.GetValueOrDefault(dungeon)?.GetValueOrDefault(node);

    private TrialStatus GetStatus(int type) =>
        TrialStatus.At(Config.DailyRaidRefreshConfigs.Value![type]!, _startTime, EngineUtil.GetServerTime());

    /// <summary>Opens and closes the trials according to their schedule.</summary>
    private void UpdateOpenTrials()
    {
        foreach (DailyCopyData2 trial in AllDatas)
        {
            TrialStatus status = GetStatus(trial.m_Config.DungeonType);
            // Each time a trial opens, it moves on to its next dungeon.
            bool hasNewDungeon = trial.OpeningCount < status.Openings;
            while (trial.OpeningCount < status.Openings) AdvanceToNextDungeon(trial);

            // While the game was suspended, an open trial may have closed and opened again.
            bool hasReopened = status.IsOpen && hasNewDungeon;
            bool hasChanged = status.IsOpen != trial.IsOpen || hasReopened;
            if (!hasChanged) continue;

            if (status.IsOpen)
                Open(trial, status.SecondsToChange, hasNewDungeon);
            else
                Close(trial);
        }
    }

    private void Open(DailyCopyData2 trial, int secondsToClosing, bool hasNewDungeon)
    {
        trial.IsOpen = true;
        trial.CloseTime = EngineUtil.GetServerTime() + secondsToClosing;
        trial.pos = GetPosition(trial, preferSaved: !hasNewDungeon);
        EventManager.Brocast(EventNameConstant.EventDailyCopyOpen, trial.m_Config.DungeonType);
    }

    private static void Close(DailyCopyData2 trial)
    {
        trial.IsOpen = false;
        EventManager.Brocast(EventNameConstant.EventDailyCopyClose, trial.m_Config.DungeonType);
    }

    /// <summary>Moves a trial on to the first node of its next dungeon.</summary>
    private static void AdvanceToNextDungeon(DailyCopyData2 trial)
    {
        DailyRaidConfig row = trial.m_Config;
        trial.m_Config = FindNode(row.DungeonType, row.NextNode, node: 1) ?? row;
        trial.State = DailyCopyData2.Playable;
        trial.OpeningCount++;
    }

    /// <summary>Picks a free position on the map at random.</summary>
    /// <param name="preferSaved">
    /// Whether to use the saved position if it's free. This way, an open trial stays in the same place when the game is
    /// restarted.
    /// </param>
    private int GetPosition(DailyCopyData2 trial, bool preferSaved)
    {
        IEnumerable<int> occupied = AllDatas.Where(other => other != trial && other.IsOpen).Select(other => other.pos);
        int[] free = [.. Enumerable.Range(1, PositionCount).Except(occupied)];
        if (free.Length == 0) return -1;

        string key = PositionKey + trial.m_Config.DungeonType;
        int saved = App.Current.Store.GetInt(key);
        bool useSaved = preferSaved && free.Contains(saved);
        int position = useSaved ? saved : free[Random.Shared.Next(free.Length)];
        App.Current.Store.SetInt(key, position);
        return position;
    }
}
