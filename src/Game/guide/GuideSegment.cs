using System.Collections;

namespace VelkGame;

/// <summary>
/// A tutorial. It waits for its trigger and then runs its steps one after another. Whatever the trigger has interrupted continues
/// after the last step.
/// </summary>
public sealed class GuideSegment
{
    private readonly Action<GuideSegment> _onEnded;
    private readonly List<GuideStepBase> m_Steps, m_Steps_ClickMode;
    private Action? m_EndEventProcess;
    private IReadOnlyList<int> m_CurJumpList = [];

    /// <summary>Whether the building that the tutorial is about changed while the player wasn't in the city.</summary>
    private bool _wasTriggeredElsewhere;

    public GuideSegment(GuideParagraphConfig config, Action<GuideSegment> onEnded)
    {
        ConfigData = config;
        _onEnded = onEnded;
        m_Steps = PhraseSteps(config.GuideContent);
        m_Steps_ClickMode = PhraseSteps(config.GuideContent_ClickMode);
        m_JumpZone = [.. CellParser.SplitCell(config.JumpPart, '|').Select(zone => CellParser.ParseInts(zone))];
        if (m_Steps.Count == 0) Debug.LogError($"-- guide GuideSegment InitData No Step ! GuideParagraphConfig ID {ID}");
    }

    public GuideParagraphConfig ConfigData { get; }
    public int ID => ConfigData.ParagraphID;
    public GuideSegmentState SegmentState { get; private set; }
    public bool IsWorking => SegmentState == GuideSegmentState.Working;

    /// <summary>Owns everything that the running tutorial has started. It also ends if the player skips the tutorial.</summary>
    internal Scope RunScope { get; private set; } = new();

    /// <summary>Whether the player has skipped the tutorial.</summary>
    internal bool IsSkipped { get; private set; }

    /// <summary>Whether the tutorial waits for a construction or an upgrade that hasn't been started.</summary>
    internal bool IsWaitingForMissingJob => Type switch
    {
        GuideTriggerType.BuildBuilding or GuideTriggerType.BuildFinish => Building == null,
        GuideTriggerType.BuildUpgrading or GuideTriggerType.BuildUpgraded => Building is not { Job: not null },
        _ => false,
    };

    /// <summary>Indexes of the steps to leave out, for each point from which the tutorial can be resumed.</summary>
    public IReadOnlyList<int[]> m_JumpZone { get; }

    /// <summary>The condition of the trigger, which can depend on how the player controls fights.</summary>
    public string RealConfigValue1 => SelectTextForFightMode(ConfigData.Value1, ConfigData.Value_ClickMode);

    /// <summary>Castle or player level that triggers the tutorial; 0 if something else does.</summary>
    internal int Level => Type is GuideTriggerType.MainUIShowCityLv or GuideTriggerType.MainUIShowPlayerLv
        ? CellParser.ParseInt(RealConfigValue1) : 0;

    /// <summary>Whether the trigger is part of a fight that only exists in the tutorial.</summary>
    internal bool IsInTutorialFight => IsFight && CellParser.ParseInts(RealConfigValue1) is [(int)EMFightSource.Guide, ..];

    private GuideTriggerType Type => (GuideTriggerType)ConfigData.Type;

    internal bool IsFight => Type is >= GuideTriggerType.BeforeEnterPve and <= GuideTriggerType.PveShowWinResult
        or GuideTriggerType.PveWaveStarted or GuideTriggerType.PveHerosDie or GuideTriggerType.AccountPre;

    private static int CastleLevel => PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 0;

    private static GuideManager Manager => GuideManager.Instance;

    /// <summary>Starts waiting for the event or condition that triggers the tutorial.</summary>
    /// <param name="nJump">Point from which to resume immediately; 0 to start from the beginning.</param>
    public void StartWork(int nJump)
    {
        Debug.Log($"-- guide 开始监听 GuideParagraphConfig ID {ID}");
        SegmentState = GuideSegmentState.Check;
        _wasTriggeredElsewhere = false;
        // Leave out the steps that aren't needed when the tutorial is resumed at this point.
        m_CurJumpList = nJump < m_JumpZone.Count ? m_JumpZone[nJump] : [];
        // A tutorial that was interrupted has already been triggered, so continue it immediately.
        if (nJump > 0)
            DoWorking();
        else
            Manager.ScheduleCheck();
    }

