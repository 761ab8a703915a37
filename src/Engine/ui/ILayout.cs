namespace VelkGame.Engine;

/// <summary>Implemented by the component classes that are generated from layouts.</summary>
public interface ILayout<out T> where T : Component, ILayout<T>
{
    static abstract T CreateInstance();
}
