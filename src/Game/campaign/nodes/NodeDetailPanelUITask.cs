using PVE;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>The page of one fight, of the campaign or of a daily trial.</summary>
[Screen(ComDef.NodeDetailPanel, ResourceBar = ResourceLabShowType.PVE)]
public sealed class NodeDetailPanelUITask(string name) : PanelTask<UI_NodeDetailPanel>(name)
{
    private FightSetup? _target;

    /// <summary>It was opened from the nodes of a daily trial, and leads back there whatever it has shown since.</summary>
    private bool _isInCopy;

    /// <summary>Goes back to where the page was opened from.</summary>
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

    /// <summary>Whoever comes back from a fight finds the page as it was, and from the teams the one that now fights.</summary>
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
