namespace VelkGame.Engine;

/// <summary>A component class that was made from a layout and can build itself.</summary>
public interface ILayout<out T> where T : Component, ILayout<T>
{
    static abstract T CreateInstance();
}
