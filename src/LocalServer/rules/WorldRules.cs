/*
 * Stores the random seed and start time of a new player's simulated world.
 */
namespace VelkGame.LocalServer;

/// <summary>Creates the world for new players.</summary>
internal static class WorldRules
{
    public static void Register(RuleBook rules) => rules.OnNewPlayer("world", CreateWorld, step: 0);

    /// <summary>
    /// GetWorldAt rebuilds the same Population from Seed and Began, so only these are saved.
    /// </summary>
    private static void CreateWorld(GameSession game) =>
        game.Save.World = new WorldSave { Seed = game.Random.Next(), Began = game.Now };
}
