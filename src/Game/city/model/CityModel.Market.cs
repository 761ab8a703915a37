using Client;
using Common;
using Server;

namespace VelkGame;

// Exchanges resources at the market.
public sealed partial class CityModel
{
    /// <param name="exchangeList">For each order: the resource to pay with, the resource to buy, and the amount to buy.</param>
    public void OnClickMarkerExchange(List<IntIntInt> exchangeList)
    {
        var request = new SetBuildingMarket();
        foreach (IntIntInt order in exchangeList)
        {
            request.orderList.Add(new MarketOrder
            {
                consumeId = order.m_Key1,
                demandId = order.m_Key2,
                count = order.m_Value,
            });
        }

        Send<SetBuildingMarketReply>(new() { setBuildingMarket = request }, reply =>
        {
            TipsUtil.OpenTips(Texts.ExchangeComplete);
            if (City.m_MarketData is not { } market) return;

            int stillAllowedToday = reply.balance;
            market.SetExchangeNum(market.m_DailyExchangeLimit - stillAllowedToday);
            NotifyChanged(market);
        });
    }

    private static void OnMarketColdDownFinish(BuildingData building)
    {
        if (building is not MarketData market) return;

        market.StartDay(0);
        NotifyChanged(market);

        // An exchange around the time of the reset may count for either day, so ask the server.
        NetworkManager.Instance.Send<GetPlayerBuildingInfoReply>(
            new() { getPlayerBuildingInfo = new() { instanceId = market.m_InstanceID } }, UpdateExchangeNum, ServerMessages.LogError);

        void UpdateExchangeNum(GetPlayerBuildingInfoReply reply)
        {
            if (reply.buildingInfo is not { } record) return;

            market.SetExchangeNum(record.workCount);
            NotifyChanged(market);
        }
    }
}
