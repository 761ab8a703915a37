using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Starts local servers that live the same seconds as the game, however busy the machine is: time goes on when the server has
/// answered. One that a test keeps from sending isn't waited for.
/// </summary>
internal static class Lockstep
{
    private static readonly TimeSpan longest = TimeSpan.FromSeconds(30);

    public static GameServer Serve(this HeadlessApp app, string saveFile)
    {
        var server = new GameServer(saveFile, time: app.App.Clock, random: new Random(1));
        app.Stepped += () =>
        {
            if (server.Faults.BeforeSending != null) return;
            Assert.True(SpinWait.SpinUntil(() => !NetworkManager.Instance.IsServersTurn, longest), "The server is silent");
        };
        return server;
    }
}
