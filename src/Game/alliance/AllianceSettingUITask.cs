using UIPrefab;

namespace VelkGame
{
    /// <summary>The settings of the player's alliance, and a list of other alliances with a button for leaving.</summary>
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
            m_Panel.Add(_form = UI_Panel_AllianceChangeInfo.CreateInstance());
            m_BtnOther.Clicked.Set(() => Turn(toSettings: false));
            m_BtnSetting.Clicked.Set(() =>
            {
                if (!Model.MayManage) TipsUtil.OpenTips(Texts.NoPermission);
                // Don't discard what the player has typed.
                else if (!_form.Visible) Turn(toSettings: true);
            });
        }

        /// <summary>Shows the settings if the player can change them, and the other alliances if not.</summary>
        public void Open() => Turn(toSettings: Model.MayManage);

        private void Turn(bool toSettings)
        {
            m_BtnSetting.ChildAt(0).Visible = m_Arrow0.Visible = _form.Visible = toSettings;
            m_BtnOther.ChildAt(0).Visible = m_Arrow1.Visible = m_OtherAlliance.Visible = !toSettings;
            if (!toSettings) m_OtherAlliance.Show(joins: false);
            else if (!_form.IsChanged) _form.Change();
        }
    }
}
