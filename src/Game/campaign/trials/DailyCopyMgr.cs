using Server;

namespace VelkGame;

/// <summary>The daily trial of a type, or one of its nodes.</summary>
public sealed class DailyCopyData2(DailyRaidConfig config)
{
    public const int Playable = 0, Finished = 1, Locked = 2;

    /// <summary>The dungeon and the node that comes next.</summary>
    public DailyRaidConfig m_Config { get; set; } = config;

    /// <summary>Whether the node can be played; of a copy, whether all of it was won.</summary>
    public int State { get; set; }

    public bool IsOpen { get; set; }

    /// <summary>When it closes, in seconds of the server's clock.</summary>
    public long CloseTime { get; set; }

    /// <summary>Its place on the map, from 1; −1 for none.</summary>
    public int pos { get; set; } = -1;

    /// <summary>The opening, counted from the first, to which the dungeon belongs.</summary>
    internal int Opening { get; set; }

    /// <summary>Returns the text that explains why a node is locked, or null if it isn't.</summary>
    public string? GetLockReason(int dungeon, int node) =>
        dungeon != m_Config.DungeonID ? Texts.TrialClosed
        : node > m_Config.Node ? Texts.NodeLocked
        : node < m_Config.Node || State == Finished ? Texts.TrialWon
        : IsOpen ? null : Texts.TrialClosed;

    /// <summary>The nodes of the copy's dungeon.</summary>
    public List<DailyCopyData2> GetCopyList() =>
    [
        .. ConfigDataMgr.Instance.DailyRaidConfigs.Value![m_Config.DungeonType]![m_Config.DungeonID].Values.Select(row =>
            new DailyCopyData2(row)
            {
                IsOpen = true, State = row.Node < m_Config.Node ? Finished : row.Node > m_Config.Node ? Locked : State,
            }),
    ];
}

/// <summary>The daily trials: which are open, where they stand on their map, and how far the player is in each.</summary>
public sealed class DailyCopyMgr
{
    private const string Saved = "DailyCopyData";
    private const int Places = 9;

    private int _start;

    /// <summary>The server has told of them.</summary>
    public bool HasInited { get; private set; }

    public List<DailyCopyData2> AllDatas { get; } = [];

    /// <summary>Seconds until the next trial opens, if all of them are closed.</summary>
    public int SecondsToOpening =>
        AllDatas.Select(copy => WindowOf(copy.m_Config.DungeonType).SecondsToChange).DefaultIfEmpty().Min();

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>Takes over what the server tells at the first login of a run; from then on the clock leads.</summary>
    public void Init(GetDailyDungeonReply reply)
    {
        if (HasInited) return;
        HasInited = true;
        _start = reply.initTime;
        foreach (Common.DailyDungeon told in reply.dungeonList)
        {
            if (RowOf(told.dungeonType, told.dungeonID, told.nodeId) is not { } row
                || Config.DailyRaidRefreshConfigs.Value?[told.dungeonType] == null)
            {
                Debug.LogError($"Daily trial {told.dungeonType}: there is no node {told.dungeonID}, {told.nodeId}");
                continue;
            }
            AllDatas.Add(new DailyCopyData2(row)
            {
                State = told.isPass == Common.PASS_STATUS.STATUS_PASS ? DailyCopyData2.Finished : DailyCopyData2.Playable,
                Opening = WindowOf(row.DungeonType).Openings,
            });
        }
        LookAtClock();
        App.Current.Every(1, LookAtClock, PlayerContext.Instance.Session);
    }

    /// <summary>The player has won the next node of a copy.</summary>
    public void OnCopyComplete(int type)
    {
        if (AllDatas.Find(data => data.m_Config.DungeonType == type) is not { } copy) return;
        if (RowOf(type, copy.m_Config.DungeonID, copy.m_Config.Node + 1) is { } next) copy.m_Config = next;
        else copy.State = DailyCopyData2.Finished;
        EventManager.Brocast(EventNameConstant.EventDailyCopyRefresh, type);
    }

    private static DailyRaidConfig? RowOf(int type, int dungeon, int node) =>
        Config.DailyRaidConfigs.Value?[type]?.GetValueOrDefault(dungeon)?.GetValueOrDefault(node);

    private TrialWindow WindowOf(int type) =>
        TrialWindow.At(Config.DailyRaidRefreshConfigs.Value![type]!, _start, EngineUtil.GetServerTime());

    /// <summary>Opens and closes the copies whose time has come.</summary>
    private void LookAtClock()
    {
        foreach (DailyCopyData2 copy in AllDatas)
        {
            int type = copy.m_Config.DungeonType;
            TrialWindow window = WindowOf(type);
            bool isNew = copy.Opening < window.Openings;
            for (; copy.Opening < window.Openings; copy.Opening++) Advance(copy);
            if (copy.IsOpen == window.IsOpen && !(isNew && copy.IsOpen)) continue;
            copy.IsOpen = window.IsOpen;
            if (copy.IsOpen)
            {
                copy.CloseTime = EngineUtil.GetServerTime() + window.SecondsToChange;
                copy.pos = GetPosition(copy, keeps: !isNew);
            }
            EventManager.Brocast(
                copy.IsOpen ? EventNameConstant.EventDailyCopyOpen : EventNameConstant.EventDailyCopyClose, type);
        }
    }

    /// <summary>Each opening brings the next dungeon, from its first node.</summary>
    private static void Advance(DailyCopyData2 copy)
    {
        DailyRaidConfig row = copy.m_Config;
        copy.m_Config = RowOf(row.DungeonType, row.NextNode, 1) ?? row;
        copy.State = DailyCopyData2.Playable;
    }

    /// <summary>A place that no other open copy has.</summary>
    /// <param name="keeps">It stands where it stood when the game ended, if that is free.</param>
    private int GetPosition(DailyCopyData2 copy, bool keeps)
    {
        IEnumerable<int> taken = AllDatas.Where(other => other != copy && other.IsOpen).Select(other => other.pos);
        int[] free = [.. Enumerable.Range(1, Places).Except(taken)];
        if (free.Length == 0) return -1;
        string key = Saved + copy.m_Config.DungeonType;
        int saved = App.Current.Store.GetInt(key);
        int place = keeps && free.Contains(saved) ? saved : free[Random.Shared.Next(free.Length)];
        App.Current.Store.SetInt(key, place);
        return place;
    }
}
