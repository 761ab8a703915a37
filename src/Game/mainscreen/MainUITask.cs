using System.Numerics;
using MainUI;

namespace VelkGame
{
    /// <summary>
    /// The main screen. It's always at the bottom of the stack, above the city or a map, and opens all other screens.
    /// </summary>
    [Screen(ComDef.MainUI, ResourceBar = ResourceLabShowType.City)]
    public sealed partial class MainUITask(string name) : PanelTask<UI_MainUI>(name)
    {
        private const double CloudCheckInterval = 0.1;

        /// <summary>Distance from the left edge of a resource in the resource bar to the center of its icon.</summary>
        private const float IconCenterX = 21;

        private readonly Queue<UI_MainUIResources> _collectQueue = [];
        private readonly UIControllerLobby _builders = new();
        // Whether the side menu and the bottom menu have slid out of view, and whether the bottom menu is hidden inside a chapter
        // of a map.
        private bool m_IsSideOut, m_IsBottomOut, m_IsBottomHide;

        /// <summary>Slides the side menu and the bottom menu out of view.</summary>
        /// <returns>The duration in seconds; 0 if both are already hidden.</returns>
        public double HideMenuAndBottom()
        {
            double seconds = 0;
            if (!m_IsSideOut) seconds = panel.HideMenu();
            if (!m_IsBottomOut) seconds = Math.Max(seconds, panel.HideBottomMenu());
            m_IsSideOut = m_IsBottomOut = true;
            return seconds;
        }

        /// <summary>Slides the side menu and the bottom menu into view.</summary>
        /// <returns>The duration in seconds; 0 if both are already visible.</returns>
        public double ShowMenuAndBottom()
        {
            // Inside a chapter of a map, the bottom menu is invisible even when it hasn't slid out.
            ShowHideBottomExceptCity(true);
            double seconds = 0;
            if (m_IsSideOut) seconds = panel.ShowMenu();
            if (m_IsBottomOut) seconds = Math.Max(seconds, panel.ShowBottonMenu());
            m_IsSideOut = m_IsBottomOut = false;
            EventManager.Brocast(EventNameConstant.EventOnRefreshSetting);
            return seconds;
        }

        /// <summary>Hides the menus while an action opens a screen. If the action doesn't open one, the menus return.</summary>
        public void HideMenusAndOpen(Action openScreen)
        {
            HideMenuAndBottom();
            openScreen();
            bool hasOpened = !UIManager.Instance.IsShowMainUI(bCheckTop: false);
            if (hasOpened) return;

            if (isInCity)
            {
                ShowMenuAndBottom();
            }
            else if (_pendingDestination == null)
            {
                // On a map, only the bottom menu returns, because the side menu belongs to the city.
                panel.ShowBottonMenu();
                m_IsBottomOut = false;
            }
        }

        /// <summary>Shows or hides the bottom menu on a map. The button that returns to the city stays visible.</summary>
        public void ShowHideBottomExceptCity(bool bShow) => ShowHideBoard(bShow, hasOverview: true);

        /// <summary>
        /// Shows or hides the bottom menu on the Daily Trials map. Unlike the campaign map, this map has no overview to return
        /// to.
        /// </summary>
        public void ShowHideMainBoard4DailyCopy(bool showOrHide) => ShowHideBoard(showOrHide, hasOverview: false);

        /// <summary>Animates the bottom menu between its layouts for the city and for maps.</summary>
        /// <param name="isShow">Whether to change to the city's layout.</param>
        public void HideShowSpecialMenu(bool isShow)
        {
            if (isShow)
            {
                panel.ShowSpecialMenu();
            }
            else
            {
                panel.HideSpecialMenu();
                // Inside a chapter of the map, the bottom menu is hidden completely.
                ShowHideBottomExceptCity(Map?.ShowsOverview ?? true);
            }
        }

        public void ShowHideCityBtn(bool bShow, bool bossbtn) => panel.ShowHideCityBtn(bShow, bossbtn);

