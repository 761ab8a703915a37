using UIPrefab;

namespace VelkGame
{
    /// <summary>The player's alliance and its Titan. Players without an alliance can join or create one here.</summary>
    [Screen(ComDef.AllianceUI, ResourceBar = ResourceLabShowType.Alliance)]
    public sealed class AllianceTask(string name) : PanelTask<UI_Canvas_Alliance>(name)
    {
        /// <summary>Screen mode that selects the Titan's tab.</summary>
        public const string TitanTab = "AllianceBoss";

        private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

        protected override void OnOpened()
        {
            panel.Open(Scope, Close);
            Model.GetAllianceInfo(isMy: true, allianceId: 0);
            Model.ClaimGift();
            if (Model.haveAlliance)
                PlayerContext.Instance.chatModel.StartUpdateChatMessage(isAlliance: true);
        }

        protected override void StartUpdateView()
        {
            Refresh();
            if (IsReturning) return;

            // Scroll to the latest chat messages.
            panel.m_AllianceChatUI.m_scroView.ScrollToBottom();
            // Players without an alliance will see the Titan as soon as they've joined one.
            if (Intent?.TargetMode == TitanTab)
                panel.SelectTitanTab();
        }

        public override void Refresh() => panel.Refresh();
    }
}

namespace UIPrefab
{
    public partial class UI_Canvas_Alliance
    {
        /// <summary>Interval for reloading the Titan, in seconds.</summary>
        private const double TitanInterval = 60;

        /// <summary>Number of the alliance's tab in the shop and on the mission screen.</summary>
        private const int AllianceTab = 2;

        private UI_Panel_AllianceChangeInfo? _form;
        private UI_Panel_AllianceApplyToJoin? _applications;
        private UI_Panel_InjuryStatistics? _damageRanking;

        private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

        protected override void OnBuilt()
        {
            m_inside.Changed.Add(ShowMemberView);
            m_inside.Changed.Add(ScrollListsToTop);
            m_inside.Changed.Add(PlayTitanSound);
            m_outside.Changed.Add(ShowJoinView);
            m_outside.Changed.Add(ScrollListsToTop);

            m_AllianceSettingBtn.Clicked.Set(() => UIManager.Instance.Open(ComDef.AllianceSettingUI, push: true));
            m_AllianceHelpBtn.Clicked.Set(() => UIManager.Instance.Open(ComDef.AllianceHelpUI, push: true));
            m_AllianceShopBtn.Clicked.Set(() => VelkUtil.Goto(JumpType.Shop, AllianceTab));
            m_AllianceMissionBtn.Clicked.Set(() => VelkUtil.Goto(JumpType.Missions, AllianceTab));
            m_AllianceBaseInfoUI.m_ApplyJoinToBtn.Clicked.Set(OpenApplications);
            m_AllianceBossUI.m_InjuryRankingBtn.Clicked.Set(OpenDamageRanking);
        }

        /// <summary>Prepares the panel, and keeps it up to date until its screen is closed.</summary>
        /// <param name="scope">Ends when the screen is closed.</param>
        /// <param name="close">Closes the screen.</param>
        public void Open(Scope scope, Action close)
        {
            // These panels may still be open from the last time the screen was used.
            Hide(_applications);
            Hide(_damageRanking);

            m_BackBtn.Clicked.Set(close);
            EventManager.AddListener(EventNameConstant.EventOnCloseAllianceUI, _ => close(), scope);
            EventManager.AddListener(EventNameConstant.EventCloseAllianceApplyToJoin, _ => Hide(_applications), scope);

            App.Current.Every(1, m_AllianceBossUI.Tick, scope);
            // Reload the Titan regularly, because other members fight it, too.
            App.Current.Every(TitanInterval, ReloadTitan, scope);
        }

        public void SelectTitanTab() => m_inside.SelectedPage = "titan";

        /// <summary>Shows the view for players with an alliance or the view for players without one.</summary>
        public void Refresh()
        {
            bool hasJustLeft = m_HaveAlliance.Visible && !Model.haveAlliance;
            m_HaveAlliance.Visible = Model.haveAlliance;
            m_NoAlliance.Visible = !Model.haveAlliance;
            // If the player joins another alliance, its overview should be shown first, not the Titan.
            if (hasJustLeft)
                m_inside.SelectedPage = "alliance";

            if (Model.haveAlliance)
            {
                ResetJoinView();
                ShowMemberView();
            }
            else
            {
                ShowJoinView();
            }

            RefreshBadges();
            RefreshOpenPanels();
        }

