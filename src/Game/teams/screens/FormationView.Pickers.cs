namespace UIPrefab;

// The pickers for the team's heroes, soldiers and helpers. Only one can be open at a time.
public partial class UI_FormationView
{
    private static readonly Dictionary<EmSortType, Comparison<HeroDevelopData>> HeroOrders = new()
    {
        [EmSortType.power] = (a, b) => a.SortByPower(b),
        [EmSortType.star] = (a, b) => a.SortByStar(b),
        [EmSortType.rating] = (a, b) => a.SortByRating(b),
        [EmSortType.level] = (a, b) => a.SortByLv(b),
    };

    private static readonly Dictionary<EmSortType, Comparison<SoldierDevelopData>> SoldierOrders = new()
    {
        [EmSortType.star] = (a, b) => a.SortByStar(b),
        [EmSortType.rating] = (a, b) => a.SortByRating(b),
        [EmSortType.level] = (a, b) => a.SortByLv(b),
    };

    private Dictionary<EmFormationOpeation, Picker> _pickers = [];

    /// <summary>Whether the picker is still opening or closing. The tutorial waits until it's done.</summary>
    public bool m_SelectHeroPanelMoving => _pickers[EmFormationOpeation.SelectHero].Slide.Playing;
    public bool m_SelectSoldierPanelMoving => _pickers[EmFormationOpeation.SelectSoldier].Slide.Playing;

    private EmFormationOpeation Open => Teams.currOperation;

    /// <param name="SortY">Vertical position of the button for sorting the list.</param>
    private sealed record Picker(Node Panel, List List, Transition Slide, float SortY);

    /// <summary>Opens a picker for a slot of the team.</summary>
    internal void Pick(EmFormationOpeation what, int position)
    {
        if (Open != EmFormationOpeation.None && Open != what)
        {
            HideAllSelectPanel(() =>
            {
                // The player may have tapped a different slot while the picker was closing.
                if (Open == EmFormationOpeation.None) Pick(what, position);
            });
            return;
        }
        bool opens = Open == EmFormationOpeation.None;
        Teams.currIdnex = position;
        Teams.currOperation = what;
        Fill();
        // Soldiers depend on the hero, so the list may be a different one.
        if (opens || what == EmFormationOpeation.SelectSoldier) BeginAtTop();
        if (!opens) return;
        Picker picker = _pickers[what];
        picker.Panel.Visible = true;
        picker.Panel.Add(m_screenPanel);
        m_screenPanel.Y = picker.SortY;
        m_screenPanel.Open(withPower: what != EmFormationOpeation.SelectSoldier);
        picker.Slide.Play();
        SetPickerMode(true);
    }

    /// <summary>Puts a hero or soldier into the slot that's being edited; 0 to leave it empty.</summary>
    internal void Place(int uid)
    {
        // The picker may already be closing.
        if (Open == EmFormationOpeation.None) return;
        Teams.UpdateFormation(uid);
        UpdateView();
        Fill();
    }

    /// <summary>Empties a slot and lets the picker offer others for it.</summary>
    internal void Empty(EmFormationOpeation what, int position)
    {
        Teams.currIdnex = position;
        Teams.currOperation = what;
        Place(0);
    }

    /// <summary>Closes the open picker.</summary>
    /// <param name="then">Called when the picker has disappeared.</param>
    public void HideAllSelectPanel(Action? then = null, bool atOnce = false)
    {
        if (!_pickers.TryGetValue(Open, out Picker? picker))
        {
            then?.Invoke();
            return;
        }
        Teams.currOperation = EmFormationOpeation.None;
        Teams.currSortType = EmSortType.rating;
        Mark();
        m_DownBtn.Visible = false;
        picker.Slide.PlayReverse(() =>
        {
            picker.Panel.Visible = false;
            SetPickerMode(Open != EmFormationOpeation.None);
            then?.Invoke();
        });
        if (atOnce) picker.Slide.Stop(toEnd: true, callBack: true);
    }

