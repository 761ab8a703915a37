using System.Numerics;
using MainUI;

namespace VelkGame
{
    /// <summary>
    /// The main screen: it always stands at the bottom of the stack, over the city or over a map, and leads to everything else.
    /// </summary>
    [Screen(ComDef.MainUI, ResourceBar = ResourceLabShowType.City)]
    public sealed partial class MainUITask(string name) : PanelTask<UI_MainUI>(name)
    {
        private const double CloudsOpenAfter = 0.1;

        /// <summary>Where the icon of a chip has its middle.</summary>
        private const float IconMiddle = 21;

        private readonly Queue<UI_MainUIResources> _collectQueue = [];
        private readonly UIControllerLobby _builders = new();
        private bool m_IsSideOut, m_IsBottomHide, m_IsBottomOut;

        /// <summary>Slides the side menu and the board out; returns the seconds until both are.</summary>
        public double HideMenuAndBottom()
        {
            double seconds = 0;
            if (!m_IsSideOut) seconds = panel.HideMenu();
            if (!m_IsBottomOut) seconds = Math.Max(seconds, panel.HideBottomMenu());
            m_IsSideOut = m_IsBottomOut = true;
            return seconds;
        }

        /// <summary>Brings back whatever of the main screen is away.</summary>
        public double ShowMenuAndBottom()
        {
            ShowHideBottomExceptCity(true);
            double seconds = 0;
            if (m_IsSideOut) seconds = panel.ShowMenu();
            if (m_IsBottomOut) seconds = Math.Max(seconds, panel.ShowBottonMenu());
            m_IsSideOut = m_IsBottomOut = false;
            EventManager.Brocast(EventNameConstant.EventOnRefreshSetting);
            return seconds;
        }

        /// <summary>Hides the menus while an action opens a screen. If it doesn't open one, they return.</summary>
        public void HideMenusFor(Action step)
        {
            HideMenuAndBottom();
            step();
            if (!UIManager.Instance.IsShowMainUI(false)) return;
            if (isInCity)
            {
                ShowMenuAndBottom();
            }
            else if (_closing == null)
            {
                panel.ShowBottonMenu();
                m_IsBottomOut = false;
            }
        }

        /// <summary>Shows or hides the board on a map; the way home stays.</summary>
        public void ShowHideBottomExceptCity(bool bShow) => ShowHideBoard(bShow, map: true);

        /// <summary>The same on the map of the daily trials, which has no overview to go back to.</summary>
        public void ShowHideMainBoard4DailyCopy(bool showOrHide) => ShowHideBoard(showOrHide, map: false);

        /// <summary>Turns the board between the look of the city and that of a map.</summary>
        public void HideShowSpecialMenu(bool isShow)
        {
            if (isShow)
            {
                panel.ShowSpecialMenu();
                return;
            }
            panel.HideSpecialMenu();
            ShowHideBottomExceptCity(Map?.ShowsOverview ?? true);
        }

        public void ShowHideCityBtn(bool bShow, bool bossbtn) => panel.ShowHideCityBtn(bShow, bossbtn);

        /// <summary>Whether a part moves that the tutorial is about to point at.</summary>
        public bool IsTransPlaying(int tType) => tType switch
        {
            2 => panel.m_tMenu.Playing,
            3 => panel.m_tBottom.Playing,
            4 => panel.m_MainBoard.m_tPveCity.Playing,
            5 => panel.m_MainBoard.m_t0_1.Playing || panel.m_MainBoard.m_t1_0.Playing,
            _ => false,
        };

        public void SwitchButtomMenu(bool bFirstLine) => panel.SwitchButtomMenu(bFirstLine);

        protected override void OnGameObjectCreate()
        {
            Connect();
            base.OnGameObjectCreate();
            Scope panelScope = panel.Scope;
            _builders.InitQueue(panel.GetBuildQueueItem, panelScope);
            EventManager.AddListener(EventNameConstant.EventOnMainFunctionAni, _ => UpdateView(), panelScope);
            EventManager.AddListenerT(CityEvents.ResourcesCollected, FlyResources, panelScope);
            App.Current.After(CloudsOpenAfter, OpenClouds, panelScope);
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

        /// <summary>Comes back when the last screen over it has closed.</summary>
        private void UpdateView()
        {
            if (!m_GOCreated) return;
            Action told = () => EventManager.Brocast(EventNameConstant.EventOnReshowMainUI);
            bool menuIsLonger = panel.GetShowMenuTime > panel.GetShowBottomMenuTime;
            if (isInCity) (UIManager.Instance.GetTaskBaseByName(ComDef.ResourceLab) as IResourceBar)?.RefreshShow(m_ResourceShow);
            if (isInCity && m_IsSideOut)
            {
                panel.ShowMenu(menuIsLonger ? told : null);
                m_IsSideOut = false;
            }
            if (m_IsBottomOut)
            {
                panel.ShowBottonMenu(menuIsLonger ? null : told);
                m_IsBottomOut = false;
            }
        }

        private void ShowHideBoard(bool show, bool map)
        {
            if (m_IsBottomHide != show) return;
            panel.ShowHideBottomExceptCity(show, map);
            m_IsBottomHide = !show;
        }

        /// <summary>Lets the icon of a resource fly from its building to the resource bar.</summary>
        private void FlyResources(BuildingData building)
        {
            if (ResourceLabTask.GetResItemByBuildingType(building.m_BuildingType) is not { } chip
                || ConstructionController.Instance is not { } city || city.m_CityView.ItemOf(building) is not { } item) return;
            if (!_collectQueue.TryDequeue(out UI_MainUIResources? icon)) icon = UI_MainUIResources.CreateInstance();
            panel.Add(icon);
            (float fromX, float fromY) = city.m_CityView.LocalToGlobal(item.GetCollectPos.X, item.GetCollectPos.Y);
            (float toX, float toY) = chip.LocalToGlobal(IconMiddle, chip.Height / 2);
            icon.StartAnim(chip.Icon, new Vector2(fromX, fromY), new Vector2(toX, toY), RecycleCollectItem);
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
        /// <summary>The main screen; null before the city is there.</summary>
        public MainUITask? MainUITask => GetTaskBaseByName(ComDef.MainUI) as MainUITask;
    }
}
