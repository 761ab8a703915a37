using Common;

namespace BackPack;

/// <summary>The bag's items, four in a row. The selected one is described below its row.</summary>
public partial class UI_BackPack
{
    private const int BannerGroup = 3;

    private readonly List<ItemBase[]> _rows = [];
    private int _selectedRow = -1, _countWhenSelected;

    /// <summary>Switches between the bag's banners.</summary>
    public Pager Banners { get; private set; } = null!;

    private static BackPackData Model => PlayerContext.Instance.BackPackData;

    private Controller Tabs => m_c2;

    protected override void OnBuilt()
    {
        Tabs.Changed.Add(() =>
        {
            // Show the items on the new tab, with none selected.
            Open();
            m_ItemList.ScrollToTop();
        });
        // The list contains rows of items and, below the selected item, its description.
        m_ItemList.ItemProvider = index => IsDescription(index) ? UI_ItemOperation.URL : UI_ItemGroup.URL;
        m_ItemList.ItemRenderer = RenderListItem;
        ShowBanners();
    }

    /// <summary>Shows the bag with no item selected.</summary>
    public void Open()
    {
        Model.ItemData = null;
        Refresh();
    }

    /// <summary>Shows the current items. The selected item stays selected unless its count has changed.</summary>
    public void Refresh()
    {
        _rows.Clear();
        _rows.AddRange(Model.GetItemListByBagType(Tabs.SelectedIndex).Chunk(BackPackData.columnMax));

        ItemBase? selectedItem = Model.ItemData;
        _selectedRow = -1;
        if (selectedItem != null && selectedItem.Count == _countWhenSelected)
            _selectedRow = _rows.FindIndex(row => row.Contains(selectedItem));

        bool isStillSelected = _selectedRow >= 0;
        if (isStillSelected)
            Model.selectIndex = Array.IndexOf(_rows[_selectedRow], selectedItem);
        else
            Model.ItemData = null;

        m_Empty.Visible = _rows.Count == 0;
        UpdateRowCount();
    }

    private bool HasSelection => _selectedRow >= 0;

    /// <summary>Whether a row of the list is the description of the selected item.</summary>
    private bool IsDescription(int index) => HasSelection && index == _selectedRow + 1;

    /// <summary>
    /// Returns the position of a row of items in the list. Rows below the description of the selected item are one position
    /// further down.
    /// </summary>
    private int GetListIndex(int row)
    {
        bool isBelowDescription = HasSelection && row > _selectedRow;
        return isBelowDescription ? row + 1 : row;
    }

    private void UpdateRowCount() => m_ItemList.ItemCount = HasSelection ? _rows.Count + 1 : _rows.Count;

    private void RenderListItem(int index, Node entry)
    {
        if (entry is UI_ItemOperation description)
        {
            description.UpdateItem(Model.selectIndex, Model.ItemData!);
            return;
        }

        bool isBelowDescription = HasSelection && index > _selectedRow;
        int row = isBelowDescription ? index - 1 : index;
        ((UI_ItemGroup)entry).UpdateItem(_rows[row], onSelected: column => SelectItem(row, column));
    }

    private void SelectItem(int row, int column)
    {
        float oldTop = m_ItemList.Item(GetListIndex(row))!.GlobalRect.Top;

        ItemBase item = _rows[row][column];
        item.IsNew = false;
        Model.ItemData = item;
        Model.selectIndex = column;
        _countWhenSelected = item.Count;
        _selectedRow = row;
        UpdateRowCount();

        // Keep the tapped item in place, even if a previous description above it has closed: scroll the item's row to the top,
        // and then back to where it was.
        m_ItemList.ScrollTo(row, alignToTop: true);
        float newTop = m_ItemList.Item(row)!.GlobalRect.Top;
        m_ItemList.ScrollPosition -= oldTop - newTop;

        // Then scroll smoothly until the new description below the item is visible.
        int descriptionIndex = row + 1;
        m_ItemList.ScrollTo(descriptionIndex, animated: true);
    }

    private static string GetBannerUrl(string banner) => "ui://BackPack/" + banner;

    private void ShowBanners()
    {
        Dictionary<int, BannerManageListConfig> group = ConfigDataMgr.Instance.BannerManageListConfigs.Value?[BannerGroup] ?? [];
        BannerManageListConfig[] banners = [.. group.Values.OrderBy(banner => banner.Sort)];

        List dots = m_LoopActiveLabList;
        dots.ItemCount = banners.Length;
        m_LoopActiveList.SetRowRenderer<UI_Btn_Active>((index, row) =>
        {
            row.m_Banner.Url = GetBannerUrl(banners[index].Banner);
            row.Clicked.Set(() => VelkUtil.Goto(banners[index].ClickFeedback));
        });
        m_LoopActiveList.ItemCount = banners.Length;

        dots.SelectedIndex = 0;
        Banners = new Pager(m_LoopActiveList) { OnPageChanged = (_, page) => dots.SelectedIndex = page };
    }
}

/// <summary>A row of items in the bag.</summary>
public partial class UI_ItemGroup
{
    private UI_ItemCell[] _cells = [];

    protected override void OnBuilt() => _cells = [m_Item1, m_Item2, m_Item3, m_Item3_2];

    public void UpdateItem(IReadOnlyList<ItemBase> items, Action<int> onSelected)
    {
        ItemBase? selectedItem = PlayerContext.Instance.BackPackData.ItemData;
        for (int i = 0; i < _cells.Length; i++)
        {
            UI_ItemCell cell = _cells[i];
            cell.Visible = i < items.Count;
            if (!cell.Visible) continue;

            int column = i;
            ItemBase item = items[i];
            bool isSelected = item.ConfigId == selectedItem?.ConfigId;
            cell.Refresh(item.ConfigId, item.Count, showCount: true, showName: true, isSelected, item.IsNew);
            cell.Clicked.Set(() => onSelected(column));
        }
    }
}
