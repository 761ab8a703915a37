using PVE;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>The details of a fight in the campaign or in a daily trial.</summary>
[Screen(ComDef.NodeDetailPanel, ResourceBar = ResourceLabShowType.PVE)]
public sealed class NodeDetailPanelUITask(string name) : PanelTask<UI_NodeDetailPanel>(name)
{
    private FightSetup? _fight;

    /// <summary>
    /// Whether the screen was opened from a daily trial. Closing the screen returns to the trial, even if a different fight is
    /// shown by then.
    /// </summary>
    private bool _isFromTrial;

    /// <summary>Closes the screen and returns to where it was opened from.</summary>
    public void Leave() => Close();

    public override void OnCloseUI()
    {
        base.OnCloseUI();
        _isFromTrial = false;
    }

    protected override void OnGameObjectCreate()
    {
        panel.OnLeave = Close;
        base.OnGameObjectCreate();
    }

    protected override void OnOpened() =>
        EventManager.AddListener(CommonDefine.EventCommonJump, _ => panel.SelectDefaultTeam(), Scope);

    public override void Refresh() => panel.Refresh();

    /// <summary>Shows the requested fight. If the same fight is already shown, the selected team doesn't change.</summary>
    protected override void StartUpdateView()
    {
        FightSetup? fight = GetClassParam<FightSetup>("target");
        // Don't reset this for other fights, because closing the screen has to return to the trial.
        if (fight?.Source == EMFightSource.DailyCopy) _isFromTrial = true;

        if (fight == null || fight == _fight)
        {
            panel.Refresh();
        }
        else
        {
            _fight = fight;
            panel.Open(fight);
        }
    }

    protected override void Close()
    {
        // Remember the value, because closing the screen resets the field.
        bool isFromTrial = _isFromTrial;
        base.Close();
        // Stop tracking the item that the player was looking for.
        PlayerContext.Instance.BackPackData.TrackedItem = null;
        if (isFromTrial)
        {
            UIManager.Instance.Open(ComDef.CopyNodeListUITask, push: false);
            UIManager.Instance.MainUITask?.ShowHideCityBtn(bShow: true, bossbtn: false);
        }
        else
        {
            EventManager.BrocastT(EMPveEventType.Refresh);
        }
    }
}
