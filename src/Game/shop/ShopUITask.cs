using BackPack;
using Common;
using Shop;

namespace Shop
{
    /// <summary>The shop. Its tabs sell items, except for the last one, which shows how to get diamonds.</summary>
    public partial class UI_ShopPanel : IClosablePanel
    {
        private const int BannerGroup = 3;
        private const double SecondsPerBanner = 5;

        private static readonly EMShopTagType[] tabs =
            [EMShopTagType.General, EMShopTagType.Arena, EMShopTagType.Alliance, EMShopTagType.VIP, EMShopTagType.Diamond];

        private readonly HashSet<EMShopTagType> _loadedTabs = [];
        private EMShopTagType _tab = EMShopTagType.General;
        private Pager? _banners;

        /// <summary>Called with the current tab whenever a tab is shown.</summary>
        public Action<EMShopTagType> OnTabShown { get; set; } = _ => { };

        private static ShopModel Model => PlayerContext.Instance.shopModel;

        private Button[] Buttons => [m_GeneralBtn, m_ArenaBtn, m_AllianceBtn, m_VIPBtn, m_Gems];
        private Component[] Pages => [m_GeneralPanel, m_ArenaPanel, m_AlliancePanel, m_VIPPanel, m_DiamondPanel];

        public void Init(Action close) => m_Back.Clicked.Set(close);

        protected override void OnBuilt()
        {
            for (int i = 0; i < tabs.Length; i++)
            {
                EMShopTagType tab = tabs[i];
                // Load the offers as soon as the player touches the tab. Otherwise, the shelves would be empty for a moment.
                Buttons[i].TouchBegan.Add(() => LoadOffers(tab));
                Buttons[i].Clicked.Set(() => ShowTab(tab));
            }
            m_BtnGetVIPPoint.Clicked.Set(() => UIManager.Instance.Open(ComDef.VipUI, push: false, ("ExpShopOutside", 1)));
            m_Sale.m_Text2.Text = Texts.SpecialPrice;
            ShowBanners();
        }

        /// <summary>Starts a new visit to the shop: turns the banners, and makes each tab load its offers again.</summary>
        public void Open(Scope scope)
        {
            _loadedTabs.Clear();
            _banners!.TurnAutomatically(SecondsPerBanner, scope);
        }

        /// <summary>Shows a tab and loads its offers.</summary>
        /// <param name="tab">
        /// The tab to show. For <see cref="EMShopTagType.None"/> and unknown values, shows the tab that was open last.
        /// </param>
        public void ShowTab(EMShopTagType tab)
        {
            if (tabs.Contains(tab)) _tab = tab;
            Refresh();
            OnTabShown(_tab);
            LoadOffers(_tab);
        }

        /// <summary>Loads the offers of a tab: VIP offers every time, others only once during a visit.</summary>
        private void LoadOffers(EMShopTagType tab)
        {
            // If loading fails or no offers have arrived, try again the next time the tab is shown.
            bool isFirstTime = _loadedTabs.Add(tab);
            bool isEmpty = tab != EMShopTagType.Diamond && Model.GetGroups(tab).Count == 0;
            if (isFirstTime || isEmpty || tab == EMShopTagType.VIP)
                Model.LoadOffers(tab, onFailure: () => _loadedTabs.Remove(tab));
        }

        public void Refresh()
        {
            int shownIndex = Array.IndexOf(tabs, _tab);
            for (int i = 0; i < tabs.Length; i++)
            {
                bool isShown = i == shownIndex;
                Pages[i].Visible = isShown;
                Buttons[i].Selected = isShown;
            }

            if (_tab == EMShopTagType.Diamond)
                m_DiamondPanel.Show(Model.DiamondPacks);
            else
                ((UI_ShopListItem)Pages[shownIndex]).Show(_tab);

            bool isVipTab = _tab == EMShopTagType.VIP;
            m_VIPGroup.Visible = isVipTab;
            if (isVipTab) ShowVipLevel();
        }

        private void ShowVipLevel()
        {
            VipProgress.ShowLevel(m_JiangBei, m_Level, m_VIPPointProgress, m_VIPPointProgress.m_CurrPoint);
            FXManager.ShowEffectAtPackage("fx_UI_VIP_anniu", m_graphBtn);
        }

        /// <summary>Updates the countdown to new offers.</summary>
        public void Tick()
        {
            Component page = Pages[Array.IndexOf(tabs, _tab)];
            if (page is UI_ShopListItem shelves) shelves.Tick();
        }

