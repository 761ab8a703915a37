using Common;
using VIP;

namespace VIP
{
    /// <summary>
    /// The pop-ups about VIP levels. Several can be open at once, because using an item in one may raise the level.
    /// </summary>
    public partial class UI_VIPPopUps
    {
        /// <summary>Called when the last pop-up has been closed.</summary>
        public Action OnAllClosed { get; set; } = () => { };

        protected override void OnBuilt()
        {
            m_Shop.m_buttonClose.Clicked.Set(() => Hide(m_Shop));
            m_Choose.m_buttonClose.Clicked.Set(() => Hide(m_Choose));
            m_Choose.OnUsed = () => Hide(m_Choose);
            m_Chest.m_buttonClose.Clicked.Set(() => Hide(m_Chest));
            m_Chest.m_Confirm.Clicked.Set(() => Hide(m_Chest));
            m_LevelUp.m_buttonClose.Clicked.Set(() => Hide(m_LevelUp));
            m_LevelUp.m_BtnCurrInfo.Clicked.Set(() =>
            {
                HideAll();
                OnAllClosed();
                UIManager.Instance.Open(ComDef.VipMainUI, push: true, ("Reached", PlayerContext.Instance.vipData.m_VIPLevel));
            });
            m_Points.m_buttonClose.Clicked.Set(() =>
            {
                // Show the level-up if the daily points caused one.
                VIPDataMgr vip = PlayerContext.Instance.vipData;
                if (vip.m_CurrLoginLevelUp) ShowLevelUp(new(vip.m_VIPLevel - 1, vip.m_VIPLevel));
                Hide(m_Points);
            });
            m_Shop.OnItemSelected = item =>
            {
                m_Choose.Open(item);
                m_Choose.Visible = true;
            };
            m_Shop.OnLeave = () =>
            {
                HideAll();
                OnAllClosed();
            };
        }

        public void ShowLevelUp(IntInt levels)
        {
            m_LevelUp.Refresh(levels.m_Key, levels.m_Value);
            m_LevelUp.Visible = true;
        }

        public void HideAll()
        {
            foreach (Node popUp in Children) popUp.Visible = false;
        }

        private void Hide(Node popUp)
        {
            popUp.Visible = false;
            if (!Children.Any(other => other.Visible)) OnAllClosed();
        }
    }

    /// <summary>Shows the VIP points for today's login.</summary>
    public partial class UI_VIPGetPoint
    {
        protected override void OnBuilt()
        {
            m_getPoint.SetHook("today", () => FXManager.ShowEffectAtPackage("FX_UI_VIP_01", m_TodayPointEff));
            m_getPoint.SetHook("days", () => FXManager.ShowEffectAtPackage("FX_UI_VIP_01", m_LoginDaysEff));
            m_getPoint.SetHook("tomorrow", () => FXManager.ShowEffectAtPackage("FX_UI_VIP_01", m_TomorrowPointEff));
        }

        public void Refresh(int days)
        {
            VIPDataMgr vip = PlayerContext.Instance.vipData;
            m_Title.Text = Texts.LoginPoints;
            m_Tips.Text = Texts.LoginPointsHelp;
            m_Level.Text = $"{vip.m_VIPLevel}";
            m_JiangBei.m_LevelBG.Icon = VipProgress.GetCrown(vip.m_VIPLevel);
            m_PointGet.Text = Localize(
                Texts.VipPointsToday, $"[color=#5B9F44]{ConfigDataMgr.Instance.GetVIPExpByDays(days)}[/color]");
            VipProgress.ShowDays(m_LoginDays, m_TomorrowPoint);
            FXManager.ShowEffectAtPackage("fx_UI_VIPlvlup", m_graph, scale: 2);
            FXManager.ShowEffectAtPackage("fx_UI_VIP_liuguang", m_JiangBei.m_EffectBG);
        }
    }

    public partial class UI_VIPLevelUpPanel
    {
        protected override void OnBuilt() =>
            m_levelUp.SetHook("afterDown", () => FXManager.ShowEffectAtPackage("FX_UI_VIP_01", m_afterEff));

