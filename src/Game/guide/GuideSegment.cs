using System.Collections;

namespace VelkGame;

/// <summary>
/// A lesson: waits for its moment, then runs its steps one after another. Whoever offered the moment goes on
/// when the lesson ends.
/// </summary>
public sealed class GuideSegment
{
    private readonly Action<GuideSegment> _ended;
    private readonly List<GuideStepBase> m_Steps, m_Steps_ClickMode;
    private Action? m_EndEventProcess;
    private IReadOnlyList<int> m_CurJumpList = [];

    public GuideSegment(GuideParagraphConfig config, Action<GuideSegment> ended)
    {
        ConfigData = config;
        _ended = ended;
        m_Steps = PhraseSteps(config.GuideContent);
        m_Steps_ClickMode = PhraseSteps(config.GuideContent_ClickMode);
        m_JumpZone = [.. CellParser.Split(config.JumpPart, '|').Select(zone => CellParser.ParseInts(zone))];
        if (m_Steps.Count == 0) Debug.LogError($"-- guide GuideSegment InitData No Step ! GuideParagraphConfig ID {ID}");
    }

    public GuideParagraphConfig ConfigData { get; }
    public int ID => ConfigData.ParagraphID;
    public GuideSegmentState SegmentState { get; private set; }
    public bool IsWorking => SegmentState == GuideSegmentState.Working;

    /// <summary>Ends with the lesson, also when the player skips it.</summary>
    internal Scope Work { get; private set; } = new();

    /// <summary>The player didn't want to hear it.</summary>
    internal bool IsSkipped { get; private set; }

    /// <summary>Its moment is work on a plot that nobody has begun.</summary>
    internal bool LacksWork => Type switch
    {
        GuideTriggerType.BuildBuilding or GuideTriggerType.BuildFinish => BuildingAt == null,
        GuideTriggerType.BuildUpgrading or GuideTriggerType.BuildUpgraded => BuildingAt is not { Job: not null },
        _ => false,
    };

    /// <summary>Steps to leave out, by the place at which the lesson goes on.</summary>
    public IReadOnlyList<int[]> m_JumpZone { get; }

    /// <summary>What the lesson's moment must fit to, for the player's way of fighting.</summary>
    public string RealConfigValue1 => ForMode(ConfigData.Value1, ConfigData.Value_ClickMode);

    /// <summary>The level of castle or player that it waits for, if any.</summary>
    internal int Level => Type is GuideTriggerType.MainUIShowCityLv or GuideTriggerType.MainUIShowPlayerLv
        ? CellParser.ParseInt(RealConfigValue1) : 0;

    /// <summary>Its moment lies in a fight of the tutorial.</summary>
    internal bool WaitsInLesson => IsFight && CellParser.ParseInts(RealConfigValue1) is [(int)EMFightSource.Guide, ..];

    private GuideTriggerType Type => (GuideTriggerType)ConfigData.Type;

    internal bool IsFight => Type is >= GuideTriggerType.BeforeEnterPve and <= GuideTriggerType.PveShowWinResult
        or GuideTriggerType.PveWaveStarted or GuideTriggerType.PveHerosDie or GuideTriggerType.AccountPre;

    private static int CastleLevel => PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 0;

    private static GuideManager Manager => GuideManager.Instance;

    /// <summary>Begins to wait. From a place inside the lesson it goes on at once.</summary>
    public void StartWork(int nJump)
    {
        Debug.Log($"-- guide 开始监听 GuideParagraphConfig ID {ID}");
        SegmentState = GuideSegmentState.Check;
        m_CurJumpList = nJump < m_JumpZone.Count ? m_JumpZone[nJump] : [];
        if (nJump > 0) DoWorking();
        else Manager.LookSoon();
    }

    /// <summary>Looks whether the player stands in the city and has come far enough.</summary>
    public void CheckDoWork()
    {
        if (SegmentState != GuideSegmentState.Check || !UIManager.Instance.IsShowMainUIInCity(true)
            || GameSceneMgr.AreCloudsClosed || Manager.IsBusyFor(this)) return;
        if (HasPassed()) StepAllEnd();
        else if (HasCome() && m_Steps is not [GuideStep_UI { Tapped.IsPutAway: true }, ..]) DoWorking();
    }

