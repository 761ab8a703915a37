namespace Common;

public partial class UI_HeroCell
{
    protected override void OnBuilt() => m_Add.m_Empty.Visible = true;

    /// <summary>Shows the hero of a place in a team; without one the place invites to fill it.</summary>
    public void Refresh(int index, HeroDevelopData? data) => SetDevelopHero(data != null, data);

    public void Refresh(int index, int heroId) =>
        Refresh(index, PlayerContext.Instance.m_DevelopData.GetHero(heroId, out HeroDevelopData? hero) ? hero : null);

    public void SetDevelopHero(bool visible, HeroDevelopData? data)
    {
        if (data != null)
        {
            m_Ground.Color = ElementLook.Ground(data.m_Element);
            m_Head.Url = PathUtil.GetCommonIconURL(data.m_ItemListConfig?.Icon ?? data.m_RoleListConfig.Head);
            m_ElementFr.Url = ElementLook.Frame(data.m_Element);
            m_Quality.Url = PathUtil.GetQualityURL(data.m_Quality);
            m_HeroLevel.Text = data.m_Level.ToString();
            m_HeroStarList.ShowStars(data.m_Stars);
            m_IsFragment.Visible = false;
        }
        m_Card.Visible = visible;
        m_Add.Visible = !visible;
        Clicked.Set(() =>
        {
            if (data != null) CardTips.UI_CardTipsPanel.Open(data, "", null);
            else UIManager.Instance.Open(ComDef.FormationUITask, push: true);
        });
    }
}

public partial class UI_HeroList
{
    /// <summary>Shows a team's heroes.</summary>
    public void Refresh(int index, FormationData? formation)
    {
        for (int i = 0; i < m_HeroList.ChildCount; i++)
            ((UI_HeroCell)m_HeroList.ChildAt(i)).Refresh(i, formation?.heroList[i] ?? -1);
    }
}
