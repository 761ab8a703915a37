namespace VelkGame.Content;

/// <summary>The elements, from 1, with the signs that stand in the names of their pictures and sounds.</summary>
static class Elements
{
    public const int Count = 5;

    private static readonly string[] Signs = ["flame", "rune", "leaf", "sun", "drop"];

    public static string Sign(int element) => Signs[element - 1];
}