        private void ShowBanners()
        {
            BannerManageListConfig[] banners =
                ConfigDataMgr.Instance.BannerManageListConfigs.Value?[BannerGroup]?.Values.ToArray() ?? [];
            List dots = m_LoopActiveLabList;
            dots.ItemCount = banners.Length;
            m_LoopActiveList.SetRowRenderer<UI_Btn_Active>((index, row) =>
            {
                BannerManageListConfig banner = banners[index];
                row.m_Banner.Url = "ui://BackPack/" + banner.Banner;
                row.Clicked.Set(() => VelkUtil.Goto(banner.ClickFeedback));
            });
            m_LoopActiveList.ItemCount = banners.Length;
            dots.SelectedIndex = 0;
            _banners = new Pager(m_LoopActiveList) { OnPageChanged = (_, page) => dots.SelectedIndex = page };
        }
    }

    /// <summary>
    /// Lists the diamond packs that the server sells for real money. If there are none, shows where players can earn diamonds.
    /// </summary>
    public partial class UI_GemsShop
    {
        /// <summary>The tab of the missions screen that contains story missions.</summary>
        private const int StoryMissionsTab = 3;

        protected override void OnBuilt()
        {
            m_Missions.Clicked.Set(() => VelkUtil.Goto(JumpType.Missions));
            m_Story.Clicked.Set(() => VelkUtil.Goto(JumpType.Missions, StoryMissionsTab));
            m_Campaign.Clicked.Set(() => VelkUtil.Goto(JumpType.Campaign));
            m_Arena.Clicked.Set(() => VelkUtil.Goto(JumpType.Arena));
        }

        public void Show(IReadOnlyList<DiamondShopItemList> packs)
        {
            m_state.SelectedPage = packs.Count == 0 ? "empty" : "packs";
            m_ItemList.SetRowRenderer<UI_GemsItem>((index, row) => row.Show(packs[index]));
            m_ItemList.ItemCount = packs.Count;
        }
    }

    public partial class UI_GemsItem
    {
        /// <summary>The platform number of packs that are the same on all platforms.</summary>
        private const int AnyPlatform = 0;

        /// <summary>
        /// Texts and backgrounds of the labels, such as "Popular". The first entry is for packs without a label.
        /// </summary>
        private static readonly (string Text, string Background)[] labels =
            [("", ""), (Texts.TheMost, "badge-purple"), (Texts.Popular, "badge-red"), (Texts.New, "badge-green")];

        public void Show(DiamondShopItemList pack)
        {
            // Players can't buy diamonds in this version.
            m_BtnBuy.Clicked.Set(() => TipsUtil.OpenTips(Texts.ShopNoMoney));
            BuiltInPayConfig? config =
                ConfigDataMgr.Instance.GetBuiltinPayConfigByPlatformTypeID(AnyPlatform, (int)pack.payType, pack.payId);
            if (config == null) return;

            m_GemsTitle.Text = config.PayName;
            m_BtnBuy.Title = $"{config.Sym} {pack.payPrice}";
            m_GemsIcon.Url = "ui://Shop/" + config.Icon;
            m_Sale.Visible = false;

            int label = Math.Clamp(config.PayMark, 0, labels.Length - 1);
            m_LabelGroup.Visible = config.PayMark != 0;
            m_LabelTitle.Text = labels[label].Text;
            m_LabelBG.Url = labels[label].Background;

            FXManager.ShowEffectAtPackage("fx_UI_Shop02", m_EffBG);
            FXManager.ShowEffectAtPackage("fx_UI_Shop01", m_BlingBG);
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.ShopUI, ResourceBar = ResourceLabShowType.Shop)]
    public sealed class ShopUITask(string name) : PanelTask<UI_ShopPanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.OnTabShown = UpdateResourceBar;
            base.OnGameObjectCreate();
        }

        protected override void OnOpened()
        {
            EventManager.AddListenerT(ComDef.EMVIPEventType.OnVIPLevelChanged, ReloadVipOffers, Scope);
            App.Current.Every(seconds: 1, panel.Tick, Scope);
            panel.Open(Scope);
        }

        /// <summary>Loads the VIP offers again, because a new level unlocks some.</summary>
        private static void ReloadVipOffers() => PlayerContext.Instance.shopModel.LoadOffers(EMShopTagType.VIP);

        /// <summary>Shows the tab's currencies in the resource bar.</summary>
        private void UpdateResourceBar(EMShopTagType tab)
        {
            m_ResourceShow = tab == EMShopTagType.General ? ResourceLabShowType.City : ResourceLabShowType.Shop;
            UIManager.Instance.RefreshResourceLabShow(m_ResourceShow);
        }

        protected override void StartUpdateView()
        {
            if (IsReturning)
            {
                // Show the same tab as before.
                panel.ShowTab(EMShopTagType.None);
                return;
            }

            var tab = (EMShopTagType)GetStructParam("Tag", (int)EMShopTagType.None);
            // Open the general tab instead of the diamond tab, so that players who need diamonds see the regular offers first.
            if (tab == EMShopTagType.Diamond) tab = EMShopTagType.General;
            panel.ShowTab(tab);
        }

        public override void Refresh() => panel.Refresh();
    }
}
