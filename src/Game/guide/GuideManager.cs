namespace VelkGame;

/// <summary>
/// Manages the tutorials, which are grouped into routes. The tutorials of a route follow each other, and only one tutorial runs
/// at a time. Route 0 introduces the game. The other routes explain features that have been unlocked. The server saves the
/// progress of each route.
/// </summary>
public sealed partial class GuideManager : Singleton<GuideManager>
{
    private const int m_EndKey = 99;

    /// <summary>Seconds without new tutorials after a return to the city, and after a tutorial during a fight.</summary>
    private const double CityBreakSeconds = 45, FightBreakSeconds = 10;

    /// <summary>Seconds without input before a tutorial starts in the city.</summary>
    private const float MinIdleSeconds = 3;

    private readonly Scope _scope = new();
    private readonly HashSet<int> m_InitUsers = [];
    private readonly Dictionary<int, GuideSegment> m_AllSegments = [];
    private readonly Dictionary<int, List<int>> m_KeyLists = [];
    private readonly SortedDictionary<int, GuideSegment> m_RunSegments = [];
    private readonly SortedDictionary<int, (int Id, int Key)> m_GuideRecords = [];
    private bool _isCheckPending;
    private double _breakEnd;

    /// <summary>
    /// Whether the next return to the city starts a break without tutorials. This is the case at the start of the game, and after
    /// a tutorial that wasn't part of a fight.
    /// </summary>
    private bool _needsCityBreak = true;

    /// <summary>Returns the record of a player who has finished all tutorials.</summary>
    public static string GetFinishedRecord(ConfigDataMgr config) =>
        string.Join('|', GetRoutes(config).Select(route => $"{route.Key};{route.Last().ParagraphID};{m_EndKey}"));

    /// <summary>Loads the tutorials from the tables.</summary>
    public void Init()
    {
        Debug.Log("-- guide GuideManager Init");
        m_AllSegments.Clear();
        m_KeyLists.Clear();
        foreach (IGrouping<int, GuideParagraphConfig> route in GetRoutes(ConfigDataMgr.Instance))
        {
            m_KeyLists[route.Key] = [.. route.Select(paragraph => paragraph.ParagraphID)];
            foreach (GuideParagraphConfig paragraph in route)
                m_AllSegments[paragraph.ParagraphID] = new GuideSegment(paragraph, OnSegmentEnd);
        }
    }

    /// <summary>Continues the tutorials where the player stopped. Only the first call for a player has an effect.</summary>
    public void InitCurrentCompleteID(int userId, string record)
    {
        bool isFirstCall = m_InitUsers.Add(userId);
        if (!isFirstCall) return;

        Debug.Log("-- guide InitCurrentCompleteID " + record);
        Init();
        SubscribeToEvents();
        ReadRecord(record);
        foreach ((int route, (int id, int key)) in m_GuideRecords.ToArray())
        {
            int index = m_KeyLists[route].IndexOf(id);
            ResumeRoute(route, index, key);
        }
    }

    public string GetRecordString() =>
        string.Join('|', m_GuideRecords.Select(record => $"{record.Key};{record.Value.Id};{record.Value.Key}"));

    public bool HasWorkingGuide() => m_RunSegments.Values.Any(segment => segment.IsWorking);

    /// <summary>Starts the tutorial that's triggered by an event, if there is one.</summary>
    /// <param name="mapId">Not used.</param>
    /// <param name="wave">The current wave, if the event is part of a fight.</param>
    /// <param name="next">Runs after the tutorial, or immediately if there's none.</param>
    public void EnterEventPoint(GuideTriggerType type, int mapId, int wave, Action? next = null)
    {
        Debug.Log($"-- guide EnterEventPoint {type}");

        foreach (GuideSegment segment in m_RunSegments.Values.ToArray())
        {
            bool hasStarted = segment.CheckEventPoint(type, wave, next);
            if (hasStarted) return;
        }
        next?.Invoke();
    }

    /// <summary>Skips the tutorial that explains a building's button, because the player has already used that button.</summary>
    public void SkipTutorialFor(EMFunctionBtnType button)
    {
        foreach (GuideSegment segment in GetCurrentFeatureTutorials()) segment.SkipTutorialFor(button);
    }

