using Common;
using static VelkGame.MissionStatus;

namespace MissionsUI;

/// <summary>A mission in a list, with its progress, its rewards and a button.</summary>
public partial class UI_MissionsItem
{
    private const string Gold = "d1c186";
    private const int MaxStars = 5;

    private MissionsDataItem _missionsDataItem = null!;

    private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

    /// <summary>Returns the text with the duration of an alliance mission.</summary>
    internal static string GetDurationText(AllianceTaskListConfig row)
    {
        const int secondsPerHour = 3600;
        string duration = Duration.Clock(row.FinishTime, showHours: row.FinishTime >= secondsPerHour);
        return Localize(Texts.Duration, ColorUtil.AddColorF(duration, Gold));
    }

    /// <summary>Shows the progress of an alliance mission and the time until it's completed.</summary>
    internal static void ShowTimeLeft(UI_MissionsExperience bar, MissionsDataItem mission)
    {
        long secondsLeft = mission.SecondsLeft;
        bar.Value = 1 - (double)secondsLeft / mission.AllianceRow!.FinishTime;
        bar.m_Experience_2.Text = Duration.Clock(Math.Max(secondsLeft, 0));
    }

    protected override void OnBuilt()
    {
        m_MissionsExperience.Max = 1;
        m_Btn_MissionsItem.Clicked.Set(OpenDetails);
        // Ignore accidental taps, because an alliance mission takes hours and no other can be started until it's completed.
        m_Start.IgnoresHastyClicks = true;
        m_Start.Clicked.Set(() => Model.StartAllianceMission(_missionsDataItem));
        // Ignore accidental taps, because this button leaves the screen, and the player may still want to claim rewards there.
        m_GoTo.IgnoresHastyClicks = true;
        m_GoTo.Clicked.Set(() => VelkUtil.Goto(_missionsDataItem.Trace, ComDef.FunctionalMissionsUI));
        // With a high VIP level, players can claim the rewards of alliance missions without completing them.
        m_AutoSuc.Clicked.Set(() => Model.MissionAward(_missionsDataItem));
        m_Receive.Clicked.Set(() => Model.MissionAward(_missionsDataItem));
        m_BtnFast.Clicked.Set(OnClickFastBtn);
    }

    public void UpdateItem(MissionsDataItem item)
    {
        bool isSameMission = item == _missionsDataItem;
        if (_missionsDataItem != null && !isSameMission)
        {
            // When a mission is claimed, the others move up.
            m_Start.IgnoreLateClicks();
            m_GoTo.IgnoreLateClicks();
        }
        _missionsDataItem = item;
        bool isUnlocked = MissionsModelData.CheckMissionUnLock(item);
        m_TaskIcon.Url = PathUtil.GetCommonIconURL(item.Icon);
        m_TaskIcon.Grayed = !isUnlocked;
        m_Lock.Visible = !isUnlocked;
        m_MissionsDes.Text = item.AllianceRow != null ? item.Describe : MissionsModelData.GetMissionsProgressText(item);
        m_look.SelectedPage = GetLookPage(item, isUnlocked);
        ShowReward(item);
        ShowButtons(item, isUnlocked);

        // The bar of a locked mission shows what unlocks the mission.
        m_MissionsExperience.m_Experience.Text = isUnlocked ? "" : MissionsModelData.GetMissionsUnLockText(item);
        m_MissionsExperience.m_Experience_2.Text = "";
        if (item.AllianceRow != null)
            ShowAllianceMission(item, item.AllianceRow);
        else
            ShowProgress(item, isSameMission);
    }

    public void Tick()
    {
        if (_missionsDataItem is { AllianceRow: not null, Status: InProgress })
            ShowTimeLeft(m_MissionsExperience, _missionsDataItem);
    }

    /// <summary>
    /// Whether there's nothing left to do. Daily missions are over once they're completed, because they have no reward to claim.
    /// </summary>
    private static bool IsOver(MissionsDataItem item)
    {
        bool isCompletedDaily = item is { missionsType: MissionType.Daily, Status: Completed };
        return item.Status == Claimed || isCompletedDaily;
    }

    /// <summary>Returns the name of the style in which a mission's row is shown.</summary>
    private static string GetLookPage(MissionsDataItem item, bool isUnlocked)
    {
        if (!isUnlocked) return "locked";
        if (IsOver(item)) return "done";
        if (item.Status == Completed) return "ready";

        // Only one alliance mission can be in progress at a time. The others have to wait, unless they can be finished
        // instantly.
        bool isNotStarted = item.AllianceRow != null && item.Status == Available;
        bool canStart = MissionsModelData.CanFinishInstantly || Model.CheckMissionsNoDoing();
        return isNotStarted && !canStart ? "waiting" : "plain";
    }

    private void OpenDetails()
    {
        if (MissionsModelData.CheckMissionUnLock(_missionsDataItem))
            UI_MissionsDetails.Open(_missionsDataItem);
        else
            TipsUtil.OpenTips(MissionsModelData.GetMissionsUnLockText(_missionsDataItem));
    }

