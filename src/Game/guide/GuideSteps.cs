using System.Collections;

namespace VelkGame;

/// <summary>A step of a tutorial. Everything that it starts ends with it, even if the tutorial is skipped.</summary>
public abstract class GuideStepBase
{
    public abstract IEnumerator Run(GuideSegment segment);

    protected static void FinishStep(string commands, int id)
    {
        GuideManager.ProcessEndType(commands);
        TrackUtil.LogPixel(string.Format(ComDef.Pixel_Guide_Setp, id));
    }

    /// <summary>Waits for a delay from the table. Without a delay, the tutorial continues in the same frame.</summary>
    protected static IEnumerator Wait(int milliseconds)
    {
        if (milliseconds > 0) yield return new WaitForSeconds(milliseconds / 1000.0);
    }

    /// <param name="skip">Skips the tutorial when the player taps the skip button; null for no button.</param>
    protected static void BlockTaps(Action? skip) =>
        UIManager.Instance.Open(ComDef.GuideEmptyUITask, push: false, ("skip", skip));

    protected static void UnblockTaps() => UIManager.Instance.CloseUI(ComDef.GuideEmptyUITask);
}

/// <summary>A tutorial step that points at something until the player taps it, or that only shows text.</summary>
public sealed class GuideStep_UI(GuideForcedClickConfig config) : GuideStepBase
{
    /// <summary>Longest time for which accidental taps are blocked before the step appears, in seconds.</summary>
    private const double MaxBlockedSeconds = 3;

    /// <summary>
    /// The control that this step explains; null if the step doesn't explain one. Players who have already used the control don't
    /// need the tutorial.
    /// </summary>
    public GuideTarget? TaughtTarget
    {
        get
        {
            bool isTeaching = !IsOnlyShown || config.TargetType == (int)GuideUITargetType.Fight;
            return isTeaching ? new((GuideUITargetType)config.TargetType, config.Target) : null;
        }
    }

    public string Text => config.GuideDescription;

    /// <summary>Whether the player should only look at the target.</summary>
    private bool IsOnlyShown => config.IfSkipOriginal != 0;

    private bool IsBoardMove => config.TargetType == (int)GuideUITargetType.ChessItem;

    public override IEnumerator Run(GuideSegment segment)
    {
        Debug.Log($"-- guide 开始启动强制点击 --> {config.ForcedID}");
        using var scope = new Scope();
        scope.OnEnd(CloseScreens);
        GuideManager.ProcessEndType(config.StartOperate);

        bool isTapped = false;
        bool hasMoveEnded = !IsBoardMove;
        // The fight may already raise this event before the player's move, so only count the event if it follows the player's
        // tap.
        if (IsBoardMove) EventManager.AddListenerT(GetMoveEndEvent(), () => { hasMoveEnded = isTapped; }, scope);

        // Don't show the skip button between the steps of the introduction (route 0). It would appear briefly over a reward and
        // look as if it skipped the reward.
        BlockTaps(segment.ConfigData.ParagraphRoute == 0 ? null : segment.Skip);
        yield return Wait(config.DelayAppearTime);
        GuideManager.ProcessEndType(config.DelayAppearOperate);

        GuideUITask overlay = OpenOverlay(onTapped: () => isTapped = true, segment.Skip);
        // Keep blocking taps until the overlay points at the target, but only for a few seconds.
        double blockedUntil = App.Current.Clock.UnscaledTime + MaxBlockedSeconds;
        while (!overlay.IsPointing && !isTapped && App.Current.Clock.UnscaledTime < blockedUntil) yield return null;

        // Give the player time to read the text before a tap can close it.
        if (IsOnlyShown) yield return new WaitForSeconds(GuideTalk.MinTextSeconds);
        UnblockTaps();

        while (!isTapped) yield return null;

        // Block taps again, because a hasty second tap could disturb the next step. Don't show a skip button, because it would
        // cover the effects of the first tap.
        if (IsBoardMove || config.DelayTime > 0) BlockTaps(skip: null);
        while (!hasMoveEnded) yield return null;
        // The tap may open a screen in the next frame. After a text, continue immediately. Otherwise, the darkened screen would
        // flash before the next text.
        if (!IsOnlyShown) yield return null;
        yield return Wait(config.DelayTime);
        scope.Dispose();
        FinishStep(config.EndOperate, config.ForcedID);
    }

    /// <summary>Returns the event after which the fight is ready for the next tutorial step.</summary>
    private EmFightEvent GetMoveEndEvent()
    {
        bool isTapMode = FightUtil.Session.Model is FightModel;
        bool endsWithRound = config.Target.Split('|') is [_, "0", ..];
        return isTapMode && !endsWithRound ? EmFightEvent.SoldierAtkOver : EmFightEvent.BoutEnd;
    }

    private static void CloseScreens()
    {
        UnblockTaps();
        UIManager.Instance.CloseUI(ComDef.GuideUI);
    }

    private GuideUITask OpenOverlay(Action onTapped, Action skip)
    {
        var parameters = new GuideUIParam(config, onTapped, skip);
        return (GuideUITask)UIManager.Instance.Open(ComDef.GuideUI, push: false, ("param", parameters))!;
    }
}

/// <summary>Shows a dialogue.</summary>
public sealed class GuideStep_Compose(GuideTalkComposeConfig config) : GuideStepBase
{
    public override IEnumerator Run(GuideSegment segment)
    {
        Debug.Log($"-- guide 开始启动对话 --> {config.ComposeID}");
        using var scope = new Scope();
        if (config.DelayAppearTime > 0)
        {
            // Otherwise, the player could open a screen that the dialogue would then cover.
            BlockTaps(skip: null);
            scope.OnEnd(UnblockTaps);
        }
        yield return Wait(config.DelayAppearTime);
        while (GameSceneMgr.AreCloudsClosed) yield return null;

        bool isPlot = config.TalkType == (int)GuideDialogueType.PlotDialogue;
        string screen = isPlot ? ComDef.PlotDialogue : ComDef.SceneDialogue;
        int[] lines = CellParser.ParseInts(config.ComposeContent, '|');
        bool isOver = false;
        // In the table, 1 means that the last line stays visible, despite the name of the column.
        var talk = new DialogueUIParam(lines, () => isOver = true, m_NotCloseSelf: config.IfCloseSelf == 1);

        bool hasOpened = UIManager.Instance.Open(screen, push: !isPlot, ("param", talk)) != null;
        UnblockTaps();
        if (hasOpened)
        {
            // If the player skips the tutorial, the scope ends and closes the dialogue.
            IDisposable close = scope.OnEnd(() => UIManager.Instance.CloseUI(screen));
            while (!isOver && UIManager.Instance.IsUIShow(screen)) yield return null;
            // Don't close the dialogue after the last line. It has either closed itself or is meant to stay visible.
            scope.Release(close);
        }
        FinishStep(config.EndOperate, config.ComposeID);
    }
}

/// <summary>
/// The tutorial step that the overlay should show, a callback for the player's tap, and an action that skips the tutorial.
/// </summary>
public sealed record GuideUIParam(GuideForcedClickConfig m_Config, Action? m_CB, Action? Skip = null);

/// <summary>The lines of a dialogue, and the callback that runs after the last line.</summary>
/// <param name="m_NotCloseSelf">Whether the last line stays visible.</param>
public sealed record DialogueUIParam(IReadOnlyList<int> m_DialogueIds, Action? m_CB, bool m_NotCloseSelf);