    /// <summary>Work on a building has begun or ended.</summary>
    public void CheckBuilding(GuideTriggerType type, int address)
    {
        if (SegmentState == GuideSegmentState.Check && Type == type && Plot == address && !IsTooShort) DoWorking();
    }

    /// <summary>Takes a moment of the game if it is the lesson's own.</summary>
    public bool CheckEventPoint(GuideTriggerType type, int wave, Action? next)
    {
        if (SegmentState != GuideSegmentState.Check || Manager.HasWorkingGuide()) return false;
        bool isOwn = Type == type && (!IsFight || IsCfgMap(RealConfigValue1, wave));
        if (!isOwn && !(type == GuideTriggerType.FirstGame && StartsDirectly())) return false;
        m_EndEventProcess = next;
        DoWorking();
        return true;
    }

    public void DoWorking()
    {
        if (Manager.HasWorkingGuide()) return;
        Debug.Log($"-- guide 开始具体步骤 GuideParagraphConfig ID {ID}");
        SegmentState = GuideSegmentState.Working;
        IsSkipped = false;
        Work = new Scope();
        // What it will point at lies on the first line of the board, unless it turns the board itself.
        UIManager.Instance.MainUITask?.SwitchButtomMenu(true);
        GuideManager.ProcessEndType(ConfigData.StartOperate);
        List<GuideStepBase> steps = IsClickMode && m_Steps_ClickMode.Count > 0 ? m_Steps_ClickMode : m_Steps;
        App.Current.Routines.Start(Run(steps), Work);
    }

    /// <summary>Ends the lesson, and with it all that its present step has begun.</summary>
    public void StepAllEnd()
    {
        Action? next = ConfigData.IfSkipOriginal == 1 ? null : m_EndEventProcess;
        Clear();
        next?.Invoke();
        _ended(this);
        GuideManager.ProcessEndType(ForMode(ConfigData.EndOperate, ConfigData.EndOperate_ClickMode));
    }

    public void Skip()
    {
        IsSkipped = true;
        StepAllEnd();
    }

    /// <summary>Skips this tutorial if it would have asked the player to click this node.</summary>
    internal void SkipTutorialFor(Node clicked) => Learn(last => last.Tapped?.IsAlike(clicked) == true);

    /// <summary>Skips this tutorial if it would have asked the player to use this button of a building.</summary>
    internal void SkipTutorialFor(EMFunctionBtnType button) => Learn(last => last.Tapped?.Is(button) == true);

    /// <summary>Skips this tutorial if it ends with this text.</summary>
    internal void SkipTutorialFor(string words) => Learn(last => last.Words == words);

    /// <summary>Stops without having taught anything.</summary>
    public void Clear()
    {
        Work.Dispose();
        m_EndEventProcess = null;
        SegmentState = GuideSegmentState.Idle;
    }

    private static bool IsClickMode => PlayerContext.UserBase.fightOperation == EmOperation.Click;

    private int Plot => CellParser.ParseInts(RealConfigValue1).FirstOrDefault();

    private BuildingData? BuildingAt => PlayerContext.Instance.cityData.m_BuildingDataDic.Values
        .FirstOrDefault(building => building.m_AddressNumber == Plot);

    /// <summary>A 1 behind the plot asks for work that takes so long that it can't be finished for nothing yet.</summary>
    private bool IsTooShort =>
        CellParser.ParseInts(RealConfigValue1) is [_, 1] && BuildingAt is { Job: null } or { IsFreeToFinish: true };

    private void Learn(Func<GuideStep_UI, bool> isTaught)
    {
        if (SegmentState != GuideSegmentState.Check || m_Steps.LastOrDefault() is not GuideStep_UI last || !isTaught(last)) return;
        Clear();
        _ended(this);
    }

