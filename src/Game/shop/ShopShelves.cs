using Common;

namespace Shop;

/// <summary>The offers on a tab, with a countdown until they're replaced, and a button to replace them now.</summary>
public partial class UI_ShopListItem
{
    /// <summary>VIP offers are visible this many levels before they unlock.</summary>
    private const int VisibleLevelsAhead = 2;

    /// <summary>Seconds to wait before loading new offers, in case the server's clock is slightly behind.</summary>
    private const int NewOffersDelay = 2;

    private const int OffersPerRow = 3;

    /// <summary>Refresh times for which new offers have been requested. 0 stands for shops that never get any.</summary>
    private readonly HashSet<long> _requestedRefreshTimes = [0];

    private EMShopTagType _tab;

    private static ShopModel Model => PlayerContext.Instance.shopModel;

    public void Show(EMShopTagType tab)
    {
        _tab = tab;
        ShowOffers();
        ShowRestockButton();
        Tick();
    }

    /// <summary>Updates the countdown, and loads the new offers when it's over.</summary>
    public void Tick()
    {
        // A tab can contain several shops. The server replaces the offers of each at a different time, or never.
        long[] refreshTimes = [.. Model.GetGroups(_tab).Select(shop => (long)shop.refreshTime)];
        long nextRefreshTime = refreshTimes.Except(_requestedRefreshTimes).DefaultIfEmpty().Min();
        long secondsLeft = nextRefreshTime - EngineUtil.GetServerTime();
        bool hasCountdown = _tab != EMShopTagType.General && refreshTimes.Any(time => time > 0);
        m_renewal.SelectedPage = hasCountdown ? "timed" : "never";
        m_ResetColdDown.Text = Localize(Texts.ResetsIn, Duration.Full(Math.Max(secondsLeft, 0)));

        // Request the new offers only once, even if the reply takes a while. An earlier request may still return the old ones, so
        // wait for its reply first.
        bool isDue = nextRefreshTime != 0 && secondsLeft <= -NewOffersDelay;
        if (isDue && !ShopModel.IsLoading(_tab))
        {
            _requestedRefreshTimes.Add(nextRefreshTime);
            Model.LoadOffers(_tab);
        }
    }

    private void ShowOffers()
    {
        List<(int ShopId, ShopItemList Offer)> offers = GetVisibleOffers();
        m_ShopList.SetRowRenderer<UI_ShopItem>((index, cell) =>
        {
            (int shopId, ShopItemList offer) = offers[index];
            cell.Show(offer, buy: () => StartPurchase(shopId, offer));

            // Extend the last offer's shelf across the empty columns of its row.
            bool isLast = index == offers.Count - 1;
            int shelfColumns = isLast ? OffersPerRow - index % OffersPerRow : 1;
            cell.m_Shelf.Width = cell.Width * shelfColumns;
        });
        m_ShopList.ItemCount = offers.Count;
    }

    /// <summary>Returns the tab's offers, each with the ID of the shop that sells it.</summary>
    private List<(int ShopId, ShopItemList Offer)> GetVisibleOffers()
    {
        int maxVipLevel = PlayerContext.Instance.vipData.m_VIPLevel + VisibleLevelsAhead;
        List<(int ShopId, ShopItemList Offer)> offers = [];
        foreach (ShopGroupList shop in Model.GetGroups(_tab))
        {
            foreach (ShopItemList offer in shop.ShopItemList)
            {
                bool isHidden = _tab == EMShopTagType.VIP && offer.vipLevel > maxVipLevel;
                if (!isHidden) offers.Add((shop.shopId, offer));
            }
        }
        return offers;
    }

    private void ShowRestockButton()
    {
        IntInt? price = Model.GetRestockPrice(_tab);
        m_Reset.Visible = _tab != EMShopTagType.VIP && price != null;
        m_Reset.Clicked.Set(() => Model.ConfirmRestock(_tab));
        m_Price.Text = $"{price?.m_Value}";
        m_CostIcon.Url = PathUtil.GetIconURLById(price?.m_Key ?? 0);
    }

