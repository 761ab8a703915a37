/*
 * Shows the current story chapter with its tasks and rewards, and claims them through
 * MissionsModelData. Refresh passes from the screen task to the panel, which reads the chapter
 * from the model again, while the row renderer set in OnBuilt fills the task rows. Clicking a
 * claim button only sends a request, so the screen shows the result when Refresh runs after the
 * model has changed.
 */
using Common;
using MissionsUI;
using static VelkGame.MissionStatus;

namespace VelkGame
{
    /// <summary>The story screen, a book that shows the current chapter.</summary>
    [Screen(ComDef.StoryMissionsUI, ResourceBar = ResourceLabShowType.Hide)]
    public sealed class StoryMissionsUITask(string name) : PanelTask<UI_StoryMissionsPanel>(name)
    {
        protected override Node CloseButton => panel.m_closeButton;

        public override void Refresh() => panel.Refresh();

        /// <summary>
        /// Finds the claim button in the task row whose index is in paramStr. Returns null for
        /// other function names, for text that isn't a number, and if there is no such row.
        /// </summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
        {
            if (funcStrEx != "ListBtn" || !int.TryParse(paramStr, out int index)) return null;

            var row = panel.m_StoryMissionsList.Item(index) as UI_StoryMissionsItem;
            return row?.m_Receive;
        }
    }
}

namespace MissionsUI
{
    public partial class UI_StoryMissionsPanel
    {
        /// <summary>
        /// ID of the chapter drawn by the last Refresh, or 0 before the first. Going from 3 to 4
        /// turns the page, but 0 to 3 doesn't.
        /// </summary>
        private int _chapter;

        private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

        protected override void OnBuilt()
        {
            List rewards = m_ItemRewards.m_ItemRewards;
            rewards.Scrolled.Add(() => TipsUtil.CloseItemTips());
            // Read the list from the model for each row, because the model replaces the whole list
            // when a chapter is loaded.
            m_StoryMissionsList.SetRowRenderer<UI_StoryMissionsItem>(
                (index, row) => row.UpdateItem(Model.StoryMissionsList[index]));
            m_CollectAll.Clicked.Set(Model.StoryMissionsAward);
        }

        public void Refresh()
        {
            // Without a table row for the chapter, the panel keeps what it showed before.
            if (Model.GetNowMissionsGroup() is not { } chapter) return;

            m_Pic1.Url = PathUtil.GetCommonIconURL(chapter.Banner1);
            m_Pic.Url = "ui://MissionsUI/" + chapter.Banner2;
            m_Part.Text = chapter.Title;
            m_Name.Text = chapter.Name;
            m_Text.Text = chapter.Describe;
            ShowRewards(chapter);

            // Turn the page when a new chapter begins. When the screen opens, the page turns automatically.
            bool isNewChapter = _chapter != 0 && _chapter != chapter.ID;
            if (isNewChapter) m_open.Play();
            _chapter = chapter.ID;
            m_StoryMissionsList.ItemCount = Model.StoryMissionsList.Count;
            RefreshClaimButton(isLastChapter: chapter.NextGroupID == chapter.ID);
        }

        private void RefreshClaimButton(bool isLastChapter)
        {
            // This turns false again once the last chapter's reward is claimed, which also hides
            // the effect below.
            bool isCompleted = Model.CheckChapterDone();
            m_CollectAll.Visible = !Model.IsStoryFinished;
            // In all other chapters, the button's title is "Next Chapter".
            if (isLastChapter) m_CollectAll.Title = Texts.Claim;
            m_CollectAll.SetLockReason(isCompleted ? null : Texts.StoryUnfinished);

            if (isCompleted)
                FXManager.ShowEffectAtPackage("fx_ui_InstangFinish2", m_Effect);
            else
                FXManager.HideEffectAtPackage(m_Effect);
        }

        private void ShowRewards(StageTaskGroupListConfig chapter)
        {
            List list = m_ItemRewards.m_ItemRewards;
            List<Item> rewards = Model.GetMissionsGroupItemListByConfigId();
            list.SetRowRenderer<UI_ItemCell>((index, cell) =>
            {
                Item reward = rewards[index];
                // IsHint counts from 1: a value of 1 features rewards[0], and 0 features none.
                bool isFeatured = chapter.IsHint == index + 1;
                cell.Refresh(reward.configId, reward.count, showCount: true, showName: false, showSwapEffect: isFeatured);
            });
            list.ItemCount = rewards.Count;
        }
    }

    public partial class UI_StoryMissionsItem
    {
        public void UpdateItem(MissionsDataItem item)
        {
            m_DoOrUndo.m_Finished.Visible = item.Status >= Completed;
            m_Des.Text = MissionsModelData.GetMissionsProgressText(item);

            // The row has room for one reward, but claiming grants the whole itemList.
            Item? reward = item.itemList.FirstOrDefault();
            m_Reward.Visible = reward != null;
            if (reward != null)
            {
                m_Reward.m_Icon.Url = PathUtil.GetIconURLById(reward.configId);
                m_Reward.m_Mineral.Text = $"{reward.count}";
            }

            // The status decides between these three, so at most one is visible.
            m_Received.Visible = item.Status == Claimed;
            m_Receive.Visible = item.Status == Completed;
            m_GoTo.Visible = item.Status < Completed && MissionsModelData.CanGoTo(item.Trace);
            // Both handlers capture this item, so they must be set at each update, or a click
            // would act on the row's previous mission.
            m_GoTo.Clicked.Set(() => VelkUtil.Goto(item.Trace, ComDef.StoryMissionsUI));
            m_Receive.Clicked.Set(() => PlayerContext.Instance.MissionsModelData.MissionAward(item));
        }
    }
}
