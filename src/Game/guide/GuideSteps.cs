using System.Collections;

namespace VelkGame;

/// <summary>A step of a tutorial. Everything that it starts ends with it, even if the tutorial is skipped.</summary>
public abstract class GuideStepBase
{
    public abstract IEnumerator Run(GuideSegment segment);

    protected static void End(string commands, int id)
    {
        GuideManager.ProcessEndType(commands);
        TrackUtil.LogPixel(string.Format(ComDef.Pixel_Guide_Setp, id));
    }

    protected static WaitForSeconds? Wait(int milliseconds) =>
        milliseconds > 0 ? new WaitForSeconds(milliseconds / 1000.0) : null;
}

/// <summary>Points at something and waits until the player has tapped it, or only shows a text.</summary>
public sealed class GuideStep_UI(GuideForcedClickConfig config) : GuideStepBase
{
    /// <summary>
    /// The control that this step teaches. Players who tap it on their own don't need the tutorial. Null if there's none.
    /// </summary>
    public GuideTarget? TaughtTarget => config.IfSkipOriginal == 0 || config.TargetType == (int)GuideUITargetType.Fight
        ? new((GuideUITargetType)config.TargetType, config.Target) : null;

    public string Text => config.GuideDescription;

    /// <summary>Longest time for which stray taps are blocked before the step appears, in seconds.</summary>
    private const double MaxBlockedSeconds = 3;

    public override IEnumerator Run(GuideSegment segment)
    {
        Debug.Log($"-- guide 开始启动强制点击 --> {config.ForcedID}");
        using var scope = new Scope();
        scope.OnEnd(() =>
        {
            UIManager.Instance.CloseUI(ComDef.GuideEmptyUITask);
            UIManager.Instance.CloseUI(ComDef.GuideUI);
        });
        GuideManager.ProcessEndType(config.StartOperate);

        bool isTapped = false, isMoved = false;
        bool isMove = config.TargetType == (int)GuideUITargetType.ChessItem;
        // In tap mode, most moves end when the soldiers have returned, all others at the end of the round.
        EmFightEvent end = FightUtil.Session.Model is FightModel && config.Target.Split('|') is not [_, "0", ..]
            ? EmFightEvent.SoldierAtkOver : EmFightEvent.BoutEnd;
        if (isMove) EventManager.AddListenerT(end, () => { isMoved = isTapped; }, scope);

        UIManager screens = UIManager.Instance;
        Action skip = segment.Skip;
        // Route 0 has no skip button between steps. It would only flash up over a reward, as if it skipped that.
        screens.Open(ComDef.GuideEmptyUITask, push: false, ("skip", segment.ConfigData.ParagraphRoute == 0 ? null : skip));
        yield return Wait(config.DelayAppearTime);
        GuideManager.ProcessEndType(config.DelayAppearOperate);

        Action tapped = () => isTapped = true;
        var overlay = (GuideUITask)screens.Open(ComDef.GuideUI, push: false, ("param", new GuideUIParam(config, tapped, skip)))!;
        double until = App.Current.Clock.UnscaledTime + MaxBlockedSeconds;
        while (!overlay.IsPointing && !isTapped && App.Current.Clock.UnscaledTime < until) yield return null;
        if (config.IfSkipOriginal != 0) yield return new WaitForSeconds(GuideTalk.MinTextSeconds);
        screens.CloseUI(ComDef.GuideEmptyUITask);
        while (!isTapped) yield return null;
        // A hasty second tap could disturb the next step. A skip button would cover the effect of this one.
        if (isMove || config.DelayTime > 0) screens.Open(ComDef.GuideEmptyUITask, push: false);
        while (isMove && !isMoved) yield return null;
        yield return Wait(config.DelayTime);
        scope.Dispose();
        End(config.EndOperate, config.ForcedID);
    }
}

/// <summary>Shows a dialogue.</summary>
public sealed class GuideStep_Compose(GuideTalkComposeConfig config) : GuideStepBase
{
    public override IEnumerator Run(GuideSegment segment)
    {
        Debug.Log($"-- guide 开始启动对话 --> {config.ComposeID}");
        yield return Wait(config.DelayAppearTime);
        while (GameSceneMgr.AreCloudsClosed) yield return null;
        string screen =
            (GuideDialogueType)config.TalkType == GuideDialogueType.PlotDialogue ? ComDef.PlotDialogue : ComDef.SceneDialogue;
        bool isOver = false;
        var talk = new DialogueUIParam(
            CellParser.ParseInts(config.ComposeContent, '|'), () => isOver = true, config.IfCloseSelf == 1);
        using var scope = new Scope();
        if (UIManager.Instance.Open(screen, push: screen == ComDef.SceneDialogue, ("param", talk)) != null)
        {
            IDisposable close = scope.OnEnd(() => UIManager.Instance.CloseUI(screen));
            while (!isOver && UIManager.Instance.IsUIShow(screen)) yield return null;
            scope.Release(close);
        }
        End(config.EndOperate, config.ComposeID);
    }
}

/// <summary>The step that the overlay shows, what happens after the player's tap, and what skips the tutorial.</summary>
public sealed record GuideUIParam(GuideForcedClickConfig m_Config, Action? m_CB, Action? Skip = null);

/// <summary>The lines of a dialogue and what happens after them.</summary>
/// <param name="m_NotCloseSelf">Whether the last line stays visible.</param>
public sealed record DialogueUIParam(IReadOnlyList<int> m_DialogueIds, Action? m_CB, bool m_NotCloseSelf);
