using System.Globalization;

namespace VIP;

/// <summary>Lists the items that give VIP points. Players can use them, or buy one if they have none.</summary>
public partial class UI_VIPShop
{
    /// <summary>Called with an item's ID when the player wants to use several of that item.</summary>
    public Action<int> OnItemSelected { get; set; } = _ => { };

    /// <summary>Called when the player goes to the shop to get diamonds.</summary>
    public Action OnGoToShop { get; set; } = () => { };

    private static VipExpBuyListConfig[] Rows => [.. ConfigDataMgr.Instance.GetVIPExpBuyDic().Values];

    protected override void OnBuilt()
    {
        m_BtnInfo.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.VipPointsHelp));
        m_ItemList.SetRowRenderer<UI_VIPPointItem>((index, line) => line.Show(Rows[index], OnItemSelected, ConfirmGoToShop));
    }

    public void Refresh()
    {
        VipProgress.ShowLevel(m_JiangBei, m_Level, m_VIPPointProgress, m_VIPPointProgress.m_CurrPoint);
        VipProgress.ShowLoginDays(m_ContinuityLogin, m_TomorrowCanGet);
        m_ItemList.ItemCount = Rows.Length;
    }

    private void ConfirmGoToShop()
    {
        PopUpUtil.Confirm(Texts.AskOpenShopForPoints, onConfirm: GoToShop, title: Texts.ToTheShop, ok: Texts.Confirm);

        void GoToShop()
        {
            // This closes the VIP pop-ups.
            OnGoToShop();
            VelkUtil.Goto(JumpType.Shop, (int)EMShopTagType.Diamond);
        }
    }
}

public partial class UI_VIPPointItem
{
    private const string MissingColor = "E84955", OwnedColor = "FFFFFF", AffordableColor = "D2DFF1";

    private static PlayerContext Player => PlayerContext.Instance;

    public void Show(VipExpBuyListConfig row, Action<int> onUseSeveral, Action onUnaffordable)
    {
        int ownedCount = Player.GetItemNumByConfigID(row.ItemID);
        ShowItem(row.ItemID, ownedCount);
        SetUpUseButtons(row.ItemID, ownedCount, onUseSeveral);
        m_Buy.Visible = ownedCount == 0;
        SetUpBuyButton(row.ItemID, price: CityUtil.GetFirstIntInt(row.Consume), onUnaffordable);
        UpdateLocks();
    }

    private void ShowItem(int itemId, int ownedCount)
    {
        ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(itemId);
        m_ItemName.Text = config?.Name ?? "";
        m_ItemDesc.Text = config?.Describe ?? "";
        m_Value.Text = config?.Value ?? "";
        m_Icon.Url = PathUtil.GetIconURLById(itemId);

        string countColor = ownedCount > 0 ? OwnedColor : MissingColor;
        m_CurrNum.Text = $"{Localize(Texts.OwnedOf)} [color=#{countColor}]{ownedCount}[/color]";
    }

    /// <summary>Locks all buttons at the highest VIP level, because more points would have no effect.</summary>
    private void UpdateLocks()
    {
        bool isMaxLevel = Player.vipData.GetItemsToMaxLevel(pointsPerItem: 1) == 0;
        string? lockReason = isMaxLevel ? Texts.MaximumReached : null;
        m_Buy.SetLockReason(lockReason);
        m_Use.SetLockReason(lockReason);
        m_ContinuityUse.SetLockReason(lockReason);
    }

    /// <summary>Sets up the buttons for using one item and for using several.</summary>
    private void SetUpUseButtons(int itemId, int ownedCount, Action<int> onUseSeveral)
    {
        m_Use.Visible = ownedCount > 0;
        m_Use.IgnoresHastyClicks = true;
        m_Use.Clicked.Set(() => Player.vipModel.UseExpItem(itemId, count: 1));

        m_ContinuityUse.Visible = ownedCount > 1;
        m_ContinuityUse.Clicked.Set(() => onUseSeveral(itemId));
    }

