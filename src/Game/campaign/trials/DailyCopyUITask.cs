/*
 * Shows the map of the daily trials and leads from a gate to the trial's node list and back.
 * StartUpdateView starts a coroutine that waits for the trials, creates the TrialsMap once and has
 * the panel revealed when the map is ready. A tap on a gate runs Enter, and GoBack undoes its
 * changes to the map and the main board.
 */
using System.Collections;
using UIPrefab;

namespace VelkGame;

/// <summary>The map of the Daily Trials.</summary>
[Screen(ComDef.DailyCopyUITask, Order = -1, ResourceBar = ResourceLabShowType.PVE)]
public sealed class DailyCopyUITask(string name) : PanelTask<UI_Canvas_DailyCopy>(name), IMapScreen
{
    private TrialsMap? _map;

    public bool ShowsOverview => true;

    private static DailyCopyMgr Trials => PlayerContext.Instance.DailyCopyMgr;

    public void ShowOverview()
    {
    }

    public void Leave()
    {
        UIManager.Instance.CloseUI(ComDef.CopyNodeListUITask);
        GoBack();
    }

    /// <summary>Returns from a trial's nodes to the map.</summary>
    public void GoBack()
    {
        _map?.GoBack();
        UIManager.Instance.MainUITask?.ShowHideMainBoard4DailyCopy(true);
    }

    public override void Refresh()
    {
        // Until ShowWhenReady has created the map, there is nothing to update; it calls Refresh
        // itself afterwards.
        if (_map == null) return;
        _map.Refresh();
        panel.m_Closed.Visible = !Trials.AllDatas.Exists(trial => trial.IsOpen);
        // Comes after m_Closed is set, because the countdown is only valid, and only written,
        // while all trials are closed.
        UpdateCountdown();
    }

    protected override void OnOpened() => App.Current.Every(1, UpdateCountdown, Scope);

    protected override void StartUpdateView()
    {
        if (GameSceneMgr.CurState != GameSceneState.AtDailyCopy)
            panel.Visible = false;
        else
            Leave();
        App.Current.Routines.Start(ShowWhenReady(), Scope);
    }

    /// <summary>If all trials are closed, shows the time until the next one opens.</summary>
    private void UpdateCountdown()
    {
        if (panel.m_Closed.Visible)
            panel.m_UntilOpening.Text = Localize(Texts.TrialsClosed, Duration.Clock(Trials.SecondsToOpening));
    }

    /// <summary>Shows the map when it has been loaded and clouds cover the screen.</summary>
    private IEnumerator ShowWhenReady()
    {
        while (!Trials.HasInited) yield return null;
        if (_map == null)
        {
            _map = new TrialsMap(Enter);
            panel.m_World.SetContent(_map);
        }
        Refresh();
        while (!_map.Ready) yield return null;
        UIManager.Instance.MainUITask?.OnDailyCopyShow(() => panel.Visible = true);
    }

    private void Enter(DailyCopyData2 trial)
    {
        // Set before the node list opens, because its Refresh does nothing without a current
        // trial.
        PlayerContext.Instance.curDailyCopyData = trial;
        UIManager.Instance.MainUITask?.ShowHideMainBoard4DailyCopy(false);
        _map!.GoTo(trial);
        UIManager.Instance.Open(ComDef.CopyNodeListUITask, push: false);
    }
}
