namespace VelkGame.Content;

/// <summary>
/// The elements of heroes and enemies, numbered from 1. Many pictures and sounds have an element in their name.
/// </summary>
static class Elements
{
    public const int Count = 5;

    private static readonly string[] Names = ["flame", "rune", "leaf", "sun", "drop"];

    public static string GetName(int element) => Names[element - 1];
}