    private void SetUpBuyButton(int itemId, IntInt price, Action onUnaffordable)
    {
        string priceColor = CanPay() ? AffordableColor : MissingColor;
        m_Buy.m_Num.Text = $"[color=#{priceColor}]{price.m_Value}[/color]";
        m_Buy.Clicked.Set(() =>
        {
            if (CanPay())
                Player.vipModel.ConfirmExpItemPurchase(itemId, price);
            else
                onUnaffordable();
        });

        bool CanPay() => Player.GetCurrencyNumById(price.m_Key) >= price.m_Value;
    }
}

/// <summary>Pop-up for choosing how many of an item to use for VIP points. Shows the level that the player would reach.</summary>
public partial class UI_VIPExpItemChoose
{
    private int _itemId, _count, _maxCount, _pointsPerItem;

    public Action OnUsed { get; set; } = () => { };

    protected override void OnBuilt()
    {
        m_Add.SetRepeatingAction(() => SetCount(_count + 1));
        m_Minus.SetRepeatingAction(() => SetCount(_count - 1));
        m_SliderNum.Changed.Set(() => SetCount((int)Math.Ceiling(m_SliderNum.Value * _maxCount)));
        m_BtnUse.Clicked.Set(() =>
        {
            PlayerContext.Instance.vipModel.UseExpItem(_itemId, _count);
            OnUsed();
        });
    }

    public void Open(int itemId)
    {
        ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(itemId);
        _itemId = itemId;
        _count = 0;
        bool hasPoints = int.TryParse(config?.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int points);
        _pointsPerItem = hasPoints ? points : 0;

        m_Name.Text = config?.Name ?? "";
        m_Desc.Text = config?.Describe ?? "";
        m_Icon.Url = PathUtil.GetIconURLById(itemId);
        m_StarList.ShowStars(config?.Star ?? 0);
        Refresh();
    }

    /// <summary>Updates the number of items owned, and keeps the selected number if possible.</summary>
    public void Refresh()
    {
        int owned = PlayerContext.Instance.GetItemNumByConfigID(_itemId);
        m_CurrNum.Text = $"{owned}";
        // Don't waste items on points beyond the highest level.
        _maxCount = Math.Min(owned, PlayerContext.Instance.vipData.GetItemsToMaxLevel(_pointsPerItem));
        SetCount(_count);
    }

    private void SetCount(int count)
    {
        _count = Math.Clamp(count, 0, _maxCount);
        m_CurrNum_2.Text = $"{_count}/{_maxCount}";
        m_SliderNum.Value = _maxCount == 0 ? 0 : (double)_count / _maxCount;
        m_BtnUse.SetLockReason(_count > 0 ? null : Texts.ChooseFirst);
        ShowLevelChange();
    }

    /// <summary>Shows the current level and the one that the player would reach with the selected items.</summary>
    private void ShowLevelChange()
    {
        VIPDataMgr vip = PlayerContext.Instance.vipData;
        bool isMaxLevel = vip.m_VIPLevel == vip.m_TopVipLevel;
        m_FullExp.Visible = isMaxLevel;
        m_FullExp.Text = $"VIP {vip.m_TopVipLevel} (MAX)";

        int newPoints = vip.m_VIPExp + _pointsPerItem * _count;
        m_BeforeExp.Visible = !isMaxLevel;
        m_Arrow.Visible = !isMaxLevel;
        m_AfterExp.Visible = !isMaxLevel;
        m_BeforeExp.Text = DescribeLevel(vip.m_VIPExp);
        m_AfterExp.Text = DescribeLevel(newPoints);
    }

    /// <summary>Returns the level for a number of VIP points, with the progress toward the next level: "VIP 2 (35%)".</summary>
    private static string DescribeLevel(int exp)
    {
        VipPrivilegeConfig? config = ConfigDataMgr.Instance.GetVIPLevelConfigByExp(exp);
        if (config == null) return "";
        if (config.UpExp == 0) return $"VIP {config.VipLevel} (MAX)";

        long percentage = (exp - config.TotalExp) * 100L / config.UpExp;
        return $"VIP {config.VipLevel} ({percentage}%)";
    }
}
