namespace Common;

public partial class UI_HeroIcon
{
    public void Refresh(HeroDevelopData hero)
    {
        m_NewGroup.Visible = m_TeamGroup.Visible = m_NoHeroMask.Visible = false;
        m_Ground.Visible = true;
        m_Ground.Color = ElementLook.GetBackgroundColor(hero.m_Element);
        m_Icon.Url = PathUtil.GetCommonIconURL(hero.m_RoleListConfig.Head);
        m_Element.Url = ElementLook.GetFrame(hero.m_Element);
        m_Rating.Url = PathUtil.GetSSRURL(hero.m_Rating + "_l");
        UpdateLevel(hero.m_Level);
        UpdateQuality(hero.m_Quality);
        UpdateStar(hero.m_Stars);
    }

    /// <summary>Shows one of the player's heroes with their teams. Marks heroes that are new or can be improved.</summary>
    public void ShowOwned(HeroDevelopData hero)
    {
        Refresh(hero);
        ShowTeams(hero.m_FormationList);
        m_NewGroup.Visible = hero.m_IsNew;
        m_Red.Visible = hero.NeedPointState;
    }

    public void UpdateLevel(int level) => m_Level.Text = level.ToString();

    // Shows the hero's quality without the rays of high qualities, which only fit on the hero's own page.
    public void UpdateQuality(int quality) => m_Quality.SetQuality(quality, glows: false);

    /// <summary>Shows which teams the hero is in.</summary>
    public void ShowTeams(IReadOnlyCollection<int> teams)
    {
        m_TeamGroup.Visible = teams.Count > 0;
        m_Team.Text = DevelopTexts.FormatTeamNumbers(teams);
    }

    public void UpdateStar(int star) => m_StarList.ShowStars(star);

    /// <summary>Shows an empty slot.</summary>
    public void EmptyUI()
    {
        m_Ground.Visible = false;
        m_Icon.Url = m_Element.Url = m_Rating.Url = m_Quality.m_Quality.Url = "";
        m_Level.Text = "";
        UpdateStar(0);
    }
}

public partial class UI_SoldierIcon
{
    public void Refresh(SoldierDevelopData soldier)
    {
        m_Ground.Visible = m_Bg.Visible = true;
        m_Ground.Color = ElementLook.GetBackgroundColor(soldier.m_Element);
        m_Icon.Url = PathUtil.GetCommonIconURL(soldier.m_HeadSprite);
        m_Element.Url = ElementLook.GetFrame(soldier.m_Element);
        m_Rating.Url = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
        m_Level.Text = soldier.m_Level.ToString();
        m_StarList.ShowStars(soldier.m_Stars);
    }

    /// <summary>Shows an empty slot.</summary>
    public void EmptyUI()
    {
        m_Ground.Visible = m_Bg.Visible = false;
        m_Element.Url = PathUtil.GetCommonIconURL("soldier-fr");
        m_Icon.Url = m_Rating.Url = "";
        m_Level.Text = "";
        m_StarList.ShowStars(0);
    }
}

public partial class UI_MonsterCell
{
    private const float FollowerScale = 0.88f;

    /// <summary>Shows a monster from a list. The first one is the leader, and is larger than the others.</summary>
    public void Refresh(int index, IReadOnlyList<SceneDungeonMonsterConfig> monsters)
    {
        int id = monsters[index].MonsterID;
        int element = ConfigDataMgr.Instance.GetRoleListConfig4ID(id)?.Element ?? 0;
        m_Ground.Color = ElementLook.GetBackgroundColor(element);
        m_Head.Url = PathUtil.GetIconURLById(id);
        m_ElementFr.Url = ElementLook.GetFrame(element);
        m_ElementIcon.Url = ElementLook.GetIcon(element);

        bool isLeader = index == 0;
        float scale = isLeader ? 1 : FollowerScale;
        m_BossIcon.Visible = isLeader;
        SetScale(scale, scale);
    }
}
