namespace VelkGame.LocalServer;

/// <summary>Creates the world for new players.</summary>
internal static class WorldRules
{
    public static void Register(RuleBook rules) => rules.OnNewPlayer(
        "world", game => game.Save.World = new WorldSave { Seed = game.Random.Next(), Began = game.Now }, step: 0);
}
