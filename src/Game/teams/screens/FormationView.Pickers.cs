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

    /// <summary>
    /// Whether the picker for heroes is opening or closing. The tutorial waits until the animation has finished.
    /// </summary>
    public bool m_SelectHeroPanelMoving => _pickers[EmFormationOpeation.SelectHero].Slide.Playing;
    public bool m_SelectSoldierPanelMoving => _pickers[EmFormationOpeation.SelectSoldier].Slide.Playing;

    private EmFormationOpeation CurrentPicker => Teams.currOperation;

    /// <param name="SortButtonY">Vertical position of the button for sorting the list.</param>
    private sealed record Picker(Node Panel, List List, Transition Slide, float SortButtonY);

    /// <summary>Opens a picker for a slot of the team.</summary>
    internal void OpenPicker(EmFormationOpeation operation, int position)
    {
        bool isOpening = CurrentPicker == EmFormationOpeation.None;
        bool isOtherPickerOpen = !isOpening && CurrentPicker != operation;
        if (isOtherPickerOpen)
        {
            HideAllSelectPanel(onClosed: () =>
            {
                // The player may have tapped a different slot while the picker was closing.
                if (CurrentPicker == EmFormationOpeation.None) OpenPicker(operation, position);
            });
            return;
        }

        Teams.currIdnex = position;
        Teams.currOperation = operation;
        RefreshPicker();

        bool isForSoldiers = operation == EmFormationOpeation.SelectSoldier;
        // The available soldiers depend on the hero, so always start at the top of their list.
        if (isOpening || isForSoldiers) ScrollPickersToTop();
        if (isOpening) SlideInPicker(_pickers[operation], canSortByPower: !isForSoldiers);
    }

    private void SlideInPicker(Picker picker, bool canSortByPower)
    {
        picker.Panel.Visible = true;
        picker.Panel.Add(m_screenPanel);
        m_screenPanel.Y = picker.SortButtonY;
        m_screenPanel.Open(canSortByPower);
        picker.Slide.Play();
        SetPickerMode(true);
    }

    /// <summary>Puts a hero or soldier into the slot that's being edited. An ID of 0 empties the slot.</summary>
    internal void FillSlot(int uid)
    {
        // The picker may already be closing.
        if (CurrentPicker == EmFormationOpeation.None) return;

        Teams.UpdateFormation(uid);
        UpdateView();
        RefreshPicker();
    }

    /// <summary>Empties a slot of the current team.</summary>
    internal void ClearSlot(EmFormationOpeation operation, int position)
    {
        Teams.currIdnex = position;
        Teams.currOperation = operation;
        FillSlot(0);
    }

    /// <summary>Closes the open picker.</summary>
    /// <param name="onClosed">Called when the picker has disappeared.</param>
    public void HideAllSelectPanel(Action? onClosed = null, bool immediately = false)
    {
        if (!_pickers.TryGetValue(CurrentPicker, out Picker? picker))
        {
            onClosed?.Invoke();
            return;
        }

        Teams.currOperation = EmFormationOpeation.None;
        Teams.currSortType = EmSortType.rating;
        UpdateHighlights();
        m_DownBtn.Visible = false;
        picker.Slide.PlayReverse(() =>
        {
            picker.Panel.Visible = false;
            // The player may have opened a picker again in the meantime.
            SetPickerMode(CurrentPicker != EmFormationOpeation.None);
            onClosed?.Invoke();
        });
        // Skip the animation, but still do everything that follows it.
        if (immediately) picker.Slide.Stop(toEnd: true, callBack: true);
    }

    /// <summary>Returns the button that adds a hero to a slot of the team.</summary>
    public Node? GetHeroItemAdd(int index) => Page.GetHeroSlot(index)?.m_ClickBg;

    /// <summary>Returns a card from the picker for heroes.</summary>
    public Node? GetHeroItemSelect(int index) => (m_SelectHeroPanelList.Item(index) as UI_FormationSelectHeroItem)?.m_item;

    public Node? GetHeroItemSelectById(int roleId)
    {
        IEnumerable<UI_FormationSelectHeroItem> cards = m_SelectHeroPanelList.Children.Cast<UI_FormationSelectHeroItem>();
        return cards.FirstOrDefault(card => card.Hero?.m_RoleID == roleId)?.m_item;
    }

    public Node? GetAssistHeroItemAdd(int index) => Helpers.ElementAtOrDefault(index)?.m_ClickBg;

    public Node? GetAssistHeroItemSelect(int index) =>
        (m_SelectHeroAssistPanelList.Item(index) as UI_FormationSelectHeroItem)?.m_item;

    public Node? GetSoldierItemAdd(int index) => Page.GetSoldierSlot(index)?.m_ClickBg;
    public Node? GetSoldierItemSelect(int index) => m_SelectSoldierPanelList.Item(index);

    private void CreatePickers()
    {
        _pickers = new()
        {
            [EmFormationOpeation.SelectHero] =
                new(m_SelectHeroPanel, m_SelectHeroPanelList, m_heroes, SortButtonY: 8),
            [EmFormationOpeation.SelectSoldier] =
                new(m_SelectSoldierPanel, m_SelectSoldierPanelList, m_soldiers, SortButtonY: 8),
            [EmFormationOpeation.SelectHelpHero] =
                new(m_SelectHeroAssistPanel, m_SelectHeroAssistPanelList, m_helpers, SortButtonY: 48),
        };
        m_screenPanel.OrderChanged = () =>
        {
            RefreshPicker();
            ScrollPickersToTop();
        };
    }

    private void ScrollPickersToTop()
    {
        foreach (Picker picker in _pickers.Values) picker.List.ScrollToTop();
    }

    private void SetPickerMode(bool isPicking)
    {
        m_DownBtn.Visible = isPicking;
        m_SureBtn.Visible = !isPicking;
        m_DefineBtn.Visible = !isPicking;
        m_ScrollPage.TouchScrolls = !isPicking;
    }

    /// <summary>Fills the open picker, and highlights the slot that's being edited.</summary>
    private void RefreshPicker()
    {
        UpdateHighlights();
        // If the player changes the sort order while the picker is closing, there's no list to update.
        if (!_pickers.TryGetValue(CurrentPicker, out Picker? picker)) return;

        if (CurrentPicker == EmFormationOpeation.SelectSoldier)
            ShowSelectableSoldiers(picker.List);
        else
            ShowSelectableHeroes(picker.List);
    }

    private void ShowSelectableHeroes(List list)
    {
        Comparison<HeroDevelopData> order = HeroOrders.GetValueOrDefault(Teams.currSortType, HeroOrders[EmSortType.power]);
        List<HeroDevelopData> heroes = Sort(Owned.GetHeroData().Values, order);
        list.SetRowRenderer<UI_FormationSelectHeroItem>((index, row) => row.SetData(heroes[index], onSelect: FillSlot));
        list.ItemCount = heroes.Count;
    }

    /// <summary>Lists the soldiers that can fight next to the hero in the current slot.</summary>
    private void ShowSelectableSoldiers(List list)
    {
        // Soldiers can't be sorted by power.
        if (!SoldierOrders.ContainsKey(Teams.currSortType)) Teams.currSortType = EmSortType.rating;

        int element = Teams.GetCurrHeroColor();
        IEnumerable<SoldierDevelopData> matching = FormationData.GetSoldierListFiltrate(Owned.GetSoldierData().Values, element);
        List<SoldierDevelopData> soldiers = Sort(matching, SoldierOrders[Teams.currSortType]);
        list.SetRowRenderer<UI_FormationSelectSoldierItem>((index, row) => row.SetData(soldiers[index], onSelect: FillSlot));
        list.ItemCount = soldiers.Count;
    }

    private void UpdateHighlights()
    {
        bool isSelectingHelper = CurrentPicker == EmFormationOpeation.SelectHelpHero;
        Page.UpdateHighlights(CurrentPicker, Teams.currIdnex);
        foreach (UI_FormationHelpHeroItem helper in Helpers) helper.UpdateHighlight(isSelectingHelper, Teams.currIdnex);
        m_HeroHelpPanel.Visible = isSelectingHelper;
    }

    private static List<T> Sort<T>(IEnumerable<T> all, Comparison<T> order) =>
        [.. all.Order(Comparer<T>.Create(order))];
}
