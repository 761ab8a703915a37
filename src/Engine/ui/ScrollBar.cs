namespace VelkGame.Engine;

/// <summary>Shows which part of a list is seen, and moves it.</summary>
public class ScrollBar : Component
{
    public List? Target { get; set; }
}
