namespace UIPrefab;

public partial class UI_FormationPagingPanel
{
    /// <summary>Called with 1 if the player wants to see the next team, or -1 for the previous one.</summary>
    internal Action<int> PageTurnRequested { get; set; } = _ => { };

    protected override void OnBuilt()
    {
        m_Btn1.Clicked.Set(() => PageTurnRequested(-1));
        m_Btn2.Clicked.Set(() => PageTurnRequested(1));
    }

    public void SetPage(int team)
    {
        FormationData shownTeam = PlayerContext.Instance.formationModel.GetFormationData(team);
        m_TeamNum.Text = Localize(Texts.Team) + team;
        m_Btn1.Visible = team > 1;
        m_Btn2.Visible = team < FormationData.TeamCount;
        m_Fights.Visible = shownTeam.isFightTeam;
        m_Defends.Visible = shownTeam.isDefend;

        for (int i = 0; i < m_toggleGroup.ChildCount; i++)
        {
            var dot = (Button)m_toggleGroup.ChildAt(i);
            dot.Selected = i == team - 1;
        }
    }
}

/// <summary>Lets the player sort the heroes or soldiers in the open picker.</summary>
public partial class UI_FormationScreenPanel
{
    private static FormationModel Teams => PlayerContext.Instance.formationModel;

    /// <summary>Called when the player has changed the sort order.</summary>
    internal Action OrderChanged { get; set; } = () => { };

    private (Button Button, EmSortType Order)[] SortButtons =>
    [
        (m_Buttons0, EmSortType.power),
        (m_Buttons1, EmSortType.star),
        (m_Buttons2, EmSortType.rating),
        (m_Buttons3, EmSortType.level),
    ];

    protected override void OnBuilt()
    {
        m_ScreenBtn.Clicked.Set(ToggleSortOptions);
        foreach ((Button button, EmSortType order) in SortButtons) button.Clicked.Set(() => SelectSortOrder(order));
    }

    private void ToggleSortOptions()
    {
        m_Bg.Visible = !m_Bg.Visible;
        foreach ((Button button, EmSortType order) in SortButtons) button.Selected = order == Teams.currSortType;
    }

    private void SelectSortOrder(EmSortType order)
    {
        m_Bg.Visible = false;
        if (Teams.currSortType == order) return;

        Teams.currSortType = order;
        OrderChanged();
    }

    /// <param name="canSortByPower">Whether the list can be sorted by power. Only heroes have this value.</param>
    public void Open(bool canSortByPower)
    {
        Visible = true;
        m_Bg.Visible = false;
        m_Buttons0.Visible = canSortByPower;
    }
}
