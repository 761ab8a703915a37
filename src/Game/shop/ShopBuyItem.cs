using Common;
using Shop;

namespace Shop
{
    /// <summary>Pop-up for choosing how many of an offer to buy.</summary>
    public partial class UI_ShopBuyItemPanel : IClosablePanel
    {
        private const int PurchaseLimit = 99, NoLimit = -1;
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
            m_BtnUse.Clicked.Set(Buy);
        }

        /// <summary>Shows an offer, with a single purchase selected.</summary>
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

        /// <summary>Updates the maximum, which depends on what the player can afford.</summary>
        public void Refresh()
        {
            int affordable = _offer.PayNum == 0 ? PurchaseLimit : Balance / _offer.PayNum;
            _maxCount = Math.Min(PurchaseLimit, _offer.maxBuyNum == NoLimit ? affordable : _offer.maxBuyNum);
            SetCount(_count);
        }

        private void SetCount(int count)
        {
            _count = Math.Clamp(count, 0, _maxCount);
            m_CurrNum.Text = $"{_count}/{_maxCount}";
            m_itemNum.Text = Localize(Texts.Amount, _offer.itemNum * _count);
            m_SliderNum.Value = _maxCount == 0 ? 0 : (double)_count / _maxCount;
            bool isShort = Balance < TotalPrice;
            if (isShort || _maxCount == 0) m_BtnUse.SetLockReason(ShowMissingCurrency);
            else m_BtnUse.SetLockReason(_count > 0 ? null : Texts.ChooseFirst);
            m_BtnUse.m_Lock.Visible = !m_BtnUse.Enabled;
            m_Price.Text = $"[color=#{(isShort ? UnaffordableColor : AffordableColor)}]{TotalPrice}[/color]";
        }

        private void ShowMissingCurrency() => PlayerContext.Instance.ShowMissingCurrency(_offer.PayId, Math.Max(TotalPrice, _offer.PayNum));

        private void Buy()
        {
            int count = _count;
            string question = Localize(Texts.BuyThisFor, TotalPrice, ConfigDataMgr.Instance.GetItemIconByID(_offer.PayId));
            PopUpUtil.Confirm(question, () =>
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
            if (GetClassParam<ShopItemList>("offer") is not { } offer) return;
            var tab = GetStructParam<EMShopTagType>("tab");
            int shop = GetStructParam<int>("shop");
            panel.OnConfirmed = count => PlayerContext.Instance.shopModel.Buy(tab, shop, offer, count);
            panel.Open(offer);
        }

        public override void Refresh() => panel.Refresh();
    }
}
