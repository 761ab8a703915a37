/*
 * Passes the server's Five Days replies to a model created on first use. The main screen reads its
 * badge and end time from that model through delegates, so it sees current values.
 */
using Client;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public RookieActivityModel rookieActivityModel => field ??= new();

    public void GetNewbieActivityData() =>
        NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getNewbieActivityData = new() });

    [Subscribes]
    private void RegisterFiveDays()
    {
        ServerMessages.On<GetNewbieActivityDataReply>(rookieActivityModel.SetNewbieActivityDataReply);
        MainScreenContent[MainScreenBadge.FiveDays] = rookieActivityModel.IsShowRed;
        MainScreenContent.FiveDaysEnd = () => rookieActivityModel.endTime;
    }
}
