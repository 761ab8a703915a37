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
        OnSubmit(panel.m_Input0, text =>
        {
            if (Config.GuideTalkComposeConfigs.Value?[CellParser.ParseInt(text)] is not { } row) return;
            if (!Enum.IsDefined((GuideDialogueType)row.TalkType))
            {
                Debug.LogError($"-- guide GuideStep_Compose StartStep error m_DialogueType {row.TalkType}");
                return;
            }
            bool isPlot = row.TalkType == (int)GuideDialogueType.PlotDialogue;
            var talk = new DialogueUIParam(CellParser.ParseInts(row.ComposeContent, '|'), null, false);
            CloseAndRun(() => UIManager.Instance.Open(
                isPlot ? ComDef.PlotDialogue : ComDef.SceneDialogue, push: !isPlot, ("param", talk)));
        });
        OnSubmit(panel.m_Input1, text =>
        {
            if (text.Split('|', 2) is [var type, var target])
                PointAt(new GuideForcedClickConfig { TargetType = CellParser.ParseInt(type), Target = target });
        });
        OnSubmit(panel.m_Input2, text =>
        {
            if (Config.GuideForcedClickConfigs.Value?[CellParser.ParseInt(text)] is { } row) PointAt(row);
            else Debug.LogError("-- guide GuideForcedClickConfig not find id " + text);
        });
        OnSubmit(panel.m_Input3, text => StartTutorial(text, start: true));
        OnSubmit(panel.m_Input4, text => StartTutorial(text, start: false));
        OnSubmit(panel.m_Input5, text => CloseAndRun(() => GuideManager.ProcessEndType(text)));
        OnSubmit(panel.m_Input6, text => CloseAndRun(() => TestManager.DoTestCode(text)));
        base.OnGameObjectCreate();
    }

    private static void OnSubmit(UI_GuideTestInput input, Action<string> handle) => input.m_BtnDo0.Clicked.Set(() =>
    {
        if (input.m_Input0.Text != "") handle(input.m_Input0.Text);
    });

    private void StartTutorial(string id, bool start)
    {
        if (Config.GuideParagraphConfigs.Value?[CellParser.ParseInt(id)] != null)
            CloseAndRun(() => GuideManager.Instance.TestStartByID(CellParser.ParseInt(id), start));
    }

    private void PointAt(GuideForcedClickConfig row) => CloseAndRun(() =>
    {
        Action leave = () => UIManager.Instance.CloseUI(ComDef.GuideUI);
        UIManager.Instance.Open(ComDef.GuideUI, push: false, ("param", new GuideUIParam(row, null, leave)));
    });

    /// <summary>Closes the panel, which would be in the way, and runs an action.</summary>
    private void CloseAndRun(Action action)
    {
        Close();
        action();
    }
}
