namespace VelkGame.Tests;

/// <summary>
/// Tests that use the running game or its singletons need the attribute [Collection("Game")], so that they run one after another.
/// </summary>
[CollectionDefinition("Game", DisableParallelization = true)]
public sealed class GameCollection;
