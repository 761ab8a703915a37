using Common;

namespace VelkGame;

/// <summary>The controls for selecting items that give experience.</summary>
internal sealed record ExpItemControls(
    List Books, Text NoBooks, List Others, Text NoOthers, Node CountSelector, Slider Slider, Text Count, Button Add, Button Minus,
    Button Use, Button Get, Button QuickLevelUp, Node CostIcon, LevelPreviewControls Level);

/// <summary>Lets the player select items that give experience to a hero or draug, and previews their effect.</summary>
internal sealed class ExpItemSelector
{
    private readonly ExpItemControls _controls;
    private readonly List<PackagePanelPropItem> _cells = [];
    private Trainee _trainee = null!;
    private LevelPreview _preview = null!;
    private PackagePanelPropItem? _current;

    public ExpItemSelector(ExpItemControls controls)
    {
        _controls = controls;
        controls.Add.Clicked.Set(() => SelectCount(_current!.m_CurrCount + 1));
        controls.Minus.Clicked.Set(() => SelectCount(_current!.m_CurrCount - 1));
        controls.Slider.Changed.Add(slider => SelectCount((int)slider.Value));
        controls.Slider.GripReleased.Add(_ => ShowCount());
        controls.Use.Clicked.Set(Use);
        controls.Get.Clicked.Set(() => PlayerContext.Instance.developModel.OpenGetItem(_current!.m_Config!.ItemID, -1));
    }

    /// <summary>Called with the available items when the player taps the button for a quick level-up.</summary>
    public Action<List<PackagePanelPropItem>> OnQuickLevelUp { get; set; } = _ => { };

    /// <summary>Called with the level that the selected items lead to.</summary>
    public Action<int> OnPreviewed { get; set; } = _ => { };

    /// <summary>Clears the selection.</summary>
    public void Clear()
    {
        _cells.Clear();
        _current = null;
    }

    /// <summary>
    /// Shows the available items. The selection is kept unless the experience or the maximum level has changed.
    /// </summary>
    public void Show(Trainee trainee)
    {
        bool hasSelection = _cells.Exists(cell => cell.m_CurrCount > 0);
        if (hasSelection && trainee.Exp == _trainee.Exp && trainee.MaxLevel == _trainee.MaxLevel)
        {
            UpdateCounts();
            return;
        }

        ItemListConfig? previousItem = _current?.m_Config;
        _trainee = trainee;
        _preview = new LevelPreview(_controls.Level, trainee.Levels, trainee.MaxLevel, trainee.Exp);
        _cells.Clear();
        ShowBooks();
        ShowOtherItems();
        _controls.QuickLevelUp.Clicked.Set(() =>
        {
            if (_cells.Exists(cell => cell.m_TotalCount > 0)) OnQuickLevelUp(_cells);
            else TipsUtil.OpenTips(Texts.NoItemsToUse);
        });
        Preview();
        if (_cells.Count == 0) return;

        PackagePanelPropItem? previousCell = _cells.Find(cell => cell.m_Config == previousItem);
        PackagePanelPropItem? firstOwnedCell = _cells.Find(cell => cell.m_TotalCount > 0);
        MakeCurrent(previousCell ?? firstOwnedCell ?? _cells[0]);
    }

    private void ShowBooks()
    {
        ShowItems(_controls.Books, _trainee.Books, config => PlayerContext.Instance.GetItemByConfigID(config.ItemID));
        _controls.NoBooks.Visible = _trainee.Books.Count == 0;
    }

    /// <summary>Shows the player's other items that give experience, those with the least experience first.</summary>
    private void ShowOtherItems()
    {
        Dictionary<ItemListConfig, ItemBase> items = [];
        foreach (ItemBase item in PlayerContext.Instance.AllItems)
        {
            bool isBook = _trainee.Books.Contains(item.Config);
            if (!isBook && _trainee.GetItemExp(item.Config) > 0) items.TryAdd(item.Config, item);
        }

        ShowItems(_controls.Others, [.. items.Keys.OrderBy(_trainee.GetItemExp)], config => items[config]);
        _controls.NoOthers.Visible = items.Count == 0;
    }

    private void UpdateCounts()
    {
        foreach (PackagePanelPropItem cell in _cells)
        {
            int selected = cell.m_CurrCount;
            cell.InitItemValue(PlayerContext.Instance.GetItemByConfigID(cell.m_Config!.ItemID));
            cell.UpdateCount(Math.Min(selected, cell.m_TotalCount));
        }
        MakeCurrent(_current!);
        Preview();
    }

    private void ShowItems(List list, List<ItemListConfig> configs, Func<ItemListConfig, ItemBase?> getItem)
    {
        list.SetRowRenderer<UI_ItemCell>((index, node) =>
        {
            var cell = new PackagePanelPropItem(node);
            cell.Clear();
            cell.InitItem(configs[index], MakeCurrent);
            cell.InitItemValue(getItem(configs[index]));
            cell.ShowFunction($"{_trainee.GetItemExp(configs[index])}");
            _cells.Add(cell);
        });
        list.ItemCount = configs.Count;
    }

    private void MakeCurrent(PackagePanelPropItem cell)
    {
        _current?.HideMark();
        _current = cell;
        cell.ShowMark();

        bool isOwned = cell.m_TotalCount > 0;
        _controls.CountSelector.Visible = isOwned;
        _controls.Use.Visible = isOwned;
        _controls.Level.Price.Visible = _controls.CostIcon.Visible = isOwned;
        _controls.Get.Visible = !isOwned;
        ShowCount();
    }

    private void ShowCount()
    {
        if (_current == null) return;
        _controls.Slider.Max = Math.Max(_current.m_TotalCount, 1);
        _controls.Slider.Value = _current.m_CurrCount;
        _controls.Count.Text = $"{_current.m_CurrCount}/{_current.m_TotalCount}";
        _controls.Minus.Enabled = _current.m_CurrCount > 0;
    }

    /// <summary>Selects a number of the current item, but no more than are needed for the maximum level.</summary>
    private void SelectCount(int count)
    {
        int selected = _current!.m_CurrCount;
        int itemExp = Math.Max(_trainee.GetItemExp(_current.m_Config!), 1);
        int usefulCount = selected + (_preview.RemainingExp + itemExp - 1) / itemExp;
        count = Math.Clamp(count, 0, Math.Min(usefulCount, _current.m_TotalCount));
        if (count != selected)
        {
            _current.UpdateCount(count);
            Preview();
        }
        ShowCount();
    }

    private void Preview()
    {
        _preview.Show(_cells.Sum(cell => cell.m_CurrCount * _trainee.GetItemExp(cell.m_Config!)));
        _controls.Use.SetLockReason(_preview.Gain > 0 ? null : Texts.ChooseFirst);
        OnPreviewed(_preview.Level);
    }

    private void Use()
    {
        if (!PlayerContext.Instance.developModel.CheckCanPay(_preview.Price)) return;

        IEnumerable<PackagePanelPropItem> selected = _cells.Where(cell => cell.m_CurrCount > 0);
        _trainee.UseItems(selected.ToDictionary(cell => cell.m_Data!.InstanceId, cell => cell.m_CurrCount));
    }
}
