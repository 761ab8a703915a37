using Common;
using static VelkGame.MissionStatus;

namespace MissionsUI;

/// <summary>A mission in a list, with its progress, its rewards and a button.</summary>
public partial class UI_MissionsItem
{
    private const string Gold = "d1c186";

    private MissionsDataItem _missionsDataItem = null!;

    private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

    /// <summary>Returns the text with the duration of an alliance mission.</summary>
    internal static string GetDurationText(AllianceTaskListConfig row) => Localize(Texts.Duration,
        ColorUtil.AddColorF(
            Duration.Clock(row.FinishTime, hours: row.FinishTime >= 3600), Gold));

    /// <summary>Shows the time left of an alliance mission in progress.</summary>
    internal static void ShowTimeLeft(UI_MissionsExperience bar, MissionsDataItem mission)
    {
        long left = mission.missions.progress - EngineUtil.GetServerTime();
        bar.Value = 1 - (double)left / mission.AllianceRow!.FinishTime;
        bar.m_Experience_2.Text = Duration.Clock(Math.Max(left, 0));
    }

    protected override void OnBuilt()
    {
        m_MissionsExperience.Max = 1;
        m_Btn_MissionsItem.Clicked.Set(() =>
        {
            if (MissionsModelData.CheckMissionUnLock(_missionsDataItem)) UI_MissionsDetails.Open(_missionsDataItem);
            else TipsUtil.OpenTips(MissionsModelData.GetMissionsUnLockText(_missionsDataItem));
        });
        // The mission takes hours, and no other can be started meanwhile.
        m_Start.IgnoresHastyClicks = true;
        m_Start.Clicked.Set(() => Model.StartAllianceMission(_missionsDataItem));
        // The player may still be tapping to claim other rewards, and this button leaves the screen.
        m_GoTo.IgnoresHastyClicks = true;
        m_GoTo.Clicked.Set(() => VelkUtil.Goto(_missionsDataItem.Trace, ComDef.FunctionalMissionsUI));
        m_AutoSuc.Clicked.Set(() => Model.MissionAward(_missionsDataItem));
        m_Receive.Clicked.Set(() => Model.MissionAward(_missionsDataItem));
        m_BtnFast.Clicked.Set(OnClickFastBtn);
    }

    public void UpdateItem(MissionsDataItem item)
    {
        bool isSame = item == _missionsDataItem;
        _missionsDataItem = item;
        bool isOpen = MissionsModelData.CheckMissionUnLock(item), isJob = item.AllianceRow != null;
        bool isDaily = item.missionsType == MissionType.Daily;
        bool isOver = item.Status == Claimed || (isDaily && item.Status == Completed);
        m_TaskIcon.Url = PathUtil.GetCommonIconURL(item.Icon);
        m_TaskIcon.Grayed = !isOpen;
        m_Lock.Visible = !isOpen;
        m_MissionsDes.Text = isJob ? item.Describe : MissionsModelData.GetMissionsProgressText(item);
        m_look.SelectedPage = !isOpen ? "locked" : isOver ? "done" : item.Status == Completed ? "ready"
            : isJob && item.Status == Available && !MissionsModelData.CanFinishInstantly && !Model.CheckMissionsNoDoing()
                ? "waiting" : "plain";

        m_Reward1.Visible = isDaily;
        m_Reward1.m_title.Text = Texts.Score;
        m_Reward1.m_Des.Text = Localize(Texts.PlusN, item.Integral);
        m_Reward2.Visible = !isDaily;
        m_Reward2.Show(item.itemList);

        bool canClaim = isOpen && !isDaily && item.Status == Completed;
        bool canEnd = isJob && item.Status < Completed && MissionsModelData.CanFinishInstantly;
        m_Receive.Visible = canClaim;
        m_AutoSuc.Visible = canEnd;
        m_Start.Visible = isJob && item.Status == Available && !canEnd && Model.CheckMissionsNoDoing();
        m_GoOn.Visible = m_BtnFast.Visible = isJob && item.Status == InProgress && !canEnd;
        m_GoTo.Visible = !isJob && item.Status < Completed && (!isOpen || MissionsModelData.CanGoTo(item.Trace));
        m_GoTo.SetLockReason(isOpen ? null : ShowRequirement);
        m_Received.Visible = isOpen && isOver;
        m_Received.Text = isDaily ? Texts.Done : Texts.Received;
        RefreshProgress(isOpen, isSame);
    }

    public void Tick()
    {
        if (_missionsDataItem is { AllianceRow: not null, Status: InProgress }) ShowTimeLeft(m_MissionsExperience, _missionsDataItem);
    }

    private void RefreshProgress(bool isOpen, bool isSame)
    {
        MissionsDataItem item = _missionsDataItem;
        AllianceTaskListConfig? job = item.AllianceRow;
        m_CompletionTime.Visible = job != null && item.Status == Available;
        m_MissionsExperience.Visible = !m_CompletionTime.Visible;
        m_MissionsExperience.m_Experience.Text = isOpen ? "" : MissionsModelData.GetMissionsUnLockText(item);
        m_MissionsExperience.m_Experience_2.Text = "";
        m_StarLv.ItemCount = job?.Star ?? 0;
        if (job?.Star == 5) FXManager.ShowEffectAtPackage("fx_UI_choukadaoju2", m_Effect);
        else FXManager.HideEffectAtPackage(m_Effect);
        if (job == null)
        {
            // Animate the bar only if there's new progress since the player last looked. Completed daily missions don't need
            // that.
            float progress = (float)item.Progress / item.Goal;
            if (isSame && progress == item.lastProgress) return;
            bool isOver = item is { missionsType: MissionType.Daily, Status: Completed };
            m_MissionsExperience.Value = progress > item.lastProgress && !isOver ? 0 : progress;
            item.lastProgress = progress;
            m_MissionsExperience.TweenValue(progress, 1.5);
            return;
        }
        m_CompletionTime.Text = GetDurationText(job);
        if (item.Status == InProgress) ShowTimeLeft(m_MissionsExperience, item);
        else if (item.Status == Completed)
        {
            m_MissionsExperience.Value = 1;
            m_MissionsExperience.m_Experience_2.Text = Texts.Complete;
        }
    }

    /// <summary>Tells the player what unlocks the mission, and opens the building that has to be upgraded.</summary>
    private void ShowRequirement()
    {
        int building = CityUtil.GetFirstIntInt(_missionsDataItem.BuildingLevel).m_Key;
        if (_missionsDataItem is { VipLevel: 0, PlayerLevel: 0 } && building != 0)
            VelkUtil.Goto(JumpType.Upgrade, building, ComDef.FunctionalMissionsUI);
        TipsUtil.OpenTips(MissionsModelData.GetMissionsUnLockText(_missionsDataItem));
    }

    private void OnClickFastBtn()
    {
        MissionsDataItem job = _missionsDataItem;
        int price = MissionUtil.GetFinishPrice(job.AllianceRow!, job.missions.progress - EngineUtil.GetServerTime());
        if (PlayerContext.CheckDiamonds(price))
            PopUpUtil.Confirm(Localize(Texts.AskFinishMission, price), () => Model.SpeedAllianceMission(job));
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