        public void Refresh(int oldLevel, int newLevel)
        {
            m_Level.Text = $"{newLevel}";
            m_BeforeLevel.Text = $"VIP {oldLevel}";
            m_AfterLevel.Text = $"VIP {newLevel}";
            m_JiangBei.m_LevelBG.Icon = VipProgress.GetCrown(newLevel);
            FXManager.ShowEffectAtPackage("fx_UI_VIPlvlup", m_graph, scale: 2.5f);
            FXManager.ShowEffectAtPackage("fx_UI_VIP_liuguang", m_JiangBei.m_EffectBG);
        }
    }

    /// <summary>Lists the contents of a VIP chest, or of another feature's reward.</summary>
    public partial class UI_VIPChestInfo
    {
        /// <param name="bestItemId">ID of the item to highlight; 0 for none.</param>
        public void Refresh(string title, IReadOnlyList<IntInt> items, int bestItemId, bool isClaimed)
        {
            m_Title.Text = title;
            m_ChestInfo.m_ChestInfoList.SetRowRenderer<UI_ChestInfoItem>((index, line) =>
                line.Show(items[index], items[index].m_Key == bestItemId));
            m_ChestInfo.m_ChestInfoList.ItemCount = items.Count;
            m_ChestInfo.m_ChestInfoList.ScrollToTop();
            m_Received.Visible = isClaimed;
            m_Confirm.Visible = !isClaimed;
            if (isClaimed) m_t0.Play();
        }
    }

    public partial class UI_ChestInfoItem
    {
        public void Show(IntInt item, bool isBest)
        {
            ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(item.m_Key);
            m_ItemName.Text = config?.Name ?? "";
            m_ItemShuoming.Text = config?.Describe ?? "";
            m_itemcell.Refresh(item.m_Key, item.m_Value, showCount: true, showName: false);
            m_itemcell.Touchable = false;
            if (isBest) FXManager.ShowEffectAtPackage("fx_UI_saoguang01", m_graph, 0.8f);
            else FXManager.HideEffectAtPackage(m_graph);
        }
    }
}

namespace VelkGame
{
    /// <summary>Opens the pop-up that the parameters ask for.</summary>
    [Screen(ComDef.VipUI, Order = 2)]
    public sealed class VIPUITask(string name) : PanelTask<UI_VIPPopUps>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.OnAllClosed = Close;
            base.OnGameObjectCreate();
        }

        protected override void OnOpened()
        {
            if (Intent is UIIntentCustom) panel.HideAll();
        }

        public override void Refresh()
        {
            if (panel.m_Shop.Visible) panel.m_Shop.Refresh();
            if (panel.m_Choose.Visible) panel.m_Choose.Refresh();
        }

        protected override void StartUpdateView()
        {
            if (GetClassParam<IntInt>("LevelUp") is { } levels) panel.ShowLevelUp(levels);
            if (GetStructParam<int>("Login") is > 0 and var days) Show(panel.m_Points, () => panel.m_Points.Refresh(days));
            if (GetStructParam<int>("ChestInfo") is > 0 and var chest)
            {
                ConfigDataMgr config = ConfigDataMgr.Instance;
                ShowChest(
                    config.GetItemListConfig(chest)?.Name ?? "",
                    [.. config.GetChestOutputByItemID(chest).Values.Select(row => CityUtil.GetFirstIntInt(row.ItemID))],
                    config.GetChestOutputSuggestByItemID(chest));
            }
            if (GetClassParam<IReadOnlyList<IntInt>>("ChestInfoOutside") is { } items)
                ShowChest(GetClassParam<string>("ChestInfoName") ?? "", items, bestItemId: 0);
            if (GetStructParam<int>("ExpShop") + GetStructParam<int>("ExpShopOutside") > 0)
                Show(panel.m_Shop, panel.m_Shop.Refresh);
            if (GetStructParam<int>("Choose") is > 0 and var item) Show(panel.m_Choose, () => panel.m_Choose.Open(item));
        }

        private void ShowChest(string title, IReadOnlyList<IntInt> items, int bestItemId) =>
            Show(panel.m_Chest, () => panel.m_Chest.Refresh(title, items, bestItemId, GetStructParam<bool>("HasGet")));

        private static void Show(Node popUp, Action refresh)
        {
            refresh();
            popUp.Visible = true;
        }
    }
}
