using Client;
using Common;
using Server;

namespace VelkGame;

// Speeds up jobs with diamonds or items, and finishes them for free if they're almost over.
public sealed partial class CityModel
{
    private const int PayWithDiamonds = 1, PayWithItems = 2;

    /// <summary>
    /// Maximum difference between the countdowns of server and client, in seconds. Only a larger difference counts as a speed-up.
    /// </summary>
    private const int CountdownTolerance = 20;

    public void OnClickFreeBtn(int instanceId)
    {
        if (City.GetBuildingDataByInstanceID(instanceId) is not { Job: not null } building) return;
        if (m_CityView?.FindItem(building) is { } item) m_CameraCtrl?.MoveTo(item);
        SpeedUpJob(building, PayWithDiamonds, items: []);
    }

    /// <summary>Asks for confirmation, and finishes a building's job for diamonds.</summary>
    /// <param name="asksIfFree">Whether to ask for confirmation even if finishing the construction job is free.</param>
    public void OnClickSpeedupByCoin(EMPropSpeedupType type, BuildingData building, bool asksIfFree = true)
    {
        // The job that the player wanted to finish may already be over, and a different one may have started.
        if (building.CurrentJob is not { } job || job.Kind != type) return;

        bool isConstruction = building.Job != null;
        if (isConstruction)
            ConfirmPayment(GetPrice, Texts.AskFinishThis, onConfirm: FinishJob, asksIfFree);
        else if (building is TrainingCampData)
            OnClickSpeedUpTrainByDiamond(building.m_BuildingType);
        else
            OnClickSpeedUpResearchByDiamond();

        int? GetPrice()
        {
            bool isStillRunning = building.Job?.Countdown == job.Countdown;
            return isStillRunning ? job.Price : null;
        }

        void FinishJob() => SpeedUpJob(building, PayWithDiamonds, items: []);
    }

    /// <param name="items">Number of items to use from each stack, by the ID of the stack.</param>
    public void OnClickUseItemSpeedUp(BuildingData building, EMPropSpeedupType type, Dictionary<int, int> items)
    {
        if (building.CurrentJob?.Kind != type) return;

        // The job may already be shorter than the player sees, and then some of the items would be wasted.
        if (!NetworkManager.Instance.CheckIsAnswered(request => ShortensJob(request, building))) return;
        // After the computer has slept, the remaining time is only corrected with the next reply.
        if (EngineUtil.IsServerTimeUncertain)
        {
            ServerMessages.ShowError(RESULT.RESULT_NONE);
            return;
        }

        bool isConstruction = building.Job != null;
        if (isConstruction)
            SpeedUpJob(building, PayWithItems, items);
        else if (building is TrainingCampData camp)
            SpeedUpTraining(camp, PayWithItems, items);
        else
            SpeedUpResearch(PayWithItems, items);
    }

    /// <summary>Returns whether a request shortens the current job in a building.</summary>
    private static bool ShortensJob(ClientMessage request, BuildingData building)
    {
        int id = building.m_InstanceID;
        return request.setUpSpeedBuildingUpdate?.instanceId == id
            || request.setUpSpeedBuildingWork?.instanceId == id
            || request.cancelBuildingWork?.instanceId == id
            || (request.setUpSpeedBuildingAcademy != null && building is ResearchInstituteData);
    }

    /// <summary>
    /// Requests the remaining time of all construction jobs from the server, because help from alliance members may have
    /// shortened it.
    /// </summary>
    public void UpdateBuildingTime() => NetworkManager.Instance.Send<GetBuildingQueueReply>(
        new() { getBuildingQueue = new() { userId = PlayerContext.UserBase.UserID } },
        reply => OnUpdateBuildingTime(reply.buildingQueue),
        ServerMessages.LogError);

    private static void OnUpdateBuildingTime(List<BuildingQueue> records)
    {
        BuildingData[] buildingsWithJob = [.. City.m_BuildingDataDic.Values.Where(building => building.Job != null)];
        foreach (BuildingData building in buildingsWithJob)
        {
            BuildingQueue? record = FindBuilder(building, records);
            if (record == null) continue;

            bool hasServerFinished = record.queueType == BUILDING_STATUS.BUILDING_STATUS_NONE;
            if (hasServerFinished)
            {
                building.SpeedUpToFinish();
            }
            else
            {
                int secondsLeft = GetSecondsUntil(record.endTime);
                int savedSeconds = building.Job!.SecondsLeft - secondsLeft;
                ShortenJob(building, savedSeconds);
            }
        }
    }

    /// <summary>
    /// Finds the server's record of the builder who's working on a building. If the server has already finished the job, the
    /// record says that the builder is idle.
    /// </summary>
    private static BuildingQueue? FindBuilder(BuildingData building, List<BuildingQueue> records)
    {
        BuildingQueue? working = records.Find(record => record.instanceId == building.m_InstanceID);
        if (working != null) return working;

        // Look for the building's builder, who is idle according to the server.
        int builderId = Builders.GetQueueDataByBuildingInstanceID(building.m_InstanceID)?.m_ID ?? -1;
        return records.Find(record => record.instanceId == 0 && record.queueId == builderId);
    }

    private void SpeedUpJob(BuildingData building, int payType, Dictionary<int, int> items)
    {
        var request = new SetUpSpeedBuildingUpdate { instanceId = building.m_InstanceID, payType = payType };
        request.itemList.AddRange(Player.GetSelectedItems(items));
        NetworkManager.Instance.Send<SetUpSpeedBuildingUpdateReply>(
            new() { setUpSpeedBuildingUpdate = request }, ApplySpeedUp, OnRefused);

        void ApplySpeedUp(SetUpSpeedBuildingUpdateReply reply)
        {
            if (payType == PayWithDiamonds)
                building.SpeedUpToFinish();
            else
                ShortenJob(building, reply.UpspeedTime);
        }

        void OnRefused(RESULT result)
        {
            // The server may finish a job slightly earlier than the client. If so, the update finishes it here, too.
            bool isJobAlreadyOver = result == RESULT.BUILDING_FAIL_STATUS;
            if (isJobAlreadyOver)
                UpdateBuildingTime();
            else
                ServerMessages.ShowError(result);
        }
    }

    private static void ShortenJob(BuildingData building, int seconds)
    {
        if (seconds <= CountdownTolerance) return;

        building.SpeedUp(seconds);
        EventManager.BrocastT(CityEvents.JobSpedUp, building);
    }
}
