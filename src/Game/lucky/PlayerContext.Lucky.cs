using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public LuckyModel luckyModel => field ??= new();

    public void GetLuckyDrawInfo() => NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getLuckyDrawInfo = new() });

    [Subscribes]
    private void SubscribeToLuckyDraw()
    {
        MainScreenContent[MainScreenBadge.LuckyDraw] = luckyModel.IsShowRed;
        ServerMessages.On<GetLuckyDrawInfoReply>(reply =>
        {
            luckyModel.SetLuckyDrawInfo(reply);
            EventManager.Brocast(EventNameConstant.EventOnRefreshLuckyRedPoint);
        });
        // Accept the server's settings, which include the banners, even if the reply reports an error.
        MessagePublisher.Instance.Subscribe<GetServiceConfReply>(reply => luckyModel.dynamicList = reply.dynamicList);
        // Load the pools and banners again at midnight, because the weekly pool and the featured heroes may have changed.
        _ = new DailyReset(afterMidnight: 0, () =>
        {
            NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getServiceConf = new() });
            GetLuckyDrawInfo();
        });
    }
}