    private IEnumerator Run(List<GuideStepBase> steps)
    {
        for (int i = 0; i < steps.Count; i++)
            if (!m_CurJumpList.Contains(i)) yield return steps[i].Run(this);
        StepAllEnd();
    }

    private bool HasCome() => Type switch
    {
        GuideTriggerType.MainUIShowCityLv => CastleLevel >= CellParser.ParseInt(RealConfigValue1),
        GuideTriggerType.MainUIShowPlayerLv => PlayerContext.UserBase.Level >= CellParser.ParseInt(RealConfigValue1),
        GuideTriggerType.BuildBuilding => BuildingAt is { Job.Kind: EMPropSpeedupType.Building },
        GuideTriggerType.BuildFinish => BuildingAt is { Job: null },
        GuideTriggerType.BuildUpgrading => BuildingAt is { Job.Kind: EMPropSpeedupType.Upgrading } && !IsTooShort,
        _ => false,
    };

    /// <summary>
    /// The fight is won, or the work over, whose beginning one of the first steps waits for, perhaps while the player was away;
    /// or he has begun the work by himself to which it would lead him. Others wait for the next time.
    /// </summary>
    private bool HasPassed() => ConfigData.ParagraphRoute == 0 && Type switch
    {
        GuideTriggerType.BuildBuilding => BuildingAt is { Job: null },
        GuideTriggerType.BuildUpgrading => BuildingAt is { Job: null, m_Level: > 1 },
        _ when Manager.After(this) is { Type: GuideTriggerType.BuildBuilding or GuideTriggerType.BuildUpgrading } work
            && (work.HasCome() || work.HasPassed()) => true,
        _ => IsFight && CellParser.ParseInts(RealConfigValue1) is [(int)EMFightSource.WorldMap, var dungeon, var node, ..]
            && WorldMap.Instance.IsNodeyUnlocked(dungeon, node + 1),
    };

    /// <summary>Starts with the game, whatever its moment, once castle and player have come far enough.</summary>
    private bool StartsDirectly() =>
        CellParser.Split(ConfigData.IfDirectTrigger, '|') is [var flag, ..] levels && CellParser.ParseInt(flag) >= 1
        && CastleLevel >= CellParser.ParseInt(levels.ElementAtOrDefault(1) ?? "")
        && PlayerContext.UserBase.Level >= CellParser.ParseInt(levels.ElementAtOrDefault(2) ?? "");

    /// <summary>
    /// Whether the present fight is meant: source;dungeon;node, and the wave where it counts. Dungeon 0 is any.
    /// </summary>
    private bool IsCfgMap(string value, int wave)
    {
        int[] cells = CellParser.ParseInts(value);
        FightSetup fight = FightUtil.Session.Target;
        bool anyWave =
            Type is not (GuideTriggerType.PveWaveStart or GuideTriggerType.PveWaveEnd or GuideTriggerType.PveWaveStarted);
        return cells.Length >= 3 && cells[0] == (int)fight.Source
            && (cells[1] == 0 || cells[1] == fight.DungeonId && cells[2] == fight.NodeId)
            && (anyWave || cells.Length > 3 && cells[3] == wave);
    }

    private static string ForMode(string usual, string whenClicking) =>
        IsClickMode && whenClicking is not ("" or "0") ? whenClicking : usual;

    private static List<GuideStepBase> PhraseSteps(string content)
    {
        List<GuideStepBase> steps = [];
        foreach (string item in CellParser.Split(content, '|'))
        {
            if (CellParser.ParseInts(item) is not [var type, var id]) continue;
            ConfigDataMgr config = ConfigDataMgr.Instance;
            if (type == (int)GuideStepType.GuideUI && config.GuideForcedClickConfigs.Value?[id] is { } click)
                steps.Add(new GuideStep_UI(click));
            else if (type == (int)GuideStepType.GuideCompose && config.GuideTalkComposeConfigs.Value?[id] is { } talk)
                steps.Add(new GuideStep_Compose(talk));
            else Debug.LogError($"-- guide GuideSegment InitData have no step {item}");
        }
        return steps;
    }
}
