namespace VelkGame.LocalServer;

/// <summary>Brings a new player into a world of others.</summary>
internal static class WorldRules
{
    /// <summary>The others wait for who was away for more days, or whose computer showed a wrong date.</summary>
    private const int Leap = 180;

    public static void Register(RuleBook rules)
    {
        rules.StartWith(
            "world", game => game.Save.World = new WorldSave { Seed = game.Random.Next(), Began = game.Now }, step: 0);
        // Before others look at the world.
        rules.OnTime(KeepToTheClock, step: 0);
    }

    /// <summary>After a leap of the time the others are as far beside the player as before.</summary>
    private static void KeepToTheClock(GameSession game)
    {
        WorldSave world = game.Save.World;
        int passed = world.LastDay == 0 ? 0 : game.Today - world.LastDay;
        // A clock that was set back may come forward again.
        int leap = passed < 0 || passed > Leap ? passed : passed >= world.DaysBehind ? world.DaysBehind : 0;
        world.DaysBehind = Math.Max(world.DaysBehind - leap, 0);
        world.Began += leap * GameSession.SecondsPerDay;
        // Else friends would leave the player's alliance as if he had stayed away.
        game.Save.Alliance.Watched += leap * GameSession.SecondsPerDay;
        world.Began = Math.Min(world.Began, game.Now);
        world.LastDay = game.Today;
    }
}
