using Common;
using static VelkGame.MissionStatus;

namespace MissionsUI;

/// <summary>The details of a mission.</summary>
public partial class UI_MissionsDetails
{
    private UIWindow _window = null!;
    private MissionsDataItem missionsItem = null!;

    private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

    internal static void Open(MissionsDataItem mission)
    {
        UI_MissionsDetails details = CreateInstance();
        details._window = new UIWindow(details);
        details._window.Show();
        details.Show(mission);
        // Close the details along with the mission list.
        UIManager.Instance.GetTaskBaseByName(ComDef.FunctionalMissionsUI)?.Scope.Own(details._window);
    }

    protected override void OnBuilt()
    {
        m_MissionsGroup1.m_TaskExperience.Max = 1;
        m_Btn_Close.Clicked.Set(CloseUI);
        m_Ok.Clicked.Set(() =>
        {
            CloseUI();
            VelkUtil.Goto(missionsItem.Trace, ComDef.FunctionalMissionsUI);
        });
        foreach (Button button in (Button[])[m_Receive, m_AutoSuc]) button.Clicked.Set(() =>
        {
            CloseUI();
            Model.MissionAward(missionsItem);
        });
        m_Start.Clicked.Set(() => Model.StartAllianceMission(missionsItem));
        m_ItemRewards.SetRowRenderer<UI_ItemCell>((index, cell) =>
            cell.Refresh(index, missionsItem.itemList[index], showCount: true, showName: true));
        UIManager.Instance.SubscribeToRefresh(() => Show(missionsItem), Scope);
        App.Current.Every(1, () =>
        {
            if (missionsItem is { AllianceRow: not null, Status: InProgress })
                UI_MissionsItem.ShowTimeLeft(m_MissionsGroup1.m_TaskExperience, missionsItem);
        }, Scope);
    }

    private void Show(MissionsDataItem item)
    {
        missionsItem = item;
        AllianceTaskListConfig? job = item.AllianceRow;
        bool isDaily = item.missionsType == MissionType.Daily;
        m_Title.Text = item.Name;
        m_MissionsGroup1.Show(item);
        m_EquipmentAttribute.Text = isDaily ? Texts.Progress : Texts.Rewards;
        m_Tip.Visible = m_Tip2.Visible = isDaily;
        m_Tip.Text = Localize(Texts.CompletedOf, item.Progress, item.Goal);
        m_Tip2.Text = Localize(Texts.ScoreOfMission, item.Status >= Completed ? item.Integral : 0, item.Integral);
        m_ItemRewards.Visible = !isDaily;
        m_ItemRewards.ItemCount = item.itemList.Count;

        bool canEnd = job != null && item.Status < Completed && MissionsModelData.CanFinishInstantly;
        m_AutoSuc.Visible = canEnd;
        m_Receive.Visible = !isDaily && item.Status == Completed;
        // Claimed achievements keep their button.
        m_Ok.Visible =
            job == null && (isDaily ? item.Status < Completed : item.Status != Completed)
                && MissionsModelData.CanGoTo(item.Trace);
        m_Start.Visible = job != null && item.Status == Available && !canEnd && Model.CheckMissionsNoDoing();
        m_GoOn.Visible = job != null && item.Status == InProgress && !canEnd;
    }

    private void CloseUI() => _window.Dispose();
}

public partial class UI_MissionsGroup1
{
    internal void Show(MissionsDataItem item)
    {
        m_TaskIcon.Url = PathUtil.GetCommonIconURL(item.Icon);
        m_MyScores.Text = item.AllianceRow != null ? item.Describe : MissionsModelData.GetMissionsProgressText(item);
        m_StarLv.ItemCount = item.AllianceRow?.Star ?? 0;
        m_CompletionTime.Visible = item.AllianceRow != null && item.Status == Available;
        m_TaskExperience.Visible = !m_CompletionTime.Visible;
        m_TaskExperience.m_Experience.Text = "";
        if (item.AllianceRow != null) m_CompletionTime.Text = UI_MissionsItem.GetDurationText(item.AllianceRow);
        if (item.AllianceRow != null && item.Status == InProgress)
        {
            UI_MissionsItem.ShowTimeLeft(m_TaskExperience, item);
            return;
        }
        double part = item.AllianceRow != null ? 1 : (double)item.Progress / item.Goal;
        m_TaskExperience.Value = part;
        m_TaskExperience.m_Experience_2.Text = part >= 1 ? Texts.Complete : $"{(int)(part * 100 + 1e-6)}%";
    }
}
