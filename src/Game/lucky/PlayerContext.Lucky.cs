using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public LuckyModel luckyModel => field ??= new();

    public void GetLuckyDrawInfo() => NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getLuckyDrawInfo = new() });

    [Subscribes]
    private void HearOfLuckyDraws()
    {
        MainScreenContent[MainScreenBadge.LuckyDraw] = luckyModel.IsShowRed;
        ServerMessages.On<GetLuckyDrawInfoReply>(reply =>
        {
            luckyModel.SetLuckyDrawInfo(reply);
            EventManager.Brocast(EventNameConstant.EventOnRefreshLuckyRedPoint);
        });
        // What it announces counts whatever its result says.
        MessagePublisher.Instance.Subscribe<GetServiceConfReply>(reply => luckyModel.dynamicList = reply.dynamicList);
        // A new week brings another pool, and other heroes nearer.
        _ = new DailyReset(afterMidnight: 0, () =>
        {
            NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getServiceConf = new() });
            GetLuckyDrawInfo();
        });
    }
}
