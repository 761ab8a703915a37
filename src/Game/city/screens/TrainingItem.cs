namespace UIPrefab;

/// <summary>
/// A unit that a camp can train. Shows its description, the progress of its training, or the level that unlocks it.
/// </summary>
public partial class UI_TrainingItem
{
    private readonly JobCountdown _countdown = new();

    /// <summary>Shows the unit, and whether the camp is training it.</summary>
    internal void Show(TrainData unit, TrainingCampData camp)
    {
        bool isLocked = camp.m_Level < unit.m_UnlockLevel, isTaken = camp.m_TotalTrainCount > 0;
        bool isOwn = isTaken && camp.m_CurrTrainingData == unit;
        TimedJob? work = isOwn ? camp.Work : null;
        _countdown.SetJob(work);

        m_TrainingName.Text = unit.m_Name;
        m_TrainingDesc.Text = unit.m_Desc;
        m_Icon.Icon = unit.m_Config.Icon;
        m_IconBG.Icon = "train_frame" + unit.m_Config.Element;
        m_Info.Visible = work == null;
        m_Training.Visible = work != null;
        m_Train.Title = camp.TrainButtonText;
        m_Train.Visible = !isLocked && !isOwn;
        m_Finish.Visible = isOwn;
        m_Lock.Visible = isLocked;
        m_Mask.Visible = isLocked || isTaken && !isOwn;
        m_Mask.Clicked.Set(() => TipsUtil.OpenTips(isLocked ? m_UnlockInfo.Text : "BUILDING_FAIL_STATUS"));
        m_UnlockInfo.Text = Localize(Texts.UnitUnlocksAtLevel, camp.m_BuildingName, unit.m_UnlockLevel);
        m_Num.Text = $"{Localize(Texts.Left)}   [color=#7CCD7CFF]{camp.m_RestTrainCount}[/color]";
        m_CanAdd.PlainText = $"{unit.CanTrainNum}";
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _countdown.Update(m_Time, m_Cost);
    }
}
