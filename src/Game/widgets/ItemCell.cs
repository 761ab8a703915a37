namespace Common;

public partial class UI_ItemCell
{
    private static readonly string[] frameStyles =
        ["cell-grey", "cell-green", "cell-blue", "cell-purple", "cell-orange", "cell-red"];

    /// <summary>ID of the displayed item.</summary>
    public int _configId { get; private set; }

    /// <summary>Whether tapping the cell opens a tooltip.</summary>
    public bool m_IsShowTips { get; set; }

    protected override void OnBuilt()
    {
        m_BtnBG.m_Empty.Visible = m_BtnBG.m_Add.Visible = false;
        Clicked.Set(OnClick);
    }

    /// <summary>Returns the style of the frame for a number of stars.</summary>
    public static string GetFrameStyle(int stars) => frameStyles[Math.Clamp(stars, 0, frameStyles.Length - 1)];

    public void SetConfigID(int configID) => _configId = configID;

    /// <summary>Shows an item from the server, without changing whether it's marked as selected or new.</summary>
    public void Refresh(int index, Item? data, bool showCount, bool showName)
    {
        if (data != null) ShowItem(data.configId, data.count, showCount, showName);
    }

    public void Refresh(
        int configId, int count, bool showCount, bool showName,
        bool showSelect = false, bool isNew = false, bool showSwapEffect = false)
    {
        if (configId < 1) return;
        ShowItem(configId, count, showCount, showName);
        m_Mark.Visible = showSelect;
        m_new.Visible = isNew;
        HideShowSwapEffect(showSwapEffect);
    }

    public void HideShowSwapEffect(bool showOrHide)
    {
        if (showOrHide) FXManager.EnsureEffectAtPackage("fx_UI_saoguang01", m_SwapEffect);
        else FXManager.HideEffectAtPackage(m_SwapEffect);
    }

    /// <summary>Shows the stars, from 0 to 5, and the matching frame.</summary>
    public void ShowQuality(int stars)
    {
        m_WeaponFr.Style = Theme.Get(GetFrameStyle(stars));
        m_ItemStarList.ShowStars(stars);
    }

    /// <summary>Shows a small label at the cell's upper edge, or hides it if the text is empty, "0" or "-".</summary>
    public void ShowLabel(string? label)
    {
        m_CountBg.Visible = m_LabeText.Visible = label is not (null or "" or "0" or "-");
        m_LabeText.Text = label ?? "";
    }

    private void ShowItem(int configId, int count, bool showCount, bool showName)
    {
        _configId = configId;
        // Screens that handle taps on the cell themselves turn the tooltip off again.
        m_IsShowTips = true;

        ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(configId);
        m_Item.Url = PathUtil.GetIconURLById(configId);
        m_ItemName.Text = config == null ? "" : ItemTexts.GetName(config);
        m_ItemName.Visible = showName;
        m_Count.Text = count.ToString();
        m_Count.Visible = showCount;

        ShowQuality(config?.Star ?? 0);
        ShowLabel(config?.Label);
        m_IsDebris.Visible = config?.IsFragment == 1;
    }

    private void OnClick()
    {
        if (m_IsShowTips) TipsUtil.OpenItemTips(_configId, fromPackage: true, this);
    }
}

public partial class UI_ItemList2
{
    private const double Interval = 0.2;

    private Scope _pendingItems = new();

    /// <summary>Shows items, either all at once or one after another.</summary>
    /// <param name="isLast">Whether the items appear one after another.</param>
    public void Refresh(IReadOnlyList<Item> itemList, bool isLast)
    {
        _pendingItems.Dispose();
        _pendingItems = Scope.Own(new Scope());

        bool appearOneByOne = isLast;
        m_ItemList.ItemCount = itemList.Count;
        for (int i = 0; i < itemList.Count; i++)
        {
            Item item = itemList[i];
            var cell = (UI_ItemCell2)m_ItemList.Item(i)!;
            // Stop the animation in which the cell's previous item appeared.
            cell.m_t0.Stop();
            cell.m_Btn_ItemCell.Refresh(item.configId, item.count, showCount: true, showName: true);
            cell.m_Btn_ItemCell.Visible = !appearOneByOne;
            if (appearOneByOne) App.Current.After(i * Interval, () => PlayAppearance(cell), _pendingItems);
        }
    }

    private static void PlayAppearance(UI_ItemCell2 cell)
    {
        cell.m_Btn_ItemCell.Visible = true;
        cell.m_t0.Play();
    }
}
