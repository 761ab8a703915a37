using Client;
using Common;
using Server;

namespace VelkGame;

// Exchanges resources at the market.
public sealed partial class CityModel
{
    /// <summary>
    /// Seconds to wait after the daily reset before asking the server how much has already been exchanged on the new day.
    /// </summary>
    private const int ExchangeUpdateDelay = 3;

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

        // An exchange around the time of the reset may count for either day, so ask the server. Wait a moment first, in case its
        // day begins slightly later.
        TimeEvent countdown = market.m_ColdDownTimeEvent!;
        countdown.AddAction(countdown.m_Time - ExchangeUpdateDelay, () => UpdateExchangeNum(market));
    }

    private static void UpdateExchangeNum(MarketData market)
    {
        NetworkManager.Instance.Send<GetPlayerBuildingInfoReply>(
            new() { getPlayerBuildingInfo = new() { instanceId = market.m_InstanceID } },
            ApplyExchangeNum,
            ServerMessages.LogError);

        void ApplyExchangeNum(GetPlayerBuildingInfoReply reply)
        {
            if (reply.buildingInfo is not { } record) return;

            market.SetExchangeNum(record.workCount);
            NotifyChanged(market);
        }
    }
}