    /// <summary>Shows the reward of a mission: points for a daily mission, and items for any other mission.</summary>
    private void ShowReward(MissionsDataItem item)
    {
        bool isDaily = item.missionsType == MissionType.Daily;
        m_Reward1.Visible = isDaily;
        m_Reward1.m_title.Text = Texts.Score;
        m_Reward1.m_Des.Text = Localize(Texts.PlusN, item.Integral);
        m_Reward2.Visible = !isDaily;
        m_Reward2.Show(item.itemList);
    }

    private void ShowButtons(MissionsDataItem item, bool isUnlocked)
    {
        bool isDaily = item.missionsType == MissionType.Daily;
        m_Receive.Visible = isUnlocked && !isDaily && item.Status == Completed;
        m_Received.Visible = isUnlocked && IsOver(item);
        m_Received.Text = isDaily ? Texts.Done : Texts.Received;
        ShowGoButton(item, isUnlocked);
        ShowAllianceButtons(item);
    }

    private void ShowGoButton(MissionsDataItem item, bool isUnlocked)
    {
        bool isUnfinished = item.AllianceRow == null && item.Status < Completed;
        // Tapping the button of a locked mission shows what unlocks the mission.
        bool hasLink = !isUnlocked || MissionsModelData.CanGoTo(item.Trace);
        m_GoTo.Visible = isUnfinished && hasLink;
        m_GoTo.SetLockReason(isUnlocked ? null : GoToRequirement);
    }

    private void ShowAllianceButtons(MissionsDataItem item)
    {
        bool isUnfinished = item.AllianceRow != null && item.Status < Completed;
        bool canFinishInstantly = isUnfinished && MissionsModelData.CanFinishInstantly;
        bool takesTime = isUnfinished && !canFinishInstantly;
        m_AutoSuc.Visible = canFinishInstantly;
        m_Start.Visible = takesTime && item.Status == Available && Model.CheckMissionsNoDoing();
        m_GoOn.Visible = m_BtnFast.Visible = takesTime && item.Status == InProgress;
    }

    private void ShowAllianceMission(MissionsDataItem item, AllianceTaskListConfig row)
    {
        m_CompletionTime.Visible = item.Status == Available;
        m_CompletionTime.Text = GetDurationText(row);
        m_MissionsExperience.Visible = item.Status != Available;
        if (item.Status == InProgress)
        {
            ShowTimeLeft(m_MissionsExperience, item);
        }
        else if (item.Status == Completed)
        {
            m_MissionsExperience.Value = 1;
            m_MissionsExperience.m_Experience_2.Text = Texts.Complete;
        }

        m_StarLv.ItemCount = row.Star;
        if (row.Star == MaxStars)
            FXManager.ShowEffectAtPackage("fx_UI_choukadaoju2", m_Effect);
        else
            FXManager.HideEffectAtPackage(m_Effect);
    }

    private void ShowProgress(MissionsDataItem item, bool isSameMission)
    {
        m_CompletionTime.Visible = false;
        m_MissionsExperience.Visible = true;
        m_StarLv.ItemCount = 0;
        FXManager.HideEffectAtPackage(m_Effect);

        float progress = (float)item.Progress / item.Goal;
        if (isSameMission && progress == item.lastProgress) return;

        // Animate the bar only for progress that the player hasn't seen yet, and never for completed daily missions.
        bool isCompletedDaily = item is { missionsType: MissionType.Daily, Status: Completed };
        bool isAnimated = progress > item.lastProgress && !isCompletedDaily;
        item.lastProgress = progress;
        if (isAnimated)
        {
            m_MissionsExperience.Value = 0;
            m_MissionsExperience.TweenValue(progress, seconds: 1.5);
        }
        else
        {
            m_MissionsExperience.Value = progress;
        }
    }

    /// <summary>Tells the player what unlocks the mission. If a building has to be upgraded, opens that building.</summary>
    private void GoToRequirement()
    {
        int buildingType = CityUtil.GetFirstIntInt(_missionsDataItem.BuildingLevel).m_Key;
        bool needsBuilding = _missionsDataItem is { VipLevel: 0, PlayerLevel: 0 } && buildingType != 0;
        if (needsBuilding) VelkUtil.Goto(JumpType.Upgrade, buildingType, ComDef.FunctionalMissionsUI);
        TipsUtil.OpenTips(MissionsModelData.GetMissionsUnLockText(_missionsDataItem));
    }

    private void OnClickFastBtn()
    {
        MissionsDataItem mission = _missionsDataItem;
        int price = MissionUtil.GetFinishPrice(mission.AllianceRow!, mission.SecondsLeft);
        if (!PlayerContext.CheckDiamonds(price)) return;

        PopUpUtil.Confirm(Localize(Texts.AskFinishMission, price), () => Model.SpeedAllianceMission(mission));
    }
}

public partial class UI_Reward2
{
    public void Show(List<Item> items)
    {
        (Loader Icon, Text Count)[] slots = [(m_Icon1, m_Des1), (m_Icon2, m_Des2), (m_Icon3, m_Des3)];
        for (int i = 0; i < slots.Length; i++)
        {
            Item? item = items.ElementAtOrDefault(i);
            slots[i].Icon.Url = item == null ? "" : PathUtil.GetIconURLById(item.configId);
            slots[i].Count.Text = item == null ? "" : CityUtil.GetFixedResourcesNum(item.count);
        }
    }
}
