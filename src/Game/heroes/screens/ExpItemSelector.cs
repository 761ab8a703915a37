using Common;

namespace VelkGame;

/// <summary>The controls for selecting items that give experience.</summary>
internal sealed record ExpItemControls(
    List BookList, Text NoBooksText, List OtherItemList, Text NoOtherItemsText,
    Node CountSelector, Slider CountSlider, Text CountText, Button AddButton, Button MinusButton,
    Button UseButton, Button GetButton, Button QuickLevelUpButton, Node CostIcon, LevelPreviewControls Level);

/// <summary>Lets the player select items that give experience to a hero or draug, and previews their effect.</summary>
internal sealed class ExpItemSelector
{
    private readonly ExpItemControls _controls;
    private readonly List<PackagePanelPropItem> _cells = [];
    private Trainee _trainee = null!;
    private LevelPreview _preview = null!;
    private PackagePanelPropItem? _currentCell;

    public ExpItemSelector(ExpItemControls controls)
    {
        _controls = controls;
        controls.AddButton.Clicked.Set(() => SelectItemCount(_currentCell!.m_CurrCount + 1));
        controls.MinusButton.Clicked.Set(() => SelectItemCount(_currentCell!.m_CurrCount - 1));
        controls.CountSlider.Changed.Add(slider => SelectItemCount((int)slider.Value));
        controls.CountSlider.GripReleased.Add(_ => UpdateCountControls());
        controls.UseButton.Clicked.Set(UseSelectedItems);
        controls.GetButton.Clicked.Set(
            () => PlayerContext.Instance.developModel.OpenGetItem(_currentCell!.m_Config!.ItemID, need: -1));
    }

    /// <summary>Called with the available items when the player taps the button for a quick level-up.</summary>
    public Action<List<PackagePanelPropItem>> OnQuickLevelUp { get; set; } = _ => { };

    /// <summary>Called with the level that the hero or draug would reach with the selected items.</summary>
    public Action<int> OnPreviewed { get; set; } = _ => { };

    /// <summary>Clears the selection.</summary>
    public void Clear()
    {
        _cells.Clear();
        _currentCell = null;
    }

    /// <summary>
    /// Shows the available items. The selection is kept unless the experience or the maximum level has changed.
    /// </summary>
    public void Show(Trainee trainee)
    {
        bool hasSelection = _cells.Exists(cell => cell.m_CurrCount > 0);
        bool canKeepSelection = hasSelection && trainee.Exp == _trainee.Exp && trainee.MaxLevel == _trainee.MaxLevel;
        if (canKeepSelection)
        {
            UpdateItemCounts();
            return;
        }

        ItemListConfig? previousItem = _currentCell?.m_Config;
        _trainee = trainee;
        _preview = new LevelPreview(_controls.Level, trainee.Levels, trainee.MaxLevel, trainee.Exp);
        _cells.Clear();
        ShowBooks();
        ShowOtherItems();
        _controls.QuickLevelUpButton.Clicked.Set(OpenQuickLevelUp);
        UpdateLevelPreview();
        if (_cells.Count > 0) SelectItemCell(GetCellToSelect(previousItem));
    }

    private void OpenQuickLevelUp()
    {
        if (_cells.Exists(cell => cell.m_TotalCount > 0)) OnQuickLevelUp(_cells);
        else TipsUtil.OpenTips(Texts.NoItemsToUse);
    }

    /// <summary>
    /// Returns the cell of an item. If the item has no cell, returns the first cell with an item that the player has.
    /// </summary>
    private PackagePanelPropItem GetCellToSelect(ItemListConfig? item)
    {
        PackagePanelPropItem? cellOfItem = _cells.Find(cell => cell.m_Config == item);
        PackagePanelPropItem? firstOwnedCell = _cells.Find(cell => cell.m_TotalCount > 0);
        return cellOfItem ?? firstOwnedCell ?? _cells[0];
    }

    private void ShowBooks()
    {
        ShowItems(_controls.BookList, _trainee.Books, config => PlayerContext.Instance.GetItemByConfigID(config.ItemID));
        _controls.NoBooksText.Visible = _trainee.Books.Count == 0;
    }

