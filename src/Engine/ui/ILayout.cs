namespace VelkGame.Engine;

/// <summary>A component class that was generated from a layout.</summary>
public interface ILayout<out T> where T : Component, ILayout<T>
{
    static abstract T CreateInstance();
}