    /// <summary>Skips a tutorial that only shows text, because the player has already discovered what it explains.</summary>
    /// <param name="text">Key of the tutorial's last text.</param>
    public void SkipTutorialFor(string text)
    {
        foreach (GuideSegment segment in GetCurrentFeatureTutorials()) segment.SkipTutorialFor(text);
    }

    /// <summary>Saves the point from which a tutorial can be resumed.</summary>
    /// <param name="nJump">Number of the point; 0 for the beginning, or 99 if the tutorial is finished.</param>
    public void SaveKeyPoint(int nSegmentID, int nJump)
    {
        if (!m_AllSegments.TryGetValue(nSegmentID, out GuideSegment? segment))
        {
            Debug.LogError($"-- guide 新手引导保存关键点 不存在nSegmentID {nSegmentID}");
            return;
        }

        int count = segment.m_JumpZone.Count;
        bool isValid = nJump is 0 or m_EndKey || (nJump > 0 && nJump < count);
        if (isValid)
            RecordGuide(nSegmentID, nJump);
        else
            Debug.LogError($"-- guide 新手引导保存关键点 nSegmentID {nSegmentID} 区域越界： 范围 {count} < nJump {nJump}");
    }

    /// <summary>Makes a tutorial the current one in its route. Only for developers.</summary>
    /// <param name="start">Whether to start the tutorial immediately, instead of waiting for its trigger.</param>
    public void TestStartByID(int id, bool start)
    {
        if (!m_AllSegments.TryGetValue(id, out GuideSegment? segment))
        {
            Debug.LogError($"-- guide 新手引导TestStartByID 不存在nSegmentID {id}");
            return;
        }

        int route = segment.ConfigData.ParagraphRoute;
        if (m_RunSegments.TryGetValue(route, out GuideSegment? running)) running.Clear();
        m_RunSegments[route] = segment;
        RecordGuide(id, 0);
        segment.StartWork(0);
        if (start) segment.DoWorking();
    }

    /// <summary>Marks all tutorials as finished. Only for developers.</summary>
    public void TestCompleteAllGuide()
    {
        foreach ((int route, List<int> ids) in m_KeyLists) m_GuideRecords[route] = (ids[^1], m_EndKey);
        SaveRecordToServer();
        foreach (GuideSegment segment in m_RunSegments.Values) segment.Clear();
        m_RunSegments.Clear();
    }

    public override void Destroy()
    {
        foreach (GuideSegment segment in m_RunSegments.Values) segment.Clear();
        _scope.Dispose();
        base.Destroy();
    }

    /// <summary>
    /// Whether a tutorial has to wait for the end of the introduction (route 0), for the end of a break, or until the player is
    /// idle. The tutorials of the introduction itself never have to wait.
    /// </summary>
    internal bool MustWait(GuideSegment segment)
    {
        if (segment.ConfigData.ParagraphRoute == 0) return false;

        bool isIntroductionOver = !m_RunSegments.ContainsKey(0);
        bool isBreakOver = !_needsCityBreak && App.Current.Clock.UnscaledTime >= _breakEnd;
        bool isIdle = City.m_CityView is { IdleSeconds: >= MinIdleSeconds };
        return !isIntroductionOver || !isBreakOver || !isIdle;
    }

    /// <summary>
    /// In the next frame, opens a waiting pop-up or starts a waiting tutorial. Tutorials for lower levels are checked first.
    /// </summary>
    internal void ScheduleCheck()
    {
        if (_isCheckPending) return;

        _isCheckPending = true;
        App.Current.Post(() =>
        {
            _isCheckPending = false;
            if (!_scope.Ended) CheckPopupsAndTutorials();
        });
    }

    private void CheckPopupsAndTutorials()
    {
        UIManager.Instance.TryShowPopup();
        GuideSegment[] segments = [.. m_RunSegments.Values.OrderBy(segment => segment.Level)];
        foreach (GuideSegment segment in segments) segment.CheckDoWork();
    }

    /// <summary>Returns the next tutorial of the same route, or null if it's the last one.</summary>
    internal GuideSegment? FindNext(GuideSegment segment)
    {
        List<int> ids = m_KeyLists[segment.ConfigData.ParagraphRoute];
        int nextId = ids.ElementAtOrDefault(ids.IndexOf(segment.ID) + 1);
        return m_AllSegments.GetValueOrDefault(nextId);
    }

