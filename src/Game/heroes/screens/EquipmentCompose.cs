using Common;

namespace Develop;

/// <summary>
/// Shows how to craft an item, or where to find it if it has no recipe. Tapping an ingredient shows how to get that ingredient.
/// </summary>
public partial class UI_EquipmentCompose
{
    private const double HammerDelay = 0.3, AnimationSeconds = 1.5;

    /// <summary>The items that the player has opened one after another. The last one is on the screen.</summary>
    private readonly List<EquipmentData> _openedItems = [];

    private readonly List<AccessItem> _sources = [];
    private EquipmentData _currentItem = null!;
    private int _price;
    private Scope _animation = new();
    private int _heroUid;

    private static DevelopModel Model => PlayerContext.Instance.developModel;

    /// <summary>Called when the player goes back and there's no previous item to return to.</summary>
    public Action OnLeave { get; set; } = () => { };

    /// <summary>Whether the crafting animation is running.</summary>
    public bool IsAnimating { get; private set; }

    protected override void OnBuilt()
    {
        m_BtnCancel.Clicked.Set(() =>
        {
            if (_openedItems.Count > 1) GoBackToPreviousItem();
            else OnLeave();
        });
        m_BtnCompose.Clicked.Set(() =>
        {
            if (Model.CheckCanPay(_price)) Model.OnComposeEquipment(_heroUid, _currentItem);
        });
        m_BtnQuickCompose.Clicked.Set(() =>
        {
            if (Model.CheckCanPay(_price)) Model.OnQuickComposeEquipment(_heroUid, _currentItem);
        });
        // After the animation, the same button crafts another item. The player may still be tapping.
        m_BtnCompose.IgnoresHastyClicks = m_BtnQuickCompose.IgnoresHastyClicks = true;
        m_GuideItemList.SetRowRenderer<UI_ItemCell>((index, cell) =>
        {
            FillItemCell(cell, _openedItems[index], () => GoBackToItem(index));
            cell.m_Mark.Visible = index == _openedItems.Count - 1;
        });
        m_ComposeItemList.SetRowRenderer<UI_ComposeEquipItem>(
            (index, row) => ShowIngredient(_currentItem.m_ComposeList[index], row));
    }

    private void ShowIngredient(IntInt ingredient, UI_ComposeEquipItem row)
    {
        var item = new EquipmentData(orderId: -1, ingredient.m_Key, needNum: ingredient.m_Value, ConfigDataMgr.Instance);
        FillItemCell(row.m_ItemCell, item, () => OpenItem(item));
        row.m_ItemCell.m_Count.Text = DevelopTexts.FormatOwnedAndNeeded(item.m_CurrNum, item.m_NeedNum);
        row.m_ItemCell.m_Count.Visible = true;
        row.m_ItemIcon.Visible = false;
    }

    /// <summary>Shows an item, and clears the history of opened items.</summary>
    public void Open(int heroUid, EquipmentData item)
    {
        _heroUid = heroUid;
        _openedItems.Clear();
        OpenItem(item);
    }

    public void Refresh()
    {
        if (m_ComposeGroup.Visible)
        {
            ShowRecipe();
            return;
        }
        foreach (AccessItem source in _sources) source.Refresh();
    }

    /// <summary>Plays the crafting animation, and then goes back to the previous item.</summary>
    public void PlayCraftingAnimation(Action onFinished)
    {
        if (_openedItems.Count == 0) return;

        IsAnimating = true;
        m_BtnCompose.Enabled = m_BtnQuickCompose.Enabled = false;

        (float x, float y) = m_CurrItemCell.m_Item.LocalToGlobal(0, 0);
        foreach (UI_ComposeEquipItem row in m_ComposeItemList.Children.Cast<UI_ComposeEquipItem>()) row.FlyItemTo(x, y);
        App.Current.After(HammerDelay, () => m_t0.Play(), _animation);
        App.Current.After(AnimationSeconds, () =>
        {
            GoBackToPreviousItem();
            onFinished();
        }, _animation);
    }

    private void OpenItem(EquipmentData item)
    {
        if (!_openedItems.Exists(opened => opened.m_EquipmentID == item.m_EquipmentID)) _openedItems.Add(item);
        Show(item);
    }

    private void GoBackToPreviousItem() => GoBackToItem(Math.Max(_openedItems.Count - 2, 0));

    private void GoBackToItem(int index)
    {
        int remainingCount = index + 1;
        _openedItems.RemoveRange(remainingCount, _openedItems.Count - remainingCount);
        Show(_openedItems[index]);
    }

