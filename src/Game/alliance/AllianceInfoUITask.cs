/*
 * Shows the alliance in the model's CheckAllianceInfoData, which is kept apart from the player's
 * own alliance. When the reply arrives, ShowReply calls the panel's Refresh, which makes the panel
 * visible and fills in the details, the members, the entry conditions and the join buttons. The
 * screen also closes on EventCloseAllianceInfo, which member rows broadcast before they open a
 * profile.
 */
using Common;
using UIPrefab;

namespace VelkGame
{
    /// <summary>
    /// Shows the details of an alliance. The code that opens the screen must also request the data. The screen stays hidden until
    /// the data arrives.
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
            Alliance? alliance = Model.CheckAllianceInfoData.alliance;
            // Without an alliance, this returns before Visible is set, so a hidden panel stays
            // hidden.
            if (alliance == null) return;

            // The panel is hidden until the details have been loaded.
            Visible = true;
            alliance.ShowFlag(m_FlagBg, m_FlagIcon, m_NativeIcon);
            m_AllianceName.PlainText = alliance.allianceName;
            m_AllianceDeclaration.PlainText = alliance.allianceMessage;
            m_LeaderName.PlainText = alliance.adminName;
            m_MemberNum.Text = MemberControls.FormatMemberCount(alliance.alliancePeople);
            m_CupNum.Text = $"{alliance.allianceCup}";
            m_ListScro.ItemCount = Model.CheckAllianceInfoData.allianceMembers.Count;

            ShowConditions(alliance);
            // Joining needs both no current alliance and an unlocked hall. Otherwise JoinButtons
            // hides both buttons and the note about an earlier application.
            bool canJoin = !Model.haveAlliance && IsAllianceHallUnlocked();
            JoinButtons.Show(alliance, canJoin, m_JoinBtn, m_ApplyBtn, m_Applied);
        }

        private static bool IsAllianceHallUnlocked()
        {
            // A hall that doesn't exist in the city data counts as locked.
            AllianceHallData? hall = PlayerContext.Instance.cityData.m_AllianceHallData;
            return hall != null && hall.m_BuildingLockState != EMBuildingLockState.Locked;
        }

        private void ShowConditions(Alliance alliance)
        {
            // The alliance stores the number of the chosen option, not the level or cups
            // themselves, so both are looked up in the configuration. A result of 0 means there is
            // no such condition.
            int minLevel = ConfigDataMgr.Instance.GetJoinCondition(LevelCondition, alliance.joinLevel);
            int minCups = ConfigDataMgr.Instance.GetJoinCondition(CupCondition, alliance.joinCup);
            bool hasConditions = minLevel > 0 || minCups > 0;
            // With no conditions, the level and cup fields are hidden and the title gets the wide
            // size. One condition is enough for the narrow title: level 5 and 0 cups shows only
            // the level beside it.
            m_JoinConditionTitle.Width = hasConditions ? NarrowTitleWidth : WideTitleWidth;
            m_JoinConditionTitle.Text = hasConditions ? Texts.Conditions : Texts.NoConditions;

            m_NeedLevelIcon.Visible = minLevel > 0;
            m_NeedLevel.Visible = minLevel > 0;
            m_NeedLevel.Text = $"{minLevel}";
            ShowRequiredCups(minCups);
        }

        /// <summary>Shows the required cups. Players without an alliance also see how many cups they have.</summary>
        private void ShowRequiredCups(int minCups)
        {
            // The text and color below are set even when minCups is 0, but the field is hidden
            // then.
            m_NeedCupNumBg.Visible = minCups > 0;
            m_NeedCupNum.Visible = minCups > 0;
            if (Model.haveAlliance)
            {
                m_NeedCupNum.Text = $"{minCups}";
                m_NeedCupNum.Color = Theme.Color("cream");
            }
            else
            {
                int ownCups = PlayerContext.Instance.arenaData.Score;
                m_NeedCupNum.Text = $"{ownCups}/{minCups}";
                // Having exactly the required number is enough: 500 of 500 stays cream, while 499
                // is shown as "499/500" in the "bad" color.
                m_NeedCupNum.Color = Theme.Color(ownCups < minCups ? "bad" : "cream");
            }
        }
    }
}
