using Common;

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
        m_TrainingName.Text = unit.m_Name;
        m_TrainingDesc.Text = unit.m_Desc;
        m_Icon.Icon = unit.m_Config.Icon;
        m_IconBG.Icon = "train_frame" + unit.m_Config.Element;

        // A camp can only train one kind of unit at a time.
        bool isLocked = camp.m_Level < unit.m_UnlockLevel;
        bool isCampInUse = camp.m_TotalTrainCount > 0;
        bool isCurrent = isCampInUse && camp.m_CurrTrainingData == unit;
        bool isOtherCurrent = isCampInUse && !isCurrent;
        m_Train.Title = camp.TrainButtonText;
        m_Train.Visible = !isLocked && !isCurrent;
        m_Finish.Visible = isCurrent;
        ShowTraining(unit, camp, isCurrent ? camp.Work : null);

        m_Lock.Visible = isLocked;
        m_UnlockInfo.Text = Localize(Texts.UnitUnlocksAtLevel, camp.m_BuildingName, unit.m_UnlockLevel);
        m_Mask.Visible = isLocked || isOtherCurrent;
        m_Mask.Clicked.Set(() => TipsUtil.OpenTips(isLocked ? m_UnlockInfo.Text : nameof(RESULT.BUILDING_FAIL_STATUS)));
    }

    /// <summary>Shows the progress of the unit's training, or the unit's description if it isn't in training.</summary>
    private void ShowTraining(TrainData unit, TrainingCampData camp, TimedJob? training)
    {
        _countdown.SetJob(training);
        m_Info.Visible = training == null;
        m_Training.Visible = training != null;
        m_Num.Text = $"{Localize(Texts.Left)}   [color=#7CCD7CFF]{camp.m_RestTrainCount}[/color]";
        m_CanAdd.PlainText = $"{unit.CanTrainNum}";
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _countdown.Update(m_Time, m_Cost);
    }
}