    private void Show(EquipmentData item)
    {
        // Stop the crafting animation if it's still running.
        _animation.Dispose();
        _animation = Scope.Own(new Scope());
        IsAnimating = false;

        _currentItem = item;
        m_GuideItemList.ItemCount = _openedItems.Count;
        bool hasRecipe = item.m_ComposeList.Count > 0;
        m_ComposeGroup.Visible = hasRecipe;
        m_ChannelGroup.Visible = !hasRecipe;
        if (hasRecipe) ShowRecipe();
        else ShowItemSources();
    }

    private void ShowRecipe()
    {
        int ingredientCount = _currentItem.m_ComposeList.Count;
        m_CurrItemCell.Refresh(_currentItem.m_EquipmentID, count: 0, showCount: false, showName: true);
        m_CurrItemCell.Touchable = false;
        m_ComposeItemList.ItemCount = ingredientCount;
        // There's a different picture of connecting lines for each number of ingredients.
        Node[] lines = [m_Line1, m_Line2, m_Line3, m_Line4];
        for (int i = 0; i < lines.Length; i++) lines[i].Visible = i + 1 == ingredientCount;

        ShowCraftingButton();
    }

    /// <summary>
    /// Shows the button and the price for crafting the item. If components are missing but can be crafted as well, the button
    /// crafts everything at once.
    /// </summary>
    private void ShowCraftingButton()
    {
        bool canCompose = _currentItem.CanCompose;
        bool mustCraftComponents = !canCompose && _currentItem.CanQuickCompose;
        m_BtnQuickCompose.Visible = mustCraftComponents;
        // The crafting animation has disabled this button.
        m_BtnQuickCompose.Enabled = true;
        m_BtnCompose.Visible = !mustCraftComponents;
        m_BtnCompose.SetLockReason(canCompose ? null : nameof(RESULT.FAIL_COMPOUND_ITEM_NO_ENOUGH));

        _price = mustCraftComponents ? GetPriceWithComponents(_currentItem) : _currentItem.m_ComposeCost;
        m_Price.Text = DevelopTexts.FormatPrice(_price);
        m_BtnCompose.Grayed = m_BtnQuickCompose.Grayed = PlayerContext.UserBase.Coin < _price;
    }

    /// <summary>
    /// Returns the price of crafting an item, including the price of any components that have to be crafted first.
    /// </summary>
    private static int GetPriceWithComponents(EquipmentData item)
    {
        PlayerContext.Instance.m_DevelopData.GetQuickComposeEquipments(item.m_EquipmentID, item.m_NeedNum, out int price);
        return price;
    }

    private void ShowItemSources()
    {
        _sources.Clear();
        var needed = new IntInt(_currentItem.m_EquipmentID, _currentItem.m_NeedNum);
        List<IntIntInt> sources = CityUtil.GetIntIntInt(_currentItem.m_ItemConfig?.Output);
        m_NoChannelTips.Visible = sources.Count == 0;
        m_GetItemList.SetRowRenderer<UI_AccessCell>((index, row) =>
        {
            var source = new AccessItem(row);
            source.InitItem(needed, sources[index], EMGetItemChannel.Equipment);
            // Keep the row, so that Refresh can update it.
            _sources.Add(source);
        });
        m_GetItemList.ItemCount = sources.Count;
        m_GetItemList.ScrollToTop();
    }

    private static void FillItemCell(UI_ItemCell cell, EquipmentData item, Action onTap)
    {
        cell.Refresh(item.m_EquipmentID, count: 0, showCount: false, showName: false);
        cell.m_IsShowTips = false;
        cell.m_BtnBG.Clicked.Set(onTap);
    }
}

public partial class UI_ComposeEquipItem
{
    private const double FlightSeconds = 0.5;

    private (float X, float Y)? _startPosition;

    /// <summary>Moves the ingredient's picture to a position on the canvas, where it disappears.</summary>
    public void FlyItemTo(float x, float y)
    {
        _startPosition ??= (m_ItemIcon.X, m_ItemIcon.Y);
        m_ItemIcon.SetPosition(_startPosition.Value.X, _startPosition.Value.Y);
        m_ItemIcon.Url = m_ItemCell.m_Item.Url;
        m_ItemIcon.Visible = true;
        m_ItemIcon.MoveToGlobal(x, y, FlightSeconds).OnComplete(() => m_ItemIcon.Visible = false);
    }
}
