using Common;
using Shop;

namespace Shop
{
    /// <summary>Pop-up for choosing how many of an offer to buy.</summary>
    public partial class UI_ShopBuyItemPanel : IClosablePanel
    {
        private const int Most = 99, NoLimit = -1;
        private const string Short = "E84955", Enough = "FFFFFF";

        private ShopItemList _offer = new();
        private int _count, _total;
        private Action _close = () => { };

        /// <summary>Called with the number of purchases after the player has confirmed the price.</summary>
        public Action<int> Bought { get; set; } = _ => { };

        private long Price => (long)_offer.PayNum * _count;
        private int Owned => PlayerContext.Instance.GetCurrencyNumById(_offer.PayId);

        public void Init(Action close)
        {
            _close = close;
            m_buttonClose.Clicked.Set(close);
        }

        protected override void OnBuilt()
        {
            m_Add.SetRepeatingAction(() => Choose(_count + 1));
            m_Minus.SetRepeatingAction(() => Choose(_count - 1));
            m_SliderNum.Changed.Set(() => Choose((int)Math.Ceiling(m_SliderNum.Value * _total)));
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
            int affordable = _offer.PayNum == 0 ? Most : Owned / _offer.PayNum;
            _total = Math.Min(Most, _offer.maxBuyNum == NoLimit ? affordable : _offer.maxBuyNum);
            Choose(_count);
        }

        private void Choose(int count)
        {
            _count = Math.Clamp(count, 0, _total);
            m_CurrNum.Text = $"{_count}/{_total}";
            m_itemNum.Text = Localize(Texts.Amount, _offer.itemNum * _count);
            m_SliderNum.Value = _total == 0 ? 0 : (double)_count / _total;
            bool isShort = Owned < Price;
            if (isShort || _total == 0) m_BtnUse.SetLockReason(TellLack);
            else m_BtnUse.SetLockReason(_count > 0 ? null : Texts.ChooseFirst);
            m_BtnUse.m_Lock.Visible = !m_BtnUse.Enabled;
            m_Price.Text = $"[color=#{(isShort ? Short : Enough)}]{Price}[/color]";
        }

        private void TellLack() => PlayerContext.Instance.ShowMissingCurrency(_offer.PayId, Math.Max(Price, _offer.PayNum));

        private void Buy()
        {
            int count = _count;
            string question = Localize(Texts.BuyThisFor, Price, ConfigDataMgr.Instance.GetItemIconByID(_offer.PayId));
            PopUpUtil.Confirm(question, () =>
            {
                _close();
                Bought(count);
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
            panel.Bought = count => PlayerContext.Instance.shopModel.Buy(tab, shop, offer, count);
            panel.Open(offer);
        }

        public override void Refresh() => panel.Refresh();
    }
}
