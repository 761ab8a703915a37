using UIPrefab;

namespace VelkGame;

/// <summary>The academy: two trees of technologies, and pop-ups for the technology that the player taps.</summary>
[Screen(ComDef.ResearchUITask, ResourceBar = ResourceLabShowType.City)]
public sealed class ResearchUITask(string name) : CityScreen<UI_Canvas_ResearchInstitute>(name)
{
    /// <summary>The technology whose pop-up is open, and its level when the pop-up was opened.</summary>
    private ResearchData? _technology;
    private int _shownLevel;

    private static ResearchInstituteData? Academy => City.m_ResearchInstituteData;

    private Node[] Popups => [panel.m_panelTechResearchPopup, panel.m_panelTechResearchingPopup, panel.m_panelTechFullLvPopup];

    protected override void OnGameObjectCreate()
    {
        panel.m_panelChooseTech.m_btnClose.Clicked.Set(Close);
        panel.m_panelChooseTech.TechnologyTapped = Model.OnClickResearchItem;
        SetUpResearchPopup(panel.m_panelTechResearchPopup);
        SetUpResearchingPopup(panel.m_panelTechResearchingPopup);
        panel.m_panelTechFullLvPopup.m_Close.Clicked.Set(ClosePopup);
        panel.m_panelTechFullLvPopup.m_Info.Clicked.Set(() => Model.OnClickResearchInfo(_technology!));
        panel.m_panelTechInfoPopup.m_Close.Clicked.Set(() => panel.m_panelTechInfoPopup.Visible = false);
        base.OnGameObjectCreate();
    }

    protected override void OnOpened()
    {
        base.OnOpened();
        // The technology trees cover the whole city, so don't draw the city.
        ConstructionController.Instance?.HideBehindScreen(Scope);
    }

    protected override void StartUpdateView()
    {
        // If the player returns from another screen, keep the pop-up that was open before.
        if (!IsReturning)
            OpenRequestedPopup();
        Refresh();
    }

    public override void Refresh()
    {
        panel.m_panelChooseTech.Refresh();
        if (_technology == null) return;

        if (panel.m_panelTechResearchPopup.Visible)
            RefreshResearchPopup(_technology);
        else if (panel.m_panelTechResearchingPopup.Visible)
            RefreshResearchingPopup(_technology);
        else
            panel.m_panelTechFullLvPopup.Show(_technology);
    }

    /// <summary>Finds a technology's item by the name of its tree and its position in that tree.</summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) => funcStrEx switch
    {
        "MilitaryItem" => panel.m_panelChooseTech.FindItem(EMResearchType.Military, paramStr),
        "DevelopItem" => panel.m_panelChooseTech.FindItem(EMResearchType.Development, paramStr),
        _ => null,
    };

    private void SetUpResearchPopup(UI_UIPanelTechResearchPopup popup)
    {
        popup.m_Close.Clicked.Set(ClosePopup);
        popup.m_Info.Clicked.Set(() => Model.OnClickResearchInfo(_technology!));
        SetUpRequestButton(popup.m_StartResearch, () => Model.OnClickResearch(_technology!));
        SetUpRequestButton(popup.m_ResearchInstantly, () => Model.OnClickInstanceResearch(_technology!));
    }

    private void SetUpResearchingPopup(UI_UIPanelTechResearchingPopup popup)
    {
        popup.m_Close.Clicked.Set(ClosePopup);
        popup.m_Info.Clicked.Set(() => Model.OnClickResearchInfo(_technology!));
        popup.m_FinishByItem.Clicked.Set(() => Model.OnClickSpeedupByItem(Academy!, EMPropSpeedupType.Researching));
        popup.m_FinishByCoin.Clicked.Set(() =>
        {
            Model.OnClickSpeedUpResearchByDiamond();
            ClosePopup();
        });
        popup.m_FinishByCoin.IgnoresHastyClicks = true;
    }

    private static bool IsBeingResearched(ResearchData technology) => Academy?.m_CurrResearchData == technology;

    private void RefreshResearchPopup(ResearchData technology)
    {
        // Once the research has started, there's nothing left to decide. If it was finished instantly, show the next level.
        if (IsBeingResearched(technology))
            ClosePopup();
        else if (technology.m_Level != _shownLevel)
            Model.OnClickResearchItem(technology);
        else
            panel.m_panelTechResearchPopup.Show(technology, Model.JumpToTech);
    }

    private void RefreshResearchingPopup(ResearchData technology)
    {
        if (IsBeingResearched(technology))
            panel.m_panelTechResearchingPopup.Show(technology, Academy!.Work!);
        else
            ClosePopup();
    }

    /// <summary>
    /// Opens the pop-up for the technology in the screen's parameters. The parameter's name says which pop-up to open. Without a
    /// technology, only shows the technology trees.
    /// </summary>
    private void OpenRequestedPopup()
    {
        panel.m_panelTechInfoPopup.Visible = false;
        if (GetClassParam<ResearchData>("Info") is { } explained)
            OpenInfoPopup(explained);
        else if (GetClassParam<ResearchData>("Research") is { } next)
            OpenPopup(next, panel.m_panelTechResearchPopup);
        else if (GetClassParam<ResearchData>("Researching") is { } running)
            OpenPopup(running, panel.m_panelTechResearchingPopup);
        else if (GetClassParam<ResearchData>("FullLv") is { } finished)
            OpenPopup(finished, panel.m_panelTechFullLvPopup);
        else
            ShowOnlyTrees();
    }

    /// <summary>Lists the effects of a technology's levels, on top of the pop-up that's already open.</summary>
    private void OpenInfoPopup(ResearchData technology)
    {
        List<IntIntIntFloat> levels = GetClassParam<List<IntIntIntFloat>>("List") ?? [];
        panel.m_panelTechInfoPopup.Show(technology, levels);
        panel.m_panelTechInfoPopup.Visible = true;
    }

    private void ShowOnlyTrees()
    {
        ClosePopup();
        panel.m_panelChooseTech.m_tree.SelectedPage = "military";
    }

    private void OpenPopup(ResearchData technology, Node popup)
    {
        _technology = technology;
        _shownLevel = technology.m_Level;
        foreach (Node other in Popups)
            other.Visible = other == popup;
    }

    private void ClosePopup()
    {
        _technology = null;
        foreach (Node popup in Popups)
            popup.Visible = false;
    }
}
