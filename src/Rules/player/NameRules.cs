namespace VelkGame;

/// <summary>How long a player's name may be.</summary>
public static class NameRules
{
    private const int Shortest = 2, Longest = 14;

    /// <summary>The length of a name; what isn't ASCII takes twice the room.</summary>
    public static int Count(string name) => name.Sum(letter => letter < 128 ? 1 : 2);

    public static bool IsValid(string name) => Count(name) is >= Shortest and <= Longest && !name.Any(char.IsControl);
}