    /// <summary>
    /// Starts the tutorial if the player is in the city and the tutorial's condition is met. If there's nothing left to explain,
    /// ends the tutorial instead.
    /// </summary>
    public void CheckDoWork()
    {
        if (SegmentState != GuideSegmentState.Check) return;

        if (!IsPlayerInCity) return;
        if (!_wasTriggeredElsewhere && Manager.MustWait(this)) return;

        if (HasNothingToExplain())
        {
            StepAllEnd();
            return;
        }

        bool isTargetHidden = m_Steps.FirstOrDefault() is GuideStep_UI { TaughtTarget.IsHidden: true };
        if (IsTriggered() && !isTargetHidden) DoWorking();
    }

    /// <summary>
    /// Starts the tutorial if it's waiting for this change to this building. If the player is somewhere else, it starts as soon as
    /// they return to the city.
    /// </summary>
    public void StartOnBuildingChange(GuideTriggerType type, int address)
    {
        bool isTriggered = SegmentState == GuideSegmentState.Check && Type == type && PlotAddress == address;
        if (!isTriggered || IsJobTooShortToExplain) return;

        if (IsPlayerInCity)
            DoWorking();
        else
            _wasTriggeredElsewhere = true;
    }

    /// <summary>Starts the tutorial if it's triggered by this event.</summary>
    /// <param name="next">The action that the tutorial interrupts. If the tutorial starts, this action runs afterward.</param>
    /// <returns>Whether it has started.</returns>
    public bool CheckEventPoint(GuideTriggerType type, int wave, Action? next)
    {
        if (SegmentState != GuideSegmentState.Check || Manager.HasWorkingGuide()) return false;

        // A tutorial in a fight only starts in the fight and the wave that it was written for.
        bool isTriggered = Type == type && (!IsFight || IsCfgMap(RealConfigValue1, wave));
        // Some tutorials can also start right after the game has loaded, whatever their own trigger is.
        bool startsWithGame = type == GuideTriggerType.FirstGame && CanStartWithGame();
        if (!isTriggered && !startsWithGame) return false;

        m_EndEventProcess = next;
        DoWorking();
        return true;
    }

    /// <summary>Runs the tutorial, unless another one is running.</summary>
    public void DoWorking()
    {
        if (Manager.HasWorkingGuide()) return;

        Debug.Log($"-- guide 开始具体步骤 GuideParagraphConfig ID {ID}");
        SegmentState = GuideSegmentState.Working;
        IsSkipped = false;
        RunScope = new Scope();

        // Most steps point at the first row of the main screen's buttons. Tutorials that need the second row switch to it.
        UIManager.Instance.MainUITask?.SwitchButtomMenu(bFirstLine: true);
        GuideManager.ProcessEndType(ConfigData.StartOperate);

        // Some tutorials have different steps for players who control fights by tapping.
        bool usesTapModeSteps = IsClickMode && m_Steps_ClickMode.Count > 0;
        List<GuideStepBase> steps = usesTapModeSteps ? m_Steps_ClickMode : m_Steps;
        App.Current.Routines.Start(RunSteps(steps), RunScope);
    }

    /// <summary>Ends the tutorial and everything that its current step has started.</summary>
    public void StepAllEnd()
    {
        // Get the interrupted action before clearing the tutorial, which also forgets the action.
        bool dropsInterruptedAction = ConfigData.IfSkipOriginal == 1;
        Action? interruptedAction = dropsInterruptedAction ? null : m_EndEventProcess;
        Clear();
        interruptedAction?.Invoke();
        _onEnded(this);
        GuideManager.ProcessEndType(SelectTextForFightMode(ConfigData.EndOperate, ConfigData.EndOperate_ClickMode));
    }

