using Common;
using MissionsUI;
using static VelkGame.MissionStatus;

namespace VelkGame
{
    /// <summary>The story, a book that shows the current chapter.</summary>
    [Screen(ComDef.StoryMissionsUI, ResourceBar = ResourceLabShowType.Hide)]
    public sealed class StoryMissionsUITask(string name) : PanelTask<UI_StoryMissionsPanel>(name)
    {
        protected override Node CloseButton => panel.m_closeButton;

        public override void Refresh() => panel.Refresh();

        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
            funcStrEx == "ListBtn" && int.TryParse(paramStr, out int row)
            ? (panel.m_StoryMissionsList.Item(row) as UI_StoryMissionsItem)?.m_Receive
            : null;
    }
}

namespace MissionsUI
{
    public partial class UI_StoryMissionsPanel
    {
        private int _chapter;

        private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

        protected override void OnBuilt()
        {
            List rewards = m_ItemRewards.m_ItemRewards;
            rewards.Scrolled.Add(() => TipsUtil.CloseItemTips());
            m_StoryMissionsList.SetRowRenderer<UI_StoryMissionsItem>(
                (index, row) => row.UpdateItem(Model.StoryMissionsList[index]));
            m_CollectAll.Clicked.Set(Model.StoryMissionsAward);
        }

        public void Refresh()
        {
            if (Model.GetNowMissionsGroup() is not { } chapter) return;
            m_Pic1.Url = PathUtil.GetCommonIconURL(chapter.Banner1);
            m_Pic.Url = "ui://MissionsUI/" + chapter.Banner2;
            m_Part.Text = chapter.Title;
            m_Name.Text = chapter.Name;
            m_Text.Text = chapter.Describe;
            List<Item> rewards = Model.GetMissionsGroupItemListByConfigId();
            m_ItemRewards.m_ItemRewards.SetRowRenderer<UI_ItemCell>((index, cell) => cell.Refresh(
                rewards[index].configId, rewards[index].count, showCount: true, showName: false,
                showSwapEffect: chapter.IsHint == index + 1));
            m_ItemRewards.m_ItemRewards.ItemCount = rewards.Count;
            if (_chapter != 0 && _chapter != chapter.ID) m_open.Play();
            _chapter = chapter.ID;

            bool isDone = Model.CheckChapterDone();
            m_StoryMissionsList.ItemCount = Model.StoryMissionsList.Count;
            m_CollectAll.Visible = !Model.IsStoryFinished;
            if (chapter.NextGroupID == chapter.ID) m_CollectAll.Title = Texts.Claim;
            m_CollectAll.SetLockReason(isDone ? null : Texts.StoryUnfinished);
            if (isDone) FXManager.ShowEffectAtPackage("fx_ui_InstangFinish2", m_Effect);
            else FXManager.HideEffectAtPackage(m_Effect);
        }
    }

    public partial class UI_StoryMissionsItem
    {
        public void UpdateItem(MissionsDataItem item)
        {
            m_DoOrUndo.m_Finished.Visible = item.Status >= Completed;
            m_Des.Text = MissionsModelData.GetMissionsProgressText(item);
            m_Reward.Visible = item.itemList.Count > 0;
            if (item.itemList is [var reward, ..])
                (m_Reward.m_Icon.Url, m_Reward.m_Mineral.Text) = (PathUtil.GetIconURLById(reward.configId), $"{reward.count}");
            m_Received.Visible = item.Status == Claimed;
            m_Receive.Visible = item.Status == Completed;
            m_GoTo.Visible = item.Status < Completed && MissionsModelData.CanGoTo(item.Trace);
            m_GoTo.Clicked.Set(() => VelkUtil.Goto(item.Trace, ComDef.StoryMissionsUI));
            m_Receive.Clicked.Set(() => PlayerContext.Instance.MissionsModelData.MissionAward(item));
        }
    }
}
