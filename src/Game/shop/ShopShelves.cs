using Common;

namespace Shop;

/// <summary>The offers on a tab, with a countdown to the next ones and a button to get them now.</summary>
public partial class UI_ShopListItem
{
    /// <summary>VIP offers are visible this many levels before they unlock.</summary>
    private const int VisibleLevelsAhead = 2;

    /// <summary>Seconds to wait before loading new offers, in case the server's clock is slightly behind.</summary>
    private const int Grace = 2;

    private const int OffersPerRow = 3;

    private EMShopTagType _tab;
    private long _handledRefreshTime;

    private static ShopModel Model => PlayerContext.Instance.shopModel;

    public void Show(EMShopTagType tab)
    {
        _tab = tab;
        int vip = PlayerContext.Instance.vipData.m_VIPLevel;
        (int Shop, ShopItemList Offer)[] offers =
        [
            .. from shop in Model.GetGroups(tab)
               from offer in shop.ShopItemList
               where tab != EMShopTagType.VIP || offer.vipLevel <= vip + VisibleLevelsAhead
               select (shop.shopId, offer),
        ];
        m_ShopList.SetRowRenderer<UI_ShopItem>((index, row) =>
        {
            row.Show(offers[index].Offer, () => OpenPurchase(offers[index].Shop, offers[index].Offer));
            // Extend the last shelf to the wall.
            row.m_Shelf.Width = row.Width * (index == offers.Length - 1 ? OffersPerRow - index % OffersPerRow : 1);
        });
        m_ShopList.ItemCount = offers.Length;

        IntInt? price = Model.GetRestockPrice(tab);
        m_Reset.Visible = tab != EMShopTagType.VIP && price != null;
        m_Reset.Clicked.Set(() => Model.ConfirmRestock(tab));
        m_Price.Text = $"{price?.m_Value}";
        m_CostIcon.Url = PathUtil.GetIconURLById(price?.m_Key ?? 0);
        Tick();
    }

    /// <summary>Updates the countdown to the next offers, and loads them when it's over.</summary>
    public void Tick()
    {
        long end = Model.GetGroups(_tab).Select(shop => (long)shop.refreshTime).DefaultIfEmpty().Min();
        m_renewal.SelectedPage = _tab != EMShopTagType.General && end > 0 ? "timed" : "never";
        long rest = end - EngineUtil.GetServerTime();
        m_ResetColdDown.Text = Localize(Texts.ResetsIn, Duration.Full(Math.Max(rest, 0)));
        if (end == 0 || rest > -Grace || _handledRefreshTime == end) return;
        _handledRefreshTime = end;
        Model.LoadOffers(_tab);
    }

    private void OpenPurchase(int shopId, ShopItemList offer)
    {
        if (PlayerContext.Instance.GetCurrencyNumById(offer.PayId) < offer.PayNum)
            PlayerContext.Instance.ShowMissingCurrency(offer.PayId, offer.PayNum);
        else
            UIManager.Instance.Open(ComDef.ShopBuyItemUI, push: false, ("tab", _tab), ("shop", shopId), ("offer", offer));
    }
}

/// <summary>An offer on a shelf.</summary>
public partial class UI_ShopItem
{
    private const int FullPrice = 10000, SoldOut = 0, NoLimit = -1;
    private const string UnaffordableColor = "F4180C", AffordableColor = "FFFFFF";

    public void Show(ShopItemList offer, Action buy)
    {
        RESULT missing = ShopModel.GetLockReason(offer);
        bool isOpen = missing == RESULT.RESULT_SUCCESS && offer.maxBuyNum != SoldOut;
        m_ItemName.Text = ConfigDataMgr.Instance.GetItemListConfig(offer.itemId) is { } item ? ItemTexts.GetName(item) : "";
        m_ItemCell.Refresh(offer.itemId, offer.itemNum, showCount: true, showName: false);
        m_DiscountGroup.Visible = offer.off < FullPrice;
        m_DiscountInfo.Text = $"−{100 - Math.Round(offer.off / 100.0)}%";
        m_Limit.Visible = isOpen && offer.maxBuyNum != NoLimit;
        m_Limit.Text = Localize(Texts.OffersLeft, offer.maxBuyNum);
        m_LockGroup.Visible = !isOpen;
        m_LockTips.Text = isOpen ? "" : offer.maxBuyNum == SoldOut ? Texts.SoldOut
            : Localize(Texts.Needs, DescribeRequirement(offer, missing));

        bool canPay = PlayerContext.Instance.GetCurrencyNumById(offer.PayId) >= offer.PayNum;
        bool isForDiamonds = offer.PayId == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
        m_Btn_Shop.Title = $"[color=#{(canPay ? AffordableColor : UnaffordableColor)}]{CityUtil.GetFixedResourcesNum(offer.PayNum)}[/color]";
        m_Btn_Shop.Icon = PathUtil.GetIconURLById(offer.PayId);
        m_Btn_Shop.m_LockBG.Visible = !isOpen || !canPay && !isForDiamonds;
        m_Btn_Shop.m_CommonBG.Visible = !m_Btn_Shop.m_LockBG.Visible;
        m_Btn_Shop.Clicked.Set(isOpen ? buy : () =>
        {
            TipsUtil.OpenTips(m_LockTips.Text);
            if (missing == RESULT.VIP_FAIL_LEVEL_NO_ENOUGH) VelkUtil.Goto(VipProgress.PointShopJump);
        });
    }

    private static string DescribeRequirement(ShopItemList offer, RESULT lockReason)
    {
        IntInt building = CityUtil.GetFirstIntInt(offer.building);
        return lockReason switch
        {
            RESULT.VIP_FAIL_LEVEL_NO_ENOUGH => $"VIP {offer.vipLevel}",
            RESULT.SHOP_FAIL_BUYITEM_PVPLEVEL => VelkUtil.GetGradeName(offer.pvpLevel),
            _ => $"{ConfigDataMgr.Instance.GetBuildingNameByID(building.m_Key)} Lv.{building.m_Value}",
        };
    }
}
