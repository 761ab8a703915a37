namespace VelkGame;

/// <summary>
/// A camp that trains units one after another. The countdown runs to the end of the whole batch and raises an event for each
/// finished unit. Finished units wait in the camp until they're collected.
/// </summary>
public abstract class TrainingCampData(
    EMPropSpeedupType kind, EMFunctionBtnType train, EMFunctionBtnType speedUpByCoin, EMFunctionBtnType speedUpByItem)
    : BuildingData
{
    /// <summary>
    /// Number of units that have finished since the player asked to collect the others; null if no reply is pending.
    /// </summary>
    private int? _finishedSinceRequest;

    public EMTrainingState m_TrainState { get; private set; } = EMTrainingState.Other;

    /// <summary>Units that the camp can train, by the ID of their table row.</summary>
    public Dictionary<int, TrainData> m_TrainDataDic { get; } = [];

    /// <summary>Countdown to the end of the batch.</summary>
    public TimeEvent? m_TrainTimeEvent { get; private set; }

    public int m_TrainRestTime => m_TrainTimeEvent?.m_Time ?? 0;

    /// <summary>Number of units that aren't finished, including the current one.</summary>
    public int m_RestTrainCount { get; private set; }

    /// <summary>Number of units that are waiting to be collected.</summary>
    public int m_FinishedTrainCount { get; private set; }

    public int m_TotalTrainCount => m_RestTrainCount + m_FinishedTrainCount;

    /// <summary>Title of the button that starts training.</summary>
    public string TrainButtonText => m_BuildingType == EMBuildingType.HeroTrainingCamp ? Texts.HeroCall : Texts.Train;

    /// <summary>The kind of unit in the current batch; null if the camp is empty.</summary>
    public TrainData? m_CurrTrainingData { get; private set; }

    public override TimedJob? Work
    {
        get
        {
            if (m_TrainState != EMTrainingState.InTraining) return null;

            TrainData unit = m_CurrTrainingData!;
            int totalTime = m_TotalTrainCount * unit.m_Time;
            return new TimedJob(kind, Location: this, unit.m_Name, totalTime, FreeTime: 0, m_TrainTimeEvent!, PriceAt);
        }
    }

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

        if (m_TrainState == EMTrainingState.InTraining) ReplaceUpgradeButtonWithSpeedUps(buttons, speedUpByCoin, speedUpByItem);
        buttons.Add(new(train));
        return buttons;
    }

    public void StartTraining(int id, int count)
    {
        if (!TrySelectUnit(id)) return;

        StopCountdown();
        UpdateBatch(unfinished: count, finished: 0, restTime: count * m_CurrTrainingData!.m_Time);
    }

    /// <summary>Resumes a batch at login.</summary>
    /// <param name="totalCount">Number of units in the batch, including finished ones that haven't been collected.</param>
    public void ContinueTrain(int id, int restTime, int totalCount)
    {
        if (!TrySelectUnit(id)) return;

        int unfinished = CityRules.GetUnfinishedCount(restTime, m_CurrTrainingData!.m_Time, totalCount);
        int finished = totalCount - unfinished;
        StopCountdown();
        UpdateBatch(unfinished, finished, restTime);
    }

    /// <summary>
    /// Applies a changed training time. The remaining time of the batch stays the same, so the number of finished units may
    /// change, as it does on the server.
    /// </summary>
    public void UpdateTrainingTime()
    {
        if (m_TrainState != EMTrainingState.InTraining) return;

        int unfinished = CityRules.GetUnfinishedCount(m_TrainRestTime, m_CurrTrainingData!.m_Time, m_TotalTrainCount);
        int finished = m_TotalTrainCount - unfinished;
        UpdateBatch(unfinished, finished, m_TrainRestTime);
    }

    /// <summary>Restores a batch that was finished while the player was away.</summary>
    public void OnRestoreTrainFinish(int workId, int totalCount)
    {
        if (!TrySelectUnit(workId)) return;

        m_FinishedTrainCount = totalCount;
        StopTraining();
    }

    public void OnSingleTrainFinish()
    {
        m_FinishedTrainCount++;
        _finishedSinceRequest++;
        m_RestTrainCount--;
        if (m_RestTrainCount <= 0) StopTraining();
    }

    /// <summary>Adds a unit to the end of the batch.</summary>
    /// <param name="count">Number of units in the batch, including the new one.</param>
    public void OnAddTrain(int itemId, int count)
    {
        if (m_CurrTrainingData?.m_Config.TrainingItem != itemId) return;

        // At least the new unit is unfinished, even if the number of finished units is outdated.
        int unfinished = Math.Max(count - m_FinishedTrainCount, 1);
        int finished = count - unfinished;
        int restTime = m_TrainRestTime + m_CurrTrainingData.m_Time;
        UpdateBatch(unfinished, finished, restTime);
    }

    /// <summary>Removes the last unit from the batch. If it's the only unfinished one, training stops.</summary>
    public void OnMinusTrain(int itemId)
    {
        if (m_CurrTrainingData?.m_Config.TrainingItem != itemId || m_RestTrainCount == 0) return;

        if (m_RestTrainCount > 1)
        {
            int restTime = m_TrainRestTime - m_CurrTrainingData.m_Time;
            UpdateBatch(unfinished: m_RestTrainCount - 1, m_FinishedTrainCount, restTime);
        }
        else
        {
            StopTraining();
            bool isCampEmpty = m_FinishedTrainCount == 0;
            if (isCampEmpty) m_CurrTrainingData = null;
        }
    }

    /// <summary>Shortens the training. If this finishes any units, their events are raised before the method returns.</summary>
    public void MinusTrainTime(int seconds)
    {
        m_TrainTimeEvent?.UpdateTime(seconds);
        OnSpedUp();
    }

    public void FinishTrainingInstantly()
    {
        m_FinishedTrainCount = m_TotalTrainCount;
        StopTraining();
        OnSpedUp();
    }

    /// <summary>
    /// Called when the player asks to collect the finished units. Those that finish before the reply arrives stay in the camp.
    /// </summary>
    public void OnCollectionRequested() => _finishedSinceRequest ??= 0;

    /// <summary>Called when the server refuses to hand over the finished units, so all of them stay in the camp.</summary>
    public void OnCollectionRefused() => _finishedSinceRequest = null;

    public void CollectTrainFinish()
    {
        m_FinishedTrainCount = _finishedSinceRequest ?? 0;
        _finishedSinceRequest = null;
        if (m_TotalTrainCount == 0) m_CurrTrainingData = null;
    }

    /// <summary>Finds the next level that unlocks units, and returns their names and icons.</summary>
    public List<StringString> GetNearestUnlockTrain(out int lv) => FindNextUnlocks(
        level => ConfigDataMgr.Instance.GetUnlockTrainingByTypeLevel((int)m_BuildingType, level),
        unit => new StringString(ConfigDataMgr.Instance.GetLanguageSetting(unit.TrainingName), unit.Icon), out lv);

    private int PriceAt(int seconds) => ConfigDataMgr.Instance.GetTrainingSpeedupNeeds(
        (int)m_BuildingType, m_CurrTrainingData?.m_Config.TrainingItem ?? 0, seconds);

    /// <summary>Selects the unit for the next batch. Returns false if the camp can't train it.</summary>
    private bool TrySelectUnit(int trainingItem)
    {
        TrainData? unit = m_TrainDataDic.Values.LastOrDefault(other => other.m_Config.TrainingItem == trainingItem);
        if (unit == null) return false;

        m_CurrTrainingData = unit;
        return true;
    }

    private void StopCountdown()
    {
        if (m_TrainTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_TrainTimeEvent.m_Key);
        m_TrainTimeEvent = null;
    }

    /// <summary>
    /// Called after training has been sped up. If the player has also asked to collect units, they receive those that this has
    /// finished, because the server processes requests in order.
    /// </summary>
    private void OnSpedUp()
    {
        if (_finishedSinceRequest != null) _finishedSinceRequest = 0;
    }

    /// <summary>Starts or updates the countdown, with an event for each unfinished unit.</summary>
    private void UpdateBatch(int unfinished, int finished, int restTime)
    {
        m_RestTrainCount = unfinished;
        m_FinishedTrainCount = finished;
        m_TrainState = EMTrainingState.InTraining;

        // Keep a running countdown, because a new one would lose the time since its last update.
        m_TrainTimeEvent ??= TimeEventManager.Instance.CreateTimeEvent(0);
        m_TrainTimeEvent.ClearAction();
        int newTime = Math.Max(restTime, 1);
        m_TrainTimeEvent.AddTime(newTime - m_TrainTimeEvent.m_Time);

        // A unit is finished when only the training time of the units after it is left.
        int unitTime = m_CurrTrainingData!.m_Time;
        for (int unitsAfter = 0; unitsAfter < unfinished; unitsAfter++)
            m_TrainTimeEvent.AddAction(unitsAfter * unitTime, ComDef.EMCityEventType.OnSingleTrainFinish, m_CurrTrainingData);
    }

    private void StopTraining()
    {
        m_RestTrainCount = 0;
        m_TrainState = EMTrainingState.Other;
        if (m_TrainTimeEvent == null) return;

        m_TrainTimeEvent.ClearAction();
        m_TrainTimeEvent.MinusTime(m_TrainTimeEvent.m_Time);
    }
}

public sealed class HeroTrainingCampData()
    : TrainingCampData(EMPropSpeedupType.HeroTraining, EMFunctionBtnType.HeroCampTrain,
        EMFunctionBtnType.HeroCampSpeedupByCoin, EMFunctionBtnType.HeroCampSpeedupByItem);

public sealed class SoldierTrainingCampData()
    : TrainingCampData(EMPropSpeedupType.SoldierTraining, EMFunctionBtnType.SoldierCampTrain,
        EMFunctionBtnType.SoldierCampSpeedupByCoin, EMFunctionBtnType.SoldierCampSpeedupByItem);