    /// <summary>Shows the player's other items that give experience, starting with those that give the least.</summary>
    private void ShowOtherItems()
    {
        Dictionary<ItemListConfig, ItemBase> items = [];
        foreach (ItemBase item in PlayerContext.Instance.AllItems)
        {
            bool isBook = _trainee.Books.Contains(item.Config);
            if (!isBook && _trainee.GetItemExp(item.Config) > 0) items.TryAdd(item.Config, item);
        }

        ShowItems(_controls.OtherItemList, [.. items.Keys.OrderBy(_trainee.GetItemExp)], config => items[config]);
        _controls.NoOtherItemsText.Visible = items.Count == 0;
    }

    private void UpdateItemCounts()
    {
        foreach (PackagePanelPropItem cell in _cells)
        {
            int selected = cell.m_CurrCount;
            cell.InitItemValue(PlayerContext.Instance.GetItemByConfigID(cell.m_Config!.ItemID));
            cell.UpdateCount(Math.Min(selected, cell.m_TotalCount));
        }
        // Select the same cell again, because the buttons depend on how many of its items are left.
        SelectItemCell(_currentCell!);
        UpdateLevelPreview();
    }

    private void ShowItems(List list, List<ItemListConfig> configs, Func<ItemListConfig, ItemBase?> getItem)
    {
        list.SetRowRenderer<UI_ItemCell>((index, node) =>
        {
            var cell = new PackagePanelPropItem(node);
            // The list reuses its nodes, so this one may still show a different item.
            cell.Clear();
            cell.InitItem(configs[index], SelectItemCell);
            cell.InitItemValue(getItem(configs[index]));
            cell.ShowFunction($"{_trainee.GetItemExp(configs[index])}");
            // Keep the cell, because it stores how many of the item are selected.
            _cells.Add(cell);
        });
        list.ItemCount = configs.Count;
    }

    private void SelectItemCell(PackagePanelPropItem cell)
    {
        _currentCell?.HideMark();
        _currentCell = cell;
        cell.ShowMark();

        bool isOwned = cell.m_TotalCount > 0;
        _controls.CountSelector.Visible = isOwned;
        _controls.UseButton.Visible = isOwned;
        _controls.Level.Price.Visible = _controls.CostIcon.Visible = isOwned;
        _controls.GetButton.Visible = !isOwned;
        UpdateCountControls();
    }

    private void UpdateCountControls()
    {
        if (_currentCell == null) return;
        _controls.CountSlider.Max = Math.Max(_currentCell.m_TotalCount, 1);
        _controls.CountSlider.Value = _currentCell.m_CurrCount;
        _controls.CountText.Text = $"{_currentCell.m_CurrCount}/{_currentCell.m_TotalCount}";
        _controls.MinusButton.Enabled = _currentCell.m_CurrCount > 0;
    }

    /// <summary>Selects how many of the current item to use, up to the number needed to reach the maximum level.</summary>
    private void SelectItemCount(int requestedCount)
    {
        PackagePanelPropItem cell = _currentCell!;
        int count = Math.Clamp(requestedCount, 0, GetMaxCount(cell));
        if (count != cell.m_CurrCount)
        {
            cell.UpdateCount(count);
            UpdateLevelPreview();
        }
        // Do this even if the count is the same, because the player may have moved the slider beyond the maximum.
        UpdateCountControls();
    }

    /// <summary>
    /// Returns how many of an item can be used: those already selected, and those still needed for the maximum level.
    /// </summary>
    private int GetMaxCount(PackagePanelPropItem cell)
    {
        int itemExp = Math.Max(_trainee.GetItemExp(cell.m_Config!), 1);
        // Round up, so that the maximum level can be reached.
        int additionalCount = (_preview.RemainingExp + itemExp - 1) / itemExp;
        return Math.Min(cell.m_CurrCount + additionalCount, cell.m_TotalCount);
    }

    private void UpdateLevelPreview()
    {
        int addedExp = _cells.Sum(cell => cell.m_CurrCount * _trainee.GetItemExp(cell.m_Config!));
        _preview.Show(addedExp);
        _controls.UseButton.SetLockReason(_preview.AddedExp > 0 ? null : Texts.ChooseFirst);
        OnPreviewed(_preview.ReachedLevel);
    }

    private void UseSelectedItems()
    {
        if (!PlayerContext.Instance.developModel.CheckCanPay(_preview.Price)) return;

        IEnumerable<PackagePanelPropItem> selected = _cells.Where(cell => cell.m_CurrCount > 0);
        _trainee.UseItems(selected.ToDictionary(cell => cell.m_Data!.InstanceId, cell => cell.m_CurrCount));
    }
}
