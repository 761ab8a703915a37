using VelkGame.LocalServer;

namespace VelkGame.Desktop;

/// <summary>
/// Creates players at different stages of the game, for previews and for trying the game out. All of them have finished the
/// tutorial.
/// </summary>
internal static class SamplePlayer
{
    private static readonly Dictionary<string, int> daysOfPlay = new() { ["new"] = 0, ["rich"] = 30, ["late"] = 120 };

    public static string[] Names => [.. daysOfPlay.Keys];

    public static void SetUp(GameServer server, string name) => server.Edit(game =>
    {
        game.Save.User.newbieHelpConfigId = GuideManager.GetFinishedRecord(game.Config);
        if (daysOfPlay[name] > 0) game.SimulateProgress(daysOfPlay[name]);
    });
}
