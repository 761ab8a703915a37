using Client;
using Common;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class NetworkTests : IDisposable
{
    private readonly OnlineGame _game = new();

    private static NetworkManager Net => NetworkManager.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_new_player_logs_in_and_gets_a_bag()
    {
        Assert.Equal(1, _game.User!.level);
        Assert.Equal(RESULT.RESULT_SUCCESS, _game.Ask<Server.GetItemListReply>(new ClientMessage { getItemList = new() }).result);
    }
}
