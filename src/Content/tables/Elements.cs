namespace VelkGame.Content;

/// <summary>The elements, which are numbered from 1, and their names in the files of pictures and sounds.</summary>
static class Elements
{
    public const int Count = 5;

    private static readonly string[] Names = ["flame", "rune", "leaf", "sun", "drop"];

    public static string GetName(int element) => Names[element - 1];
}
