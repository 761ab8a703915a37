/*
 * Runs the team screen from opening to closing. OnGameObjectCreate connects the view's controls,
 * and OnOpened shows the requested team from the local model, then asks the server for the current
 * list. When the player asks to leave, ConfirmLeaving checks the FormationModel for unsaved
 * changes, which are either saved or discarded before the screen closes.
 */
using System.Globalization;
using UIPrefab;

namespace VelkGame;

/// <summary>The screen for the player's five teams, with their heroes, soldiers, helpers and stances.</summary>
[Screen(ComDef.FormationUITask, ResourceBar = ResourceLabShowType.Hide)]
public sealed class FormationUITask(string name) : PanelTask<UI_Canvas_Formation>(name)
{
    private static FormationModel Teams => PlayerContext.Instance.formationModel;

    internal UI_FormationView? View => m_GOCreated ? panel.m_view : null;

    protected override void OnGameObjectCreate()
    {
        panel.m_view.LeaveRequested = ConfirmLeaving;
        panel.m_view.m_FormationManageBtn.Clicked.Set(() =>
        {
            // The stances can be opened only while no slot operation is in progress.
            if (Teams.currOperation == EmFormationOpeation.None) panel.ShowStances();
        });
        base.OnGameObjectCreate();
    }

    protected override void OnOpened()
    {
        ConstructionController.Instance?.HideBehindScreen(Scope);
        // The names and types must match the parameters that FormationController.Open passes. Team
        // 0 selects the default team below.
        int team = GetStructParam<int>("Team");
        panel.m_view.IsForDefense = GetStructParam<bool>("Defends");
        panel.m_view.GoToTeam(team > 0 ? team : Teams.GetDefaultFormationData().teamId);
        PlayerContext.Instance.GetTeamList();
    }

    public override void Refresh() => panel.Refresh();

    protected override void OnPause()
    {
        // The screen may be closed before its view has been created.
        if (m_GOCreated)
        {
            // If the stances are open, hiding them updates the view, so it has to happen before
            // the view is cleared.
            panel.HideStances();
            panel.m_view.ClearView();
        }
        base.OnPause();
    }

    protected override void Close()
    {
        base.Close();
        EventManager.Brocast(CommonDefine.EventCommonJump);
    }

    /// <summary>Finds a control that the tutorial points at.</summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        // The number is a hero ID for "HeroItemSelectId" and a position for the others. Text that
        // isn't a number finds nothing.
        if (!int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index)) return null;

        UI_FormationView view = panel.m_view;
        return funcStrEx switch
        {
            "HeroItemAdd" => view.GetHeroItemAdd(index),
            "HeroItemSelect" => view.GetHeroItemSelect(index),
            "HeroItemSelectId" => view.GetHeroItemSelectById(index),
            "AssistHeroItemAdd" => view.GetAssistHeroItemAdd(index),
            "AssistHeroItemSelect" => view.GetAssistHeroItemSelect(index),
            "SoldierItemAdd" => view.GetSoldierItemAdd(index),
            "SoldierItemSelect" => view.GetSoldierItemSelect(index),
            _ => null,
        };
    }

    /// <summary>Closes the screen. If there are unsaved changes, the player decides whether to save or discard them.</summary>
    private void ConfirmLeaving()
    {
        if (Teams.GetOperationList().Count == 0)
        {
            Close();
            return;
        }

        PopUpUtil.Confirm(Texts.AskSaveTeams, SaveAndClose, onCancel: DiscardAndClose);
    }

    private void SaveAndClose()
    {
        bool isSaved = panel.m_view.SaveTeam();
        // If SaveTeam returns false, the screen stays open and the changes remain in the model.
        if (isSaved) Close();
    }

    private void DiscardAndClose()
    {
        // The model belongs to PlayerContext and outlives the screen, so discarded changes would
        // still be there without this reset.
        Teams.RestTeamList();
        Close();
    }
}