        /// <summary>Whether an animation is playing that the tutorial has to wait for.</summary>
        /// <param name="tType">A value of <see cref="ForceClickSpecialDelay"/>.</param>
        public bool IsTransPlaying(int tType) => (ForceClickSpecialDelay)tType switch
        {
            ForceClickSpecialDelay.MainUIMenu => panel.m_tMenu.Playing,
            ForceClickSpecialDelay.MainUIBottom => panel.m_tBottom.Playing,
            ForceClickSpecialDelay.MainUICityPve => panel.m_MainBoard.m_tPveCity.Playing,
            ForceClickSpecialDelay.MainUIBMenu => panel.m_MainBoard.m_t0_1.Playing || panel.m_MainBoard.m_t1_0.Playing,
            _ => false,
        };

        public void SwitchButtomMenu(bool bFirstLine) => panel.SwitchButtomMenu(bFirstLine);

        protected override void OnGameObjectCreate()
        {
            ConnectButtons();
            base.OnGameObjectCreate();
            Scope panelScope = panel.Scope;
            _builders.InitQueue(panel.GetBuildQueueItem, panelScope);
            EventManager.AddListener(EventNameConstant.EventOnMainFunctionAni, _ => UpdateView(), panelScope);
            EventManager.AddListenerT(CityEvents.ResourcesCollected, AnimateCollectedResource, panelScope);
            App.Current.After(CloudCheckInterval, OpenClouds, panelScope);
        }

        protected override void StartUpdateView()
        {
            ConstructionController.Instance?.ShowOrHideCity(true);
            panel.Visible = true;
            Refresh();
            EventManager.Brocast(EventNameConstant.EventOnReshowMainUI);
        }

        public override void Refresh()
        {
            panel.Refresh();
            _builders.Refresh();
        }

        /// <summary>Slides the menus in again after the last screen above the main screen has closed.</summary>
        private void UpdateView()
        {
            if (!m_GOCreated) return;

            if (isInCity)
            {
                var bar = UIManager.Instance.GetTaskBaseByName(ComDef.ResourceLab) as IResourceBar;
                bar?.RefreshShow(m_ResourceShow);

                // The polling for chat messages normally starts again once the menus have slid in. If they never left, start it
                // here.
                bool areMenusVisible = !m_IsSideOut && !m_IsBottomOut;
                if (areMenusVisible) Player.chatModel.StartUpdateChatMessage();
            }

            // The longer of the two animations reports that the main screen is back.
            Action reportReturn = () => EventManager.Brocast(EventNameConstant.EventOnReshowMainUI);
            bool isMenuLonger = panel.GetShowMenuTime > panel.GetShowBottomMenuTime;
            // The side menu belongs to the city. On a map, only the bottom menu returns.
            if (isInCity && m_IsSideOut)
            {
                panel.ShowMenu(cb: isMenuLonger ? reportReturn : null);
                m_IsSideOut = false;
            }
            if (m_IsBottomOut)
            {
                panel.ShowBottonMenu(cb: isMenuLonger ? null : reportReturn);
                m_IsBottomOut = false;
            }
        }

        private void ShowHideBoard(bool show, bool hasOverview)
        {
            bool isShown = !m_IsBottomHide;
            if (show == isShown) return;

            panel.ShowHideBottomExceptCity(show, hasOverview);
            m_IsBottomHide = !show;
        }

        /// <summary>Moves the icon of a collected resource from its building to the resource bar.</summary>
        private void AnimateCollectedResource(BuildingData building)
        {
            Node? target = ResourceLabTask.GetResItemByBuildingType(building.m_BuildingType);
            CityView? city = ConstructionController.Instance?.m_CityView;
            BuildingItem? source = city?.FindItem(building);
            if (target == null || city == null || source == null) return;

            if (!_collectQueue.TryDequeue(out UI_MainUIResources? icon)) icon = UI_MainUIResources.CreateInstance();
            panel.Add(icon);
            (float fromX, float fromY) = city.LocalToGlobal(source.GetCollectPos.X, source.GetCollectPos.Y);
            (float toX, float toY) = target.LocalToGlobal(IconCenterX, target.Height / 2);
            icon.StartAnim(target.Icon, new Vector2(fromX, fromY), new Vector2(toX, toY), RecycleCollectItem);
        }

        private void RecycleCollectItem(UI_MainUIResources item)
        {
            item.RemoveFromParent();
            _collectQueue.Enqueue(item);
        }
    }
}

namespace VelkGame.UI
{
    public sealed partial class UIManager
    {
        /// <summary>The main screen; null until the city is opened.</summary>
        public MainUITask? MainUITask => GetTaskBaseByName(ComDef.MainUI) as MainUITask;
    }
}
