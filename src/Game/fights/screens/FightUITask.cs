using UIPrefab;

namespace VelkGame;

/// <summary>The screen on which fights take place. Each fight adds a view of its own.</summary>
[Screen(ComDef.FightUITask, ResourceBar = ResourceLabShowType.Hide)]
public sealed class FightUITask(string name) : PanelTask<UI_Canvas_Fight>(name)
{
    /// <summary>Starts a new fight, or resumes one that was covered by another screen.</summary>
    protected override void OnOpened()
    {
        if (!FightUtil.Session.isInFight)
        {
            Close();
            return;
        }
        SetBackgroundVisible(false);
        FightControllerBase fight = FightUtil.FightContr;
        fight.Show(panel);
        App.Current.Updating += fight.Update;
        Scope.OnEnd(() => App.Current.Updating -= fight.Update);
    }

    protected override void OnPause()
    {
        SetBackgroundVisible(true);
        base.OnPause();
    }

    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
        FightUtil.FightContr.GetUI([funcStrEx, .. paramStr.Split(';')]);

    /// <summary>Shows or hides the city and the maps, which don't have to be drawn behind a fight.</summary>
    private static void SetBackgroundVisible(bool isVisible)
    {
        ConstructionController.Instance?.ShowOrHideCity(isVisible);
        foreach (string map in (string[])[ComDef.PVEUITask, ComDef.DailyCopyUITask])
        {
            UIWindow? window = UIManager.Instance.GetTaskBaseByName(map)?.mWindow;
            if (window != null) window.Visible = isVisible;
        }
    }
}