    public void Skip()
    {
        IsSkipped = true;
        StepAllEnd();
    }

    /// <summary>Skips this tutorial if it explains the control that the player has just clicked.</summary>
    internal void SkipTutorialFor(Node clicked) => SkipIfLearned(last => last.TaughtTarget?.IsSameButton(clicked) == true);

    /// <summary>Skips this tutorial if it explains the building button that the player has just used.</summary>
    internal void SkipTutorialFor(EMFunctionBtnType button) =>
        SkipIfLearned(last => last.TaughtTarget?.PointsAtBuildingButton(button) == true);

    /// <summary>Skips this tutorial if its last step shows the given text.</summary>
    internal void SkipTutorialFor(string text) => SkipIfLearned(last => last.Text == text);

    /// <summary>Stops the tutorial without marking it as finished.</summary>
    public void Clear()
    {
        RunScope.Dispose();
        m_EndEventProcess = null;
        SegmentState = GuideSegmentState.Idle;
    }

    private static bool IsClickMode => PlayerContext.UserBase.fightOperation == EmOperation.Click;

    /// <summary>Whether the city is visible and no other screen is open.</summary>
    private static bool IsPlayerInCity =>
        UIManager.Instance.IsShowMainUIInCity(bCheckTop: true) && !GameSceneMgr.AreCloudsClosed;

    private int PlotAddress => CellParser.ParseInts(RealConfigValue1).FirstOrDefault();

    private BuildingData? Building => PlayerContext.Instance.cityData.m_BuildingDataDic.Values
        .FirstOrDefault(building => building.m_AddressNumber == PlotAddress);

    /// <summary>
    /// Whether a tutorial about speeding up a job can't start, because the job has ended or can already be finished for free. In
    /// the table, the trigger of such a tutorial has a 1 after the building's address.
    /// </summary>
    private bool IsJobTooShortToExplain
    {
        get
        {
            bool needsLongJob = CellParser.ParseInts(RealConfigValue1) is [_, 1];
            return needsLongJob && Building is { Job: null } or { IsFreeToFinish: true };
        }
    }

    /// <summary>Skips a waiting tutorial if the player has already learned what its last step explains.</summary>
    private void SkipIfLearned(Func<GuideStep_UI, bool> isLearned)
    {
        if (SegmentState != GuideSegmentState.Check) return;
        if (m_Steps.LastOrDefault() is not GuideStep_UI lastStep || !isLearned(lastStep)) return;

        Clear();
        _onEnded(this);
    }

    private IEnumerator RunSteps(List<GuideStepBase> steps)
    {
        for (int i = 0; i < steps.Count; i++)
        {
            if (!m_CurJumpList.Contains(i)) yield return steps[i].Run(this);
        }
        StepAllEnd();
    }

    private bool IsTriggered() => Type switch
    {
        GuideTriggerType.MainUIShowCityLv => CastleLevel >= CellParser.ParseInt(RealConfigValue1),
        GuideTriggerType.MainUIShowPlayerLv => PlayerContext.UserBase.Level >= CellParser.ParseInt(RealConfigValue1),
        GuideTriggerType.BuildBuilding => Building is { Job.Kind: EMPropSpeedupType.Building },
        GuideTriggerType.BuildFinish => Building is { Job: null },
        GuideTriggerType.BuildUpgrading => Building is { Job.Kind: EMPropSpeedupType.Upgrading } && !IsJobTooShortToExplain,
        GuideTriggerType.BuildUpgraded => _wasTriggeredElsewhere,
        _ => false,
    };

    /// <summary>
    /// Whether this is a tutorial from the introduction that has nothing left to explain. This is the case if its fight has been
    /// won, if its construction or upgrade is finished, or if the player has already started the job that the next tutorial
    /// explains.
    /// </summary>
    private bool HasNothingToExplain()
    {
        bool isIntroduction = ConfigData.ParagraphRoute == 0;
        if (!isIntroduction) return false;

        return Type switch
        {
            GuideTriggerType.BuildBuilding => Building is { Job: null },
            GuideTriggerType.BuildUpgrading => Building is { Job: null, m_Level: > 1 },
            _ => IsNextJobStarted() || IsFightWon(),
        };
    }

