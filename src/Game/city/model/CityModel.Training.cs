using Client;
using Server;

namespace VelkGame;

// Trains units in the camps. A batch consists of units of the same kind, which are trained one after another.
public sealed partial class CityModel
{
    public void OnClickStartTrain(EMBuildingType type, int trainItemId)
    {
        if (City.GetBuildingByType(type) is not TrainingCampData camp) return;

        Send<SetPlayerBuildingWorkReply>(
            new() { setPlayerBuildingWork = new() { instanceId = camp.m_InstanceID, workId = trainItemId, count = 1 } },
            reply =>
            {
                bool wasIdle = camp.Work == null;
                AddUnitToBatch(camp, trainItemId, reply.workCount);
                if (wasIdle && reply.endTime > 0) CorrectTrainingTime(camp, reply.endTime);
            });
    }

    /// <summary>Adds a new unit to the batch that the camp is training, or starts a batch if the camp is empty.</summary>
    /// <param name="reportedCount">
    /// Number of units in the batch, including the new one. It's 0 if the server has left it out.
    /// </param>
    private static void AddUnitToBatch(TrainingCampData camp, int trainItemId, int reportedCount)
    {
        int batchSize = reportedCount > 0 ? reportedCount : camp.m_TotalTrainCount + 1;
        // A batch consists of units of the same kind, so the server only accepts a different kind if the camp is empty.
        bool hasBatch = camp.m_CurrTrainingData?.m_Config.TrainingItem == trainItemId;
        if (hasBatch)
            camp.OnAddTrain(trainItemId, batchSize);
        else
            camp.StartTraining(trainItemId, batchSize);
        NotifyChanged(camp);
    }

    /// <summary>Shortens a new batch if it began long ago, because the connection was lost before the reply arrived.</summary>
    private static void CorrectTrainingTime(TrainingCampData camp, int endTime)
    {
        int missedSeconds = camp.m_TrainRestTime - GetSecondsUntil(endTime);
        if (missedSeconds > CountdownTolerance) camp.MinusTrainTime(missedSeconds);
    }

    /// <summary>Adds a unit to the end of the batch.</summary>
    public void OnClickAddTrain(EMBuildingType type, int trainItemId) => OnClickStartTrain(type, trainItemId);

    /// <summary>
    /// Removes the last unit from the batch. If no other unit is in training, asks for confirmation first, because the progress
    /// of this unit will be lost.
    /// </summary>
    public void OnClickMinusTrain(EMBuildingType type, int trainItemId)
    {
        if (City.GetBuildingByType(type) is not TrainingCampData camp) return;

        if (camp.m_RestTrainCount == 1)
            PopUpUtil.Confirm(Texts.AskDismissLastUnit, () => RemoveLastUnit(camp, trainItemId));
        else
            RemoveLastUnit(camp, trainItemId);
    }

    private static void RemoveLastUnit(TrainingCampData camp, int trainItemId) => Send<CancelBuildingWorkReply>(
        new() { cancelBuildingWork = new() { instanceId = camp.m_InstanceID } },
        _ =>
        {
            camp.OnMinusTrain(trainItemId);
            NotifyChanged(camp);
        });

    public void OnClickCollectTrain(EMBuildingType type)
    {
        if (City.GetBuildingByType(type) is { } camp) OnClickCollect(camp);
    }

    public void OnClickSpeedUpTrainByDiamond(EMBuildingType type)
    {
        if (City.GetBuildingByType(type) is not TrainingCampData camp) return;

        ConfirmPayment(GetPrice, Texts.AskFinishTraining, onConfirm: FinishTraining);

        int? GetPrice() => camp.Work?.Price;

        void FinishTraining()
        {
            // If the player has just added a unit, the server would charge for that unit, too, but the price on the screen doesn't
            // include it yet.
            bool isPriceCurrent = NetworkManager.Instance.CheckIsAnswered(
                request => request.setPlayerBuildingWork?.instanceId == camp.m_InstanceID);
            if (isPriceCurrent) SpeedUpTraining(camp, PayWithDiamonds, items: []);
        }
    }

    private static void SpeedUpTraining(TrainingCampData camp, int payType, Dictionary<int, int> items)
    {
        var request = new SetUpSpeedBuildingWork { instanceId = camp.m_InstanceID, payType = payType };
        request.itemList.AddRange(Player.GetSelectedItems(items));
        Send<SetUpSpeedBuildingWorkReply>(new() { setUpSpeedBuildingWork = request }, reply =>
        {
            if (payType == PayWithDiamonds)
            {
                camp.FinishTrainingInstantly();
                NotifyJobFinished(camp);
            }
            else
            {
                camp.MinusTrainTime(reply.UpspeedTime);
                EventManager.BrocastT(CityEvents.JobSpedUp, camp);
                NotifyChanged(camp);
            }
        });
    }

    /// <summary>Updates the batches in both camps, because a technology or the VIP level has changed the training time.</summary>
    internal static void UpdateTrainingTimes()
    {
        foreach (TrainingCampData camp in City.m_BuildingDataDic.Values.OfType<TrainingCampData>())
        {
            camp.UpdateTrainingTime();
            NotifyChanged(camp);
        }
    }

    private static void OnSingleTrainFinish(TrainData unit)
    {
        if (City.GetBuildingByType(unit.m_TrainType) is not TrainingCampData camp) return;

        camp.OnSingleTrainFinish();
        if (camp.m_RestTrainCount == 0)
            NotifyJobFinished(camp);
        else
            NotifyChanged(camp);
    }
}
