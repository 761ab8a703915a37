/*
 * Shows the VIP pop-ups for level-ups, login points, chest contents, the point shop and item
 * selection on one screen. VIPUITask reads the parameters of the call in StartUpdateView and calls
 * the matching method of UI_VIPPopUps, which fills a pop-up before making it visible. The
 * visibility of the pop-ups is the only record of what is open. Closing goes through Hide or
 * CloseAll, which call OnAllClosed once nothing is visible, and the task has set that callback to
 * its own Close.
 */
using Common;
using VIP;

namespace VIP
{
    /// <summary>
    /// The pop-ups about VIP levels. Several can be open at once. For example, if the player uses an item in one pop-up and
    /// reaches a new level, a second pop-up opens.
    /// </summary>
    public partial class UI_VIPPopUps
    {
        /// <summary>Called when the last pop-up has been closed.</summary>
        public Action OnAllClosed { get; set; } = () => { };

        protected override void OnBuilt()
        {
            m_Shop.m_buttonClose.Clicked.Set(() => Hide(m_Shop));
            // The shop stays visible under the item selection, so closing the selection returns to
            // the shop instead of closing the screen.
            m_Shop.OnItemSelected = OpenItemSelection;
            m_Shop.OnGoToShop = CloseAll;
            m_Choose.m_buttonClose.Clicked.Set(() => Hide(m_Choose));
            // OnUsed runs as soon as the request is sent, not when the reply arrives. If the items
            // lead to a new level, the reply opens this screen again with "LevelUp".
            m_Choose.OnUsed = () => Hide(m_Choose);
            m_Chest.m_buttonClose.Clicked.Set(() => Hide(m_Chest));
            m_Chest.m_Confirm.Clicked.Set(() => Hide(m_Chest));
            m_LevelUp.m_buttonClose.Clicked.Set(() => Hide(m_LevelUp));
            m_LevelUp.m_BtnCurrInfo.Clicked.Set(OpenLevelPage);
            m_Points.m_buttonClose.Clicked.Set(CloseLoginPoints);
        }

        public void ShowLevelUp(int oldLevel, int newLevel)
        {
            m_LevelUp.Refresh(oldLevel, newLevel);
            m_LevelUp.Visible = true;
        }

        public void ShowLoginPoints(int days)
        {
            m_Points.Refresh(days);
            m_Points.Visible = true;
        }

        /// <param name="bestItemId">ID of the item to highlight; 0 for none.</param>
        public void ShowChest(string title, IReadOnlyList<IntInt> items, int bestItemId, bool isClaimed)
        {
            m_Chest.Refresh(title, items, bestItemId, isClaimed);
            m_Chest.Visible = true;
        }

        public void ShowPointShop()
        {
            m_Shop.Refresh();
            m_Shop.Visible = true;
        }

        /// <summary>Lets the player choose how many of an item to use for VIP points.</summary>
        public void OpenItemSelection(int itemId)
        {
            // Open resets the selected number to 0, whereas Refresh keeps it, so each new
            // selection has to start here.
            m_Choose.Open(itemId);
            m_Choose.Visible = true;
        }

        /// <summary>
        /// Doesn't call OnAllClosed, so it can clear the pop-ups while the screen is opening
        /// without closing the screen.
        /// </summary>
        public void HideAll()
        {
            foreach (Node popUp in Children)
                popUp.Visible = false;
        }

        private void CloseAll()
        {
            HideAll();
            OnAllClosed();
        }

        /// <summary>Opens the page of the VIP level that the player has just reached.</summary>
        private void OpenLevelPage()
        {
            CloseAll();
            // "Reached" makes the main VIP screen turn to this level, even if the player had left
            // it on another page.
            UIManager.Instance.Open(ComDef.VipMainUI, push: true, ("Reached", PlayerContext.Instance.vipData.m_VIPLevel));
        }

        private void CloseLoginPoints()
        {
            // The points for today's login may have led to a new level.
            VIPDataMgr vip = PlayerContext.Instance.vipData;
            // This has to come before Hide. Otherwise, no pop-up would be visible for a moment,
            // and Hide would close the whole screen. The old level is derived: at level 4, the
            // pop-up shows VIP 3 and VIP 4.
            if (vip.m_CurrLoginLevelUp) ShowLevelUp(oldLevel: vip.m_VIPLevel - 1, newLevel: vip.m_VIPLevel);
            Hide(m_Points);
        }

        private void Hide(Node popUp)
        {
            popUp.Visible = false;
            // The pop-up is already hidden here and doesn't count itself. With the shop and the
            // item selection open, hiding the selection does nothing more, and hiding the shop
            // then calls OnAllClosed.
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
            // If today's login raised the level, this is already the new level. The level-up
            // pop-up follows when this one is closed.
            m_Level.Text = $"{vip.m_VIPLevel}";
            m_JiangBei.m_LevelBG.Icon = VipProgress.GetCrown(vip.m_VIPLevel);

            // Only looks up the points to display them; nothing is added to the player's total
            // here.
            int points = ConfigDataMgr.Instance.GetVIPExpByDays(days);
            m_PointGet.Text = Localize(Texts.VipPointsToday, $"[color=#5B9F44]{points}[/color]");
            VipProgress.ShowLoginDays(m_LoginDays, m_TomorrowPoint);

            FXManager.ShowEffectAtPackage("fx_UI_VIPlvlup", m_graph, scale: 2);
            FXManager.ShowEffectAtPackage("fx_UI_VIP_liuguang", m_JiangBei.m_EffectBG);
        }
    }

