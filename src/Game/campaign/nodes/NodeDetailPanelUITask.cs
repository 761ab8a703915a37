using PVE;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>The details of a fight in the campaign or in a daily trial.</summary>
[Screen(ComDef.NodeDetailPanel, ResourceBar = ResourceLabShowType.PVE)]
public sealed class NodeDetailPanelUITask(string name) : PanelTask<UI_NodeDetailPanel>(name)
{
    private FightSetup? _target;

    /// <summary>
    /// Whether the screen was opened from a daily trial. Closing it returns there, even if it shows a different fight by then.
    /// </summary>
    private bool _isInCopy;

    /// <summary>Returns to where the screen was opened from.</summary>
    public void Leave() => Close();

    public override void OnCloseUI()
    {
        base.OnCloseUI();
        _isInCopy = false;
    }

    protected override void OnGameObjectCreate()
    {
        panel.Left = Close;
        base.OnGameObjectCreate();
    }

    protected override void OnOpened() =>
        EventManager.AddListener(CommonDefine.EventCommonJump, _ => panel.ShowFightTeam(), Scope);

    public override void Refresh() => panel.Refresh();

    /// <summary>Keeps the selected team if the player returns from the same fight.</summary>
    protected override void StartUpdateView()
    {
        FightSetup? wanted = GetClassParam<FightSetup>("target");
        _isInCopy |= wanted?.Source == EMFightSource.DailyCopy;
        if (wanted == null || wanted == _target) panel.Refresh();
        else panel.Open(_target = wanted);
    }

    protected override void Close()
    {
        bool wasInCopy = _isInCopy;
        base.Close();
        PlayerContext.Instance.BackPackData.TrackedItem = null;
        if (wasInCopy)
        {
            UIManager.Instance.Open(ComDef.CopyNodeListUITask, push: false);
            UIManager.Instance.MainUITask?.ShowHideCityBtn(true, false);
        }
        else
        {
            EventManager.BrocastT(EMPveEventType.Refresh);
        }
    }
}
