/*
 * Shows one mission in a pop-up window and lets the player start it, go to it or claim its
 * rewards. Open creates the control and its window, and Show fills in the mission, its rewards and
 * the buttons that suit its type and status. Show runs again on each UI refresh, while a timer
 * updates only the countdown of an alliance mission in progress. The icon, description and
 * progress bar are left to UI_MissionsGroup1, which borrows its duration and countdown texts from
 * the rows of the mission list.
 */
using Common;
using static VelkGame.MissionStatus;

namespace MissionsUI;

/// <summary>A pop-up with the details of a mission.</summary>
public partial class UI_MissionsDetails
{
    private UIWindow _window = null!;
    /// <summary>
    /// The button handlers read this field when they're clicked, so they act on the mission that
    /// was shown last.
    /// </summary>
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
        m_Ok.Clicked.Set(GoToMission);
        m_Receive.Clicked.Set(ClaimAndClose);
        m_AutoSuc.Clicked.Set(ClaimAndClose);
        // Starting a mission leaves the pop-up open, unlike claiming or following the link.
        m_Start.Clicked.Set(() => Model.StartAllianceMission(missionsItem));
        m_ItemRewards.SetRowRenderer<UI_ItemCell>((index, cell) =>
            cell.Refresh(index, missionsItem.itemList[index], showCount: true, showName: true));
        // Reads the same mission object again, so a new status changes the buttons, for example
        // from m_Start to m_GoOn.
        UIManager.Instance.SubscribeToRefresh(() => Show(missionsItem), Scope);
        App.Current.Every(1, RefreshTimeLeft, Scope);
    }

    private void RefreshTimeLeft()
    {
        // The pattern also fails for null, so a tick before the first Show does nothing.
        if (missionsItem is { AllianceRow: not null, Status: InProgress })
            UI_MissionsItem.ShowTimeLeft(m_MissionsGroup1.m_TaskExperience, missionsItem);
    }

    /// <summary>Shows a mission with its rewards. Daily missions have no rewards, so their progress is shown instead.</summary>
    private void Show(MissionsDataItem mission)
    {
        // Must come before the item count is set, because the reward renderer reads its items from
        // this field.
        missionsItem = mission;
        bool isDaily = mission.missionsType == MissionType.Daily;
        m_Title.Text = mission.Name;
        m_MissionsGroup1.Show(mission);
        Text heading = m_EquipmentAttribute;
        heading.Text = isDaily ? Texts.Progress : Texts.Rewards;
        m_ItemRewards.Visible = !isDaily;
        m_ItemRewards.ItemCount = mission.itemList.Count;
        ShowScore(mission);

        if (mission.AllianceRow != null)
            ShowAllianceButtons(mission);
        else
            ShowButtons(mission);
    }

    /// <summary>Shows how much a daily mission has added to the day's score.</summary>
    private void ShowScore(MissionsDataItem mission)
    {
        // Depends on the order of the statuses: a mission worth 10 points counts 0 while it's in
        // progress, and 10 from Completed on.
        int earnedScore = mission.Status >= Completed ? mission.Integral : 0;
        m_Tip.Visible = m_Tip2.Visible = mission.missionsType == MissionType.Daily;
        m_Tip.Text = Localize(Texts.CompletedOf, mission.Progress, mission.Goal);
        m_Tip2.Text = Localize(Texts.ScoreOfMission, earnedScore, mission.Integral);
    }

    /// <summary>
    /// Shows one button at most. Finishing instantly takes the place of both m_Start and m_GoOn. No
    /// button is left for a claimed mission, or for an available one that has to wait for another
    /// mission.
    /// </summary>
    private void ShowAllianceButtons(MissionsDataItem mission)
    {
        bool canFinishInstantly = mission.Status < Completed && MissionsModelData.CanFinishInstantly;
        m_AutoSuc.Visible = canFinishInstantly;
        m_Start.Visible = mission.Status == Available && !canFinishInstantly && Model.CheckMissionsNoDoing();
        m_GoOn.Visible = mission.Status == InProgress && !canFinishInstantly;
        m_Receive.Visible = mission.Status == Completed;
        m_Ok.Visible = false;
    }

    private void ShowButtons(MissionsDataItem mission)
    {
        bool isDaily = mission.missionsType == MissionType.Daily;
        // Unlike daily missions, achievements keep their link after they have been claimed.
        bool needsLink = isDaily ? mission.Status < Completed : mission.Status != Completed;
        // A mission without a reachable target gets no link, even if it's unfinished.
        m_Ok.Visible = needsLink && MissionsModelData.CanGoTo(mission.Trace);
        m_Receive.Visible = !isDaily && mission.Status == Completed;
        m_AutoSuc.Visible = m_Start.Visible = m_GoOn.Visible = false;
    }

    private void GoToMission()
    {
        CloseUI();
        VelkUtil.Goto(missionsItem.Trace, ComDef.FunctionalMissionsUI);
    }

    private void ClaimAndClose()
    {
        // The mission stays in the field after the window is disposed, so it can still be claimed.
        CloseUI();
        Model.MissionAward(missionsItem);
    }

    private void CloseUI() => _window.Dispose();
}

public partial class UI_MissionsGroup1
{
    internal void Show(MissionsDataItem mission)
    {
        m_TaskIcon.Url = PathUtil.GetCommonIconURL(mission.Icon);
        // List rows use this text for what unlocks a mission. Locked missions don't get here,
        // because the row shows a tip instead of opening the details.
        m_TaskExperience.m_Experience.Text = "";
        if (mission.AllianceRow != null)
            ShowAllianceMission(mission, mission.AllianceRow);
        else
            ShowProgress(mission);
    }

    private void ShowAllianceMission(MissionsDataItem mission, AllianceTaskListConfig row)
    {
        m_MyScores.Text = mission.Describe;
        m_StarLv.ItemCount = row.Star;
        m_CompletionTime.Visible = mission.Status == Available;
        m_CompletionTime.Text = UI_MissionsItem.GetDurationText(row);
        // The bar is hidden until the mission is started, and full once the mission is completed.
        m_TaskExperience.Visible = mission.Status != Available;
        // With a FinishTime of 7200 and 1800 seconds left, the bar is at 0.75. The other branch
        // also runs for an available mission, but its bar is hidden.
        if (mission.Status == InProgress)
            UI_MissionsItem.ShowTimeLeft(m_TaskExperience, mission);
        else
            ShowBar(progress: 1);
    }

    private void ShowProgress(MissionsDataItem mission)
    {
        m_MyScores.Text = MissionsModelData.GetMissionsProgressText(mission);
        m_StarLv.ItemCount = 0;
        m_CompletionTime.Visible = false;
        m_TaskExperience.Visible = true;
        // The cast prevents integer division, which would turn 3 of 4 into 0 instead of 0.75.
        ShowBar((double)mission.Progress / mission.Goal);
    }

    private void ShowBar(double progress)
    {
        // Without this tolerance, rounding errors could make the percentage too low by 1.
        const double tolerance = 1e-6;
        m_TaskExperience.Value = progress;
        // The percentage is cut off, not rounded, so 199 of 200 shows 99% and only a full bar
        // shows the text for completion. For 29 of 100, the product is slightly below 29, and the
        // tolerance keeps it from showing 28%.
        m_TaskExperience.m_Experience_2.Text = progress >= 1 ? Texts.Complete : $"{(int)(progress * 100 + tolerance)}%";
    }
}
