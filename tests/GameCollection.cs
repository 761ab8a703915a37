namespace VelkGame.Tests;

/// <summary>
/// Tests that touch the game's singletons or the running app carry [Collection("Game")]: they run one after another.
/// </summary>
[CollectionDefinition("Game", DisableParallelization = true)]
public sealed class GameCollection;