        /// <summary>
        /// Discards the form for creating an alliance. If the player leaves the alliance, the list of alliances will be shown
        /// first.
        /// </summary>
        private void ResetJoinView()
        {
            _form?.Dispose();
            _form = null;
            m_outside.SelectedPage = "list";
        }

        private void RefreshBadges()
        {
            m_HelpRedPoint.Visible = Model.CheckAllianceHelpRedPoint;
            m_MissionRedPoint.Visible = PlayerContext.Instance.MissionsModelData.CheckAllianceMissionsRedPoint();
        }

        private void RefreshOpenPanels()
        {
            if (_applications is { Visible: true })
                _applications.Refresh();
            if (_damageRanking is { Visible: true })
                _damageRanking.Refresh();
        }

        private static void Hide(Node? panel)
        {
            if (panel != null)
                panel.Visible = false;
        }

        private static void ReloadTitan()
        {
            if (Model.haveAlliance)
                Model.GetAllianceTitan();
        }

        private void PlayTitanSound()
        {
            if (m_inside.SelectedPage == "titan" && Model.CanFightTitan)
                SoundManager.Instance.Play2DSound("sc_titan_breath");
        }

        private void ScrollListsToTop()
        {
            m_AllianceListUi.m_ListScro.ScrollToTop();
            m_AllianceMemberUI.m_ListScro.ScrollToTop();
        }

        /// <summary>Shows the selected tab: the overview of the player's alliance, or the Titan.</summary>
        private void ShowMemberView()
        {
            bool isOverview = m_inside.SelectedPage == "alliance";
            m_Have_TabArrow0.Visible = isOverview;
            m_AllianceBaseInfoUI.Visible = isOverview;
            m_AllianceMemberUI.Visible = isOverview;
            m_AllianceChatUI.Visible = isOverview;
            m_Have_TabArrow1.Visible = !isOverview;
            m_AllianceBossUI.Visible = !isOverview;
            // The selected tab also changes when the player leaves the alliance, but then there's nothing to show.
            if (!Model.haveAlliance) return;

            if (isOverview)
            {
                m_AllianceBaseInfoUI.Refresh();
                m_AllianceMemberUI.Refresh();
                m_AllianceChatUI.Refresh();
            }
            else
            {
                m_AllianceBossUI.Refresh();
            }
        }

        /// <summary>
        /// Shows the list of alliances or the form for creating one. The form keeps its text until the player is in an alliance.
        /// </summary>
        private void ShowJoinView()
        {
            bool isList = m_outside.SelectedPage == "list";
            m_No_TabArrow0.Visible = isList;
            m_AllianceListUi.Visible = isList;
            m_No_TabArrow1.Visible = !isList;
            if (isList)
            {
                Hide(_form);
                m_AllianceListUi.Show(canJoin: true);
            }
            else
            {
                ShowCreationForm();
            }
        }

        private void ShowCreationForm()
        {
            if (_form == null)
            {
                _form = UI_Panel_AllianceChangeInfo.CreateInstance();
                m_NoAlliance.Add(_form);
                _form.ShowNewAlliance();
            }
            _form.Visible = true;
            _form.ShowPrice();
        }

        private void OpenApplications()
        {
            if (_applications == null)
            {
                _applications = UI_Panel_AllianceApplyToJoin.CreateInstance();
                m_PanelChild.Add(_applications);
            }
            _applications.Visible = true;
            _applications.Refresh();
            _applications.m_ListScro.ScrollToTop();
        }

        private void OpenDamageRanking()
        {
            if (_damageRanking == null)
            {
                _damageRanking = UI_Panel_InjuryStatistics.CreateInstance();
                m_PanelChild.Add(_damageRanking);
            }
            _damageRanking.Visible = true;
            _damageRanking.Refresh();
            _damageRanking.m_ListScro.ScrollToTop();
            Model.GetAllianceTitanRank();
        }
    }
}