    private static IEnumerable<IGrouping<int, GuideParagraphConfig>> GetRoutes(ConfigDataMgr config) =>
        (config.GuideParagraphConfigs.Value?.Values ?? []).OrderBy(paragraph => paragraph.ID)
            .GroupBy(paragraph => paragraph.ParagraphRoute);

    private void SubscribeToEvents()
    {
        // Pop-ups wait until the current tutorial is over.
        UIManager.Instance.Popups.IsPaused = HasWorkingGuide;

        bool isTestMode = App.Current.Store.GetInt(ComDef.GuideTest) != 0;
        if (isTestMode)
        {
            App.Current.Updating += WatchTestKey;
            _scope.OnEnd(() => App.Current.Updating -= WatchTestKey);
        }

        App.Current.Every(0.5, UpdateBreak, _scope, unscaled: true);
        // Players who have already used a button don't need the tutorial that explains it.
        App.Current.Root.NodeClicked.Add(SkipTutorialFor);
        _scope.OnEnd(() => App.Current.Root.NodeClicked.Remove(SkipTutorialFor));
        SubscribeToTriggers();
    }

    /// <summary>Subscribes to all events after which a waiting tutorial may start.</summary>
    private void SubscribeToTriggers()
    {
        string[] checkEvents =
        [
            EventNameConstant.EventOnReshowMainUI, EventNameConstant.EventMainOnTop,
            EventNameConstant.EventMainCastleUpgraded, EventNameConstant.EventOnUpdatePlayerLv,
        ];
        foreach (string name in checkEvents) EventManager.AddListener(name, _ => ScheduleCheck(), _scope);

        StartTutorialsOnBuildingEvent(EventNameConstant.EventBuildBuilding, GuideTriggerType.BuildBuilding);
        StartTutorialsOnBuildingEvent(EventNameConstant.EventBuildFinish, GuideTriggerType.BuildFinish);
        StartTutorialsOnBuildingEvent(EventNameConstant.EventBuildUpgrading, GuideTriggerType.BuildUpgrading);
        StartTutorialsOnBuildingEvent(EventNameConstant.EventBuildUpgraded, GuideTriggerType.BuildUpgraded);
    }

    /// <summary>Subscribes to an event that's raised for a building, and starts the tutorial that's waiting for it.</summary>
    private void StartTutorialsOnBuildingEvent(string name, GuideTriggerType type)
    {
        EventManager.AddListener(name, OnEvent, _scope);

        void OnEvent(object?[] parameters)
        {
            int address = (int)parameters[0]!;
            foreach (GuideSegment segment in m_RunSegments.Values.ToArray()) segment.StartOnBuildingChange(type, address);
        }
    }

    private void SkipTutorialFor(Node clicked)
    {
        foreach (GuideSegment segment in GetCurrentFeatureTutorials()) segment.SkipTutorialFor(clicked);
    }

    /// <summary>Returns the current tutorials of all routes except the introduction to the game (route 0).</summary>
    private GuideSegment[] GetCurrentFeatureTutorials() =>
        [.. m_RunSegments.Values.Where(segment => segment.ConfigData.ParagraphRoute != 0)];

    private static void WatchTestKey()
    {
        if (App.Current.Input.WasPressed(Key.F2)) UIManager.Instance.Open(ComDef.GuideTest, push: false);
    }

    /// <summary>
    /// Reads the progress of all routes, such as "0;12;3|1;40;0". Each entry consists of a route, its current tutorial, and the
    /// point from which to resume the tutorial.
    /// </summary>
    private void ReadRecord(string record)
    {
        m_GuideRecords.Clear();
        foreach (string item in record.Split('|', StringSplitOptions.RemoveEmptyEntries))
        {
            int[] cells = CellParser.ParseInts(item, count: 3);
            ReadRouteRecord(route: cells[0], id: cells[1], key: cells[2]);
        }

        // Routes without a record start with their first tutorial.
        foreach ((int route, List<int> ids) in m_KeyLists) m_GuideRecords.TryAdd(route, (ids[0], 0));
    }

