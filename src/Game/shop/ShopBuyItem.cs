using Common;
using Shop;

namespace Shop
{
    /// <summary>The pop-up in which players select how many times to buy an offer in the shop.</summary>
    public partial class UI_ShopBuyItemPanel : IClosablePanel
    {
        private const int PurchaseLimit = 99;

        /// <summary>Value of <see cref="ShopItemList.maxBuyNum"/> for unlimited offers.</summary>
        private const int NoLimit = -1;

        private const string UnaffordableColor = "E84955", AffordableColor = "FFFFFF";

        private ShopItemList _offer = new();
        private int _count, _maxCount;
        private Action _close = () => { };

        /// <summary>Called with the number of purchases after the player has confirmed the price.</summary>
        public Action<int> OnConfirmed { get; set; } = _ => { };

        private long TotalPrice => (long)_offer.PayNum * _count;
        private int Balance => PlayerContext.Instance.GetCurrencyNumById(_offer.PayId);

        public void Init(Action close)
        {
            _close = close;
            m_buttonClose.Clicked.Set(close);
        }

        protected override void OnBuilt()
        {
            m_Add.SetRepeatingAction(() => SetCount(_count + 1));
            m_Minus.SetRepeatingAction(() => SetCount(_count - 1));
            m_SliderNum.Changed.Set(() => SetCount((int)Math.Ceiling(m_SliderNum.Value * _maxCount)));
            m_BtnUse.Clicked.Set(ConfirmPurchase);
        }

        /// <summary>Shows an offer from the shop, with a single purchase selected at first.</summary>
        public void Open(ShopItemList offer)
        {
            _offer = offer;
            _count = 1;

            ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(offer.itemId);
            m_Title.Text = Texts.Buy;
            m_Name.Text = config == null ? "" : ItemTexts.GetName(config);
            m_Desc.Text = config?.Describe ?? "";
            m_ItemCell.Refresh(offer.itemId, offer.itemNum, showCount: true, showName: false);
            m_StarList.ShowStars(config?.Star ?? 0);
            m_CostIcon.Url = PathUtil.GetIconURLById(offer.PayId);
            Refresh();
        }

        /// <summary>
        /// Updates the maximum number of purchases: the remaining stock or, if the offer is unlimited, as many as the player can
        /// afford.
        /// </summary>
        public void Refresh()
        {
            int availableCount;
            if (_offer.maxBuyNum != NoLimit)
                availableCount = _offer.maxBuyNum;
            else if (_offer.PayNum == 0)
                availableCount = PurchaseLimit;
            else
                availableCount = Balance / _offer.PayNum;

            _maxCount = Math.Min(availableCount, PurchaseLimit);
            // Reduce the selected number if it's higher than the new maximum.
            SetCount(_count);
        }

        private void SetCount(int count)
        {
            _count = Math.Clamp(count, 0, _maxCount);
            m_CurrNum.Text = $"{_count}/{_maxCount}";
            m_itemNum.Text = Localize(Texts.Amount, _offer.itemNum * _count);
            m_SliderNum.Value = _maxCount == 0 ? 0 : (double)_count / _maxCount;

            bool isAffordable = Balance >= TotalPrice;
            string priceColor = isAffordable ? AffordableColor : UnaffordableColor;
            m_Price.Text = $"[color=#{priceColor}]{TotalPrice}[/color]";
            UpdateBuyButton(isAffordable);
        }

        /// <summary>Locks the button while the player can't pay or hasn't selected any purchases.</summary>
        private void UpdateBuyButton(bool isAffordable)
        {
            if (!isAffordable || _maxCount == 0)
                m_BtnUse.SetLockReason(ShowMissingCurrency);
            else if (_count == 0)
                m_BtnUse.SetLockReason(Texts.ChooseFirst);
            else
                m_BtnUse.SetLockReason(null);
            m_BtnUse.m_Lock.Visible = !m_BtnUse.Enabled;
        }

        private void ShowMissingCurrency()
        {
            long neededAmount = Math.Max(TotalPrice, _offer.PayNum);
            PlayerContext.Instance.ShowMissingCurrency(_offer.PayId, neededAmount);
        }

        private void ConfirmPurchase()
        {
            // The player confirms the price for this count, even if the selected count changes in the meantime.
            int count = _count;
            string? currencyIcon = ConfigDataMgr.Instance.GetItemIconByID(_offer.PayId);
            string question = Localize(Texts.BuyThisFor, TotalPrice, currencyIcon);
            PopUpUtil.Confirm(question, onConfirm: () =>
            {
                _close();
                OnConfirmed(count);
            });
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.ShopBuyItemUI)]
    public sealed class ShopBuyItemUITask(string name) : PanelTask<UI_ShopBuyItemPanel>(name)
    {
        protected override void StartUpdateView()
        {
            var offer = GetClassParam<ShopItemList>("offer");
            if (offer == null) return;

            var tab = GetStructParam<EMShopTagType>("tab");
            int shopId = GetStructParam<int>("shop");
            panel.OnConfirmed = count => PlayerContext.Instance.shopModel.Buy(tab, shopId, offer, count);
            panel.Open(offer);
        }

        public override void Refresh() => panel.Refresh();
    }
}
