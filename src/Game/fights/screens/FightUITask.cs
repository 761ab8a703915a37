using UIPrefab;

namespace VelkGame;

/// <summary>The place of the fights. Each has a view of its own, which comes and goes with it.</summary>
[Screen(ComDef.FightUITask, ResourceBar = ResourceLabShowType.Hide)]
public sealed class FightUITask(string name) : PanelTask<UI_Canvas_Fight>(name)
{
    /// <summary>Runs for a new fight and for one that was covered by another screen: that one just goes on.</summary>
    protected override void OnOpened()
    {
        if (!FightUtil.Session.isInFight)
        {
            Close();
            return;
        }
        ShowWhatIsBehind(false);
        FightControllerBase fight = FightUtil.FightContr;
        fight.Show(panel);
        App.Current.Updating += fight.Update;
        Scope.OnEnd(() => App.Current.Updating -= fight.Update);
    }

    protected override void OnPause()
    {
        ShowWhatIsBehind(true);
        base.OnPause();
    }

    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
        FightUtil.FightContr.GetUI([funcStrEx, .. paramStr.Split(';')]);

    /// <summary>City and maps aren't drawn while the fight covers them.</summary>
    private static void ShowWhatIsBehind(bool isShown)
    {
        ConstructionController.Instance?.ShowOrHideCity(isShown);
        foreach (string map in (string[])[ComDef.PVEUITask, ComDef.DailyCopyUITask])
            if (UIManager.Instance.GetTaskBaseByName(map)?.mWindow is { } window) window.Visible = isShown;
    }
}
