namespace VelkGame;

/// <summary>A pair of integers. As a price, it consists of an item's ID and the amount.</summary>
public readonly record struct UVector2(int x, int y)
{
    public static readonly UVector2 zero = new(0, 0);
    public static readonly UVector2 one = new(1, 1);
    public static readonly UVector2 up = new(0, 1);
    public static readonly UVector2 down = new(0, -1);
    public static readonly UVector2 left = new(-1, 0);
    public static readonly UVector2 right = new(1, 0);
}
