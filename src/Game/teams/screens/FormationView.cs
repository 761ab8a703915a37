using Common;

namespace UIPrefab;

public partial class UI_FormationView
{
    private static FormationModel Teams => PlayerContext.Instance.formationModel;
    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;

    /// <summary>Called when the player wants to leave the screen.</summary>
    internal Action LeaveRequested { get; set; } = () => { };

    /// <summary>Whether the player is choosing a defense team.</summary>
    internal bool IsForDefense { get; set; }

    private FormationData Team => Teams.GetCurrFormationData();
    private UI_FormationPage Page => (UI_FormationPage)m_ScrollPage.Item(Teams.currPageIndex - 1)!;
    private IEnumerable<UI_FormationHelpHeroItem> Helpers => m_HeroAssistPanel.Children.Cast<UI_FormationHelpHeroItem>();

    protected override void OnBuilt()
    {
        m_ScrollPage.SetRowRenderer<UI_FormationPage>((index, page) => page.Init(this, index + 1));
        m_ScrollPage.ItemCount = FormationData.TeamCount;
        m_ScrollPage.PageTurned.Add(() => SetCurrentTeam(m_ScrollPage.Page + 1));
        m_paging.PageTurnRequested = TurnPage;
        foreach ((int index, UI_FormationHelpHeroItem helper) in Helpers.Index()) helper.Init(this, index);

        m_DownBtn.Clicked.Set(() => HideAllSelectPanel());
        m_BackBtn.Clicked.Set(() => HideAllSelectPanel(LeaveRequested));
        m_SureBtn.Clicked.Set(() =>
        {
            bool isSaved = SaveTeam();
            if (isSaved) LeaveRequested();
        });
        m_DefineBtn.Clicked.Set(MakeDefenseTeam);
        CreatePickers();
    }

    /// <summary>Shows a team immediately, without scrolling past the others.</summary>
    public void GoToTeam(int team)
    {
        m_ScrollPage.ScrollTo(team - 1, alignToTop: true);
        SetCurrentTeam(team);
    }

    /// <summary>Shows the current state of all teams and of the open picker.</summary>
    public void Refresh()
    {
        foreach (UI_FormationPage page in m_ScrollPage.Children.Cast<UI_FormationPage>()) page.Refresh();
        UpdateView();
        if (CurrentPicker != EmFormationOpeation.None) RefreshPicker();
    }

    /// <summary>Shows the current team with its power, stance and helpers.</summary>
    public void UpdateView()
    {
        Page.Refresh();
        m_paging.SetPage(Teams.currPageIndex);
        m_FightNum.Text = $"{Team.power}";
        m_defense_no.Visible = !Team.isDefend;
        m_defense.Visible = Team.isDefend;

        FormationPreData? stance = Team.preData;
        if (stance != null)
        {
            string[] description = stance.DescriptionLines;
            m_FormationName.Text = stance.config.Name;
            m_FormationAdd1.Text = description[0];
            m_FormationAdd2.Text = description[1];
            m_Formatioin12.Visible = stance.IsSpearhead;
            m_Formatioin13.Visible = !stance.IsSpearhead;
        }
        UpdateHelpHeroList();
    }

    /// <summary>Closes the picker immediately and removes all highlights.</summary>
    public void ClearView()
    {
        HideAllSelectPanel(immediately: true);
        for (int i = 0; i < FormationData.TeamCount; i++)
        {
            var page = (UI_FormationPage)m_ScrollPage.Item(i)!;
            page.UpdateHighlights(EmFormationOpeation.None, position: -1);
        }
    }

    /// <summary>
    /// Saves all changes. The team on the screen becomes the one that fights, unless that team is empty or the player is choosing
    /// a defense team.
    /// </summary>
    /// <returns>Whether saving was possible. It isn't if the player has removed all heroes from the defense team.</returns>
    public bool SaveTeam()
    {
        bool hasEmptiedDefenseTeam = Teams.GetDefFormationData() is { HeroIsNull: true, isOperation: true };
        if (hasEmptiedDefenseTeam)
        {
            ShowEmptyTeamMessage();
            return false;
        }

        if (!IsForDefense && !Team.HeroIsNull) Teams.SetFightTeam(Team.teamId);
        PlayerContext.Instance.SetTeamReply();
        return true;
    }

    /// <summary>Scrolls to the next team, or to the previous one for -1. Does nothing while a picker is open.</summary>
    internal void TurnPage(int pages)
    {
        if (Teams.currOperation != EmFormationOpeation.None) return;
        m_ScrollPage.ScrollTo(Teams.currPageIndex - 1 + pages, animated: true);
    }

    private void SetCurrentTeam(int team)
    {
        Teams.currPageIndex = team;
        UIManager.ScheduleRefresh();
    }

    /// <summary>Shows the helpers, their bonuses for the team, and the level that unlocks the next slot.</summary>
    private void UpdateHelpHeroList()
    {
        bool isUnlockLevelShown = false;
        foreach (UI_FormationHelpHeroItem helper in Helpers)
        {
            Owned.GetHero(Team.GetHelpHeroByIndex(helper.Index), out HeroDevelopData? hero);
            // Only the first locked slot shows the level that unlocks it.
            helper.SetData(hero, showsUnlockLevel: !isUnlockLevelShown);
            if (helper.IsLocked) isUnlockLevelShown = true;
        }

        List<HeroDevelopData> helpers = Team.Helpers;
        m_HelpAdd1.Text = DescribeHelperBonus(helpers, FightPropertyType.Attack);
        m_HelpAdd2.Text = DescribeHelperBonus(helpers, FightPropertyType.Defense);
        m_HelpAdd3.Text = DescribeHelperBonus(helpers, FightPropertyType.Life);
    }

    private static string DescribeHelperBonus(List<HeroDevelopData> helpers, FightPropertyType type)
    {
        long bonus = FormationData.GetHelperBonus(helpers, type);
        const int amountUnit = 0;
        return FightUtil.GetPropStr($"{(int)type};{amountUnit};{bonus}");
    }

    private void MakeDefenseTeam()
    {
        if (Team.isDefend)
        {
            TipsUtil.OpenTips(Texts.TeamDefends);
        }
        else if (Team.HeroIsNull)
        {
            ShowEmptyTeamMessage();
        }
        else
        {
            Teams.SetDefend(Team.teamId);
            UpdateView();
        }
    }

    private static void ShowEmptyTeamMessage() =>
        PopUpUtil.OpenPopUp(
        fromPackage: false, Texts.EmptyTeam, Texts.DefenseTeamNeedsHero, MessageBoxStyleType.OK, Texts.Ok);
}
