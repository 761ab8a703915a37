using VIP;

namespace VIP
{
    /// <summary>Shows the player's VIP level, and a page of privileges and chests for each level.</summary>
    public partial class UI_VIPView : IClosablePanel
    {
        public void Init(Action close) => m_Back.Clicked.Set(close);

        protected override void OnBuilt()
        {
            m_BtnVIPInfo.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.VipLoginHelp));
            m_BtnGetPoint.Clicked.Set(() => UIManager.Instance.Open(ComDef.VipUI, push: false, ("ExpShop", 1)));
        }

        public void Refresh()
        {
            VipProgress.ShowLevel(m_JiangBei, m_Level, m_VIPPointProgress, m_VIPPointProgress.m_CurrPoint);
            VipProgress.ShowLoginDays(m_ContinuityLogin, m_TomorrowCanGet);
            FXManager.ShowEffectAtPackage("fx_UI_VIP_anniu", m_graphBtn);
            m_ListPanel.Refresh();
        }
    }

    /// <summary>The pages of all VIP levels except 0, with a tab for each.</summary>
    public partial class UI_VIPInfoListPanel
    {
        private Pager _pages = null!;

        protected override void OnBuilt()
        {
            m_InfoPanelList.SetRowRenderer<UI_VIPInfoPanelItem>((index, page) => page.Show(index + 1));
            m_PanelChangeList.SetRowRenderer<UI_VIPPanelChangeItem>((index, tab) => tab.Show(index + 1));
            _pages = new Pager(m_InfoPanelList) { OnPageChanged = (_, page) => SelectTab(page) };
            m_PanelChangeList.ItemClicked.Add(_ => _pages.OnClickSlide(m_PanelChangeList.SelectedIndex));
            m_BtnLeft.Clicked.Set(_pages.TurnLeft);
            m_BtnRight.Clicked.Set(_pages.TurnRight);
        }

        public void Refresh()
        {
            int levelCount = PlayerContext.Instance.vipData.m_TopVipLevel;
            m_PanelChangeList.ItemCount = levelCount;
            m_InfoPanelList.ItemCount = levelCount;
        }

        public void ShowLevel(int level) => _pages.SetPagePos(GetPageIndex(level));

        /// <summary>Scrolls to the current page's tab.</summary>
        public void ScrollToTab() => m_PanelChangeList.ScrollTo(m_PanelChangeList.SelectedIndex);

        /// <summary>Returns the page of a level, or null if it's not in view.</summary>
        public Node? GetPage(int level) => m_InfoPanelList.Item(GetPageIndex(level));

        /// <summary>Returns the index of a level's page. Level 0 has no page of its own and uses that of level 1.</summary>
        private static int GetPageIndex(int level) => Math.Max(level, 1) - 1;

        private void SelectTab(int index)
        {
            m_PanelChangeList.SelectedIndex = index;
            m_PanelChangeList.ScrollTo(index, animated: true);
        }
    }

    public partial class UI_VIPPanelChangeItem
    {
        public void Show(int level)
        {
            VIPDataMgr vip = PlayerContext.Instance.vipData;
            bool isReached = vip.m_VIPLevel >= level;
            // All three texts show the level, but in different styles: for the selected tab, levels reached and higher levels.
            m_TextOn.Text = $"{level}";
            m_TextInLv.Text = $"{level}";
            m_TextOutLv.Text = $"{level}";
            m_Crown.Url = VipProgress.GetCrown(level);

            m_Current.Visible = isReached;
            m_TextInLv.Visible = isReached;
            m_TextOutLv.Visible = !isReached;
            int? dailyChest = vip.m_VIPChestState.GetValueOrDefault(level)?.m_Value;
            m_HasCanGet.Visible = dailyChest == VIPDataMgr.Unlocked;
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.VipMainUI, ResourceBar = ResourceLabShowType.City)]
    public sealed class VIPMainUITask(string name) : PanelTask<UI_VIPView>(name)
    {
        /// <summary>
        /// Shows the player's own level on the first visit. Later visits return to the page that was open before.
        /// </summary>
        protected override void OnGameObjectCreate()
        {
            base.OnGameObjectCreate();
            panel.Refresh();
            panel.m_ListPanel.ShowLevel(PlayerContext.Instance.vipData.m_VIPLevel);
        }

        protected override void StartUpdateView()
        {
            Refresh();
            int newLevel = GetStructParam<int>("Reached");
            if (newLevel > 0) panel.m_ListPanel.ShowLevel(newLevel);
            panel.m_ListPanel.ScrollToTab();
        }

        public override void Refresh() => panel.Refresh();

        /// <summary>
        /// Finds a control for the tutorial: "3;m_LeftChest" on the page of VIP level 3, or "m_LeftChest" on the page of the
        /// player's own level.
        /// </summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
        {
            string[] parts = paramStr.Split(';');
            if (funcStrEx == "LvItemByName" && parts.Length == 2 && int.TryParse(parts[0], out int level))
                return FindOnPage(level, name: parts[1]);
            if (funcStrEx == "CurItemByName" && parts.Length == 1)
                return FindOnPage(PlayerContext.Instance.vipData.m_VIPLevel, name: parts[0]);
            return null;
        }

        private Node? FindOnPage(int level, string name) => panel.m_ListPanel.GetPage(level)?.FindDeep(name);
    }
}
