using System.Runtime.CompilerServices;

namespace VelkGame;

/// <summary>An event of the bus that carries something. Its field's name is its own.</summary>
public abstract class GameEvent(string name)
{
    public string Name => name;
}

/// <summary>The type says what it carries, and the compiler holds who raises it and who listens to that.</summary>
public sealed class GameEvent<T>([CallerMemberName] string name = "") : GameEvent(name);
