using Common;
using GiftNotice;

namespace GiftNotice
{
    /// <summary>The controls that all three layouts for limited-time offers have in common.</summary>
    internal interface IGiftPack
    {
        Text m_Name { get; }
        Text m_ResetColdDown { get; }
        List m_List { get; }
        Image m_Off20 { get; }
        Image m_Off30 { get; }
        Image m_Off50 { get; }
        Image m_Price256 { get; }
        Button m_Money { get; }
    }

    public partial class UI_Gift1 : IGiftPack;

    public partial class UI_Gift2 : IGiftPack;

    public partial class UI_Gift3 : IGiftPack;

    public partial class UI_ItemGift
    {
        public void Show(Item item)
        {
            ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(item.configId);
            m_ShopListItem.m_ItemCell.Refresh(0, item, showCount: false, showName: false);
            m_ShopListItem.m_Num.Text = $"{item.count}";
            m_ShopListItem.m_Name.Text = config == null ? "" : ItemTexts.GetName(config);
        }
    }

    internal static class GiftPack
    {
        private const string DiamondCurrency = "1";

        /// <summary>Returns the URL of the layout for an offer's banner.</summary>
        public static string GetLayoutUrl(GiftNoticeData offer) => offer.config.Banner switch
        {
            "Gift1Bg" => UI_Gift1.URL,
            "Gift2Bg" => UI_Gift2.URL,
            _ => UI_Gift3.URL,
        };

        public static void Show(this IGiftPack pack, GiftNoticeData offer)
        {
            // The other two layouts have a fixed title.
            if (pack is UI_Gift2) pack.m_Name.Text = offer.config.Name;
            pack.m_List.SetRowRenderer<UI_ItemGift>((index, cell) => cell.Show(offer.itemList[index]));
            pack.m_List.ItemCount = offer.itemList.Count;
            pack.ShowDiscount(reducedPrice: offer.config.Discount);
            pack.ShowPrice(offer.config.Price);
            pack.ShowTimeLeft(offer);
        }

        /// <summary>Shows the price tag for a discount of 20%, 30% or 50%.</summary>
        /// <param name="reducedPrice">The price in hundredths of a percent of the full price: 8000 means 80%.</param>
        private static void ShowDiscount(this IGiftPack pack, int reducedPrice)
        {
            const int onePercent = 100;
            pack.m_Off20.Visible = reducedPrice == 80 * onePercent;
            pack.m_Off30.Visible = reducedPrice == 70 * onePercent;
            pack.m_Off50.Visible = reducedPrice == 50 * onePercent;
        }

        /// <summary>Shows the price on the button if the offer costs diamonds. Otherwise, the button only says "Buy".</summary>
        private static void ShowPrice(this IGiftPack pack, string price)
        {
            string[] currencyAndAmount = price.Split(';');
            bool isForDiamonds = currencyAndAmount[0] == DiamondCurrency;
            pack.m_Price256.Visible = isForDiamonds;
            pack.m_Money.Title = isForDiamonds ? currencyAndAmount[^1] : Texts.Buy;
            // Players can't buy these offers in this version.
            pack.m_Money.Clicked.Set(() => TipsUtil.OpenTips(Texts.ShopNoMoney));
        }

        public static void ShowTimeLeft(this IGiftPack pack, GiftNoticeData offer)
        {
            string label = Localize(Texts.EndsIn);
            pack.m_ResetColdDown.Text = $"[color=#9bb8c9]{label}:[/color] {Duration.Full(offer.time)}";
        }
    }

    /// <summary>Lists the current limited-time offers.</summary>
    public partial class UI_GiftNoticePanel : IClosablePanel
    {
        private List<GiftNoticeData> _offers = [];
        private Action _close = () => { };

        public void Init(Action close)
        {
            _close = close;
            m_Back.Clicked.Set(close);
        }

        public void Refresh()
        {
            _offers = PlayerContext.Instance.giftNoticeModel.useDataList;
            m_Title.Text = Texts.SpecialOffer;
            m_List.ItemProvider = index => GiftPack.GetLayoutUrl(_offers[index]);
            m_List.ItemRenderer = (index, pack) => ((IGiftPack)pack).Show(_offers[index]);
            m_List.ItemCount = _offers.Count;
        }

        /// <summary>Updates the countdowns and removes expired offers. Closes the screen if none are left.</summary>
        public void Tick()
        {
            if (_offers.Count == 0)
            {
                _close();
            }
            else if (_offers.Exists(offer => offer.time == 0))
            {
                Refresh();
            }
            else
            {
                for (int i = 0; i < _offers.Count; i++)
                    ((IGiftPack)m_List.Item(i)!).ShowTimeLeft(_offers[i]);
            }
        }
    }

    /// <summary>Pop-up that announces a limited-time offer.</summary>
    public partial class UI_GiftNoticeTips : IClosablePanel
    {
        private GiftNoticeData? _offer;
        private Action _close = () => { };

        private (IGiftPack Pack, string Layout)[] Packs =>
            [(m_Gift1, UI_Gift1.URL), (m_Gift2, UI_Gift2.URL), (m_Gift3, UI_Gift3.URL)];

        public void Init(Action close)
        {
            _close = close;
            m_BtnClose.Clicked.Set(close);
        }

        /// <summary>Shows the first current offer. The pop-up closes when this offer expires, even if there are others.</summary>
        public void Open()
        {
            _offer = PlayerContext.Instance.giftNoticeModel.GetShowNotice();
            Refresh();
        }

        public void Refresh()
        {
            foreach ((IGiftPack pack, string layout) in Packs)
            {
                bool matchesOffer = _offer != null && layout == GiftPack.GetLayoutUrl(_offer);
                ((Node)pack).Visible = matchesOffer;
                if (matchesOffer) pack.Show(_offer!);
            }
        }

        /// <summary>Updates the countdown, or closes the pop-up when the offer expires.</summary>
        public void Tick()
        {
            if (_offer == null || _offer.time == 0)
            {
                _close();
                return;
            }

            // Only one of these layouts is visible, depending on the offer.
            foreach ((IGiftPack pack, _) in Packs)
                pack.ShowTimeLeft(_offer);
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.GiftNoticeUITask, ResourceBar = ResourceLabShowType.City)]
    public sealed class GiftNoticeUITask(string name) : PanelTask<UI_GiftNoticePanel>(name)
    {
        protected override void OnOpened() => App.Current.Every(seconds: 1, panel.Tick, Scope);

        public override void Refresh() => panel.Refresh();
    }

    [Screen(ComDef.GiftNoticeTipsUITask, Order = 2)]
    public sealed class GiftNoticeTipsUITask(string name) : PanelTask<UI_GiftNoticeTips>(name)
    {
        protected override void OnOpened() => App.Current.Every(seconds: 1, panel.Tick, Scope);

        protected override void StartUpdateView() => panel.Open();

        public override void Refresh() => panel.Refresh();
    }
}
