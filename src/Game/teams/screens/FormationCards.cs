/*
 * Fills the cards that show heroes and soldiers in the team slots and in the pickers. SetData
 * writes the current values into the controls, so a card shows later changes only after another
 * call. The picker rows also read the shared FormationModel: its current team, slot and operation
 * decide which row is marked as selected or blocked, and a click on a free row passes the ID to
 * onSelect. The extension methods at the end hold the display rules that several cards share.
 */
namespace UIPrefab;

public partial class UI_FormationCustomHeroItem
{
    /// <summary>
    /// The click handler reads this field when the icon is clicked, so it opens the tips for the
    /// hero of the latest SetData call. Before the first call, a click opens nothing.
    /// </summary>
    private HeroDevelopData? _hero;

    protected override void OnBuilt() => m_ShowIcon.Clicked.Set(e =>
    {
        e.Stop();
        if (_hero != null) CardTips.UI_CardTipsPanel.Open(_hero, ad: "", callBack: null);
    });

    public void SetData(HeroDevelopData hero, bool showInfo)
    {
        _hero = hero;
        // The look has to be chosen before SetData is called, because it's only read here. The
        // "card" page gets an element frame, any other page a plain element icon.
        bool isCard = m_look.SelectedPage == "card";
        m_Head.Icon = PathUtil.GetCommonIconURL(hero.m_RoleListConfig.Head + ".card");
        m_ElementIcon.Icon = isCard ? ElementLook.GetFrame(hero.m_Element) : ElementLook.GetIcon(hero.m_Element);
        m_RatingIcon.Icon = PathUtil.GetSSRURL(hero.m_Rating + "_l");
        m_LvText.Text = $"{hero.m_Level}";
        m_QualityFrame.Icon = PathUtil.GetQualityURL(hero.m_Quality);
        m_StarGroup.ShowStars(hero.m_Stars, hero.m_TopStars);
        m_ShowIcon.Visible = showInfo;
    }
}

public partial class UI_FormationCustomHelpHeroItem
{
    public void SetData(HeroDevelopData hero)
    {
        m_Head.Icon = PathUtil.GetIconURLById(hero.m_RoleID) + ".card";
        m_ElementIcon.Icon = ElementLook.GetFrame(hero.m_Element);
        m_LvText.Text = $"{hero.m_Level}";
        m_QualityFrame.Icon = PathUtil.GetQualityURL(hero.m_Quality);
        m_StarGroup.ShowStars(hero.m_Stars, hero.m_TopStars);
    }
}

public partial class UI_FormationCustomSoldierItem
{
    public void SetData(SoldierDevelopData soldier)
    {
        m_LvText.Text = $"{soldier.m_Level}";
        m_RatingIcon.Icon = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
        m_StarGroup.ShowStars(soldier.m_Stars, soldier.m_TopStars);
    }
}

public partial class UI_FormationSelectHeroItem
{
    public HeroDevelopData? Hero { get; private set; }

    /// <param name="onSelect">Called with the hero's ID if the player selects the hero.</param>
    public void SetData(HeroDevelopData hero, Action<int> onSelect)
    {
        Hero = hero;
        m_item.SetData(hero, showInfo: true);

        FormationModel teams = PlayerContext.Instance.formationModel;
        bool isForHelper = teams.currOperation == EmFormationOpeation.SelectHelpHero;
        // The same slot number can mean a hero slot or a helper slot, so the current operation
        // decides which of the two is compared with this row.
        int selectedUid = isForHelper
            ? teams.GetHelpHeroIdByIndex(FormationModel.CurrentSlot)
            : teams.GetHeroIdByIndex(FormationModel.CurrentSlot);
        m_Select.Visible = selectedUid == hero.m_Uid;
        // Only the current team blocks a hero. Membership in other teams is just shown by the team
        // icon below.
        m_Mask.Visible = teams.GetCurrFormationData().heroIsToTeam(hero.m_Uid);
        m_TeamIcon.ShowTeams(m_TeamText, teams.GetHeroStrForTeams(hero.m_Uid));

        Clicked.Set(() =>
        {
            // The mask also serves as the row's state: a masked row explains why it can't be
            // chosen and never calls onSelect.
            if (m_Mask.Visible) TipsUtil.OpenTips(Texts.TeamHasHim);
            else onSelect(hero.m_Uid);
        });
    }
}

public partial class UI_FormationSelectSoldierItem
{
    /// <param name="onSelect">Called with the soldier's ID if the player selects the soldier.</param>
    public void SetData(SoldierDevelopData soldier, Action<int> onSelect)
    {
        m_Head.Icon = PathUtil.GetCommonIconURL(soldier.m_HeadSprite);
        m_ElementIcon.Icon = ElementLook.GetFrame(soldier.m_Element);
        m_RatingIcon.Icon = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
        m_LvText.Text = $"{soldier.m_Level}";
        m_StarGroup.ShowStars(soldier.m_Stars, soldier.m_TopStars);
        m_PropList.ShowBonuses(soldier);

        FormationModel teams = PlayerContext.Instance.formationModel;
        m_Mask.Visible = teams.GetCurrFormationData().soldierIsToTeam(soldier.m_Uid);
        // Soldiers have one kind of slot, so this needs no check of the operation, unlike the hero
        // row.
        m_Select.Visible = teams.GetSoldierIdByIndex(FormationModel.CurrentSlot) == soldier.m_Uid;
        m_TeamIcon.ShowTeams(m_TeamText, teams.GetSoldierStrForTeams(soldier.m_Uid));

        Clicked.Set(() =>
        {
            if (m_Mask.Visible) TipsUtil.OpenTips(Texts.TeamHasHim);
            else onSelect(soldier.m_Uid);
        });
    }
}

internal static class FormationExtensions
{
    /// <summary>Shows how many of the possible stars a hero or soldier has.</summary>
    public static void ShowStars(this Node group, int stars, int maxStars)
    {
        // The group's children must all be UI_FormationStar. With 5 children, 4 possible stars and
        // 2 earned ones, children 0 to 3 are visible, 0 and 1 are marked, and 4 is hidden.
        for (int i = 0; i < group.ChildCount; i++)
        {
            var star = (UI_FormationStar)group.ChildAt(i);
            star.Visible = i < maxStars;
            star.m_Mark.Visible = i < stars;
        }
    }

    /// <summary>Shows the bonuses that a soldier gives to its hero.</summary>
    public static void ShowBonuses(this List list, SoldierDevelopData soldier)
    {
        list.ShowBonuses<UI_FormationSoldierPropItem>(soldier, (row, icon, text) =>
        {
            StaticUtil.SetPropertIcon_path(row.m_icon, icon, soldier.m_Element);
            row.m_value.Text = text;
        });
    }

    /// <summary>Shows which teams a hero or soldier is in.</summary>
    public static void ShowTeams(this Node icon, Text text, string teams)
    {
        // An empty string means that the hero or soldier is in no team. The text is still set
        // then, but it's hidden together with the icon.
        bool isInTeam = teams != "";
        icon.Visible = isInTeam;
        text.Visible = isInTeam;
        text.Text = Localize(Texts.Team) + teams;
    }
}
