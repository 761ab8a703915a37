using Client;
using Common;
using Server;

namespace VelkGame;

// Ending a job, a training or a research sooner: for nothing at the end, for diamonds, or with items.
public sealed partial class CityModel
{
    private const int Diamonds = 1, Items = 2;

    /// <summary>A shorter cut isn't worth a word; the countdowns of server and client may differ by that much.</summary>
    private const int WorthTelling = 20;

    public void OnClickFreeBtn(int instanceId)
    {
        if (City.GetBuildingDataByInstanceID(instanceId) is not { Job: not null } building) return;
        if (m_CityView?.ItemOf(building) is { } item) m_CameraCtrl?.MoveTo(item);
        SpeedUpJob(building, Diamonds, []);
    }

    /// <summary>Ends what runs in a building for diamonds.</summary>
    public void OnClickSpeedupByCoin(EMPropSpeedupType type, BuildingData building)
    {
        // What the player saw may have ended, and something else begun.
        if (building.Running is not { } job || job.Kind != type) return;
        if (building.Job != null)
        {
            Spend(() => building.Job?.Countdown == job.Countdown ? job.Price : null, Texts.AskFinishThis,
                () => SpeedUpJob(building, Diamonds, []));
        }
        else if (building is TrainingCampData) OnClickSpeedUpTrainByDiamond(building.m_BuildingType);
        else OnClickSpeedUpResearchByDiamond();
    }

    /// <param name="items">How many of each stack, by its instance id.</param>
    public void OnClickUseItemSpeedUp(BuildingData building, EMPropSpeedupType type, Dictionary<int, int> items)
    {
        if (building.Running?.Kind != type) return;
        if (building.Job != null) SpeedUpJob(building, Items, items);
        else if (building is TrainingCampData camp) SpeedUpTraining(camp, Items, items);
        else SpeedUpResearch(Items, items);
    }

    /// <summary>Asks the server how long the running jobs still take, for example after friends helped.</summary>
    public void UpdateBuildingTime() => Send<GetBuildingQueueReply>(
        new() { getBuildingQueue = new() { userId = PlayerContext.UserBase.UserID } },
        reply => OnUpdateBuildingTime(reply.buildingQueue));

    private static void OnUpdateBuildingTime(List<BuildingQueue> records)
    {
        foreach (BuildingData building in City.m_BuildingDataDic.Values.Where(building => building.Job != null).ToArray())
        {
            int builder = Builders.GetQueueDataByBuildingInstanceID(building.m_InstanceID)?.m_ID ?? -1;
            BuildingQueue? record = records.Find(record => record.instanceId == building.m_InstanceID)
                ?? records.Find(record => record.instanceId == 0 && record.queueId == builder);
            if (record == null) continue;
            if (record.queueType == BUILDING_STATUS.BUILDING_STATUS_NONE) building.SpeedUpToFinish();
            else ShortenJob(building, building.Job!.SecondsLeft - (record.endTime - (int)EngineUtil.GetServerTime()));
        }
    }

    private void SpeedUpJob(BuildingData building, int payType, Dictionary<int, int> items)
    {
        var request = new SetUpSpeedBuildingUpdate { instanceId = building.m_InstanceID, payType = payType };
        request.itemList.AddRange(Player.GetSelectedItems(items));
        NetworkManager.Instance.Send<SetUpSpeedBuildingUpdateReply>(new() { setUpSpeedBuildingUpdate = request }, reply =>
        {
            if (payType == Diamonds) building.SpeedUpToFinish();
            else ShortenJob(building, reply.UpspeedTime);
        }, result =>
        {
            // The server knows the job as over, or another time for it.
            if (result == RESULT.BUILDING_FAIL_STATUS) UpdateBuildingTime();
            else ServerMessages.ShowError(result);
        });
    }

    private static void ShortenJob(BuildingData building, int seconds)
    {
        if (seconds <= WorthTelling) return;
        building.SpeedUp(seconds);
        EventManager.BrocastT(CityEvents.JobSpedUp, building);
    }
}
