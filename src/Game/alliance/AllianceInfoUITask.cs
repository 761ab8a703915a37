using Common;
using UIPrefab;

namespace VelkGame
{
    /// <summary>
    /// Details of an alliance. Whoever opens the screen also requests the data, and the screen stays hidden until it arrives.
    /// </summary>
    [Screen(ComDef.AllianceInfoUI, Order = 2, Modal = true)]
    public sealed class AllianceInfoUITask(string name) : DeferredPanelTask<UI_Canvas_AllianceInfo>(name)
    {
        protected override void OnOpened()
        {
            base.OnOpened();
            panel.m_BackBtn.Clicked.Set(Close);
            EventManager.AddListener(EventNameConstant.EventCloseAllianceInfo, _ => Close(), Scope);
        }

        protected override void ShowReply() => panel.Refresh();
    }
}

namespace UIPrefab
{
    public partial class UI_Canvas_AllianceInfo
    {
        private const int CupCondition = 1, LevelCondition = 2;
        private const float NarrowTitleWidth = 190, WideTitleWidth = 460;

        private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

        protected override void OnBuilt() => m_ListScro.SetRowRenderer<UI_AllianceMemberItem2>((index, row) =>
            row.Show(Model.CheckAllianceInfoData.allianceMembers[index]));

        public void Refresh()
        {
            if (Model.CheckAllianceInfoData.alliance is not { } alliance) return;
            Visible = true;
            alliance.ShowFlag(m_FlagBg, m_FlagIcon, m_NativeIcon);
            m_AllianceName.PlainText = alliance.allianceName;
            m_AllianceDeclaration.PlainText = alliance.allianceMessage;
            m_LeaderName.PlainText = alliance.adminName;
            m_MemberNum.Text = MemberControls.FormatMemberCount(alliance.alliancePeople);
            m_CupNum.Text = $"{alliance.allianceCup}";
            ShowConditions(alliance);

            bool isOpen =
                PlayerContext.Instance.cityData.m_AllianceHallData is { m_BuildingLockState: not EMBuildingLockState.Locked };
            JoinButtons.Show(alliance, !Model.haveAlliance && isOpen, m_JoinBtn, m_ApplyBtn, m_Applied);
            m_ListScro.ItemCount = Model.CheckAllianceInfoData.allianceMembers.Count;
        }

        private void ShowConditions(Alliance alliance)
        {
            int cups = ConfigDataMgr.Instance.GetJoinCondition(CupCondition, alliance.joinCup);
            int level = ConfigDataMgr.Instance.GetJoinCondition(LevelCondition, alliance.joinLevel);
            bool asks = cups > 0 || level > 0;
            m_JoinConditionTitle.Width = asks ? NarrowTitleWidth : WideTitleWidth;
            m_JoinConditionTitle.Text = asks ? Texts.Conditions : Texts.NoConditions;
            m_NeedLevelIcon.Visible = m_NeedLevel.Visible = level > 0;
            m_NeedCupNumBg.Visible = m_NeedCupNum.Visible = cups > 0;
            m_NeedLevel.Text = $"{level}";
            int own = PlayerContext.Instance.arenaData.Score;
            m_NeedCupNum.Text = Model.haveAlliance ? $"{cups}" : $"{own}/{cups}";
            m_NeedCupNum.Color = Theme.Color(!Model.haveAlliance && own < cups ? "bad" : "cream");
        }
    }
}
