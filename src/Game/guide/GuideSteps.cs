using System.Collections;

namespace VelkGame;

/// <summary>One step of a lesson. What it has begun ends with it, also when the lesson is skipped.</summary>
public abstract class GuideStepBase
{
    public abstract IEnumerator Run(GuideSegment segment);

    protected static void End(string orders, int id)
    {
        GuideManager.ProcessEndType(orders);
        TrackUtil.LogPixel(string.Format(ComDef.Pixel_Guide_Setp, id));
    }

    protected static WaitForSeconds? Wait(int milliseconds) =>
        milliseconds > 0 ? new WaitForSeconds(milliseconds / 1000.0) : null;
}

/// <summary>Points at something and waits until the player has tapped it; or only says something.</summary>
public sealed class GuideStep_UI(GuideForcedClickConfig config) : GuideStepBase
{
    /// <summary>
    /// What teaches the same when the player taps it by himself: what he shall tap, and all things of a fight, which answer.
    /// </summary>
    public GuideTarget? Tapped => config.IfSkipOriginal == 0 || config.TargetType == (int)GuideUITargetType.Fight
        ? new((GuideUITargetType)config.TargetType, config.Target) : null;

    public string Words => config.GuideDescription;

    /// <summary>For so long after the last step a stray tap can't lead away.</summary>
    private const double Blocked = 3;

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
        // Soldiers come back only where groups are tapped; else the bout's end counts.
        EmFightEvent end = FightUtil.Session.Model is FightModel && config.Target.Split('|') is not [_, "0", ..]
            ? EmFightEvent.SoldierAtkOver : EmFightEvent.BoutEnd;
        if (isMove) EventManager.AddListenerT(end, () => { isMoved = isTapped; }, scope);

        UIManager screens = UIManager.Instance;
        Action skip = segment.Skip;
        // The first steps follow soon: there it would only flash over what the player has just got, as if it skipped that.
        screens.Open(ComDef.GuideEmptyUITask, push: false, ("skip", segment.ConfigData.ParagraphRoute == 0 ? null : skip));
        yield return Wait(config.DelayAppearTime);
        GuideManager.ProcessEndType(config.DelayAppearOperate);

        Action tapped = () => isTapped = true;
        var overlay = (GuideUITask)screens.Open(ComDef.GuideUI, push: false, ("param", new GuideUIParam(config, tapped, skip)))!;
        double until = App.Current.Clock.UnscaledTime + Blocked;
        while (!overlay.IsPointing && !isTapped && App.Current.Clock.UnscaledTime < until) yield return null;
        if (config.IfSkipOriginal != 0) yield return new WaitForSeconds(GuideTalk.FirstLook);
        screens.CloseUI(ComDef.GuideEmptyUITask);
        while (!isTapped) yield return null;
        // A hasty second tap would spoil what comes next, and a button lie over what the first one does.
        if (isMove || config.DelayTime > 0) screens.Open(ComDef.GuideEmptyUITask, push: false);
        while (isMove && !isMoved) yield return null;
        yield return Wait(config.DelayTime);
        scope.Dispose();
        End(config.EndOperate, config.ForcedID);
    }
}

/// <summary>Lets people talk.</summary>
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

/// <summary>What the overlay shall show, what follows the player's tap, and the way out of the lesson.</summary>
public sealed record GuideUIParam(GuideForcedClickConfig m_Config, Action? m_CB, Action? Skip = null);

/// <summary>The lines of a talk, and what follows its end.</summary>
/// <param name="m_NotCloseSelf">The last line stays.</param>
public sealed record DialogueUIParam(IReadOnlyList<int> m_DialogueIds, Action? m_CB, bool m_NotCloseSelf);