    public partial class UI_VIPLevelUpPanel
    {
        protected override void OnBuilt() =>
            m_levelUp.SetHook("afterDown", () => FXManager.ShowEffectAtPackage("FX_UI_VIP_01", m_afterEff));

        /// <summary>
        /// Takes both levels from the caller because a gain can skip levels: going from 2 to 4
        /// shows VIP 2 and VIP 4, with the crown of level 4.
        /// </summary>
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

    /// <summary>Lists the contents of a VIP chest or of a reward from another feature.</summary>
    public partial class UI_VIPChestInfo
    {
        /// <param name="bestItemId">ID of the item to highlight; 0 for none.</param>
        public void Refresh(string title, IReadOnlyList<IntInt> items, int bestItemId, bool isClaimed)
        {
            m_Title.Text = title;
            // The renderer captures this call's items, so it's replaced on each refresh, and
            // before ItemCount is set. Otherwise, rows could be built from the previous list.
            m_ChestInfo.m_ChestInfoList.SetRowRenderer<UI_ChestInfoItem>((index, line) =>
            {
                IntInt item = items[index];
                line.Show(item, isBest: item.m_Key == bestItemId);
            });
            m_ChestInfo.m_ChestInfoList.ItemCount = items.Count;
            m_ChestInfo.m_ChestInfoList.ScrollToTop();
            // A claimed chest shows the stamp instead of the confirm button, so the player leaves
            // through the close button.
            m_Received.Visible = isClaimed;
            m_Confirm.Visible = !isClaimed;

            Transition stampAnimation = m_t0;
            if (isClaimed) stampAnimation.Play();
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
            // The effect has to be hidden explicitly: a row that showed the best item of one chest
            // would otherwise keep its glow when it shows an ordinary item later.
            if (isBest)
                FXManager.ShowEffectAtPackage("fx_UI_saoguang01", m_graph, scale: 0.8f);
            else
                FXManager.HideEffectAtPackage(m_graph);
        }
    }
}

namespace VelkGame
{
    /// <summary>The screen that contains the VIP pop-ups. Its parameters determine which pop-ups open.</summary>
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
            // Removes pop-ups left from an earlier opening. CloseAll would be wrong here because
            // it would also close the screen that is just opening.
            if (Intent is UIIntentCustom) panel.HideAll();
        }

        /// <summary>
        /// Only these two pop-ups depend on the number of items owned; the others keep what they
        /// were opened with. The item selection limits the chosen number again: if 5 were selected
        /// and only 3 can still be used, it becomes 3.
        /// </summary>
        public override void Refresh()
        {
            if (panel.m_Shop.Visible) panel.m_Shop.Refresh();
            if (panel.m_Choose.Visible) panel.m_Choose.Refresh();
        }

        /// <summary>Opens a pop-up for each parameter that the caller has set. The others are null or 0.</summary>
        protected override void StartUpdateView()
        {
            // The checks are independent, so one call can open several pop-ups. The key is the old
            // level and the value the new one, as AddVIPExp passes them.
            var levels = GetClassParam<IntInt>("LevelUp");
            if (levels != null) panel.ShowLevelUp(oldLevel: levels.m_Key, newLevel: levels.m_Value);

            int loginDays = GetStructParam<int>("Login");
            if (loginDays > 0) panel.ShowLoginPoints(loginDays);

            int chestId = GetStructParam<int>("ChestInfo");
            if (chestId > 0) ShowVipChest(chestId);

            var rewardItems = GetClassParam<IReadOnlyList<IntInt>>("ChestInfoOutside");
            // Rewards and VIP chests share m_Chest, so if a caller sets both parameters, the
            // reward replaces the chest's contents.
            if (rewardItems != null) ShowReward(rewardItems);

            bool opensShop = GetStructParam<int>("ExpShop") > 0 || GetStructParam<int>("ExpShopOutside") > 0;
            if (opensShop) panel.ShowPointShop();

            int itemId = GetStructParam<int>("Choose");
            if (itemId > 0) panel.OpenItemSelection(itemId);
        }

        private void ShowVipChest(int chestId)
        {
            ConfigDataMgr config = ConfigDataMgr.Instance;
            string title = config.GetItemListConfig(chestId)?.Name ?? "";
            ICollection<CommonChestOutputConfig> rows = config.GetChestOutputByItemID(chestId).Values;
            // Each output row becomes one line with a single item and its count, unlike in
            // GetChestItems, which lists everything that GetItems returns for a row.
            IntInt[] items = [.. rows.Select(row => CityUtil.GetFirstIntInt(row.ItemID))];
            int bestItemId = config.GetChestOutputSuggestByItemID(chestId);
            panel.ShowChest(title, items, bestItemId, isClaimed: GetStructParam<bool>("HasGet"));
        }

        /// <summary>Shows a reward from another feature, such as a mission.</summary>
        private void ShowReward(IReadOnlyList<IntInt> items)
        {
            // There's no chest ID to look up a name or a best item with, so the caller supplies
            // the title, and nothing is highlighted.
            string title = GetClassParam<string>("ChestInfoName") ?? "";
            panel.ShowChest(title, items, bestItemId: 0, isClaimed: GetStructParam<bool>("HasGet"));
        }
    }
}
