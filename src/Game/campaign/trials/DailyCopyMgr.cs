using Server;

namespace VelkGame;

/// <summary>A daily trial, or one of its nodes.</summary>
public sealed class DailyCopyData2(DailyRaidConfig config)
{
    public const int Playable = 0, Finished = 1, Locked = 2;

    /// <summary>The next node to win, which also identifies the dungeon.</summary>
    public DailyRaidConfig m_Config { get; set; } = config;

    /// <summary>Whether the node can be played, or whether the whole trial has been won.</summary>
    public int State { get; set; }

    public bool IsOpen { get; set; }

    /// <summary>Server time when the trial closes.</summary>
    public long CloseTime { get; set; }

    /// <summary>Position on the map, starting at 1, or −1 if there's none.</summary>
    public int pos { get; set; } = -1;

    /// <summary>Number of times that the trial has opened, including the current dungeon.</summary>
    internal int OpeningCount { get; set; }

    /// <summary>Returns the text that explains why a node is locked, or null if it isn't.</summary>
    public string? GetLockReason(int dungeonId, int nodeId) =>
        dungeonId != m_Config.DungeonID ? Texts.TrialClosed
        : nodeId > m_Config.Node ? Texts.NodeLocked
        : nodeId < m_Config.Node || State == Finished ? Texts.TrialWon
        : IsOpen ? null : Texts.TrialClosed;

    /// <summary>Returns all nodes of the trial's current dungeon.</summary>
    public List<DailyCopyData2> GetCopyList() =>
    [
        .. ConfigDataMgr.Instance.DailyRaidConfigs.Value![m_Config.DungeonType]![m_Config.DungeonID].Values.Select(row =>
            new DailyCopyData2(row)
            {
                IsOpen = true, State = row.Node < m_Config.Node ? Finished : row.Node > m_Config.Node ? Locked : State,
            }),
    ];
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

    /// <summary>Seconds until the next trial opens, if all of them are closed.</summary>
    public int SecondsToOpening =>
        AllDatas.Select(copy => GetWindow(copy.m_Config.DungeonType).SecondsToChange).DefaultIfEmpty().Min();

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Loads the trials from the first reply. From then on, they only depend on the time.</summary>
    public void Init(GetDailyDungeonReply reply)
    {
        if (HasInited) return;
        HasInited = true;
        _startTime = reply.initTime;
        foreach (Common.DailyDungeon told in reply.dungeonList)
        {
            if (FindRow(told.dungeonType, told.dungeonID, told.nodeId) is not { } row
                || Config.DailyRaidRefreshConfigs.Value?[told.dungeonType] == null)
            {
                Debug.LogError($"Daily trial {told.dungeonType}: there is no node {told.dungeonID}, {told.nodeId}");
                continue;
            }
            AllDatas.Add(new DailyCopyData2(row)
            {
                State = told.isPass == Common.PASS_STATUS.STATUS_PASS ? DailyCopyData2.Finished : DailyCopyData2.Playable,
                OpeningCount = GetWindow(row.DungeonType).Openings,
            });
        }
        UpdateOpenTrials();
        App.Current.Every(1, UpdateOpenTrials, PlayerContext.Instance.Session);
    }

    /// <summary>Advances a trial after a victory.</summary>
    public void OnCopyComplete(int type)
    {
        if (AllDatas.Find(data => data.m_Config.DungeonType == type) is not { } copy) return;
        if (FindRow(type, copy.m_Config.DungeonID, copy.m_Config.Node + 1) is { } next) copy.m_Config = next;
        else copy.State = DailyCopyData2.Finished;
        EventManager.Brocast(EventNameConstant.EventDailyCopyRefresh, type);
    }

    private static DailyRaidConfig? FindRow(int type, int dungeon, int node) =>
        Config.DailyRaidConfigs.Value?[type]?.GetValueOrDefault(dungeon)?.GetValueOrDefault(node);

    private TrialWindow GetWindow(int type) =>
        TrialWindow.At(Config.DailyRaidRefreshConfigs.Value![type]!, _startTime, EngineUtil.GetServerTime());

    /// <summary>Opens and closes trials when it's time.</summary>
    private void UpdateOpenTrials()
    {
        foreach (DailyCopyData2 copy in AllDatas)
        {
            int type = copy.m_Config.DungeonType;
            TrialWindow window = GetWindow(type);
            bool isNew = copy.OpeningCount < window.Openings;
            for (; copy.OpeningCount < window.Openings; copy.OpeningCount++) AdvanceToNextDungeon(copy);
            if (copy.IsOpen == window.IsOpen && !(isNew && copy.IsOpen)) continue;
            copy.IsOpen = window.IsOpen;
            if (copy.IsOpen)
            {
                copy.CloseTime = EngineUtil.GetServerTime() + window.SecondsToChange;
                copy.pos = PickPosition(copy, preferSaved: !isNew);
            }
            EventManager.Brocast(
                copy.IsOpen ? EventNameConstant.EventDailyCopyOpen : EventNameConstant.EventDailyCopyClose, type);
        }
    }

    /// <summary>Moves on to the next dungeon, starting at its first node.</summary>
    private static void AdvanceToNextDungeon(DailyCopyData2 copy)
    {
        DailyRaidConfig row = copy.m_Config;
        copy.m_Config = FindRow(row.DungeonType, row.NextNode, 1) ?? row;
        copy.State = DailyCopyData2.Playable;
    }

    /// <summary>Picks a free position on the map at random.</summary>
    /// <param name="preferSaved">
    /// Whether to prefer the saved position, because the trial was already open before the game was restarted.
    /// </param>
    private int PickPosition(DailyCopyData2 copy, bool preferSaved)
    {
        IEnumerable<int> taken = AllDatas.Where(other => other != copy && other.IsOpen).Select(other => other.pos);
        int[] free = [.. Enumerable.Range(1, PositionCount).Except(taken)];
        if (free.Length == 0) return -1;
        string key = PositionKey + copy.m_Config.DungeonType;
        int saved = App.Current.Store.GetInt(key);
        int place = preferSaved && free.Contains(saved) ? saved : free[Random.Shared.Next(free.Length)];
        App.Current.Store.SetInt(key, place);
        return place;
    }
}