    /// <summary>Returns the button that adds a hero to a slot of the team.</summary>
    public Node? GetHeroItemAdd(int index) => Page.Hero(index)?.m_ClickBg;

    /// <summary>Returns a card from the picker for heroes.</summary>
    public Node? GetHeroItemSelect(int index) => (m_SelectHeroPanelList.Item(index) as UI_FormationSelectHeroItem)?.m_item;

    public Node? GetHeroItemSelectById(int roleId) => m_SelectHeroPanelList.Children.Cast<UI_FormationSelectHeroItem>()
        .FirstOrDefault(row => row.Hero?.m_RoleID == roleId)?.m_item;

    public Node? GetAssistHeroItemAdd(int index) => Helpers.ElementAtOrDefault(index)?.m_ClickBg;

    public Node? GetAssistHeroItemSelect(int index) =>
        (m_SelectHeroAssistPanelList.Item(index) as UI_FormationSelectHeroItem)?.m_item;

    public Node? GetSoldierItemAdd(int index) => Page.Soldier(index)?.m_ClickBg;
    public Node? GetSoldierItemSelect(int index) => m_SelectSoldierPanelList.Item(index);

    private void BuildPickers()
    {
        _pickers = new()
        {
            [EmFormationOpeation.SelectHero] = new(m_SelectHeroPanel, m_SelectHeroPanelList, m_heroes, 8),
            [EmFormationOpeation.SelectSoldier] = new(m_SelectSoldierPanel, m_SelectSoldierPanelList, m_soldiers, 8),
            [EmFormationOpeation.SelectHelpHero] = new(m_SelectHeroAssistPanel, m_SelectHeroAssistPanelList, m_helpers, 48),
        };
        m_screenPanel.Chosen = () =>
        {
            Fill();
            BeginAtTop();
        };
    }

    private void BeginAtTop()
    {
        foreach (Picker picker in _pickers.Values) picker.List.ScrollToTop();
    }

    private void SetPickerMode(bool picks)
    {
        m_DownBtn.Visible = picks;
        m_SureBtn.Visible = m_DefineBtn.Visible = m_ScrollPage.TouchScrolls = !picks;
    }

    /// <summary>Fills the open picker and highlights the slot that it's for.</summary>
    private void Fill()
    {
        Mark();
        // The player may select a different order while the picker is closing.
        if (!_pickers.TryGetValue(Open, out Picker? picker)) return;
        List list = picker.List;
        if (Open == EmFormationOpeation.SelectSoldier)
        {
            if (!SoldierOrders.ContainsKey(Teams.currSortType)) Teams.currSortType = EmSortType.rating;
            List<SoldierDevelopData> soldiers = InOrder(
                FormationData.GetSoldierListFiltrate(Owned.GetSoldierData().Values, Teams.GetCurrHeroColor()),
                SoldierOrders[Teams.currSortType]);
            list.SetRowRenderer<UI_FormationSelectSoldierItem>((index, row) => row.SetData(soldiers[index], Place));
            list.ItemCount = soldiers.Count;
        }
        else
        {
            List<HeroDevelopData> heroes = InOrder(
                Owned.GetHeroData().Values, HeroOrders.GetValueOrDefault(Teams.currSortType, HeroOrders[EmSortType.power]));
            list.SetRowRenderer<UI_FormationSelectHeroItem>((index, row) => row.SetData(heroes[index], Place));
            list.ItemCount = heroes.Count;
        }
    }

    private void Mark()
    {
        Page.Mark(Open, Teams.currIdnex);
        foreach (UI_FormationHelpHeroItem helper in Helpers)
            helper.Mark(Open == EmFormationOpeation.SelectHelpHero, Teams.currIdnex);
        m_HeroHelpPanel.Visible = Open == EmFormationOpeation.SelectHelpHero;
    }

    private static List<T> InOrder<T>(IEnumerable<T> all, Comparison<T> order) =>
        [.. all.Order(Comparer<T>.Create(order))];
}
