namespace Common;

public partial class UI_HeroCell
{
    /// <summary>ID of the team that opens when the player taps an empty slot; 0 for the current attack team.</summary>
    public int Team { get; set; }

    /// <summary>Whether the team is the defense team.</summary>
    public bool IsDefenseTeam { get; set; }

    protected override void OnBuilt() => m_Add.m_Empty.Visible = true;

    /// <summary>Shows a hero in a team slot, or an empty slot if there's none.</summary>
    public void Refresh(int index, HeroDevelopData? data) => SetDevelopHero(data != null, data);

    public void Refresh(int index, int heroId)
    {
        PlayerContext.Instance.m_DevelopData.GetHero(heroId, out HeroDevelopData? hero);
        Refresh(index, hero);
    }

    /// <summary>
    /// Shows a hero or an empty slot. A tap opens the hero's details or, if the slot is empty, the screen for changing the team.
    /// </summary>
    /// <param name="visible">Whether to show the hero; false for an empty slot.</param>
    public void SetDevelopHero(bool visible, HeroDevelopData? data)
    {
        if (data != null)
        {
            ShowPortrait(data.m_Icon, data.m_Element, data.m_Stars);
            m_Quality.Url = PathUtil.GetQualityURL(data.m_Quality);
            m_HeroLevel.Text = data.m_Level.ToString();
            m_Quality.Visible = m_HeroLevel.Visible = true;
        }
        m_Card.Visible = visible;
        m_Add.Visible = !visible;

        Clicked.Set(() =>
        {
            if (data != null)
                CardTips.UI_CardTipsPanel.Open(data, ad: "", callBack: null);
            else
                FormationController.Open(Team, IsDefenseTeam);
        });
    }

    /// <summary>Shows a portrait without quality and level.</summary>
    public void ShowPortrait(string icon, int element, int stars)
    {
        m_Card.Visible = true;
        m_Add.Visible = m_Quality.Visible = m_HeroLevel.Visible = m_IsFragment.Visible = false;
        m_Ground.Color = ElementLook.GetBackgroundColor(element);
        m_Head.Url = PathUtil.GetCommonIconURL(icon);
        m_ElementFr.Url = ElementLook.GetFrame(element);
        m_HeroStarList.ShowStars(stars);
    }
}

public partial class UI_HeroList
{
    /// <summary>Shows a team's heroes.</summary>
    /// <param name="index">Not used.</param>
    /// <param name="defends">Whether this is the defense team.</param>
    public void Refresh(int index, FormationData? formation, bool defends = false)
    {
        const int noHero = -1;
        for (int i = 0; i < m_HeroList.ChildCount; i++)
        {
            var cell = (UI_HeroCell)m_HeroList.ChildAt(i);
            cell.Team = formation?.teamId ?? 0;
            cell.IsDefenseTeam = defends;
            cell.Refresh(i, formation?.heroList[i] ?? noHero);
        }
    }
}
