/*
 * Wires each input of a developer panel to one way of starting tutorial content: a dialogue, a
 * pointer at a target, a single step, a whole tutorial or typed commands. A click passes the typed
 * text to a handler, which looks up or builds a table row. Handlers that find nothing to start
 * return early, so the panel stays open for another try. Otherwise, CloseAndRun closes the panel
 * before the content starts.
 */
using Guide;

namespace VelkGame;

/// <summary>Starts any part of the tutorial, for developers.</summary>
[Screen(ComDef.GuideTest, Order = 4)]
public sealed class GuideTestUITask(string name) : PanelTask<UI_GuideTest>(name)
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    protected override void OnGameObjectCreate()
    {
        panel.m_BtnClose.Clicked.Set(Close);
        panel.m_BtnSkipGuide.Clicked.Set(GuideManager.Instance.TestCompleteAllGuide);
        OnSubmit(panel.m_Input0, StartDialogue);
        OnSubmit(panel.m_Input1, PointAt);
        OnSubmit(panel.m_Input2, ShowStep);
        OnSubmit(panel.m_Input3, id => StartTutorial(id, start: true));
        OnSubmit(panel.m_Input4, id => StartTutorial(id, start: false));
        OnSubmit(panel.m_Input5, commands => CloseAndRun(() => GuideManager.ProcessEndType(commands)));
        OnSubmit(panel.m_Input6, command => CloseAndRun(() => TestManager.DoTestCode(command)));
        base.OnGameObjectCreate();
    }

    /// <summary>Passes the text of an input to an action when its button is clicked.</summary>
    private static void OnSubmit(UI_GuideTestInput input, Action<string> handle)
    {
        input.m_BtnDo0.Clicked.Set(() =>
        {
            string text = input.m_Input0.Text;
            if (text != "") handle(text);
        });
    }

    private void StartDialogue(string id)
    {
        if (Config.GuideTalkComposeConfigs.Value?[CellParser.ParseInt(id)] is not { } row) return;
        // Without this check, an unknown type would open as a scene dialogue, because the code
        // below only tests for PlotDialogue.
        if (!Enum.IsDefined((GuideDialogueType)row.TalkType))
        {
            Debug.LogError($"-- guide GuideStep_Compose StartStep error m_DialogueType {row.TalkType}");
            return;
        }

        bool isPlot = row.TalkType == (int)GuideDialogueType.PlotDialogue;
        string screen = isPlot ? ComDef.PlotDialogue : ComDef.SceneDialogue;
        // Unlike GuideStep_Compose, this ignores the row's delay, closing option and end commands,
        // and nothing waits for the last line.
        var talk = new DialogueUIParam(CellParser.ParseInts(row.ComposeContent, '|'), m_CB: null, m_NotCloseSelf: false);
        CloseAndRun(() => UIManager.Instance.Open(screen, push: !isPlot, ("param", talk)));
    }

    private void StartTutorial(string id, bool start)
    {
        if (Config.GuideParagraphConfigs.Value?[CellParser.ParseInt(id)] != null)
            CloseAndRun(() => GuideManager.Instance.TestStartByID(CellParser.ParseInt(id), start));
    }

    /// <param name="address">The type of a target and its address, separated by "|".</param>
    private void PointAt(string address)
    {
        // Splits only at the first "|", because addresses contain more of them: "1|A|B|C" gives
        // type 1 and target "A|B|C". Text without "|" does nothing.
        if (address.Split('|', 2) is [var type, var target])
            ShowStep(new GuideForcedClickConfig { TargetType = CellParser.ParseInt(type), Target = target });
    }

    private void ShowStep(string id)
    {
        if (Config.GuideForcedClickConfigs.Value?[CellParser.ParseInt(id)] is { } row)
            ShowStep(row);
        else
            Debug.LogError("-- guide GuideForcedClickConfig not find id " + id);
    }

    private void ShowStep(GuideForcedClickConfig row)
    {
        // No GuideStep_UI runs here, so the row's commands and delays are not processed by a step,
        // and the skip action has to close the overlay itself.
        var step = new GuideUIParam(row, m_CB: null, Skip: () => UIManager.Instance.CloseUI(ComDef.GuideUI));
        CloseAndRun(() => UIManager.Instance.Open(ComDef.GuideUI, push: false, ("param", step)));
    }

    /// <summary>Closes the panel, which would be in the way, and runs an action.</summary>
    private void CloseAndRun(Action action)
    {
        Close();
        action();
    }
}