    /// <summary>Whether the next tutorial is about a construction or upgrade that the player has already started.</summary>
    private bool IsNextJobStarted()
    {
        GuideSegment? next = Manager.FindNext(this);
        if (next is not { Type: GuideTriggerType.BuildBuilding or GuideTriggerType.BuildUpgrading }) return false;

        return next.IsTriggered() || next.HasNothingToExplain();
    }

    private bool IsFightWon()
    {
        int[] cells = CellParser.ParseInts(RealConfigValue1);
        if (!IsFight || cells is not [(int)EMFightSource.WorldMap, var dungeonId, var nodeId, ..]) return false;

        // Winning a fight unlocks the next node.
        return WorldMap.Instance.IsNodeyUnlocked(dungeonId, nodeId + 1);
    }

    /// <summary>
    /// Whether the tutorial can also start right after the game has loaded. The table enables this for some tutorials, and
    /// contains the castle level and the player level that they require.
    /// </summary>
    private bool CanStartWithGame()
    {
        string[] cells = CellParser.SplitCell(ConfigData.IfDirectTrigger, '|');
        bool isEnabled = ReadNumber(0) >= 1;
        return isEnabled && CastleLevel >= ReadNumber(1) && PlayerContext.UserBase.Level >= ReadNumber(2);

        int ReadNumber(int index) => CellParser.ParseInt(cells.ElementAtOrDefault(index) ?? "");
    }

    /// <summary>
    /// Whether the current fight matches a condition such as "source;dungeon;node", which can end with a wave number. If the
    /// dungeon is 0, all dungeons match.
    /// </summary>
    private bool IsCfgMap(string value, int wave)
    {
        int[] cells = CellParser.ParseInts(value);
        if (cells.Length < 3) return false;

        (int source, int dungeonId, int nodeId) = (cells[0], cells[1], cells[2]);
        FightSetup fight = FightUtil.Session.Setup;
        bool isSameNode = dungeonId == 0 || (dungeonId == fight.DungeonId && nodeId == fight.NodeId);
        if (source != (int)fight.Source || !isSameNode) return false;

        bool dependsOnWave =
            Type is GuideTriggerType.PveWaveStart or GuideTriggerType.PveWaveEnd or GuideTriggerType.PveWaveStarted;
        if (!dependsOnWave) return true;

        return cells.Length > 3 && cells[3] == wave;
    }

    private static string SelectTextForFightMode(string standard, string tapMode) =>
        IsClickMode && tapMode is not ("" or "0") ? tapMode : standard;

    /// <summary>Creates the steps in a list such as "1;101|2;5", which contains the type and ID of each step.</summary>
    private static List<GuideStepBase> PhraseSteps(string content)
    {
        List<GuideStepBase> steps = [];
        foreach (string item in CellParser.SplitCell(content, '|'))
        {
            if (CellParser.ParseInts(item) is not [var type, var id]) continue;

            GuideStepBase? step = CreateStep((GuideStepType)type, id);
            if (step != null)
                steps.Add(step);
            else
                Debug.LogError($"-- guide GuideSegment InitData have no step {item}");
        }
        return steps;
    }

    /// <summary>Creates a step from a row of its table, or returns null if the row doesn't exist.</summary>
    private static GuideStepBase? CreateStep(GuideStepType type, int id)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        switch (type)
        {
            case GuideStepType.GuideUI:
                GuideForcedClickConfig? click = config.GuideForcedClickConfigs.Value?[id];
                return click == null ? null : new GuideStep_UI(click);
            case GuideStepType.GuideCompose:
                GuideTalkComposeConfig? talk = config.GuideTalkComposeConfigs.Value?[id];
                return talk == null ? null : new GuideStep_Compose(talk);
            default:
                return null;
        }
    }
}