    /// <summary>Opens the pop-up for buying an offer, or tells the player which currency they lack.</summary>
    private void StartPurchase(int shopId, ShopItemList offer)
    {
        PlayerContext player = PlayerContext.Instance;
        if (player.GetCurrencyNumById(offer.PayId) < offer.PayNum)
            player.ShowMissingCurrency(offer.PayId, offer.PayNum);
        else
            UIManager.Instance.Open(ComDef.ShopBuyItemUI, push: false, ("tab", _tab), ("shop", shopId), ("offer", offer));
    }
}

/// <summary>An offer in the shop, with its price and a button to buy it.</summary>
public partial class UI_ShopItem
{
    /// <summary>Value of <see cref="ShopItemList.off"/> for offers without a discount.</summary>
    private const int FullPrice = 10000;

    /// <summary>Special values for the number of purchases left.</summary>
    private const int SoldOut = 0, NoLimit = -1;

    private const string UnaffordableColor = "F4180C", AffordableColor = "FFFFFF";

    public void Show(ShopItemList offer, Action buy)
    {
        RESULT lockReason = ShopModel.GetLockReason(offer);
        bool isSoldOut = offer.maxBuyNum == SoldOut;
        bool isAvailable = lockReason == RESULT.RESULT_SUCCESS && !isSoldOut;

        ShowItem(offer);
        ShowPrice(offer, isAvailable);
        m_Limit.Visible = isAvailable && offer.maxBuyNum != NoLimit;
        m_Limit.Text = Localize(Texts.OffersLeft, offer.maxBuyNum);

        m_LockGroup.Visible = !isAvailable;
        if (isAvailable)
            m_LockTips.Text = "";
        else if (isSoldOut)
            m_LockTips.Text = Texts.SoldOut;
        else
            m_LockTips.Text = Localize(Texts.Needs, DescribeRequirement(offer, lockReason));
        m_Btn_Shop.Clicked.Set(isAvailable ? buy : ExplainLock);

        void ExplainLock()
        {
            TipsUtil.OpenTips(m_LockTips.Text);
            if (lockReason == RESULT.VIP_FAIL_LEVEL_NO_ENOUGH) VelkUtil.Goto(VipProgress.PointShopJump);
        }
    }

    private void ShowItem(ShopItemList offer)
    {
        ItemListConfig? item = ConfigDataMgr.Instance.GetItemListConfig(offer.itemId);
        m_ItemName.Text = item == null ? "" : ItemTexts.GetName(item);
        m_ItemCell.Refresh(offer.itemId, offer.itemNum, showCount: true, showName: false);

        // An offer contains the reduced price in hundredths of a percent of the full price: 8000 means 80%.
        int reducedPrice = offer.off;
        double discountPercentage = 100 - Math.Round(reducedPrice / 100.0);
        m_DiscountGroup.Visible = reducedPrice < FullPrice;
        m_DiscountInfo.Text = $"−{discountPercentage}%";
    }

    private void ShowPrice(ShopItemList offer, bool isAvailable)
    {
        bool isAffordable = PlayerContext.Instance.GetCurrencyNumById(offer.PayId) >= offer.PayNum;
        string color = isAffordable ? AffordableColor : UnaffordableColor;
        m_Btn_Shop.Title = $"[color=#{color}]{CityUtil.GetFixedResourcesNum(offer.PayNum)}[/color]";
        m_Btn_Shop.Icon = PathUtil.GetIconURLById(offer.PayId);

        // Offers for diamonds don't look locked, even if the player has too few.
        bool isForDiamonds = offer.PayId == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
        bool looksEnabled = isAvailable && (isAffordable || isForDiamonds);
        m_Btn_Shop.m_LockBG.Visible = !looksEnabled;
        m_Btn_Shop.m_CommonBG.Visible = looksEnabled;
    }

    private static string DescribeRequirement(ShopItemList offer, RESULT lockReason)
    {
        switch (lockReason)
        {
            case RESULT.VIP_FAIL_LEVEL_NO_ENOUGH:
                return $"VIP {offer.vipLevel}";
            case RESULT.SHOP_FAIL_BUYITEM_PVPLEVEL:
                return VelkUtil.GetGradeName(offer.pvpLevel);
            default:
                IntInt building = CityUtil.GetFirstIntInt(offer.building);
                return $"{ConfigDataMgr.Instance.GetBuildingNameByID(building.m_Key)} Lv.{building.m_Value}";
        }
    }
}
