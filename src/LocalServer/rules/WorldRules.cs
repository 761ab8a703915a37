namespace VelkGame.LocalServer;

/// <summary>Brings a new player into a world of others.</summary>
internal static class WorldRules
{
    public static void Register(RuleBook rules) => rules.OnNewPlayer(
        "world", game => game.Save.World = new WorldSave { Seed = game.Random.Next(), Began = game.Now }, step: 0);
}
