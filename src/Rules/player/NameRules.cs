namespace VelkGame;

/// <summary>Rules for the length of a player's name.</summary>
public static class NameRules
{
    private const int MinLength = 2, MaxLength = 14;

    /// <summary>Returns the length of a name. Characters outside ASCII count twice.</summary>
    public static int GetLength(string name) => name.Sum(letter => letter < 128 ? 1 : 2);

    public static bool IsValid(string name) => GetLength(name) is >= MinLength and <= MaxLength && !name.Any(char.IsControl);
}
