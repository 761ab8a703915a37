using System.Diagnostics.CodeAnalysis;

namespace VelkGame;

/// <summary>Returns texts in the player's language. You can call these methods without the class name.</summary>
public static class Localization
{
    [return: NotNullIfNotNull(nameof(key))]
    public static string? Localize(string? key) => LocalizationManager.Instance.GetString(key);

    /// <summary>Replaces the placeholders {0}, {1} and so on with values.</summary>
    public static string Localize(string key, params object?[] values) => LocalizationManager.Instance.Format(key, values);
}
