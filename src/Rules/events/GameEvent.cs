using System.Runtime.CompilerServices;

namespace VelkGame;

/// <summary>An event that carries a value. It's named after the field that contains it.</summary>
public abstract class GameEvent(string name)
{
    public string Name => name;
}

/// <summary>
/// An event that carries a value of type <typeparamref name="T"/>. Subscribe to it with <c>EventManager.AddListenerT</c>.
/// </summary>
public sealed class GameEvent<T>([CallerMemberName] string name = "") : GameEvent(name);
