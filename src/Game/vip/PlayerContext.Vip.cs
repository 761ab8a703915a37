/*
 * Creates the player's VIP data and model on first access, then keeps them; also requests VIP info
 * by user ID.
 */
using Client;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public VIPDataMgr vipData => field ??= new();
    public VIPModel vipModel => field ??= new();

    public void GetVIPInfo() =>
        NetworkManager.Instance.SendProtobufMessage(new ClientMessage { setVipInfo = new() { userId = UserBase.UserID } });

    [Subscribes]
    private void RegisterVip() => vipModel.Register();
}
