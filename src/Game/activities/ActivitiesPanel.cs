using Activities;
using Common;

namespace Activities
{
    /// <summary>A page of the events screen.</summary>
    internal interface IActivityPage
    {
        /// <param name="type">Type of the limited event to show. Pages that always show the same event ignore the type.</param>
        void Refresh(int type);

        /// <summary>Called every second.</summary>
        void Tick();
    }

    /// <summary>The events screen, with a tab for each current event and the page of the selected event.</summary>
    public partial class UI_ActivitiesPanel
    {
        private static readonly (string Title, string Icon, Func<Component> CreatePage)[] tabs =
        [
            (Texts.DailySignIn, "SignIn", UI_DailySignin.CreateInstance),
            (Texts.MonthlyCards, "Cards", UI_MonthlyCard.CreateInstance),
            (Texts.FreeVigor, "Vigor", UI_GiveEnergy.CreateInstance),
            (Texts.RoyalChests, "Royal", UI_RechargeReward.CreateInstance),
            (Texts.DragonChests, "Dragon", UI_RechargeReward.CreateInstance),
            (Texts.DivineChests, "Divine", UI_RechargeReward.CreateInstance),
            (Texts.Community, "Community", UI_FacebookAndQuest.CreateInstance),
            (Texts.Survey, "Survey", UI_FacebookAndQuest.CreateInstance),
        ];

        /// <summary>The pages created so far, by the function that creates them.</summary>
        private readonly Dictionary<Func<Component>, Component> _pages = [];
        private Component? _currentPage;

        private static ActivitiesModel Model => PlayerContext.Instance.activitiesModel;

        private Controller Selection => m_ActivityTabList.m_c1;
        private List Tabs => m_ActivityTabList.m_ActivityTabList;

        protected override void OnBuilt()
        {
            Tabs.CollapsesInvisible = true;
            Selection.Changed.Add(_ => ShowSelectedTab());
        }

        public void Open(int tab)
        {
            Selection.SelectedIndex = tab;
            ShowSelectedTab();
            Tabs.ScrollTo(tab);
        }

        public void Refresh()
        {
            int selectedTab = Selection.SelectedIndex;
            // When the selected event ends, return to the daily sign-in. Changing the selection refreshes the screen again.
            if (!IsOpen(selectedTab))
            {
                ServerMessages.ShowError(RESULT.ACTIVITY_FAIL_ISEND);
                Selection.SelectedIndex = ActivitiesModel.SignInTab;
                return;
            }

            for (int i = 0; i < tabs.Length; i++) RefreshTab(i, isSelected: i == selectedTab);
            ShowPage(selectedTab);
        }

        public void Tick() => ((IActivityPage?)_currentPage)?.Tick();

        /// <summary>Shows the page of the selected tab, scrolled to the top.</summary>
        private void ShowSelectedTab()
        {
            Refresh();
            if (_currentPage is UI_RechargeReward chests) chests.m_IconList.ScrollToTop();
        }

        private static bool IsOpen(int tab) =>
            tab <= ActivitiesModel.TabOffset || Model.GetActIsOpen(tab - ActivitiesModel.TabOffset);

        private void RefreshTab(int index, bool isSelected)
        {
            var tab = (UI_ActivityTab)Tabs.ChildAt(index);
            // The monthly cards have no visible tab. Players open them with a banner on other screens, such as the shop.
            tab.Visible = index != ActivitiesModel.CardsTab && IsOpen(index);
            string iconSuffix = isSelected ? "On" : "";
            tab.m_Title.Text = tabs[index].Title;
            tab.m_Icon.Url = $"ui://Activities/Tab{tabs[index].Icon}{iconSuffix}";
            tab.m_Red.Visible = Model.HasBadge(index);
            if (isSelected)
                FXManager.EnsureEffectAtPackage("fx_UI_activity01", tab.m_Effect);
            else
                FXManager.HideEffectAtPackage(tab.m_Effect);
        }

        private void ShowPage(int tab)
        {
            Component page = GetPage(tabs[tab].CreatePage);
            if (page != _currentPage)
            {
                _currentPage?.Visible = false;
                page.Visible = true;
                _currentPage = page;
            }
            ((IActivityPage)page).Refresh(type: tab - ActivitiesModel.TabOffset);
        }

        /// <summary>
        /// Returns the page of a tab, and creates the page if it doesn't exist yet. Tabs with the same function share one page.
        /// </summary>
        private Component GetPage(Func<Component> createPage)
        {
            if (_pages.TryGetValue(createPage, out Component? existingPage)) return existingPage;

            Component page = createPage();
            _pages.Add(createPage, page);
            Add(page);
            return page;
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.Activityies, ResourceBar = ResourceLabShowType.NewActivity)]
    public sealed class ActivityiesUITask(string name) : PanelTask<UI_ActivitiesPanel>(name)
    {
        protected override Node CloseButton => panel.m_Back;

        protected override void OnOpened()
        {
            // Reload the monthly cards and chests, because the player may have spent diamonds since the last visit.
            ActivitiesModel model = PlayerContext.Instance.activitiesModel;
            model.GetActivityContractStatus();
            for (int type = 1; type < ActivitiesModel.Community; type++) model.LoadChests(type);
            App.Current.Every(1, panel.Tick, Scope);
        }

        protected override void StartUpdateView()
        {
            if (IsReturning) Refresh();
            else panel.Open(GetStructParam<int>("Open"));
        }

        public override void Refresh() => panel.Refresh();
    }
}
