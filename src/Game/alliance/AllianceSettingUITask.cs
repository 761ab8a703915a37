using UIPrefab;

namespace VelkGame
{
    /// <summary>
    /// Shows the settings of the player's alliance. Another tab lists other alliances and has a button for leaving the player's
    /// own.
    /// </summary>
    [Screen(ComDef.AllianceSettingUI, ResourceBar = ResourceLabShowType.Alliance)]
    public sealed class AllianceSettingUITask(string name) : PanelTask<UI_Canvas_AllianceSetting>(name)
    {
        protected override void OnOpened()
        {
            panel.m_BackBtn.Clicked.Set(Close);
            EventManager.AddListener(EventNameConstant.EventCloseAllianceSetting, _ => Close(), Scope);
            panel.Open();
            PlayerContext.Instance.AllianceModuleData.GetFirstAlliances();
        }

        public override void Refresh() => panel.m_OtherAlliance.Refresh();
    }
}

namespace UIPrefab
{
    public partial class UI_Canvas_AllianceSetting
    {
        private UI_Panel_AllianceChangeInfo _form = null!;

        private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

        protected override void OnBuilt()
        {
            _form = UI_Panel_AllianceChangeInfo.CreateInstance();
            m_Panel.Add(_form);
            m_BtnOther.Clicked.Set(() => ShowTab(isSettings: false));
            m_BtnSetting.Clicked.Set(OpenSettingsTab);
        }

        private void OpenSettingsTab()
        {
            if (!Model.CanManage)
            {
                TipsUtil.OpenTips(Texts.NoPermission);
                return;
            }

            // Don't reset the form if it's already visible, because the player may have changed something.
            if (!_form.Visible)
                ShowTab(isSettings: true);
        }

        /// <summary>Shows the settings if the player can change them, and the other alliances if not.</summary>
        public void Open() => ShowTab(isSettings: Model.CanManage);

        private void ShowTab(bool isSettings)
        {
            Node settingsHighlight = m_BtnSetting.ChildAt(0);
            settingsHighlight.Visible = isSettings;
            m_Arrow0.Visible = isSettings;
            _form.Visible = isSettings;

            Node otherHighlight = m_BtnOther.ChildAt(0);
            otherHighlight.Visible = !isSettings;
            m_Arrow1.Visible = !isSettings;
            m_OtherAlliance.Visible = !isSettings;

            if (!isSettings)
                m_OtherAlliance.Show(canJoin: false);
            else if (!_form.HasUnsavedChanges)
                _form.ShowOwnAlliance();
        }
    }
}