    /// <param name="id">ID of the route's current tutorial.</param>
    /// <param name="key">Point from which to resume the tutorial; 0 for the beginning.</param>
    private void ReadRouteRecord(int route, int id, int key)
    {
        if (!m_KeyLists.TryGetValue(route, out List<int>? ids)) return;

        if (ids.Contains(id))
        {
            m_GuideRecords[route] = (id, key);
            return;
        }

        // The tutorial has been removed from the game since the player's progress was saved, so continue with the one after it.
        int nextId = ids.Find(other => other > id);
        if (nextId > 0)
            m_GuideRecords[route] = (nextId, 0);
        else
            Debug.LogError($"-- guide 服务器记录 本地表不存在 Segment ID {id}");
    }

    /// <summary>Continues a route where the player stopped.</summary>
    /// <param name="index">Index of the current tutorial in the route.</param>
    /// <param name="key">Point from which to resume the tutorial; 0 for the beginning.</param>
    private void ResumeRoute(int route, int index, int key)
    {
        List<int> ids = m_KeyLists[route];
        bool isFinished = key == m_EndKey;
        if (isFinished)
        {
            index++;
            key = 0;
        }
        if (index >= ids.Count) return;

        // Tutorial fights can't be resumed, so start over with the tutorial that leads to the fight.
        while (index > 0 && m_AllSegments[ids[index]].IsInTutorialFight)
        {
            index--;
            key = 0;
        }

        GuideSegment segment = m_AllSegments[ids[index]];
        m_RunSegments[route] = segment;
        segment.StartWork(key);
    }

    private void RecordGuide(int id, int key)
    {
        if (!m_AllSegments.TryGetValue(id, out GuideSegment? segment)) return;
        m_GuideRecords[segment.ConfigData.ParagraphRoute] = (id, key);
        SaveRecordToServer();
    }

    private void SaveRecordToServer()
    {
        string record = GetRecordString();
        Debug.Log("-- guide 新手引导 保存记录到服务器 " + record);
        PlayerContext.Instance.SetNewbieHelp(record);
    }

    /// <summary>Starts a break without tutorials after a return to the city, and then looks for the next tutorial.</summary>
    private void UpdateBreak()
    {
        double now = App.Current.Clock.UnscaledTime;
        GuideSegment? running = m_RunSegments.Values.FirstOrDefault(segment => segment.IsWorking);
        if (running != null)
        {
            // Keep moving the end of the break while the tutorial is running, so that a short break follows the tutorial. Only
            // tutorials outside fights also cause a long break in the city.
            _breakEnd = Math.Max(_breakEnd, now + FightBreakSeconds);
            if (!running.IsFight) _needsCityBreak = true;
            return;
        }

        bool isPlayerInCity = UIManager.Instance.IsShowMainUIInCity(bCheckTop: true);
        if (!isPlayerInCity) return;

        if (_needsCityBreak)
        {
            _needsCityBreak = false;
            _breakEnd = now + CityBreakSeconds;
        }
        if (now >= _breakEnd) ScheduleCheck();
    }

    /// <summary>Continues with the next tutorial of the route after one has ended.</summary>
    private void OnSegmentEnd(GuideSegment segment)
    {
        int route = segment.ConfigData.ParagraphRoute;
        if (m_RunSegments.GetValueOrDefault(route) != segment)
        {
            Debug.LogError($"-- guide OnSegmentEnd m_RunSegments not find {segment.ID}");
            return;
        }

        GuideSegment? next = FindNext(segment);
        // If the player has skipped the tutorial that starts a job, also skip the tutorials that wait for this job.
        while (segment.IsSkipped && next is { IsWaitingForMissingJob: true }) next = FindNext(next);
        if (next == null)
        {
            FinishRoute(route, segment);
            return;
        }

        RecordGuide(next.ID, key: 0);
        m_RunSegments[route] = next;
        next.StartWork(nJump: 0);
    }

    private void FinishRoute(int route, GuideSegment lastSegment)
    {
        int lastId = m_KeyLists[route][^1];
        m_RunSegments.Remove(route);
        // Save that the route's last tutorial is finished.
        RecordGuide(lastId, m_EndKey);
        ScheduleCheck();
        Debug.Log($"新手 引导完成:  nID:{lastSegment.ID},  key:{lastId}");
        bool wasIntroduction = route == 0;
        if (!wasIntroduction) return;

        Debug.Log($"新手 强制引导完成: 最后一步ID:{lastSegment.ID}");
        GameLogicMgr.Instance?.OnGuideEnd();
    }
}
