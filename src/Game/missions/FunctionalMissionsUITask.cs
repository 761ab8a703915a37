/*
 * Connects the mission screen to its three tabs. The task chooses the tab when the screen starts
 * to update, then passes refreshes and a tick each second to the panel. The panel updates the
 * badges and hands the refresh or tick to the selected tab, and a change of tab triggers the same
 * refresh.
 */
using MissionsUI;

namespace VelkGame
{
    /// <summary>The mission screen, with tabs for daily missions, achievements and alliance missions.</summary>
    [Screen(ComDef.FunctionalMissionsUI, ResourceBar = ResourceLabShowType.Missions)]
    public sealed class FunctionalMissionsUITask(string name) : PanelTask<UI_FunctionMissionsPanel>(name)
    {
        protected override Node CloseButton => panel.m_Back;

        protected override void OnOpened() => App.Current.Every(1, panel.Tick, Scope);

        protected override void StartUpdateView()
        {
            // If no tab was requested, keep the one that was open last.
            if (!IsReturning) panel.m_Task_btn.SelectedIndex = GetStructParam("Tag", panel.m_Task_btn.SelectedIndex);
            Refresh();
        }

        public override void Refresh() => panel.Refresh();
    }
}

namespace MissionsUI
{
    public partial class UI_FunctionMissionsPanel
    {
        private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

        /// <summary>
        /// The achievements tab has no countdown, so nothing runs while it's selected.
        /// </summary>
        public void Tick()
        {
            if (m_Task_btn.SelectedPage == "daily") m_DailyMissionsPanel.Tick();
            else if (m_Task_btn.SelectedPage == "alliance") m_AllianceMissionsList.Tick();
        }

        protected override void OnBuilt() => m_Task_btn.Changed.Add(Refresh);

        /// <summary>
        /// Updates all three badges but only the selected list. The other lists may be out of date
        /// until their tab is selected, which calls this method again.
        /// </summary>
        public void Refresh()
        {
            // Part3 of each tab is its notification badge.
            m_Btn_DailyMissions_Part3.Visible = Model.CheckDailyMissionsRedPoint();
            m_Btn_AchievementMissions_Part3.Visible = Model.CheckAchievementMissionsRedPoint();
            m_Btn_AllianceMissions_Part3.Visible = Model.CheckAllianceMissionsRedPoint();
            switch (m_Task_btn.SelectedPage)
            {
                case "daily": m_DailyMissionsPanel.Refresh(); break;
                case "achievement": m_AchievementMissionsList.Refresh(); break;
                case "alliance": m_AllianceMissionsList.Refresh(); break;
            }
        }
    }

    public partial class UI_AchievementMissionsPanel
    {
        private MissionsDataItem[] nowlist = [];

        protected override void OnBuilt() =>
            m_MissionsList.SetRowRenderer<UI_MissionsItem>((index, row) => row.UpdateItem(nowlist[index]));

        public void Refresh()
        {
            // Replace the array before setting the count, because the row renderer looks up its
            // missions in it by index.
            nowlist = [.. PlayerContext.Instance.MissionsModelData.SortList()];
            m_MissionsList.ItemCount = nowlist.Length;
        }
    }
}
