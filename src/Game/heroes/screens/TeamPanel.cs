/*
 * Fills the player's hero list and soldier list, and scrolls to a given hero or soldier.
 * ShowHeroes and ShowSoldiers store sorted lists in fields, and the row renderers and scroll
 * methods then index into those fields. Hero rows run in a fixed order of owned heroes, divider,
 * missing heroes, so the row arithmetic must stay the same wherever it occurs.
 */
namespace Develop;

public partial class UI_TeamPanel
{
    /// <summary>
    /// Appears as the limit in the count text; ShowSoldiers lists the soldiers in full, whatever
    /// their number.
    /// </summary>
    private const int MaxSoldiers = 200;

    /// <summary>The divider between the player's heroes and the missing ones counts as one row of the list.</summary>
    private const int DividerRows = 1;

    private List<HeroDevelopData> _heroes = [];
    private List<NotOwnedHeroData> _missingHeroes = [];
    private List<SoldierDevelopData> _soldiers = [];

    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;
    private static DevelopModel Model => PlayerContext.Instance.developModel;
    private List Heroes => m_HeroListPanel.m_HeroList;
    private List Soldiers => m_SoldierListPanel.m_ItemList;

    protected override void OnBuilt()
    {
        // The divider comes right after the last owned hero. The count is read at each call, so it
        // follows the list that ShowHeroes assigns.
        Heroes.ItemProvider = index => index == _heroes.Count ? UI_UnacquiredHero.URL : "";
        Heroes.ItemRenderer = ShowHeroRow;
        Soldiers.Virtual = true;
        Soldiers.SetRowRenderer<UI_SoldierCard>((index, row) =>
            row.Refresh(_soldiers[index], soldier => Model.OpenHasSoldierInfo(soldier.m_Uid)));
    }

    /// <summary>Lists the player's heroes, a divider, and the missing heroes.</summary>
    public void ShowHeroes()
    {
        _heroes = Owned.SortedHeroes;
        _missingHeroes = Owned.SortedNotOwnedHeroes;
        // With 5 owned and 3 missing heroes there are 5 + 1 + 3 = 9 rows, with the divider at
        // index 5. With none missing, the divider is dropped too.
        int missingRows = _missingHeroes.Count > 0 ? DividerRows + _missingHeroes.Count : 0;
        Heroes.ItemCount = _heroes.Count + missingRows;
        m_BtnHero_Badge.Visible = Owned.NeedsHeroBadge;
    }

    public void ShowSoldiers()
    {
        _soldiers = Owned.SortedSoldiers;
        Soldiers.ItemCount = _soldiers.Count;
        m_SoldierListPanel.m_SoldierNum.m_Collected.Text = Localize(Texts.BondSoldiers, _soldiers.Count, MaxSoldiers);
        m_BtnSoldier_Badge.Visible = Owned.NeedsSoldierBadge;
    }

    /// <summary>
    /// Searches the owned heroes first, then the missing ones, and returns null if the hero is in
    /// neither list.
    /// </summary>
    public Node? ScrollToHero(int roleId)
    {
        int index = _heroes.FindIndex(hero => hero.m_RoleID == roleId);
        if (index >= 0)
        {
            Heroes.ScrollTo(index, alignToTop: true);
            return GetHeroCard(index);
        }

        int missingIndex = _missingHeroes.FindIndex(hero => hero.m_Config.RoleID == roleId);
        if (missingIndex < 0) return null;

        // With 5 owned heroes, the missing hero at index 2 is in row 5 + 1 + 2 = 8. ShowHeroRow
        // does the reverse.
        int row = _heroes.Count + DividerRows + missingIndex;
        Heroes.ScrollTo(row, alignToTop: true);
        // Return the whole row instead of only the card, because the button for getting the hero is below the card.
        return Heroes.Item(row);
    }

    /// <summary>
    /// Gives null for a row that isn't a hero card, such as the divider.
    /// </summary>
    public Node? GetHeroCard(int index) => (Heroes.Item(index) as UI_HeroCard)?.m_HeroCard;

    public Node? ScrollToSoldier(int soldierId)
    {
        // Takes the first match in sorted order. This compares m_SoldierID, whereas opening a
        // soldier's page uses m_Uid.
        int index = _soldiers.FindIndex(soldier => soldier.m_SoldierID == soldierId);
        if (index >= 0) Soldiers.ScrollTo(index);
        return GetSoldierCard(index);
    }

    public Node? GetSoldierCard(int index) => (Soldiers.Item(index) as UI_SoldierCard)?.m_SoldierCard;

    private void ShowHeroRow(int index, Node row)
    {
        // The divider must be handled before the cast below, which would throw for it.
        if (row is UI_UnacquiredHero divider)
        {
            divider.m_Collected.Text = Localize(Texts.BondHeroes, _heroes.Count, _missingHeroes.Count);
            return;
        }

        var card = (UI_HeroCard)row;
        if (index < _heroes.Count)
        {
            card.Refresh(_heroes[index], hero => Model.OpenHasHeroInfo(hero.m_Uid));
        }
        else
        {
            // Skips the owned heroes and the divider: with 5 owned heroes, row 8 shows the missing
            // hero at index 8 - 5 - 1 = 2.
            NotOwnedHeroData missingHero = _missingHeroes[index - _heroes.Count - DividerRows];
            card.Refresh(missingHero, Model.OpenNoHeroInfo, Model.OnHeroCompose);
        }
    }
}
