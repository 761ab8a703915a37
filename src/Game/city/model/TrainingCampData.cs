namespace VelkGame;

/// <summary>
/// A camp that trains units one after another. One countdown runs to the end of the batch and raises an event as each unit is
/// done; finished units wait until they are collected.
/// </summary>
public abstract class TrainingCampData(
    EMPropSpeedupType kind, EMFunctionBtnType train, EMFunctionBtnType speedUpByCoin, EMFunctionBtnType speedUpByItem)
    : BuildingData
{
    public EMTrainingState m_TrainState { get; private set; } = EMTrainingState.Other;

    /// <summary>The units that the camp can train, by the id of their row.</summary>
    public Dictionary<int, TrainData> m_TrainDataDic { get; } = [];

    /// <summary>The countdown to the end of the batch.</summary>
    public TimeEvent? m_TrainTimeEvent { get; private set; }

    public int m_TrainRestTime => m_TrainTimeEvent?.m_Time ?? 0;

    /// <summary>The units still to train, the one in progress included.</summary>
    public int m_RestTrainCount { get; private set; }

    /// <summary>The units that wait to be collected.</summary>
    public int m_FinishedTrainCount { get; private set; }

    public int m_TotalTrainCount => m_RestTrainCount + m_FinishedTrainCount;

    /// <summary>Title of the button that starts training.</summary>
    public string TrainButtonText => m_BuildingType == EMBuildingType.HeroTrainingCamp ? Texts.HeroCall : Texts.Train;

    /// <summary>What the batch consists of; null when there is none.</summary>
    public TrainData? m_CurrTrainingData { get; private set; }

    public override TimedJob? Work => m_TrainState == EMTrainingState.InTraining
        ? new TimedJob(kind, this, m_CurrTrainingData!.m_Name, m_TotalTrainCount * m_CurrTrainingData.m_Time, FreeTime: 0,
            m_TrainTimeEvent!, PriceAt)
        : null;

    public override bool HasSomethingToCollect => m_FinishedTrainCount > 0;

    public override void InitBuilding(int id, AreaData? plot, CityBuildingBuildConfig? row, Common.Building record, int level)
    {
        base.InitBuilding(id, plot, row, record, level);
        Dictionary<int, CityBuildingTrainingCampConfig> units = ConfigDataMgr.Instance.GetTrainingDicByType((int)m_BuildingType);
        foreach ((int key, CityBuildingTrainingCampConfig unit) in units)
            m_TrainDataDic.TryAdd(key, new TrainData(m_BuildingType, unit));
    }

    public override List<FunctionBtnData> GetFunctionBtnData()
    {
        List<FunctionBtnData> buttons = base.GetFunctionBtnData();
        if (m_BuildingBuildState != EMBuildingBuildState.Normal) return buttons;
        if (m_TrainState == EMTrainingState.InTraining) OfferWorkSpeedUps(buttons, speedUpByCoin, speedUpByItem);
        buttons.Add(new(train));
        return buttons;
    }

    public void StartTraining(int id, int count)
    {
        if (!Choose(id)) return;
        DropCountdown();
        Train(count, 0, count * m_CurrTrainingData!.m_Time);
    }

    /// <summary>Resumes a batch of which <paramref name="totalCount"/> units are not collected yet.</summary>
    public void ContinueTrain(int id, int restTime, int totalCount)
    {
        if (!Choose(id)) return;
        int rest = CityRules.GetUnfinishedCount(restTime, m_CurrTrainingData!.m_Time, totalCount);
        DropCountdown();
        Train(rest, totalCount - rest, restTime);
    }

    /// <summary>
    /// A unit takes another time from now on. How many are done follows from what is left of the batch, here and on the server.
    /// </summary>
    public void Recount()
    {
        if (m_TrainState != EMTrainingState.InTraining) return;
        int rest = CityRules.GetUnfinishedCount(m_TrainRestTime, m_CurrTrainingData!.m_Time, m_TotalTrainCount);
        // The countdown stays: it may not have counted yet what has just gone by.
        Train(rest, m_TotalTrainCount - rest, m_TrainRestTime);
    }

    /// <summary>Takes over a batch that was finished while the player was away.</summary>
    public void OnRestoreTrainFinish(int workId, int totalCount)
    {
        if (!Choose(workId)) return;
        m_FinishedTrainCount = totalCount;
        Stop();
    }

    public void OnSingleTrainFinish()
    {
        m_FinishedTrainCount++;
        m_RestTrainCount--;
        if (m_RestTrainCount <= 0) Stop();
    }

    /// <summary>Puts one more unit at the end of the batch, which has <paramref name="count"/> units then.</summary>
    public void OnAddTrain(int itemId, int count)
    {
        if (m_CurrTrainingData?.m_Config.TrainingItem != itemId) return;
        int rest = Math.Max(count - m_FinishedTrainCount, 1);
        Train(rest, count - rest, m_TrainRestTime + m_CurrTrainingData.m_Time);
    }

    /// <summary>Takes the last unit off the batch; the one in progress goes on.</summary>
    public void OnMinusTrain(int itemId)
    {
        if (m_CurrTrainingData?.m_Config.TrainingItem != itemId || m_RestTrainCount == 0) return;
        if (m_RestTrainCount > 1) Train(m_RestTrainCount - 1, m_FinishedTrainCount, m_TrainRestTime - m_CurrTrainingData.m_Time);
        else Stop();
        if (m_TotalTrainCount == 0) m_CurrTrainingData = null;
    }

    /// <summary>Takes seconds off the batch; the units that this finishes raise their events within the call.</summary>
    public void MinusTrainTime(int seconds) => m_TrainTimeEvent?.UpdateTime(seconds);

    public void FinishTrainingInstantly()
    {
        m_FinishedTrainCount = m_TotalTrainCount;
        Stop();
    }

    public void CollectTrainFinish()
    {
        m_FinishedTrainCount = 0;
        if (m_RestTrainCount == 0) m_CurrTrainingData = null;
    }

    /// <summary>The units that the nearest higher level below the top opens, as names and icons.</summary>
    public List<StringString> GetNearestUnlockTrain(out int lv) => GetNearestUnlock(
        level => ConfigDataMgr.Instance.GetUnlockTrainingByTypeLevel((int)m_BuildingType, level),
        unit => new StringString(ConfigDataMgr.Instance.GetLanguageSetting(unit.TrainingName), unit.Icon), out lv);

    private int PriceAt(int seconds) => ConfigDataMgr.Instance.GetTrainingSpeedupNeeds(
        (int)m_BuildingType, m_CurrTrainingData?.m_Config.TrainingItem ?? 0, seconds);

    private bool Choose(int trainingItem)
    {
        m_CurrTrainingData = m_TrainDataDic.Values.LastOrDefault(unit => unit.m_Config.TrainingItem == trainingItem)
            ?? m_CurrTrainingData;
        return m_CurrTrainingData?.m_Config.TrainingItem == trainingItem;
    }

    private void DropCountdown()
    {
        if (m_TrainTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_TrainTimeEvent.m_Key);
        m_TrainTimeEvent = null;
    }

    /// <summary>Sets the countdown, with a point for each unit that is still to be trained.</summary>
    private void Train(int rest, int finished, int restTime)
    {
        int unitTime = m_CurrTrainingData!.m_Time;
        m_RestTrainCount = rest;
        m_FinishedTrainCount = finished;
        m_TrainState = EMTrainingState.InTraining;
        m_TrainTimeEvent ??= TimeEventManager.Instance.CreateTimeEvent(0);
        m_TrainTimeEvent.ClearAction();
        m_TrainTimeEvent.AddTime(Math.Max(restTime, 1) - m_TrainTimeEvent.m_Time);
        for (int i = 0; i < rest; i++)
            m_TrainTimeEvent.AddAction(i * unitTime, ComDef.EMCityEventType.OnSingleTrainFinish, m_CurrTrainingData!);
    }

    private void Stop()
    {
        m_RestTrainCount = 0;
        m_TrainState = EMTrainingState.Other;
        if (m_TrainTimeEvent == null) return;
        m_TrainTimeEvent.ClearAction();
        m_TrainTimeEvent.MinusTime(m_TrainTimeEvent.m_Time);
    }
}

/// <summary>The camp that trains heroes.</summary>
public sealed class HeroTrainingCampData()
    : TrainingCampData(EMPropSpeedupType.HeroTraining, EMFunctionBtnType.HeroCampTrain,
        EMFunctionBtnType.HeroCampSpeedupByCoin, EMFunctionBtnType.HeroCampSpeedupByItem);

/// <summary>The camp that trains soldiers.</summary>
public sealed class SoldierTrainingCampData()
    : TrainingCampData(EMPropSpeedupType.SoldierTraining, EMFunctionBtnType.SoldierCampTrain,
        EMFunctionBtnType.SoldierCampSpeedupByCoin, EMFunctionBtnType.SoldierCampSpeedupByItem);
