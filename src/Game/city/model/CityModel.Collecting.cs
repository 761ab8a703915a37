using Common;
using Server;

namespace VelkGame;

// Collects what buildings have produced, and boosts their output.
public sealed partial class CityModel
{
    /// <summary>Collects everything from a building and from all other buildings of its type.</summary>
    public void OnClickCollect(BuildingData building)
    {
        if (building is TrainingCampData camp) camp.OnCollectionRequested();
        NetworkManager.Instance.Send<GetPlayerBuildingRewardReply>(
            new() { getPlayerBuildingReward = new() { buildingId = (int)building.m_BuildingType } },
            reply => CollectReward(building, reply.itemList),
            result => OnCollectRefused(building, result));
    }

    public void OnClickIncrease(BuildingData building)
    {
        if (building.m_CurrLevelConfig is not { } level) return;

        int price = CityUtil.GetFirstIntInt(level.DoubleConsume).m_Value;
        IntInt boost = CityUtil.GetFirstIntInt(level.DoubleEffect);
        (int seconds, int rate) = (boost.m_Key, boost.m_Value);
        string duration = Duration.Full(seconds);
        int additionalOutput = (int)(building.m_ProducePerSecond * rate / CityRules.BoostUnit);
        string question = Localize(Texts.AskBoost, price, duration, additionalOutput);
        // If the building's level changes while the pop-up is open, the price in the question may be outdated.
        PopUpUtil.Confirm(question, onConfirm: PayAndBoost, dependsOn: () => building.m_CurrLevelConfig);

        void PayAndBoost()
        {
            if (PlayerContext.CheckDiamonds(price)) Boost(building);
        }
    }

    private static void Boost(BuildingData building) => Send<SetBuildingPowerReply>(
        new() { setBuildingPower = new() { instanceId = building.m_InstanceID } },
        reply =>
        {
            if (reply.buildingInfo is { } record) building.StartIncrease(record.endPower - record.startPower);
            NotifyChanged(building);
        });

    private static void OnCollectRefused(BuildingData building, RESULT result)
    {
        var camp = building as TrainingCampData;
        if (result == RESULT.WORK_FAIL_EMPTY && camp != null)
        {
            // The server finishes units slightly early. The player already received this unit together with earlier ones, so only
            // remove it from the camp.
            camp.CollectTrainFinish();
            NotifyChanged(camp);
        }
        else if (result == RESULT.RESOURCE_FAIL_MAX && building.m_BuildingType == EMBuildingType.Citizenhouse)
        {
            TipsUtil.OpenTips(Texts.CityNoRoom);
        }
        else
        {
            camp?.OnCollectionRefused();
            ServerMessages.ShowError(result);
        }
    }

    private static void OnCanCollect(BuildingData building)
    {
        building.m_CanCollect = true;
        NotifyChanged(building);
    }

    private static void CollectReward(BuildingData building, List<Item> items)
    {
        if (CityRules.IsResourceBuilding(building.m_BuildingType))
        {
            CollectResources(building.m_BuildingType, items);
            return;
        }

        if (building is TrainingCampData camp) camp.CollectTrainFinish();
        if (building is AdvBuildingData stage) stage.StartColdDown(stage.m_ColdDownTime);

        NotifyChanged(building);
        EventManager.BrocastT(CityEvents.ResourcesCollected, building);
        RewardPopups.Show(items);
    }

    private static void CollectResources(EMBuildingType type, List<Item> items)
    {
        foreach (BuildingData building in City.GetBuildingsByType(type))
        {
            bool hadSomething = building.m_CanCollect;
            building.CollectResources();
            NotifyChanged(building);
            if (hadSomething) EventManager.BrocastT(CityEvents.ResourcesCollected, building);
        }
        // The server may list the amounts of several buildings separately, so add them up.
        TipsUtil.OpenTips(PVEMessage.UnionItemList(items), "");
    }
}
